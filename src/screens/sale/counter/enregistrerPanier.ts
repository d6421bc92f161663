import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexer, sommeDe } from "@/core/data/listes";
import { attendreLignes } from "@/core/data/magasin";
import { maintenantServeur } from "@/core/device/horloge";
import { jourLocal } from "@/core/settings/dates";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { commandeParId, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import type { LignePanier } from "@/domain/orders/panier";
import { affecterLotsLignes } from "@/domain/stock/lots";
import { ouvrirCommande } from "@/writers/sales/commandes";
import { envoyerLignes } from "@/writers/sales/lignes";
import { commandeEnCours, etatVente, rayonnages, vendeur } from "./etatVente";

/**
 * What a save writes under which ids. Kept after a failure, so that the next try completes it: a line that did not
 * change since is written under the same id, and an order already opened is not opened twice.
 */
interface Essai {
  commandeId: string;
  prefixe: string;
  rangs: Map<LignePanier, number>;
}
let essai: Essai | undefined;

function preparerEssai(lignes: readonly LignePanier[], commandeId: string | undefined): Essai {
  const repris =
    essai &&
    lignes.some((ligne) => essai?.rangs.has(ligne)) &&
    (!commandeId || essai.commandeId === commandeId);
  if (!essai || !repris)
    essai = {
      commandeId: commandeId ?? `commande:${nouvelId()}`,
      prefixe: `ligne:${nouvelId()}`,
      rangs: new Map(),
    };
  for (const ligne of lignes) if (!essai.rangs.has(ligne)) essai.rangs.set(ligne, essai.rangs.size);
  return essai;
}

const rangDe = ({ rangs }: Essai, ligne: LignePanier): number => rangs.get(ligne) ?? 0;

/** Every write has ended when this fails: a second try never meets the first. */
async function tousEcrits(ecritures: readonly unknown[]): Promise<void> {
  const echec = (await Promise.allSettled(ecritures)).find(({ status }) => status === "rejected");
  if (echec) throw (echec as PromiseRejectedResult).reason;
}

const LECTURES_MAXIMUM = 5;

/**
 * Until the store holds the order with so many lines. Read while the writers still add their journal entries: the sale
 * doesn't wait for those.
 */
async function attendreVente(commandeId: string, lignes: number, ecriture: Promise<void>): Promise<void> {
  let finie = false;
  const fin = ecriture.finally(() => {
    finie = true;
  });
  fin.catch(() => {});
  const presente = () => {
    const donnees = donneesLocales.getState();
    const presentes = indexer(donnees.lignes, "commandeId").get(commandeId)?.length ?? 0;
    return presentes >= lignes && !!commandeParId(donnees, commandeId);
  };
  for (let i = 0; i < LECTURES_MAXIMUM && !finie && !presente(); i++) await relireDonnees();
  if (presente()) return;
  await fin;
  void relireDonnees();
  await attendreLignes(commandeId, lignes);
}

/**
 * Writes the cart into the order of the sale, or into a new one, and gives its id; nothing when there is neither. What
 * is scanned meanwhile joins a cart of its own. After a failure the cart is whole again.
 */
export async function enregistrerPanier(): Promise<string | undefined> {
  const { panier: lignes } = etatVente.getState();
  const donnees = donneesLocales.getState();
  const courante = commandeEnCours(donnees);
  if (!lignes.length) return courante;

  const connue = courante && commandeParId(donnees, courante);
  const enCours = preparerEssai(lignes, connue ? courante : undefined);
  const { commandeId, prefixe } = enCours;
  const rangs = lignes.map((ligne) => rangDe(enCours, ligne));
  const premiereId = `${prefixe}:${String((rangs[0] ?? 0) + 1).padStart(2, "0")}`;
  etatVente.setState({ panier: [], envoi: { commandeId, lignes, premiereId } });
  try {
    const { _id: parId } = vendeur();
    const aujourdhui = jourLocal(maintenantServeur());
    const avecLots = affecterLotsLignes(lignes, rayonnages(donnees).lots, aujourdhui, donnees.rappelsLots);
    const articles = appliquerPromosLot(donnees, avecLots);
    const deja = indexer(donnees.lignes, "commandeId").get(commandeId) ?? [];
    const avant = deja.filter(({ _id }) => !_id.startsWith(prefixe)).length;
    const nouvelles = sommeDe(lignes, ({ servis = [] }) => 1 + servis.length);
    const commande = connue || { _id: commandeId, tableId: TABLE_COMPTOIR };
    // Asked for in this order, the database writes them in it; waiting for the one before the other would be felt.
    const ecriture = tousEcrits([
      connue ? undefined : ouvrirCommande(TABLE_COMPTOIR, parId, 1, commandeId),
      envoyerLignes(commande, articles, parId, {}, { prefixe, rangs }),
    ]);
    await attendreVente(commandeId, avant + nouvelles, ecriture);
    essai = undefined;
    etatVente.setState({ commandeId, envoi: undefined });
    return commandeId;
  } catch (echec) {
    etatVente.setState(({ panier }) => ({ panier: [...lignes, ...panier], envoi: undefined }));
    throw echec;
  }
}
