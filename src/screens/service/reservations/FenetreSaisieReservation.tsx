/*
 * Enters a new reservation or changes an existing one. One form object owns the values: it is
 * filled by depart, checked by verifierReservation and edited through the fields. The start that
 * the day and hour give is compared with the other reservations, both to mark each taken table and
 * to word a warning for the chosen ones. Saving waits for the write, notifies, then hands the
 * result to the parent, which has to close the window, as nothing here does so after a save.
 */
import { CalendarClock, Minus, Plus, TriangleAlert } from "lucide-react";
import { useStore } from "zustand";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { jourHeureFuseau } from "@/core/settings/fuseaux";
import {
  fuseauEtablissement,
  sommesRondes,
  useReglagesCourants,
} from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import {
  COUVERTS_MAXIMUM,
  conflitsReservation,
  dateReservation,
  debutReservation,
  type VueReservation,
  verifierReservation,
} from "@/domain/bookings/reservationsTables";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientMemeTelephone } from "@/domain/customers/ficheClient";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { Saisie, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieHeure, SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import {
  enregistrerReservation,
  type FormulaireSaisi,
  type ReservationEnregistree,
} from "./enregistrerReservation";

interface Proprietes {
  /** Day that the screen shows. */
  jour: Jour;
  /** None for a new one. */
  reservation?: VueReservation;
  /**
   * The whole list and not just the day's, because the day can be changed in the form and
   * conflicts are then looked for on the new one.
   */
  toutes: readonly VueReservation[];
  onFermer: () => void;
  onEnregistre: (enregistree: ReservationEnregistree) => void;
}

/**
 * Starting values of the form. A new reservation takes the day on display, no table and a deposit
 * of 0, which means none; an existing one gives back its own values.
 */
function depart(jour: Jour, reservation?: VueReservation): FormulaireSaisi {
  if (!reservation)
    return {
      nom: "",
      telephone: "",
      jour,
      heure: "20:00",
      couverts: 2,
      tables: [],
      acompte: 0,
      note: "",
    };
  // The note and the telephone may be missing, but the text fields edit strings, hence the empty
  // defaults.
  const { client, debut, couverts, tables, acompte, note = "" } = reservation;
  // Gives the day and hour in the establishment's time zone. It has to be the zone used to compute
  // the start again on saving: read an hour off, a booking at 20:00 would move to 19:00 or 21:00
  // without anyone touching it.
  const moment = jourHeureFuseau(debut, fuseauEtablissement());
  return { nom: client.nom, telephone: client.telephone ?? "", ...moment, couverts, tables, acompte, note };
}

/**
 * Two reservations give their names separated by a comma, and no reservation gives an empty text,
 * which the callers take for a free table.
 */
const nomsClients = (reservations: readonly VueReservation[]) =>
  reservations.map(({ client }) => client.nom).join(", ");

export function FenetreSaisieReservation({ jour, reservation, toutes, onFermer, onEnregistre }: Proprietes) {
  const { fuseau } = useReglagesCourants();
  // Names whoever has one of these tables at that start. The id of the reservation being edited
  // goes along so that its own booking can be told from the others. While the day and hour give no
  // start, nothing is looked up and no table counts as taken.
  const occupants = (debut: string | undefined, tables: readonly string[]) =>
    debut ? nomsClients(conflitsReservation(toutes, tables, debut, reservation?._id)) : "";
  const formulaire = useFormulaire<FormulaireSaisi>({
    depart: () => depart(jour, reservation),
    verifier: verifierReservation,
    // Computes the start from the values it is given, since the one further down is itself read
    // from the form being built here. All the chosen tables are looked up together, so one message
    // names every client concerned.
    avertir: (saisie) => {
      const client = occupants(debutReservation(saisie.jour, saisie.heure, fuseau), saisie.tables);
      return { tables: client && traduire("Table déjà réservée à cette heure : {client}.", { client }) };
    },
    enregistrer: async (saisie, cle) => {
      const parId = auteurCourant();
      // Read at the moment of saving rather than at render, because the data may have changed
      // while the form was open.
      const donnees = donneesLocales.getState();
      const enregistree = await enregistrerReservation(donnees, saisie, { parId, cle }, reservation);
      // Reached only when the write succeeds: if it fails, there is no notice and the parent is
      // not called, so it keeps the form open. The date and hour announced come from the saved
      // reservation, not from the fields.
      notifier(reservation ? traduire("Réservation modifiée") : traduire("Réservation enregistrée"), {
        detail: joindre(
          saisie.nom.trim(),
          dateReservation(jourLocal(enregistree.debut)),
          formaterHeure(enregistree.debut),
        ),
      });
      onEnregistre(enregistree);
    },
  });
  // Follows the day and hour as they are typed, so the marks on the table buttons change with
  // them.
  const debut = useValeurs(formulaire, (saisie) => debutReservation(saisie.jour, saisie.heure, fuseau));

  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={CalendarClock}
      titre={reservation ? traduire("Modifier la réservation") : traduire("Nouvelle réservation")}
      description={
        reservation?.client.nom ?? traduire("Le nom et l’heure suffisent ; l’acompte garantit la table.")
      }
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire}>
        <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom du client")}>
          {(champ) => (
            <SaisieTexte {...champ} autoFocus maxLength={60} placeholder={traduire("Ex. : Mme Ngo Bassa")} />
          )}
        </ChampDe>
        <TelephoneClient de={formulaire} rattache={!!reservation?.client.clientId} />
        <div className="deux-champs">
          <ChampDe de={formulaire} nom="jour" libelle={traduire("Jour")}>
            {(champ) => <SaisieJour {...champ} />}
          </ChampDe>
          <ChampDe de={formulaire} nom="heure" libelle={traduire("Heure")}>
            {(champ) => <SaisieHeure {...champ} />}
          </ChampDe>
        </div>
        <ChampDe groupe de={formulaire} nom="couverts" libelle={traduire("Personnes")}>
          {(champ) => <Couverts {...champ} />}
        </ChampDe>
        <ChampDe
          groupe
          de={formulaire}
          nom="tables"
          libelle={traduire("Tables")}
          aide={traduire("Facultatif : la table peut se choisir à l’arrivée.")}
        >
          {(champ) => <ChoixTables {...champ} estPrise={(id) => occupants(debut, [id]) !== ""} />}
        </ChampDe>
        <ChampDe
          groupe
          de={formulaire}
          nom="acompte"
          libelle={traduire("Acompte demandé")}
          aide={traduire(
            "Versé au crédit du client, puis déduit de son addition ; rendu ou conservé s’il annule.",
          )}
        >
          {(champ) => <AcompteDemande {...champ} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="note" libelle={traduire("Note")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={200}
              placeholder={traduire("Ex. : anniversaire, gâteau à 22 h")}
            />
          )}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesTelephone {
  de: Formulaire<FormulaireSaisi>;
  /** The reservation already belongs to a client's account. */
  rattache: boolean;
}

function TelephoneClient({ de, rattache }: ProprietesTelephone) {
  // The store compares results by identity, so comptesClients should return the same object for
  // the same data; a new one each time would render this field again at every change of the store.
  const comptes = useStore(donneesLocales, comptesClients);
  const telephone = useValeurs(de, (saisie) => saisie.telephone);
  // The known client is only looked up for a reservation that has no account yet; with one, the
  // help text stays the general one.
  const connu = rattache ? undefined : clientMemeTelephone(comptes, telephone);
  return (
    <ChampDe
      de={de}
      nom="telephone"
      libelle={traduire("Téléphone")}
      aide={
        connu
          ? traduire("Client connu : {nom}", { nom: connu.nom })
          : traduire("Confirmation et rappel par WhatsApp.")
      }
    >
      {(champ) => <SaisieTelephone {...champ} />}
    </ChampDe>
  );
}

interface ProprietesTables {
  valeur: readonly string[];
  /** Whether somebody else has the table at that hour. */
  estPrise: (id: string) => boolean;
  /**
   * Receives the whole new selection: with A and B chosen, a click on A gives B alone, and a click
   * on C gives A, B and C.
   */
  onChange: (choisies: string[]) => void;
}

function ChoixTables({ valeur: choisies, estPrise, onChange }: ProprietesTables) {
  // The filter stays outside the selector, which would otherwise return a new array at each call
  // and look like a change to the store. A table without the field counts as active; only an
  // explicit false hides it.
  const actives = useStore(donneesLocales, ({ tables }) => tables).filter(({ actif }) => actif !== false);
  if (!actives.length) return <p className="text-petit text-encre-3">{traduire("Aucune table")}</p>;
  return (
    <div className="flex flex-wrap gap-2">
      {actives.map(({ _id, nom, places }) => {
        const choisie = choisies.includes(_id);
        // Asked for this table alone, so each button carries its own mark. The mark informs and
        // does not block: a taken table can still be clicked.
        const prise = estPrise(_id);
        return (
          <button
            key={_id}
            type="button"
            aria-pressed={choisie}
            title={
              prise
                ? traduire("Déjà réservée à cette heure")
                : traduirePluriel(places, "{n} place", "{n} places")
            }
            onClick={() => onChange(choisie ? choisies.filter((id) => id !== _id) : [...choisies, _id])}
            className="choix flex min-h-10 min-w-11 items-center justify-center gap-1.5 px-3"
          >
            {nom}
            {prise && (
              <span className="flex items-center gap-1 text-xs font-normal text-alerte">
                <TriangleAlert className="size-3.5" />
                {traduire("déjà prise")}
              </span>
            )}
          </button>
        );
      })}
    </div>
  );
}

interface ProprietesNombre {
  valeur: number;
  onChange: (valeur: number) => void;
}

/**
 * The field and the quick amounts write the same value, so a click on an amount fills the field,
 * and a typed sum that equals an option is passed as the active one. Choosing none sets 0.
 */
const AcompteDemande = ({ valeur, onChange }: ProprietesNombre) => (
  <>
    <SaisieSomme
      aria-label={traduire("Acompte demandé")}
      placeholder={traduire("Aucun")}
      valeur={valeur}
      onChange={onChange}
    />
    <ChoixRapides
      options={[
        { libelle: traduire("Aucun"), valeur: 0 },
        ...sommesRondes(10_000, 20_000, 50_000).map((montant) => ({
          libelle: formaterMontant(montant),
          valeur: montant,
        })),
      ]}
      actif={valeur}
      onChoisir={onChange}
      className="mt-2"
    />
  </>
);

function Couverts({ valeur, onChange }: ProprietesNombre) {
  // Every change passes through here, from the buttons or the keyboard, and stays between 1 and
  // the maximum. The field keeps digits only, so "12a" gives 12, while an emptied field gives 0
  // and comes back as 1. That is why focus selects the content: with 2 on display, typing 4
  // replaces it instead of making 24.
  const choisir = (nombre: number) => onChange(Math.min(COUVERTS_MAXIMUM, Math.max(1, nombre)));
  return (
    <div className="flex items-center gap-2">
      <BoutonIcone
        icone={Minus}
        variante="secondaire"
        libelle={traduire("Une personne de moins")}
        disabled={valeur <= 1}
        onClick={() => choisir(valeur - 1)}
      />
      <Saisie
        inputMode="numeric"
        aria-label={traduire("Personnes")}
        value={valeur}
        autoComplete="off"
        onFocus={({ target }) => target.select()}
        onChange={({ target }) => choisir(Number(target.value.replace(/\D/g, "")))}
        className="chiffres w-18 text-center text-base font-semibold"
      />
      <BoutonIcone
        icone={Plus}
        variante="secondaire"
        libelle={traduire("Une personne de plus")}
        disabled={valeur >= COUVERTS_MAXIMUM}
        onClick={() => choisir(valeur + 1)}
      />
    </div>
  );
}
