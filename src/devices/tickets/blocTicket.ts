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
  | { t: "article"; qte: string; nom: string; montant: string; details?: string[] }
  | { t: "total"; gauche: string; droite: string }
  | { t: "petit"; texte: string }
  | { t: "message"; texte: string }
  | { t: "qr"; donnees: string; legende?: string }
  /** A data address; only pages show it. */
  | { t: "logo"; src: string }
  | { t: "separateur" };
