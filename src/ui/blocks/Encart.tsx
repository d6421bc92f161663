/*
 * Draws a notice box in the colours of its tone, with an icon beside its children; other div
 * attributes, `role` among them, go to the outer element.
 */
import { CircleCheck, Info, TriangleAlert } from "lucide-react";
import type { ComponentProps } from "react";
import { classes, type Icone, TONS_PASTILLE, type Ton } from "@/ui/theme/classes";
import { ponctuee } from "./ponctuee";

interface ProprietesEncart extends ComponentProps<"div"> {
  ton?: Ton;
  icone?: Icone;
}

/** Give `role="alert"` to a notice that answers what the user just did. */
export function Encart({ ton = "info", icone, className, children, ...reste }: ProprietesEncart) {
  // A given `icone` wins over the tone's own; `info`, the default, ends at the `Info` sign.
  const Symbole =
    icone ?? (ton === "danger" || ton === "alerte" ? TriangleAlert : ton === "succes" ? CircleCheck : Info);
  return (
    <div {...reste} className={classes("encart", TONS_PASTILLE[ton], className)}>
      <Symbole className="mt-0.5 size-4" />
      <div className="min-w-0 flex-1 wrap-anywhere">{ponctuee(children)}</div>
    </div>
  );
}
