/*
 * Checks how a supplier's invoice is filled in from a delivery, and when its number is reported as
 * entered before. One test fills the local store, then goes through the choice of delivery, the
 * amount with and without the right to see costs, and the reserves. Its steps depend on their
 * order, since the role set midway stays for the rest.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { donneesLocales } from "@/core/data/donneesLocales";
import { listesEssai } from "@/core/data/listesEssai";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { changerLivraison, facturer, livraisonsDe, reservesFacture } from "./factureSaisie";

/**
 * A delivery of 24 pieces at 500, so worth 12 000 before any deposit.
 */
const recue = (_id: string, fournisseur: string, reference: string) => ({
  _id,
  nature: "reception" as const,
  fournisseur,
  reference,
  lignes: [{ articleId: "biere", quantite: 24, cout: 500 }],
});

test("an invoice takes up the delivery that waits for it, and its number is told when it was entered before", () => {
  donneesLocales.setState(
    listesEssai({
      mouvements: [
        // Billed on the same paper as another.
        recue("m:0", "Nord", "BL 0"),
        recue("m:1", "Nord", "BL 1"),
        { ...recue("m:2", "Nord", "BL 2"), consigne: 2_000 },
        recue("m:3", " nord ", "BL 3"),
        recue("m:4", "Sud", "BL 4"),
      ],
      facturesFournisseurs: [
        {
          _id: "f:3",
          fournisseur: "Nord",
          receptionId: "m:3",
          numero: "FA 3",
          date: "2027-03-01",
          montant: 12_000,
        },
      ],
      receptionsFacturees: [{ receptionId: "m:0", factureId: "f:3" }],
    }),
  );
  // Case and outer spaces in the name don't matter. Of the Nord deliveries, m:3 is out because f:3
  // names it, and m:0 because receptionsFacturees ties it to the same invoice.
  expect(livraisonsDe("NORD").map(({ mouvement }) => mouvement._id)).toEqual(["m:2", "m:1"]);
  // What it cost is for those who may know.
  expect(facturer("m:2")).toEqual({ receptionId: "m:2", montant: 0, numero: "BL 2" });
  sessionUtilisateur.setState({ utilisateur: { role: "gerant" } as never });
  // 24 × 500 = 12 000, plus the consigne of 2 000.
  expect(facturer("m:2").montant).toBe(14_000);
  const choisie = changerLivraison({ receptionId: "", montant: 0, numero: "FA 9" }, "m:2");
  // The amount was still 0 and is filled in; the number already typed is kept.
  expect(choisie).toEqual({ receptionId: "m:2", montant: 14_000, numero: "FA 9" });
  // An amount that was changed by hand survives a change of delivery.
  expect(changerLivraison({ ...choisie, montant: 12_500 }, "m:1").montant).toBe(12_500);
  // Values that came from the delivery go away with it.
  expect(changerLivraison(facturer("m:2"), "")).toEqual({ receptionId: "", montant: 0, numero: "" });

  const saisie = {
    fournisseur: "nord",
    montant: 12_000,
    date: "2027-03-02",
    echeance: "",
    receptionId: "",
    comprise: "",
  } as const;
  // Found again as "FA 3" of "Nord" despite case and a leading space, though the date differs. The
  // dots in the pattern accept whichever space separates the figures.
  expect(reservesFacture({ ...saisie, numero: " fa 3" }).numero).toMatch(/déjà saisie : 12.000.F/);
  for (const autre of [{ numero: "" }, { numero: "FA 3", fournisseur: "Sud" }])
    expect(reservesFacture({ ...saisie, ...autre }).numero).toBeUndefined();
});
