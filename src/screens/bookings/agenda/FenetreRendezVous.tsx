/*
 * Shows an appointment with its services and amounts, and offers the steps its status allows. A
 * planned or confirmed one gets the arrival, edit, absence and cancellation actions plus the
 * messages to the client; one in progress gets the payment buttons when it has an order; a
 * cancelled or absent one can still have its deposit settled. Steps are either written directly
 * through etapeRdv or accueillir, or passed to another window with ouvrir, which replaces this
 * one. Rights decide which of these controls appear.
 */
import {
  Banknote,
  CalendarClock,
  CalendarX,
  CircleCheck,
  HandCoins,
  Pencil,
  Phone,
  ShoppingBag,
  UserCheck,
  UserX,
} from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { useDroit } from "@/core/access/session";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateFuseau, heureMinutes, libelleDuree } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import { TropPercu } from "@/dialogs/payments/TropPercu";
import { messageRappelRendezVous } from "@/domain/bookings/messagesRendezVous";
import { comptesRendezVous, ETATS_RDV } from "@/domain/bookings/rendezVous";
import { dateReservation } from "@/domain/bookings/reservationsTables";
import { forfaitsClients } from "@/domain/offers/forfaits";
import { estCloturee } from "@/domain/orders/commandes";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { type ActionMenu, MenuActions, RangeePapiers } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { Refus } from "@/ui/blocks/Refus";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { etapeRdv } from "@/writers/bookings/rendezVous";
import { accueillir, lienConfirmation } from "./enregistrerRendezVous";
import type { Montrer, SuiteAgenda } from "./fenetres";
import { type RendezVousOuvert, useAgenda, useRendezVous } from "./useAgenda";

interface Proprietes extends SuiteAgenda {
  rdvId: string;
  /**
   * Not used here but handed on to the edit window, which can then change the day shown by the
   * agenda.
   */
  montrer?: Montrer;
}

/** An appointment, and what can happen next. */
export function FenetreRendezVous({ rdvId, montrer, onFermer, ouvrir }: Proprietes) {
  const { rdv, nomRessource, donnees } = useRendezVous(rdvId);
  const { fuseau } = useReglagesCourants();
  const gere = useDroit("agenda.gerer");
  const { client, debut, duree, prestations, note, statut, ressourceId, posteId, total } = rdv;
  // Amounts paid, remaining and overpaid are worked out from the current data, so a payment made
  // elsewhere shows up here once it reaches this device.
  const comptes = comptesRendezVous(donnees, rdv);
  // Planned and confirmed are treated alike, apart from the menu entry that confirms. This flag
  // opens the actions and the messages, and rules out the pending deposit.
  const prevu = statut === "prevu" || statut === "confirme";
  // Minutes are counted from midnight in the establishment's zone, so the end is a plain addition:
  // 14:30 is 870, and 45 minutes more make 915, shown as 15:15.
  const { jour, minutes } = dateFuseau(debut, fuseau);
  const { libelle, ton } = ETATS_RDV[statut];
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={CalendarClock}
      titre={client.nom}
      description={joindre(
        dateReservation(jour),
        `${heureMinutes(minutes)} – ${heureMinutes(minutes + duree)}`,
        nomRessource(ressourceId),
        nomRessource(posteId),
      )}
      onFermer={onFermer}
      pied={
        prevu && gere ? (
          <Actions {...{ rdv, montrer, onFermer, ouvrir }} paye={comptes.paye} />
        ) : (
          statut === "encours" &&
          rdv.commandeId && <Encaissement rdv={rdv} commandeId={rdv.commandeId} ouvrir={ouvrir} />
        )
      }
    >
      <div className="flex flex-col gap-4">
        <div className="flex flex-wrap gap-2">
          <Pastille ton={ton}>{libelle}</Pastille>
          {client.telephone && (
            <Pastille icone={Phone} className="chiffres">
              {formaterTelephone(client.telephone)}
            </Pastille>
          )}
          {comptes.paye > 0 && statut !== "termine" && (
            <Pastille ton="succes" className="chiffres">
              {traduire("Acompte versé : {montant}", { montant: formaterMontant(comptes.paye) })}
            </Pastille>
          )}
        </div>
        {note && <p className="text-sm leading-5.5 wrap-anywhere text-encre-2">{citer(note)}</p>}
        <ul className="divide-y divide-trait rounded-xl border border-trait px-4 text-petit">
          {prestations.map(({ produitId, nom, duree: minutesPrestation, prix }, rang) => (
            <li key={`${produitId} ${rang}`} className="flex items-baseline gap-3 py-2.5">
              <span className="min-w-0 flex-1 wrap-anywhere">{nom}</span>
              <span className="chiffres text-encre-3">{libelleDuree(minutesPrestation)}</span>
              <Montant valeur={prix} />
            </li>
          ))}
          <li className="flex items-baseline gap-3 py-2.5 font-semibold">
            <span className="min-w-0 flex-1">
              {joindre(
                traduirePluriel(prestations.length, "{n} prestation", "{n} prestations"),
                libelleDuree(duree),
              )}
            </span>
            <Montant valeur={total} />
          </li>
          {statut === "encours" && comptes.reste !== total && (
            <li className="flex items-baseline gap-3 py-2.5 font-semibold">
              <span className="min-w-0 flex-1">{traduire("Reste à payer")}</span>
              <Montant valeur={comptes.reste} />
            </li>
          )}
        </ul>
        <TropPercu tropPercu={comptes.tropPercu} commandeId={rdv.commandeId} />
        {prevu && <Messages rdv={rdv} />}
        {gere && !prevu && statut !== "encours" && statut !== "termine" && (
          <AcompteEnSuspens rdv={rdv} paye={comptes.paye} ouvrir={ouvrir} />
        )}
      </div>
    </Fenetre>
  );
}

/** Each opens a chat with its text ready; without a usable phone there is nobody to write to. */
function Messages({ rdv }: { rdv: RendezVousOuvert }) {
  const { nom: etablissement } = useReglagesCourants();
  // Also serves as the test for the phone: when it gives nothing, the reminder is not built
  // either.
  const confirmation = lienConfirmation(rdv);
  if (!confirmation) return null;
  const { client, debut } = rdv;
  const jour = jourLocal(debut);
  // Compares calendar days, not a gap of 24 hours: on 10 March at 15:00, an appointment on 11
  // March at 09:00 is "demain". One on the same day or later than tomorrow is given with its date.
  const demain = jour === jourLocal(maintenantServeur() + JOUR_MS);
  const rappel = lienWhatsApp(
    client.telephone,
    messageRappelRendezVous({
      nom: client.nom,
      etablissement,
      jour: demain ? traduire("demain") : traduire("le {jour}", { jour: dateReservation(jour) }),
      heure: formaterHeure(debut),
    }),
  );
  return (
    <RangeePapiers>
      <BoutonWhatsApp href={confirmation} taille="md">
        {traduire("Confirmation WhatsApp")}
      </BoutonWhatsApp>
      <BoutonWhatsApp href={rappel} taille="md">
        {traduire("Rappel WhatsApp")}
      </BoutonWhatsApp>
    </RangeePapiers>
  );
}

interface ProprietesActions extends SuiteAgenda {
  rdv: RendezVousOuvert;
  /**
   * What has already been paid on the order; the deposit entry of the menu is offered while this
   * is 0.
   */
  paye: number;
  montrer: Montrer | undefined;
}

/**
 * Footer of an appointment still to come. Its writes go through one useConfirmation, apart from
 * the cancellation question, which has its own window. While such a write runs, occupe disables
 * the menu entries and the edit button and puts the main button in its loading state, so a second
 * step is not started on top of the first.
 */
function Actions({ rdv, paye, montrer, onFermer, ouvrir }: ProprietesActions) {
  const { personnes } = useAgenda();
  const encaisse = useDroit("commande.encaisser");
  const { occupe, erreur, confirmer } = useConfirmation();
  const [question, setQuestion] = useState(false);
  const { _id: rdvId, client, debut, statut, ressourceId, commandeId } = rdv;

  // Returns the function to run instead of running it, so the same step can be given to confirmer
  // or to the confirmation window. The notification and the closing come after the awaited write,
  // and a failed write reaches neither.
  const franchir = (etape: "confirme" | "absent" | "annule", titre: string) => async () => {
    await etapeRdv(rdv, etape, auteurCourant());
    notifier(titre, { detail: joindre(client.nom, formaterHeure(debut)) });
    onFermer();
  };
  const arriver = () => {
    // True for an appointment with nobody assigned, and also when the assigned person is no longer
    // among the people of the agenda. The arrival window then has to supply someone.
    if (!personnes.some(({ _id }) => _id === ressourceId)) return ouvrir({ genre: "arrivee", rdvId });
    void confirmer(async () => {
      // No person is passed, since the appointment already names one who is still listed.
      await accueillir(rdv);
      onFermer();
    });
  };
  // Three routes: with an order, the annulation window takes over for both steps, because a
  // deposit may be involved; without one, a cancellation asks for confirmation first, and an
  // absence is written at once.
  const renoncer = (etape: "absent" | "annule") => {
    if (commandeId) return ouvrir({ genre: "annulation", rdvId, etape });
    // The step is not written yet; the window shown by question does it if the user agrees.
    if (etape === "annule") setQuestion(true);
    else void confirmer(franchir("absent", traduire("Client absent")));
  };

  const autres: ActionMenu[] = [
    { libelle: traduire("Absent"), icone: UserX, inactif: occupe, agir: () => renoncer("absent") },
    {
      libelle: traduire("Annuler le rendez-vous"),
      icone: CalendarX,
      inactif: occupe,
      agir: () => renoncer("annule"),
    },
  ];
  // An appointment already confirmed has no use for this entry, so it goes with the "prevu" status
  // alone.
  if (statut === "prevu")
    autres.unshift({
      libelle: traduire("Confirmé par le client"),
      icone: CircleCheck,
      inactif: occupe,
      agir: () => void confirmer(franchir("confirme", traduire("Rendez-vous confirmé"))),
    });
  // Needs an order to pay on, no money received yet, and the right to take payments. As it is
  // added last with unshift, it heads the menu: deposit, confirmation, absence, cancellation.
  if (commandeId && paye === 0 && encaisse)
    autres.unshift({
      libelle: traduire("Encaisser un acompte"),
      icone: HandCoins,
      inactif: occupe,
      // The 0 matters: it opens the window in deposit mode with no proposed amount. Without
      // acompte the same window would take the payment of the visit.
      agir: () => ouvrir({ genre: "encaissement", rdvId, acompte: 0 }),
    });
  return (
    <>
      <MenuActions actions={autres} />
      <Bouton
        icone={Pencil}
        disabled={occupe}
        onClick={() => ouvrir({ genre: "saisie", rdvId, place: { jour: jourLocal(debut) }, montrer })}
      >
        {traduire("Déplacer ou modifier")}
      </Bouton>
      <Bouton variante="principal" icone={UserCheck} className="grow" chargement={occupe} onClick={arriver}>
        {traduire("Client arrivé")}
      </Bouton>
      <Refus>{erreur}</Refus>
      {question && (
        <FenetreConfirmation
          danger
          icone={CalendarX}
          titre={traduire("Annuler le rendez-vous de {client} ?", { client: client.nom })}
          renoncer={traduire("Non")}
          confirmer={traduire("Oui, annuler")}
          agir={franchir("annule", traduire("Rendez-vous annulé"))}
          onFermer={() => setQuestion(false)}
        />
      )}
    </>
  );
}

/**
 * Takes ouvrir without onFermer, as its buttons either open another window or leave for another
 * screen.
 */
interface ProprietesEncaissement extends Pick<SuiteAgenda, "ouvrir"> {
  rdv: RendezVousOuvert;
  commandeId: string;
}

/** The visit is paid at its end; with sessions of a package, at the counter. */
function Encaissement({ rdv, commandeId, ouvrir }: ProprietesEncaissement) {
  const { donnees } = useAgenda();
  const { modules, fuseau } = useReglagesCourants();
  const encaisse = useDroit("commande.encaisser");
  // Selling products needs both the right to take orders and the "epicerie" module; one without
  // the other hides the button.
  const vend = useDroit("commande.prendre") && modules.includes("epicerie");
  const naviguer = useNavigate();
  // Leads to the payment route of this same order, so products added there join the services
  // already on it.
  const versVente = () => naviguer(routeEncaissement(commandeId));
  const { clientId } = rdv.client;
  // Evaluated on the press and not while rendering, so a package is judged active at the server
  // time of that moment. It requires a client with an id, the "epicerie" module and at least one
  // active package of that client; otherwise payment happens in the window here.
  const aForfait = () =>
    !!clientId &&
    modules.includes("epicerie") &&
    forfaitsClients(donnees, maintenantServeur(), fuseau).some(
      ({ f, etat }) => f.clientId === clientId && etat === "active",
    );
  return (
    <>
      {vend && (
        <Bouton icone={ShoppingBag} onClick={versVente}>
          {traduire("Ajouter des produits")}
        </Bouton>
      )}
      {encaisse && (
        <Bouton
          variante="principal"
          icone={Banknote}
          className="grow"
          onClick={() => (aForfait() ? versVente() : ouvrir({ genre: "encaissement", rdvId: rdv._id }))}
        >
          {traduire("Encaisser")}
        </Bouton>
      )}
    </>
  );
}

interface ProprietesSuspens extends Pick<SuiteAgenda, "ouvrir"> {
  rdv: RendezVousOuvert;
  paye: number;
}

/** Taken on one device while another cancelled: nobody has decided what becomes of the money. */
function AcompteEnSuspens({ rdv, paye, ouvrir }: ProprietesSuspens) {
  // Read again here because closing the order on any device must remove the button.
  const { donnees } = useAgenda();
  const { _id: rdvId, commandeId, statut } = rdv;
  // Nothing is left to settle without an order, without money paid, or once the order is closed.
  if (!commandeId || !paye || estCloturee(donnees, commandeId)) return null;
  // An absence stays an absence, so the window keeps its matching title and reasons. Any other
  // status that reaches this point is handled as a cancellation.
  const etape = statut === "absent" ? "absent" : "annule";
  // Opens the same window as a normal cancellation, which is given both the order and the step, so
  // the deposit gets its decision there.
  return (
    <Bouton icone={HandCoins} onClick={() => ouvrir({ genre: "annulation", rdvId, etape })}>
      {traduire("Rendre ou conserver l’acompte")}
    </Bouton>
  );
}
