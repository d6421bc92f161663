/*
 * Shows one event as a side panel: its quote, payments, deposit, day-of note, papers and the
 * buttons for the next step. FenetreEvenement finds the event and its hall conflicts, then passes
 * the event to the parts, which read the data again through useEvenement and work out their own
 * amounts. The status decides which buttons appear: confirm, take a payment, or mark as finished.
 * Writes follow one path: the writer function, then relireDonnees, then whatever shows the result,
 * such as a message, another window or another page.
 */
import {
  CalendarX,
  ClipboardList,
  FileSignature,
  HandCoins,
  PartyPopper,
  Pencil,
  Receipt,
} from "lucide-react";
import { useNavigate } from "react-router";
import { aDroit } from "@/core/access/droits";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { type Reglages, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp, lienWhatsAppLibre } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { imprimerContrat, imprimerFicheEquipe } from "@/devices/pages/papiersEvenement";
import { ticketEvenement } from "@/devices/tickets/ticketsReservation";
import { versementsAddition } from "@/devices/tickets/versementsAddition";
import { useAccordGerant } from "@/dialogs/approval/useAccordGerant";
import { ArticlesConvenus } from "@/dialogs/payments/ArticlesConvenus";
import { LignesVersees } from "@/dialogs/payments/LignesVersees";
import { TropPercu } from "@/dialogs/payments/TropPercu";
import { AvisCaisse, useCaisse } from "@/dialogs/till/AvecCaisse";
import { etatEcheancier, prochaineEcheance } from "@/domain/bookings/echeancier";
import {
  cautionEvenement,
  comptesEvenement,
  conflitsSalle,
  detailEvenement,
  ETATS_EVENEMENT,
  type EvenementSuivi,
  evenementsSuivis,
  natureEvenement,
  noteOuverte,
  totalNote,
} from "@/domain/bookings/evenements";
import {
  cautionSansCaisse,
  horaireEvenement,
  jourEtMois,
  lieuEvenement,
  texteCaution,
  texteDevisEvenement,
  texteRappelVersement,
} from "@/domain/bookings/textesEvenement";
import { commandeParId, groupeCommandes } from "@/domain/orders/commandes";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { MenuActions, RangeePapiers } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes } from "@/ui/theme/classes";
import { confirmerEvenement, ouvrirNoteJourJ, terminerEvenement } from "@/writers/bookings/evenements";
import type { SuiteEvenements } from "./fenetres";
import { useEvenement } from "./useEvenements";

type Ouvrir = Pick<SuiteEvenements, "ouvrir">;
/**
 * The parts receive the event alone and fetch the data by its id, so the panel does not have to
 * pass every collection down.
 */
interface ProprietesPartie {
  evenement: EvenementSuivi;
}

/**
 * An expired option counts as well: it can still be confirmed, provided that its hall has stayed
 * free.
 */
const aConfirmer = ({ statut }: EvenementSuivi) =>
  statut === "devis" || statut === "option" || statut === "expire";

/** An event: its quote, what was paid, and the next step. */
export function FenetreEvenement({
  evenementId,
  ouvrir,
  onFermer,
}: { evenementId: string } & SuiteEvenements) {
  // The full list of events is needed beside this one, because a conflict is found by comparing it
  // with the others.
  const { donnees, tous, evenement } = useEvenement(evenementId);
  const { fuseau } = useReglagesCourants();
  const { numero, titre, statut, optionJusquau, nature, client, invites = 0, note } = evenement;
  const { libelle, ton } = ETATS_EVENEMENT[statut];
  // A finished or cancelled event no longer claims its hall, so its conflicts are not looked for.
  // For a confirmed event the same list gives a red warning instead of a reason to hold back the
  // confirmation.
  const conflits = aConfirmer(evenement) || statut === "confirme" ? conflitsSalle(evenement, tous) : [];
  // The footer has three cases: the steps while the event is to be confirmed or is confirmed, a
  // payment button when a closed event still has a remainder, and nothing otherwise.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={PartyPopper}
      titre={joindre(numero, titre)}
      description={joindre(lieuEvenement(donnees, evenement), horaireEvenement(evenement, fuseau))}
      onFermer={onFermer}
      pied={
        aConfirmer(evenement) || statut === "confirme" ? (
          <Etapes evenement={evenement} bloque={conflits.length > 0} ouvrir={ouvrir} onFermer={onFermer} />
        ) : (
          // Two tills out of touch gave the same money back, or sold more.
          comptesEvenement(donnees, evenement).reste > 0 && (
            <BoutonVersement evenement={evenement} ouvrir={ouvrir} />
          )
        )
      }
    >
      <div className="flex flex-col gap-5">
        <div className="flex flex-wrap items-center gap-2 text-petit text-encre-2">
          <Pastille ton={ton}>{libelle}</Pastille>
          {statut === "option" && optionJusquau && (
            <Pastille ton="alerte">
              {traduire("Option jusqu’au {date}", { date: jourEtMois(optionJusquau) })}
            </Pastille>
          )}
          {joindre(
            natureEvenement(nature),
            client.nom,
            client.telephone && formaterTelephone(client.telephone),
            invites > 0 && traduirePluriel(invites, "{n} invité", "{n} invités"),
          )}
        </div>
        {note && <p className="text-encre-2 italic">{citer(note)}</p>}
        {conflits.length > 0 && (
          <Encart ton={statut === "confirme" ? "danger" : "alerte"}>
            {traduire("La salle est déjà prise : {liste}.", {
              liste: conflits
                .map((un) => `${un.numero} ${un.titre} (${ETATS_EVENEMENT[un.statut].libelle.toLowerCase()})`)
                .join(", "),
            })}{" "}
            {statut === "confirme"
              ? traduire("Choisissez une autre date ou une autre salle.")
              : traduire("Changez la date ou la salle avant de confirmer.")}
          </Encart>
        )}
        <div className="grid gap-5 sm:grid-cols-2">
          <Devis evenement={evenement} />
          <div className="flex flex-col gap-4">
            <Versements evenement={evenement} />
            <CautionEvenement evenement={evenement} ouvrir={ouvrir} />
            <NoteJourJ evenement={evenement} />
          </div>
        </div>
        <Papiers evenement={evenement} />
      </div>
    </Fenetre>
  );
}

/**
 * The lines and total come from detailEvenement, except for a cancelled event, where those kept on
 * the event itself are used. The discount row is left out at zero.
 */
function Devis({ evenement }: ProprietesPartie) {
  const { donnees } = useEvenement(evenement._id);
  // What was called off is still to be read.
  const {
    lignes,
    remise = 0,
    total,
  } = evenement.statut === "annule" ? evenement : detailEvenement(donnees, evenement);
  return (
    <section>
      <ArticlesConvenus lignes={lignes} />
      <dl className="mt-2 border-t border-trait pt-1">
        {remise > 0 && <LigneInfo libelle={traduire("Remise")} valeur={`− ${formaterMontant(remise)}`} />}
        <LigneInfo
          libelle={traduire("Total")}
          valeur={<Montant valeur={total} className="text-titre font-bold" />}
        />
      </dl>
    </section>
  );
}

/**
 * Lists what was paid, what remains, any excess and the state of each instalment. The instalments
 * are worked out from the paid and remaining amounts at today's date, so they have to be computed
 * after comptesEvenement.
 */
function Versements({ evenement }: ProprietesPartie) {
  const { donnees, aujourdhui } = useEvenement(evenement._id);
  const { paye, reste, tropPercu } = comptesEvenement(donnees, evenement);
  const echeances = etatEcheancier(evenement.echeancier, { paye, reste }, aujourdhui);
  // A quote is not treated as settled even with nothing left to pay, so its planned instalments
  // stay readable. For the other statuses a remainder of zero hides the schedule.
  const solde = evenement.statut !== "devis" && reste === 0;
  return (
    <section>
      <dl>
        <LignesVersees paye={paye} commandeId={evenement.commandeId} />
        <LigneInfo
          libelle={traduire("Reste")}
          valeur={<Montant valeur={reste} className="font-semibold" />}
        />
      </dl>
      <TropPercu tropPercu={tropPercu} commandeId={evenement.commandeId} />
      {!solde && echeances.length > 0 && (
        <ul className="mt-2 flex flex-col gap-1 text-petit">
          {echeances.map(({ date, montant, etat, regle }, rang) => (
            <li
              key={rang}
              className={classes(
                "flex justify-between gap-3",
                etat === "reglee" && "text-succes",
                etat === "enRetard" && "font-semibold text-danger",
              )}
            >
              <span>{jourEtMois(date)}</span>
              <span className="chiffres text-right">
                {formaterMontant(montant)}
                {etat === "reglee" && " ✓"}
                {etat === "enRetard" && ` · ${traduire("en retard")}`}
                {etat === "partielle" &&
                  ` · ${traduire("{montant} versés", { montant: formaterMontant(regle) })}`}
              </span>
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}

/**
 * Follows the deposit apart from the price: agreed, received, then returned after the inventory.
 * One button at most is offered, and it needs an open till; without one, a notice takes its place.
 */
function CautionEvenement({ evenement, ouvrir }: ProprietesPartie & Ouvrir) {
  const { donnees } = useEvenement(evenement._id);
  const caisse = useCaisse();
  // This is the amount agreed on the event, zero when none was asked. The amount really received
  // comes from cautionEvenement below, and is the one displayed as soon as it is not zero.
  const { _id: evenementId, statut, caution = 0 } = evenement;
  const suivie = cautionEvenement(donnees, evenement);
  // The sign of aRegulariser tells who is owed: 50,000 means that much is still to be returned to
  // the client, and -50,000 that the client owes 50,000, shown without its minus sign.
  const { recue, etatLieux, aRegulariser } = suivie;
  // Both must be zero for the block to vanish: a deposit received stays visible even if the event
  // no longer asks for one. The hooks are called above this return.
  if (!recue && !caution) return null;
  const { role } = utilisateurCourant();
  // A deposit can be taken once the event is confirmed, and still after it is finished, by a user
  // allowed to put money in the till.
  const aEncaisser =
    !recue && (statut === "confirme" || statut === "termine") && aDroit(role, "caisse.entree");
  // Excludes the case above, since one needs nothing received and the other a received amount. The
  // single button can therefore choose its text and its window from aEncaisser alone.
  const aRendre = recue > 0 && !etatLieux && aDroit(role, "caisse.sortie");
  return (
    <section className="rounded-xl bg-surface-2 p-3">
      <div className="flex justify-between gap-3 font-medium">
        {traduire("Caution")}
        <Montant valeur={recue || caution} />
      </div>
      <p className="text-petit text-encre-3">{texteCaution(suivie, formaterMontant)}</p>
      {aRegulariser !== 0 && (
        <p className="text-petit font-medium text-danger">
          {aRegulariser > 0
            ? traduire("Deux caisses l’ont reçue : {montant} sont encore à rendre.", {
                montant: montantDansPhrase(aRegulariser),
              })
            : traduire("Deux caisses l’ont rendue : le client doit {montant}.", {
                montant: montantDansPhrase(-aRegulariser),
              })}
        </p>
      )}
      {(aEncaisser || aRendre) &&
        (caisse ? (
          <Bouton
            taille="sm"
            className="mt-2"
            onClick={() => ouvrir({ genre: aEncaisser ? "caution" : "etatLieux", evenementId })}
          >
            {aEncaisser ? traduire("Encaisser la caution") : traduire("État des lieux")}
          </Bouton>
        ) : (
          <AvisCaisse>{cautionSansCaisse()}</AvisCaisse>
        ))}
    </section>
  );
}

/**
 * Handles the order for extras used on the day, kept apart from the rental price. It opens for a
 * confirmed event, or for an unpaid note whatever the status, if the module is on and the user may
 * take orders.
 */
function NoteJourJ({ evenement }: ProprietesPartie) {
  const { donnees } = useEvenement(evenement._id);
  const { modules } = useReglagesCourants();
  const naviguer = useNavigate();
  const { occupe, ecrire } = useEcriture();
  const { noteJourJ, statut } = evenement;
  // False when there is no note at all, so the cases below must test for a missing note before
  // they test this.
  const reglee = !!noteJourJ && !noteOuverte(donnees, noteJourJ);
  // One that is still to be paid outlives the event.
  const peutOuvrir =
    modules.includes("epicerie") &&
    aDroit(utilisateurCourant().role, "commande.prendre") &&
    (statut === "confirme" || (!!noteJourJ && !reglee));
  // A user who cannot open a note sees the block if one exists, with its total and state but no
  // button.
  if (!noteJourJ && !peutOuvrir) return null;
  const total = totalNote(donnees, noteJourJ ?? "");
  // Without a note there is no order to add up, so the remainder is zero and the totals are not
  // asked for.
  const reste = noteJourJ ? totauxCommande(donnees, noteJourJ).reste : 0;
  // The order of the tests matters. An open note with nothing left to pay is described as having
  // no items yet, which would be wrong for a settled one, so settled is tested first.
  const etat = !noteJourJ
    ? traduire("Consommations, heures supplémentaires, carburant du groupe : réglés à la fin de l’événement.")
    : reglee
      ? traduire("Réglée")
      : reste > 0
        ? traduire("{montant} à régler", { montant: formaterMontant(reste) })
        : traduire("Aucun article pour l’instant.");
  // One handler serves the three button texts; the writer receives the event with its current note
  // and returns the id of the order to go to.
  const ouvrirNote = () =>
    ecrire(async () => {
      // The state is taken from the store at the click rather than from the last render. The
      // reread comes before the navigation, so that the payment page opens on data which includes
      // what was just written.
      const commandeId = await ouvrirNoteJourJ(donneesLocales.getState(), evenement, auteurCourant());
      await relireDonnees();
      naviguer(routeEncaissement(commandeId));
    });
  return (
    <section className="rounded-xl bg-surface-2 p-3">
      <div className="flex justify-between gap-3 font-medium">
        {traduire("Note du jour J")}
        {total !== undefined && <Montant valeur={total} />}
      </div>
      <p className="text-petit text-encre-3">{etat}</p>
      {peutOuvrir && (
        <Bouton taille="sm" className="mt-2" chargement={occupe} onClick={ouvrirNote}>
          {!noteJourJ
            ? traduire("Ouvrir la note du jour J")
            : reglee
              ? traduire("Ouvrir une autre note")
              : traduire("Ouvrir la note")}
        </Bouton>
      )}
    </section>
  );
}

/**
 * Offers the messages and prints that suit the status. The quote can be sent until confirmation, a
 * receipt needs an order, and the contract and team sheet are withheld once the event is
 * cancelled.
 */
function Papiers({ evenement }: ProprietesPartie) {
  const { donnees, aujourdhui } = useEvenement(evenement._id);
  const reglages = useReglagesCourants();
  const { nom: etablissement, fuseau } = reglages;
  const { statut, client, commandeId, echeancier } = evenement;
  const { paye, reste } = comptesEvenement(donnees, evenement);
  const prochaine = prochaineEcheance(etatEcheancier(echeancier, { paye, reste }, aujourdhui));
  const lieu = lieuEvenement(donnees, evenement);
  // Needs all three: a confirmed event, money left to pay and an instalment to mention. A missing
  // link hides the button.
  const rappel =
    statut === "confirme" && reste > 0 && prochaine
      ? lienWhatsApp(
          client.telephone,
          texteRappelVersement(evenement, prochaine, reste, { etablissement, formater: formaterMontant }),
        )
      : undefined;
  return (
    <RangeePapiers>
      {aConfirmer(evenement) && (
        <BoutonWhatsApp
          taille="md"
          href={lienWhatsAppLibre(
            client.telephone,
            texteDevisEvenement(evenement, { etablissement, lieu, fuseau, formater: formaterMontant }),
          )}
        >
          {traduire("Envoyer le devis")}
        </BoutonWhatsApp>
      )}
      {rappel && (
        <BoutonWhatsApp taille="md" href={rappel}>
          {traduire("Rappel du versement")}
        </BoutonWhatsApp>
      )}
      {commandeId && (
        <Bouton icone={Receipt} onClick={() => imprimerRecu(evenement, reglages, lieu, aujourdhui)}>
          {traduire("Reçu¦document")}
        </Bouton>
      )}
      {statut !== "annule" && (
        <>
          <Bouton
            icone={FileSignature}
            onClick={() => imprimerContrat(donneesLocales.getState(), evenement, reglages, aujourdhui)}
          >
            {traduire("Contrat")}
          </Bouton>
          <Bouton
            icone={ClipboardList}
            onClick={() => imprimerFicheEquipe(donneesLocales.getState(), evenement, reglages)}
          >
            {traduire("Fiche de l’équipe")}
          </Bouton>
        </>
      )}
    </RangeePapiers>
  );
}

/**
 * Builds the receipt from the store at the moment of the click, so payments reread since the last
 * render are counted. The place arrives as text already worked out by Papiers.
 */
function imprimerRecu(evenement: EvenementSuivi, { fuseau }: Reglages, salle: string, aujourdhui: Jour) {
  const donnees = donneesLocales.getState();
  const { numero, titre, client, commandeId = "", echeancier, debut } = evenement;
  const { paye, reste } = comptesEvenement(donnees, evenement);
  const suivie = cautionEvenement(donnees, evenement);
  const prochaine = prochaineEcheance(etatEcheancier(echeancier, { paye, reste }, aujourdhui));
  // If the order is no longer on the device, its payments cannot be listed: a single line carries
  // the whole paid amount, dated at the start of the event. The deposit printed is the one
  // received, or else the one agreed, with cautionRecue telling them apart. The text on its return
  // is added once etatLieux is set.
  void imprimerTicket(
    traduire("Événement {numero}", { numero }),
    ticketEvenement({
      numero,
      titre,
      client: client.nom,
      telephone: client.telephone,
      salle,
      quand: horaireEvenement(evenement, fuseau),
      caissier: utilisateurCourant().nom,
      ...detailEvenement(donnees, evenement),
      // Payments made long before leave the device once it is over.
      versements: commandeParId(donnees, commandeId)
        ? versementsAddition(donnees, groupeCommandes(donnees, commandeId))
        : [{ date: debut, mode: traduire("Versé"), montant: paye }],
      prochaine: prochaine && { date: prochaine.date, montant: prochaine.du },
      caution: suivie.recue || evenement.caution,
      cautionRecue: suivie.recue > 0,
      cautionRendue: suivie.etatLieux && texteCaution(suivie, formaterMontant),
    }),
  );
}

/**
 * Used for confirmed events and for closed ones that still have a remainder. It writes nothing
 * itself: it opens the payment window with a suggested amount.
 */
function BoutonVersement({ evenement, ouvrir }: ProprietesPartie & Ouvrir) {
  const { donnees, aujourdhui } = useEvenement(evenement._id);
  const { numero, titre, commandeId = "", echeancier } = evenement;
  const { paye, reste } = comptesEvenement(donnees, evenement);
  // Falls back on the whole remainder when the schedule gives no instalment: with 300,000 left and
  // none found, 300,000 is suggested.
  const montant = prochaineEcheance(etatEcheancier(echeancier, { paye, reste }, aujourdhui))?.du ?? reste;
  return (
    <Bouton
      variante="principal"
      icone={HandCoins}
      className="grow"
      onClick={() => ouvrir({ genre: "versement", titre: joindre(numero, titre), commandeId, montant })}
    >
      {traduire("Versement")}
    </Bouton>
  );
}

/**
 * The panel works out bloque from the conflicts it also displays, so the disabled button and the
 * warning agree.
 */
interface ProprietesEtapes extends ProprietesPartie, SuiteEvenements {
  /** Its hall is taken. */
  bloque: boolean;
}

/**
 * Drawn while the event is to be confirmed or is confirmed. Changing and cancelling are offered
 * throughout, and the main button follows the status.
 */
function Etapes({ evenement, bloque, ouvrir, onFermer }: ProprietesEtapes) {
  const { donnees, aujourdhui } = useEvenement(evenement._id);
  const { occupe, ecrire } = useEcriture();
  // The approval window is returned as an element and must be rendered below, otherwise a request
  // for a manager's consent would have nowhere to show.
  const { demander, fenetre: accord } = useAccordGerant();
  const { _id: evenementId, numero, titre, commandeId, echeancier, remise = 0, lignes, total } = evenement;
  const { reste } = comptesEvenement(donnees, evenement);

  // The order counts: approval first, then a fresh look at the hall, then the write, the reread
  // and the payment window. The approval can take a while, so checking the hall before it would
  // not be enough.
  const confirmer = () =>
    ecrire(async () => {
      // A discount needs someone with the right to grant it, and the answer is recorded as the
      // approver. Without a discount the current user fills that role.
      const valideParId = remise
        ? await demander({
            droit: "remise.appliquer",
            titre: traduire("Remise du devis {numero}", { numero }),
            montant: remise,
            explication: traduire(
              "Le devis accorde une remise de {montant} : un gérant la valide avant la confirmation.",
              { montant: formaterMontant(remise) },
            ),
          })
        : auteurCourant();
      // Another device may have let the hall while a manager was asked.
      const tous = evenementsSuivis(donneesLocales.getState(), aujourdhui);
      // Leaves before anything is written, so no order is opened and no payment is asked for.
      if (conflitsSalle(evenement, tous).length) return;
      // The returned id is used for the payment just below, because the event held by this render
      // dates from before the confirmation and may lack an order.
      const ouverte = await confirmerEvenement(evenement, auteurCourant(), valideParId);
      await relireDonnees();
      notifier(traduire("Événement confirmé"), { detail: joindre(numero, titre) });
      // An event that costs nothing is confirmed without a payment window.
      if (!total) return;
      // Suggests the first instalment as the down payment: 150,000 for a total of 500,000 split in
      // two with 150,000 first. With an empty schedule the full total is suggested.
      ouvrir({
        genre: "versement",
        titre: joindre(numero, titre),
        commandeId: ouverte,
        montant: echeancier[0]?.montant ?? total,
      });
    });
  // Marks the event finished, then decides whether to close the panel from the accounts as they
  // stand after the reread, not from those of this render.
  const terminer = () =>
    ecrire(async () => {
      await terminerEvenement(donneesLocales.getState(), evenement, auteurCourant());
      await relireDonnees();
      notifier(traduire("Événement terminé"), { detail: titre });
      // What is owed to the client is told, and given back, on this card.
      if (!comptesEvenement(donneesLocales.getState(), evenement).tropPercu) onFermer();
    });

  // Confirming is disabled while the hall is taken or when the quote has no lines. Once confirmed,
  // a remainder on an existing order puts the payment button first; marking as finished takes its
  // place when nothing is left to pay, or when there is no order.
  return (
    <>
      {accord}
      <MenuActions
        actions={[
          {
            libelle: traduire("Annuler l’événement"),
            icone: CalendarX,
            // Opens the cancellation window instead of writing here, so the reason and the
            // payments are dealt with before the event changes.
            agir: () => ouvrir({ genre: "annulation", evenementId }),
          },
        ]}
      />
      <Bouton icone={Pencil} onClick={() => ouvrir({ genre: "saisie", evenementId })}>
        {traduire("Modifier")}
      </Bouton>
      {aConfirmer(evenement) && (
        <Bouton
          variante="principal"
          icone={HandCoins}
          className="grow"
          chargement={occupe}
          disabled={bloque || !lignes.length}
          onClick={confirmer}
        >
          {traduire("Confirmer et encaisser l’acompte")}
        </Bouton>
      )}
      {evenement.statut === "confirme" &&
        (reste > 0 && commandeId ? (
          <BoutonVersement evenement={evenement} ouvrir={ouvrir} />
        ) : (
          <Bouton variante="principal" className="grow" chargement={occupe} onClick={terminer}>
            {traduire("Marquer terminé")}
          </Bouton>
        ))}
    </>
  );
}
