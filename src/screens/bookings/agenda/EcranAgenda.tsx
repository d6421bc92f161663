/*
 * Shows one day's appointments in a grid and, when that day is today, the queue of clients without
 * an appointment. The chosen day and the open window are the two states that drive the screen: the
 * day filters what useAgenda supplies, and the window is a plain description that FenetreOuverte
 * renders from the FENETRES table. Grid, queue and page actions open windows by setting that
 * description, and some windows receive setJour so that they can change the day displayed. If
 * there are no people to book with, an invitation to set up the agenda replaces everything.
 */
import { CalendarPlus, CalendarRange, UserPlus } from "lucide-react";
import { useMemo, useState } from "react";
import { useDroit } from "@/core/access/session";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import type { Jour } from "@/core/data/documents/formes";
import { sommeChamp } from "@/core/data/listes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { rendezVousActif } from "@/domain/bookings/creneauxRdv";
import { attendEncore, fileAttenteEnCours } from "@/domain/bookings/fileAttente";
import { dateReservation } from "@/domain/bookings/reservationsTables";
import type { ActionMenu } from "@/ui/blocks/ActionsPage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChoixDate } from "@/ui/forms/ChoixDate";
import { FileAttente } from "./FileAttente";
import { FENETRES, type FenetreAgenda, type PlaceAgenda } from "./fenetres";
import { GrilleAgenda } from "./GrilleAgenda";
import { useAgenda } from "./useAgenda";

/** The appointments of a day, by person, and on today those who wait without one. */
export function EcranAgenda() {
  const { donnees, tous, personnes } = useAgenda();
  const { fuseau } = useReglagesCourants();
  // Today's date, the queue and the time given to the grid all derive from this value.
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourLocal(maintenant);
  // The initial value counts for the first render; afterwards the day changes through setJour,
  // from the date picker or from a window that received it as montrer.
  const [jour, setJour] = useState(aujourdhui);
  // Holds one window at a time, undefined when none is open. A window that calls ouvrir with
  // another description is therefore replaced, not covered.
  const [fenetre, ouvrir] = useState<FenetreAgenda>();
  /** A phone shows one of them at a time. */
  const [surFile, setSurFile] = useState(false);
  const gere = useDroit("agenda.gerer");
  // The day runs from midnight to the next midnight in the establishment's time zone, end
  // excluded. At UTC+1, 10 March goes from 9 March 23:00 UTC to 10 March 23:00 UTC, and an
  // appointment starting exactly at that end belongs to 11 March. Taking the midnight of the next
  // day, instead of adding 24 hours, keeps days of 23 or 25 hours right when clocks change.
  const duJour = useMemo(() => {
    const minuit = (un: Jour) => heureLocaleVersIso(un, "00:00", fuseau);
    const [debut, fin] = [minuit(jour), minuit(decalerJour(jour))];
    return tous.filter((rdv) => rdv.debut >= debut && rdv.debut < fin);
  }, [tous, jour, fuseau]);
  // Cancelled appointments leave the grid but are still counted in the subtitle: with 8 in the day
  // and 2 cancelled, montres has 6 and annules is 2.
  const montres = useMemo(() => duJour.filter(({ statut }) => statut !== "annule"), [duJour]);
  // The number and the planned amount in the subtitle come from this narrower list, while the grid
  // receives all of montres, so the two can differ.
  const actifs = montres.filter(rendezVousActif);
  const annules = duJour.length - montres.length;
  const reserver = (place: PlaceAgenda) => ouvrir({ genre: "saisie", place, montrer: setJour });

  // On another day the list is empty, which also removes the tabs and lets a phone show the grid
  // even if surFile is still true.
  const file =
    jour === aujourdhui ? fileAttenteEnCours(donnees).filter((un) => attendEncore(un, maintenant)) : [];

  const actions: ActionMenu[] = [
    { libelle: traduire("Nouveau rendez-vous"), icone: CalendarPlus, agir: () => reserver({ jour }) },
  ];
  // Placed first in the menu, and offered for today alone because the client is already there.
  if (jour === aujourdhui)
    actions.unshift({
      libelle: traduire("Sans rendez-vous"),
      icone: UserPlus,
      agir: () => ouvrir({ genre: "inscription" }),
    });

  // Must stay below the hooks above: React needs them called in the same order on each render,
  // even when this screen has nobody to show.
  if (!personnes.length) return <SansPersonne />;
  return (
    <CadreEcran
      titre={traduire("Agenda")}
      sousTitre={joindre(
        dateReservation(jour),
        traduire("{n} rendez-vous", { n: actifs.length }),
        traduire("{montant} prévus", { montant: formaterMontant(sommeChamp(actifs, "total")) }),
        annules > 0 && traduirePluriel(annules, "{n} annulé", "{n} annulés"),
      )}
      choix={<ChoixDate pas="jour" valeur={jour} actuelle={aujourdhui} onChange={setJour} />}
      gestes={gere ? actions : undefined}
    >
      {file.length > 0 && (
        <>
          <Onglets
            libelle={traduire("Agenda")}
            valeur={surFile ? "file" : "planning"}
            onChange={(vue) => setSurFile(vue === "file")}
            options={[
              { id: "planning", libelle: traduire("Planning") },
              { id: "file", libelle: traduire("File d’attente"), compte: file.length },
            ]}
            className="sm:hidden"
          />
          <div className={surFile ? undefined : "max-sm:hidden"}>
            <FileAttente file={file} ouvrir={ouvrir} />
          </div>
        </>
      )}
      <div className={file.length > 0 && surFile ? "max-sm:hidden" : undefined}>
        <GrilleAgenda
          jour={jour}
          rendezVous={montres}
          personnes={personnes}
          maintenant={jour === aujourdhui ? maintenant : undefined}
          onPlace={reserver}
          onRendezVous={(rdvId) => ouvrir({ genre: "rendezVous", rdvId, montrer: setJour })}
        />
      </div>
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} />
    </CadreEcran>
  );
}

/**
 * Explains how to prepare the agenda, naming the role with the word of the establishment's sector.
 * The button to the settings appears for those with the admin right; others see the text without
 * it.
 */
function SansPersonne() {
  const { secteur } = useReglagesCourants();
  const admin = useDroit("admin");
  return (
    <CadreEcran titre={traduire("Agenda")}>
      <CadreCarte>
        <EtatVide
          icone={CalendarRange}
          titre={traduire("Préparez votre agenda")}
          description={traduire(
            "Ajoutez les personnes qui reçoivent les clients ({role}) dans Gestion › Agenda, puis donnez une durée à vos prestations.",
            { role: vocabulaireSecteur(secteur).serveur.toLowerCase() },
          )}
          action={
            admin && (
              <LienBouton to="/admin?onglet=agenda" variante="principal">
                {traduire("Préparer l’agenda")}
              </LienBouton>
            )
          }
        />
      </CadreCarte>
    </CadreEcran>
  );
}
