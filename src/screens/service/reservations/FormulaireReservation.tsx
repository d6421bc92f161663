/*
 * Side panel that creates a reservation or edits an existing one. The whole entry lives in one
 * `saisie` object: the controls send partial changes to `changer`, and the cleaned phone, the
 * start, the clashes and the known customer are derived from it at each render. Saving validates
 * first, then asks for a second press if a table is already taken, then writes and hands the
 * result to `onEnregistre`. The smaller components at the end keep no entry of their own; they
 * show the value they are given and report changes upwards.
 */
import { CalendarClock, Minus, Plus } from "lucide-react";
import { type ReactNode, useId, useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, jourHeureFuseau, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { fuseauEtablissement, sommesRondes } from "@/core/settings/reglagesEtablissement";
import { formaterTelephoneClient, nettoyerTelephone } from "@/core/settings/telephones";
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
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { classes } from "@/ui/theme/classes";
import {
  enregistrerReservation,
  type FormulaireSaisi,
  idsFormulaire,
  type ReservationEnregistree,
} from "./enregistrerReservation";

interface Proprietes {
  /** Day that the screen shows. */
  jour: string;
  /** None for a new one. */
  reservation?: VueReservation;
  /**
   * Searched for clashes. It may contain the reservation being edited, whose id is passed along
   * with each search.
   */
  toutes: readonly VueReservation[];
  onFermer: () => void;
  /**
   * Receives the reservation as it was written, and only once the write has succeeded.
   */
  onEnregistre: (enregistree: ReservationEnregistree) => void;
}

/**
 * Builds the first content of the form. A new reservation starts on the day on screen at 20:00,
 * for two people, with no table and no deposit; an existing one is turned back into what the
 * fields can show.
 */
function depart(jour: string, reservation?: VueReservation): FormulaireSaisi {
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
  const { client, debut, couverts, tables, acompte, note = "" } = reservation;
  // Formatted for reading, since the field holds the text as displayed; the form cleans it again
  // before validating or searching.
  const telephone = formaterTelephoneClient(client.telephone ?? "");
  // The stored start is split into day and hour in the establishment's time zone, so a device set
  // to another zone still shows the hour that was agreed.
  const moment = jourHeureFuseau(debut, fuseauEtablissement());
  return { nom: client.nom, telephone, ...moment, couverts, tables, acompte, note };
}

/**
 * A choice of several tables can clash with several parties, so the warning names them all.
 */
const nomsClients = (reservations: readonly VueReservation[]) =>
  reservations.map(({ client }) => client.nom).join(", ");

export function FormulaireReservation({ jour, reservation, toutes, onFermer, onEnregistre }: Proprietes) {
  const donnees = useStore(donneesLocales);
  // The initialiser runs once: a refresh that brings a new `reservation` or `jour` does not
  // overwrite what the user is typing.
  const [saisie, setSaisie] = useState(() => depart(jour, reservation));
  // Drawn once for the life of the form. Pressing save again after a failure sends the same ids,
  // not a new set.
  const [ids] = useState(idsFormulaire);
  const { occupe, erreur, setErreur, confirmer } = useConfirmation();
  /** The clash was shown and is accepted. */
  const [accepte, setAccepte] = useState(false);

  const changer = (changement: Partial<FormulaireSaisi>) => {
    // Merges into the latest entry, so two changes made before a render do not erase one another.
    setSaisie((avant) => ({ ...avant, ...changement }));
    // A change of name, phone, day, hour, tables or deposit clears the refusal on screen. Changing
    // only the note or the party size leaves it, which keeps a clash warning visible as long as
    // its acceptance stands.
    if (!("note" in changement || "couverts" in changement)) setErreur("");
    // An accepted clash holds for one day, hour and set of tables. Changing one of them withdraws
    // it, so a new clash has to be accepted in its turn.
    if ("jour" in changement || "heure" in changement || "tables" in changement) setAccepte(false);
  };

  const { couverts, tables, acompte } = saisie;
  // The entry keeps the text as typed; this cleaned form is for validation and for the customer
  // search.
  const telephone = nettoyerTelephone(saisie.telephone);
  const debut = debutReservation(saisie.jour, saisie.heure);
  // Serves the whole selection as well as one table at a time. Without a usable start there is no
  // hour to compare, so it reports no clash. The edited reservation's id goes along so that it is
  // not held against itself.
  const conflitsDe = (choisies: readonly string[]) =>
    debut ? conflitsReservation(toutes, choisies, debut, reservation?._id) : [];
  const conflits = conflitsDe(tables);
  // Looked up by phone unless the reservation is already tied to a customer. It only changes the
  // help text under the field.
  const connu = reservation?.client.clientId
    ? undefined
    : clientMemeTelephone(comptesClients(donnees), telephone);

  // The order matters: validation comes before the clash question, so nobody is asked to accept a
  // clash on an entry that would be refused anyway.
  const enregistrer = () => {
    // Stops a second press from starting another write while one is running.
    if (occupe) return;
    const refus = verifierReservation({ ...saisie, telephone });
    if (refus) return setErreur(refus);
    // The first press with a clash sets `accepte` and shows the names without saving. A second
    // press finds `accepte` true and goes on to the write. If the hour is changed in between,
    // `changer` resets it and the next clash is shown again.
    if (conflits.length && !accepte) {
      setAccepte(true);
      return setErreur(
        traduire(
          "Table déjà réservée à cette heure : {client}. Enregistrez quand même, ou choisissez une autre table.",
          { client: nomsClients(conflits) },
        ),
      );
    }
    return confirmer(async () => {
      const parId = sessionUtilisateur.getState().utilisateur?._id ?? "";
      // Reads the store when the write starts, not the copy from the render. `reservation` is
      // undefined for a new one, which is how creation and editing are told apart.
      const enregistree = await enregistrerReservation(
        donneesLocales.getState(),
        saisie,
        parId,
        ids,
        reservation,
      );
      // Day and hour come from the saved start and not from the fields, so the message shows what
      // was recorded.
      notifier(reservation ? traduire("Réservation modifiée") : traduire("Réservation enregistrée"), {
        detail: [
          saisie.nom.trim(),
          dateReservation(jourLocal(enregistree.debut)),
          formaterHeure(enregistree.debut),
        ].join(" · "),
      });
      onEnregistre(enregistree);
    });
  };

  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={CalendarClock}
      titre={reservation ? traduire("Modifier la réservation") : traduire("Nouvelle réservation")}
      description={
        reservation?.client.nom ?? traduire("Le nom et l’heure suffisent ; l’acompte garantit la table.")
      }
      retenue={occupe}
      onFermer={onFermer}
      pied={
        <>
          <Refus className="w-full">{erreur}</Refus>
          {!erreur && conflits.length > 0 && (
            <Encart ton="alerte" className="w-full">
              {traduire("Table déjà réservée à cette heure : {client}.", { client: nomsClients(conflits) })}
            </Encart>
          )}
          <Bouton variante="fantome" onClick={onFermer}>
            {traduire("Annuler")}
          </Bouton>
          <Bouton variante="principal" chargement={occupe} onClick={enregistrer} className="grow">
            {accepte && conflits.length > 0 ? traduire("Enregistrer quand même") : traduire("Enregistrer")}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-5">
        <Champ libelle={traduire("Nom du client")}>
          <Saisie
            autoFocus
            value={saisie.nom}
            maxLength={60}
            autoComplete="off"
            placeholder={traduire("Ex. : Mme Ngo Bassa")}
            onChange={({ target }) => changer({ nom: target.value })}
          />
        </Champ>
        <Champ
          libelle={traduire("Téléphone")}
          aide={
            connu
              ? traduire("Client connu : {nom}", { nom: connu.nom })
              : traduire("Confirmation et rappel par WhatsApp.")
          }
        >
          <Saisie
            type="tel"
            inputMode="tel"
            value={saisie.telephone}
            maxLength={20}
            autoComplete="off"
            placeholder={traduire("Ex. : 6 XX XX XX XX")}
            onChange={({ target }) => changer({ telephone: target.value })}
          />
        </Champ>
        <div className="grid grid-cols-2 gap-3">
          <Champ libelle={traduire("Jour")}>
            <Saisie
              type="date"
              value={saisie.jour}
              onChange={({ target }) => changer({ jour: target.value })}
            />
          </Champ>
          <Champ libelle={traduire("Heure")}>
            <Saisie
              type="time"
              step={900}
              value={saisie.heure}
              onChange={({ target }) => changer({ heure: target.value.slice(0, 5) })}
            />
          </Champ>
        </div>
        <Groupe libelle={traduire("Personnes")}>
          <Couverts valeur={couverts} onChange={(nombre) => changer({ couverts: nombre })} />
        </Groupe>
        <ChoixTables
          choisies={tables}
          estPrise={(id) => conflitsDe([id]).length > 0}
          onChange={(choisies) => changer({ tables: choisies })}
        />
        <AcompteDemande valeur={acompte} onChange={(montant) => changer({ acompte: montant })} />
        <Champ libelle={traduire("Note")}>
          <Saisie
            value={saisie.note}
            maxLength={200}
            autoComplete="off"
            placeholder={traduire("Ex. : anniversaire, gâteau à 22 h")}
            onChange={({ target }) => changer({ note: target.value })}
          />
        </Champ>
      </div>
    </Fenetre>
  );
}

interface ProprietesTables {
  choisies: readonly string[];
  /** Whether somebody else has the table at that hour. */
  estPrise: (id: string) => boolean;
  /**
   * Receives the complete new selection, not just the table that was pressed.
   */
  onChange: (choisies: string[]) => void;
}

function ChoixTables({ choisies, estPrise, onChange }: ProprietesTables) {
  // Filtered outside the selector: a filter inside it would return a new array at each call, which
  // the store hook would take for a change.
  const actives = useStore(donneesLocales, ({ tables }) => tables).filter(({ actif }) => actif !== false);
  // Choosing a table is optional, so without an active one the whole group disappears and the form
  // remains usable.
  if (!actives.length) return null;
  return (
    <Groupe
      libelle={traduire("Tables")}
      aide={traduire("Facultatif : la table peut se choisir à l’arrivée.")}
    >
      <div className="flex flex-wrap gap-2">
        {actives.map(({ _id, nom, places }) => {
          const choisie = choisies.includes(_id);
          // A warning, not a lock: a taken table can still be pressed, and the clash is then
          // confirmed on saving. The alert colours apply only while it is not selected, so that a
          // selected table keeps its selected look.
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
              className={classes(
                "choix h-10 min-w-11 px-3",
                prise && !choisie && "border-alerte/50 bg-alerte/10 text-alerte",
              )}
            >
              {nom}
            </button>
          );
        })}
      </div>
    </Groupe>
  );
}

/**
 * Zero and an empty field stand for the same thing, no deposit. A value of 0 is shown as empty so
 * that the placeholder appears, and an empty or unreadable entry comes back as 0: "15000" gives
 * 15000, while "12a" gives NaN and then 0. The quick choices share the same value, so typing one
 * of their amounts makes it the active one.
 */
const AcompteDemande = ({ valeur, onChange }: { valeur: number; onChange: (montant: number) => void }) => (
  <div>
    <Champ
      libelle={traduire("Acompte demandé")}
      aide={traduire(
        "Versé au crédit du client, puis déduit de son addition ; rendu ou conservé s’il annule.",
      )}
    >
      <SaisieMontant
        valeur={valeur ? String(valeur) : ""}
        placeholder={traduire("Aucun")}
        onChange={(saisi) => onChange(Number(saisi) || 0)}
      />
    </Champ>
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
  </div>
);

interface ProprietesGroupe {
  libelle: string;
  aide?: string;
  children: ReactNode;
}

/** Several controls under one caption: a press on it must not press the first of them. */
function Groupe({ libelle, aide, children }: ProprietesGroupe) {
  // Unique to each group, so several groups in one form each point to their own caption.
  const id = useId();
  return (
    <div role="group" aria-labelledby={id}>
      <span id={id} className="intitule">
        {libelle}
      </span>
      {children}
      {aide && <span className="mt-1.5 block text-xs leading-4.5 text-encre-3">{aide}</span>}
    </div>
  );
}

interface ProprietesCouverts {
  valeur: number;
  onChange: (valeur: number) => void;
}

function Couverts({ valeur, onChange }: ProprietesCouverts) {
  // Keeps the number from 1 to `COUVERTS_MAXIMUM` for the buttons and for typing alike. Typed text
  // loses its non-digits first: "4a" gives 4, and an emptied field gives 0, raised to 1. That is
  // why the field selects its content on focus: clearing a 2 would leave 1, and typing 4 after it
  // would read 14, whereas typing over the selection gives 4.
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
