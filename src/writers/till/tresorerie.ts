/*
 * Records the closing of a business day and the treasury movements, each with its audit entry. The
 * id of a closing is made from its day, so a second closing of that day meets the first and is
 * either recognised as the same or refused. A movement takes its id from the caller, who has to
 * pass the same one again when retrying.
 */
import type { ClotureJournee, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { entree, estConflit, nomAppareil } from "@/core/data/ecrireDocument";
import { identiques } from "@/core/data/identiques";
import { sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { ecrireFait, lireOperation, sansVides } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";

export type ChampsCloture = Champs<ClotureJournee>;

/**
 * The amount is the sum of the gaps of all channels: one channel with 48 500 received for 50 000
 * expected gives -1 500.
 */
export const entreeClotureJournee = (
  { jour, canaux }: Pick<ClotureJournee, "jour" | "canaux">,
  parId: IdPersonne,
) => entree(parId, "journee.cloture", joindre(jour, formaterMontant(sommeChamp(canaux, "ecart"))));

/** Closes a business day for good. A second try finds what the first one recorded. */
export async function cloturerJournee(cloture: ChampsCloture, parId: IdPersonne): Promise<ClotureJournee> {
  const { jour, canaux } = cloture;
  const document = sansVides({
    ...cloture,
    _id: `cloture_journee:${jour}`,
    type: "cloture_journee",
    parId,
  } as const);
  return ecrireFait(document, entreeClotureJournee(cloture, parId)).catch(async (erreur) => {
    // Only a conflict can point to an earlier closing; other failures, such as a full disk, go up
    // unchanged.
    if (!estConflit(erreur)) throw erreur;
    const deja = await lireOperation<ClotureJournee>(document._id);
    const memes = identiques(deja?.canaux, canaux);
    // A closing is the same when its channels, its person and its device all match. The stored
    // document is returned, not the one just built, so the caller gets the original `creeLe`.
    if (deja && memes && deja.parId === parId && deja.appareil === nomAppareil()) return deja;
    throw Object.assign(new Error(traduire("Cette journée est déjà clôturée.")), { status: 409 });
  });
}

export type ChampsMouvementTresorerie = Champs<MouvementTresorerie>;

export const entreeMouvementTresorerie = (
  { montant, motif }: Pick<MouvementTresorerie, "montant" | "motif">,
  parId: IdPersonne,
) => entree(parId, "tresorerie.mouvement", joindre(formaterMontant(montant), motif));

/** Money that moved outside of the tills. */
export const enregistrerMouvementTresorerie = (
  mouvement: ChampsMouvementTresorerie,
  parId: IdPersonne,
  id: IdDe<"mouvement_tresorerie">,
): Promise<MouvementTresorerie> =>
  creerFiche("mouvement_tresorerie", mouvement, entreeMouvementTresorerie(mouvement, parId), id);
