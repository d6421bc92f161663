import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { fuseauEtablissement, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketAddition } from "@/devices/tickets/ticketVente";
import { texteOptions } from "@/domain/catalogue/options";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { remiseForfaits } from "@/domain/offers/forfaits";
import { additionPayee } from "@/domain/orders/additionPayee";
import { groupeCommandes } from "@/domain/orders/commandes";
import { commandeClientDe } from "@/domain/orders/commandesClients";
import { regrouperLignesTicket } from "@/domain/orders/contenuTicket";
import { articlesAjoutes } from "@/domain/orders/effetPromosLot";
import type { LignePanier } from "@/domain/orders/panier";
import type { PartRemise } from "@/domain/orders/prixPayes";
import { cloturerCommande } from "@/writers/orders/commandes";
import { accorderRemise } from "@/writers/orders/remises";
import { changerLigne, seriesVente } from "./ajouterAuPanier";
import { enregistrerPanier, idLignePanier, passerAuSuivant } from "./enregistrerPanier";
import {
  actualiserPrixPanier,
  changerPanier,
  chiffresEnCours,
  clientEnCours,
  etatVente,
  type FenetreVente,
  fermerFenetre,
  limiteVente,
  occuper,
  ouvrirFenetre,
  quantiteVente,
} from "./etatVente";
import { ajouterForfait } from "./ForfaitsVente";

/** Nobody for a walk-in customer. The prices follow the customer, and the packages sold are put in their name. */
export function choisirClientVente(client?: Pick<ClientDeCompte, "_id" | "tarif">): void {
  const { forfaitEnAttente } = etatVente.getState();
  etatVente.setState({ clientId: client?._id, forfaitEnAttente: undefined, fenetre: undefined });
  changerPanier((panier) =>
    actualiserPrixPanier(panier, client?.tarif).map((ligne) =>
      client && ligne.forfait ? { ...ligne, forfait: { ...ligne.forfait, clientId: client._id } } : ligne,
    ),
  );
  if (client && forfaitEnAttente) ajouterForfait(forfaitEnAttente, client._id);
}

/** A promotion that begins lowers what the cart already holds; by itself, time takes back nothing that was announced. */
export function baisserPrixPanier(): void {
  const { panier } = etatVente.getState();
  const baisses = actualiserPrixPanier(panier).map((ligne, i) => {
    const annoncee = panier[i] as LignePanier;
    return ligne.prix < annoncee.prix ? ligne : annoncee;
  });
  if (baisses.some((ligne, i) => ligne !== panier[i])) changerPanier(() => baisses);
}

/** A price that somebody changes counts at once, and the seller hears of it: the customer was told another one. */
export const suivrePrixPanier = (): (() => void) =>
  donneesLocales.subscribe(({ produits }, { produits: avant }) => {
    const { panier } = etatVente.getState();
    if (produits === avant || !panier.length) return;
    const [actuels, anciens] = [indexerParId(produits), indexerParId(avant)];
    const suivis = actualiserPrixPanier(panier).map((ligne, i) =>
      actuels.get(ligne.produitId) === anciens.get(ligne.produitId) ? (panier[i] as LignePanier) : ligne,
    );
    const changes = suivis.flatMap(({ nom, prix }, i) => {
      const annonce = panier[i]?.prix ?? prix;
      return prix === annonce ? [] : `${nom} : ${formaterMontant(annonce)} → ${formaterMontant(prix)}`;
    });
    if (!changes.length) return;
    changerPanier(() => suivis);
    notifier(traduirePluriel(changes.length, "Prix modifié", "Prix modifiés"), {
      ton: "info",
      detail: joindre(...changes),
    });
  });

/** A device may have been scanned again since its line was taken away: it is sold once. */
function sansSeriesVente(lignes: readonly LignePanier[]): LignePanier[] {
  const presentes = seriesVente();
  return lignes.flatMap((ligne) => {
    if (!ligne.series) return ligne;
    const series = ligne.series.filter(({ numero }) => !presentes.includes(numero));
    return series.length ? { ...ligne, series, qte: series.length } : [];
  });
}

/** Forgets what was not saved; many articles can be brought back, since the button is near others. */
export function viderPanier(): void {
  const { panier: oublie } = etatVente.getState();
  changerPanier(() => []);
  if (oublie.length > 1)
    notifier(traduire("Panier vidé"), {
      ton: "info",
      action: {
        libelle: traduire("Annuler¦défaire"),
        onClick: () => {
          const revenues = sansSeriesVente(oublie);
          changerPanier((panier) => actualiserPrixPanier([...revenues, ...panier]));
        },
      },
    });
}

/** Of articles whose stock doesn't count. */
const QUANTITE_MAXIMALE = 9999;

/** The largest quantity that the stock allows for a line; one already above it can stay as it is. */
export function quantiteMaxLigne({ produitId, qte, unite }: LignePanier): number {
  const produit = indexerParId(donneesLocales.getState().produits).get(produitId);
  if (!produit) return qte;
  const limite = limiteVente(produit);
  if (!Number.isFinite(limite)) return QUANTITE_MAXIMALE;
  const pieces = unite?.quantite ?? 1;
  const autres = quantiteVente(produitId) - qte * pieces;
  return Math.max(qte, Math.floor((limite - autres) / pieces));
}

/** What a unit of a line costs when so many are sold: a discount is a part of that. */
export const prixPourQuantite = (ligne: LignePanier, qte: number): number =>
  actualiserPrixPanier([{ ...ligne, qte }])[0]?.prix ?? ligne.prix;

/** What a line costs when so many are sold, with the offers that they earn. */
export function coutPourQuantite(ligne: LignePanier, qte: number): number {
  const donnees = donneesLocales.getState();
  const { panier, commandeId } = etatVente.getState();
  const change = actualiserPrixPanier(panier.map((une) => (une === ligne ? { ...une, qte } : une)));
  const moment = { maintenant: maintenantServeur(), fuseau: fuseauEtablissement() };
  const ajouts = articlesAjoutes(donnees, { panier: change, ...moment });
  const voulue = ajouts[panier.indexOf(ligne)];
  return voulue ? additionPayee(donnees, commandeId ?? "", ajouts).cout(voulue).montant : 0;
}

/** `taux`: percent off this line. */
export function validerLignePanier(
  index: number,
  changee: Pick<LignePanier, "qte" | "intervenantId">,
  taux = 0,
): void {
  fermerFenetre();
  const ligne = etatVente.getState().panier[index];
  if (!ligne) return;
  const remiser = () => {
    if (taux) void ouvrirRemise({ ligneId: idLignePanier(index), taux, nom: ligne.nom });
  };
  const { qte, intervenantId } = changee;
  // A line that stays as it was stays the same object: a second try after a failure knows it again.
  if (ligne.qte === qte && ligne.intervenantId === intervenantId) remiser();
  else changerLigne({ index, plus: qte - ligne.qte }, changee, remiser);
}

/** A discount is given on an order, or on one article of it: the cart is saved first. */
export const ouvrirRemise = (
  article?: Extract<FenetreVente, { genre: "remise" }>["article"],
): Promise<unknown> =>
  occuper(async () => {
    if (!(await enregistrerPanier())) return;
    ouvrirFenetre({ genre: "remise", id: tirerId("remise"), article });
  });

export async function appliquerRemise(
  id: IdDe<"remise">,
  part: PartRemise,
  motif: string,
  valideParId: IdPersonne,
): Promise<void> {
  const { commandeId } = etatVente.getState();
  if (!commandeId) return;
  const commandes = groupeCommandes(donneesLocales.getState(), commandeId);
  const auteurs = { parId: utilisateurCourant()._id, valideParId };
  await accorderRemise({ ...part, commandeId, commandes, motif, ...auteurs }, id);
  await relireDonnees();
  notifier(traduire("Remise appliquée"), {
    detail: `${formaterMontant(part.montant)} · ${traduireStocke(motif)}`,
  });
  fermerFenetre();
}

/** The bill for the customer, before the payment. Nothing is saved. */
export function imprimerNote(): void {
  const donnees = donneesLocales.getState();
  const { panier, commandeId } = etatVente.getState();
  const { enregistrees, totaux, taxeSejour } = chiffresEnCours();
  const fiche = commandeId && commandeClientDe(donnees, commandeId);
  const duPanier = panier.map(({ nom, qte, prix, poids, mesure, options }) => {
    const choix = texteOptions(options);
    return { nom: choix ? `${nom} (${choix})` : nom, qte, prix, poids, mesure };
  });
  void imprimerTicket(
    traduire("Note"),
    ticketAddition({
      etablissement: reglagesEtablissement(),
      client: clientEnCours()?.nom ?? (fiche ? fiche.client.nom : undefined),
      caissier: utilisateurCourant().nom,
      lignes: [...regrouperLignesTicket(enregistrees), ...duPanier],
      ...totaux,
      forfaits: commandeId ? remiseForfaits(additionPayee(donnees, commandeId)) : undefined,
      taxeSejour,
    }),
  );
}

/** Closes an order that holds nothing, without a ticket. */
export const abandonnerVente = (): Promise<unknown> =>
  occuper(async () => {
    const { commandeId } = etatVente.getState();
    if (!commandeId) return;
    await cloturerCommande(commandeId, utilisateurCourant()._id);
    passerAuSuivant();
  });
