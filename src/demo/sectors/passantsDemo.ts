import type { Chronique } from "../chronique";
import { tirerParmi } from "../generateurAleatoire";
import { cleDe } from "../metier";

/** People who leave their number and come back now and then, without an account. */
const PASSANTS = [
  "Abdoulaye Sow",
  "Arlette Bikié",
  "Blaise Ondoa",
  "Cécile Mvogo",
  "Désiré Nganou",
  "Élodie Kamdem",
  "Fabrice Mbarga",
  "Georgette Essono",
  "Hamadou Bello",
  "Ingrid Tchuente",
  "Jacques Ekambi",
  "Josiane Mballa",
  "Kadidja Moussa",
  "Lionel Fotso",
  "Marlyse Ndzié",
  "Nestor Biloa",
  "Ornella Nguimfack",
  "Pascal Essiane",
  "Rosine Ewané",
  "Samuel Tchoumba",
  "Solange Meyong",
  "Thomas Eboumbou",
  "Victorine Ngassa",
  "Zacharie Oumarou",
];

export function inscrirePassants(chronique: Chronique): void {
  const [premier] = chronique.catalogue.metier.clients;
  const indicatif = premier?.telephone?.slice(0, -3) ?? "";
  for (const [i, nom] of PASSANTS.entries())
    chronique.inscrireClient(cleDe(nom), chronique.instant(50 - i, 700), {
      nom,
      telephone: indicatif + String(701 + i),
    });
}

/** Key of somebody whose name is known; `attitres` of them, in parts of one, are the trade's own clients. */
export function clientConnu({ tirer, catalogue }: Chronique, attitres = 0.5): string {
  const siens = catalogue.metier.clients.filter(({ assureur }) => !assureur);
  return tirer() < attitres ? tirerParmi(tirer, siens).cle : cleDe(tirerParmi(tirer, PASSANTS));
}
