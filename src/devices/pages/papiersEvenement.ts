/*
 * Prepares two papers for a booked event: a set-up sheet for the staff and a rental contract for
 * the client. Both read the same tracked event and ask the bookings domain for amounts, deposit
 * and place, so neither computes a balance itself. Small helpers turn strings into tags, and the
 * two page functions assemble them into one HTML string, which the print functions hand over with
 * a title and a style sheet. The tag helpers insert content as it is, so text must be escaped
 * before it reaches them.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { citer, joindre, preciser } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { nomEtTelephone } from "@/devices/tickets/enteteTicket";
import { echapperHtmlImpression as h } from "@/devices/tickets/ticketEnHtml";
import { conditionsEvenementParDefaut } from "@/domain/bookings/conditionsContrat";
import { etatEcheancier } from "@/domain/bookings/echeancier";
import {
  cautionEvenement,
  comptesEvenement,
  detailEvenement,
  type EvenementSuivi,
  natureEvenement,
} from "@/domain/bookings/evenements";
import {
  heureRelativeEvenement,
  horaireEvenement,
  libelleJourEvenement,
  lieuEvenement,
} from "@/domain/bookings/textesEvenement";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { lignesVersees } from "@/domain/orders/totauxCommande";
import { BASE_PAPIER } from "./basePapier";

/**
 * The content goes in unescaped, because it is often markup from another call; typed text must
 * pass through `h` first. Without a class the attribute is left out altogether: the empty string
 * is falsy and prints as nothing.
 */
const balise = (nom: string, contenu: string, classe = "") =>
  `<${nom}${classe && ` class="${classe}"`}>${contenu}</${nom}>`;

/** A quotation mark stays with its word at the end of a line. */
const espacesInsecables = (texte: string): string =>
  texte.replaceAll("« ", "«\u00a0").replaceAll(" »", "\u00a0»");

/**
 * Cells may hold markup, such as the tick box on the staff sheet, so escaping is left to the
 * caller here too.
 */
const ligneTableau = (...cellules: readonly string[]) =>
  balise("tr", cellules.map((cellule) => balise("td", cellule)).join(""));

/**
 * Gives undefined when the event has no room, when the room isn't in the list or when it has no
 * capacity; callers then print the place without a number of seats.
 */
const placesSalle = ({ ressources }: Collections, { salleId }: EvenementSuivi) =>
  indexerParId(ressources).get(salleId)?.capacite;

/**
 * The column rules go by position: in `.prevoir` the first cell is the tick box and the second the
 * quantity, in bold on the right. Changing the order of the cells in the page means changing these
 * selectors too. `pre-line` on the note keeps the line breaks the client's requests were typed
 * with.
 */
export const STYLE_FICHE_EQUIPE = `${BASE_PAPIER}
@page { size: A4; margin: 14mm; }
body { margin: 0; font: 11pt/1.4 Inter, Arial, sans-serif; color: #000; overflow-wrap: anywhere; }
.haut { font-size: 9pt; text-transform: uppercase; letter-spacing: .06em; }
h1 { margin: 2mm 0 0; font-size: 20pt; }
h2 { margin: 7mm 0 2mm; padding-bottom: 1mm; border-bottom: .3mm solid #000; font-size: 11pt; text-transform: uppercase; letter-spacing: .06em; }
.heures { display: flex; gap: 3mm; margin: 5mm 0; }
.heures div { flex: 1; padding: 2mm 3mm; border: .3mm solid #000; border-radius: 2mm; font-size: 15pt; font-weight: 700; }
.heures span { display: block; font-size: 8.5pt; font-weight: 400; }
table { width: 100%; border-collapse: collapse; }
td { padding: 1.5mm 2mm 1.5mm 0; border-bottom: .2mm solid #ccc; vertical-align: top; }
.infos td:first-child { width: 45mm; color: #555; }
.prevoir td:first-child { width: 14mm; }
.prevoir td:nth-child(2) { width: 22mm; padding-right: 4mm; text-align: right; font-weight: 700; }
.coche { display: inline-block; width: 4mm; height: 4mm; border: .3mm solid #000; }
.note { margin: 0; padding-left: 3mm; border-left: 1mm solid #999; font-style: italic; white-space: pre-line; }`;

/** What the staff sets up, and when. */
export function htmlFicheEquipe(
  donnees: Collections,
  evenement: EvenementSuivi,
  { nom, fuseau }: Pick<Reglages, "nom" | "fuseau">,
): string {
  const { numero, titre, nature, debut, fin, invites, client, lignes, note, montage, demontage } = evenement;
  const heure = (instant: string) => heureRelativeEvenement(evenement, instant, fuseau);
  // Set-up and take-down boxes exist only when their duration is above zero; false holds their
  // place and is skipped when the boxes are printed. They show the bounds of the time the room is
  // occupied, while the two middle boxes show the event itself.
  const heures: (false | readonly [string, string])[] = [
    montage > 0 && [traduire("Montage"), heure(evenement.occupeDebut)],
    [traduire("Début"), heure(debut)],
    [traduire("Fin"), heure(fin)],
    demontage > 0 && [traduire("Démontage jusqu’à"), heure(evenement.occupeFin)],
  ];
  const { recue } = cautionEvenement(donnees, evenement);
  // What was really received comes first; the agreed deposit stands in only while nothing has been
  // received. The wording further down tests `recue` again, so an agreed 100 000 F with nothing
  // paid reads as still to be collected.
  const caution = recue || evenement.caution;
  const { reste } = comptesEvenement(donnees, evenement);
  const places = placesSalle(donnees, evenement);
  const lieu = lieuEvenement(donnees, evenement);
  // A guest count of zero or undefined leaves its row out. The client's name is copied under the
  // key `client` because `nomEtTelephone` looks for it there, not under `nom`.
  const infos: (false | readonly [string, string])[] = [
    [
      traduire("Salle¦événement"),
      places ? joindre(lieu, traduirePluriel(places, "{n} place", "{n} places")) : lieu,
    ],
    !!invites && [traduire("Invités"), String(invites)],
    [traduire("Client"), nomEtTelephone({ ...client, client: client.nom })],
  ];
  // Money is kept apart from the rows above because it goes under its own heading at the foot of
  // the sheet. A balance of zero or less prints as settled, so a negative amount never shows.
  const responsable: (false | readonly [string, string])[] = [
    [traduire("Reste à encaisser"), reste > 0 ? formaterMontant(reste) : traduire("Tout est réglé")],
    !!caution && [
      traduire("Caution"),
      recue
        ? traduire("{montant} reçue", { montant: formaterMontant(caution) })
        : traduire("{montant} à encaisser", { montant: formaterMontant(caution) }),
    ],
  ];
  // Escapes both cells of each pair, so callers pass plain text. A false pair becomes an empty
  // array, which `flatMap` flattens away, and no empty row is left.
  const tableau = (paires: readonly (false | readonly [string, string])[]) =>
    balise(
      "table",
      paires.flatMap((paire) => (paire ? ligneTableau(h(paire[0]), h(paire[1])) : [])).join(""),
      "infos",
    );
  // The parts are joined in the order they are read on paper. In the list of things to prepare,
  // the name goes through `h` since it was typed, while the quantity is a formatted number and the
  // tick box is markup that escaping would print as text. The heading for the client's requests
  // appears only with a note.
  return [
    balise("div", h(joindre(nom, traduire("Fiche de l’événement {numero}", { numero }))), "haut"),
    balise("h1", h(titre)),
    balise("p", h(joindre(natureEvenement(nature), libelleJourEvenement(jourLocal(debut))))),
    balise(
      "div",
      heures.flatMap((une) => (une ? balise("div", balise("span", h(une[0])) + h(une[1])) : [])).join(""),
      "heures",
    ),
    tableau(infos),
    balise("h2", h(traduire("À prévoir"))),
    balise(
      "table",
      lignes
        .map((ligne) => ligneTableau('<span class="coche"></span>', texteDecimal(ligne.qte), h(ligne.nom)))
        .join(""),
      "prevoir",
    ),
    note ? balise("h2", h(traduire("Demandes du client"))) + balise("p", h(note), "note") : "",
    balise("h2", h(traduire("Pour le responsable"))),
    tableau(responsable),
  ].join("");
}

export const imprimerFicheEquipe = (
  donnees: Collections,
  evenement: EvenementSuivi,
  reglages: Reglages,
): void =>
  imprimerPageHtml(
    traduire("Fiche de l’événement {numero}", { numero: evenement.numero }),
    STYLE_FICHE_EQUIPE,
    htmlFicheEquipe(donnees, evenement, reglages),
  );

/**
 * `th + th, td + td` sends every column but the first to the right and keeps its text on one line,
 * which suits both the four-column services table and the two-column schedule. The last condition
 * and `.fin` each ask for no page break between them, so the signatures stay with some of the text
 * they approve.
 */
export const STYLE_CONTRAT = `${BASE_PAPIER}
@page { size: A4; margin: 16mm 16mm 18mm; }
body { margin: 0; font: 10pt/1.45 Inter, Arial, sans-serif; color: #000; overflow-wrap: anywhere; }
h1 { margin: 0; font-size: 16pt; text-align: center; letter-spacing: .08em; }
.numero { margin: 1mm 0 4mm; text-align: center; }
h2 { margin: 4mm 0 1mm; font-size: 9.5pt; text-transform: uppercase; letter-spacing: .05em; }
p { margin: 0 0 1mm; }
table { width: 100%; border-collapse: collapse; margin-bottom: 2mm; }
th { font-size: 8.5pt; text-align: left; text-transform: uppercase; }
th, td { padding: .9mm 2mm .9mm 0; border-bottom: .2mm solid #ccc; }
th + th, td + td { text-align: right; white-space: nowrap; }
.total td { border-top: .4mm solid #000; font-weight: 700; }
.conditions p { margin-bottom: 1mm; font-size: 9pt; line-height: 1.35; text-align: justify; }
/* Nobody signs a page that says nothing. */
.conditions p:last-child { break-after: avoid; }
.fin { margin-top: 2mm; break-before: avoid; break-inside: avoid; }
.signatures { display: flex; gap: 12mm; margin-top: 4mm; }
.signatures div { flex: 1; min-height: 24mm; padding-top: 1.5mm; border-top: .3mm solid #000; }
.signatures small { display: block; color: #555; }`;

/** Binds the client to the quote, the payments and the conditions of the house. */
export function htmlContratLocation(
  donnees: Collections,
  evenement: EvenementSuivi,
  { nom, ville, fuseau, fiscalite, conditionsEvenement }: Reglages,
  aujourdhui: Jour,
): string {
  // The default of 0 lets the later `invites > 0` test work for an event without a guest count.
  const { numero, titre, nature, client, invites = 0, echeancier, caution, commandeId } = evenement;
  const { lignes, remise, total } = detailEvenement(donnees, evenement);
  const { paye, reste } = comptesEvenement(donnees, evenement);
  // Payments hang on an order. An event without one has no payment lines, and the payment
  // paragraph then holds only the remaining balance.
  const versees = commandeId ? lignesVersees(donnees, commandeId, paye) : [];
  // The schedule is worked out against what is paid, what is left and the given day; the contract
  // prints just the date and amount of each instalment.
  const echeances = etatEcheancier(echeancier, { paye, reste }, aujourdhui);
  const places = placesSalle(donnees, evenement);
  const salle = lieuEvenement(donnees, evenement);
  // Three cases: without a room the contract speaks of equipment delivered to the typed place; a
  // room of known capacity reads like "Salle (200 places)"; any other room is named alone.
  const lieu = !evenement.salleId
    ? traduire("Livraison du matériel : {lieu}", { lieu: evenement.lieu ?? "" })
    : places
      ? `${salle} (${traduirePluriel(places, "{n} place", "{n} places")})`
      : salle;
  const heure = (instant: string) => heureRelativeEvenement(evenement, instant, fuseau);
  // A missing registration number gives an empty string instead of a label with nothing behind it.
  const identite = ([libelle, valeur]: readonly [string, string]) => valeur && `${libelle} ${valeur}`;
  const etablissement = joindre(
    nom,
    ville,
    identite([fiscalite.identifiant, fiscalite.niu ?? ""]),
    identite([fiscalite.registre, fiscalite.rccm ?? ""]),
  );
  // Takes plain text only, since each paragraph is escaped here. False and empty strings give no
  // paragraph, which lets callers write a condition in front of an optional sentence.
  const paragraphes = (...textes: (string | false)[]) =>
    textes.flatMap((texte) => (texte ? balise("p", h(espacesInsecables(texte))) : [])).join("");
  // Unlike the title, the content is expected to be finished markup and isn't escaped.
  const section = (titreSection: string, contenu: string) => balise("h2", h(titreSection)) + contenu;
  // The discount row appears only when there is a discount, with a minus sign added in front of
  // the amount. The deposit is the agreed one, whether or not it has been received. The house's
  // own conditions replace the default ones unless they are blank; they are split at line breaks,
  // so "A", an empty line and "B" give two paragraphs, and pieces left empty by trimming
  // disappear. The place of signing falls back to the establishment's name when no town is set.
  return [
    balise("h1", h(traduire("CONTRAT DE LOCATION"))),
    balise("p", h(traduire("N° {numero}", { numero })), "numero"),
    section(
      traduire("Entre les soussignés"),
      paragraphes(
        traduire("{etablissement}, ci-après « l’établissement »,", { etablissement }),
        traduire("et {client}, ci-après « le client ».", {
          client: nomEtTelephone({ ...client, client: client.nom }),
        }),
      ),
    ),
    section(
      traduire("Objet¦contrat"),
      paragraphes(
        `${natureEvenement(nature)} ${citer(titre)}`,
        traduire("Lieu : {lieu}", { lieu }),
        traduire("Date et horaires : {quand}", { quand: horaireEvenement(evenement, fuseau) }),
        (evenement.montage > 0 || evenement.demontage > 0) &&
          traduire("Installation dès {debut}, libération des lieux au plus tard à {fin}.", {
            debut: heure(evenement.occupeDebut),
            fin: heure(evenement.occupeFin),
          }),
        invites > 0 && traduire("Nombre d’invités prévu : {n}", { n: invites }),
      ),
    ),
    section(
      traduire("Prestations"),
      balise(
        "table",
        [
          balise(
            "tr",
            [traduire("Désignation"), traduire("Quantité"), traduire("Prix"), traduire("Montant")]
              .map((tete) => balise("th", h(tete)))
              .join(""),
          ),
          ...lignes.map((ligne) =>
            ligneTableau(
              h(ligne.nom),
              texteDecimal(ligne.qte),
              formaterMontant(ligne.prix),
              formaterMontant(montantLigne(ligne)),
            ),
          ),
          remise ? ligneTableau(h(traduire("Remise")), "", "", `−${formaterMontant(remise)}`) : "",
          balise(
            "tr",
            [h(traduire("Total")), "", "", formaterMontant(total)].map((un) => balise("td", un)).join(""),
            "total",
          ),
        ].join(""),
      ),
    ),
    section(
      traduire("Paiement"),
      (echeances.length
        ? balise(
            "table",
            echeances
              .map(({ date, montant }) => ligneTableau(h(dateLongue(date)), formaterMontant(montant)))
              .join(""),
          )
        : "") +
        paragraphes(
          joindre(
            ...[...versees, { libelle: traduire("Reste à payer"), montant: reste }].map(
              ({ libelle, montant }) => preciser(libelle, formaterMontant(montant)),
            ),
          ),
          !!caution &&
            traduire("Caution : {montant}, versée avant l’événement et rendue après l’état des lieux.", {
              montant: formaterMontant(caution),
            }),
        ),
    ),
    section(
      traduire("Conditions"),
      balise(
        "div",
        paragraphes(
          ...(conditionsEvenement.trim() || conditionsEvenementParDefaut())
            .split(/\n+/)
            .map((texte) => texte.trim()),
        ),
        "conditions",
      ),
    ),
    balise(
      "div",
      paragraphes(
        traduire("Fait à {ville}, le {date}.", { ville: ville || nom, date: dateLongue(aujourdhui) }),
      ) +
        balise(
          "div",
          [
            [traduire("L’établissement"), traduire("Nom, signature et cachet")],
            [traduire("Le client"), traduire("« Lu et approuvé », signature")],
          ]
            .map(([qui = "", legende = ""]) => balise("div", h(qui) + balise("small", h(legende))))
            .join(""),
          "signatures",
        ),
      "fin",
    ),
  ].join("");
}

/**
 * The day is passed in because it both dates the signature and decides the state of the schedule.
 */
export const imprimerContrat = (
  donnees: Collections,
  evenement: EvenementSuivi,
  reglages: Reglages,
  aujourdhui: Jour,
): void =>
  imprimerPageHtml(
    traduire("Contrat {numero}", { numero: evenement.numero }),
    STYLE_CONTRAT,
    htmlContratLocation(donnees, evenement, reglages, aujourdhui),
  );
