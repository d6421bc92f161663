/*
 * Shapes the requests for promotions, packages and suppliers, then hands them to
 * `enregistrerFiche`, which finds the stored record, refuses a duplicate name and builds the
 * decision. The fields set here are passed even when empty, as undefined, and that removes them
 * from a stored record. A request must therefore carry the whole record, not just what changed.
 */
import type { Forfait, Fournisseur, Promotion } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { fournisseurExiste, refusNomFournisseur } from "../nomFournisseur";
import {
  choisir,
  enregistrerFiche,
  type Fiche,
  nomDemande,
  RefusGestion,
  type Regle,
  supprimerFiche,
} from "./regle";

/**
 * The days are copied before sorting, so the request stays untouched, and compared as numbers: 5,
 * 1, 3 becomes 1, 3, 5. A blank date or time bound becomes undefined.
 */
export const enregistrerPromotion: Regle<Fiche<Promotion>, { id: string }> = (catalogue, demande, contexte) =>
  enregistrerFiche<Promotion>(
    {
      type: "promotion",
      fiches: catalogue.promotions,
      doublon: (nom) => traduire("La promotion « {nom} » existe déjà.", { nom }),
    },
    demande,
    {
      nom: nomDemande(demande),
      ...choisir(demande, ["remise", "categories", "produits"]),
      jours: [...(demande.jours ?? [])].sort((a, b) => a - b),
      debut: demande.debut || undefined,
      fin: demande.fin || undefined,
      du: demande.du || undefined,
      au: demande.au || undefined,
    },
    contexte,
  );

export const supprimerPromotion = supprimerFiche("promotions");

export const enregistrerForfait: Regle<Fiche<Forfait>, { id: string }> = (catalogue, demande, contexte) => {
  // Decides where session counts live: on each service, or once on the package. With "seances", a
  // service asking for 5 keeps its 5 and the package total is dropped; otherwise the 5 is dropped
  // and the total is kept.
  const parSeances = demande.formule === "seances";
  return enregistrerFiche<Forfait>(
    {
      type: "forfait",
      fiches: catalogue.forfaits,
      doublon: (nom) => traduire("Le forfait « {nom} » existe déjà.", { nom }),
    },
    demande,
    {
      nom: nomDemande(demande),
      ...choisir(demande, ["prix", "formule"]),
      prestations: (demande.prestations ?? []).map(({ produitId, seances }) =>
        parSeances ? { produitId, seances } : { produitId },
      ),
      seances: parSeances ? undefined : demande.seances,
      validite: demande.validite || undefined,
    },
    contexte,
  );
};

export const supprimerForfait = supprimerFiche("forfaits");

/**
 * Longest text kept for each field, and also the list of fields that are read: a key added here is
 * saved as well. Trimming comes before cutting, so outer spaces don't use up the length.
 */
const LONGUEURS_FOURNISSEUR = { contact: 60, adresse: 120, email: 80, niu: 30, paiement: 160 } as const;

type DetailFournisseur = keyof typeof LONGUEURS_FOURNISSEUR;

/** Optional details, trimmed and cut; an emptied one is undefined, so that it leaves the record. */
const champsFacultatifsFournisseur = (
  fiche: Partial<Record<DetailFournisseur, string | null>>,
): Partial<Record<DetailFournisseur, string>> =>
  Object.fromEntries(
    Object.entries(LONGUEURS_FOURNISSEUR).map(([champ, longueur]) => [
      champ,
      fiche[champ as DetailFournisseur]?.trim().slice(0, longueur) || undefined,
    ]),
  );

export const enregistrerFournisseur: Regle<Fiche<Fournisseur>, { id: string }> = (
  catalogue,
  demande,
  contexte,
) => {
  const nom = nomDemande(demande);
  // This check runs before the one in `enregistrerFiche`, on the same trimmed name, so its refusal
  // is the one shown when both would apply.
  const refus = refusNomFournisseur(catalogue.fournisseurs, nom, demande._id);
  if (refus) throw new RefusGestion(refus);
  // The phone number keeps only digits and plus signs, so "+1 (23) 45" is stored as "+12345". A
  // missing delay becomes 0, while a missing `delaiPaiement` stays undefined and leaves the
  // record.
  return enregistrerFiche<Fournisseur>(
    { type: "fournisseur", fiches: catalogue.fournisseurs, doublon: fournisseurExiste },
    demande,
    {
      nom,
      telephone: (demande.telephone ?? "").replace(/[^\d+]/g, ""),
      delai: demande.delai ?? 0,
      note: demande.note ?? "",
      delaiPaiement: demande.delaiPaiement,
      ...champsFacultatifsFournisseur(demande),
    },
    contexte,
  );
};
