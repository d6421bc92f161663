/*
 * Records what happens at the till: sessions opened and closed, cash movements, returns and Z
 * reports. The document is written first and the journal after it, as a separate step, so a failed
 * document leaves no entry. Openings, movements and returns accept an id from the caller and are
 * journalled only when the document is new. Closings and Z reports derive their id from the
 * session or the report number.
 */
import { baseOperations } from "@/core/data/bases";
import type { Fermeture, MouvementCaisse, Session } from "@/core/data/documents/caisse";
import type { ADocument } from "@/core/data/documents/commun";
import type { Retour } from "@/core/data/documents/ventes";
import { ecrireDocument, estConflit, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { repartirSoldes } from "@/domain/payments/canaux";
import { type ChiffresZ, idRapportZ } from "@/domain/till/rapportZ";
import { ecrireActe, lireOperation, sansVides } from "../ecriture";
import type { Champs } from "../fiches";
import { prochainNumeroAvoir } from "./numeros";

type Soldes = Record<string, number>;

/**
 * The default id is drawn at each call, so a caller that may have to try again must keep one and
 * pass it, or the retry opens a second session.
 */
export async function ouvrirSession(
  caissierId: string,
  fondInitial: number,
  soldes: Soldes = {},
  id = `session:${nouvelId()}`,
) {
  const { nouveau } = await ecrireActe<Session>({
    _id: id,
    type: "session",
    caissierId,
    fondInitial,
    ...repartirSoldes(soldes),
  });
  if (!nouveau) return;
  const comptes = Object.entries(soldes).map(
    ([cle, montant]) => `${cle.toUpperCase()} : ${formaterMontant(montant)}`,
  );
  await journaliserApres(
    caissierId,
    "caisse.ouverture",
    [`Fond : ${formaterMontant(fondInitial)}`, ...comptes].join(" · "),
  );
}

export async function fermerSession(
  sessionId: string,
  especesComptees: number,
  parId: string,
  note = "",
  soldes: Soldes = {},
  encaisse: Pick<Fermeture, "momo" | "recus"> = {},
) {
  // The same split as at the opening, but the results are stored under other names, because here
  // they are the balances at the end.
  const { momoDepart: momoSoldes, soldesDepart: soldesFin } = repartirSoldes(soldes);
  // One closing for a session, by its id. The note is trimmed and then cut to 500 characters; a
  // blank one becomes `undefined`.
  const document: ADocument<Fermeture> = sansVides({
    _id: `fermeture:${sessionId}`,
    type: "fermeture",
    sessionId,
    especesComptees,
    parId,
    note: note.trim().slice(0, 500) || undefined,
    momo: encaisse.momo,
    recus: encaisse.recus,
    momoSoldes,
    soldesFin,
  });
  // No check for a new document here, unlike the opening: the closing is journalled whenever this
  // write succeeds.
  await ecrireDocument(baseOperations, document);
  await journaliserApres(parId, "caisse.fermeture", `Espèces comptées : ${formaterMontant(especesComptees)}`);
}

export type ChampsMouvementCaisse = Champs<MouvementCaisse, "valideParId"> & { parId: string };

/** The cash movement as it is stored: the approver is kept only when it is somebody else. */
export function documentMouvementCaisse(
  mouvement: ChampsMouvementCaisse,
  valideParId: string,
  id: string,
): ADocument<MouvementCaisse> {
  const approbateur = valideParId !== mouvement.parId ? valideParId : undefined;
  return sansVides({ ...mouvement, _id: id, type: "mouvement_caisse", valideParId: approbateur });
}

/**
 * The direction becomes part of the action: `sortie` is journalled as `caisse.sortie`.
 */
export function journaliserMouvementCaisse({ parId, sens, montant, motif }: ChampsMouvementCaisse) {
  return journaliserApres(parId, `caisse.${sens}`, `${formaterMontant(montant)} · ${motif}`);
}

/** An id derived from a fact (a request, a salary, a deposit) lets its conflict through: the caller has its words. */
export async function mouvementCaisse(
  mouvement: ChampsMouvementCaisse,
  valideParId: string,
  id = `mouvement_caisse:${nouvelId()}`,
): Promise<MouvementCaisse> {
  const { document, nouveau } = await ecrireActe<MouvementCaisse>(
    documentMouvementCaisse(mouvement, valideParId, id),
  );
  if (nouveau) await journaliserMouvementCaisse(mouvement);
  return document;
}

export type ChampsRetour = Champs<Retour, "numero" | "valideParId"> & {
  parId: string;
  valideParId?: string;
};

export async function enregistrerRetour(
  retour: ChampsRetour,
  numeros: readonly string[],
  id = `retour:${nouvelId()}`,
): Promise<Retour> {
  // An approver who is also the author is left out, as for cash movements.
  const valideParId = retour.valideParId !== retour.parId ? retour.valideParId : undefined;
  // Must come before a number is drawn: a repeat returns the stored return with its first number
  // and doesn't ask for another.
  const deja = await lireOperation<Retour>(id);
  if (deja) return deja;
  const numero = await prochainNumeroAvoir(numeros);
  const { document, nouveau } = await ecrireActe<Retour>(
    sansVides({ ...retour, valideParId, _id: id, type: "retour", numero }),
  );
  if (nouveau) {
    const detail = [numero, retour.ticketNumero, formaterMontant(retour.montant), retour.motif].join(" · ");
    await journaliserApres(retour.parId, "retour", detail);
  }
  return document;
}

export async function enregistrerRapportZ(chiffres: ChiffresZ, jour: string, parId: string) {
  // Two reports with the same number get the same id, which is how the second one is noticed.
  const rapport = { ...chiffres, _id: idRapportZ(chiffres.numero), type: "rapport_z", jour, parId } as const;
  // Only a conflict is reworded for the user; another error goes on unchanged. Both skip the
  // journal entry below.
  const ecrit = await ecrireDocument(baseOperations, rapport).catch((erreur) => {
    if (!estConflit(erreur)) throw erreur;
    throw new Error(
      traduire("Le rapport Z n° {numero} existe déjà : rechargez la page.", { numero: chiffres.numero }),
    );
  });
  await journaliserApres(
    parId,
    "rapport_z",
    `Z ${chiffres.numero} · ${formaterMontant(chiffres.ventes.ttc)}`,
  );
  return ecrit;
}
