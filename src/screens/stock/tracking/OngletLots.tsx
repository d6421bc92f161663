/*
 * Follows perishable lots and recalls, with a filter by state and a search shared by both tables.
 * Lots in stock are first given a state computed from the current day and the recorded recalls;
 * the tab counts, the filters and the row actions then all rely on that state. The recalls tab is
 * different in kind, as it lists the recall records themselves and not lots in stock. Removing,
 * recalling and finding buyers are requests passed to ouvrir, so nothing here changes the stock
 * directly.
 */
import { PackageCheck, PackageMinus, ShieldAlert } from "lucide-react";
import { useMemo, useState } from "react";
import { useStore } from "zustand";
import { nomUtilisateur } from "@/core/access/roles";
import { useDroit } from "@/core/access/session";
import type { PartLot } from "@/core/data/documents/commun";
import type { RappelLot } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, trierParDate } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate, formaterDateSerie, jourLocal } from "@/core/settings/dates";
import { dateAMidi } from "@/core/settings/jours";
import { joindre, sansAccents } from "@/core/settings/textes";
import { ETATS_LOT, type EtatLot, etatLot, etiquetteLot, tracerLot } from "@/domain/stock/lots";
import { lotsEnStock } from "@/domain/stock/lotsEnStock";
import { joursBientotPerime } from "@/domain/stock/seuilsAnalyse";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import type { Outils } from "@/ui/table/OutilsTableau";
import { Tableau } from "@/ui/table/Tableau";
import type { SuiteFenetre } from "../fenetres";
import { nomArticle } from "../log/journalStock";
import type { ProprietesOnglet } from "../proprietesOnglet";

/**
 * Extract ties the two state filters to EtatLot: if one of those states were renamed there, it
 * would drop out of this type and its uses below would stop compiling.
 */
type Filtre = "tous" | "rappels" | Extract<EtatLot, "bientot" | "perime">;

/**
 * The state is derived for display and must be recomputed when the day or the recalls change; it
 * is not part of the lot itself.
 */
interface LotSuivi extends PartLot {
  etat: EtatLot;
}

/**
 * The article id is included because two articles may carry the same lot label, and table rows
 * need distinct keys.
 */
const cleDuLot = (lot: PartLot) => `${lot.articleId} ${etiquetteLot(lot)}`;
const cleRappel = ({ _id }: RappelLot) => _id;

/** What expires and what was withdrawn. */
export function OngletLots({ ouvrir }: ProprietesOnglet) {
  const lots = useStore(donneesLocales, lotsEnStock);
  const rappels = useStore(donneesLocales, (donnees) => donnees.rappelsLots);
  const rappelle = useDroit("stock.mouvement");
  // The ticking clock is reduced to its local day before being used as a dependency, so lots
  // change state when the day turns while the page stays open, not at each tick.
  const aujourdhui = jourLocal(useMaintenant(60_000));
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  const [filtre, setFiltre] = useState<Filtre>("tous");
  const [recherche, setRecherche] = useState("");
  const suivis = useMemo(
    () => lots.map((lot): LotSuivi => ({ ...lot, etat: etatLot(lot, aujourdhui, rappels) })),
    [lots, aujourdhui, rappels],
  );
  // Supplies both the count on a tab and the rows behind it, so the two agree. The counts are
  // taken before the search, and typing a query does not alter them.
  const dansEtat = (etat: EtatLot) => suivis.filter((lot) => lot.etat === etat);
  // The query and the searched text go through the same function, so "crème" also finds "creme".
  const cherche = sansAccents(recherche);
  // Works on lots and recalls alike, since it needs only an article id and an optional lot number.
  // A missing number becomes an empty text, otherwise the word "undefined" would be searchable.
  // With no query the list is returned untouched, as the same array.
  const trouver = <L extends { articleId: string; lot?: string }>(liste: readonly L[]) =>
    cherche
      ? liste.filter(({ articleId, lot = "" }) =>
          sansAccents(`${nomArticle(articles, articleId)} ${lot}`).includes(cherche),
        )
      : liste;
  // Both tables receive this same object, so a query typed in one still applies after switching to
  // the other.
  const outils: Outils = {
    recherche: { valeur: recherche, onChange: setRecherche, placeholder: traduire("Article ou lot") },
    actions: rappelle && (
      <Bouton icone={ShieldAlert} onClick={() => ouvrir({ genre: "rappelLot" })}>
        {traduire("Rappeler un lot")}
      </Bouton>
    ),
  };

  return (
    <>
      <Onglets<Filtre>
        libelle={traduire("État des lots")}
        valeur={filtre}
        onChange={setFiltre}
        options={[
          { id: "tous", libelle: traduire("Tous"), compte: suivis.length },
          { id: "bientot", libelle: traduire("À écouler"), compte: dansEtat("bientot").length },
          { id: "perime", libelle: traduire("Périmés"), compte: dansEtat("perime").length },
          { id: "rappels", libelle: traduire("Rappels"), compte: rappels.length },
        ]}
      />
      <CadreCarte className="min-w-0 overflow-clip">
        {filtre === "rappels" ? (
          <Rappels rappels={trouver(rappels)} outils={outils} ouvrir={ouvrir} />
        ) : (
          <Lots
            lots={trouver(filtre === "tous" ? suivis : dansEtat(filtre))}
            outils={outils}
            rappelle={rappelle}
            ouvrir={ouvrir}
          />
        )}
      </CadreCarte>
      <p className="text-xs leading-4.5 text-encre-3">
        {traduire(
          "Un lot périmé ou rappelé ne se vend plus : sortez-le avec « Retirer du stock ». « À écouler » : moins de {n} jours avant sa date.",
          { n: joursBientotPerime },
        )}
      </p>
    </>
  );
}

type Ouvrir = Pick<SuiteFenetre, "ouvrir">;

interface ProprietesLots extends Ouvrir {
  lots: readonly LotSuivi[];
  outils: Outils;
  /**
   * Also passed on as sort to the row actions: one right covers recalling a lot and removing it
   * from stock.
   */
  rappelle: boolean;
}

function Lots({ lots, outils, rappelle, ouvrir }: ProprietesLots) {
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  const colonnes = useMemo(
    (): readonly Colonne<LotSuivi>[] => [
      {
        cle: "article",
        titre: traduire("Article"),
        cellule: ({ articleId }) => nomArticle(articles, articleId),
      },
      { cle: "lot", titre: traduire("Lot"), cellule: ({ lot }) => lot, largeur: 9 },
      {
        cle: "peremption",
        titre: traduire("Péremption"),
        cellule: ({ peremption }) =>
          peremption &&
          formaterDate(dateAMidi(peremption), { day: "2-digit", month: "2-digit", year: "numeric" }),
        // Sorts on the stored value. The displayed text starts with the day, and would put the 2nd
        // of March before the 15th of January.
        tri: ({ peremption }) => peremption,
        largeur: 8,
      },
      {
        cle: "quantite",
        titre: traduire("En stock (estimé)"),
        // When the article can't be found, the quantity is still shown, with an empty unit.
        cellule: ({ articleId, qte }) =>
          quantiteAvecUnite(qte, indexerParId(articles).get(articleId)?.unite ?? ""),
        droite: true,
        largeur: 10,
        carte: "valeur",
      },
      {
        cle: "statut",
        titre: traduire("Statut"),
        cellule: ({ etat }) => <Pastille ton={ETATS_LOT[etat].ton}>{ETATS_LOT[etat].libelle}</Pastille>,
        largeur: 8,
        carte: "sousTitre",
      },
      {
        cle: "actions",
        titre: traduire("Actions"),
        cellule: (lot) => <ActionsLot lot={lot} sort={rappelle} ouvrir={ouvrir} />,
        largeur: 10.5,
        carte: "actions",
      },
    ],
    [articles, rappelle, ouvrir],
  );
  return (
    <Tableau
      libelle={traduire("Lots")}
      outils={outils}
      colonnes={colonnes}
      lignes={lots}
      cle={cleDuLot}
      vide={
        <EtatVide
          icone={PackageCheck}
          titre={traduire("Aucun lot")}
          description={traduire(
            "Les lots viennent des réceptions des articles périssables : numéro et date limite saisis à la livraison.",
          )}
        />
      }
    />
  );
}

interface ProprietesActions extends Ouvrir {
  lot: LotSuivi;
  /** May take goods off the shelf. */
  sort: boolean;
}

/**
 * Separates the computed state from the rest, so that duLot, which is sent along with a removal,
 * holds the lot's own fields without etat.
 */
function ActionsLot({ lot: { etat, ...duLot }, sort, ouvrir }: ProprietesActions) {
  const { articleId, lot, qte: quantite } = duLot;
  const rappele = etat === "rappele";
  // Requests a removal window for the lot's whole estimated quantity. The button appears only for
  // recalled or expired lots, so a lot that is not recalled must be expired here, and its reason
  // is "peremption"; a recalled one gets "autre".
  const retirer = () => {
    const motif = rappele ? "autre" : "peremption";
    ouvrir({ genre: "ajuster", mode: "sortie", articleId, quantite, motif, duLot });
  };
  // A recalled lot offers its buyers to everyone, whereas recalling one needs the right; both need
  // a lot number to search by, so an unnumbered lot gets neither. The removal button needs the
  // right and a recalled or expired state, and therefore remains available for an expired lot
  // without a number.
  return (
    <span className="flex items-center justify-end gap-1">
      {lot && (rappele || sort) && (
        <Bouton
          taille="sm"
          variante="fantome"
          onClick={() => ouvrir({ genre: rappele ? "acheteursLot" : "rappelLot", articleId, lot })}
        >
          {rappele ? traduire("Acheteurs") : traduire("Rappeler")}
        </Bouton>
      )}
      {sort && (rappele || etat === "perime") && (
        <BoutonIcone icone={PackageMinus} libelle={traduire("Retirer du stock")} onClick={retirer} />
      )}
    </span>
  );
}

interface ProprietesRappels extends Ouvrir {
  /**
   * Already narrowed by the search in the parent, so an empty list can also mean that nothing
   * matched.
   */
  rappels: readonly RappelLot[];
  outils: Outils;
}

function Rappels({ rappels, outils, ouvrir }: ProprietesRappels) {
  const donnees = useListes();
  // reverse works in place, so trierParDate has to return an array of its own. Without a query,
  // rappels is the store's own array, and reversing that would reorder shared data.
  const recents = useMemo(() => trierParDate(rappels).reverse(), [rappels]);
  const colonnes = useMemo(
    (): readonly Colonne<RappelLot>[] => [
      {
        cle: "lot",
        titre: traduire("Lot"),
        cellule: ({ articleId, lot, motif, creeLe, parId }) => (
          <>
            {joindre(nomArticle(donnees.articles, articleId), traduire("lot {lot}", { lot }))}
            <span className="block text-xs font-normal text-encre-3">
              {joindre(motif, formaterDateSerie(creeLe), nomUtilisateur(donnees, parId))}
            </span>
          </>
        ),
      },
      {
        cle: "acheteurs",
        titre: traduire("Acheteurs"),
        // The buyers are traced just for their number, so the callback's result is not used here.
        // The list itself is requested on click, with the same article and lot.
        cellule: ({ articleId, lot }) => (
          <Bouton taille="sm" onClick={() => ouvrir({ genre: "acheteursLot", articleId, lot })}>
            {traduirePluriel(
              tracerLot(articleId, lot, donnees, () => "").length,
              "{n} acheteur",
              "{n} acheteurs",
            )}
          </Bouton>
        ),
        largeur: 10,
        carte: "actions",
      },
    ],
    [donnees, ouvrir],
  );
  return (
    <Tableau
      libelle={traduire("Rappels")}
      outils={outils}
      colonnes={colonnes}
      lignes={recents}
      cle={cleRappel}
      vide={
        <EtatVide
          icone={ShieldAlert}
          titre={traduire("Aucun lot rappelé")}
          description={traduire(
            "Un lot rappelé (laboratoire, autorité) ne se vend plus, et ses acheteurs se retrouvent.",
          )}
        />
      }
    />
  );
}
