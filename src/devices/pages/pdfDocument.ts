/*
 * Draws a business document on PDF sheets and returns the file as a Blob. The sections share one
 * Contexte and one cursor, feuille.y: each draws at the cursor and then moves it down, so the
 * order of the calls in pdfDocument is the layout. The table receives what follows it as a
 * callback, because it must know that height before it places its last rows. Footers come last,
 * once the number of pages is known.
 */
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { DROITE, FeuillePdf, GAUCHE, LARGEUR, MM_PAR_POINT, type StyleTexte } from "./feuillePdf";
import { type PaletteDocument, paletteDocument } from "./paletteDocument";

const ENCRE = "#101828";
const GRIS = "#475467";
const GRIS_PIED = "#667085";
const BORD = "#D0D5DD";
const TRAIT = "#E4E7EC";
/** Between the rows and what follows them. */
const ECART = 4;
/** Rows that go with what follows them, so that no sheet carries signatures alone. */
const DERNIERES_LIGNES = 2;
const LARGEUR_CLIENT = 88;
/**
 * Indexed by the stamp's ton, so a new tone needs its colour here.
 */
const TONS_TAMPON = { succes: "#067647", danger: "#B42318", neutre: GRIS_PIED };

/**
 * Built once in pdfDocument and handed to each section. The palette and avecLogo are worked out
 * from the paper there; feuille is the part that changes, through its cursor and its pages.
 */
interface Contexte {
  feuille: FeuillePdf;
  papier: DocumentA4;
  palette: PaletteDocument;
  /** Takes the room of the issuer's details, which then stand beside the client. */
  avecLogo: boolean;
}

/**
 * Measures and wraps everything before it draws. The coloured band lies under the texts, so it
 * must be painted first, yet its height depends on how many lines those texts take.
 */
function entete({ feuille, papier, palette, avecLogo }: Contexte): void {
  const { marque, emetteur, titre, numero, infos } = papier;
  const bandeau = marque.modele === "bandeau";
  const marge = bandeau ? 6 : 0;
  const haut = bandeau ? 15 : 16;
  // On the coloured band each text takes the palette's contrasting colour; elsewhere it keeps the
  // one passed in.
  const couleur = (autre: string) => (bandeau ? palette.sur : autre);

  let taille = bandeau ? 17 : 19;
  // Shrinks the title by half points until it fits in 58 mm, but not below 14. A title still wider
  // at 14 stays so, and largeurTitre then takes its real width.
  while (taille > 14 && feuille.mesurer(titre, { taille, style: "bold" }) > 58) taille -= 0.5;
  const styleInfos: StyleTexte = { taille: 9, couleur: couleur(GRIS), droite: true };
  const largeurTitre = Math.max(
    feuille.mesurer(titre, { taille, style: "bold" }),
    feuille.mesurer(numero, { taille: 11, style: "bold" }),
    ...infos.map((info) => feuille.mesurer(info, styleInfos)),
  );

  const boiteLogo = bandeau ? { largeur: 40, hauteur: 18 } : { largeur: 44, hauteur: 21 };
  // When there is no size for the logo, the texts start at the margin itself, without the gap.
  const logo = feuille.taille(marque.logo, boiteLogo);
  const x = GAUCHE + marge + (logo ? logo.largeur + (bandeau ? 7 : 5) : 0);
  // What remains between the logo and the right-hand column, less a gap of 8. The floor of 40
  // keeps a usable width for wrapping when both sides are wide.
  const place = Math.max(40, DROITE - marge - largeurTitre - 8 - x);

  const textes: [lignes: string[], pas: number, style: StyleTexte][] = [];
  // Stores the wrapped lines with their step and style. The same step later gives the height of
  // the block and the position of each line, so the two agree.
  const ajouter = (texte: string, pas: number, style: StyleTexte) =>
    textes.push([feuille.replier(texte, place, style), pas, style]);
  ajouter(emetteur.nom, 5.4, { taille: 13.5, style: "bold", couleur: couleur(palette.encre) });
  if (marque.slogan) ajouter(marque.slogan, 4.2, { taille: 9, style: "italic", couleur: couleur(GRIS) });
  // Without a logo the issuer's details stand here under the name. With one, parties prints them
  // beside the client instead, so they appear in one place or the other.
  if (!avecLogo)
    for (const ligne of emetteur.lignes) ajouter(ligne, 3.9, { taille: 8.5, couleur: couleur(GRIS) });

  // The tallest of logo, left texts and right column decides. With three infos the right column
  // needs 13.5 + 13.2 = 26.7, more than a logo of 21.
  const hauteur = Math.max(
    logo ? logo.hauteur + (bandeau ? 3 : 0) : 0,
    textes.reduce((somme, [lignes, pas]) => somme + lignes.length * pas, 0),
    13.5 + 4.4 * infos.length,
  );
  if (marque.modele === "moderne")
    feuille.cadre(GAUCHE, 8, { largeur: LARGEUR, hauteur: 2.2 }, { fond: palette.couleur, rayon: 0 });
  // The band starts at 9, which is 6 above the content, and its extra 12 carries it 6 below. It
  // must come before the logo and the texts, which it would otherwise cover.
  if (bandeau)
    feuille.cadre(
      GAUCHE,
      9,
      { largeur: LARGEUR, hauteur: hauteur + 12 },
      { fond: palette.couleur, rayon: 3 },
    );
  // A white plate, 3 larger than the logo each way, separates it from the band. The image is then
  // inset by 1.5 to sit in its middle.
  if (logo && bandeau)
    feuille.cadre(
      GAUCHE + marge,
      haut,
      { largeur: logo.largeur + 3, hauteur: logo.hauteur + 3 },
      { fond: "#FFFFFF" },
    );
  feuille.image(marque.logo, GAUCHE + marge + (bandeau ? 1.5 : 0), haut + (bandeau ? 1.5 : 1), boiteLogo);

  let y = haut + 4.5;
  for (const [lignes, pas, style] of textes) {
    feuille.ecrire(lignes, { x, y }, style, pas);
    y += lignes.length * pas;
  }
  const bord = DROITE - marge;
  feuille.ecrire(
    titre,
    { x: bord, y: haut + 5.5 },
    {
      taille,
      style: "bold",
      couleur: couleur(palette.encre),
      droite: true,
    },
  );
  feuille.ecrire(
    numero,
    { x: bord, y: haut + 12 },
    {
      taille: 11,
      style: "bold",
      couleur: couleur(ENCRE),
      droite: true,
    },
  );
  // The step of 4.4 is the one counted for the infos in hauteur; change both together.
  feuille.ecrire(infos, { x: bord, y: haut + 17 }, styleInfos, 4.4);

  // With a band, 13 puts the cursor 7 below its lower edge. The other models start from 3 and add
  // their own room after it.
  feuille.y = haut + hauteur + (bandeau ? 13 : 3);
  if (marque.modele === "classique") {
    feuille.trait({ x: GAUCHE, y: feuille.y, largeur: LARGEUR }, palette.couleur, 0.6);
    feuille.y += 6;
  } else if (marque.modele === "moderne") feuille.y += 3;
}

/** A framed text under its title. */
function encadre(
  { feuille, palette }: Contexte,
  { x, ...taille }: { largeur: number; hauteur: number } & { x: number },
  titre: string,
  cadre: Parameters<FeuillePdf["cadre"]>[3] = { fond: palette.tresClair, bord: palette.clair },
): void {
  // Draws at the cursor without moving it. Callers still need the top of the frame to place their
  // text, and advance feuille.y themselves.
  feuille.cadre(x, feuille.y, taille, cadre);
  const style: StyleTexte = { taille: 7.2, style: "bold", couleur: palette.encre };
  feuille.ecrire(titre.toUpperCase(), { x: x + 4, y: feuille.y + 5 }, style);
}

/** At least as high as what stands beside it. Gives its height. */
function boiteClient(contexte: Contexte, client: NonNullable<DocumentA4["client"]>, minimum: number): number {
  const { feuille, papier } = contexte;
  const { etiquette = traduire("Client"), nom, lignes } = client;
  const [x, largeur] = [DROITE - LARGEUR_CLIENT, LARGEUR_CLIENT];
  const styleNom: StyleTexte = { taille: 11, style: "bold", couleur: ENCRE };
  const styleDetails: StyleTexte = { taille: 9, couleur: GRIS };
  // The 8 taken off is the inner margin of 4 on each side, matching the x + 4 where the lines are
  // written.
  const noms = feuille.replier(nom, largeur - 8, styleNom);
  const details = lignes.flatMap((ligne) => feuille.replier(ligne, largeur - 8, styleDetails));
  // One name line and three details make 8 + 5 + 12.9 = 25.9. If the column beside it is taller,
  // minimum wins and both end level.
  const hauteur = Math.max(8 + 5 * noms.length + 4.3 * details.length, minimum);
  // Undefined lets encadre fall back on its tinted frame; the classic model gets a border without
  // a fill.
  const cadre = papier.marque.modele === "classique" ? { bord: BORD } : undefined;
  encadre(contexte, { x, largeur, hauteur }, etiquette, cadre);
  feuille.ecrire(noms, { x: x + 4, y: feuille.y + 10 }, styleNom, 5);
  feuille.ecrire(details, { x: x + 4, y: feuille.y + 9.8 + 5 * noms.length }, styleDetails, 4.3);
  return hauteur;
}

/** What about and, beside it, for whom. */
function parties(contexte: Contexte): void {
  const { feuille, papier, avecLogo } = contexte;
  const { emetteur, objet, client } = papier;
  const place = client ? LARGEUR - LARGEUR_CLIENT - 6 : LARGEUR;
  const styleLignes: StyleTexte = { taille: 8.5, couleur: GRIS };
  const styleObjet: StyleTexte = { taille: 10, style: "bold", couleur: ENCRE };
  const coordonnees = (avecLogo ? emetteur.lignes : []).flatMap((ligne) =>
    feuille.replier(ligne, place, styleLignes),
  );
  const objets = objet ? feuille.replier(objet, place, styleObjet) : [];
  // The height of the left column: issuer details, then the subject, with 2 between them when
  // there is a subject.
  const minimum = 3.9 * coordonnees.length + 4.5 * objets.length + (objet ? 2 : 0);
  const hauteur = client ? boiteClient(contexte, client, minimum) : minimum;
  feuille.ecrire(coordonnees, { x: GAUCHE, y: feuille.y + 3 }, styleLignes, 3.9);
  // The subject is anchored to the bottom: its last line sits 1 above the end of the block, and
  // earlier lines stack upwards by 4.5.
  feuille.ecrire(
    objets,
    { x: GAUCHE, y: feuille.y + hauteur - 1 - 4.5 * (objets.length - 1) },
    styleObjet,
    4.5,
  );
  // With no client, subject or details the height is 0, and the table follows the header without
  // an extra gap.
  if (hauteur) feuille.y += hauteur + 4;
}

/**
 * Text already wrapped, with the style used to wrap it. Height and drawing both read this style,
 * so a row is as high as what it shows.
 */
interface Cellule {
  lignes: string[];
  style: StyleTexte;
}

const MARGE = { haut: 1.4, cote: 2.5 };
/**
 * Turns a size in points into a line step in millimetres, with 15% of leading: 9.5 points give
 * 10.925, about 3.9 mm.
 */
const pasDe = ({ taille }: StyleTexte) => taille * 1.15 * MM_PAR_POINT;
const hauteurDe = (cellules: readonly Cellule[]) =>
  Math.max(...cellules.map(({ lignes, style }) => lignes.length * pasDe(style))) + 2 * MARGE.haut;

/** The rows, then what `suite` draws under them. */
function tableau({ feuille, papier, palette }: Contexte, suite: () => void): void {
  const { colonnes, lignes, marque } = papier;
  const quadrille = marque.modele === "classique";
  const moderne = marque.modele === "moderne";
  const plein = marque.modele === "bandeau";
  const styleTitre: StyleTexte = { taille: 7.8, style: "bold", couleur: plein ? palette.sur : palette.encre };
  const styleTexte: StyleTexte = { taille: 9.5, couleur: ENCRE };
  const styleGras: StyleTexte = { ...styleTexte, style: "bold" };

  // Figures take the room they need, on one line; texts share the rest.
  const chiffres = colonnes.map(({ libelle, droite }, rang) => {
    // Zero marks a text column. The code below relies on it to share out the width, to wrap and to
    // align.
    if (!droite) return 0;
    // The set measures repeated values once. They are measured in bold, so a cell listed in gras
    // fits as well.
    const textes = new Set(lignes.map(({ cellules }) => cellules[rang] ?? ""));
    const titre = feuille.mesurer(libelle.toUpperCase(), styleTitre);
    return Math.max(titre, ...[...textes].map((texte) => feuille.mesurer(texte, styleGras))) + 2 * MARGE.cote;
  });
  const reste = LARGEUR - sommeDe(chiffres, (largeur) => largeur);
  // Text columns split the remainder equally: with [0, 20, 0, 30] each zero becomes (LARGEUR - 50)
  // / 2.
  const largeurs = chiffres.map((largeur) => largeur || reste / chiffres.filter((autre) => !autre).length);
  // A figure stays on one line and is aligned right, its column having been sized for it. A text
  // wraps to its column, less the margins. Titles go through here too, so they line up with their
  // values.
  const cellule = (texte: string, rang: number, style: StyleTexte): Cellule => ({
    lignes: chiffres[rang] ? [texte] : feuille.replier(texte, largeurs[rang]! - 2 * MARGE.cote, style),
    style: { ...style, droite: !!chiffres[rang] },
  });

  // The fill comes before the cells so that it lies behind them. The cursor moves once, after the
  // last cell, because each cell starts from the same top.
  const ligne = (cellules: readonly Cellule[], fond: string | undefined) => {
    const hauteur = hauteurDe(cellules);
    if (fond) feuille.cadre(GAUCHE, feuille.y, { largeur: LARGEUR, hauteur }, { fond, rayon: 0 });
    let x = GAUCHE;
    for (const [rang, { lignes: textes, style }] of cellules.entries()) {
      const largeur = largeurs[rang]!;
      if (quadrille) feuille.cadre(x, feuille.y, { largeur, hauteur }, { bord: BORD, rayon: 0 });
      const pas = pasDe(style);
      const bord = style.droite ? x + largeur - MARGE.cote : x + MARGE.cote;
      feuille.ecrire(textes, { x: bord, y: feuille.y + MARGE.haut + 0.75 * pas }, style, pas);
      x += largeur;
    }
    feuille.y += hauteur;
    if (!quadrille) feuille.trait({ x: GAUCHE, y: feuille.y, largeur: LARGEUR }, TRAIT, 0.2);
  };
  // Kept as a function because the titles are drawn again at the top of each sheet the table
  // reaches.
  const titres = () => {
    ligne(
      colonnes.map(({ libelle }, rang) => cellule(libelle.toUpperCase(), rang, styleTitre)),
      plein ? palette.couleur : palette.clair,
    );
    if (moderne) feuille.trait({ x: GAUCHE, y: feuille.y, largeur: LARGEUR }, palette.couleur, 0.5);
  };

  // Each cell is wrapped before any row is drawn, since the page break below needs the heights of
  // rows still to come.
  const rangees = lignes.map(({ cellules, gras = [] }) =>
    cellules.map((texte, rang) => cellule(texte, rang, gras.includes(rang) ? styleGras : styleTexte)),
  );
  // The rank where the closing block begins: 3 for five rows, 0 for one or two. With no rows the
  // loop is skipped, and the titles are followed directly by suite.
  const debutFin = Math.max(0, rangees.length - DERNIERES_LIGNES);
  titres();
  for (const [rang, rangee] of rangees.entries()) {
    // At that rank the room asked for covers the last rows, the gap and all that follows, so they
    // move to a new sheet together. suite is used here to find a height and called again below to
    // draw, so it must lay out the same way both times.
    const hauteur =
      rang === debutFin
        ? sommeDe(rangees.slice(rang), hauteurDe) + ECART + feuille.hauteur(suite)
        : hauteurDe(rangee);
    if (feuille.reserver(hauteur)) titres();
    ligne(rangee, moderne && rang % 2 === 0 ? "#FAFBFC" : undefined);
  }
  feuille.y += ECART;
  suite();
}

function totaux({ feuille, papier, palette }: Contexte): void {
  const { totaux: sommes = [], tampon, marque } = papier;
  // Returning here leaves the cursor where it was, without the closing gap of 3.
  if (sommes.length === 0 && !tampon) return;
  // Three sums ask for 25, more than the 24 of a stamp; with two sums, 18, the stamp decides.
  feuille.reserver(Math.max(7 * sommes.length + 4, tampon ? 24 : 0));
  if (tampon) feuille.tampon(tampon.texte, GAUCHE + 8, feuille.y + 9, TONS_TAMPON[tampon.ton]);
  const plein = marque.modele !== "classique";
  // The stamp at the left and the sums at the right start from the same top. bas remembers where
  // the stamp ends, so that what follows clears the lower of the two.
  const bas = feuille.y + (tampon ? 20 : 0);
  for (const { libelle, valeur, net } of sommes) {
    const hauteur = net ? 8.6 : 5.6;
    // The net amount stands on a coloured ground, except in the classic model, which underlines it
    // instead. The ground is 7.4 high in a step of 8.6, leaving 1.2 below.
    if (net && plein)
      feuille.cadre(
        107,
        feuille.y,
        { largeur: DROITE - 107, hauteur: 7.4 },
        { fond: palette.couleur, rayon: 1.2 },
      );
    const style: StyleTexte = {
      taille: net ? 11.5 : 9.5,
      style: net ? "bold" : "normal",
      couleur: net && plein ? palette.sur : ENCRE,
    };
    const valeurs = DROITE - 2;
    // The label gets what its amount leaves free, and its first line alone is kept, so a long
    // label is cut rather than run into the figures.
    const [texte] = feuille.replier(libelle, valeurs - 109 - feuille.mesurer(valeur, style) - 3, style);
    feuille.ecrire(texte ?? "", { x: 109, y: feuille.y + (net ? 5.3 : 4.1) }, style);
    feuille.ecrire(valeur, { x: valeurs, y: feuille.y + (net ? 5.3 : 4.1) }, { ...style, droite: true });
    feuille.y += hauteur;
    if (!net) feuille.trait({ x: 109, y: feuille.y - 0.2, largeur: DROITE - 109 }, TRAIT, 0.2);
    else if (!plein)
      feuille.trait({ x: 109, y: feuille.y - 0.8, largeur: DROITE - 109 }, palette.couleur, 0.5);
  }
  feuille.y = Math.max(feuille.y, bas) + 3;
}

/** A paragraph over the whole width. */
function paragraphe(feuille: FeuillePdf, texte: string | undefined, style: StyleTexte, pas: number): void {
  if (!texte) return;
  const lignes = feuille.replier(texte, LARGEUR, style);
  // Room is asked for before feuille.y is read: a new sheet would change the cursor, and the text
  // must follow it.
  feuille.reserver(lignes.length * pas + 3);
  feuille.ecrire(lignes, { x: GAUCHE, y: feuille.y + 3 }, style, pas);
  feuille.y += lignes.length * pas + 3;
}

/** Shares of the width that the first of two boxes may take: the longer text gets more, and both stay low. */
const PARTS = [0.5, 0.4, 0.6];

function encadres(contexte: Contexte): void {
  const { feuille, papier } = contexte;
  const { paiement, conditions } = papier;
  const style: StyleTexte = { taille: 8.5, couleur: ENCRE };
  const textes = [
    { titre: traduire("Règlement"), texte: paiement?.join("\n") },
    { titre: traduire("Conditions"), texte: conditions },
  ].filter(({ texte }) => texte);
  // Boxes without text were filtered out above. With none left, nothing is drawn and the cursor
  // stays.
  if (textes.length === 0) return;
  const place = LARGEUR - 5 * (textes.length - 1);
  // Two boxes are tried at each share and the lowest pair is kept. On equal heights the sort keeps
  // the order of PARTS, so halves win. A lone box takes the whole width.
  const [choisies] = (textes.length > 1 ? PARTS : [1])
    .map((part) => {
      const boites = textes.map(({ titre, texte = "" }, rang) => {
        const largeur = place * (rang ? 1 - part : part);
        return { titre, largeur, lignes: feuille.replier(texte, largeur - 8, style) };
      });
      // Both boxes take the height of the longer text: five lines against three give 8.5 + 19.5 =
      // 28 for each.
      return { boites, hauteur: 8.5 + 3.9 * Math.max(...boites.map(({ lignes }) => lignes.length)) };
    })
    .sort((a, b) => a.hauteur - b.hauteur);
  const { boites, hauteur } = choisies!;
  feuille.reserver(hauteur + 4);
  feuille.y += 1;
  let x = GAUCHE;
  for (const { titre, largeur, lignes } of boites) {
    encadre(contexte, { x, largeur, hauteur }, titre);
    feuille.ecrire(lignes, { x: x + 4, y: feuille.y + 9.5 }, style, 3.9);
    x += largeur + 5;
  }
  feuille.y += hauteur + 4;
}

function signatures({ feuille, papier }: Contexte): void {
  const { visa } = papier;
  const style: StyleTexte = { taille: 9, couleur: ENCRE };
  // At most two lines under each signature line; further text is dropped.
  const textes = papier.signatures.map((texte) => feuille.replier(texte, 84, style).slice(0, 2));
  // The 22 is the height of the stamp image, which starts 3 below the text lines and so ends
  // exactly at this height.
  const hauteur = 3 + 4 * Math.max(...textes.map(({ length }) => length)) + 22;
  feuille.reserver(6 + hauteur);
  feuille.y += 6;
  for (const [rang, lignes] of textes.entries()) {
    // Each place is 84 wide, with 14 between them.
    const x = GAUCHE + rang * 98;
    feuille.trait({ x, y: feuille.y, largeur: 84 }, ENCRE, 0.3);
    feuille.ecrire(lignes, { x, y: feuille.y + 4.5 }, style, 4);
    // visa.cote is the rank of the signature that gets the images. The signature is drawn after
    // the stamp and shifted right, so it overlaps it as on paper.
    if (visa?.cote !== rang) continue;
    feuille.image(visa.cachet, x + 4, feuille.y + 3 + 4 * lignes.length, { largeur: 34, hauteur: 22 });
    feuille.image(visa.signature, x + 16, feuille.y + 6 + 4 * lignes.length, { largeur: 44, hauteur: 18 });
  }
  feuille.y += hauteur;
}

/**
 * Must run once all the sheets exist: the total is read here, and a page added later would have no
 * footer and make the others wrong.
 */
function pieds({ feuille, papier, palette }: Contexte): void {
  const { emetteur, pied } = papier;
  const total = feuille.pdf.getNumberOfPages();
  const nom: StyleTexte = { taille: 7.5, style: "bold", couleur: palette.encre };
  const suite: StyleTexte = { taille: 7.5, couleur: GRIS_PIED };
  const [nomCourt = ""] = feuille.replier(emetteur.nom, 80, nom);
  const largeurNom = feuille.mesurer(nomCourt, nom);
  // The 18 left free keeps this text away from the page number at the right edge. Like the name,
  // it is cut to its first line.
  const [texte = ""] = pied ? feuille.replier(`— ${pied}`, LARGEUR - largeurNom - 18, suite) : [];
  for (let page = 1; page <= total; page++) {
    feuille.pdf.setPage(page);
    feuille.trait({ x: GAUCHE, y: 283, largeur: LARGEUR }, TRAIT, 0.2);
    feuille.ecrire(nomCourt, { x: GAUCHE, y: 287 }, nom);
    feuille.ecrire(texte, { x: GAUCHE + largeurNom + 2, y: 287 }, suite);
    feuille.ecrire(`${page} / ${total}`, { x: DROITE, y: 287 }, { ...suite, droite: true });
  }
}

/** The paper as a PDF file, in the layout that its printed page has. */
export function pdfDocument(papier: DocumentA4): Blob {
  const feuille = new FeuillePdf();
  const { couleur, logo } = papier.marque;
  // The box of 1 by 1 only serves to ask whether the logo has a size; the result is reduced to yes
  // or no.
  const avecLogo = !!feuille.taille(logo, { largeur: 1, hauteur: 1 });
  const contexte: Contexte = { feuille, papier, palette: paletteDocument(couleur), avecLogo };
  feuille.pdf.setProperties({ title: papier.nomFichier, creator: "Mavek" });
  entete(contexte);
  parties(contexte);
  // Order matters here: the table uses this callback both to find the height of the closing part
  // and to draw it.
  tableau(contexte, () => {
    totaux(contexte);
    paragraphe(feuille, papier.arrete, { taille: 9.5, style: "italic", couleur: ENCRE }, 4.5);
    encadres(contexte);
    paragraphe(feuille, papier.mentions, { taille: 8.5, couleur: GRIS }, 4);
    signatures(contexte);
  });
  pieds(contexte);
  return feuille.pdf.output("blob");
}
