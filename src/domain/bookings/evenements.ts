import type { Collections } from "@/core/data/documents/collections";
import type { EtapeEvenement, Evenement } from "@/core/data/documents/reservations";
import { memoriser, memoriserListes, memoriserParDocument, sommeDe } from "@/core/data/listes";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { ajouterMinutes, jourDansFuseau } from "@/core/settings/fuseaux";
import { numeroPapier } from "@/core/settings/numeros";
import { comparerTextes } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { netDevis } from "@/domain/documents/devis";
import { articlesDevis } from "@/domain/documents/venteDevis";
import { commandeParId, estCloturee } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import {
  type ChampsDossier,
  champsDossier,
  commandeDossier,
  type Dossier,
  derniereParole,
  instantParole,
  plierDossiers,
} from "./dossiers";
import { type ComptesDossier, comptesDossier, mouvementsCaution, type VenteAttendue } from "./ventesDossiers";

export type ChampsEvenement = ChampsDossier<"evenement">;

export const NATURES_EVENEMENT = {
  mariage: traduire("Mariage"),
  anniversaire: traduire("Anniversaire"),
  bapteme: traduire("Baptême"),
  deuil: traduire("Deuil, retrait de deuil"),
  conference: traduire("Conférence, séminaire"),
  soiree: traduire("Soirée, concert"),
  autre: traduire("Autre"),
} as const;

export const natureEvenement = (nature: string): string =>
  Object.hasOwn(NATURES_EVENEMENT, nature)
    ? NATURES_EVENEMENT[nature as keyof typeof NATURES_EVENEMENT]
    : NATURES_EVENEMENT.autre;

export const ETATS_EVENEMENT = {
  devis: { libelle: traduire("Devis"), ton: "neutre" },
  option: { libelle: traduire("Option"), ton: "laiton" },
  expire: { libelle: traduire("Option expirée"), ton: "neutre" },
  confirme: { libelle: traduire("Confirmé¦événement"), ton: "succes" },
  termine: { libelle: traduire("Terminé¦événement"), ton: "info" },
  annule: { libelle: traduire("Annulé¦événement"), ton: "danger" },
} as const;
export type StatutEvenement = keyof typeof ETATS_EVENEMENT;

/** An event as its latest change and its steps leave it. */
export interface EvenementSuivi extends ChampsEvenement, Pick<Evenement, "numero" | "creeLe" | "parId"> {
  _id: `evenement:${string}`;
  statut: StatutEvenement;
  /** The order on which it is paid, once it is confirmed. */
  commandeId?: string;
  /** What its quote comes to. */
  total: number;
  /** While the hall or the equipment is taken. */
  occupeDebut: string;
  occupeFin: string;
  /** The order of what was consumed on the day: the latest, when one was paid before. */
  noteJourJ?: string;
  notes: number;
  etapes: readonly EtapeEvenement[];
}

export const totalLignesDevis = (lignes: readonly { prix: number; qte: number }[]): number =>
  sommeDe(lignes, montantLigne);

const etapeDe = (etapes: readonly EtapeEvenement[], voulue: EtapeEvenement["etape"]) =>
  etapes.find(({ etape }) => etape === voulue);

function statutEvenement(
  etapes: readonly EtapeEvenement[],
  { optionJusquau }: Pick<ChampsEvenement, "optionJusquau">,
): StatutEvenement {
  // What took place did, whatever was cancelled elsewhere.
  for (const fin of ["termine", "annule", "confirme"] as const) if (etapeDe(etapes, fin)) return fin;
  return optionJusquau ? "option" : "devis";
}

const finEvenement = ({ etapes }: Pick<Dossier<"evenement">, "etapes">): EtapeEvenement | undefined =>
  etapeDe(etapes, "termine") ?? etapeDe(etapes, "annule");

function plierEvenement(dossier: Dossier<"evenement">): EvenementSuivi {
  const { base, etapes } = dossier;
  const fin = finEvenement(dossier);
  const champs = champsDossier("evenement", dossier, fin && instantParole(fin));
  const notes = etapes.filter(({ etape }) => etape === "jourj").sort((a, b) => comparerTextes(a._id, b._id));
  return {
    ...champs,
    _id: base._id as EvenementSuivi["_id"],
    numero: base.numero,
    creeLe: base.creeLe,
    parId: base.parId,
    statut: statutEvenement(etapes, champs),
    commandeId: commandeDossier("evenement", dossier),
    total: netDevis(champs),
    occupeDebut: ajouterMinutes(champs.debut, -champs.montage),
    occupeFin: ajouterMinutes(champs.fin, champs.demontage),
    noteJourJ: notes.at(-1)?.commandeId,
    notes: notes.length,
    etapes,
  };
}

const plies = plierDossiers("evenement", plierEvenement);
const expire = memoriserParDocument(
  (evenement: EvenementSuivi): EvenementSuivi => ({ ...evenement, statut: "expire" }),
);

/** Every event as it stands on a day, the earliest first: an option ends by itself. */
export const evenementsSuivis = memoriserListes((donnees, aujourdhui: string): readonly EvenementSuivi[] =>
  plies(donnees)
    .map((un) => (un.statut === "option" && (un.optionJusquau ?? "") < aujourdhui ? expire(un) : un))
    .sort((a, b) => comparerTextes(a.debut, b.debut)),
);

/** What it comes to and what was paid of it: its order says it, or its last step once that has left the device. */
export const comptesEvenement = (donnees: Collections, evenement: EvenementSuivi): ComptesDossier =>
  comptesDossier(donnees, evenement.commandeId, evenement.total, finEvenement(evenement)?.paye);

/**
 * What an event sells, as its papers list it: its order knows the discounts and the extras of the counter, and what was kept
 * of a deposit; its quote, what was agreed before.
 */
export function detailEvenement(donnees: Collections, evenement: EvenementSuivi) {
  const { commandeId, statut, lignes } = evenement;
  const { total } = comptesEvenement(donnees, evenement);
  if (commandeId && commandeParId(donnees, commandeId)) {
    const { brut, net } = totauxCommande(donnees, commandeId);
    const vendues = lignesActives(donnees, commandeId).filter(({ parentId }) => !parentId);
    return { lignes: vendues, remise: brut - net, total };
  }
  if (commandeId && statut === "annule") return { lignes: [], remise: 0, total };
  return { lignes, remise: Math.max(0, totalLignesDevis(lignes) - total), total };
}

/** Once it is paid, it leaves the device before the event does. */
export const noteOuverte = (donnees: Collections, commandeId: string): boolean =>
  !!commandeParId(donnees, commandeId) && !estCloturee(donnees, commandeId);

/** What a note of the day comes to; nothing is known of it once it has left the device. */
export const totalNote = (donnees: Collections, commandeId: string): number | undefined =>
  commandeParId(donnees, commandeId) && totauxCommande(donnees, commandeId).net;

/** What an event expects of its order: the quote, whose goods leave the shelf on the day itself. */
export function venteEvenement(
  donnees: Collections,
  dossier: Dossier<"evenement">,
  aujourdhui: string,
  fuseau: string,
): VenteAttendue | undefined {
  const { commandeId, statut, lignes, remise, numero, debut, etapes } = plierEvenement(dossier);
  const confirmation = etapeDe(etapes, "confirme");
  if (!commandeId || !confirmation) return undefined;
  const fin = finEvenement(dossier);
  const dementi = statut === "termine" && !!etapeDe(etapes, "annule");
  const parole = dementi && fin ? fin : derniereParole(dossier, ["lignes"], fin && instantParole(fin));
  const valideParId = "valideParId" in parole ? parole.valideParId : undefined;
  return {
    commandeId,
    articles: statut === "annule" ? [] : articlesDevis(lignes, donnees),
    // Whoever approved the quote at its confirmation answers for its discount.
    parole: { ...parole, valideParId: valideParId ?? confirmation.valideParId },
    motif: enFrancais("Devis modifié"),
    servieDepuis: statut === "termine" || jourDansFuseau(debut, fuseau) <= aujourdhui ? debut : undefined,
    reprise: dementi,
    ...(remise && { remise: { montant: remise, motif: enFrancais("Remise du devis {numero}", { numero }) } }),
  };
}

/** A security deposit, as the drawers know it. */
export interface Caution {
  recue: number;
  rendue: number;
  /** The inspection that settled it. */
  etatLieux?: { retenue: number; motif?: string };
  /** Two drawers received it, or gave it back: what the client is still owed; below 0, what they got too much. */
  aRegulariser: number;
}

export function cautionEvenement(donnees: Collections, { _id, etapes }: EvenementSuivi): Caution {
  const { recu, rendu } = mouvementsCaution(donnees, _id);
  const recue = Math.max(recu, etapeDe(etapes, "caution")?.montant ?? 0);
  const fin = recue ? etapeDe(etapes, "caution_rendue") : undefined;
  const retenue = Math.min(recue, fin?.retenue ?? 0);
  return {
    recue,
    rendue: rendu,
    ...(fin && { etatLieux: { retenue, ...(fin.motif && { motif: fin.motif }) } }),
    aRegulariser: fin && recu ? recu - rendu - retenue : 0,
  };
}

/** Holds its hall or its equipment: until it is over, also when it was marked finished before. */
const tient = ({ statut }: EvenementSuivi): boolean =>
  statut === "option" || statut === "confirme" || statut === "termine";

type Periode = Pick<EvenementSuivi, "occupeDebut" | "occupeFin">;

const seChevauchent = (a: Periode, b: Periode): boolean =>
  a.occupeDebut < b.occupeFin && a.occupeFin > b.occupeDebut;

/** Those that already take the same hall at that time. */
export const conflitsSalle = (
  evenement: Periode & Pick<EvenementSuivi, "salleId"> & { _id?: string | undefined },
  tous: readonly EvenementSuivi[],
): readonly EvenementSuivi[] =>
  evenement.salleId
    ? tous.filter(
        (autre) =>
          autre._id !== evenement._id &&
          autre.salleId === evenement.salleId &&
          tient(autre) &&
          seChevauchent(autre, evenement),
      )
    : [];

/** Confirmed events that have one hall at one time: devices out of touch each let it. */
export const sallesEnDouble = memoriser((tous: readonly EvenementSuivi[]): readonly EvenementSuivi[] => {
  const confirmes = tous.filter(({ statut }) => statut === "confirme");
  return confirmes.filter((un) => conflitsSalle(un, confirmes).length > 0);
});

/** The most units of some equipment that other events use at one moment of a period. */
export function picUtilisationMateriel(
  produitId: string,
  periode: Periode,
  tous: readonly EvenementSuivi[],
  sauf: string | undefined,
): number {
  const points = tous.flatMap((autre) => {
    if (autre._id === sauf || !tient(autre) || !seChevauchent(autre, periode)) return [];
    const pris = sommeDe(autre.lignes, (ligne) => (ligne.produitId === produitId ? ligne.qte : 0));
    return [
      { le: autre.occupeDebut, pris },
      { le: autre.occupeFin, pris: -pris },
    ];
  });
  // What comes back at an instant is free for who takes it then.
  points.sort((a, b) => comparerTextes(a.le, b.le) || a.pris - b.pris);
  let courant = 0;
  let pic = 0;
  for (const { pris } of points) {
    courant += pris;
    pic = Math.max(pic, courant);
  }
  return pic;
}

export const numeroEvenement = (evenements: readonly Pick<Evenement, "numero">[]): string =>
  numeroPapier("EV", evenements, 3);

/** Products of which each guest needs one. */
export const estParPersonne = (nom: string): boolean =>
  /chaise|chair|couvert|cover|par personne|per person|\/ ?pers/i.test(nom);
