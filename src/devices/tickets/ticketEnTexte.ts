/*
 * Renders the same ticket blocks as plain text of a fixed width, between two fences, for sending
 * in a message. Each block becomes a list of lines, cut or aligned to the number of columns by the
 * helpers, and the lists are then joined in order.
 */
import type { BlocTicket } from "./blocTicket";
import { couperLignes, ligneGaucheDroite } from "./caracteres";

/** Messaging apps show what stands between two fences in a font of fixed width. */
const CLOTURE = "```";

export function ticketEnTexte(blocs: readonly BlocTicket[], colonnes = 32): string {
  // Half of the free width goes before the line, rounded down: 11 characters in 32 columns get 10
  // spaces. The floor at zero matters because repeat throws on a negative count.
  const centrer = (texte: string) =>
    couperLignes(texte, colonnes).map(
      (ligne) => " ".repeat(Math.max(0, Math.floor((colonnes - ligne.length) / 2))) + ligne,
    );
  // Cut two columns short to leave room for the two spaces put in front.
  const enRetrait = (texte: string) => couperLignes(texte, colonnes - 2).map((ligne) => `  ${ligne}`);
  const paire = (gauche: string, droite: string) => ligneGaucheDroite(gauche, droite, colonnes);
  const filet = (trait: string) => trait.repeat(colonnes);

  function rendre(bloc: BlocTicket): string[] {
    switch (bloc.t) {
      case "titre":
        return centrer(bloc.texte.toUpperCase());
      case "centre":
      case "petit":
      case "message":
        return centrer(bloc.texte);
      case "texte":
        return bloc.retrait ? enRetrait(bloc.texte) : couperLignes(bloc.texte, colonnes);
      case "ligne":
        return paire(bloc.gauche, bloc.droite);
      case "document":
        return [filet("="), ...centrer(bloc.titre), ...(bloc.numero ? centrer(bloc.numero) : []), filet("=")];
      case "infos":
        return bloc.lignes.flatMap(([libelle, valeur]) => paire(libelle, valeur));
      case "article":
        return [
          ...paire(bloc.qte ? `${bloc.qte} × ${bloc.nom}` : bloc.nom, bloc.montant),
          ...(bloc.details ?? []).flatMap(enRetrait),
        ];
      case "total":
        return [filet("-"), ...paire(bloc.gauche, bloc.droite)];
      // No picture is possible here, so the encoded data itself is written out after its legend.
      case "qr":
        return centrer([bloc.legende, bloc.donnees].filter(Boolean).join(" : "));
      case "logo":
        return [];
      default:
        return [filet("-")];
    }
  }

  // A typed text must not end the fence.
  const texte = blocs.flatMap(rendre).join("\n").replaceAll("`", "'");
  return [CLOTURE, texte, CLOTURE].join("\n");
}
