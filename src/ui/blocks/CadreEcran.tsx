import type { ComponentProps, ReactNode } from "react";
import { classes } from "@/ui/theme/classes";
import { type ActionMenu, ActionsPage, BarreAction } from "./ActionsPage";
import { EntetePage } from "./Entetes";

export interface ProprietesCadreEcran extends Omit<ComponentProps<typeof EntetePage>, "className"> {
  /** What people come here to do, the main thing last: on a phone it stays above the navigation. */
  gestes?: readonly ActionMenu[];
  children?: ReactNode;
}

/** A screen of the application: its heading, and below it what it is about. */
export function CadreEcran({ children, gestes = [], actions, ...entete }: ProprietesCadreEcran) {
  const principal = gestes.at(-1);
  return (
    <div
      className={classes(
        "cadre-ecran mx-auto flex max-w-7xl flex-col gap-4 p-4 serre:gap-2 serre:py-2 sm:px-5 sm:py-5 serre:sm:py-2",
        principal && "max-sm:min-h-full max-sm:pb-0!",
      )}
    >
      <EntetePage
        {...entete}
        actions={
          principal ? (
            <>
              {actions}
              <ActionsPage actions={gestes} barre />
            </>
          ) : (
            actions
          )
        }
      />
      {children}
      {principal && <BarreAction {...principal} />}
    </div>
  );
}
