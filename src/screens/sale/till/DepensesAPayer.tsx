/*
 * Lists the approved staff expenses that wait for payment and lets the cashier pay each from the
 * drawer of the given session. A click first asks refusEspeces whether the cash allows it; a
 * refusal is shown and nothing is written. Otherwise the payment is written, announced, and the
 * local data read again, which refreshes the list. Each row has its own busy state, so paying one
 * does not hold up the others.
 */
import { HandCoins } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { relireDonnees } from "@/core/data/donneesLocales";
import { estConflit } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { refusEspeces } from "@/dialogs/till/especes";
import {
  depensesValideesAPayer,
  type EtatDemandeAchat,
  etatsDemandesAchat,
} from "@/domain/purchasing/demandesAchat";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Montant } from "@/ui/blocks/Montant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { idDepensePayee, payerDepenseDemandee } from "@/writers/purchasing/demandesAchat";

interface Proprietes {
  sessionId: string;
}

/** What the staff may come and fetch: the manager has approved it, no other code is asked for. */
export function DepensesAPayer({ sessionId }: Proprietes) {
  const role = useRole();
  const depenses = depensesValideesAPayer(etatsDemandesAchat(useListes()));
  // Paying takes cash out, so it needs the same right as a cash exit. The hooks stand above this
  // return because they must run at every render.
  if (!depenses.length || !aDroit(role, "caisse.sortie")) return null;
  return (
    <CadreCarte>
      <EnteteCarte
        icone={HandCoins}
        ton="laiton"
        titre={traduire("Dépenses validées à payer")}
        sousTitre={traduirePluriel(depenses.length, "{n} demande du personnel", "{n} demandes du personnel")}
      />
      <ul className="divide-y divide-trait">
        {depenses.map((etat) => (
          <Depense key={etat.demande._id} etat={etat} sessionId={sessionId} />
        ))}
      </ul>
    </CadreCarte>
  );
}

function Depense({ etat, sessionId }: Proprietes & { etat: EtatDemandeAchat }) {
  const donnees = useListes();
  // A conflict means that the expense was already paid, perhaps from another device, so it gets
  // its own message; other failures go through the general report.
  const { occupe, ecrire } = useEcriture((echec) =>
    estConflit(echec)
      ? notifier(traduire("Dépense déjà payée"), { ton: "erreur" })
      : signalerEchec(echec, traduire("Dépense non payée")),
  );
  const { demande, decision, montant } = etat;
  const nom = nomUtilisateur(donnees, demande.parId);
  const payer = () => {
    // Changed by insuffisant while refusEspeces runs, and therefore read only after it. A refusal
    // for another reason keeps this general title.
    let titre = traduire("Dépense non payée");
    // Called with the cash expected in the drawer: for 12 000 asked and 9 000 there, it sets the
    // title and returns the sentence that quotes both.
    const insuffisant = (attendues: number) => {
      titre = traduire("Pas assez d’espèces dans le tiroir");
      return traduire("{montant} demandés, {especes} attendus dans le tiroir.", {
        montant: montantDansPhrase(montant),
        especes: montantDansPhrase(attendues),
      });
    };
    // The id is derived from the request, so a second attempt at the same expense carries the same
    // id instead of a new one.
    const detail = refusEspeces({ montant, id: idDepensePayee(demande._id), sessionId, insuffisant });
    if (detail) return notifier(titre, { ton: "erreur", detail });
    return ecrire(async () => {
      // Awaited before the success message: if the write fails, neither the message nor the reload
      // runs, and the handler above takes over.
      await payerDepenseDemandee(etat, sessionId, auteurCourant(), nom);
      notifier(traduire("Dépense payée"), { detail: joindre(formaterMontant(montant), demande.motif) });
      await relireDonnees();
    });
  };
  return (
    <li className="flex items-center gap-3 px-4 py-2.5">
      <div className="min-w-0 flex-1">
        <p className="font-medium wrap-anywhere">{demande.motif}</p>
        <p className="text-xs leading-4.5 text-encre-3">
          {joindre(
            traduire("Demandée par {nom} · validée par {gerant}", {
              nom,
              gerant: nomUtilisateur(donnees, decision?.parId),
            }),
            dateHeureCourte(demande.creeLe),
          )}
        </p>
      </div>
      <Montant valeur={montant} className="font-semibold" />
      <Bouton chargement={occupe} onClick={payer}>
        {traduire("Payer")}
      </Bouton>
    </li>
  );
}
