/*
 * Shows four figures about the quotes, each of which opens a group of the list through onGroupe.
 * Amounts come from chiffresDevis, while the counts under the first two come from the groups
 * themselves; both are worked out from the same quotes.
 */
import { FileText, Handshake, Hourglass, TrendingUp } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { chiffresDevis, type Devis, type GroupeDevis, groupesDevis } from "@/domain/documents/devis";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";

interface Proprietes {
  devis: readonly Devis[];
  aujourdhui: Jour;
  /**
   * The due-soon figure has no group of its own, so it opens "cours", like the first one.
   */
  onGroupe: (groupe: GroupeDevis) => void;
}

export function ChiffresDevis({ devis, aujourdhui, onGroupe }: Proprietes) {
  // Computed on all the quotes handed in, so the caller must pass the full list and not the
  // filtered rows, or the totals would change with a search.
  const chiffres = chiffresDevis(devis, aujourdhui, fuseauEtablissement());
  const { cours, acceptes } = groupesDevis(devis);
  // An undefined transformation means there is no rate to give, which differs from 0: a rate of 0
  // is still printed as 0 %. An aRelancer of 0 changes both the text and the border of its figure.
  const { transformation, aRelancer } = chiffres;
  return (
    <BandeauChiffres libelle={traduire("Chiffres des devis")}>
      <Indicateur
        accent
        libelle={traduire("En cours")}
        valeur={formaterMontant(chiffres.cours)}
        detail={traduirePluriel(cours.length, "{n} devis préparé ou envoyé", "{n} devis préparés ou envoyés")}
        icone={FileText}
        onOuvrir={() => onGroupe("cours")}
      />
      <Indicateur
        libelle={traduire("Acceptés à vendre")}
        valeur={formaterMontant(chiffres.acceptes)}
        detail={traduirePluriel(acceptes.length, "{n} devis accepté", "{n} devis acceptés")}
        icone={Handshake}
        onOuvrir={() => onGroupe("acceptes")}
      />
      <Indicateur
        libelle={traduire("Transformés, 30 jours")}
        valeur={formaterMontant(chiffres.vendus30)}
        detail={
          transformation === undefined
            ? traduire("Pas encore de devis décidé")
            : traduire("Taux de transformation : {n} %", { n: transformation })
        }
        icone={TrendingUp}
        onOuvrir={() => onGroupe("vendus")}
      />
      <Indicateur
        libelle={traduire("Échéance proche")}
        valeur={formaterEntier(aRelancer)}
        detail={
          aRelancer > 0
            ? traduire("Relancez ces clients avant la fin de validité")
            : traduire("Aucun devis n’expire sous 3 jours")
        }
        icone={Hourglass}
        onOuvrir={() => onGroupe("cours")}
        className={aRelancer > 0 ? "border-alerte/60 plie:border-trait" : undefined}
      />
    </BandeauChiffres>
  );
}
