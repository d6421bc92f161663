/*
 * Adds the staff's requests to a demonstration whose expenses and purchase orders are already in
 * the chronicle, so it must run after those. It works backwards from two existing records, the
 * last till expense and the last order sent, and invents an earlier request and approval for each.
 * It then adds one refused request and two that wait for an answer. Both helpers write a record
 * together with its journal entry.
 */
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { IdPersonne } from "@/core/data/documents/formes";
import type {
  BonCommande,
  BonDemandeAchat,
  DecisionDemandeAchat,
  DemandeAchat,
  EnvoiBonCommande,
} from "@/core/data/documents/stock";
import { entreeDecision, entreeDemande } from "@/writers/purchasing/demandesAchat";
import type { Chronique } from "./chronique";
import type { Champs } from "./metier";

/** What the staff asked for: the last expense of the till, what is on order, and what waits for the manager. */
export function demandesDemo(chronique: Chronique): void {
  const { documents, gerant, caissier } = chronique;
  const vendeur = chronique.membre("serveur")._id;

  // The last match in the list is taken. A demonstration without a till expense simply gets no
  // request of this kind.
  const depense = documents.findLast(
    (document): document is MouvementCaisse =>
      document.type === "mouvement_caisse" && (document as MouvementCaisse).nature === "depense",
  );
  if (depense) {
    const { montant, motif, creeLe } = depense;
    // Negative offsets place the request first, the approval after it and the expense last, the
    // order in which they would really happen.
    const demande = demander(chronique, chronique.apres(creeLe, -7_200), vendeur, {
      nature: "depense",
      motif,
      montant,
    });
    decider(chronique, chronique.apres(creeLe, -1_800), demande, { decision: "validee" });
    // The expense is already in the chronicle, so it is changed in place to point to the request
    // that led to it.
    depense.demandeId = demande._id;
  }

  const envoi = documents.findLast((un): un is EnvoiBonCommande => un.type === "bon_envoi");
  // If no order was sent, the id sought is undefined, no order matches and the whole step is
  // skipped.
  const bon = documents.find((un): un is BonCommande => un._id === envoi?.bonId);
  if (bon) {
    // Copies at most the first two lines of the order. An article that is not in the catalogue's
    // stock gets an empty name.
    const lignes = bon.lignes.slice(0, 2).map(({ articleId, quantite }) => ({
      articleId,
      nom: chronique.catalogue.stocks.find(({ article }) => article._id === articleId)?.article.nom ?? "",
      quantite,
    }));
    const demande = demander(chronique, chronique.apres(bon.creeLe, -57_600), vendeur, {
      nature: "achat",
      motif: "Des clients en ont demandé",
      lignes,
    });
    decider(chronique, chronique.apres(bon.creeLe, -600), demande, { decision: "validee" });
    // Ties the request to the order it became. The link is dated just after the order, because it
    // cannot exist before it.
    chronique.noter<BonDemandeAchat>(
      "demande_achat_bon",
      `${demande._id}:-`,
      chronique.apres(bon.creeLe, 1),
      { demandeId: demande._id, bonId: bon._id, parId: gerant },
    );
  }

  const refusee = demander(chronique, chronique.instant(6, 700), caissier, {
    nature: "depense",
    motif: "Deuxième ventilateur pour l’accueil",
    montant: 38_000,
  });
  decider(chronique, chronique.instant(6, 760), refusee, {
    decision: "rejetee",
    motif: "À revoir le mois prochain",
  });
  // No decision follows this request or the next, which is what leaves them waiting for the
  // manager.
  demander(chronique, chronique.instant(1, 740), vendeur, {
    nature: "achat",
    motif: "Presque fini",
    lignes: [
      { nom: "Rouleaux de papier pour les tickets", quantite: 10 },
      { nom: "Sacs d’emballage, le paquet", quantite: 4 },
    ],
  });
  demander(chronique, chronique.instant(1, 815), caissier, {
    nature: "depense",
    motif: "Ampoules et rallonge pour la réserve",
    montant: 6_500,
  });
}

function demander(
  chronique: Chronique,
  le: string,
  parId: IdPersonne,
  champs: Champs<DemandeAchat>,
): DemandeAchat {
  // The request gets a fresh key and is returned, because a decision or a link needs its id.
  const demande = chronique.noter<DemandeAchat>("demande_achat", chronique.cle(), le, { ...champs, parId });
  chronique.journal(le, entreeDemande(demande, parId));
  return demande;
}

function decider(
  chronique: Chronique,
  le: string,
  { _id: demandeId }: DemandeAchat,
  champs: Champs<DecisionDemandeAchat> & Pick<DecisionDemandeAchat, "decision">,
) {
  const parId = chronique.gerant;
  // The request's id serves as the decision's key, so one request has one decision. The manager
  // signs it, whoever asked.
  chronique.noter<DecisionDemandeAchat>("demande_achat_decision", demandeId, le, {
    ...champs,
    demandeId,
    parId,
  });
  chronique.journal(le, entreeDecision(champs, parId));
}
