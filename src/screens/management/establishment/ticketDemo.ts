import type { Ticket } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { facteurDevise } from "@/core/settings/devises";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { type ModeleTicket, reglagesTicket } from "@/devices/tickets/reglagesTicket";
import { ticketAddition, ticketCaisse } from "@/devices/tickets/ticketVente";
import { partTva } from "@/domain/orders/contenuTicket";

type Vente = Pick<Ticket, "table" | "serveur" | "lignes" | "net" | "paiements" | "economies">;

/** A sale that each kind of business would make, in whole units of the currency. */
const VENTES: Readonly<Record<ModeleTicket, Vente>> = {
  restaurant: {
    table: "T3",
    serveur: "Idriss",
    lignes: [
      { nom: traduire("Bière blonde 65 cl"), qte: 2, prix: 1000 },
      { nom: traduire("Poulet braisé"), qte: 1, prix: 6500 },
      { nom: traduire("Plantains frits"), qte: 2, prix: 1000 },
      { nom: traduire("Jus d’ananas"), qte: 1, prix: 2000 },
    ],
    net: 12_500,
    paiements: [{ mode: "especes", montant: 12_500, recu: 15_000, rendu: 2500 }],
  },
  services: {
    table: "",
    serveur: "Carine",
    lignes: [
      { nom: traduire("Coupe et brushing"), qte: 1, prix: 6000, pour: "Carine" },
      { nom: traduire("Soin du visage"), qte: 1, prix: 12_000, pour: "Estelle" },
      { nom: traduire("Pose de vernis"), qte: 1, prix: 3000, pour: "Estelle" },
    ],
    net: 21_000,
    paiements: [{ mode: "momo", montant: 21_000, reference: "MP261008.1432" }],
  },
  commerce: {
    table: "",
    serveur: "Idriss",
    lignes: [
      { nom: traduire("Huile raffinée 1 L"), qte: 2, prix: 1500 },
      { nom: traduire("Couches bébé (paquet de 30) · Quinzaine du bébé"), qte: 1, prix: 4050 },
      { nom: traduire("Pain (baguette)"), qte: 3, prix: 250 },
    ],
    net: 7800,
    paiements: [{ mode: "especes", montant: 7800, recu: 10_000, rendu: 2200 }],
    economies: 450,
  },
};

const MONTANTS = new Set(["prix", "net", "montant", "recu", "rendu", "economies"]);

/** The same sale in the minor units of a currency. */
const convertir = (vente: Vente, facteur: number): Vente =>
  JSON.parse(JSON.stringify(vente), (nom, valeur) => (MONTANTS.has(nom) ? valeur * facteur : valeur));

interface Exemple {
  caissier: string;
  /** The bill in place of the receipt. */
  addition: boolean;
  creeLe: string;
}

/** What the printers would make of a sample sale under these settings. */
export function ticketDemo(reglages: Reglages, { caissier, addition, creeLe }: Exemple): BlocTicket[] {
  const { documents, secteur, fiscalite, monnaie } = reglages;
  const { modele } = reglagesTicket(documents.ticket, secteur);
  const vente = convertir(VENTES[modele], facteurDevise(monnaie));
  const montants = { brut: vente.net, remise: 0 };
  if (addition && modele === "restaurant")
    return ticketAddition({ ...vente, ...montants, etablissement: reglages, paye: 0 });
  const { tva, taux } = fiscalite;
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
