/** A device without its screens: the application's start, writers and store, driven by a journey. */

import { libelleSynchro } from "@/app/frame/routesNavigation";
import { demarrerDonnees, type EtatDemarrage } from "@/app/start/demarrerDonnees";
import { baseOperations } from "@/core/data/bases";
import type { IdDe } from "@/core/data/documents/commun";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocuments } from "@/core/data/ecrireDocument";
import { notificationsEnCours } from "@/core/device/notifications";
import { etatReplication } from "@/replication/etatReplication";
import { cloturerCommande, ouvrirCommande } from "@/writers/orders/commandes";
import { changerEtatLigne, envoyerLignes } from "@/writers/orders/lignes";
import { ecrireTicket } from "@/writers/orders/paiements";
import { enregistrerPaiement } from "@/writers/orders/paiementsEssai";
import { soiree } from "./soiree.page";

const PAR = "utilisateur:mireille" as const;

/** One whole sale at a table; `noter` hears of each document as soon as its writer has returned. */
async function vendre(nom: string, noter: (id: string) => void = () => {}): Promise<void> {
  const commande = await ouvrirCommande("table:t1", PAR, 1, `commande:${nom}`);
  noter(commande._id);
  const articles: ArticleCommande[] = [1, 2, 3].map((n) => ({
    produitId: `produit:p0-${n}`,
    nom: `Plat ${n}`,
    prix: 1000 * n,
    qte: 1,
    station: "cuisine",
  }));
  const lignes = await envoyerLignes(commande, articles, { parId: PAR, prefixe: `ligne:${nom}` });
  for (const { _id } of lignes) noter(_id);
  await changerEtatLigne(lignes[0]!._id, "servie", PAR);
  const paiement = await enregistrerPaiement(
    { commandeId: commande._id, montant: 6000, mode: "especes", caissierId: PAR, sessionId: "session:1" },
    undefined,
    `paiement:${nom}`,
  );
  noter(paiement._id);
  const ticket = await ecrireTicket({
    numero: nom,
    commandeId: commande._id,
    commandes: [commande._id],
    table: "T1",
    serveur: "Mireille",
    caissierId: PAR,
    lignes: articles.map(({ nom: plat, prix, qte }) => ({ nom: plat, prix, qte })),
    brut: 6000,
    remise: 0,
    net: 6000,
    paiements: [{ mode: "especes", montant: 6000 }],
  });
  noter(ticket._id);
  await cloturerCommande(commande._id, PAR);
  noter(`cloture:${commande._id}`);
}

const appareil = {
  etat: {} as EtatDemarrage,

  async demarrer() {
    demarrerDonnees((etat) => Object.assign(appareil.etat, etat));
    await new Promise<void>((pret, echec) => {
      const regarder = () => {
        if (appareil.etat.echec) echec(new Error(appareil.etat.echec));
        else if (donneesLocales.getState().pret) pret();
        else setTimeout(regarder, 20);
      };
      regarder();
    });
  },

  vendre: (nom: string) => vendre(nom),

  /** Sells without a pause until the page dies or `nombre` is reached, telling each document that was stored. */
  async vendreEnContinu(prefixe: string, nombre: number) {
    const { noterEcrit } = globalThis as unknown as { noterEcrit(ids: string[]): void };
    for (let n = 0; n < nombre; n++) await vendre(`${prefixe}-${n}`, (id) => noterEcrit([id]));
  },

  ecrire: (document: Parameters<typeof ecrireDocuments>[0][number]) => ecrireDocuments([document]),

  /** Writes documents until one is refused; tells how many were stored, and the reason. */
  async remplir(prefixe: string, taille: number) {
    for (let n = 0; ; n++) {
      const texte = Array.from({ length: taille / 10 }, () => Math.random().toString(36).slice(2, 12)).join(
        "",
      );
      const refus = await baseOperations.put({ _id: `ligne:${prefixe}-${n}`, type: "ligne", texte }).then(
        () => undefined,
        (erreur: Error) => erreur.message,
      );
      if (refus) return { ecrits: n, refus };
    }
  },

  /** Whether the next start finds the documents in blocks. */
  aDesBlocs: () =>
    baseOperations.get("_local/magasin").then(
      () => true,
      () => false,
    ),

  async joindre(_id: IdDe<"document_employe">, texte: string) {
    const fichier = { content_type: "text/plain", data: new Blob([texte], { type: "text/plain" }) };
    const piece = {
      employeId: "",
      nature: "piece",
      nom: "",
      mime: "text/plain",
      taille: texte.length,
    } as const;
    await ecrireDocuments([{ ...piece, _id, type: "document_employe", _attachments: { fichier } }]);
  },

  async lireFichier(id: string) {
    return ((await baseOperations.getAttachment(id, "fichier")) as Blob).text();
  },

  /** Every operation of the device with its revision. */
  async contenu(): Promise<[string, string][]> {
    const { rows } = await baseOperations.allDocs();
    return rows.map(({ id, value }) => [id, value.rev]);
  },

  /** Ids that a list of the store shows. */
  liste: (nom: "commandes" | "lignes" | "paiements" | "tickets" | "clotures") =>
    donneesLocales.getState()[nom].map(({ _id }) => _id),

  soiree,

  sync: () => etatReplication.getState().sync,
  /** What the dot of the header says. */
  etatAffiche: () => libelleSynchro(etatReplication.getState()).texte,
  notifications: () => notificationsEnCours.getState().liste.map(({ titre }) => titre),
};

export type Appareil = typeof appareil;
Object.assign(globalThis, { appareil });
