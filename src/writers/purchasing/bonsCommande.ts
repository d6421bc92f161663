/*
 * Writes purchase orders to suppliers and what happens to them. The order is created as a draft;
 * its corrections, its sending and its closing are separate documents that point to it by `bonId`.
 * Creation and correction both pass through `champsStockes`, so that the fields entered take the
 * same form in each. Sending and closing take their id from the order, which limits each to one
 * per order.
 */
import { type ADocument, cleId, type IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { BonCommande, ClotureBonCommande, EnvoiBonCommande } from "@/core/data/documents/stock";
import { ecrireDocuments, entree, horodatage, nouvelId, tirerId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { coutStocke } from "@/domain/purchasing/lignesAchat";
import { ecrireUneFois, essaiPrecedent, lireOperation, refuserReprise, sansVides } from "../ecriture";
import { modifierFiche } from "../fiches";
import { type DemandesCommandees, liensDemandes } from "./demandesAchat";

export type ChampsBonCommande = Pick<
  BonCommande,
  "fournisseurId" | "fournisseur" | "telephone" | "lignes" | "livraison" | "note"
>;

/** `BC-<yymmdd>-<4 characters>`: not a sequence, so that two devices never wait for each other. */
function numeroBonCommande(): string {
  // From a timestamp starting with 2027-03-12, the slice keeps `27-03-12`, which becomes `270312`.
  const jour = horodatage().slice(2, 10).replaceAll("-", "");
  // The dashes go before the cut, so that none takes the place of one of the four characters. The
  // number is there to be read; the document is found by its id.
  return `BC-${jour}-${nouvelId().replaceAll("-", "").slice(0, 4).toUpperCase()}`;
}

function champsStockes({
  fournisseurId,
  fournisseur,
  telephone,
  lignes,
  livraison,
  note,
}: ChampsBonCommande) {
  // Blank fields become `undefined` so that `sansVides` can leave them out, a note of only spaces
  // included. A cost that is absent or 0 passes as it is; any other is converted with its
  // quantity.
  return sansVides({
    fournisseurId: fournisseurId || undefined,
    fournisseur,
    telephone: telephone || undefined,
    lignes: lignes.map(({ articleId, quantite, cout }) =>
      sansVides({ articleId, quantite, cout: cout && coutStocke(cout, quantite) }),
    ),
    livraison: livraison || undefined,
    note: note?.trim() || undefined,
  });
}

export const entreeBonCommande = (
  { numero, fournisseur }: Pick<BonCommande, "numero" | "fournisseur">,
  parId: IdPersonne,
) => entree(parId, "stock.commande", joindre(numero, fournisseur));

/** A draft, with the requests that it answers: one write, which a second try finds, and corrects. */
export async function creerBonCommande(
  champs: ChampsBonCommande,
  parId: IdPersonne,
  id: IdDe<"bon">,
  demandes?: DemandesCommandees,
): Promise<{ id: string; numero: string }> {
  // The number is left out because it is drawn at random: a second try would never match the first
  // if it were compared.
  const saisi = { ...champsStockes(champs), _id: id, type: "bon", brouillon: true, parId } as const;
  const deja = await lireOperation<BonCommande>(id);
  if (deja) {
    // An identical second try writes nothing and gets the first number back. If the fields
    // changed, `refuserReprise` is called before the correction is written, so that a refusal
    // leaves nothing behind.
    if (!essaiPrecedent(saisi as ADocument<BonCommande>, deja)) {
      refuserReprise(cleId(id), deja);
      await modifierBonCommande(deja, champs, parId, tirerId("bon_modif"));
    }
    return { id, numero: deja.numero };
  }
  const numero = numeroBonCommande();
  const bon = { ...saisi, numero };
  const liens = demandes ? await liensDemandes(demandes, id, parId) : [];
  await ecrireDocuments([bon, ...liens], entreeBonCommande(bon, parId));
  return { id, numero };
}

type RefBon = Pick<BonCommande, "_id" | "numero">;

export async function modifierBonCommande(
  { _id: bonId, numero }: RefBon,
  champs: ChampsBonCommande,
  parId: IdPersonne,
  id: IdDe<"bon_modif">,
) {
  const recit = entree(parId, "stock.commande_modifiee", `${numero} · ${champs.fournisseur}`);
  await modifierFiche("bon_modif", { ...champsStockes(champs), bonId }, { parId, id }, recit);
}

/** The first channel stays. */
export async function marquerBonEnvoye(bon: RefBon, canal: EnvoiBonCommande["canal"], parId: IdPersonne) {
  // Whether the write was new isn't checked: sending again by another channel passes without an
  // error, unlike a second closing.
  await ecrireUneFois(
    { _id: `bon_envoi:${bon._id}`, type: "bon_envoi", bonId: bon._id, canal, parId },
    entree(parId, "stock.commande_envoyee", bon.numero),
  );
}

export async function cloturerBonCommande(
  bon: RefBon,
  motif: ClotureBonCommande["motif"],
  parId: IdPersonne,
) {
  const action = motif === "annule" ? "stock.commande_annulee" : "stock.commande_soldee";
  // Both motives share one id, so an order already cancelled can't be settled afterwards, nor the
  // reverse. The second closing writes nothing and ends in the error below.
  const nouveau = await ecrireUneFois(
    { _id: `bon_cloture:${bon._id}`, type: "bon_cloture", bonId: bon._id, motif, parId },
    entree(parId, action, bon.numero),
  );
  if (!nouveau) throw new Error(traduire("Ce bon est déjà clôturé."));
}
