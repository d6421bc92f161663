/*
 * Adapts the shared cancellation window to a stay, for a guest who cancels as well as for one who
 * did not come. The etape received chooses the title, the reasons and the final message, and then
 * goes unchanged to the writer.
 */
import { CalendarX } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { annulerSejour } from "@/writers/bookings/sejours";
import { FenetreAnnulerDossier } from "../FenetreAnnulerDossier";
import type { SuiteSejours } from "./fenetres";
import { useSejour } from "./useSejours";

interface Proprietes extends SuiteSejours {
  sejourId: string;
  etape: "absent" | "annule";
}

export function FenetreAnnulerSejour({ sejourId, etape, onFermer }: Proprietes) {
  const { sejour, fuseau } = useSejour(sejourId);
  const { numero, client, commandeId } = sejour;
  const absent = etape === "absent";
  // Reasons and the line built from them go through enFrancais, while the other wording goes
  // through traduire. A new reason should follow the first path, or the two kinds of text would
  // mix.
  return (
    <FenetreAnnulerDossier
      icone={CalendarX}
      titre={
        absent
          ? traduire("Client non présenté · {numero}", { numero })
          : traduire("Annuler la réservation {numero}", { numero })
      }
      commandeId={commandeId}
      reference={numero}
      libelleAcompte={traduire("Acompte de la réservation {numero}", { numero })}
      client={client.nom}
      liberation={traduire("Aucun versement n’a été reçu : la chambre est libérée.")}
      confirmer={traduire("Oui, libérer la chambre")}
      fait={absent ? traduire("Client non présenté") : traduire("Réservation annulée")}
      motifs={
        absent
          ? [enFrancais("Ne s’est pas présenté")]
          : [
              enFrancais("Annulé par le client"),
              enFrancais("Dates changées"),
              enFrancais("Chambre indisponible"),
            ]
      }
      motifLigne={(motif) => enFrancais("Réservation annulée : {motif}", { motif })}
      regle={traduire("Selon les conditions de réservation de l’établissement.")}
      annuler={async () => {
        // The time zone and the author go along with the etape. The local data is read again
        // before the promise resolves, so the shared window carries on only once the cancellation
        // can be seen.
        await annulerSejour(sejour, etape, fuseau, auteurCourant());
        await relireDonnees();
      }}
      onFermer={onFermer}
    />
  );
}
