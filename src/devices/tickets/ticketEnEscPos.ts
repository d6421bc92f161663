/*
 * Translates ticket blocks into the ESC/POS bytes of a thermal printer. `ticketEnEscPos` sends the
 * reset and the character table first, then the bytes of each block in order, then the feed and
 * the optional cut. Texts take one of two ways: encoded in the printer's table, or drawn as a
 * picture when `autreEcriture` finds letters that the printer lacks. Styles are commands that last
 * until they are undone, so each block closes those it opens and leaves the next one a plain
 * state.
 */
import type { BlocTicket } from "./blocTicket";
import {
  colonnesImprimante,
  couperLignes,
  encoderTexteImprimante,
  ligneGaucheDroite,
  NUMEROS_TABLES_CARACTERES,
  sansCommandes,
  type TableCaracteres,
  translitterer,
} from "./caracteres";
import { symboleQr } from "./symboleQr";
import { autreEcriture, POINTS_CARACTERE, texteDessine } from "./texteDessine";

export interface OptionsEscPos {
  /** Paper width in millimetres. */
  largeur: 58 | 80;
  /** Characters per line, when they aren't those of the width. */
  colonnes?: number;
  /**
   * Used both to encode the texts and to tell the printer how to read them, so the two can't
   * differ.
   */
  table: TableCaracteres;
  coupe: boolean;
}

const ESC = 27;
const GS = 29;
const LF = 10;

const INITIALISER = [ESC, 64];
const GRAS = [ESC, 69, 1];
const FIN_GRAS = [ESC, 69, 0];
const CENTRE = [ESC, 97, 1];
const FIN_CENTRE = [ESC, 97, 0];
/**
 * 17 doubles width and height; 1 doubles the height alone, which leaves the number of characters
 * per line unchanged. FIN_DOUBLE ends both.
 */
const DOUBLE = [GS, 33, 17];
const DOUBLE_HAUTEUR = [GS, 33, 1];
const FIN_DOUBLE = [GS, 33, 0];
const PETIT = [ESC, 77, 1];
const FIN_PETIT = [ESC, 77, 0];
const COUPER = [GS, 86, 66, 0];

/**
 * Largest module, in dots. A symbol of 21 modules on 32 columns could have 384 / 25 = 15, but is
 * drawn with 6.
 */
const POINTS_MODULE = 6;
/** Modules left white around the symbol. */
const MARGE_QR = 4;

/** The symbol is drawn by the printer. A printer without QR codes prints the data as text, so they hold no command. */
function commandeQrEscPos(donnees: string, colonnes: number): number[] {
  // Goes by whole characters, so an emoji gives one "?" and not two. Each character left is one
  // byte, which makes the length below correct.
  const texte = Array.from(sansCommandes(donnees), (c) => (c < "\u0080" ? c : "?")).join("");
  const symbole = symboleQr(texte);
  // Too much data for a symbol: the code is left out, and the caption still prints.
  if (!symbole) return [];
  // Wider than the paper, it wouldn't print at all.
  const place = Math.floor((colonnes * POINTS_CARACTERE) / (symbole.size + MARGE_QR));
  const octets = Array.from(texte, (c) => c.charCodeAt(0));
  // The length includes the three parameters 49, 80 and 48. It is sent low byte first: 300
  // characters give 303, sent as 47 and 1.
  const longueur = octets.length + 3;
  const fonction = (...parametres: number[]) => [GS, 40, 107, ...parametres];
  return [
    ...fonction(4, 0, 49, 65, 50, 0), // model 2
    ...fonction(3, 0, 49, 67, Math.min(POINTS_MODULE, place)), // dots of a module
    ...fonction(3, 0, 49, 69, 49), // error correction M
    ...fonction(longueur % 256, Math.floor(longueur / 256), 49, 80, 48, ...octets),
    ...fonction(3, 0, 49, 81, 48), // print
    LF,
  ];
}

/** The bytes that a thermal printer prints. */
export function ticketEnEscPos(blocs: readonly BlocTicket[], options: OptionsEscPos): Uint8Array {
  const { largeur, colonnes = colonnesImprimante(largeur), table, coupe } = options;
  const propre = (texte: string) => translitterer(texte, table);
  const imprimer = (lignes: readonly string[]) =>
    lignes.flatMap((ligne) => [...encoderTexteImprimante(ligne, table), LF]);
  // `largeur` is the number of characters that fit at the current letter size. The indent is taken
  // off it before wrapping and then put before each line. A drawn text gets the same size through
  // its scale: a title on 32 columns wraps at 16, so it is drawn at 32 / 16 = 2.
  const couper = (texte: string, largeur = colonnes, retrait = "") =>
    autreEcriture(texte)
      ? texteDessine({ gauche: retrait + texte, colonnes, echelle: colonnes / largeur })
      : imprimer(couperLignes(propre(texte), largeur - retrait.length).map((ligne) => retrait + ligne));
  // One side in another script is enough to draw the whole line, which keeps the amount beside its
  // name.
  const paire = (gauche: string, droite: string) =>
    autreEcriture(gauche + droite)
      ? texteDessine({ gauche, droite, colonnes })
      : imprimer(ligneGaucheDroite(propre(gauche), propre(droite), colonnes));
  const filet = (trait: string) => imprimer([trait.repeat(colonnes)]);
  const enGras = (gras: boolean | undefined, octets: number[]) =>
    gras ? [...GRAS, ...octets, ...FIN_GRAS] : octets;
  // Printers take an alignment only at the start of a line. The bytes passed in must therefore end
  // their last line, as `imprimer` and the QR command do with LF.
  const auCentre = (octets: readonly number[]) => [...CENTRE, ...octets, ...FIN_CENTRE];

  function rendre(bloc: BlocTicket): number[] {
    switch (bloc.t) {
      case "titre":
        // Wraps at half the columns because each letter is twice as wide.
        return auCentre([
          ...GRAS,
          ...DOUBLE,
          ...couper(bloc.texte, colonnes / 2),
          ...FIN_DOUBLE,
          ...FIN_GRAS,
        ]);
      case "centre":
        return auCentre(enGras(bloc.gras, couper(bloc.texte)));
      case "texte":
        return enGras(bloc.gras, couper(bloc.texte, colonnes, bloc.retrait ? "  " : ""));
      case "ligne":
        return enGras(bloc.gras, paire(bloc.gauche, bloc.droite));
      case "document":
        return [
          ...filet("="),
          ...auCentre([...enGras(true, couper(bloc.titre)), ...(bloc.numero ? couper(bloc.numero) : [])]),
          ...filet("="),
        ];
      case "infos":
        return bloc.lignes.flatMap(([libelle, valeur]) => paire(libelle, valeur));
      case "article":
        return [
          ...paire(bloc.qte ? `${bloc.qte} x ${bloc.nom}` : bloc.nom, bloc.montant),
          ...(bloc.details ?? []).flatMap((detail) => couper(detail, colonnes, "    ")),
        ];
      case "total":
        return [
          ...filet("-"),
          ...enGras(true, [...DOUBLE_HAUTEUR, ...paire(bloc.gauche, bloc.droite), ...FIN_DOUBLE]),
        ];
      case "petit":
        // The small font is narrower, so a line is taken to hold about a third more characters.
        return auCentre([...PETIT, ...couper(bloc.texte, Math.round(colonnes * 1.33)), ...FIN_PETIT]);
      case "message":
        return [LF, ...auCentre(enGras(true, couper(bloc.texte)))];
      case "qr":
        return auCentre([
          ...commandeQrEscPos(bloc.donnees, colonnes),
          ...(bloc.legende ? couper(bloc.legende) : []),
        ]);
      case "logo":
        // The logo isn't sent to the printer; the rest of the ticket prints without it.
        return [];
      default:
        // What remains is the separator. A new type of block would also print as a rule until it
        // has a case of its own.
        return filet("-");
    }
  }

  // The reset clears styles left by an earlier print. It comes before the table choice, which it
  // would otherwise undo, and both come before any text.
  return Uint8Array.from([
    ...INITIALISER,
    ESC,
    116,
    NUMEROS_TABLES_CARACTERES[table],
    ...blocs.flatMap(rendre),
    LF,
    LF,
    LF,
    ...(coupe ? COUPER : []),
  ]);
}
