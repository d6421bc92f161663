import type { Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { creeEntre, indexerParId, memoriserListes, sommeDe, sommesPar } from "@/core/data/listes";
import { type BilanSession, bilanComplet, bilanSession } from "@/domain/till/bilanSession";
import { sessionsPeriode } from "@/domain/till/clotureJournee";

export interface SuiviCaisses {
  /** Open tills first, then the newest. */
  bilans: BilanSession[];
  ouvertes: number;
  /** Undefined when this device no longer has what the tills took. */
  encaisse: number | undefined;
  /** Part of it that tills of earlier days took. */
  anterieur: number;
  /** Cash that the open tills should hold. */
  tiroirs: number;
  /** Of the closed tills; undefined without any whose operations are known. */
  ecart: number | undefined;
  mouvements: number;
}

interface Journee {
  debut: string;
  fin: string;
  enCours: boolean;
  gardeDepuis?: string;
}

/** How the tills of a business day stand; `enCours` adds those of earlier days that were never closed. */
export function suiviCaisses(
  donnees: Collections,
  { debut, fin, enCours, gardeDepuis }: Journee,
): SuiviCaisses {
  const bilans = sessionsPeriode(donnees, debut, fin, enCours).map((session) =>
    bilanSession(donnees, session),
  );
  const connus = bilans.filter((bilan) => bilanComplet(bilan, gardeDepuis));
  const ouvertes = bilans.filter(({ fermeture }) => !fermeture);
  const closes = connus.filter(({ fermeture }) => fermeture);
  return {
    bilans,
    ouvertes: ouvertes.length,
    encaisse: connus.length < bilans.length ? undefined : sommeDe(bilans, ({ encaisse }) => encaisse),
    anterieur: sommeDe(bilans, ({ session, encaisse }) => (session.creeLe < debut ? encaisse : 0)),
    tiroirs: sommeDe(ouvertes, ({ attendues }) => attendues),
    ecart: closes.length ? sommeDe(closes, ({ ecart = 0 }) => ecart) : undefined,
    mouvements: sommeDe(bilans, ({ mouvements }) => mouvements.length),
  };
}

/** Tills of earlier days that still took money in [debut, fin[: it counts for the day on which they were opened. */
export const caissesAnterieures = memoriserListes(
  (donnees, debut: string, fin: string): readonly { session: Session; recu: number }[] => {
    const sessions = indexerParId(donnees.sessions);
    const recus = sommesPar(
      [...donnees.paiements, ...donnees.reglements].filter(creeEntre(debut, fin)),
      ({ sessionId }) => sessionId,
      ({ montant }) => montant,
    );
    return [...recus].flatMap(([id = "", recu]) => {
      const session = sessions.get(id);
      return session && session.creeLe < debut ? { session, recu } : [];
    });
  },
);
