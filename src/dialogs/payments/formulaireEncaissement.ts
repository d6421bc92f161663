import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { EtatAddition, SaisieEncaissement } from "@/domain/orders/calculEncaissement";
import type { Issue, PartAssureur } from "./enregistrerEncaissement";
import { type FormulairePaiement, idDeMode } from "./formulairePaiement";

/** What the cashier chooses and types to take the payment of a bill. */
export interface FormulaireEncaissement extends FormulairePaiement, Omit<SaisieEncaissement, "especes"> {
  /** Field that the numeric pad types into. */
  cible: "remis" | "montant";
  /** The customer's. */
  banque: string;
  clientArdoise?: string;
  clientFidele?: string;
  intervenantId?: string;
  assureur?: PartAssureur;
}

/** The pad types into that field from now on. */
export const viser =
  (cible: FormulaireEncaissement["cible"]) =>
  (formulaire: FormulaireEncaissement): FormulaireEncaissement =>
    formulaire.cible === cible ? formulaire : { ...formulaire, cible };

/** The form of a bill as it opens, from that of any payment. */
export const formulaireInitial = (
  paiement: FormulairePaiement,
  clients: Pick<FormulaireEncaissement, "clientArdoise" | "clientFidele">,
): FormulaireEncaissement => ({
  ...paiement,
  ...clients,
  facon: "montant",
  quantites: {},
  personnes: 2,
  partsReglees: 0,
  cible: "remis",
  banque: "",
});

/** What an insurer takes on of a bill, `taux` in percent. */
export const partPriseEnCharge = (base: number, taux: number): number => Math.round((base * taux) / 100);

/** Most that this payment may take: an insurer owes no more than its part, whatever remains. */
export const maximumEncaisse = (reste: number, assureur?: Pick<PartAssureur, "base" | "taux">): number =>
  assureur ? Math.min(partPriseEnCharge(assureur.base, assureur.taux), reste) : reste;

/** What changes of the form once the bill itself has: what remains is proposed, or the insurer's part of it. */
export function apresChangement(
  { assureur }: Pick<FormulaireEncaissement, "assureur">,
  { net, reste }: Pick<EtatAddition, "net" | "reste">,
): Partial<FormulaireEncaissement> {
  const part = assureur && { ...assureur, base: net };
  return {
    montant: maximumEncaisse(reste, part),
    quantites: {},
    ...(part && { assureur: part }),
  };
}

/** What changes of the form once a part of the bill is paid: the rest is proposed. */
export function apresPartiel(
  { facon, partsReglees }: FormulaireEncaissement,
  { etat, reste, paiement }: Pick<Issue, "etat" | "reste" | "paiement">,
  moyens: readonly MoyenPaiement[],
): Partial<FormulaireEncaissement> {
  const moyenId = idDeMode(moyens, "especes");
  if (etat === "assureur") return { montant: reste, assureur: undefined, clientArdoise: undefined, moyenId };
  return {
    montant: reste,
    quantites: {},
    remis: undefined,
    cible: "remis",
    reference: "",
    banque: "",
    operateur: undefined,
    partsReglees: partsReglees + (facon === "personnes" ? 1 : 0),
    // The rest of a bill that a deposit or a card paid in part must not land on the client's tab unasked.
    ...(paiement.prepaye && { moyenId }),
  };
}
