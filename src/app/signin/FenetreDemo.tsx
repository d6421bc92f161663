/*
 * Dialog for switching the demonstration to another sector, or for restarting the present one with
 * its starting data. The body hands the switch to the list of sectors, while the footer handles
 * the restart in two steps: a first button only raises `confirmation`, which swaps the footer for
 * a question with a cancel and a destructive button. The confirmed action runs through `ecrire`,
 * whose `occupe` disables the cancel button and shows the other as loading.
 */
import { RotateCcw, Sparkles } from "lucide-react";
import { useState } from "react";
import { secteurParId } from "@/core/access/tables/secteurs";
import { detruireBases } from "@/core/data/bases";
import { secteurDemo } from "@/core/device/poste";
import { peutRedemarrer } from "@/core/device/redemarrage";
import { traduire } from "@/core/i18n/traduire";
import { sansCoupure } from "@/core/settings/formats";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { useEcriture } from "@/ui/forms/useEcriture";
import { ListeSecteursDemo } from "./ListeSecteursDemo";
import { lancerDemo } from "./parametresDemarrage";

/** Another sector to try, or the present one from its first day. */
export function FenetreDemo({ onFermer }: { onFermer: () => void }) {
  // False shows the ordinary footer, true the question. Cancelling only lowers it again, so
  // nothing has been erased by then.
  const [confirmation, setConfirmation] = useState(false);
  const { occupe, ecrire } = useEcriture();
  // One value serves the question, the highlighted entry of the list and the relaunch, so all
  // three speak of the same sector.
  const actuel = secteurDemo();

  const repartirDeZero = async () => {
    // Asked before anything is destroyed: a refusal leaves the data as it was.
    if (!(await peutRedemarrer())) return;
    // Awaited so that the reload started by `lancerDemo` doesn't replace the page while the
    // deletion is still running.
    await detruireBases();
    lancerDemo(actuel);
  };

  return (
    <Fenetre
      titre={traduire("Démonstration")}
      description={traduire(
        "Chaque secteur a son établissement de démonstration, avec ses propres données sur cet appareil.",
      )}
      icone={Sparkles}
      taille="xl"
      onFermer={onFermer}
      pied={
        confirmation ? (
          <>
            <p role="alert" className="w-full text-petit text-encre-2 sm:w-0 sm:flex-1">
              {sansCoupure(
                traduire(
                  "Effacer les ventes et réglages de « {secteur} » et repartir des données de départ ?",
                  { secteur: secteurParId(actuel).nom },
                ),
              )}
            </p>
            <Bouton variante="fantome" autoFocus disabled={occupe} onClick={() => setConfirmation(false)}>
              {traduire("Annuler")}
            </Bouton>
            <Bouton variante="destructif" chargement={occupe} onClick={() => ecrire(repartirDeZero)}>
              {traduire("Repartir de zéro")}
            </Bouton>
          </>
        ) : (
          <>
            <Bouton
              variante="fantome"
              icone={RotateCcw}
              onClick={() => setConfirmation(true)}
              className="sm:mr-auto"
            >
              {traduire("Repartir de zéro")}
            </Bouton>
            <Bouton onClick={onFermer}>{traduire("Fermer")}</Bouton>
          </>
        )
      }
    >
      <ListeSecteursDemo actuel={actuel} className="sm:grid-cols-2" />
    </Fenetre>
  );
}
