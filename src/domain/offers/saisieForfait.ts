import type { Forfait, Produit, Validite } from "@/core/data/documents/catalogue";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { presetValidite, seancesForfait, VALIDITES_FORFAIT } from "./forfaits";

/** A package as its form holds it. */
export interface SaisieForfait {
  nom: string;
  prix: number;
  formule: Forfait["formule"];
  /** Sessions of each service, in the order in which they were ticked. */
  prestations: readonly { produitId: string; seances: number | undefined }[];
  /** To take among all of them. */
  seances: number | undefined;
  /** A usual length, or `autre`. */
  preset: string;
  nombre: number | undefined;
  unite: Validite["unite"];
}

const SEANCES_MAX = { prestation: 100, choix: 200 } as const;
const PRESTATIONS_MAX = 30;

export const saisieDeForfait = (forfait?: Forfait): SaisieForfait => ({
  nom: forfait?.nom ?? "",
  prix: forfait?.prix ?? 0,
  formule: forfait?.formule ?? "seances",
  prestations: (forfait?.prestations ?? []).map(({ produitId, seances = 1 }) => ({ produitId, seances })),
  seances: forfait?.seances ?? 10,
  preset: presetValidite(forfait?.validite),
  nombre: forfait?.validite?.nombre ?? 2,
  unite: forfait?.validite?.unite ?? "mois",
});

const validiteSaisie = ({ preset, nombre = 0, unite }: SaisieForfait): Validite | undefined =>
  preset === "autre" ? { nombre, unite } : VALIDITES_FORFAIT.find(({ id }) => id === preset)?.validite;

/** What is sent: a field that was emptied isn't there. The package stays on sale or off it. */
export const forfaitSaisi = (saisie: SaisieForfait, _id?: string) => {
  const { nom, prix, formule, prestations, seances } = saisie;
  const validite = validiteSaisie(saisie);
  return {
    _id,
    nom: nom.trim(),
    prix,
    formule,
    prestations: prestations.map((prestation) =>
      formule === "seances" ? prestation : { produitId: prestation.produitId },
    ),
    ...(formule === "choix" && { seances }),
    ...(validite && { validite }),
  };
};

const entre = (nombre: number | undefined, max: number): boolean =>
  nombre !== undefined && nombre >= 1 && nombre <= max;

/** What is wrong, by field. */
export function refusForfait(saisie: SaisieForfait): { [Champ in keyof SaisieForfait]?: string | false } {
  const { nom, prix, formule, prestations, seances, preset, nombre } = saisie;
  const parSeances = formule === "seances";
  return {
    nom: !nom.trim() && traduire("Indiquez un nom."),
    prix: !(prix > 0) && traduire("Indiquez le prix."),
    seances:
      !parSeances &&
      !entre(seances, SEANCES_MAX.choix) &&
      traduire("Indiquez un nombre de {min} à {max}.", { min: 1, max: SEANCES_MAX.choix }),
    prestations:
      prestations.length < 1 || prestations.length > PRESTATIONS_MAX
        ? traduire("Un forfait compte de 1 à 30 prestations.")
        : parSeances &&
          prestations.some((prestation) => !entre(prestation.seances, SEANCES_MAX.prestation)) &&
          traduire("Indiquez de 1 à {max} séances pour chaque prestation.", { max: SEANCES_MAX.prestation }),
    nombre:
      preset === "autre" &&
      !entre(nombre, 999) &&
      traduire("Indiquez un nombre de {min} à {max}.", { min: 1, max: 999 }),
  };
}

/** What the package comes to; nothing before its price and its sessions are known. */
export function chiffresForfait(
  { prix, formule, prestations, seances }: SaisieForfait,
  produits: readonly Produit[],
): { total: number; valeurSeance: number; carte: number } | undefined {
  const total = seancesForfait({ formule, prestations, seances });
  if (!(total > 0 && prix > 0)) return undefined;
  const parId = indexerParId(produits);
  const carte =
    formule === "seances"
      ? sommeDe(prestations, (p) => (parId.get(p.produitId)?.prix ?? 0) * (p.seances ?? 0))
      : 0;
  return { total, valeurSeance: Math.round(prix / total), carte };
}

/** What a package can hold, in the order of the list: the services, then the other articles. */
export function prestationsProposees(
  produits: readonly Produit[],
  retenues: readonly { produitId: string }[],
): Produit[] {
  const tenues = new Set(retenues.map(({ produitId }) => produitId));
  const proposes = produits.filter(({ _id, actif }) => actif || tenues.has(_id));
  return [...proposes.filter(({ duree }) => duree), ...proposes.filter(({ duree }) => !duree)];
}
