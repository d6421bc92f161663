/*
 * Produces a sample ticket under the establishment's current settings, as blocks ready to be
 * shown. venteDemo picks a sale by ticket model and trade and converts its amounts to the
 * currency, then ticketDemo adds what a real ticket carries and passes it to the same functions
 * that lay out bills and receipts. The sample amounts are written by hand and must stay
 * consistent: lines, payment and change are not checked against each other.
 */
import type { Ticket } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { facteurDevise } from "@/core/settings/devises";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { type ModeleTicket, modeleTicketParSecteur, reglagesTicket } from "@/devices/tickets/reglagesTicket";
import { ticketAddition, ticketCaisse } from "@/devices/tickets/ticketVente";
import { partTva } from "@/domain/orders/contenuTicket";

type Vente = Pick<Ticket, "table" | "serveur" | "lignes" | "paiements" | "economies">;

/**
 * The price is for one unit; the total of a line is price times quantity.
 */
const ligne = (nom: string, prix: number, qte = 1) => ({ nom, qte, prix });

/** A sale as each kind of ticket tells it, in whole units of the currency. */
const VENTES: Readonly<Record<ModeleTicket, Vente>> = {
  restaurant: {
    table: "T3",
    serveur: "Idriss",
    lignes: [
      ligne(traduire("Bière blonde 65 cl"), 1000, 2),
      ligne(traduire("Poulet braisé"), 6500),
      ligne(traduire("Plantains frits"), 1000, 2),
      ligne(traduire("Jus d’ananas"), 2000),
    ],
    paiements: [{ mode: "especes", montant: 12_500, recu: 15_000, rendu: 2500 }],
  },
  services: {
    table: "",
    serveur: "Carine",
    lignes: [
      { ...ligne(traduire("Coupe et brushing"), 6000), pour: "Carine" },
      { ...ligne(traduire("Soin du visage"), 12_000), pour: "Estelle" },
      { ...ligne(traduire("Pose de vernis"), 3000), pour: "Estelle" },
    ],
    paiements: [{ mode: "momo", montant: 21_000, reference: "MP261008.1432" }],
  },
  commerce: {
    table: "",
    serveur: "Idriss",
    lignes: [
      ligne(traduire("Huile raffinée 1 L"), 1500, 2),
      ligne(traduire("Couches bébé (paquet de 30) · Quinzaine du bébé"), 4050),
      ligne(traduire("Pain (baguette)"), 250, 3),
    ],
    paiements: [{ mode: "especes", montant: 7800, recu: 10_000, rendu: 2200 }],
    economies: 450,
  },
};

/** What trades sell that share their kind of ticket with another one, for the same amount. */
const LIGNES_METIERS: Readonly<Record<string, Vente["lignes"]>> = {
  mode: [ligne(traduire("Chemise en lin, taille L"), 5400), ligne(traduire("Ceinture"), 1200, 2)],
  sante: [ligne(traduire("Paracétamol 500 mg"), 300, 4), ligne(traduire("Sirop pour la toux"), 3300, 2)],
  electronique: [ligne(traduire("Chargeur rapide"), 4800), ligne(traduire("Verre de protection"), 1500, 2)],
  batiment: [ligne(traduire("Ciment (sac de 50 kg)"), 5400), ligne(traduire("Pointes (kg)"), 1200, 2)],
  auto: [ligne(traduire("Vidange et filtre"), 18_000), ligne(traduire("Lavage complet"), 3000)],
  services: [ligne(traduire("Impression de dépliants"), 15_000), ligne(traduire("Reliure"), 1500, 4)],
};

/**
 * Names of the fields that hold money, at whatever depth. Quantities are not among them, and an
 * amount under a new name has to be added here or it stays unconverted.
 */
const MONTANTS = new Set(["prix", "net", "montant", "recu", "rendu", "economies"]);

/** A sale of the establishment's trade, in the minor units of its currency. */
export function venteDemo({ documents, secteur, monnaie }: Reglages) {
  const { modele } = reglagesTicket(documents.ticket, secteur);
  const vente = VENTES[modele];
  // The trade's own lines replace the sample ones only while the model is the usual one of the
  // sector. Their sum must equal the payment they are shown with: for "sante", 4 × 300 + 2 × 3300
  // makes 7800, as in the "commerce" sale. Under another model the payment would no longer match,
  // so that model's own lines are used.
  const lignes = (modele === modeleTicketParSecteur(secteur) && LIGNES_METIERS[secteur]) || vente.lignes;
  // The total is computed from the lines, so it follows whichever set was chosen.
  const complete = { ...vente, modele, lignes, net: sommeDe(lignes, ({ prix, qte }) => prix * qte) };
  const facteur = facteurDevise(monnaie);
  // The trip through JSON visits each field of the nested sale and multiplies the amounts: with a
  // factor of 100, a price of 1000 becomes 100 000 and its quantity of 2 stays. It also makes a
  // new object, which leaves the shared samples untouched for the next call.
  return JSON.parse(JSON.stringify(complete), (nom, valeur) =>
    MONTANTS.has(nom) ? valeur * facteur : valeur,
  ) as typeof complete;
}

interface Exemple {
  caissier: string;
  /** The bill in place of the receipt. */
  addition: boolean;
  creeLe: string;
}

/** What the printers would make of a sample sale under these settings. */
export function ticketDemo(reglages: Reglages, { caissier, addition, creeLe }: Exemple): BlocTicket[] {
  const { modele, ...vente } = venteDemo(reglages);
  // The sample has no discount, so gross and net are the same amount.
  const montants = { brut: vente.net, remise: 0 };
  // The bill exists here for the restaurant model alone; with another model the request for it is
  // ignored and the receipt comes out.
  if (addition && modele === "restaurant")
    return ticketAddition({ ...vente, ...montants, etablissement: reglages, paye: 0 });
  const { tva, taux } = reglages.fiscalite;
  // The identifiers are placeholders, as the object goes no further than the layout. The tax part
  // is added only when the tax is on, computed from the net that was already converted to minor
  // units.
  const ticket: Ticket = {
    _id: "ticket:demo",
    type: "ticket",
    creeLe,
    numero: "DEMO-000042",
    commandeId: "",
    commandes: [],
    caissierId: "",
    ...vente,
    ...montants,
    ...(tva && { tva: { taux, ...partTva(vente.net, taux) } }),
  };
  return ticketCaisse(ticket, reglages, { caissier });
}
