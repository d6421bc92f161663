/** The rooms of a hotel as they stand today, and day by day. */

import type { Ressource } from "@/core/data/documents/catalogue";
import type { Jour } from "@/core/data/documents/formes";
import type { Menage } from "@/core/data/documents/reservations";
import { dernierChangement, indexer } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { joursEcoules } from "@/core/settings/jours";
import { comparerNumerotes } from "@/core/settings/textes";
import { estAttendu, finOccupation, type SejourSuivi } from "./sejours";

export const ETATS_CHAMBRE = {
  libre: { libelle: traduire("Libre"), ton: "succes" },
  occupee: { libelle: traduire("Occupée¦chambre"), ton: "laiton" },
  attendue: { libelle: traduire("Arrivée attendue"), ton: "info" },
  aFaire: { libelle: traduire("À faire¦chambre"), ton: "alerte" },
  horsService: { libelle: traduire("Hors service"), ton: "danger" },
} as const;

export interface EtatChambre {
  chambre: Ressource;
  etat: keyof typeof ETATS_CHAMBRE;
  occupant?: SejourSuivi | undefined;
  attendu?: SejourSuivi | undefined;
  /** To be made up, which waits while somebody is in it. */
  aFaire: boolean;
  /** When somebody last left it. */
  quittee: string;
}

/** `gardee`: the room of a stay that is changed, whatever became of it. */
export const chambresActives = (ressources: readonly Ressource[], gardee?: string): Ressource[] =>
  ressources
    .filter(({ _id, genre, actif }) => genre === "chambre" && (actif || _id === gardee))
    .sort((a, b) => comparerNumerotes(a.nom, b.nom));

/** Due today, or late. */
export const arriveesAttendues = (sejours: readonly SejourSuivi[], aujourdhui: Jour, fuseau: string) =>
  sejours.filter((sejour) => estAttendu(sejour) && jourDansFuseau(sejour.arrivee, fuseau) <= aujourdhui);
export const departsDus = (sejours: readonly SejourSuivi[], aujourdhui: Jour, fuseau: string) =>
  sejours.filter(
    ({ statut, depart }) => statut === "enCours" && jourDansFuseau(depart, fuseau) <= aujourdhui,
  );

const dernier = (instants: readonly string[]): string => [...instants].sort().at(-1) ?? "";

function etatChambre({
  chambre,
  occupant,
  attendu,
  aFaire,
}: Omit<EtatChambre, "etat" | "quittee">): EtatChambre["etat"] {
  if (chambre.horsService) return "horsService";
  if (occupant) return "occupee";
  if (aFaire) return "aFaire";
  return attendu ? "attendue" : "libre";
}

export function etatsChambres(
  chambres: readonly Ressource[],
  sejours: readonly SejourSuivi[],
  menages: readonly Menage[],
  { aujourdhui, fuseau }: { aujourdhui: Jour; fuseau: string },
): EtatChambre[] {
  const parChambre = indexer(sejours, "chambreId");
  const attendus = indexer(arriveesAttendues(sejours, aujourdhui, fuseau), "chambreId");
  const faites = indexer(menages, "chambreId");
  const quittees = indexer(
    sejours.flatMap((sejour) => sejour.quittees),
    "chambreId",
  );
  return chambres.map((chambre) => {
    const { _id } = chambre;
    const siens = parChambre.get(_id) ?? [];
    const occupant = siens.find(({ statut }) => statut === "enCours");
    // Whoever never came hides nobody who is expected today.
    const attendu = attendus.get(_id)?.at(-1);
    const quittee = dernier([
      ...siens.map(({ partiLe = "" }) => partiLe),
      ...(quittees.get(_id) ?? []).map(({ le }) => le),
    ]);
    const faite = dernierChangement(faites.get(_id));
    // Made up on a day to come, it was by a device whose date is wrong: only the departure that it followed counts.
    const faiteLe = faite && jourDansFuseau(faite.creeLe, fuseau) <= aujourdhui ? faite.creeLe : "";
    const aFaire = quittee > dernier([faiteLe, faite?.apres ?? ""]);
    const suivi = { chambre, occupant, attendu, aFaire };
    return { ...suivi, etat: etatChambre(suivi), quittee };
  });
}

interface BarrePlanning {
  chambreId: string;
  /** In days since the first one shown. */
  debut: number;
  fin: number;
}

/** Where a stay shows: its nights, each in the room where it was slept, and the day of its arrival at least. */
export function barresPlanning(
  sejour: SejourSuivi,
  premier: Jour,
  maintenant: string,
  fuseau: string,
): BarrePlanning[] {
  const { arrivee, partiLe, formule, chambreId, quittees } = sejour;
  const rang = (instant: string) => joursEcoules(premier, jourDansFuseau(instant, fuseau));
  let debut = rang(arrivee);
  const passees = quittees.flatMap((quittee) => {
    const [de, fin] = [debut, rang(quittee.le)];
    debut = Math.max(de, fin);
    return fin > de ? { chambreId: quittee.chambreId, debut: de, fin } : [];
  });
  const fin = rang(partiLe ?? finOccupation(sejour, maintenant));
  return [...passees, { chambreId, debut, fin: Math.max(formule === "passage" ? fin + 1 : fin, debut + 1) }];
}
