import { HandCoins } from "lucide-react";
import { useState } from "react";
import { niveauDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeCourante } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreMotifCodeGerant } from "@/dialogs/approval/FenetreMotifCodeGerant";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { partsLaveurs } from "@/domain/workshop/partsLaveurs";
import { travauxEtat } from "@/domain/workshop/travaux";
import { Montant } from "@/ui/blocks/Montant";
import { verserPartLaveur } from "@/writers/workshop/lavages";
import type { SuiteAtelier } from "../fenetres";
import { partLaveur } from "./partLaveur";

const resteDu = (laveurId: string): number => {
  const donnees = donneesLocales.getState();
  const depuis = debutJourneeCourante().toISOString();
  const parts = partsLaveurs(travauxEtat(donnees), donnees.mouvementsCaisse, depuis, partLaveur());
  return parts.find((part) => part.laveurId === laveurId)?.reste ?? 0;
};

/** Hands a washer what is left of their share of the day, from the drawer. */
export function FenetrePartLaveur({ laveurId, onFermer }: { laveurId: string } & SuiteAtelier) {
  const [id] = useState(() => tirerId("mouvement_caisse"));
  const [montant] = useState(() => resteDu(laveurId));
  const { _id: parId, role } = utilisateurCourant();
  const nom = nomUtilisateur(donneesLocales.getState(), laveurId);
  const verifier = () => {
    const donnees = donneesLocales.getState();
    // Once stored, the money has left the drawer already.
    if (indexerParId(donnees.mouvementsCaisse).has(id)) return;
    const session = sessionOuverte(donnees, parId);
    if (!session) return traduire("Ouvrez votre caisse pour verser sa part.");
    // Another till may have paid it meanwhile.
    if (resteDu(laveurId) < montant)
      return traduire("Une autre caisse vient de verser sa part à {nom}.", { nom });
    if (montant > bilanSession(donnees, session).attendues)
      return traduire("Le tiroir ne contient pas assez d’espèces.");
  };
  return (
    <FenetreMotifCodeGerant
      titre={traduire("Verser sa part à {nom}", { nom })}
      icone={HandCoins}
      besoinPinGerant={niveauDroit(role, "caisse.sortie") === "gerant"}
      utilisateurId={parId}
      motifsRapides={[]}
      motifAuto={traduire("Part du jour")}
      verifier={verifier}
      enfants={
        <p className="flex items-baseline justify-between gap-3 rounded-xl bg-surface-2 px-4 py-3">
          <span className="text-encre-2">{traduire("À remettre en espèces")}</span>
          <Montant valeur={montant} className="text-3xl leading-8 font-bold" />
        </p>
      }
      onValide={async (motif, valideParId) => {
        const sessionId = sessionOuverte(donneesLocales.getState(), parId)?._id ?? "";
        const part = { sessionId, laveurId, montant, motif: joindre(motif, nom), parId };
        await verserPartLaveur(part, valideParId, id);
        notifier(traduire("Part versée"), { detail: joindre(nom, formaterMontant(montant)) });
        onFermer();
      }}
      onFermer={onFermer}
    />
  );
}
