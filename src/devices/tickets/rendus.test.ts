/*
 * Checks that the renderers of a ticket agree: the same blocks go to ESC/POS bytes, to a text
 * message and to HTML. The bytes are read back with `decoderEscPos`, so most checks compare
 * printed lines and their styles, while a few look at the raw bytes. Other cases feed in hostile
 * or awkward texts and check that they stay text and that the layout holds.
 */
import { expect, it } from "vitest";
import { decoderEscPos, textePapier } from "../../../server/imprimante/decoderEscPos";
import type { BlocTicket } from "./blocTicket";
import { ticketEnEscPos } from "./ticketEnEscPos";
import { ticketEnHtml } from "./ticketEnHtml";
import { ticketEnTexte } from "./ticketEnTexte";

/**
 * 58 mm paper holds 32 characters a line here, which the expected lines below count on.
 */
const options = { largeur: 58, table: "cp858", coupe: true } as const;
const [ESC, GS] = [27, 29];

/**
 * The order matters: a later test takes blocks 4 to 6 with `slice(4, 7)`. The logo stands here to
 * show that neither the printer bytes nor the message gets a line for it.
 */
const blocs: BlocTicket[] = [
  { t: "logo", src: "data:image/png;base64,iVBORw0KGgo=" },
  { t: "titre", texte: "Maquis de la Vieille Corniche" },
  { t: "document", titre: "TICKET", numero: "n° 12" },
  { t: "infos", lignes: [["Table", "Terrasse & bar"]] },
  { t: "ligne", gauche: "Sous-total", droite: "5 000 F" },
  { t: "article", qte: "1.5", nom: "Capitaine", montant: "3 500 F", details: ["frais du jour"] },
  { t: "ligne", gauche: "  Monnaie", droite: "500 F", gras: true },
  { t: "total", gauche: "TOTAL", droite: "8 500 F" },
  { t: "texte", texte: "sans piment", retrait: true },
  { t: "message", texte: "Merci !" },
  { t: "qr", donnees: "https://exemple.cm/é", legende: "Avis" },
];

it("says the same on paper and in a message", () => {
  const papier = decoderEscPos(ticketEnEscPos(blocs, options))[0]!;
  // The title is printed at double width, so it wraps at 16 characters: "Vieille Corniche" just
  // fits on its line. The blank lines at the end come from the feed before the cut.
  expect(textePapier(papier).split("\n")).toEqual([
    "Maquis de la",
    "Vieille Corniche",
    "================================",
    "TICKET",
    "n° 12",
    "================================",
    "Table             Terrasse & bar",
    "Sous-total               5 000 F",
    "1.5 x Capitaine          3 500 F",
    "    frais du jour",
    "  Monnaie                  500 F",
    "--------------------------------",
    "TOTAL                    8 500 F",
    "  sans piment",
    "",
    "Merci !",
    "",
    "Avis",
    "",
    "",
    "",
  ]);
  // The printer's code holds ASCII only, so "é" becomes "?". The text message below keeps the link
  // as it was.
  expect(papier).toContainEqual({ t: "qr", donnees: "https://exemple.cm/?" });
  const lignes = papier.filter((element) => element.t === "ligne");
  expect(lignes[0]).toMatchObject({ gras: true, centre: true, largeur: 2, hauteur: 2 });
  expect(lignes[12]).toMatchObject({ texte: "TOTAL                    8 500 F", gras: true, hauteur: 2 });
  // The last line is back to the plain style, which shows that each style switched on was switched
  // off again.
  expect(lignes.at(-1)).toMatchObject({ gras: false, centre: false, largeur: 1, hauteur: 1 });

  // A message can't change the letter size, so the title is in capitals and centred with spaces.
  // The code fence keeps the columns aligned.
  expect(ticketEnTexte(blocs).split("\n")).toEqual([
    "```",
    " MAQUIS DE LA VIEILLE CORNICHE",
    "================================",
    "             TICKET",
    "             n° 12",
    "================================",
    "Table             Terrasse & bar",
    "Sous-total               5 000 F",
    "1.5 × Capitaine          3 500 F",
    "  frais du jour",
    "  Monnaie                  500 F",
    "--------------------------------",
    "TOTAL                    8 500 F",
    "  sans piment",
    "            Merci !",
    "  Avis : https://exemple.cm/é",
    "```",
  ]);
});

it("sends the bytes that printers expect around the text", () => {
  // With no blocks, what remains is the frame: reset, choice of character table (16 for wpc1252),
  // three line feeds and the cut.
  expect([...ticketEnEscPos([], { ...options, table: "wpc1252" })]).toEqual([
    ESC,
    64,
    ESC,
    116,
    16,
    10,
    10,
    10,
    GS,
    86,
    66,
    0,
  ]);
  // Without the cut, the frame is five bytes before the blocks and three line feeds after them,
  // which the slice below removes.
  const qr = [...ticketEnEscPos([{ t: "qr", donnees: "ab" }], { ...options, coupe: false })];
  // Centring surrounds five QR commands: model, module size, error correction, data and print. The
  // data command announces a length of 5: the two bytes of "ab" plus the three parameters before
  // them.
  expect(qr.slice(5, -3)).toEqual([
    ESC,
    97,
    1,
    GS,
    40,
    107,
    4,
    0,
    49,
    65,
    50,
    0,
    GS,
    40,
    107,
    3,
    0,
    49,
    67,
    6,
    GS,
    40,
    107,
    3,
    0,
    49,
    69,
    49,
    GS,
    40,
    107,
    5,
    0,
    49,
    80,
    48,
    97,
    98,
    GS,
    40,
    107,
    3,
    0,
    49,
    81,
    48,
    10,
    ESC,
    97,
    0,
  ]);
});

it("draws the code of a long link small enough for its paper", () => {
  const module = (donnees: string, largeur: 58 | 80) => {
    const octets = [...ticketEnEscPos([{ t: "qr", donnees }], { ...options, largeur })];
    // Finds the pair 49, 67 of the module size command, whose next byte is the size in dots. That
    // command precedes the data, so a link containing the same pair can't be found first.
    return octets[octets.findIndex((octet, i) => octet === 49 && octets[i + 1] === 67) + 2];
  };
  const lien = `https://exemple.cm/${"x".repeat(280)}`;
  // The long link has 299 bytes and needs a symbol of 69 modules, 73 with its margin. On 58 mm
  // paper, 384 dots / 73 gives 5, while the wider paper has room for the usual 6.
  expect([module("https://exemple.cm", 58), module(lien, 80), module(lien, 58)]).toEqual([6, 6, 5]);
});

it("prints what customers type, never obeys it", () => {
  // Holds the start of the drawer command (ESC p) and the double size command (GS !), as a
  // customer could type them into a name.
  const tiroir = "\u001bp\u0000\u0019\u00fa\u001d!\u0011";
  const pieges: BlocTicket[] = [
    { t: "titre", texte: tiroir },
    { t: "ligne", gauche: tiroir, droite: tiroir },
    { t: "article", qte: "1", nom: tiroir, montant: "1", details: [tiroir] },
    { t: "infos", lignes: [[tiroir, tiroir]] },
    { t: "qr", donnees: tiroir, legende: tiroir },
  ];
  const papier = decoderEscPos(ticketEnEscPos(pieges, options))[0]!;
  expect(papier.filter(({ t }) => t === "commande")).toEqual([]);
  // The control characters are gone, "ú" has become "?", and the harmless letters are left.
  expect(papier).toContainEqual({ t: "qr", donnees: "p?!" });
});

it.each([
  ["emoji", "Merci 🎉🎉🎉🎉 à très bientôt ! 🙏🏽🙏"],
  ["spaces", `${" ".repeat(40)}Awa`],
  ["a fence", "a```b"],
  ["5,000 letters", "x".repeat(5_000)],
  ["right-to-left marks", "\u202eمطعم الواحة\u202c"],
])("keeps a ticket whole and on its paper with %s in a name", (_, nom) => {
  const ticket: BlocTicket[] = [
    { t: "titre", texte: nom },
    { t: "ligne", gauche: nom, droite: "1 000 F" },
    { t: "article", nom, montant: nom },
    { t: "total", gauche: "TOTAL", droite: "1 000 F" },
  ];
  // Covers other line widths than the 32 of the paper, through the `colonnes` option.
  for (const colonnes of [32, 42, 48]) {
    const papier = decoderEscPos(ticketEnEscPos(ticket, { ...options, colonnes }))[0]!;
    const lignes = papier.flatMap((element) => (element.t === "ligne" ? element : []));
    // A character of double width takes two columns, hence the product.
    expect(Math.max(...lignes.map((l) => l.texte.length * l.largeur))).toBeLessThanOrEqual(colonnes);
    // The total keeps a line of its own, whatever the name above it did to the wrapping.
    expect(lignes.some(({ texte }) => /^TOTAL +1 000 F$/.test(texte))).toBe(true);
  }
  // No backtick may stand between the two fences, or a name could close the block early and break
  // the alignment of the rest.
  expect(ticketEnTexte(ticket)).toMatch(/^```\n[^`]*\nTOTAL +1 000 F\n```$/);
});

it("builds a page in which stored texts stay texts", () => {
  // The logo's source isn't an embedded image and tries to break out of its attribute: the page
  // must leave it out altogether.
  const html = ticketEnHtml([
    ...blocs.slice(4, 7),
    { t: "texte", texte: '<img src=x onerror="alert(1)">&' },
    { t: "logo", src: 'https://ailleurs.test/x.png" onerror="alert(1)' },
    { t: "separateur" },
    { t: "petit", texte: "Caution : 1 000 000 F" },
  ]);
  // Markup in a text comes out escaped. In the small print, the spaces before the colon, within
  // the amount and before the currency become no-break spaces, so an amount isn't split over two
  // lines.
  expect(html.split("\n")).toEqual([
    '<table><tr><td>Sous-total</td><td class="r">5 000 F</td></tr></table>',
    '<table class="articles"><tr><td class="q">1.5</td><td>Capitaine<span class="d">frais du jour</span></td><td class="r">3 500 F</td></tr></table>',
    '<table><tr class="g"><td>  Monnaie</td><td class="r">500 F</td></tr></table>',
    "<div>&lt;img src=x onerror=&quot;alert(1)&quot;&gt;&amp;</div>",
    "<hr>",
    '<div class="p">Caution\u00a0: 1\u00a0000\u00a0000\u00a0F</div>',
  ]);
  expect(ticketEnHtml([])).toBe("");
});
