/*
 * Lays out the cards, article lines and banner that show what waits for an answer in the room or
 * at the till. The components keep no state and write nothing: callers pass in texts, tones and
 * handlers, and put their own lists and buttons inside the frame as children. A line that will not
 * be sent stays visible but struck through, so the reader still sees what was asked for.
 */
import type { ReactNode } from "react";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes, type Icone } from "@/ui/theme/classes";

/**
 * The class names are written out in full because Tailwind finds them by scanning the source; one
 * assembled from the tone would get no style. The keys also define which tones a card accepts.
 */
const BORDS = {
  alerte: "border-alerte/50",
  info: "border-info/50",
  laiton: "border-laiton/50",
};

interface Proprietes {
  icone: Icone;
  ton: keyof typeof BORDS;
  titre: string;
  detail: ReactNode;
  /** At the end of the title's line. */
  heure?: ReactNode;
  /** The border takes the tone too. */
  bordee?: boolean;
  /** Among other content, which frames it. */
  compacte?: boolean;
  children: ReactNode;
}

/** One thing that waits for an answer: a waiter's send, a guest's order, a call. */
export const CadreDemande = ({
  icone: Symbole,
  ton,
  titre,
  detail,
  heure,
  bordee,
  compacte,
  children,
}: Proprietes) => (
  <CadreCarte
    role="group"
    aria-label={titre}
    className={classes(bordee && BORDS[ton], compacte ? "p-3.5 shadow-none" : "p-4")}
  >
    <div className="flex items-start gap-3">
      <TuileIcone icone={Symbole} ton={ton} />
      <div className="min-w-0 flex-1">
        <h3 className="text-titre leading-5 font-semibold wrap-anywhere">{titre}</h3>
        <div className="mt-0.5 text-petit leading-5 text-encre-2">{detail}</div>
      </div>
      {heure}
    </div>
    {children}
  </CadreCarte>
);

/**
 * The buttons share the width of the row and wrap onto another one when they do not fit.
 */
export const BoutonsDemande = ({ children }: { children: ReactNode }) => (
  <div className="mt-4 flex flex-wrap gap-2 *:grow">{children}</div>
);

interface ProprietesLigne {
  article: { qte: number; nom: string; note?: string };
  options?: string;
  /** It will not be sent: no longer sold. */
  retire: boolean;
  montant?: string;
}

/**
 * When the line is struck, options and note give up their own colour and inherit the paler one of
 * the whole line. An empty note or a missing amount adds nothing, not even the separator.
 */
export const LigneDemande = ({ article: { qte, nom, note }, options, retire, montant }: ProprietesLigne) => (
  <li className={classes("flex items-baseline gap-2", retire && "text-encre-3 line-through")}>
    <span className="chiffres shrink-0 font-semibold">{texteDecimal(qte)} ×</span>
    <span className="min-w-0 flex-1 wrap-anywhere">
      {nom}
      {options && <span className={classes(!retire && "text-encre-2")}> · {options}</span>}
      {note && <em className={classes(!retire && "text-encre-2")}> · {note}</em>}
    </span>
    {montant && <span className="chiffres shrink-0">{montant}</span>}
  </li>
);

interface ProprietesBandeau {
  icone: Icone;
  ton: "info" | "laiton";
  titre: string;
  /**
   * May hold repeats, one for each thing that waits: T1, T1, T2 is shown as "T1, T2".
   */
  tables: readonly string[];
  onOuvrir: () => void;
}

/** Says above a screen what waits, and for which tables; it opens the list. */
export const BandeauAttente = ({ icone: Symbole, ton, titre, tables, onOuvrir }: ProprietesBandeau) => (
  <button
    type="button"
    onClick={onOuvrir}
    className={classes(
      "carte flex w-full items-center gap-3 px-4 py-3 text-left transition-colors hover:bg-surface-2 serre:py-2",
      ton === "info" ? "border-info/60" : "border-laiton/60",
    )}
  >
    <Symbole className={classes("size-5", ton === "info" ? "text-info" : "text-laiton")} />
    <span className="min-w-0 flex-1 serre:sm:flex serre:sm:items-baseline serre:sm:gap-2">
      <span className="block font-semibold serre:leading-5">{titre}</span>
      <span className="block truncate text-petit text-encre-2 max-sm:hidden">
        {[...new Set(tables)].join(", ")}
      </span>
    </span>
    <Pastille ton={ton}>{traduire("Voir")}</Pastille>
  </button>
);
