/*
 * Draws the events screen: a month grid, the events to come with what they owe, and the deposits
 * still held. The data and today's date come from useEvenements; bars, payment follow-up and
 * deposit list are all derived from the same array of events, then handed to their cards. A click
 * on a bar or a row goes through ouvrir, which sets the window state shown by FenetreOuverte and
 * may also turn the grid to another month. With neither an active hall nor equipment to rent, a
 * prompt to add halls replaces the whole screen.
 */
import { CalendarPlus, HandCoins, PartyPopper } from "lucide-react";
import { useCallback, useMemo, useState } from "react";
import { Link } from "react-router";
import { aDroit } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { ajouterMinutes, dateCourte, plusTardif } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { etatEcheancier, prochaineEcheance } from "@/domain/bookings/echeancier";
import {
  cautionEvenement,
  comptesEvenement,
  ETATS_EVENEMENT,
  type EvenementSuivi,
  evenementsSuivis,
  type StatutEvenement,
  sallesEnDouble,
} from "@/domain/bookings/evenements";
import { lieuEvenement } from "@/domain/bookings/textesEvenement";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { GrilleMois } from "@/ui/grid/GrilleMois";
import { classes } from "@/ui/theme/classes";
import { FENETRES, type FenetreEvenements, FICHES } from "./fenetres";
import { useEvenements } from "./useEvenements";

/** On a phone they are too thin for a text, and for a tint. */
const BARRES: Record<StatutEvenement, string> = {
  devis: "border border-dashed border-trait-fort bg-surface-2 text-encre-2 max-sm:border-encre-3",
  option: "bg-laiton/15 text-laiton max-sm:bg-laiton",
  expire: "bg-surface-3 text-encre-3 line-through",
  confirme: "bg-succes/15 text-succes max-sm:bg-succes",
  termine: "bg-info/15 text-info max-sm:bg-info",
  annule: "bg-surface-3 text-encre-3 line-through",
};

/** The halls month by month, what is to come and what is still owed. */
export function EcranEvenements() {
  const { donnees, aujourdhui, tous } = useEvenements();
  // The initialiser runs at the first render. Afterwards the month changes through ChoixDate or
  // ouvrir, so a new value of today does not pull the user away from the month being read.
  const [mois, setMois] = useState(() => moisDe(aujourdhui));
  const [fenetre, setFenetre] = useState<FenetreEvenements>();
  // When this runs, fenetre is still the window being left, which tells a card that follows the
  // entry form from a card opened by a click. That is why fenetre is a dependency: with an older
  // value the month would not follow a newly saved event.
  const ouvrir = useCallback(
    (suivante: FenetreEvenements | undefined) => {
      setFenetre(suivante);
      // What was just typed is in sight, whatever its month.
      const saisi = fenetre?.genre === "saisie" && suivante?.genre === "evenement" && suivante.evenementId;
      // The store is read directly because the events of the last render may predate the save.
      // With January on the grid, saving an event that starts on 14 March turns the grid to March.
      const evenement = indexerParId(evenementsSuivis(donneesLocales.getState(), aujourdhui)).get(
        saisi || "",
      );
      if (evenement) setMois(moisDe(jourLocal(evenement.debut)));
    },
    [fenetre, aujourdhui],
  );
  // Inactive halls are left out, so closing the last one counts as having none.
  const salles = donnees.ressources.filter(({ genre, actif }) => genre === "salle" && actif);
  const materiel = donnees.produits.some(({ actif, parc }) => actif && parc);
  // With one active hall its name would be the same on the bars, so the place is added from two
  // halls up, or when the event has no hall.
  const plusieurs = salles.length > 1;
  const { ressources } = donnees;
  // Only the resources are given to lieuEvenement, which lets the memo depend on them instead of
  // on all the data. A new collection read in here must join the dependencies.
  const barres = useMemo(
    () =>
      tous
        .filter(({ statut }) => statut !== "annule")
        .map((evenement) => {
          // The last day is taken one minute before the end: an event from 18:00 on the 14th to
          // 00:00 on the 15th gives 23:59 on the 14th, so its bar stays on one day. The start is
          // compared as well, for an event whose end equals its start.
          const { _id: id, numero, titre, debut, fin, salleId, statut } = evenement;
          const contenu = joindre(titre, (plusieurs || !salleId) && lieuEvenement({ ressources }, evenement));
          return {
            id,
            du: jourLocal(debut),
            // Midnight ends a day: it begins no other.
            au: jourLocal(plusTardif(debut, ajouterMinutes(fin, -1))),
            nom: `${numero} ${contenu}`,
            contenu,
            className: BARRES[statut],
          };
        }),
    [tous, ressources, plusieurs],
  );

  // This return must stay below the hooks, since React needs them called in the same order at each
  // render. Rentable equipment is enough to keep the screen, because an event may have no hall.
  if (!salles.length && !materiel) return <SansSalle />;

  // Quotes, options and confirmed events remain. The test is on the end day, so an event that
  // began yesterday and ends today is still listed.
  const aVenir = tous
    .filter(
      ({ statut, fin }) => !["annule", "termine", "expire"].includes(statut) && jourLocal(fin) >= aujourdhui,
    )
    .map((evenement) => suivreVersements(donnees, evenement, aujourdhui));
  // Counts events, not instalments: an event adds one at most, however many of its payments are
  // late.
  const enRetard = aVenir.filter(({ retard }) => retard).length;
  // Starts from all events, cancelled and finished ones included, because the money of a
  // called-off event may still be in hand. A deposit leaves the list once etatLieux is set.
  const cautions = tous.filter((evenement) => {
    const { recue, etatLieux } = cautionEvenement(donnees, evenement);
    return recue > 0 && !etatLieux;
  });
  // A subset of the deposits above: those whose event is over, and which can be handed back now.
  const aRendre = cautions.filter((evenement) => estPasse(evenement, aujourdhui)).length;
  const ouvrirFiche = (evenementId: string) => ouvrir({ genre: "evenement", evenementId });
  const doubles = sallesEnDouble(tous);

  return (
    <CadreEcran
      titre={traduire("Événements")}
      sousTitre={joindre(
        traduirePluriel(aVenir.length, "{n} événement à venir", "{n} événements à venir"),
        enRetard > 0 && traduirePluriel(enRetard, "{n} versement en retard", "{n} versements en retard"),
        aRendre > 0 && traduirePluriel(aRendre, "{n} caution à rendre", "{n} cautions à rendre"),
      )}
      choix={<ChoixDate pas="mois" valeur={mois} onChange={setMois} />}
      gestes={[
        {
          libelle: traduire("Nouvel événement"),
          icone: CalendarPlus,
          agir: () => ouvrir({ genre: "saisie" }),
        },
      ]}
    >
      {doubles.length > 0 && (
        <Encart ton="danger">
          {traduire("Une salle est confirmée pour deux événements en même temps : {liste}.", {
            liste: doubles.map(({ numero, titre }) => `${numero} ${titre}`).join(", "),
          })}
        </Encart>
      )}
      <div className="grid items-start gap-4 xl:grid-cols-[minmax(0,1fr)_24rem]">
        <CadreCarte className="overflow-hidden">
          <GrilleMois
            mois={mois}
            aujourdhui={aujourdhui}
            evenements={barres}
            onEvenement={ouvrirFiche}
            onJour={(choisi) => ouvrir({ genre: "saisie", jour: choisi })}
          />
        </CadreCarte>
        <div className="flex flex-col gap-4">
          <AVenir evenements={aVenir} onOuvrir={ouvrirFiche} />
          {cautions.length > 0 && <Cautions evenements={cautions} onOuvrir={ouvrirFiche} />}
        </div>
      </div>
      <FenetreOuverte table={FENETRES} fiches={FICHES} fenetre={fenetre} ouvrir={ouvrir} />
    </CadreEcran>
  );
}

/**
 * Shown in place of the grid. The link leads to the admin page, so it appears for a user holding
 * the admin right; the others get the text alone.
 */
const SansSalle = () => (
  <CadreEcran titre={traduire("Événements")}>
    <CadreCarte>
      <EtatVide
        icone={PartyPopper}
        titre={traduire("Ajoutez vos salles")}
        description={traduire(
          "Dans Gestion › Salles : chaque salle avec sa capacité. Vous louez seulement du matériel ? Indiquez la quantité en location de vos chaises, bâches… dans leur fiche article.",
        )}
        action={
          aDroit(utilisateurCourant().role, "admin") && (
            <Link to="/admin?onglet=salles" className="bouton bouton-principal h-11 px-4 text-sm">
              {traduire("Ajouter une salle")}
            </Link>
          )
        }
      />
    </CadreCarte>
  </CadreEcran>
);

/**
 * An event that ends today is not yet past: if today is the 10th, one ending on the 9th passes the
 * test and one ending on the 10th does not. Finished or cancelled status is enough by itself,
 * whatever the date.
 */
const estPasse = ({ fin, statut }: EvenementSuivi, aujourdhui: Jour): boolean =>
  jourLocal(fin) < aujourdhui || statut === "termine" || statut === "annule";

/** What a confirmed event still owes, and when. */
function suivreVersements(donnees: Collections, evenement: EvenementSuivi, aujourdhui: Jour) {
  const { total, paye, reste } = comptesEvenement(donnees, evenement);
  // The schedule is looked at for confirmed events with something left to pay. A quote or an
  // option therefore has no instalment here, even when its planned dates are behind.
  const echeance =
    evenement.statut === "confirme" && reste > 0
      ? prochaineEcheance(etatEcheancier(evenement.echeancier, { paye, reste }, aujourdhui))
      : undefined;
  // Without an instalment the comparison is against undefined, so retard is false rather than
  // missing.
  return { evenement, total, reste, echeance, retard: echeance?.etat === "enRetard" };
}

/**
 * Picks one of three texts: the next instalment with its date, the bare remainder, or paid. Its
 * two arguments must come from the same suivreVersements result to agree with each other.
 */
function resteDu({
  reste,
  echeance,
}: Pick<ReturnType<typeof suivreVersements>, "reste" | "echeance">): string {
  if (echeance)
    return traduire("{montant} le {date}", {
      montant: formaterMontant(echeance.du),
      date: dateCourte(echeance.date),
    });
  // Reached when no instalment was found. A remainder of 50,000 then shows without a date, and
  // zero reads as paid.
  return reste > 0 ? traduire("reste {montant}", { montant: formaterMontant(reste) }) : traduire("Payé");
}

interface ProprietesAVenir {
  /**
   * The row type is taken from suivreVersements, so a field added to its result reaches the list
   * and its rows without a second declaration.
   */
  evenements: readonly ReturnType<typeof suivreVersements>[];
  onOuvrir: (evenementId: string) => void;
}

/**
 * The rows keep the order of the array received; nothing is sorted here. The follow-up object is
 * spread onto each row, so its field names are also the prop names of LigneAVenir.
 */
const AVenir = ({ evenements, onOuvrir }: ProprietesAVenir) => (
  <CadreCarte>
    <EnteteCarte titre={traduire("À venir")} />
    {evenements.length === 0 ? (
      <EtatVide
        icone={CalendarPlus}
        titre={traduire("Aucun événement à venir")}
        description={traduire("Touchez un jour du calendrier pour préparer un devis.")}
      />
    ) : (
      <ul className="divide-y divide-trait">
        {evenements.map((suivi) => (
          <LigneAVenir key={suivi.evenement._id} {...suivi} onOuvrir={onOuvrir} />
        ))}
      </ul>
    )}
  </CadreCarte>
);

/**
 * Amounts and lateness arrive ready made and are not worked out again. The payment line is kept
 * for confirmed events, since the other statuses carry no instalment and would show a remainder
 * nobody has agreed to pay yet.
 */
function LigneAVenir({
  evenement,
  total,
  reste,
  echeance,
  retard,
  onOuvrir,
}: ProprietesAVenir["evenements"][number] & Pick<ProprietesAVenir, "onOuvrir">) {
  const { donnees } = useEvenements();
  const { _id, numero, titre, debut, statut, optionJusquau, client } = evenement;
  const { libelle, ton } = ETATS_EVENEMENT[statut];
  return (
    <li>
      <button
        type="button"
        onClick={() => onOuvrir(_id)}
        className="flex w-full items-start gap-3 px-4 py-3 text-left transition-colors hover:bg-surface-2 focus-visible:-outline-offset-2"
      >
        <span className="chiffres w-14 shrink-0 text-petit font-semibold text-encre-2">
          {dateCourte(jourLocal(debut))}
        </span>
        <span className="min-w-0 flex-1">
          <span className="block font-medium wrap-anywhere">{titre}</span>
          <span className="block text-xs text-encre-3">
            {joindre(numero, lieuEvenement(donnees, evenement), client.nom)}
          </span>
          <span className="mt-1 flex flex-wrap items-center gap-2">
            <Pastille ton={ton}>{libelle}</Pastille>
            {statut === "option" && optionJusquau && (
              <span className="text-xs text-alerte">
                {traduire("jusqu’au {date}", { date: dateCourte(optionJusquau) })}
              </span>
            )}
          </span>
        </span>
        <span className="shrink-0 text-right">
          <Montant valeur={total} className="font-semibold" />
          {statut === "confirme" && (
            <span className={classes("block text-xs", retard ? "font-medium text-danger" : "text-encre-3")}>
              {joindre(resteDu({ reste, echeance }), retard && traduire("en retard"))}
            </span>
          )}
        </span>
      </button>
    </li>
  );
}

interface ProprietesCautions {
  evenements: readonly EvenementSuivi[];
  onOuvrir: (evenementId: string) => void;
}

/**
 * The caller has already kept the events with a deposit in hand and skips this card when there are
 * none, so no empty state is drawn. The amount is worked out again from the data for each row.
 */
function Cautions({ evenements, onOuvrir }: ProprietesCautions) {
  const { donnees, aujourdhui } = useEvenements();
  return (
    <CadreCarte>
      <EnteteCarte icone={HandCoins} titre={traduire("Cautions détenues")} />
      <ul className="divide-y divide-trait">
        {evenements.map((evenement) => (
          <LigneCaution
            key={evenement._id}
            evenement={evenement}
            montant={cautionEvenement(donnees, evenement).recue}
            aRendre={estPasse(evenement, aujourdhui)}
            onOuvrir={onOuvrir}
          />
        ))}
      </ul>
    </CadreCarte>
  );
}

interface ProprietesCaution {
  evenement: EvenementSuivi;
  /**
   * What was actually received, which may differ from the deposit agreed on the event.
   */
  montant: number;
  aRendre: boolean;
  onOuvrir: (evenementId: string) => void;
}

/**
 * When aRendre is false the deposit is held for an event still ahead or under way, and the row
 * says it goes back afterwards.
 */
const LigneCaution = ({ evenement, montant, aRendre, onOuvrir }: ProprietesCaution) => (
  <li>
    <button
      type="button"
      onClick={() => onOuvrir(evenement._id)}
      className="flex w-full items-center gap-3 px-4 py-2.5 text-left transition-colors hover:bg-surface-2 focus-visible:-outline-offset-2"
    >
      <span className="min-w-0 flex-1">
        <span className="block font-medium wrap-anywhere">{evenement.titre}</span>
        <span className="block text-xs text-encre-3">
          {joindre(evenement.numero, dateCourte(jourLocal(evenement.debut)), evenement.client.nom)}
        </span>
      </span>
      <span className="shrink-0 text-right">
        <Montant valeur={montant} className="font-semibold" />
        <span className={classes("block text-xs", aRendre ? "text-alerte" : "text-encre-3")}>
          {aRendre ? traduire("à rendre") : traduire("après l’événement")}
        </span>
      </span>
    </button>
  </li>
);
