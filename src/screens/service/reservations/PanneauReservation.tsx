/*
 * Side panel for one reservation: its details, its deposit, its WhatsApp messages and the actions
 * still open to it. `PanneauReservation` keeps in `fenetre` which dialog lies on top, and
 * `Actions` sets it; the seating and ending dialogs then do their own writing. Only the customer's
 * confirmation is written from here, while editing and collecting the deposit are passed to the
 * parent. An active reservation gets the actions in its footer, one whose party has arrived gets a
 * button to its table, and the others get none.
 */
import {
  CalendarClock,
  CalendarX,
  CircleCheck,
  HandCoins,
  Pencil,
  Phone,
  UserCheck,
  UserX,
  Utensils,
} from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer } from "@/core/settings/textes";
import { AvisCaisse, useCaisse } from "@/dialogs/till/AvecCaisse";
import {
  messageConfirmationReservation,
  messageRappelReservation,
} from "@/domain/bookings/messagesReservation";
import {
  acompteRestant,
  dateReservation,
  nomsTables,
  reservationActive,
  type VueReservation,
} from "@/domain/bookings/reservationsTables";
import { nomApresTable } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { type ActionMenu, MenuActions, RangeePapiers } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { Refus } from "@/ui/blocks/Refus";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { enregistrerEtapeReservation } from "@/writers/bookings/reservationsTables";
import type { AcompteDu } from "./enregistrerReservation";
import { FenetreFinReservation, FenetreInstallerClient } from "./FenetresReservation";
import { PastilleStatut, texteCouverts } from "./LigneReservation";

interface Proprietes {
  reservation: VueReservation;
  onFermer: () => void;
  onModifier: () => void;
  /**
   * Hands over what is to be collected, from whom and for which reservation; the panel takes no
   * payment itself.
   */
  onAcompte: (acompte: AcompteDu) => void;
}

export function PanneauReservation({ reservation, onFermer, onModifier, onAcompte }: Proprietes) {
  const donnees = useListes();
  const naviguer = useNavigate();
  // One value instead of three flags, so two dialogs can't be open together. Apart from
  // "installer", the values are the steps that the ending dialog takes as `etape`.
  const [fenetre, setFenetre] = useState<"installer" | "absente" | "annulee">();
  const { client, debut, couverts, tables, note, tableId } = reservation;
  // Recomputed from the current reservation at each render; it governs the footer, the messages
  // and whether a dialog may stay open.
  const active = reservationActive(reservation);
  const ouvrirTable = (id: string) => naviguer(routeTable(id));
  const fermerFenetre = () => setFenetre(undefined);

  return (
    <>
      <Fenetre
        forme="panneau"
        taille="lg"
        icone={CalendarClock}
        titre={client.nom}
        description={[dateReservation(jourLocal(debut)), formaterHeure(debut), texteCouverts(couverts)].join(
          " · ",
        )}
        onFermer={onFermer}
        pied={
          active ? (
            <Actions
              reservation={reservation}
              onInstaller={() => setFenetre("installer")}
              onFin={setFenetre}
              {...{ onFermer, onModifier }}
            />
          ) : (
            reservation.statut === "arrivee" &&
            tableId && (
              <Bouton
                variante="principal"
                icone={Utensils}
                className="grow"
                onClick={() => ouvrirTable(tableId)}
              >
                {traduire("Ouvrir la table")}
              </Bouton>
            )
          )
        }
      >
        <div className="flex flex-col gap-4">
          <div className="flex flex-wrap gap-2">
            <PastilleStatut statut={reservation.statut} />
            {client.telephone && (
              <Pastille icone={Phone} className="chiffres">
                {formaterTelephone(client.telephone)}
              </Pastille>
            )}
            {tables.length > 0 && <Pastille icone={Utensils}>{nomsTables(donnees, tables)}</Pastille>}
            {tableId && (
              <Pastille ton="succes">
                {traduire("Installé à {table}", { table: nomsTables(donnees, [tableId]) })}
              </Pastille>
            )}
          </div>
          {note && <p className="text-sm leading-5.5 wrap-anywhere text-encre-2">{citer(note)}</p>}
          <Acompte reservation={reservation} onAcompte={onAcompte} />
          {active && <Messages reservation={reservation} />}
        </div>
      </Fenetre>
      {/* Another device may end the reservation meanwhile. */}
      {active && fenetre === "installer" && (
        <FenetreInstallerClient
          reservation={reservation}
          onFermer={fermerFenetre}
          onArrivee={(id) => {
            // Closes the panel before moving on, then opens the table that was really chosen,
            // since `reservation.tables` holds only what was booked.
            onFermer();
            ouvrirTable(id);
          }}
        />
      )}
      {active && fenetre && fenetre !== "installer" && (
        <FenetreFinReservation
          reservation={reservation}
          etape={fenetre}
          onFermer={fermerFenetre}
          onFait={onFermer}
        />
      )}
    </>
  );
}

function Acompte({ reservation, onAcompte }: Pick<Proprietes, "reservation" | "onAcompte">) {
  const caisse = useCaisse();
  const { _id: reservationId, client, acompte, verse, rendu, sortAcompte, statut } = reservation;
  // Nothing to show when no deposit was asked or paid. Money paid without having been asked for
  // still shows the block.
  if (!acompte && !verse) return null;
  // A constant of its own lets the type checker keep the test for a missing id inside the click
  // handler below. Without a customer id neither the button nor the till notice appears, as the
  // payment has nobody to be credited to.
  const { clientId } = client;
  // What remains is due only while the reservation is active; 0 afterwards hides the button even
  // if the deposit was never paid in full.
  const du = reservationActive(reservation) ? acompteRestant(reservation) : 0;
  // The first match wins. A recorded outcome, kept or refunded, comes before the hint for an
  // arrived party, so nobody is told to deduct a deposit that has already been settled. Other
  // cases give no sentence.
  const suite =
    sortAcompte === "conserve"
      ? traduire("Acompte conservé.")
      : sortAcompte === "rendu"
        ? traduire("Acompte rendu.")
        : statut === "arrivee" && verse > 0
          ? traduire("Déduit à l’encaissement de la table : « Déduire l’acompte ».")
          : "";
  const montant = (valeur: number) => <Montant valeur={valeur} />;
  return (
    <div className="rounded-xl border border-trait px-4 py-2">
      <dl>
        <LigneInfo libelle={traduire("Acompte demandé")} valeur={montant(acompte)} />
        <LigneInfo libelle={traduire("Acompte versé")} valeur={montant(verse)} />
        {rendu > 0 && <LigneInfo libelle={traduire("Rendu au client")} valeur={montant(rendu)} />}
      </dl>
      {suite && <p className="py-1.5 text-petit leading-5 text-encre-2">{suite}</p>}
      {du > 0 &&
        clientId &&
        (caisse ? (
          <Bouton
            icone={HandCoins}
            className="chiffres my-2"
            onClick={() => onAcompte({ reservationId, clientId, montant: du })}
          >
            {traduire("Encaisser l’acompte · {montant}", { montant: formaterMontant(du) })}
          </Bouton>
        ) : (
          <AvisCaisse>{traduire("Ouvrez votre caisse pour encaisser l’acompte.")}</AvisCaisse>
        ))}
    </div>
  );
}

/** Each opens a chat with its text ready; without a usable phone there is nobody to write to. */
function Messages({ reservation }: { reservation: VueReservation }) {
  // The reminder's wording depends on the current time, so its link is built again whenever this
  // value changes.
  const maintenant = useMaintenant(60_000);
  // Passes `nomApresTable`, unlike the badge in the panel, because here the names go into the
  // sentence of a message.
  const tables = useStore(donneesLocales, (donnees) =>
    nomsTables(donnees, reservation.tables, nomApresTable),
  );
  const reglages = useReglagesCourants();
  const { telephone } = reservation.client;
  const confirmation = lienWhatsApp(telephone, messageConfirmationReservation(reservation, tables, reglages));
  const rappel = lienWhatsApp(telephone, messageRappelReservation(reservation, maintenant, reglages));
  // Both links use the same phone, so they are shown or dropped together. Past this point both are
  // known to be usable as `href`.
  if (!confirmation || !rappel) return null;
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

/**
 * The same props as the panel without the deposit, which is dealt with in the body and not in the
 * footer.
 */
interface ProprietesActions extends Omit<Proprietes, "onAcompte"> {
  onInstaller: () => void;
  onFin: (etape: "absente" | "annulee") => void;
}

function Actions({ reservation, onInstaller, onFin, onFermer, onModifier }: ProprietesActions) {
  // Separate from the dialogs' own state: `occupe` covers only the confirmation written here. It
  // disables the other actions meanwhile, so that no second step starts on the same reservation.
  const { occupe, erreur, confirmer } = useConfirmation();
  const { client, debut, statut } = reservation;

  // Notifies and closes only after the write. If it fails, the panel stays open with the refusal
  // next to the buttons.
  const confirmerVenue = () =>
    confirmer(async () => {
      await enregistrerEtapeReservation(reservation, "confirmee", auteurCourant());
      notifier(traduire("Réservation confirmée"), { detail: `${client.nom} · ${formaterHeure(debut)}` });
      onFermer();
    });

  // Built at each render, so the entries follow `occupe`. Both only open the ending dialog;
  // nothing is written until a reason is given there.
  const autres: ActionMenu[] = [
    { libelle: traduire("Absent"), icone: UserX, inactif: occupe, agir: () => onFin("absente") },
    {
      libelle: traduire("Annuler la réservation"),
      icone: CalendarX,
      inactif: occupe,
      agir: () => onFin("annulee"),
    },
  ];
  // Offered only while the status is "prevue", so a confirmed reservation can't be confirmed
  // again. It is put at the head of the menu, before the two ways of ending the reservation.
  if (statut === "prevue")
    autres.unshift({
      libelle: traduire("Confirmée par le client"),
      icone: CircleCheck,
      inactif: occupe,
      agir: () => void confirmerVenue(),
    });
  return (
    <>
      <MenuActions actions={autres} />
      <Bouton icone={Pencil} disabled={occupe} onClick={onModifier}>
        {traduire("Modifier")}
      </Bouton>
      <Bouton variante="principal" icone={UserCheck} className="grow" disabled={occupe} onClick={onInstaller}>
        {traduire("Client arrivé")}
      </Bouton>
      <Refus>{erreur}</Refus>
    </>
  );
}
