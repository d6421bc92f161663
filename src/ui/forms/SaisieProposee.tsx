import { ChevronDown } from "lucide-react";
import { type ComponentProps, type KeyboardEvent, useId, useMemo, useRef, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { sansAccents } from "@/core/settings/textes";
import { Flottant } from "@/ui/blocks/Flottant";
import { classes } from "@/ui/theme/classes";
import { chercher } from "./chercher";
import { Saisie } from "./Saisie";

/** More lines than anybody reads: a word more finds what lies further. */
const LIGNES = 30;

/** Something to choose, as a list shows it. */
export interface Proposition {
  /** Its id; for a text of its own, the text. */
  id: string;
  libelle: string;
  /** Beside the name, and found too: a phone, a price, a family. */
  detail?: string;
  /** Found without being shown: barcodes. */
  codes?: string;
}

interface ProprietesListe extends Omit<ComponentProps<typeof Saisie>, "value" | "onChange"> {
  /** Keep the same array while nothing changes in it: a long one is prepared once. */
  propositions: readonly Proposition[];
}

interface ProprietesChamp extends ProprietesListe {
  texte: string;
  /** What the list is searched for: nothing while the text is only what was chosen. */
  recherche: string;
  onTexte: (texte: string) => void;
  onChoisir: (choisie: Proposition) => void;
  onQuitter?: () => void;
  /** Enter takes the first line without an arrow pressed. */
  premierParDefaut: boolean;
  /** Shown where nothing matches. */
  vide?: string;
}

function ChampPropose({
  propositions,
  texte,
  recherche,
  onTexte,
  onChoisir,
  onQuitter,
  premierParDefaut,
  vide,
  className,
  ...reste
}: ProprietesChamp) {
  const id = useId();
  const cadre = useRef<HTMLSpanElement>(null);
  const panneau = useRef<HTMLDivElement>(null);
  const [ouverte, setOuverte] = useState(false);
  const depart = premierParDefaut ? 0 : -1;
  const [vise, setVise] = useState(depart);

  const textes = useMemo(
    () =>
      ouverte
        ? propositions.map(({ libelle, detail = "", codes = "" }) =>
            sansAccents(`${libelle} ${detail} ${codes}`),
          )
        : [],
    [ouverte, propositions],
  );
  const { rangs, suite } = useMemo(() => chercher(textes, recherche, LIGNES), [textes, recherche]);
  const lignes = rangs.flatMap((rang) => propositions[rang] ?? []);
  const visible = ouverte && (lignes.length > 0 || vide !== undefined);

  const ouvrir = () => {
    setOuverte(true);
    setVise(depart);
  };
  const choisir = (choisie: Proposition) => {
    setOuverte(false);
    onChoisir(choisie);
  };
  const viser = (rang: number) => {
    setVise(rang);
    document.getElementById(`${id}-${rang}`)?.scrollIntoView({ block: "nearest" });
  };
  const toucher = (evenement: KeyboardEvent) => {
    const { key } = evenement;
    const choisie = lignes[vise];
    if (key === "ArrowDown" && !ouverte) ouvrir();
    else if (key === "ArrowDown") viser(Math.min(vise + 1, lignes.length - 1));
    else if (key === "ArrowUp" && ouverte) viser(Math.max(vise - 1, depart));
    else if (key === "Enter" && visible && choisie) choisir(choisie);
    else if (key === "Escape" && visible) setOuverte(false);
    else return;
    // Used up: neither the form nor the window takes the key.
    evenement.preventDefault();
  };

  return (
    <span ref={cadre} className={classes("relative block", className)}>
      <Saisie
        {...reste}
        role="combobox"
        aria-autocomplete="list"
        aria-expanded={visible}
        aria-controls={`${id}-liste`}
        aria-activedescendant={visible && lignes[vise] ? `${id}-${vise}` : undefined}
        autoComplete="off"
        spellCheck={false}
        value={texte}
        onChange={({ target }) => {
          ouvrir();
          onTexte(target.value);
        }}
        onClick={ouvrir}
        onKeyDown={toucher}
        onBlur={() => {
          setOuverte(false);
          onQuitter?.();
        }}
      />
      {visible && (
        <Flottant
          bord="deux"
          ancre={cadre}
          panneau={panneau}
          id={`${id}-liste`}
          role="listbox"
          aria-label={traduire("Résultats")}
          // The field keeps the focus, and a phone its keyboard.
          onMouseDown={(evenement) => evenement.preventDefault()}
          className="p-1.5"
        >
          {lignes.map((ligne, rang) => (
            <div
              key={ligne.id}
              id={`${id}-${rang}`}
              role="option"
              tabIndex={-1}
              aria-selected={rang === vise}
              onPointerMove={() => setVise(rang)}
              onClick={() => choisir(ligne)}
              onKeyDown={toucher}
              className="flex min-h-11 cursor-pointer flex-wrap items-center gap-x-3 rounded-lg px-3 py-1.5 aria-selected:bg-surface-2"
            >
              <span className="min-w-0 flex-[1_1_7rem] font-medium wrap-anywhere">{ligne.libelle}</span>
              {ligne.detail && (
                <span className="chiffres max-w-full text-xs text-encre-3">{ligne.detail}</span>
              )}
            </div>
          ))}
          {lignes.length === 0 && <p className="px-3 py-2.5 text-petit text-encre-3">{vide}</p>}
          {suite > 0 && (
            <p className="px-3 py-2 text-xs text-encre-3">
              {traduire("Encore {n} : précisez la recherche.", { n: suite })}
            </p>
          )}
        </Flottant>
      )}
    </span>
  );
}

interface ProprietesChoix extends ProprietesListe {
  /** Id of the chosen line, or empty. */
  valeur: string;
  onChange: (id: string) => void;
}

/** One choice in a long list: articles, clients, suppliers. A text that was left unfinished gives the choice back. */
export function SaisieChoix({ valeur, onChange, propositions, ...reste }: ProprietesChoix) {
  const [tape, setTape] = useState<string>();
  const choisie = useMemo(() => propositions.find(({ id }) => id === valeur), [propositions, valeur]);
  return (
    <span className="relative block">
      <ChampPropose
        placeholder={traduire("Rechercher")}
        onFocus={({ target }) => target.select()}
        {...reste}
        premierParDefaut
        vide={traduire("Aucun résultat")}
        propositions={propositions}
        texte={tape ?? choisie?.libelle ?? ""}
        recherche={tape ?? ""}
        onTexte={(texte) => {
          setTape(texte);
          if (!texte && valeur) onChange("");
        }}
        onChoisir={({ id }) => {
          setTape(undefined);
          onChange(id);
        }}
        onQuitter={() => setTape(undefined)}
      />
      <ChevronDown className="pointer-events-none absolute top-1/2 right-3 size-4 -translate-y-1/2 text-encre-3" />
    </span>
  );
}

interface ProprietesProposee extends ProprietesListe {
  valeur: string;
  /** `choisie`: what the text was taken from, when it wasn't typed. */
  onChange: (texte: string, choisie?: Proposition) => void;
}

/** A free text, with those already known: brands, families, names of clients. */
export const SaisieProposee = ({ valeur, onChange, ...reste }: ProprietesProposee) => (
  <ChampPropose
    {...reste}
    premierParDefaut={false}
    texte={valeur}
    recherche={valeur}
    onTexte={(texte) => onChange(texte)}
    onChoisir={(choisie) => onChange(choisie.libelle, choisie)}
  />
);
