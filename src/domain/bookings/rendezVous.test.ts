/*
 * Checks appointments as read back from their changes and steps: whose they are, and what a visit
 * comes to once its bill is merged into another. Both tests start from the same lists; the second
 * puts orders, lines and a merge over them.
 */
import { expect, test } from "vitest";
import { listesEssai } from "@/core/data/listesEssai";
import { comptesRendezVous, historiqueClientRendezVous, vueRendezVous } from "./rendezVous";

/**
 * Takes a single digit: the day is placed after a fixed 0.
 */
const le = (jour: number) => `2027-03-0${jour}T10:00:00.000Z`;
const prestations = [{ produitId: "produit:coupe", nom: "Coupe", prix: 3_000, duree: 30 }];
/**
 * `rdv:deplace` moves from the 1st to the 5th, and `rdv:arrivee` has a closed order, which turns
 * an arrival into "termine".
 */
const donnees = listesEssai({
  rdvs: [
    { _id: "rdv:deplace", client: { nom: "Awa", clientId: "client:awa" }, debut: le(1), prestations },
    { _id: "rdv:absente", client: { nom: "A. Ngo", telephone: "+237677123456" }, debut: le(2), prestations },
    { _id: "rdv:arrivee", client: { nom: "AWÀ" }, debut: le(3), prestations },
    { _id: "rdv:autre", client: { nom: "Fatou", telephone: "12" }, debut: le(4), prestations },
  ],
  rdvModifs: [
    { rdvId: "rdv:deplace", client: { nom: "Awa", clientId: "client:awa" }, debut: le(5), prestations: [] },
  ],
  rdvEtapes: [
    { rdvId: "rdv:absente", etape: "confirme" },
    { rdvId: "rdv:absente", etape: "absent" },
    { rdvId: "rdv:arrivee", etape: "arrive", commandeId: "commande:1" },
  ],
  clotures: [{ commandeId: "commande:1" }],
});

test("a client's appointments are theirs by record, phone or name, as they stand now", () => {
  // Each appointment found matches in its own way: `rdv:deplace` by record, `rdv:absente` by phone
  // despite another name and the prefix, `rdv:arrivee` by name despite capitals and the accent.
  // `rdv:autre` shares none of them.
  const awa = { clientId: "client:awa", nom: "Awa", telephone: "6 77 12 34 56" };
  const siens = historiqueClientRendezVous(vueRendezVous(donnees), awa);
  // The latest comes first, by the moved date: sorted by its first date, `rdv:deplace` would come
  // last. "absent" also wins over the earlier "confirme".
  expect(siens.map(({ _id, debut, statut }) => [_id, debut, statut])).toEqual([
    ["rdv:deplace", le(5), "prevu"],
    ["rdv:arrivee", le(3), "termine"],
    ["rdv:absente", le(2), "absent"],
  ]);
});

test("a visit put on a room is told without the nights", () => {
  const chambre = {
    ...donnees,
    ...listesEssai({
      commandes: [{ _id: "commande:1" }, { _id: "commande:chambre" }],
      fusions: [{ commandeId: "commande:1", dansCommandeId: "commande:chambre" }],
      lignes: [
        { commandeId: "commande:1", prix: 3_000, qte: 1 },
        { commandeId: "commande:chambre", prix: 40_000, qte: 1 },
      ],
      rdvs: donnees.rdvs,
      rdvEtapes: donnees.rdvEtapes,
    }),
  };
  const visite = vueRendezVous(chambre).find(({ _id }) => _id === "rdv:arrivee");
  // The merged bill holds 43,000, but only the 3,000 of the visit's own line may show. With no
  // payment in the lists, all of it remains due.
  expect(visite && comptesRendezVous(chambre, visite)).toMatchObject({ total: 3_000, paye: 0, reste: 3_000 });
});
