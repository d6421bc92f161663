/*
 * Lists the open layaways with their due date, what has been paid and what is left, and offers the
 * actions on each. The cards compute their figures from the followed order and today's date, and
 * pass instalments and cart opening to the parent. Cancelling goes another way: the card reports
 * to the list, which holds the chosen layaway and opens one confirmation window for it. Printing a
 * receipt and sending a reminder start from the card itself.
 */
import { PackageOpen, Printer, ShoppingCart, Wallet, X } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { useUtilisateur } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { joursEcoules } from "@/core/settings/jours";
import { compterArticles } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import { nombreArticles } from "@/domain/catalogue/articleCompte";
import {
  type CommandeClientSuivie,
  messageRelanceMiseDeCote,
  misesDeCoteOuvertes,
  ratioPaye,
} from "@/domain/orders/commandesClients";
import { lignesCommande } from "@/domain/orders/partCommande";
import { type ActionMenu, ActionsCarte, actionWhatsApp } from "@/ui/blocks/ActionsPage";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { FenetreAnnulerMiseDeCote } from "./FenetreAnnulerMiseDeCote";
import { imprimerRecuMiseDeCote } from "./recuMiseDeCote";

interface Proprietes {
  onReprendre: (commandeId: string) => void;
  /**
   * Optional: without it the cards simply have no instalment action.
   */
  onVersement?: (commandeId: string) => void;
}

export function ListeMisesDeCote(actions: Proprietes) {
  // The layaway being cancelled, or undefined when the window is closed. It lives in the list
  // rather than in each card, so one window at most is open and it does not depend on the card
  // staying mounted.
  const [annulee, setAnnulee] = useState<CommandeClientSuivie>();
  const misesDeCote = useStore(donneesLocales, misesDeCoteOuvertes);
  return (
    <>
      {misesDeCote.length ? (
        <ul className="flex flex-col gap-3">
          {misesDeCote.map((suivie) => (
            <CarteMiseDeCote
              key={suivie.c._id}
              suivie={suivie}
              onAnnuler={() => setAnnulee(suivie)}
              {...actions}
            />
          ))}
        </ul>
      ) : (
        <EtatVide
          icone={PackageOpen}
          titre={traduire(
            "Aucune mise de côté en cours. Depuis le panier : « Commande client », puis « Mise de côté avec acompte ».",
          )}
        />
      )}
      {annulee && <FenetreAnnulerMiseDeCote suivie={annulee} onFermer={() => setAnnulee(undefined)} />}
    </>
  );
}

/**
 * Inclusive limit, in days, below which the badge turns to the alert tone.
 */
const PROCHE_JOURS = 3;

/**
 * Expects days left, negative once the date has passed: -1 gives the danger badge, 0 says today, 3
 * still has the alert tone and 4 is neutral. The negative case must return first, since it would
 * also satisfy the test on PROCHE_JOURS.
 */
function PastilleEcheance({ jours }: { jours: number }) {
  if (jours < 0) return <Pastille ton="danger">{traduire("Échéance dépassée")}</Pastille>;
  return (
    <Pastille ton={jours <= PROCHE_JOURS ? "alerte" : "neutre"}>
      {jours === 0 ? traduire("Aujourd'hui") : traduirePluriel(jours, "Encore {n} jour", "Encore {n} jours")}
    </Pastille>
  );
}

/**
 * One layaway. The progress bar and the balance come from the same followed order, so they move
 * together when an instalment is recorded.
 */
function CarteMiseDeCote({
  suivie,
  onReprendre,
  onVersement,
  onAnnuler,
}: Proprietes & { suivie: CommandeClientSuivie; onAnnuler: () => void }) {
  const caissier = useUtilisateur()?.nom ?? "";
  const reglages = useReglagesCourants();
  const { c, net, paye, reste } = suivie;
  const aujourdhui = jourLocal(useMaintenant(60_000));
  // A layaway without a due date takes today's, so it shows as due today, is never marked overdue
  // and prints today's date in its details.
  const { numero, client, note, commandeId, echeance = aujourdhui } = c;
  // The order of the arguments sets the sign: today first, due date second, so that a future date
  // gives a positive number. Swapping them would mark every future layaway as overdue.
  const jours = joursEcoules(aujourdhui, echeance);
  // Counts inside the selector and returns only the result, not the lines, so the card is not
  // drawn again for store changes that leave the count as it was.
  const articles = useStore(donneesLocales, (donnees) => nombreArticles(lignesCommande(donnees, commandeId)));
  // A ratio of 0.254 gives 25. Rounding can reach 100 a little early: 0.996 also fills the bar
  // while an amount is still due. That is why the instalment action tests reste and not this
  // figure.
  const pourcent = Math.round(ratioPaye(paye, net) * 100);
  // May come back empty, in which case the reminder action is left out of the menu.
  const relancer = lienWhatsApp(client.telephone, messageRelanceMiseDeCote(suivie, aujourdhui, reglages));
  // Entries whose condition fails are false or undefined and are filtered out before display.
  // Opening the cart, printing and cancelling have no condition.
  const actions: (ActionMenu | false | undefined)[] = [
    onVersement &&
      reste > 0 && {
        libelle: traduire("Versement"),
        icone: Wallet,
        agir: () => onVersement(commandeId),
      },
    { libelle: traduire("Ouvrir le panier"), icone: ShoppingCart, agir: () => onReprendre(commandeId) },
    {
      libelle: traduire("Reçu¦document"),
      icone: Printer,
      // Reads the store with getState at the moment of the tap, so the receipt uses the current
      // data and not that of the last render. void states that the promise is not awaited here.
      agir: () => void imprimerRecuMiseDeCote(donneesLocales.getState(), c, caissier),
    },
    !!relancer && actionWhatsApp(traduire("Relancer sur WhatsApp"), relancer),
    { libelle: traduire("Annuler la mise de côté"), icone: X, agir: onAnnuler },
  ];
  // The border uses the same overdue test as the badge: a due date of today keeps the normal
  // border.
  return (
    <li
      className={classes(
        "rounded-xl border bg-surface p-4 max-sm:p-3",
        jours < 0 ? "border-danger" : "border-trait",
      )}
    >
      <div className="flex items-start gap-3">
        <div className="min-w-0 flex-1">
          <p className="flex flex-wrap items-center gap-2">
            <span className="chiffres font-semibold">{numero}</span>
            <span className="font-medium wrap-anywhere">{client.nom}</span>
            <PastilleEcheance jours={jours} />
          </p>
          <p className="mt-1 text-petit text-encre-2 wrap-anywhere">
            {joindre(
              client.telephone && formaterTelephone(client.telephone),
              traduire("à solder au plus tard le {date}", { date: dateCourte(echeance) }),
              compterArticles(articles),
              note && citer(note),
            )}
          </p>
        </div>
        <p className="shrink-0 text-right">
          <Montant valeur={net} className="block font-semibold" />
          <span className="chiffres text-xs font-medium text-alerte">
            {traduire("reste {montant}", { montant: formaterMontant(reste) })}
          </span>
        </p>
      </div>
      <div className="mt-3 flex items-center gap-3">
        <div
          role="progressbar"
          aria-label={traduire("Versé : {paye} sur {total}", {
            paye: formaterMontant(paye),
            total: formaterMontant(net),
          })}
          aria-valuenow={pourcent}
          aria-valuemin={0}
          aria-valuemax={100}
          className="h-2 flex-1 overflow-hidden rounded-full bg-surface-3"
        >
          <div className="h-full rounded-full bg-succes" style={{ width: `${pourcent}%` }} />
        </div>
        <span className="chiffres text-xs text-encre-2">
          {traduire("{paye} versés", { paye: formaterMontant(paye) })}
        </span>
      </div>
      <ActionsCarte actions={actions.filter((une) => !!une)} />
    </li>
  );
}
