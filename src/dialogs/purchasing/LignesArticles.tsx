import { Plus } from "lucide-react";
import { Fragment, type ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";

export interface ProprietesLigne<Ligne> {
  ligne: Ligne;
  onChange: (ligne: Ligne) => void;
  /** None for the only line. */
  onRetirer?: () => void;
}

interface Proprietes<Ligne> {
  lignes: readonly Ligne[];
  onChange: (lignes: readonly Ligne[]) => void;
  nouvelle: () => Ligne;
  /** The `li` of a line. */
  children: (proprietes: ProprietesLigne<Ligne>) => ReactNode;
  className?: string;
}

/** What is received, sent or ordered: one article a line. */
export const LignesArticles = <Ligne extends { cle: string }>({
  lignes,
  onChange,
  nouvelle,
  children,
  className = "flex flex-col gap-3",
}: Proprietes<Ligne>) => (
  <>
    <ul className={className}>
      {lignes.map((ligne) => (
        <Fragment key={ligne.cle}>
          {children({
            ligne,
            onChange: (changee) => onChange(lignes.map((une) => (une === ligne ? changee : une))),
            onRetirer: lignes.length > 1 ? () => onChange(lignes.filter((une) => une !== ligne)) : undefined,
          })}
        </Fragment>
      ))}
    </ul>
    <Bouton icone={Plus} className="mt-3" onClick={() => onChange([...lignes, nouvelle()])}>
      {traduire("Ajouter un article")}
    </Bouton>
  </>
);
