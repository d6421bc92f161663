/** Owners and managers: who may approve the actions of the others. */
export const estResponsable = (role: string | null | undefined): boolean =>
  role === "proprietaire" || role === "gerant";
