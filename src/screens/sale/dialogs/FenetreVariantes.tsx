/*
 * Shows the variants of one model as a grid, with a row per size and a column per colour, and
 * hands the tapped one to onChoisir. The window works out the price range and the column layout,
 * then gives each cell its variant, or nothing where none is on sale. Each cell reads stock and
 * shortages from the local store by itself and decides from them what it says and whether it can
 * be tapped.
 */
import { Fragment } from "react";
import { useStore } from "zustand";
import type { Modele, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { usePasseComplet } from "@/core/data/passeConnu";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { usePrixDuMoment } from "@/dialogs/articles/contextePrix";
import { PastilleCouleur } from "@/dialogs/articles/PastilleCouleur";
import { cleVariante, fourchettePrix, grilleVariantes } from "@/domain/catalogue/variantes";
import { enRupture } from "@/domain/orders/etatsLignes";
import { portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  modele: Modele;
  variantes: readonly Produit[];
  onChoisir: (variante: Produit) => void;
  onFermer: () => void;
}

/** Sizes down, colours across: one tap on the piece that the customer holds. */
export function FenetreVariantes({ modele, variantes, onChoisir, onFermer }: Proprietes) {
  // Either list may be empty. Without sizes the row labels disappear, without colours the header
  // disappears, and the empty corner span is drawn only when both exist, since it keeps the colour
  // names aligned above their columns.
  const { tailles, couleurs } = modele;
  const prixDuMoment = usePrixDuMoment();
  const { min, max } = fourchettePrix(variantes, prixDuMoment);
  // The Set merges equal bounds: prices from 5000 to 7000 give two amounts joined by a dash, while
  // a model with one price shows it once.
  const prix = [...new Set([min, max])].map(formaterMontant).join(" – ");
  // Three sizes and two colours give "auto repeat(2, minmax(5.5rem, 1fr))". With no sizes the
  // first entry is 0, which filter(Boolean) removes below; with no colours, || 1 keeps one column,
  // because repeat(0, …) is not valid CSS. The number of columns must match the spans and cells
  // drawn per row, or the grid shifts.
  const colonnes = [tailles.length && "auto", `repeat(${couleurs.length || 1}, minmax(5.5rem, 1fr))`];
  return (
    <Fenetre
      titre={modele.nom}
      description={`${prix} · ${traduire("Choisissez la taille et la couleur")}`}
      taille={couleurs.length > 3 ? "xl" : "md"}
      onFermer={onFermer}
    >
      <div className="overflow-x-auto">
        <div
          className="grid items-stretch gap-2"
          style={{ gridTemplateColumns: colonnes.filter(Boolean).join(" ") }}
        >
          {couleurs.length > 0 && tailles.length > 0 && <span />}
          {couleurs.map((couleur) => (
            <span
              key={couleur}
              className="flex items-center justify-center gap-1.5 pb-1 text-xs font-medium text-encre-2"
            >
              <PastilleCouleur couleur={couleur} />
              {couleur}
            </span>
          ))}
          {grilleVariantes(modele, variantes).map((rangee, i) => (
            <Fragment key={tailles[i] ?? ""}>
              {tailles.length > 0 && (
                <span className="flex min-w-9 items-center pr-1 text-sm font-semibold">{tailles[i]}</span>
              )}
              {rangee.map(({ taille, couleur, produit }) => (
                <CelluleVariante
                  key={cleVariante(taille, couleur)}
                  libelle={joindre(taille, couleur)}
                  variante={produit?.actif ? produit : undefined}
                  prix={produit && min !== max ? formaterMontant(prixDuMoment(produit)) : undefined}
                  onChoisir={onChoisir}
                />
              ))}
            </Fragment>
          ))}
        </div>
      </div>
    </Fenetre>
  );
}

interface ProprietesCellule {
  libelle: string;
  /**
   * Undefined when the combination does not exist or its product is not active; the cell then
   * stays in the grid, closed, to hold its place.
   */
  variante?: Produit;
  /** Where they differ. */
  prix?: string;
  onChoisir: (variante: Produit) => void;
}

function CelluleVariante({ libelle, variante, prix, onChoisir }: ProprietesCellule) {
  const stock = useStore(donneesLocales, stockCourant);
  const complet = usePasseComplet();
  // The selector returns a plain boolean, so a change to other shortages does not render this cell
  // again.
  const rupture = useStore(
    donneesLocales,
    (donnees) => !!variante && enRupture(donnees.ruptures, variante._id),
  );
  const portions = variante && portionsDisponibles(variante, stock);
  // Without some of the sales, only an empty shelf is sure.
  const n = complet || portions?.portions === 0 ? portions?.portions : undefined;
  // The condition on n groups as (complet || portions is 0) ? portions : undefined. With
  // incomplete sales, a computed 4 becomes undefined and reads as available without a number,
  // while 0 is still shown as sold out. With complete sales the 4 is printed. A variant that has
  // no portions figure also ends up as available.
  const etat = !variante
    ? "—"
    : n === undefined
      ? traduire("Disponible")
      : n > 0
        ? traduirePluriel(n, "{n} pièce", "{n} pièces")
        : traduire("Épuisé¦option");
  // Sold out alone does not close the cell: n must be 0 and the stock must be marked as blocking.
  // A declared shortage closes it whatever the count.
  const fermee = !variante || rupture || (!!portions?.bloquant && n === 0);
  return (
    <button
      type="button"
      disabled={fermee}
      aria-label={[variante?.nom ?? libelle, etat, prix].filter(Boolean).join(" ")}
      onClick={() => variante && onChoisir(variante)}
      className={classes(
        "flex min-h-14 flex-col items-center justify-center rounded-lg border border-trait-fort/70 px-2 py-1.5 text-center transition-colors sombre:border-trait",
        fermee ? "border-dashed text-encre-3 opacity-70" : "hover:border-laiton hover:bg-laiton/5",
      )}
    >
      <span className={classes("text-xs font-medium", (n === 1 || n === 2) && "text-alerte")}>{etat}</span>{" "}
      {prix && <span className="chiffres text-petit font-semibold">{prix}</span>}
    </button>
  );
}
