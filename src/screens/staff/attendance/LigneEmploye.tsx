/*
 * Draws one list row: photo, name and detail line on the left, the caller's badges or buttons on
 * the right. The left part is a button when onOuvrir is given and a plain block otherwise.
 */
import type { ReactNode } from "react";
import { PhotoEmploye } from "../employee/PhotoEmploye";

interface Proprietes {
  employeId?: string;
  nom: string;
  /** Under the name. */
  detail: ReactNode;
  onOuvrir?: () => void;
  /** Badges and buttons. */
  children?: ReactNode;
}

/** Somebody in a list of the day, with what happened to them. */
export const LigneEmploye = ({ employeId, nom, detail, onOuvrir, children }: Proprietes) => {
  // Shared by both wrappers below. The children stay outside it, because HTML does not allow a
  // button inside a button.
  const identite = (
    <>
      <PhotoEmploye employeId={employeId} nom={nom} taille="sm" />
      <span className="min-w-0">
        <span className="block text-sm font-medium wrap-anywhere">{nom}</span>
        <span className="block text-xs text-encre-3">{detail}</span>
      </span>
    </>
  );
  const classe = "flex min-h-11 min-w-0 flex-[1_1_13rem] items-center gap-3 text-left";
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-1.5 px-4 py-1.5">
      {onOuvrir ? (
        <button type="button" onClick={onOuvrir} className={classe}>
          {identite}
        </button>
      ) : (
        <div className={classe}>{identite}</div>
      )}
      <span className="flex flex-wrap items-center gap-2">{children}</span>
    </li>
  );
};
