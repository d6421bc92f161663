/*
 * Fields for a day and for a time that can be typed or picked in a panel. A shared generic field
 * holds the text, whether it was left, and whether the panel is open; the day and time fields tell
 * it how to read, write, refuse and pick. Typed text gets its separators, goes through `lire`, and
 * reaches the owner as a value or as an empty string. A pick skips the reading and goes to the
 * owner directly.
 */
import { CalendarDays, Clock } from "lucide-react";
import { type ComponentProps, type ReactNode, useRef, useState } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { completerSeparateurs, lireHeure, lireJour, texteJour } from "@/core/settings/jours";
import { deuxChiffres } from "@/core/settings/nombres";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Volet } from "@/ui/blocks/Flottant";
import { classes, type Icone } from "@/ui/theme/classes";
import { type Bornes, Calendrier, dansBornes } from "./Calendrier";
import { ContexteChamp, useAttributsChamp } from "./contexteChamp";
import { Saisie } from "./Saisie";
import { useTexteSaisi } from "./useTexteSaisi";

interface ProprietesMoment<T extends string>
  extends Omit<ComponentProps<"input">, "value" | "onChange" | "min" | "max"> {
  /** Empty while nothing readable is typed. */
  valeur: T | "";
  /** A method, so that the field of a form that refuses to be empty is taken as well. */
  onChange(valeur: T | ""): void;
}

interface ProprietesEcrit<T extends string> extends ProprietesMoment<T> {
  separateur: string;
  /**
   * Undefined for a text that gives no acceptable value, including one that is out of bounds; the
   * owner then sees an empty string.
   */
  lire: (texte: string) => T | undefined;
  ecrire: (valeur: T | "") => string;
  /** Why a text that was left in the field stands for nothing. */
  refus: (texte: string) => string;
  icone: Icone;
  libelleVolet: string;
  /**
   * Draws the panel's content. `choisir` closes the panel and hands the value over; content that
   * should stay open after a pick calls the owner's `onChange` itself.
   */
  volet: (choisir: (valeur: T) => void) => ReactNode;
}

/**
 * A field that is typed or picked. A text that can't be read stays and says so; its owner sees an empty value, and
 * `CadreFormulaire` doesn't write what would forget it.
 */
function SaisieMoment<T extends string>({
  valeur,
  onChange,
  separateur,
  lire,
  ecrire,
  refus,
  icone,
  libelleVolet,
  volet,
  className,
  ...reste
}: ProprietesEcrit<T>) {
  const { texte, saisir, reecrire } = useTexteSaisi(valeur, ecrire);
  // True from the moment the field is left until the next keystroke, so that no one is told of an
  // error while still typing.
  const [quitte, setQuitte] = useState(false);
  const [ouvert, setOuvert] = useState(false);
  const cadre = useRef<HTMLSpanElement>(null);
  // Read here and provided again around the input, so that `aria-invalid` can be added when the
  // text is refused.
  const attributs = useAttributsChamp();

  const taper = (tape: string) => {
    const complet = completerSeparateurs(tape, texte, separateur);
    const lue = lire(complet) ?? "";
    saisir(complet, lue);
    setQuitte(false);
    // The owner hears of changes in value, not of keystrokes: a run of unreadable texts after a
    // good value sends one empty string, not one for each key.
    if (lue !== valeur) onChange(lue);
  };
  const quitter = () => {
    setQuitte(true);
    // Only a text that was understood is rewritten in its usual form. One that wasn't must stay as
    // typed, to be corrected.
    if (valeur) reecrire();
  };
  // There is text, but no value behind it; spaces alone don't count. This sets `data-illisible` at
  // once, even during typing, whereas the visible message also waits for `quitte`.
  const perdu = !valeur && texte.trim() !== "";
  const illisible = perdu && quitte;

  return (
    <span
      ref={cadre}
      className={classes("relative block", className)}
      data-illisible={perdu ? "" : undefined}
    >
      <ContexteChamp value={illisible ? { ...attributs, "aria-invalid": true } : attributs}>
        <Saisie
          {...reste}
          inputMode="numeric"
          autoComplete="off"
          value={texte}
          onChange={({ target }) => taper(target.value)}
          onBlur={quitter}
          onKeyDown={(evenement) => {
            if (evenement.key !== "ArrowDown") return;
            // Keeps the arrow key from its usual effect in the input, as here it opens the panel.
            evenement.preventDefault();
            setOuvert(true);
          }}
          className="chiffres pr-11"
        />
      </ContexteChamp>
      <BoutonIcone
        icone={icone}
        libelle={libelleVolet}
        aria-haspopup="dialog"
        aria-expanded={ouvert}
        disabled={reste.disabled}
        onClick={() => setOuvert(true)}
        className="absolute top-0.5 right-0.5 text-encre-3"
      />
      {illisible && (
        <span role="alert" className="mt-1.5 block text-xs leading-4.5 text-danger">
          {refus(texte)}
        </span>
      )}
      {ouvert && (
        <Volet ancre={cadre} libelle={libelleVolet} onFermer={() => setOuvert(false)}>
          {volet((choisie) => {
            setOuvert(false);
            // The pick isn't passed through `lire`, so the panel has to offer acceptable values
            // only.
            onChange(choisie);
          })}
        </Volet>
      )}
    </span>
  );
}

/** A day `YYYY-MM-DD`, shown and typed as 31/12/2027. */
export function SaisieJour({ min, max, ...reste }: ProprietesMoment<Jour> & Bornes) {
  const bornes = { min, max };
  // Reads without looking at the bounds, which lets `refus` tell a day that is too early or too
  // late from one that doesn't exist.
  const lireTexte = (texte: string) => lireJour(texte, jourLocal(maintenantServeur()));
  return (
    <SaisieMoment
      placeholder={traduire("jj/mm/aaaa")}
      {...reste}
      separateur="/"
      ecrire={texteJour}
      lire={(texte) => {
        const lu = lireTexte(texte);
        // A real day outside the bounds is treated like an unreadable one: the owner gets an empty
        // value and the text stays.
        return lu && dansBornes(lu, bornes) ? lu : undefined;
      }}
      refus={(texte) => {
        const lu = lireTexte(texte);
        // Days written `YYYY-MM-DD` sort as text in order of time: with a `min` of 2027-03-01,
        // 2027-02-28 compares as smaller and gets this message.
        if (lu && min && lu < min) return traduire("Au plus tôt le {jour}.", { jour: texteJour(min) });
        // No comparison is needed: a day that reads well, was refused and isn't before `min` can
        // only be past `max`.
        if (lu && max) return traduire("Au plus tard le {jour}.", { jour: texteJour(max) });
        return traduire("Cette date n’existe pas : écrivez 31/12/2027.");
      }}
      icone={CalendarDays}
      libelleVolet={traduire("Ouvrir le calendrier")}
      volet={(choisir) => <Calendrier valeur={reste.valeur} {...bornes} onChoisir={choisir} />}
    />
  );
}

/**
 * Matched as text against the hour cut out of the value, hence strings of two digits and not
 * numbers.
 */
const HEURES = Array.from({ length: 24 }, (_, heure) => deuxChiffres(heure));
/**
 * A typed time such as 20:10 is still valid; it just leaves none of these pressed.
 */
const MINUTES = ["00", "15", "30", "45"];

interface ProprietesRangee {
  libelle: string;
  valeurs: readonly string[];
  valeur: string;
  onChoisir: (valeur: string) => void;
}

const Rangee = ({ libelle, valeurs, valeur, onChoisir }: ProprietesRangee) => (
  <div role="group" aria-label={libelle}>
    <span className="intitule">{libelle}</span>
    <div className="grid grid-cols-6 gap-1.5">
      {valeurs.map((choix) => (
        <button
          key={choix}
          type="button"
          aria-pressed={choix === valeur}
          onClick={() => onChoisir(choix)}
          className="choix chiffres h-10"
        >
          {choix}
        </button>
      ))}
    </div>
  </div>
);

/** A time `HH:MM`; the quarters of an hour are picked, the others typed. */
export function SaisieHeure(proprietes: ProprietesMoment<string>) {
  // With no value, both parts are empty and neither row shows a pressed button. Each row then
  // fills in the other part: picking hour 20 gives 20:00, and picking 15 minutes first gives
  // 12:15. The hour goes through the owner's `onChange`, which leaves the panel open for the
  // minutes; the minutes go through `choisir`, which closes it.
  const [heure = "", minutes = ""] = proprietes.valeur.split(":");
  return (
    <SaisieMoment
      placeholder={traduire("hh:mm")}
      {...proprietes}
      separateur=":"
      ecrire={(valeur) => valeur}
      lire={lireHeure}
      refus={() => traduire("Cette heure n’existe pas : écrivez 20:15.")}
      icone={Clock}
      libelleVolet={traduire("Choisir une heure")}
      volet={(choisir) => (
        <div className="flex w-80 max-w-full flex-col gap-3 p-3">
          <Rangee
            libelle={traduire("Heure")}
            valeurs={HEURES}
            valeur={heure}
            onChoisir={(choisie) => proprietes.onChange(`${choisie}:${minutes || "00"}`)}
          />
          <Rangee
            libelle={traduire("Minutes")}
            valeurs={MINUTES}
            valeur={minutes}
            onChoisir={(choisies) => choisir(`${heure || "12"}:${choisies}`)}
          />
        </div>
      )}
    />
  );
}
