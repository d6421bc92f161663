/*
 * Lists the open customer orders as cards, or hands over to the layaway list when that section is
 * asked for. Each card turns the order's status, mode and balance into the actions that fit at
 * that moment: move to the next step, go back to the cart, send a message or cancel. Steps and
 * cancellation go through one shared write helper, whose busy flag disables the card's actions.
 * Returning to the cart is left to the parent through onReprendre.
 */
import { Check, PackageCheck, ShoppingCart, Store, Truck, X } from "lucide-react";
import { useStore } from "zustand";
import { niveauDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { EtapeEmporter } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import {
  type CommandeClientSuivie,
  commandesClientsOuvertes,
  ETATS_COMMANDE_CLIENT,
  libelleJourRelatif,
} from "@/domain/orders/commandesClients";
import { type ActionMenu, ActionsCarte, actionWhatsApp } from "@/ui/blocks/ActionsPage";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes } from "@/ui/theme/classes";
import { suivreEmporter } from "@/writers/orders/commandes";
import { annulerCommandeClient } from "./annulerCommandeClient";
import { ListeMisesDeCote } from "./ListeMisesDeCote";

interface Proprietes {
  section?: "commandes" | "misesDeCote";
  /** Resumes an order in the cart. */
  onReprendre: (commandeId: string) => void;
  /** Takes an instalment of a layaway. */
  onVersement?: (commandeId: string) => void;
}

/**
 * The section is taken out first, so that only the callbacks are passed down. Commandes uses
 * onReprendre alone; onVersement matters only to the layaways.
 */
export const ListeCommandesClients = ({ section = "commandes", ...actions }: Proprietes) =>
  section === "misesDeCote" ? <ListeMisesDeCote {...actions} /> : <Commandes {...actions} />;

function Commandes({ onReprendre }: Pick<Proprietes, "onReprendre">) {
  // The orders come from the store through a selector, so a card changes its badge and actions
  // when the stored data changes, without local state to keep in step.
  const commandes = useStore(donneesLocales, commandesClientsOuvertes);
  if (!commandes.length)
    return <EtatVide icone={PackageCheck} titre={traduire("Aucune commande en cours")} />;
  return (
    <ul className="flex flex-col gap-3">
      {commandes.map((suivie) => (
        <CarteCommande key={suivie.c._id} suivie={suivie} onReprendre={onReprendre} />
      ))}
    </ul>
  );
}

/**
 * One order with its badge, contact details, balance and actions. It keeps no copy of the status:
 * after a write, the card follows what the store gives through suivie.
 */
function CarteCommande({
  suivie,
  onReprendre,
}: {
  suivie: CommandeClientSuivie;
  onReprendre: Proprietes["onReprendre"];
}) {
  const utilisateur = useUtilisateur();
  const { nom: etab, fuseau } = useReglagesCourants();
  const instant = useMaintenant(60_000);
  const { occupe, ecrire } = useEcriture();
  // reste drives the payment side (wording of the message, colour of the balance, delivery
  // closing), while cloturee decides whether the order can still be opened in the cart. They are
  // separate tests and one does not replace the other.
  const { c, statut, cloturee, net, paye, reste } = suivie;
  const { numero, client, mode, heure, note } = c;
  const parId = utilisateur?._id ?? "";
  const livraison = mode === "livraison";
  const Symbole = livraison ? Truck : Store;
  const etat = ETATS_COMMANDE_CLIENT[statut];

  // Writes one step of the order. The notification comes after the await, so a failed write does
  // not announce success. Without titre the step is written with no notification, as happens for
  // the departure of a delivery.
  const avancer = (etape: EtapeEmporter, titre?: string) =>
    ecrire(async () => {
      await suivreEmporter(c._id, etape, parId);
      if (titre) notifier(titre, { detail: numero });
    });
  // Same order as avancer: the cancellation has to succeed before it is announced.
  const annuler = () =>
    ecrire(async () => {
      await annulerCommandeClient(c, parId);
      notifier(traduire("Commande annulée"), { detail: numero });
    });

  // Three wordings: on its way, ready with an amount due, ready and paid. A ready order of 12 000
  // with 5000 paid, so 7000 left, takes the second and quotes 7000, not the full price. The text
  // is built for every status, but prevenir uses it only when the order is ready or out for
  // delivery.
  const message =
    statut === "livraison"
      ? traduire("Bonjour {nom}, votre commande {numero} de {etab} est en route. Merci !", {
          nom: client.nom,
          numero,
          etab,
        })
      : reste > 0
        ? traduire(
            "Bonjour {nom}, votre commande {numero} est prête chez {etab}. Montant : {montant}. À tout de suite !",
            { nom: client.nom, numero, etab, montant: formaterMontant(reste) },
          )
        : traduire("Bonjour {nom}, votre commande n° {numero} est prête chez {etab}. À tout de suite !", {
            nom: client.nom,
            numero,
            etab,
          });
  const prevenir =
    statut === "prete" || statut === "livraison" ? lienWhatsApp(client.telephone, message) : undefined;
  // Needs a right of exactly "oui"; any other level hides the action. An order with money already
  // paid cannot be cancelled from this card, nor can one that is out for delivery.
  const annulable =
    niveauDroit(utilisateur?.role, "ligne.annuler") === "oui" && paye === 0 && statut !== "livraison";

  // Returns a handler instead of running the step, because it is called while the list of actions
  // is being built. Calling avancer directly there would write on each render.
  const remettre = (titre: string) => () => avancer("remis", titre);
  /** As they follow one another. */
  const actions: (ActionMenu | false | undefined)[] = [
    statut === "apreparer" && {
      libelle: traduire("Prête"),
      icone: Check,
      agir: () => avancer("prete", traduire("Commande prête")),
    },
    livraison &&
      statut === "prete" && {
        libelle: traduire("Partir en livraison"),
        icone: Truck,
        // Leaves for delivery. Closing it as delivered is offered only in the "livraison" status
        // with nothing left to pay; until then an order that is not closed still offers the cart
        // to take the money. A pickup order has no such step and waits for cloturee instead.
        agir: () => avancer("depart"),
      },
    livraison &&
      statut === "livraison" &&
      reste === 0 && {
        libelle: traduire("Livrée"),
        icone: PackageCheck,
        agir: remettre(traduire("Commande livrée")),
      },
    !livraison &&
      cloturee && {
        libelle: traduire("Remise au client"),
        icone: PackageCheck,
        agir: remettre(traduire("Commande remise au client")),
      },
    !cloturee && {
      libelle: reste > 0 ? traduire("Reprendre pour encaisser") : traduire("Ouvrir"),
      icone: ShoppingCart,
      agir: () => onReprendre(c.commandeId),
    },
    !!prevenir && actionWhatsApp(traduire("Prévenir sur WhatsApp"), prevenir),
    annulable && { libelle: traduire("Annuler la commande"), icone: X, agir: annuler },
  ];

  // Conditions that fail leave false or undefined in the list. The flatMap below drops them and
  // marks the rest inactive while a write is running, so a second tap cannot start another step
  // meanwhile.
  return (
    <li className="rounded-xl border border-trait bg-surface p-4 max-sm:p-3">
      <div className="flex items-start gap-3">
        <TuileIcone icone={Symbole} ton={livraison ? "info" : "laiton"} className="ring-1 ring-inset" />
        <div className="min-w-0 flex-1">
          <p className="flex flex-wrap items-center gap-2">
            <span className="chiffres font-semibold">{numero}</span>
            <span className="font-medium wrap-anywhere">{client.nom}</span>
            <Pastille ton={etat.ton} point={statut === "prete"}>
              {etat.libelle}
            </Pastille>
          </p>
          <p className="mt-1 text-petit text-encre-2 wrap-anywhere">
            {joindre(
              client.telephone && formaterTelephone(client.telephone),
              livraison && client.adresse,
              heure &&
                traduire("pour {heure}", {
                  heure: libelleJourRelatif(heure, instant, fuseau),
                }),
              note && citer(note),
            )}
          </p>
        </div>
        <p className="shrink-0 text-right">
          <Montant valeur={net} className="block font-semibold" />
          <span className={classes("text-xs font-medium", reste > 0 ? "text-alerte" : "text-succes")}>
            {reste > 0 ? traduire("À encaisser") : traduire("Payée")}
          </span>
        </p>
      </div>
      <ActionsCarte actions={actions.flatMap((une) => (une ? { ...une, inactif: occupe } : []))} />
    </li>
  );
}
