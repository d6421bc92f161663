/*
 * Builds two closing documents as ticket blocks: the detailed report of a day or a month, and the
 * numbered Z report. Both take a report whose totals are already computed and lay it out from top
 * to bottom, with small functions for the parts that have conditions of their own. Several of
 * those functions end with a separator and return nothing at all when they have no lines, so the
 * parts can follow one another without doubled rules. A function that returns no separator relies
 * on its caller to add one.
 */
import type { RapportZ } from "@/core/data/documents/caisse";
import type { ModePaiement } from "@/core/data/documents/commun";
import { sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure, formaterHeure } from "@/core/settings/dates";
import { formaterMontant, formaterPourcentage } from "@/core/settings/formats";
import { dateCourte, dateLongue } from "@/core/settings/fuseaux";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { nomAvecMesure } from "@/domain/catalogue/articleCompte";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { MODES_ENCAISSEMENT, modesAffiches } from "@/domain/payments/modesPaiement";
import type { RapportCloture } from "@/domain/reports/rapportCloture";
import { MOTIFS_PERTE } from "@/domain/stock/unites";
import { sixChiffres, ventesNettesZ } from "@/domain/till/rapportZ";
import {
  type BlocTicket,
  blocCentre,
  blocLigne,
  blocSousLigne,
  blocsPresents,
  blocTexte,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import { enteteTicket, montantDeduit, montantTicket, qteEtNom, quantiteTicket } from "./enteteTicket";

/**
 * Short marks for the channel of a mobile payment, to keep time, channel and subject on one line.
 * They are indexed by the payment's "canal", so a new channel needs its entry here.
 */
const SIGLES_MOBILE = { mtn: "MTN", orange: "OM", momo: "MM" } as const;

/** A titled list with its total; nothing when the list is empty. */
function section<L extends { montant: number }>(
  titre: string,
  lignes: readonly L[],
  libelle: (ligne: L) => string,
  total: number,
): BlocTicket[] {
  // Leaves out the heading, the total and the closing separator together, so that an empty section
  // leaves no trace between its neighbours.
  if (!lignes.length) return [];
  // The total comes from the caller and is not summed from the lines. Whoever passes a filtered
  // list must pass the total that matches it.
  return [
    blocTexte(titre, true),
    ...lignes.map((ligne) => blocLigne(libelle(ligne), formaterMontant(ligne.montant))),
    blocLigne(traduire("Total"), formaterMontant(total), true),
    SEPARATEUR_TICKET,
  ];
}

const entreParentheses = (texte: string, precision: string) => `${texte} (${precision})`;

/**
 * Money paid in ahead is shown with a plus and money given back as a deduction, each with its
 * client. Sales paid from such money come as one line with their total, since the report already
 * holds that sum.
 */
function blocsPrepayes({ avances, prepayes, remboursements, totaux }: RapportCloture): BlocTicket[] {
  // One filled list is enough to print the part; the heading and separator would otherwise stand
  // alone.
  if (!avances.length && !prepayes.length && !remboursements.length) return [];
  return blocsPresents(
    blocTexte(traduire("CARTES PRÉPAYÉES ET ACOMPTES"), true),
    avances.map(({ client, nature, montant }) =>
      blocLigne(
        entreParentheses(client, nature === "acompte" ? traduire("acompte") : traduire("carte")),
        `+${formaterMontant(montant)}`,
      ),
    ),
    remboursements.map(({ client, montant }) =>
      blocLigne(entreParentheses(client, traduire("rendu")), montantDeduit(montant)),
    ),
    prepayes.length > 0 && blocLigne(traduire("Ventes payées ainsi"), formaterMontant(totaux.prepayes)),
    SEPARATEUR_TICKET,
  );
}

/** Payment by payment; of a month, day by day. */
const blocsMobile = ({ mobile, mobileParJour }: RapportCloture, mensuel: boolean): BlocTicket[] =>
  mensuel
    ? mobileParJour.map(({ jour, mtn, orange, momo }) =>
        blocLigne(dateCourte(jour), montantTicket(mtn + orange + momo)),
      )
    : mobile.map(({ creeLe, canal, pour, montant }) =>
        blocLigne([formaterHeure(creeLe), SIGLES_MOBILE[canal], pour].join(" "), montantTicket(montant)),
      );

/** Under the articles, the lines add up to what stayed sold. */
const blocsVentes = ({ commande, ecarts, vendu, retours, rendu, net }: RapportCloture["ventes"]) =>
  blocsPresents(
    ecarts.length > 0 && [
      blocLigne(traduire("Articles commandés"), formaterMontant(commande)),
      ...ecarts.map(({ libelle, montant }) => blocLigne(libelle, montantTicket(montant))),
    ],
    blocLigne(traduire("Total des ventes"), formaterMontant(vendu), true),
    rendu > 0 && [
      blocLigne(traduire("Retours ({n})", { n: retours.length }), montantDeduit(rendu)),
      blocLigne(traduire("Ventes nettes"), montantTicket(net), true),
    ],
  );

/**
 * What the caller decides about the report. "valeurPertes" is tested against undefined, so a cost
 * of 0 is printed and leaving it out hides the line. That line also needs at least one loss in the
 * report, as it belongs to the losses part.
 */
interface OptionsRapport {
  titre: string;
  /** Of a month, not of a day. */
  mensuel?: boolean;
  /** What the losses cost, for those who may see it. */
  valeurPertes?: number;
}

/** The closing report of a day or a month. */
export function ticketRapportCloture(
  rapport: RapportCloture,
  etablissement: Reglages,
  { titre, mensuel = false, valeurPertes }: OptionsRapport,
): BlocTicket[] {
  // The length of "mobile" decides whether the mobile money part appears, even for a month, whose
  // lines are taken from "mobileParJour". A monthly report must therefore fill both lists.
  const { encaissements, mobile, articles, avaries, totaux, especesRapportees } = rapport;
  // Printed for a day only; a month shows the cash brought in instead.
  const { especes } = rapport.chiffres;
  // The total collected is summed here from the same expected amounts that are listed above it, so
  // it agrees with its lines. Articles are written directly as "article" blocks, to get the
  // quantity column. One marked "diluant" shows a word in place of its price, which tells the
  // reader that the amount is not charged apart. The heading for sales is printed even without
  // articles, because blocsVentes always gives a total.
  return blocsPresents(
    enteteTicket(etablissement),
    SEPARATEUR_TICKET,
    blocCentre(titre.toUpperCase(), true),
    blocCentre(traduire("Imprimé le {date}", { date: formaterDateHeure(maintenantServeur()) })),
    SEPARATEUR_TICKET,
    blocTexte(traduire("ENCAISSEMENTS"), true),
    encaissements.map(({ canal, attendu }) => blocLigne(LIBELLES_CANAUX[canal], montantTicket(attendu))),
    blocLigne(
      traduire("Total encaissé"),
      montantTicket(sommeDe(encaissements, ({ attendu }) => attendu)),
      true,
    ),
    !mensuel && blocLigne(traduire("Espèces attendues"), montantTicket(especes.attendu)),
    rapport.ecarts.map(({ caissier, montant }) =>
      blocLigne(joindre(traduire("Écart de caisse"), caissier), montantTicket(montant), true),
    ),
    mensuel && blocLigne(traduire("Espèces rapportées"), montantTicket(especesRapportees)),
    blocLigne(traduire("Mis sur ardoise"), formaterMontant(totaux.impayes)),
    SEPARATEUR_TICKET,
    mobile.length > 0 && [
      blocTexte(traduire("MOBILE MONEY"), true),
      ...blocsMobile(rapport, mensuel),
      SEPARATEUR_TICKET,
    ],
    blocTexte(traduire("VENTES"), true),
    articles.map(({ total, diluant, ...article }) => ({
      t: "article",
      qte: quantiteTicket(article.qte),
      nom: nomAvecMesure(article),
      montant: diluant ? traduire("compris") : formaterMontant(total),
    })),
    blocsVentes(rapport.ventes),
    SEPARATEUR_TICKET,
    section(
      traduire("IMPAYÉS (ARDOISES)"),
      rapport.impayes,
      ({ client, table }) => joindre(client, table),
      totaux.impayes,
    ),
    blocsPrepayes(rapport),
    section(traduire("TROP-PERÇUS À RENDRE"), rapport.tropPercus, ({ table }) => table, totaux.tropPercus),
    section(
      traduire("RÉDUCTIONS ET OFFERTS"),
      rapport.reductions,
      ({ motif, table }) => joindre(motif, table),
      totaux.reductions,
    ),
    avaries.length > 0 && [
      blocTexte(traduire("AVARIES ET PERTES"), true),
      ...avaries.map(({ quantite, nom, motif }) =>
        blocLigne(qteEtNom({ qte: quantite, nom }), MOTIFS_PERTE[motif]),
      ),
      ...blocsPresents(
        valeurPertes !== undefined &&
          blocLigne(traduire("Valeur au prix d’achat"), formaterMontant(valeurPertes), true),
      ),
      SEPARATEUR_TICKET,
    ],
    section(traduire("ANNULATIONS"), rapport.annulations, qteEtNom, totaux.annulations),
    section(
      traduire("DÉPENSES"),
      rapport.depenses,
      ({ motif, libelle }) => entreParentheses(motif, libelle),
      totaux.depenses,
    ),
    section(traduire("ENTRÉES D’ESPÈCES"), rapport.entrees, ({ motif }) => motif, totaux.entrees),
  );
}

/**
 * Sales put on a tab come last, after the modes that bring money in. Only the breakdown of sales
 * uses this order: blocsReglementsZ lists the settling of tabs, and goes through the collection
 * modes alone.
 */
const ORDRE_MODES: readonly ModePaiement[] = [...MODES_ENCAISSEMENT, "ardoise"];

/**
 * Refund keys are plain strings and "avoir" has a wording of its own. A key without a label is
 * printed as it stands, so its amount still appears on the report.
 */
const libelleRemboursement = (mode: string): string =>
  mode === "avoir" ? traduire("en avoir") : (LIBELLES_MODES[mode as ModePaiement] ?? mode);

/**
 * Sales, discounts, cancellations and returns of the Z report. The tax lines have two possible
 * places: without returns they follow the turnover, with returns they follow the net sales. They
 * are built once and inserted in just one of the two.
 */
function blocsVentesZ({ ventes, tva, retours }: RapportZ): BlocTicket[] {
  // "ttc" is the turnover before returns, which are deducted further down to reach the net sales.
  const { ttc, additions, remises, annulations } = ventes;
  // Returns deducted: they stand under the amount that they add up to.
  const taxes = tva && [
    blocLigne(traduire("TVA {taux}", { taux: formaterPourcentage(tva.taux) }), montantTicket(tva.montant)),
    blocLigne(traduire("Total HT"), montantTicket(tva.ht)),
  ];
  // Without tax the turnover loses its "TTC" and there are no tax lines to place; the fallback to
  // an empty list is needed there, since spreading undefined into an array throws. Discounts and
  // cancellations are printed even when their number is 0, whereas the returns appear only if the
  // report has them.
  return blocsPresents(
    blocTexte(traduire("VENTES"), true),
    blocLigne(traduire("Ventes réglées"), String(additions)),
    blocLigne(
      tva ? traduire("Chiffre d'affaires TTC") : traduire("Chiffre d'affaires"),
      formaterMontant(ttc),
      true,
    ),
    !retours && taxes,
    blocLigne(traduire("Remises ({n})", { n: remises.nombre }), formaterMontant(remises.montant)),
    blocLigne(traduire("Annulations ({n})", { n: annulations.nombre }), formaterMontant(annulations.montant)),
    retours && [
      blocLigne(traduire("Retours ({n})", { n: retours.nombre }), montantDeduit(retours.montant)),
      ...Object.entries(retours.modes).map(([mode, montant]) =>
        blocSousLigne(libelleRemboursement(mode), formaterMontant(montant)),
      ),
      blocLigne(traduire("Ventes nettes"), montantTicket(ventesNettesZ({ ventes, retours })), true),
      ...(taxes ?? []),
    ],
  );
}

function blocsReglementsZ({ reglements, avances }: RapportZ): BlocTicket[] {
  // Keeps the modes that have an amount, in the fixed order of the list. Both a missing mode and a
  // zero drop out.
  const modes = MODES_ENCAISSEMENT.filter((mode) => reglements[mode]);
  // The caller has just printed a separator, so returning nothing lets the next heading follow it
  // directly. Advances are a detail of these settlements and are not printed without them.
  if (!modes.length) return [];
  return blocsPresents(
    blocTexte(traduire("ARDOISES RÉGLÉES"), true),
    modes.map((mode) => blocLigne(LIBELLES_MODES[mode], formaterMontant(reglements[mode]))),
    avances && blocSousLigne(traduire("dont cartes chargées et acomptes"), formaterMontant(avances)),
    SEPARATEUR_TICKET,
  );
}

/**
 * One closed till. The difference is the counted cash less the expected cash: 75,000 counted for
 * 74,500 expected gives 500 too much, and a shortage comes out negative.
 */
function blocsSessionZ(session: RapportZ["sessions"][number], nom: (id: string) => string): BlocTicket[] {
  const { caissierId, ouverture, fond, entrees, sorties, attendues, comptees } = session;
  // Cash brought in or taken out is left out when zero, but the opening float is always shown. No
  // separator ends the list: tills follow one another, each opened by its line with name and time,
  // and ticketRapportZ adds the rule after the last.
  return blocsPresents(
    blocTexte(
      traduire("{nom} · ouverte à {heure}", { nom: nom(caissierId), heure: formaterHeure(ouverture) }),
    ),
    blocLigne(traduire("Fond initial"), formaterMontant(fond)),
    entrees && blocLigne(traduire("Entrées d'espèces"), formaterMontant(entrees)),
    sorties && blocLigne(traduire("Sorties d'espèces"), formaterMontant(sorties)),
    blocLigne(traduire("Espèces attendues"), montantTicket(attendues)),
    blocLigne(traduire("Espèces comptées"), formaterMontant(comptees)),
    blocLigne(traduire("Écart"), montantTicket(comptees - attendues)),
  );
}

/** The numbered report that freezes the sales since the one before. `nom` gives a person's name. */
export function ticketRapportZ(
  rapport: RapportZ,
  etablissement: Reglages,
  nom: (id: string) => string,
  duplicata = false,
): BlocTicket[] {
  // "modes" may lack some modes, hence the fallback to 0 when their amounts are formatted.
  // "sessions" and "tickets" may be empty; a sentence then stands under their heading.
  const { modes, prepaye, tickets, sessions, ouvertes } = rapport;
  // The duplicate mark goes above the establishment's header, so a reprint is recognised from its
  // first line. If the report has no "parId", "nom" receives an empty string and must accept it.
  // In a ticket range the last number loses its code and the one character after it: with code
  // "A1", "A1-0001" to "A1-0042" prints as "A1-0001 → 0042". Sales still open are mentioned only
  // when there are some, and bring their own separator before the grand total.
  return blocsPresents(
    duplicata && blocCentre(traduire("*** DUPLICATA ***"), true),
    enteteTicket(etablissement),
    SEPARATEUR_TICKET,
    blocCentre(traduire("RAPPORT Z N° {numero}", { numero: sixChiffres(rapport.numero) }), true),
    blocCentre(traduire("Journée du {date}", { date: dateLongue(rapport.jour) })),
    blocCentre(traduire("Du {date}", { date: formaterDateHeure(rapport.depuis) })),
    blocCentre(traduire("au {date}", { date: formaterDateHeure(rapport.creeLe) })),
    blocCentre(traduire("Clôturé par {nom}", { nom: nom(rapport.parId ?? "") })),
    SEPARATEUR_TICKET,
    blocsVentesZ(rapport),
    SEPARATEUR_TICKET,
    blocTexte(traduire("PAR MODE DE PAIEMENT"), true),
    modesAffiches(ORDRE_MODES, modes).map((mode) =>
      blocLigne(LIBELLES_MODES[mode], formaterMontant(modes[mode] ?? 0)),
    ),
    prepaye && blocSousLigne(traduire("dont carte prépayée ou acompte"), formaterMontant(prepaye)),
    SEPARATEUR_TICKET,
    blocsReglementsZ(rapport),
    blocTexte(traduire("TICKETS"), true),
    tickets.length > 0
      ? tickets.map(({ code, premier, dernier, nombre }) =>
          blocLigne(`${premier} → ${dernier.slice(code.length + 1)}`, String(nombre)),
        )
      : blocTexte(traduire("Aucun ticket")),
    SEPARATEUR_TICKET,
    blocTexte(traduire("CAISSES"), true),
    sessions.length > 0
      ? sessions.flatMap((session) => blocsSessionZ(session, nom))
      : blocTexte(traduire("Aucune caisse clôturée")),
    SEPARATEUR_TICKET,
    ouvertes.nombre > 0 && [
      blocTexte(
        traduire("Ventes encore ouvertes : {n} ({montant})", {
          n: ouvertes.nombre,
          montant: formaterMontant(ouvertes.montant),
        }),
      ),
      SEPARATEUR_TICKET,
    ],
    blocLigne(traduire("GRAND TOTAL"), montantTicket(rapport.cumul), true),
    blocCentre(traduire("Ventes cumulées depuis le premier rapport Z")),
  );
}
