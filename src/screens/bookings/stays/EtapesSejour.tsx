/*
 * Draws the actions on a stay's card, first while the guest is awaited and then while the guest is
 * in the room. Both components take their data from useSejour, run writes through useEcriture,
 * whose occupe marks the button as busy, and mount the window of useAccordBaisse so that accorder
 * can ask its question on top of the card. After a write made here, the local data is read again
 * before the card closes or another window opens. Payment, cancellation and editing are not done
 * here: ouvrir hands them over as a genre with the ids and amounts that it needs.
 */
import { CalendarX, HandCoins, LogIn, LogOut, Pencil, UserX } from "lucide-react";
import { useState } from "react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { dateLongueCloture, jourDansFuseau } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import {
  comptesSejour,
  departMaintenant,
  montantSejour,
  type SejourSuivi,
  sejourArrive,
  statutMontre,
} from "@/domain/bookings/sejours";
import { type ActionMenu, MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { useEcriture } from "@/ui/forms/useEcriture";
import { arriveeSejour, ouvrirNoteSejour } from "@/writers/bookings/sejours";
import type { SuiteSejours } from "./fenetres";
import { partir } from "./partir";
import { useAccordBaisse } from "./useAccordBaisse";
import { useSejour } from "./useSejours";

interface Proprietes extends SuiteSejours {
  sejour: SejourSuivi;
}

/** What can be done of a stay before its guest has come. `bloque`: somebody else has the room. */
export function EtapesArrivee({ sejour, bloque, ouvrir, onFermer }: Proprietes & { bloque: boolean }) {
  const { donnees, chambre, aujourdhui, fuseau } = useSejour(sejour._id);
  const { occupe, ecrire } = useEcriture();
  const { accorder, fenetre: accord } = useAccordBaisse();
  const [enAvance, setEnAvance] = useState(false);
  const { _id: sejourId, numero, client, commandeId } = sejour;
  // A function and not a value: the render calls it for the preview, and the recording of the
  // arrival calls it again, so the time written is that of the action and not that of the last
  // render. The clock is the server's; the day and the time zone still come from the render.
  const moment = () => ({ aujourdhui, fuseau, maintenant: new Date(maintenantServeur()).toISOString() });
  const prevu = montantSejour(sejour, fuseau);
  // What the stay would cost if the guest came in right now, against prevu, its cost as booked.
  // With 30 000 against 20 000 the main button first asks for confirmation and shows both sums;
  // with equal or lower sums it records the arrival directly.
  const avance = montantSejour(sejourArrive(sejour, moment()), fuseau);
  const arriver = async () => {
    const instant = moment();
    const parId = auteurCourant();
    // Worked out again from the same instant that is written below, so that the amount submitted
    // for agreement and the arrival recorded cannot differ by the time spent in the confirmation
    // window.
    const du = montantSejour(sejourArrive(sejour, instant), fuseau);
    // Only a stay that already has a bill goes through accorder, which receives the sums before
    // and after. Without a bill the current user is also the one who validates. This must be
    // settled before the write, which stores both ids; if accorder throws, nothing is written.
    const valideParId = commandeId ? await accorder(sejour, prevu, du) : parId;
    await arriveeSejour(sejour, instant, parId, valideParId);
    await relireDonnees();
    notifier(traduire("Arrivée enregistrée"), { detail: joindre(chambre, client.nom) });
    onFermer();
  };
  const encaisser = () =>
    ecrire(async () => {
      // The payment window works on a bill, so one is obtained first and its id kept. The data is
      // read again before that window opens, so that it can find the bill there.
      const note = await ouvrirNoteSejour(sejour, auteurCourant());
      await relireDonnees();
      // The suggested deposit is 30 % of the stay, rounded to a whole amount: 25 001 gives 7
      // 500.3, hence 7 500.
      ouvrir({
        genre: "versement",
        commandeId: note,
        montant: Math.round(montantSejour(sejour, fuseau) * 0.3),
        titre: traduire("Acompte {numero} · {client}", { numero, client: client.nom }),
      });
    });
  // Returns a click handler, so calling it while the menu is built opens nothing. The etape
  // travels to the cancellation window, which serves both cases.
  const annuler = (etape: "annule" | "absent") => () => ouvrir({ genre: "annulation", sejourId, etape });
  const autres: ActionMenu[] = [
    { libelle: traduire("Modifier"), icone: Pencil, agir: () => ouvrir({ genre: "saisie", sejourId }) },
    { libelle: traduire("Annuler la réservation"), icone: CalendarX, agir: annuler("annule") },
  ];
  // A guest can be marked as absent from the day of arrival on, counted in the time zone of the
  // stay: expected on the 12th, the action is missing on the 11th and offered on the 12th.
  if (jourDansFuseau(sejour.arrivee, fuseau) <= aujourdhui)
    autres.push({ libelle: traduire("Non présenté¦action"), icone: UserX, agir: annuler("absent") });
  return (
    <>
      {accord}
      {enAvance && (
        <FenetreConfirmation
          icone={LogIn}
          titre={traduire("Arrivée du client")}
          description={traduire(
            "Ce client est attendu le {date}. S’il arrive maintenant, l’hébergement passe de {avant} à {apres}.",
            {
              date: dateLongueCloture(jourDansFuseau(sejour.arrivee, fuseau)),
              avant: formaterMontant(prevu),
              apres: formaterMontant(avance),
            },
          )}
          confirmer={traduire("Enregistrer l’arrivée")}
          agir={arriver}
          onFermer={() => setEnAvance(false)}
        />
      )}
      <MenuActions actions={autres} />
      {statutMontre(donnees, sejour) === "reserve" && (
        <Bouton icone={HandCoins} disabled={occupe} onClick={encaisser}>
          {traduire("Encaisser un acompte")}
        </Bouton>
      )}
      <Bouton
        variante="principal"
        icone={LogIn}
        className="grow"
        chargement={occupe}
        disabled={bloque}
        onClick={() => (avance > prevu ? setEnAvance(true) : ecrire(arriver))}
      >
        {traduire("Arrivée du client")}
      </Bouton>
    </>
  );
}

/** What can be done of a stay while its guest is here. */
export function EtapesDepart({ sejour, ouvrir, onFermer }: Proprietes) {
  const { donnees, chambre, aujourdhui, fuseau, maintenant } = useSejour(sejour._id);
  const { occupe, ecrire } = useEcriture();
  const { accorder, fenetre: accord } = useAccordBaisse();
  const [enAvance, setEnAvance] = useState(false);
  const { _id: sejourId, numero, commandeId } = sejour;
  const { reste } = comptesSejour(donnees, sejour, fuseau);
  const prevuLe = jourDansFuseau(sejour.depart, fuseau);
  // Worked out only while the confirmation is open, by simulating a departure at this moment. The
  // empty object leaves retenu undefined the rest of the time, and the warning about nights paid
  // and kept shows only for an amount other than zero.
  const { retenu } = enAvance ? departMaintenant(donnees, sejour, { maintenant, fuseau }).parti : {};
  // A false answer from partir leads to the payment window, which ends the stay once the bill is
  // settled. After a departure, the accounts are read from the store and not from donnees, which
  // this closure still holds as it was before the write.
  const sortir = () =>
    ecrire(async () => {
      if (!(await partir(sejour, accorder))) ouvrir({ genre: "depart", sejourId });
      // What is owed to the guest is told, and given back, on this card.
      else if (!comptesSejour(donneesLocales.getState(), sejour, fuseau).tropPercu) onFermer();
    });
  // Leaving before the planned day needs a confirmation: due out on the 15th, a guest leaving on
  // the 13th gets the window, while on the 15th or later the departure starts at once. An advance
  // is offered only when there is a bill with something left to pay.
  return (
    <>
      {accord}
      {enAvance && (
        <FenetreConfirmation
          icone={LogOut}
          titre={traduire("Départ¦action")}
          description={traduire(
            "Ce client devait rester jusqu’au {date}. S’il part maintenant, son séjour se termine.",
            { date: dateLongueCloture(prevuLe) },
          )}
          confirmer={traduire("Enregistrer le départ")}
          agir={() => {
            // The confirmation closes first, so that it does not stay over the agreement or
            // payment window that the departure may open.
            setEnAvance(false);
            void sortir();
          }}
          onFermer={() => setEnAvance(false)}
        >
          {!!retenu && (
            <Encart ton="alerte">
              {traduire("Les nuits déjà payées qu’il ne passera pas sont conservées : {montant}.", {
                montant: montantDansPhrase(retenu),
              })}
            </Encart>
          )}
        </FenetreConfirmation>
      )}
      {commandeId && reste > 0 && (
        <MenuActions
          actions={[
            {
              libelle: traduire("Encaisser une avance"),
              icone: HandCoins,
              // Proposes the whole remaining balance, unlike the deposit before arrival, which
              // proposes a share of the stay.
              agir: () =>
                ouvrir({
                  genre: "versement",
                  commandeId,
                  montant: reste,
                  titre: traduire("Avance {numero} · {chambre}", { numero, chambre }),
                }),
            },
          ]}
        />
      )}
      <Bouton icone={Pencil} onClick={() => ouvrir({ genre: "saisie", sejourId })}>
        {traduire("Prolonger, changer")}
      </Bouton>
      <Bouton
        variante="principal"
        icone={LogOut}
        className="grow"
        chargement={occupe}
        onClick={() => (prevuLe > aujourdhui ? setEnAvance(true) : sortir())}
      >
        {traduire("Départ¦action")}
      </Bouton>
    </>
  );
}
