/*
 * A supplier's record goes to the form through `valeursFournisseur` and comes back through
 * `ficheFournisseur`, with `refusFournisseur` giving a message, or a falsy value, for the name and
 * the e-mail in between. An empty delay is `undefined` in the form and 0 in the record. The
 * remaining functions word the delivery delay and match a supplier against a search.
 */
import type { Fournisseur } from "@/core/data/documents/catalogue";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { replierAccents, sansAccents } from "@/core/settings/textes";
import { refusNomFournisseur } from "@/domain/catalogue/nomFournisseur";
import { clientCorrespond, emailValide } from "../customers/ficheClient";

/** A supplier as the form holds it. */
export interface FournisseurSaisi
  extends Required<
    Pick<
      Fournisseur,
      "nom" | "niu" | "contact" | "telephone" | "email" | "adresse" | "paiement" | "note" | "actif"
    >
  > {
  /** Days from the order to the delivery, and from the invoice to its payment. */
  delai: number | undefined;
  delaiPaiement: number | undefined;
}

/**
 * A new supplier starts with a delivery delay of one day, while a known one keeps its own, 0
 * included. A payment delay of 0 shows as an empty field, hence `||` and not `??`.
 */
export const valeursFournisseur = (fournisseur?: Fournisseur): FournisseurSaisi => ({
  nom: fournisseur?.nom ?? "",
  niu: fournisseur?.niu ?? "",
  contact: fournisseur?.contact ?? "",
  telephone: fournisseur?.telephone ?? "",
  email: fournisseur?.email ?? "",
  adresse: fournisseur?.adresse ?? "",
  delai: fournisseur ? fournisseur.delai : 1,
  delaiPaiement: fournisseur?.delaiPaiement || undefined,
  paiement: fournisseur?.paiement ?? "",
  note: fournisseur?.note ?? "",
  actif: fournisseur?.actif ?? true,
});

/** `id`: the record that the form changes. */
export const refusFournisseur = (
  { nom, email }: FournisseurSaisi,
  fournisseurs: readonly Fournisseur[],
  id?: string,
) => ({
  nom: nom.trim() ? refusNomFournisseur(fournisseurs, nom, id) : traduire("Indiquez un nom."),
  email: !emailValide(email.trim()) && traduire("Adresse e-mail invalide."),
});

/**
 * The spread comes first so that the cleaned fields replace the typed ones. A delivery delay left
 * empty becomes 0, which then reads as delivery on the same day.
 */
export const ficheFournisseur = (saisi: FournisseurSaisi) => ({
  ...saisi,
  nom: saisi.nom.trim(),
  note: saisi.note.trim(),
  delai: saisi.delai ?? 0,
  delaiPaiement: saisi.delaiPaiement ?? 0,
});

export const texteDelaiLivraison = ({ delai }: Pick<Fournisseur, "delai">): string =>
  delai > 0
    ? traduirePluriel(delai, "Livre en {n} jour", "Livre en {n} jours")
    : traduire("Livre le jour même");

/** A note often tells what they sell. */
export const fournisseurCorrespond = (fournisseur: Fournisseur, recherche: string): boolean =>
  clientCorrespond(fournisseur, recherche) ||
  replierAccents(fournisseur.note ?? "").includes(sansAccents(recherche));
