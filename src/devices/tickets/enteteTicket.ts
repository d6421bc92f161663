/*
 * Makes the blocks that tickets have in common from the settings of the establishment and the
 * lines sold: head, foot, article rows, and the writing of signs, quantities and names. It returns
 * `BlocTicket` values and leaves their layout to the printers. Optional settings pass as falsy
 * values to `blocsPresents`, which drops them, so a missing slogan or phone number needs no branch
 * of its own.
 */
import type { LigneTicket } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import {
  quantiteAuPrix,
  quantiteEtNom,
  quantiteMesuree,
  type RangeeVendue,
} from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { montantLigneTicket } from "@/domain/orders/contenuTicket";
import { type BlocTicket, blocCentre, blocLigne, blocPetit, blocsPresents, blocTitre } from "./blocTicket";
import { messageTicket, reglagesTicket } from "./reglagesTicket";

/** Names the establishment at the head of its tickets. */
export function enteteTicket({ nom, ville, fiscalite, documents }: Reglages): BlocTicket[] {
  const { niu, identifiant, rccm, registre, telephone } = fiscalite;
  // An empty address counts as missing, hence `||`: with `??` it would hide the town.
  const adresse = fiscalite.adresse || ville;
  // The register has a fallback label, "RCCM"; `identifiant` is used as the settings give it.
  const immatriculations = [
    niu && traduire("{identifiant} : {numero}", { identifiant, numero: niu }),
    rccm && traduire("{identifiant} : {numero}", { identifiant: registre || "RCCM", numero: rccm }),
  ].filter(Boolean);
  // The logo is on by default: only an explicit `false` hides it, so missing ticket settings or an
  // unset `logo` still show it.
  return blocsPresents(
    documents.ticket?.logo !== false && documents.logo && { t: "logo", src: documents.logo },
    nom && blocTitre(nom.toUpperCase()),
    documents.slogan && blocCentre(documents.slogan),
    adresse && blocCentre(adresse),
    telephone && blocCentre(traduire("Tél. : {telephone}", { telephone })),
    immatriculations.length > 0 && blocPetit(immatriculations.join(" · ")),
  );
}

export function piedTicket({ documents, secteur, fiscalite }: Reglages): BlocTicket[] {
  const ticket = reglagesTicket(documents.ticket, secteur);
  // The empty object keeps the destructuring from throwing when no `qr` is set; `lien` is then
  // undefined and the code is left out.
  const { lien, legende } = ticket.qr ?? {};
  // The message block is an object, hence truthy, so it stays in the list whatever its text. It is
  // picked for the local day of the server clock.
  return blocsPresents(
    { t: "message", texte: messageTicket(ticket, jourLocal(maintenantServeur())) },
    lien && { t: "qr", donnees: lien, ...(legende && { legende }) },
    fiscalite.mention && blocPetit(fiscalite.mention),
  );
}

/**
 * Gives one of two shapes. A measured line has no `qte`: its quantity and price form the first
 * detail. A counted line carries `qte` and adds the unit price only above 1, so 3 pieces show it
 * and 1 does not. In both, the caller's details come last.
 */
export function blocArticle(
  ligne: RangeeVendue & Pick<LigneTicket, "montant">,
  details: readonly string[] = [],
): BlocTicket {
  // Taken from the whole line, before the split, so both shapes show the same amount.
  const montant = formaterMontant(montantLigneTicket(ligne));
  const mesuree = quantiteMesuree(ligne);
  if (mesuree)
    return {
      t: "article",
      nom: mesuree.nom,
      montant,
      details: [quantiteAuPrix(mesuree.quantite, formaterMontant(mesuree.prix)), ...details],
    };
  const prixUnitaire =
    ligne.qte > 1 ? [traduire("{prix} l’unité", { prix: formaterMontant(ligne.prix) })] : [];
  // `qte` is a string here, rounded by `quantiteTicket` so that a sum such as 0.1 + 0.2 does not
  // print its stray decimals.
  return {
    t: "article",
    qte: quantiteTicket(ligne.qte),
    nom: ligne.nom,
    montant,
    details: [...prixUnitaire, ...details],
  };
}

/** Below 0, the sign stands before the whole amount. */
export const montantTicket = (montant: number): string =>
  montant < 0 ? montantDeduit(-montant) : formaterMontant(montant);

/** What is taken off: a discount, a refund. */
export const montantDeduit = (montant: number): string => `-${formaterMontant(montant)}`;

/** Sums of decimals don't come out exact. */
export const quantiteTicket = (qte: number): string => String(arrondiQuantite(qte));

/** "2 × Poisson braisé". */
export const qteEtNom = ({ qte, nom }: { qte: number; nom: string }): string =>
  `${quantiteTicket(qte)} × ${nom}`;

/** What was sold, one line each, on papers that give no detail. */
export const blocArticles = (lignes: readonly RangeeVendue[]): BlocTicket[] =>
  lignes.map((ligne) => blocLigne(quantiteEtNom(ligne), formaterMontant(montantLigne(ligne))));

/**
 * A missing telephone is passed on as it is and never reaches the formatter.
 */
export const nomEtTelephone = ({ client, telephone }: { client: string; telephone?: string }): string =>
  joindre(client, telephone && formaterTelephone(telephone));
