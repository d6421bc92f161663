/*
 * Writes proformas, their steps and deliveries through the shared record helpers, which get the
 * journal action and its text along with the fields. Ids of creations come from the caller.
 */
import type { IdDe } from "@/core/data/documents/commun";
import type { EtapeProforma, Livraison, Proforma } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { type Champs, creerFiche, etapeRepetee, modifierFiche } from "../fiches";

export function creerProforma(
  champs: Champs<Proforma>,
  parId: string,
  id: IdDe<"proforma">,
): Promise<Proforma> {
  const detail = `${champs.numero} · ${champs.client.nom}`;
  return creerFiche("proforma", champs, parId, "proforma.creation", detail, id);
}

export function modifierProforma(proformaId: string, champs: Champs<Proforma, "numero">, parId: string) {
  return modifierFiche("proforma_modif", { ...champs, proformaId }, parId);
}

export async function etapeProforma(
  proformaId: string,
  etape: EtapeProforma["etape"],
  parId: string,
  champs: Pick<EtapeProforma, "commandeId">,
  cle: string,
) {
  // A passage to "vente" adds no journal entry here; another step is journaled under its own name,
  // as `proforma.${etape}`.
  const recit = etape === "vente" ? [] : [entree(parId, `proforma.${etape}`, proformaId)];
  await etapeRepetee("proforma_etape", proformaId, etape, { ...champs, proformaId }, parId, cle, ...recit);
}

export function creerLivraison(
  { parId, ...champs }: Champs<Livraison> & { parId: string },
  id: IdDe<"livraison">,
): Promise<Livraison> {
  // The company name wins over the person's. With no client, or both names empty, the label is the
  // number alone, without the separator.
  const client = champs.client && (champs.client.entreprise || champs.client.nom);
  const detail = client ? `${champs.numero} · ${client}` : champs.numero;
  return creerFiche("livraison", champs, parId, "livraison.creation", detail, id);
}
