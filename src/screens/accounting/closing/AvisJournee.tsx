/*
 * Chooses which notices to show above a day's closing, according to the state of that day. A day
 * whose data is not fully kept gets a single standard notice; a closed day gets a warning if
 * operations came in late, or nothing; an open day may get several notices at once, about open
 * tills, refusals, synchronisation and the Z report. The links for closing tills are built once
 * and shared by the closed and open cases.
 */
import { useRefusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { LienEtapeCloture } from "@/dialogs/till/EtapeCloture";
import { LienFermerCaisse } from "@/dialogs/till/LienFermerCaisse";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { canauxTardifs } from "@/domain/till/journeesCloture";
import { aRapportZ } from "@/domain/till/rapportZ";
import { useManqueAutres } from "@/replication/attenteReseau";
import { AvisJourneePartie } from "@/ui/blocks/AvisHistorique";
import { Encart } from "@/ui/blocks/Encart";
import type { JourneeVue } from "./journeeVue";

/**
 * The label of ardoise comes from the payment modes, and placed after the spread it takes
 * precedence over a channel label with the same key.
 */
const LIBELLES_TARDIFS = { ...LIBELLES_CANAUX, ardoise: LIBELLES_MODES.ardoise };

/** What one should know before a day is closed, or once it is; and the way to what holds it up. */
export function AvisJournee({ journee }: { journee: JourneeVue }) {
  const { jour, gardee, cloture, chiffres, bilans } = journee;
  const { rapportsZ } = useListes();
  const coupe = useManqueAutres();
  const attente = useRefusAttente();
  // Comes after the hooks, which must run on each render whatever the day's state, and before the
  // figures are used for any notice.
  if (!gardee) return <AvisJourneePartie />;
  // One link per till without a closing. When no till is open the value is false, which React
  // renders as nothing, so it can be placed in either notice unconditionally.
  const liens = chiffres.ouvertes > 0 && (
    <span className="block">
      {bilans.map(
        ({ fermeture, session }) => !fermeture && <LienFermerCaisse key={session._id} session={session} />,
      )}
    </span>
  );
  // Once closed, a day no longer needs advice on how to close it, so this branch returns in any
  // case: a warning naming the late channels, or false when there are none.
  if (cloture) {
    const tardifs = canauxTardifs(chiffres, cloture);
    return (
      tardifs.length > 0 && (
        <Encart ton="alerte">
          {traduire(
            "Des opérations sont arrivées après la clôture ({canaux}) : vérifiez-les et justifiez-les par un mouvement de la journée suivante.",
            { canaux: tardifs.map((canal) => LIBELLES_TARDIFS[canal]).join(", ") },
          )}
          {liens}
        </Encart>
      )
    );
  }
  // The notices exclude one another in part. A refusal message hides the synchronisation warning,
  // and the Z report reminder waits until the day has sessions, none of them is open and no report
  // covers them. With two tills of which one is open, the first notice shows and the reminder does
  // not.
  return (
    <>
      {chiffres.ouvertes > 0 && (
        <Encart ton="alerte">
          {traduirePluriel(
            chiffres.ouvertes,
            "{n} caisse de cette journée est encore ouverte : la journée se clôture une fois toutes les caisses fermées.",
            "{n} caisses de cette journée sont encore ouvertes : la journée se clôture une fois toutes les caisses fermées.",
          )}
          {liens}
        </Encart>
      )}
      {attente && <Encart>{attente}</Encart>}
      {coupe && !attente && (
        <Encart ton="alerte">
          {traduire(
            "Cet appareil n’est pas synchronisé : les ventes d’autres postes peuvent manquer. Clôturez depuis l’espace en ligne ou une fois la connexion revenue.",
          )}
        </Encart>
      )}
      {chiffres.sessions.length > 0 &&
        !chiffres.ouvertes &&
        !aRapportZ(rapportsZ, jour, chiffres.sessions) && (
          <Encart>
            {traduire(
              "Pas encore de rapport Z pour cette journée : vous pouvez clôturer quand même, le rapport Z reste à faire sur la caisse.",
            )}
            <LienEtapeCloture jour={jour} ici="comptes" className="mt-2 flex w-fit" />
          </Encart>
        )}
    </>
  );
}
