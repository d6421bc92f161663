import { secteurResolu } from "@/core/access/tables/secteurs";
import { baseCatalogue, baseOperations, detruireBases, ouvrirBases } from "@/core/data/bases";
import { hacherPin, nouveauSel, PIN_DEMO } from "@/core/device/codePin";
import { maintenantServeur } from "@/core/device/horloge";
import { secteurDemo } from "@/core/device/poste";
import { ecrireEnLot, lireCatalogueParType } from "@/writers/ecriture";

let enCours: Promise<void> | undefined;

/**
 * Fills the databases of the demonstration, unless somebody can already sign in to it. One installation at a time,
 * also when the application is open twice.
 */
export function installerDemo(): Promise<void> {
  const verrous = globalThis.navigator?.locks;
  enCours ??= (verrous ? verrous.request("mavek_demo", installer) : installer()).finally(() => {
    enCours = undefined;
  });
  return enCours;
}

async function installer(): Promise<void> {
  if ((await lireCatalogueParType("utilisateur")).length) return;
  await effacerReste();
  const sel = nouveauSel();
  const code = { sel, pinHash: await hacherPin(PIN_DEMO, sel) };
  const secteur = secteurResolu(secteurDemo());
  const { catalogue, operations } =
    secteur === "restauration"
      ? (await import("./restaurant/installerDemoRestaurant")).installerDemoRestaurant(
          maintenantServeur(),
          code,
        )
      : (await import("./sectors/installerDemoSecteur")).installerDemoSecteur(
          secteur,
          maintenantServeur(),
          code,
        );
  await ecrireEnLot(operations, baseOperations);
  await ecrireEnLot(catalogue.documents, baseCatalogue);
  // Last: the staff is what tells that the rest is there.
  await ecrireEnLot(catalogue.equipe, baseCatalogue);
}

/** What an installation that was cut short had written. */
async function effacerReste(): Promise<void> {
  const contenus = await Promise.all([baseCatalogue.info(), baseOperations.info()]);
  if (contenus.every(({ doc_count }) => doc_count === 0)) return;
  await detruireBases();
  ouvrirBases();
}
