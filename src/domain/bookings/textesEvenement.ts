/*
 * Puts events into words for staff and clients: when and where they take place, what became of the
 * deposit, the quote and the payment reminder. The functions only read what they are given and
 * return text; time zone and money format come from the caller. Dates that are instants go through
 * dateFuseau first, while those of the schedule are already days and are formatted directly.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { texteDecimal, traduire, traduirePluriel, traduireStocke } from "@/core/i18n/traduire";
import { dateFuseau, formaterJour, heureMinutes } from "@/core/settings/fuseaux";
import { joindre, preciser } from "@/core/settings/textes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { netDevis } from "@/domain/documents/devis";
import type { Echeance } from "./echeancier";
import type { Caution, ChampsEvenement, EvenementSuivi } from "./evenements";

/** "12 mars". */
export const jourEtMois = (jour: Jour): string => formaterJour(jour, { day: "numeric", month: "long" });

export const libelleJourEvenement = (jour: Jour): string =>
  formaterJour(jour, { weekday: "long", day: "numeric", month: "long", year: "numeric" });

export function horaireEvenement(
  { debut, fin }: Pick<ChampsEvenement, "debut" | "fin">,
  fuseau: string,
): string {
  // Both ends are turned into local days before they are compared, since the same instants can
  // fall on one day or on two depending on the time zone.
  const [de, a] = [dateFuseau(debut, fuseau), dateFuseau(fin, fuseau)];
  const [heureDe, heureA] = [heureMinutes(de.minutes), heureMinutes(a.minutes)];
  // An event from 20:00 to 02:00 ends on another day, so both days are written out; one that ends
  // the same day names it once.
  return de.jour === a.jour
    ? `${libelleJourEvenement(de.jour)}, ${heureDe} → ${heureA}`
    : `${libelleJourEvenement(de.jour)} ${heureDe} → ${libelleJourEvenement(a.jour)} ${heureA}`;
}

/**
 * A room takes precedence over a delivery place: lieu is read only when there is no salleId. A
 * room that isn't found shows as "?".
 */
export const lieuEvenement = (
  { ressources }: Pick<Collections, "ressources">,
  { salleId, lieu = "" }: Pick<ChampsEvenement, "salleId" | "lieu">,
): string =>
  salleId ? (indexerParId(ressources).get(salleId)?.nom ?? "?") : traduire("Livré : {lieu}", { lieu });

/** The time alone on the day of the event, with its day otherwise. */
export function heureRelativeEvenement(
  { debut }: Pick<ChampsEvenement, "debut">,
  instant: string,
  fuseau: string,
): string {
  const { jour, minutes } = dateFuseau(instant, fuseau);
  const heure = heureMinutes(minutes);
  return jour === dateFuseau(debut, fuseau).jour
    ? heure
    : `${formaterJour(jour, { weekday: "short", day: "numeric", month: "short" })} ${heure}`;
}

export const cautionSansCaisse = () =>
  traduire("Ouvrez votre caisse : la caution passe par les espèces du tiroir.");

/** What became of a security deposit. */
export function texteCaution({ recue, etatLieux }: Caution, formater: (montant: number) => string): string {
  // The order of the tests follows the life of the deposit: nothing received, or 0, comes first,
  // so that the subtraction below has an amount to start from.
  if (!recue) return traduire("À encaisser avant l’événement.");
  if (!etatLieux) return traduire("Reçue, à rendre après l’état des lieux.");
  const { retenue, motif = "" } = etatLieux;
  // With 500 received and 120 kept, the text says 380 given back and 120 kept, with the reason.
  // When 0 is kept, it says that the deposit was given back, without amounts.
  return retenue
    ? traduire("{rendu} rendus, {retenue} retenus : {motif}", {
        rendu: formater(recue - retenue),
        retenue: formater(retenue),
        motif: traduireStocke(motif),
      })
    : traduire("Rendue après l’état des lieux.");
}

/**
 * Who the message comes from, and how that sender writes times and amounts.
 */
interface Expediteur {
  etablissement: string;
  lieu: string;
  fuseau: string;
  formater: (montant: number) => string;
}

/** A quote as it is sent to the client. */
export function texteDevisEvenement(
  evenement: EvenementSuivi,
  { etablissement, lieu, fuseau, formater }: Expediteur,
): string {
  const {
    numero,
    titre,
    invites = 0,
    lignes,
    remise,
    echeancier,
    caution,
    optionJusquau,
    salleId,
    statut,
  } = evenement;
  // An entry is false when its part doesn't apply, and "" when a blank line is wanted. Optional
  // blocks are spread in together with their own blank line, so that leaving one out leaves no
  // gap.
  const textes: (string | false)[] = [
    traduire("DEVIS {numero} — {etablissement}", { numero, etablissement }),
    joindre(titre, lieu),
    joindre(
      horaireEvenement(evenement, fuseau),
      invites > 0 && traduirePluriel(invites, "{n} invité", "{n} invités"),
    ),
    "",
    ...lignes.map((ligne) =>
      preciser(`${texteDecimal(ligne.qte)} × ${ligne.nom}`, formater(montantLigne(ligne))),
    ),
    !!remise && traduire("Remise : −{montant}", { montant: formater(remise) }),
    traduire("TOTAL : {montant}", { montant: formater(netDevis(evenement)) }),
    ...(echeancier.length
      ? [
          "",
          traduire("Versements :"),
          ...echeancier.map(({ date, montant }) => `• ${preciser(jourEtMois(date), formater(montant))}`),
        ]
      : []),
    !!caution &&
      traduire("Caution, rendue après l’état des lieux : {montant}", { montant: formater(caution) }),
    ...(statut === "option" && optionJusquau
      ? [
          "",
          salleId
            ? traduire("La salle vous est réservée jusqu’au {date} ; confirmez par le premier versement.", {
                date: jourEtMois(optionJusquau),
              })
            : traduire("Le matériel vous est réservé jusqu’au {date} ; confirmez par le premier versement.", {
                date: jourEtMois(optionJusquau),
              }),
        ]
      : []),
  ];
  // Compares with false on purpose: a filter on truthiness would also drop the "" entries that
  // separate the blocks.
  return textes.filter((texte) => texte !== false).join("\n");
}

/**
 * The amount asked for never exceeds what is left on the whole event: with 300 due and 200 left,
 * the client is asked for 200.
 */
export const texteRappelVersement = (
  { client, numero }: EvenementSuivi,
  { date, du }: Pick<Echeance, "date"> & { du: number },
  reste: number,
  { etablissement, formater }: Pick<Expediteur, "etablissement" | "formater">,
): string =>
  [
    traduire("Bonjour {nom},", { nom: client.nom }),
    traduire(
      "Pour votre événement {numero} chez {etablissement}, un versement de {du} est attendu le {date}.",
      { numero, etablissement, du: formater(Math.min(du, reste)), date: jourEtMois(date) },
    ),
    traduire("Reste à régler au total : {reste}. Merci !", { reste: formater(reste) }),
  ].join("\n");
