/*
 * Writes the steps of a purchase request: its creation, the decision on it, its links to orders,
 * and the cash-out of an approved expense. Each later step is a document of its own that points to
 * the request, which isn't rewritten. Ids built from the request's id make a second try meet the
 * first document instead of adding another. Payment starts from the state derived from these
 * documents, so the decision must come before it.
 */
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { BonDemandeAchat, DecisionDemandeAchat, DemandeAchat } from "@/core/data/documents/stock";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { couper, joindre } from "@/core/settings/textes";
import { type EtatDemandeAchat, HORS_BON, texteLignesDemande } from "@/domain/purchasing/demandesAchat";
import { ecrireUneFois, lireOperation, sansVides } from "../ecriture";
import { type Champs, creerFiche } from "../fiches";
import { mouvementCaisseUnique } from "../till/caisse";

const MOTIF_MAXIMUM = 500;
const NOM_MAXIMUM = 120;

/**
 * A line with a blank name yields an empty list, which `flatMap` removes; absent lines give an
 * empty list too. The quantity is kept as given.
 */
const lignesStockees = (lignes: DemandeAchat["lignes"] = []) =>
  lignes.flatMap(({ articleId, nom, quantite }) =>
    nom.trim() ? sansVides({ articleId, nom: couper(nom.trim(), NOM_MAXIMUM), quantite }) : [],
  );

/**
 * Lines take precedence over the amount, even an empty list, since an array is truthy. The amount
 * and the reason are told only when there are no lines at all.
 */
export const entreeDemande = (
  { lignes, montant = 0, motif }: Pick<DemandeAchat, "lignes" | "montant" | "motif">,
  parId: IdPersonne,
) =>
  entree(
    parId,
    "demande.creation",
    lignes ? texteLignesDemande(lignes) : joindre(formaterMontant(montant), motif),
  );

export function creerDemandeAchat(
  { nature, lignes, montant = 0, motif, poste }: Champs<DemandeAchat>,
  parId: IdPersonne,
  id: IdDe<"demande_achat">,
): Promise<DemandeAchat> {
  const propre = couper(motif.trim(), MOTIF_MAXIMUM);
  // `false` for an expense, a list for a purchase. An empty list still counts as a purchase below,
  // so it stores `lignes: []` and no amount, while an expense stores its amount, 0 if none was
  // given.
  const achat = nature === "achat" && lignesStockees(lignes);
  const champs = { nature, motif: propre, poste, ...(achat ? { lignes: achat } : { montant }) };
  return creerFiche("demande_achat", champs, entreeDemande(champs, parId), id);
}

export const entreeDecision = (
  { decision, motif = "" }: Pick<DecisionDemandeAchat, "decision" | "motif">,
  parId: IdPersonne,
) => entree(parId, decision === "validee" ? "demande.validation" : "demande.rejet", motif);

/** The first decision stands, whoever takes the second. */
export async function deciderDemandeAchat(
  { _id: demandeId }: Pick<DemandeAchat, "_id">,
  decision: DecisionDemandeAchat["decision"],
  parId: IdPersonne,
  { lignes, montant, motif = "" }: Pick<DecisionDemandeAchat, "lignes" | "montant" | "motif"> = {},
): Promise<void> {
  const propre = couper(motif.trim(), MOTIF_MAXIMUM);
  // The id holds the request alone, not the decision or its author, so two different decisions
  // compete for one document and the later one is refused.
  const nouvelle = await ecrireUneFois(
    sansVides({
      _id: `demande_achat_decision:${demandeId}`,
      type: "demande_achat_decision",
      demandeId,
      decision,
      lignes: lignes && lignesStockees(lignes),
      montant,
      motif: propre || undefined,
      parId,
    } as const),
    entreeDecision({ decision, motif: propre }, parId),
  );
  if (!nouvelle) throw new Error(traduire("Cette demande a déjà été traitée."));
}

/** Requests whose lines of one group are ordered together. */
export interface DemandesCommandees {
  demandeIds: readonly string[];
  groupe: string;
  articles?: string[];
}

/** What says that they are in this order, whatever other order held some of them before. */
export const liensDemandes = (
  { demandeIds, groupe, articles }: DemandesCommandees,
  bonId: string,
  parId: IdPersonne,
): Promise<ADocument<BonDemandeAchat>[]> =>
  Promise.all(
    demandeIds.map(async (demandeId) => {
      // For `demande_achat:1` in group `f`, the first order takes
      // `demande_achat_bon:demande_achat:1:f`. If `bon:1` holds it, `bon:2` gets the same id
      // followed by `:bon:2`, while a repeat of `bon:1` keeps the plain one. The stored link must
      // therefore be read before the id is chosen.
      const id = `demande_achat_bon:${demandeId}:${groupe || "-"}` as const;
      const deja = await lireOperation<BonDemandeAchat>(id);
      const _id = deja && deja.bonId !== bonId ? (`${id}:${bonId}` as const) : id;
      return sansVides({
        _id,
        type: "demande_achat_bon" as const,
        demandeId,
        groupe,
        bonId,
        articles,
        parId,
      });
    }),
  );

/** They were bought without an order. */
export async function marquerDemandesAchetees(
  demandes: DemandesCommandees,
  parId: IdPersonne,
): Promise<void> {
  // `HORS_BON` takes the place of an order id, so the rule for link ids holds here as well.
  await ecrireDocuments(await liensDemandes(demandes, HORS_BON, parId));
}

/**
 * The session isn't part of the id: two tills that pay the same request aim at the same movement.
 */
export const idDepensePayee = (demandeId: string) => `mouvement_caisse:demande:${demandeId}` as const;

/** The manager's approval of the request stands for that of the cash-out. A payment by another till fails as a conflict. */
export async function payerDepenseDemandee(
  { demande, decision, statut, montant }: EtatDemandeAchat,
  sessionId: string,
  parId: IdPersonne,
  demandeur: string,
) {
  // An expense already paid has another status and is refused here. The state passed in may be
  // older than the payment, though, and then the fixed id of the movement decides.
  if (demande.nature !== "depense" || statut !== "validee" || !decision)
    throw new Error(traduire("Cette dépense n’est pas à payer."));
  const motif = enFrancais("{motif} (demande de {nom})", { motif: demande.motif, nom: demandeur });
  // The amount comes from the state, not from the request: 4000 granted out of 5000 pays 4000. The
  // approver is the author of the decision, or the payer if it names none.
  return mouvementCaisseUnique(
    {
      sessionId,
      sens: "sortie",
      nature: "depense",
      montant,
      motif: couper(motif, 200),
      parId,
      valideParId: decision.parId ?? parId,
      demandeId: demande._id,
    },
    idDepensePayee(demande._id),
  );
}
