/*
 * Shows the money lines of a period in a searchable table, newest first, with drop-downs for
 * direction, category and account. The lines and the filter come from the parent, and a change of
 * filter goes back to it; the search text alone is state of this component. The lines pass through
 * the filter and the search, are reversed and then go to the table, whose columns are built from
 * the same collections that the search uses to name a line.
 */
import { ArrowLeftRight } from "lucide-react";
import { type ReactNode, useDeferredValue, useMemo, useState } from "react";
import type { Collections } from "@/core/data/documents/collections";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { joindre, sansAccents } from "@/core/settings/textes";
import { CATEGORIES_FLUX, type CategorieFlux, type LigneFlux } from "@/domain/accounting/flux";
import { COMPTES_TRESORERIE, type CompteTresorerie } from "@/domain/till/mouvementsTresorerie";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { libelleCompteFlux } from "./CarteComptes";
import { libelleFlux } from "./exporterFlux";
import type { FiltreFlux } from "./OngletFlux";

/**
 * The sign that each direction stands for, compared with the sign of an amount and with the
 * direction of a category. Both places test for "tout" before they compare, so its 0 is not what
 * lets the lines through.
 */
const SENS = { tout: 0, entree: 1, sortie: -1 } as const;

/** What moves between two accounts of money shows with those that came in as with those that left. */
const estDuSens = ({ montant }: LigneFlux, sens: FiltreFlux["sens"]) =>
  sens === "tout" || Math.sign(montant) === SENS[sens];

const cle = ({ id }: LigneFlux) => id;

/**
 * A function rather than a constant: the label of a line may need the name of its client from the
 * collections, and the titles are translated when it is called, not when the module loads.
 */
const colonnesFlux = (donnees: Collections): readonly Colonne<LigneFlux>[] => [
  {
    cle: "date",
    titre: traduire("Date"),
    largeur: 7.5,
    carte: "sousTitre",
    cellule: ({ le }) => <span className="text-encre-2">{dateHeureCourte(le)}</span>,
  },
  {
    cle: "libelle",
    titre: traduire("Libellé"),
    carte: "titre",
    cellule: (ligne) => (
      <>
        {libelleFlux(donnees, ligne)}
        <span className="block text-xs font-normal text-encre-3">
          {joindre(ligne.detail, ligne.horsCaisse ? traduire("Comptabilité") : traduire("Caisse"))}
        </span>
      </>
    ),
  },
  {
    cle: "nature",
    titre: traduire("Nature"),
    largeur: 12,
    // The colour follows the direction of the category, not the sign of the amount, so a category
    // with direction 0 stays neutral even on a line that brought money in.
    cellule: ({ categorie: sienne }) => (
      <Pastille ton={CATEGORIES_FLUX[sienne].sens > 0 ? "succes" : "neutre"}>
        {CATEGORIES_FLUX[sienne].libelle}
      </Pastille>
    ),
  },
  {
    cle: "compte",
    titre: traduire("Compte"),
    largeur: 10,
    carte: "absente",
    cellule: (ligne) => libelleCompteFlux(ligne.compte),
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    largeur: 8,
    droite: true,
    carte: "valeur",
    // Here the amount itself decides: above 0 it is green, whatever its category.
    cellule: ({ montant }) => (
      <Montant valeur={montant} signe className={montant > 0 ? "text-succes" : undefined} />
    ),
  },
];

interface Proprietes {
  /** Oldest first. */
  lignes: readonly LigneFlux[];
  /**
   * Held by the parent, because the cards beside the journal change the same filter.
   */
  filtre: FiltreFlux;
  /**
   * Takes a whole filter, not a change to merge, so a caller must spread the current one and
   * replace its own fields.
   */
  onFiltre: (filtre: FiltreFlux) => void;
  /** At the end of its tools. */
  actions: ReactNode;
}

/** Every line, the newest first. */
export function JournalFlux({ lignes, filtre, onFiltre, actions }: Proprietes) {
  const donnees = useListes();
  const [recherche, setRecherche] = useState("");
  // The search goes through the same conversion as the labels it is compared with, otherwise the
  // two would not match. Deferring it keeps typing responsive while a long list is filtered.
  const texte = useDeferredValue(sansAccents(recherche));
  const { sens, categorie, compte } = filtre;
  const colonnes = useMemo(() => colonnesFlux(donnees), [donnees]);
  // A line must pass each test, and a choice left unset lets it through. The filter makes a new
  // array, so reversing it in place leaves the parent's lines in their order, oldest first: from
  // 1, 2, 3 with 2 filtered out comes 3, 1.
  const trouvees = useMemo(
    () =>
      lignes
        .filter(
          (ligne) =>
            estDuSens(ligne, sens) &&
            (!categorie || ligne.categorie === categorie) &&
            (!compte || ligne.compte === compte) &&
            (!texte || sansAccents(joindre(libelleFlux(donnees, ligne), ligne.detail)).includes(texte)),
        )
        .reverse(),
    [lignes, sens, categorie, compte, texte, donnees],
  );
  // An empty table has two meanings, told apart by the unfiltered lines: if there are some, the
  // filters or the search hide them; if not, the period itself is empty.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <Tableau
        libelle={traduire("Journal des entrées et dépenses")}
        colonnes={colonnes}
        lignes={trouvees}
        cle={cle}
        outils={{
          recherche: {
            valeur: recherche,
            onChange: setRecherche,
            placeholder: traduire("Rechercher un libellé"),
          },
          filtre: sens !== "tout" || !!categorie || !!compte,
          filtres: <Filtres filtre={filtre} onFiltre={onFiltre} />,
          filtresReplies: true,
          actions,
        }}
        vide={
          lignes.length ? (
            <EtatVide
              icone={ArrowLeftRight}
              titre={traduire("Aucune opération ne correspond")}
              description={traduire("Changez les filtres ou la recherche.")}
            />
          ) : (
            <EtatVide
              icone={ArrowLeftRight}
              titre={traduire("Aucune entrée ni dépense sur la période")}
              description={traduire(
                "Les ventes encaissées, les sorties de caisse et les règlements apparaissent ici.",
              )}
            />
          )
        }
      />
    </CadreCarte>
  );
}

/**
 * The empty value of an option stands for no choice and is stored as undefined. A new direction
 * also clears the category, since the chosen one may not be offered under it and would leave the
 * journal empty.
 */
function Filtres({ filtre, onFiltre }: Pick<Proprietes, "filtre" | "onFiltre">) {
  const { sens, categorie, compte } = filtre;
  // A category with direction 0 is offered under each choice. With "entree", those with 1 and 0
  // stay and those with -1 go.
  const natures = Object.entries(CATEGORIES_FLUX).filter(
    ([, { sens: sien }]) => !sien || sens === "tout" || sien === SENS[sens],
  );
  return (
    <>
      <ListeDeroulante
        aria-label={traduire("Sens¦comptabilité")}
        value={sens}
        onChange={({ target }) =>
          onFiltre({ ...filtre, sens: target.value as typeof sens, categorie: undefined })
        }
      >
        <option value="tout">{traduire("Tout")}</option>
        <option value="entree">{traduire("Entrées")}</option>
        <option value="sortie">{traduire("Dépenses")}</option>
      </ListeDeroulante>
      <ListeDeroulante
        aria-label={traduire("Nature")}
        value={categorie ?? ""}
        onChange={({ target }) =>
          onFiltre({ ...filtre, categorie: (target.value as CategorieFlux) || undefined })
        }
      >
        <option value="">{traduire("Toutes les natures")}</option>
        {natures.map(([id, { libelle }]) => (
          <option key={id} value={id}>
            {libelle}
          </option>
        ))}
      </ListeDeroulante>
      <ListeDeroulante
        aria-label={traduire("Compte")}
        value={compte ?? ""}
        onChange={({ target }) =>
          onFiltre({ ...filtre, compte: (target.value as CompteTresorerie) || undefined })
        }
      >
        <option value="">{traduire("Tous les comptes")}</option>
        {COMPTES_TRESORERIE.map((id) => (
          <option key={id} value={id}>
            {libelleCompteFlux(id)}
          </option>
        ))}
      </ListeDeroulante>
    </>
  );
}
