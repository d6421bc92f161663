/*
 * Asks how a product is sold and names its price accordingly. The switches write to the product
 * form and are shown or hidden by what it already holds, so one answer changes which questions
 * follow. Sale by weight, by the piece and as a menu exclude one another here, and the price label
 * follows the same values.
 */
import type { Mesure } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { aPrixGros, type SaisieProduit } from "@/domain/catalogue/produitSaisi";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { SectionPrixGros } from "./SectionPrixGros";

type De = { de: Formulaire<SaisieProduit> };

const MESURES: readonly { id: Mesure; libelle: string; prix: string }[] = [
  { id: "kg", libelle: traduire("Au kilo"), prix: traduire("Prix du kilo") },
  { id: "m", libelle: traduire("Au mètre"), prix: traduire("Prix du mètre") },
  { id: "m2", libelle: traduire("Au m²"), prix: traduire("Prix du m²") },
  { id: "l", libelle: traduire("Au litre"), prix: traduire("Prix du litre") },
];

/** What the price of a product is the price of. */
export function libellePrix({ parPoids, mesure = "kg", prixLibre }: SaisieProduit): string {
  // Weight wins over a free price. By weight with the measure m gives the price of the metre, and
  // a missing measure counts as the kilo. Without weight, the test gives false and the free price
  // decides.
  const vendu = parPoids && MESURES.find(({ id }) => id === mesure);
  if (vendu) return vendu.prix;
  return prixLibre ? traduire("Prix proposé") : traduire("Prix de vente");
}

/** How a shop sells a product: by weight, at a price settled with the customer, or by the piece and in packs. */
export function ChampsVente({ de, boutique }: De & { boutique: boolean }) {
  const parPoids = useValeurs(de, (valeurs) => valeurs.parPoids);
  const formule = useValeurs(de, (valeurs) => valeurs.formule);
  const prixLibre = useValeurs(de, (valeurs) => valeurs.prixLibre);
  const prixGros = useValeurs(de, (valeurs) => aPrixGros(valeurs, boutique));
  const mesure = useValeurs(de, (valeurs) => valeurs.mesure ?? "kg");
  const aLaPiece = boutique && !parPoids && !formule;
  // The weight switch also appears outside a shop when it is already on, so that it can be turned
  // off. It is locked for a menu, and turning a menu on clears the weight in SectionOptions.
  // Turning the switch either way forgets the measure; the kilo is stored as undefined, matching
  // the default read above.
  return (
    <>
      {(boutique || parPoids) && (
        <InterrupteurAide
          titre={traduire("Vendu au poids ou à la mesure")}
          aide={traduire(
            "Le prix est celui du kilo (du mètre, du m², du litre) ; la caisse demande la quantité, ou lit le poids sur l’étiquette de la balance (code de 7 chiffres commençant par 2).",
          )}
          actif={parPoids}
          disabled={formule}
          onChange={(actif) => de.changer({ parPoids: actif, mesure: undefined })}
        />
      )}
      {parPoids && (
        <GroupeChoix
          libelle={traduire("Unité de mesure")}
          options={MESURES}
          valeur={mesure}
          onChoisir={(id) => de.changer({ mesure: id === "kg" ? undefined : id })}
          className="grid-cols-2 sm:grid-cols-4"
        />
      )}
      {aLaPiece && (
        <InterrupteurAide
          titre={traduire("Prix fixé à la vente")}
          aide={traduire(
            "Friperie, pièce unique, prix débattu : la caisse demande le prix de chaque pièce ; le prix ci-dessus est proposé.",
          )}
          actif={prixLibre}
          onChange={(actif) => de.changer({ prixLibre: actif })}
        />
      )}
      {prixGros && <SectionPrixGros de={de} />}
    </>
  );
}
