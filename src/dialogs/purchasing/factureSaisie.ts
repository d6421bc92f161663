import { voitCouts } from "@/core/access/roles";
import type { Jour, JourSaisi } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourCourant } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { decalerJour } from "@/core/settings/jours";
import { ficheNommee } from "@/domain/catalogue/nomFournisseur";
import {
  compteDe,
  comptesFournisseurs,
  type FactureDuFournisseur,
  factureNumerotee,
} from "@/domain/purchasing/comptesFournisseurs";
import {
  livraisonsAFacturer,
  type ReceptionRapprochee,
  referenceLivraison,
  registreReceptions,
} from "@/domain/purchasing/receptions";

/** What the form of a supplier's invoice holds. */
export interface FactureSaisie {
  fournisseur: string;
  numero: string;
  montant: number;
  date: Jour;
  /** Empty when it is paid at once. */
  echeance: JourSaisi;
  /** The delivery that it bills, or empty. */
  receptionId: string;
  /** The invoice, entered before, that bills this delivery too; empty for a new one. */
  comprise: string;
}

/** From the delay that the supplier's record gives. */
export function echeanceDe(fournisseur: string, date: JourSaisi): JourSaisi {
  const delai = ficheNommee(donneesLocales.getState().fournisseurs, fournisseur)?.delaiPaiement;
  return delai && date ? decalerJour(date, delai) : "";
}

const registre = () => registreReceptions(donneesLocales.getState(), jourCourant());

export const livraisonsDe = (fournisseur: string): ReceptionRapprochee[] =>
  livraisonsAFacturer(registre(), fournisseur);

/** What a delivery that was just received, or waits for its invoice, says of it. */
export function facturer(receptionId: string | undefined) {
  const livraison = registre().find(({ mouvement }) => mouvement._id === receptionId);
  const couts = voitCouts(sessionUtilisateur.getState().utilisateur?.role);
  const { valeur = 0, mouvement } = livraison ?? {};
  return {
    receptionId: receptionId ?? "",
    montant: couts ? Math.max(0, valeur + (mouvement?.consigne ?? 0)) : 0,
    numero: (livraison && referenceLivraison(livraison)) ?? "",
  };
}

/** Another delivery brings its own amount and number, but for what was typed. */
export function changerLivraison(
  { receptionId, montant, numero }: Pick<FactureSaisie, "receptionId" | "montant" | "numero">,
  choisie: string | undefined,
) {
  const avant = facturer(receptionId);
  const livraison = facturer(choisie);
  return {
    ...livraison,
    ...(montant !== avant.montant && { montant }),
    ...(numero !== avant.numero && { numero }),
  };
}

export const refusFacture = ({ fournisseur, montant, date, echeance, comprise }: FactureSaisie) =>
  comprise
    ? {}
    : {
        fournisseur: !fournisseur.trim() && traduire("Indiquez le fournisseur."),
        montant: !montant && traduire("Indiquez le montant."),
        date: date ? undefined : traduire("Indiquez la date de la facture."),
        echeance: echeance !== "" && echeance < date && traduire("L’échéance vient avant la facture."),
      };

const FACTURES_PROPOSEES = 12;

/** The latest invoices of a supplier: one of them may bill another delivery too. */
export const facturesRecentes = (fournisseur: string): readonly FactureDuFournisseur[] =>
  (compteDe(comptesFournisseurs(donneesLocales.getState(), jourCourant()), fournisseur)?.factures ?? [])
    .slice(-FACTURES_PROPOSEES)
    .reverse();

/** Nothing takes an invoice back: the same one isn't entered twice without a word. */
export function reservesFacture({ fournisseur, numero, comprise }: FactureSaisie) {
  if (comprise) return {};
  const comptes = comptesFournisseurs(donneesLocales.getState(), jourCourant());
  const deja = factureNumerotee(compteDe(comptes, fournisseur), numero);
  return {
    numero:
      deja &&
      traduire("Cette facture est déjà saisie : {montant}.", { montant: montantDansPhrase(deja.montant) }),
  };
}
