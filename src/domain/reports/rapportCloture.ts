import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { MotifPerte } from "@/core/data/documents/stock";
import type { Paiement, Reglement, Remise, Retour } from "@/core/data/documents/ventes";
import { indexerParId, sommeDe, sommeMontants, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, type Instant } from "@/core/settings/dates";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { comparerTextes } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { ListesTotaux } from "@/domain/orders/totauxCommande";
import { additionsTropPayees } from "@/domain/orders/tropPercu";
import {
  CANAUX,
  type CanalMobile,
  canalOperateur,
  canalPaiement,
  estCanalMobile,
} from "@/domain/payments/canaux";
import { estArdoise, estPrepaye } from "@/domain/payments/modesPaiement";
import { type ChiffresJournee, chiffresJournee } from "@/domain/till/clotureJournee";
import { type ArticleVendu, articlesVendus } from "./articlesVendus";
import { type Libelles, libellesRapport } from "./libellesRapport";

export type NatureRemise = "promotion" | "fidelite" | "offert" | "remise";

interface Fait {
  creeLe: string;
  montant: number;
}

export interface MouvementMobile extends Fait {
  canal: CanalMobile;
  nature: "vente" | "reglement" | "avance" | "remboursement";
  /** Table or client. */
  pour: string;
  reference?: string;
  telephone?: string;
  caissier: string;
}

interface TropPercuRapport extends Fait {
  table: string;
}

interface VenteSurCompte extends Fait {
  client: string;
  table: string;
  caissier: string;
}

export interface ReglementRapport extends Fait {
  client: string;
  canal: Canal | null;
  caissier: string;
}

export interface ReductionRapport extends Fait {
  table: string;
  motif: string;
  nature: NatureRemise;
  par: string;
  validePar?: string;
}

export interface AvarieRapport {
  creeLe: string;
  articleId: string;
  nom: string;
  unite: string;
  quantite: number;
  motif: MotifPerte;
  par: string;
  note?: string;
}

export interface AnnulationRapport extends Fait {
  nom: string;
  qte: number;
  table: string;
  motif: string;
  par: string;
  validePar: string;
}

export interface EspecesRapport extends Fait {
  libelle: string;
  motif: string;
  par: string;
  validePar?: string;
}

const TOTALISEES = [
  "impayes",
  "reglementsArdoise",
  "avances",
  "prepayes",
  "tropPercus",
  "remboursements",
  "reductions",
  "annulations",
  "depenses",
  "entrees",
] as const;

export interface RapportCloture {
  chiffres: ChiffresJournee;
  encaissements: ({ canal: Canal; nombre: number } & ChiffresJournee["canaux"][Canal])[];
  /** Mobile Money, refunds below 0; like every list below, oldest first. */
  mobile: MouvementMobile[];
  mobileParJour: ({ jour: string } & Record<CanalMobile, number>)[];
  articles: ArticleVendu[];
  impayes: VenteSurCompte[];
  reglementsArdoise: ReglementRapport[];
  avances: (ReglementRapport & { nature: "prepaiement" | "acompte" })[];
  prepayes: VenteSurCompte[];
  /** Paid beyond the bill and not given back yet. */
  tropPercus: TropPercuRapport[];
  remboursements: (Fait & { client: string; motif: string; par: string })[];
  reductions: ReductionRapport[];
  avaries: AvarieRapport[];
  annulations: AnnulationRapport[];
  depenses: EspecesRapport[];
  entrees: EspecesRapport[];
  /** `diluants`: quantity of mixers served with bottles. */
  totaux: Record<(typeof TOTALISEES)[number] | "diluants", number>;
}

export type DonneesRapport = Pick<
  Collections,
  | "sessions"
  | "fermetures"
  | "paiements"
  | "reglements"
  | "retours"
  | "mouvementsCaisse"
  | "lignes"
  | "annulations"
  | "remises"
  | "mouvements"
> &
  ListesTotaux;

const MOTIF_OFFERT = /offert|maison|cadeau|gratuit|free|on the house/i;

export function natureRemise({
  lot,
  fidelite,
  motif,
}: Pick<Remise, "lot" | "fidelite" | "motif">): NatureRemise {
  if (lot) return "promotion";
  if (fidelite) return "fidelite";
  return MOTIF_OFFERT.test(motif) ? "offert" : "remise";
}

type AvecCanal<D> = D & { canal: Canal | null };

function mouvementsMobiles(
  paiements: readonly AvecCanal<Paiement>[],
  reglements: readonly AvecCanal<Reglement>[],
  retours: readonly Retour[],
  { table, client, personne }: Libelles,
): MouvementMobile[] {
  const mobile: MouvementMobile[] = [];
  for (const { creeLe, canal, montant, commandeId, reference, momo, caissierId } of paiements)
    if (estCanalMobile(canal))
      mobile.push({
        creeLe,
        canal,
        montant,
        nature: "vente",
        pour: table(commandeId),
        reference,
        telephone: momo?.telephone,
        caissier: personne(caissierId),
      });
  for (const { creeLe, canal, montant, nature, clientId, reference, momo, caissierId } of reglements)
    if (estCanalMobile(canal))
      mobile.push({
        creeLe,
        canal,
        montant,
        nature: nature ? "avance" : "reglement",
        pour: client(clientId),
        reference,
        telephone: momo?.telephone,
        caissier: personne(caissierId),
      });
  for (const { creeLe, operateur, montant, commandeId, parId } of retours) {
    const canal = canalOperateur(operateur) ?? "momo";
    mobile.push({
      creeLe,
      canal,
      montant: -montant,
      nature: "remboursement",
      pour: table(commandeId),
      caissier: personne(parId),
    });
  }
  return mobile.sort((a, b) => comparerTextes(a.creeLe, b.creeLe));
}

function parJour(
  mobile: readonly MouvementMobile[],
  jour: Libelles["jour"],
): RapportCloture["mobileParJour"] {
  const jours = new Map<string, RapportCloture["mobileParJour"][number]>();
  for (const { creeLe, canal, montant } of mobile) {
    const nom = jour(creeLe);
    const total = jours.get(nom) ?? { jour: nom, mtn: 0, orange: 0, momo: 0 };
    total[canal] += montant;
    jours.set(nom, total);
  }
  return [...jours.values()].sort((a, b) => comparerTextes(a.jour, b.jour));
}

/** What happened in [debut, fin[: money of the tills opened in it, and what was ordered, given or lost in it. */
export function calculerRapportCloture(
  donnees: DonneesRapport,
  debut: string,
  fin: string,
  moyens: readonly MoyenPaiement[],
  libelles: Libelles,
): RapportCloture {
  const { table, personne, client } = libelles;
  const chiffres = chiffresJournee(donnees, debut, fin, moyens);
  const sessions = new Set(chiffres.sessions.map(({ _id }) => _id));
  const desSessions = <D extends { sessionId?: string; creeLe: string }>(documents: readonly D[]) =>
    trierParDate(documents.filter(({ sessionId }) => sessionId && sessions.has(sessionId)));
  const dansPeriode = ({ creeLe }: { creeLe: string }) => creeLe >= debut && creeLe < fin;
  const deLaPeriode = <D extends { creeLe: string }>(documents: readonly D[]) =>
    trierParDate(documents.filter(dansPeriode));

  const paiements = desSessions(donnees.paiements).map((paiement) => ({
    ...paiement,
    canal: canalPaiement(paiement, moyens),
  }));
  const reglements = desSessions(donnees.reglements).map((reglement) => {
    const { mode, momo, operateur } = reglement;
    return { ...reglement, canal: canalPaiement({ mode, momo, operateur }, moyens) };
  });
  const retours = desSessions(donnees.retours).filter(({ mode }) => mode === "momo");
  const caisse = desSessions(donnees.mouvementsCaisse);

  const encaissements = CANAUX.map((canal) => ({
    canal,
    ...chiffres.canaux[canal],
    nombre: [...paiements, ...reglements].filter((recu) => recu.canal === canal).length,
  })).filter(
    ({ canal, ventes, reglements: regle, rembourse }) => canal === "especes" || ventes || regle || rembourse,
  );

  const mobile = mouvementsMobiles(paiements, reglements, retours, libelles);

  const surCompte = (choisis: typeof paiements): VenteSurCompte[] =>
    choisis.map(({ creeLe, clientId, montant, commandeId, caissierId }) => ({
      creeLe,
      client: client(clientId),
      montant,
      table: table(commandeId),
      caissier: personne(caissierId),
    }));
  const recus = reglements.map(({ creeLe, clientId, montant, canal, caissierId, nature }) => ({
    creeLe,
    client: client(clientId),
    montant,
    canal,
    nature,
    caissier: personne(caissierId),
  }));

  const annulees = new Set(donnees.annulations.map(({ ligneId }) => ligneId));
  const lignes = indexerParId(donnees.lignes);
  const articles = articlesVendus(donnees.lignes, annulees, dansPeriode, libelles.categorie);
  const especes = (mouvement: MouvementCaisse): EspecesRapport => ({
    creeLe: mouvement.creeLe,
    montant: mouvement.montant,
    libelle: libelles.mouvement(mouvement),
    motif: mouvement.motif,
    par: personne(mouvement.parId),
  });

  const listes = {
    impayes: surCompte(paiements.filter(estArdoise)),
    prepayes: surCompte(paiements.filter(estPrepaye)),
    tropPercus: additionsTropPayees(donnees, paiements).map(({ commandeId, montant, creeLe }) => ({
      ...{ creeLe, montant, table: table(commandeId) },
    })),
    avances: recus.flatMap((recu) => (recu.nature ? [{ ...recu, nature: recu.nature }] : [])),
    reglementsArdoise: recus.flatMap(({ nature, ...recu }) => (nature ? [] : [recu])),
    remboursements: caisse
      .filter(({ nature }) => nature === "remboursement")
      .map(({ creeLe, clientId, montant, motif, parId }) => ({
        creeLe,
        client: client(clientId),
        montant,
        motif,
        par: personne(parId),
      })),
    reductions: deLaPeriode(donnees.remises)
      .filter(({ montant, forfait }) => montant > 0 && !forfait)
      .map((remise): ReductionRapport => {
        const { creeLe, commandeId, montant, motif, lot, parId, valideParId } = remise;
        return {
          creeLe,
          table: table(commandeId),
          montant,
          motif: lot?.nom ?? motif,
          nature: natureRemise(remise),
          par: personne(parId),
          ...(valideParId && valideParId !== parId && { validePar: personne(valideParId) }),
        };
      }),
    annulations: deLaPeriode(donnees.annulations).flatMap((annulation): AnnulationRapport[] => {
      const ligne = lignes.get(annulation.ligneId);
      if (!ligne || ligne.parentId) return [];
      return [
        {
          creeLe: annulation.creeLe,
          nom: ligne.nom,
          qte: ligne.qte,
          montant: montantLigne(ligne),
          table: table(annulation.commandeId),
          motif: annulation.motif,
          par: personne(annulation.parId),
          validePar: personne(annulation.valideParId),
        },
      ];
    }),
    depenses: caisse
      .filter(({ sens, nature }) => sens === "sortie" && nature !== "remboursement")
      .map((mouvement) => ({
        ...especes(mouvement),
        ...(mouvement.valideParId && { validePar: personne(mouvement.valideParId) }),
      })),
    entrees: caisse.filter(({ sens }) => sens === "entree").map(especes),
  };

  const avaries = deLaPeriode(donnees.mouvements)
    .filter(({ nature }) => nature === "perte")
    .flatMap(({ creeLe, lignes: perdues, motif = "autre", parId, note }) =>
      perdues.map(({ articleId, quantite }) => ({
        creeLe,
        articleId,
        ...libelles.article(articleId),
        quantite,
        motif,
        par: personne(parId),
        ...(note && { note }),
      })),
    );

  const totaux = Object.fromEntries(TOTALISEES.map((nom) => [nom, sommeMontants(listes[nom])]));
  const diluants = sommeDe(
    articles.filter(({ diluant }) => diluant),
    ({ qte }) => qte,
  );
  return {
    chiffres,
    encaissements,
    mobile,
    mobileParJour: parJour(mobile, libelles.jour),
    articles,
    ...listes,
    avaries,
    totaux: { ...totaux, diluants } as RapportCloture["totaux"],
  };
}

/** The report of the store for [debut, fin[, with the establishment's payment means. */
export const rapportClotureJour = (donnees: Collections, debut: string, fin: string): RapportCloture =>
  calculerRapportCloture(
    donnees,
    debut,
    fin,
    moyensPaiement(reglagesEtablissement().tresorerie),
    libellesRapport(donnees),
  );

export const titreRapportCloture = (debut: Instant): string =>
  traduire("Rapport de clôture · {periode}", {
    periode: formaterDate(debut, { weekday: "long", day: "numeric", month: "long" }),
  });
