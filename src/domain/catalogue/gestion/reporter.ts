import { identiques } from "@/core/data/identiques";

type Groupe = Record<string, unknown>;

const estGroupe = (valeur: unknown): valeur is Groupe =>
  typeof valeur === "object" && valeur !== null && !Array.isArray(valeur);

function fusionner(actuel: Groupe, depart: Groupe, voulu: Groupe): Groupe {
  const resultat = { ...actuel };
  for (const champ of new Set([...Object.keys(depart), ...Object.keys(voulu)])) {
    const [avant, apres, ici] = [depart[champ], voulu[champ], actuel[champ]];
    if (identiques(avant, apres)) continue;
    if (estGroupe(avant) && estGroupe(apres) && estGroupe(ici))
      resultat[champ] = fusionner(ici, avant, apres);
    else if (apres === undefined) delete resultat[champ];
    else resultat[champ] = apres;
  }
  return resultat;
}

/**
 * Lays what a form changed, from what it showed when it opened to what it holds now, over a group of settings as it
 * stands by then. What was changed elsewhere meanwhile stays.
 */
export const reporter =
  <G extends object>(depart: G, voulu: G) =>
  (actuel: G): G =>
    fusionner(actuel as Groupe, depart as Groupe, voulu as Groupe) as G;
