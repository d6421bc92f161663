/** For tests: tables, take-away orders and guests' phones, served from three devices. */

import type { ArticleCommande, EnvoiCaisse } from "@/core/data/documents/ventes";
import { ecrireDocuments, nomAppareil, tirerId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { additionsTable } from "@/domain/orders/additionsEnCours";
import { commandeParId, prochainNumeroTable } from "@/domain/orders/commandes";
import { commandesComptoir, peutRemettre } from "@/domain/orders/commandesComptoir";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { articlesDeDemande } from "@/domain/service/articlesDemande";
import { demandesEnAttente } from "@/domain/service/demandesTables";
import { articlesDejaPartis, envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { additionsAReunir, tablesSalle } from "@/domain/service/tablesSalle";
import {
  annulerCommandeEmporter,
  partirEnLivraison,
  remettreCommande,
} from "@/screens/service/floor/actionsEmporter";
import { libererTable, reunirAdditions } from "@/screens/service/order/actionsAddition";
import { confirmerDeplacementTable } from "@/screens/service/order/FenetreDeplacerTable";
import { creerEmporter, estReglee, ouvertureCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import { accorderRemise } from "@/writers/orders/remises";
import { accepterDemandeTable, refuserDemandeTable } from "@/writers/service/demandesTables";
import {
  envoyerCommandeCaisse,
  refuserEnvoiCaisse,
  retirerEnvoiCaisse,
  validerEnvoiCaisse,
} from "@/writers/service/envoisCaisse";
import { type CommerceEssai, TABLES } from "./commerceEssai";
import type { ventesEssai } from "./ventesEssai";

/**
 * Attached to beer lines only. A line holds a full lot of three when its quantity draw is 2.
 */
const LOT = { id: "promotion:lot", nom: "Trois pour deux", quantite: 3, prix: 1_300 };
/**
 * Compared with the product's name, not its id, so renaming a product in the test data would
 * silently take it off the menu.
 */
const SERVIS = ["biere", "lait", "ciment"];

/**
 * The caisses argument lists the device names that may take money; the waiters' phones stay out of
 * it and skip the steps that need a till.
 */
export function salleEssai(
  commerce: CommerceEssai,
  { vendre, encaisser, rendre, annuler }: ReturnType<typeof ventesEssai>,
  caisses: readonly string[],
) {
  // Beware of the name: presser here is presserEnsemble, while the functions received from
  // ventesEssai use the plain presser.
  const { tirer, parmi, presserEnsemble: presser, lire, qui, bouger, numerosDe, suivant } = commerce;

  /** Waiters carry phones: not every device takes money. */
  const aLaCaisse = () => caisses.includes(nomAppareil());

  // Draws a choice of the served products, each with its own chance and quantity. The result can
  // be empty: servir and emporter check for that, while scanner sends it on and leaves accepter to
  // refuse it.
  const articles = (): ArticleCommande[] =>
    lire().produits.flatMap(({ _id: produitId, nom, prix, composition }) =>
      SERVIS.includes(nom) && tirer(2)
        ? {
            produitId,
            nom,
            prix,
            composition,
            qte: 1 + tirer(3),
            station: "bar",
            ...(nom === "biere" && { promoLot: [LOT] }),
          }
        : [],
    );
  const additions = () => tablesSalle(lire()).flatMap((table) => table.additions);

  /** A waiter sends what a table orders, to the stations or to the till. */
  async function servir(): Promise<void> {
    const choisis = articles();
    const tableId = parmi(TABLES) ?? "";
    // A draw of 0 opens a new bill even if the table has one, so a table may hold several. The
    // other draws join an existing bill when there is one.
    const ouverte = tirer(4) ? parmi(additionsTable(lire(), tableId)) : undefined;
    const _id = ouverte ? (ouverte._id as `commande:${string}`) : tirerId("commande");
    const commande = { _id, tableId: ouverte?.tableId ?? tableId };
    const numero = prochainNumeroTable(lire(), tableId);
    // Only a new bill brings its opening along, and it travels in the same call as the first
    // lines. An existing one keeps its own id and table.
    const ouverture = ouverte ? undefined : ouvertureCommande({ tableId, numero, parId: qui() }, _id);
    if (!choisis.length) return;
    // A nonzero draw sends the lines straight away. A draw of 0 leaves an order waiting for the
    // till, which valider or reprendre picks up later.
    if (tirer(3)) {
      const ids = { parId: qui(), prefixe: tirerId("ligne") };
      await presser("ligne", () => envoyerLignes(commande, choisis, ids, ouverture));
      return;
    }
    const envoi = { id: tirerId("envoi_caisse"), libelle: "", parId: qui() };
    await presser("envoi_caisse", () => envoyerCommandeCaisse(commande, choisis, envoi, ouverture));
  }

  const refuser = (envoi: EnvoiCaisse) =>
    presser("envoi_caisse_fin", () =>
      refuserEnvoiCaisse(lire(), envoi, { motif: "En double", libelle: "", caissierId: qui() }),
    );

  // Answers one order waiting at the till, drawn or named by liberer, and keeps all its articles
  // when it accepts.
  async function valider(envoi = parmi(envoisEnAttenteCaisse(lire()))): Promise<void> {
    if (!envoi) return;
    const { articles: gardes = [], repriseDe } = envoi;
    // An order sent again names the one it replaces in repriseDe. If articles of that earlier one
    // have already gone out, accepting this one would serve them twice, so it is refused.
    if (articlesDejaPartis(lire(), repriseDe, gardes).length) await refuser(envoi);
    else
      await presser("envoi_caisse_fin", () =>
        validerEnvoiCaisse(lire(), envoi, { gardes, libelle: "", caissierId: qui() }),
      );
  }

  /** The till sends an order back, or the waiter takes it back and sends another one. */
  async function reprendre(): Promise<void> {
    // A draw of 0 is the till's refusal, which ends there. Otherwise the waiter withdraws the
    // order and sends the same articles under a new id.
    const envoi = parmi(envoisEnAttenteCaisse(lire()));
    if (!envoi) return;
    if (tirer(3) === 0) {
      await refuser(envoi);
      return;
    }
    await presser("envoi_caisse_fin", () => retirerEnvoiCaisse(lire(), envoi, qui()));
    const commande = commandeParId(lire(), envoi.commandeId);
    // The bill may be missing, or settled in the meantime; the order then stays withdrawn and no
    // second one follows.
    if (!commande || (await estReglee(lire(), commande._id))) return;
    // The link to the withdrawn order is what valider checks. Without it, articles already served
    // under the first order couldn't be recognised.
    const suite = { id: tirerId("envoi_caisse"), libelle: "", parId: qui(), repriseDe: envoi._id };
    await presser("envoi_caisse", () => envoyerCommandeCaisse(commande, envoi.articles ?? [], suite));
  }

  /** A guest orders from the table: the server writes it, which any device may hear first. */
  async function scanner(): Promise<void> {
    // Only the id, name and quantity are sent. Price and composition are left out, and accepter
    // goes through articlesDeDemande to get articles it can put on a bill.
    const demandes = articles().map(({ produitId, nom, qte }) => ({ produitId, nom, qte }));
    const [_id, tableId = ""] = [tirerId("demande_table"), parmi(TABLES)];
    await ecrireDocuments([{ _id, type: "demande_table", tableId, articles: demandes }]);
  }

  // Refuses a request when none of its articles can be read, or on a draw of 0. Either way it is
  // answered, which is what liberer counts on.
  async function accepter(demande = parmi(demandesEnAttente(lire()))): Promise<void> {
    if (!demande) return;
    const contexte = { instant: maintenantServeur(), fuseau: fuseauEtablissement() };
    const lus = articlesDeDemande(demande, lire(), contexte);
    if (!lus.articles.length || tirer(6) === 0) {
      await presser("demande_etape", () => refuserDemandeTable(demande, "Fermé", "", qui()));
      return;
    }
    const commande = tirer(2) ? parmi(additionsTable(lire(), demande.tableId)) : undefined;
    const numero = prochainNumeroTable(lire(), demande.tableId);
    // Without a bill, the number worked out above is there to open one. A draw of 0 sets parCaisse
    // instead of sending directly.
    const choix = { ...lus, commande, numero, libelle: "", parId: qui(), parCaisse: tirer(3) === 0 };
    await presser("demande_etape", () => accepterDemandeTable(lire(), demande, choix));
  }

  async function deplacer(): Promise<void> {
    const addition = parmi(additions());
    // Drawn from all tables, so the target may be occupied, or be the one the bill is already on.
    const cible = parmi(lire().tables);
    const id = tirerId("transfert");
    if (addition && cible)
      await presser("transfert", () => confirmerDeplacementTable(addition, "", cible, id));
  }

  async function reunir(): Promise<void> {
    const addition = parmi(additions());
    const autre = addition && parmi(additionsAReunir(lire(), addition._id));
    // Joining is skipped when the drawn bill is already settled. The other bill comes from
    // additionsAReunir, which is asked for those that fit this one.
    if (autre && !(await estReglee(lire(), addition._id)))
      await presser("fusion", () => reunirAdditions(autre.commande, addition, ""));
  }

  async function offrir(): Promise<void> {
    const commandeId = parmi(additions())?._id;
    const { reste = 0 } = commandeId ? totauxCommande(lire(), commandeId) : {};
    const id = tirerId("remise");
    // The discount is capped by what is left to pay: 200 left gives 200, while 5,000 left gives
    // 333. A bill with nothing left gets none.
    const remise = { montant: Math.min(reste, 333), motif: "", parId: qui(), valideParId: qui() };
    if (commandeId && reste) await presser("remise", () => accorderRemise({ ...remise, commandeId }, id));
  }

  async function payer(): Promise<void> {
    const addition = parmi(additions());
    if (!addition || !aLaCaisse()) return;
    // Paying and freeing the table are separate visits. A bill paid in full here keeps its table
    // until a later call finds nothing left and closes it.
    if (totauxCommande(lire(), addition._id).reste > 0) await encaisser(addition._id, 1 + tirer(2));
    else await presser("cloture", () => libererTable(addition, ""));
  }

  async function emporter(): Promise<void> {
    // One key ties the records together: it goes to creerEmporter and is rebuilt below into the
    // order id and its table id. Both forms must match for the lines to reach this order.
    const cle = suivant();
    const mode = parmi(["emporter", "livraison"] as const) ?? "emporter";
    const fiche = { mode, numero: cle, client: { nom: "Inès" } };
    const frais = mode === "livraison" ? 500 : 0;
    await presser("emporter", () => creerEmporter(fiche, frais, qui(), cle));
    const ids = { parId: qui(), prefixe: tirerId("ligne") };
    const commande = { _id: `commande:${cle}`, tableId: `emporter:${cle}` } as const;
    const choisis = articles();
    // With nothing chosen, the order exists without lines from here, and remettre may come across
    // it in that state.
    if (choisis.length) await presser("ligne", () => envoyerLignes(commande, choisis, ids));
  }

  // Moves a take-away order one step at each call. A new one is cancelled, a delivery that hasn't
  // left goes out, and one that is ready is handed over. Otherwise a device with a till collects
  // what is owed, so a later call can go further.
  async function remettre(suivie = parmi(commandesComptoir(lire()))): Promise<void> {
    if (!suivie) return;
    const { emporter, commande, statut, reste } = suivie;
    if (statut === "nouvelle")
      await presser("suivi_emporter", () => annulerCommandeEmporter(emporter, qui()));
    else if (emporter.mode === "livraison" && statut !== "livraison")
      await presser("suivi_emporter", () => partirEnLivraison(emporter, "Hervé", qui()));
    else if (peutRemettre(suivie)) await presser("suivi_emporter", () => remettreCommande(emporter, qui()));
    else if (reste && aLaCaisse()) await encaisser(commande?._id);
  }

  // Ids of the lines already taken off the shelf. It lives as long as this set of steps, so
  // constater can be called after any of them without counting twice.
  const sorties = new Set<string>();
  /** What left the shelves for the tables, once for each line. */
  function constater(): void {
    for (const { _id, tableId, conso = [], series } of lire().lignes) {
      // Counter sales are skipped because commander has moved their stock already; counting them
      // here would take it off twice.
      if (tableId === "comptoir" || sorties.has(_id)) continue;
      sorties.add(_id);
      for (const { articleId, quantite } of conso) bouger(articleId, -quantite, numerosDe(series));
    }
  }

  /** Nobody waits for an answer any more. */
  async function liberer(): Promise<void> {
    // Requests come before till orders: if accepting one leaves an order waiting at the till, the
    // second loop still sees it. The shelves are counted last, when those lines exist.
    for (const demande of demandesEnAttente(lire())) await accepter(demande);
    for (const envoi of envoisEnAttenteCaisse(lire())) await valider(envoi);
    constater();
  }

  // The device is checked when the step runs, not when the list is built, since the same steps
  // serve all the devices.
  const auComptoir = [vendre, () => encaisser(), () => rendre()].map(
    (geste) => async () => aLaCaisse() && geste(),
  );
  // Frequent steps are repeated in the list, such as servir three times. The wrapper drops the
  // caller's arguments so that each step draws its own subject, except the last, which is aimed at
  // a table's bill.
  return {
    gestes: [
      ...auComptoir,
      servir,
      servir,
      servir,
      valider,
      valider,
      reprendre,
      scanner,
      accepter,
      deplacer,
      reunir,
      offrir,
      payer,
      payer,
      emporter,
      remettre,
      remettre,
      () => annuler(parmi(additions())?._id),
    ].map((geste) => () => geste()),
    liberer,
    constater,
  };
}
