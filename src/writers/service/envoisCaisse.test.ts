import "@/core/data/navigateurEssai";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ouvrirAppareil, repliquerAppareils, viderAppareils } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import type { ArticleCommande, Commande, EnvoiCaisse, FinEnvoi, Ligne } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { commandesOuvertes, numeroCommande } from "@/domain/orders/commandes";
import {
  envoisEnAttenteCaisse,
  envoisMaintenus,
  envoisRefusesARelancer,
  issueEnvoi,
  issuesEnvoisServeur,
} from "@/domain/service/envoisCaisse";
import { journal, lire } from "../baseEssai";
import { cloturerCommande, ouvrirCommande, transfererCommande } from "../orders/commandes";
import { envoyerLignes } from "../orders/lignes";
import {
  envoyerAdditionCaisse,
  envoyerCommandeCaisse,
  marquerAdditionsImprimees,
  refuserEnvoiCaisse,
  retirerEnvoiCaisse,
  validerEnvoiCaisse,
} from "./envoisCaisse";

const [SERVEUSE, CAISSIER] = ["utilisateur:awa", "utilisateur:joel"] as const;
const DEJA_TRAITE = "La caisse a déjà traité cet envoi.";

const article = (nom: string, prix: number, qte = 1): ArticleCommande => ({
  produitId: `produit:${nom}`,
  nom,
  prix,
  qte,
  station: "bar",
});
const menu: ArticleCommande = {
  ...article("menu", 4_000),
  formule: true,
  servis: [{ produitId: "produit:poulet", nom: "poulet", station: "cuisine" }],
};

beforeEach(() => {
  ouvrirAppareil("caisse");
});
afterEach(viderAppareils);

async function magasin() {
  await charger();
  return donneesLocales.getState();
}

async function commander(articles: ArticleCommande[], options = {}, table = "table:5") {
  const commande = await ouvrirCommande(table, SERVEUSE, 1, tirerId("commande"));
  const envoi = await envoyerCommandeCaisse(commande, articles, {
    id: tirerId("envoi_caisse"),
    libelle: "T5",
    parId: SERVEUSE,
    ...options,
  });
  return { commande, envoi };
}

/** As the card of the till does, with everything kept. */
const valider = async (envoi: EnvoiCaisse, gardes = envoi.articles ?? [], retires: string[] = []) =>
  validerEnvoiCaisse(await magasin(), envoi, { gardes, retires, libelle: "T5", caissierId: CAISSIER });

const lignesEcrites = async () =>
  (await lire<Ligne>("ligne")).map(({ _id, nom }) => `${_id.split(":").slice(2).join(":")} ${nom}`).sort();

test("a validated send leaves lines of the waiter with fixed ids, one outcome and its traces", async () => {
  const { commande, envoi } = await commander([article("bière", 650, 2), article("jus", 700), menu], {
    demandeId: "demande_table:1",
  });
  expect(envoi.total).toBe(6_000);
  const [biere, , formule] = envoi.articles as [ArticleCommande, ArticleCommande, ArticleCommande];
  await valider(envoi, [biere, formule], ["jus"]);

  expect(await lignesEcrites()).toEqual(["01 bière", "03 menu", "03:01 poulet"]);
  for (const ligne of await lire<Ligne>("ligne"))
    expect(ligne).toMatchObject({
      commandeId: commande._id,
      parId: SERVEUSE,
      valideParId: CAISSIER,
      envoiCaisseId: envoi._id,
      demandeId: "demande_table:1",
    });
  expect(await lire<FinEnvoi>("envoi_caisse_fin")).toMatchObject([
    { statut: "validee", parId: CAISSIER, retires: ["jus"], appareil: expect.any(String) },
  ]);
  expect(await journal()).toEqual([
    "commande.ouverture | table:5",
    "caisse.envoi | T5 · 4 articles",
    "commande.envoi | 2 article(s)",
    "caisse.validation | T5 · 3 articles",
  ]);

  await expect(valider(envoi)).rejects.toThrow(DEJA_TRAITE);
  await expect(
    refuserEnvoiCaisse(donneesLocales.getState(), envoi, {
      motif: "Trop tard",
      libelle: "T5",
      caissierId: CAISSIER,
    }),
  ).rejects.toThrow(DEJA_TRAITE);
  await expect(retirerEnvoiCaisse(donneesLocales.getState(), envoi, SERVEUSE)).rejects.toThrow(DEJA_TRAITE);
  expect(await lignesEcrites()).toHaveLength(3);
});

test("200 articles go in one send, one more writes nothing", async () => {
  const commande = await ouvrirCommande("table:5", SERVEUSE, 1, tirerId("commande"));
  const envoyer = (n: number) =>
    envoyerCommandeCaisse(commande, Array(n).fill(article("eau", 400)), {
      id: tirerId("envoi_caisse"),
      libelle: "T5",
      parId: SERVEUSE,
    });
  await expect(envoyer(201)).rejects.toThrow("200 articles au plus par envoi");
  expect(await lire("envoi_caisse")).toEqual([]);
  await valider(await envoyer(200));
  expect(await lire("ligne")).toHaveLength(200);
});

test("the till sees what was sent first at the top", async () => {
  const ids = ["envoi_caisse:c", "envoi_caisse:a", "envoi_caisse:b"];
  for (const [rang, id] of ids.entries()) await commander([article("eau", 400)], { id }, `table:${rang}`);
  expect(envoisEnAttenteCaisse(await magasin()).map(({ _id }) => _id)).toEqual(ids);
});

test("a validation that the device refuses leaves nothing half done, and the next try completes it once", async () => {
  const { envoi } = await commander([article("bière", 650, 2), menu]);
  vi.spyOn(baseOperations, "bulkDocs").mockRejectedValueOnce(new Error("QuotaExceededError"));
  await expect(valider(envoi)).rejects.toThrow("QuotaExceededError");
  expect([await lire("ligne"), await lire("envoi_caisse_fin")]).toEqual([[], []]);
  expect(envoisEnAttenteCaisse(await magasin())).toHaveLength(1);

  // Two presses at the same moment.
  const essais = await Promise.allSettled([valider(envoi), valider(envoi)]);
  expect(essais.map(({ status }) => status).sort()).toEqual(["fulfilled", "rejected"]);
  expect(await lignesEcrites()).toEqual(["01 bière", "02 menu", "02:01 poulet"]);
  expect(envoisEnAttenteCaisse(await magasin())).toEqual([]);
});

test("articles of a bill settled meanwhile go on a further bill where its table is now", async () => {
  const { commande, envoi } = await commander([article("bière", 650)]);
  const demande = await envoyerAdditionCaisse(commande, 0, SERVEUSE, tirerId("envoi_caisse"));
  await transfererCommande(
    {
      commandeId: commande._id,
      deTableId: "table:5",
      versTableId: "table:9",
      numero: 1,
      detail: "T5 → T9",
      parId: SERVEUSE,
    },
    tirerId("transfert"),
  );
  const voisine = await ouvrirCommande("table:9", "utilisateur:eric", 3, tirerId("commande"));
  await cloturerCommande(commande._id, CAISSIER);
  expect(envoisEnAttenteCaisse(await magasin())).toMatchObject([
    { _id: envoi._id, tableActuelle: "table:9", reglee: true },
  ]);

  const [ligne] = await valider(envoi);
  const donnees = await magasin();
  const [, nouvelle] = commandesOuvertes(donnees) as [Commande, Commande];
  expect(commandesOuvertes(donnees)[0]?._id).toBe(voisine._id);
  expect(nouvelle).toMatchObject({
    _id: `commande:envoi-${envoi._id.slice(13)}`,
    tableId: "table:9",
    serveurId: SERVEUSE,
  });
  expect(numeroCommande(donnees, nouvelle)).toBe(4);
  expect(ligne).toMatchObject({ commandeId: nouvelle._id, tableId: "table:9" });

  await marquerAdditionsImprimees([envoi, demande, demande], CAISSIER);
  expect((await lire<FinEnvoi>("envoi_caisse_fin")).map(({ statut }) => statut)).toEqual([
    "validee",
    "imprimee",
  ]);
});

test("articles of a settled bill that owes money again stay on it", async () => {
  const { commande, envoi } = await commander([article("bière", 650)]);
  await cloturerCommande(commande._id, CAISSIER);
  const ids = { prefixe: tirerId("ligne") };
  await envoyerLignes(commande, [article("jus", 700)], { parId: SERVEUSE, ...ids });
  expect((await valider(envoi)).map(({ commandeId }) => commandeId)).toEqual([commande._id]);
});

const SECONDES: [string, (envoi: EnvoiCaisse) => Promise<unknown>][] = [
  ["validates too", (envoi) => valider(envoi)],
  [
    "refuses",
    (envoi) =>
      refuserEnvoiCaisse(donneesLocales.getState(), envoi, {
        motif: "Table à vérifier",
        libelle: "T5",
        caissierId: "utilisateur:nadia",
      }),
  ],
  ["takes it back", (envoi) => retirerEnvoiCaisse(donneesLocales.getState(), envoi, SERVEUSE)],
];

test.each(SECONDES)(
  "one till validates a send while another device, out of touch, %s: cooked and billed once everywhere",
  async (_, faire) => {
    const { commande, envoi } = await commander([article("bière", 650, 2), menu]);
    await repliquerAppareils();
    await valider(envoi);
    ouvrirAppareil("terrasse");
    await faire(envoi);
    await repliquerAppareils();

    for (const appareil of ["caisse", "terrasse"] as const) {
      ouvrirAppareil(appareil);
      expect(await lignesEcrites()).toEqual(["01 bière", "02 menu", "02:01 poulet"]);
      const donnees = await magasin();
      const maintenant = Date.now();
      expect(envoisEnAttenteCaisse(donnees)).toEqual([]);
      expect(issueEnvoi(donnees, envoi._id)).toMatchObject({ statut: "validee", parId: CAISSIER });
      // Nobody is invited to order it again, even who had already heard of a refusal.
      expect(envoisRefusesARelancer(donnees, (id) => id === commande._id, maintenant)).toEqual([]);
      const vues = new Set([`envoi_caisse_fin:${envoi._id}:refusee`]);
      expect(issuesEnvoisServeur(donnees, SERVEUSE, vues, maintenant)).toMatchObject([
        { fin: { statut: "validee" } },
      ]);

      expect(envoisMaintenus(donnees, [envoi._id])).toMatchObject([{ _id: envoi._id }]);

      const repris = await envoyerCommandeCaisse(commande, [article("bière", 650, 3)], {
        id: tirerId("envoi_caisse"),
        libelle: "T5",
        parId: SERVEUSE,
        repriseDe: envoi._id,
      });
      await expect(valider(repris)).rejects.toThrow("Déjà en préparation");
      await refuserEnvoiCaisse(donneesLocales.getState(), repris, {
        motif: "Commande en double",
        libelle: "T5",
        caissierId: CAISSIER,
      });
      // Taken back once more, it is still the same round.
      const encore = await envoyerCommandeCaisse(commande, [article("bière", 650)], {
        id: tirerId("envoi_caisse"),
        libelle: "T5",
        parId: SERVEUSE,
        repriseDe: repris._id,
      });
      await expect(valider(encore)).rejects.toThrow("Déjà en préparation");
      await refuserEnvoiCaisse(donneesLocales.getState(), encore, {
        motif: "Commande en double",
        libelle: "T5",
        caissierId: CAISSIER,
      });
      expect(await lignesEcrites()).toHaveLength(3);
    }
  },
);
