/*
 * Turns the stored settings of printed documents into flat form values and back, and builds a
 * sample quote and a sample invoice from given settings. The form is filled from two parts of the
 * settings, `documents` and `fiscalite`, and comes back in two parts as well: presentationSaisie
 * gives the first and mentionsChangees the second. A caller therefore has two results to store.
 * The samples share their lines and client and go through the same models as their kind of
 * document.
 */
import type { ReglagesDocuments } from "@/core/data/documents/parametres";
import type { Ticket } from "@/core/data/documents/ventes";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { facteurDevise } from "@/core/settings/devises";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { sansNuls } from "@/domain/catalogue/gestion/regle";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { emailValide } from "@/domain/customers/ficheClient";
import { valableJusquau } from "@/domain/documents/devis";
import { VALIDITE_DEVIS } from "@/domain/documents/devisSaisi";
import { brandingDocument, type DocumentA4, type MarqueDocument } from "@/domain/documents/documentA4";
import { modeleDevis } from "@/domain/documents/modeleDevis";
import { modeleFacture } from "@/domain/documents/modeleFacture";
import { partTva } from "@/domain/orders/contenuTicket";
import type { Erreurs } from "@/ui/forms/formulaire";

/**
 * The value type and the loop of presentationSaisie both come from this list. A name added here
 * must also be returned by valeursPresentation, or its return type no longer holds.
 */
const TEXTES = [
  "slogan",
  "email",
  "siteWeb",
  "banque",
  "mtn",
  "orange",
  "conditions",
  "remerciement",
] as const;
const IMAGES = ["logo", "signature", "cachet"] as const;
/** What every paper says of the establishment, tickets too. */
const MENTIONS = ["adresse", "telephone", "niu", "rccm"] as const;
type Mentions = Record<(typeof MENTIONS)[number], string>;

/**
 * A text that isn't set is "" here, while an image that isn't set stays undefined.
 */
export type ValeursPresentation = Pick<MarqueDocument, "modele" | "couleur"> &
  Record<(typeof TEXTES)[number], string> &
  Record<(typeof IMAGES)[number], string | undefined> &
  Mentions;

export function valeursPresentation({
  documents,
  fiscalite,
}: Pick<Reglages, "documents" | "fiscalite">): ValeursPresentation {
  const { adresse = "", telephone = "", niu, rccm } = fiscalite;
  // The settings may hold no model, so model and colour are read through brandingDocument instead
  // of straight from `documents`. The colour is then put in capitals below: "#157a53" is held as
  // "#157A53".
  const { modele, couleur } = brandingDocument(documents);
  const { slogan = "", email = "", siteWeb = "", banque = "", mtn = "", orange = "" } = documents;
  const { conditions = "", remerciement = "", logo, signature, cachet } = documents;
  return {
    modele,
    couleur: couleur.toUpperCase(),
    slogan,
    email,
    siteWeb,
    banque,
    mtn,
    orange,
    conditions,
    remerciement,
    logo,
    signature,
    cachet,
    adresse,
    telephone,
    niu,
    rccm,
  };
}

/**
 * The address is trimmed as it will be on storing, so spaces around it are no error. A valid one
 * gives false, which stands for no message.
 */
export const verifierPresentation = ({ email }: ValeursPresentation): Erreurs<ValeursPresentation> => ({
  email: !emailValide(email.trim()) && traduire("Adresse e-mail invalide."),
});

/** What the settings store: nothing for what was left empty. */
export function presentationSaisie(valeurs: ValeursPresentation): ReglagesDocuments {
  const { modele, couleur, logo, signature, cachet } = valeurs;
  // A text made of spaces trims to "", then becomes undefined, so that it counts as absent and not
  // as an empty text.
  const textes = TEXTES.map((nom) => [nom, valeurs[nom].trim() || undefined]);
  return sansNuls({ modele, couleur, logo, signature, cachet, ...Object.fromEntries(textes) });
}

/**
 * Capitals and trimming give each number one spelling: " m012 " and "M012" come out the same.
 */
export const mentionsSaisies = ({ adresse, telephone, niu, rccm }: ValeursPresentation): Mentions => ({
  adresse: adresse.trim(),
  telephone: telephone.trim(),
  niu: niu.trim().toUpperCase(),
  rccm: rccm.trim().toUpperCase(),
});

/** Those that the form changed; nothing when it left them all. */
export function mentionsChangees(avant: ValeursPresentation, apres: ValeursPresentation) {
  // Both sides are normalised before they are compared, so a stored value that differs by outer
  // spaces alone isn't reported as changed.
  const [depart, voulues] = [mentionsSaisies(avant), mentionsSaisies(apres)];
  const changees = MENTIONS.filter((nom) => depart[nom] !== voulues[nom]);
  // An emptied mention stays in the result as "", unlike the texts of presentationSaisie, so the
  // caller learns that it was cleared. With no change the result is undefined and not {}, which
  // lets a caller test it directly.
  return changees.length
    ? (Object.fromEntries(changees.map((nom) => [nom, voulues[nom]])) as Partial<Mentions>)
    : undefined;
}

const CLIENT_EXEMPLE = {
  nom: "Awa Ndiaye",
  entreprise: traduire("Bâti Plus SARL"),
  adresse: traduire("Centre-ville"),
};

/**
 * Prices are multiplied by the factor of the currency: with a factor of 100, the price of 25,000
 * is held as 2,500,000.
 */
const lignesExemple = (unite: number) => [
  { nom: traduire("Article ou prestation"), qte: 4, prix: 25_000 * unite },
  { nom: traduire("Livraison"), qte: 1, prix: 10_000 * unite },
];

/**
 * The sample has no discount, so `brut` and `net` are one total. Its end of validity is worked out
 * from `creeLe` in the establishment's time zone.
 */
export function devisExemple(reglages: Reglages, creeLe: string, vendeur: string): DocumentA4 {
  const lignes = lignesExemple(facteurDevise(reglages.monnaie));
  const total = sommeDe(lignes, montantLigne);
  return modeleDevis({
    emetteur: reglages,
    devis: {
      numero: "PF-0001",
      creeLe,
      valideJusquau: valableJusquau(creeLe, VALIDITE_DEVIS, reglages.fuseau),
      client: CLIENT_EXEMPLE,
      objet: traduire("Exemple de devis"),
      lignes,
      brut: total,
      net: total,
    },
    vendeur,
  });
}

/** An invoice that is partly paid, so that it shows all that the settings put on one. */
export function factureExemple(reglages: Reglages, creeLe: string): DocumentA4 {
  // The same factor scales the lines and the payment below, so the share that is paid stays the
  // same whatever the currency.
  const unite = facteurDevise(reglages.monnaie);
  const lignes = lignesExemple(unite);
  const net = sommeDe(lignes, montantLigne);
  // When `tva` is falsy the spread below adds nothing, and the ticket has no `tva` key at all.
  const { tva, taux } = reglages.fiscalite;
  const ticket: Ticket = {
    _id: "ticket:demo",
    type: "ticket",
    creeLe,
    numero: "DEMO-000001",
    commandeId: "",
    commandes: [],
    table: "",
    serveur: "",
    caissierId: "",
    lignes,
    brut: net,
    remise: 0,
    net,
    ...(tva && { tva: { taux, ...partTva(net, taux) } }),
    paiements: [{ mode: "especes", montant: 50_000 * unite }],
  };
  return modeleFacture({ emetteur: reglages, ticket, client: CLIENT_EXEMPLE });
}
