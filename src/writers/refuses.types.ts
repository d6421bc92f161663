/** Mistakes that would reach the books or a screen, had the compiler not refused them. `npm run check` reads this file. */

import { aDroit } from "@/core/access/droits";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { Paiement, Remise } from "@/core/data/documents/ventes";
import { ecrireDocument, ecrireDocuments, tirerId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { decalerJour } from "@/core/settings/jours";
import { creerRdv, etapeRdv, modifierRdv } from "./bookings/rendezVous";
import { ecrireActe, ecrireUneFois } from "./ecriture";
import { modifierFiche } from "./fiches";
import { cloturerCommande } from "./orders/commandes";
import { accorderRemise } from "./orders/remises";

const cloture = { _id: "cloture:commande:1", type: "cloture", commandeId: "commande:1" } as const;
const client = { nom: "Mme Ngo" };
const rdv = { client, debut: "2027-01-01T10:00:00.000Z", prestations: [] };

const remise = {
  commandeId: "commande:1",
  montant: 500,
  motif: "",
  parId: "utilisateur:1",
  valideParId: "utilisateur:1",
} as const;

export const refuses = [
  // @ts-expect-error a field is missing
  () => ecrireDocument(baseOperations, { _id: "cloture:1", type: "cloture" }),
  // @ts-expect-error a field is misspelt
  () => ecrireDocument(baseOperations, { ...cloture, dansComandeId: "commande:2" }),
  // @ts-expect-error a number is asked for
  () => ecrireUneFois({ _id: "balle_fin:1", type: "balle_fin", balleId: "balle:1", ca: "12", pieces: 3 }),
  // @ts-expect-error the id belongs to another type
  () => ecrireActe({ ...cloture, _id: "fusion:commande:1" }),
  // @ts-expect-error no such type
  () => ecrireDocuments([{ _id: "cloturre:1", type: "cloturre", commandeId: "commande:1" }]),
  // @ts-expect-error operations don't go into the catalogue
  () => ecrireDocument(baseCatalogue, cloture),
  // @ts-expect-error nor does the catalogue go among the operations
  () => ecrireDocuments([{ ...client, _id: "modele:1", type: "modele" }]),
  // @ts-expect-error no such means of payment
  (): ADocument<Paiement>["mode"] => "bitcoin",
  // @ts-expect-error documents keep French
  (): ADocument<Remise>["motif"] => traduire("Remise"),
  // @ts-expect-error no such step
  () => etapeRdv({ _id: "rdv:1", debut: rdv.debut }, "confirmee", "utilisateur:1"),
  // @ts-expect-error a change carries every field again
  () => modifierRdv("rdv:1", rdv, { client, debut: rdv.debut }, "utilisateur:1"),
  // @ts-expect-error a change tells what it changes
  () => modifierFiche("bon_modif", { fournisseur: "Dépôt", lignes: [] }, "utilisateur:1"),
  // @ts-expect-error the id is drawn before the first try
  () => creerRdv(rdv, "utilisateur:1"),
  // @ts-expect-error the id was drawn for something else
  () => accorderRemise(remise, tirerId("retour")),
  // @ts-expect-error an instant is no day
  () => decalerJour(new Date().toISOString()),
  // @ts-expect-error a reason stands for nobody
  () => cloturerCommande("commande:1", "Erreur"),
  // @ts-expect-error no such right
  () => aDroit("caissier", "encaisser"),
];
