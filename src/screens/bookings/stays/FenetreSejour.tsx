/*
 * Shows one stay in a side panel: state pills, warnings, dates, bill and papers, with the next
 * step in the footer. The window looks the stay up by id through useSejour and passes it to three
 * inner parts, which call the hook again with its _id for the room, zone or data they need. The
 * footer follows the state: arrival steps while the guest is expected, departure steps while in
 * the house, otherwise nothing. Printing the bill happens outside rendering, so it reads the local
 * store at the moment of the press.
 */
import { BedDouble, Printer, ScrollText, ShoppingBasket } from "lucide-react";
import { useNavigate } from "react-router";
import { aDroit } from "@/core/access/droits";
import { donneesLocales } from "@/core/data/donneesLocales";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterArriveeDepart, formaterDate } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { imprimerFichePolice } from "@/devices/pages/papiersVoyageurs";
import { ticketSejour } from "@/devices/tickets/ticketsReservation";
import { versementsAddition } from "@/devices/tickets/versementsAddition";
import { ArticlesConvenus } from "@/dialogs/payments/ArticlesConvenus";
import { LignesVersees } from "@/dialogs/payments/LignesVersees";
import { TropPercu } from "@/dialogs/payments/TropPercu";
import { identiteIncomplete } from "@/domain/bookings/sejourSaisi";
import {
  comptesSejour,
  estAttendu,
  genesArrivee,
  listeSejours,
  messageConfirmationSejour,
  quantiteSejour,
  type SejourSuivi,
  sejourArrive,
  texteFormule,
  texteQuantite,
} from "@/domain/bookings/sejours";
import { commandeParId, groupeCommandes } from "@/domain/orders/commandes";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { RangeePapiers } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { EtapesArrivee, EtapesDepart } from "./EtapesSejour";
import type { SuiteSejours } from "./fenetres";
import { PastilleSejour } from "./PastilleSejour";
import { useSejour } from "./useSejours";

/**
 * The parts receive nothing but the stay, so a part that needs the room name, the zone or the data
 * calls useSejour itself.
 */
interface ProprietesPartie {
  sejour: SejourSuivi;
}

/** A stay: the guest, their bill, and the next step. */
export function FenetreSejour({ sejourId, ouvrir, onFermer }: { sejourId: string } & SuiteSejours) {
  const { sejour, chambre, tous, aujourdhui, maintenant, fuseau } = useSejour(sejourId);
  const { numero, client, statut, formule, personnes, note, arrivee, depart, voyageur } = sejour;
  // Decides most of the window: the footer tests it before present, and both the search for
  // conflicts and the pill for a passed arrival date depend on it.
  const attendu = estAttendu(sejour);
  const present = statut === "enCours";
  const moment = { aujourdhui, maintenant, fuseau };
  // The stay is compared with the others in the form sejourArrive gives it for this moment, not as
  // it was booked. A stay that is no longer expected skips the test and gets an empty list. Any
  // entry in the list blocks the arrival steps through bloque, whether or not the red box is
  // shown.
  const genes = attendu ? genesArrivee(sejourArrive(sejour, moment), tous, maintenant) : [];
  const suite = { sejour, ouvrir, onFermer };
  // Days are year-month-day texts, so comparing them as text follows the calendar. The arrival is
  // first turned into a day in the zone of the stay, or an arrival near midnight could fall on the
  // wrong side. An arrival on the 12th looked at on the 10th gives false: the box about the taken
  // room stays hidden, while the footer is still blocked if genes has entries.
  const arriveeProche = jourDansFuseau(arrivee, fuseau) <= aujourdhui;
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={BedDouble}
      titre={joindre(chambre, client.nom)}
      description={joindre(
        numero,
        texteFormule(sejour),
        formule !== "passage" && texteQuantite(sejour, fuseau),
      )}
      onFermer={onFermer}
      pied={
        attendu ? (
          <EtapesArrivee {...suite} bloque={genes.length > 0} />
        ) : (
          present && <EtapesDepart {...suite} />
        )
      }
    >
      <div className="flex flex-col gap-5">
        <div className="flex flex-wrap items-center gap-2 text-petit text-encre-2">
          <PastilleSejour sejour={sejour} />
          {present && depart < maintenant && <Pastille ton="danger">{traduire("Départ dépassé")}</Pastille>}
          {attendu && jourDansFuseau(arrivee, fuseau) < aujourdhui && (
            <Pastille ton="alerte">{traduire("Arrivée prévue dépassée")}</Pastille>
          )}
          {statut === "parti" && identiteIncomplete(voyageur) && (
            <Pastille ton="alerte">{traduire("Fiche de police à compléter")}</Pastille>
          )}
          {present && identiteIncomplete(voyageur) && (
            <button type="button" onClick={() => ouvrir({ genre: "saisie", sejourId })}>
              <Pastille ton="alerte">{traduire("Fiche de police à compléter")}</Pastille>
            </button>
          )}
          {joindre(
            client.telephone && formaterTelephone(client.telephone),
            !!personnes && traduirePluriel(personnes, "{n} personne", "{n} personnes"),
          )}
        </div>
        {note && <p className="text-encre-2 italic">{citer(note)}</p>}
        {genes.length > 0 && arriveeProche && (
          <Encart ton="danger">
            {traduire("La chambre est déjà prise : {liste}.", { liste: listeSejours(genes) })}{" "}
            {traduire("Enregistrez son départ, ou changez de chambre.")}
          </Encart>
        )}
        <Dates sejour={sejour} />
        <Note sejour={sejour} />
        <Papiers sejour={sejour} />
      </div>
    </Fenetre>
  );
}

/**
 * Prefers what happened to what was planned: arriveLe and partiLe replace arrivee and depart as
 * soon as they are recorded, and the labels change with them. The lodging line shows quantity and
 * unit price side by side, such as 3 × 15 000, without working out the product; the amounts due
 * are the business of Note.
 */
function Dates({ sejour }: ProprietesPartie) {
  const { fuseau } = useSejour(sejour._id);
  const { arriveLe, arrivee, partiLe, depart, prix } = sejour;
  return (
    <dl className="rounded-xl bg-surface-2 px-4 py-2">
      <LigneInfo
        libelle={arriveLe ? traduire("Arrivé") : traduire("Arrivée")}
        valeur={formaterArriveeDepart(arriveLe ?? arrivee)}
      />
      <LigneInfo
        libelle={partiLe ? traduire("Parti¦séjour") : traduire("Départ")}
        valeur={formaterArriveeDepart(partiLe ?? depart)}
      />
      <LigneInfo
        libelle={traduire("Hébergement")}
        valeur={`${quantiteSejour(sejour, fuseau)} × ${formaterMontant(prix)}`}
      />
    </dl>
  );
}

/** What the bill of a guest lists: articles that came with others are named by these. */
const lignesNote = (commandeId: string) =>
  lignesActives(donneesLocales.getState(), commandeId).filter(({ parentId }) => !parentId);

/**
 * Lists the order behind the stay, then its amounts. Lines with a parentId are left out by
 * lignesNote, the same list the printed ticket uses, so screen and paper show the same articles.
 * The discount row appears only above zero, with its minus sign written in front.
 */
function Note({ sejour }: ProprietesPartie) {
  const { donnees, fuseau } = useSejour(sejour._id);
  const { commandeId } = sejour;
  // This return has to stay below useSejour, since React needs the same hooks in the same order at
  // each render. Past it commandeId is known to be set, which the calls below rely on.
  if (!commandeId)
    return (
      <p className="text-petit text-encre-3">
        {traduire("Pas encore de note : elle s’ouvre à l’acompte ou à l’arrivée.")}
      </p>
    );
  // Total, paid, remaining and overpaid come from one call, so the four figures belong together.
  // The discount is not among them and is read from the order itself.
  const { total, paye, reste, tropPercu } = comptesSejour(donnees, sejour, fuseau);
  const { remise } = totauxCommande(donnees, commandeId);
  return (
    <section>
      <ArticlesConvenus
        lignes={lignesNote(commandeId)}
        precision={({ creeLe }) => (
          <span className="ml-2 text-xs text-encre-3">
            {formaterDate(creeLe, { day: "numeric", month: "short" })}
          </span>
        )}
      />
      <dl className="mt-2 border-t border-trait pt-1">
        {remise > 0 && <LigneInfo libelle={traduire("Remise")} valeur={`− ${formaterMontant(remise)}`} />}
        <LigneInfo
          libelle={traduire("Note¦addition")}
          valeur={<Montant valeur={total} className="text-titre font-bold" />}
        />
        <LignesVersees paye={paye} commandeId={commandeId} />
        <LigneInfo
          libelle={traduire("Reste")}
          valeur={<Montant valeur={reste} className="font-semibold" />}
        />
      </dl>
      <TropPercu tropPercu={tropPercu} commandeId={commandeId} />
    </section>
  );
}

/**
 * Each button has its own condition. The confirmation needs an expected stay and a link, the bill
 * needs an order that is found in the local data and not just an id, and the police sheet is
 * withheld from cancelled and absent stays.
 */
function Papiers({ sejour }: ProprietesPartie) {
  const { donnees, chambre, fuseau } = useSejour(sejour._id);
  const { nom: etablissement, modules } = useReglagesCourants();
  const naviguer = useNavigate();
  const { statut, client, commandeId } = sejour;
  // Computed before knowing whether the stay has a bill, unlike in Note, so comptesSejour is also
  // called for stays without a commandeId. Only the confirmation message uses the result here.
  const { paye } = comptesSejour(donnees, sejour, fuseau);
  // The message states what has been paid so far, so the link is built again at each render
  // instead of being kept. Amounts are formatted by the function passed in.
  const confirmation = estAttendu(sejour)
    ? lienWhatsApp(
        client.telephone,
        messageConfirmationSejour(sejour, {
          etablissement,
          chambre,
          fuseau,
          paye,
          formater: formaterMontant,
        }),
      )
    : undefined;
  // Adding articles takes a guest in the house, an open bill, the epicerie module and the right to
  // take orders; the user's role is read at render. Keep this a const: TypeScript then carries the
  // check on commandeId over to the button, where routeEncaissement receives it.
  const consomme =
    statut === "enCours" &&
    commandeId &&
    modules.includes("epicerie") &&
    aDroit(utilisateurCourant().role, "commande.prendre");
  return (
    <RangeePapiers>
      {confirmation && (
        <BoutonWhatsApp taille="md" href={confirmation}>
          {traduire("Confirmation WhatsApp")}
        </BoutonWhatsApp>
      )}
      {consomme && (
        <Bouton icone={ShoppingBasket} onClick={() => naviguer(routeEncaissement(commandeId))}>
          {traduire("Ajouter des consommations")}
        </Bouton>
      )}
      {commandeId && commandeParId(donnees, commandeId) && (
        <Bouton icone={Printer} onClick={() => imprimerNoteSejour(sejour, chambre)}>
          {traduire("Imprimer la note")}
        </Bouton>
      )}
      {statut !== "annule" && statut !== "absent" && (
        <Bouton icone={ScrollText} onClick={() => imprimerFichePolice(etablissement, { sejour, chambre })}>
          {traduire("Fiche de police")}
        </Bouton>
      )}
    </RangeePapiers>
  );
}

/**
 * Runs from a press and not during a render, so it cannot use hooks and takes the data from the
 * store's current state. The room name is passed in because the stay holds only its id. The button
 * calling it is shown only when the order was found.
 */
function imprimerNoteSejour(sejour: SejourSuivi, chambre: string) {
  const donnees = donneesLocales.getState();
  const { numero, client, commandeId = "", arriveLe, arrivee, partiLe, depart } = sejour;
  // The ticket takes its total from net of the order, whereas the window takes its own from
  // comptesSejour. Keep both sources in mind when changing how either amount is worked out.
  const { net: total, remise } = totauxCommande(donnees, commandeId);
  // The promise is deliberately not awaited, so the caller learns nothing of the outcome. Payments
  // are gathered over the whole group of orders linked to this one, while the articles are those
  // of this order alone.
  void imprimerTicket(
    traduire("Note {numero}", { numero }),
    ticketSejour({
      numero,
      client: client.nom,
      telephone: client.telephone,
      chambre,
      arrivee: formaterArriveeDepart(arriveLe ?? arrivee),
      depart: formaterArriveeDepart(partiLe ?? depart),
      caissier: utilisateurCourant().nom,
      lignes: lignesNote(commandeId),
      remise,
      total,
      paiements: versementsAddition(donnees, groupeCommandes(donnees, commandeId)),
    }),
  );
}
