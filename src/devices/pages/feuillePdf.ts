import { jsPDF } from "jspdf";
import { autreEcriture, replierMots } from "@/devices/tickets/texteDessine";
import { POLICES } from "./basePapier";

const POLICE = "Inter";

/** In millimetres. */
export const GAUCHE = 14;
export const DROITE = 196;
export const LARGEUR = DROITE - GAUCHE;
const HAUT = 18;
const BAS = 280;
export const MM_PAR_POINT = 25.4 / 72;

export interface StyleTexte {
  /** In points. */
  taille: number;
  style?: keyof typeof POLICES;
  couleur: string;
  droite?: boolean;
}

type Police = Pick<StyleTexte, "taille" | "style">;

interface Boite {
  largeur: number;
  hauteur: number;
}

const PNG = "data:image/png;base64,";

/** The library decodes a whole PNG to tell its size, which stands in its first bytes. */
function dimensions(pdf: jsPDF, image: string): { width: number; height: number } {
  if (!image.startsWith(PNG)) return pdf.getImageProperties(image);
  const debut = atob(image.slice(PNG.length, PNG.length + 32));
  const entete = new DataView(Uint8Array.from(debut, (octet) => octet.charCodeAt(0)).buffer);
  return { width: entete.getUint32(16), height: entete.getUint32(20) };
}

/** Pixels to the millimetre in what is drawn, as fine as a printer shows. */
const FINESSE = 12;

/** Where letters of any script can be drawn, as the device shows them. */
function crayon({ taille, style = "normal" }: Police, toile = document.createElement("canvas")) {
  const dessin = toile.getContext("2d")!;
  dessin.font = `${style} ${taille * MM_PAR_POINT * FINESSE}px "Inter Variable", sans-serif`;
  return dessin;
}

/** A PDF of A4 sheets, filled from the top down. Its texts can be searched and copied, but for those in other scripts. */
export class FeuillePdf {
  readonly pdf = new jsPDF({ unit: "mm", format: "a4", compress: true, putOnlyUsedFonts: true });
  /** Height reached on the current sheet. */
  y = HAUT;
  /** Everything takes its place, and nothing is drawn. */
  private aBlanc = false;

  constructor() {
    for (const [style, donnees] of Object.entries(POLICES)) {
      const fichier = `${POLICE}-${style}.ttf`;
      this.pdf.addFileToVFS(fichier, donnees.slice(donnees.indexOf(",") + 1));
      this.pdf.addFont(fichier, POLICE, style);
    }
    this.pdf.setFont(POLICE, "normal");
  }

  /** What the font can write: the rest, such as emoji, would show as boxes. */
  texte(texte: string): string {
    const { metadata } = this.pdf.getFont() as unknown as {
      metadata: { characterToGlyph(code: number): number };
    };
    return [...texte.normalize("NFC").replace(/[\u2000-\u200a\u202f\t]/g, " ")]
      .filter((caractere) => caractere === "\n" || metadata.characterToGlyph(caractere.codePointAt(0)!))
      .join("")
      .replace(/ {2,}/g, " ")
      .trim();
  }

  private choisir({ taille, style = "normal" }: Police) {
    this.pdf.setFont(POLICE, style).setFontSize(taille);
  }

  mesurer(texte: string, style: Police): number {
    this.choisir(style);
    return autreEcriture(texte)
      ? crayon(style).measureText(texte).width / FINESSE
      : this.pdf.getTextWidth(this.texte(texte));
  }

  replier(texte: string, largeur: number, style: Police): string[] {
    this.choisir(style);
    if (autreEcriture(texte)) return replierMots(texte, largeur, (suite) => this.mesurer(suite, style));
    const lignes = this.pdf.splitTextToSize(this.texte(texte), largeur) as string[];
    // What a line break parts needs no dot.
    return lignes.map((ligne) => ligne.replace(/^· | ·$/g, ""));
  }

  /** What a drawing takes from top to bottom, on one sheet. */
  hauteur(dessiner: () => void): number {
    const { y } = this;
    this.aBlanc = true;
    dessiner();
    this.aBlanc = false;
    const hauteur = this.y - y;
    this.y = y;
    return hauteur;
  }

  /** `y` is the first baseline; `pas` the height of a line. */
  ecrire(
    lignes: string | readonly string[],
    { x, y }: { x: number; y: number },
    style: StyleTexte,
    pas = 0,
  ): void {
    if (this.aBlanc) return;
    this.choisir(style);
    this.pdf.setTextColor(style.couleur);
    for (const [rang, ligne] of [lignes].flat().entries()) {
      const base = y + rang * pas;
      if (autreEcriture(ligne)) this.dessiner(ligne, { x, y: base }, style);
      else this.pdf.text(this.texte(ligne), x, base, { align: style.droite ? "right" : "left" });
    }
  }

  private dessiner(ligne: string, { x, y }: { x: number; y: number }, style: StyleTexte): void {
    const corps = style.taille * MM_PAR_POINT;
    const [largeur, hauteur] = [this.mesurer(ligne, style), 2 * corps];
    const toile = document.createElement("canvas");
    toile.width = Math.ceil(largeur * FINESSE);
    toile.height = Math.ceil(hauteur * FINESSE);
    const dessin = crayon(style, toile);
    dessin.fillStyle = style.couleur;
    dessin.fillText(ligne, 0, 1.3 * corps * FINESSE);
    this.image(toile.toDataURL(), style.droite ? x - largeur : x, y - 1.3 * corps, { largeur, hauteur });
  }

  /** Begins a sheet when a block of this height has no room left, and tells it. */
  reserver(hauteur: number): boolean {
    if (this.aBlanc || this.y + hauteur <= BAS) return false;
    this.pdf.addPage();
    this.y = HAUT;
    return true;
  }

  trait(
    { x, y, largeur }: { x: number; y: number; largeur: number },
    couleur: string,
    epaisseur: number,
  ): void {
    if (this.aBlanc) return;
    this.pdf
      .setDrawColor(couleur)
      .setLineWidth(epaisseur)
      .line(x, y, x + largeur, y);
  }

  cadre(
    x: number,
    y: number,
    { largeur, hauteur }: Boite,
    { fond, bord, rayon = 2 }: { fond?: string; bord?: string; rayon?: number },
  ): void {
    if (this.aBlanc) return;
    if (fond) this.pdf.setFillColor(fond);
    if (bord) this.pdf.setDrawColor(bord).setLineWidth(0.25);
    const trace = fond && bord ? "FD" : fond ? "F" : "S";
    if (rayon) this.pdf.roundedRect(x, y, largeur, hauteur, rayon, rayon, trace);
    else this.pdf.rect(x, y, largeur, hauteur, trace);
  }

  /** Size of a picture in a box; nothing for one that can't be read. */
  taille(image: string | undefined, boite: Boite): Boite | undefined {
    if (!image) return undefined;
    try {
      const { width, height } = dimensions(this.pdf, image);
      const echelle = Math.min(boite.largeur / width, boite.hauteur / height);
      return { largeur: width * echelle, hauteur: height * echelle };
    } catch {
      return undefined;
    }
  }

  image(image: string | undefined, x: number, y: number, boite: Boite): void {
    const taille = this.aBlanc ? undefined : this.taille(image, boite);
    if (!image || !taille) return;
    try {
      this.pdf.addImage(image, "", x, y, taille.largeur, taille.hauteur, undefined, "FAST");
    } catch {
      // Damaged further on: the paper goes without it.
    }
  }

  /** A framed word, rising to the right as a hand puts it. */
  tampon(texte: string, x: number, y: number, couleur: string): void {
    if (this.aBlanc) return;
    const style: StyleTexte = { taille: 18, style: "bold", couleur };
    const [largeur, hauteur] = [this.mesurer(texte, style) + 8, 18 * MM_PAR_POINT + 5];
    const angle = (10 * Math.PI) / 180;
    const tourner = (dx: number, dy: number): [number, number] => [
      x + dx * Math.cos(angle) + dy * Math.sin(angle),
      y - dx * Math.sin(angle) + dy * Math.cos(angle),
    ];
    const coins = [tourner(0, 0), tourner(largeur, 0), tourner(largeur, hauteur), tourner(0, hauteur)];
    this.pdf.setDrawColor(couleur).setLineWidth(0.8).setLineJoin("round");
    coins.forEach((coin, rang) => {
      this.pdf.line(...coin, ...coins[(rang + 1) % 4]!);
    });
    this.pdf.setTextColor(couleur).text(this.texte(texte), ...tourner(4, hauteur - 3.4), { angle: 10 });
  }
}
