import { useStore } from "zustand";
import { sansReseau } from "@/core/data/replication/attenteReseau";
import { etatReplication } from "@/core/data/replication/etatReplication";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { canauxTardifs } from "@/domain/till/journeesCloture";
import { AvisJourneePartie } from "@/ui/blocks/AvisHistorique";
import { Encart } from "@/ui/blocks/EtatVide";
import type { JourneeVue } from "./journeeVue";

/** What one should know before a day is closed, or once it is. */
export function AvisJournee({ journee }: { journee: JourneeVue }) {
  const { jour, gardee, cloture, chiffres } = journee;
  const { rapportsZ } = useListes("rapportsZ");
  const coupe = useStore(etatReplication, (etat) => sansReseau(etat) || etat.sync === "erreur");
  if (!gardee) return <AvisJourneePartie />;
  if (cloture) {
    const tardifs = canauxTardifs(chiffres, cloture);
    return (
      tardifs.length > 0 && (
        <Encart ton="alerte">
          {traduire(
            "Des opérations sont arrivées après la clôture ({canaux}) : vérifiez-les et justifiez-les par un mouvement de la journée suivante.",
            { canaux: tardifs.map((canal) => LIBELLES_CANAUX[canal]).join(", ") },
          )}
        </Encart>
      )
    );
  }
  return (
    <>
      {chiffres.ouvertes > 0 && (
        <Encart ton="alerte">
          {traduirePluriel(
            chiffres.ouvertes,
            "{n} caisse de cette journée est encore ouverte : la journée se clôture une fois toutes les caisses fermées.",
            "{n} caisses de cette journée sont encore ouvertes : la journée se clôture une fois toutes les caisses fermées.",
          )}
        </Encart>
      )}
      {coupe && (
        <Encart ton="alerte">
          {traduire(
            "Cet appareil n’est pas synchronisé : les ventes d’autres postes peuvent manquer. Clôturez depuis l’espace en ligne ou une fois la connexion revenue.",
          )}
        </Encart>
      )}
      {chiffres.sessions.length > 0 && !rapportsZ.some((rapport) => rapport.jour === jour) && (
        <Encart>
          {traduire(
            "Pas encore de rapport Z pour cette journée : vous pouvez clôturer quand même, le rapport Z reste à faire sur la caisse.",
          )}
        </Encart>
      )}
    </>
  );
}
