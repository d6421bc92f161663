/*
 * A switch, and a settings row that puts a title and help beside it. Neither keeps the state: the
 * switch reports the opposite of `actif` and waits for its owner to pass that back.
 */
import type { ReactNode } from "react";
import { ponctuee } from "@/ui/blocks/ponctuee";
import { classes } from "@/ui/theme/classes";

interface ProprietesInterrupteur {
  actif: boolean;
  /**
   * Gets the state asked for, not the present one.
   */
  onChange: (actif: boolean) => void;
  /** Accessible name. */
  libelle: string;
  disabled?: boolean;
  className?: string;
}

/**
 * The `after` layer widens the area that takes a tap: 6 px above and below a 28 px track make 40
 * px. The 20 px knob starts 4 px from the left and moves by 20, which leaves the same 4 px at the
 * right of the 48 px track.
 */
export const Interrupteur = ({ actif, onChange, libelle, disabled, className }: ProprietesInterrupteur) => (
  <button
    type="button"
    role="switch"
    aria-checked={actif}
    aria-label={libelle}
    disabled={disabled}
    onClick={() => onChange(!actif)}
    className={classes(
      "relative h-7 w-12 shrink-0 rounded-full transition-colors after:absolute after:inset-x-0 after:-inset-y-1.5 disabled:opacity-40",
      actif ? "bg-succes" : "bg-trait-fort",
      className,
    )}
  >
    <span
      className={classes(
        "absolute top-1 left-1 size-5 rounded-full bg-white shadow-sm transition-transform",
        actif && "translate-x-5",
      )}
    />
  </button>
);

interface ProprietesInterrupteurAide {
  /**
   * Shown as text and also given to the switch as its accessible name.
   */
  titre: string;
  aide?: ReactNode;
  actif: boolean;
  onChange: (actif: boolean) => void;
  disabled?: boolean;
}

/** A settings row: a title, a line of help and the switch they name. */
export const InterrupteurAide = ({ titre, aide, actif, onChange, disabled }: ProprietesInterrupteurAide) => (
  <div className="flex items-center justify-between gap-4">
    <div className="min-w-0">
      <p className="text-sm font-medium">{titre}</p>
      {aide && <p className="mt-0.5 text-xs leading-4.5 text-encre-3">{ponctuee(aide)}</p>}
    </div>
    <Interrupteur libelle={titre} actif={actif} onChange={onChange} disabled={disabled} />
  </div>
);
