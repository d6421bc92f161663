import type { Forfait, Validite } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { ForfaitVendu, Ligne, Remise } from "@/core/data/documents/ventes";
import {
  indexer,
  indexerParId,
  memoriser,
  memoriserListes,
  quantitesParLigne,
  sommeDe,
  trierParDate,
} from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterJour, type Instant, jourDansFuseau } from "@/core/settings/fuseaux";
import { dateAMidi, decalerJour, plusMois, veille } from "@/core/settings/jours";
import { arrondiQuantite } from "@/core/settings/nombres";
import { numeroPapier } from "@/core/settings/numeros";
import { montantLigne } from "@/domain/catalogue/montantLigne";

/** First day on which a package sold on a day no longer holds; null without limit. */
export function finValidite(jour: Jour, validite: Validite | undefined): Jour | null {
  if (!validite) return null;
  const { nombre, unite } = validite;
  if (unite === "jour" || unite === "semaine")
    return decalerJour(jour, nombre * (unite === "semaine" ? 7 : 1));
  return plusMois(jour, nombre * (unite === "an" ? 12 : 1));
}

export function texteValidite(validite: Validite | undefined): string {
  if (!validite) return traduire("Sans limite");
  const { nombre, unite } = validite;
  if (unite === "jour") return traduirePluriel(nombre, "{n} jour", "{n} jours");
  if (unite === "semaine") return traduirePluriel(nombre, "{n} semaine", "{n} semaines");
  if (unite === "mois") return traduirePluriel(nombre, "{n} mois¦un", "{n} mois");
  return traduirePluriel(nombre, "{n} an", "{n} ans");
}

export const VALIDITES_FORFAIT: readonly { id: string; validite?: Validite }[] = [
  { id: "sans" },
  { id: "1-semaine", validite: { nombre: 1, unite: "semaine" } },
  { id: "2-semaine", validite: { nombre: 2, unite: "semaine" } },
  { id: "1-mois", validite: { nombre: 1, unite: "mois" } },
  { id: "3-mois", validite: { nombre: 3, unite: "mois" } },
  { id: "6-mois", validite: { nombre: 6, unite: "mois" } },
  { id: "1-an", validite: { nombre: 1, unite: "an" } },
];

export const presetValidite = (validite: Validite | undefined): string =>
  VALIDITES_FORFAIT.find(
    (preset) => preset.validite?.nombre === validite?.nombre && preset.validite?.unite === validite?.unite,
  )?.id ?? "autre";

type Prestations = readonly { produitId: string; seances?: number }[];

export const seancesForfait = ({
  formule,
  seances = 0,
  prestations,
}: {
  formule: Forfait["formule"];
  seances?: number;
  prestations: Prestations;
}): number => (formule === "choix" ? seances : sommeDe(prestations, (prestation) => prestation.seances ?? 0));

export const numeroForfait = (lignes: readonly Pick<Ligne, "forfait">[]): string =>
  numeroPapier(
    "F",
    lignes.flatMap(({ forfait }) => forfait ?? []),
  );

/** Copy of the definition that the sale line keeps: later changes don't touch what was sold. */
export function forfaitDeVente(
  { _id, nom, formule, prestations, seances, validite }: Forfait,
  nomProduit: (produitId: string) => string,
  clientId: string,
  numero: string,
): ForfaitVendu {
  return {
    forfaitId: _id,
    numero,
    clientId,
    nom,
    formule,
    prestations: prestations.map((prestation) => ({
      produitId: prestation.produitId,
      nom: nomProduit(prestation.produitId),
      ...(formule === "seances" && { seances: prestation.seances }),
    })),
    ...(formule === "choix" && { seances }),
    ...(validite && { validite }),
  };
}

type RemiseForfait = Remise & { forfait: NonNullable<Remise["forfait"]> };

const utiliseForfait = ({ forfait }: Remise) => forfait?.venteId;

type Seances = Pick<Collections, "lignes" | "annulations" | "remises">;

/**
 * Package discounts with the sessions that hold, by id. A cancelled line gives its own back, a cancelled package takes them;
 * and where two tills out of touch have both paid the same articles, only the first one has.
 */
const forfaitsTenus = memoriser(
  (
    remises: Seances["remises"],
    annulations: Seances["annulations"],
    lignes: Seances["lignes"],
  ): ReadonlyMap<string, RemiseForfait> => {
    const annulees = indexer(annulations, "ligneId");
    const parId = indexerParId(lignes);
    const payees = new Map<string, number>();
    const dejaPayee = ({ ligneId, qte }: { ligneId: string; qte: number }) => {
      const payee = payees.get(ligneId);
      return !!payee && arrondiQuantite(payee + qte) > (parId.get(ligneId)?.qte ?? payee + qte);
    };
    const tenus = new Map<string, RemiseForfait>();
    for (const remise of trierParDate([...indexer(remises, utiliseForfait).values()].flat())) {
      const { forfait } = remise;
      if (!forfait || annulees.has(forfait.venteId)) continue;
      const prises = forfait.lignes.filter((prise) => !annulees.has(prise.ligneId) && !dejaPayee(prise));
      if (prises.length) tenus.set(remise._id, { ...remise, forfait: { ...forfait, lignes: prises } });
      for (const { ligneId, qte } of prises) payees.set(ligneId, (payees.get(ligneId) ?? 0) + qte);
    }
    return tenus;
  },
);

/** A package discount with what it still pays. */
export const remiseForfait = (
  { remises, annulations, lignes }: Seances,
  { _id }: Remise,
): RemiseForfait | undefined => forfaitsTenus(remises, annulations, lignes).get(_id);

/** Sessions that already pay each line, by some discounts. */
export const seancesDejaCouvertes = (
  donnees: Seances,
  remises: readonly Remise[] = donnees.remises,
): Map<string, number> =>
  quantitesParLigne(remises.flatMap((remise) => remiseForfait(donnees, remise)?.forfait.lignes ?? []));

/** Sessions of units that came back, by line: what money had paid of it came back first. */
const seancesRendues = memoriser(
  (
    tenus: ReadonlyMap<string, RemiseForfait>,
    retours: Collections["retours"],
    lignes: Collections["lignes"],
  ): ReadonlyMap<string, number> => {
    const rendues = quantitesParLigne(retours.flatMap((retour) => retour.lignes));
    const parId = indexerParId(lignes);
    const prises = quantitesParLigne([...tenus.values()].flatMap(({ forfait }) => forfait.lignes));
    return new Map(
      [...prises].map(([id, qte]) => {
        const enArgent = Math.max(0, (parId.get(id)?.qte ?? qte) - qte);
        return [id, Math.max(0, arrondiQuantite((rendues.get(id) ?? 0) - enArgent))];
      }),
    );
  },
);

/** The sessions taken from a package, without those that were given back. */
function seancesPrises(donnees: Seances & Pick<Collections, "retours">, venteId: string) {
  const { remises, annulations, lignes, retours } = donnees;
  const rendues = new Map(seancesRendues(forfaitsTenus(remises, annulations, lignes), retours, lignes));
  return trierParDate(indexer(remises, utiliseForfait).get(venteId) ?? []).flatMap((remise) => {
    const tenue = remiseForfait(donnees, remise);
    if (!tenue) return [];
    const gardees = tenue.forfait.lignes.map((prise) => {
      const rendue = Math.min(prise.qte, rendues.get(prise.ligneId) ?? 0);
      rendues.set(prise.ligneId, (rendues.get(prise.ligneId) ?? 0) - rendue);
      return { ...prise, qte: arrondiQuantite(prise.qte - rendue) };
    });
    return { creeLe: remise.creeLe, lignes: gardees.filter(({ qte }) => qte > 0) };
  });
}

/** Part of the discounts of a bill that packages paid. */
export function remiseForfaits({
  ecrites,
  prise,
}: {
  ecrites: readonly Remise[];
  prise: (remise: Remise) => number;
}): { montant: number; numeros: string[] } | undefined {
  const deForfaits = ecrites.filter(({ forfait }) => forfait);
  if (deForfaits.length === 0) return undefined;
  const numeros = new Set(deForfaits.flatMap(({ forfait }) => forfait?.numero ?? []));
  return { montant: sommeDe(deForfaits, prise), numeros: [...numeros] };
}

export const ETATS_FORFAIT = {
  active: { libelle: traduire("Active"), ton: "succes" },
  "a-regler": { libelle: traduire("À régler"), ton: "alerte" },
  expiree: { libelle: traduire("Expirée"), ton: "neutre" },
  epuisee: { libelle: traduire("Séances épuisées"), ton: "neutre" },
  annulee: { libelle: traduire("Annulée¦vente"), ton: "danger" },
} as const;
export type EtatForfait = keyof typeof ETATS_FORFAIT;

export interface UtilisationForfait {
  ligneId: string;
  commandeId: string;
  produitId: string;
  nom: string;
  /** Sessions used on the line. */
  qte: number;
  creeLe: string;
  /** Those that the package no longer held: two devices out of touch have taken the same, or given it back. */
  enTrop: number;
  /** What these would have cost. */
  impaye: number;
}

export interface SuiviForfait {
  vente: Ligne;
  f: ForfaitVendu;
  /** Day of sale. */
  debut: Jour;
  /** First day on which it no longer holds. */
  fin: Jour | null;
  total: number;
  restant: number;
  /** Sessions left of each service; empty when they can be taken among all. */
  restantPar: ReadonlyMap<string, number>;
  utilisations: UtilisationForfait[];
  valeurSeance: number;
  etat: EtatForfait;
}

const vendForfait = ({ forfait, parentId }: Ligne) => (forfait && !parentId ? "vente" : undefined);

/** Part of the price of a sold package that went with the sessions already used. */
export function valeurUtilisee(donnees: Collections, vente: Ligne): number {
  const total = vente.forfait ? seancesForfait(vente.forfait) : 0;
  if (!total) return 0;
  const prises = sommeDe(
    seancesPrises(donnees, vente._id).flatMap(({ lignes }) => lignes),
    ({ qte }) => qte,
  );
  return Math.round((montantLigne(vente) * Math.min(prises, total)) / total);
}

/** Every package sold, oldest first, with what is left of it. */
export function forfaitsVendus(
  donnees: Collections,
  maintenant: Instant,
  fuseau: string,
  estPayee: (commandeId: string) => boolean,
): SuiviForfait[] {
  const ventes = indexer(donnees.lignes, vendForfait).get("vente") ?? [];
  if (ventes.length === 0) return [];
  const annulees = indexer(donnees.annulations, "ligneId");
  const rendues = quantitesParLigne(donnees.retours.flatMap((retour) => retour.lignes));
  const aujourdhui = jourDansFuseau(maintenant, fuseau);

  return trierParDate(ventes).flatMap((vente) => {
    const f = vente.forfait;
    if (!f) return [];
    const debut = jourDansFuseau(vente.creeLe, fuseau);
    const fin = finValidite(debut, f.validite);
    const total = seancesForfait(f);
    const { restant, restantPar, utilisations } = suivreSeances(donnees, vente, f);
    const etat = (): EtatForfait => {
      if (annulees.has(vente._id) || (rendues.get(vente._id) ?? 0) >= vente.qte) return "annulee";
      if (!estPayee(vente.commandeId)) return "a-regler";
      if (fin && aujourdhui >= fin) return "expiree";
      return restant > 0 ? "active" : "epuisee";
    };
    return {
      vente,
      f,
      debut,
      fin,
      total,
      restant,
      restantPar,
      utilisations,
      valeurSeance: total > 0 ? Math.round(montantLigne(vente) / total) : 0,
      etat: etat(),
    };
  });
}

const forfaitsRendus = memoriser(
  (retours: Collections["retours"]): ReadonlyMap<string, { prix: number; creeLe: string }> =>
    new Map(
      retours.flatMap(({ lignes, creeLe }) => lignes.map(({ ligneId, prix }) => [ligneId, { prix, creeLe }])),
    ),
);

/**
 * Sessions that were paid for: of a package given back, those whose price was kept. A discount that it was sold with kept none
 * that wasn't taken by then.
 */
function seancesPayees(
  retours: Collections["retours"],
  { _id, prix }: Ligne,
  f: ForfaitVendu,
  prises: ReturnType<typeof seancesPrises>,
): number {
  const total = seancesForfait(f);
  const rendu = forfaitsRendus(retours).get(_id);
  if (!rendu || prix <= 0) return total;
  const avant = prises.filter(({ creeLe }) => creeLe <= rendu.creeLe).flatMap(({ lignes }) => lignes);
  return Math.min(
    sommeDe(avant, ({ qte }) => qte),
    Math.round(total * Math.max(0, 1 - rendu.prix / prix)),
  );
}

/** Takes what was used from a sold package, in the order in which it was. */
function suivreSeances(donnees: Seances & Pick<Collections, "retours">, vente: Ligne, f: ForfaitVendu) {
  const choix = f.formule === "choix";
  const restantPar = new Map(
    choix ? [] : f.prestations.map(({ produitId, seances = 0 }) => [produitId, seances]),
  );
  const prises = seancesPrises(donnees, vente._id);
  let restant = seancesPayees(donnees.retours, vente, f, prises);
  const utilisations: UtilisationForfait[] = [];
  for (const { lignes, creeLe } of prises)
    for (const { ligneId, qte } of lignes) {
      const ligne = indexerParId(donnees.lignes).get(ligneId);
      if (!ligne) continue;
      const { commandeId, produitId, nom, prix } = ligne;
      const duService = choix ? restant : (restantPar.get(produitId) ?? 0);
      const payees = Math.min(qte, duService, restant);
      restant -= payees;
      if (!choix) restantPar.set(produitId, duService - payees);
      const enTrop = qte - payees;
      const impaye = montantLigne({ prix, qte: enTrop });
      utilisations.push({ ligneId, commandeId, produitId, nom, qte, creeLe, enTrop, impaye });
    }
  return { restant, restantPar, utilisations };
}

export interface SeanceEnTrop extends UtilisationForfait {
  f: ForfaitVendu;
}

const AUCUNE: readonly never[] = [];

/** What was used of the packages beyond what they held, oldest first: a selector of the store. */
export const seancesEnTrop = memoriserListes((donnees): readonly SeanceEnTrop[] => {
  const prises = indexer(donnees.remises, utiliseForfait);
  if (!prises.size) return AUCUNE;
  const ventes = indexerParId(donnees.lignes);
  const enTrop = [...prises.keys()].flatMap((venteId) => {
    const vente = ventes.get(venteId);
    const f = vente?.forfait;
    if (!f) return [];
    const { utilisations } = suivreSeances(donnees, vente, f);
    return utilisations.filter((une) => une.enTrop > 0).map((une) => ({ ...une, f }));
  });
  return enTrop.length ? trierParDate(enTrop) : AUCUNE;
});

const forfaitsDuJour = memoriserListes(
  (donnees, aujourdhui: Jour, fuseau: string): readonly SuiviForfait[] => {
    const payees = indexer(donnees.clotures, "commandeId");
    return forfaitsVendus(donnees, dateAMidi(aujourdhui), fuseau, (id) => payees.has(id));
  },
);

/** The packages sold to customers, as they stand on the day of an instant. */
export const forfaitsClients = (
  donnees: Collections,
  maintenant: Instant,
  fuseau: string,
): readonly SuiviForfait[] => forfaitsDuJour(donnees, jourDansFuseau(maintenant, fuseau), fuseau);

/** Sessions of a package that pay lines of a sale, in the order of the sale. */
export function appliquerForfait(
  { f, restant, restantPar }: Pick<SuiviForfait, "f" | "restant" | "restantPar">,
  lignes: readonly Pick<Ligne, "_id" | "produitId" | "qte" | "prix" | "unite">[],
  dejaCouvertes: ReadonlyMap<string, number>,
): { ligneId: string; qte: number; montant: number }[] {
  const choix = f.formule === "choix";
  const services = new Set(f.prestations.map(({ produitId }) => produitId));
  const parService = new Map(restantPar);
  let reste = restant;
  const prises: { ligneId: string; qte: number; montant: number }[] = [];
  for (const { _id, produitId, qte, prix, unite } of lignes) {
    if (reste <= 0) break;
    // A session is worth one piece, not a pack of them.
    if (unite || !services.has(produitId)) continue;
    const disponibles = choix ? reste : Math.min(reste, parService.get(produitId) ?? 0);
    const seances = Math.min(qte - (dejaCouvertes.get(_id) ?? 0), disponibles);
    if (seances <= 0) continue;
    prises.push({ ligneId: _id, qte: seances, montant: montantLigne({ prix, qte: seances }) });
    reste -= seances;
    if (!choix) parService.set(produitId, (parService.get(produitId) ?? 0) - seances);
  }
  return prises;
}

/** What a package holds or, given its state, what is left of it. */
export function decrireForfait(
  forfait: {
    formule: Forfait["formule"];
    seances?: number;
    prestations: readonly { produitId: string; nom: string; seances?: number }[];
  },
  suivi?: Pick<SuiviForfait, "restant" | "restantPar">,
): string {
  const { formule, prestations } = forfait;
  if (formule === "choix")
    return traduire("{seances} au choix : {prestations}", {
      seances: traduirePluriel(suivi?.restant ?? forfait.seances ?? 0, "{n} séance", "{n} séances"),
      prestations: prestations.map(({ nom }) => nom).join(", "),
    });
  return prestations
    .map(({ produitId, nom, seances = 0 }) => {
      const nombre = suivi ? (suivi.restantPar.get(produitId) ?? 0) : seances;
      return `${nombre} × ${nom}`;
    })
    .join(", ");
}

/** Last day on which a package can be used. */
export const libelleFinForfait = ({ fin }: Pick<SuiviForfait, "fin">): string =>
  fin
    ? traduire("jusqu’au {date}", {
        date: formaterJour(veille(fin), { day: "numeric", month: "long" }),
      })
    : "";
