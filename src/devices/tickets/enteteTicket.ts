import type { LigneTicket } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { montantLigneTicket } from "@/domain/orders/contenuTicket";
import type { BlocTicket } from "./blocTicket";
import { messageTicket, reglagesTicket } from "./reglagesTicket";

export const SEPARATEUR_TICKET: BlocTicket = { t: "separateur" };

/** A list of blocks with holes: what a ticket leaves out stands as a falsy value. */
export const blocsPresents = (...blocs: (BlocTicket | false | "" | 0 | null | undefined)[]): BlocTicket[] =>
  blocs.filter((bloc) => !!bloc);

/** Names the establishment at the head of its tickets. */
export function enteteTicket({ nom, ville, fiscalite, documents }: Reglages): BlocTicket[] {
  const { niu, identifiant, rccm, registre, telephone } = fiscalite;
  const adresse = fiscalite.adresse || ville;
  const immatriculations = [
    niu && traduire("{identifiant} : {numero}", { identifiant, numero: niu }),
    rccm && traduire("{identifiant} : {numero}", { identifiant: registre || "RCCM", numero: rccm }),
  ].filter(Boolean);
  return blocsPresents(
    documents.ticket?.logo !== false && documents.logo && { t: "logo", src: documents.logo },
    { t: "titre", texte: nom.toUpperCase() },
    documents.slogan && { t: "centre", texte: documents.slogan },
    adresse && { t: "centre", texte: adresse },
    telephone && { t: "centre", texte: traduire("Tél. : {telephone}", { telephone }) },
    immatriculations.length > 0 && { t: "petit", texte: immatriculations.join(" · ") },
  );
}

export function piedTicket({ documents, secteur, fiscalite }: Reglages): BlocTicket[] {
  const ticket = reglagesTicket(documents.ticket, secteur);
  const { lien, legende } = ticket.qr ?? {};
  return blocsPresents(
    { t: "message", texte: messageTicket(ticket, jourLocal(maintenantServeur())) },
    lien && { t: "qr", donnees: lien, ...(legende && { legende }) },
    fiscalite.mention && { t: "petit", texte: fiscalite.mention },
  );
}

export function blocArticle(
  ligne: Pick<LigneTicket, "nom" | "qte" | "prix" | "montant">,
  details: readonly string[] = [],
): BlocTicket {
  const prixUnitaire =
    ligne.qte > 1 ? [traduire("{prix} l’unité", { prix: formaterMontant(ligne.prix) })] : [];
  return {
    t: "article",
    qte: String(ligne.qte),
    nom: ligne.nom,
    montant: formaterMontant(montantLigneTicket(ligne)),
    details: [...prixUnitaire, ...details],
  };
}

/** The sign stands before the whole amount, also where the currency does. */
export const montantTicket = (montant: number): string =>
  montant < 0 ? `-${formaterMontant(-montant)}` : formaterMontant(montant);

/** What is taken off: a discount, a refund. */
export const montantDeduit = (montant: number): string => `-${formaterMontant(montant)}`;

/** "2 × Poisson braisé". */
export const qteEtNom = ({ qte, nom }: { qte: number; nom: string }): string => `${qte} × ${nom}`;
