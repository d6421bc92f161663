/*
 * Prints the deposit slip and the labels of a job. Both start from the same job state, but the
 * slip also reads the accounts and turns dates, warranty and names into text before handing them
 * to the ticket builder.
 */
import { nomUtilisateur } from "@/core/access/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { dateLongue } from "@/core/settings/fuseaux";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { formatEtiquettesChoisi } from "@/devices/pages/etiquettes";
import { etiquettesDepot, imprimerEtiquettesDepot } from "@/devices/pages/etiquettesDepot";
import { ticketDepot } from "@/devices/tickets/ticketsClient";
import { lignesVersees } from "@/domain/orders/totauxCommande";
import { comptesTravail, lignesTravail } from "@/domain/workshop/comptesTravail";
import type { EtatTravail } from "@/domain/workshop/travaux";
import { decrireTravail } from "./decrireTravail";

/** What the client shows to get the object back. */
export function imprimerFicheDepot(travail: EtatTravail): void {
  // Read directly from the store because this runs on a click, outside any component, where hooks
  // cannot be used.
  const donnees = donneesLocales.getState();
  const { numero, creeLe, client, promisLe, garantieJours, parId, commandeId = "" } = travail;
  const { total, paye, reste } = comptesTravail(donnees, travail);
  // Splits the payments by their `acquis` flag. Lines of 3,000 with it and 2,000 without give
  // `verse` 3,000 and `ardoise` 2,000 on the slip.
  const verse = (acquis: boolean) =>
    sommeMontants(lignesVersees(donnees, commandeId, paye).filter((ligne) => ligne.acquis === acquis));
  void imprimerTicket(
    traduire("Dépôt {numero}", { numero }),
    ticketDepot({
      numero,
      date: formaterDateHeure(creeLe),
      client: client.nom,
      telephone: client.telephone,
      objet: travail.objet,
      reference: travail.reference,
      ...decrireTravail(travail),
      probleme: travail.probleme,
      etat: travail.etat,
      accessoires: travail.accessoires,
      promisLe: promisLe && dateLongue(promisLe),
      lignes: lignesTravail(donnees, travail),
      total,
      verse: verse(true),
      ardoise: verse(false),
      reste,
      garantie: garantieJours
        ? traduire("Garantie de la réparation : {n} jours après le retrait.", { n: garantieJours })
        : undefined,
      caissier: nomUtilisateur(donnees, parId),
    }),
  );
}

/**
 * promisLe and client are taken out of the job so that the label receives ready text in their
 * place: the client's name and the long date, or no date when none was promised.
 */
export function imprimerEtiquettes({ promisLe, client, ...travail }: EtatTravail): void {
  const promis = promisLe && dateLongue(promisLe);
  imprimerEtiquettesDepot(
    etiquettesDepot({ ...travail, client: client.nom, promis }),
    formatEtiquettesChoisi(),
  );
}
