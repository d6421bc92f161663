/*
 * Stacks the notices that come before a closing, from a wrong clock to a report without any
 * operation. Each has its own condition, so several may show at once, or none; the one link
 * between them is that a pending refusal replaces the synchronisation notice. The component only
 * informs: the window around it decides whether closing is possible.
 */
import { nomUtilisateur } from "@/core/access/roles";
import { useRefusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, formaterMoment, jourLocal } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { dureeLisible } from "@/core/settings/fuseaux";
import { sessionsOuvertes } from "@/domain/till/bilanSession";
import type { ChiffresZ } from "@/domain/till/rapportZ";
import { useManqueAutres } from "@/replication/attenteReseau";
import { Encart } from "@/ui/blocks/Encart";

/**
 * The notice about the clock hangs on `decalage` being defined, not on its size, so the caller
 * must pass undefined when the gap is acceptable. The value is shown as a duration and is expected
 * without a sign.
 */
interface Proprietes {
  chiffres: ChiffresZ;
  /** How wrong the clock is, in ms, when that forbids a dated report. */
  decalage: number | undefined;
}

/** What the next report will not hold, told before it is frozen. */
export function AvisCloture({ chiffres, decalage }: Proprietes) {
  // Open tills are read from the live lists and not from the figures, so a till closed meanwhile
  // loses its notice even when the figures are being held. One opened today is told by its hour;
  // for an older one the hour alone would mislead, so the date is given too.
  const donnees = useListes();
  // Ignored while there is a pending refusal, so that the two do not speak at once.
  const coupe = useManqueAutres();
  // Already a text to display as it stands. The window reads the same hook to disable its button.
  const attente = useRefusAttente();
  // Both come with the figures about to be frozen, so these notices match the report shown. An
  // empty `inclus` is announced but forbids nothing.
  const { ouvertes, inclus } = chiffres;
  return (
    <>
      {decalage !== undefined && (
        <Encart ton="danger">
          {traduire(
            "L’heure de cet appareil est fausse ({duree} d’écart) : réglez la date et l’heure en « automatique », puis clôturez la journée. Le rapport Z est un document fiscal daté.",
            { duree: dureeLisible(decalage) },
          )}
        </Encart>
      )}
      {attente && <Encart>{attente}</Encart>}
      {coupe && !attente && (
        <Encart ton="alerte">
          {traduire(
            "Ce poste n'est pas synchronisé : les ventes des autres postes pourraient manquer. Elles entreront dans le rapport suivant.",
          )}
        </Encart>
      )}
      {sessionsOuvertes(donnees).map(({ _id, caissierId, creeLe }) => (
        <Encart key={_id} ton="alerte">
          {jourLocal(creeLe) === jourLocal(maintenantServeur())
            ? traduire(
                "La caisse de {nom} (ouverte à {heure}) n'est pas clôturée : son comptage figurera dans le rapport suivant.",
                { nom: nomUtilisateur(donnees, caissierId), heure: formaterHeure(creeLe) },
              )
            : traduire(
                "La caisse de {nom} (ouverte le {date}) n'est pas clôturée : son comptage figurera dans le rapport suivant.",
                { nom: nomUtilisateur(donnees, caissierId), date: formaterMoment(creeLe) },
              )}
        </Encart>
      ))}
      {ouvertes.nombre > 0 && (
        <Encart>
          {traduirePluriel(
            ouvertes.nombre,
            "{n} vente encore ouverte ({montant}) : réglée plus tard, elle comptera dans le rapport suivant.",
            "{n} ventes encore ouvertes ({montant}) : réglées plus tard, elles compteront dans le rapport suivant.",
            { montant: montantDansPhrase(ouvertes.montant) },
          )}
        </Encart>
      )}
      {inclus.length === 0 && (
        <Encart>{traduire("Aucune opération depuis la dernière clôture : le rapport sera vide.")}</Encart>
      )}
    </>
  );
}
