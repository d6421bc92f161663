/*
 * Builds the demo of a seaside hotel: a fixed catalogue of rooms, staff and products, and the
 * story of its stays. The story first lays out who sleeps in which room, from two weeks back to
 * about a week ahead, then turns each occupation into a booking, an arrival, payments, a departure
 * and a cleaning. The later steps are nested prevoir callbacks, since the meal, the payments and
 * the departure need the note opened at arrival. Rooms are found by name, so CHAMBRES feeds both
 * the catalogue and the stays.
 */
import type { EtapeSejour, Menage, Sejour } from "@/core/data/documents/reservations";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { entreeSejour } from "@/writers/bookings/sejours";
import type { Chronique } from "../chronique";
import { tirerEntier, tirerParmi } from "../generateurAleatoire";
import { idDe, type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, type SecteurDemo } from "./activitesDemo";

const TAXE = 1_000;

/**
 * A week costs six nights, so 18,000 a night gives 108,000. Without passage the spread adds
 * nothing and the room has no short-stay rate at all.
 */
const chambre = (nom: string, typeChambre: string, capacite: number, nuit: number, passage?: number) =>
  ({
    nom,
    genre: "chambre",
    typeChambre,
    capacite,
    tarifs: { nuit, semaine: nuit * 6, ...(passage && { passages: [{ heures: 3, prix: passage }] }) },
  }) as const;

const CHAMBRES = [
  chambre("101", "Standard", 2, 18_000, 8_000),
  chambre("102", "Standard", 2, 18_000, 8_000),
  chambre("103", "Standard", 2, 18_000, 8_000),
  chambre("104", "Twin", 2, 22_000),
  chambre("201", "Confort", 2, 28_000),
  chambre("202", "Confort", 2, 28_000),
  chambre("203", "Familiale", 4, 38_000),
  chambre("301", "Suite", 2, 55_000),
];

/**
 * Index into CHAMBRES, here room 104. The catalogue marks that room out of service and occupations
 * skips it, so inserting a room before it would move the repairs to another one.
 */
const EN_TRAVAUX = 3;

/**
 * Sections name their supplier, and quotes name products by their exact label and clients by cle.
 * Renaming a product means renaming it in lignes too.
 */
const hotel: Metier = {
  reglages: {
    nom: "Hôtel La Lagune",
    ville: "Kribi",
    fiscalite: { niu: "M012600000082H", rccm: "RC/KRI/2020/B/0082", adresse: "Route de la plage" },
    taxeSejour: { montant: TAXE, parPersonne: false },
  },
  equipe: [
    { nom: "Hortense Mabally", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Emmanuel Nguimbous", role: "gerant", fonction: "Directeur", salaire: 260_000 },
    { nom: "Inès Lobé", role: "caissier", fonction: "Réception et caisse", salaire: 120_000 },
    { nom: "Thierry Moudio", role: "serveur", fonction: "Réceptionniste de nuit", salaire: 110_000 },
    { nom: "Josépha Ngando", role: "serveur", fonction: "Gouvernante", salaire: 95_000 },
  ],
  fournisseurs: [{ nom: "Boissons de la Côte", telephone: "237600000391", delai: 1, delaiPaiement: 7 }],
  rayons: [
    {
      nom: "Minibar et bar",
      fournisseur: "Boissons de la Côte",
      produits: [
        marchandise("Eau minérale 50 cl", 500, 220, 64, { vente: 6, parVente: 2 }),
        marchandise("Bière blonde 65 cl", 1_200, 620, 48, { vente: 5, parVente: 3 }),
        marchandise("Jus d’ananas 25 cl", 1_000, 480, 29, { vente: 3, parVente: 2 }),
        marchandise("Noix de cajou grillées", 1_500, 850, 4, { vente: 2, article: { seuil: 8 } }),
      ],
    },
    {
      nom: "Restauration",
      station: "cuisine",
      produits: [
        prestation("Petit-déjeuner complet", 4_000, { vente: 5, parVente: 2 }),
        prestation("Crevettes grillées de Kribi", 8_500, { vente: 2, parVente: 2 }),
        prestation("Plat du jour", 5_000, { vente: 3, parVente: 2 }),
      ],
    },
    {
      nom: "Services",
      produits: [
        prestation("Blanchisserie, le sac", 3_500),
        prestation("Transfert gare routière", 5_000),
        prestation("Départ tardif", 8_000, { vente: 0.3 }),
      ],
    },
  ],
  ressources: CHAMBRES.map((une, i) =>
    i === EN_TRAVAUX ? { ...une, horsService: "Climatiseur en réparation" } : une,
  ),
  clients: [
    {
      cle: "mission",
      nom: "Port Services SA",
      genre: "entreprise",
      contact: "Mme Ateba",
      telephone: "237600000401",
      plafond: 600_000,
      niu: "M012600000401P",
    },
    { cle: "bernard", nom: "Bernard Loé", telephone: "237600000402", plafond: 50_000 },
  ],
  devis: [
    { client: "mission", objet: "Petits-déjeuners du séminaire", lignes: { "Petit-déjeuner complet": 40 } },
    {
      client: "bernard",
      objet: "Dîner de famille",
      lignes: { "Crevettes grillées de Kribi": 10, "Jus d’ananas 25 cl": 10 },
    },
    {
      client: "mission",
      objet: "Déjeuner de l’équipage",
      lignes: { "Plat du jour": 12, "Eau minérale 50 cl": 12 },
    },
    { client: "bernard", objet: "Transferts de la semaine", lignes: { "Transfert gare routière": 4 } },
    {
      client: "mission",
      objet: "Pauses du conseil",
      lignes: { "Jus d’ananas 25 cl": 20, "Eau minérale 50 cl": 40 },
    },
  ],
  activite: {
    horaires: [420, 1_380],
    ventes: [9, 7, 7, 6, 6, 9, 11],
    panier: 3,
    fond: 50_000,
    banque: 1_600_000,
    ecarts: { 8: -500 },
  },
};

const VOYAGEURS = [
  "Alain Foka",
  "Mireille Sappi",
  "Ousmane Barry",
  "Christelle Nkolo",
  "Jean-Paul Ndedi",
  "Sandra Epée",
  "Michel Tang",
  "Aïssata Kanté",
  "Robert Ekani",
  "Lucie Mbarga",
];
/**
 * The telephone stands twice, so it holds two of the five places in the draw.
 */
const SOURCES = ["direct", "telephone", "whatsapp", "telephone", "agence"];
/** Minutes of the UTC day: noon and two in the afternoon in Kribi. */
const [DEPART, ARRIVEE] = [660, 780];

interface Occupation {
  chambre: string;
  prix: number;
  /**
   * Days before today: 14 is two weeks ago, 0 is today, and a negative number lies ahead.
   */
  jour: number;
  nuits: number;
}

/** Guests follow each other in every room: those of the past, of today, and those expected. */
function occupations(chronique: Chronique): Occupation[] {
  // The index i counts the rooms left after the filter. It staggers the first arrivals over days
  // 14, 13 and 12.
  const toutes = CHAMBRES.filter((_, i) => i !== EN_TRAVAUX).flatMap(({ nom: chambre, tarifs }, i) => {
    const suite: Occupation[] = [];
    // Time moves forward as jour falls. A stay of 3 nights from day 14 ends on day 11, and the
    // next guest comes that same day or, when the draw is under 0.45, one day later. A stay lasts
    // at least one night, so the loop ends, and the last arrival is at most eight days ahead.
    for (let jour = 14 - (i % 3); jour > -9; ) {
      const nuits = tirerEntier(chronique.tirer, 1, 4);
      suite.push({ chambre, prix: tarifs.nuit, jour, nuits });
      jour -= nuits + (chronique.tirer() < 0.45 ? 1 : 0);
    }
    return suite;
  });
  // Oldest arrival first, because the position in this list becomes the booking number.
  return toutes.sort((a, b) => b.jour - a.jour);
}

/**
 * rang counts from 1 and gives most of the variety without a draw: name, telephone, party size,
 * papers, delays and the evening meal. It also forms the document id and the note key, so two
 * stays must not share one.
 */
function sejourner(chronique: Chronique, { chambre, prix, jour, nuits }: Occupation, rang: number) {
  const { caissier: parId, tirer } = chronique;
  const chambreId = idDe("ressource", chambre);
  const arrivee = chronique.instant(jour, ARRIVEE);
  // Leaving at 660 and arriving at 780 keeps two hours between guests who change over on the same
  // day.
  const depart = chronique.instant(jour - nuits, DEPART);
  const nom = VOYAGEURS[rang % VOYAGEURS.length] as string;
  // Booked three days before arrival, but no later than 90 minutes before now. For a guest
  // expected in eight days, three days before is still in the future, so the cap applies.
  const reservee = new Date(
    Math.min(Date.parse(arrivee) - 259_200_000, chronique.maintenant - 5_400_000),
  ).toISOString();
  const numero = `R-${String(rang).padStart(4, "0")}`;
  const sejour = chronique.noter<Sejour>("sejour", `demo-${rang}`, reservee, {
    numero,
    chambreId,
    client: { nom, telephone: `2376000005${String(rang % 100).padStart(2, "0")}` },
    arrivee,
    depart,
    formule: "nuit",
    prix,
    personnes: 1 + (rang % 2),
    source: tirerParmi(tirer, SOURCES),
    ...(rang % 3 && {
      voyageur: { piece: "cni", numeroPiece: `1${10_450_000 + rang * 913}`, nationalite: "Camerounaise" },
    }),
    parId,
  });
  chronique.journal(reservee, entreeSejour(sejour, parId));
  // The id joins stay and step, so a stay has one document per step. Only the arrival passes
  // commandeId; at departure it is undefined.
  const noterEtape = (le: string, etape: EtapeSejour["etape"], commandeId?: string) => {
    const champs = { sejourId: sejour._id, etape, depart, commandeId, parId };
    chronique.noter<EtapeSejour>("sejour_etape", `${sejour._id}:${etape}`, le, champs);
    chronique.journal(le, entree(parId, `sejour.${etape}`, sejour._id));
  };

  // Guests check in 10 to 110 minutes after the arrival hour; the delay is in seconds.
  chronique.prevoir(chronique.apres(arrivee, 600 + (rang % 5) * 1_500), (le) => {
    // Both lines count nights, and the tax is not multiplied by personnes, in keeping with
    // parPersonne: false. Two nights in room 101 come to 36,000 plus 2,000.
    const lignes: ArticleCommande[] = [
      { produitId: `chambre:${chambreId}`, nom: `Nuitée · ${chambre}`, prix, qte: nuits, station: "bar" },
      { produitId: "taxe:sejour", nom: "Taxe de séjour", prix: TAXE, qte: nuits, station: "bar" },
    ];
    const note = chronique.commander(le, { cle: `sejour-${rang}`, articles: lignes });
    noterEtape(chronique.apres(le, 40), "arrivee", note.commande._id);
    // The first night is paid on arrival.
    const avance = { ...chronique.modeHabituel(), montant: prix };
    chronique.encaisser(note, chronique.apres(le, 90), avance);
    // Odd-numbered stays, which are those of two persons, order one dish at 20:30 UTC on the first
    // evening, well after the latest check-in.
    if (rang % 2)
      chronique.prevoir(chronique.instant(jour, 1_230), (soir) =>
        chronique.ajouter(note, soir, [chronique.article("Plat du jour", soir, { qte: 1 })], parId),
      );
    // Guests leave 0 to 45 minutes before the planned hour, depending on rang.
    chronique.prevoir(chronique.apres(depart, -((rang % 4) * 900)), (fin) => {
      chronique.encaisser(note, fin);
      chronique.solder(note, chronique.apres(fin, 1));
      noterEtape(chronique.apres(fin, 5), "depart");
      // Cleaning follows 50 minutes after the last payment, so by 11:50 UTC at the latest, before
      // a new guest can arrive at 13:00.
      chronique.prevoir(chronique.apres(fin, 3_000), (fait) => {
        chronique.noter<Menage>("menage", chronique.cle(), fait, { chambreId, parId });
        chronique.journal(fait, entree(parId, "menage", chambre));
      });
    });
  });
}

export const hotellerie: SecteurDemo = {
  metier: hotel,
  raconter(chronique) {
    // The whole room plan is drawn before the first stay draws its source, so further draws in
    // sejourner would leave the plan as it is.
    for (const [i, occupation] of occupations(chronique).entries()) sejourner(chronique, occupation, i + 1);
    depensesCaisse(chronique, [
      [11, 7_500, "Produits d’entretien"],
      [4, 12_000, "Gasoil du groupe électrogène"],
    ]);
  },
};
