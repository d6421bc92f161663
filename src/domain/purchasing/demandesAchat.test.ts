/*
 * Small hand-made lists go through `etatsDemandesAchat`, and the states that come out feed the
 * grouping by supplier and the list of expenses to pay. The first test keeps one set of requests
 * and adds links, closed orders and deliveries step by step, so each expectation builds on the
 * earlier ones. The last one checks the entry rules at their limits, without any list.
 */
import { expect, test } from "vitest";
import type { DemandeAchat } from "@/core/data/documents/stock";
import { listesEssai } from "@/core/data/listesEssai";
import {
  depensesValideesAPayer,
  etatsDemandesAchat,
  regrouperDemandesParFournisseur,
  verifierDemandeAchat,
} from "./demandesAchat";

/**
 * The salt has no usual supplier, so its group is the empty text rather than `~libres`.
 */
const articles = [
  { _id: "biere", fournisseurId: "brasserie" },
  { _id: "menthe", fournisseurId: "marche" },
  { _id: "sel" },
];
const ligne = (nom: string, quantite: number, articleId?: string) => ({ nom, quantite, articleId });
/**
 * The id serves as creation date too, so "4" is the newest request and comes first in the states.
 */
const demande = (_id: string, champs: Partial<DemandeAchat>): Partial<DemandeAchat> => ({
  _id,
  creeLe: _id,
  nature: "achat",
  motif: "",
  ...champs,
});
const validee = (demandeId: string, champs: object = {}) =>
  ({ demandeId, decision: "validee", ...champs }) as const;

test("what was approved waits by usual supplier, each article once, until a standing order covers it", () => {
  // Requests 3 and 4 ask for 100 beers each, so a rejected or undecided request that slipped
  // through would show at once in the sums.
  const listes = {
    articles,
    demandesAchat: [
      demande("1", {
        lignes: [ligne("Sel", 1, "sel"), ligne("Bière", 24, "biere"), ligne("Menthe", 2, "menthe")],
      }),
      demande("2", {
        lignes: [ligne("Glace", 3), ligne("Bière", 12, "biere"), ligne("Parti", 1, "disparu")],
      }),
      demande("3", { lignes: [ligne("Bière", 100, "biere")] }),
      demande("4", { lignes: [ligne("Bière", 100, "biere")] }),
    ],
    decisionsDemandesAchat: [validee("1"), validee("2"), { demandeId: "3", decision: "rejetee" } as const],
  };
  // `champs` replaces whole lists, it doesn't add to them. Each group shrinks to its key, its
  // request ids, its quantities by article and the names of its free lines.
  const reste = (champs: object) => {
    const donnees = listesEssai({ ...listes, ...champs });
    const etats = etatsDemandesAchat(donnees);
    return {
      statuts: etats.map(({ statut }) => statut),
      groupes: regrouperDemandesParFournisseur(etats, donnees.articles).map(
        ({ cle, demandes, lignes, libres }) => [
          cle,
          demandes.map(({ _id }) => _id).join(),
          ...lignes.map(({ articleId, quantite }) => `${quantite} ${articleId}`),
          ...libres.map(({ nom }) => nom),
        ],
      ),
    };
  };
  // 24 from request 1 and 12 from request 2 make 36. The ids read "2,1" because the states come
  // newest first.
  const biere = ["brasserie", "2,1", "36 biere"];
  // Suppliers rank first, then the empty key, then the free lines. "Parti" names an article that
  // is no longer in the list, so it is grouped as free.
  const autres = [
    ["marche", "1", "2 menthe"],
    ["", "1", "1 sel"],
    ["~libres", "2", "Glace", "Parti"],
  ];
  expect(reste({})).toEqual({
    statuts: ["attente", "rejetee", "validee", "validee"],
    groupes: [biere, ...autres],
  });

  // Without `ids` the link has no article list, and it covers a line by comparing its group
  // instead.
  const lien = (demandeId: string, groupe: string, bonId: string, ids?: string[]) => ({
    demandeId,
    groupe,
    bonId,
    articles: ids,
  });
  // "hors-bon" is no cancelled order, so its link covers the ice and "Parti" for good. With the
  // beer on bon:1, request 2 has nothing left, while request 1 still lacks mint and salt.
  const bonsDemandesAchat = [
    lien("1", "brasserie", "bon:1", ["biere"]),
    lien("2", "brasserie", "bon:1", ["biere"]),
    lien("2", "~libres", "hors-bon"),
  ];
  expect(reste({ bonsDemandesAchat })).toEqual({
    statuts: ["attente", "rejetee", "commandee", "validee"],
    groupes: autres.slice(0, 2),
  });
  // The mint was ordered from the supplier that it had then.
  const ailleurs = [...bonsDemandesAchat, lien("1", "ancien", "bon:2", ["menthe", "sel"])];
  // `at(-1)` is request 1, the oldest. Its new link names the articles, so the group "ancien"
  // needn't match their present supplier.
  expect(reste({ bonsDemandesAchat: ailleurs }).statuts.at(-1)).toBe("commandee");

  // What was ordered stays so once its article is gone.
  const avant = [...bonsDemandesAchat.slice(0, 2), lien("2", "ancien", "bon:2", ["disparu"])];
  // The ice has no article id, so only its group could cover it, and "ancien" isn't `~libres`.
  expect(reste({ bonsDemandesAchat: avant }).groupes.at(-1)).toEqual(["~libres", "2", "Glace"]);

  // Only "annule" reopens what an order covered; "solde" leaves bon:2 standing.
  const cloturesBons = [
    { bonId: "bon:1", motif: "annule" },
    { bonId: "bon:2", motif: "solde" },
  ];
  // Nothing came with bon:1, so all 36 beers are to order again and request 2 falls back from
  // "commandee" to "validee".
  expect(reste({ bonsDemandesAchat: ailleurs, cloturesBons })).toEqual({
    statuts: ["attente", "rejetee", "validee", "validee"],
    groupes: [biere],
  });
  // Cancelled after all, for the sake of another article.
  const recue = (quantite: number) => ({
    bons: [{ _id: "bon:1", lignes: [{ articleId: "biere", quantite: 36 }] }],
    mouvements: [{ nature: "reception", bonId: "bon:1", lignes: [{ articleId: "biere", quantite }] }],
  });
  const groupesApres = (quantite: number) =>
    reste({ bonsDemandesAchat: ailleurs, cloturesBons, ...recue(quantite) }).groupes;
  // Deliveries are shared in the order of the request list, before the states are sorted. With 12
  // received, request 1 still lacks 12 and request 2 its whole 12, which makes 24. With 30,
  // request 1 gets its 24 and request 2 gets 6 of 12. With 36 the order came whole, so no group is
  // left.
  expect([groupesApres(36), groupesApres(12), groupesApres(30)]).toEqual([
    [],
    [["brasserie", "2,1", "24 biere"]],
    [["brasserie", "2", "6 biere"]],
  ]);
});

test("what the manager changed shows, and an expense waits for the till until it is paid", () => {
  const lignes = [ligne("Menthe", 2, "menthe"), ligne("Glace", 1)];
  const depense = { nature: "depense", motif: "Taxi", montant: 5000 } as const;
  // The decision on request 1 holds copies of its lines, which must count as unchanged: they are
  // compared by content, not by identity. Request 5 is approved without an amount, so the 5000
  // asked for stands. The cash movement "n" names no request and must pay none.
  const etats = etatsDemandesAchat(
    listesEssai({
      articles,
      demandesAchat: [
        demande("1", { lignes }),
        demande("2", { lignes }),
        ...["3", "4", "5", "6"].map((id) => demande(id, depense)),
      ],
      decisionsDemandesAchat: [
        validee("1", { lignes: lignes.map((une) => ({ ...une })) }),
        validee("2", { lignes: lignes.slice(0, 1) }),
        validee("3", { montant: 3000 }),
        validee("4", { montant: 5000 }),
        validee("5"),
      ],
      mouvementsCaisse: [{ _id: "m", demandeId: "4", montant: 5000 }, { _id: "n" }],
    }),
  );
  expect(etats.map(({ demande: { _id }, statut, modifiee }) => `${_id} ${statut} ${modifiee}`)).toEqual([
    "6 attente false",
    "5 validee false",
    "4 payee false",
    "3 validee true",
    "2 validee true",
    "1 validee false",
  ]);
  // Request 3 is paid at the 3000 granted, not the 5000 asked. The paid request 4 and the
  // undecided 6 stay out.
  expect(depensesValideesAPayer(etats).map(({ demande: { _id }, montant }) => [_id, montant])).toEqual([
    ["3", 3000],
    ["5", 5000],
  ]);
});

// A case without `refus` has to pass, which pins the limits as inclusive: 100 lines, a quantity of
// 1,000,000 and an amount of 100,000,000. Blank names don't count as lines, and " ab " is only two
// characters once trimmed.
test.each([
  { cas: "nothing", lignes: [ligne("  ", 1)], refus: "Ajoutez au moins un article." },
  { cas: "100 articles", lignes: Array(100).fill(ligne("Sel", 1_000_000)) },
  {
    cas: "101 articles",
    lignes: Array(101).fill(ligne("Sel", 1)),
    refus: "100 articles au plus par demande.",
  },
  { cas: "no quantity", lignes: [ligne("Sel", 0)], refus: "Indiquez une quantité pour chaque article." },
  { cas: "too much", lignes: [ligne("Sel", 1_000_001)], refus: "Indiquez une quantité pour chaque article." },
  { cas: "no amount", montant: 0, refus: "Indiquez le montant de la dépense." },
  { cas: "half a franc", montant: 0.5, refus: "Indiquez le montant de la dépense." },
  { cas: "the largest amount", montant: 100_000_000 },
  { cas: "more", montant: 100_000_001, refus: "Montant trop élevé pour une demande de dépense." },
  { cas: "no purpose", montant: 1, motif: " ab ", refus: "Indiquez à quoi sert la dépense." },
])("a request for $cas", ({ lignes, montant = 0, motif = "Taxi", refus }) => {
  const nature = lignes ? "achat" : "depense";
  const erreurs = verifierDemandeAchat({ nature, lignes: lignes ?? [], montant, motif });
  // Fields in order hold `false`, so the filter leaves just the messages, and a second refusal
  // would fail the case.
  expect(Object.values(erreurs).filter(Boolean)).toEqual(refus ? [refus] : []);
});
