/*
 * Feeds the grid components with four schedules: staff by weekday, rooms by night, a dense day of
 * appointments, and a month of events. Rows (Piste) and steps (Pas) are built once at module
 * level, and a cell function computes what stands where they cross. Bars name their row through
 * piste, which must equal that row's id, and give debut and fin as positions along the steps, not
 * as times. Clicks on cells, bars and days go to noter, which writes what it received into the
 * status line; month events raise a notification instead.
 */
import { useState } from "react";
import { notifier } from "@/core/device/notifications";
import { heureMinutes } from "@/core/settings/fuseaux";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { type Barre, type Case, Grille, type Pas, type Piste } from "@/ui/grid/Grille";
import { type EvenementMois, GrilleMois } from "@/ui/grid/GrilleMois";
import { quartsHeure, rangQuart } from "@/ui/grid/heures";
import { Groupe } from "./Groupe";

const VERT = "bg-succes/15 text-succes ring-1 ring-succes/30 ring-inset";
const LAITON = "bg-laiton/15 text-laiton ring-1 ring-laiton/40 ring-inset";

const NOMS = ["Awa Mbarga", "Joël Etoundi", "Mireille Ngo", "Idriss Bello", "Carine Fotso", "Paul Abena"];
const SEMAINE = ["lun. 8", "mar. 9", "mer. 10", "jeu. 11", "ven. 12", "sam. 13", "dim. 14"];
/**
 * The empty entry stands for no shift, which creneau displays as "+".
 */
const HORAIRES = ["08:00 – 16:00", "", "16:00 – 00:00"];

/**
 * The name is also the id, so names must stay unique. Even positions are labelled Caisse, odd ones
 * Serveur.
 */
const employes: Piste[] = NOMS.map((nom, n) => ({
  id: nom,
  nom,
  titre: (
    <>
      <span className="block truncate font-medium">{nom}</span>
      <span className="block truncate text-xs text-encre-3">{n % 2 ? "Serveur" : "Caisse"}</span>
    </>
  ),
  total: "40 h",
}));
/**
 * Index 4, "ven. 12", is marked as the current day.
 */
const joursSemaine: Pas[] = SEMAINE.map((titre, n) => ({ id: titre, titre, actuel: n === 4, total: 4 }));
/**
 * Picks a shift from text lengths, which varies the cells yet gives the same result on each
 * render. "Awa Mbarga" (10) with "lun. 8" (6) makes 16, and 16 % 3 = 1 selects the empty entry,
 * shown as "+"; with "mer. 10" the sum is 17 and selects the third entry. One cell, the last
 * employee on the first day, is inactive.
 */
const creneau = (employe: Piste, jour: Pas): Case => ({
  nom: `${employe.nom}, ${jour.id}`,
  contenu: (
    <span className="chiffres block px-1 text-center text-xs text-encre-2">
      {HORAIRES[(employe.nom.length + jour.id.length) % 3] || "+"}
    </span>
  ),
  inactive: employe.id === NOMS[5] && jour.id === SEMAINE[0],
});

const chambres: Piste[] = ["101", "102", "103", "Suite Wouri"].map((id) => ({
  id,
  nom: `Chambre ${id}`,
  titre: id,
}));
/**
 * Fourteen nights, "11" to "24". The ids are strings because nuit compares them with "11", the one
 * night it makes inactive.
 */
const nuits: Pas[] = Array.from({ length: 14 }, (_, n) => ({
  id: `${n + 11}`,
  titre: n + 11,
  actuel: n === 1,
}));
const nuit = (chambre: Piste, { id }: Pas): Case => ({
  nom: `Réserver ${chambre.id} le ${id}`,
  inactive: id === "11",
});
/**
 * On 101 the stays leave a gap between 3 and 4. On 103 they overlap from 5 to 6, which shows how
 * the grid treats two bars on the same row. Rooms 102 and Suite Wouri have none.
 */
const sejours: Barre[] = [
  {
    id: "HB-1",
    piste: "101",
    debut: 0,
    fin: 3,
    nom: "HB-1 Mme Ngo Bassa",
    contenu: "Mme Ngo Bassa",
    className: VERT,
  },
  {
    id: "HB-2",
    piste: "101",
    debut: 4,
    fin: 9,
    nom: "HB-2 M. Tchana",
    contenu: "M. Tchana",
    className: LAITON,
  },
  {
    id: "HB-3",
    piste: "103",
    debut: 2,
    fin: 6,
    nom: "HB-3 M. Diallo",
    contenu: "M. Diallo",
    className: LAITON,
  },
  { id: "HB-4", piste: "103", debut: 5, fin: 8, nom: "HB-4 Mme Sow", contenu: "Mme Sow", className: VERT },
];

/**
 * Minutes since midnight, 420 for 07:00. The steps and every rangQuart call must use this same
 * origin, or bars would shift against the time scale.
 */
const OUVERTURE = 7 * 60;
const quarts = quartsHeure(OUVERTURE, 21 * 60);
/**
 * Ten people from six names: the index wraps around and the second round gets a suffix, so 6 gives
 * "Awa Mbarga 2". The ids "0" to "9" are those that the appointments target with n % 10, 40 for
 * each.
 */
const coiffeurs: Piste[] = Array.from({ length: 10 }, (_, n) => {
  const nom = `${NOMS[n % NOMS.length]}${n < NOMS.length ? "" : " 2"}`;
  return {
    id: `${n}`,
    nom: `Agenda de ${nom}`,
    titre: (
      <span className="flex items-center gap-2">
        <AvatarTeinte nom={nom} taille="sm" />
        <span className="min-w-0">
          <span className="block truncate font-medium">{nom}</span>
          <span className="block truncate text-xs text-encre-3">40 rendez-vous</span>
        </span>
      </span>
    ),
  };
});
/** Four hundred in a day, some at the same time. */
const rendezVous: Barre[] = Array.from({ length: 400 }, (_, n) => {
  // Each block of ten starts 20 minutes after the previous one, with a shift of 0, 5 or 10
  // minutes. For n = 14: 420 + 20 + 10 = 450, or 07:30.
  const minutes = OUVERTURE + Math.floor(n / 10) * 20 + (n % 3) * 5;
  const debut = rangQuart(minutes, OUVERTURE);
  // Most bars last 5/3 of a step, 25 minutes at a quarter hour each, and multiples of 7 last 4
  // steps. Neighbours in a column can therefore overlap: n = 2 runs from 07:10 to 07:35 while n =
  // 12 starts at 07:20.
  return {
    id: `${n}`,
    piste: `${n % 10}`,
    debut,
    fin: debut + (n % 7 === 0 ? 4 : 5 / 3),
    nom: `${heureMinutes(minutes)} Client ${n}`,
    contenu: `${heureMinutes(minutes)} Client ${n}`,
    className: n % 2 ? VERT : LAITON,
  };
});
const quart = (personne: Piste, { id }: Pas): Case => ({ nom: `${personne.nom}, ${id}` });

/**
 * The first two share 8 March, and the first also runs from a Saturday into the next week. The
 * third goes past the end of the displayed month.
 */
const evenements: EvenementMois[] = [
  {
    id: "EV-1",
    du: "2027-03-06",
    au: "2027-03-08",
    nom: "EV-1 Mariage Abena",
    contenu: "Mariage Abena",
    className: VERT,
  },
  {
    id: "EV-2",
    du: "2027-03-08",
    au: "2027-03-08",
    nom: "EV-2 Séminaire",
    contenu: "Séminaire",
    className: LAITON,
  },
  {
    id: "EV-3",
    du: "2027-03-31",
    au: "2027-04-01",
    nom: "EV-3 Anniversaire",
    contenu: "Anniversaire",
    className: LAITON,
  },
];

export function Grilles() {
  const [fait, setFait] = useState("Rien");
  // Accepts however many strings a grid passes and replaces the previous text: "101" and "12"
  // become "101 · 12".
  const noter = (...quoi: string[]) => setFait(quoi.join(" · "));
  return (
    <Groupe titre="Grilles" className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <p role="status" className="text-petit">
        {fait}
      </p>
      <CadreCarte className="overflow-hidden">
        <Grille
          libelle="Semaine"
          pistes={employes}
          pas={joursSemaine}
          cellule={creneau}
          onCellule={noter}
          titres={{ pistes: "Employé", totaux: "Heures", totauxPas: "Personnes prévues" }}
        />
      </CadreCarte>
      <CadreCarte className="overflow-hidden">
        <Grille
          libelle="Chambres"
          pistes={chambres}
          pas={nuits}
          cellule={nuit}
          onCellule={noter}
          barres={sejours}
          onBarre={noter}
          maintenant={1.6}
          titres={{ pistes: "Chambre" }}
          className="[--largeur:3.5rem]"
        />
      </CadreCarte>
      <CadreCarte className="overflow-hidden">
        <Grille
          libelle="Agenda"
          colonnes
          pistes={coiffeurs}
          pas={quarts}
          cellule={quart}
          onCellule={noter}
          barres={rendezVous}
          onBarre={noter}
          maintenant={rangQuart(15 * 60 + 10, OUVERTURE)}
        />
      </CadreCarte>
      <CadreCarte className="overflow-hidden">
        <GrilleMois
          mois="2027-03"
          aujourdhui="2027-03-12"
          evenements={evenements}
          onJour={noter}
          onEvenement={(id) => notifier(id)}
        />
      </CadreCarte>
    </Groupe>
  );
}
