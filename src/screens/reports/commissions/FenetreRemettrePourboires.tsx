import { HandCoins } from "lucide-react";
import { useState } from "react";
import type { Niveau } from "@/core/access/tables/groupesDroits";
import type { Session } from "@/core/data/documents/caisse";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreMotifCodeGerant } from "@/dialogs/approval/FenetreMotifCodeGerant";
import { pourboiresDus } from "@/domain/reports/commissions";
import { bilanSession } from "@/domain/till/bilanSession";
import { Montant } from "@/ui/blocks/Montant";
import { remettrePourboires } from "@/writers/till/pourboires";

interface Proprietes {
  personne: Ressource;
  /** The open till that the money leaves. */
  session: Session;
  droit: Niveau;
  onFermer: () => void;
}

/** Hands a person, in cash, all the tips that are due to them. */
export function FenetreRemettrePourboires({ personne, session, droit, onFermer }: Proprietes) {
  const [id] = useState(() => tirerId("mouvement_caisse"));
  const [montant] = useState(() => pourboiresDus(donneesLocales.getState().mouvementsCaisse, personne._id));
  const parId = session.caissierId;

  const verifier = () => {
    const donnees = donneesLocales.getState();
    // Once stored, the tips have left the drawer already.
    const remis = indexerParId(donnees.mouvementsCaisse).has(id);
    return !remis && montant > bilanSession(donnees, session).attendues
      ? traduire("Le tiroir ne contient pas assez d’espèces.")
      : undefined;
  };

  const remettre = async (motif: string, valideParId: IdPersonne) => {
    const remise = { personne, montant, sessionId: session._id, motif, parId };
    if (await remettrePourboires(remise, valideParId, id))
      notifier(traduire("Pourboires remis"), { detail: joindre(personne.nom, formaterMontant(montant)) });
    else
      notifier(traduire("Rien n’a été enregistré"), {
        ton: "info",
        detail: traduire("Une autre caisse vient de remettre des pourboires à {nom}.", { nom: personne.nom }),
      });
    onFermer();
  };

  return (
    <FenetreMotifCodeGerant
      titre={traduire("Remettre ses pourboires à {nom}", { nom: personne.nom })}
      icone={HandCoins}
      besoinPinGerant={droit === "gerant"}
      utilisateurId={parId}
      montant={montant}
      motifsRapides={[traduire("Pourboires de la semaine"), traduire("Pourboires du jour")]}
      verifier={verifier}
      enfants={
        <p className="flex items-baseline justify-between gap-3 rounded-xl bg-surface-2 px-4 py-3">
          <span className="text-encre-2">{traduire("À remettre en espèces")}</span>
          <Montant valeur={montant} className="text-3xl leading-8 font-bold" />
        </p>
      }
      onValide={remettre}
      onFermer={onFermer}
    />
  );
}
