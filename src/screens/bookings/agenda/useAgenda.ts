/*
 * Gathers what the appointment screens read from useListes: all appointments, the active people
 * and posts, and a name lookup by id. useRendezVous builds on useAgenda and adds one appointment
 * found by its id.
 */
import type { IdDe } from "@/core/data/documents/commun";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { ressourcesActives } from "@/domain/bookings/creneauxRdv";
import { type RendezVous, vueRendezVous } from "@/domain/bookings/rendezVous";

/** Who receives clients, where, and every appointment. */
export function useAgenda() {
  const donnees = useListes();
  const { ressources } = donnees;
  const parId = indexerParId(ressources);
  return {
    donnees,
    tous: vueRendezVous(donnees),
    personnes: ressourcesActives(ressources, "personne"),
    postes: ressourcesActives(ressources, "poste"),
    // The index covers inactive resources too, so an old appointment keeps its name.
    nomRessource: (id: string | undefined): string | undefined => (id ? parId.get(id)?.nom : undefined),
  };
}

export type RendezVousOuvert = RendezVous & { _id: IdDe<"rdv"> };

/** One appointment as it stands. */
export function useRendezVous(rdvId: string) {
  const agenda = useAgenda();
  return { ...agenda, rdv: indexerParId(agenda.tous).get(rdvId) as RendezVousOuvert };
}
