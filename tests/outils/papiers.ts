/*
 * Builds ready-to-print papers out of the demonstration data, for several trades. A function opens
 * one trade through `ouvrir`, picks from its collections the records that a paper needs, and hands
 * them to the renderers of the application. `ouvrir` writes into the shared store `donneesLocales`
 * and reads the settings back from it, so each opening changes what the store holds for whoever
 * comes next. The papers of one trade are therefore rendered before another is opened, and nothing
 * here waits in between. `documentsA4` gives document models, while `pagesA4` and `bulletins` give
 * pairs of style and HTML.
 */
import "@/core/data/navigateurEssai";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { type Langue, langueCourante } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { type Instant, nomMois } from "@/core/settings/fuseaux";
import { decalerJour, listeJours } from "@/core/settings/jours";
import { type Reglages, reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { listesDe } from "@/demo/recit";
import { installerDemoSecteur } from "@/demo/sectors/installerDemoSecteur";
import { htmlAttestationTravail } from "@/devices/pages/attestationTravail";
import { htmlBulletinPaie, htmlEtatPaie } from "@/devices/pages/bulletinPaie";
import { styleRh, styleRhPaysage } from "@/devices/pages/documentRh";
import { htmlPlanning } from "@/devices/pages/feuillePlanning";
import { htmlFicheCloture } from "@/devices/pages/ficheCloture";
import {
  htmlContratLocation,
  htmlFicheEquipe,
  STYLE_CONTRAT,
  STYLE_FICHE_EQUIPE,
} from "@/devices/pages/papiersEvenement";
import {
  htmlFichePolice,
  htmlRegistreVoyageurs,
  STYLE_FICHE_POLICE,
  STYLE_REGISTRE,
} from "@/devices/pages/papiersVoyageurs";
import {
  htmlBordereauTiersPayant,
  htmlOrdonnancier,
  styleImpressionA4,
  styleImpressionA4Paysage,
} from "@/devices/pages/registresSante";
import { htmlReleveFlotte, STYLE_RELEVE_TRAVAUX } from "@/devices/pages/releveTravaux";
import { evenementsSuivis } from "@/domain/bookings/evenements";
import { vueSejours } from "@/domain/bookings/sejours";
import { lignesBordereauTiersPayant } from "@/domain/customers/tiersPayant";
import { clientDeFacture } from "@/domain/documents/clientDeFacture";
import { listeDevis } from "@/domain/documents/devis";
import type { DocumentA4 } from "@/domain/documents/documentA4";
import { modeleBonCommande } from "@/domain/documents/modeleBonCommande";
import { modeleBonLivraison } from "@/domain/documents/modeleBonLivraison";
import { modeleBonRetour } from "@/domain/documents/modeleBonRetour";
import { modeleDevis } from "@/domain/documents/modeleDevis";
import { modeleFacture } from "@/domain/documents/modeleFacture";
import { bonsCommande } from "@/domain/purchasing/bonsCommande";
import { retoursFournisseurs } from "@/domain/purchasing/retoursFournisseurs";
import { pointsAControler, pointsVigilance } from "@/domain/reports/vigilance";
import type { ElementsPaie } from "@/domain/staff/calculerPaie";
import { employesParNom } from "@/domain/staff/donneesPersonnel";
import { planningSemaine } from "@/domain/staff/plannings";
import { projeterPaie, SANS_ELEMENTS } from "@/domain/staff/projeterPaie";
import { bilanSession } from "@/domain/till/bilanSession";
import { releveTravaux, travauxClient } from "@/domain/workshop/relevesTravaux";
import { travauxEtat } from "@/domain/workshop/travaux";

/**
 * These four must agree with each other: 8 March 2027 is a Monday, the 12th is the Friday of that
 * week, and 15:00 UTC is 16:00 in Douala, still on the 12th. Move them together, or the planning,
 * the pay and the closing will speak of different periods.
 */
const [MOIS, LUNDI, AUJOURDHUI, MAINTENANT] = [
  "2027-03",
  "2027-03-08",
  "2027-03-12",
  "2027-03-12T15:00:00.000Z",
] as const;
/**
 * Stands as seller on the quote, as signatory on the work certificate and as pharmacist in the
 * register of prescriptions.
 */
const VENDEUR = "Joël Mbarga";

/** A country where each language is spoken, and its money. */
const PAYS: Readonly<Record<Langue, readonly [pays: string, devise: string]>> = {
  fr: ["CM", "XAF"],
  en: ["CM", "XAF"],
  es: ["GQ", "XAF"],
  pt: ["AO", "AOA"],
};

/**
 * Fills the store with one trade, dated from the fixed instant, and gives back its collections and
 * its settings. Calling it again puts the lists of another trade in their place.
 */
function ouvrir(secteur: string): { donnees: Collections; reglages: Reglages } {
  const code = { sel: "00", pinHash: "00" };
  const { catalogue, operations } = installerDemoSecteur(secteur, Date.parse(MAINTENANT), code);
  const donnees = listesDe([...catalogue.documents, ...catalogue.equipe, ...operations]);
  // Read at each opening, so a change of language between two calls also changes the country and
  // the currency.
  const [pays, devise] = PAYS[langueCourante()];
  // The spread is shallow: these three blocks replace those of the demonstration whole, and a
  // field left out here is gone, not inherited.
  const parametres = {
    ...donnees.parametres[0]!,
    parametres: { pays, devise, fuseau: "Africa/Douala" },
    fiscalite: { tva: true, taux: 15, niu: "M012345678901A", rccm: "RC/2019/B/1234", mention: "" },
    documents: { banque: "Banque 10005 00012 01234567890 12", mtn: "677112233" },
  };
  // The store comes first, as `reglagesEtablissement` is given nothing to read from. The
  // collections are also returned from the store, because the local `donnees` still has the
  // settings without the tax and bank details.
  donneesLocales.setState({ ...donnees, parametres: [parametres] });
  return { donnees: donneesLocales.getState(), reglages: reglagesEtablissement() };
}

/**
 * Day and month on two digits and the year in full. The pharmacy and fleet papers receive it as
 * their date formatter.
 */
const enChiffres = (le: Instant) => formaterDate(le, { day: "2-digit", month: "2-digit", year: "numeric" });

/** Business papers of a shop for builders, in the language of the moment. */
export function documentsA4(): DocumentA4[] {
  const { donnees, reglages: emetteur } = ouvrir("batiment");
  const { produits, tickets, livraisons } = donnees;
  const articles = indexerParId(donnees.articles);
  // The demonstration has to hold an accepted quote: the `!` quiets the type checker and tests
  // nothing when the code runs. The same goes for the other searches below.
  const devis = listeDevis(donnees, AUJOURDHUI, emetteur.fuseau).find(({ statut }) => statut === "accepte")!;
  // A sale put at least partly on the customer's tab, so that there is a customer to invoice.
  const ticket = tickets.find(({ paiements }) => paiements.some(({ mode }) => mode === "ardoise"))!;
  // Half is paid by transfer, so the invoice has a balance to show: a net of 10,000 gives one
  // payment of 5,000. The ticket is copied, and the customer is still looked up from the original
  // one, with its payment on the tab.
  const partiel = { ...ticket, paiements: [{ mode: "virement", montant: ticket.net / 2 } as const] };
  const bon = livraisons.at(-1)!;
  // All deliveries of the same order, `bon` among them, so that the note can be set against the
  // rest of the order.
  const bons = livraisons.filter(({ commandeId }) => commandeId === bon.commandeId);
  // A Map keeps the order of insertion, so this is the last one that `bonsCommande` put in.
  const commande = [...bonsCommande(donnees, AUJOURDHUI).values()].at(-1)!.bon;
  const retour = retoursFournisseurs(donnees)[0]!;
  return [
    modeleDevis({ emetteur, devis, vendeur: VENDEUR, produits }),
    modeleFacture({ emetteur, ticket: partiel, client: clientDeFacture(donnees, ticket)! }),
    modeleBonLivraison(emetteur, bon, bons),
    modeleBonCommande({
      emetteur,
      bon: commande,
      articles,
      fournisseur: undefined,
      telephone: undefined,
      avecPrix: true,
    }),
    modeleBonRetour({ emetteur, retour, articles, fournisseur: undefined, avecAvoir: true }),
  ];
}

/**
 * The style stays apart from the body, since portrait and landscape papers need different ones and
 * the caller assembles the page.
 */
type Page = [style: string, corps: string];

/**
 * Projects the pay of the whole staff for `MOIS`, with the same `elements` for each person.
 */
function payer(secteur: string, elements: ElementsPaie) {
  const { donnees, reglages } = ouvrir(secteur);
  const contexte = { ...reglages, maintenant: MAINTENANT };
  // The employee is both spread into the row and kept whole under `employe`: `pagesPersonnel`
  // takes the plain records back out of it for the planning.
  const rangs = employesParNom(donnees).map((employe) => ({
    ...employe,
    employe,
    ligne: projeterPaie(donnees, employe, { mois: MOIS, elements }, contexte).ligne,
  }));
  return { donnees, reglages, rangs };
}

/** A payslip of each employee. */
export function bulletins(secteur: string, elements = SANS_ELEMENTS): Page[] {
  // `valide: false` prints the payslips as not yet validated.
  const { reglages, rangs } = payer(secteur, elements);
  return rangs.map((rang) => [
    styleRh(reglages),
    htmlBulletinPaie({ ...rang, periode: nomMois(MOIS), valide: false }, reglages),
  ]);
}

function pagesPersonnel(): Page[] {
  const { donnees, reglages, rangs } = payer("batiment", SANS_ELEMENTS);
  const employes = rangs.map(({ employe }) => employe);
  // A copy of the first employee, given a birth date and a departure on the fixed day, for the
  // certificate. The planning below still gets the unchanged record.
  const parti = {
    ...employes[0]!,
    naissance: "1990-05-04",
    sortie: { date: AUJOURDHUI, motif: "" },
  } as const;
  const signataire = { nom: VENDEUR, qualite: "Gérant" };
  const creneaux = planningSemaine(donnees.plannings, LUNDI);
  // Six days after Monday 8 is Sunday 14, which bounds the week that `planningSemaine` was asked
  // for.
  const jours = listeJours(LUNDI, decalerJour(LUNDI, 6));
  const periode = nomMois(MOIS);
  return [
    [styleRh(reglages), htmlBulletinPaie({ ...rangs[0]!, periode, valide: false }, reglages)],
    [styleRhPaysage(reglages), htmlEtatPaie(rangs, periode, reglages)],
    [styleRh(reglages), htmlAttestationTravail(parti, signataire, reglages, AUJOURDHUI)],
    [styleRhPaysage(reglages), htmlPlanning(employes, jours, creneaux)],
  ];
}

function pageCloture(): Page {
  const { donnees, reglages } = ouvrir("batiment");
  // Runs from 2027-03-01 up to the fixed instant, not to the end of the month.
  const periode = { debut: `${MOIS}-01`, fin: MAINTENANT, gardeDepuis: undefined };
  // `slice(-3)` takes the last three sessions, or fewer if there are fewer.
  const fiche = {
    cloture: donnees.cloturesJournee.at(-1)!,
    bilans: donnees.sessions.slice(-3).map((session) => bilanSession(donnees, session)),
    points: pointsAControler(pointsVigilance(donnees, periode, reglages.monnaie)),
    mouvements: donnees.mouvementsTresorerie,
    couts: true,
  };
  return [styleRh(reglages), htmlFicheCloture(fiche, donnees, reglages)];
}

function pagesEvenement(): Page[] {
  const { donnees, reglages } = ouvrir("evenementiel");
  // The event needs a room as well as a confirmation, because one of its two papers is the rental
  // contract.
  const evenement = evenementsSuivis(donnees, AUJOURDHUI).find(
    ({ statut, salleId }) => statut === "confirme" && salleId,
  )!;
  return [
    [STYLE_CONTRAT, htmlContratLocation(donnees, evenement, reglages, AUJOURDHUI)],
    [STYLE_FICHE_EQUIPE, htmlFicheEquipe(donnees, evenement, reglages)],
  ];
}

function pagesVoyageurs(): Page[] {
  const { donnees, reglages } = ouvrir("hotellerie");
  // Keeps the stays whose guest has arrived and is recorded. At least one must remain, as the
  // police form is made from the first.
  const inscrits = vueSejours(donnees)
    .filter(({ arriveLe, voyageur }) => arriveLe && voyageur)
    .map((sejour) => ({ sejour, chambre: indexerParId(donnees.ressources).get(sejour.chambreId)!.nom }));
  return [
    [STYLE_REGISTRE, htmlRegistreVoyageurs(reglages.nom, nomMois(MOIS), inscrits)],
    [STYLE_FICHE_POLICE, htmlFichePolice(reglages.nom, inscrits[0]!)],
  ];
}

function pagesPharmacie(): Page[] {
  const { donnees, reglages } = ouvrir("sante");
  // On a payment made by a third party, `clientId` is the insurer, and the lines of the slip are
  // gathered by that id. The name printed on it is a fixed text, not looked up.
  const assureurId = donnees.paiements.find(({ tiersPayant }) => tiersPayant)!.clientId!;
  const lignes = lignesBordereauTiersPayant(donnees, assureurId, MOIS, reglages.fuseau);
  const entete = { etablissement: reglages.nom, periode: nomMois(MOIS) };
  const ordonnances = donnees.ordonnances.map((une) => ({ ...une, pharmacien: VENDEUR }));
  return [
    [
      styleImpressionA4,
      htmlBordereauTiersPayant({ ...entete, assureur: "AXA", lignes }, formaterMontant, enChiffres),
    ],
    [styleImpressionA4Paysage, htmlOrdonnancier({ ...entete, ordonnances }, enChiffres)],
  ];
}

function pageFlotte(): Page {
  const { donnees, reglages } = ouvrir("auto");
  const travaux = travauxEtat(donnees);
  // Needs a job that belongs to a recorded customer and isn't a wash; the statement then covers
  // the jobs of that customer in `MOIS`, grouped by vehicle.
  const clientId = travaux.find(({ client, lavage }) => client.clientId && !lavage)!.client.clientId!;
  const groupes = releveTravaux(donnees, travauxClient(travaux, clientId), {
    clientId,
    mois: MOIS,
    fuseau: reglages.fuseau,
    parVehicule: true,
  });
  const releve = {
    titre: "AXA",
    etablissement: reglages.nom,
    client: "AXA",
    periode: nomMois(MOIS),
    groupes,
  };
  return [STYLE_RELEVE_TRAVAUX, htmlReleveFlotte(releve, formaterMontant, enChiffres)];
}

/** What else the demonstrations print on whole sheets. */
export const pagesA4 = (): Page[] => [
  ...pagesPersonnel(),
  pageCloture(),
  ...pagesEvenement(),
  ...pagesVoyageurs(),
  ...pagesPharmacie(),
  pageFlotte(),
];
