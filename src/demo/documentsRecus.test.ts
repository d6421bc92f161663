import { articlesVendus } from "@/domain/reports/articlesVendus";
import "@/core/data/navigateurEssai";
import { expect, test, vi } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import { COLLECTIONS_VIDES, ordreCollection } from "@/core/data/collections";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase, IdDe } from "@/core/data/documents/commun";
import { DEFINITIONS } from "@/core/data/documents/definitions";
import type { Jour } from "@/core/data/documents/formes";
import type { BonCommande } from "@/core/data/documents/stock";
import { lireDocument } from "@/core/data/lireDocument";
import { formaterDateHeure } from "@/core/settings/dates";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { moisDe } from "@/core/settings/jours";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { accordsComptables } from "@/domain/accounting/accordsEssai";
import { type GenreDossier, lireDossier } from "@/domain/bookings/dossiers";
import { evenementsSuivis } from "@/domain/bookings/evenements";
import { vueRendezVous } from "@/domain/bookings/rendezVous";
import { vueReservations } from "@/domain/bookings/reservationsTables";
import { vueSejours } from "@/domain/bookings/sejours";
import { chercherProduits, produitsActifs, rayonsVente } from "@/domain/catalogue/rayons";
import { comptesClients, releveClient } from "@/domain/customers/comptesClients";
import { libellesRapport } from "@/domain/reports/libellesRapport";
import { lignesEnCours } from "@/domain/service/lignesEnCours";
import { fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import { libellesCotisations, reglagesPaieDuMois, reglesRetards } from "@/domain/staff/reglagesPaie";
import { histoireStock, stockCourant } from "@/domain/stock/niveaux";
import { resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import { travauxEtat, venteTravail } from "@/domain/workshop/travaux";
import { fenetreDesDonnees } from "@/replication/calculerFenetre";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

vi.mock("@/core/data/listes", async (original) => {
  const listes = await original<typeof import("@/core/data/listes")>();
  return {
    ...listes,
    memoriser: (calcul: never) => Object.assign(listes.memoriser(calcul), { calcul }),
    memoriserListes: (calcul: never) => Object.assign(listes.memoriserListes(calcul), { calcul }),
  };
});

const MAINTENANT = Date.parse("2027-03-10T15:40:00Z");
const CODE = { sel: "00", pinHash: "00" };
const [DEBUT, FIN] = ["2027-03-01T05:00:00.000Z", "2027-03-11T05:00:00.000Z"];
const JOUR: Jour = "2027-03-10";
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

type Regle = (...valeurs: unknown[]) => unknown;

/** What stands between a bracket and the one that closes it, cut at its own commas. */
function parties(code: string): string[] {
  const trouvees = [""];
  let profondeur = 1;
  for (const signe of code.slice(1)) {
    if (")}]".includes(signe)) profondeur--;
    if (!profondeur) break;
    if (profondeur === 1 && signe === ",") trouvees.push("");
    else trouvees.push(trouvees.pop() + signe);
    if ("({[".includes(signe)) profondeur++;
  }
  return trouvees.map((texte) => texte.trim()).filter(Boolean);
}

/** What a rule is called with, one text for each parameter: from its own code, and that behind what keeps its results. */
function parametresDe(regle: Regle & { calcul?: Regle }): string[] {
  const code = (regle.calcul ?? regle)
    .toString()
    .replace(/^(async )?function\s*\w*/, "")
    .trimStart();
  return code.startsWith("(") ? parties(code) : [code.slice(0, code.indexOf("=>")).trim()];
}

const nomsDans = (parametre: string): string[] =>
  parties(parametre).map((nom) => nom.replace(/[:=].*/s, "").trim());

const litListes = ([premier = ""]: string[]) =>
  /^(donnees|listes)$/.test(premier) ||
  (premier.startsWith("{") && nomsDans(premier).every((nom) => nom in COLLECTIONS_VIDES));

/** Rules that read the lists of the store, with what else they are told. Requests to change something are checked first. */
const regles = Object.values(
  import.meta.glob<Record<string, unknown>>(
    ["/src/domain/**/*.ts", "!**/*{.test,Essai}.ts", "!**/gestion*/**", "!**/gestion*", "!**/import/**"],
    {
      eager: true,
    },
  ),
).flatMap((module) =>
  Object.entries(module).flatMap(([nom, regle]) => {
    if (typeof regle !== "function") return [];
    const parametres = parametresDe(regle as Regle);
    return litListes(parametres) ? { nom, lire: regle as Regle, autres: parametres.slice(1) } : [];
  }),
);

test("rules are found however they are written", () => {
  expect(regles.map(({ nom }) => nom)).toEqual(
    expect.arrayContaining(["totauxCommande", "stockCourant", "activiteClients"]),
  );
});

const toujours = () => true;

/** What rules are told besides the lists, by the name that they give it. Whoever writes one of another name adds it. */
function exemplesDe(d: Collections): Record<string, unknown> {
  const reglages = reglagesEtablissement(d.parametres[0]);
  const debuts = { historique: DEBUT, journee: DEBUT, pretes: DEBUT };
  const moyens = moyensPaiement(reglages.tresorerie);
  const reglagesPaie = reglagesPaieDuMois(d.reglagesPersonnel, moisDe(JOUR), reglages);
  const libelles = { ...libellesCotisations(reglagesPaie, reglages.pays), ...libellesRapport(d, reglages) };
  return {
    ...reglages,
    reglages: { ...reglages, ...reglagesPaie },
    journees: reglages,
    moyens,
    frais: { momo: 1 },
    libelles,
    contexte: {
      ...reglages,
      reglages: { ...reglages, ...reglagesPaie },
      libelles,
      fuseau: FUSEAU,
      maintenant: FIN,
      tolerance: 5,
      aujourdhui: JOUR,
      du: JOUR,
      au: JOUR,
      jourDe: (instant: string) => jourDansFuseau(instant, FUSEAU),
      debutDe: (jour: string) => `${jour}T05:00:00.000Z`,
      taux: 19.25,
      stock: histoireStock(d),
      cout: () => 100,
    },
    regle: reglesRetards(reglagesPaie),
    tolerance: 5,
    fuseau: FUSEAU,
    maintenant: MAINTENANT,
    instant: MAINTENANT,
    depuis: DEBUT,
    limite: DEBUT,
    debut: DEBUT,
    fin: FIN,
    debutService: DEBUT,
    debuts,
    gardeDepuis: DEBUT,
    periode: { debut: DEBUT, fin: FIN },
    aujourdhui: JOUR,
    jour: JOUR,
    du: JOUR,
    au: JOUR,
    premier: JOUR,
    mois: moisDe(JOUR),
    station: "bar",
    titre: "Terrasse",
    nom: "Awa",
    fournisseur: "SOCAVER",
    taux: 19.25,
    tauxTva: 19.25,
    qte: 1,
    formater: String,
    nomClient: String,
    estPayee: toujours,
    estReglee: toujours,
    avecOuverts: true,
    parVehicule: true,
    concerne: toujours,
    vues: new Set(),
    presences: new Map(),
    elements: SANS_ELEMENTS,
    primes: [],
    retenueRetards: 0,
    ouvertes: { nombre: 0, montant: 0 },
    ids: [JOUR],
    id: JOUR,
    creeLe: DEBUT,
    numero: "1",
    arrivee: DEBUT,
    essai: undefined,
    enRoute: undefined,
    addition: undefined,
    nouvelle: undefined,
    repriseDe: undefined,
    pour: d.commandes.at(-1)?._id,
    affichee: undefined,
    billets: new Set(d.produits.map(({ _id }) => _id)),
    toutes: d.categories,
    tous: d.tickets,
    actifs: d.produits,
    brouillon: [],
    panier: [],
    etats: stockCourant(d),
    fiche: [...fichesEmployes(d).values()].at(-1),
    enCours: lignesEnCours(d, debuts),
    ...debuts,
    reservation: vueReservations(d).at(-1),
    rdv: vueRendezVous(d).at(-1),
    evenement: evenementsSuivis(d, JOUR).at(-1),
    sejour: vueSejours(d).at(-1),
    travail: travauxEtat(d).at(-1),
    envoi: d.envoisCaisse.at(-1),
    vente: d.lignes.at(-1),
    ecriture: [...comptesClients(d).keys()].flatMap((id) => releveClient(d, id)).at(-1),
    _id: d.commandes.at(-1)?._id,
  };
}

/** What documents have in a field of this name. */
const champsDe = (champ: string): unknown[] => [
  ...new Set(modeles.flatMap((modele) => (champ in modele ? [modele[champ as keyof DocumentBase]] : []))),
];
const idsDe = (champ: string): unknown[] => champsDe(champ).flat();

/**
 * What a rule is told for a parameter: an example, the id that documents have under its name, one after the other, a list
 * or its last document, a field of a document. Without any of them it says which example misses.
 */
function valeurDe(
  nom: string,
  essai: number,
  donnees: Collections,
  exemples: Record<string, unknown>,
): unknown {
  if (nom.startsWith("{"))
    return Object.fromEntries(nomsDans(nom).map((un) => [un, valeurDe(un, essai, donnees, exemples)]));
  // It has a value of its own.
  if (nom.includes("=")) return undefined;
  if (nom in exemples) return exemples[nom];
  if (nom.endsWith("Ids")) return idsDe(nom.slice(0, -1));
  if (nom.endsWith("Id")) return idsDe(nom)[essai];
  const listes = donnees as unknown as Record<string, readonly unknown[] | undefined>;
  const liste = listes[nom] ?? listes[`${nom}s`];
  const champ = champsDe(nom)[0];
  if (!liste && champ !== undefined) return champ;
  if (!liste) throw new Error(`Give an example of "${nom}" in exemplesDe, or calls of the rule in appelsDe.`);
  return nom in donnees ? liste : liste.at(-1);
}

/** What rules are called with when the names of their parameters don't tell it: one list for each call. */
function appelsDe(d: Collections): Record<string, readonly (readonly unknown[])[]> {
  const dossiers = <G extends GenreDossier>(bases: readonly { _id: string }[]) =>
    bases.slice(-5).flatMap(({ _id }) => lireDossier(d, _id as IdDe<G>) ?? []);
  const ventes = (bases: readonly { _id: string }[]) => dossiers(bases).map((un) => [un, JOUR, FUSEAU]);
  const evenements = evenementsSuivis(d, JOUR);
  const travaux = dossiers<"travail">(d.travaux).flatMap((dossier) => {
    const vente = venteTravail(d, dossier);
    return vente ? [[dossier, vente]] : [];
  });
  return {
    lireDossier: [...d.rdvs, ...d.evenements, ...d.sejours, ...d.travaux].map(({ _id }) => [_id]),
    venteRendezVous: ventes(d.rdvs),
    venteEvenement: ventes(d.evenements),
    venteSejour: ventes(d.sejours),
    venteTravail: ventes(d.travaux),
    ecartVente: travaux,
    cautionEvenement: evenements.map((un) => [un]),
    lieuEvenement: evenements.map((un) => [un]),
    comptesDossier: evenements.map(({ commandeId, total }) => [commandeId, total]),
    comptesTravail: travauxEtat(d).map((un) => [un]),
    venteReglee: travaux.map(([, vente]) => [vente]),
    articlesVendus: [[toujours, String]],
    ventesRapport: [[toujours, articlesVendus(d, toujours, String), { personne: String }]],
    effetPromosLot: d.commandes
      .slice(-5)
      .map(({ _id }) => [
        { commandeId: _id, panier: d.lignes.slice(-5), maintenant: MAINTENANT, fuseau: FUSEAU },
      ]),
    partMarchandises: [[1_000, d.lignes.slice(-5).map((ligne) => ({ ligne, montant: 100 }))]],
    surplusAssureurs: d.paiements.flatMap(({ tiersPayant, commandeId }) =>
      tiersPayant ? [[[commandeId], () => ({ qte: 1, montant: 100 })]] : [],
    ),
    lignesVersees: d.commandes.slice(-5).map(({ _id }) => [_id, 1_000]),
    calculerRapportZ: [
      [
        {
          maintenant: FIN,
          debutService: DEBUT,
          fiscalite: reglagesEtablissement(d.parametres[0]).fiscalite,
          ouvertes: resumeAdditionsOuvertes(d),
        },
      ],
    ],
    soldesAOuverture: [[reglagesEtablissement(d.parametres[0]), ["momo"]]],
    stockStation: [[{ station: "bar", complet: true }]],
    brutDepuisValidation: [...fichesEmployes(d).values()].flatMap((un) =>
      d.paies
        .slice(-2)
        .map((paie) => [
          un,
          paie,
          { ...reglagesEtablissement(d.parametres[0]), fuseau: FUSEAU, aujourdhui: JOUR, maintenant: FIN },
        ]),
    ),
    statutMontre: vueSejours(d).map((un) => [un]),
    soldeConges: [...fichesEmployes(d).values()].map((un) => [
      un,
      { ...reglagesEtablissement(d.parametres[0]), fuseau: FUSEAU, aujourdhui: JOUR },
    ]),
  };
}

/** Tries each rule; a text tells of what it misses an example. */
function essayer(
  donnees: Collections,
  essai: (regle: (typeof regles)[number], appel: readonly unknown[]) => unknown,
): string[] {
  const exemples = exemplesDe(donnees);
  const appels = appelsDe(donnees);
  return regles.flatMap((regle) => {
    const essais = regle.autres.some((un) => un.includes("Id")) ? [0, 1, 2] : [0];
    let siens = appels[regle.nom];
    try {
      siens ??= essais.map((rang) => regle.autres.map((un) => valeurDe(un, rang, donnees, exemples)));
    } catch (echec) {
      return [`${regle.nom}: ${(echec as Error).message}`];
    }
    for (const appel of siens) essai(regle, appel);
    return [];
  });
}

test("every parameter of a rule has an example", () => {
  expect(essayer(listesDe(documents), () => {})).toEqual([]);
});

/** What is computed from one list, and below the rules. */
const CALCULS: Record<string, (donnees: Collections) => unknown> = {
  rayons: (d) => rayonsVente(d.produits, d.categories, d.modeles),
  recherche: (d) => chercherProduits(produitsActifs(d.produits), "bi"),
  comptabilite: (d) => {
    const reglages = reglagesEtablissement(d.parametres[0]);
    const moment = { aujourdhui: JOUR, taux: tauxTva(reglages) };
    return [undefined, "2027-03-07" as const].map((premier) =>
      accordsComptables(d, reglages, { ...moment, premier }),
    );
  },
  conservation: (d) => fenetreDesDonnees(d, MAINTENANT),
  dates: (d) =>
    Object.values(d).flatMap((liste) => (liste as DocumentBase[]).map((un) => formaterDateHeure(un.creeLe))),
};

/** What is only worked out when somebody reads it counts too. */
const lireTout = (resultat: unknown): string =>
  JSON.stringify(resultat, (_, valeur) =>
    valeur && typeof valeur === "object" && Symbol.iterator in valeur ? [...valeur] : valeur,
  );

const HOSTILES: unknown[] = [
  undefined,
  null,
  true,
  "x",
  "9".repeat(200_000).concat("x"),
  1e308,
  9e15,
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
    // Reading a document brings it to its shape in place.
    yield { ...champs, [champ]: structuredClone(hostile) };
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
    if (!(champ in modele))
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
    essayer(donnees, ({ nom, lire }, appel) =>
      expect(() => lireTout(lire(donnees, ...appel)), nom).not.toThrow(),
    );
    for (const [nom, lire] of Object.entries(CALCULS))
      expect(() => lireTout(lire(donnees)), nom).not.toThrow();
  },
);
