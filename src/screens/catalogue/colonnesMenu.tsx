/*
 * Defines the columns of the articles table and how each cell reads a row, which is either a
 * single product or a model with its variants. Cells branch on `ligne.produit`: a product shows
 * its own price, stock and brand, a model sums up its active variants. Stock and shortage cells
 * subscribe to the local store themselves, so they follow sales without the columns being rebuilt.
 * `colonnesMenu` then picks the columns that suit the modules and adds the edit button.
 */
import { Pencil } from "lucide-react";
import { useStore } from "zustand";
import type { Modele, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { usePasseComplet } from "@/core/data/passeConnu";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { libelleDuree } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { PastilleCouleur } from "@/dialogs/articles/PastilleCouleur";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import type { LigneMenu } from "@/domain/catalogue/lignesMenu";
import { fourchettePrix } from "@/domain/catalogue/variantes";
import { enRupture } from "@/domain/orders/etatsLignes";
import { portionsDisponibles, stockCourant } from "@/domain/stock/niveaux";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";

/**
 * Beyond this many colours the rest is only counted: 11 colours give 8 swatches and "+3".
 */
const PASTILLES_COULEURS = 8;

/**
 * Hidden variants are left out of the count, the stock and the price range shown for a model.
 */
const enService = (variantes: readonly Produit[]) => variantes.filter(({ actif }) => actif);

/**
 * A model needs two things: to be active itself and to have at least one active variant. With all
 * its variants hidden, it shows as hidden too.
 */
const enVente = (ligne: LigneMenu): boolean =>
  ligne.produit ? ligne.produit.actif : ligne.modele.actif && ligne.variantes.some(({ actif }) => actif);

/**
 * A hidden article stays in the list, only dimmed, so it can still be opened and put back on sale.
 */
function CelluleArticle({ ligne }: { ligne: LigneMenu }) {
  const { nom, categorie, produit } = ligne;
  const masque = !enVente(ligne);
  return (
    <span className="flex items-center gap-3">
      <span className={classes("shrink-0", masque && "opacity-45")}>
        <VignetteArticle
          nom={nom}
          photo={produit?.photo}
          teinteDe={categorie._id}
          categorie={categorie.nom}
          className="size-9 rounded-lg"
        />
      </span>
      <span className="min-w-0">
        <span className={classes("mr-2", masque && "text-encre-3")}>{nom}</span>
        {produit ? <Rupture produit={produit} /> : <NombreVariantes variantes={ligne.variantes} />}
        {produit ? (
          produit.marque && <span className="block text-xs font-normal text-encre-3">{produit.marque}</span>
        ) : (
          <DetailModele modele={ligne.modele} />
        )}
      </span>
    </span>
  );
}

/**
 * A component of its own because it uses a hook: each row subscribes to the answer for its own
 * product, and not to the whole list of shortages.
 */
function Rupture({ produit }: { produit: Produit }) {
  const rupture = useStore(donneesLocales, (donnees) => enRupture(donnees.ruptures, produit._id));
  return rupture && <Pastille ton="danger">{traduire("Rupture")}</Pastille>;
}

const NombreVariantes = ({ variantes }: { variantes: readonly Produit[] }) => (
  <Pastille ton="info">
    {traduirePluriel(enService(variantes).length, "{n} variante", "{n} variantes")}
  </Pastille>
);

const DetailModele = ({ modele: { tailles, couleurs } }: { modele: Modele }) => (
  <span className="flex flex-wrap items-center gap-1 text-xs font-normal text-encre-3">
    {tailles.length > 0 && <span className="mr-1">{joindre(...tailles)}</span>}
    {couleurs.slice(0, PASTILLES_COULEURS).map((couleur) => (
      <PastilleCouleur key={couleur} couleur={couleur} className="size-3" />
    ))}
    {couleurs.length > PASTILLES_COULEURS && `+${couleurs.length - PASTILLES_COULEURS}`}
  </span>
);

/**
 * The order of the tests is the rule. No result means the stock isn't followed; zero shows as sold
 * out even while the past is incomplete; another quantity waits for the complete past behind a
 * dash. Then 40 reads "40 en stock", and 3 judged low reads "3 restants".
 */
function EtatStockProduit({ produit }: { produit: Produit }) {
  const stock = useStore(donneesLocales, stockCourant);
  const complet = usePasseComplet();
  const disponible = portionsDisponibles(produit, stock);
  if (!disponible) return <span className="text-xs text-encre-3">{traduire("Non suivi")}</span>;
  const { portions, bas } = disponible;
  if (portions === 0) return <Pastille ton="danger">{traduire("Épuisé")}</Pastille>;
  if (!complet) return "—";
  if (!bas) return traduire("{n} en stock", { n: portions });
  return <span className="text-alerte">{traduirePluriel(portions, "{n} restant", "{n} restants")}</span>;
}

function StockModele({ variantes }: { variantes: readonly Produit[] }) {
  const stock = useStore(donneesLocales, stockCourant);
  const complet = usePasseComplet();
  // An untracked variant adds nothing, while a quantity of 0 is kept because `??` lets it through.
  // Variants with 4, 0 and no tracking give [4, 0]: "4 en stock" and "1 épuisée".
  const portions = enService(variantes).flatMap((v) => portionsDisponibles(v, stock)?.portions ?? []);
  const epuisees = portions.filter((n) => n === 0).length;
  return (
    <span className="inline-flex flex-wrap items-center gap-1.5">
      {complet ? traduire("{n} en stock", { n: portions.reduce((somme, n) => somme + n, 0) }) : "—"}
      {epuisees > 0 && (
        <Pastille ton="alerte">{traduirePluriel(epuisees, "{n} épuisée", "{n} épuisées")}</Pastille>
      )}
    </span>
  );
}

function PrixModele({ variantes }: { variantes: readonly Produit[] }) {
  const actives = enService(variantes);
  // Leaves before the price range is asked for, as an empty list has no lowest or highest price.
  if (!actives.length) return <span className="text-encre-3">—</span>;
  // Variants at 5,000 and 8,000 show both ends; when all cost the same, a single amount is shown.
  const { min, max } = fourchettePrix(actives);
  return (
    <>
      <Montant valeur={min} />
      {max > min && (
        <>
          {" – "}
          <Montant valeur={max} />
        </>
      )}
    </>
  );
}

/**
 * `satisfies` checks each column against the table's type yet keeps the exact keys, which the
 * destructuring in `colonnesMenu` uses.
 */
const COLONNES = {
  article: {
    cle: "article",
    titre: traduire("Article"),
    cellule: (ligne) => <CelluleArticle ligne={ligne} />,
    tri: ({ nom }) => nom,
  },
  preparation: {
    cle: "preparation",
    titre: traduire("Préparation"),
    // A category without a station counts as prepared at the bar.
    cellule: ({ categorie }) => <NomStation id={categorie.station || "bar"} />,
    carte: "absente",
    largeur: 9,
  },
  duree: {
    cle: "duree",
    titre: traduire("Durée"),
    cellule: ({ produit }) => produit?.duree && libelleDuree(produit.duree),
    // A model has no duration of its own and gives undefined as sort value.
    tri: ({ produit }) => produit?.duree,
    carte: "absente",
    largeur: 7,
  },
  statut: {
    cle: "statut",
    titre: traduire("Statut"),
    cellule: (ligne) =>
      enVente(ligne) ? (
        <Pastille ton="succes" point>
          {traduire("En vente")}
        </Pastille>
      ) : (
        <Pastille point>{traduire("Masqué")}</Pastille>
      ),
    carte: "absente",
    largeur: 8,
  },
  stock: {
    cle: "stock",
    titre: traduire("Stock"),
    cellule: (ligne) =>
      ligne.produit ? (
        <EtatStockProduit produit={ligne.produit} />
      ) : (
        <StockModele variantes={ligne.variantes} />
      ),
    carte: "sousTitre",
    largeur: 9,
  },
  prix: {
    cle: "prix",
    titre: traduire("Prix"),
    cellule: (ligne) =>
      ligne.produit ? <Montant valeur={ligne.produit.prix} /> : <PrixModele variantes={ligne.variantes} />,
    // A product sorts by its own price, 0 included, and a model by the low end of its variants'
    // range.
    tri: (ligne) => ligne.produit?.prix ?? fourchettePrix(ligne.variantes ?? []).min,
    droite: true,
    carte: "valeur",
    largeur: 9,
  },
} satisfies Record<string, Colonne<LigneMenu>>;

/** Where an article is prepared matters to a restaurant, how long it takes to who works by appointment. */
export function colonnesMenu(
  modules: readonly string[],
  onModifier: (ligne: LigneMenu) => void,
): readonly Colonne<LigneMenu>[] {
  const { article, preparation, duree, statut, stock, prix } = COLONNES;
  // At most one of the two columns: with both modules on, the restaurant's preparation wins over
  // the duration, and with neither there is no extra column.
  const propre = modules.includes("restauration") ? [preparation] : modules.includes("agenda") ? [duree] : [];
  // Built at each call, unlike the fixed columns, because its button needs the `onModifier`
  // received.
  const actions: Colonne<LigneMenu> = {
    cle: "actions",
    titre: traduire("Actions"),
    cellule: (ligne) => (
      <BoutonIcone
        icone={Pencil}
        libelle={traduire("Modifier {nom}", { nom: ligne.nom })}
        onClick={() => onModifier(ligne)}
      />
    ),
    carte: "actions",
    largeur: 4.5,
  };
  return [article, ...propre, statut, stock, prix, actions];
}
