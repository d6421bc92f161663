/*
 * Checks that a change made to a record stands over the earlier ones, even when the clock of
 * another device ran ahead, and that pressing twice doesn't record it twice. Changes are documents
 * of their own beside the first record, and the domain functions work out the current state from
 * all of them. That state is read from the loaded data, hence the `charger()` between a write and
 * the check that follows it.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { appareilNeuf } from "@/core/data/appareilEssai";
import { baseCatalogue, baseOperations } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { comptesClients } from "@/domain/customers/comptesClients";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { stockCourant } from "@/domain/stock/niveaux";
import { fenetreConservation } from "@/replication/fenetreConservation";
import { lire } from "./baseEssai";
import { creerClient, modifierClient } from "./customers/clients";
import { embaucherEmploye, modifierEmploye } from "./staff/personnel";
import { enregistrerInventaire } from "./stock/inventaires";
import { type ChampsMouvement, enregistrerMouvementStock } from "./stock/mouvements";

appareilNeuf();

const AWA = "utilisateur:awa";
const CLIENT = { nom: "Mme Ngo", telephone: "", note: "", plafond: 0 };
const SAC = { articleId: "article:ciment", theorique: 0, cout: 5_000 };
const DANS_60_JOURS = new Date(Date.now() + 60 * 86_400_000).toISOString();

/** A phone whose date is 60 days ahead writes at that date. */
async function telephone(...documents: object[]) {
  // The date and the device come last in the spread, so they override whatever the document holds.
  // These documents go straight to the database without a `remplace`: their date alone puts them
  // ahead.
  const ecrits = documents.map((document) => ({ ...document, creeLe: DANS_60_JOURS, appareil: "Téléphone" }));
  await baseOperations.bulkDocs(ecrits);
  await charger();
}

test("what a phone whose date runs ahead has changed gives way to whoever changes it next", async () => {
  const article = {
    _id: SAC.articleId,
    type: "article",
    nom: "Ciment",
    unite: "sac",
    actif: true,
    cout: 5_000,
  };
  await baseCatalogue.put({ ...article, creeLe: "2026-01-01T00:00:00.000Z" });
  const { _id: clientId } = await creerClient(CLIENT, AWA, "client:ngo");
  const employe = {
    nom: "Nadège",
    poste: "Cuisine",
    contrat: { type: "cdi", debut: "2026-01-05" },
    salaire: { montant: 100_000, periode: "mois" },
  } as const;
  const { _id: employeId } = await embaucherEmploye(employe, AWA, "employe:nadege");
  await telephone(
    { ...CLIENT, _id: "fiche_client:tel", type: "fiche_client", clientId, nom: "Mme Ngono" },
    { ...employe, _id: "employe_modif:tel", type: "employe_modif", employeId, poste: "Salle" },
    { _id: "inventaire:tel", type: "inventaire", lignes: [{ ...SAC, compte: 4_321 }] },
  );
  const donnees = () => donneesLocales.getState();
  // Reads the state again at each call, so the same function shows the records before and after
  // each change.
  const fiche = () => ({
    client: comptesClients(donnees()).get(clientId)!.client,
    employe: fichesEmployes(donnees()).get(employeId)!,
    sacs: stockCourant(donnees()).get(SAC.articleId)?.quantite,
  });
  // The phone's versions must stand first, or the changes below would have nothing to overtake.
  expect(fiche()).toMatchObject({ client: { nom: "Mme Ngono" }, employe: { poste: "Salle" }, sacs: 4_321 });

  // Two rounds, because overtaking the phone once isn't enough: the second change must also come
  // after the first, while the phone's version is still dated later than both. `modifierFiche`
  // does it by naming in `remplace` the change that stood.
  for (const [rang, sacs] of [1_234, 1_200].entries()) {
    const { client, employe: avant } = fiche();
    await modifierClient(client, { ...CLIENT, nom: `Mme Ngo ${rang}` }, AWA, `fiche_client:${rang}`);
    await modifierEmploye(avant, { ...employe, poste: `Chef ${rang}` }, AWA, `employe_modif:${rang}`);
    await enregistrerInventaire({ lignes: [{ ...SAC, compte: sacs }] }, AWA, `inventaire:${rang}`);
    await charger();
    expect(fiche()).toMatchObject({
      client: { nom: `Mme Ngo ${rang}` },
      employe: { poste: `Chef ${rang}` },
      sacs,
    });
  }
  // What leaves now is taken off the count of today.
  const perte: ChampsMouvement = {
    nature: "perte",
    motif: "casse",
    lignes: [{ articleId: SAC.articleId, quantite: 5 }],
  };
  await enregistrerMouvementStock(perte, AWA, "mouvement:casse");
  await charger();
  // 1,200 counted in the second round, less the 5 broken: neither the phone's 4,321 nor the first
  // count of 1,234 plays a part.
  expect(fiche().sacs).toBe(1_195);
  // Sales since that count stay on the device as long as the level needs them.
  const dans = Date.now() + 40 * 86_400_000;
  // Forty days on, the phone's count is still dated twenty days ahead, and seven days of keeping
  // would reach back only to day 33.
  const { articles, inventaires } = donnees();
  const fenetre = fenetreConservation({ maintenant: dans, jours: 7, articles, inventaires });
  // ISO instants in one format compare as text in order of time. The window for stock must open no
  // later than the count of 1,200, the last one made here.
  expect(fenetre!.stock <= inventaires.find(({ _id }) => _id === "inventaire:1")!.creeLe).toBe(true);
});

// Each press uses the same id, `fiche_client:1`. For `modifierFiche`, the same words under a taken
// id are an earlier try and write nothing, while other words become a new change under a drawn id,
// which replaces the first.
test("a second press completes the change of the first, or adds what was corrected since", async () => {
  const avant = await creerClient(CLIENT, AWA, "client:ngo");
  const modifier = (nom: string) => modifierClient(avant, { ...CLIENT, nom }, AWA, "fiche_client:1");
  await modifier("Mme Ngono");
  await modifier("Mme Ngono");
  expect(await lire("fiche_client")).toHaveLength(1);
  await modifier("Mme Ngonon");
  await charger();
  expect(comptesClients(donneesLocales.getState()).get(avant._id)?.client.nom).toBe("Mme Ngonon");
  // One entry for the creation, one for the first change and one for the correction; the repeated
  // press leaves none.
  expect(await lire("audit")).toHaveLength(3);
});
