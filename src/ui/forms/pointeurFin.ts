/** A mouse, hence a keyboard: on a touch screen the focus would open the screen keyboard over what one came for. */
export const pointeurFin = (): boolean => matchMedia("(pointer: fine)").matches;

/** Whether a field that appears takes the keyboard: never from somebody who walks through choices with the arrows. */
export const prendLeClavier = (): boolean =>
  pointeurFin() && !document.activeElement?.matches('[role="radio"], [role="tab"]');
