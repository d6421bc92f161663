/*
 * Checks that the reports of past days stay the same when settings, catalogue or people change
 * afterwards. `maison` builds a demonstration house in memory, `changer` applies one business rule
 * to its lists, and `passe` turns the reports into one plain object that can be compared. Each
 * test takes that object before and after a change and expects no difference. `passe` also puts
 * the settings of the house it is given in place for the whole module, which is why they are reset
 * after each test.
 */
import "@/core/data/navigateurEssai";
import { afterEach, expect, it } from "vitest";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { DocumentParametres, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { debutJourneeCommerciale, finJourneeCommerciale } from "@/core/settings/dates";
import { decalerJour, listeJours } from "@/core/settings/jours";
import { reglerEssai } from "@/core/settings/reglagesEssai";
import { reglagesEtablissement, tauxTva } from "@/core/settings/reglagesEtablissement";
import { livreEssai } from "@/domain/accounting/accordsEssai";
import { choisirComptes } from "@/domain/accounting/categoriesDepenses";
import { lignesFlux } from "@/domain/accounting/flux";
import { taxeFacturee } from "@/domain/bookings/occupation";
import { vueSejours } from "@/domain/bookings/sejours";
import { enregistrerArticle } from "@/domain/catalogue/gestion/articles";
import { enregistrerRessource } from "@/domain/catalogue/gestion/lieux";
import { demandeProduit, enregistrerProduit } from "@/domain/catalogue/gestion/produits";
import { appliquerRegle, type Contexte, type Regle } from "@/domain/catalogue/gestion/regle";
import { commissionsPeriode } from "@/domain/reports/commissions";
import { rapportClotureJour } from "@/domain/reports/rapportCloture";
import { resumeJournee } from "@/domain/reports/resumeJournee";
import { activitePeriode } from "@/domain/reports/tableauDeBord";
import { argentDuJour } from "@/domain/reports/tresorerie";
import { type ChangementReglages, enregistrerEtablissement } from "@/domain/settings/gestionReglages";
import { employesParNom } from "@/domain/staff/donneesPersonnel";
import { projeterPaie, SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

afterEach(() => reglerEssai());

/**
 * Mid-afternoon, so the last day of the history is still under way and the tests can tell it from
 * the days before.
 */
const MAINTENANT = Date.parse("2027-03-10T15:40:00Z");
/**
 * Has to stay the date of MAINTENANT: the periods are counted from it, while the houses are built
 * from the instant.
 */
const AUJOURDHUI = "2027-03-10";
const CONTEXTE: Contexte = {
  parId: "utilisateur:awa",
  maintenant: new Date(MAINTENANT).toISOString(),
  appareil: "",
  // The same for each call, which keeps runs identical; two new records of one type in a single
  // demand could not be told apart by it.
  nouvelId: () => "1",
};

/** One change of each group of the settings: a new group has to say here that it leaves the past alone. */
const CHANGEMENTS: { [C in keyof Required<ChangementReglages>]: readonly ChangementReglages[C][] } = {
  nom: ["Autre nom"],
  ville: ["Kribi"],
  parametres: [{ finJournee: 2 }, { finJournee: 11 }, { historique: 7 }],
  fiscalite: [{ tva: true, taux: 18 }, { tva: false }],
  modules: [["stock"]],
  secteur: ["pharmacie"],
  fidelite: [{ actif: true, palier: 500, seuil: 10, valeur: 1_000 }],
  tresorerie: [
    { frais: { momo: 4, carte: 7 } },
    {},
    { modes: ["especes"], categories: ["Gaz"] },
    choisirComptes({}, new Map([["Divers", "641"]]), AUJOURDHUI),
    { soldes: { momo: { montant: 500, le: AUJOURDHUI }, banque: { montant: 0, le: AUJOURDHUI } } },
  ],
  documents: [{ couleur: "#123456" }],
  postes: [[{ id: "chicha", nom: "Terrasse", roles: [] }]],
  taxeSejour: [{ montant: 9_000, parPersonne: true }, null],
  conditionsEvenement: ["Aucune"],
  droits: [{}],
};

/** The lists once a rule has changed the catalogue. */
function changer<C>(donnees: Collections, regle: Regle<C, unknown>, demande: C): Collections {
  // `fiches` are records in their new state and `faits` are added beside them; a rule may return
  // no `faits`.
  const { fiches, faits = [] } = appliquerRegle(regle, donnees, demande, CONTEXTE);
  // The former state of a changed record has to go, or the lists would hold it twice under one id.
  const changees = new Set(fiches.map(({ _id }) => _id));
  const restent = Object.values(donnees as unknown as Record<string, readonly DocumentBase[]>).flatMap(
    (liste) => liste.filter(({ _id }) => !changees.has(_id)),
  );
  // Flattened, then sorted into lists by type again. Without a limit `listesDe` keeps every
  // document whose date starts with a year up to 9998. Changed records end up after the untouched
  // ones of their list.
  return listesDe([...restent, ...fiches, ...faits]);
}

/** What the reports say of the days up to `au`. */
function passe(donnees: Collections, au: Jour) {
  const [parametres] = donnees.parametres;
  // Comes before any calculation: the functions that give the bounds of a business day receive
  // only the day here, not the settings.
  reglerEssai(parametres);
  const reglages = reglagesEtablissement(parametres);
  const taux = tauxTva(reglages);
  // Twelve days back, 26 February, which is inside the two weeks of history. Up to yesterday that
  // makes twelve days.
  const periode = { du: decalerJour(AUJOURDHUI, -12), au, premier: undefined };
  // First instant of the first day and last one of the last, as ISO text. They are worked out
  // under the settings in place, so a different `finJournee` is put to the test here too.
  const bornes = (du: Jour, fin: Jour) =>
    [debutJourneeCommerciale(du), finJourneeCommerciale(fin)].map((un) => un.toISOString()) as [
      string,
      string,
    ];
  // Books and money flows are cut at `au`, because a change made today may rightly show today.
  // Commissions are keyed by person, so that the order of the lists does not count, and leave out
  // `taux`: what was earned must hold, not the rate displayed. Payslips are those of February, a
  // month already over.
  return {
    books: livreEssai(donnees, reglages, { aujourdhui: AUJOURDHUI, taux }).filter(({ date }) => date <= au),
    money: lignesFlux(donnees, periode, reglages).filter(({ jour }) => jour <= au),
    activity: activitePeriode(donnees, { ...periode, maintenant: 0, taux }, reglages),
    commissions: Object.fromEntries(
      commissionsPeriode(donnees, ...bornes(periode.du, au), reglages.fuseau).map(
        ({ personne, taux: _, ...gagne }) => [personne._id, gagne],
      ),
    ),
    payslips: employesParNom(donnees).map(
      (employe) =>
        projeterPaie(
          donnees,
          employe,
          { mois: "2027-02", elements: SANS_ELEMENTS },
          { ...reglages, maintenant: CONTEXTE.maintenant },
        ).ligne,
    ),
    // Worked out from the stays, as on a device that has forgotten their bills.
    touristTax: taxeFacturee({ ...donnees, commandes: [] }, vueSejours(donnees), periode, reglages.fuseau),
    days: listeJours(periode.du, au).map((jour) => {
      // Day by day as well as over the period: an amount that slid from one day to the next would
      // leave the totals equal.
      const [debut, fin] = bornes(jour, jour);
      return [
        argentDuJour(donnees, { jour, debut, fin }, reglages.tresorerie).modes,
        resumeJournee(donnees, debut, fin),
        rapportClotureJour(donnees, debut, fin, reglages),
      ];
    }),
  };
}

const SECTEURS = ["restauration", "beaute", "hotellerie"] as const;
/**
 * The last day that is entirely over, and so the last that a change of today must leave alone.
 */
const HIER = decalerJour(AUJOURDHUI, -1);

/** Two weeks of a house that has told these fees. */
function maison(secteur: (typeof SECTEURS)[number], frais?: ReglagesTresorerie["frais"]) {
  // The builders need a code to create the staff; nobody signs in during these tests.
  const code = { sel: "00", pinHash: "00" };
  const { catalogue, operations } =
    secteur === "restauration"
      ? installerDemoRestaurant(MAINTENANT, code)
      : installerDemoSecteur(secteur, MAINTENANT, code);
  // Puts the cash movements under one category, so that the change which gives "Divers" the
  // account 641 has entries to bear on.
  const rangees = operations.map((un) =>
    un.type === "mouvement_caisse" ? { ...un, categorie: "Divers" } : un,
  );
  const donnees = listesDe([...catalogue.documents, ...catalogue.equipe, ...rangees]);
  const [parametres] = donnees.parametres as [DocumentParametres];
  // Replaces whatever fees the demonstration had; when the argument is absent, the house has told
  // none.
  const tresorerie = { ...parametres.tresorerie, frais };
  return { ...donnees, parametres: [{ ...parametres, tresorerie }] };
}

function essayerReglages(depart: Collections, groupes: readonly (keyof typeof CHANGEMENTS)[], au: Jour) {
  // Computed once: each change below starts from `depart` again, so changes do not add up.
  const avant = passe(depart, au);
  for (const groupe of groupes)
    for (const changement of CHANGEMENTS[groupe]) {
      // Treasury settings are sent as a whole group, so the change is laid over the stored ones,
      // without their fees. With a house at momo 1 and carte 2, the entry `{}` therefore tests
      // fees being withdrawn, and the first entry tests them rising to 4 and 7.
      const demande = {
        [groupe]:
          groupe === "tresorerie"
            ? { ...depart.parametres[0]?.tresorerie, frais: undefined, ...(changement as object) }
            : changement,
      };
      const apres = passe(changer(depart, enregistrerEtablissement, demande), au);
      // The demand stands on both sides only to show, when a comparison fails, which change caused
      // it.
      expect({ demande, ...apres }).toEqual({ demande, ...avant });
    }
}

it.each(SECTEURS)(
  "whatever setting changes in %s, the reports of the days before say what they said",
  (secteur) => {
    // The type of CHANGEMENTS requires an entry for each group of settings, so this list leaves
    // none out.
    const groupes = Object.keys(CHANGEMENTS) as (keyof typeof CHANGEMENTS)[];
    essayerReglages(maison(secteur, { momo: 1, carte: 2 }), groupes, HIER);
  },
);

it.each(SECTEURS)("the first fees that %s tells leave the closed days as they were", (secteur) => {
  const depart = maison(secteur);
  // Sorting as text puts the days in order, and the last one closed is where the comparison stops.
  // Later days are left out, as first fees may still count for them.
  const closes = depart.cloturesJournee.map(({ jour }) => jour).sort();
  essayerReglages(depart, ["tresorerie"], closes.at(-1) as Jour);
});

it.each(SECTEURS)(
  "the reports of %s stay as they were when its catalogue or its people change",
  (secteur) => {
    const depart = maison(secteur, { momo: 1, carte: 2 });
    const avant = passe(depart, HIER);
    // A product made of at least one article, then that article: the new price, the new cost and
    // the archiving all bear on the same item.
    const produit = depart.produits.find(({ composition }) => composition?.length) as Produit;
    const article = depart.articles.find(({ _id }) => _id === produit.composition?.[0]?.articleId) as Article;
    // Each entry changes one thing from the same start. Resources are entered under their name, so
    // of two with the same name only the last would be checked. Their commission of 99 and night
    // rate of 1 are far from ordinary values, to make any effect on the past visible.
    const catalogues = {
      price: changer(depart, enregistrerProduit, { ...demandeProduit(produit), prix: 9_999 }),
      cost: changer(depart, enregistrerArticle, { ...article, cout: 9_999, revaloriser: true }),
      archived: changer(depart, enregistrerArticle, { ...article, actif: false }),
      ...Object.fromEntries(
        depart.ressources.map((ressource) => [
          ressource.nom,
          changer(depart, enregistrerRessource, {
            ...ressource,
            commission: { prestations: 99, produits: 0 },
            tarifs: { nuit: 1 },
          }),
        ]),
      ),
    };
    // `quoi` is on both sides to name the change in a failure.
    for (const [quoi, catalogue] of Object.entries(catalogues))
      expect({ quoi, ...passe(catalogue, HIER) }).toEqual({ quoi, ...avant });
  },
);
