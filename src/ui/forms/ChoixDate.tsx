import { CalendarDays, ChevronLeft, ChevronRight } from "lucide-react";
import { type ComponentType, useRef, useState } from "react";
import type { Jour, Mois } from "@/core/data/documents/formes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourteCloture, formaterJour, nomMois } from "@/core/settings/fuseaux";
import { decalerJour, decalerMois, lundiSemaine, moisDe } from "@/core/settings/jours";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Volet } from "@/ui/blocks/Flottant";
import { type Bornes, Calendrier } from "./Calendrier";
import { CalendrierMois } from "./CalendrierMois";

const PAS = {
  jour: {
    precedent: traduire("Jour précédent"),
    suivant: traduire("Jour suivant"),
    choisir: traduire("Choisir le jour"),
    retour: traduire("Aujourd’hui"),
    decaler: decalerJour,
    nom: dateCourteCloture,
    du: (jour: Jour) => jour,
  },
  semaine: {
    precedent: traduire("Semaine précédente"),
    suivant: traduire("Semaine suivante"),
    choisir: traduire("Choisir la semaine"),
    retour: traduire("Cette semaine"),
    decaler: (jour: Jour, n: number) => decalerJour(jour, 7 * n),
    nom: (lundi: Jour) =>
      traduire("Semaine du {date}", { date: formaterJour(lundi, { day: "numeric", month: "long" }) }),
    du: lundiSemaine,
  },
  mois: {
    precedent: traduire("Mois précédent"),
    suivant: traduire("Mois suivant"),
    choisir: traduire("Choisir le mois"),
    retour: traduire("Ce mois"),
    decaler: decalerMois,
    nom: nomMois,
    du: moisDe,
  },
} as const;

/** What a step has to tell about its days or months. */
interface Mots<T> {
  precedent: string;
  suivant: string;
  choisir: string;
  retour: string;
  decaler: (valeur: T, n: number) => T;
  nom: (valeur: T) => string;
  du: (choisi: Jour | T) => T;
}

interface Proprietes<T extends Jour | Mois> extends Bornes<T> {
  pas: T extends Jour ? "jour" | "semaine" : "mois";
  /** A day, the first day of a week, or a month `YYYY-MM`; so are `actuelle` and the bounds. */
  valeur: T;
  /** Where now is, by the calendar when it isn't told: a button leads back there from elsewhere. */
  actuelle?: T;
  onChange: (valeur: T) => void;
  /** What is shown, when the usual name of the day, the week or the month doesn't tell it. */
  nom?: string;
}

const motsDe = <T extends Jour | Mois>(pas: keyof typeof PAS) => PAS[pas] as unknown as Mots<T>;

/** Moves a screen through time: to the day, the week or the month before and after, to another, and back to now. */
export function ChoixDate<T extends Jour | Mois>({
  pas,
  valeur,
  actuelle = motsDe<T>(pas).du(jourLocal(maintenantServeur())),
  onChange,
  nom,
  ...bornes
}: Proprietes<T>) {
  const { min = "", max = "9999" } = bornes;
  const mots = motsDe<T>(pas);
  const [avant, apres] = [mots.decaler(valeur, -1), mots.decaler(valeur, 1)];
  const jour = pas === "jour" && valeur === actuelle;
  const affiche = nom ?? (jour ? mots.retour : mots.nom(valeur));
  return (
    <div className="flex min-w-0 items-center gap-2">
      <div className="flex min-w-0 items-center rounded-lg border border-trait-fort/70 bg-surface shadow-carte sombre:border-trait sombre:bg-surface-2">
        <BoutonIcone
          icone={ChevronLeft}
          libelle={mots.precedent}
          disabled={avant < min}
          onClick={() => onChange(avant)}
        />
        <BoutonCalendrier
          {...bornes}
          calendrier={(pas === "mois" ? CalendrierMois : Calendrier) as unknown as CalendrierDe<T>}
          libelle={mots.choisir}
          affiche={affiche}
          valeur={valeur}
          onChange={(choisi) => onChange(mots.du(choisi))}
        />
        <BoutonIcone
          icone={ChevronRight}
          libelle={mots.suivant}
          disabled={apres > max}
          onClick={() => onChange(apres)}
        />
      </div>
      {valeur !== actuelle && (
        <Bouton variante="fantome" onClick={() => onChange(actuelle)} className="px-2.5">
          {mots.retour}
        </Bouton>
      )}
    </div>
  );
}

/** As wide for any day, so that the arrows stay under the finger; on two lines where a phone has no room for one. */
const Nom = ({ children }: { children: string }) => (
  <span
    aria-live="polite"
    className="inline-block min-w-28 text-center text-sm leading-4 font-medium text-balance first-letter:uppercase"
  >
    {children}
  </span>
);

type CalendrierDe<T extends Jour | Mois> = ComponentType<
  Bornes<T> & { valeur: T; onChoisir: (choisi: T) => void }
>;

interface ProprietesCalendrier<T extends Jour | Mois> extends Bornes<T> {
  calendrier: CalendrierDe<T>;
  libelle: string;
  affiche: string;
  valeur: T;
  onChange: (choisi: T) => void;
}

function BoutonCalendrier<T extends Jour | Mois>({
  calendrier: Choix,
  libelle,
  affiche,
  valeur,
  onChange,
  ...bornes
}: ProprietesCalendrier<T>) {
  const [ouvert, setOuvert] = useState(false);
  const cadre = useRef<HTMLButtonElement>(null);
  return (
    <>
      <button
        ref={cadre}
        type="button"
        title={libelle}
        aria-haspopup="dialog"
        aria-expanded={ouvert}
        onClick={() => setOuvert(true)}
        className="flex h-10 min-w-0 items-center gap-2 rounded-lg px-1 hover:bg-surface-2 sombre:hover:bg-surface-3"
      >
        <CalendarDays className="size-4 shrink-0 text-encre-3" />
        <span className="sr-only">{libelle}</span>
        <Nom>{affiche}</Nom>
      </button>
      {ouvert && (
        <Volet ancre={cadre} libelle={libelle} onFermer={() => setOuvert(false)}>
          <Choix
            {...bornes}
            valeur={valeur}
            onChoisir={(choisi) => {
              setOuvert(false);
              onChange(choisi);
            }}
          />
        </Volet>
      )}
    </>
  );
}
