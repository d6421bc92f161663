/** What the fourteen past days of the restaurant tell. Days are counted back from the installation: 1 is yesterday. */

import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { ModeEncaissement } from "@/core/data/documents/commun";
import type { ClientDemo } from "../metier";

/** Sales of an item beside the others, by its name in the menu; 0.5 for an item without a row. */
export const POIDS_VENTES_DEMO: Readonly<Record<string, number>> = {
  "Bière blonde 65 cl": 10,
  "Bière blonde premium 65 cl": 8,
  "Bière ambrée 65 cl": 5,
  "Bière stout 60 cl": 6,
  "Bière brune 33 cl": 2,
  "Bière légère citron 33 cl": 4,
  "Eau minérale": 4,
  "Soda pamplemousse": 3,
  "Cola 33 cl": 4,
  "Jus de foléré": 2,
  "Boisson énergisante": 2,
  "Bouteille de whisky": 0.3,
  "Bouteille de cognac": 0.2,
  "Whisky (verre)": 3,
  "Bouteille de champagne": 0,
  Mojito: 1.5,
  "Piña colada": 1,
  "Cocktail maison Mavek": 1,
  "Poisson braisé (bar)": 2,
  "Poulet braisé": 2.5,
  "Brochettes de soya (x5)": 2,
  "Porc braisé": 1.5,
  "Poulet DG": 2,
  "Ndolé crevettes": 1.5,
  "Ailes de poulet": 1,
  "Plantains frits": 3,
  Frites: 2,
  "Bâtons de manioc": 1.5,
  Miondo: 1,
  "Menu du jour": 0,
};

/**
 * The bills, settlements and advances below use this type, so a misspelt customer there fails to
 * compile. The keys are also passed as plain text to blocClient when tables are reserved, so a
 * renamed key has to be changed there too.
 */
type CleClient = "habitue" | "voisine" | "societe" | "passage" | "abonne" | "famille" | "equipe";

/**
 * Each row is read by position: key, name, ceiling of the tab, note, then whatever other fields
 * the customer needs. Use 0 and an empty text where there is no ceiling or note, since the first
 * four places can't be left out. "passage" has a ceiling of 0 and still owes the bill "1-0" in
 * ARDOISES_DEMO, so that table and this ceiling are set independently.
 */
export const CLIENTS_DEMO: readonly (readonly [
  cle: CleClient,
  nom: string,
  plafond: number,
  note: string,
  champs: Partial<ClientDemo>,
])[] = [
  [
    "habitue",
    "Serge Abena",
    50_000,
    "Règle en fin de mois",
    { telephone: "237600000101", anniversaireDans: 2 },
  ],
  [
    "voisine",
    "Mme Odile Ngono",
    30_000,
    "Pharmacie des Manguiers",
    { telephone: "237600000102", adresse: "Rue des Manguiers, Akwa" },
  ],
  [
    "societe",
    "Wouri Transit SARL",
    150_000,
    "Repas d'affaires, réglés par l'entreprise",
    {
      genre: "entreprise",
      contact: "Clarisse Etame",
      niu: "M012600000104X",
      telephone: "237600000103",
      email: "compta@wouri-transit.example",
      adresse: "Boulevard du Port, Bonanjo",
    },
  ],
  ["passage", "Jean-Marc, le taximan", 0, "", {}],
  [
    "abonne",
    "Nadège Mouelle",
    0,
    "Carte prépayée du lounge",
    { telephone: "237600000104", carte: "MV-000104" },
  ],
  ["famille", "Famille Tchoumi", 0, "", { telephone: "237600000105" }],
  ["equipe", "Studio Kribi", 0, "Déjeuners d’équipe", { genre: "entreprise", telephone: "237600000107" }],
];

/** Bills put on a tab: `<day>-<rank of the order in its day, from 0>`. */
export const ARDOISES_DEMO: Readonly<Record<string, CleClient>> = {
  "13-0": "habitue",
  "10-1": "habitue",
  "6-2": "habitue",
  "3-0": "habitue",
  "12-2": "voisine",
  "5-1": "voisine",
  "9-0": "societe",
  "4-0": "societe",
  "2-1": "societe",
  "1-0": "passage",
};

/**
 * Read these days against ARDOISES_DEMO, remembering that a larger number is earlier. "habitue"
 * pays on day 8, after the bills of days 13 and 10 but before those of days 6 and 3, so the later
 * two stay on the tab. "voisine" pays on day 7, between her bills of days 12 and 5. "societe" pays
 * a part of 0.5 on day 3, after days 9 and 4 and before day 2. Moving a bill or a settlement past
 * the other changes what is still owed at the installation.
 */
export const REGLEMENTS_ARDOISE_DEMO: readonly (readonly [
  jour: number,
  client: CleClient,
  part: number,
  mode: ModeEncaissement,
])[] = [
  [8, "habitue", 1, "especes"],
  [7, "voisine", 1, "momo"],
  [3, "societe", 0.5, "carte"],
];

/** Money paid in advance, for a reservation when one is named. */
export const DEPOTS_PREPAYES_DEMO: readonly (readonly [
  jour: number,
  client: CleClient,
  montant: number,
  mode: ModeEncaissement,
  reservationId?: string,
])[] = [
  [3, "abonne", 30_000, "especes"],
  [2, "famille", 20_000, "momo", "reservation:demo-famille"],
];

/** The reason of an advance ends with the first name of who receives it. */
export const MOUVEMENTS_CAISSE_DEMO: readonly (readonly [
  jour: number,
  sens: MouvementCaisse["sens"],
  nature: MouvementCaisse["nature"],
  montant: number,
  motif: string,
  minute: number,
  approuve: boolean,
])[] = [
  [13, "sortie", "achat", 3_500, "Glace et citrons au marché", 1090, true],
  [10, "entree", "appoint", 10_000, "Monnaie rapportée de la banque", 1080, false],
  [7, "sortie", "avance", 5_000, "Avance sur salaire de ", 1320, true],
  [4, "sortie", "depense", 2_000, "Taxi pour la recharge de gaz", 1160, true],
  [2, "sortie", "depot", 20_000, "Remise au coffre du patron", 1380, true],
];

/**
 * Keyed by the same count of past days as the other tables; a day without an entry gives
 * undefined. The note of day 2 repeats the 20,000 taken to the safe in MOUVEMENTS_CAISSE_DEMO, so
 * the two must change together.
 */
export const NOTES_CLOTURE_DEMO: Readonly<Record<number, string>> = {
  6: "Coupure de courant de 20 h à 21 h : deux additions encaissées sur papier puis saisies.",
  2: "Remise de 20 000 F au coffre du patron, bon signé dans le tiroir.",
  1: "Billet de 10 000 F douteux mis de côté dans l’enveloppe, à vérifier à la banque.",
};
