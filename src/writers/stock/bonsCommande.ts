/*
 * Records a purchase order and what happens to it as separate documents. Creation makes a draft; a
 * change, a sending and a closing each get a document that points back through bonId, so the first
 * one is not rewritten here. Creations and changes take a new id at each call, while sending and
 * closing derive theirs from the order's id, which holds them to one per order. The journal line
 * follows once the document is written.
 */
import { baseOperations } from "@/core/data/bases";
import type { ADocument } from "@/core/data/documents/commun";
import type { Bon, ClotureBon, EnvoiBon, ModifBon } from "@/core/data/documents/stock";
import { ecrireDocument, horodatage, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { ecrireUneFois, sansVides } from "../ecriture";

export type ChampsBonCommande = Pick<
  Bon,
  "fournisseurId" | "fournisseur" | "telephone" | "lignes" | "livraison" | "note"
>;

/** `BC-<yymmdd>-<4 characters>`: not a sequence, so that two devices never wait for each other. */
export function numeroBonCommande(): string {
  // Characters 2 to 9 of a stamp that begins 2027-03-01 are 27-03-01, which gives 270301 without
  // the hyphens.
  const jour = horodatage().slice(2, 10).replaceAll("-", "");
  return `BC-${jour}-${nouvelId().replaceAll("-", "").slice(0, 4).toUpperCase()}`;
}

/**
 * Keeps two decimals: 3.14159 becomes 314.159, then 314, then 3.14. A missing cost stays undefined
 * instead of turning into NaN.
 */
const arrondirCout = (cout: number | undefined) =>
  cout === undefined ? undefined : Math.round(cout * 100) / 100;

function champsStockes({
  fournisseurId,
  fournisseur,
  telephone,
  lignes,
  livraison,
  note,
}: ChampsBonCommande) {
  // Empty ids, phone numbers and deliveries become undefined, and so does a note made of spaces
  // alone, since it is trimmed before the test.
  return sansVides({
    fournisseurId: fournisseurId || undefined,
    fournisseur,
    telephone: telephone || undefined,
    lignes: lignes.map((ligne) => sansVides({ ...ligne, cout: arrondirCout(ligne.cout) })),
    livraison: livraison || undefined,
    note: note?.trim() || undefined,
  });
}

export async function creerBonCommande(champs: ChampsBonCommande, parId: string) {
  const bon: ADocument<Bon> = {
    ...champsStockes(champs),
    _id: `bon:${nouvelId()}`,
    type: "bon",
    numero: numeroBonCommande(),
    brouillon: true,
    parId,
  };
  await ecrireDocument(baseOperations, bon);
  await journaliserApres(parId, "stock.commande", `${bon.numero} · ${bon.fournisseur}`);
  return { id: bon._id, numero: bon.numero };
}

type RefBon = Pick<Bon, "_id" | "numero">;

export async function modifierBonCommande(bon: RefBon, champs: ChampsBonCommande, parId: string) {
  const document: ADocument<ModifBon> = {
    ...champsStockes(champs),
    _id: `bon_modif:${nouvelId()}`,
    type: "bon_modif",
    bonId: bon._id,
    parId,
  };
  await ecrireDocument(baseOperations, document);
  await journaliserApres(parId, "stock.commande_modifiee", `${bon.numero} · ${champs.fournisseur}`);
}

/** The first channel stays. */
export async function marquerBonEnvoye(bon: RefBon, canal: EnvoiBon["canal"], parId: string) {
  const nouveau = await ecrireUneFois<EnvoiBon>({
    _id: `bon_envoi:${bon._id}`,
    type: "bon_envoi",
    bonId: bon._id,
    canal,
    parId,
  });
  // A second sending has the same id even through another channel, so it writes nothing new and
  // leaves no second journal line.
  if (nouveau) await journaliserApres(parId, "stock.commande_envoyee", bon.numero);
}

export async function cloturerBonCommande(bon: RefBon, motif: ClotureBon["motif"], parId: string) {
  const nouveau = await ecrireUneFois<ClotureBon>({
    _id: `bon_cloture:${bon._id}`,
    type: "bon_cloture",
    bonId: bon._id,
    motif,
    parId,
  });
  // Unlike a repeated sending, a repeated closing is refused aloud: the second motive may
  // contradict the recorded one. Throwing here also keeps it out of the journal.
  if (!nouveau) throw new Error(traduire("Ce bon est déjà clôturé."));
  await journaliserApres(
    parId,
    motif === "annule" ? "stock.commande_annulee" : "stock.commande_soldee",
    bon.numero,
  );
}
