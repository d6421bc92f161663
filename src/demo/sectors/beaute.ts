/*
 * Builds the demo story of a beauty salon: its fixed data, then two weeks of appointments, sales
 * and tips played into a chronique. The institut object gives products, people and chairs, and the
 * functions below look these up again by name, so the texts must match exactly. raconter registers
 * work through prevoir, which hands each callback its own moment, so orders, payments and tips
 * carry dates in the past. Tips entered after a service are read back later from the cash
 * movements and paid out per practitioner, which ties tenirAgenda to remettrePourboires.
 */
import type { Forfait } from "@/core/data/documents/catalogue";
import type { Attente, EtapeRdv, Prestation, Rdv } from "@/core/data/documents/reservations";
import { entree } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { forfaitDeVente, numeroForfait } from "@/domain/offers/forfaits";
import { pourboiresDus } from "@/domain/reports/commissions";
import type { Chronique } from "../chronique";
import { idDe, type Metier, marchandise, prestation } from "../metier";
import { depensesCaisse, type SecteurDemo } from "./activitesDemo";
import { clientConnu } from "./passantsDemo";

/**
 * Duration is in minutes: tenirAgenda multiplies it by 60 to get seconds. Each service gets the
 * same vente of 1.
 */
const soin = (nom: string, prix: number, duree: number) => prestation(nom, prix, { duree, vente: 1 });
/**
 * The as const keeps genre as the literal "personne" instead of a plain string, which lets the
 * result stand in the typed ressources list beside the "poste" entries.
 */
const praticienne = (nom: string, prestations: number, produits: number) =>
  ({ nom, genre: "personne", commission: { prestations, produits } }) as const;

/**
 * Names serve as keys inside this object and beyond it: forfaits and devis quote product names,
 * devis quote a client's cle, and JOURNEE quotes resource and product names. Renaming one entry
 * means changing each of these places. The two packages count differently. The massage card sets 5
 * on its one service and costs 75,000 against 90,000 for five single massages, while the "choix"
 * package puts 0 on both services and holds its total of 4 in seances.
 */
const institut: Metier = {
  reglages: {
    nom: "Institut Belle Rose",
    ville: "Douala",
    fiscalite: { tva: false, niu: "M012600000071R", adresse: "Bonapriso" },
    fidelite: { actif: true, palier: 1_000, seuil: 150, valeur: 5_000 },
  },
  equipe: [
    { nom: "Rose Eyenga", role: "proprietaire", fonction: "Directrice", salaire: 0 },
    { nom: "Sylvie Mpondo", role: "gerant", fonction: "Responsable du salon", salaire: 170_000 },
    { nom: "Laure Ndjock", role: "caissier", fonction: "Accueil", salaire: 90_000 },
    { nom: "Aminata Diop", role: "serveur", fonction: "Coiffeuse", salaire: 80_000 },
    { nom: "Clarisse Tonye", role: "serveur", fonction: "Esthéticienne", salaire: 80_000 },
    { nom: "Francis Eboa", role: "serveur", fonction: "Barbier", salaire: 75_000 },
  ],
  fournisseurs: [{ nom: "Cosmétiques du Wouri", telephone: "237600000371", delai: 3, delaiPaiement: 30 }],
  rayons: [
    {
      nom: "Coiffure",
      produits: [
        soin("Tresses longues", 15_000, 180),
        soin("Nattes collées", 6_000, 90),
        soin("Brushing", 5_000, 45),
        soin("Défrisage et soin", 12_000, 90),
        soin("Coupe et barbe homme", 3_500, 30),
      ],
    },
    {
      nom: "Ongles et mains",
      produits: [
        soin("Manucure", 5_000, 45),
        soin("Pose de vernis permanent", 8_000, 60),
        soin("Pédicure spa", 9_000, 60),
      ],
    },
    {
      nom: "Soins du corps",
      produits: [
        soin("Massage relaxant", 18_000, 60),
        soin("Soin du visage éclat", 15_000, 60),
        soin("Gommage au karité", 12_000, 45),
      ],
    },
    {
      nom: "Produits",
      fournisseur: "Cosmétiques du Wouri",
      codes: true,
      produits: [
        marchandise("Beurre de karité 200 ml", 3_500, 1_800, 26, { vente: 3 }),
        marchandise("Shampoing hydratant 400 ml", 5_500, 3_200, 14, { vente: 2 }),
        marchandise("Huile capillaire au ricin", 4_500, 2_400, 3, { vente: 3, article: { seuil: 6 } }),
        marchandise("Mèches synthétiques", 2_500, 1_300, 47, { vente: 4, parVente: 4 }),
        marchandise("Vernis à ongles", 2_000, 900, 33, { vente: 2 }),
      ],
    },
  ],
  ressources: [
    praticienne("Aminata", 30, 10),
    praticienne("Clarisse", 30, 10),
    praticienne("Francis", 35, 5),
    { nom: "Fauteuil 1", genre: "poste" },
    { nom: "Fauteuil 2", genre: "poste" },
    { nom: "Cabine de soins", genre: "poste" },
  ],
  forfaits: [
    {
      nom: "Carte 5 massages",
      prix: 75_000,
      formule: "seances",
      prestations: { "Massage relaxant": 5 },
      validite: { nombre: 6, unite: "mois" },
    },
    {
      nom: "Mains parfaites, 4 séances au choix",
      prix: 22_000,
      formule: "choix",
      seances: 4,
      prestations: { Manucure: 0, "Pose de vernis permanent": 0 },
      validite: { nombre: 3, unite: "mois" },
    },
  ],
  clients: [
    { cle: "viviane", nom: "Viviane Dikoum", telephone: "237600000381", anniversaireDans: 6 },
    { cle: "estelle", nom: "Estelle Kingue", telephone: "237600000382", plafond: 20_000 },
    { cle: "salomon", nom: "Salomon Ebanda", telephone: "237600000383" },
    { cle: "nathalie", nom: "Nathalie Bikoko", telephone: "237600000384", carte: "MV-000518" },
  ],
  devis: [
    { client: "estelle", objet: "Journée entre amies", lignes: { "Massage relaxant": 4, "Pédicure spa": 4 } },
    {
      client: "salomon",
      objet: "Cadeau d’anniversaire",
      lignes: { "Massage relaxant": 2, "Gommage au karité": 2 },
    },
    {
      client: "viviane",
      objet: "Mariage : la mariée et ses témoins",
      lignes: { "Tresses longues": 2, "Pose de vernis permanent": 3, "Soin du visage éclat": 1 },
    },
    { client: "nathalie", objet: "Remise des diplômes", lignes: { Brushing: 6, Manucure: 6 } },
    { client: "viviane", objet: "Soins du mois", lignes: { "Soin du visage éclat": 4, Manucure: 2 } },
  ],
  activite: {
    horaires: [480, 1_140],
    ventes: [7, 5, 5, 4, 4, 0, 9],
    panier: 2,
    fond: 25_000,
    banque: 350_000,
    ecarts: { 4: -500 },
  },
};

/**
 * One model day, with debut in minutes of the day, so 510 is 8:30. Each practitioner finishes
 * before her or his next row: Aminata starts braids at 510, ends at 690 and is next due at 780.
 * Keep this true when changing a time or a service, since nothing checks for overlaps. The
 * position of a row matters too, because tenirAgenda uses it to pick gaps, ids, confirmations and
 * tips.
 */
const JOURNEE = [
  { debut: 510, praticienne: "Aminata", poste: "Fauteuil 1", soin: "Tresses longues" },
  { debut: 540, praticienne: "Clarisse", poste: "Cabine de soins", soin: "Soin du visage éclat" },
  { debut: 600, praticienne: "Francis", poste: "Fauteuil 2", soin: "Coupe et barbe homme" },
  { debut: 780, praticienne: "Aminata", poste: "Fauteuil 1", soin: "Brushing" },
  { debut: 840, praticienne: "Clarisse", poste: "Cabine de soins", soin: "Massage relaxant" },
  { debut: 930, praticienne: "Clarisse", poste: "Cabine de soins", soin: "Pédicure spa" },
  { debut: 990, praticienne: "Aminata", poste: "Fauteuil 1", soin: "Nattes collées" },
] as const;

/**
 * Copies price and duration into the appointment or waiting entry, so the entry holds its own
 * values beside the product id.
 */
const copierPrestation = (chronique: Chronique, nom: string): Prestation => {
  // A product without a duration counts as 30 minutes, the same fallback that tenirAgenda uses to
  // time the payment.
  const { _id: produitId, prix, duree = 30 } = chronique.produit(nom);
  return { produitId, nom, prix, duree };
};

/** Two weeks of appointments kept, and those to come. */
function tenirAgenda(chronique: Chronique) {
  const parId = chronique.caissier;
  // Days count backwards from today: 14 is two weeks ago, 0 is today and -5 is five days ahead,
  // which makes 20 days in all.
  for (let jour = 14; jour >= -5; jour--)
    for (const [i, { debut, praticienne, poste, soin }] of JOURNEE.entries()) {
      // Leaves out one row in three so that the days differ without any random draw. On day 14,
      // row 0 gives 84 and is dropped, while row 1 gives 85 and stays. Adding 70 keeps the sum
      // positive down to day -5, and changing it by anything but a multiple of 3 moves the gaps.
      if ((i + jour + 70) % 3 === 0) continue;
      const heure = chronique.instant(jour, debut);
      const client = chronique.blocClient(clientConnu(chronique, 0.15));
      // Dates the booking 48 hours before the appointment, but no later than one hour before now.
      // For a visit five days ahead, 48 hours earlier would still be in the future, so the
      // one-hour limit wins.
      const prise = new Date(Math.min(Date.parse(heure) - 172_800_000, chronique.maintenant - 3_600_000));
      const prestations = [copierPrestation(chronique, soin)];
      const ressourceId = idDe("ressource", praticienne);
      // The id joins the day, counted up from 0 to 19, and the row, so it is unique within the
      // agenda and the same on each run.
      const rdv = chronique.noter<Rdv>("rdv", `demo-${14 - jour}-${i}`, prise.toISOString(), {
        client,
        debut: heure,
        prestations,
        ressourceId,
        posteId: idDe("ressource", poste),
        parId,
      });
      // Writes a step and its journal entry at the same moment. The step id is built from the
      // appointment id and the step name, so each step has one id per appointment. Only an arrival
      // passes a commandeId.
      const noterEtape = (le: string, etape: EtapeRdv["etape"], commandeId?: string) => {
        const champs = { rdvId: rdv._id, etape, debut: heure, commandeId, parId };
        chronique.noter<EtapeRdv>("rdv_etape", `${rdv._id}:${etape}`, le, champs);
        chronique.journal(le, entree(parId, `rdv.${etape}`, rdv._id));
      };
      // Odd rows are confirmed 86,000 seconds ahead, a little less than 24 hours before the
      // appointment.
      if (i % 2) chronique.prevoir(chronique.apres(heure, -86_000), (le) => noterEtape(le, "confirme"));
      const absent = jour % 6 === 4 && i === 4;
      // Runs two minutes after the planned start. For the 10:00 haircut, the order opens at
      // 10:02:00, the arrival is noted at 10:02:01 and payment comes at 10:30:00.
      chronique.prevoir(chronique.apres(heure, 120), (le) => {
        if (absent) return noterEtape(chronique.apres(le, 2_400), "absent");
        const articles = [chronique.article(soin, le, { intervenantId: ressourceId })];
        const note = chronique.commander(le, { cle: `rdv-${14 - jour}-${i}`, articles });
        // The order must exist first, because the arrival step stores its id.
        noterEtape(chronique.apres(le, 1), "arrive", note.commande._id);
        const duree = prestations[0]?.duree ?? 30;
        // Counted from the planned start, not from the arrival, and scheduled from inside the
        // arrival callback because it needs the note opened there. Payment, closing and tip follow
        // one second apart, which keeps their order clear.
        chronique.prevoir(chronique.apres(heure, duree * 60), (fin) => {
          chronique.encaisser(note, fin);
          chronique.solder(note, chronique.apres(fin, 1), client.clientId);
          // Gives a tip after some visits only. Row 1 on day 8 adds up to 9, which leaves 1 when
          // divided by 4, so Clarisse receives 500 × 2 = 1,000. Amounts run from 500 to 1,500 by
          // row.
          if ((i + jour) % 4 === 1)
            chronique.mouvementCaisse(chronique.apres(fin, 2), {
              sens: "entree",
              nature: "pourboire",
              montant: 500 * (1 + (i % 3)),
              motif: `Pourboire · ${praticienne}`,
              intervenantId: ressourceId,
            });
        });
      });
    }
}

/** Tips wait in the drawer until they are handed out. */
function remettrePourboires(chronique: Chronique, le: string) {
  // Read when the callback runs and not when it is registered, so that tips entered in the
  // meantime can be counted.
  const { mouvementsCaisse } = chronique.listes();
  for (const { _id: intervenantId, nom } of chronique.catalogue.ressources) {
    const montant = pourboiresDus(mouvementsCaisse, intervenantId);
    // Chairs and the cabin are resources too, but tenirAgenda enters tips under the practitioner's
    // id. Anyone with nothing due gets no movement.
    if (!montant) continue;
    const motif = `Pourboires remis · ${nom}`;
    // Carries the same nature and intervenantId as the tips that came in, so both directions can
    // be matched to one person.
    const remise = { sens: "sortie", nature: "pourboire", montant, motif, intervenantId } as const;
    chronique.mouvementCaisse(le, remise, true);
  }
}

/** A package sold in somebody's name. */
function vendreForfait(chronique: Chronique, le: string) {
  // Takes the first package found. The cast hides the undefined that find can return, so the
  // catalogue must hold at least one package or reading its _id throws.
  const forfait = chronique.catalogue.documents.find(({ type }) => type === "forfait") as Forfait;
  const client = chronique.client("viviane");
  // Worked out from the sale lines listed so far, then used both in the line's name and in the
  // package itself, so the two agree.
  const numero = numeroForfait(chronique.listes().lignes);
  const nomProduit = (id: string) => chronique.catalogue.produits.find(({ _id }) => _id === id)?.nom ?? "?";
  const ligne = {
    produitId: forfait._id,
    nom: traduire("Forfait {numero} · {nom}", { numero, nom: forfait.nom }),
    prix: forfait.prix,
    station: "bar",
    qte: 1,
    forfait: forfaitDeVente(forfait, nomProduit, client._id, numero),
  };
  chronique.vendre(le, [ligne], { ...chronique.modeHabituel(), fidele: client._id });
}

export const beaute: SecteurDemo = {
  metier: institut,
  // The calls can register work out of date order, because each callback comes with its own
  // moment: the package is sold on day 10 at 12:00 and tips are paid on day 7 at 18:20. Tips
  // entered after that payout are not part of it.
  raconter(chronique) {
    tenirAgenda(chronique);
    chronique.prevoir(chronique.instant(10, 720), (le) => vendreForfait(chronique, le));
    // Two people now waiting, known by name only. The ids are demo-1 and demo-2, and ilYA receives
    // 22 then 13, so the first has waited longer.
    for (const [i, [nom, soin]] of [
      ["Mme Pouth", "Manucure"],
      ["Junior", "Coupe et barbe homme"],
    ].entries())
      chronique.noter<Attente>("attente", `demo-${i + 1}`, chronique.ilYA(22 - i * 9), {
        client: { nom: nom as string },
        prestations: [copierPrestation(chronique, soin as string)],
        parId: chronique.caissier,
      });
    chronique.prevoir(chronique.instant(7, 1_100), (le) => remettrePourboires(chronique, le));
    depensesCaisse(chronique, [[8, 3_500, "Serviettes et gants"]]);
  },
};
