/*
 * Turns a station's daily recap into ticket blocks and sends them to the printer of that station.
 * The figures arrive already computed, so this code only orders, labels and formats them. Sales
 * and payments are printed in any case, while the sections for mobile payments and slates appear
 * only when they have entries.
 */
import type { Jour } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateAMidi } from "@/core/settings/jours";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import {
  type BlocTicket,
  blocLigne,
  blocsPresents,
  blocTexte,
  blocTitre,
  SEPARATEUR_TICKET,
} from "@/devices/tickets/blocTicket";
import { quantiteTicket } from "@/devices/tickets/enteteTicket";
import { nomAvecMesure } from "@/domain/catalogue/articleCompte";
import type { CanalMobile } from "@/domain/payments/canaux";
import { libellePaiement, type RecapJourStation } from "@/domain/service/recapStation";

/**
 * Short forms, because the hour, the channel and the table share one ticket line with the amount.
 */
const SIGLES: Readonly<Record<CanalMobile, string>> = { mtn: "MTN", orange: "OM", momo: "MM" };

function blocsRecapStation(recap: RecapJourStation, titre: string): BlocTicket[] {
  const { articles, total, regle, attente, reduit, mobile, ardoises } = recap;
  // Conditions that fail leave false in the list, and blocsPresents is given these along with
  // nested arrays. Each optional section holds its own separator, so a missing section leaves no
  // stray rule on the paper. An amount of 0 waiting prints no line, whereas 1500 does.
  return blocsPresents(
    blocTitre(titre.toUpperCase()),
    SEPARATEUR_TICKET,
    blocTexte(traduire("VENTES"), true),
    articles.map(({ total: montant, diluant, ...article }) => ({
      t: "article" as const,
      qte: quantiteTicket(article.qte),
      nom: nomAvecMesure(article),
      montant: diluant ? traduire("compris") : formaterMontant(montant),
    })),
    blocLigne(traduire("Total"), formaterMontant(total), true),
    SEPARATEUR_TICKET,
    blocTexte(traduire("RÉGLÉ PAR"), true),
    [...regle].map(([cle, montant]) => blocLigne(libellePaiement(cle), formaterMontant(montant))),
    attente !== 0 && blocLigne(traduire("En attente"), formaterMontant(attente)),
    reduit !== 0 && blocLigne(traduire("Remises et offerts"), formaterMontant(reduit)),
    mobile.length > 0 && [
      SEPARATEUR_TICKET,
      blocTexte(traduire("MOBILE MONEY"), true),
      ...mobile.map(({ creeLe, canal, table, part }) =>
        blocLigne([formaterHeure(creeLe), SIGLES[canal], table].join(" "), formaterMontant(part)),
      ),
    ],
    ardoises.length > 0 && [
      SEPARATEUR_TICKET,
      blocTexte(traduire("IMPAYÉS (ARDOISES)"), true),
      ...ardoises.map(({ table, client, part }) => blocLigne(`${table} · ${client}`, formaterMontant(part))),
    ],
  );
}

/**
 * Takes the station twice: its id chooses where to print, its name is what people read in the
 * title.
 */
export function imprimerRecapStation(
  recap: RecapJourStation,
  station: string,
  nom: string,
  jour: Jour,
): Promise<void> {
  // A day carries no hour, so midday is used: a shift of a few hours either way still falls on the
  // same date.
  const date = formaterDate(dateAMidi(jour), { weekday: "long", day: "numeric", month: "long" });
  const titre = traduire("Récap {poste} · {date}", { poste: nom, date });
  return imprimerTicket(titre, blocsRecapStation(recap, titre), { poste: station });
}
