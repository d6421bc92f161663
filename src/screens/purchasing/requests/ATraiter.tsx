/*
 * Lists the requests awaiting an answer and offers three replies on each. Approving as is writes
 * straight from the row, while rejecting or changing first opens a decision window held by the
 * parent list. After a direct approval the row notifies, then rereads the local data.
 */
import { Inbox } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import type { EtatDemandeAchat } from "@/domain/purchasing/demandesAchat";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { useEcriture } from "@/ui/forms/useEcriture";
import { deciderDemandeAchat } from "@/writers/purchasing/demandesAchat";
import { FenetreDecisionDemande } from "./FenetreDecisionDemande";
import { LigneDemande } from "./LigneDemande";

/** What waits for the manager's answer. */
export function ATraiter({ etats }: { etats: readonly EtatDemandeAchat[] }) {
  // One state serves both uses of the window: rejet is true from the reject button and false from
  // the change button, and undefined means no window.
  const [decision, setDecision] = useState<{ etat: EtatDemandeAchat; rejet: boolean }>();
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Inbox}
        ton="laiton"
        titre={traduire("À traiter")}
        className={etats.length ? undefined : "border-b-0"}
        sousTitre={
          etats.length
            ? traduirePluriel(etats.length, "{n} demande en attente", "{n} demandes en attente")
            : traduire("Aucune demande en attente")
        }
      />
      {etats.length > 0 && (
        <ul className="divide-y divide-trait">
          {etats.map((etat) => (
            <Attente key={etat.demande._id} etat={etat} onDecider={(rejet) => setDecision({ etat, rejet })} />
          ))}
        </ul>
      )}
      {decision && <FenetreDecisionDemande {...decision} onFermer={() => setDecision(undefined)} />}
    </CadreCarte>
  );
}

interface ProprietesAttente {
  etat: EtatDemandeAchat;
  onDecider: (rejet: boolean) => void;
}

function Attente({ etat, onDecider }: ProprietesAttente) {
  // While this row is writing, its reject and change buttons are disabled, so neither can open the
  // decision window on a request being approved; other rows stay usable.
  const { occupe, ecrire } = useEcriture();
  const { demande } = etat;
  // Approves the request without changes. If the write throws, the notice and the reread are
  // skipped; the second argument gives ecrire the wording for a decision that was not saved.
  const valider = () =>
    ecrire(async () => {
      await deciderDemandeAchat(demande, "validee", auteurCourant());
      // Reads the store at the moment of the notice, so the row does not have to subscribe to the
      // lists just to name the requester.
      notifier(traduire("Demande validée"), {
        detail: nomUtilisateur(donneesLocales.getState(), demande.parId),
      });
      await relireDonnees();
    }, traduire("Décision non enregistrée"));
  return (
    <LigneDemande
      etat={etat}
      actions={
        <>
          <Bouton variante="danger" disabled={occupe} onClick={() => onDecider(true)}>
            {traduire("Rejeter")}
          </Bouton>
          <Bouton disabled={occupe} onClick={() => onDecider(false)}>
            {traduire("Changer")}
          </Bouton>
          <Bouton variante="principal" chargement={occupe} onClick={valider}>
            {traduire("Valider¦demande")}
          </Bouton>
        </>
      }
    />
  );
}
