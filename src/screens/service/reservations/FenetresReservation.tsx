/*
 * Two dialogs that take a reservation to its next step: one seats the party at a table, the other
 * closes a no-show or a cancellation together with any deposit. Both read the current lists at
 * every render, but they freeze the server time when they open. Without a deposit, the step goes
 * through `enregistrerEtapeReservation`; with one, a refund or keep writer receives the step and
 * the reason as well. The closing dialog needs `verifier` to run before `onValide`, because the
 * first stores the amount that the second settles.
 */
import { CalendarX, UserCheck, UserX } from "lucide-react";
import { useRef, useState } from "react";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { refusAttente } from "@/core/data/retour";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreMotif } from "@/dialogs/approval/FenetreMotif";
import { AvisCaisse, useCaisse } from "@/dialogs/till/AvecCaisse";
import { bougerEspeces, refusEspeces } from "@/dialogs/till/especes";
import {
  acompteARegler,
  idsReglementAcompte,
  nomsTables,
  reservationsParTable,
  type SortAcompte,
  sortAcompteAnnulation,
  type VueReservation,
  vueReservations,
} from "@/domain/bookings/reservationsTables";
import { additionsTable } from "@/domain/orders/additionsEnCours";
import { nomTable } from "@/domain/orders/libellesCommandes";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import {
  conserverAcompteReservation,
  enregistrerEtapeReservation,
  type FinAvecAcompte,
  rendreAcompteReservation,
} from "@/writers/bookings/reservationsTables";
import { texteCouverts } from "./LigneReservation";

interface ProprietesInstaller {
  reservation: VueReservation;
  onFermer: () => void;
  /**
   * Called once the arrival is written, with the table picked in the dialog, which may differ from
   * the reserved ones.
   */
  onArrivee: (tableId: string) => void;
}

/** Seats the party at a table. */
export function FenetreInstallerClient({ reservation, onFermer, onArrivee }: ProprietesInstaller) {
  const donnees = useListes();
  // Passed as an initialiser, so the time is read once and the hints about coming parties stay put
  // while the dialog is open.
  const [maintenant] = useState(maintenantServeur);
  const attendues = reservationsParTable(vueReservations(donnees), maintenant);
  /** Another party is about to come to that table. */
  const attendueA = (id: string) => {
    // The party being seated is left out, so its own booking never shows as a warning on its own
    // table. With no other booking the result is falsy and the option shows no hour.
    const autre = attendues.get(id);
    return (
      autre &&
      autre._id !== reservation._id &&
      traduire("Réservée à {heure}", { heure: formaterHeure(autre.debut) })
    );
  };
  // Starts on the first reserved table; a reservation without a table starts with no choice, so
  // the user has to pick one.
  const [choisie, setChoisie] = useState(reservation.tables[0]);
  const { occupe, erreur, confirmer } = useConfirmation();
  const { client, couverts, verse } = reservation;
  const reservees = new Set(reservation.tables);
  // A table without the `actif` field counts as active. Reserved tables come first: for a reserved
  // `b` and a free `a` the comparison gives 1 - 0 = 1, which puts `b` ahead. Equal pairs give 0
  // and keep their order, as the sort is stable. `filter` has already made a new array, so sorting
  // in place leaves the shared list untouched.
  const tables = donnees.tables
    .filter(({ actif }) => actif !== false)
    .sort((a, b) => Number(reservees.has(b._id)) - Number(reservees.has(a._id)));
  // The choice is checked against the live list at each render. If the table is deactivated while
  // the dialog is open, this becomes undefined and a press on the button does nothing until
  // another table is chosen.
  const tableId = tables.some(({ _id }) => _id === choisie) ? choisie : undefined;

  // The write is awaited first: if it fails, neither the notification nor `onArrivee` runs, so
  // nobody is sent to a table where the party was not recorded.
  const installer = (id: string) =>
    confirmer(async () => {
      const parId = auteurCourant();
      await enregistrerEtapeReservation(reservation, "arrivee", parId, { tableId: id });
      // Reminds the staff of money already paid that the bill must take into account; it is
      // `false` when nothing was paid, which leaves the detail without an amount.
      const acompte =
        verse > 0 && traduire("acompte {montant} à déduire", { montant: formaterMontant(verse) });
      notifier(traduire("Client arrivé"), {
        detail: joindre(client.nom, nomsTables(donnees, [id]), acompte),
      });
      onArrivee(id);
    });

  return (
    <Fenetre
      titre={traduire("Installer {client}", { client: client.nom })}
      description={texteCouverts(couverts)}
      icone={UserCheck}
      taille="lg"
      retenue={occupe}
      onFermer={onFermer}
      pied={
        tables.length > 0 && (
          <Bouton
            variante="principal"
            taille="lg"
            className="w-full"
            chargement={occupe}
            manque={!tableId && traduire("Choisissez une table.")}
            onClick={() => tableId && installer(tableId)}
          >
            {traduire("Installer à cette table")}
          </Bouton>
        )
      }
    >
      {tables.length > 0 ? (
        <GroupeChoix
          libelle={traduire("Table")}
          className="grid-cols-2 sm:grid-cols-3"
          options={tables.map(({ _id, nom, places }) => ({
            id: _id,
            libelle: nomTable(nom),
            detail: joindre(
              reservees.has(_id) ? traduire("réservée") : traduirePluriel(places, "{n} place", "{n} places"),
              additionsTable(donnees, _id).length > 0 && traduire("Occupée"),
              attendueA(_id),
            ),
          }))}
          valeur={tableId}
          onChoisir={setChoisie}
        />
      ) : (
        <EtatVide
          icone={UserCheck}
          titre={traduire("Aucune table")}
          description={traduire("Ajoutez vos tables dans la gestion de la salle.")}
        />
      )}
      <Refus className="mt-4">{erreur}</Refus>
    </Fenetre>
  );
}

interface ProprietesFin {
  reservation: VueReservation;
  /**
   * Selects the title, the icon, the suggested reasons and the house rule for the deposit, and is
   * also the step that gets written.
   */
  etape: "absente" | "annulee";
  onFermer: () => void;
  /**
   * Called only after the ending is written; `onFermer` is for leaving without ending anything.
   */
  onFait: () => void;
}

/**
 * Indexed directly by `etape`, so a further way of ending a reservation needs its own list here.
 */
const MOTIFS = {
  absente: [enFrancais("Client absent, sans prévenir"), enFrancais("Prévenu trop tard")],
  annulee: [
    enFrancais("Annulée par le client"),
    enFrancais("Salle privatisée"),
    enFrancais("Erreur de réservation"),
  ],
} as const;

/** Ends a reservation whose party won't come, and settles its deposit. */
export function FenetreFinReservation({ reservation, etape, onFermer, onFait }: ProprietesFin) {
  const donnees = useListes();
  const caisse = useCaisse();
  // The house rule is worked out once, with the time at opening. It gives `sort` its starting
  // value and stays fixed, so the option it favours keeps its mark when the user picks the other
  // one.
  const [regle] = useState(() => sortAcompteAnnulation(reservation, etape, maintenantServeur()));
  const [sort, setSort] = useState<SortAcompte>(regle);
  /** Accepted with the reason. */
  const accepte = useRef(0);
  const { nom } = reservation.client;
  // Follows the live lists, so it can change while the dialog is open; the amount to settle is
  // therefore taken from `accepte` and not from here.
  const montant = acompteARegler(donnees, reservation);
  // Serves as refusal, as thrown error and as notice under the options, and follows the current
  // choice between keeping and refunding.
  const sansCaisse =
    sort === "conserve"
      ? traduire("Ouvrez votre caisse : l’acompte conservé est vendu au client.")
      : traduire("Ouvrez votre caisse pour rendre l’argent au client.");
  // Used both to check that the cash can go out and to move it, so the check and the movement
  // carry the same id.
  const especes = { montant, id: idsReglementAcompte(reservation._id).rendu };

  /** Tells what became of the deposit. */
  const regler = async (fin: FinAvecAcompte, valideParId: IdPersonne): Promise<string> => {
    // Formats the amount really settled, which may differ from the one now on screen.
    const somme = { montant: formaterMontant(fin.montant) };
    if (sort === "rendu") {
      // The refund writer is handed over as a callback, so the cash movement decides when it runs.
      // The accepted amount replaces the live one held in `especes`.
      await bougerEspeces({ ...especes, montant: fin.montant }, valideParId, () =>
        rendreAcompteReservation(fin, valideParId),
      );
      return traduire("acompte de {montant} rendu", somme);
    }
    // Reads the store at the moment of the write, because the lists captured by the render may be
    // older by the time the approval comes.
    await conserverAcompteReservation(donneesLocales.getState(), fin);
    return traduire("acompte de {montant} conservé", somme);
  };

  const terminer = async (motif: string, valideParId: IdPersonne) => {
    const parId = auteurCourant();
    // Takes the amount stored by `verifier`. If 10,000 was shown then and a refresh brings 15,000
    // before the approval, 10,000 is settled.
    const fin = { reservation, etape, motif, parId, montant: accepte.current };
    // Checked again because the till may have closed since `verifier` ran. Throwing here comes
    // before any write, so the reservation stays as it was.
    if (fin.montant > 0 && !caisse) throw new Error(sansCaisse);
    // A text when a deposit was settled, otherwise a falsy value. With 10,000 and an open till,
    // `regler` writes the ending too and the next line is skipped; with 0, the next line writes
    // the plain step. Running both would record the ending twice.
    const suite = caisse && fin.montant > 0 && (await regler({ ...fin, sessionId: caisse._id }, valideParId));
    if (!suite) await enregistrerEtapeReservation(reservation, etape, parId, { motif });
    // Not awaited: the notification and the closing do not depend on the refresh.
    void relireDonnees();
    notifier(etape === "absente" ? traduire("Client absent") : traduire("Réservation annulée"), {
      detail: joindre(nom, suite),
    });
    onFait();
  };

  const choix = (id: SortAcompte, libelle: string, detail: string) => ({
    id,
    libelle,
    detail: id === regle ? `${detail} ${traduire("(règle de la maison)")}` : detail,
  });
  return (
    <FenetreMotif
      danger
      titre={
        etape === "absente"
          ? traduire("{client} ne s’est pas présenté(e)", { client: nom })
          : traduire("Annuler la réservation de {client}", { client: nom })
      }
      icone={etape === "absente" ? UserX : CalendarX}
      accord={montant > 0 ? "responsable" : undefined}
      montant={montant}
      motifs={MOTIFS[etape]}
      verifier={() => {
        // Stored before any refusal is returned, so each attempt replaces the amount of the
        // previous one.
        accepte.current = montant;
        if (montant > 0 && !caisse) return sansCaisse;
        // Only a refund takes cash out, so only a refund is checked here. The cash check runs when
        // the first one has nothing to object, and `undefined` means no refusal.
        return sort === "rendu" ? (refusAttente() ?? refusEspeces(especes)) : undefined;
      }}
      onValide={terminer}
      onFermer={onFermer}
    >
      {montant > 0 ? (
        <>
          <Encart ton="alerte">
            {traduire("{client} a versé un acompte de {montant}.", {
              client: nom,
              montant: montantDansPhrase(montant),
            })}
          </Encart>
          <GroupeChoix
            libelle={traduire("Acompte")}
            className="grid-cols-1"
            options={[
              choix(
                "conserve",
                traduire("L’acompte est conservé"),
                traduire("Vendu au client : il entre au chiffre d’affaires."),
              ),
              choix(
                "rendu",
                traduire("L’acompte est rendu"),
                traduire("Rendu en espèces depuis votre caisse."),
              ),
            ]}
            valeur={sort}
            onChoisir={setSort}
          />
          <AvisCaisse>{sansCaisse}</AvisCaisse>
        </>
      ) : (
        <Encart ton="info">{traduire("Aucun acompte versé.")}</Encart>
      )}
    </FenetreMotif>
  );
}
