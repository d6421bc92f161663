/*
 * Selects the prescriptions created in one calendar month of a time zone and sorts them by date.
 */
import type { Mois } from "@/core/data/documents/formes";
import type { Ordonnance } from "@/core/data/documents/ventes";
import { creeEntre, memoriser, trierParDate } from "@/core/data/listes";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { moisSuivant } from "@/core/settings/jours";

/** What was delivered in a month where the establishment is, oldest first. */
export const ordonnancesDuMois = memoriser(
  (ordonnances: readonly Ordonnance[], mois: Mois, fuseau: string): readonly Ordonnance[] => {
    // For "2027-01" in Africa/Douala the bounds are 23:00 UTC on 31 December and on 31 January.
    const [debut, fin] = ([`${mois}-01`, moisSuivant(mois)] as const).map((jour) =>
      heureLocaleVersIso(jour, "00:00", fuseau),
    ) as [string, string];
    return trierParDate(ordonnances.filter(creeEntre(debut, fin)));
  },
);
