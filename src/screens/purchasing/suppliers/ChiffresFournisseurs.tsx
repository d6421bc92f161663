/*
 * Sums up all suppliers in a band of figures: how many are active, which orders are open or late,
 * and, for those who see costs, recent purchases and debts. Everything is derived from the shared
 * lists at render time, with the day and the moment given by the parent. Amounts are computed
 * whatever the rights are, because hooks must run on every render; couts only decides whether they
 * are shown.
 */
import { ClipboardList, PackageCheck, Truck, Wallet } from "lucide-react";
import { useMemo } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { JOUR_MS } from "@/core/settings/jours";
import { bonOuvert } from "@/domain/purchasing/bonsCommande";
import { chiffresComptes, comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import { registreReceptions } from "@/domain/purchasing/receptions";
import { achatsDepuis, bonsRanges } from "@/domain/purchasing/suiviFournisseurs";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";

/**
 * The day drives lateness and due dates, while maintenant sets the start of the purchase window.
 * They should describe the same moment, or the figures would not agree.
 */
interface Proprietes {
  aujourdhui: Jour;
  maintenant: number;
  couts: boolean;
}

/** What goes on with all suppliers together. */
export function ChiffresFournisseurs({ aujourdhui, maintenant, couts }: Proprietes) {
  const donnees = useListes();
  const { fournisseurs } = donnees;
  const actifs = fournisseurs.filter(({ actif }) => actif).length;
  // What is left once the active ones are counted: 12 suppliers with 10 active give 2.
  const inactifs = fournisseurs.length - actifs;
  const enCours = bonsRanges(donnees, aujourdhui).filter(bonOuvert);
  // Counted among the open orders only, so it can never exceed the number shown above it. With 4
  // open and 1 late, the figure is 4 and the detail mentions 1.
  const retards = enCours.filter(({ retard }) => retard).length;
  const receptions = registreReceptions(donnees, aujourdhui);
  // The window slides: it begins exactly 30 times 24 hours before maintenant, not at the start of
  // a day or a month. The parent should pass a stable maintenant, as a new value at each render
  // would make this memo useless.
  const achats = useMemo(
    () => achatsDepuis(receptions, new Date(maintenant - 30 * JOUR_MS).toISOString()),
    [receptions, maintenant],
  );
  const comptes = comptesFournisseurs(donnees, aujourdhui);
  // The overdue part is presented as a share of what is owed, and it also turns on the accent of
  // that figure.
  const { du, enRetard } = useMemo(() => chiffresComptes(comptes, aujourdhui), [comptes, aujourdhui]);
  return (
    <BandeauChiffres libelle={traduire("Chiffres des fournisseurs")}>
      <Indicateur
        libelle={traduire("Fournisseurs actifs")}
        valeur={actifs}
        detail={
          inactifs > 0 ? traduirePluriel(inactifs, "{n} inactif", "{n} inactifs") : traduire("Tous actifs")
        }
        icone={Truck}
      />
      <Indicateur
        accent={retards > 0}
        libelle={traduire("Bons en cours")}
        valeur={enCours.length}
        detail={
          retards > 0
            ? traduire("dont {n} en retard", { n: retards })
            : traduire("Brouillons et bons envoyés")
        }
        icone={ClipboardList}
      />
      {couts && (
        <>
          <Indicateur
            libelle={traduire("Achats sur 30 jours")}
            valeur={formaterMontant(achats.valeur)}
            detail={traduirePluriel(achats.livraisons, "{n} livraison", "{n} livraisons")}
            icone={PackageCheck}
          />
          <Indicateur
            accent={enRetard > 0}
            libelle={traduire("Dû aux fournisseurs")}
            valeur={formaterMontant(du)}
            detail={
              enRetard > 0
                ? traduire("dont {montant} échu", { montant: formaterMontant(enRetard) })
                : traduire("Rien d’échu")
            }
            icone={Wallet}
          />
        </>
      )}
    </BandeauChiffres>
  );
}
