/*
 * Turns a tracked event into the values of its form, turns the form back into the fields to store,
 * and tells what forbids saving it. The form holds local days and hours, with set-up and clearing
 * in hours; what is stored has instants and minutes. The checks go through the same conversion as
 * saving does: the period taken comes from the converted fields, the conflicts from that period,
 * and the refusals gather both under the names of the fields.
 */
import type { Ressource } from "@/core/data/documents/catalogue";
import type { Jour, JourSaisi } from "@/core/data/documents/formes";
import { sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { ajouterMinutes, dateFuseau, heureLocaleVersIso, heureMinutes } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { memeNom, plein } from "@/core/settings/textes";
import { sansNuls } from "@/domain/catalogue/gestion/regle";
import { netDevis } from "@/domain/documents/devis";
import { type ClientSaisi, ligneIncomplete, lignesDevis } from "@/domain/documents/devisSaisi";
import type { Echeance } from "./echeancier";
import { type ChampsEvenement, conflitsSalle, type EvenementSuivi, totalLignesDevis } from "./evenements";

/** A planned payment as its row holds it. */
export interface EcheanceSaisie extends Echeance {
  /**
   * Tells rows apart in the form only: champsEvenement leaves it out of what is stored.
   */
  cle: string;
}

/** An event as its form holds it: 0 and an empty text are nothing. */
export interface EvenementSaisi extends ClientSaisi {
  titre: string;
  nature: string;
  invites: number;
  /** Empty outside the halls. */
  salleId: string;
  lieu: string;
  jourDebut: Jour;
  heureDebut: string;
  jourFin: Jour;
  heureFin: string;
  /** Hours. */
  montage: number | undefined;
  demontage: number | undefined;
  remise: number;
  caution: number;
  echeancier: readonly EcheanceSaisie[];
  option: boolean;
  /**
   * Filled even while `option` is off, so that ticking it finds a date; it is stored only with
   * `option` on and the event not confirmed.
   */
  optionJusquau: JourSaisi;
  note: string;
}

interface Depart {
  /** Of a new one. */
  jour: Jour;
  aujourdhui: Jour;
  fuseau: string;
  salles: readonly Pick<Ressource, "_id">[];
  /**
   * Called once for each quote line and each planned payment, so it must give a new key each time.
   */
  cle: () => string;
}

/**
 * Days that an option holds by default, counted from today and not from the day of the event:
 * opened on 10 June, the form proposes 17 June.
 */
const JOURS_OPTION = 7;

/**
 * Without an event, gives the defaults of a new one: the first hall if there is one, 14:00 to
 * 23:59 on `jour`, and an option. An existing event keeps its own hall even when that is empty,
 * since empty means outside the halls.
 */
export function evenementSaisi(
  evenement: EvenementSuivi | undefined,
  { jour, aujourdhui, fuseau, salles, cle }: Depart,
): EvenementSaisi {
  // The defaults of 120 and 60 minutes also serve an event that has no such field. A stored 0
  // isn't replaced, so an event saved without set-up opens again without it.
  const { client, lignes = [], echeancier = [], montage = 120, demontage = 60 } = evenement ?? {};
  const nom = client?.nom ?? "";
  // Days and hours are read in the zone `fuseau`; champsEvenement must be given the same one, or
  // saving an untouched form would move the event.
  const debut = evenement && dateFuseau(evenement.debut, fuseau);
  const fin = evenement && dateFuseau(evenement.fin, fuseau);
  return {
    nom,
    connu: { nom, ...(client?.clientId && { clientId: client.clientId }) },
    telephone: client?.telephone ?? "",
    lignes: lignes.map((ligne) => ({ ...ligne, cle: cle(), qtePrix: ligne.qte })),
    titre: evenement?.titre ?? "",
    nature: evenement?.nature ?? "mariage",
    invites: evenement?.invites ?? 0,
    salleId: evenement ? evenement.salleId : (salles[0]?._id ?? ""),
    lieu: evenement?.lieu ?? "",
    jourDebut: debut?.jour ?? jour,
    heureDebut: debut ? heureMinutes(debut.minutes) : "14:00",
    jourFin: fin?.jour ?? jour,
    heureFin: fin ? heureMinutes(fin.minutes) : "23:59",
    montage: montage / 60,
    demontage: demontage / 60,
    remise: evenement?.remise ?? 0,
    caution: evenement?.caution ?? 0,
    echeancier: echeancier.map((une) => ({ ...une, cle: cle() })),
    option: evenement ? !!evenement.optionJusquau : true,
    optionJusquau: evenement?.optionJusquau ?? decalerJour(aujourdhui, JOURS_OPTION),
    note: evenement?.note ?? "",
  };
}

/**
 * An empty field counts as 0, and less than 0 is raised to it: 1.5 hours give 90 minutes. Rounding
 * keeps whole minutes.
 */
const minutes = (heures = 0): number => Math.max(0, Math.round(heures * 60));

/** What is stored of the form. `confirme`: its discount and its hall are settled. */
export function champsEvenement(saisi: EvenementSaisi, fuseau: string, confirme: boolean): ChampsEvenement {
  // `connu` is the name that `clientId` was found under. Once `nom` no longer matches it, the link
  // is dropped, so that a retyped name doesn't stay tied to the former client.
  const { nom, connu, salleId, option } = saisi;
  return {
    titre: saisi.titre.trim(),
    nature: saisi.nature,
    client: sansNuls({
      nom: nom.trim(),
      telephone: plein(saisi.telephone),
      clientId: memeNom(connu.nom, nom) ? connu.clientId : undefined,
    }),
    salleId,
    lieu: salleId ? undefined : plein(saisi.lieu),
    debut: heureLocaleVersIso(saisi.jourDebut, saisi.heureDebut, fuseau),
    fin: heureLocaleVersIso(saisi.jourFin, saisi.heureFin, fuseau),
    montage: minutes(saisi.montage),
    demontage: minutes(saisi.demontage),
    invites: saisi.invites || undefined,
    lignes: lignesDevis(saisi.lignes),
    remise: saisi.remise || undefined,
    caution: saisi.caution || undefined,
    echeancier: saisi.echeancier
      .filter(({ montant }) => montant > 0)
      .map(({ date, montant }) => ({ date, montant })),
    optionJusquau: (option && !confirme && saisi.optionJusquau) || undefined,
    note: plein(saisi.note),
  };
}

/** While the hall or the equipment would be taken; nothing as long as the times make no sense. */
export function periodeSaisie(saisi: EvenementSaisi, fuseau: string) {
  // `confirme` can be false here whatever the event: it changes only the option's date, which
  // isn't read.
  const { debut, fin, montage, demontage } = champsEvenement(saisi, fuseau, false);
  // An end equal to the start is refused too. From 14:00 to 22:00 with 2 hours before and 1 after,
  // the hall is taken from 12:00 to 23:00.
  return fin > debut
    ? { occupeDebut: ajouterMinutes(debut, -montage), occupeFin: ajouterMinutes(fin, demontage) }
    : undefined;
}

/** Events that have its hall already, and whether they forbid it: a mere quote holds nothing. */
export function conflitsSaisie(
  saisi: EvenementSaisi,
  {
    evenement,
    tous,
    fuseau,
  }: { evenement?: EvenementSuivi; tous: readonly EvenementSuivi[]; fuseau: string },
) {
  const periode = periodeSaisie(saisi, fuseau);
  // Times that make no sense give no conflict; refusEvenement reports them under `heureFin`
  // instead. The `_id` keeps an event being edited from conflicting with its own stored version.
  const conflits = periode
    ? conflitsSalle({ ...periode, salleId: saisi.salleId, _id: evenement?._id }, tous)
    : [];
  // Conflicts are returned even when they don't block, so that a quote can still show them.
  return { conflits, bloquant: conflits.length > 0 && (saisi.option || evenement?.statut === "confirme") };
}

/**
 * Converts the lines as saving does, so that the total shown is that of what would be stored.
 */
export const totalSaisi = ({ lignes, remise }: Pick<EvenementSaisi, "lignes" | "remise">): number =>
  netDevis({ lignes: lignesDevis(lignes), remise });

type Contexte = Parameters<typeof conflitsSaisie>[1];

/** What keeps an event from being saved, under the names of its fields. */
export function refusEvenement(
  saisi: EvenementSaisi,
  contexte: Contexte & { formater: (montant: number) => string },
): { [Nom in keyof EvenementSaisi]?: string | false } {
  // The total before the discount, which is the most that the discount may reach; one equal to it
  // passes.
  const brut = totalLignesDevis(lignesDevis(saisi.lignes));
  return {
    titre: !saisi.titre.trim() && traduire("Donnez un titre à l’événement."),
    nom: !saisi.nom.trim() && traduire("Indiquez le nom du client."),
    lieu: !saisi.salleId && !saisi.lieu.trim() && traduire("Indiquez où livrer le matériel."),
    heureFin: !periodeSaisie(saisi, contexte.fuseau) && traduire("La fin doit suivre le début."),
    salleId:
      conflitsSaisie(saisi, contexte).bloquant && traduire("Choisissez une autre date ou une autre salle."),
    lignes: saisi.lignes.some(ligneIncomplete) && traduire("la désignation et la quantité de chaque ligne"),
    remise:
      saisi.remise > brut &&
      traduire("La remise dépasse le total des articles ({montant}).", { montant: contexte.formater(brut) }),
  };
}

/** Planned payments against the total: above 0, too much is planned. */
export const ecartEcheancier = (saisi: EvenementSaisi): number =>
  sommeMontants(saisi.echeancier) - totalSaisi(saisi);
