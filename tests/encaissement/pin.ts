/** Of everyone in the example. */
export const PIN_GERANT = "2580";
