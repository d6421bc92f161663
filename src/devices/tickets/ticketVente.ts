import type { LigneTicket, PaiementTicket, Retour, Ticket } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { ajouterMoisDate, formaterDate, formaterDateHeure } from "@/core/settings/dates";
import { formaterMontant, formaterPourcentage } from "@/core/settings/formats";
import { dateAMidi } from "@/core/settings/jours";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { partTva } from "@/domain/orders/contenuTicket";
import { LIBELLES_MODES } from "@/domain/payments/libellesModes";
import { imeiValide } from "@/domain/stock/series";
import type { BlocTicket } from "./blocTicket";
import {
  blocArticle,
  blocsPresents,
  enteteTicket,
  montantDeduit,
  piedTicket,
  qteEtNom,
  SEPARATEUR_TICKET,
} from "./enteteTicket";
import { reglagesTicket } from "./reglagesTicket";

export interface Addition {
  etablissement: Reglages;
  table?: string;
  client?: string;
  serveur?: string;
  caissier?: string;
  /** Grouped as on a receipt. */
  lignes: readonly LigneTicket[];
  brut: number;
  remise: number;
  net: number;
  paye: number;
  /** Tourist tax held in `net`: it bears no VAT. */
  taxeSejour?: number;
}

const ligneTva = (taux: number, montant: number): BlocTicket => ({
  t: "ligne",
  gauche: traduire("dont TVA {taux}", { taux: formaterPourcentage(taux) }),
  droite: formaterMontant(montant),
});

/** Rows whose value is known. */
const infos = (...lignes: [string, string | undefined][]): BlocTicket => ({
  t: "infos",
  lignes: lignes.filter((ligne): ligne is [string, string] => !!ligne[1]),
});

/** Tips are proposed in amounts that people leave: multiples of 50. */
const arrondiPourboire = (montant: number): number => Math.round(montant / 50) * 50;

/** The bill that a table or a counter customer gets before paying. */
export function ticketAddition(addition: Addition): BlocTicket[] {
  const { etablissement, lignes, brut, remise, net, paye, taxeSejour = 0 } = addition;
  const { tva, taux } = etablissement.fiscalite;
  const ticket = reglagesTicket(etablissement.documents.ticket, etablissement.secteur);
  const restaurant = ticket.modele === "restaurant";
  const pourboires = (restaurant && ticket.pourboire) || [];
  const restant = net - paye;
  return [
    ...enteteTicket(etablissement),
    { t: "document", titre: restaurant ? traduire("ADDITION") : traduire("NOTE") },
    infos(
      [traduire("Date"), formaterDateHeure(maintenantServeur())],
      [traduire("Table"), addition.table],
      [traduire("Client"), addition.client],
      [traduire("Serveur"), addition.serveur],
      [traduire("Caissier"), addition.caissier],
    ),
    SEPARATEUR_TICKET,
    ...lignes.map((ligne) => blocArticle(ligne)),
    ...blocsPresents(
      remise > 0 && { t: "ligne", gauche: traduire("Sous-total"), droite: formaterMontant(brut) },
      remise > 0 && { t: "ligne", gauche: traduire("Remise"), droite: montantDeduit(remise) },
      { t: "total", gauche: tva ? traduire("TOTAL TTC") : traduire("TOTAL"), droite: formaterMontant(net) },
      tva && ligneTva(taux, partTva(net - Math.min(net, taxeSejour), taux).montant),
      paye > 0 && { t: "ligne", gauche: traduire("Déjà payé"), droite: formaterMontant(paye) },
      paye > 0 && {
        t: "ligne",
        gauche: traduire("Reste à payer"),
        droite: formaterMontant(restant),
        gras: true,
      },
      restaurant && ticket.serviceNonCompris && { t: "petit", texte: traduire("Service non compris") },
      pourboires.length > 0 && SEPARATEUR_TICKET,
      pourboires.length > 0 && { t: "centre", texte: traduire("Pourboire suggéré"), gras: true },
      pourboires.length > 0 && {
        t: "infos",
        lignes: pourboires.map((p) => [`${p} %`, formaterMontant(arrondiPourboire((restant * p) / 100))]),
      },
    ),
    SEPARATEUR_TICKET,
    {
      t: "petit",
      texte: restaurant
        ? traduire("Addition : ce document n'est pas un reçu.")
        : traduire("Note : ce document n'est pas un reçu."),
    },
    ...piedTicket(etablissement),
  ];
}

/** Where the sale took place: a take-away order, a table, or the counter. */
function lieuVente({ service, table }: Ticket): [string, string] {
  if (service) return [traduire("Commande"), table];
  return table ? [traduire("Table"), table] : [traduire("Vente"), traduire("au comptoir")];
}

function detailsLigne({ pour, series = [], garantie }: LigneTicket, creeLe: string): string[] {
  const details = series.map((numero) =>
    imeiValide(numero)
      ? traduire("IMEI : {numero}", { numero })
      : traduire("N° de série : {numero}", { numero }),
  );
  if (pour) details.unshift(traduire("Réalisé par {nom}", { nom: pour }));
  if (garantie) {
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

function blocsPaiement({ mode, montant, libelle, client, reference, recu, rendu = 0 }: PaiementTicket) {
  const moyen = [libelle || LIBELLES_MODES[mode], client].filter(Boolean).join(" · ");
  return blocsPresents(
    {
      t: "ligne",
      gauche: reference ? `${moyen} (${reference})` : moyen,
      droite: formaterMontant(montant),
    },
    recu !== undefined && {
      t: "ligne",
      gauche: `  ${traduire("Espèces reçues")}`,
      droite: formaterMontant(recu),
    },
    recu !== undefined && {
      t: "ligne",
      gauche: `  ${traduire("Monnaie rendue")}`,
      droite: formaterMontant(rendu),
    },
  );
}

function blocsFidelite({ fidelite }: Ticket): BlocTicket[] {
  if (!fidelite) return [];
  const { client, utilises, gagnes, solde } = fidelite;
  return blocsPresents(
    { t: "texte", texte: traduire("Fidélité · {client}", { client }), gras: true },
    utilises > 0 && { t: "ligne", gauche: traduire("Points utilisés"), droite: `-${utilises}` },
    { t: "ligne", gauche: traduire("Points gagnés"), droite: `+${gagnes}` },
    { t: "ligne", gauche: traduire("Solde de points"), droite: String(solde), gras: true },
    SEPARATEUR_TICKET,
  );
}

/** The receipt of a paid sale. */
export function ticketCaisse(
  ticket: Ticket,
  etablissement: Reglages,
  { caissier, duplicata = false }: { caissier: string; duplicata?: boolean },
): BlocTicket[] {
  const { numero, creeLe, table, service, serveur, client, brut, remise, net, tva, economies } = ticket;
  const { modele, echange } = reglagesTicket(etablissement.documents.ticket, etablissement.secteur);
  const commerce = modele === "commerce";
  const forfaits = ticket.forfaits?.montant ?? 0;
  const separateur = SEPARATEUR_TICKET;
  return [
    ...blocsPresents(duplicata && { t: "centre", texte: traduire("*** DUPLICATA ***"), gras: true }),
    ...enteteTicket(etablissement),
    {
      t: "document",
      titre: traduire("TICKET DE CAISSE"),
      numero: traduire("Ticket n° {numero}", { numero }),
    },
    infos(
      [traduire("Date"), formaterDateHeure(creeLe)],
      lieuVente(ticket),
      [table || service ? traduire("Serveur") : traduire("Vendeur"), serveur],
      [traduire("Caisse¦caissier"), caissier],
      [traduire("Client"), client?.nom],
    ),
    separateur,
    ...ticket.lignes.map((ligne) => blocArticle(ligne, detailsLigne(ligne, creeLe))),
    ...blocsPresents(
      remise > 0 && { t: "ligne", gauche: traduire("Sous-total"), droite: formaterMontant(brut) },
      remise > 0 &&
        ticket.forfaits && {
          t: "ligne",
          gauche: traduire("Forfait {numeros}", { numeros: ticket.forfaits.numeros.join(", ") }),
          droite: montantDeduit(forfaits),
        },
      remise > forfaits && {
        t: "ligne",
        gauche: traduire("Remise"),
        droite: montantDeduit(remise - forfaits),
      },
      { t: "total", gauche: tva ? traduire("TOTAL TTC") : traduire("TOTAL"), droite: formaterMontant(net) },
      tva && ligneTva(tva.taux, tva.montant),
      tva && { t: "ligne", gauche: traduire("Total HT"), droite: formaterMontant(tva.ht) },
    ),
    separateur,
    ...ticket.paiements.flatMap(blocsPaiement),
    ...blocsPresents(
      commerce &&
        economies && {
          t: "centre",
          texte: traduire("Vous avez économisé {montant}", { montant: formaterMontant(economies) }),
          gras: true,
        },
    ),
    separateur,
    ...blocsFidelite(ticket),
    ...blocsPresents(commerce && echange && { t: "petit", texte: echange }),
    ...piedTicket(etablissement),
    ...blocsPresents(
      duplicata && {
        t: "petit",
        texte: traduire("Duplicata imprimé le {date}", { date: formaterDateHeure(maintenantServeur()) }),
      },
    ),
  ];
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

function titreReglement(nature: RecuReglement["nature"]): string {
  if (nature === "prepaiement") return traduire("Reçu de chargement de la carte prépayée");
  if (nature === "acompte") return traduire("Reçu d’acompte de réservation");
  return traduire("Reçu de règlement d'ardoise");
}

export function ticketReglement(recu: RecuReglement): BlocTicket[] {
  const { nature, client, montant, reference, caissier, reste } = recu;
  const credit = nature ? traduire("Solde à votre crédit") : traduire("Avance");
  return blocsPresents(
    { t: "titre", texte: recu.etablissement.toUpperCase() },
    { t: "centre", texte: titreReglement(nature) },
    { t: "centre", texte: formaterDateHeure(recu.date) },
    SEPARATEUR_TICKET,
    { t: "texte", texte: traduire("Client : {client}", { client }) },
    { t: "texte", texte: traduire("Encaissé par : {caissier}", { caissier }) },
    SEPARATEUR_TICKET,
    {
      t: "ligne",
      gauche: nature ? traduire("Montant versé") : traduire("Montant réglé"),
      droite: formaterMontant(montant),
      gras: true,
    },
    { t: "ligne", gauche: traduire("Mode"), droite: recu.mode },
    reference && { t: "ligne", gauche: traduire("Référence"), droite: reference },
    SEPARATEUR_TICKET,
    {
      t: "ligne",
      gauche: reste > 0 ? traduire("Reste dû") : credit,
      droite: formaterMontant(Math.abs(reste)),
      gras: true,
    },
    SEPARATEUR_TICKET,
    { t: "centre", texte: traduire("Merci de votre confiance !") },
  );
}

/** A refund, or the credit note that stands for it. */
export function ticketRetour(
  retour: Retour,
  etablissement: Reglages,
  { caissier, client, validePar }: { caissier: string; client?: string; validePar?: string },
): BlocTicket[] {
  const { numero, creeLe, ticketNumero, lignes, mode, montant, motif, conso } = retour;
  return blocsPresents(
    ...enteteTicket(etablissement),
    SEPARATEUR_TICKET,
    { t: "centre", texte: mode === "avoir" ? traduire("AVOIR") : traduire("REMBOURSEMENT"), gras: true },
    { t: "centre", texte: numero },
    { t: "centre", texte: formaterDateHeure(creeLe) },
    { t: "texte", texte: traduire("Ticket d’origine : {numero}", { numero: ticketNumero }) },
    SEPARATEUR_TICKET,
    ...lignes.map(
      (ligne) =>
        ({ t: "ligne", gauche: qteEtNom(ligne), droite: montantDeduit(montantLigne(ligne)) }) as const,
    ),
    SEPARATEUR_TICKET,
    { t: "ligne", gauche: traduire("TOTAL"), droite: montantDeduit(montant), gras: true },
    {
      t: "ligne",
      gauche:
        mode === "avoir"
          ? traduire("Avoir sur le compte de {client}", { client: client || "?" })
          : LIBELLES_MODES[mode],
      droite: formaterMontant(montant),
    },
    { t: "texte", texte: traduire("Motif : {motif}", { motif }) },
    conso && conso.length > 0 && { t: "texte", texte: traduire("Articles remis en stock.") },
    { t: "texte", texte: traduire("Caisse : {caissier}", { caissier }) },
    validePar && { t: "texte", texte: traduire("Validé par {nom}", { nom: validePar }) },
  );
}
