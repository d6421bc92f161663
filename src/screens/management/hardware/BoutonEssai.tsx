/*
 * Renders a button that prints a test ticket on the given printer under the current settings, and
 * shows itself as busy while useEcriture reports the printing as under way.
 */
import { Printer } from "lucide-react";
import type { ComponentProps } from "react";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import type { Imprimante } from "@/devices/output/imprimantes";
import { Bouton } from "@/ui/blocks/Bouton";
import { useEcriture } from "@/ui/forms/useEcriture";
import { imprimerTicketEssai } from "./essaiImprimante";

/**
 * The properties left out are set by the button itself, after the caller's own are spread, so a
 * caller can change the look but not the action.
 */
interface Proprietes extends Omit<ComponentProps<typeof Bouton>, "icone" | "chargement" | "onClick"> {
  imprimante: Imprimante;
}

/** Busy until the printer answers: one that is switched off takes its time. */
export function BoutonEssai({ imprimante, ...reste }: Proprietes) {
  const reglages = useReglagesCourants();
  const { occupe, ecrire } = useEcriture();
  return (
    <Bouton
      {...reste}
      icone={Printer}
      chargement={occupe}
      onClick={() => ecrire(() => imprimerTicketEssai(reglages, imprimante))}
    />
  );
}
