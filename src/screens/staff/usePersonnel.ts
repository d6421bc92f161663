/*
 * Gathers in one object what the staff screens share, worked out from the local lists, the
 * settings and the clock. The hook reads the three sources and the plain function derives the
 * rest, again only when one of them changes.
 */
import { useMemo } from "react";
import type { Collections } from "@/core/data/documents/collections";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { type Reglages, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { employesParNom } from "@/domain/staff/donneesPersonnel";
import { employeActif } from "@/domain/staff/employes";
import { libellesCotisations, reglagesPaieDuMois, reglesRetards } from "@/domain/staff/reglagesPaie";

/**
 * Takes the instant as an argument, so that the day, the month's rules and the time all come from
 * the same moment.
 */
function lirePersonnel(donnees: Collections, etablissement: Reglages, instant: number) {
  const { pays, monnaie, fuseau } = etablissement;
  // The day is the establishment's, whereas the ISO time further down is in UTC. At 23:30 UTC with
  // a zone one hour ahead, this is already the next day, so the two can bear different dates.
  const aujourdhui = jourDansFuseau(instant, fuseau);
  const tous = employesParNom(donnees);
  const reglages = reglagesPaieDuMois(donnees.reglagesPersonnel, moisDe(aujourdhui), etablissement);
  return {
    donnees,
    /** By name. */
    tous,
    /** Those under contract today. */
    actifs: tous.filter((fiche) => employeActif(fiche, aujourdhui)),
    aujourdhui,
    fuseau,
    maintenant: new Date(instant).toISOString(),
    tolerance: reglesRetards(reglages).tolerance,
    pays,
    monnaie,
    /** Those of this month. */
    reglages,
    libelles: libellesCotisations(reglages, pays),
  };
}

/**
 * Derived from the function, so a field added there reaches the screens without a second
 * declaration.
 */
export type Personnel = ReturnType<typeof lirePersonnel>;

/** What every staff screen reads: the lists, the team, the rules of its pay, and now. */
export function usePersonnel(): Personnel {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const instant = useMaintenant(30_000);
  return useMemo(() => lirePersonnel(donnees, reglages, instant), [donnees, reglages, instant]);
}
