/*
 * Shows the live tickets of a station: figures on top, filters, then the cards to be made and
 * those ready to be served. Everything is drawn from one ResumeBons handed down by the caller, so
 * the tiles, the tab counts and the grid agree with each other. The chosen filter is also the
 * caller's: tiles and tabs report a choice through callbacks, and it comes back as a prop that
 * picks the list in BonsEnDirect. Ages are worked out from the `maintenant` received, not from a
 * clock of their own.
 */
import { BellRing, CircleCheckBig, Clock, Flame, ReceiptText } from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { minutesDepuis } from "@/core/settings/fuseaux";
import { compterArticles } from "@/core/settings/nombres";
import {
  type BonStation,
  instantPret,
  lignesAFaire,
  type ResumeBons,
  tonAgeBon,
} from "@/domain/service/bonsEnCours";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { classes, type Icone } from "@/ui/theme/classes";
import { CarteBon, CarteBonPret } from "./CarteBon";

/**
 * These values are also the keys of `parFiltre` in BonsEnDirect, so a new filter needs a list
 * there.
 */
export type FiltreBons = "tous" | "nouveaux" | "preparation";

interface ProprietesTuiles {
  resume: ResumeBons;
  /** What the tickets in sight are filtered by. */
  filtre?: FiltreBons;
  /** Shows the tickets, and those of a filter when one is given. */
  onVoir: (filtre?: FiltreBons) => void;
}

/**
 * Indexed by the result of `tonAgeBon`, so each tone needs an entry, even an empty one.
 */
const TONS_ATTENTE = { normal: "", alerte: "text-alerte", danger: "text-danger" } as const;

/** What waits, in figures that are read while walking by; they stay in sight when the tickets scroll. */
export function TuilesBons({ resume, filtre, onVoir }: ProprietesTuiles) {
  const { nouveaux, preparation, prets, attenteMax } = resume;
  // Makes a tile a toggle. With "nouveaux" active, pressing that tile asks for "tous", while
  // pressing the other asks for "preparation". When `filtre` is undefined, neither tile looks
  // pressed and a press applies its own filter.
  const filtrer = (choisi: FiltreBons) => ({
    "aria-pressed": filtre === choisi,
    onClick: () => onVoir(filtre === choisi ? "tous" : choisi),
  });
  // The opaque background hides the cards that scroll under the sticky row. The ready tile calls
  // `onVoir` through an arrow so that the click event isn't taken for a filter; without an
  // argument, the current filter stays. The waiting time has no action and is therefore not a
  // button.
  return (
    <div className="sticky top-0 z-10 -mx-1 grid grid-cols-4 gap-2 bg-fond px-1 py-2 max-sm:py-1 sm:gap-3">
      <TuileBons
        icone={ReceiptText}
        libelle={traduire("Nouveaux")}
        valeur={nouveaux.length}
        className={classes(nouveaux.length > 0 && "border-info bg-info/10 text-info")}
        {...filtrer("nouveaux")}
      />
      <TuileBons
        icone={Flame}
        libelle={traduire("En préparation")}
        valeur={preparation.length}
        {...filtrer("preparation")}
      />
      <TuileBons
        icone={BellRing}
        libelle={traduire("Prêts à servir¦bons")}
        valeur={prets.length}
        className={classes(prets.length > 0 && "text-succes")}
        onClick={() => onVoir()}
      />
      <TuileBons
        icone={Clock}
        libelle={traduire("Attente max.")}
        valeur={
          <>
            {attenteMax} <span className="max-sm:text-petit">min</span>
          </>
        }
        className={TONS_ATTENTE[tonAgeBon(attenteMax)]}
      />
    </div>
  );
}

interface ProprietesTuile {
  icone: Icone;
  libelle: string;
  /**
   * A node rather than a number, because the waiting time adds a smaller "min" to its figure.
   */
  valeur: ReactNode;
  className?: string;
  "aria-pressed"?: boolean;
  /**
   * Its presence decides whether the tile is a button.
   */
  onClick?: () => void;
}

function TuileBons({ icone: Symbole, libelle, valeur, className, onClick, ...etat }: ProprietesTuile) {
  // A tile without action must not take the keyboard focus or be announced as a button, so it
  // becomes a div. The `type` is added for the button alone, where it prevents the submitting of a
  // surrounding form.
  const Element = onClick ? "button" : "div";
  return (
    <Element
      {...etat}
      {...(onClick && { type: "button" })}
      onClick={onClick}
      className={classes(
        "carte flex min-h-14 min-w-0 flex-col justify-center gap-x-3 px-2 py-1.5 max-lg:py-1 text-left sm:px-3 lg:flex-row lg:items-center lg:justify-between lg:px-4",
        onClick &&
          "transition-colors hover:border-trait-fort aria-pressed:outline-2 aria-pressed:outline-laiton",
        className,
      )}
    >
      <span className="flex min-w-0 items-center gap-2 text-2xs leading-3.5 text-encre-2 max-lg:order-last sm:text-petit sm:leading-4">
        <Symbole className="size-4 max-xl:hidden" />
        {libelle}
      </span>
      <span className="chiffres shrink-0 text-xl leading-7 max-lg:leading-6 font-bold whitespace-nowrap sm:text-2xl">
        {valeur}
      </span>
    </Element>
  );
}

interface ProprietesFiltres {
  resume: ResumeBons;
  filtre: FiltreBons;
  onFiltrer: (filtre: FiltreBons) => void;
}

/** On a phone the tiles filter: the tickets need the room. */
export function FiltresBons({ resume, filtre, onFiltrer }: ProprietesFiltres) {
  const { actifs, nouveaux, preparation } = resume;
  // Counts over the active tickets whatever the filter, like the number of tickets beside it;
  // choosing a tab doesn't change this total.
  const articles = quantiteArticles(actifs.flatMap(lignesAFaire));
  // Both parts are hidden on a phone. Below the widest layout the separator disappears and the
  // article count drops to its own line.
  return (
    <>
      <Onglets
        className="max-sm:hidden"
        libelle={traduire("Bons")}
        valeur={filtre}
        onChange={onFiltrer}
        options={[
          { id: "tous", libelle: traduire("Tous"), compte: actifs.length },
          { id: "nouveaux", libelle: traduire("Nouveaux"), compte: nouveaux.length },
          { id: "preparation", libelle: traduire("En préparation"), compte: preparation.length },
        ]}
      />
      <p className="chiffres ml-auto text-xs leading-4 text-encre-2 max-sm:hidden xl:text-petit">
        {traduirePluriel(actifs.length, "{n} bon", "{n} bons")}
        <span className="max-xl:hidden"> · </span>
        <span className="max-xl:block">{compterArticles(articles)}</span>
      </p>
    </>
  );
}

interface Proprietes {
  resume: ResumeBons;
  /**
   * In milliseconds, shared by the cards so that their ages are measured at the same instant.
   */
  maintenant: number;
  filtre: FiltreBons;
  /**
   * Changes the wording of the empty state, which promises a sound signal only when there will be
   * one.
   */
  sonActif: boolean;
  onImprimer: (bon: BonStation) => void;
}

/** The tickets to be made, then those that wait for their waiter. */
export function BonsEnDirect({ resume, maintenant, filtre, sonActif, onImprimer }: Proprietes) {
  const { actifs, nouveaux, preparation, prets } = resume;
  const parFiltre = { tous: actifs, nouveaux, preparation };
  // The two empty states exclude each other. Without active tickets, "Tout est à jour" shows
  // whatever the filter. With 3 tickets, all new, and the filter on "preparation", the second says
  // that none is in preparation; it can't occur for "tous", whose list is `actifs` itself, hence a
  // choice between two titles. Ready tickets ignore the filter, and their minutes run from
  // `instantPret`, not from the sending.
  return (
    <div className="flex flex-col gap-3">
      <Grille bons={parFiltre[filtre]} maintenant={maintenant} onImprimer={onImprimer} />
      {!actifs.length && (
        <EtatVide
          icone={CircleCheckBig}
          titre={traduire("Tout est à jour")}
          description={
            sonActif
              ? traduire(
                  "Aucune commande en attente. Les nouveaux bons apparaîtront ici automatiquement, avec un signal sonore.",
                )
              : traduire("Aucune commande en attente. Les nouveaux bons apparaîtront ici automatiquement.")
          }
        />
      )}
      {actifs.length > 0 && !parFiltre[filtre].length && (
        <EtatVide
          icone={ReceiptText}
          titre={filtre === "nouveaux" ? traduire("Aucun nouveau bon") : traduire("Aucun bon en préparation")}
        />
      )}
      {prets.length > 0 && (
        <section aria-label={traduire("Prêts, en attente du serveur")} className="mt-2">
          <h2 className="mb-2 flex items-center gap-2.5 text-titre font-semibold">
            {traduire("Prêts, en attente du serveur")}
            <span className="chiffres rounded-full bg-succes/10 px-2 text-petit leading-5.5 text-succes">
              {prets.length}
            </span>
          </h2>
          <ul className="grid gap-2.5 lg:grid-cols-2">
            {prets.map((bon) => (
              <CarteBonPret
                key={bon.cle}
                bon={bon}
                minutes={minutesDepuis(instantPret(bon), maintenant)}
                onImprimer={onImprimer}
              />
            ))}
          </ul>
        </section>
      )}
    </div>
  );
}

interface ProprietesGrille extends Pick<Proprietes, "maintenant" | "onImprimer"> {
  bons: readonly BonStation[];
}

function Grille({ bons, maintenant, onImprimer }: ProprietesGrille) {
  // Selects the users alone, so that a change in another list doesn't by itself render the grid
  // again.
  const utilisateurs = useStore(donneesLocales, (donnees) => donnees.utilisateurs);
  const moi = useUtilisateur()?._id;
  // The key is the ticket's, not its index: a card keeps its state when it moves up, and so can
  // notice that its `rang` changed. Keyed by index, the state would stay with the place. The
  // preparer's name is left out when nobody has begun or when it is the current user.
  return (
    <div className="grid items-start gap-3 sm:grid-cols-[repeat(auto-fill,minmax(17.5rem,1fr))]">
      {bons.map((bon, rang) => (
        <CarteBon
          key={bon.cle}
          bon={bon}
          rang={rang}
          minutes={minutesDepuis(bon.creeLe, maintenant)}
          preparateur={
            bon.commencePar && bon.commencePar !== moi
              ? nomUtilisateur({ utilisateurs }, bon.commencePar)
              : undefined
          }
          onImprimer={onImprimer}
        />
      ))}
    </div>
  );
}
