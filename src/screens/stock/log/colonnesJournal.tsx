/*
 * Describes the columns of the two stock tables, the full journal and the counts alone, and
 * renders their cells. The journal mixes three types of entries, so its cells first look at the
 * type, then at the nature of a movement. Both tables share the summary of a count and the value
 * of its gaps. Signs, names and totals come from journalStock, which keeps the tables and the
 * windows in agreement.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Inventaire, Mouvement } from "@/core/data/documents/stock";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { MOUVEMENTS_EMBALLAGE } from "@/domain/stock/emballages";
import type { EtatsStock } from "@/domain/stock/niveaux";
import { estStockInitial } from "@/domain/stock/stockInitial";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import {
  autrePartie,
  type EntreeJournal,
  ecartCompte,
  ecartsInventaire,
  motifPerte,
  nomArticle,
  quantiteSignee,
  sensMouvement,
  valeurMouvement,
} from "./journalStock";

export const dateHeureMouvement = (instant: string): string =>
  joindre(formaterDate(instant, { day: "numeric", month: "short" }), formaterHeure(instant));

export const titreInventaire = (inventaire: Inventaire): string =>
  estStockInitial(inventaire) ? traduire("Stock initial") : traduire("Inventaire");

/** The states of the stock value what moved; who doesn't see costs gives none. */
export const colonnesJournal = (
  donnees: Collections,
  etats: EtatsStock | undefined,
): readonly Colonne<EntreeJournal>[] => [
  {
    cle: "date",
    titre: traduire("Date"),
    cellule: ({ creeLe }) => <span className="text-encre-2">{dateHeureMouvement(creeLe)}</span>,
    largeur: 9,
    carte: "sousTitre",
  },
  {
    cle: "type",
    titre: traduire("Type"),
    cellule: (entree) => <TypeEntree entree={entree} />,
    largeur: 11,
    carte: "sousTitre",
  },
  {
    cle: "articles",
    titre: traduire("Articles"),
    // What is neither a count nor a movement is a cost change, shown as the old cost and the new
    // one.
    cellule: (entree) => {
      if (entree.type === "inventaire") return resumeInventaire(entree, donnees.articles);
      if (entree.type === "mouvement")
        return <ResumeMouvement mouvement={entree} articles={donnees.articles} />;
      return (
        <>
          {nomArticle(donnees.articles, entree.articleId)}
          <span className="block text-xs font-normal text-encre-3">
            {formaterMontant(entree.ancien)} → {formaterMontant(entree.cout)}
          </span>
        </>
      );
    },
    carte: "titre",
  },
  {
    cle: "auteur",
    titre: traduire("Par¦auteur"),
    cellule: ({ parId }) => nomUtilisateur(donnees, parId),
    largeur: 10,
    carte: "sousTitre",
  },
  ...(etats ? [colonneValeur(etats)] : []),
];

/**
 * Being a const, it can stand below colonnesJournal only because that function reads it when
 * called, once the module has loaded.
 */
const colonneValeur = (etats: EtatsStock): Colonne<EntreeJournal> => ({
  cle: "valeur",
  titre: traduire("Valeur"),
  cellule: (entree) => {
    if (entree.type === "inventaire") return <ValeurEcarts inventaire={entree} />;
    if (entree.type === "cout_article") return null;
    // valeurMouvement knows nothing of direction, so the sign is put here: goods worth 1200 show
    // as 1200 when they come in and as −1200, in red, when they go out.
    const valeur = valeurMouvement(entree, etats);
    return sensMouvement(entree) > 0 ? (
      <Montant valeur={valeur} />
    ) : (
      <Montant valeur={-valeur} signe className="text-danger" />
    );
  },
  droite: true,
  largeur: 9,
  carte: "valeur",
});

/** The counts alone, with what each of them found. */
export const colonnesInventaires = (donnees: Collections, couts: boolean): readonly Colonne<Inventaire>[] => [
  {
    cle: "date",
    titre: traduire("Date"),
    cellule: ({ creeLe }) => <span className="text-encre-2">{dateHeureMouvement(creeLe)}</span>,
    largeur: 9,
    carte: "sousTitre",
  },
  {
    cle: "comptage",
    titre: traduire("Comptage"),
    cellule: (inventaire) => (
      <>
        {titreInventaire(inventaire)}
        <span className="block text-xs font-normal text-encre-3">
          {resumeInventaire(inventaire, donnees.articles)}
        </span>
      </>
    ),
    carte: "titre",
  },
  {
    cle: "auteur",
    titre: traduire("Par¦auteur"),
    cellule: ({ parId }) => nomUtilisateur(donnees, parId),
    largeur: 12,
    carte: "sousTitre",
  },
  ...(couts
    ? [
        {
          cle: "ecarts",
          titre: traduire("Valeur des écarts"),
          // Needs no states of the stock, unlike the journal: each line of a count carries its own
          // cost.
          cellule: (inventaire: Inventaire) => <ValeurEcarts inventaire={inventaire} />,
          droite: true,
          largeur: 11,
          carte: "valeur" as const,
        },
      ]
    : []),
];

/**
 * The order of the tests matters. Cost changes leave first, as they are neither movement nor
 * count, and the initial stock is recognised before the type is read, or an initial count would be
 * labelled as an ordinary one.
 */
function TypeEntree({ entree }: { entree: EntreeJournal }) {
  if (entree.type === "cout_article") return <Pastille ton="info">{traduire("Prix d’achat")}</Pastille>;
  if (estStockInitial(entree)) return <Pastille>{traduire("Stock initial")}</Pastille>;
  if (entree.type === "inventaire") return <Pastille>{traduire("Comptage")}</Pastille>;
  const { nature } = entree;
  if (nature === "reception") return <Pastille ton="succes">{traduire("Réception")}</Pastille>;
  if (nature === "perte") return <Pastille ton="danger">{motifPerte(entree)}</Pastille>;
  return <Pastille ton="info">{MOUVEMENTS_EMBALLAGE[nature].court}</Pastille>;
}

const LIGNES_CITEES = 2;

interface ProprietesResume {
  mouvement: Mouvement;
  articles: Collections["articles"];
}

/**
 * Quantities get their sign from the nature of the movement, so a loss of 3 reads "−3". With five
 * lines, two are named and " + 3" stands for the rest; with one line the remainder is −1 and
 * nothing is added. The note is left out for an initial stock.
 */
function ResumeMouvement({ mouvement, articles }: ProprietesResume) {
  const { lignes, note } = mouvement;
  const sens = sensMouvement(mouvement);
  const citees = lignes
    .slice(0, LIGNES_CITEES)
    .map(
      ({ articleId, quantite }) => `${quantiteSignee(sens * quantite)} ${nomArticle(articles, articleId)}`,
    );
  const autres = lignes.length - LIGNES_CITEES;
  return (
    <>
      <span className="line-clamp-3">
        {citees.join(", ")}
        {autres > 0 && ` + ${autres}`}
      </span>
      <span className="line-clamp-2 text-xs font-normal text-encre-3">
        {joindre(autrePartie(mouvement), !estStockInitial(mouvement) && note)}
      </span>
    </>
  );
}

/**
 * A count of a single article names it, with its gap, or with the quantity counted for an initial
 * stock, where a gap would tell nothing. Otherwise, an empty count included, it gives the number
 * of lines and, except for an initial stock, how many of them differ.
 */
function resumeInventaire(inventaire: Inventaire, articles: Collections["articles"]): string {
  const { lignes } = inventaire;
  // A second line is enough to know that there are several; the length isn't needed.
  const [seule, autre] = lignes;
  const initial = estStockInitial(inventaire);
  if (seule && !autre)
    return joindre(
      nomArticle(articles, seule.articleId),
      initial
        ? formaterNombre(seule.compte)
        : traduire("écart {ecart}", { ecart: quantiteSignee(ecartCompte(seule)) }),
    );
  const { nombre } = ecartsInventaire(inventaire);
  return joindre(
    traduirePluriel(lignes.length, "{n} article compté", "{n} articles comptés"),
    !initial && traduirePluriel(nombre, "{n} écart", "{n} écarts"),
  );
}

/**
 * The total is net: a surplus worth 1000 and a shortage worth 1000 give 0, without sign or colour,
 * even though resumeInventaire reports two gaps. An initial stock has a dash instead of an amount.
 */
function ValeurEcarts({ inventaire }: { inventaire: Inventaire }) {
  if (estStockInitial(inventaire)) return <span className="text-encre-3">—</span>;
  const { valeur } = ecartsInventaire(inventaire);
  return (
    <Montant
      valeur={valeur}
      signe={valeur !== 0}
      className={valeur < 0 ? "text-danger" : valeur > 0 ? "text-succes" : undefined}
    />
  );
}
