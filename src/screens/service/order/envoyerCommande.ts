/*
 * Sends the list held in `etatCommande`: `envoyerCommande` hands it to a send tracker, which calls
 * back with the articles taken and the try they belong to. `destination` finds the bill for them,
 * or derives a new one from that try, and the user's role then picks between the till and the
 * preparation stations. Both paths write before they announce, so a notice of success follows a
 * write that resolved. A failed write ends in a notice and `undefined`, and the list is kept on
 * the device if the screen has left the table meanwhile. The send under way is also held in the
 * module, so that a closing session can wait for it.
 */
import { doitValiderParCaisse } from "@/core/access/droits";
import { auteurNomFonction } from "@/core/access/libellesRoles";
import { nomStationPreparation, stationsPreparation } from "@/core/access/stationsPreparation";
import { cleId } from "@/core/data/documents/commun";
import type { ArticleCommande, Commande, Ligne } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier, signalerEchec } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { garderSession } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeCourante } from "@/core/settings/dates";
import { compterArticles } from "@/core/settings/nombres";
import { fuseauEtablissement, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerFichesPreparation } from "@/devices/output/imprimerFichesPreparation";
import { stationsAvecImprimante } from "@/devices/output/reglagesMateriel";
import { suivreEnvois } from "@/dialogs/articles/envoyerPanier";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { prochainNumeroTable, TABLE_NOUVEAU_COMPTOIR } from "@/domain/orders/commandes";
import { numeroDuJour } from "@/domain/orders/emporter";
import { libelleEmporter } from "@/domain/orders/libellesCommandes";
import { bonsParStation } from "@/domain/service/bonsParStation";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { sansReseau } from "@/replication/attenteReseau";
import { etatReplication } from "@/replication/etatReplication";
import { ouvertureCommande, ouvertureComptoir } from "@/writers/orders/commandes";
import { type EssaiEnvoi, ecrireArticles } from "@/writers/orders/envoiArticles";
import type { Ouverture } from "@/writers/orders/lignes";
import { envoyerCommandeCaisse } from "@/writers/service/envoisCaisse";
import { type CommandeGardee, garderCommande, oublierCommande } from "./commandesGardees";
import { type AdditionAffichee, type EtatCommande, etatCommande } from "./etatCommande";

const envois = suivreEnvois<ArticleCommande, EtatCommande>(etatCommande);

/** The order that a send goes to, opened on the way when there is none. */
interface Destination {
  /**
   * Id and table are enough for the writers, and a bill that is still to be opened has no full
   * record to give.
   */
  commande: Pick<Commande, "_id" | "tableId">;
  /**
   * Set only for a bill that doesn't exist yet; it travels with the articles to the same writer
   * call.
   */
  ouverture?: Ouverture;
  libelle: string;
}

/** Ids follow from those of the try, so that a second one opens nothing twice. */
function destination(
  { feuille, commande, nouvelle, libelle }: AdditionAffichee,
  essai: EssaiEnvoi,
): Destination {
  // A bill already on screen is used as it is, and the id proposed by the try is left aside.
  if (commande) return { commande, libelle };
  const donnees = donneesLocales.getState();
  const { _id: parId } = utilisateurCourant();
  const { commandeId: _id } = essai;
  const { tableId } = feuille;
  if (tableId === TABLE_NOUVEAU_COMPTOIR) {
    const cle = cleId(_id);
    const fiche = `emporter:${cle}`;
    // A first try may have written this record before it failed. Its number is then taken again: a
    // sale numbered 12 stays 12 on the second try instead of being counted anew.
    const connue = donnees.emporters.find((autre) => autre._id === fiche);
    const numero = connue?.numero ?? numeroDuJour(donnees.emporters, debutJourneeCourante().toISOString());
    return {
      commande: { _id, tableId: fiche },
      ouverture: ouvertureComptoir(numero, parId, cle),
      libelle: libelleEmporter({ mode: "comptoir", numero }),
    };
  }
  // The test is against `undefined` because an empty name still asks for a further bill, which
  // needs a number. The first bill of a free table gets none.
  const numero = nouvelle === undefined ? undefined : prochainNumeroTable(donnees, tableId);
  return {
    commande: { _id, tableId },
    ouverture: ouvertureCommande({ tableId, numero, nom: nouvelle, parId }, _id),
    libelle,
  };
}

/**
 * The id can be repeated as long as the count holds: for a try made with 3 articles, sending 3
 * gives an id ending in `-3` each time, while sending 4 draws a fresh one.
 */
async function envoyerALaCaisse(
  { commande, ouverture, libelle }: Destination,
  articles: readonly ArticleCommande[],
  { prefixe, nombre }: EssaiEnvoi,
): Promise<void> {
  // Read before the write, since the tracker's `suite` clears it once the send is done.
  const { repris } = etatCommande.getState();
  // A list changed since the first try is another send, also when it only grew.
  const id =
    nombre === articles.length
      ? (`envoi_caisse:${cleId(prefixe)}-${nombre}` as const)
      : tirerId("envoi_caisse");
  const reprise = repris ? { repriseDe: repris.envoiId, demandeId: repris.demandeId } : {};
  await envoyerCommandeCaisse(
    commande,
    articles,
    { id, libelle, parId: utilisateurCourant()._id, ...reprise },
    ouverture,
  );
  // Still part of the send: a rejection here reaches the `catch` of `envoyer` although the till's
  // write has resolved.
  await relireDonnees();
  notifier(sansReseau() ? titreEnAttente() : traduire("Commande envoyée à la caisse"), {
    detail: [
      compterArticles(quantiteArticles(articles)),
      libelle,
      traduire("elle part en préparation dès que la caisse la valide"),
    ].join(" · "),
  });
}

/**
 * Chooses only the wording; callers check `sansReseau` first.
 */
const titreEnAttente = (): string =>
  etatReplication.getState().sync === "isole"
    ? traduire("Commande en attente : revenez au Wi-Fi de l’établissement")
    : traduire("Commande en attente du réseau");

/**
 * French takes a different preposition for the bar and the kitchen, so `nom` serves only for the
 * other stations.
 */
const lieuStation = (station: string, nom: string): string => {
  if (station === "bar") return traduire("au bar");
  return station === "cuisine" ? traduire("en cuisine") : traduire("au poste {poste}", { poste: nom });
};

/**
 * Three places give "au bar, en cuisine et au poste Grill", a single one stands alone, and none
 * gives an empty string, which the notice filters out.
 */
function joindreLieux(lieux: readonly string[]): string {
  const b = lieux.at(-1) ?? "";
  return lieux.length > 1 ? traduire("{a} et {b}", { a: lieux.slice(0, -1).join(", "), b }) : b;
}

/** Slips print where the station has a printer; the notice offers the others. */
function annoncerEnvoi(lignes: readonly Ligne[], articles: readonly ArticleCommande[], table: string): void {
  const { postes: ajoutes } = reglagesEtablissement();
  const ordre = stationsPreparation(ajoutes).map(({ id }) => id);
  const nomStation = (station: string) => nomStationPreparation(station, ajoutes);
  const { nom: serveur, fonction } = auteurNomFonction(donneesLocales.getState(), utilisateurCourant()._id);
  const options = { table, serveur, fonction, nomStation };

  const bons = bonsParStation(lignes, ordre);
  const equipes = stationsAvecImprimante();
  const directs = bons.filter(({ station }) => equipes.includes(station));
  const autres = bons.filter(({ station }) => !equipes.includes(station));
  // Not awaited: a slow printer holds up neither the notice nor the end of the send.
  if (directs.length) void imprimerFichesPreparation(directs, options);

  const lieux = joindreLieux(bons.map(({ station }) => lieuStation(station, nomStation(station))));
  // Paper needs no network.
  const enAttente = autres.length > 0 && sansReseau();
  notifier(enAttente ? titreEnAttente() : traduire("Commande envoyée"), {
    ton: enAttente ? "info" : "succes",
    detail: `${[compterArticles(quantiteArticles(articles)), lieux].filter(Boolean).join(" ")} · ${table}`,
    action: autres.length
      ? {
          libelle: traduire("Imprimer les fiches"),
          onClick: () => void imprimerFichesPreparation(autres, options, true),
        }
      : undefined,
  });
}

async function envoyerAuxStations(
  { commande, ouverture, libelle }: Destination,
  articles: readonly ArticleCommande[],
  { prefixe, rangs }: EssaiEnvoi,
): Promise<void> {
  // Slips are made from the lines that this gives back, so nothing prints before the write has
  // resolved.
  const lignes = await ecrireArticles({
    commande,
    ouverture,
    articles,
    rangs,
    prefixe,
    parId: utilisateurCourant()._id,
  });
  annoncerEnvoi(lignes, articles, libelle);
}

/**
 * Starts resolved, so that a session closed before any send has nothing to wait for.
 */
let enCours: Promise<unknown> = Promise.resolve();

/** Keeps what is typed and not sent when the application is about to close; gives what ends that. */
export const abriterCommande = (actuelle: () => CommandeGardee): (() => void) =>
  garderSession({
    avantDeconnexion: async () => {
      // The wait must come before `actuelle` is called: a send that fails puts its articles back
      // in the list, and one that succeeds leaves only what was added since. Read earlier, the
      // list could miss articles or keep some already sent.
      await enCours;
      await garderCommande(actuelle());
    },
  });

/**
 * Sends the list to the stations, or to the till for a role whose orders go through it. Gives the order that has it;
 * nothing when it failed: the articles are then back in the list. What is ordered meanwhile stays in it.
 */
export function envoyerCommande(affichee: AdditionAffichee): Promise<Destination["commande"] | undefined> {
  const envoi = envoyer(affichee);
  // A failed write is caught inside `envoyer`, so waiting on this promise doesn't stop the order
  // from being kept.
  enCours = envoi;
  return envoi;
}

async function envoyer(affichee: AdditionAffichee): Promise<Destination["commande"] | undefined> {
  // A snapshot for the whole send: after a failure the store may already hold another table, and
  // the order is then kept from these values.
  const { tableId, panier: articles, enRoute, repris } = etatCommande.getState();
  // An empty list, or a send already on its way, gives `undefined` without any notice.
  if (!articles.length || enRoute) return undefined;
  const { _id: parId, role } = utilisateurCourant();
  const { libelle: table, nouvelle, commande } = affichee;
  const encoreLa = () => etatCommande.getState().tableId === tableId;
  // A rank points into the list as it stands, and the send is about to take those articles out.
  etatCommande.setState({ noteDe: undefined });
  try {
    // The `await` is needed for a rejection to land in the `catch` below.
    return await envois.envoyer({
      commandeId: commande?._id,
      ecrire: async (pris, essai) => {
        const vers = destination(affichee, essai);
        const donnees = donneesLocales.getState();
        // Offers were set article by article while the list was typed; here they are worked out
        // over all the articles taken, at the server's time.
        const avecOffres = appliquerPromosLot(donnees, pris, maintenantServeur(), fuseauEtablissement());
        await (doitValiderParCaisse(role) ? envoyerALaCaisse : envoyerAuxStations)(vers, avecOffres, essai);
        // Comes after the write, so that a failure leaves the copy kept on the device in place.
        // The bill is the one shown before the send, as that is how the copy was filed.
        oublierCommande({ tableId, commandeId: commande?._id, parId });
        return vers.commande;
      },
      // What is ordered next goes to the bill just written, and no longer replaces the send that
      // was taken back.
      suite: (vers) => ({
        pour: vers._id,
        repris: undefined,
        // The screen follows a new counter sale to its record with the list as it stands.
        ...(tableId === TABLE_NOUVEAU_COMPTOIR && { tableId: vers.tableId }),
      }),
      encoreLa,
    });
  } catch (echec) {
    // What comes back stands before the article whose note was being typed.
    if (encoreLa()) etatCommande.setState({ noteDe: undefined });
    else
      void garderCommande({ tableId, table, commandeId: commande?._id, nouvelle, parId, repris, articles });
    // Shown even when the waiter has moved to another table, where the returned list can't be
    // seen.
    signalerEchec(echec, traduire("Échec de l'envoi"));
    return undefined;
  }
}
