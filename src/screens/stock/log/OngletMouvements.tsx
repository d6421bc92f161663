/*
 * Shows the journal of the stock, with a search, a choice of kind and a window for each entry.
 * Movements, counts and cost changes are merged by journalStock for the chosen kind, then narrowed
 * by chercherJournal to the articles searched for. The search text and the kind belong to the
 * parent, which gets each change through onVue. Who doesn't see costs gets neither the cost
 * changes nor the column of values.
 */
import { ArrowDownUp } from "lucide-react";
import { useDeferredValue, useMemo } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { comptesRevus } from "@/domain/stock/comptesRevus";
import { stockCourant } from "@/domain/stock/niveaux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { type Onglet, Onglets } from "@/ui/blocks/Onglets";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { colonnesJournal } from "./colonnesJournal";
import {
  chercherJournal,
  type EntreeJournal,
  estTransfert,
  type GenreJournal,
  journalStock,
} from "./journalStock";

/**
 * One empty list for all renders: a new [] each time would look like a changed input to whatever
 * compares its arguments by reference.
 */
const AUCUN: readonly never[] = [];
/**
 * Three types of documents share the table, so their ids must differ across types, not just within
 * one.
 */
const cle = ({ _id }: EntreeJournal) => _id;

export function OngletMouvements({ vue, onVue, ouvrir }: ProprietesOnglet) {
  const couts = voitCouts(useRole());
  const donnees = useListes();
  const { articles, mouvements, coutsArticles } = donnees;
  const stock = stockCourant(donnees);
  const inventaires = comptesRevus(donnees.inventaires, stock, debutGarde());
  // The stock is needed in any case to go over the counts; without the states, colonnesJournal
  // leaves out the value column.
  const etats = couts ? stock : undefined;
  // The field shows vue.recherche at once, while the filtering follows with the deferred text, so
  // typing stays smooth on a long journal.
  const recherche = useDeferredValue(vue.recherche);
  const journal = journalStock(vue.journal, mouvements, inventaires, couts ? coutsArticles : AUCUN);
  const entrees = useMemo(
    () => chercherJournal(journal, articles, recherche),
    [journal, articles, recherche],
  );
  const colonnes = useMemo(() => colonnesJournal(donnees, etats), [donnees, etats]);
  const genres: Onglet<GenreJournal>[] = [
    { id: "tous", libelle: traduire("Tous") },
    { id: "entrees", libelle: traduire("Entrées¦stock") },
    { id: "sorties", libelle: traduire("Sorties") },
    { id: "comptages", libelle: traduire("Comptages") },
  ];
  // The tab appears once a transfer exists. The array is built anew at each render, so this push
  // can't add the tab twice.
  if (mouvements.some(estTransfert)) genres.push({ id: "transferts", libelle: traduire("Transferts") });

  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <Tableau
        libelle={traduire("Mouvements")}
        outils={{
          recherche: {
            valeur: vue.recherche,
            onChange: (texte) => onVue({ recherche: texte }),
            placeholder: traduire("Rechercher un article"),
          },
          filtre: vue.journal !== "tous",
          filtres: (
            <>
              <Onglets
                libelle={traduire("Mouvements affichés")}
                valeur={vue.journal}
                onChange={(journal) => onVue({ journal })}
                options={genres}
              />
              {entrees.length > 0 && (
                <span className="text-petit text-encre-3">
                  {traduirePluriel(entrees.length, "{n} mouvement", "{n} mouvements")}
                </span>
              )}
            </>
          ),
        }}
        colonnes={colonnes}
        lignes={entrees}
        cle={cle}
        onOuvrir={(entree) => {
          // The type decides what opens. A cost change has no window of its own and leads to the
          // record of its article.
          if (entree.type === "mouvement") ouvrir({ genre: "mouvement", mouvement: entree });
          if (entree.type === "inventaire") ouvrir({ genre: "comptage", inventaire: entree });
          if (entree.type === "cout_article") ouvrir({ genre: "fiche", articleId: entree.articleId });
        }}
        vide={
          <EtatVide
            icone={ArrowDownUp}
            titre={traduire("Aucun mouvement")}
            description={traduire(
              "Entrées, sorties hors vente, transferts et comptages apparaîtront ici, avec qui les a faits et pourquoi.",
            )}
          />
        }
      />
    </CadreCarte>
  );
}
