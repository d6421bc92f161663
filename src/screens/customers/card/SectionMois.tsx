import { ChevronLeft, ChevronRight, Printer } from "lucide-react";
import { type ReactNode, useState } from "react";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterJour, jourLocal } from "@/core/settings/dates";
import { decalerMois, moisDe } from "@/core/settings/jours";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Section } from "./SectionsClient";

/** The month that a statement shows, the current one first. */
export function useMois() {
  const [mois, setMois] = useState(() => moisDe(jourLocal(maintenantServeur())));
  const periode = formaterJour(`${mois}-15`, { month: "long", year: "numeric" });
  return { mois, periode, decaler: (n: number) => setMois(decalerMois(mois, n)) };
}

export const jourEtMois = (le: string): string => formaterDate(le, { day: "numeric", month: "short" });

interface Proprietes {
  titre: ReactNode;
  de: ReturnType<typeof useMois>;
  imprimer: string;
  /** Absent for a month without anything to print. */
  onImprimer: (() => void) | false;
  children: ReactNode;
}

/** A monthly statement on the card, to be read month by month and printed. */
export const SectionMois = ({
  titre,
  de: { periode, decaler },
  imprimer,
  onImprimer,
  children,
}: Proprietes) => (
  <Section
    titre={titre}
    actions={
      <>
        <span className="flex items-center">
          <BoutonIcone icone={ChevronLeft} libelle={traduire("Mois précédent")} onClick={() => decaler(-1)} />
          <span aria-live="polite" className="min-w-24 text-center text-petit">
            {periode}
          </span>
          <BoutonIcone icone={ChevronRight} libelle={traduire("Mois suivant")} onClick={() => decaler(1)} />
        </span>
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

export const LigneMois = ({ titre, detail, valeur }: ProprietesLigne) => (
  <li className="flex items-baseline gap-4 py-2">
    <span className="min-w-0 flex-1 wrap-anywhere">
      {titre}
      {detail && <span className="block text-xs text-encre-3">{detail}</span>}
    </span>
    <span className="chiffres shrink-0 font-medium">{valeur}</span>
  </li>
);
