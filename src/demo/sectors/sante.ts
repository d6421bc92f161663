/*
 * Builds the demo pharmacy in two layers: a fixed catalogue, and a story told on top of it with
 * prescriptions, petty expenses, a breakage and a lot recall. Each prescription is handed to
 * `prevoir` as a callback, and `delivrer` then creates the order, the register entry and the
 * payments, in that order, because each later record needs the id or the balance of an earlier
 * one. The catalogue, the quotes, the prescriptions and the recall refer to products by their
 * exact display name, so a renamed product must be renamed in all of them.
 */
import type { DonneesSante } from "@/core/data/documents/catalogue";
import type { Mouvement, RappelLot } from "@/core/data/documents/stock";
import type { Ordonnance } from "@/core/data/documents/ventes";
import { medicamentsListes, numeroOrdonnance } from "@/domain/catalogue/medicaments";
import { entreeOrdonnance } from "@/writers/orders/ordonnances";
import { entreeRappel } from "@/writers/stock/inventaires";
import { type Chronique, resteNote } from "../chronique";
import { idDe, type Metier, marchandise, type ProduitDemo } from "../metier";
import { depensesCaisse, pertesStock, type SecteurDemo } from "./activitesDemo";

/**
 * The optional fourth element does more than label the drug: its presence makes `medicament` set
 * the default sales rate to 0.
 */
type Fiche = [dci: string, dosage: string, forme: string, liste?: DonneesSante["liste"]];

/**
 * `plus` is spread last, so it wins over the defaults, one whole key at a time: passing `sante`
 * would replace the entire record, not merge into it. Ibuprofène passes `vente: 5` and gets 5, the
 * effervescent Paracétamol passes nothing and gets 3, and Amoxicilline, being `liste1`, gets 0.
 * For an unlisted drug the `liste` key is left out altogether rather than set to undefined.
 */
const medicament = (
  nom: string,
  prix: number,
  cout: number,
  reste: number,
  [dci, dosage, forme, liste]: Fiche,
  plus: Parameters<typeof marchandise>[4] = {},
): ProduitDemo =>
  marchandise(nom, prix, cout, reste, {
    conservation: 540,
    sante: { dci, dosage, forme, ...(liste && { liste }) },
    // What needs a prescription is sold with one, told apart below.
    vente: liste ? 0 : 3,
    ...plus,
  });

/**
 * `prix` is for the whole box, not for one strip: `plaquettes(10, 2_700)` sells ten strips for
 * 2_700, against 3_000 when bought singly at 300. The id is fixed, so a product can carry only one
 * pack made this way.
 */
const plaquettes = (nombre: number, prix: number) => ({
  unitesVente: [{ id: "boite", nom: `Boîte de ${nombre} plaquettes`, quantite: nombre, prix }],
});

/**
 * Several entries are tied to code elsewhere. `delivrer` looks up the client key `assurance`, and
 * `clientConnu` passes over clients that have an `assureur`. `inscrirePassants` takes the phone of
 * the first client minus its last three digits, so 237600000241 gives passers-by numbers from
 * 237600000701 on; moving another client to the front changes them. The eye drops keep `vente: 0`
 * and a count of 12, the quantity received in the lot that `raconter` recalls.
 */
const pharmacie: Metier = {
  reglages: {
    nom: "Pharmacie des Manguiers",
    ville: "Yaoundé",
    fiscalite: {
      tva: false,
      niu: "M012600000025P",
      rccm: "RC/YAE/2021/A/0325",
      mention: "Médicaments exonérés de TVA",
      adresse: "Carrefour Bastos",
    },
  },
  equipe: [
    { nom: "Dr Odile Ngono", role: "proprietaire", fonction: "Pharmacienne titulaire", salaire: 0 },
    { nom: "Dr Hervé Tamo", role: "gerant", fonction: "Pharmacien assistant", salaire: 350_000 },
    { nom: "Sandrine Belinga", role: "caissier", fonction: "Caissière", salaire: 110_000 },
    { nom: "Ibrahim Njoya", role: "serveur", fonction: "Préparateur", salaire: 130_000 },
    { nom: "Grâce Atangana", role: "serveur", fonction: "Préparatrice", salaire: 130_000 },
  ],
  fournisseurs: [
    { nom: "Répartiteur Pharma Centre", telephone: "237600000231", delai: 1, delaiPaiement: 30 },
    { nom: "Dépôt médical du Littoral", telephone: "237600000232", delai: 2, delaiPaiement: 15 },
  ],
  rayons: [
    {
      nom: "Douleur et fièvre",
      fournisseur: "Répartiteur Pharma Centre",
      codes: true,
      produits: [
        medicament("Paracétamol 500 mg, plaquette", 300, 170, 148, ["Paracétamol", "500 mg", "Comprimé"], {
          vente: 9,
          parVente: 3,
          ...plaquettes(10, 2_700),
        }),
        medicament("Paracétamol 1 g effervescent", 1_250, 820, 42, ["Paracétamol", "1 g", "Comprimé"]),
        medicament("Ibuprofène 400 mg, plaquette", 600, 360, 66, ["Ibuprofène", "400 mg", "Comprimé"], {
          vente: 5,
          parVente: 2,
        }),
        medicament("Paracétamol sirop enfant", 1_600, 1_080, 4, ["Paracétamol", "120 mg/5 ml", "Sirop"], {
          article: { seuil: 8 },
        }),
      ],
    },
    {
      nom: "Paludisme et infections",
      fournisseur: "Répartiteur Pharma Centre",
      codes: true,
      produits: [
        medicament(
          "Artéméther-luméfantrine 80/480",
          2_900,
          2_050,
          37,
          ["Artéméther + luméfantrine", "80/480 mg", "Comprimé"],
          { vente: 6 },
        ),
        medicament("Amoxicilline 500 mg, gélules", 1_800, 1_200, 14, [
          "Amoxicilline",
          "500 mg",
          "Gélule",
          "liste1",
        ]),
        medicament("Amoxicilline suspension 250 mg", 2_100, 1_450, 0, [
          "Amoxicilline",
          "250 mg/5 ml",
          "Suspension buvable",
          "liste1",
        ]),
        medicament("Ciprofloxacine 500 mg", 2_400, 1_600, 7, [
          "Ciprofloxacine",
          "500 mg",
          "Comprimé",
          "liste1",
        ]),
        medicament("Métronidazole 250 mg", 900, 560, 12, ["Métronidazole", "250 mg", "Comprimé", "liste1"]),
      ],
    },
    {
      nom: "Tension et diabète",
      fournisseur: "Répartiteur Pharma Centre",
      codes: true,
      produits: [
        medicament("Amlodipine 5 mg, boîte de 30", 3_200, 2_200, 8, [
          "Amlodipine",
          "5 mg",
          "Comprimé",
          "liste1",
        ]),
        medicament("Metformine 850 mg, boîte de 60", 4_500, 3_150, 6, [
          "Metformine",
          "850 mg",
          "Comprimé",
          "liste1",
        ]),
        marchandise("Bandelettes de glycémie x50", 9_500, 7_200, 8, { vente: 1, conservation: 400 }),
        marchandise("Tensiomètre de bras", 24_000, 17_500, 4, { vente: 0.3, garantieMois: 12 }),
      ],
    },
    {
      nom: "Digestion et rhume",
      fournisseur: "Dépôt médical du Littoral",
      codes: true,
      produits: [
        medicament(
          "Sels de réhydratation, sachet",
          200,
          110,
          120,
          ["Sels de réhydratation", "20,5 g", "Sachet"],
          { vente: 6, parVente: 4 },
        ),
        medicament("Oméprazole 20 mg, gélules", 1_900, 1_250, 31, ["Oméprazole", "20 mg", "Gélule"]),
        medicament("Vitamine C 1 g, tube de 10", 1_500, 980, 45, ["Acide ascorbique", "1 g", "Comprimé"], {
          vente: 5,
        }),
        medicament("Sirop pour la toux sèche", 2_300, 1_600, 17, [
          "Dextrométhorphane",
          "15 mg/5 ml",
          "Sirop",
        ]),
        medicament("Codéine 30 mg, plaquette", 2_800, 1_900, 12, [
          "Codéine",
          "30 mg",
          "Comprimé",
          "stupefiant",
        ]),
      ],
    },
    {
      nom: "Soins et bébé",
      fournisseur: "Dépôt médical du Littoral",
      codes: true,
      produits: [
        marchandise("Gel hydroalcoolique 100 ml", 1_000, 620, 34, { vente: 3, conservation: 700 }),
        marchandise("Compresses stériles x10", 700, 430, 58, { vente: 3, parVente: 2, conservation: 900 }),
        marchandise("Lait infantile 1er âge 400 g", 4_800, 3_900, 15, { vente: 2, conservation: 330 }),
        marchandise("Thermomètre digital", 3_000, 1_900, 9, { vente: 1 }),
        marchandise("Collyre antiseptique 10 ml", 1_700, 1_100, 12, { vente: 0, conservation: 200 }),
      ],
    },
  ],
  clients: [
    {
      cle: "assurance",
      nom: "Mutuelle Santé du Centre",
      genre: "entreprise",
      telephone: "237600000241",
      assureur: { taux: 80 },
      adresse: "Avenue Kennedy",
      niu: "M012600000241M",
    },
    { cle: "owona", nom: "Bernadette Owona", telephone: "237600000242", plafond: 20_000 },
    {
      cle: "dispensaire",
      nom: "Dispensaire Saint-Luc",
      genre: "entreprise",
      contact: "Sœur Marthe",
      telephone: "237600000243",
      plafond: 200_000,
      tarif: "demiGros",
    },
  ],
  devis: [
    {
      client: "dispensaire",
      objet: "Suivi des diabétiques",
      lignes: { "Bandelettes de glycémie x50": 6, "Tensiomètre de bras": 1 },
    },
    {
      client: "owona",
      objet: "Suivi à domicile",
      lignes: { "Tensiomètre de bras": 1, "Thermomètre digital": 1 },
    },
    {
      client: "dispensaire",
      objet: "Salle de soins",
      lignes: { "Compresses stériles x10": 30, "Gel hydroalcoolique 100 ml": 20, "Thermomètre digital": 3 },
      transport: "Moto du dispensaire",
    },
    {
      client: "owona",
      objet: "Trousse de naissance",
      lignes: { "Lait infantile 1er âge 400 g": 4, "Compresses stériles x10": 4 },
    },
    {
      client: "dispensaire",
      objet: "Campagne de dépistage",
      lignes: { "Bandelettes de glycémie x50": 4, "Gel hydroalcoolique 100 ml": 12 },
    },
  ],
  activite: {
    horaires: [420, 1_260],
    ventes: [27, 25, 24, 25, 27, 16, 24],
    panier: 3,
    fond: 40_000,
    banque: 1_400_000,
    ecarts: { 10: -300, 5: 200 },
  },
};

/**
 * `jour` counts back from today, so 13 is the oldest and 0 is today; the minutes stay within the
 * opening hours of 420 to 1_260. `remede` must be the name of a product that has a `liste`.
 * `assure` belongs to the prescription and not to the patient: Joseph Mvondo is insured on day 13
 * but pays for everything himself on day 5.
 */
const ORDONNANCES: readonly (readonly [
  jour: number,
  minute: number,
  patient: string,
  age: number,
  prescripteur: string,
  remede: string,
  qte: number,
  assure?: true,
])[] = [
  [13, 640, "Joseph Mvondo", 58, "Dr Essama, CMA Mokolo", "Amlodipine 5 mg, boîte de 30", 1, true],
  [12, 905, "Clémence Abega", 34, "Dr Fouda, Clinique de l’Espoir", "Amoxicilline 500 mg, gélules", 2],
  [10, 715, "Rachid Oumarou", 41, "Dr Essama, CMA Mokolo", "Ciprofloxacine 500 mg", 1],
  [
    8,
    1_020,
    "Marie-Thérèse Zang",
    63,
    "Dr Biloa, Hôpital de district",
    "Metformine 850 mg, boîte de 60",
    1,
    true,
  ],
  [6, 560, "Kevin Manga", 9, "Dr Fouda, Clinique de l’Espoir", "Métronidazole 250 mg", 1],
  [5, 870, "Joseph Mvondo", 58, "Dr Essama, CMA Mokolo", "Codéine 30 mg, plaquette", 1],
  [3, 780, "Aminatou Sali", 27, "Dr Biloa, Hôpital de district", "Amoxicilline 500 mg, gélules", 2, true],
  [1, 990, "Pierre Nkoa", 49, "Dr Essama, CMA Mokolo", "Amlodipine 5 mg, boîte de 30", 2, true],
  [0, 465, "Clémence Abega", 34, "Dr Fouda, Clinique de l’Espoir", "Ciprofloxacine 500 mg", 1],
];

/** A regulated drug goes into the register before it is paid; the insurer's share stands on its account. */
function delivrer(
  chronique: Chronique,
  le: string,
  [, , nom, age, prescripteur, remede, qte, assure]: (typeof ORDONNANCES)[number],
) {
  // The register entry carries both people: the cashier as `parId` and the manager as
  // `valideParId`.
  const { caissier, gerant } = chronique;
  const articles = [
    chronique.article(remede, le, { qte }),
    chronique.article("Vitamine C 1 g, tube de 10", le),
  ];
  // `commander` is given keys without the `demo-` prefix, just as `rendre` gives it
  // `travail-ot-1`, so the prefix is cut from a fresh key. `slice` drops five characters without
  // checking them. The order has to come first, since the register entry takes its id and its
  // lines.
  const note = chronique.commander(le, { cle: chronique.cle().slice("demo-".length), articles });
  // Worked out when the drug is handed over, not when the story is queued, because the number
  // depends on the prescriptions listed at that moment. It must be read before `noter` adds this
  // one.
  const numero = numeroOrdonnance(chronique.listes().ordonnances);
  const ordonnance = chronique.noter<Ordonnance>("ordonnance", chronique.cle(), chronique.apres(le, 60), {
    numero,
    commandeId: note.commande._id,
    prescripteur,
    patient: { nom, age },
    dateOrdonnance: chronique.jourDe(le),
    lignes: medicamentsListes(note.lignes, chronique.catalogue.produits),
    parId: caissier,
    valideParId: gerant,
  });
  chronique.journal(le, entreeOrdonnance(ordonnance, caissier));
  // Offsets from `le` keep the steps in order: register at 60, insurer's share at 150 - 20 = 130,
  // patient's payment at 150, settlement at 151. Changing one of them means checking its
  // neighbours.
  const paye = chronique.apres(le, 150);
  if (assure) {
    // Read before any payment is taken, so the rate applies to the full balance and not to what is
    // left of it.
    const base = resteNote(note);
    const { _id: clientId, assureur } = chronique.client("assurance");
    // A client without `assureur` gives a rate of 0 and a share of 0 instead of NaN, but the
    // payment is still posted.
    const taux = assureur?.taux ?? 0;
    // The card number comes from the age, so age 58 gives `MSC-4058`; two insured patients of the
    // same age would share one. Rate and base are kept with the payment so that the share can be
    // worked out again.
    const tiersPayant = { assure: nom, carte: `MSC-${4_000 + age}`, taux, base };
    // Rounded to a whole amount: at 80 %, a balance of 4_700 gives 3_760 for the insurer and
    // leaves 940, while 4_703 gives 3_762.4, kept as 3_762.
    const montant = Math.round((base * taux) / 100);
    // `clientId` is the insurer's, and the patient appears only in `tiersPayant`. This has to come
    // before the payment below, which is given no amount.
    chronique.encaisser(note, chronique.apres(paye, -20), {
      mode: "ardoise",
      clientId,
      montant,
      tiersPayant,
    });
  }
  chronique.encaisser(note, paye);
  chronique.solder(note, chronique.apres(paye, 1));
}

export const sante: SecteurDemo = {
  metier: pharmacie,
  raconter(chronique) {
    // Put off through `prevoir` because `delivrer` reads the lists and balances as they stand at
    // its own moment. The recall further down depends on no such state and is written directly.
    for (const ordonnance of ORDONNANCES)
      chronique.prevoir(chronique.instant(ordonnance[0], ordonnance[1]), (le) =>
        delivrer(chronique, le, ordonnance),
      );
    depensesCaisse(chronique, [
      [11, 3_000, "Livraison urgente à moto"],
      [4, 5_000, "Rouleaux d’étiquettes"],
    ]);
    pertesStock(chronique, [[7, "Paracétamol sirop enfant", 2, "casse"]]);
    // A lot that its maker calls back stays on the shelf, barred from sale.
    const articleId = idDe("article", "Collyre antiseptique 10 ml");
    const parId = chronique.gerant;
    // Shared by the receipt and the recall, so that both name the same article and lot; if they
    // differed, the recall would point at a lot that was not received here.
    const rappele = { articleId, lot: "CX-2207" };
    // Received nine days ago, a week before the recall on day 2. Days count backwards, so
    // `jour(-150)` is an expiry 150 days ahead: the lot is barred by the recall, not by its date.
    chronique.noter<Mouvement>("mouvement", chronique.cle(), chronique.instant(9, 520), {
      nature: "reception",
      lignes: [{ ...rappele, quantite: 12, cout: 1_100, peremption: chronique.jour(-150) }],
      fournisseur: "Dépôt médical du Littoral",
      parId,
    });
    const motif = "Défaut de stérilité signalé par le fabricant";
    const rappel = chronique.noter<RappelLot>("rappel_lot", chronique.cle(), chronique.instant(2, 600), {
      ...rappele,
      motif,
      parId,
    });
    // Dated from the recall itself so that the two agree. The product name is passed separately
    // because the recall holds only the article's id.
    chronique.journal(rappel.creeLe, entreeRappel(rappel, "Collyre antiseptique 10 ml", parId));
  },
};
