/** A mouse, hence a keyboard: on a touch screen the focus would open the screen keyboard over what one came for. */
export const pointeurFin = (): boolean => matchMedia("(pointer: fine)").matches;
