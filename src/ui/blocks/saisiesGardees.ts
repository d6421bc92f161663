import type { Demandes } from "@/core/data/clesSaisies";
import { empreinte } from "@/core/device/empreinte";
import { CETTE_FENETRE, estOuverteAilleurs } from "@/core/device/fenetresOuvertes";
import { maintenantServeur } from "@/core/device/horloge";
import { lirePoste, secteurDemo, VERSION_APPLICATION } from "@/core/device/poste";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";
import { type Langue, langueCourante } from "@/core/i18n/traduire";
import { JOUR_MS } from "@/core/settings/jours";

/** What a form holds that isn't saved. */
export interface SaisieGardee {
  /** Of the write that it leads to: one that succeeded without anybody knowing isn't done twice. */
  cle: string;
  /** The fields that somebody changed. */
  valeurs: object;
  /** What it has asked a server for. */
  demandes?: Demandes;
  /** What opens the window of the screen that it stands in, when a few words do. */
  fenetre?: object;
}

interface Gardee extends SaisieGardee {
  le: number;
  /** The place of its form, and the browser window in which it stands. */
  place: string;
  page: string;
  /** Who typed it, and on which screen. */
  ou: string;
  /** Another language gives the window another title. */
  langue: Langue;
  depart: string;
}

const CLE = CLES_TRAVAIL.saisies;
const DUREE = JOUR_MS / 2;
/** All of it is read and written with every key typed: a file of thousands of lines is chosen again. */
const LONGUEUR_MAX = 400_000;

function lire(): Record<string, Gardee> {
  const gardees = (lireJson(lireCle(CLE)) ?? {}) as Record<string, Gardee>;
  const depuis = maintenantServeur() - DUREE;
  return Object.fromEntries(Object.entries(gardees).filter(([, { le }]) => le > depuis));
}

/** What another window holds is left to it. */
const libres = (): [nom: string, gardee: Gardee][] =>
  Object.entries(lire()).filter(([, { page }]) => !estOuverteAilleurs(page));

/** `reprise`: the name under which it was found. */
function changer(nom: string, gardee: Gardee | undefined, reprise = nom): void {
  const { [nom]: ancienne, [reprise]: trouvee, ...autres } = lire();
  if (!ancienne && !trouvee && !gardee) return;
  const tient = gardee && JSON.stringify(gardee).length < LONGUEUR_MAX;
  void garderCle(CLE, JSON.stringify(tient ? { ...autres, [nom]: gardee } : autres));
}

/** A release may read what another wrote otherwise than it was meant. */
const ouEstOn = (): string =>
  [
    VERSION_APPLICATION,
    lirePoste()?.etablissement.id ?? secteurDemo(),
    auteurCourant(),
    location.hash.replace(/\?.*/, ""),
  ].join(" ");

/** What changes by itself between two openings of one form: days, times, ids that it draws, figures. */
const CHANGEANT = /^(\d{4}-\d\d(-\d\d.*)?|\d\d:\d\d|[\da-f]{8}-[\da-f-]{27})?$/;

function textesDe(valeur: unknown): string[] {
  if (typeof valeur === "string") return CHANGEANT.test(valeur) ? [] : [valeur];
  return valeur && typeof valeur === "object" ? Object.values(valeur).flatMap(textesDe) : [];
}

/** The place of a form on this device: whose it is, the screen, the window by its title, and the record that it began with. */
export class PlaceSaisie {
  private readonly ou = ouEstOn();
  /** The page may already be leaving for another one when it keeps what is typed. */
  private readonly langue = langueCourante();
  private readonly depart: string;
  private readonly place: string;
  private readonly nom: string;
  private reprise: string | undefined;

  constructor(titre: string, depart: object) {
    this.depart = empreinte([...Object.keys(depart), ...textesDe(depart)].join());
    this.place = `${this.ou} ${titre} ${this.depart}`;
    this.nom = `${this.place} ${CETTE_FENETRE}`;
  }

  lire(): SaisieGardee | undefined {
    const { place, ou, depart, langue } = this;
    const trouvees = libres();
    const [nom, gardee] =
      trouvees.findLast(([, une]) => une.place === place) ??
      trouvees.findLast(([, une]) => une.ou === ou && une.depart === depart && une.langue !== langue) ??
      [];
    this.reprise = nom;
    return gardee;
  }

  /** Takes out what was left there: it comes back once the form stands, so that what would stop the form does it once. */
  prendre(): SaisieGardee | undefined {
    const gardee = this.lire();
    this.garder(undefined);
    return gardee;
  }

  garder(saisie: SaisieGardee | undefined): void {
    const { place, ou, depart, langue, nom, reprise } = this;
    const ici = { le: maintenantServeur(), place, page: CETTE_FENETRE, ou, depart, langue };
    changer(nom, saisie && { ...saisie, ...ici }, reprise);
    this.reprise = undefined;
  }
}

/** The window of this screen in which the person was interrupted. */
export const fenetreInterrompue = (): object | undefined => {
  const ou = ouEstOn();
  return libres().findLast(([, gardee]) => gardee.ou === ou && gardee.fenetre)?.[1].fenetre;
};
