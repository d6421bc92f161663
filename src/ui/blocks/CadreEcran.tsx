import type { ComponentProps, ReactNode } from "react";
import { EntetePage } from "./Entetes";

export interface ProprietesCadreEcran extends Omit<ComponentProps<typeof EntetePage>, "className"> {
  children?: ReactNode;
}

/** A screen of the application: its heading, and below it what it is about. */
export const CadreEcran = ({ children, ...entete }: ProprietesCadreEcran) => (
  <div className="mx-auto flex max-w-7xl flex-col gap-4 p-4 serre:gap-2 serre:py-2 sm:px-5 sm:py-5 serre:sm:py-3">
    <EntetePage {...entete} />
    {children}
  </div>
);
