/*
 * Shows the window in which an appointment is booked or changed, and saves it. One form object
 * holds the input; the fields, the no-show warning, the deposit, the time section and the footer
 * total watch the parts of it they need, so they affect one another through the form rather than
 * through props. Availability is worked out again on render from the form and the agenda's
 * appointments. On saving, the appointment is written first, then announced, then its day is
 * shown. After that the window closes, or gives way to the payment window when a deposit order was
 * created.
 */
import { CalendarPlus, CalendarSearch } from "lucide-react";
import { useMemo, useState } from "react";
import { useStore } from "zustand";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { libelleDuree } from "@/core/settings/fuseaux";
import { plusPetitBillet, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { ChampsContact } from "@/dialogs/customers/ChampsClient";
import { CRENEAUX_HORAIRES } from "@/domain/bookings/creneauxRdv";
import { dureePrestations, historiqueClientRendezVous, vueRendezVous } from "@/domain/bookings/rendezVous";
import {
  disponibilites,
  partTotal,
  prochainCreneau,
  type RendezVousSaisi,
  rendezVousSaisi,
  totalPrestations,
  verifierRendezVous,
} from "@/domain/bookings/rendezVousSaisi";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { ChoixPrestations } from "./ChoixPrestations";
import { annoncer, enregistrerRendezVous, journeeLibre } from "./enregistrerRendezVous";
import type { Montrer, PlaceAgenda, SuiteAgenda } from "./fenetres";
import { useAgenda } from "./useAgenda";

/**
 * `rdvId` decides the mode: with it the window edits that appointment, without it `place` supplies
 * the starting day and, if given, the time and person.
 */
interface Proprietes extends SuiteAgenda {
  rdvId?: string;
  place: PlaceAgenda;
  montrer?: Montrer;
}

/** Who is free at the time that the form says. */
function useDisponibilites(de: Formulaire<RendezVousSaisi>, rdvId: string | undefined) {
  const { fuseau } = useReglagesCourants();
  const { tous, personnes } = useAgenda();
  // The watched fields are the ones that bear on availability; name, phone, note and deposit are
  // left out. These are hook calls inside an object literal, so they have to run on each render in
  // the same order: none may be made conditional.
  const saisi = {
    jour: useValeurs(de, ({ jour }) => jour),
    heure: useValeurs(de, ({ heure }) => heure),
    prestations: useValeurs(de, ({ prestations }) => prestations),
    ressourceId: useValeurs(de, ({ ressourceId }) => ressourceId),
    posteId: useValeurs(de, ({ posteId }) => posteId),
  };
  // The appointment being edited is left out of the day's occupations, otherwise it would be
  // reported as overlapping itself as soon as the window opens. For a new one `rdvId` is undefined
  // and nothing is left out.
  const journee = journeeLibre(tous, personnes, { jour: saisi.jour, sauf: rdvId }, fuseau);
  // The selection and the day are handed back along with the result, because `Moment` needs the
  // same two values again to look for the next free slot.
  return { saisi, journee, ...disponibilites(saisi, journee) };
}

/** Books an appointment, or moves one. */
export function FenetreSaisieRendezVous({ rdvId, place, montrer, onFermer, ouvrir }: Proprietes) {
  const { fuseau } = useReglagesCourants();
  const { personnes, postes } = useAgenda();
  /** As it was when the form opened: what another device says meanwhile is left as it is. */
  const [rdv] = useState(() =>
    rdvId ? indexerParId(vueRendezVous(donneesLocales.getState())).get(rdvId) : undefined,
  );
  // People and stations go into the starting values as one list, since `place.ressourceId` is a
  // bare id that doesn't say which of the two kinds it belongs to.
  const formulaire = useFormulaire<RendezVousSaisi>({
    depart: () =>
      rendezVousSaisi(rdv, place, {
        fuseau,
        maintenant: maintenantServeur(),
        ressources: [...personnes, ...postes],
      }),
    verifier: verifierRendezVous,
    // `cle` identifies this save: a new appointment gets the id `rdv:` followed by the key, which
    // is how the payment window can be pointed at it below. If the write throws, for instance
    // because the status changed meanwhile, nothing after it runs and the window isn't closed from
    // here.
    enregistrer: async (saisi, cle) => {
      const { champs, commandeId } = await enregistrerRendezVous(saisi, cle, rdv);
      annoncer(champs, !!rdv);
      // The day is taken from the start that was written, so the agenda behind moves to where the
      // appointment ended up.
      montrer?.(jourLocal(champs.debut));
      // There is no order after an edit, nor after a creation for which none was returned; the
      // work is then done. Otherwise the payment of the deposit follows.
      if (!commandeId) return onFermer();
      // The next window receives an id and an amount, not the appointment itself, so the local
      // data is read again, and awaited, before that window opens.
      await relireDonnees();
      // The id must be built exactly as `enregistrerRendezVous` builds it. The amount travels here
      // because the creation was told merely whether a deposit is wanted, not how much.
      ouvrir({ genre: "encaissement", rdvId: `rdv:${cle}`, acompte: saisi.acompte });
    },
  });
  // Two parts depend on the opening snapshot. Once an order is attached to the appointment, the
  // choice of services gives way to a notice, so the services can't drift from what is being sold.
  // The deposit is offered for a new appointment alone, since saving an edit creates no order.
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={CalendarPlus}
      titre={rdv ? traduire("Modifier le rendez-vous") : traduire("Nouveau rendez-vous")}
      onFermer={onFermer}
      pied={
        <>
          <Resume de={formulaire} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} />
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <div className="deux-champs">
          <ChampsContact
            de={formulaire}
            autoFocus={!rdv}
            libelleNom={traduire("Client")}
            aideTelephone={traduire("Pour la confirmation et le rappel par WhatsApp.")}
          />
        </div>
        {rdv?.commandeId ? (
          <Encart ton="info">
            {traduire("Un acompte a ouvert la vente de ces prestations : elles ne se modifient plus ici.")}
          </Encart>
        ) : (
          <ChampDe groupe de={formulaire} nom="prestations" libelle={traduire("Prestations")}>
            {(champ) => <ChoixPrestations {...champ} />}
          </ChampDe>
        )}
        <Absences de={formulaire} rdvId={rdvId} />
        {!rdv && <Acompte de={formulaire} />}
        <Moment de={formulaire} rdvId={rdvId} />
        <ChampDe de={formulaire} nom="note" libelle={traduire("Note")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={200}
              placeholder={traduire("Ex. : mèches apportées par la cliente")}
            />
          )}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}

/** Who already stood this house up is asked for a deposit. */
function Absences({ de, rdvId }: { de: Formulaire<RendezVousSaisi>; rdvId: string | undefined }) {
  // Trimmed, so that a name made of spaces counts as no name in the test below.
  const nom = useValeurs(de, (saisi) => saisi.nom.trim());
  const telephone = useValeurs(de, (saisi) => saisi.telephone);
  const tous = useStore(donneesLocales, vueRendezVous);
  const absences = useMemo(() => {
    // Narrowed to missed appointments before the client is matched. The one being edited is
    // skipped, so it can't count against its own client.
    const passes = tous.filter(({ _id, statut }) => statut === "absent" && _id !== rdvId);
    // The name is required for a search: with a phone number alone the count stays 0 and no
    // warning appears. The phone is passed along to help tell clients apart.
    return nom ? historiqueClientRendezVous(passes, { nom, telephone }).length : 0;
  }, [tous, rdvId, nom, telephone]);
  if (!absences) return null;
  return (
    <Encart ton="alerte">
      {traduire("{nom} ne s’est pas présenté(e) {n} fois : demandez un acompte.", { nom, n: absences })}
    </Encart>
  );
}

/**
 * Offers a free amount with shortcuts beside it. The 30 % and 50 % shares are worked out by
 * `partTotal` with the house's smallest note as the step, while the full amount is the exact
 * total, unrounded. The shortcuts follow the chosen services, because the total is watched.
 */
function Acompte({ de }: { de: Formulaire<RendezVousSaisi> }) {
  const total = useValeurs(de, ({ prestations }) => totalPrestations(prestations));
  const pas = plusPetitBillet();
  // With no services, or services that come to 0, there is nothing to take a share of, so the
  // field isn't drawn.
  if (!total) return null;
  return (
    <ChampDe
      groupe
      de={de}
      nom="acompte"
      libelle={traduire("Acompte demandé")}
      aide={traduire("Facultatif : encaissé tout de suite, déduit à l’arrivée.")}
    >
      {({ valeur, onChange }) => (
        <div className="flex flex-wrap items-center gap-2">
          <SaisieSomme
            valeur={valeur}
            onChange={onChange}
            aria-label={traduire("Acompte demandé")}
            className="w-40"
          />
          <ChoixRapides
            actif={valeur}
            onChoisir={onChange}
            options={[
              { libelle: traduire("Aucun"), valeur: 0 },
              { libelle: "30 %", valeur: partTotal(total, 30, pas) },
              { libelle: "50 %", valeur: partTotal(total, 50, pas) },
              { libelle: traduire("Totalité"), valeur: total },
            ]}
          />
        </div>
      )}
    </ChampDe>
  );
}

/** Day, time, person and station: each says what the others leave free. */
function Moment({ de, rdvId }: { de: Formulaire<RendezVousSaisi>; rdvId: string | undefined }) {
  const { personnes, postes, nomRessource } = useAgenda();
  const { saisi, journee, libres, ressourceId, chevauches } = useDisponibilites(de, rdvId);
  const { prestations, heure } = saisi;
  // A name is suggested just when no person was picked: the first of those free. If nobody is free
  // the list is empty, and the option falls back to its plain wording.
  const libre = saisi.ressourceId ? undefined : nomRessource(libres[0]);
  // An appointment may start at a time outside the proposed ones. That time is put at the head of
  // the list, as without an option of its own the select couldn't show the form's real value.
  const heures = CRENEAUX_HORAIRES.includes(heure) ? CRENEAUX_HORAIRES : [heure, ...CRENEAUX_HORAIRES];

  // Searches from the current selection and writes the slot found into the form in one change.
  // When there is none, the form keeps its values and the user is told to try another day.
  const proposer = () => {
    const creneau = prochainCreneau(saisi, journee, horodatage());
    if (creneau) de.changer(creneau);
    else
      notifier(traduire("Aucun créneau libre ce jour-là"), {
        ton: "erreur",
        detail: traduire("Essayez un autre jour."),
      });
  };
  // An overlap with the same person reads as time and client, such as "14:00 Awa". Otherwise the
  // clash comes from the station, whose name is added in brackets. The test on `autre` matters:
  // two appointments without a person would compare as equal, and the station would go
  // unmentioned.
  const chevauchement = ({ debut, client, ressourceId: autre, posteId }: (typeof chevauches)[number]) =>
    `${formaterHeure(debut)} ${client.nom}${autre && autre === ressourceId ? "" : ` (${nomRessource(posteId)})`}`;
  // An emptied date is ignored, so the form keeps its last valid day. The station field exists
  // just for houses that have stations, and the overlap warning waits until a service is chosen,
  // as there is no duration to compare before that.
  return (
    <>
      <div className="grid grid-cols-2 gap-x-4 gap-y-4 sm:grid-cols-[9.75rem_6.5rem_1fr] sm:items-end">
        <ChampDe de={de} nom="jour" libelle={traduire("Jour")}>
          {({ valeur, onChange }) => (
            <SaisieJour valeur={valeur} onChange={(jour) => jour && onChange(jour)} />
          )}
        </ChampDe>
        <ChampDe de={de} nom="heure" libelle={traduire("Heure")}>
          {(champ) => (
            <SaisieListe {...champ}>
              {heures.map((une) => (
                <option key={une}>{une}</option>
              ))}
            </SaisieListe>
          )}
        </ChampDe>
        <Bouton
          icone={CalendarSearch}
          disabled={!prestations.length}
          onClick={proposer}
          className="max-sm:col-span-2"
        >
          {traduire("Prochain créneau libre")}
        </Bouton>
      </div>
      <div className={classes("grid gap-4", postes.length > 0 && "sm:grid-cols-[5fr_3fr]")}>
        <ChampDe de={de} nom="ressourceId" libelle={traduire("Avec")}>
          {(champ) => (
            <SaisieListe {...champ}>
              <option value="">
                {libre
                  ? traduire("Sans préférence (libre : {nom})", { nom: libre })
                  : traduire("Sans préférence")}
              </option>
              {personnes.map(({ _id, nom }) => (
                <option key={_id} value={_id}>
                  {joindre(nom, !libres.includes(_id) && traduire("occupée¦personne"))}
                </option>
              ))}
            </SaisieListe>
          )}
        </ChampDe>
        {postes.length > 0 && (
          <ChampDe de={de} nom="posteId" libelle={traduire("Poste¦agenda")}>
            {(champ) => (
              <SaisieListe {...champ}>
                <option value="">{traduire("Aucun")}</option>
                {postes.map(({ _id, nom }) => (
                  <option key={_id} value={_id}>
                    {nom}
                  </option>
                ))}
              </SaisieListe>
            )}
          </ChampDe>
        )}
      </div>
      {prestations.length > 0 && chevauches.length > 0 && (
        <Encart ton="alerte">
          {traduire("Chevauche : {liste}.", { liste: chevauches.map(chevauchement).join(", ") })}
        </Encart>
      )}
    </>
  );
}

/** What is chosen comes to. */
function Resume({ de }: { de: Formulaire<RendezVousSaisi> }) {
  const prestations = useValeurs(de, (saisi) => saisi.prestations);
  // The paragraph stays in place when nothing is chosen; its minimum height on small screens keeps
  // the footer from jumping once the first service is picked.
  return (
    <p className="chiffres mr-auto text-petit text-encre-2 max-sm:min-h-5 max-sm:w-full">
      {prestations.length > 0 &&
        joindre(libelleDuree(dureePrestations(prestations)), formaterMontant(totalPrestations(prestations)))}
    </p>
  );
}
