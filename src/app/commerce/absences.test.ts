/*
 * Plays a shop's days on several devices under seeded scenarios, then checks that they still
 * agree. One day passes before a device is paired and another returns from an absence; a purge and
 * a second day follow. Each device is then inspected in turn through the same commerce handle.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { horodatage } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { grainesEssai } from "@/core/data/listesEssai";
import { resumeJournee } from "@/domain/reports/resumeJournee";
import { ventesNettesZ } from "@/domain/till/rapportZ";
import { dettes } from "./oubliEssai";
import { DERNIER, ouvrirCommerce, PREMIER, verifierCommerce } from "./verificationEssai";

// Each seed runs with all three pairs of trade and absence; the last row adds one fixed seed to a
// single pair.
test.each([
  ...grainesEssai(1).flatMap((graine) =>
    (
      [
        ["sold", "asleep"],
        ["booked", "without a clock"],
        ["shared", "reached for a moment"],
      ] as const
    ).map(([metier, absence]) => [graine, metier, absence] as const),
  ),
  [287_976, "booked", "without a clock"] as const,
])(
  "devices that sell while the past arrives, one that comes back, and one whose purge is cut, do nothing that is wrong afterwards (%i, %s, %s)",
  async (graine, metier, absence) => {
    const commerce = await ouvrirCommerce(graine, metier);
    await commerce.passerJournee(false);
    await commerce.appairer("depot", 9);
    await commerce.revenir("caisse", 2, absence);
    const connues = commerce.lire();
    const vendu = resumeJournee(connues, `${PREMIER}T04:00:00.000Z`, horodatage()).chiffreAffaires;
    // The Z reports together must equal the turnover from the first day at 04:00 UTC until now.
    expect(sommeDe(connues.rapportsZ, ventesNettesZ)).toBe(vendu);
    await commerce.purger("terrasse");
    await commerce.passerJournee(true);
    const vues: [oubliee: boolean, dues: ReturnType<typeof dettes>][] = [];
    for (const appareil of commerce.appareils) {
      await commerce.asseoir(appareil);
      // Without any audit the empty string sorts before DERNIER, so the device counts as having
      // forgotten nothing.
      const premier = commerce.lire().audits[0]?.creeLe ?? "";
      vues.push([premier > DERNIER, dettes(commerce.lire())]);
      if (appareil !== "terrasse") verifierCommerce(commerce);
    }
    expect(vues.map(([oubliee]) => oubliee)).toEqual(
      commerce.appareils.map((appareil) => appareil === "terrasse"),
    );
    // Serialised because a Set compares objects by identity; one entry means equal debts
    // everywhere, the purged device included.
    expect(new Set(vues.map(([, dues]) => JSON.stringify(dues))).size).toBe(1);
  },
);
