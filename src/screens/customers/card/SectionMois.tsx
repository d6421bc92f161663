/*
 * Gives the monthly statements of the client card a common frame: a title, a month picker, a print
 * button and rows. It holds no state; the month and the print action belong to the caller, which
 * passes LigneMois rows as children.
 */
import { Printer } from "lucide-react";
import type { ReactNode } from "react";
import type { Mois } from "@/core/data/documents/formes";
import { formaterDate } from "@/core/settings/dates";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { Section } from "./SectionsClient";

/**
 * Leaves out the year, which the month picker of the section already shows.
 */
export const jourAbrege = (le: string): string => formaterDate(le, { day: "numeric", month: "short" });

interface Proprietes {
  titre: ReactNode;
  mois: Mois;
  /**
   * The caller must store the month it receives and pass it back as mois, or the picker keeps
   * showing the old one.
   */
  onMois: (mois: Mois) => void;
  /**
   * The label of the button; the action is in onImprimer.
   */
  imprimer: string;
  /** Absent for a month without anything to print. */
  onImprimer: (() => void) | false;
  children: ReactNode;
}

/** A monthly statement on the card, to be read month by month and printed. */
export const SectionMois = ({ titre, mois, onMois, imprimer, onImprimer, children }: Proprietes) => (
  <Section
    titre={titre}
    actions={
      <>
        <ChoixDate pas="mois" valeur={mois} onChange={onMois} />
        <Bouton
          icone={Printer}
          taille="sm"
          className="h-10"
          disabled={!onImprimer}
          onClick={onImprimer || undefined}
        >
          {imprimer}
        </Bouton>
      </>
    }
  >
    {children}
  </Section>
);

interface ProprietesLigne {
  titre: ReactNode;
  detail?: ReactNode;
  valeur: ReactNode;
}

/**
 * Renders a list item, so it has to sit inside a list element. Long text wraps within the left
 * part while the value keeps its full width, and an empty detail adds no second line.
 */
export const LigneMois = ({ titre, detail, valeur }: ProprietesLigne) => (
  <li className="flex items-baseline gap-4 py-2">
    <span className="min-w-0 flex-1 wrap-anywhere">
      {titre}
      {detail && <span className="block text-xs text-encre-3">{detail}</span>}
    </span>
    <span className="chiffres shrink-0 font-medium">{valeur}</span>
  </li>
);
