/*
 * Builds two tickets about one person's work: the till report of a cashier's session and the
 * summary of a service at a preparation station. The figures arrive mostly computed; what is
 * worked out here is the cash difference and the sum of refunds. Optional parts are written as
 * conditions inside the list given to blocsPresents, with their own separator, so that a part and
 * its rule come or go together. rapportCaisseTexte puts the establishment's name above the till
 * report and passes the whole to ticketEnTexte.
 */
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { sommeDe } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterDateHeure, formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { MODES_ENCAISSEMENT, modesAffiches } from "@/domain/payments/modesPaiement";
import { type BilanQuart, RETARD_PREPARATION_MINUTES } from "@/domain/service/quarts";
import { type BilanSession, libelleMouvementCaisse } from "@/domain/till/bilanSession";
import type { LigneCompteSession } from "@/domain/till/encaissementsParCompte";
import {
  type BlocTicket,
  blocCentre,
  blocLigne,
  blocRetrait,
  blocSousLigne,
  blocsPresents,
  blocTexte,
  blocTitre,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import { montantDeduit, montantTicket, qteEtNom, quantiteTicket } from "./enteteTicket";
import { ticketEnTexte } from "./ticketEnTexte";

/**
 * What the till report needs besides the computed balance. The balance is accepted without its
 * "nombres", which the report does not print.
 */
export interface RapportCaisse {
  caissier: string;
  bilan: Omit<BilanSession, "nombres">;
  /** When the till was closed. */
  fin: string;
  /**
   * Cash counted in the drawer. The difference printed is this less the expected cash: 48,000
   * counted for 50,000 expected gives -2,000, so a shortage is negative.
   */
  comptees: number;
  /** Gives a person's name. */
  nom: (id: string) => string;
  soldes?: readonly Omit<LigneCompteSession, "cle" | "canal" | "encaisse">[];
  note?: string;
}

function blocsMouvement(mouvement: MouvementCaisse, nom: RapportCaisse["nom"]): BlocTicket[] {
  const { creeLe, sens, montant, motif, valideParId } = mouvement;
  // Stays falsy when no one approved the movement; the reason is then printed without parentheses.
  const accord = valideParId && traduire("validé par {nom}", { nom: nom(valideParId) });
  // Two blocks for each movement: time, label and signed amount, then the reason indented beneath.
  // The stored amount carries no direction, which comes from "sens": an "entree" gets a plus,
  // anything else goes through montantDeduit.
  return [
    blocLigne(
      `${formaterHeure(creeLe)} ${libelleMouvementCaisse(mouvement)}`,
      sens === "entree" ? `+${formaterMontant(montant)}` : montantDeduit(montant),
    ),
    blocRetrait(accord ? `${traduireStocke(motif)} (${accord})` : traduireStocke(motif)),
  ];
}

function blocsSolde(solde: NonNullable<RapportCaisse["soldes"]>[number]): BlocTicket[] {
  // Null means that no figure was given and shows as a dash, which keeps it apart from a declared
  // balance or a difference of zero.
  const declare = (montant: number | null) => (montant === null ? "—" : montantTicket(montant));
  // The first line carries the name alone and serves as a heading for the lines under it. Fees of
  // zero leave their line out, while the other lines are printed even at zero.
  return blocsPresents(
    blocLigne(solde.libelle, ""),
    blocSousLigne(traduire("Solde d’ouverture"), montantTicket(solde.ouverture)),
    blocSousLigne(traduire("Mouvements nets"), montantTicket(solde.mouvements)),
    solde.frais && blocSousLigne(traduire("dont frais"), formaterMontant(solde.frais)),
    blocSousLigne(traduire("Solde attendu"), montantTicket(solde.attendu)),
    blocSousLigne(traduire("Solde de clôture"), declare(solde.cloture)),
    blocSousLigne(traduire("Écart"), declare(solde.ecart), true),
  );
}

/** What one cashier took in a session, and what the drawer held at the end. */
export function ticketRapportCaisse(rapport: RapportCaisse): BlocTicket[] {
  // The default lets the length test below work for a report without balances, which then drops
  // that whole part.
  const { bilan, comptees, soldes = [], note } = rapport;
  const { session, modes, rembourse, ardoisesReglees, ardoises, prepayes, mouvements, attendues } = bilan;
  // Refunds over all the collection modes together: 2,000 in one and 500 in another make a single
  // line of 2,500. The number beside it comes from the balance, not from this sum.
  const retours = sommeDe(MODES_ENCAISSEMENT, (mode) => rembourse[mode]);
  // Accepts blocks, lists of blocks and falsy values, and gives back one flat list. That is why a
  // condition such as "ardoisesReglees &&" can stand here as it is, even when it yields 0.
  return blocsPresents(
    blocTitre(traduire("RAPPORT DE CAISSE")),
    blocCentre(rapport.caissier),
    blocCentre(`${formaterDateHeure(session.creeLe)} → ${formaterDateHeure(rapport.fin)}`),
    SEPARATEUR_TICKET,
    blocLigne(traduire("Fond initial"), formaterMontant(session.fondInitial)),
    modesAffiches(MODES_ENCAISSEMENT, modes).map((mode) =>
      blocLigne(LIBELLES_MODES[mode], formaterMontant(modes[mode])),
    ),
    retours > 0 &&
      blocLigne(traduire("Retours remboursés ({n})", { n: bilan.nbRetours }), montantDeduit(retours)),
    blocLigne(traduire("Total encaissé"), montantTicket(bilan.encaisse), true),
    ardoisesReglees && blocLigne(traduire("dont règlements d'ardoises"), formaterMontant(ardoisesReglees)),
    ardoises && blocLigne(traduire("Mis sur ardoise (non encaissé)"), formaterMontant(ardoises)),
    prepayes && blocLigne(traduire("Payé avec la carte prépayée ou l’acompte"), formaterMontant(prepayes)),
    mouvements.length > 0 && [
      SEPARATEUR_TICKET,
      blocCentre(traduire("MOUVEMENTS D'ESPÈCES"), true),
      ...mouvements.flatMap((mouvement) => blocsMouvement(mouvement, rapport.nom)),
      blocLigne(traduire("Total des entrées"), formaterMontant(bilan.entrees)),
      blocLigne(traduire("Total des sorties"), formaterMontant(bilan.sorties)),
    ],
    SEPARATEUR_TICKET,
    blocLigne(traduire("Espèces attendues"), montantTicket(attendues)),
    blocLigne(traduire("Espèces comptées"), formaterMontant(comptees)),
    blocLigne(traduire("Écart"), montantTicket(comptees - attendues), true),
    soldes.length > 0 && [
      SEPARATEUR_TICKET,
      blocCentre(traduire("RAPPROCHEMENT PAR SOLDE"), true),
      ...soldes.flatMap(blocsSolde),
    ],
    note && [SEPARATEUR_TICKET, blocCentre(traduire("NOTE POUR LA COMPTABILITÉ"), true), blocTexte(note)],
  );
}

/** The till report to send in a message. */
export const rapportCaisseTexte = (rapport: RapportCaisse): string =>
  ticketEnTexte([blocCentre(reglagesEtablissement().nom, true), ...ticketRapportCaisse(rapport)]);

export interface ServiceStation {
  /** Its name as the establishment has it. */
  station: string;
  /** The preparer. */
  nom: string;
  /**
   * Already formatted for printing, which is why the balance below is accepted without its
   * minutes.
   */
  duree: string;
  bilan: Omit<BilanQuart, "cadence" | "dureeMinutes">;
  note?: string;
}

/**
 * Chosen by the station's identifier, not by its displayed name, so a bar that the establishment
 * renamed keeps its fixed title. Any other station prints its own name: "Terrasse" gives "SERVICE
 * TERRASSE".
 */
function titreService(station: string, nom: string): string {
  if (station === "bar") return traduire("SERVICE DU BAR");
  if (station === "cuisine") return traduire("SERVICE DE LA CUISINE");
  return traduire("SERVICE {poste}", { poste: nom.toUpperCase() });
}

/** What one person prepared at a station. */
export function ticketServiceStation({ station, nom, duree, bilan, note }: ServiceStation): BlocTicket[] {
  // Two values go by similar names: "station" from the parameters is the name to display, while
  // "quart.station" is the identifier that titreService compares.
  const { quart, jusqua, articles, bons, montant, minutesMoyennes, retards, top } = bilan;
  // The end of the service shows its time without a date, unlike the start. The lists of articles
  // and the note each bring their own separator, so an empty one leaves no double rule.
  return blocsPresents(
    blocTitre(titreService(quart.station, station)),
    blocCentre(nom, true),
    blocCentre(`${formaterDateHeure(quart.creeLe)} → ${formaterHeure(jusqua)}`),
    SEPARATEUR_TICKET,
    blocLigne(traduire("Durée du service"), duree),
    blocLigne(traduire("Articles préparés"), quantiteTicket(articles), true),
    blocLigne(traduire("Bons terminés"), String(bons)),
    blocLigne(traduire("Valeur préparée"), formaterMontant(montant)),
    blocLigne(traduire("Temps moyen par bon"), traduire("{n} min", { n: minutesMoyennes })),
    blocLigne(traduire("Bons de plus de {n} min", { n: RETARD_PREPARATION_MINUTES }), String(retards)),
    top.length > 0 && [
      SEPARATEUR_TICKET,
      blocCentre(traduire("ARTICLES PRÉPARÉS"), true),
      ...top.map((article) => blocLigne(qteEtNom(article), formaterMontant(article.montant))),
    ],
    note && [SEPARATEUR_TICKET, blocTexte(note)],
  );
}
