import type { FocusEvent } from "react";

/** Whether a field is left for the button that saves the form: what is typed there, though not added yet, belongs to it. */
export const vaEnregistrer = ({ relatedTarget }: FocusEvent): boolean =>
  relatedTarget instanceof HTMLButtonElement && relatedTarget.type === "submit";
