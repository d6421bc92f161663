import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { EtapeSejour, Menage, Sejour } from "@/core/data/documents/reservations";
import type { Ticket } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { enFrancais } from "@/core/i18n/traduire";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import type { EtatChambre } from "@/domain/bookings/chambresDuJour";
import { idCommandeDossier } from "@/domain/bookings/dossiers";
import {
  type ChampsSejour,
  comptesSejour,
  departMaintenant,
  montantSejour,
  type SejourSuivi,
  sejourArrive,
} from "@/domain/bookings/sejours";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";
import { soldeDossier } from "@/domain/bookings/ventesDossiers";
import { commandeParId, estCloturee } from "@/domain/orders/commandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { recitModification } from "../ecriture";
import { creerFiche, faitPrecedent } from "../fiches";
import { cloturerAvecTicket } from "../orders/cloturerAvecTicket";
import { reunirCommandes } from "../orders/commandes";
import { ecrireDossier, etapeDossier, ficheDossier, modifDossier } from "./dossiers";

type IdSejour = IdDe<"sejour">;
type Suites = Pick<EtapeSejour, "commandeId" | "paye">;

const etape = (
  { _id: id, depart }: Pick<SejourSuivi, "_id" | "depart">,
  nom: EtapeSejour["etape"],
  parId: IdPersonne,
  suites: Suites = {},
) => ({
  document: etapeDossier(id, nom, { ...suites, depart }, parId),
  recit: entree(parId, `sejour.${nom}`, id),
});

export const entreeSejour = ({ numero, client }: Pick<Sejour, "numero" | "client">, parId: IdPersonne) =>
  entree(parId, "sejour.creation", `${numero} · ${client.nom}`);

/**
 * `ouverture`: the guest leaves a deposit, or is there already, which opens their bill. Gives its id.
 */
export async function creerSejour(
  champs: ChampsSejour & Pick<Sejour, "numero">,
  parId: IdPersonne,
  id: IdSejour,
  ouverture?: "acompte" | "arrivee",
): Promise<string> {
  const commandeId = idCommandeDossier(id);
  const suite = ouverture && etape({ ...champs, _id: id }, ouverture, parId, { commandeId });
  await ecrireDossier(
    id,
    [ficheDossier(id, champs, parId), ...(suite ? [suite.document] : [])],
    entreeSejour(champs, parId),
    ...(suite ? [suite.recit] : []),
  );
  return commandeId;
}

interface Changement {
  avant: ChampsSejour;
  apres: ChampsSejour;
}

function entreeModification({ avant, apres }: Changement, parId: IdPersonne) {
  const total = (sejour: ChampsSejour) => montantSejour(sejour, fuseauEtablissement()) + (sejour.retenu ?? 0);
  const totaux = { avant: total(avant), apres: total(apres) };
  return entree(parId, "sejour.modification", recitModification(apres.client.nom, totaux));
}

const changerSejour = (id: IdSejour, changement: Changement, parId: IdPersonne, valideParId = parId) =>
  ecrireDossier(id, modifDossier(id, changement, parId, valideParId), entreeModification(changement, parId));

/**
 * `avant`: what the person had before their eyes. `valideParId`: who approved a lower price. Of a guest who stays on after
 * all, nothing is kept for nights that they don't use.
 */
export const modifierSejour = (
  id: IdSejour,
  { avant, apres }: Changement,
  parId: IdPersonne,
  valideParId?: IdPersonne,
): Promise<void> => {
  const retenu = apres.depart === avant.depart ? avant.retenu : undefined;
  return changerSejour(id, { avant, apres: { ...apres, retenu } }, parId, valideParId);
};

export async function etapeSejour(
  sejour: Pick<SejourSuivi, "_id" | "depart">,
  nom: EtapeSejour["etape"],
  parId: IdPersonne,
  suites?: Suites,
) {
  const { document, recit } = etape(sejour, nom, parId, suites);
  await ecrireDossier(sejour._id, [document], recit);
}

/** The guest doesn't come; what they had paid has been given back by then, or is kept. */
export async function annulerSejour(
  sejour: SejourSuivi,
  nom: "absent" | "annule",
  fuseau: string,
  parId: IdPersonne,
) {
  const paye = soldeDossier(comptesSejour(await lireListes(), sejour, fuseau));
  await etapeSejour(sejour, nom, parId, { paye });
}

/** Opens the bill of a stay to come, for its deposit. Gives its id. */
export async function ouvrirNoteSejour(sejour: SejourSuivi, parId: IdPersonne): Promise<string> {
  const commandeId = sejour.commandeId ?? idCommandeDossier(sejour._id);
  await etapeSejour(sejour, "acompte", parId, { commandeId });
  return commandeId;
}

type Moment = Parameters<typeof sejourArrive>[1];

/** The guest is there: their bill is open from now on. */
export async function arriveeSejour(
  sejour: SejourSuivi,
  moment: Moment,
  parId: IdPersonne,
  valideParId = parId,
) {
  const { _id: id } = sejour;
  const arrive = sejourArrive(sejour, moment);
  const commandeId = sejour.commandeId ?? idCommandeDossier(id);
  const { document, recit } = etape(arrive, "arrivee", parId, { commandeId });
  const changement = { avant: sejour, apres: arrive };
  const modifs = modifDossier(id, changement, parId, valideParId);
  const recits = modifs.length ? [entreeModification(changement, parId)] : [];
  await ecrireDossier(id, [...modifs, document], ...recits, recit);
}

/**
 * The guest leaves: the stay ends now, and what they paid for nights that they don't use stays earned. Gives the ticket of a
 * bill that owes nothing, which ends the stay; nothing while something is still to be paid. `valideParId`: who approved a
 * lower bill.
 */
export async function departSejour(
  sejour: SejourSuivi,
  moment: Pick<Moment, "maintenant" | "fuseau">,
  parId: IdPersonne,
  valideParId = parId,
): Promise<{ ticket?: Ticket | undefined } | undefined> {
  const { _id: id, commandeId = "" } = sejour;
  let donnees = await lireListes();
  const { parti, change } = departMaintenant(donnees, sejour, moment);
  if (change && commandeParId(donnees, commandeId) && !estCloturee(donnees, commandeId)) {
    await changerSejour(id, { avant: sejour, apres: parti }, parId, valideParId);
    donnees = await lireListes();
  }
  const { reste, paye, enTrop } = totauxCommande(donnees, commandeId);
  if (reste > 0) return undefined;
  const ticket = commandeId ? await cloturerAvecTicket(donnees, commandeId, parId) : undefined;
  await etapeSejour(parti, "depart", parId, { paye: paye - enTrop });
  return { ticket };
}

export function enregistrerMenage(
  { chambre: { _id: chambreId, nom }, quittee }: Pick<EtatChambre, "chambre" | "quittee">,
  parId: IdPersonne,
  id: IdDe<"menage">,
): Promise<Menage> {
  const menage = {
    chambreId,
    apres: quittee || undefined,
    remplace: faitPrecedent("menages", chambreId),
  };
  return creerFiche("menage", menage, entree(parId, "menage", nom), id);
}

/** The order joins the bill of a guest, and is paid with it. */
export const porterSurLaChambre = (
  donnees: Collections,
  commandeId: string,
  { commandeId: dans, chambre, client }: SejourPresent,
  parId: IdPersonne,
): Promise<void> => {
  const detail = enFrancais("Sur la chambre {chambre} · {client}", { chambre, client: client.nom });
  return reunirCommandes(donnees, { commandeId, dans, detail }, parId);
};
