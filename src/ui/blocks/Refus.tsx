import { Encart } from "./Encart";

const montrer = (avis: HTMLElement | null) => avis?.scrollIntoView({ block: "nearest" });

interface Proprietes {
  /** Nothing shows without one. */
  children: string | undefined;
  className?: string;
}

/** Why the last press did nothing: brought into view, since a phone shows the end of a form only when scrolled. */
export const Refus = ({ children, className }: Proprietes) =>
  children ? (
    <Encart ton="danger" role="alert" ref={montrer} className={className}>
      {children}
    </Encart>
  ) : null;
