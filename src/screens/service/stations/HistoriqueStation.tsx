/*
 * Lists the tickets a station has received since the start of the business day, with the day's
 * figures above them. bonsStation builds the tickets and bilanBons sums them up before any
 * narrowing; the tab and the search text then reduce only the list below. Rows are revealed a page
 * at a time, and a change of tab or search goes back to the first page. Printing is left to the
 * parent, which receives the ticket together with its table label.
 */
import { Ban, CircleCheckBig, Printer, ReceiptText, SearchX, Timer } from "lucide-react";
import { useState } from "react";
import { auteurNomFonction } from "@/core/access/libellesRoles";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutJourneeCourante, formaterHeure } from "@/core/settings/dates";
import { compterArticles } from "@/core/settings/nombres";
import { commandePrincipale, PRODUIT_FRAIS_LIVRAISON, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import {
  BONS_PAR_PAGE_HISTORIQUE,
  type BonHistorique,
  bilanBons,
  bonsStation,
  STATUTS_BON_STATION,
} from "@/domain/service/bonsStation";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Onglets } from "@/ui/blocks/Onglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";
import { texteArticles } from "./CarteBon";

/**
 * One test per tab. The satisfies clause types the destructured ticket and still keeps the exact
 * keys, from which the Filtre type is derived.
 */
const FILTRES = {
  tous: () => true,
  // Defined by exclusion: any status other than served or cancelled counts as under way, including
  // one added later.
  encours: ({ statut }) => statut !== "servie" && statut !== "annulee",
  servis: ({ statut }) => statut === "servie",
  annules: ({ statut }) => statut === "annulee",
} as const satisfies Record<string, (bon: BonHistorique) => boolean>;
/**
 * A new key in FILTRES widens this type by itself, but the tab only appears once it is also added
 * to the options given to Onglets.
 */
type Filtre = keyof typeof FILTRES;

/** What no station makes. */
const horsPreparation = ({ tableId, produitId }: Ligne) =>
  tableId === TABLE_COMPTOIR || produitId === PRODUIT_FRAIS_LIVRAISON;

/**
 * Goes from the ticket's order to its main order before building the label. The search and the
 * rows both use this function, so users can find a ticket by the very label they see.
 */
const libelleTable = (donnees: Collections, { commandeId }: BonHistorique) =>
  libelleTableCommande(donnees, commandePrincipale(donnees, commandeId));

interface Proprietes {
  station: string;
  /**
   * The label travels with the ticket so that the parent can print the same wording as the row
   * without working it out again.
   */
  onImprimer: (bon: BonHistorique, table: string) => void;
}

/** Every ticket of the business day, whatever became of it. */
export function HistoriqueStation({ station, onImprimer }: Proprietes) {
  const donnees = useListes();
  const [filtre, setFiltre] = useState<Filtre>("tous");
  const [recherche, setRecherche] = useState("");
  // Number of rows to show, not a page number. It grows by one page with each click on the button
  // at the bottom.
  const [affiches, setAffiches] = useState(BONS_PAR_PAGE_HISTORIQUE);

  // The clock is asked for a step of one minute, so the start of the day is computed again as time
  // passes. When a new business day begins, the list and the figures start over without the screen
  // being reopened.
  const debut = debutJourneeCourante(useMaintenant(60_000)).toISOString();
  const bons = bonsStation(donnees, station, debut, horsPreparation);
  // Computed from all the day's tickets and not from the filtered ones, so the figures hold still
  // while the user searches.
  const bilan = bilanBons(bons);
  // Text made only of spaces becomes empty and then matches every ticket that passes the tab.
  const texte = recherche.trim().toLowerCase();
  const trouves = bons.filter((bon) => {
    // The tab is tested first, which spares building the label and names for tickets it already
    // rules out.
    if (!FILTRES[filtre](bon)) return false;
    // Cancelled lines are included, so a ticket can also be found by an article that was withdrawn
    // from it.
    const noms = bon.lignes.map(({ nom }) => nom);
    // Label, waiter and article names form one lowercase string, and the search must occur in it
    // as a continuous run. If two articles read "thé café", typing "thé café" finds the ticket and
    // "café thé" does not. Accents count, since only the case is evened out.
    return (
      !texte ||
      [libelleTable(donnees, bon), nomUtilisateur(donnees, bon.parId), ...noms]
        .join(" ")
        .toLowerCase()
        .includes(texte)
    );
  });
  // Number of rows the next click would add. With pages of 20 and 47 matches, it is 20 at first,
  // then 7 once 40 are allowed, then -13 at 60; at zero or below the button is not shown.
  const suivants = Math.min(BONS_PAR_PAGE_HISTORIQUE, trouves.length - affiches);
  return (
    <div className="flex flex-col gap-3">
      <BandeauChiffres libelle={traduire("Chiffres du jour")}>
        <Indicateur
          icone={ReceiptText}
          libelle={traduire("Bons reçus")}
          valeur={bilan.bons}
          detail={compterArticles(bilan.articles)}
        />
        <Indicateur
          icone={CircleCheckBig}
          libelle={traduire("Servis")}
          valeur={bilan.servis}
          detail={traduire("depuis le début de la journée")}
        />
        <Indicateur
          icone={Timer}
          libelle={traduire("Temps moyen")}
          valeur={bilan.minutesMoyennes === undefined ? "—" : `${bilan.minutesMoyennes} min`}
          detail={traduire("de l’envoi à « prêt »")}
        />
        <Indicateur
          icone={Ban}
          libelle={traduire("Annulés")}
          valeur={bilan.annules}
          detail={traduire("ne pas préparer")}
        />
      </BandeauChiffres>
      <div className="flex flex-wrap items-center gap-3">
        <Onglets<Filtre>
          libelle={traduire("Filtre")}
          valeur={filtre}
          onChange={(choisi) => {
            setFiltre(choisi);
            // Without this reset, a list extended under one tab would open just as long under the
            // next. The search field does the same on each keystroke.
            setAffiches(BONS_PAR_PAGE_HISTORIQUE);
          }}
          options={[
            { id: "tous", libelle: traduire("Tous") },
            { id: "encours", libelle: traduire("En cours") },
            { id: "servis", libelle: traduire("Servis") },
            { id: "annules", libelle: traduire("Annulés") },
          ]}
        />
        <ChampRecherche
          valeur={recherche}
          onChange={(saisie) => {
            setRecherche(saisie);
            setAffiches(BONS_PAR_PAGE_HISTORIQUE);
          }}
          placeholder={traduire("Table, article ou serveur")}
          className="flex-[1_1_14rem]"
        />
      </div>
      {trouves.length > 0 ? (
        <CadreCarte>
          <ul>
            {trouves.slice(0, affiches).map((bon) => (
              <RangeeBon
                key={bon.cle}
                bon={bon}
                table={libelleTable(donnees, bon)}
                donnees={donnees}
                onImprimer={onImprimer}
              />
            ))}
          </ul>
        </CadreCarte>
      ) : bons.length > 0 ? (
        <EtatVide
          icone={SearchX}
          titre={traduire("Aucun bon ne correspond")}
          description={traduire("Changez le filtre ou la recherche.")}
        />
      ) : (
        <EtatVide
          icone={ReceiptText}
          titre={traduire("Aucun bon reçu aujourd’hui")}
          description={traduire("Chaque bon reçu par le poste s’affiche ici, même une fois servi.")}
        />
      )}
      {suivants > 0 && (
        <Bouton className="self-center" onClick={() => setAffiches(affiches + BONS_PAR_PAGE_HISTORIQUE)}>
          {traduire("Afficher les {n} suivants", { n: suivants })}
        </Bouton>
      )}
    </div>
  );
}

interface ProprietesRangee {
  bon: BonHistorique;
  table: string;
  donnees: Collections;
  /**
   * Taken from the parent's type so that the two signatures cannot drift apart.
   */
  onImprimer: Proprietes["onImprimer"];
}

/**
 * Shows one ticket: when it arrived, its table and status, the articles still wanted, and who took
 * and prepared it. Preparer, duration and serving time each appear only when the ticket has them,
 * and the duration only alongside a preparer.
 */
function RangeeBon({ bon, table, donnees, onImprimer }: ProprietesRangee) {
  const { envoyeLe, statut, lignes, parId, preparePar, minutesPreparation, servieLe } = bon;
  const { libelle, ton } = STATUTS_BON_STATION[statut];
  // Refers to the ticket as a whole, not to single lines. It strikes the articles through and
  // removes the reprint button, as nothing is left to prepare.
  const annule = statut === "annulee";
  // A cancelled ticket keeps its full list, because dropping its cancelled lines could leave the
  // row with no articles to show. On other tickets the cancelled lines are taken out of the text.
  const gardees = annule ? lignes : lignes.filter((ligne) => ligne.statut !== "annulee");
  // Counts lines, not quantities. Five lines with two cancelled give three listed and "2"
  // withdrawn. For a cancelled ticket the result is 0, so the extra mention does not repeat what
  // the badge says.
  const retirees = lignes.length - gardees.length;
  // Only the name is used here. The avatar looks up the role separately and falls back to an empty
  // one when the author is missing or is not among the users.
  const { nom } = auteurNomFonction(donnees, parId);
  return (
    <li className="flex items-start gap-3 border-trait px-3 py-3 not-first:border-t sm:px-4">
      <div className="chiffres w-12 shrink-0 text-center">
        <time dateTime={envoyeLe} className="block text-titre leading-6 font-semibold">
          {formaterHeure(envoyeLe)}
        </time>
        <span className="block text-xs text-encre-3">{traduire("reçu")}</span>
      </div>
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-center gap-2">
          <span className="text-titre font-semibold wrap-anywhere">{table}</span>
          <Pastille ton={ton}>{libelle}</Pastille>
        </p>
        <p className="mt-0.5 text-sm leading-5.5 wrap-anywhere">
          <span className={classes(annule && "text-encre-3 line-through")}>{texteArticles(gardees)}</span>
          {retirees > 0 && (
            <span className="text-danger">
              {" "}
              · {traduirePluriel(retirees, "{n} annulé¦article", "{n} annulés¦article")}
            </span>
          )}
        </p>
        <div className="chiffres mt-1 flex flex-wrap items-center gap-x-3 gap-y-1 text-xs leading-5 text-encre-3">
          <span className="flex items-center gap-1.5">
            <AvatarRole
              nom={nom}
              role={indexerParId(donnees.utilisateurs).get(parId ?? "")?.role ?? ""}
              taille="xs"
            />
            {traduire("Pris par {nom}", { nom })}
          </span>
          {preparePar && (
            <span>
              {traduire("Préparé par {nom}", { nom: nomUtilisateur(donnees, preparePar) })}
              {minutesPreparation !== undefined && ` · ${traduire("{n} min", { n: minutesPreparation })}`}
            </span>
          )}
          {servieLe && <span>{traduire("servi à {heure}", { heure: formaterHeure(servieLe) })}</span>}
        </div>
      </div>
      {!annule && (
        <BoutonIcone
          icone={Printer}
          libelle={traduire("Réimprimer le bon")}
          onClick={() => onImprimer(bon, table)}
          className="size-11"
        />
      )}
    </li>
  );
}
