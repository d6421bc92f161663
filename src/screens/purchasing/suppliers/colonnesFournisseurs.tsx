/*
 * Defines the columns of the supplier table, each reading a SuiviFournisseur row. Columns that
 * depend on nothing else are constants, while the others are built on call because the last
 * delivery is told relative to a given instant. Cells produce what is displayed and tri returns
 * the raw value behind it, so sorting does not work on formatted text.
 */
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { ilYA } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { formaterTelephone } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { texteDelaiLivraison } from "@/domain/purchasing/ficheFournisseur";
import type { SuiviFournisseur } from "@/domain/purchasing/suiviFournisseurs";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";

/**
 * Uses || and not ??, so a contact left as blank text also gives way to the number of articles
 * supplied.
 */
const Identite = ({ fournisseur: { nom, contact, actif }, articles }: SuiviFournisseur) => (
  <IdentiteLigne
    image={<AvatarTeinte nom={nom} taille="sm" />}
    nom={nom}
    marques={!actif && <Pastille>{traduire("Inactif")}</Pastille>}
    detail={contact || traduirePluriel(articles.length, "{n} article fourni", "{n} articles fournis")}
  />
);

/**
 * Added only for users who may see costs, as it shows what is owed.
 */
const SOLDE: Colonne<SuiviFournisseur> = {
  cle: "solde",
  titre: traduire("Solde"),
  // Blank without an account, at zero and for an advance; the overdue badge can appear only
  // beneath a positive balance.
  cellule: ({ compte }) =>
    compte &&
    compte.du > 0 && (
      <span className="flex flex-col items-end gap-1 py-1">
        <Montant valeur={compte.du} />
        {compte.enRetard > 0 && (
          <Pastille ton="danger">
            {traduire("échu {montant}", { montant: formaterMontant(compte.enRetard) })}
          </Pastille>
        )}
      </span>
    ),
  // Follows the cell: an advance of -2000 and a missing account both count as 0, so rows that look
  // blank sort together.
  tri: ({ compte }) => Math.max(0, compte?.du ?? 0),
  droite: true,
  largeur: 9,
  carte: "valeur",
};

/**
 * Has no tri, unlike the other columns here.
 */
const CONTACT: Colonne<SuiviFournisseur> = {
  cle: "contact",
  titre: traduire("Contact"),
  // One of the two is enough to fill the cell; with neither it stays blank.
  cellule: ({ fournisseur: { telephone, email } }) =>
    (telephone || email) && (
      <span className="block py-1 wrap-anywhere">
        {formaterTelephone(telephone)}
        {email && <span className="block text-xs text-encre-3">{email}</span>}
      </span>
    ),
  largeur: 13,
  carte: "sousTitre",
};

interface Contexte {
  /** What the last delivery is told from. */
  maintenant: number;
  /**
   * Whether the balance column is added at the end.
   */
  couts: boolean;
  /** Whether any of them has a phone or an e-mail. */
  joignables: boolean;
}

/**
 * Optional columns are spread in as arrays of one or none, which keeps their place in the order
 * without leaving holes in the list. Callers should memoise the result, since each call creates a
 * new array.
 */
export const colonnesFournisseurs = ({
  maintenant,
  couts,
  joignables,
}: Contexte): readonly Colonne<SuiviFournisseur>[] => [
  {
    cle: "nom",
    titre: traduire("Fournisseur"),
    cellule: (suivi) => <Identite {...suivi} />,
    tri: ({ fournisseur }) => fournisseur.nom,
  },
  ...(joignables ? [CONTACT] : []),
  {
    cle: "conditions",
    titre: traduire("Conditions"),
    // A payment delay of 0 and one left unset both read as cash.
    cellule: ({ fournisseur }) => (
      <span className="block py-1">
        {texteDelaiLivraison(fournisseur)}
        <span className="block text-xs text-encre-3">
          {fournisseur.delaiPaiement
            ? traduire("Paiement {n} j", { n: fournisseur.delaiPaiement })
            : traduire("Comptant")}
        </span>
      </span>
    ),
    // Sorts on the delivery delay alone; the payment delay shown beneath it has no influence.
    tri: ({ fournisseur }) => fournisseur.delai,
    largeur: 11,
    carte: "absente",
  },
  {
    cle: "livraison",
    titre: traduire("Dernière livraison"),
    // Takes the first reception as the latest, as the supplier's sheet does. A supplier never
    // delivered has none, and the cell stays blank.
    cellule: ({ receptions: [derniere] }) => derniere && ilYA(derniere.mouvement.creeLe, maintenant),
    // Returns the creation date rather than the relative wording, whose alphabetical order would
    // not follow time.
    tri: ({ receptions: [derniere] }) => derniere?.mouvement.creeLe,
    largeur: 11,
  },
  {
    cle: "bons",
    titre: traduire("Bons en cours"),
    // Lateness changes both colour and text: two orders with a delay give a danger badge that
    // counts 2 and adds the late mention, while without a delay the badge keeps the info tone.
    cellule: ({ enCours, retard }) =>
      enCours.length > 0 && (
        <Pastille point ton={retard ? "danger" : "info"}>
          {joindre(
            traduirePluriel(enCours.length, "{n} bon en cours", "{n} bons en cours"),
            retard && traduire("en retard"),
          )}
        </Pastille>
      ),
    // Only the number of open orders counts here, so late suppliers are not brought to the top.
    tri: ({ enCours }) => enCours.length,
    largeur: 13,
  },
  ...(couts ? [SOLDE] : []),
];
