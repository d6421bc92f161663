/*
 * Records what happens at a till: a session opened or closed, cash moved, returns, and the Z
 * report. An `entree…` function words the audit entry of each act, and a writer hands it over
 * together with the document. Ids come from the caller, or are derived from the session or the
 * report number, so that a repeated act meets its own earlier document. Cash that goes with
 * another act is prepared first, then written in the same call as that act.
 */
import type { Audit, Fermeture, MouvementCaisse, RapportZ } from "@/core/data/documents/caisse";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne, Jour } from "@/core/data/documents/formes";
import type { Retour } from "@/core/data/documents/ventes";
import { ecrireDocuments, entree, estConflit, nomAppareil, type Operation } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { couper } from "@/core/settings/textes";
import { repartirSoldes } from "@/domain/payments/canaux";
import { type ChiffresZ, idRapportZ } from "@/domain/till/rapportZ";
import { dejaEcrits, ecrireActe, ecrireFait, lireOperation, retrouverActe, sansVides } from "../ecriture";
import type { Champs } from "../fiches";
import { prochainNumeroAvoir } from "../orders/numeros";

type Soldes = Record<string, number>;

export function entreeOuvertureCaisse(caissierId: IdPersonne, fondInitial: number, soldes: Soldes) {
  // Adds one part per balance, with its key in capitals; an empty `soldes` leaves the opening
  // float alone in the entry.
  const comptes = Object.entries(soldes).map(
    ([cle, montant]) => `${cle.toUpperCase()} : ${formaterMontant(montant)}`,
  );
  const detail = [`Fond : ${formaterMontant(fondInitial)}`, ...comptes].join(" · ");
  return entree(caissierId, "caisse.ouverture", detail);
}

export async function ouvrirSession(
  caissierId: IdPersonne,
  fondInitial: number,
  soldes: Soldes,
  id: IdDe<"session">,
) {
  await ecrireActe(
    { _id: id, type: "session", caissierId, fondInitial, ...repartirSoldes(soldes) },
    entreeOuvertureCaisse(caissierId, fondInitial, soldes),
  );
}

export const entreeFermetureCaisse = (parId: IdPersonne, especesComptees: number) =>
  entree(parId, "caisse.fermeture", `Espèces comptées : ${formaterMontant(especesComptees)}`);

interface Comptage {
  sessionId: string;
  especesComptees: number;
  note?: string;
  soldes?: Soldes;
  encaisse?: Pick<Fermeture, "momo" | "recus">;
  /**
   * When two devices count the same session out of touch, the count with the larger value stands;
   * between equal values, the first one does.
   */
  connus?: number;
}

export async function fermerSession(
  { sessionId, especesComptees, note = "", soldes = {}, encaisse = {}, connus }: Comptage,
  parId: IdPersonne,
) {
  // The split made for the opening serves here too, so its two results are renamed: in this
  // document they are the balances at the end, not at the start.
  const { momoDepart: momoSoldes, soldesDepart: soldesFin } = repartirSoldes(soldes);
  // The id is built from the session, so two devices that close the same session write to the same
  // document id. A note made only of blanks becomes undefined after the trim, not an empty string.
  const document: ADocument<Fermeture> = sansVides({
    _id: `fermeture:${sessionId}`,
    type: "fermeture",
    sessionId,
    especesComptees,
    parId,
    note: couper(note.trim(), 500) || undefined,
    momo: encaisse.momo,
    recus: encaisse.recus,
    momoSoldes,
    soldesFin,
    connus,
  });
  // A conflict that `ecrireFait` rejects with goes straight to the caller, unlike in
  // `enregistrerRapportZ`.
  await ecrireFait(document, entreeFermetureCaisse(parId, especesComptees));
}

/** The open drawer that cash leaves or enters, by whom, and who allowed it. */
export interface Tiroir {
  sessionId: string;
  parId: IdPersonne;
  valideParId: IdPersonne;
}

export type ChampsMouvementCaisse = Champs<MouvementCaisse, keyof Tiroir> & Tiroir;

/** The approver is kept only when it is somebody else. */
const documentMouvementCaisse = (
  mouvement: ChampsMouvementCaisse,
  id: IdDe<"mouvement_caisse">,
): ADocument<MouvementCaisse> => {
  const valideParId = mouvement.valideParId !== mouvement.parId ? mouvement.valideParId : undefined;
  // `valideParId` has to come after the spread, or the value in `mouvement` would win over the one
  // worked out above.
  return sansVides({ ...mouvement, _id: id, type: "mouvement_caisse", valideParId });
};

/**
 * The direction is part of the kind of entry: a `sens` of "sortie" is journalled as
 * "caisse.sortie".
 */
export const entreeMouvementCaisse = ({
  parId,
  sens,
  montant,
  motif,
}: Pick<ChampsMouvementCaisse, "parId" | "sens" | "montant" | "motif">) =>
  entree(parId, `caisse.${sens}`, `${formaterMontant(montant)} · ${motif}`);

/** Cash that moves with something else, to be written together with it. */
export const preparerEspeces = (mouvement: ChampsMouvementCaisse, id: IdDe<"mouvement_caisse">) =>
  ({
    documents: [documentMouvementCaisse(mouvement, id)],
    recit: [entreeMouvementCaisse(mouvement)],
  }) as const;

/** An act and the cash that it moves, if any, in one write: neither is ever recorded without the other. */
export async function ecrireAvecEspeces(
  acte: ADocument<Operation>,
  especes: ReturnType<typeof preparerEspeces> | undefined,
  ...recit: readonly ADocument<Audit>[]
): Promise<Operation[]> {
  const documents = [acte, ...(especes?.documents ?? [])] as const;
  // An earlier try was found: the empty array tells the caller that this call wrote nothing.
  if (await retrouverActe(documents)) return [];
  return ecrireDocuments(documents, ...(especes?.recit ?? []), ...recit);
}

export const mouvementCaisse = (
  mouvement: ChampsMouvementCaisse,
  id: IdDe<"mouvement_caisse">,
): Promise<MouvementCaisse> =>
  ecrireActe(documentMouvementCaisse(mouvement, id), entreeMouvementCaisse(mouvement));

/** What a till pays once, as a request or a salary, from which it has its id. Another payment of it is a conflict. */
export const mouvementCaisseUnique = (
  mouvement: ChampsMouvementCaisse,
  id: IdDe<"mouvement_caisse">,
): Promise<MouvementCaisse> =>
  ecrireFait(documentMouvementCaisse(mouvement, id), entreeMouvementCaisse(mouvement));

export type ChampsRetour = Champs<Retour, "numero" | "valideParId"> & {
  parId: IdPersonne;
  valideParId?: IdPersonne;
};

export const entreeRetour = ({
  numero,
  ticketNumero,
  montant,
  motif,
  parId,
}: ChampsRetour & { numero: string }) =>
  entree(parId, "retour", [numero, ticketNumero, formaterMontant(montant), motif].join(" · "));

/** What one return gives back to several, in one write. */
export async function enregistrerRetours(
  retours: readonly (ChampsRetour & { _id: IdDe<"retour"> })[],
  numeros: readonly string[],
): Promise<Retour[]> {
  const documents = retours.map((retour) => {
    const valideParId = retour.valideParId !== retour.parId ? retour.valideParId : undefined;
    // The number stays empty until the search for an earlier try is over; it is filled in on these
    // same objects further down.
    return sansVides({ ...retour, valideParId, type: "retour" as const, numero: "" });
  });
  const [premier, ...autres] = documents;
  // Taking the first one apart proves to the type checker that the list isn't empty; with no
  // returns the search is skipped.
  if (premier) await retrouverActe([premier, ...autres]);
  const deja = await dejaEcrits<Retour>(retours.map(({ _id }) => _id));
  // One return found is enough to stop: they are written together below, so a second try gives
  // back what is stored and asks for no new number.
  if (deja.length) return deja;
  // Each number is awaited before the next is asked for, and all are set before the write, because
  // `entreeRetour` reads them from these documents.
  for (const document of documents) document.numero = await prochainNumeroAvoir(numeros);
  return (await ecrireDocuments(documents, ...documents.map(entreeRetour))) as Retour[];
}

export const entreeRapportZ = ({ numero, ventes }: Pick<ChiffresZ, "numero" | "ventes">, parId: IdPersonne) =>
  entree(parId, "rapport_z", `Z ${numero} · ${formaterMontant(ventes.ttc)}`);

/** A second try finds what the first one recorded; a number that another report took is refused as a conflict. */
export async function enregistrerRapportZ(
  chiffres: ChiffresZ,
  jour: Jour,
  parId: IdPersonne,
): Promise<RapportZ> {
  // The id depends on the number alone, so two different reports with the same number collide
  // instead of standing side by side.
  const rapport = { ...chiffres, _id: idRapportZ(chiffres.numero), type: "rapport_z", jour, parId } as const;
  return ecrireFait(rapport, entreeRapportZ(chiffres, parId)).catch(async (erreur) => {
    if (!estConflit(erreur)) throw erreur;
    const deja = await lireOperation<RapportZ>(rapport._id);
    // The stored report is this one only if it comes from this device and includes the same items.
    // The lists are compared as joined text, so their order counts: "paiement:1,paiement:2" isn't
    // "paiement:2,paiement:1".
    if (deja?.appareil === nomAppareil() && `${deja.inclus}` === `${rapport.inclus}`) return deja;
    const refus = traduire("Le rapport Z n° {numero} existe déjà : rechargez la page.", {
      numero: chiffres.numero,
    });
    // The new error carries status 409, so it can still be told from other failures once the
    // message is translated.
    throw Object.assign(new Error(refus), { status: 409 });
  });
}
