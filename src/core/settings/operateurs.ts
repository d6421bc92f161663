import type { ModePaiement, Operateur } from "@/core/data/documents/commun";

export const LIBELLES_OPERATEURS: Readonly<Record<Operateur, string>> = {
  mtn: "MTN MoMo",
  orange: "Orange Money",
  mpesa: "M-Pesa",
  mcx: "Multicaixa Express",
};

/** Mode under which what an operator brings is cashed. */
export const MODE_PAR_OPERATEUR: Readonly<Record<Operateur, ModePaiement>> = {
  mtn: "momo",
  orange: "momo",
  mpesa: "momo",
  mcx: "carte",
};

export const operateursPays = (pays: string): Operateur[] =>
  pays === "MZ" ? ["mpesa"] : pays === "AO" ? ["mcx"] : ["mtn", "orange"];

export const operateursMomoPays = (pays: string): ("mtn" | "orange")[] =>
  operateursPays(pays).filter((operateur) => operateur === "mtn" || operateur === "orange");

/** Operator of an international number. Cameroon's are told by the two digits after 2376. */
export function operateurDuNumero(numero: string): Operateur | null {
  if (/^2588[45]\d{7}$/.test(numero)) return "mpesa";
  if (/^2449\d{8}$/.test(numero)) return "mcx";
  const tranche = Number(/^2376(\d\d)/.exec(numero)?.[1] ?? Number.NaN);
  if ((tranche >= 50 && tranche <= 54) || (tranche >= 70 && tranche <= 84)) return "mtn";
  if (tranche === 40 || (tranche >= 55 && tranche <= 59) || tranche >= 85) return "orange";
  return null;
}

/** Mozambican wallets that no payment request can reach. */
export function autreOperateurMz(numero: string): "e-Mola" | "mKesh" | null {
  if (/^2588[67]\d{7}$/.test(numero)) return "e-Mola";
  return /^2588[23]\d{7}$/.test(numero) ? "mKesh" : null;
}
