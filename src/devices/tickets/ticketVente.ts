/*
 * Turns sales data into lists of print blocks for four papers: the bill handed over before
 * payment, the receipt of a paid sale, the receipt for money paid onto an account, and the refund
 * or credit note. The exported functions take amounts that were worked out beforehand, format them
 * and return the blocks in printing order, without storing anything. Conditional entries sit
 * directly in the `blocsPresents` calls, so moving an argument moves it on the paper, and a
 * condition that is not met leaves nothing behind. The bill and the receipt share the discount,
 * total and VAT helpers, which keeps their arithmetic and wording alike.
 */
import type { LigneTicket, PaiementTicket, Retour, Ticket } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { ajouterMoisDate, formaterDate, formaterDateHeure } from "@/core/settings/dates";
import { formaterMontant, formaterPourcentage } from "@/core/settings/formats";
import { dateAMidi } from "@/core/settings/jours";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { quantiteEtNom } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { partTva } from "@/domain/orders/contenuTicket";
import { lieuTicket, nomApresTable, nommeTable } from "@/domain/orders/libellesCommandes";
import { repartir } from "@/domain/orders/prixPayes";
import { libelleReglement } from "@/domain/payments/modesPaiement";
import { imeiValide } from "@/domain/stock/series";
import {
  type BlocTicket,
  blocCentre,
  blocInfos,
  blocLigne,
  blocPetit,
  blocSousLigne,
  blocsPresents,
  blocTexte,
  blocTitre,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import { blocArticle, enteteTicket, montantDeduit, piedTicket } from "./enteteTicket";
import { reglagesTicket } from "./reglagesTicket";

/**
 * The amounts are taken as given: nothing here checks that `brut` less `remise` makes `net`, so
 * the caller has to keep them consistent.
 */
export interface Addition {
  etablissement: Reglages;
  table?: string;
  client?: string;
  serveur?: string;
  caissier?: string;
  /** Grouped as on a receipt. */
  lignes: readonly LigneTicket[];
  /**
   * Printed only as the subtotal above a discount; with `remise` at 0 it does not appear.
   */
  brut: number;
  /**
   * Includes the amount of `forfaits`, which `blocsRemise` takes out again to show it by itself.
   */
  remise: number;
  forfaits?: Ticket["forfaits"];
  net: number;
  /**
   * Taken off `net` to get what is left, which is also the base of the suggested tips.
   */
  paye: number;
  /** Tourist tax held in `net`: it bears no VAT. */
  taxeSejour?: number;
}

/**
 * `avecTva` changes the label alone: the amount is printed as received, VAT included or not.
 */
const total = (montant: number, avecTva: boolean): BlocTicket => ({
  t: "total",
  gauche: avecTva ? traduire("TOTAL TTC") : traduire("TOTAL"),
  droite: formaterMontant(montant),
});

/**
 * The tax is already inside the total above it, hence "dont": this row explains the total and adds
 * nothing to it.
 */
const ligneTva = (taux: number, montant: number): BlocTicket =>
  blocLigne(traduire("dont TVA {taux}", { taux: formaterPourcentage(taux) }), formaterMontant(montant));

/** Suggested in amounts that people leave: multiples of 50. */
const montantPourboire = (montant: number, pourcent: number): number =>
  Math.round((montant * pourcent) / 100 / 50) * 50;

/**
 * A named table is split into label and remainder, so "Table 4" prints as "Table" and "4"; other
 * names go whole under "Commande".
 */
const lieuAddition = (table = ""): [string, string] =>
  nommeTable(table) ? [traduire("Table"), nomApresTable(table)] : [traduire("Commande"), table];

/** From the gross to the net: sessions were paid with their package, and are no discount. */
function blocsRemise({ brut, remise, forfaits }: Pick<Ticket, "brut" | "remise" | "forfaits">): BlocTicket[] {
  // Without a discount the gross equals what is charged, so even the subtotal is left out.
  if (remise <= 0) return [];
  // What remains once the packages are taken out is the true discount. With `remise` 6000 and
  // packages of 4000, the rows are -4000 for the packages and -2000 for the discount; when
  // packages cover it all, the second row goes.
  const autres = remise - (forfaits?.montant ?? 0);
  return blocsPresents(
    blocLigne(traduire("Sous-total"), formaterMontant(brut)),
    forfaits &&
      blocLigne(
        traduire("Forfait {numeros}", { numeros: forfaits.numeros.join(", ") }),
        montantDeduit(forfaits.montant),
      ),
    autres > 0 && blocLigne(traduire("Remise"), montantDeduit(autres)),
  );
}

/** The bill that a table or a counter customer gets before paying. */
export function ticketAddition(addition: Addition): BlocTicket[] {
  // The tourist tax defaults to 0 so that `partTva` can take it out of the base: for a net of
  // 11150 holding 1150 of it, VAT at 19.25 % is counted on 10000, which gives 1614.
  const { etablissement, lignes, net, paye, taxeSejour = 0 } = addition;
  const { tva, taux } = etablissement.fiscalite;
  const ticket = reglagesTicket(etablissement.documents.ticket, etablissement.secteur);
  // Decides the title, the closing note, the tips and the service mention. It follows the ticket
  // model that `reglagesTicket` returns, not the sector itself.
  const restaurant = ticket.modele === "restaurant";
  // An empty list stands for "no tips", both for other models and for a restaurant that has set
  // none, so the length test below is enough.
  const pourboires = (restaurant && ticket.pourboire) || [];
  // Tips are worked out on this remainder, not on the whole bill, and are dropped when nothing is
  // left to pay: 11150 less 1000 already paid gives 10150, for which 5 % is suggested as 500.
  const restant = net - paye;
  return blocsPresents(
    enteteTicket(etablissement),
    { t: "document", titre: restaurant ? traduire("ADDITION") : traduire("NOTE") },
    blocInfos(
      [traduire("Date"), formaterDateHeure(maintenantServeur())],
      lieuAddition(addition.table),
      [traduire("Client"), addition.client],
      [traduire("Serveur"), addition.serveur],
      [traduire("Caissier"), addition.caissier],
    ),
    SEPARATEUR_TICKET,
    lignes.map((ligne) => blocArticle(ligne)),
    blocsRemise(addition),
    total(net, tva),
    tva && ligneTva(taux, partTva(net, taux, taxeSejour).montant),
    paye > 0 && [
      blocLigne(traduire("Déjà payé"), formaterMontant(paye)),
      blocLigne(traduire("Reste à payer"), formaterMontant(restant), true),
    ],
    restaurant && ticket.serviceNonCompris && blocPetit(traduire("Service non compris")),
    restant > 0 &&
      pourboires.length > 0 && [
        SEPARATEUR_TICKET,
        blocCentre(traduire("Pourboire suggéré"), true),
        blocInfos(
          ...pourboires.map((p): [string, string] => [
            traduire("{n} %", { n: p }),
            formaterMontant(montantPourboire(restant, p)),
          ]),
        ),
      ],
    SEPARATEUR_TICKET,
    blocPetit(
      restaurant
        ? traduire("Addition : ce document n'est pas un reçu.")
        : traduire("Note : ce document n'est pas un reçu."),
    ),
    piedTicket(etablissement),
  );
}

/** Where the sale took place: a take-away order, a table, or the counter. */
function lieuVente(ticket: Ticket): [string, string] {
  // `service` is tested first because such an order also has a place name: "À emporter 12" has to
  // print under "Commande", not as a table. With neither, the sale was made at the counter.
  const lieu = lieuTicket(ticket);
  if (ticket.service) return [traduire("Commande"), lieu];
  return lieu ? [traduire("Table"), nomApresTable(lieu)] : [traduire("Vente"), traduire("au comptoir")];
}

/**
 * Builds the small lines printed under an article, in a fixed order: who did the work, the serial
 * numbers, then the warranty. `creeLe` is the date of the sale, from which the warranty runs.
 */
function detailsLigne({ pour, series = [], garantie }: LigneTicket, creeLe: string): string[] {
  const details = series.map((numero) =>
    imeiValide(numero)
      ? traduire("IMEI : {numero}", { numero })
      : traduire("N° de série : {numero}", { numero }),
  );
  // Put at the front because the serial numbers are already in the list.
  if (pour) details.unshift(traduire("Réalisé par {nom}", { nom: pour }));
  if (garantie) {
    // The warranty ends a number of months after the sale, not after the printing, so a duplicate
    // shows the same date. One month from 31 January 2026 ends on 28 February.
    const fin = dateAMidi(ajouterMoisDate(creeLe, garantie));
    const date = formaterDate(fin, { day: "numeric", month: "short", year: "numeric" });
    details.push(
      traduirePluriel(
        garantie,
        "Garantie {n} mois, jusqu’au {date}¦un",
        "Garantie {n} mois, jusqu’au {date}",
        { date },
      ),
    );
  }
  return details;
}

/**
 * The cash rows depend on `recu` being defined, not on its value, so a recorded 0 would still
 * print them; a missing `rendu` then counts as 0.
 */
function blocsPaiement(paiement: PaiementTicket): BlocTicket[] {
  const { mode, montant, libelle, client, reference, recu, rendu = 0 } = paiement;
  // The customer's name follows the label of the mode, and the reference comes after both in
  // brackets, as in "label · customer (TX9)".
  const moyen = joindre(libelleReglement({ libelle, mode }), client);
  return blocsPresents(
    blocLigne(reference ? `${moyen} (${reference})` : moyen, formaterMontant(montant)),
    recu !== undefined && [
      blocSousLigne(traduire("Espèces reçues"), formaterMontant(recu)),
      blocSousLigne(traduire("Monnaie rendue"), formaterMontant(rendu)),
    ],
  );
}

/**
 * Brings its own closing separator, so a receipt without loyalty does not end up with two rules in
 * a row. Points earned print even at 0, points used only above 0.
 */
const blocsFidelite = ({ client, utilises, gagnes, solde }: NonNullable<Ticket["fidelite"]>): BlocTicket[] =>
  blocsPresents(
    blocTexte(traduire("Fidélité · {client}", { client }), true),
    utilises > 0 && blocLigne(traduire("Points utilisés"), `-${utilises}`),
    blocLigne(traduire("Points gagnés"), `+${gagnes}`),
    blocLigne(traduire("Solde de points"), String(solde), true),
    SEPARATEUR_TICKET,
  );

/** The receipt of a paid sale. */
export function ticketCaisse(
  ticket: Ticket,
  etablissement: Reglages,
  { caissier, duplicata = false }: { caissier: string; duplicata?: boolean },
): BlocTicket[] {
  const { numero, creeLe, table, service, tva, economies, fidelite } = ticket;
  // `modele` and `echange` come from the resolved ticket settings, so the receipt and the bill
  // follow the same choice of model.
  const { modele, echange } = reglagesTicket(etablissement.documents.ticket, etablissement.secteur);
  // Savings and exchange terms belong to the shop model: a restaurant that has both set prints
  // neither.
  const commerce = modele === "commerce";
  return blocsPresents(
    duplicata && blocCentre(traduire("*** DUPLICATA ***"), true),
    enteteTicket(etablissement),
    {
      t: "document",
      titre: traduire("TICKET DE CAISSE"),
      numero: traduire("Ticket n° {numero}", { numero }),
    },
    blocInfos(
      [traduire("Date"), formaterDateHeure(creeLe)],
      lieuVente(ticket),
      [table || service ? traduire("Serveur") : traduire("Vendeur"), ticket.serveur],
      [traduire("Caisse¦caissier"), caissier],
      [traduire("Client"), ticket.client?.nom],
    ),
    SEPARATEUR_TICKET,
    ticket.lignes.map((ligne) => blocArticle(ligne, detailsLigne(ligne, creeLe))),
    blocsRemise(ticket),
    total(ticket.net, !!tva),
    tva && [ligneTva(tva.taux, tva.montant), blocLigne(traduire("Total HT"), formaterMontant(tva.ht))],
    SEPARATEUR_TICKET,
    ticket.paiements.flatMap(blocsPaiement),
    commerce &&
      economies &&
      blocCentre(traduire("Vous avez économisé {montant}", { montant: formaterMontant(economies) }), true),
    SEPARATEUR_TICKET,
    fidelite && blocsFidelite(fidelite),
    commerce && echange && blocPetit(echange),
    piedTicket(etablissement),
    duplicata &&
      blocPetit(traduire("Duplicata imprimé le {date}", { date: formaterDateHeure(maintenantServeur()) })),
  );
}

export interface RecuReglement {
  /** Name of the establishment. */
  etablissement: string;
  /** Absent: settles a tab. */
  nature?: "prepaiement" | "acompte";
  client: string;
  montant: number;
  /** Label of the payment mode. */
  mode: string;
  reference?: string;
  caissier: string;
  date: string;
  /** What the client still owes; negative for a credit. */
  reste: number;
}

/**
 * A missing `nature` falls through to the last title, the settlement of a tab.
 */
function titreReglement(nature: RecuReglement["nature"]): string {
  if (nature === "prepaiement") return traduire("Reçu de chargement de la carte prépayée");
  if (nature === "acompte") return traduire("Reçu d’acompte de réservation");
  return traduire("Reçu de règlement d'ardoise");
}

export function ticketReglement(recu: RecuReglement): BlocTicket[] {
  const { nature, client, caissier, reference, reste } = recu;
  // Wording used when `reste` is 0 or less. The sign is carried by this label, since the amount is
  // printed without it: -2000 on a prepaid card reads as 2 000 F of credit.
  const credit = nature ? traduire("Solde à votre crédit") : traduire("Avance");
  return blocsPresents(
    blocTitre(recu.etablissement.toUpperCase()),
    blocCentre(titreReglement(nature)),
    blocCentre(formaterDateHeure(recu.date)),
    SEPARATEUR_TICKET,
    blocTexte(traduire("Client : {client}", { client })),
    blocTexte(traduire("Encaissé par : {caissier}", { caissier })),
    SEPARATEUR_TICKET,
    blocLigne(
      nature ? traduire("Montant versé") : traduire("Montant réglé"),
      formaterMontant(recu.montant),
      true,
    ),
    blocLigne(traduire("Mode"), recu.mode),
    reference && blocInfos([traduire("Référence"), reference]),
    SEPARATEUR_TICKET,
    blocLigne(reste > 0 ? traduire("Reste dû") : credit, formaterMontant(Math.abs(reste)), true),
    SEPARATEUR_TICKET,
    blocCentre(traduire("Merci de votre confiance !")),
  );
}

interface PrecisionsRetour {
  caissier: string;
  /**
   * Read only for a credit note, where a missing or empty name prints as "?".
   */
  client?: string;
  validePar?: string;
  /** What insurers get back of the same articles. */
  partAssureur?: number;
}

/** Amounts of what comes back, which add up to what is given back: the prices of its units are rounded. */
function montantsRendus({ lignes, montant }: Retour, partAssureur: number): number[] {
  // The articles came back at their full price, so the insurer's part is added to what the
  // customer gets before sharing out.
  const rendu = montant + partAssureur;
  // Shares the whole in proportion to the line amounts. Lines of 886 and 2391 make 3277, but 3275
  // is given back, so they cannot be printed as they are.
  const montants = repartir(rendu, lignes.map(montantLigne));
  // The last line takes whatever the others leave, which makes the sum exact: 3275 less 885 gives
  // 2390. With no lines there is nothing to pop, and the result is empty.
  const dernier = montants.pop();
  return dernier === undefined ? [] : [...montants, rendu - sommeDe(montants, (un) => un)];
}

/** A refund, or the credit note that stands for it. */
export function ticketRetour(
  retour: Retour,
  etablissement: Reglages,
  { caissier, client, validePar, partAssureur = 0 }: PrecisionsRetour,
): BlocTicket[] {
  const { mode, montant, motif, conso } = retour;
  // Matched to the lines by position, so both lists must keep the same order. Articles print as
  // negative, the insurer's part as positive and the total as negative: -885 - 2390 + 1000 =
  // -2275.
  const montants = montantsRendus(retour, partAssureur);
  return blocsPresents(
    enteteTicket(etablissement),
    SEPARATEUR_TICKET,
    blocCentre(mode === "avoir" ? traduire("AVOIR") : traduire("REMBOURSEMENT"), true),
    blocCentre(retour.numero),
    blocCentre(formaterDateHeure(retour.creeLe)),
    blocTexte(traduire("Ticket d’origine : {numero}", { numero: retour.ticketNumero })),
    SEPARATEUR_TICKET,
    retour.lignes.map((ligne, rang) => blocLigne(quantiteEtNom(ligne), montantDeduit(montants[rang] ?? 0))),
    partAssureur > 0 && blocLigne(traduire("Part de l’assureur"), formaterMontant(partAssureur)),
    SEPARATEUR_TICKET,
    blocLigne(traduire("TOTAL"), montantDeduit(montant), true),
    blocLigne(
      mode === "avoir"
        ? traduire("Avoir sur le compte de {client}", { client: client || "?" })
        : LIBELLES_MODES[mode],
      formaterMontant(montant),
    ),
    blocTexte(traduire("Motif : {motif}", { motif: traduireStocke(motif) })),
    conso && conso.length > 0 && blocTexte(traduire("Articles remis en stock.")),
    blocTexte(traduire("Caisse : {caissier}", { caissier })),
    validePar && blocTexte(traduire("Validé par {nom}", { nom: validePar })),
  );
}
