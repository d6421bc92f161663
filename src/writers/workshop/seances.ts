import type { EtapeSeance, Seance } from "@/core/data/documents/atelier";
import type { Ressource } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { type ADocument, cleId } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande, Ligne } from "@/core/data/documents/ventes";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { enFrancais } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { libelleDuree } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { groupeCommandes, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { idRetrait } from "@/domain/orders/etatsLignes";
import { vendPareil } from "@/domain/orders/lignesVendues";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { natureRemise } from "@/domain/reports/lignesRapport";
import type { SeanceJeu } from "@/domain/workshop/jeux";
import { type FactureSeance, produitJeu } from "@/domain/workshop/tarifsJeux";
import { ecrireActeAvec, ecrireEnLot, recitModification, sansVides } from "../ecriture";
import { etapeRepetee } from "../fiches";
import { entreeOuverture, preparerCommande } from "../orders/commandes";
import { type EnvoiLignes, type LignePreparee, preparerAnnulation, preparerLignes } from "../orders/lignes";
import { preparerRemise } from "../orders/remises";

type Jeu = Pick<Ressource, "_id" | "nom" | "tarifTemps">;

const articleTemps = ({ _id, nom }: Jeu, minutes: number, prix: number): ArticleCommande => ({
  produitId: produitJeu(_id),
  nom: joindre(nom, libelleDuree(minutes)),
  prix,
  qte: 1,
  station: "bar",
});

interface DebutSeance extends Pick<Seance, "client" | "forfait"> {
  jeu: Jeu;
}

/** A game begins with the order that it will be billed on, and with the time that was sold ahead. `cle` ends their ids. */
export async function demarrerSeance(
  { jeu, client, forfait }: DebutSeance,
  parId: IdPersonne,
  cle: string,
): Promise<Seance> {
  const commande = preparerCommande(TABLE_COMPTOIR, parId, 1, `commande:${cle}`);
  const seance: ADocument<Seance> = sansVides({
    _id: `seance:${cle}`,
    type: "seance",
    posteId: jeu._id,
    commandeId: commande._id,
    client: client?.trim() || undefined,
    forfait,
    tarif: jeu.tarifTemps,
    parId,
  });
  const vendus = forfait ? [articleTemps(jeu, forfait.minutes, forfait.prix)] : [];
  return ecrireActeAvec(
    seance,
    [commande, ...preparerLignes(commande, vendus, { parId, prefixe: `ligne:${cle}` })],
    entreeOuverture(commande),
    entree(parId, "seance.debut", jeu.nom),
  );
}

/** `cle` tells one press from the next. */
export const suspendreSeance = (
  seanceId: string,
  { etape, jeu }: { etape: "pause" | "reprise"; jeu: Pick<Jeu, "nom"> },
  parId: IdPersonne,
  cle: string,
) =>
  etapeRepetee(
    "seance_etape",
    { seanceId, etape, parId },
    `${seanceId}:${cle}`,
    entree(parId, `seance.${etape}`, jeu.nom),
  );

export const changerJeu = (
  seanceId: string,
  { de, vers }: { de: Jeu; vers: Jeu },
  parId: IdPersonne,
  cle: string,
) =>
  etapeRepetee(
    "seance_etape",
    { seanceId, etape: "changement", posteId: vers._id, tarif: vers.tarifTemps, parId },
    `${seanceId}:${cle}`,
    entree(parId, "seance.changement", `${de.nom} → ${vers.nom}`),
  );

type FinSeance = Pick<EtapeSeance, "minutes" | "facturees" | "montant">;

const preparerFin = (seanceId: string, fin: FinSeance, parId: IdPersonne): ADocument<EtapeSeance> => ({
  ...fin,
  _id: `seance_etape:${seanceId}:fin`,
  type: "seance_etape",
  seanceId,
  etape: "fin",
  parId,
});

/** What a game comes to beyond the time that was sold ahead. */
function preparerFinTemps(
  { commandeId, forfait }: SeanceJeu,
  jeu: Jeu,
  { facturees, montant }: FactureSeance,
  envoi: EnvoiLignes,
): LignePreparee[] {
  const prix = montant - (forfait?.prix ?? 0);
  const articles = prix > 0 ? [articleTemps(jeu, facturees - (forfait?.minutes ?? 0), prix)] : [];
  return preparerLignes({ _id: commandeId, tableId: TABLE_COMPTOIR }, articles, envoi);
}

/** The end of a game with what it still adds to the bill: once, whoever ends it. */
export async function terminerSeance(seance: SeanceJeu, jeu: Jeu, facture: FactureSeance, parId: IdPersonne) {
  const { _id } = seance;
  await ecrireDocuments(
    [
      preparerFin(_id, { ...facture }, parId),
      ...preparerFinTemps(seance, jeu, facture, { parId, prefixe: `ligne:fin-${cleId(_id)}` }),
    ],
    entree(
      parId,
      "seance.fin",
      joindre(jeu.nom, libelleDuree(facture.facturees), formaterMontant(facture.montant)),
    ),
  );
}

/**
 * Another device has ended the same game, at its own time, and its line took the place of this one: what the client has paid
 * for holds, and not what the other one would have billed.
 */
export async function reprendreFinVendue(donnees: Collections, ligne: Ligne): Promise<void> {
  const { _id, commandeId, parId = "" } = ligne;
  const tickets = ticketsAddition(donnees.tickets, groupeCommandes(donnees, commandeId));
  if (!tickets.some((ticket) => vendPareil(ticket, ligne))) return;
  const decision = { motif: enFrancais("Partie terminée sur deux appareils"), parId, valideParId: parId };
  await ecrireEnLot([{ ...ligne, _id: `${_id}:${ligne.appareil}` }]);
  await ecrireDocuments([{ ...preparerAnnulation(ligne, decision, idRetrait(_id)), remplacee: true }]);
}

interface FinGratuite {
  seance: SeanceJeu;
  jeu: Jeu;
  /** What it would have cost. */
  facture: FactureSeance;
  /** Of the time sold ahead, which nobody paid. */
  lignes: readonly Ligne[];
  motif: TexteStocke;
  valideParId: IdPersonne;
}

/**
 * A game that nobody pays stands on its bill with what it would have cost: under a discount when the house offers it, cancelled
 * when it was a mistake.
 */
export async function terminerSansFacturer(
  { seance, jeu, facture, lignes, motif, valideParId }: FinGratuite,
  parId: IdPersonne,
) {
  const { _id, commandeId } = seance;
  const { minutes, montant } = facture;
  const cle = `gratuite-${cleId(_id)}` as const;
  const ajoutees = preparerFinTemps(seance, jeu, facture, { parId, prefixe: `ligne:${cle}` });
  const temps = [...lignes, ...ajoutees];
  const decision = { motif, parId, valideParId };
  const offerte = temps.length > 0 && natureRemise({ motif }) === "offert";
  const { remise, recit } = preparerRemise(
    { ...decision, commandeId, montant: sommeDe(temps, montantLigne), lignes: temps.map((une) => une._id) },
    `remise:${cle}`,
  );
  await ecrireDocuments(
    [
      preparerFin(_id, { minutes, facturees: 0, montant: 0 }, parId),
      ...ajoutees,
      ...(offerte ? [remise] : temps.map((ligne) => preparerAnnulation(ligne, decision))),
    ],
    entree(
      parId,
      "seance.fin",
      joindre(
        recitModification(joindre(jeu.nom, libelleDuree(minutes)), { avant: montant, apres: 0 }),
        motif,
      ),
    ),
    ...(offerte ? [recit] : []),
  );
}
