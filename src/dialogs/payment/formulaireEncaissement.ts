import type { Ressource } from "@/core/data/documents/catalogue";
import type { ModePaiement } from "@/core/data/documents/commun";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { indexerParId } from "@/core/data/listes";
import { MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { MODE_PAR_OPERATEUR } from "@/core/settings/telephones";
import type { EtatAddition, SaisieEncaissement } from "@/domain/orders/calculEncaissement";
import type { ConfigMomo, DemandeMomo } from "./demandeMomo";
import type { Issue, PartAssureur } from "./enregistrerEncaissement";

/** What the cashier chooses and types to take a payment. */
export interface Formulaire extends Omit<SaisieEncaissement, "especes"> {
  moyenId: string;
  /** Field that the numeric pad types into. */
  cible: "remis" | "montant";
  reference: string;
  banque: string;
  /** Phone that received a transfer. */
  operateur?: "mtn" | "orange";
  voie: "demande" | "reference";
  clientArdoise?: string;
  clientFidele?: string;
  intervenantId?: string;
  assureur?: PartAssureur;
}

/** The means of that id, else one that stands for the mode of that name. */
export const moyenChoisi = (moyens: readonly MoyenPaiement[], id: string): MoyenPaiement =>
  moyens.find((moyen) => moyen.id === id) ??
  (estMode(id)
    ? { id, mode: id, actif: true }
    : (moyens[0] ?? { id: "especes", mode: "especes", actif: true }));

const estMode = (id: string): id is ModePaiement => (MODES_PAIEMENT as readonly string[]).includes(id);

export const estMoyenADemande = ({ id, mode, operateur }: MoyenPaiement): boolean =>
  operateur === "mcx" || (mode === "momo" && (id === "momo" || !!operateur));

/** Whether the server can ask the customer's phone for money through this means. */
export const demandePossible = (
  { mode, operateur }: Pick<MoyenPaiement, "mode" | "operateur">,
  { actif, operateurs }: ConfigMomo,
): boolean =>
  actif &&
  (operateurs?.some((relie) => (operateur ? relie === operateur : MODE_PAR_OPERATEUR[relie] === mode)) ??
    true);

/** Staff named on the lines of a bill. */
export function intervenantsDe({ lignes }: EtatAddition, ressources: readonly Ressource[]): Ressource[] {
  const ids = new Set(lignes.flatMap(({ intervenantId }) => intervenantId ?? []));
  return [...ids].flatMap((id) => indexerParId(ressources).get(id) ?? []);
}

export const idDeMode = (moyens: readonly MoyenPaiement[], mode: ModePaiement): string =>
  moyens.find((moyen) => moyen.mode === mode)?.id ?? mode;

interface Depart {
  montant: number;
  /** A request to the customer's phone that a reload had interrupted. */
  demande?: DemandeMomo;
  clientArdoise?: string;
  clientFidele?: string;
}

/** The form as it opens: cash, for the amount that is proposed. */
export const formulaireInitial = (
  moyens: readonly MoyenPaiement[],
  { montant, demande, clientArdoise, clientFidele }: Depart,
): Formulaire => ({
  facon: "montant",
  moyenId: demande
    ? (moyens.find(({ operateur }) => operateur === demande.operateur)?.id ??
      idDeMode(moyens, MODE_PAR_OPERATEUR[demande.operateur]))
    : "especes",
  montant: String(montant),
  remis: "",
  pourboire: "",
  quantites: {},
  personnes: 2,
  partsReglees: 0,
  cible: "remis",
  reference: "",
  banque: "",
  voie: "demande",
  clientArdoise,
  clientFidele,
});

/** What an insurer takes on of a bill, `taux` in percent. */
export const partPriseEnCharge = (base: number, taux: number): number => Math.round((base * taux) / 100);

/** What changes of the form once the bill itself has: what remains is proposed, or the insurer's part of it. */
export function apresChangement(
  { assureur }: Pick<Formulaire, "assureur">,
  { net, reste }: Pick<EtatAddition, "net" | "reste">,
): Partial<Formulaire> {
  const montant = assureur ? Math.min(partPriseEnCharge(net, assureur.taux), reste) : reste;
  return {
    montant: String(montant),
    quantites: {},
    ...(assureur && { assureur: { ...assureur, base: net } }),
  };
}

/** What changes of the form once a part of the bill is paid: the rest is proposed. */
export function apresPartiel(
  { facon, partsReglees }: Formulaire,
  { etat, reste, paiement }: Pick<Issue, "etat" | "reste" | "paiement">,
  moyens: readonly MoyenPaiement[],
): Partial<Formulaire> {
  const montant = String(reste);
  const moyenId = idDeMode(moyens, "especes");
  if (etat === "assureur") return { montant, assureur: undefined, clientArdoise: undefined, moyenId };
  return {
    montant,
    quantites: {},
    remis: "",
    cible: "remis",
    reference: "",
    banque: "",
    operateur: undefined,
    partsReglees: partsReglees + (facon === "personnes" ? 1 : 0),
    // The rest of a bill that a deposit or a card paid in part must not land on the client's tab unasked.
    ...(paiement.prepaye && { moyenId }),
  };
}
