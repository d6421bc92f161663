import type { Collections } from "@/core/data/documents/collections";
import { grouper, indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { estArdoise } from "@/domain/payments/modesPaiement";
import { comptesTravail } from "./comptesTravail";
import { type EtatTravail, normaliserReference } from "./travaux";

export interface VehiculeClient {
  /** As it was typed last. */
  plaque: string;
  objet: string;
  passages: number;
  km?: number;
}

/** Jobs that a client is billed for by the month: car washes are paid at once. */
export const travauxClient = (travaux: readonly EtatTravail[], clientId: string): readonly EtatTravail[] =>
  travaux.filter(({ client, lavage }) => client.clientId === clientId && !lavage);

/** Vehicles of a client, from their jobs: the latest brought comes first. */
export function vehiculesClient(travaux: readonly EtatTravail[]): readonly VehiculeClient[] {
  const vehicules = new Map<string, VehiculeClient>();
  for (const { reference, objet, vehicule } of travaux) {
    if (!reference) continue;
    const cle = normaliserReference(reference);
    const connu = vehicules.get(cle);
    if (connu) connu.passages++;
    else vehicules.set(cle, { plaque: reference, objet, passages: 1, km: vehicule?.km });
  }
  return [...vehicules.values()];
}

export interface LigneReleve {
  /** When it was collected. */
  date: string;
  numero: string;
  travail: string;
  montant: number;
  /** Part of its sale that this client still has to settle. */
  surCompte: number;
}

export interface GroupeReleve {
  plaque: string;
  objet: string;
  lignes: LigneReleve[];
}

export const totalGroupe = ({ lignes }: GroupeReleve): number => sommeDe(lignes, ({ montant }) => montant);

interface ReleveVoulu {
  clientId: string;
  mois: string;
  fuseau: string;
  parVehicule: boolean;
}

/**
 * Jobs of a client that were collected in a month `YYYY-MM`, by vehicle or all together. A credit note is taken off its
 * job, or has a line of its own when that was billed with an earlier month.
 */
export function releveTravaux(
  donnees: Collections,
  travaux: readonly EtatTravail[],
  { clientId, mois, fuseau, parVehicule }: ReleveVoulu,
): readonly GroupeReleve[] {
  const parCommande = indexer(donnees.paiements, "commandeId");
  const groupes = new Map<string, GroupeReleve>();
  const duMois = (instant: string) => moisDe(jourDansFuseau(instant, fuseau)) === mois;
  const retires = travaux.flatMap((travail) =>
    travail.retireLe ? { ...travail, date: travail.retireLe } : [],
  );
  const avoirs = grouper(
    donnees.retours.filter(({ mode, clientId: credite, creeLe }) => {
      return mode === "avoir" && credite === clientId && duMois(creeLe);
    }),
    ({ commandeId, commandes = [commandeId] }) =>
      retires.find((travail) => travail.commandeId && commandes.includes(travail.commandeId))?.numero ?? "",
  );
  const factures = retires.flatMap((travail) => {
    const rendus = avoirs.get(travail.numero) ?? [];
    return duMois(travail.date)
      ? { ...travail, rendus, facture: true }
      : rendus.map((avoir) => ({ ...travail, date: avoir.creeLe, rendus: [avoir], facture: false }));
  });
  for (const travail of factures.sort((a, b) => comparerTextes(a.date, b.date))) {
    const { date, numero, reference, objet, probleme, commandeId, rendus, facture } = travail;
    const cle = parVehicule ? normaliserReference(reference ?? "") : "";
    const groupe = groupes.get(cle) ?? {
      plaque: parVehicule ? reference || traduire("Sans immatriculation") : traduire("Dépôts et travaux"),
      objet: parVehicule ? objet : "",
      lignes: [],
    };
    groupes.set(cle, groupe);
    const portes = ((facture && commandeId && parCommande.get(commandeId)) || []).filter(
      (paiement) => estArdoise(paiement) && paiement.clientId === clientId,
    );
    const rendu = sommeMontants(rendus);
    groupe.lignes.push({
      date,
      numero: joindre(numero, ...rendus.map((avoir) => traduire("Avoir {numero}", { numero: avoir.numero }))),
      travail: parVehicule ? probleme : joindre(objet, probleme),
      montant: (facture ? comptesTravail(donnees, travail).total : 0) - rendu,
      surCompte: sommeMontants(portes) - rendu,
    });
  }
  return [...groupes.values()];
}
