/*
 * Checks in real browsers that printed papers keep to their size: tickets, labels, a quote and the
 * closing sheet of a day. Each test makes deliberately long or full data, turns it into HTML with
 * the renderers of the application and loads it into a page with its style. The result is then
 * judged by the boxes of its elements, by the sheets counted in the bytes of a PDF, or by reading
 * the barcodes back from a screenshot. The data at the top is shared by the tickets, and `CLIENT`
 * also names the customer on the deposit labels.
 */
import { BinaryBitmap, EAN13Reader, GlobalHistogramBinarizer, RGBLuminanceSource } from "@zxing/library";
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import { documentEssai, listesEssai } from "@/core/data/listesEssai";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { FORMATS_ETIQUETTES, rouleauDe } from "@/devices/pages/etiquettes";
import { etiquettesDepot, htmlEtiquettesDepot, styleEtiquettesDepot } from "@/devices/pages/etiquettesDepot";
import { type EtiquettePrix, htmlEtiquettesPrix, styleEtiquettesPrix } from "@/devices/pages/etiquettesPrix";
import { htmlFicheCloture, styleFicheCloture } from "@/devices/pages/ficheCloture";
import { pdfDocument } from "@/devices/pages/pdfDocument";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { type BlocTicket, SEPARATEUR_TICKET } from "@/devices/tickets/blocTicket";
import { ticketBonStation } from "@/devices/tickets/ticketBonStation";
import { STYLE_TICKET_80MM, ticketEnHtml } from "@/devices/tickets/ticketEnHtml";
import { ticketMouvementCaisse } from "@/devices/tickets/ticketMouvementCaisse";
import { ticketServiceStation } from "@/devices/tickets/ticketRapportCaisse";
import { ticketReleveArdoise } from "@/devices/tickets/ticketsClient";
import { ticketSejour } from "@/devices/tickets/ticketsReservation";
import { ticketReglement } from "@/devices/tickets/ticketVente";
import { cleEan13 } from "@/domain/catalogue/codesBarres";
import { MODELES_DOCUMENT } from "@/domain/documents/documentA4";
import { type ContenuDevis, modeleDevis } from "@/domain/documents/modeleDevis";
import type { PointVigilance } from "@/domain/reports/vigilance";
import { bilanSession } from "@/domain/till/bilanSession";
import { surDeuxNavigateurs } from "./outils/deuxNavigateurs";

/**
 * One word with no space to break at: it overflows unless the style breaks inside words. `CLIENT`
 * is long too, but can wrap between its words.
 */
const MOT = "Antibiotiqueamoxicillineacideclavulaniquecomprimespelliculesboitedevingtquatre";
const CLIENT = "Établissements Nguema & Fils SARL Unipersonnelle de Distribution";
/**
 * Nine digits, to make the column of amounts as wide as it may reasonably get.
 */
const [montant, date] = [999_999_999, "2026-07-18T10:00:00Z"];
const lignes = [
  { nom: MOT, qte: 0.125, prix: montant },
  { nom: CLIENT, qte: 12, prix: montant },
];
const personne = { client: CLIENT, caissier: "Marie-Madeleine Ngo Bassong" };

/**
 * Functions, not finished blocks, so that each ticket is built inside the test; the name of the
 * entry tells which one failed.
 */
const billets: Record<string, () => BlocTicket[]> = {
  rows: () => [
    { t: "titre", texte: MOT },
    { t: "infos", lignes: [["Client", CLIENT]] },
    { t: "infos", lignes: [["Client", MOT]] },
    { t: "article", qte: "0.125", nom: MOT, montant: "999 999 999 F", details: [MOT] },
    { t: "total", gauche: "TOTAL TTC", droite: "999 999 999 999 F" },
    { t: "message", texte: MOT },
    { t: "qr", donnees: `https://exemple.cm/${MOT}`, legende: CLIENT },
  ],
  slip: () => ticketBonStation({ station: MOT, table: "4", serveur: "Idriss", lignes }),
  // The cast lets the test give just these fields of the report instead of a full one.
  shift: () =>
    ticketServiceStation({
      station: MOT,
      nom: CLIENT,
      duree: "7 h 30",
      bilan: {
        quart: { station: MOT, creeLe: date },
        jusqua: date,
        articles: 12,
        bons: 3,
        montant,
        minutesMoyennes: 12,
        retards: 1,
        top: lignes.map((ligne) => ({ ...ligne, montant })),
      } as never,
    }),
  // The reference is sixty digits without a space, another text that has to be broken.
  settlement: () =>
    ticketReglement({
      ...personne,
      etablissement: MOT,
      montant,
      mode: "Mobile Money",
      date,
      reste: montant,
      reference: "9".repeat(60),
    }),
  tab: () =>
    ticketReleveArdoise({
      etablissement: CLIENT,
      client: MOT,
      du: montant,
      ecritures: [{ date, libelle: MOT, montant, solde: montant }],
    }),
  voucher: () =>
    ticketMouvementCaisse({
      etablissement: reglagesEtablissement(),
      mouvement: { sens: "sortie", nature: "achat", montant, motif: MOT, creeLe: date },
      caissier: personne.caissier,
      validePar: CLIENT,
    }),
  stay: () =>
    ticketSejour({
      ...personne,
      numero: "R-0001",
      chambre: MOT,
      arrivee: "sam. 18",
      depart: "lun. 20",
      lignes,
      total: montant,
      paiements: [{ date, mode: MOT, montant }],
    }),
};

surDeuxNavigateurs((ouvrir) => {
  test("long names and large amounts stay on the paper, each label on its line", async () => {
    const page = await ouvrir();
    for (const [nom, billet] of Object.entries(billets)) {
      await page.setContent(`<!doctype html><style>${STYLE_TICKET_80MM}</style>${ticketEnHtml(billet())}`);
      // Two ways to go wrong: the body is wider than its visible part, or a column is squeezed
      // until its text stands one letter above the other. Empty cells may be narrow, so they don't
      // count.
      const mesures = await page.evaluate(() => ({
        deborde: document.body.scrollWidth - document.body.clientWidth,
        etroites: [...document.querySelectorAll("td")]
          .filter((cellule) => cellule.textContent && cellule.clientWidth < 20)
          .map((cellule) => cellule.textContent),
      }));
      expect(mesures, nom).toEqual({ deborde: 0, etroites: [] });
    }
  });

  // The last digit is computed again, because a reader rejects a wrong one: 600123456789 sums to
  // 26 + 3 × 25 = 101, which calls for 9, so the first code ends in 9 and not in 1.
  const CODES = ["6001234567891", "2900000000018", "2910000000128"].map(
    (code) => code.slice(0, 12) + cleEan13(code.slice(0, 12)),
  );

  // The names are too long for one line, and the first label also has the longest detail.
  const prix: EtiquettePrix[] = CODES.map((codeBarre, i) => ({
    nom: `Robe longue en pagne tissé, doublée, avec sa ceinture et ses manches de rechange ${i}`,
    detail: i ? "XXL · Bleu marine" : "3XL · Bleu marine à rayures blanches et dorées",
    prix: 1_250_000,
    codeBarre,
  }));
  // The tests below expect three labels from these two lines, a fractional quantity and an express
  // one, and all three carry the third of `CODES`.
  const depots = etiquettesDepot({
    numero: "OT-12",
    client: CLIENT,
    objet: "",
    lignes: [
      { nom: MOT, qte: 2.6, prix: 0 },
      { nom: "Supplément", qte: 1, prix: 0, express: true },
    ],
    promis: "18/07",
  });

  /** Pixels of the paper as a label printer burns them: 8 to the millimetre, black or white. */
  async function lireCode(etiquette: Locator): Promise<string> {
    const image = (await etiquette.screenshot()).toString("base64");
    // The page decodes the PNG itself, which spares the tests an image library. The picture goes
    // in as base64 and comes back as plain numbers, since what crosses over must be serialisable.
    const { largeur, gris } = await etiquette.evaluate(async (_, contenu) => {
      const dessin = await createImageBitmap(await (await fetch(`data:image/png;base64,${contenu}`)).blob());
      const toile = new OffscreenCanvas(dessin.width, dessin.height);
      const crayon = toile.getContext("2d")!;
      crayon.drawImage(dessin, 0, 0);
      const { data } = crayon.getImageData(0, 0, dessin.width, dessin.height);
      // One value for each pixel, from the green channel alone. Under 128 is black and the rest
      // white, so a bar blurred at its edge becomes wider or narrower, as on thermal paper.
      return {
        largeur: dessin.width,
        gris: Array.from({ length: data.length / 4 }, (_, i) => (data[i * 4 + 1]! < 128 ? 0 : 255)),
      };
    }, image);
    // The height isn't sent back: it is the number of pixels divided by the width.
    const source = new RGBLuminanceSource(Uint8ClampedArray.from(gris), largeur, gris.length / largeur);
    // Decoding throws when no code is found, so an unreadable label fails the test by itself.
    return new EAN13Reader().decode(new BinaryBitmap(new GlobalHistogramBinarizer(source))).getText();
  }

  test("a rule at the end of a ticket takes no sheet of its own", async () => {
    const page = await ouvrir();
    // Counts the page objects in the PDF. Latin-1 makes each byte one character, and the word
    // boundary keeps `/Pages`, the tree that holds them, out of the count.
    const feuilles = async (blocs: BlocTicket[]) => {
      await page.setContent(`<!doctype html><style>${STYLE_TICKET_80MM}</style>${ticketEnHtml(blocs)}`);
      const pdf = await page.pdf({ format: "Letter" });
      return pdf.toString("latin1").match(/\/Type\s*\/Page\b/g)?.length;
    };
    const texte = (n: number) =>
      Array.from({ length: n }, (): BlocTicket => ({ t: "texte", texte: "Bière" }));
    // A starting point that must fit on one sheet; the loop then adds lines until one more would
    // need a second.
    let pleine = 50;
    while ((await feuilles(texte(pleine + 1))) === 1) pleine++;
    // The sheet is now as full as it can be, so a rule that took any room of its own would open a
    // new one.
    expect(await feuilles([...texte(pleine), SEPARATEUR_TICKET])).toBe(1);
  });

  test("labels have their exact size on sheets and rolls, show all they say, and are read by a scanner", async () => {
    // 8 dots to the millimetre × 25.4 millimetres to the inch ÷ 96 CSS pixels to the inch is about
    // 2.117: one pixel of a screenshot is then one dot of the printer.
    const page = await ouvrir({ deviceScaleFactor: (8 * 25.4) / 96 });
    const mesurer = () =>
      page.evaluate(() => {
        // Rounded to a tenth of a millimetre: 113 pixels give 298.98, then 299, then 29.9.
        const mm = (px: number) => Math.round((px * 254) / 96) / 10;
        return [...document.querySelectorAll(".etiquette")].map((etiquette) => {
          const { left, top, width, height, bottom, right } = etiquette.getBoundingClientRect();
          // Names the parts that stick out of their label, so a failure says what was cut and not
          // just that something was.
          const dehors = [...etiquette.querySelectorAll(".nom, .prix, .detail, .numero, .rang, .promis, svg")]
            .filter((element) => {
              const place = element.getBoundingClientRect();
              return place.left < left || place.right > right || place.top < top || place.bottom > bottom;
            })
            .map((element) => element.className || element.tagName);
          return { place: [mm(left), mm(top), mm(width), mm(height)], dehors };
        });
      });
    /** Size of the sheets in millimetres, one for each. */
    const feuilles = async () =>
      [
        ...(await page.pdf({ preferCSSPageSize: true }))
          .toString("latin1")
          .matchAll(/\/MediaBox \[0 0 (\S+) (\S+)\]/g),
      ].map(([, ...cotes]) => cotes.map((points) => Math.round((Number(points) * 25.4) / 72)).join(" × "));

    for (const { id: format } of FORMATS_ETIQUETTES) {
      const rouleau = rouleauDe(format);
      // `rouleauDe` gives nothing for a format on sheets, whose labels are 63 × 32 mm.
      const taille = rouleau ? [rouleau.largeur, rouleau.hauteur] : [63, 32];
      // Prices have three different codes and deposits the same one three times, so the expected
      // list goes with the data.
      for (const [genre, style, corps, codes] of [
        ["prices", styleEtiquettesPrix(format), htmlEtiquettesPrix(prix, format), CODES],
        [
          "deposits",
          styleEtiquettesDepot(format),
          htmlEtiquettesDepot(depots, format),
          Array(3).fill(CODES[2]),
        ],
      ] as const) {
        await page.setContent(`<!doctype html><style>${style}</style>${corps}`);
        const etiquettes = await mesurer();
        const sur = `${genre}, ${format}`;
        // On a roll the labels follow each other downwards, at 0, 29.9 and 59.8 mm. On a sheet
        // they stand side by side at 0, 66 and 132, which leaves 3 mm between them.
        expect(etiquettes, sur).toEqual(
          [0, 1, 2].map((i) => ({
            place: rouleau ? [0, i * 29.9, rouleau.largeur, 29.9] : [i * 66, 0, ...taille],
            dehors: [],
          })),
        );
        // A roll needs one sheet for each label, or the printer would not stop at the gaps; the
        // three labels of a sheet format share one A4 page.
        expect(await feuilles(), sur).toEqual(rouleau ? Array(3).fill(taille.join(" × ")) : ["210 × 297"]);
        const lus: string[] = [];
        // One after the other, in the order of the document, which is the order of `codes`.
        for (const etiquette of await page.locator(".etiquette").all()) lus.push(await lireCode(etiquette));
        expect(lus, sur).toEqual(codes);
      }
    }

    // Three sheets for 49 labels mean at most 24 on each: two full ones and a last label alone.
    const planches = Array.from({ length: 49 }, () => prix[0]!);
    await page.setContent(
      `<!doctype html><style>${styleEtiquettesPrix("a4")}</style>${htmlEtiquettesPrix(planches, "a4")}`,
    );
    expect(await feuilles()).toHaveLength(3);
  });

  test("a quote of eight articles with all that the settings add takes one sheet, in each layout", async () => {
    const page = await ouvrir();
    // A piece of the blank page serves as logo, signature and stamp: a valid PNG with real
    // dimensions, and no image file to keep.
    const pixel = `data:image/png;base64,${(await page.screenshot({ clip: { x: 0, y: 0, width: 60, height: 20 } })).toString("base64")}`;
    const reglages = reglagesEtablissement();
    // Agrees with the lines below: 2.5 × 5,000 is 12,500 for each of the eight, 100,000 in all,
    // and 90,000 after the discount.
    const brut = 8 * 12_500;
    const devis: ContenuDevis = {
      numero: "PF-0012",
      creeLe: date,
      valideJusquau: "2026-08-02",
      objet: "Villa à Odza",
      statut: "accepte",
      client: {
        nom: "Mme Ngo Bassa",
        entreprise: "Bâti Plus SARL",
        adresse: "Carrefour Nkolbisson, Yaoundé",
        telephone: "+237 6 99 88 77 66",
        niu: "P012345678901A",
      },
      lignes: Array.from({ length: 8 }, () => ({
        nom: "Fer à béton de 12, barre de 12 m",
        qte: 2.5,
        prix: 5000,
      })),
      brut,
      remise: 10_000,
      net: brut - 10_000,
      note: "Délai : 5 jours ouvrés après l’acompte.",
    };
    for (const modele of MODELES_DOCUMENT) {
      // Fills in the optional lines of the header and the foot, because each takes height and the
      // fullest quote is the one that may spill over.
      const emetteur = {
        ...reglages,
        nom: "Quincaillerie du Wouri",
        fiscalite: {
          ...reglages.fiscalite,
          tva: true,
          adresse: "Boulevard de la Liberté, Akwa, BP 1234 Douala",
          telephone: "+237 6 77 11 22 33",
          niu: "M012345678901A",
          rccm: "RC/DLA/2019/B/1234",
        },
        documents: {
          modele,
          logo: pixel,
          signature: pixel,
          cachet: pixel,
          slogan: "Matériaux de construction et quincaillerie",
          email: "contact@qw.cm",
          siteWeb: "www.qw.cm",
          banque: "Afriland First Bank · CM21 10005 00012 01234567890 12",
          mtn: "677112233",
          orange: "699112233",
          conditions: "Acompte de 50 % à la commande, solde à la livraison. Livraison sous 72 h à Douala.",
          remerciement: "Merci de votre confiance",
        },
      };
      const papier = modeleDevis({ emetteur, devis, vendeur: "Joël Mbarga" });
      await page.setContent(
        `<!doctype html><style>${STYLE_DOCUMENT_A4}</style>${rendreDocumentHtml(papier)}`,
      );
      const imprimee = await page.pdf({ preferCSSPageSize: true });
      // The same model also goes through the application's own PDF writer, which lays it out
      // without the browser and could break the page elsewhere.
      const fichier = Buffer.from(await pdfDocument(papier).arrayBuffer());
      // Exactly one page object is wanted; no match at all gives null and fails as well.
      for (const pdf of [imprimee, fichier])
        expect(pdf.toString("latin1").match(/\/Type \/Page\b(?!s)/g), modele).toHaveLength(1);
    }
  });

  test("the closing sheet of an ordinary day takes one sheet", async () => {
    const page = await ouvrir();
    const reglages = { ...reglagesEtablissement(), nom: "Bar Le Palmier" };
    // The names also make the ids, which ties each person to a session and each session to its
    // closing.
    const caissiers = ["Mireille Ngo", "Idriss Bello", "Carine Fotso"];
    const donnees = listesEssai({
      utilisateurs: caissiers.map((nom) => ({ _id: `utilisateur:${nom}` as const, nom })),
      sessions: caissiers.map((nom) => ({
        _id: `session:${nom}` as const,
        caissierId: `utilisateur:${nom}` as const,
        creeLe: date,
        fondInitial: 25_000,
      })),
      fermetures: caissiers.map((nom) => ({
        sessionId: `session:${nom}`,
        creeLe: date,
        especesComptees: 24_500,
        note: "La table 4 est partie sans payer, un billet de 10 000 douteux.",
      })),
    });
    // The sums hold together: five channels at 166,500 make 832,500 taken, and 12,500 on tabs
    // brings the sales to 845,000. Each channel is 500 short, so each has a justification to
    // print.
    const cloture = documentEssai<ClotureJournee>({
      jour: "2026-07-18",
      parId: "utilisateur:Mireille Ngo",
      ventes: { ttc: 845_000, ardoises: 12_500, encaisse: 832_500 },
      canaux: (["especes", "mtn", "orange", "carte", "virement"] as const).map((canal) => ({
        canal,
        attendu: 166_500,
        recu: 166_000,
        ecart: -500,
        justification: "Pièces rendues au client le lendemain",
      })),
      stock: { vendu: 312_000, recu: 150_000, pertes: 4_500, ecartInventaire: -1_200 },
      note: "Journée calme, coupure de courant de 19 h à 20 h 30.",
    });
    // Twelve identical points are enough here, since what matters is the height that they take.
    const points = Array.from({ length: 12 }, () =>
      documentEssai<PointVigilance>({
        type: "sortie",
        nature: "achat",
        motif: "Glace et citrons du marché",
        montant: 3_500,
        parId: "utilisateur:Idriss Bello",
      }),
    );
    const remise = documentEssai<MouvementTresorerie>({
      nature: "virement",
      de: "especes",
      vers: "banque",
      montant: 250_000,
      motif: "Dépôt en banque",
      piece: "BV-1204",
    });
    // Worked out from the lists above, as the application does it, rather than written by hand.
    const bilans = donnees.sessions.map((session) => bilanSession(donnees, session));
    const corps = htmlFicheCloture(
      { cloture, bilans, points, mouvements: [remise, remise], couts: true },
      donnees,
      reglages,
    );
    // The style takes the settings too, so it is given the same ones as the body.
    await page.setContent(`<!doctype html><style>${styleFicheCloture(reglages)}</style>${corps}`);
    const pdf = await page.pdf({ preferCSSPageSize: true });
    expect(pdf.toString("latin1").match(/\/Type \/Page\b(?!s)/g)).toHaveLength(1);
  });
});
