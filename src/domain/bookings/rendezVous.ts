import { listeStable } from "@/core/data/ajouts";
import type { Collections } from "@/core/data/documents/collections";
import type { Prestation, Rdv } from "@/core/data/documents/reservations";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import {
  indexerParId,
  memoriser,
  memoriserListes,
  memoriserParDocument,
  sommeChamp,
} from "@/core/data/listes";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { ajouterMinutes } from "@/core/settings/fuseaux";
import { comparerTextes, sansAccents } from "@/core/settings/textes";
import { finTelephone } from "@/domain/customers/ficheClient";
import { stationProduit } from "@/domain/orders/articleCommande";
import { estCloturee } from "@/domain/orders/commandes";
import { estPartagee, partCommande } from "@/domain/orders/partCommande";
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
import { type ComptesDossier, comptesDossier, type VenteAttendue } from "./ventesDossiers";

export const ETATS_RDV = {
  prevu: { libelle: traduire("Prévu"), ton: "laiton" },
  confirme: { libelle: traduire("Confirmé¦rdv"), ton: "info" },
  encours: { libelle: traduire("Client arrivé"), ton: "succes" },
  termine: { libelle: traduire("Encaissé¦rdv"), ton: "laiton" },
  absent: { libelle: traduire("Absent"), ton: "danger" },
  annule: { libelle: traduire("Annulé¦rdv"), ton: "danger" },
} as const;

export type StatutRendezVous = keyof typeof ETATS_RDV;
export type ChampsRdv = ChampsDossier<"rdv">;

/** An appointment as its changes and its steps leave it. */
export interface RendezVous extends ChampsRdv, Pick<Rdv, "_id" | "creeLe" | "parId"> {
  /** Minutes. */
  duree: number;
  fin: string;
  /** Of its services: what is due is read from the order. */
  total: number;
  statut: StatutRendezVous;
  /** The order of the visit, opened with the deposit or at the arrival. */
  commandeId?: string | undefined;
  /** Cancelled, or marked absent, on a device that did not know that the client had come. */
  dementi: boolean;
}

export const dureePrestations = (prestations: readonly Prestation[]): number =>
  sommeChamp(prestations, "duree");

const etapeRdv = ({ etapes }: Dossier<"rdv">, nom: string) => etapes.find(({ etape }) => etape === nom);

/** Whoever came is there, whatever was noted elsewhere. */
function statutRendezVous(dossier: Dossier<"rdv">): StatutRendezVous {
  if (etapeRdv(dossier, "arrive")) return "encours";
  if (etapeRdv(dossier, "annule")) return "annule";
  if (etapeRdv(dossier, "absent")) return "absent";
  return etapeRdv(dossier, "confirme") ? "confirme" : "prevu";
}

function plierRendezVous(dossier: Dossier<"rdv">): RendezVous {
  const { _id, creeLe, parId } = dossier.base;
  const arrivee = etapeRdv(dossier, "arrive");
  const champs = champsDossier("rdv", dossier, arrivee && instantParole(arrivee));
  const duree = dureePrestations(champs.prestations);
  return {
    ...champs,
    _id,
    creeLe,
    parId,
    duree,
    fin: ajouterMinutes(champs.debut, duree),
    total: sommeChamp(champs.prestations, "prix"),
    statut: statutRendezVous(dossier),
    commandeId: commandeDossier("rdv", dossier),
    dementi: !!arrivee && dossier.etapes.some(({ etape }) => etape === "annule" || etape === "absent"),
  };
}

const plies = plierDossiers("rdv", plierRendezVous);
const parDebut = memoriser((rendezVous: readonly RendezVous[]) =>
  [...rendezVous].sort((a, b) => comparerTextes(a.debut, b.debut)),
);
const regle = memoriserParDocument((rdv: RendezVous): RendezVous => ({ ...rdv, statut: "termine" }));

/** The order of a visit that was cancelled elsewhere is closed already: only its payment ends it. */
const visiteReglee = (donnees: Collections, { statut, commandeId, dementi }: RendezVous): boolean =>
  statut === "encours" &&
  !!commandeId &&
  estCloturee(donnees, commandeId) &&
  (!dementi || totauxCommande(donnees, commandeId).reste === 0);

let derniers: readonly RendezVous[] = [];

/** Every appointment, the earliest first: a selector of the store. Sales don't change it, but those that end a visit. */
export const vueRendezVous = memoriserListes((donnees): readonly RendezVous[] => {
  derniers = listeStable(
    derniers,
    parDebut(plies(donnees)).map((rdv) => (visiteReglee(donnees, rdv) ? regle(rdv) : rdv)),
  );
  return derniers;
});

/** The services as they are sold, each by the person who gives it. */
const articlesRdv = (
  { prestations, ressourceId }: ChampsRdv,
  { produits, categories }: Collections,
): ArticleCommande[] =>
  prestations.map(({ produitId, nom, prix }) => {
    const produit = indexerParId(produits).get(produitId);
    return {
      produitId,
      nom,
      prix,
      qte: 1,
      station: produit ? stationProduit(categories, produit) : "bar",
      composition: produit?.composition,
      ...(ressourceId && { intervenantId: ressourceId }),
    };
  });

/** What an appointment expects of its order; nothing while it has none, nor once the visit is paid. */
export function venteRendezVous(donnees: Collections, dossier: Dossier<"rdv">): VenteAttendue | undefined {
  const rdv = plierRendezVous(dossier);
  const { commandeId, statut, dementi } = rdv;
  const arrivee = etapeRdv(dossier, "arrive");
  if (!commandeId) return undefined;
  const vient = statut !== "annule" && statut !== "absent";
  return {
    commandeId,
    articles: vient ? articlesRdv(rdv, donnees) : [],
    parole:
      dementi && arrivee
        ? arrivee
        : derniereParole(dossier, ["prestations", "ressourceId"], arrivee && instantParole(arrivee)),
    motif: enFrancais("Rendez-vous modifié"),
    servieDepuis: arrivee?.creeLe,
    reprise: dementi,
  };
}

/** What a visit comes to, and what was paid of it: without the rest of the bill, when it was put on a room. */
export function comptesRendezVous(
  donnees: Collections,
  { commandeId, total, statut }: RendezVous,
): ComptesDossier {
  if (!commandeId || !estPartagee(donnees, commandeId))
    return comptesDossier(donnees, commandeId, total, statut === "termine" ? total : undefined);
  const { net, paye, reste } = partCommande(donnees, commandeId);
  return { total: net, paye, reste, tropPercu: 0 };
}

/** Appointments of a client, known by their record, their phone or their name; the latest first. */
export function historiqueClientRendezVous(
  rendezVous: readonly RendezVous[],
  { clientId, nom, telephone }: { clientId?: string; nom: string; telephone?: string },
): readonly RendezVous[] {
  const fin = finTelephone(telephone);
  const cle = sansAccents(nom);
  return rendezVous
    .filter(
      ({ client }) =>
        (clientId && client.clientId === clientId) ||
        (fin && finTelephone(client.telephone) === fin) ||
        (cle && sansAccents(client.nom) === cle),
    )
    .reverse();
}
