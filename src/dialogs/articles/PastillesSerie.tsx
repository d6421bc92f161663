/*
 * Shows two badges for a numbered device: its status, taken from a table of labels and tones, and
 * its warranty, compared with today's date in the establishment.
 */
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateSerie, jourLocal } from "@/core/settings/dates";
import { dateAMidi } from "@/core/settings/jours";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { ETATS_NUMERO_SERIE, type EtatNumeroSerie, etatGarantieSerie } from "@/domain/stock/series";
import { Pastille } from "@/ui/blocks/Pastille";

/**
 * In milliseconds: 60 × 60 × 1000.
 */
const UNE_HEURE = 3_600_000;

export function PastilleStatutSerie({ statut }: Pick<EtatNumeroSerie, "statut">) {
  const { libelle, ton } = ETATS_NUMERO_SERIE[statut];
  return <Pastille ton={ton}>{libelle}</Pastille>;
}

/** Nothing for a device sold without a warranty, or not sold. */
export function PastilleGarantie({ etat }: { etat: EtatNumeroSerie }) {
  // Reduced to a day, because a warranty is judged by date and not by time.
  const aujourdhui = jourLocal(useMaintenant(UNE_HEURE));
  const garantie = etatGarantieSerie(etat, aujourdhui, fuseauEtablissement());
  if (!garantie) return null;
  // The end is a day without a time; placing it at midday keeps a shift of time zone from showing
  // the day before.
  const date = formaterDateSerie(dateAMidi(garantie.fin));
  return garantie.active ? (
    <Pastille ton="succes">{traduire("Garantie jusqu’au {date}", { date })}</Pastille>
  ) : (
    <Pastille>{traduire("Garantie échue le {date}", { date })}</Pastille>
  );
}
