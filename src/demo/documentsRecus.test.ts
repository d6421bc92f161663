import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import { ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import { DEFINITIONS } from "@/core/data/documents/definitions";
import type { BonCommande } from "@/core/data/documents/stock";
import { lireDocument } from "@/core/data/lireDocument";
import { fenetreDesDonnees } from "@/core/data/replication/calculerFenetre";
import { formaterDateHeure } from "@/core/settings/dates";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { accordsComptables } from "@/domain/accounting/accordsEssai";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { chercherProduits, produitsActifs, rayonsVente } from "@/domain/catalogue/rayons";
import { activiteClients } from "@/domain/customers/activiteClients";
import { clientsDebiteurs, comptesClients, releveClient } from "@/domain/customers/comptesClients";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { forfaitsClients } from "@/domain/offers/forfaits";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { commandesClientsSuivies } from "@/domain/orders/commandesClients";
import { commandesComptoir } from "@/domain/orders/commandesComptoir";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { analyseStockPeriode } from "@/domain/purchasing/analyseStock";
import { apercuAchats } from "@/domain/purchasing/apercuAchats";
import { etatsBonsCommande } from "@/domain/purchasing/bonsCommande";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { bonsEnCours } from "@/domain/service/bonsEnCours";
import { demandesEnAttente } from "@/domain/service/demandesTables";
import { envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { bilanQuart } from "@/domain/service/quarts";
import { tablesSalle } from "@/domain/service/tablesSalle";
import { alertesEmploye } from "@/domain/staff/alertesEmploye";
import { soldeConges } from "@/domain/staff/conges";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { projeterPaie, SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import { libellesCotisations, reglagesPaieCourants } from "@/domain/staff/reglagesPaie";
import { stockCourant } from "@/domain/stock/niveaux";
import { etatNumerosSerie } from "@/domain/stock/series";
import { bilanSession } from "@/domain/till/bilanSession";
import { calculerRapportZ } from "@/domain/till/rapportZ";
import { soldeCompte } from "@/domain/till/soldes";
import { transactionsCaisse } from "@/domain/till/transactionsCaisse";
import { seancesJeux } from "@/domain/workshop/jeux";
import { travauxEtat } from "@/domain/workshop/travaux";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

const MAINTENANT = Date.parse("2027-03-10T15:40:00Z");
const CODE = { sel: "00", pinHash: "00" };
const [DEBUT, FIN] = ["2027-03-01T05:00:00.000Z", "2027-03-11T05:00:00.000Z"];
const FUSEAU = "Africa/Douala";

const documents = SECTEURS.flatMap(({ id }): DocumentBase[] => {
  const installer =
    id === "restauration" ? installerDemoRestaurant : installerDemoSecteur.bind(undefined, id as never);
  const { catalogue, operations } = installer(MAINTENANT, CODE);
  return [...catalogue.documents, ...catalogue.equipe, ...operations];
});

test("what the application writes is read as it stands", () => {
  for (const document of documents) {
    const lu = structuredClone(document);
    expect([document._id, lireDocument(lu) !== undefined]).toEqual([document._id, true]);
    expect(lu).toEqual(document);
  }
});

test("an order that was sent without a draft is read too", () => {
  const { brouillon, ...envoye } = documents.find(({ type }) => type === "bon") as BonCommande;
  expect(lireDocument(envoye)).toBeDefined();
});

/** What each screen computes first. */
const CALCULS: Record<string, (donnees: Collections) => unknown> = {
  additions: (d) => additionsEnCours(d).map(({ _id }) => totauxCommande(d, _id)),
  salle: tablesSalle,
  comptoir: commandesComptoir,
  envois: envoisEnAttenteCaisse,
  demandes: demandesEnAttente,
  stations: (d) =>
    ["bar", "cuisine"].map((station) => bonsEnCours(d, station, { historique: DEBUT, journee: DEBUT })),
  quarts: (d) => d.quarts.map((quart) => bilanQuart(d, quart, FIN)),
  rayons: (d) => rayonsVente(d.produits, d.categories, d.modeles),
  recherche: (d) => chercherProduits(produitsActifs(d.produits), "bi"),
  comptes: (d) => [clientsDebiteurs(d), ...[...comptesClients(d).keys()].map((id) => releveClient(d, id))],
  activite: activiteClients,
  fidelite: comptesFidelite,
  forfaits: (d) => forfaitsClients(d, MAINTENANT, FUSEAU),
  commandesClients: commandesClientsSuivies,
  reservations: vueReservations,
  stock: (d) => [
    stockCourant(d),
    { ...analyseStockPeriode(d, { maintenant: MAINTENANT, fuseau: FUSEAU, tauxTva: 0 }) },
  ],
  series: etatNumerosSerie,
  bons: (d) => etatsBonsCommande(d, "2027-03-10"),
  achats: (d) => apercuAchats(d, "2027-03-10", FUSEAU),
  caisses: (d) => d.sessions.map((session) => transactionsCaisse(d, bilanSession(d, session), () => "")),
  soldes: (d) => soldeCompte("banque", d, reglagesEtablissement(d.parametres[0]).tresorerie),
  rapport: (d) => rapportClotureJour(d, DEBUT, FIN, reglagesEtablissement(d.parametres[0])),
  z: (d) =>
    calculerRapportZ(d, {
      maintenant: FIN,
      debutService: DEBUT,
      fiscalite: { tva: true, taux: 19.25 },
      ouvertes: { nombre: 0, montant: 0 },
    }),
  jeux: seancesJeux,
  atelier: travauxEtat,
  personnel: (d) =>
    [...fichesEmployes(d).values()].map((fiche) => [
      soldeConges(d, fiche, "2027-03-10", 1.5),
      alertesEmploye(fiche, "2027-03-10"),
    ]),
  paie: (d) => {
    const { pays, monnaie } = reglagesEtablissement(d.parametres[0]);
    const reglages = reglagesPaieCourants(d.reglagesPersonnel, pays, monnaie);
    const contexte = {
      reglages,
      libelles: libellesCotisations(reglages, pays),
      maintenant: FIN,
      fuseau: FUSEAU,
    };
    return [...fichesEmployes(d).values()].map((fiche) =>
      projeterPaie(d, fiche, { mois: "2027-03", elements: SANS_ELEMENTS }, contexte),
    );
  },
  comptabilite: (d) => {
    const reglages = reglagesEtablissement(d.parametres[0]);
    const moment = { aujourdhui: "2027-03-10", taux: tauxTva(reglages) } as const;
    return ([undefined, "2027-03-07"] as const).map((premier) =>
      accordsComptables(d, reglages, { ...moment, premier }),
    );
  },
  conservation: (d) => fenetreDesDonnees(d, MAINTENANT),
  dates: (d) =>
    Object.values(d).flatMap((liste) => (liste as DocumentBase[]).map((un) => formaterDateHeure(un.creeLe))),
};

const HOSTILES: unknown[] = [
  undefined,
  null,
  true,
  "x",
  "9".repeat(200_000).concat("x"),
  1e308,
  -1,
  {},
  [],
  [null],
  [{}],
  { toString: 1 },
];

/** The same document with one of its fields, at any depth, replaced. */
function* alterer(valeur: unknown, hostile: unknown): Generator<unknown> {
  if (typeof valeur !== "object" || !valeur) return;
  const champs = valeur as Record<string, unknown>;
  for (const champ of Object.keys(champs)) {
    if (champ === "_id" || champ === "type") continue;
    yield { ...champs, [champ]: hostile };
    const premier = Array.isArray(champs[champ]) ? champs[champ].slice(0, 1) : champs[champ];
    for (const interieur of alterer(premier, hostile))
      yield { ...champs, [champ]: Array.isArray(premier) ? Object.values(interieur as object) : interieur };
  }
}

/** One document of each type with all its fields, each as some document of the demonstration has it. */
const exemples: Record<string, unknown> = Object.assign({}, ...documents);
const modeles = Object.entries(DEFINITIONS).map(([type, { forme }]) => {
  const modele: DocumentBase = { _id: `${type}:0`, type, creeLe: DEBUT };
  for (const [champ, sienne] of Object.entries<object>(forme.champs))
    Object.assign(modele, {
      [champ]: "valeurs" in sienne ? (sienne.valeurs as string[])[0] : exemples[champ],
    });
  return Object.assign(modele, ...documents.filter((document) => document.type === type)) as DocumentBase;
});

test("a day stays a day, whatever time another device gives it", () => {
  const lire = (texte: string) => {
    const document = JSON.parse(texte);
    lireDocument(document);
    return document;
  };
  for (const modele of modeles) {
    const texte = JSON.stringify(modele);
    expect(lire(texte.replace(/"(\d{4}-\d\d-\d\d)"/g, '"$1T15:00:00.000Z"'))).toEqual(lire(texte));
  }
});

test.each(HOSTILES.map((hostile) => [JSON.stringify(hostile)?.slice(0, 20), hostile]))(
  "a document that holds %s where it shouldn't stops no screen",
  (_nom, hostile) => {
    const recus = modeles.flatMap((modele) =>
      [...alterer(modele, hostile)].map((altere, n) => ({
        ...(altere as DocumentBase),
        _id: `${modele.type}:recu-${n}`,
      })),
    );
    const lus = recus.filter((document) => lireDocument(document));
    const donnees = listesDe([...documents, ...lus]);
    for (const [collection, liste] of Object.entries(donnees))
      (liste as DocumentBase[]).sort(ordreCollection(collection));
    for (const [nom, calculer] of Object.entries(CALCULS))
      expect(() => JSON.stringify(calculer(donnees)), nom).not.toThrow();
  },
);
