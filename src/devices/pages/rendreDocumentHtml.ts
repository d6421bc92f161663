/*
 * Builds the HTML body of an A4 business document: header, parties, table of lines, totals, notes,
 * signatures and footer. A helper whose data is missing gives an empty or falsy value, which its
 * container filters out, so an absent section leaves no empty box. What comes after the article
 * lines is built first and handed to `tableau` as its last row. Colours travel as custom
 * properties that the style sheet reads.
 */
import { traduire } from "@/core/i18n/traduire";
import { echapperHtmlImpression as h, imageDataValide } from "@/devices/tickets/ticketEnHtml";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { paletteDocument } from "./paletteDocument";

/** Nothing without content. */
const bloc = (classe: string, ...contenu: (string | false | undefined)[]): string => {
  // An empty join is returned as it is, so emptiness climbs: a block whose only child is an empty
  // block gives "" too, and no bare `div` reaches the page.
  const texte = contenu.filter(Boolean).join("");
  return texte && `<div class="${classe}">${texte}</div>`;
};

const lignesTexte = (lignes: readonly string[]) => lignes.map((ligne) => `<div>${h(ligne)}</div>`).join("");

/**
 * The address enters `src` without escaping, so it must stay behind the `imageDataValide` check;
 * when that fails, the falsy result is dropped by `bloc`.
 */
const image = (classe: string, adresse: string | undefined) =>
  imageDataValide(adresse) && `<img class="${classe}" src="${adresse}" alt="">`;

const encadre = (titre: string, texte: string | undefined) =>
  texte && bloc("encadre", bloc("etiquette", h(titre)), h(texte));

/** A logo takes the room of the issuer's details, which then stand beside the client. */
const coordonnees = ({ marque, emetteur }: DocumentA4, place: "entete" | "parties") =>
  imageDataValide(marque.logo) === (place === "parties") && bloc("coordonnees", lignesTexte(emetteur.lignes));

const entete = (papier: DocumentA4) => {
  const { marque, emetteur, titre, numero, infos } = papier;
  return `<header>${bloc(
    "marque",
    image("logo", marque.logo),
    bloc(
      "emetteur",
      `<b>${h(emetteur.nom)}</b>`,
      marque.slogan && bloc("slogan", h(marque.slogan)),
      coordonnees(papier, "entete"),
    ),
  )}${bloc("titre", `<h1>${h(titre)}</h1>`, bloc("numero", h(numero)), lignesTexte(infos))}</header>`;
};

/** What follows is its last row, which stays with those before it. */
function tableau({ colonnes, lignes }: DocumentA4, suite: string): string {
  // Head and cells take their alignment from the column of the same index, so the cells of a row
  // must follow the order of `colonnes`.
  const classe = (rang: number) => (colonnes[rang]?.droite ? ' class="r"' : "");
  const titres = colonnes.map(({ libelle }, rang) => `<th${classe(rang)}>${h(libelle)}</th>`);
  // `gras` holds cell indexes: [0, 2] puts the first and third cells of the row in bold.
  const rangees = lignes.map(({ cellules, gras = [] }) => {
    const textes = cellules.map((texte, rang) => {
      const contenu = gras.includes(rang) ? `<b>${h(texte)}</b>` : h(texte);
      return `<td${classe(rang)}>${contenu}</td>`;
    });
    return `<tr class="article">${textes.join("")}</tr>`;
  });
  // `suite` is markup already built and escaped by its makers, so it goes in as it is; escaping it
  // here would print the tags.
  return `<table class="lignes"><thead><tr>${titres.join("")}</tr></thead><tbody>${rangees.join("")}<tr><td class="suite" colspan="${colonnes.length}">${suite}</td></tr></tbody></table>`;
}

function totaux({ totaux: sommes = [], tampon }: DocumentA4): string {
  const rangees = sommes.map(
    ({ libelle, valeur, net }) =>
      `<tr${net ? ' class="net"' : ""}><td>${h(libelle)}</td><td class="r">${h(valeur)}</td></tr>`,
  );
  // The length test is needed: a table without rows would still be a non-empty string and keep the
  // block on the page.
  return bloc(
    "bas",
    tampon && bloc(`tampon ${tampon.ton}`, h(tampon.texte)),
    rangees.length > 0 && `<table class="totaux">${rangees.join("")}</table>`,
  );
}

/**
 * `visa.cote` is the index of the box that gets the stamp and signature; an index with no box
 * shows neither.
 */
const signatures = ({ signatures: textes, visa }: DocumentA4) =>
  bloc(
    "signatures",
    ...textes.map((texte, rang) =>
      bloc(
        "signataire",
        h(texte),
        visa?.cote === rang && bloc("visa", image("cachet", visa.cachet), image("signature", visa.signature)),
      ),
    ),
  );

/** Body of an A4 page, to print or show with `STYLE_DOCUMENT_A4`. */
export function rendreDocumentHtml(papier: DocumentA4): string {
  const { marque, emetteur, client, objet, arrete, paiement, conditions, mentions, pied } = papier;
  const { couleur, sur, encre, clair, tresClair } = paletteDocument(marque.couleur);
  // Set on the footer as well as on the table: the footer stands beside the table, not inside it,
  // and would not inherit them.
  const couleurs = `--accent:${couleur};--sur:${sur};--encre:${encre};--clair:${clair};--tres-clair:${tresClair}`;
  // The line feeds that join the payment lines show as line breaks only because `.encadre` is
  // styled `pre-line`.
  const suite = [
    totaux(papier),
    arrete && bloc("lettres", h(arrete)),
    bloc(
      "encadres",
      encadre(traduire("Règlement"), paiement?.join("\n")),
      encadre(traduire("Conditions"), conditions),
    ),
    mentions && bloc("mentions", h(mentions)),
    signatures(papier),
  ];
  // The foot of the table keeps the room of the fixed footer on each sheet.
  return [
    `<table class="doc ${marque.modele}" style="${couleurs}"><tbody><tr><td>`,
    entete(papier),
    bloc(
      "parties",
      bloc("sujet", coordonnees(papier, "parties"), objet && bloc("objet", h(objet))),
      client &&
        bloc(
          "client",
          bloc("etiquette", h(client.etiquette ?? traduire("Client"))),
          `<b>${h(client.nom)}</b>`,
          lignesTexte(client.lignes),
        ),
    ),
    tableau(papier, suite.filter(Boolean).join("\n")),
    "</td></tr></tbody><tfoot><tr><td></td></tr></tfoot></table>",
    pied && `<footer style="${couleurs}"><b>${h(emetteur.nom)}</b> — ${h(pied)}</footer>`,
  ]
    .filter(Boolean)
    .join("\n");
}
