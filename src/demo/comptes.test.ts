/*
 * Builds the accounting books of each trade's demonstration and compares them with the figures of
 * the other calculations. One book, made from the full two weeks, serves as reference for the
 * trade: it must agree with the screens, balance in each chart of accounts, and value past stock
 * correctly. The last test builds a second book from the few days a device would keep and expects
 * the same accounts.
 */
import "@/core/data/navigateurEssai";
import { describe, expect, it } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import { PLANS_COMPTABLES, type PlanComptable } from "@/core/settings/devises";
import { decalerJour } from "@/core/settings/jours";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { accordsComptables, livreEssai } from "@/domain/accounting/accordsEssai";
import { balanceParTiers } from "@/domain/accounting/balance";
import { bilan, compteResultat } from "@/domain/accounting/statements/etats";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { valeurStock } from "@/domain/stock/valorisation";
import { fenetreDesDonnees } from "@/replication/calculerFenetre";
import { dansFenetre } from "@/replication/dansFenetre";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

const CODE = { sel: "00", pinHash: "00" };
const MAINTENANT = Date.parse("2027-03-10T15:40:00Z");
const AUJOURDHUI = "2027-03-10";
const PLANS = Object.keys(PLANS_COMPTABLES) as PlanComptable[];

describe.each(SECTEURS.map(({ id }) => id))("the books of %s", (secteur) => {
  const { catalogue, operations } =
    secteur === "restauration"
      ? installerDemoRestaurant(MAINTENANT, CODE)
      : installerDemoSecteur(secteur, MAINTENANT, CODE);
  const frais = { momo: 1.5, carte: 2 };
  // The bank's was declared again since; Mobile Money is followed for two days only.
  const soldes = {
    banque: { montant: 950_000, le: "2027-03-08", avant: [{ montant: 900_000, le: "2027-02-26" }] },
    momo: { montant: 0, le: "2027-03-08" },
  } as const;
  // Replaces the settings before the lists are built, so that the books see the fees, the declared
  // balances and a history of four days.
  const fixes = [...catalogue.documents, ...catalogue.equipe].map((document) =>
    document.type === "parametres"
      ? { ...document, tresorerie: { frais, soldes }, parametres: { historique: 4 } }
      : document,
  );
  const donnees = listesDe([...fixes, ...operations]);
  const reglages = reglagesEtablissement(donnees.parametres[0]);
  const toutes = { aujourdhui: AUJOURDHUI, taux: tauxTva(reglages) } as const;
  const livre = livreEssai(donnees, reglages, toutes);

  it("say what the screens say, and balance in every chart on every day", () => {
    const { livres, ecrans } = accordsComptables(donnees, reglages, toutes);
    expect(livres).toEqual(ecrans);
    // Samples days 0, 3, 6, 9 and 12 back, since each one is worked out for every chart.
    for (let jour = 0; jour < 14; jour += 3)
      for (const plan of PLANS) {
        const au = decalerJour(AUJOURDHUI, -jour);
        const periode = { du: "2027-03-01", au, exercice: "2027-01-01" } as const;
        const { totaux, passif } = bilan(plan, livre, periode);
        // The two totals are the two sides of the balance sheet. The last line of the income
        // statement must also appear among the liabilities, which ties the two statements
        // together.
        expect(totaux[0]).toBe(totaux[1]);
        const resultat = compteResultat(plan, livre, { du: "2027-01-01", au }).at(-1)?.montants[0];
        expect(passif.map(({ montants }) => montants[0])).toContain(resultat);
      }
  });

  it("value the stock of each past day as it was that evening", () => {
    for (let jour = 1; jour < 14; jour += 4) {
      const au = decalerJour(AUJOURDHUI, -jour);
      // Takes the lists as of 05:00 UTC, which is 06:00 in Douala, the hour at which the
      // demonstration's days change, so late sales still count for the evening before.
      const soir = listesDe([...fixes, ...operations], `${decalerJour(au)}T05:00:00.000Z`);
      const balance = balanceParTiers(livre, { du: au, au, exercice: "2027-01-01" });
      // Account 311 may be absent from the balance; it then counts as zero and must meet a stock
      // worth zero.
      expect([au, balance.find(({ compte }) => compte === "311")?.solde ?? 0]).toEqual([
        au,
        valeurStock(calculerStock(soir)),
      ]);
    }
  });

  it("come to the same on a device that has forgotten all but four days", () => {
    const fenetre = fenetreDesDonnees(donnees, MAINTENANT);
    // Settings, catalogue and team are kept whole; the window sorts out operations alone. Without
    // a window nothing would be kept, and the comparison of accounts would fail.
    const gardes = operations.filter((document) => fenetre && dansFenetre(document, fenetre));
    const reste = listesDe([...fixes, ...gardes]);
    // The first day kept is the 7th: the 7th, 8th, 9th and 10th make the four days of the history
    // setting.
    const moment = { ...toutes, premier: "2027-03-07" } as const;
    const { livres, ecrans } = accordsComptables(reste, reglages, moment);
    expect(livres).toEqual(ecrans);
    const periode = { du: moment.premier, au: AUJOURDHUI, exercice: "2027-01-01" } as const;
    const comptes = (ecritures: typeof livre) =>
      Object.fromEntries(
        balanceParTiers(ecritures, periode).flatMap(({ compte, tiers = "", debit, credit, solde }) => {
          // Accounts compare as text, so "311" comes before "6" and gives its balance, while "701"
          // gives only the movements of the period. Income and expenses of the forgotten days
          // cannot be found again in the shorter book, but balances must be carried into it. Zero
          // amounts are dropped, so an account at zero equals one that is absent.
          const montant = compte < "6" ? solde : debit - credit;
          // Earlier results are in what the owner put in, and VAT comes from reports that round by day.
          return montant && !["104", "12", "4431"].includes(compte) ? [[`${compte} ${tiers}`, montant]] : [];
        }),
      );
    expect(comptes(livreEssai(reste, reglages, moment))).toEqual(comptes(livre));
  });
});
