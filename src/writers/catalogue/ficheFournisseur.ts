import { donneesLocales } from "@/core/data/donneesLocales";
import { ficheNommee } from "@/domain/catalogue/nomFournisseur";
import { sansVides } from "../ecriture";

/** With the record of its supplier, so that the document follows them through a change of name. */
export const avecFiche = <D extends { fournisseur?: string; fournisseurId?: string }>(document: D): D => {
  const fiche = ficheNommee(donneesLocales.getState().fournisseurs, document.fournisseur);
  return sansVides({ ...document, fournisseurId: fiche?._id });
};
