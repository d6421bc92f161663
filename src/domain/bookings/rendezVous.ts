import type { Collections } from "@/core/data/documents/collections";
import type { Rdv } from "@/core/data/documents/reservations";
import { indexer, memoriserListes, plusRecent } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { comparerTextes, sansAccents } from "@/core/settings/textes";
import { finTelephone } from "@/domain/customers/ficheClient";

export const ETATS_RDV = {
  prevu: { libelle: traduire("Prévu") },
  confirme: { libelle: traduire("Confirmé¦rdv") },
  encours: { libelle: traduire("Client arrivé") },
  termine: { libelle: traduire("Encaissé¦rdv") },
  absent: { libelle: traduire("Absent") },
  annule: { libelle: traduire("Annulé¦rdv") },
} as const;

type StatutRendezVous = keyof typeof ETATS_RDV;

/** An appointment as its latest change and its steps leave it. */
export interface RendezVous extends Pick<Rdv, "_id" | "client" | "debut" | "prestations"> {
  statut: StatutRendezVous;
}

function statutRendezVous(
  etapes: Collections["rdvEtapes"],
  estClose: (commandeId: string) => boolean,
): StatutRendezVous {
  const faite = (voulue: string) => etapes.find(({ etape }) => etape === voulue);
  if (faite("annule")) return "annule";
  if (faite("absent")) return "absent";
  const arrivee = faite("arrive");
  if (arrivee) return arrivee.commandeId && estClose(arrivee.commandeId) ? "termine" : "encours";
  return faite("confirme") ? "confirme" : "prevu";
}

/** Every appointment, the earliest first: a selector of the store. */
export const vueRendezVous = memoriserListes(
  ({ rdvs, rdvModifs, rdvEtapes, clotures }): readonly RendezVous[] => {
    const modifsDe = indexer(rdvModifs, "rdvId");
    const etapesDe = indexer(rdvEtapes, "rdvId");
    const closes = indexer(clotures, "commandeId");
    return rdvs
      .map((rdv): RendezVous => {
        const { client, debut, prestations } = plusRecent(modifsDe.get(rdv._id)) ?? rdv;
        const statut = statutRendezVous(etapesDe.get(rdv._id) ?? [], (id) => closes.has(id));
        return { _id: rdv._id, client, debut, prestations, statut };
      })
      .sort((a, b) => comparerTextes(a.debut, b.debut));
  },
);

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
