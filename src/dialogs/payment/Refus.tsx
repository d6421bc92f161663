import type { ReactNode } from "react";
import { Encart } from "@/ui/blocks/EtatVide";

const montrer = (avis: HTMLElement | null) => avis?.scrollIntoView({ block: "nearest" });

/** Why the last press did nothing: brought into view, since a phone shows the end of a form only when scrolled. */
export const Refus = ({ children }: { children: ReactNode }) => (
  <Encart ton="danger" role="alert" ref={montrer}>
    {children}
  </Encart>
);
