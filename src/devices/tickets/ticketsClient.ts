/*
 * Turns plain data into the printable blocks of three papers for a client: a statement of their
 * tab, the slip for an object left at the workshop and the card of a package of sessions. Amounts
 * and days become translated text, in print order. Optional parts are written as `value && block`,
 * so an absent or empty value reaches `blocsPresents` as a falsy entry and gives no line. What is
 * left to pay or to use comes from the caller.
 */
import { sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { veille } from "@/core/settings/jours";
import { type Reglages, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import type { RangeeVendue } from "@/domain/catalogue/articleCompte";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { SuiviForfait } from "@/domain/offers/forfaits";
import {
  type BlocTicket,
  blocCentre,
  blocInfos,
  blocLigne,
  blocPetit,
  blocsPresents,
  blocTexte,
  blocTitre,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import {
  blocArticles,
  enteteTicket,
  montantDeduit,
  montantTicket,
  nomEtTelephone,
  piedTicket,
} from "./enteteTicket";

export interface ReleveArdoise {
  /** Name of the establishment. */
  etablissement: string;
  client: string;
  telephone?: string;
  /** What the client owes; negative for an advance. */
  du: number;
  /** Oldest first; what is put on the tab counts above 0. */
  ecritures: readonly { date: string; libelle: string; montant: number; solde: number }[];
}

/**
 * Entries print in the order received, and `du` is not checked against the last `solde`.
 */
export function ticketReleveArdoise({
  etablissement,
  client,
  telephone,
  du,
  ecritures,
}: ReleveArdoise): BlocTicket[] {
  // Each entry gives two lines, the second with an empty label, for the balance. The last line
  // drops the sign of `du` because its label tells the side: 1500 shows as 1500 under RESTE DÛ,
  // -1500 as 1500 under AVANCE, and 0 counts as due.
  return blocsPresents(
    blocTitre(etablissement.toUpperCase()),
    blocCentre(traduire("Relevé d'ardoise du {date}", { date: formaterDateHeure(maintenantServeur()) })),
    SEPARATEUR_TICKET,
    blocTexte(traduire("Client : {client}", { client })),
    telephone && blocTexte(traduire("Téléphone : {telephone}", { telephone })),
    SEPARATEUR_TICKET,
    ecritures.length > 0
      ? ecritures.flatMap(({ date, libelle, montant, solde }) => [
          blocLigne(`${formaterDateHeure(date)} ${libelle}`, montantTicket(montant)),
          blocLigne("", traduire("Solde {montant}", { montant: montantTicket(solde) })),
        ])
      : blocTexte(traduire("Aucune opération")),
    SEPARATEUR_TICKET,
    blocLigne(du >= 0 ? traduire("RESTE DÛ") : traduire("AVANCE"), formaterMontant(Math.abs(du)), true),
  );
}

/** An object left at the workshop. Dates and measures come as texts. */
export interface FicheDepot {
  numero: string;
  date: string;
  client: string;
  telephone?: string;
  objet: string;
  reference?: string;
  vehicule?: string;
  mesures?: string;
  probleme: string;
  etat?: string;
  accessoires?: string;
  promisLe?: string;
  /**
   * When empty, the slip shows no amounts, whatever `total`, `verse` and `reste` hold.
   */
  lignes: readonly RangeeVendue[];
  total: number;
  verse: number;
  /** Part of it that went on the client's tab. */
  ardoise?: number;
  reste: number;
  garantie?: string;
  rappel?: string;
  caissier?: string;
}

function blocsTravail({ lignes, total, verse, ardoise = 0, reste }: FicheDepot): BlocTicket[] {
  if (!lignes.length) return [];
  // The discount is the gap between the lines and the agreed total: lines worth 3000 and 2000 with
  // a `total` of 4500 give 500. A gap of 0 or less prints no discount.
  const remise = sommeDe(lignes, montantLigne) - total;
  // `reste` is printed only below `total`, which it would otherwise repeat: 3500 left of 4500
  // shows, 4500 left of 4500 does not. A `reste` of 0 still shows when `total` is above 0.
  return blocsPresents(
    SEPARATEUR_TICKET,
    blocArticles(lignes),
    remise > 0 && blocLigne(traduire("Remise"), montantDeduit(remise)),
    blocLigne(traduire("TOTAL"), formaterMontant(total), true),
    verse > 0 && blocLigne(traduire("Déjà versé"), formaterMontant(verse)),
    ardoise > 0 && blocLigne(traduire("Mis sur ardoise"), formaterMontant(ardoise)),
    reste < total && blocLigne(traduire("Reste à payer"), formaterMontant(reste), true),
  );
}

/** What the customer shows to get the object back. */
export function ticketDepot(fiche: FicheDepot): BlocTicket[] {
  // `caissier` differs from the other optional texts: when it is missing its line stays, with an
  // empty name, while theirs go, label included.
  const { reference, vehicule, mesures, etat, accessoires, promisLe, garantie, rappel, caissier } = fiche;
  return blocsPresents(
    enteteTicket(reglagesEtablissement()),
    SEPARATEUR_TICKET,
    blocTitre(traduire("DÉPÔT {numero}", { numero: fiche.numero })),
    blocCentre(fiche.date),
    SEPARATEUR_TICKET,
    blocTexte(traduire("Client : {client}", { client: nomEtTelephone(fiche) })),
    blocTexte(fiche.objet, true),
    reference && blocTexte(traduire("Réf. : {reference}", { reference })),
    vehicule && blocTexte(vehicule),
    mesures && blocTexte(traduire("Mesures : {mesures}", { mesures })),
    blocTexte(traduire("Travail : {probleme}", { probleme: fiche.probleme })),
    etat && blocTexte(traduire("État : {etat}", { etat })),
    accessoires && blocTexte(traduire("Laissé avec : {accessoires}", { accessoires })),
    promisLe && blocTexte(traduire("Prêt le : {date}", { date: promisLe }), true),
    blocsTravail(fiche),
    garantie && blocTexte(garantie),
    rappel && blocTexte(traduire("Prochain entretien : {rappel}", { rappel }), true),
    SEPARATEUR_TICKET,
    blocTexte(
      traduire(
        "Présentez cette fiche au retrait. Un objet non retiré 90 jours après l’avis « prêt » peut être considéré comme abandonné.",
      ),
    ),
    blocTexte(traduire("Accueil : {caissier}", { caissier: caissier ?? "" })),
  );
}

export type ForfaitImprime = Pick<SuiviForfait, "f" | "debut" | "fin" | "restant" | "restantPar">;

/**
 * The `choix` formula has one pool, `restant`, shared by its services; otherwise each service has
 * its own count in `restantPar`.
 */
function blocsSeances({ f, restant, restantPar }: ForfaitImprime): BlocTicket[] {
  if (f.formule === "choix")
    return [
      blocLigne(traduire("Séances restantes"), String(restant), true),
      blocPetit(
        traduire("Au choix : {prestations}", { prestations: f.prestations.map(({ nom }) => nom).join(", ") }),
      ),
    ];
  // A service with no entry in the map counts as used up: of 10 `seances`, an entry of 7 gives 7
  // out of 10, no entry gives 0 out of 10.
  return f.prestations.map(({ produitId, nom, seances = 0 }) =>
    blocLigne(
      nom,
      traduire("{reste} sur {total}", { reste: restantPar.get(produitId) ?? 0, total: seances }),
    ),
  );
}

/** Card of a package of sessions, with what is left of it today. */
export function ticketCarteForfait(
  etablissement: Reglages,
  forfait: ForfaitImprime,
  client: string,
): BlocTicket[] {
  const { f, debut, fin } = forfait;
  // `fin` is the first day that is no longer covered, so the day before is printed: a `fin` on the
  // 10th reads as valid until the 9th.
  const validite = fin
    ? traduire("jusqu’au {date}", { date: dateLongue(veille(fin)) })
    : traduire("Sans limite");
  return blocsPresents(
    enteteTicket(etablissement),
    { t: "document", titre: traduire("CARTE DE FORFAIT") },
    blocInfos(
      [traduire("Numéro"), f.numero],
      [traduire("Client"), client],
      [traduire("Forfait"), f.nom],
      [traduire("Acheté le"), dateLongue(debut)],
      [traduire("Valable"), validite],
    ),
    SEPARATEUR_TICKET,
    blocsSeances(forfait),
    SEPARATEUR_TICKET,
    blocPetit(traduire("Présentez cette carte, ou donnez votre nom, à chaque visite.")),
    piedTicket(etablissement),
  );
}
