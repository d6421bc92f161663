/** Orders taken away, delivered or eaten at the counter, and what guests send from their tables. */

import type {
  AppelTable,
  ArticleCommande,
  DemandeTable,
  Emporter,
  SuiviEmporter,
} from "@/core/data/documents/ventes";
import { PRODUIT_FRAIS_LIVRAISON } from "@/domain/orders/commandes";
import { numeroDuJour } from "@/domain/orders/emporter";
import { libelleEmporter } from "@/domain/orders/libellesCommandes";
import type { Chronique, Note } from "../chronique";
import { type Tirage, tirerParmi } from "../generateurAleatoire";
import { idDe } from "../metier";
import { remplirPanier } from "../sectors/activitesDemo";
import { choisirArticles, commencerLignes, servirLignes } from "../tablesDemo";

/**
 * What the two callers of ouvrir supply themselves; parId is left out because ouvrir adds the
 * cashier.
 */
type Fiche = Pick<Emporter, "mode" | "numero" | "client" | "heure" | "note">;

/**
 * Opens an order in two linked documents: the emporter with the customer's details, then the
 * commande, whose tableId holds the emporter's _id in place of a real table. The returned Note is
 * what suivre and the line helpers work from, so later steps need no separate reference to the
 * emporter.
 */
function ouvrir(
  chronique: Chronique,
  le: string,
  cle: string,
  fiche: Fiche,
  articles: ArticleCommande[],
): Note {
  // Must come before the order, which takes both its tableId and its printed label from this
  // document.
  const emporter = chronique.noter<Emporter>("emporter", `demo-${cle}`, le, {
    ...fiche,
    parId: chronique.caissier,
  });
  // The fee is an ordinary order line of 1,000, so it counts in the bill and goes through the same
  // line steps as the dishes. It is put in front of the articles, and only when the mode is
  // "livraison".
  const frais: ArticleCommande = {
    produitId: PRODUIT_FRAIS_LIVRAISON,
    nom: "Frais de livraison",
    prix: 1_000,
    qte: 1,
    station: "bar",
  };
  return chronique.commander(le, {
    cle,
    tableId: emporter._id,
    table: libelleEmporter(emporter),
    articles: fiche.mode === "livraison" ? [frais, ...articles] : articles,
  });
}

/**
 * Finds the emporter through the tableId of the order, which holds only for notes made by ouvrir.
 * The key joins emporter and status, for instance an id followed by ":depart", so the steps of one
 * order stay distinct documents.
 */
const suivre = (
  chronique: Chronique,
  { commande: { tableId: emporterId } }: Note,
  statut: SuiviEmporter["statut"],
  le: string,
  livreur?: string,
) =>
  chronique.noter<SuiviEmporter>("suivi_emporter", `${emporterId}:${statut}`, le, {
    emporterId,
    statut,
    livreur,
    parId: chronique.caissier,
  });

const PASSANTS = ["Mireille", "M. Kamga", "Aïssatou", "Didier", "Mme Owona"];

/** An order of a past day, until its customer has it. */
export function emporter(
  chronique: Chronique,
  le: string,
  fin: string,
  jour: number,
  rang: number,
  tirer: Tirage,
): Note {
  // The caller sends only ranks 5, 13, 21, 29 and so on, and modulo 16 splits them in turn: 5 and
  // 21 are deliveries, 13 and 29 are collected.
  const mode = rang % 16 === 5 ? "livraison" : "emporter";
  // Ranks arrive 8 apart, so the division gives consecutive numbers within a day: rank 5 gives
  // "001", 13 gives "002", 21 gives "003".
  const numero = String(Math.floor(rang / 8) + 1).padStart(3, "0");
  const client = {
    nom: tirerParmi(tirer, PASSANTS),
    telephone: "237600000190",
    ...(mode === "livraison" && { adresse: "Bonapriso, face à l’école" }),
  };
  const note = ouvrir(
    chronique,
    le,
    `${jour}-${rang}`,
    { mode, numero, client },
    remplirPanier(chronique, le),
  );
  servirLignes(chronique, note.lignes, tirer);
  // The departure offset has to stay below the 35 minutes that the caller leaves at least between
  // arrival and fin, or the order would be handed over before it had left.
  if (mode === "livraison") suivre(chronique, note, "depart", chronique.apres(le, 1_620), "Hervé");
  // Recorded at fin, the same instant at which the caller plans the payment.
  suivre(chronique, note, "remis", fin);
  return note;
}

interface EmportDuMoment extends Omit<Fiche, "numero" | "heure"> {
  /** Since when, in minutes. */
  depuis: number;
  /** Minutes from now at which the customer wants it. */
  dans?: number;
  /**
   * Item names of the menu with their quantities; a name must match the menu's spelling.
   */
  commande: Readonly<Record<string, number>>;
  /** Where the stations are with it: sent only when absent. */
  etat?: "prete" | "preparation";
  /**
   * Its presence, not the mode, marks an order as already on the road: the lines are then served
   * and a departure is noted. A delivery without it is still with the stations.
   */
  livreur?: string;
}

/** One order at each step of the board. */
const EMPORTS_DU_MOMENT: readonly EmportDuMoment[] = [
  {
    depuis: 38,
    mode: "livraison",
    livreur: "Hervé",
    client: { nom: "M. Kamga", telephone: "237600000191", adresse: "Bonapriso, face à l’école" },
    commande: { "Poulet DG": 2, "Cola 33 cl": 2 },
  },
  {
    depuis: 26,
    dans: 5,
    mode: "emporter",
    etat: "prete",
    client: { nom: "Aïssatou", telephone: "237600000192" },
    commande: { "Brochettes de soya (x5)": 2, "Plantains frits": 1 },
  },
  {
    depuis: 12,
    mode: "livraison",
    etat: "preparation",
    note: "Sonner deux fois",
    client: { nom: "Mme Owona", telephone: "237600000190", adresse: "Akwa, immeuble des Palmiers" },
    commande: { "Ndolé crevettes": 2, Miondo: 2, "Jus de foléré": 2 },
  },
  { depuis: 3, mode: "comptoir", client: { nom: "" }, commande: { "Ailes de poulet": 1, "Eau minérale": 1 } },
];

export function emporterMaintenant(chronique: Chronique): void {
  // What is left in fiche after the destructuring is mode, client and note, the part that goes
  // into the document unchanged.
  for (const { depuis, dans, commande, etat, livreur, ...fiche } of EMPORTS_DU_MOMENT)
    chronique.prevoir(chronique.ilYA(depuis), (le) => {
      // The evening of the day before goes on after midnight.
      const debut = [chronique.instant(0, 300), chronique.instant(1, 300)].find((instant) => instant <= le);
      // The day starts at minute 300, 05:00 UTC. An order at 15:00 finds today's start; one at
      // 00:30 is before it and falls back on yesterday's, so the numbering goes on through the
      // night. The list is read inside the callback, so that it is the one of that moment.
      const numero = numeroDuJour(chronique.listes().emporters, debut ?? "");
      // A negative ilYA points ahead: dans at 5 gives the instant five minutes from now. Without
      // dans, heure stays undefined and the spread below leaves the key out.
      const heure = dans && chronique.ilYA(-dans);
      const articles = choisirArticles(chronique, commande, le);
      const complete = { ...fiche, numero, ...(heure && { heure }) };
      // The key is built from depuis, so two entries of the board must not have the same value.
      const note = ouvrir(chronique, le, `en-cours-emporter-${depuis}`, complete, articles);
      if (etat) commencerLignes(chronique, note.lignes, etat === "prete");
      if (!livreur) return;
      servirLignes(chronique, note.lignes, chronique.tirer);
      // No "remis" follows, which keeps this order on the board as being delivered.
      suivre(chronique, note, "depart", chronique.apres(le, 1_500), livreur);
    });
}

/** A table that has just scanned its code, and one that wants somebody. */
export function demanderDepuisTables(chronique: Chronique): void {
  const article = (nom: string, qte: number, note?: string) => ({
    produitId: idDe("produit", nom),
    nom,
    qte,
    ...(note && { note }),
  });
  chronique.prevoir(chronique.ilYA(2), (le) => {
    // Only a request: no order is opened here. The product ids are derived from the names, so
    // these must exist in the menu.
    chronique.noter<DemandeTable>("demande_table", "demo-alcove", le, {
      tableId: idDe("table", "Alcôve"),
      nom: "Nadège",
      articles: [article("Mojito", 2), article("Ailes de poulet", 1, "bien grillées")],
    });
    // Terrasse 3 is also among the tables seated at the moment of the installation, so the call
    // comes from guests who already have an order.
    chronique.noter<AppelTable>("appel_table", "demo-terrasse", le, {
      tableId: idDe("table", "Terrasse 3"),
      motif: "serveur",
    });
  });
}
