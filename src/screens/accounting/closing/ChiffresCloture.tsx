/*
 * Shows the four headline figures of a business day: sales, money received, credit granted and
 * total gap. Sales figures come from the closing once there is one and from the live computation
 * before that, whereas the gap is summed from the channel lines, which also take the form into
 * account.
 */
import { HandCoins, NotebookPen, Scale, Wallet } from "lucide-react";
import { sommeChamp } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEcart, formaterMontant } from "@/core/settings/formats";
import { couleurEcart } from "@/dialogs/till/BilanCaisse";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import type { Formulaire } from "@/ui/forms/formulaire";
import type { JourneeVue } from "./journeeVue";
import { type SaisieCloture, useLignes } from "./saisieCloture";

interface Proprietes {
  journee: JourneeVue;
  formulaire: Formulaire<SaisieCloture>;
}

export function ChiffresCloture({ journee, formulaire }: Proprietes) {
  const { cloture, chiffres } = journee;
  // The three amounts are taken together from a single source, so a closed day never mixes frozen
  // and recomputed sales.
  const { ttc, encaisse, ardoises } = cloture?.ventes ?? chiffres.ventes;
  // The sum is signed, so +500 on one channel and -500 on another give 0. It is computed even
  // while tills are open, but a dash is then displayed in its place until the day has no open till
  // or is closed.
  const ecart = sommeChamp(useLignes(journee, formulaire), "ecart");
  return (
    <BandeauChiffres libelle={traduire("Chiffres de la journée")}>
      <Indicateur
        libelle={traduire("Ventes")}
        valeur={formaterMontant(ttc)}
        detail={traduire("Remboursements déduits")}
        icone={HandCoins}
      />
      <Indicateur
        accent
        libelle={traduire("Encaissé")}
        valeur={formaterMontant(encaisse)}
        detail={traduire("Tous canaux, règlements d’ardoise compris")}
        icone={Wallet}
      />
      <Indicateur
        libelle={traduire("Ardoises accordées")}
        valeur={formaterMontant(ardoises)}
        detail={traduire("Ventes à crédit, rien reçu")}
        icone={NotebookPen}
      />
      <Indicateur
        libelle={traduire("Écart total")}
        valeur={
          !cloture && chiffres.ouvertes ? (
            "—"
          ) : (
            <span className={couleurEcart(ecart)}>{formaterEcart(ecart)}</span>
          )
        }
        detail={traduirePluriel(cloture?.sessions ?? chiffres.sessions.length, "{n} caisse", "{n} caisses")}
        icone={Scale}
      />
    </BandeauChiffres>
  );
}
