/*
 * Moves a running session to another game. The free games are deduced from the open sessions and
 * offered with their current hourly price, worked out at server time in the time zone of the
 * settings. Choosing one calls changerJeu, then rereads the local data before the window closes,
 * so that the wall behind already shows the move.
 */
import { ArrowLeftRight } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { seancesEnCours, seancesJeux } from "@/domain/workshop/jeux";
import { prixHeure } from "@/domain/workshop/tarifsJeux";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { iconeJeu } from "@/ui/theme/icones";
import { changerJeu } from "@/writers/workshop/seances";
import type { SuiteJeux } from "./fenetres";
import { useSeance } from "./useSeance";

/** One press on a free game moves the players there. */
export function FenetreChangerJeu({ seanceId, onFermer }: { seanceId: string } & SuiteJeux) {
  const donnees = useListes();
  const { fuseau } = useReglagesCourants();
  const { jeu } = useSeance(seanceId);
  // Passing the function itself makes useState call it once. The key stays the same as long as the
  // window is mounted, so a second press after a failure repeats the same operation under the same
  // key.
  const [cle] = useState(nouvelId);
  const { occupe, erreur, confirmer } = useConfirmation();
  // The game being left is in here too, since its session is still open, which is why it needs no
  // separate exclusion from the choices.
  const pris = seancesEnCours(seancesJeux(donnees));
  // Withdrawn games are left out even when nobody plays on them: the wall keeps them until their
  // session ends, but no one can be moved there.
  const libres = donnees.ressources.filter(
    ({ _id, genre, actif }) => genre === "jeu" && actif && !pris.has(_id),
  );
  return (
    <Fenetre
      titre={traduire("Changer de jeu")}
      description={traduire("Le temps joué jusqu’ici garde son prix.")}
      icone={ArrowLeftRight}
      retenue={occupe}
      onFermer={onFermer}
    >
      {libres.length > 0 ? (
        <GroupeChoix
          libelle={traduire("Jeux libres")}
          valeur={undefined}
          options={libres.map(({ _id, nom, tarifTemps }) => ({
            id: _id,
            libelle: nom,
            icone: iconeJeu(nom),
            detail: traduire("{prix}/h", {
              prix: formaterMontant(prixHeure(tarifTemps, maintenantServeur(), fuseau)),
            }),
          }))}
          onChoisir={(id) =>
            confirmer(async () => {
              const vers = libres.find(({ _id }) => _id === id);
              // If the chosen game is no longer found, nothing is written. The data are still
              // reread and the window closes.
              if (vers) await changerJeu(seanceId, { de: jeu, vers }, utilisateurCourant()._id, cle);
              await relireDonnees();
              onFermer();
            })
          }
        />
      ) : (
        <Encart>{traduire("Aucun autre jeu n’est libre.")}</Encart>
      )}
      <Refus>{erreur}</Refus>
    </Fenetre>
  );
}
