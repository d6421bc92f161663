/*
 * Tells the demo story of a venue that rents halls and equipment, following each event from
 * booking to closing. EVENEMENTS holds the raw facts, and organiser turns each one into a dated
 * event, a payment schedule and callbacks for what happens later. Those callbacks share one sales
 * note: the first payment opens it, later ones add to it and the last may close it. Past events
 * then end, with the security deposit taken and returned where there is one. Dates are given in
 * days before today, so larger numbers are earlier.
 */
import { cleId } from "@/core/data/documents/commun";
import type { EtapeEvenement, Evenement } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { entreeEvenement } from "@/writers/bookings/evenements";
import { type Chronique, type Note, resteNote } from "../chronique";
import { idDe, type Metier, marchandise, prestation } from "../metier";
import { articlesDuDevis, depensesCaisse, lignesNommees, type SecteurDemo } from "./activitesDemo";

/**
 * A hall appears twice here: as a resource that an event occupies, and as a rental service that is
 * charged on a line. An event needs both, and nothing links the two names. Equipment for hire has
 * a parc, the number owned, and the demo events stay within it: the largest asks for 320 of the
 * 400 chairs. Guest numbers also fit the halls, such as 320 in a room for 350.
 */
const espace: Metier = {
  reglages: {
    nom: "Espace Les Flamboyants",
    ville: "Yaoundé",
    fiscalite: {
      niu: "M012600000091F",
      rccm: "RC/YAE/2022/B/0091",
      adresse: "Odza, borne 10",
      telephone: "237600000410",
    },
  },
  equipe: [
    { nom: "Martine Abessolo", role: "proprietaire", fonction: "Directrice", salaire: 0 },
    { nom: "Guy Messina", role: "gerant", fonction: "Régisseur", salaire: 220_000 },
    { nom: "Flore Amougou", role: "caissier", fonction: "Accueil et caisse", salaire: 110_000 },
    { nom: "Steve Ongolo", role: "serveur", fonction: "Chef de salle", salaire: 100_000 },
    { nom: "Laetitia Mengue", role: "serveur", fonction: "Hôtesse", salaire: 80_000 },
  ],
  fournisseurs: [{ nom: "Dépôt de boissons Ekounou", telephone: "237600000411", delai: 1, delaiPaiement: 7 }],
  rayons: [
    {
      nom: "Salles",
      produits: [
        prestation("Location Grande salle, journée", 450_000, { vente: 0 }),
        prestation("Location Jardin, journée", 280_000, { vente: 0 }),
        prestation("Location Salle de séminaire, journée", 90_000, { vente: 0 }),
        prestation("Heure supplémentaire", 40_000, { vente: 0 }),
      ],
    },
    {
      nom: "Matériel",
      produits: [
        prestation("Chaise Napoléon", 500, { vente: 0, parc: 400 }),
        prestation("Table ronde 10 places", 2_500, { vente: 0, parc: 45 }),
        prestation("Bâche 5 × 10 m", 25_000, { vente: 0, parc: 8 }),
        prestation("Sonorisation et DJ", 120_000, { vente: 0, parc: 2 }),
        prestation("Vidéoprojecteur", 30_000, { vente: 0, parc: 3 }),
      ],
    },
    {
      nom: "Services",
      produits: [
        prestation("Décoration florale", 180_000, { vente: 0 }),
        prestation("Buffet par personne", 7_500, { vente: 0 }),
        prestation("Hôtesse, soirée", 15_000, { vente: 0 }),
      ],
    },
    {
      nom: "Bar",
      fournisseur: "Dépôt de boissons Ekounou",
      produits: [
        marchandise("Eau minérale 50 cl", 500, 220, 140, { vente: 6, parVente: 4 }),
        marchandise("Bière blonde 65 cl", 1_000, 620, 96, { vente: 6, parVente: 6 }),
        marchandise("Jus de foléré 33 cl", 700, 350, 58, { vente: 4, parVente: 4 }),
        marchandise("Vin mousseux", 12_000, 7_500, 5, { vente: 1, article: { seuil: 12 } }),
      ],
    },
  ],
  ressources: [
    { nom: "Grande salle", genre: "salle", capacite: 350 },
    { nom: "Jardin", genre: "salle", capacite: 200 },
    { nom: "Salle de séminaire", genre: "salle", capacite: 60 },
  ],
  clients: [
    { cle: "noces", nom: "Famille Atangana", telephone: "237600000421" },
    {
      cle: "banque",
      nom: "Coopérative Épargne Plus",
      genre: "entreprise",
      contact: "M. Olinga",
      telephone: "237600000422",
      niu: "M012600000422E",
      plafond: 500_000,
    },
    { cle: "association", nom: "Association des Femmes d’Odza", telephone: "237600000423" },
    { cle: "parrain", nom: "Dieudonné Zambo", telephone: "237600000424" },
  ],
  devis: [
    {
      client: "banque",
      objet: "Assemblée des sociétaires",
      lignes: { "Location Salle de séminaire, journée": 1, Vidéoprojecteur: 1, "Buffet par personne": 45 },
    },
    {
      client: "parrain",
      objet: "Baptême au jardin",
      lignes: { "Location Jardin, journée": 1, "Buffet par personne": 60 },
    },
    {
      client: "association",
      objet: "Chaises et bâches de la kermesse",
      lignes: { "Chaise Napoléon": 80, "Bâche 5 × 10 m": 2 },
    },
    {
      client: "association",
      objet: "Table ronde du samedi",
      lignes: { "Location Salle de séminaire, journée": 1, "Table ronde 10 places": 4 },
    },
    {
      client: "noces",
      objet: "Cocktail de fiançailles",
      lignes: { "Chaise Napoléon": 60, "Décoration florale": 1, "Hôtesse, soirée": 2 },
    },
  ],
  activite: {
    horaires: [480, 1_260],
    ventes: [6, 4, 3, 3, 3, 9, 11],
    panier: 3,
    fond: 50_000,
    banque: 1_100_000,
    ecarts: { 5: -500 },
  },
};

/**
 * The facts of one event before any amount is worked out. Totals, instalments and dates are
 * derived in organiser, so a price change in the catalogue carries through.
 */
interface EvenementDemo {
  titre: string;
  nature: string;
  /**
   * The cle of a client in espace, not a display name.
   */
  client: string;
  /**
   * Name of a resource in espace. An event held elsewhere leaves this out and gives a lieu
   * instead.
   */
  salle?: string;
  lieu?: string;
  /** Days before the installation; below 0: to come. */
  jour: number;
  /** Minutes of the UTC day, and hours that it lasts. */
  debut: number;
  /**
   * Converted to seconds to find the end, which may fall on the next day: a start at 900 with 10
   * hours ends at 1:00.
   */
  heures: number;
  invites: number;
  /**
   * Quantity by exact product name.
   */
  lignes: Readonly<Record<string, number>>;
  /**
   * An amount taken off the total, not a percentage.
   */
  remise?: number;
  /**
   * Without it, a past event goes straight to its end, with no deposit movements in the drawer.
   */
  caution?: number;
  /**
   * Day of the booking, counted like jour. It should not be smaller than the first payment day, or
   * money would arrive before the booking exists.
   */
  reserve: number;
  /** Parts of the total paid, by day. */
  versements?: Readonly<Record<number, number>>;
  /** Days during which the hall is held. */
  option?: number;
  note?: string;
}

/**
 * The position in this list gives the number and the id, so inserting an event in the middle
 * renumbers those after it. Between them the entries cover events paid in full, partly paid and
 * unpaid, with and without a deposit, and one held outside the venue.
 */
const EVENEMENTS: readonly EvenementDemo[] = [
  {
    titre: "Formation des agences",
    nature: "conference",
    client: "banque",
    salle: "Salle de séminaire",
    jour: 11,
    debut: 480,
    heures: 8,
    invites: 50,
    reserve: 14,
    lignes: { "Location Salle de séminaire, journée": 2, Vidéoprojecteur: 1, "Buffet par personne": 50 },
    versements: { 13: 0.5, 10: 0.5 },
  },
  {
    titre: "Mariage de Carine et Boris",
    nature: "mariage",
    client: "noces",
    salle: "Grande salle",
    jour: 4,
    debut: 900,
    heures: 9,
    invites: 280,
    reserve: 13,
    caution: 150_000,
    lignes: {
      "Location Grande salle, journée": 1,
      "Chaise Napoléon": 280,
      "Table ronde 10 places": 28,
      "Décoration florale": 1,
      "Sonorisation et DJ": 1,
    },
    versements: { 12: 0.4, 5: 0.6 },
    note: "Entrée des mariés à 19 h, groupe électrogène prêt.",
  },
  {
    titre: "Séminaire commercial",
    nature: "conference",
    client: "banque",
    salle: "Salle de séminaire",
    jour: -2,
    debut: 480,
    heures: 8,
    invites: 45,
    reserve: 9,
    lignes: { "Location Salle de séminaire, journée": 1, Vidéoprojecteur: 1, "Buffet par personne": 45 },
    remise: 40_000,
    versements: { 8: 0.5 },
  },
  {
    titre: "Anniversaire des 50 ans",
    nature: "anniversaire",
    client: "parrain",
    salle: "Jardin",
    jour: -9,
    debut: 960,
    heures: 7,
    invites: 150,
    reserve: 6,
    caution: 100_000,
    lignes: {
      "Location Jardin, journée": 1,
      "Chaise Napoléon": 150,
      "Table ronde 10 places": 15,
      "Sonorisation et DJ": 1,
    },
    versements: { 5: 0.3 },
  },
  {
    titre: "Réunion annuelle",
    nature: "autre",
    client: "association",
    lieu: "Foyer municipal d’Odza",
    jour: -6,
    debut: 540,
    heures: 6,
    invites: 120,
    reserve: 3,
    option: 3,
    lignes: { "Chaise Napoléon": 120, "Bâche 5 × 10 m": 2 },
  },
  {
    titre: "Mariage de Sonia et Éric",
    nature: "mariage",
    client: "noces",
    salle: "Grande salle",
    jour: -24,
    debut: 900,
    heures: 10,
    invites: 320,
    reserve: 1,
    caution: 150_000,
    lignes: { "Location Grande salle, journée": 1, "Chaise Napoléon": 320, "Décoration florale": 1 },
  },
];

/**
 * Records the booking at once, then registers the payments and the closing as callbacks. An event
 * without versements gets no sales note and no confirmation, because both happen at the first
 * payment.
 */
function organiser(chronique: Chronique, evenement: EvenementDemo, rang: number) {
  const {
    titre,
    nature,
    client,
    salle,
    lieu,
    jour,
    invites,
    remise = 0,
    caution,
    option,
    note: demande,
  } = evenement;
  // Rank 0 becomes EV-001. This number also appears in the discount and deposit reasons, which
  // lets a reader trace them back to the event.
  const numero = `EV-${String(rang + 1).padStart(3, "0")}`;
  const parId = chronique.gerant;
  const debut = chronique.instant(jour, evenement.debut);
  const lignes = lignesNommees(chronique, evenement.lignes);
  const total = sommeDe(lignes, montantLigne) - remise;
  // Object keys that look like whole numbers come out in ascending order, which would put the
  // latest payment first. Sorting downwards puts day 13 before day 10, so index 0 is the oldest
  // payment and the last index is the final one.
  const versements = Object.entries(evenement.versements ?? {}).sort(([a], [b]) => Number(b) - Number(a));
  // Rounds each part to the nearest 1,000. For the agency training, half of 585,000 is 292,500 and
  // becomes 293,000.
  const verse = versements.map(([quand, part]) => ({
    jour: Number(quand),
    montant: Math.round((total * part) / 1_000) * 1_000,
  }));
  // Can fall below zero through rounding: two parts of 293,000 make 586,000 for a total of
  // 585,000, leaving -1,000. For this reason, later tests compare with zero by sign and not by
  // equality.
  const promis = total - sommeDe(verse, ({ montant }) => montant);
  // Bookings are taken at 10:20 and payments at 10:50, so the booking still comes first if both
  // fall on one day.
  const prise = chronique.instant(evenement.reserve, 620);
  // The schedule lists the planned payments, then any remainder, due the day before the event
  // since jour + 1 is one day earlier. The sales seminar comes to 417,500 after its discount;
  // 209,000 is paid and 208,500 stays due.
  const { _id: evenementId } = chronique.noter<Evenement>("evenement", `demo-${rang + 1}`, prise, {
    numero,
    titre,
    nature,
    client: chronique.blocClient(client),
    lignes,
    invites,
    salleId: salle ? idDe("ressource", salle) : "",
    lieu,
    debut,
    fin: chronique.apres(debut, evenement.heures * 3_600),
    montage: 120,
    demontage: 60,
    ...(remise > 0 && { remise }),
    caution,
    echeancier: [
      ...verse.map(({ jour, montant }) => ({ date: chronique.jour(jour), montant })),
      ...(promis > 0 ? [{ date: chronique.jour(jour + 1), montant: promis }] : []),
    ],
    optionJusquau: option === undefined ? undefined : chronique.jour(-option),
    note: demande,
    parId,
  });
  chronique.journal(prise, entreeEvenement({ numero, titre }, parId));
  // Spreads champs last, so a caller can add a field or replace a common one. The id holds the
  // step name, which gives each step one id per event.
  const noterEtape = (le: string, etape: EtapeEvenement["etape"], champs: Partial<EtapeEvenement> = {}) => {
    const commun = { evenementId, etape, debut, parId };
    chronique.noter<EtapeEvenement>("evenement_etape", `${evenementId}:${etape}`, le, {
      ...commun,
      ...champs,
    });
    chronique.journal(le, entree(parId, `evenement.${etape}`, evenementId));
  };

  // Lives outside the callbacks so that they share it. This relies on the oldest payment running
  // first, since whichever callback runs first opens the order.
  let note: Note | undefined;
  for (const [i, { jour: quand, montant }] of verse.entries())
    chronique.prevoir(chronique.instant(quand, 650), (le) => {
      // Runs at the first payment only. The order is opened, any discount is taken off 30 seconds
      // later and the event is confirmed at 40 seconds, all before the money arrives at 120
      // seconds.
      if (!note) {
        note = chronique.commander(le, {
          cle: `evenement-${rang + 1}`,
          articles: articlesDuDevis(chronique, lignes),
        });
        if (remise)
          chronique.remettre(note, chronique.apres(le, 30), remise, `Remise du devis ${numero}`, {
            cle: cleId(note.commande._id),
          });
        noterEtape(chronique.apres(le, 40), "confirme", { commandeId: note.commande._id });
      }
      // True only for the last payment when nothing remains to be paid. The seminar's single
      // payment is its last, yet 208,500 is still due, so its note stays open.
      const solde = i === verse.length - 1 && promis <= 0;
      // Larger sums go by bank transfer: 293,000 does, while 154,000 for the birthday is paid by
      // "momo".
      const mode = montant > 200_000 ? "virement" : "momo";
      // A closing payment takes what is really left on the note instead of the rounded part. In
      // the training example that is 292,000 and not 293,000, which absorbs the 1,000 gained by
      // rounding.
      chronique.encaisser(note, chronique.apres(le, 120), {
        mode,
        ...chronique.preuve(mode),
        montant: solde ? resteNote(note) : montant,
      });
      // One second after the payment, so the note is fully paid when it is closed.
      if (solde) chronique.solder(note, chronique.apres(le, 121));
    });
  // Events of today or later stop here, with no deposit movement or ending registered.
  if (jour <= 0) return;
  if (!caution) {
    // One less in jour is one day later, so the event ends on the following day at 11:20.
    chronique.prevoir(chronique.instant(jour - 1, 680), (le) => noterEtape(le, "termine"));
    return;
  }
  // The deposit enters the drawer the day before, and leaves it after the inspection.
  const { nom } = chronique.client(client);
  // For the wedding on day 4 this is day 5 at 11:40, when 150,000 comes in.
  chronique.prevoir(chronique.instant(jour + 1, 700), (le) => {
    const motif = `Caution ${numero} · ${nom}`;
    chronique.mouvementCaisse(le, {
      sens: "entree",
      nature: "caution",
      montant: caution,
      motif,
      evenementId,
    });
    noterEtape(chronique.apres(le, 1), "caution", { montant: caution });
  });
  chronique.prevoir(chronique.instant(jour - 1, 680), (le) => {
    // The same deduction for any past event with a deposit, so a deposit must be larger than
    // 20,000 for the refund to stay positive.
    const [retenue, motif] = [20_000, "Quatre chaises cassées"];
    const retour = { sens: "entree", nature: "appoint", montant: caution } as const;
    // Brings the full deposit back into the drawer 30 seconds before the refund, so the payout
    // does not draw on the day's takings. For the wedding, 150,000 goes in, 130,000 goes out and
    // 20,000 stays.
    chronique.mouvementCaisse(chronique.apres(le, -30), {
      ...retour,
      motif: `Caution ${numero} sortie du coffre`,
    });
    chronique.mouvementCaisse(
      le,
      {
        sens: "sortie",
        nature: "caution",
        montant: caution - retenue,
        evenementId,
        motif: `Caution ${numero} rendue · ${motif}`,
      },
      true,
    );
    // The refund step keeps the amount withheld and the reason, and the event is ended about a
    // minute later so that it closes after the deposit is settled.
    noterEtape(chronique.apres(le, 1), "caution_rendue", { retenue, motif });
    noterEtape(chronique.apres(le, 60), "termine");
  });
}

export const evenementiel: SecteurDemo = {
  metier: espace,
  raconter(chronique) {
    // The rank passed here starts at 0 and becomes the event's number and id in organiser.
    for (const [rang, evenement] of EVENEMENTS.entries()) organiser(chronique, evenement, rang);
    depensesCaisse(chronique, [
      [10, 15_000, "Gasoil du groupe électrogène"],
      [3, 6_000, "Nettoyage des nappes"],
    ]);
  },
};
