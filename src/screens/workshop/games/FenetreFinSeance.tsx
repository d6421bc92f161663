/*
 * Ends a session and settles what becomes of its bill. The amounts are worked out at `instant`,
 * which the caller fixed, so they don't grow while the user hesitates. The buttons share `finir`,
 * which writes the end, rereads the data and looks at what is really due before going on. What
 * follows is the payment window, the choice of a table's bill, or nothing, in which case the
 * amount stays to be collected.
 */
import { Clock, HandCoins, Square, Utensils } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { libelleDuree } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { terminerSansPaiement } from "@/dialogs/payments/terminerSansPaiement";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { tempsEnPause } from "@/domain/workshop/jeux";
import { Bouton } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { GrandChiffre } from "@/ui/blocks/Montant";
import { Refus } from "@/ui/blocks/Refus";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { terminerSeance } from "@/writers/workshop/seances";
import type { FenetreJeux, SuiteJeux } from "./fenetres";
import { useFacture, useSeance } from "./useSeance";

/** A game that ends: time and amount are those of the press on "Terminer", however long one thinks about the payment. */
export function FenetreFinSeance({
  seanceId,
  instant,
  onFermer,
  ouvrir,
}: { seanceId: string; instant: number } & SuiteJeux) {
  const donnees = useListes();
  const { modules } = useReglagesCourants();
  const { seance, jeu } = useSeance(seanceId);
  // `instant` and not the current time: the same invoice is shown here and later written by
  // terminerSeance, so the user confirms exactly what was displayed.
  const facture = useFacture()(seance, instant);
  // Milliseconds to whole minutes, for display only. A pause of 20 seconds rounds to 0 and its
  // line is left out; one of 90 seconds shows as 2 minutes.
  const pause = Math.round(tempsEnPause(seance, instant) / 60_000);
  const { occupe, erreur, confirmer } = useConfirmation();
  const { commandeId, forfait, fin } = seance;
  // The bill as it stands before the time of this game is added to it.
  const { net, reste: avant } = totauxCommande(donnees, commandeId);
  /** Somebody may have ended it meanwhile: its line is then on the bill already. */
  const temps = fin ? 0 : facture.montant - (forfait?.prix ?? 0);
  // The duration sold ahead is on the bill already, so only the excess is added. Take time worth
  // 12, of which 10 were sold ahead and paid, and drinks for 3: net is 13 and `avant` 3, `temps`
  // is 12 - 10 = 2, and 5 remain. The lines below then give 13 + 2 - 12 = 3 for the drinks and 15
  // - 5 = 10 already paid.
  const reste = avant + temps;
  // The role decides on the button that takes money, except when nothing remains: that button then
  // merely ends the game and is offered to everyone.
  const { _id: parId, role } = utilisateurCourant();

  // `suite` is the window to open if money is still due. "Plus tard" passes none.
  const finir = (suite?: FenetreJeux) =>
    confirmer(async () => {
      // A session already ended elsewhere is not ended twice. The rest still runs, so the user can
      // go on to the payment.
      if (!fin) await terminerSeance(seance, jeu, facture, parId);
      await relireDonnees();
      // Read from the store and not from `donnees`, which is the snapshot of the render that
      // created this function and knows nothing of the write just made.
      const { reste: du } = totauxCommande(donneesLocales.getState(), commandeId);
      // With nothing due, the bill is finished without a payment and `suite` is ignored: there is
      // no amount to collect or to move to a table.
      if (!du) {
        await terminerSansPaiement(commandeId);
        return onFermer();
      }
      // Opening the next window replaces this one, so onFermer is not called on this path.
      if (suite) return ouvrir(suite);
      notifier(traduire("Partie terminée"), {
        detail: traduire("{montant} à encaisser", { montant: formaterMontant(du) }),
      });
      onFermer();
    });

  return (
    <Fenetre
      titre={traduire("Fin de la partie")}
      description={jeu.nom}
      icone={Square}
      retenue={occupe}
      onFermer={onFermer}
    >
      <div className="flex flex-col gap-4">
        <GrandChiffre taille="4xl" valeur={formaterMontant(reste)} />
        <dl className="divide-y divide-trait">
          <LigneInfo libelle={traduire("Temps joué")} valeur={libelleDuree(facture.minutes)} />
          {pause > 0 && <LigneInfo libelle={traduire("En pause")} valeur={libelleDuree(pause)} />}
          <LigneInfo
            libelle={traduire("Temps facturé")}
            valeur={`${libelleDuree(facture.facturees)} · ${formaterMontant(facture.montant)}`}
          />
          {net + temps > facture.montant && (
            <LigneInfo
              libelle={traduire("Consommations")}
              valeur={formaterMontant(net + temps - facture.montant)}
            />
          )}
          {net + temps > reste && (
            <LigneInfo libelle={traduire("Déjà payé")} valeur={formaterMontant(net + temps - reste)} />
          )}
        </dl>
        <div className="grid gap-2">
          {(reste === 0 || aDroit(role, "commande.encaisser")) && (
            <Bouton
              variante="principal"
              taille="lg"
              icone={HandCoins}
              chargement={occupe}
              onClick={() => finir({ genre: "encaissement", commandeId })}
            >
              {reste > 0
                ? traduire("Encaisser {montant}", { montant: formaterMontant(reste) })
                : traduire("Terminer et imprimer le ticket")}
            </Bouton>
          )}
          {modules.includes("restauration") && reste > 0 && (
            <Bouton
              icone={Utensils}
              disabled={occupe}
              onClick={() => finir({ genre: "addition", commandeId })}
            >
              {traduire("Mettre sur une addition")}
            </Bouton>
          )}
          {reste > 0 && (
            <Bouton variante="fantome" icone={Clock} disabled={occupe} onClick={() => finir()}>
              {traduire("Plus tard")}
            </Bouton>
          )}
        </div>
        <Refus>{erreur}</Refus>
      </div>
    </Fenetre>
  );
}
