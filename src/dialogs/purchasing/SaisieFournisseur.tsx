import type { ComponentProps } from "react";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { memoriserListes } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { cleNom } from "@/core/settings/textes";
import { ficheNommee } from "@/domain/catalogue/nomFournisseur";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";

/** The suppliers in use, and every name without a record on a delivery or an invoice. */
const propositionsFournisseurs = memoriserListes(({ fournisseurs, mouvements, facturesFournisseurs }) => {
  const noms = new Map<string, string>();
  for (const { actif, nom } of fournisseurs) if (actif) noms.set(cleNom(nom), nom);
  const tapes = new Set<string>();
  for (const { fournisseur, fournisseurId } of [...mouvements, ...facturesFournisseurs])
    if (fournisseur && !fournisseurId) tapes.add(fournisseur.trim());
  for (const nom of tapes) {
    const cle = cleNom(nom);
    if (cle && !noms.has(cle) && !ficheNommee(fournisseurs, nom)) noms.set(cle, nom);
  }
  return [...noms.values()].sort(comparerFrancais).map((libelle) => ({ id: libelle, libelle }));
});

/** Who the goods come from: deliveries keep the name, since many are bought from somebody without a record. */
export const SaisieFournisseur = (
  proprietes: Pick<ComponentProps<typeof SaisieProposee>, "valeur" | "onChange">,
) => (
  <SaisieProposee
    {...proprietes}
    propositions={propositionsFournisseurs(useListes())}
    maxLength={60}
    placeholder={traduire("Ex. : grossiste, dépôt du quartier…")}
  />
);
