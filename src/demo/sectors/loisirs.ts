/*
 * Builds the demo of a night club with games, tables and a guest list. For each day, oldest first,
 * the story plays timed games in the afternoon, seats tables in the evening and sells entry
 * tickets. It then adds what is going on at this moment: games still running, guests already in
 * and tables in use. Finished games and tables follow one path, in which a note is opened, filled,
 * paid and then settled; anything that would end after chronique.maintenant is left out of that
 * path.
 */
import type { EtapeSeance, Seance } from "@/core/data/documents/atelier";
import type { ArriveeInvite, Invite } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import { jourCommercial } from "@/core/settings/dates";
import type { Chronique } from "../chronique";
import { generateurAleatoire, tirerEntier } from "../generateurAleatoire";
import { idDe, type Metier, marchandise, prestation } from "../metier";
import { PREMIER_JOUR } from "../recit";
import { servicesDemo } from "../servicesDemo";
import { attabler, installerTable, type TableDuMoment } from "../tablesDemo";
import { depensesCaisse, pertesStock, type SecteurDemo } from "./activitesDemo";

/**
 * soir is left out when no evening rate is given. The two-hour package costs 1.7 hours: 5,100
 * instead of 6,000 for billiards.
 */
const jeu = (nom: string, famille: string, heure: number, soir?: number) => ({
  nom,
  genre: "jeu" as const,
  famille,
  tarifTemps: {
    heure,
    minimum: 15,
    arrondi: 5,
    ...(soir && { soir: { a: "19:00", heure: soir } }),
    forfaits: [{ minutes: 120, prix: heure * 1.7 }],
  },
});

const JEUX = [
  jeu("Billard 1", "Billard", 3_000, 4_000),
  jeu("Billard 2", "Billard", 3_000, 4_000),
  jeu("Console 1", "PS5", 2_000),
  jeu("Console 2", "PS5", 2_000),
  jeu("Console 3", "PS4", 1_500),
  jeu("Baby-foot", "Baby-foot", 1_500),
];

/**
 * Bottles share one set of options, validation and photo included, so a change here reaches
 * whisky, vodka and champagne alike.
 */
const bouteille = (nom: string, prix: number, cout: number, reste: number) =>
  marchandise(nom, prix, cout, reste, { validation: true, vente: 0.15, photo: "whisky" });

/**
 * The story and TABLES_DU_MOMENT refer to games, tables and products by name, so a renamed item
 * must be renamed there too. Entrée simple has vente: 0 here and is sold by raconter instead, once
 * an evening.
 */
const club: Metier = {
  reglages: {
    nom: "Le Calypso Club",
    ville: "Pointe-Noire",
    parametres: { pays: "CG", fuseau: "Africa/Brazzaville" },
    fiscalite: { taux: 18, niu: "P2600000101C", rccm: "CG-PNR-2021-B-0101", adresse: "Avenue de l’Océan" },
  },
  equipe: [
    { nom: "Patricia Makosso", role: "proprietaire", fonction: "Propriétaire", salaire: 0 },
    { nom: "Rufin Loemba", role: "gerant", fonction: "Directeur de soirée", salaire: 280_000 },
    { nom: "Merveille Tchicaya", role: "caissier", fonction: "Caissière", salaire: 130_000 },
    { nom: "Destin Moukala", role: "serveur", fonction: "Chef de rang", salaire: 105_000 },
    { nom: "Grâce Pambou", role: "serveur", fonction: "Serveuse", salaire: 95_000 },
    { nom: "Elvis Samba", role: "barman", fonction: "Barman", salaire: 125_000 },
  ],
  fournisseurs: [
    { nom: "Brasseries du Kouilou, dépôt 3", telephone: "242060000431", delai: 1, delaiPaiement: 7 },
    { nom: "Cave Atlantique", telephone: "242060000432", delai: 4, delaiPaiement: 30 },
  ],
  rayons: [
    {
      nom: "Entrées",
      produits: [
        prestation("Entrée simple", 3_000, { vente: 0 }),
        prestation("Entrée VIP", 10_000, { vente: 0 }),
      ],
    },
    {
      nom: "Bières et softs",
      fournisseur: "Brasseries du Kouilou, dépôt 3",
      produits: [
        marchandise("Bière blonde 65 cl", 1_500, 700, 118, { vente: 9, parVente: 4, photo: "biere" }),
        marchandise("Bière brune 33 cl", 1_500, 680, 54, { vente: 4, parVente: 3, photo: "biere-brune" }),
        marchandise("Soda agrumes 33 cl", 1_000, 380, 72, { vente: 6, parVente: 3, photo: "soda" }),
        marchandise("Eau minérale 50 cl", 1_000, 220, 66, { vente: 4, parVente: 2, photo: "eau" }),
        marchandise("Boisson énergisante", 2_500, 900, 5, { vente: 4, parVente: 2, article: { seuil: 12 } }),
      ],
    },
    {
      nom: "Bouteilles",
      fournisseur: "Cave Atlantique",
      produits: [
        bouteille("Bouteille de whisky", 60_000, 27_000, 9),
        bouteille("Bouteille de vodka", 50_000, 21_000, 6),
        bouteille("Bouteille de champagne", 90_000, 42_000, 4),
      ],
    },
    {
      nom: "Cocktails et snacks",
      produits: [
        prestation("Mojito", 4_000, { vente: 3, parVente: 2, photo: "mojito" }),
        prestation("Cocktail Calypso", 5_000, { vente: 3, parVente: 2, photo: "cocktail" }),
        prestation("Brochettes de bœuf", 3_000, { vente: 3, parVente: 2, photo: "brochettes" }),
      ],
    },
  ],
  tables: [
    ...[1, 2, 3, 4, 5, 6].map((n) => ({ nom: `Table ${n}`, zone: "Salle", places: 4 })),
    { nom: "VIP Or", zone: "Carré VIP", places: 10, minimum: 150_000 },
    { nom: "VIP Argent", zone: "Carré VIP", places: 8, minimum: 100_000 },
    { nom: "Bar", zone: "Comptoir", places: 6 },
  ],
  ressources: JEUX,
  clients: [
    { cle: "dj", nom: "Rodrigue « DJ Rod » Mabiala", telephone: "242060000441", plafond: 40_000 },
    { cle: "vip", nom: "Mme Laurence Goma", telephone: "242060000442", plafond: 300_000 },
  ],
  devis: [
    { client: "vip", objet: "Soirée des collaborateurs", lignes: { "Entrée simple": 20, Mojito: 20 } },
    {
      client: "dj",
      objet: "Tournoi de billard",
      lignes: { "Soda agrumes 33 cl": 30, "Brochettes de bœuf": 15 },
    },
    {
      client: "vip",
      objet: "Anniversaire au carré VIP",
      lignes: { "Entrée VIP": 8, "Cocktail Calypso": 8, "Brochettes de bœuf": 8 },
    },
    {
      client: "dj",
      objet: "Enregistrement en public",
      lignes: { "Entrée simple": 15, "Eau minérale 50 cl": 15 },
    },
    { client: "vip", objet: "Soirée du service", lignes: { "Entrée VIP": 12, "Cocktail Calypso": 12 } },
  ],
  activite: {
    horaires: [660, 1_425],
    ventes: [24, 11, 8, 7, 7, 17, 28],
    panier: 3,
    fond: 60_000,
    banque: 1_300_000,
    ecarts: { 9: -2_000, 2: 500 },
    notes: { 9: "Deux verres cassés remboursés par le tiroir." },
  },
};

/** Price of an hour started, in steps of 25 francs, as the game's price list says. */
const prixDuTemps = (heure: number, minutes: number) => Math.ceil((heure * minutes) / 60 / 25) * 25;

/**
 * Plays one finished game: it opens a note, records the session, then bills the time at the end
 * and settles the note. i is the place of the game in the day, 0 to 4 as raconter calls it, and
 * jour counts days back.
 */
function jouer(chronique: Chronique, jour: number, i: number) {
  // Five has no common factor with the six games, so the five calls of a day land on five
  // different games and can't overlap on one. On day 0 the indexes are 0, 5, 4, 3, 2.
  const rang = (i * 5 + jour) % JEUX.length;
  const { nom, tarifTemps } = JEUX[rang] as (typeof JEUX)[number];
  const posteId = idDe("ressource", nom);
  // A multiple of 5 and at least 20 minutes, so neither the 15-minute minimum nor the rounding to
  // 5 changes it, and minutes can also serve as facturees. It is drawn outside the callback, so
  // the sequence of draws does not depend on which games are left out.
  const minutes = tirerEntier(chronique.tirer, 4, 18) * 5;
  const parId = chronique.caissier;
  // Before the evening price begins.
  chronique.prevoir(chronique.instant(jour, 690 + i * 55), (le) => {
    // The games that are being played now are told apart.
    if (chronique.apres(le, minutes * 60 + 61) > new Date(chronique.maintenant).toISOString()) return;
    // The check above compares ISO strings, which sort in time order, with the second at which the
    // payment falls. The note starts empty because the time is billed only at the end.
    const note = chronique.commander(le, { cle: `jeu-${jour}-${i}`, articles: [] });
    const seance = chronique.noter<Seance>("seance", `demo-${jour}-${i}`, chronique.apres(le, 1), {
      posteId,
      commandeId: note.commande._id,
      parId,
    });
    chronique.journal(le, entree(parId, "seance.debut", nom));
    chronique.prevoir(chronique.apres(le, minutes * 60 + 1), (fin) => {
      // The daytime rate applies: the last start is 15:10 UTC, and 90 minutes later it is 17:40 in
      // Pointe-Noire, before the 19:00 change. At 2,000 an hour, 35 minutes make 1,166.67, raised
      // to 1,175.
      const montant = prixDuTemps(tarifTemps.heure, minutes);
      const detail = `${nom} · ${minutes} min`;
      const ligne = { produitId: `jeu:${posteId}`, nom: detail, prix: montant, qte: 1, station: "bar" };
      chronique.noter<EtapeSeance>("seance_etape", `${seance._id}:fin`, fin, {
        seanceId: seance._id,
        etape: "fin",
        minutes,
        facturees: minutes,
        montant,
        parId,
      });
      chronique.ajouter(note, fin, [ligne], parId);
      chronique.encaisser(note, chronique.apres(fin, 60));
      chronique.solder(note, chronique.apres(fin, 61));
    });
  });
}

/**
 * Records the sessions that are still running: no end step, line or payment is noted, so they stay
 * open.
 */
function jeuxEnCours(chronique: Chronique) {
  // minutes is the time since the start and also part of the note key and the document id, so two
  // games listed here need different values.
  const parties: readonly (readonly [jeu: string, minutes: number, client?: string])[] = [
    ["Billard 1", 38, "Équipe du port"],
    ["Console 2", 21],
  ];
  for (const [nom, minutes, client] of parties)
    chronique.prevoir(chronique.ilYA(minutes), (le) => {
      const note = chronique.commander(le, { cle: `jeu-${minutes}`, articles: [] });
      const [posteId, commandeId] = [idDe("ressource", nom), note.commande._id];
      const champs = { posteId, commandeId, client, parId: chronique.caissier };
      chronique.noter<Seance>("seance", `demo-en-cours-${minutes}`, chronique.apres(le, 1), champs);
    });
}

/** Tonight's guest list, some of whom are already in. */
function inviter(chronique: Chronique) {
  // The invitations are dated 150 minutes ago, ahead of the arrivals, which fall 30 and 20 minutes
  // ago.
  const le = chronique.ilYA(150);
  const jour = jourCommercial(chronique.maintenant);
  const parId = chronique.gerant;
  const invites: readonly (readonly [string, number])[] = [
    ["Mme Laurence Goma", 6],
    ["Christ Massamba", 2],
    ["Équipe Radio Océan", 8],
    ["Naomie Bouanga", 4],
  ];
  for (const [i, [nom, nombre]] of invites.entries()) {
    const { _id: inviteId } = chronique.noter<Invite>("invite", `demo-${i + 1}`, le, {
      nom,
      nombre,
      liste: "Anniversaire de DJ Rod",
      jour,
      parId,
    });
    // The first and third parties are half in, rounded up so that an odd party still gives a whole
    // number: 3 of 6 and 4 of 8. The other two have no arrival.
    if (i % 2 === 0)
      chronique.noter<ArriveeInvite>("invite_arrivee", `${inviteId}:demo`, chronique.ilYA(30 - i * 5), {
        inviteId,
        nombre: Math.ceil(nombre / 2),
        parId,
      });
  }
}

/**
 * What has been ordered so far at the tables in use. VIP Or stands at 60,000 + 6,000 + 12,000 =
 * 78,000, still under that table's minimum of 150,000.
 */
const TABLES_DU_MOMENT: readonly TableDuMoment[] = [
  {
    table: "VIP Or",
    depuis: 47,
    etat: "servie",
    commande: { "Bouteille de whisky": 1, "Soda agrumes 33 cl": 6, "Brochettes de bœuf": 4 },
  },
  { table: "Table 3", depuis: 6, commande: { "Bière blonde 65 cl": 4, Mojito: 1 } },
];

export const loisirs: SecteurDemo = {
  metier: club,
  raconter(chronique) {
    // The tables have a generator of their own with a fixed seed, so their draws and those that
    // the games take from chronique.tirer do not shift each other.
    const tirer = generateurAleatoire(77);
    for (let jour = PREMIER_JOUR; jour >= 0; jour--) {
      for (let i = 0; i < 5; i++) jouer(chronique, jour, i);
      for (let rang = 0; rang < 8; rang++) {
        // Tables close every half hour from 19:40 to 23:10 UTC.
        const fin = chronique.instant(jour, 1_180 + rang * 30);
        // A table that would close after now is skipped whole, so no half-finished note is left;
        // the tables still seated come from TABLES_DU_MOMENT.
        if (Date.parse(fin) > chronique.maintenant) continue;
        // Guests sit down 75 minutes before closing. The payment is nested because it needs the
        // note that attabler returns.
        chronique.prevoir(chronique.apres(fin, -4_500), (le) => {
          // Only day 0 passes the tables in use now; on earlier days the list is empty.
          const note = attabler(
            chronique,
            le,
            `table-${jour}-${rang}`,
            rang * 2 + jour,
            tirer,
            jour ? [] : TABLES_DU_MOMENT,
          );
          chronique.prevoir(fin, () => {
            chronique.encaisser(note, fin);
            chronique.solder(note, chronique.apres(fin, 1));
          });
        });
      }
      const entrees = chronique.instant(jour, 1_260);
      // The number of tickets follows from the day without a draw and stays between 6 and 16: 13
      // on day 1, 9 on day 2.
      chronique.prevoir(entrees, (le) =>
        chronique.vendre(le, [chronique.article("Entrée simple", le, { qte: 6 + ((jour * 7) % 11) })]),
      );
    }
    servicesDemo(chronique, ["bar"]);
    jeuxEnCours(chronique);
    inviter(chronique);
    for (const table of TABLES_DU_MOMENT) installerTable(chronique, table);
    depensesCaisse(chronique, [
      [11, 10_000, "Cachet du DJ invité"],
      [5, 4_000, "Glaçons"],
    ]);
    pertesStock(chronique, [[6, "Bière blonde 65 cl", 3, "casse"]]);
  },
};
