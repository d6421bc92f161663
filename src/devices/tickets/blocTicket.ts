/**
 * What a thermal ticket says, whatever prints it. Templates build the list with texts already translated and amounts
 * already formatted; `ticketEnHtml`, `ticketEnEscPos` and `ticketEnTexte` lay it out.
 */
export type BlocTicket =
  | { t: "titre"; texte: string }
  | { t: "centre"; texte: string; gras?: boolean }
  | { t: "texte"; texte: string; gras?: boolean; retrait?: boolean }
  | { t: "ligne"; gauche: string; droite: string; gras?: boolean }
  | { t: "document"; titre: string; numero?: string }
  | { t: "infos"; lignes: [libelle: string, valeur: string][] }
  | { t: "article"; qte?: string; nom: string; montant: string; details?: string[] }
  | { t: "total"; gauche: string; droite: string }
  | { t: "petit"; texte: string }
  | { t: "message"; texte: string }
  | { t: "qr"; donnees: string; legende?: string }
  /** A data address; only pages show it. */
  | { t: "logo"; src: string }
  | { t: "separateur" };

export const SEPARATEUR_TICKET: BlocTicket = { t: "separateur" };

export const blocTitre = (texte: string): BlocTicket => ({ t: "titre", texte });
export const blocPetit = (texte: string): BlocTicket => ({ t: "petit", texte });
export const blocCentre = (texte: string, gras = false): BlocTicket => ({ t: "centre", texte, gras });
export const blocTexte = (texte: string, gras = false): BlocTicket => ({ t: "texte", texte, gras });
export const blocRetrait = (texte: string): BlocTicket => ({ t: "texte", texte, retrait: true });
export const blocLigne = (gauche: string, droite: string, gras = false): BlocTicket => ({
  t: "ligne",
  gauche,
  droite,
  gras,
});
/** Facts and names; a row without a value is left out. */
export const blocInfos = (...lignes: [libelle: string, valeur: string | undefined][]): BlocTicket => ({
  t: "infos",
  lignes: lignes.filter((ligne): ligne is [string, string] => !!ligne[1]),
});
/** A line that belongs to the one above. */
export const blocSousLigne = (gauche: string, droite: string, gras = false): BlocTicket =>
  blocLigne(`  ${gauche}`, droite, gras);

/** A ticket with holes: what it leaves out stands as a falsy value, a part of its own as a list. */
export const blocsPresents = (
  ...blocs: (BlocTicket | readonly BlocTicket[] | false | "" | 0 | null | undefined)[]
): BlocTicket[] => blocs.flatMap((bloc) => bloc || []);
