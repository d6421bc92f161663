/** A stay as it is booked, opened or changed. */

import type { Ressource } from "@/core/data/documents/catalogue";
import type { BlocClient } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { TaxeSejour } from "@/core/data/documents/parametres";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules } from "@/core/settings/jours";
import { plein } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { tarifsPassage } from "./chambres";
import {
  arriveeMaintenant,
  type ChampsSejour,
  chevauchementsSejour,
  debutSejour,
  type Formule,
  finPassage,
  finSejour,
  formulesChambre,
  genesArrivee,
  ligneTaxeSejour,
  montantSejour,
  prixFormule,
  type SejourSuivi,
} from "./sejours";

export const piecesIdentite = {
  cni: traduire("Carte nationale d’identité"),
  passeport: traduire("Passeport"),
  recepisse: traduire("Récépissé de CNI"),
  permis: traduire("Permis de conduire"),
  sejour: traduire("Carte de séjour"),
} as const;

/** What the police asks of each traveller. */
export type Voyageur = Partial<
  Record<
    | "piece"
    | "numeroPiece"
    | "nationalite"
    | "naissance"
    | "lieuNaissance"
    | "profession"
    | "domicile"
    | "provenance"
    | "destination",
    string
  >
>;

/**
 * Only three of the nine fields count, and a missing traveller counts as incomplete. `numeroPiece`
 * and `nationalite` made of blanks are taken as empty.
 */
export const identiteIncomplete = ({ piece, numeroPiece, nationalite }: Voyageur = {}): boolean =>
  !piece || !numeroPiece?.trim() || !nationalite?.trim();

/**
 * Days stay calendar days here; `periodeSejour` turns them into instants. A 0 in `personnes` means
 * that nobody said, and a 0 in `prix` is refused.
 */
export interface SejourSaisi {
  nom: string;
  telephone: string;
  chambreId: string;
  formule: Formule;
  /** Of a pass. */
  heures: number;
  /**
   * Read only for a stay booked ahead: a pass, a walk-in and a guest already in the house get
   * their start from `arriveeSaisie`.
   */
  jourArrivee: Jour;
  /**
   * The guest leaves at noon of that day; a pass goes by `heures` instead.
   */
  jourDepart: Jour;
  prix: number;
  personnes: number;
  source: string;
  note: string;
  voyageur: Voyageur;
  /** Taken at once, for a new one: a deposit, or an advance on the bill. */
  versement: number;
}

/** What the form is for, and when. */
export interface Contexte {
  /** The one that is changed. */
  sejour?: SejourSuivi | undefined;
  /** The guest stands there, without a booking. */
  immediat: boolean;
  /**
   * May hold the stay being changed, which is told apart by its `_id`.
   */
  tous: readonly SejourSuivi[];
  chambres: readonly Ressource[];
  /** Rooms that nobody has made up since their last guest. */
  aFaire: ReadonlySet<string>;
  taxe: TaxeSejour | undefined;
  /** The business day. */
  aujourdhui: Jour;
  /**
   * Compared with other instants as text, so it must be written in the same ISO form as they are.
   */
  maintenant: string;
  fuseau: string;
}

/**
 * Hours that the room offers, as near to the wish as its list allows: the same number, else those
 * of its first pass, else the wish as it came. With passes of 2 and 4 hours, a wish of 3 gives 2
 * if that one is listed first.
 */
const heuresChambre = (chambre: Pick<Ressource, "tarifs">, voulues: number): number => {
  const passages = tarifsPassage(chambre);
  return (passages.find(({ heures }) => heures === voulues) ?? passages[0])?.heures ?? voulues;
};

/** `voulu`: the room and the day that were pressed; without a room, the first that is free that night, and ready. */
export function sejourSaisi(
  { sejour, immediat, tous, chambres, aFaire, aujourdhui, maintenant, fuseau }: Contexte,
  voulu: { chambreId?: string | undefined; jour?: Jour | undefined },
): SejourSaisi {
  const jourArrivee = sejour ? jourDansFuseau(sejour.arrivee, fuseau) : (voulu.jour ?? aujourdhui);
  // One night to try the rooms on: from 14:00, or from now for a walk-in, until noon of the next
  // day.
  const nuit = {
    arrivee: immediat ? maintenant : debutSejour(jourArrivee, fuseau),
    depart: finSejour(decalerJour(jourArrivee), fuseau),
  };
  // Called only when neither the stay nor the press names a room. `genesArrivee` also leaves out a
  // room whose guest is still there, even if they should be gone by that night.
  const libre = () => {
    const libres = chambres.filter(
      ({ _id }) => !genesArrivee({ ...nuit, chambreId: _id }, tous, maintenant).length,
    );
    // A walk-in gets a free room that is made up, if there is one, then any free room. When all
    // are taken the first of the list is still proposed, so that the form has a room to start
    // from.
    return (immediat && libres.find(({ _id }) => !aFaire.has(_id))) || libres[0] || chambres[0];
  };
  // Empty when there are no rooms at all, which `refusSejour` then reports.
  const chambreId = sejour?.chambreId ?? voulu.chambreId ?? libre()?._id ?? "";
  // An unknown room has no rates: a new stay then starts with a price of 0, to be typed.
  const chambre = indexerParId(chambres).get(chambreId) ?? {};
  return {
    nom: sejour?.client.nom ?? "",
    telephone: sejour?.client.telephone ?? "",
    chambreId,
    formule: sejour?.formule ?? "nuit",
    heures: sejour?.heures ?? heuresChambre(chambre, 3),
    jourArrivee,
    jourDepart: sejour ? jourDansFuseau(sejour.depart, fuseau) : decalerJour(jourArrivee),
    prix: sejour?.prix ?? prixFormule(chambre, "nuit"),
    personnes: sejour?.personnes ?? 0,
    source: sejour?.source ?? (immediat ? "direct" : "telephone"),
    note: sejour?.note ?? "",
    voyageur: sejour?.voyageur ?? {},
    versement: 0,
  };
}

/** The guest is in the house, or is about to be. */
export const clientPresent = ({ sejour, immediat }: Pick<Contexte, "sejour" | "immediat">): boolean =>
  immediat || sejour?.statut === "enCours";

/**
 * The order of the cases matters. A guest in the house keeps their recorded arrival, even when the
 * formula becomes a pass; otherwise a pass begins now, whatever day was chosen. A walk-in at
 * 00:30, while the business day lasts, begins at 14:00 of that business day.
 */
function arriveeSaisie({ formule, jourArrivee }: SejourSaisi, contexte: Contexte): string {
  const { sejour, immediat, maintenant, fuseau } = contexte;
  if (sejour?.statut === "enCours") return sejour.arrivee;
  if (formule === "passage") return maintenant;
  return immediat ? arriveeMaintenant(contexte) : debutSejour(jourArrivee, fuseau);
}

/**
 * Shared by the preview and the stored fields, so that the period checked is worked out as the one
 * kept. A pass of 3 hours from 14:00 ends at 17:00.
 */
function periodeSejour(saisi: SejourSaisi, contexte: Contexte): Pick<ChampsSejour, "arrivee" | "depart"> {
  const { formule, heures, jourDepart } = saisi;
  const arrivee = arriveeSaisie(saisi, contexte);
  const depart = formule === "passage" ? finPassage(arrivee, heures) : finSejour(jourDepart, contexte.fuseau);
  return { arrivee, depart };
}

/**
 * Trims each value and drops the blank ones; with nothing left it gives undefined rather than an
 * empty record.
 */
function voyageurSaisi(voyageur: Voyageur): Voyageur | undefined {
  const remplis = Object.entries(voyageur).flatMap(([champ, valeur]) =>
    valeur.trim() ? [[champ, valeur.trim()]] : [],
  );
  return remplis.length ? Object.fromEntries(remplis) : undefined;
}

/** The stay as it is stored; `client` as its name and phone were typed. */
export function champsSejour(saisi: SejourSaisi, client: BlocClient, contexte: Contexte): ChampsSejour {
  const { chambreId, formule, prix, heures, personnes, source, note, voyageur } = saisi;
  return {
    chambreId,
    client,
    ...periodeSejour(saisi, contexte),
    formule,
    prix,
    heures: formule === "passage" ? heures : undefined,
    personnes: personnes || undefined,
    source,
    note: plein(note),
    voyageur: voyageurSaisi(voyageur),
  };
}

/** What the stay would come to, and what stands in its way. */
export function apercuSejour(saisi: SejourSaisi, contexte: Contexte) {
  const { sejour, tous, taxe, fuseau, maintenant } = contexte;
  const { chambreId, formule, heures, prix, personnes } = saisi;
  const periode = periodeSejour(saisi, contexte);
  // The `_id` keeps a stay that is changed from standing in its own way; a new one has none.
  const candidat = { _id: sejour?._id, chambreId, formule, heures, prix, personnes, ...periode };
  // Stops here because the quantities never go below one: an upside-down stay would be billed a
  // night. With a total of 0, any payment is refused as well.
  if (periode.depart <= periode.arrivee)
    return { ...candidat, valable: false, hebergement: 0, total: 0, taxe: 0, chevauches: [] };
  const ligneTaxe = ligneTaxeSejour(candidat, taxe, fuseau);
  const [hebergement, montantTaxe] = [
    montantSejour(candidat, fuseau),
    ligneTaxe ? montantLigne(ligneTaxe) : 0,
  ];
  // For a guest who is there, whoever still occupies the room is in the way, whatever the dates; a
  // booking for later only minds stays that overlap.
  return {
    ...candidat,
    valable: true,
    hebergement,
    taxe: montantTaxe,
    total: hebergement + montantTaxe,
    chevauches: (clientPresent(contexte) ? genesArrivee : chevauchementsSejour)(candidat, tous, maintenant),
  };
}

/** What is wrong, by field. */
export function refusSejour(
  saisi: SejourSaisi,
  contexte: Contexte,
): { [Nom in keyof SejourSaisi]?: string | false } {
  const { valable, chevauches, total } = apercuSejour(saisi, contexte);
  // False or undefined means that the field is fine. The payment is held against the total with
  // its tax, not the room alone.
  return {
    nom: !saisi.nom.trim() && traduire("Indiquez le nom du client."),
    chambreId:
      (!saisi.chambreId && traduire("Choisissez une chambre.")) ||
      (chevauches.length > 0 && traduire("Occupée à ces dates.")),
    jourDepart: !valable && traduire("Le départ doit suivre l’arrivée."),
    prix: !saisi.prix && traduire("Indiquez le prix."),
    versement: saisi.versement > total && traduire("Le versement dépasse le total du séjour."),
  };
}

/** Another room keeps what it can of the formula; the price of a stay that is changed was agreed with the guest. */
export function changerChambre(
  { formule, heures }: Pick<SejourSaisi, "formule" | "heures">,
  chambre: Ressource,
  nouveau: boolean,
): Partial<SejourSaisi> {
  // Every room offers the night, so it is what remains when the formula isn't offered.
  const offerte = formulesChambre(chambre).includes(formule) ? formule : "nuit";
  // Adjusted even outside a pass, so that a later switch to one starts from hours that the room
  // offers.
  const duree = heuresChambre(chambre, heures);
  return {
    chambreId: chambre._id,
    formule: offerte,
    heures: duree,
    ...(nouveau && { prix: prixFormule(chambre, offerte, duree) }),
  };
}

/**
 * Nights that a formula covers at least; those not listed ask for none.
 */
const NUITS_AU_MOINS: Partial<Record<Formule, number>> = { semaine: 7, mois: 30 };

/**
 * Unlike a change of room, this sets the price again even for a stay that exists.
 */
export function changerFormule(
  { jourArrivee, jourDepart, heures }: SejourSaisi,
  chambre: Pick<Ressource, "tarifs">,
  formule: Formule,
): Partial<SejourSaisi> {
  const nuits = NUITS_AU_MOINS[formule] ?? 0;
  // The departure is only pushed back, never brought forward. From 8 to 11 March, a week moves it
  // to 15 March; ten nights keep their day and are billed as two weeks. Going back to nights
  // leaves the later day in place.
  return {
    formule,
    prix: prixFormule(chambre, formule, heures),
    ...(joursEcoules(jourArrivee, jourDepart) < nuits && { jourDepart: decalerJour(jourArrivee, nuits) }),
  };
}
