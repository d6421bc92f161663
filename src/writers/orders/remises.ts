import type { Audit } from "@/core/data/documents/caisse";
import { type ADocument, cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Ligne, Remise } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { enFrancais } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { RemiseLot } from "@/domain/offers/promosLot";
import { libelleRemisePromo } from "@/domain/offers/promotions";
import type { PartRemise } from "@/domain/orders/prixPayes";
import { ecrireActe } from "../ecriture";

interface RemiseAccordee extends PartRemise {
  commandeId: string;
  /** All orders of the bill, when it is for them too. */
  commandes?: readonly string[];
  motif: TexteStocke;
  parId: IdPersonne;
  valideParId: IdPersonne;
  /** Points that it was given for. */
  fidelite?: Remise["fidelite"];
}

export const entreeRemise = ({
  montant,
  motif,
  parId,
  fidelite,
}: Omit<RemiseAccordee, "commandeId" | "valideParId">) =>
  entree(parId, fidelite ? "fidelite.utilisation" : "remise", `${formaterMontant(montant)} — ${motif}`);

/** A discount ready to be written, by itself or with the order that it is for. */
export function preparerRemise(
  {
    commandeId,
    commandes = [commandeId],
    montant,
    taux,
    lignes,
    motif,
    parId,
    valideParId,
    fidelite,
  }: RemiseAccordee,
  _id: IdDe<"remise">,
): { remise: ADocument<Remise>; recit: ADocument<Audit> } {
  return {
    remise: {
      _id,
      type: "remise",
      commandeId,
      montant,
      ...(taux && { taux }),
      ...(lignes && { lignes }),
      ...(!lignes && { commandes: [...commandes] }),
      motif,
      parId,
      valideParId,
      ...(fidelite && { fidelite }),
    },
    recit: entreeRemise({ montant, motif, parId, fidelite }),
  };
}

/** A deposit that was kept pays what is owed after all, and stays kept beyond it. */
export const deduireAcompte = (
  { _id, commandeId, nom, ...ligne }: Ligne,
  du: number,
  auteur: Pick<RemiseAccordee, "parId" | "valideParId">,
) =>
  preparerRemise(
    { commandeId, montant: Math.min(montantLigne(ligne), du), lignes: [_id], motif: nom, ...auteur },
    `remise:${cleId(commandeId)}:${cleId(_id)}`,
  );

export async function accorderRemise(...champs: Parameters<typeof preparerRemise>) {
  const { remise, recit } = preparerRemise(...champs);
  await ecrireActe(remise, recit);
}

/**
 * Multi-buy discounts of a bill that is being closed. A promotion edited while the bill was open gives two offers of
 * the same promotion: the first keeps the plain id, a further one names its quantity and price.
 */
export function preparerRemisesLot(
  commandeId: string,
  remises: readonly RemiseLot[],
  parId: IdPersonne,
): ADocument<Remise>[] {
  const vues = new Set<string>();
  return remises.flatMap(({ promotion, montant, lots, lignes, suite }) => {
    if (montant <= 0) return [];
    const { quantite, prix } = promotion.remise;
    const offre = suite || vues.has(promotion._id) ? `:${quantite}-${prix}` : "";
    vues.add(promotion._id);
    return {
      _id: `remise:lot:${commandeId}:${promotion._id}${offre}`,
      type: "remise",
      commandeId,
      montant,
      motif: `${promotion.nom} · ${libelleRemisePromo(promotion.remise, formaterMontant)}`,
      parId,
      valideParId: parId,
      lot: { promotionId: promotion._id, nom: promotion.nom, lots, lignes },
    };
  });
}

interface SeancePrise {
  commandeId: string;
  forfait: { venteId: string; numero: string; valeurSeance: number };
  lignes: readonly { ligneId: string; qte: number; montant: number }[];
  parId: IdPersonne;
}

/** Sessions of a sold package that pay lines of an order. */
export async function seanceForfait({ commandeId, forfait, lignes, parId }: SeancePrise, id: IdDe<"remise">) {
  const { venteId, numero, valeurSeance } = forfait;
  await ecrireActe(
    {
      _id: id,
      type: "remise",
      commandeId,
      montant: sommeDe(lignes, (ligne) => ligne.montant),
      motif: enFrancais("Forfait {numeros}", { numeros: numero }),
      parId,
      valideParId: parId,
      forfait: {
        venteId,
        numero,
        lignes: lignes.map(({ ligneId, qte }) => ({ ligneId, qte, valeur: valeurSeance })),
      },
    },
    entree(parId, "forfait.seance", `${numero} · ${sommeDe(lignes, (l) => l.qte)}`),
  );
}
