import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexer, sommeDe } from "@/core/data/listes";
import { attendreLignes } from "@/core/data/magasin";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { medicamentsListes, medicamentsNonInscrits } from "@/domain/catalogue/medicaments";
import { appliquerPromosLot } from "@/domain/offers/promosLot";
import { commandeParId, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import type { LignePanier } from "@/domain/orders/panier";
import { affecterLotsLignes } from "@/domain/stock/lots";
import { ouvrirCommande } from "@/writers/sales/commandes";
import { envoyerLignes } from "@/writers/sales/lignes";
import {
  commandeEnCours,
  etatVente,
  fermerDialogue,
  occuper,
  ouvrirDialogue,
  quitterCommande,
  rayonnages,
  relireDonnees,
  type VenteEncaissee,
  vendeur,
} from "./etatVente";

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

/**
 * Writes the cart into the order of the sale, or into a new one, and gives its id; nothing when there is neither. What
 * is scanned meanwhile joins a cart of its own. After a failure the cart is whole again.
 */
export async function enregistrerPanier(): Promise<string | undefined> {
  const { panier: lignes } = etatVente.getState();
  const donnees = donneesLocales.getState();
  const courante = commandeEnCours(donnees);
  if (!lignes.length) return courante;

  const { _id: parId } = vendeur();
  const connue = courante && commandeParId(donnees, courante);
  const enCours = preparerEssai(lignes, connue ? courante : undefined);
  const { commandeId, prefixe } = enCours;
  const rangs = lignes.map((ligne) => rangDe(enCours, ligne));
  const premiereId = `${prefixe}:${String((rangs[0] ?? 0) + 1).padStart(2, "0")}`;
  etatVente.setState({ panier: [], envoi: { commandeId, lignes, premiereId } });
  try {
    const commande = connue || (await ouvrirCommande(TABLE_COMPTOIR, parId, 1, commandeId));
    const aujourdhui = jourLocal(maintenantServeur());
    const avecLots = affecterLotsLignes(lignes, rayonnages(donnees).lots, aujourdhui, donnees.rappelsLots);
    const articles = appliquerPromosLot(donnees, avecLots);
    const presentes = indexer(donnees.lignes, "commandeId").get(commandeId) ?? [];
    const avant = presentes.filter(({ _id }) => !_id.startsWith(prefixe)).length;
    await envoyerLignes(commande, articles, parId, {}, { prefixe, rangs });
    essai = undefined;
    void relireDonnees();
    await attendreLignes(commandeId, avant + sommeDe(lignes, ({ servis = [] }) => 1 + servis.length));
    etatVente.setState({ commandeId, envoi: undefined });
    return commandeId;
  } catch (echec) {
    etatVente.setState(({ panier }) => ({ panier: [...lignes, ...panier], envoi: undefined }));
    throw echec;
  }
}

export const ouvrirEncaissement = (commandeId: string) => ouvrirDialogue({ nom: "encaissement", commandeId });

/** Saves the cart and takes its payment, once the prescription of its regulated drugs is in the register. */
export async function encaisserVente(): Promise<void> {
  const { panier, clientId } = etatVente.getState();
  if (!clientId && panier.some(({ forfait }) => forfait)) {
    demanderClientForfait("erreur");
    return;
  }
  await occuper(async () => {
    let commandeId = await enregistrerPanier();
    // An article scanned during the save is of the same customer: it is paid with the others.
    while (etatVente.getState().panier.length) commandeId = await enregistrerPanier();
    if (!commandeId) return;
    const donnees = donneesLocales.getState();
    const listes = medicamentsListes(lignesActives(donnees, commandeId), donnees.produits);
    const inscrites = indexer(donnees.ordonnances, "commandeId").get(commandeId) ?? [];
    const lignes = medicamentsNonInscrits(listes, inscrites);
    if (lignes.length) ouvrirDialogue({ nom: "ordonnance", commandeId, lignes });
    else ouvrirEncaissement(commandeId);
  });
}

/** A package of sessions is sold in somebody's name. */
export function demanderClientForfait(ton: "erreur" | "info"): void {
  notifier(traduire("Choisissez le client du forfait"), {
    ton,
    detail: traduire("Le forfait est à son nom : ses séances lui serviront aux prochaines visites."),
  });
  ouvrirDialogue({ nom: "client" });
}

/** The payment dialog has settled the sale: the next one can begin. */
export function venteSoldee(commandeId: string, vente?: VenteEncaissee): void {
  fermerDialogue();
  quitterCommande(commandeId);
  etatVente.setState(({ panier }) => ({ venteFaite: panier.length ? undefined : vente }));
}
