/**
 * What is decided of an appointment, an event or a stay is written with all that it changes on its order, in one write. Two
 * devices out of touch may each have decided: whatever they bring each other, the order comes to what the booking says.
 */

import { ajoutsDepuis } from "@/core/data/ajouts";
import type { Audit } from "@/core/data/documents/caisse";
import type { Collection, Collections } from "@/core/data/documents/collections";
import { type ADocument, cleId, type IdDe } from "@/core/data/documents/commun";
import type { Documents } from "@/core/data/documents/definitions";
import type { IdPersonne } from "@/core/data/documents/formes";
import { ecrireDocuments, horodatage, type Operation, tirerId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { lireListes } from "@/core/data/magasin";
import { maintenantServeur } from "@/core/device/horloge";
import { debutGarde, jourLocal } from "@/core/settings/dates";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import {
  type ChampsDossier,
  champsDossier,
  champsModifies,
  commandeDossier,
  type Dossier,
  dossierDeCommande,
  type GenreDossier,
  genreDossier,
  type IdDossier,
  instantParole,
  LISTES_DOSSIERS,
  lireDossier,
} from "@/domain/bookings/dossiers";
import { venteEvenement } from "@/domain/bookings/evenements";
import { venteRendezVous } from "@/domain/bookings/rendezVous";
import { venteSejour } from "@/domain/bookings/sejours";
import {
  baisseVente,
  type EcartVente,
  ecartVente,
  estSuivie,
  type VenteAttendue,
  venteReglee,
} from "@/domain/bookings/ventesDossiers";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { commandeParId, TABLE_COMPTOIR } from "@/domain/orders/commandes";
import { idRetrait, ligneEtServies } from "@/domain/orders/etatsLignes";
import { venteTravail } from "@/domain/workshop/travaux";
import { refuserReprise, sansVides } from "../ecriture";
import type { Champs } from "../fiches";
import { terminerVente, terminerVentes } from "../orders/cloturerAvecTicket";
import { ouvertureCommande } from "../orders/commandes";
import {
  DEJA_OUVERTE,
  entreeAnnulation,
  entreeLignes,
  type Ouverture,
  preparerAnnulation,
  preparerLignes,
} from "../orders/lignes";
import { deduireAcompte, preparerRemise } from "../orders/remises";
import { revendre } from "../orders/ventesContredites";

/** What each kind of booking expects of its order, today. */
const VENTES: {
  [G in GenreDossier]?: (
    donnees: Collections,
    dossier: Dossier<G>,
    aujourdhui: string,
    fuseau: string,
  ) => VenteAttendue | undefined;
} = {
  evenement: venteEvenement,
  rdv: venteRendezVous,
  sejour: venteSejour,
  travail: venteTravail,
};

type Retrait = Extract<ADocument<Operation>, { type: "annulation" }>;

const auteurs = ({ parole: { parId = "", valideParId = parId } }: VenteAttendue) => ({ parId, valideParId });

/** Lines that the order lacks, and what leaves the stock with those that stand. */
function preparerAjouts({ ajouts, sorties }: EcartVente, attendue: VenteAttendue) {
  const { commandeId, servieDepuis } = attendue;
  const { parId } = auteurs(attendue);
  const commande = { _id: commandeId, tableId: TABLE_COMPTOIR };
  return [
    ...ajouts.flatMap(({ article, prefixe, rang }) =>
      preparerLignes(commande, [servieDepuis ? article : { ...article, composition: undefined }], {
        parId,
        prefixe,
        rangs: [rang],
      }),
    ),
    ...sorties.flatMap(({ article: { intervenantId, ...article }, ligne }) =>
      preparerLignes(commande, [{ ...article, prix: 0, rattacheA: ligne._id }], {
        parId,
        prefixe: ligne._id as IdDe<"ligne">,
        rangs: [0],
      }),
    ),
  ];
}

/** Lines that the booking no longer has, with what was served along. */
function preparerRetraits(donnees: Collections, ecart: EcartVente, attendue: VenteAttendue): Retrait[] {
  const { motif } = attendue;
  const baisse = baisseVente(ecart) > 0;
  return ecart.retirees
    .flatMap((ligne) => ligneEtServies(donnees, ligne))
    .map((ligne) => ({
      // What took its place leaves the shelf anew: whoever counted it meanwhile would miss it twice.
      ...preparerAnnulation(ligne, { motif, ...auteurs(attendue), misDeCote: true }, idRetrait(ligne._id)),
      ...((!baisse || estSuivie(attendue, ligne)) && { remplacee: true as const }),
    }));
}

/** Discounts of the booking, and deposits kept of another one, that the order doesn't hold yet. */
function preparerAccords(donnees: Collections, { repris }: EcartVente, attendue: VenteAttendue) {
  const { commandeId, remise, articles } = attendue;
  const du = sommeDe(articles, montantLigne);
  return [
    ...(remise
      ? [preparerRemise({ commandeId, ...remise, ...auteurs(attendue) }, `remise:${cleId(commandeId)}`)]
      : []),
    ...repris.map((ligne) => deduireAcompte(ligne, du, auteurs(attendue))),
  ].filter((accord) => !indexerParId(donnees.remises).has(accord.remise._id));
}

/** The documents that bring an order in line, with what the journal says of them. */
function preparerVente<G extends GenreDossier>(
  donnees: Collections,
  dossier: Dossier<G>,
  attendue: VenteAttendue,
): Ouverture {
  const { commandeId, motif } = attendue;
  const { parId } = auteurs(attendue);
  const ecart = ecartVente(donnees, dossier, attendue);
  const ajouts = ecart.ajouts.map(({ article }) => article);
  const accords = preparerAccords(donnees, ecart, attendue);
  const ouverture =
    ecart.aOuvrir && ajouts.length
      ? ouvertureCommande({ tableId: TABLE_COMPTOIR, numero: 1, parId }, commandeId as IdDe<"commande">)
      : DEJA_OUVERTE;
  return {
    documents: [
      ...ouverture.documents,
      ...preparerAjouts(ecart, attendue),
      ...preparerRetraits(donnees, ecart, attendue),
      ...accords.map((accord) => accord.remise),
    ],
    recit: [
      ...ouverture.recit,
      ...(ajouts.length ? [entreeLignes(parId, ajouts)] : []),
      ...ecart.retirees.map((ligne) => entreeAnnulation(ligne, { motif, parId })),
      ...accords.map((accord) => accord.recit),
    ],
  };
}

/** A settled order leaves the device before its booking: what is said of that later opens no other. */
const oubliee = (
  donnees: Collections,
  { etapes }: Pick<Dossier<GenreDossier>, "etapes">,
  { commandeId }: VenteAttendue,
  maintenant: string,
): boolean => {
  const ouverture = etapes.find((etape) => etape.commandeId === commandeId)?.creeLe ?? maintenant;
  // While the past is on its way, the first day that is all here may be one to come.
  return ouverture < maintenant && ouverture < (debutGarde() ?? "") && !commandeParId(donnees, commandeId);
};

/** What a booking changes on its order, `ajouts` being about to be said of it. */
function suites(donnees: Collections, id: IdDossier, ajouts: readonly ADocument<Operation>[] = []) {
  const creeLe = horodatage();
  const dossier = lireDossier(
    donnees,
    id,
    ajouts.map((ajout) => ({ ...ajout, creeLe })),
  ) as Dossier<never> | undefined;
  const due =
    dossier &&
    VENTES[genreDossier(id)]?.(donnees, dossier, jourLocal(maintenantServeur()), fuseauEtablissement());
  const attendue = due && !oubliee(donnees, dossier, due, creeLe) && venteReglee(donnees, due);
  return attendue ? preparerVente(donnees, dossier, attendue) : DEJA_OUVERTE;
}

/** Whoever decides has the last word, though the clock of their device be behind that of an earlier author. */
function instantSuivant({
  modifs,
  etapes,
}: Pick<Dossier<GenreDossier>, "modifs" | "etapes">): string | undefined {
  const dernier = [...modifs, ...etapes].map(instantParole).sort().at(-1) ?? "";
  return dernier < horodatage() ? undefined : new Date(Date.parse(dernier) + 1).toISOString();
}

type Fiche<G extends GenreDossier> = ADocument<Documents[G]>;

/** The first record of a booking. */
export const ficheDossier = <G extends GenreDossier>(
  id: IdDe<G>,
  champs: Champs<Documents[G]>,
  parId: IdPersonne,
): Fiche<G> => sansVides({ ...champs, _id: id, type: genreDossier(id), parId }) as unknown as Fiche<G>;

/**
 * A change, from what its author had before their eyes to what they saved; none when they are the same. `valideParId`: who
 * approved a lower price.
 */
export function modifDossier<G extends GenreDossier>(
  id: IdDe<G>,
  { avant, apres }: { avant: ChampsDossier<G>; apres: ChampsDossier<G> },
  parId: IdPersonne,
  valideParId = parId,
): readonly ADocument<Operation>[] {
  const genre = genreDossier(id) as G;
  const modifies = champsModifies(genre, avant, apres);
  if (!modifies.length) return [];
  const modif = {
    // Whoever passes the whole booking stores what can be changed of it.
    ...champsDossier(genre, { base: apres as Documents[G], modifs: [] }),
    _id: tirerId(`${genre}_modif`),
    type: `${genre}_modif`,
    [`${genre}Id`]: id,
    modifies,
    parId,
    valideParId: valideParId === parId ? undefined : valideParId,
  };
  return [sansVides(modif) as unknown as ADocument<Operation>];
}

type Etape<G extends GenreDossier> = Documents[`${G}_etape`];

/** A step, which happens once. */
export const etapeDossier = <G extends GenreDossier>(
  id: IdDe<G>,
  nom: Etape<G>["etape"],
  champs: Omit<Champs<Etape<G>>, "etape" | "decideLe" | `${G}Id`>,
  parId: IdPersonne,
): ADocument<Operation> => {
  const genre = genreDossier(id);
  const type = `${genre}_etape`;
  const fait = { ...champs, _id: `${type}:${id}:${nom}`, type, etape: nom, [`${genre}Id`]: id, parId };
  return sansVides(fait) as unknown as ADocument<Operation>;
};

/** What a second try says otherwise than the first one, which was written although it seemed to fail: as if said then. */
function redire<G extends GenreDossier>(
  id: IdDe<G>,
  connu: Dossier<G>,
  documents: readonly ADocument<Operation>[],
): readonly ADocument<Operation>[] {
  const fiche = documents.find(({ _id }) => _id === id) as Documents[G] | undefined;
  if (!fiche) return [];
  const genre = genreDossier(id) as G;
  const avant = champsDossier(genre, connu);
  const apres = champsDossier(genre, { base: fiche, modifs: [] });
  const modifs = modifDossier(id, { avant, apres }, fiche.parId ?? "");
  if (modifs.length) refuserReprise(cleId(id), connu.base);
  return modifs.map((modif) => ({
    ...modif,
    decideLe: connu.base.creeLe,
  }));
}

/**
 * Writes what was decided of a booking, whatever else happened with it, and what its order has to hold from now on. A second
 * try completes the first.
 */
export async function ecrireDossier(
  id: IdDossier,
  documents: readonly ADocument<Operation>[],
  ...recit: readonly ADocument<Audit>[]
): Promise<void> {
  if (!documents.length) return;
  const donnees = await lireListes();
  const connu = lireDossier<GenreDossier>(donnees, id);
  const decideLe = connu && instantSuivant(connu);
  const genre = genreDossier(id);
  const paroles = [`${genre}_modif`, `${genre}_etape`];
  const dates = [
    ...documents.map((un) => (decideLe && paroles.includes(un.type) ? { ...un, decideLe } : un)),
    ...(connu ? redire(id, connu, documents) : []),
  ];
  const { documents: vente, recit: suite } = suites(donnees, id, dates);
  await ecrireDocuments([...dates, ...vente], ...recit, ...suite);
}

/** Before a step that closes the order: it comes to what it has to hold once that is taken. */
export async function preparerFin(id: IdDossier, etape: ADocument<Operation>): Promise<void> {
  const { documents, recit } = suites(await lireListes(), id, [etape]);
  if (documents.length) await ecrireDocuments(documents, ...recit);
}

/** Before money is taken for a booking. True when its order wasn't yet what it should be. */
export async function alignerVente(commandeId: string): Promise<boolean> {
  const donnees = await lireListes();
  const id = dossierDeCommande(donnees, commandeId);
  return !!id && aligner(donnees, id);
}

async function aligner(donnees: Collections, id: IdDossier): Promise<boolean> {
  const { documents } = suites(donnees, id);
  if (documents.length) await ecrireDocuments(documents);
  await terminerDossier(documents.length ? await lireListes() : donnees, id);
  return documents.length > 0;
}

/** Its bills that were closed here, and changed or paid elsewhere, have tickets for all that they sold. */
async function terminerDossier(donnees: Collections, id: IdDossier): Promise<void> {
  const dossier = lireDossier<GenreDossier>(donnees, id);
  if (!dossier) return;
  const commandes = [
    commandeDossier(genreDossier(id), dossier),
    ...dossier.etapes.map((un) => un.commandeId),
  ];
  for (const commandeId of new Set(commandes)) if (commandeId) await terminerVente(donnees, commandeId);
}

interface Parole {
  _id: string;
  commandeId?: string;
  rdvId?: string;
  evenementId?: string;
  sejourId?: string;
  travailId?: string;
}

/** Those whose order is here: one that was settled may have to be put right too. */
const avecVente = (donnees: Collections): IdDossier[] =>
  donnees.commandes.flatMap(({ _id }) => dossierDeCommande(donnees, _id) ?? []);

const LISTES_VENTES = ["lignes", "annulations", "paiements", "clotures", "tickets"] as const;

/** The bookings of which something came in since a state of the lists, on them or on their orders. */
function dossiersTouches(avant: Collections, apres: Collections): Iterable<IdDossier> {
  const venus = (listes: readonly Collection[]) =>
    listes.map((liste) => ajoutsDepuis<object>(avant[liste], apres[liste]) as readonly Parole[] | undefined);
  const [paroles, ventes] = [venus(LISTES_DOSSIERS), venus(LISTES_VENTES)];
  // Two devices have written the same step, or the same ticket: one of them was replaced.
  if ([...paroles, ...ventes].includes(undefined)) return avecVente(apres);
  const ids = paroles.flatMap((siennes = []) =>
    siennes.map(
      ({ _id, rdvId, evenementId, sejourId, travailId }) =>
        rdvId ?? evenementId ?? sejourId ?? travailId ?? _id,
    ),
  );
  const commandes = ventes.flatMap((siennes = []) => siennes.map(({ commandeId = "" }) => commandeId));
  const vendus = [...new Set(commandes)].flatMap((id) => dossierDeCommande(apres, id) ?? []);
  return new Set([...(ids as IdDossier[]), ...vendus]);
}

/**
 * To call when the lists have changed, and once without `avant` when the application starts: what other devices decided, or
 * sold, reaches the orders, whichever device hears of it first.
 */
export async function alignerVentes(donnees: Collections, avant?: Collections): Promise<void> {
  for (const id of avant ? dossiersTouches(avant, donnees) : avecVente(donnees)) await aligner(donnees, id);
  await revendre(donnees);
  await terminerVentes(donnees, avant);
}
