import { type FormEvent, useId } from "react";

/** A form in a window and its button, which stands outside of it, in the footer. Enter does the same as the button. */
export function useFormulaire(possible: boolean, valider: () => unknown) {
  const id = useId();
  const onSubmit = (evenement: FormEvent) => {
    evenement.preventDefault();
    if (possible) valider();
  };
  return { formulaire: { id, onSubmit }, bouton: { type: "submit", form: id, disabled: !possible } as const };
}
