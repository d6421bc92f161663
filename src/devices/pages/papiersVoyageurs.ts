/** What hotels owe the police: the register of their travellers, and a form for each. */

import type { JourSaisi } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterArriveeDepart } from "@/core/settings/dates";
import { texteJour } from "@/core/settings/jours";
import { formaterTelephone } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { piecesIdentite, type Voyageur } from "@/domain/bookings/sejourSaisi";
import type { SejourSuivi } from "@/domain/bookings/sejours";
import { BASE_PAPIER } from "./basePapier";
import { styleImpressionA4Paysage } from "./registresSante";

/**
 * Pairs a stay with the room text to print beside it. The register takes a list of these and the
 * police form takes one, so both print the same room for a stay.
 */
export interface VoyageurInscrit {
  sejour: SejourSuivi;
  chambre: string;
}

/**
 * Object.hasOwn keeps an unknown code, or an inherited name such as "constructor", from being
 * looked up as a kind of document. What is missing is filtered out: with a number alone the result
 * is that number, and with neither it is an empty string.
 */
export const textePieceIdentite = ({ piece = "", numeroPiece }: Voyageur): string =>
  [Object.hasOwn(piecesIdentite, piece) && piecesIdentite[piece as keyof typeof piecesIdentite], numeroPiece]
    .filter(Boolean)
    .join(" ");

/**
 * The translated pattern serves when both the day and the place are there. With one of them, that
 * one is returned bare, and with none the result is an empty string, thanks to the defaults.
 */
export function naissanceVoyageur({ naissance = "", lieuNaissance: lieu = "" }: Voyageur): string {
  const date = texteJour(naissance as JourSaisi);
  return date && lieu ? traduire("{date} à {lieu}", { date, lieu }) : date || lieu;
}

/**
 * The moment in arriveLe wins over arrivee, and partiLe over depart below. The fallback applies to
 * null or undefined alone.
 */
const arriveeDe = ({ arriveLe, arrivee }: SejourSuivi) => formaterArriveeDepart(arriveLe ?? arrivee);
const departDe = ({ partiLe, depart }: SejourSuivi) => formaterArriveeDepart(partiLe ?? depart);

/**
 * Landscape, since the register has twelve columns.
 */
export const STYLE_REGISTRE = `${styleImpressionA4Paysage}
td:first-child { white-space: nowrap; }`;

/** The travellers of a month, in the order given. */
export function htmlRegistreVoyageurs(
  etablissement: string,
  periode: string,
  inscrits: readonly VoyageurInscrit[],
): string {
  // Nothing but their order ties these titles to the cells built below: a column added, moved or
  // removed here must change at the same place in each row.
  const titres = [
    traduire("N°"),
    traduire("Nom et prénoms"),
    traduire("Pièce d’identité"),
    traduire("Nationalité"),
    traduire("Né(e) le, à"),
    traduire("Profession"),
    traduire("Domicile"),
    traduire("Provenance"),
    traduire("Destination"),
    traduire("Chambre"),
    traduire("Arrivée"),
    traduire("Départ"),
  ];
  // One row per stay, whatever the number of people. Companions show only as a count after the
  // client's name, and a count of 1, also the default, is not printed.
  const rangs = inscrits.map(({ sejour, chambre }) => {
    const { numero, client, personnes = 1 } = sejour;
    // A stay without traveller details still gets its row, with those cells blank.
    const voyageur: Voyageur = sejour.voyageur ?? {};
    return [
      numero,
      personnes > 1 ? `${client.nom} ${traduire("({n} pers.)", { n: personnes })}` : client.nom,
      textePieceIdentite(voyageur),
      voyageur.nationalite,
      naissanceVoyageur(voyageur),
      voyageur.profession,
      voyageur.domicile,
      voyageur.provenance,
      voyageur.destination,
      chambre,
      arriveeDe(sejour),
      departDe(sejour),
    ];
  });
  // Escaping happens here, for titles and cells alike, so callers pass raw text. The default turns
  // an undefined value into an empty cell, which keeps the later columns under their titles.
  const rangee = (textes: readonly (string | undefined)[], balise: "th" | "td") =>
    `<tr>${textes.map((texte = "") => `<${balise}>${h(texte)}</${balise}>`).join("")}</tr>`;
  return [
    `<h1>${h(traduire("Registre des voyageurs"))}</h1>`,
    `<p class="sous">${h(joindre(etablissement, periode))}</p>`,
    `<table><thead>${rangee(titres, "th")}</thead>`,
    `<tbody>${rangs.map((textes) => rangee(textes, "td")).join("")}</tbody></table>`,
  ].join("");
}

/**
 * The parameters are taken from htmlRegistreVoyageurs, so a change in its signature reaches the
 * callers of this function too.
 */
export const imprimerRegistreVoyageurs = (...registre: Parameters<typeof htmlRegistreVoyageurs>): void =>
  imprimerPageHtml(traduire("Registre des voyageurs"), STYLE_REGISTRE, htmlRegistreVoyageurs(...registre));

/**
 * One form per A5 sheet. The first column holds the labels at 42% of the width, and long words may
 * break anywhere rather than run off the paper.
 */
export const STYLE_FICHE_POLICE = `${BASE_PAPIER}
@page { size: A5; margin: 12mm; }
body { margin: 0; font: 10pt/1.5 Inter, Arial, sans-serif; color: #000; overflow-wrap: anywhere; }
h1 { margin: 0; font-size: 14pt; text-align: center; }
.sous { margin: 0 0 5mm; text-align: center; color: #444; }
table { width: 100%; border-collapse: collapse; }
td { padding: 1.5mm 0; border-bottom: .2mm dotted #888; vertical-align: top; }
td:first-child { width: 42%; color: #555; }
.signature { display: flex; justify-content: space-between; margin-top: 12mm; }`;

export function htmlFichePolice(etablissement: string, { sejour, chambre }: VoyageurInscrit): string {
  const { numero, client, personnes = 1 } = sejour;
  const voyageur: Voyageur = sejour.voyageur ?? {};
  // A false entry leaves no row at all, as for the number of people when it is 1. An entry whose
  // value is undefined or empty keeps its row, with the label and a blank cell.
  const lignes: (false | readonly [string, string | undefined])[] = [
    [traduire("Nom et prénoms"), client.nom],
    [traduire("Téléphone"), client.telephone && formaterTelephone(client.telephone)],
    [traduire("Pièce d’identité"), textePieceIdentite(voyageur)],
    [traduire("Nationalité"), voyageur.nationalite],
    [traduire("Né(e) le, à"), naissanceVoyageur(voyageur)],
    [traduire("Profession"), voyageur.profession],
    [traduire("Domicile"), voyageur.domicile],
    [traduire("Venant de"), voyageur.provenance],
    [traduire("Allant à"), voyageur.destination],
    [traduire("Chambre"), chambre],
    [traduire("Arrivée"), arriveeDe(sejour)],
    [traduire("Départ prévu"), departDe(sejour)],
    personnes > 1 && [traduire("Personnes"), String(personnes)],
  ];
  return [
    `<h1>${h(traduire("FICHE DE POLICE"))}</h1>`,
    `<p class="sous">${h(joindre(etablissement, numero))}</p>`,
    "<table>",
    ...lignes.map((ligne) => (ligne ? `<tr><td>${h(ligne[0])}</td><td>${h(ligne[1] ?? "")}</td></tr>` : "")),
    "</table>",
    `<div class="signature"><span>${h(traduire("Signature du voyageur"))}</span>`,
    `<span>${h(traduire("Visa de l’établissement"))}</span></div>`,
  ].join("");
}

/**
 * The stay number goes into the page title, so that two forms printed one after the other can be
 * told apart.
 */
export const imprimerFichePolice = (etablissement: string, inscrit: VoyageurInscrit): void =>
  imprimerPageHtml(
    traduire("Fiche de police {numero}", { numero: inscrit.sejour.numero }),
    STYLE_FICHE_POLICE,
    htmlFichePolice(etablissement, inscrit),
  );
