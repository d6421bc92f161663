/*
 * Starts a session on a free game, with an optional client name and an optional duration sold
 * ahead. The form checks that the game is still free, writes the session under a key made when the
 * window opened, and rereads the data. It then either closes or hands over to the payment window,
 * when a duration was sold and the user's role may take money.
 */
import { Play } from "lucide-react";
import { useState } from "react";
import { aDroit } from "@/core/access/droits";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { libelleDuree } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { seancesEnCours, seancesJeux } from "@/domain/workshop/jeux";
import { decrireTarifTemps } from "@/domain/workshop/tarifsJeux";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { iconeJeu } from "@/ui/theme/icones";
import { demarrerSeance } from "@/writers/workshop/seances";
import type { SuiteJeux } from "./fenetres";

/** Who plays, and whether the time is sold ahead: both may stay open. */
export function FenetreDebutJeu({ jeuId, onFermer, ouvrir }: { jeuId: string } & SuiteJeux) {
  const donnees = useListes();
  const { monnaie } = useReglagesCourants();
  // May be undefined if the id is not in the lists. The title is then empty, no duration is
  // offered, and saving closes the window without writing.
  const jeu = indexerParId(donnees.ressources).get(jeuId);
  // Made once per window, so that a retry after a failure carries the same key instead of starting
  // a second session.
  const [cle] = useState(nouvelId);
  const forfaits = jeu?.tarifTemps?.forfaits ?? [];
  const formulaire = useFormulaire({
    depart: () => ({ client: "", forfait: "" }),
    enregistrer: async ({ client, forfait: rang }) => {
      if (!jeu) return onFermer();
      // Checked on saving and not just on opening, since somebody else may have started a game
      // while the form was being filled in.
      const [autre] = seancesEnCours(seancesJeux(donnees)).get(jeuId) ?? [];
      // A session carrying this window's own key is let through. If the write succeeded but the
      // reread failed, pressing again must not be refused because of the session just created.
      if (autre && autre._id !== `seance:${cle}`)
        throw new Error(traduire("Une partie est déjà en cours sur ce jeu."));
      // The choice is a position in `forfaits`, held as text. The string "0" is truthy and picks
      // the first duration, while the empty string stands for "Au temps joué" and gives undefined.
      const forfait = rang ? forfaits[Number(rang)] : undefined;
      const { _id, role } = utilisateurCourant();
      const { commandeId } = await demarrerSeance({ jeu, client, forfait }, _id, cle);
      await relireDonnees();
      // Without a duration sold ahead there is nothing to collect at the start. With one, a role
      // that may not take money closes here and the amount stays on the bill.
      if (!forfait || !aDroit(role, "commande.encaisser")) return onFermer();
      const avance = traduire("Durée vendue d’avance · {jeu}", { jeu: jeu.nom });
      // The text in `avance` does more than label the payment: FenetreEncaisserJeu takes its
      // presence as the sign that the bill stays open while the game goes on.
      ouvrir({ genre: "encaissement", commandeId, avance });
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      titre={jeu?.nom ?? ""}
      description={decrireTarifTemps(jeu?.tarifTemps, monnaie)}
      icone={iconeJeu(jeu?.nom ?? "")}
      action={
        <>
          <Play className="size-4" />
          {traduire("Démarrer")}
        </>
      }
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="client" libelle={traduire("Nom du client (facultatif)")}>
        {(champ) => <SaisieTexte {...champ} maxLength={40} />}
      </ChampDe>
      {forfaits.length > 0 && (
        <ChampDe groupe de={formulaire} nom="forfait" libelle={traduire("Durée vendue d’avance")}>
          {({ valeur, onChange }) => (
            <GroupeChoix
              libelle={traduire("Durée vendue d’avance")}
              valeur={valeur}
              onChoisir={onChange}
              options={[
                { id: "", libelle: traduire("Au temps joué") },
                ...forfaits.map(({ minutes, prix }, rang) => ({
                  id: String(rang),
                  libelle: joindre(libelleDuree(minutes), formaterMontant(prix)),
                })),
              ]}
            />
          )}
        </ChampDe>
      )}
    </FenetreFormulaire>
  );
}
