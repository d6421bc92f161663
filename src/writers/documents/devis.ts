import { baseOperations } from "@/core/data/bases";
import { cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, DevisInitial, EtapeDevis, Livraison } from "@/core/data/documents/ventes";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { enFrancais } from "@/core/i18n/traduire";
import { type Devis, netDevis } from "@/domain/documents/devis";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { recitModification } from "../ecriture";
import { type Champs, creerFiche, etapeRepetee, modifierFiche } from "../fiches";
import { ouvertureCommande } from "../orders/commandes";
import { entreeLignes, preparerLignes } from "../orders/lignes";
import { preparerRemise } from "../orders/remises";

export const entreeDevis = ({ numero, client }: Pick<DevisInitial, "numero" | "client">, parId: IdPersonne) =>
  entree(parId, "proforma.creation", `${numero} · ${client.nom}`);

export function creerDevis(
  champs: Champs<DevisInitial>,
  parId: IdPersonne,
  id: IdDe<"proforma">,
): Promise<DevisInitial> {
  return creerFiche("proforma", champs, entreeDevis(champs, parId), id);
}

export function modifierDevis(
  { _id: proformaId, numero, net: avant }: Pick<Devis, "_id" | "numero" | "net">,
  champs: Champs<DevisInitial, "numero">,
  parId: IdPersonne,
  id: IdDe<"proforma_modif">,
) {
  const totaux = { avant, apres: netDevis(champs) };
  const recit = entree(parId, "proforma.modification", recitModification(numero, totaux));
  const recits = avant === totaux.apres ? [] : [recit];
  return modifierFiche("proforma_modif", { ...champs, proformaId }, { parId, id }, ...recits);
}

/** What the client has said, or was sent. The sale has its own writer. */
export async function marquerDevis(
  proformaId: string,
  etape: Exclude<EtapeDevis["etape"], "vente">,
  parId: IdPersonne,
  cle: string,
) {
  const recit = entree(parId, `proforma.${etape}`, proformaId);
  await etapeRepetee("proforma_etape", { proformaId, etape, parId }, `${proformaId}:${cle}`, recit);
}

interface VenteDevis {
  devis: Pick<Devis, "_id" | "version" | "numero" | "remise" | "statut">;
  /** Its lines, as they are sold. */
  articles: readonly ArticleCommande[];
  /** Who approves the discount. */
  valideParId: IdPersonne;
  /** Orders that were to sell it and were given up. */
  abandonnees?: readonly string[];
}

/** The order that already sells a quote, whatever it said then. */
async function venteFaite(prefixe: string, abandonnees: readonly string[]): Promise<string | undefined> {
  const { rows } = await baseOperations.allDocs({
    include_docs: true,
    startkey: prefixe,
    endkey: `${prefixe}\ufff0`,
  });
  return rows
    .flatMap(({ doc }) => (doc as unknown as EtapeDevis).commandeId ?? [])
    .find((id) => !abandonnees.includes(id));
}

/**
 * Opens the counter sale of a quote and gives its order. Everything is one write, under ids made from the quote as it
 * stands: a second press, or another device, comes to the same sale. Devices out of touch that sell two versions of it
 * make two sales, and each keeps its quote.
 */
export async function ouvrirVenteDevis(
  { devis, articles, valideParId, abandonnees = [] }: VenteDevis,
  parId: IdPersonne,
): Promise<string> {
  const { _id: proformaId, version, numero, remise, statut } = devis;
  const prefixe = `proforma_etape:${proformaId}:vente` as const;
  const deja = await venteFaite(prefixe, abandonnees);
  if (deja) return deja;

  const cle = [cleId(version), ...(abandonnees.length ? [abandonnees.length] : [])].join("-");
  const commande = { _id: `commande:${cle}`, tableId: TABLE_COMPTOIR } as const;
  const { documents, recit } = ouvertureCommande(
    { tableId: commande.tableId, numero: 1, parId },
    commande._id,
  );
  const accord = remise
    ? preparerRemise(
        {
          commandeId: commande._id,
          montant: remise,
          motif: enFrancais("Remise du devis {numero}", { numero }),
          parId,
          valideParId,
        },
        `remise:${cle}`,
      )
    : undefined;
  const etape = { type: "proforma_etape", proformaId, parId } as const;
  const accepte = statut !== "accepte";
  await ecrireDocuments(
    [
      ...documents,
      ...preparerLignes(commande, articles, { parId, prefixe: `ligne:${cle}` }),
      ...(accord ? [accord.remise] : []),
      ...(accepte
        ? [{ ...etape, _id: `proforma_etape:${proformaId}:accepte:${cle}`, etape: "accepte" } as const]
        : []),
      { ...etape, _id: `${prefixe}:${cle}`, etape: "vente", commandeId: commande._id },
    ],
    ...recit,
    entreeLignes(parId, articles),
    ...(accord ? [accord.recit] : []),
    ...(accepte ? [entree(parId, "proforma.accepte", proformaId)] : []),
  );
  return commande._id;
}

export function entreeLivraison({ numero, client }: Pick<Livraison, "numero" | "client">, parId: IdPersonne) {
  const nom = client && (client.entreprise || client.nom);
  return entree(parId, "livraison.creation", nom ? `${numero} · ${nom}` : numero);
}

export function creerLivraison(
  { parId, ...champs }: Champs<Livraison> & { parId: IdPersonne },
  id: IdDe<"livraison">,
): Promise<Livraison> {
  return creerFiche("livraison", champs, entreeLivraison(champs, parId), id);
}
