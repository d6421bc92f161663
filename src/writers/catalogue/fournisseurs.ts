/*
 * Cleans what was typed about a supplier and hands it to `enregistrerFiche`, with its author and
 * the message for a name that is already in use.
 */
import type { Fournisseur } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { enregistrerFiche } from "./enregistrement";
import type { Fiche } from "./produits";

const LONGUEURS = { contact: 60, adresse: 120, email: 80, niu: 30, paiement: 160 } as const;

/** Optional details, trimmed and cut; an emptied one is undefined, so that it leaves the stored record. */
export function champsFacultatifsFournisseur(fiche: Partial<Record<keyof typeof LONGUEURS, string>>) {
  return Object.fromEntries(
    Object.entries(LONGUEURS).map(([champ, longueur]) => [
      champ,
      fiche[champ as keyof typeof LONGUEURS]?.trim().slice(0, longueur) || undefined,
    ]),
  ) as Partial<Record<keyof typeof LONGUEURS, string>>;
}

export function enregistrerFournisseurLocal(
  fiche: Omit<Fiche<Fournisseur>, "actif"> & { actif?: boolean },
  parId: string,
) {
  // The optional fields are spread after `fiche`, so that their trimmed versions replace the typed
  // ones. A phone number keeps its digits and plus signs: "+237 6 99" becomes "+237699".
  return enregistrerFiche<Fournisseur>(
    "fournisseur",
    {
      ...fiche,
      telephone: fiche.telephone.replace(/[^\d+]/g, ""),
      delaiPaiement: fiche.delaiPaiement ?? undefined,
      ...champsFacultatifsFournisseur(fiche),
    },
    parId,
    (nom) => traduire("Le fournisseur « {nom} » existe déjà.", { nom }),
  );
}
