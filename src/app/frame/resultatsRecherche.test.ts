/*
 * Runs the search on a small set of data and the real navigation table, and checks which results
 * come back, in which order and what opening them does. The helper limits the links to the given
 * paths, which stands for what one person may open, and hands back spies for both ways of opening.
 * Expected keys are compared as whole lists, so a change of order or of a limit fails here too.
 */
import { expect, it, vi } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { resultatsRecherche } from "./resultatsRecherche";
import { routesNavigation } from "./routesNavigation";

/**
 * Ticket t2 carries a client name of its own, "Crémerie du Port", while the client with that id is
 * called Jean. A match on "crem" therefore proves that the name on the ticket is searched.
 */
const donnees = listesEssai({
  categories: [{ _id: "c1", nom: "Épicerie" }],
  produits: [
    {
      _id: "p1",
      nom: "Crème fraîche",
      prix: 1500,
      actif: true,
      categorieId: "c1",
      codeBarre: "6001234567890",
    },
    { _id: "p2", nom: "Crème glacée", prix: 2000, actif: false, categorieId: "c1" },
    { _id: "p3", nom: "Pain", prix: 200, actif: true, categorieId: "partie" },
  ],
  clients: [
    { _id: "client:a&b", nom: "Éléonore Crémieux", telephone: "699 11 22 33", plafond: 0 },
    { _id: "client:2", nom: "Jean", plafond: 0 },
  ],
  paiements: [{ mode: "ardoise", clientId: "client:a&b", montant: 5000, commandeId: "v1" }],
  tickets: Array.from({ length: 7 }, (_, i) => ({
    _id: `t${i}`,
    numero: `P1-00000${i}`,
    net: 1000 * i,
    ...(i === 2 && { client: { id: "client:2", nom: "Crémerie du Port" } }),
  })),
});

/**
 * Filtering the table keeps its order, so the order of the arguments doesn't matter: "/stock",
 * "/vente", "/clients" come back as sale, clients, stock.
 */
function chercher(recherche: string, ...chemins: string[]) {
  const aller = vi.fn();
  const onFacture = vi.fn();
  const liens = routesNavigation.filter(({ vers }) => chemins.includes(vers));
  const resultats = resultatsRecherche(recherche, { donnees, liens, aller, onFacture });
  return { resultats, cles: resultats.map(({ cle }) => cle), aller, onFacture };
}

it("lists the allowed actions, then every page, before anything is typed", () => {
  expect(chercher("  ", "/stock", "/vente", "/clients").cles).toEqual([
    "action:/vente",
    "action:/stock?filtre=alerte",
    "page:/vente",
    "page:/clients",
    "page:/stock",
  ]);
});

it("finds people, articles and tickets where the person may open them, whatever the accents", () => {
  const tout = ["/vente", "/clients", "/rapports"];
  const { resultats, aller, onFacture } = chercher("CREM", ...tout);
  expect(resultats.map(({ cle, detail }) => [cle, detail])).toEqual([
    ["client:client:a&b", "699 11 22 33 · doit 5 000 F"],
    ["article:p1", "1 500 F · Épicerie"],
    ["ticket:t2", expect.stringContaining("2 000 F · Crémerie du Port")],
  ]);
  // Three results are opened but two paths are expected, because the ticket goes through
  // onFacture.
  for (const { ouvrir } of resultats) ouvrir();
  expect(aller.mock.calls).toEqual([
    ["/clients?client=client%3Aa%26b"],
    ["/vente?q=Cr%C3%A8me%20fra%C3%AEche"],
  ]);
  expect(onFacture).toHaveBeenCalledWith(donnees.tickets[2]);

  expect(chercher("fraic crem", "/vente").cles).toEqual(["article:p1"]);
  expect(chercher("crem", "/admin").cles).toEqual([]);
  // All seven numbers match; the walk from the end stops at the fifth, t2.
  expect(chercher("p1-", "/rapports").cles).toEqual(["t6", "t5", "t4", "t3", "t2"].map((t) => `ticket:${t}`));
  expect(chercher("p", "/rapports").cles).toEqual(["page:/rapports", "action:/rapports"]);
});

it("finds a scanned article on the stock screen of somebody who doesn't sell, among clients without a phone", () => {
  const { resultats, cles, aller } = chercher(" 6001234567890 ", "/stock", "/clients");
  expect(cles).toEqual(["article:p1"]);
  // The digits of the same code as typed on a French keyboard without Shift: - is 6, à is 0, & is
  // 1.
  const surClavierFrancais = `-àà&é"'(-è_çà`;
  expect(chercher(surClavierFrancais, "/stock").cles).toEqual(["article:p1"]);
  resultats[0]?.ouvrir();
  expect(aller).toHaveBeenCalledWith("/stock?q=Cr%C3%A8me%20fra%C3%AEche");
  // The category "partie" isn't in the list, so the price stands alone.
  expect(chercher("pain", "/stock").resultats[0]?.detail).toBe("200 F");
});
