/*
 * Asks for a last confirmation before a day is closed, with a summary of the channels, the stock
 * and the open control points. The summary is computed from the form behind the window, and
 * confirming sends that form's current values to `cloturerCommeSaisi`. A refusal leads back to the
 * form with its errors displayed, while a success drops the kept draft and offers to share the
 * report.
 */
import { LockKeyhole } from "lucide-react";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { refusAttente } from "@/core/data/retour";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEcart, formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { dateLongueCloture } from "@/core/settings/fuseaux";
import { espacesInsecables } from "@/core/settings/montants";
import { partageRapportClotureWhatsApp } from "@/devices/output/envoyerRapportCloture";
import { LigneBilan, tonEcart } from "@/dialogs/till/BilanCaisse";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import type { Formulaire } from "@/ui/forms/formulaire";
import { cloturerCommeSaisi } from "./cloturer";
import type { JourneeVue } from "./journeeVue";
import { oublierSaisie, REFUS_CLOTURE, type SaisieCloture, useLignes } from "./saisieCloture";

interface Proprietes {
  journee: JourneeVue;
  formulaire: Formulaire<SaisieCloture>;
  couts: boolean;
  onFermer: () => void;
}

export function FenetreConfirmerCloture({ journee, formulaire, couts, onFermer }: Proprietes) {
  const parId = useUtilisateur()?._id ?? "";
  const { jour, points, stock } = journee;
  // The lines come from the same hook as the page behind, so the amounts to confirm are those the
  // page displays.
  const lignes = useLignes(journee, formulaire);
  const date = dateLongueCloture(jour);

  const cloturer = async () => {
    // Checked before anything is written. Throwing also skips `onFermer` at the end, so this
    // function does not close the window itself in that case.
    const attente = refusAttente();
    if (attente) throw new Error(attente);
    // The values are read from the store at the moment of the press, not captured at render time.
    const refus = await cloturerCommeSaisi(jour, formulaire.etat.getState().valeurs, parId);
    // A refusal is a returned code, not an exception. The form's checks are run again so that it
    // can show what is wrong once this window is gone, and the code selects the text of the
    // notification.
    if (refus) {
      formulaire.controler();
      notifier(traduire("Clôture impossible"), { ton: "erreur", detail: REFUS_CLOTURE[refus] });
    } else {
      // The draft is dropped only after the closing went through. After a refusal it stays, and
      // nothing has to be typed again.
      oublierSaisie();
      // The shared report is built from the local data as they stand after the closing, which is
      // why they are read here and not through a hook.
      notifier(traduire("Comptes du jour clôturés"), {
        detail: date,
        lien: {
          libelle: traduire("Envoyer sur WhatsApp"),
          href: partageRapportClotureWhatsApp(donneesLocales.getState(), jour),
        },
      });
    }
    // Reached after a refusal as well as after a success, since correcting the entry happens on
    // the page underneath.
    onFermer();
  };

  return (
    <FenetreConfirmation
      icone={LockKeyhole}
      titre={traduire("Clôturer les comptes du jour ?")}
      description={<span className="inline-block first-letter:uppercase">{date}</span>}
      confirmer={traduire("Clôturer définitivement")}
      agir={cloturer}
      onFermer={onFermer}
    >
      <dl>
        {lignes.map(({ canal, recu, ecart }) => (
          <LigneBilan
            key={canal}
            libelle={LIBELLES_CANAUX[canal]}
            valeur={ecart ? `${formaterMontant(recu)} (${formaterEcart(ecart)})` : formaterMontant(recu)}
            ton={ecart ? tonEcart(ecart) : undefined}
          />
        ))}
      </dl>
      <p className="mt-3 text-petit text-encre-2">
        {couts &&
          traduire("Stock : consommé {vendu}, reçu {recu}, pertes {pertes}, écart d’inventaire {ecart}.", {
            vendu: montantDansPhrase(stock.valeurs.vendu),
            recu: montantDansPhrase(stock.valeurs.recu),
            pertes: montantDansPhrase(stock.valeurs.pertes),
            ecart: espacesInsecables(formaterEcart(stock.valeurs.ecartInventaire)),
          })}{" "}
        {points.length > 0 &&
          traduirePluriel(
            points.length,
            "{n} point de contrôle à connaître.",
            "{n} points de contrôle à connaître.",
          )}
      </p>
      <p className="mt-2 text-xs leading-4.5 text-encre-3">
        {traduire(
          "Les écarts passent en comptabilité (charges ou produits divers). Une opération arrivée après se régularise par un mouvement de la journée suivante.",
        )}
      </p>
    </FenetreConfirmation>
  );
}
