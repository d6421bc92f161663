import type { Ressource } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { TaxeSejour } from "@/core/data/documents/parametres";
import type { EtapeSejour, Sejour } from "@/core/data/documents/reservations";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { indexer, indexerParId, memoriserListes, sommeDe } from "@/core/data/listes";
import { enFrancais, traduire, traduirePluriel } from "@/core/i18n/traduire";
import {
  ajouterMinutes,
  enMs,
  formaterDansFuseau,
  heureLocaleVersIso,
  jourDansFuseau,
} from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules, plusMois } from "@/core/settings/jours";
import { numeroPapier } from "@/core/settings/numeros";
import { comparerTextes } from "@/core/settings/textes";
import { valeurLe } from "@/core/settings/valeursDatees";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { produitAcompteConserve } from "@/domain/orders/commandes";
import { articleAcompteConserve } from "@/domain/orders/commandesClients";
import { PRODUIT_TAXE_SEJOUR } from "@/domain/orders/contenuTicket";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { tarifsPassage } from "./chambres";
import {
  type ChampsDossier,
  champsDossier,
  commandeDossier,
  type Dossier,
  derniereParole,
  instantParole,
  plierDossiers,
} from "./dossiers";
import { type ComptesDossier, comptesDossier, type VenteAttendue } from "./ventesDossiers";

export type ChampsSejour = ChampsDossier<"sejour">;
export type Formule = ChampsSejour["formule"];

export const LIBELLES_FORMULE: Record<Formule, string> = {
  nuit: traduire("Nuitée"),
  passage: traduire("Passage"),
  semaine: traduire("Semaine"),
  mois: traduire("Mois"),
};

export const ORIGINES_RESERVATION = {
  direct: traduire("Sur place¦séjour"),
  telephone: traduire("Téléphone"),
  whatsapp: "WhatsApp",
  booking: "Booking.com",
  airbnb: "Airbnb",
  agence: traduire("Agence, entreprise"),
} as const;

export const ETATS_SEJOUR = {
  reserve: { libelle: traduire("Réservé"), ton: "laiton" },
  confirme: { libelle: traduire("Acompte reçu¦séjour"), ton: "laiton" },
  enCours: { libelle: traduire("Présent"), ton: "succes" },
  parti: { libelle: traduire("Parti¦séjour"), ton: "neutre" },
  annule: { libelle: traduire("Annulé¦séjour"), ton: "danger" },
  absent: { libelle: traduire("Non présenté"), ton: "alerte" },
} as const;
export type StatutSejour = keyof typeof ETATS_SEJOUR;

/** A stay as its changes and its steps leave it. */
export interface SejourSuivi extends ChampsSejour, Pick<Sejour, "numero" | "creeLe" | "parId"> {
  _id: `sejour:${string}`;
  statut: StatutSejour;
  /** The order that holds the guest's bill, opened with a deposit or at the arrival. */
  commandeId?: string;
  arriveLe?: string;
  partiLe?: string;
  /** Cancelled, or given up as a no-show. */
  annuleLe?: string;
  /** Cancelled on a device that did not know that the guest had come. */
  dementi: boolean;
  /** Rooms that the guest slept in before the present one, and when they left them. */
  quittees: readonly { chambreId: string; le: string }[];
  /** All that was paid, once the stay is over. */
  solde?: number;
}

const etapeDe = ({ etapes }: Dossier<"sejour">, ...noms: EtapeSejour["etape"][]) =>
  etapes.find(({ etape }) => noms.includes(etape));

/** Whoever came is there, whatever was noted elsewhere. */
function statutSejour(dossier: Dossier<"sejour">): StatutSejour {
  if (etapeDe(dossier, "depart")) return "parti";
  if (etapeDe(dossier, "arrivee")) return "enCours";
  if (etapeDe(dossier, "annule")) return "annule";
  if (etapeDe(dossier, "absent")) return "absent";
  return etapeDe(dossier, "acompte") ? "confirme" : "reserve";
}

function chambresQuittees({ base, modifs }: Dossier<"sejour">, arriveLe = "9"): SejourSuivi["quittees"] {
  const paroles = modifs
    .filter(({ modifies }) => !modifies || modifies.includes("chambreId"))
    .map((modif) => ({ le: instantParole(modif), chambreId: modif.chambreId }))
    .sort((a, b) => comparerTextes(a.le, b.le));
  let { chambreId } = base;
  return paroles.flatMap((parole) => {
    const quittee = chambreId;
    chambreId = parole.chambreId;
    return quittee !== chambreId && parole.le > arriveLe ? { chambreId: quittee, le: parole.le } : [];
  });
}

function plierSejour(dossier: Dossier<"sejour">): SejourSuivi {
  const { _id, numero, creeLe, parId } = dossier.base;
  const [arrivee, depart] = [etapeDe(dossier, "arrivee"), etapeDe(dossier, "depart")];
  const fin = etapeDe(dossier, "annule", "absent");
  return {
    ...champsDossier("sejour", dossier, depart && instantParole(depart)),
    _id: _id as SejourSuivi["_id"],
    numero,
    creeLe,
    parId,
    statut: statutSejour(dossier),
    commandeId: commandeDossier("sejour", dossier),
    arriveLe: arrivee?.creeLe,
    partiLe: depart?.creeLe,
    annuleLe: fin?.creeLe,
    dementi: !!arrivee && !!fin,
    quittees: chambresQuittees(dossier, arrivee?.creeLe),
    solde: (depart ?? fin)?.paye,
  };
}

const plies = plierDossiers("sejour", plierSejour);

/** Every stay by its arrival: a selector of the store. */
export const vueSejours = memoriserListes((donnees): readonly SejourSuivi[] =>
  [...plies(donnees)].sort((a, b) => comparerTextes(a.arrivee, b.arrivee)),
);

/** Arrival still expected. */
export const estAttendu = ({ statut }: SejourSuivi): boolean => statut === "reserve" || statut === "confirme";

type Duree = Pick<ChampsSejour, "arrivee" | "depart" | "formule" | "heures">;

/** Nights by the calendar of the establishment, at least one. */
const nuitsSejour = ({ arrivee, depart }: Pick<Duree, "arrivee" | "depart">, fuseau: string): number =>
  Math.max(1, joursEcoules(jourDansFuseau(arrivee, fuseau), jourDansFuseau(depart, fuseau)));

/** A month that has begun counts whole. */
export function moisSejour(du: Jour, au: Jour): number {
  let mois = 1;
  while (mois < 1_200 && plusMois(du, mois) < au) mois++;
  return mois;
}

const GRACE_PASSAGE = 15 * 60_000;
const HEURE_MS = 3_600_000;
/** Hours of a pass that doesn't say its own. */
const HEURES_USUELLES = 3;

/** What is billed of a formula: its nights, its weeks, its months, or how many times the hours of a pass. */
export function quantiteSejour(sejour: Duree, fuseau: string): number {
  const { arrivee, depart, formule, heures } = sejour;
  switch (formule) {
    case "passage": {
      const duree = enMs(depart) - enMs(arrivee) - GRACE_PASSAGE;
      return Math.max(1, Math.ceil(duree / ((heures || HEURES_USUELLES) * HEURE_MS)));
    }
    case "semaine":
      return Math.ceil(nuitsSejour(sejour, fuseau) / 7);
    case "mois":
      return moisSejour(jourDansFuseau(arrivee, fuseau), jourDansFuseau(depart, fuseau));
    default:
      return nuitsSejour(sejour, fuseau);
  }
}

/** The room alone, without the tax. */
export const montantSejour = (sejour: Duree & Pick<ChampsSejour, "prix">, fuseau: string): number =>
  quantiteSejour(sejour, fuseau) * sejour.prix;

/** "Semaine", "Passage 3 h". */
export const texteFormule = ({ formule, heures }: Pick<ChampsSejour, "formule" | "heures">): string =>
  formule === "passage" && heures ? `${LIBELLES_FORMULE.passage} ${heures} h` : LIBELLES_FORMULE[formule];

export function texteQuantite(sejour: Duree, fuseau: string): string {
  const n = quantiteSejour(sejour, fuseau);
  switch (sejour.formule) {
    case "passage":
      return traduire("passage");
    case "semaine":
      return traduirePluriel(n, "{n} semaine", "{n} semaines");
    case "mois":
      return traduirePluriel(n, "{n} mois¦un", "{n} mois");
    default:
      return traduirePluriel(n, "{n} nuit", "{n} nuits");
  }
}

export function formulesChambre(chambre: Pick<Ressource, "tarifs">): Formule[] {
  const { semaine, mois } = chambre.tarifs ?? {};
  return [
    "nuit",
    ...(tarifsPassage(chambre).length ? (["passage"] as const) : []),
    ...(semaine ? (["semaine"] as const) : []),
    ...(mois ? (["mois"] as const) : []),
  ];
}

/** What a room usually costs by a formula; 0 when nobody said. */
export function prixFormule(chambre: Pick<Ressource, "tarifs">, formule: Formule, heures?: number): number {
  const { nuit = 0, semaine = 7 * nuit, mois = 30 * nuit } = chambre.tarifs ?? {};
  if (formule !== "passage") return { nuit, semaine, mois }[formule];
  const passages = tarifsPassage(chambre);
  return (passages.find((un) => un.heures === heures) ?? passages[0])?.prix ?? 0;
}

const PREFIXE_CHAMBRE = "chambre:";

/** The tax goes by nights, whatever the formula; hour passes pay none. */
export function ligneTaxeSejour(
  sejour: Duree & Pick<ChampsSejour, "personnes">,
  taxe: TaxeSejour | undefined,
  fuseau: string,
): ArticleCommande | undefined {
  if (!taxe?.montant || sejour.formule === "passage") return undefined;
  const personnes = taxe.parPersonne ? Math.max(1, sejour.personnes ?? 1) : 1;
  return {
    produitId: PRODUIT_TAXE_SEJOUR,
    nom: traduire("Taxe de séjour"),
    prix: taxe.montant,
    qte: nuitsSejour(sejour, fuseau) * personnes,
    station: "bar",
  };
}

/** The tax of a stay: the one that its bill began with, whatever holds today. */
export function taxeDuSejour(
  { parametres, lignes, sejours }: Collections,
  { _id, commandeId = "" }: Partial<Pick<SejourSuivi, "_id" | "commandeId">>,
): TaxeSejour | undefined {
  const taxe = parametres[0]?.taxeSejour;
  const siennes = indexer(lignes, "commandeId").get(commandeId) ?? [];
  const chambre = siennes.find(({ produitId }) => produitId.startsWith(PREFIXE_CHAMBRE));
  if (!chambre) return taxe;
  const ligne = siennes.find(({ produitId }) => produitId === PRODUIT_TAXE_SEJOUR);
  const duJour = taxe && valeurLe(taxe, chambre.creeLe);
  if (ligne) return { montant: ligne.prix, parPersonne: !!duJour?.parPersonne };
  // Hours pay none, until the guest stays for the night.
  return indexerParId(sejours).get(_id ?? "")?.formule === "passage" ? duJour : undefined;
}

/** What the bill of a guest holds for the stay itself. */
export function articlesSejour(
  donnees: Collections,
  sejour: ChampsSejour & Pick<Sejour, "numero"> & Parameters<typeof taxeDuSejour>[1],
  fuseau: string,
): ArticleCommande[] {
  const { chambreId, prix, retenu, numero } = sejour;
  const chambre = indexerParId(donnees.ressources).get(chambreId)?.nom ?? "?";
  const taxe = ligneTaxeSejour(sejour, taxeDuSejour(donnees, sejour), fuseau);
  return [
    {
      produitId: `${PREFIXE_CHAMBRE}${chambreId}`,
      nom: `${texteFormule(sejour)} · ${chambre}`,
      prix,
      qte: quantiteSejour(sejour, fuseau),
      station: "bar",
    },
    ...(taxe ? [taxe] : []),
    ...(retenu ? [articleAcompteConserve(traduire("Séjour {numero}", { numero }), retenu)] : []),
  ];
}

/** What a stay expects of its order, which takes what the guest consumes besides; nothing once it is paid. */
export function venteSejour(
  donnees: Collections,
  dossier: Dossier<"sejour">,
  _aujourdhui: string,
  fuseau: string,
): VenteAttendue | undefined {
  const sejour = plierSejour(dossier);
  const { commandeId, statut, dementi } = sejour;
  const fin = etapeDe(dossier, "depart") ?? etapeDe(dossier, "annule", "absent");
  if (!commandeId) return undefined;
  const arrivee = etapeDe(dossier, "arrivee");
  return {
    commandeId,
    articles: statut === "annule" || statut === "absent" ? [] : articlesSejour(donnees, sejour, fuseau),
    parole:
      dementi && arrivee
        ? arrivee
        : derniereParole(dossier, ["chambreId", "arrivee", "prix", "personnes"], fin && instantParole(fin)),
    motif: enFrancais("Séjour modifié"),
    servieDepuis: arrivee?.creeLe,
    reprise: dementi,
    siens: (produitId) =>
      produitId === PRODUIT_TAXE_SEJOUR ||
      produitId === produitAcompteConserve ||
      produitId.startsWith(PREFIXE_CHAMBRE),
  };
}

/** What a stay comes to and what was paid of it. */
export const comptesSejour = (donnees: Collections, sejour: SejourSuivi, fuseau: string): ComptesDossier =>
  comptesDossier(donnees, sejour.commandeId, montantSejour(sejour, fuseau), sejour.solde);

const HEURE_ARRIVEE = "14:00";
const HEURE_DEPART = "12:00";

export const debutSejour = (jour: Jour, fuseau: string): string =>
  heureLocaleVersIso(jour, HEURE_ARRIVEE, fuseau);
export const finSejour = (jour: Jour, fuseau: string): string =>
  heureLocaleVersIso(jour, HEURE_DEPART, fuseau);
export const finPassage = (arrivee: string, heures = HEURES_USUELLES): string =>
  ajouterMinutes(arrivee, heures * 60);

interface Instant {
  /** The business day. */
  aujourdhui: Jour;
  maintenant: string;
  fuseau: string;
}

/**
 * When a guest who comes now begins to be billed: after midnight, as long as the business day lasts, they still take the
 * night that has begun.
 */
export const arriveeMaintenant = ({ aujourdhui, maintenant, fuseau }: Instant): string =>
  jourDansFuseau(maintenant, fuseau) === aujourdhui ? maintenant : debutSejour(aujourdhui, fuseau);

/** Until when a stay holds its room: a guest who is still there after their departure holds it now. */
export const finOccupation = ({ statut, depart }: SejourSuivi, maintenant: string): string =>
  statut === "enCours" && depart < maintenant ? maintenant : depart;

interface Occupation extends Pick<ChampsSejour, "chambreId" | "arrivee" | "depart"> {
  _id?: string | undefined;
}

/** The stays that have the room at that time. */
export const chevauchementsSejour = (
  { _id, chambreId, arrivee, depart }: Occupation,
  tous: readonly SejourSuivi[],
  maintenant: string,
): readonly SejourSuivi[] =>
  tous.filter(
    (autre) =>
      autre._id !== _id &&
      autre.chambreId === chambreId &&
      (estAttendu(autre) || autre.statut === "enCours") &&
      autre.arrivee < depart &&
      arrivee < finOccupation(autre, maintenant),
  );

/** Stays that devices out of touch have put into one room at one time, guests who are over left out. */
export const chambresEnDouble = (
  tous: readonly SejourSuivi[],
  maintenant: string,
): readonly SejourSuivi[] => {
  const tenus = tous.filter((sejour) => estAttendu(sejour) || sejour.statut === "enCours");
  const parChambre = indexer(tenus, "chambreId");
  return tenus.filter(
    (sejour) => chevauchementsSejour(sejour, parChambre.get(sejour.chambreId) ?? [], maintenant).length,
  );
};

export const listeSejours = (sejours: readonly SejourSuivi[]): string =>
  sejours.map(({ numero, client }) => `${numero} ${client.nom}`).join(", ");

export const numeroSejour = (sejours: readonly Pick<Sejour, "numero">[]): string =>
  numeroPapier("R", sejours);

/** One night of it, whatever its formula; not rounded. */
export const prixParNuit = ({ formule, prix }: Pick<ChampsSejour, "formule" | "prix">): number =>
  formule === "semaine" ? prix / 7 : formule === "mois" ? prix / 30 : prix;

/**
 * The stay as it is once the guest has come, now: before the planned hour or after the planned day, it begins now. Who comes
 * when they should have left stays as long as they had booked.
 */
export function sejourArrive<Champs extends ChampsSejour>(sejour: Champs, moment: Instant): Champs {
  const { aujourdhui, maintenant, fuseau } = moment;
  const { formule, arrivee, depart } = sejour;
  const comme = maintenant >= arrivee && jourDansFuseau(arrivee, fuseau) >= aujourdhui;
  if (formule === "passage" || comme) return sejour;
  const fin =
    maintenant < depart ? depart : finSejour(decalerJour(aujourdhui, nuitsSejour(sejour, fuseau)), fuseau);
  return { ...sejour, arrivee: arriveeMaintenant(moment), depart: fin };
}

/** The stay as it is once the guest has left, now: a pass is never shortened. */
export function sejourParti<Champs extends ChampsSejour>(sejour: Champs, maintenant: string): Champs {
  const { formule, arrivee, depart } = sejour;
  const part = formule === "passage" ? maintenant > depart : maintenant > arrivee;
  return part ? { ...sejour, depart: maintenant } : sejour;
}

/** What the house keeps of money paid for nights that aren't used. */
export const acompteRetenu = (paye: number, net: number, baisse: number): number =>
  Math.max(0, Math.min(paye - net, baisse));

/** The stay of a guest who leaves now. `baisse`: what the house gives up for nights that weren't paid. */
export function departMaintenant(
  donnees: Collections,
  sejour: SejourSuivi,
  { maintenant, fuseau }: Pick<Instant, "maintenant" | "fuseau">,
) {
  const { commandeId = "", prix, retenu: dejaRetenu = 0 } = sejour;
  const parti = { ...sejourParti(sejour, maintenant), retenu: undefined };
  const enMoins = (quantiteSejour(sejour, fuseau) - quantiteSejour(parti, fuseau)) * prix;
  if (!enMoins && jourDansFuseau(parti.depart, fuseau) === jourDansFuseau(sejour.depart, fuseau))
    return { parti: sejourParti(sejour, maintenant), change: false, baisse: 0 };
  const du = (un: SejourSuivi) => sommeDe(articlesSejour(donnees, un, fuseau), montantLigne);
  const { net, paye } = totauxCommande(donnees, commandeId);
  const retenu = acompteRetenu(paye, net - du(sejour) + du(parti), enMoins + dejaRetenu);
  return {
    parti: { ...parti, retenu: retenu || undefined },
    change: true,
    baisse: enMoins + dejaRetenu - retenu,
  };
}

/** What is told of a stay: a bill that was opened for a deposit confirms nothing until money has come. */
export const statutMontre = (
  { paiements }: Pick<Collections, "paiements">,
  { statut, commandeId = "" }: SejourSuivi,
): StatutSejour =>
  statut === "confirme" && !indexer(paiements, "commandeId").has(commandeId) ? "reserve" : statut;

/** Who stands in the way of a guest who arrives now: also somebody who should have left the room. */
export const genesArrivee = (
  candidat: Occupation,
  tous: readonly SejourSuivi[],
  maintenant: string,
): readonly SejourSuivi[] => {
  const prise = chevauchementsSejour(candidat, tous, maintenant);
  return tous.filter(
    (autre) =>
      prise.includes(autre) ||
      (autre.statut === "enCours" && autre._id !== candidat._id && autre.chambreId === candidat.chambreId),
  );
};

interface Confirmation {
  etablissement: string;
  chambre: string;
  fuseau: string;
  /** The deposit received. */
  paye: number;
  formater: (montant: number) => string;
}

export function messageConfirmationSejour(
  sejour: SejourSuivi,
  { etablissement, chambre, fuseau, paye, formater }: Confirmation,
): string {
  const { numero, client, arrivee, depart } = sejour;
  const jour = (instant: string) => formaterDansFuseau(instant, fuseau, { day: "numeric", month: "long" });
  return [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire("Votre réservation {numero} chez {etablissement} est enregistrée :", { numero, etablissement }),
    traduire("{chambre}, du {arrivee} au {depart} ({detail}).", {
      chambre,
      arrivee: jour(arrivee),
      depart: jour(depart),
      detail: texteQuantite(sejour, fuseau),
    }),
    traduire("Total : {total}.", { total: formater(montantSejour(sejour, fuseau)) }),
    paye > 0
      ? traduire("Acompte reçu : {montant}. Merci !", { montant: formater(paye) })
      : traduire("À très bientôt !"),
  ].join("\n");
}
