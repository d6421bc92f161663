/*
 * Lets the user read the day's report before it is frozen, then records it and hands the stored
 * version to the caller. Opening the window fixes an instant from which the preview is computed.
 * Pressing the button holds the figures on screen, checks for a refusal, and writes them; a
 * failure leaves the window open with its message. The warnings and the detail are drawn from the
 * same figures as those to be written.
 */
import { LockKeyhole } from "lucide-react";
import { useMemo, useState } from "react";
import { useUtilisateur } from "@/core/access/session";
import type { RapportZ } from "@/core/data/documents/caisse";
import { estConflit, horodatage } from "@/core/data/ecrireDocument";
import { useManqueDepuis } from "@/core/data/passeConnu";
import { refusAttente, useRefusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { ECART_HORLOGE_BLOQUANT, useDecalageHorloge } from "@/core/device/horloge";
import { notifier, texteEchec } from "@/core/device/notifications";
import { lirePoste } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte, jourCommercial, premierJourGarde } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { espacesInsecables } from "@/core/settings/montants";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { debutPremierZ } from "@/domain/till/journeesCloture";
import {
  type ChiffresZ,
  calculerRapportZ,
  numeroZ,
  resumeAdditionsOuvertes,
  ventesNettesZ,
} from "@/domain/till/rapportZ";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { useEcriture } from "@/ui/forms/useEcriture";
import { enregistrerRapportZ } from "@/writers/till/caisse";
import { AvisCloture } from "./AvisCloture";
import { DetailRapportZ } from "./DetailRapportZ";

interface Proprietes {
  onFermer: () => void;
  /**
   * Called after a successful write, with the report as returned by it. The window does not call
   * `onFermer` then, so closing it is up to the caller.
   */
  onCloturee: (rapport: RapportZ) => void;
}

/** The report as it would be if the day were closed at this instant. */
function useApercu(maintenant: string): ChiffresZ {
  // The preview follows the lists and settings as they change, while its end stays at the given
  // instant. Memoised because the window also renders again for reasons that leave the figures
  // alone, such as an error message.
  const donnees = useListes();
  const reglages = useReglagesCourants();
  return useMemo(
    () =>
      calculerRapportZ(donnees, {
        maintenant,
        debutService: debutPremierZ(
          donnees,
          jourCommercial(maintenant),
          reglages,
          premierJourGarde(maintenant),
        ),
        fiscalite: reglages.fiscalite,
        ouvertes: resumeAdditionsOuvertes(donnees),
      }),
    [donnees, maintenant, reglages],
  );
}

export function FenetreCloturerJournee({ onFermer, onCloturee }: Proprietes) {
  const utilisateur = useUtilisateur();
  const { rapportsZ } = useListes();
  // Passed as a function, so it runs once, on opening. The commercial day of the write is taken
  // from this instant too: a window opened before the day turns and confirmed after it still files
  // the report under the day the user was reading.
  const [instant] = useState(horodatage);
  const apercu = useApercu(instant);
  // A write that failed may have been stored all the same: the next press must find it, not file a second report.
  const [essaye, setEssaye] = useState<ChiffresZ>();
  const [erreur, setErreur] = useState("");
  // Failures of the write end up here, including the error thrown again below, and become the text
  // shown above the figures.
  const { occupe, ecrire } = useEcriture((echec) => setErreur(texteEchec(echec)));
  // The sign is dropped because a slow clock is as wrong as a fast one.
  const decalage = Math.abs(useDecalageHorloge());
  // Blocks only where `lirePoste` returns something, and strictly above the limit: a gap equal to
  // it passes.
  const horlogeFausse = !!lirePoste() && decalage > ECART_HORLOGE_BLOQUANT;

  // Held figures win over the preview, even if sales have come in since. The number, the starting
  // date and the detail on screen are all read from here, so the user sees what the next press
  // will send.
  const chiffres = essaye ?? apercu;
  const numero = numeroZ(chiffres.numero);
  const date = dateHeureCourte(chiffres.depuis);
  // The first report looks for the oldest day: all of them must be here.
  const partiel = useManqueDepuis(rapportsZ.length ? chiffres.depuis : "");
  // Keeps the button up to date between presses; the press itself asks again.
  const attente = useRefusAttente();
  const cloturer = () =>
    ecrire(async () => {
      if (!utilisateur) return;
      // Read at the moment of the press, since the value from the last render may be out of date.
      const refus = refusAttente();
      // Also wipes the message of an earlier attempt when there is no refusal.
      setErreur(refus ?? "");
      if (refus) return;
      // Must come before the write: set afterwards, it would be skipped by a failure, and the
      // figures could change while the write is under way.
      setEssaye(chiffres);
      const rapport = await enregistrerRapportZ(chiffres, jourCommercial(instant), utilisateur._id).catch(
        (echec) => {
          // A conflict is the one failure that releases the held figures. The next press then
          // starts from the preview computed on the current lists; after any other failure it
          // sends the same figures again.
          if (estConflit(echec)) setEssaye(undefined);
          // Thrown again so that the code below does not run: without it, a success would be
          // announced and `onCloturee` called with no report.
          throw echec;
        },
      );
      // Net sales are taken from the stored report and not from the preview.
      notifier(traduire("Rapport {numero} enregistré", { numero }), {
        detail: traduire("{montant} de ventes · impression en cours", {
          montant: formaterMontant(ventesNettesZ(rapport)),
        }),
      });
      onCloturee(rapport);
    });

  // A wrong clock, operations still arriving and a pending refusal each disable the button, and
  // each has its notice in the body, so the user can tell why it is greyed.
  return (
    <Fenetre
      icone={LockKeyhole}
      titre={traduire("Clôturer la journée · {numero}", { numero: espacesInsecables(numero) })}
      description={
        rapportsZ.length
          ? traduire(
              "Opérations enregistrées depuis le rapport précédent, du {date} à maintenant. Le rapport sera figé, numéroté et imprimé.",
              { date },
            )
          : traduire("Opérations du {date} à maintenant. Le rapport sera figé, numéroté et imprimé.", {
              date,
            })
      }
      onFermer={onFermer}
      pied={
        <>
          <BoutonQuitter onClick={onFermer} />
          <Bouton
            variante="principal"
            icone={LockKeyhole}
            chargement={occupe}
            disabled={horlogeFausse || partiel || !!attente}
            onClick={cloturer}
          >
            {traduire("Clôturer et imprimer le {numero}", { numero })}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        {partiel && (
          <Encart ton="alerte">
            {traduire(
              "Les opérations depuis le rapport précédent arrivent encore sur cet appareil : la journée se clôture dès qu’elles sont là.",
            )}
          </Encart>
        )}
        <AvisCloture chiffres={chiffres} decalage={horlogeFausse ? decalage : undefined} />
        {erreur && (
          <Encart ton="danger" role="alert">
            {erreur}
          </Encart>
        )}
        <DetailRapportZ rapport={chiffres} />
      </div>
    </Fenetre>
  );
}
