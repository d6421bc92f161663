import type { Jour } from "@/core/data/documents/formes";
import type { Evenement } from "@/core/data/documents/reservations";
import { sommeMontants } from "@/core/data/listes";
import { decalerJour } from "@/core/settings/jours";

export type Echeance = Evenement["echeancier"][number];

const PARTS = [
  { part: 0.3, jours: 0 },
  { part: 0.4, jours: 30 },
  { part: 0.3, jours: 7 },
] as const;

/**
 * A first payment now, another a month before the event, the rest a week before; those whose day has passed join the one
 * before. `pas`: a thousand of the currency, to which they are rounded.
 */
export function proposerEcheancier(total: number, debut: Jour, aujourdhui: Jour, pas: number): Echeance[] {
  if (total <= 0) return [];
  const parts: { date: Jour; part: number }[] = [];
  for (const { part, jours } of PARTS) {
    const voulue = jours ? decalerJour(debut, -jours) : aujourdhui;
    const date = voulue < aujourdhui ? aujourdhui : voulue;
    const derniere = parts.at(-1);
    if (derniere && date <= derniere.date) derniere.part += part;
    else parts.push({ date, part });
  }
  const echeances = parts.map(({ date, part }) => ({
    date,
    montant: Math.round((total * part) / pas) * pas,
  }));
  const derniere = echeances.at(-1) as Echeance;
  derniere.montant = total - sommeMontants(echeances.slice(0, -1));
  // A total below the step would leave a last payment below nothing.
  return derniere.montant > 0 ? echeances : [{ date: aujourdhui, montant: total }];
}

export interface EcheanceSuivie extends Echeance {
  /** Part of it that what was paid covers. */
  regle: number;
  etat: "reglee" | "enRetard" | "partielle" | "aVenir";
}

function etatEcheance({ date, montant }: Echeance, regle: number, aujourdhui: Jour): EcheanceSuivie["etat"] {
  if (regle >= montant) return "reglee";
  if (date < aujourdhui) return "enRetard";
  return regle > 0 ? "partielle" : "aVenir";
}

/** How far what was paid covers the plan, in its order. The plan of a total that has fallen since ends sooner. */
export function etatEcheancier(
  echeancier: readonly Echeance[],
  { paye, reste }: { paye: number; reste: number },
  aujourdhui: Jour,
): readonly EcheanceSuivie[] {
  let aCouvrir = paye + reste;
  let disponible = paye;
  return echeancier.flatMap(({ date, montant: prevu }) => {
    const montant = Math.min(prevu, aCouvrir);
    if (montant <= 0) return [];
    const regle = Math.min(montant, Math.max(0, disponible));
    aCouvrir -= montant;
    disponible -= regle;
    return { date, montant, regle, etat: etatEcheance({ date, montant }, regle, aujourdhui) };
  });
}

/** The next one to be paid, with what is still due on it. */
export function prochaineEcheance(
  echeances: readonly EcheanceSuivie[],
): (EcheanceSuivie & { du: number }) | undefined {
  const premiere = echeances.find(({ etat }) => etat !== "reglee");
  return premiere && { ...premiere, du: premiere.montant - premiere.regle };
}
