/*
 * Draws a single ticket, either as a large card to be worked on or as a compact row once it is
 * ready, and moves it to its next step. Age sets the colours and the bar of the card, while the
 * state of the preparation sets the status and the button. A press goes through useEcriture to
 * `avancerBon`: "preparation", then "prete" from the card, and "servie" from the row. Nothing here
 * changes the ticket itself; the new state shows when the caller passes an updated one. The button
 * of the card ignores presses for a moment after its place or its step changed.
 */
import { Check, Clock, Flame, Printer, ShoppingBag } from "lucide-react";
import { type ReactNode, useEffect, useState } from "react";
import { libelleFonction } from "@/core/access/libellesRoles";
import type { Role } from "@/core/data/documents/catalogue";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { texteOptions } from "@/domain/catalogue/options";
import {
  type BonStation,
  estEnPreparation,
  type LigneBonStation,
  lignesAFaire,
  type TonAge,
  tonAgeBon,
} from "@/domain/service/bonsEnCours";
import { STATUTS_BON_STATION } from "@/domain/service/bonsStation";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { RETARD_PREPARATION_MINUTES } from "@/domain/service/quarts";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Pastille } from "@/ui/blocks/Pastille";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes } from "@/ui/theme/classes";
import { avancerBon, type EtapeBon } from "./actionsBons";

interface Proprietes {
  bon: BonStation;
  /** Since it was sent. */
  minutes: number;
  /** Place in the grid. */
  rang: number;
  /** Name of who began it, when that is somebody else. */
  preparateur?: string;
  onImprimer: (bon: BonStation) => void;
}

/**
 * Colours of the minutes chip; the frame and the bar get theirs from `couleurs`.
 */
const AGES: Record<TonAge, string> = {
  danger: "bg-danger-plein text-white",
  alerte: "bg-alerte/12 text-alerte ring-1 ring-alerte/40 ring-inset",
  normal: "bg-surface-2 text-encre-2",
};

/**
 * Age wins over progress: a late ticket is red or orange whether it was begun or not. The state of
 * the preparation makes a difference for the normal tone only.
 */
function couleurs(ton: TonAge, enPreparation: boolean): { bord: string; barre: string } {
  if (ton === "danger") return { bord: "border-danger", barre: "bg-danger" };
  if (ton === "alerte") return { bord: "border-alerte", barre: "bg-alerte" };
  return enPreparation
    ? { bord: "border-laiton", barre: "bg-laiton" }
    : { bord: "border-info", barre: "bg-info" };
}

/** A busy evening fills several screens with tickets: only those near the screen are laid out and painted. */
const SI_VISIBLE = "[content-visibility:auto]";

/** One send, as the person who makes it reads it from across the kitchen. */
export function CarteBon(proprietes: Proprietes) {
  // `rang` isn't read here; it travels with `proprietes` to BoutonAvancer, which needs it to
  // notice a move.
  const { bon, minutes, preparateur, onImprimer } = proprietes;
  const enPreparation = estEnPreparation(bon);
  const ton = tonAgeBon(minutes);
  const { bord, barre } = couleurs(ton, enPreparation);
  // Counts what `lignesAFaire` returns, while the list further down draws `bon.lignes` whole,
  // cancelled lines included. The number in the heading can therefore differ from the sum of the
  // quantities in sight.
  const n = quantiteArticles(lignesAFaire(bon));
  const { libelle, ton: tonStatut } = STATUTS_BON_STATION[enPreparation ? "preparation" : "envoye"];
  // Parts that don't apply are passed as falsy values, so the separators are left to `joindre`.
  // The start time and the preparer are given only while the ticket is in preparation.
  const details = joindre(
    formaterHeure(bon.creeLe),
    compterArticles(n),
    bon.tableDe && traduire("table de {nom}", { nom: bon.tableDe }),
    enPreparation &&
      bon.commenceLe &&
      traduire("commencé à {heure}", { heure: formaterHeure(bon.commenceLe) }),
    enPreparation && preparateur,
  );
  const fonction = libelleFonction(bon);
  // Share of the allowed preparation time, kept between 4 and 100. A ticket just sent gives 0 and
  // is raised to 4, so that a sliver of the bar shows; half the time gives 50; twice the time
  // gives 200 and is cut to 100, so the bar never outgrows its track.
  const avancement = Math.min(100, Math.max(4, (minutes * 100) / RETARD_PREPARATION_MINUTES));
  // The intrinsic height stands in for a card not yet laid out, 18rem at first and then its last
  // known size; without it the scrollbar would jump as cards come near. A table name of more than
  // 10 characters gets the smaller type: "Table 4" stays large, "Terrasse 12" has 11 and shrinks.
  return (
    <CadreCarte
      role="group"
      aria-label={bon.table}
      data-bon={bon.cle}
      className={classes(
        "relative flex animate-monter flex-col overflow-hidden [contain-intrinsic-height:auto_18rem]",
        SI_VISIBLE,
        bord,
      )}
    >
      <span aria-hidden="true" className="h-1.5 shrink-0 bg-surface-2">
        <span className={classes("block h-full", barre)} style={{ width: `${avancement}%` }} />
      </span>
      <div className="flex items-start gap-3 px-3.5 pt-3">
        <div className="min-w-0 flex-1">
          <h2
            className={classes(
              "font-bold wrap-anywhere",
              bon.table.length > 10 ? "text-lg leading-6" : "text-2xl leading-8",
            )}
          >
            {bon.emporter && <IconeEmporter />}
            {bon.table}
          </h2>
          <p className="chiffres text-petit leading-4.5 text-encre-2">{details}</p>
        </div>
        <div className="flex shrink-0 flex-col items-end gap-1.5">
          <span
            className={classes(
              "chiffres flex h-8 items-center gap-1.5 rounded-lg px-2 text-lg font-bold",
              AGES[ton],
            )}
          >
            <Clock className="size-4" />
            {minutes} min
          </span>
          <Pastille ton={tonStatut} point={enPreparation}>
            {libelle}
          </Pastille>
        </div>
      </div>
      <Personne {...bon} className="px-3.5 pt-1.5">
        {traduire("Pris par")} <b className="font-semibold text-encre">{bon.serveur}</b>
        {fonction && ` · ${fonction}`}
      </Personne>
      <ul className="mt-3 border-t border-trait px-3.5 py-1">
        {bon.lignes.map((ligne) => (
          <LigneDeBon key={ligne._id} ligne={ligne} />
        ))}
      </ul>
      <div className="mt-auto flex gap-2 p-2.5 pt-1.5">
        <BoutonIcone
          variante="secondaire"
          taille="lg"
          icone={Printer}
          libelle={traduire("Imprimer le bon")}
          onClick={() => onImprimer(bon)}
        />
        <BoutonAvancer {...proprietes} enPreparation={enPreparation} />
      </div>
    </CadreCarte>
  );
}

/**
 * Sized in em to follow the two heading sizes. It has a label because nothing else on the card
 * says that the order is to take away.
 */
const IconeEmporter = () => (
  <ShoppingBag
    role="img"
    aria-label={traduire("À emporter")}
    className="mr-2 inline-block size-[1.1em] align-[-0.15em] text-laiton"
  />
);

interface ProprietesPersonne {
  serveur: string;
  role: Role | "";
  className?: string;
  children: ReactNode;
}

/**
 * Receives a whole ticket by spreading and uses just the server and the role. Callers put
 * `className` after the spread, so that theirs wins.
 */
const Personne = ({ serveur, role, className, children }: ProprietesPersonne) => (
  <p className={classes("flex items-center gap-2 text-petit leading-5 text-encre-2", className)}>
    <AvatarRole nom={serveur} role={role} taille="xs" />
    <span className="min-w-0 wrap-anywhere">{children}</span>
  </p>
);

function LigneDeBon({ ligne }: { ligne: LigneBonStation }) {
  const { qte, nom, options, pour, note, statut } = ligne;
  // A cancelled line stays in the list, struck through, so that somebody who has already read it
  // learns not to make it. Its note gives way to the cancellation label, while options and
  // recipient remain.
  const annulee = statut === "annulee";
  const choix = texteOptions(options);
  return (
    <li className="flex gap-3 border-trait py-2 not-first:border-t">
      <span
        className={classes(
          "chiffres grid h-10 min-w-10 shrink-0 place-items-center rounded-lg px-1.5 text-2xl font-bold",
          annulee ? "bg-danger/10 text-danger" : "bg-surface-2",
        )}
      >
        {texteDecimal(qte)}
      </span>
      <div className="min-w-0 flex-1 pt-1 wrap-anywhere">
        <p
          className={classes(
            "text-xl leading-7 font-semibold",
            annulee && "font-normal text-encre-3 line-through",
          )}
        >
          {nom}
        </p>
        {choix && <p className="text-lg leading-6 text-encre-2">{choix}</p>}
        {pour && (
          <p className="text-petit leading-5 text-encre-3">{traduire("Pour : {nom}", { nom: pour })}</p>
        )}
        {annulee ? (
          <Pastille ton="danger" className="mt-1">
            {traduire("Annulé, ne pas préparer")}
          </Pastille>
        ) : (
          note && (
            <p className="mt-1 rounded-lg bg-alerte/10 px-2.5 py-1.5 text-lg leading-6 font-semibold text-alerte">
              {note}
            </p>
          )
        )}
      </div>
    </li>
  );
}

/** Longer than the second half of a hasty double tap. */
const REPOS = 600;

/** True for a moment after the value changed. */
function useVientDeChanger(valeur: string): boolean {
  // Starts equal to the value, so a card that has just appeared can be pressed at once.
  const [posee, setPosee] = useState(valeur);
  useEffect(() => {
    // Accepts the new value after the pause. A further change clears the timer and starts the wait
    // again: changes at 0 and 400 ms keep the result true until 1000 ms.
    const minuterie = setTimeout(() => setPosee(valeur), REPOS);
    return () => clearTimeout(minuterie);
  }, [valeur]);
  // Compared while rendering, so the very render that brings the change already returns true; a
  // flag set in the effect would come after it. A value that returns to the accepted one within
  // the pause gives false immediately.
  return posee !== valeur;
}

/**
 * The next step of a ticket. When the ticket has just moved under the finger, or changed by another tablet, the press
 * was meant for what stood there before: it does nothing.
 */
function BoutonAvancer({ bon, rang, enPreparation }: Proprietes & { enPreparation: boolean }) {
  const { occupe, ecrire } = useEcriture();
  const etape: EtapeBon = enPreparation ? "prete" : "preparation";
  // Joins place and step so that either change triggers the pause. When a ticket ahead leaves, "2
  // prete" becomes "1 prete"; when the ticket is begun, "1 preparation" becomes "1 prete", which
  // stops the second tap of a double tap from declaring it ready.
  const bouge = useVientDeChanger(`${rang} ${etape}`);
  // `aria-disabled` doesn't block clicks, so the handler checks `bouge` itself. The full opacity
  // keeps the button from flickering at each move, and `undefined` removes the attribute once the
  // pause is over.
  return (
    <Bouton
      variante={enPreparation ? "succes" : "principal"}
      taille="lg"
      icone={enPreparation ? Check : Flame}
      chargement={occupe}
      aria-disabled={bouge || undefined}
      onClick={() => bouge || ecrire(() => avancerBon(bon, etape))}
      className="flex-1 text-lg font-semibold aria-disabled:opacity-100"
    >
      {enPreparation ? traduire("Prêt à servir¦ticket") : traduire("Commencer")}
    </Bouton>
  );
}

/** "2 Poulet DG (Plantain), 1 Ndolé" */
export const texteArticles = (lignes: readonly Pick<LigneBonStation, "qte" | "nom" | "options">[]): string =>
  lignes
    .map(({ qte, nom, options }) => {
      const choix = texteOptions(options);
      // Relies on `texteOptions` giving an empty string when there are no options: the brackets
      // then vanish, whereas undefined would be printed as a word.
      return `${texteDecimal(qte)} ${nom}${choix && ` (${choix})`}`;
    })
    .join(", ");

/** A ticket that waits for its waiter. `minutes`: since it was ready. */
export function CarteBonPret({
  bon,
  minutes,
  onImprimer,
}: Pick<Proprietes, "bon" | "minutes" | "onImprimer">) {
  // One per row, so writing one ticket doesn't show the others as busy.
  const { occupe, ecrire } = useEcriture();
  // The serving button appears only for a ticket with `reglee` set; otherwise the row offers
  // nothing but the reprint. The article text comes from `lignesAFaire`, like the count on the
  // card.
  return (
    <li
      className={classes(
        "flex items-center gap-3 rounded-xl border border-succes/40 bg-succes/7 py-2.5 pr-2.5 pl-4 [contain-intrinsic-height:auto_6rem]",
        SI_VISIBLE,
      )}
    >
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-baseline gap-x-3">
          <span className="text-xl font-bold wrap-anywhere">{bon.table}</span>
          <span className="chiffres text-petit text-succes">
            {traduire("prêt depuis {n} min", { n: minutes })}
          </span>
        </p>
        <p className="text-titre leading-5.5 wrap-anywhere">{texteArticles(lignesAFaire(bon))}</p>
        <Personne {...bon} className="mt-1">
          {traduire("À remettre à")} <b className="font-semibold text-encre">{bon.serveur}</b>
        </Personne>
      </div>
      {bon.reglee && (
        <Bouton
          variante="succes"
          icone={Check}
          chargement={occupe}
          onClick={() => ecrire(() => avancerBon(bon, "servie"))}
        >
          {traduire("Marquer servi")}
        </Bouton>
      )}
      <BoutonIcone
        taille="lg"
        icone={Printer}
        libelle={traduire("Réimprimer le bon")}
        onClick={() => onImprimer(bon)}
      />
    </li>
  );
}
