import type { MouvementCaisse, MouvementTresorerie } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import type { ReglagesTresorerie } from "@/core/data/documents/parametres";
import { grouper, sommeDe, sommeMontants, sommesPar } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import type { Periode } from "@/core/settings/jours";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { comparerTextes, joindre } from "@/core/settings/textes";
import { nomActuel } from "@/domain/catalogue/nomFournisseur";
import { canalPaiement, type VoieArgent } from "@/domain/payments/canaux";
import { bilanSession, fermetureDe } from "@/domain/till/bilanSession";
import { ecartLigneCloture } from "@/domain/till/clotureJournee";
import { especesHorsTiroirs, estRemiseAuCoffre } from "@/domain/till/especesHorsTiroirs";
import { COMPTES_TRESORERIE, type CompteTresorerie } from "@/domain/till/mouvementsTresorerie";
import { fraisEncaissements } from "@/domain/till/soldes";
import { compteDepense } from "./comptesDepenses";
import { LIBELLE_FOND, libelleEcartCaisse, libelleNature } from "./entries/caisse";
import { libelleReglementClient } from "./entries/clients";
import { LIBELLES_FRAIS, libelleEcartJournee } from "./entries/tresorerie";

/** Where money comes from and where it goes. Between two accounts of money, it does neither. */
export const CATEGORIES_FLUX = {
  ventes: { sens: 1, libelle: traduire("Ventes encaissées") },
  ardoises: { sens: 1, libelle: traduire("Ardoises réglées") },
  apports: { sens: 1, libelle: traduire("Apports") },
  autresEntrees: { sens: 1, libelle: traduire("Autres entrées") },
  achats: { sens: -1, libelle: traduire("Achats payés comptant") },
  fournisseurs: { sens: -1, libelle: traduire("Fournisseurs réglés") },
  depenses: { sens: -1, libelle: traduire("Dépenses de fonctionnement") },
  personnel: { sens: -1, libelle: traduire("Personnel") },
  frais: { sens: -1, libelle: traduire("Frais bancaires et Mobile Money") },
  remboursements: { sens: -1, libelle: traduire("Remboursements aux clients") },
  autresSorties: { sens: -1, libelle: traduire("Autres sorties") },
  transferts: { sens: 0, libelle: traduire("Transferts entre comptes") },
} as const;

export type CategorieFlux = keyof typeof CATEGORIES_FLUX;

export interface LigneFlux {
  id: string;
  le: string;
  jour: string;
  categorie: CategorieFlux;
  compte: CompteTresorerie;
  /** Above 0 for what came in. */
  montant: number;
  libelle: string;
  detail?: string;
  clientId?: string;
  /** Recorded outside of the tills. */
  horsCaisse?: true;
}

export interface ContexteFlux extends Periode {
  jourDe: (instant: string) => Jour;
  tresorerie: ReglagesTresorerie;
  /** First day whose takings this device still has. */
  premier?: string;
}

/** Cards, transfers and cheques end up at the bank. */
const compteDe = (cle: string | null | undefined): CompteTresorerie =>
  COMPTES_TRESORERIE.find((compte) => compte === cle) ?? "banque";

const SORTIES_CAISSE: Readonly<Partial<Record<MouvementCaisse["nature"], CategorieFlux>>> = {
  achat: "achats",
  avance: "personnel",
  remboursement: "remboursements",
  depot: "transferts",
};
const TRESORERIE: Readonly<Partial<Record<MouvementTresorerie["nature"], CategorieFlux>>> = {
  virement: "transferts",
  frais: "frais",
  sortie: "autresSorties",
  apport: "apports",
};

/** An expense by what its account says of it. */
function categorieDepense(
  depense: MouvementCaisse | MouvementTresorerie,
  { comptes }: ReglagesTresorerie,
): CategorieFlux {
  const compte = compteDepense(depense, comptes);
  if (compte === "601") return "achats";
  if (compte.startsWith("66")) return "personnel";
  return compte === "631" ? "frais" : "depenses";
}

function categorieCaisse(mouvement: MouvementCaisse, tresorerie: ReglagesTresorerie): CategorieFlux {
  const { sens, nature } = mouvement;
  if (sens === "entree") return nature === "apport" ? "apports" : "autresEntrees";
  return nature === "depense"
    ? categorieDepense(mouvement, tresorerie)
    : (SORTIES_CAISSE[nature] ?? "autresSorties");
}

/** The lines of one kind of fact. */
type Source = (donnees: Collections, contexte: ContexteFlux) => Iterable<LigneFlux>;

/** What a line has of the document that it comes from. */
const datee = ({ _id: id, creeLe: le }: { _id: string; creeLe: string }, { jourDe }: ContexteFlux) => ({
  id,
  le,
  jour: jourDe(le),
});

const dansPeriode = ({ jour }: Pick<LigneFlux, "jour">, { du, au }: Periode) => jour >= du && jour <= au;

const compteRecu = (recu: VoieArgent, { tresorerie }: ContexteFlux): CompteTresorerie =>
  compteDe(canalPaiement(recu, moyensPaiement(tresorerie)));

/** One line a day for each account that sales went to: there are hundreds of payments. */
const ventes: Source = function* (donnees, contexte) {
  const journees = new Map<string, { nombre: number; ligne: LigneFlux }>();
  for (const paiement of donnees.paiements) {
    const { id, ...quand } = datee(paiement, contexte);
    if (paiement.mode === "ardoise" || !dansPeriode(quand, contexte)) continue;
    const compte = compteRecu(paiement, contexte);
    const cle = `VE-${quand.jour}-${compte}`;
    const { nombre = 0, ligne } = journees.get(cle) ?? {};
    const montant = (ligne?.montant ?? 0) + paiement.montant;
    const libelle = traduire("Ventes de la journée");
    journees.set(cle, {
      nombre: nombre + 1,
      ligne: { id: cle, ...quand, compte, montant, libelle, categorie: "ventes" },
    });
  }
  for (const { nombre, ligne } of journees.values())
    yield { ...ligne, detail: traduirePluriel(nombre, "{n} encaissement", "{n} encaissements") };
};

const reglements: Source = function* (donnees, contexte) {
  for (const reglement of donnees.reglements)
    yield {
      ...datee(reglement, contexte),
      categorie: "ardoises",
      compte: compteRecu(reglement, contexte),
      montant: reglement.montant,
      libelle: libelleReglementClient(reglement),
      clientId: reglement.clientId,
    };
};

const remboursements: Source = function* (donnees, contexte) {
  for (const retour of donnees.retours)
    if (retour.mode !== "avoir")
      yield {
        ...datee(retour, contexte),
        categorie: "remboursements",
        compte: compteRecu(retour, contexte),
        montant: -retour.montant,
        libelle: traduire("Remboursement du ticket {numero}", { numero: retour.ticketNumero }),
        detail: retour.motif,
      };
};

const frais: Source = function* (donnees, { tresorerie, jourDe, premier }) {
  for (const cle of ["momo", "banque"] as const) {
    const depuis = tresorerie.soldes?.[cle]?.le ?? premier;
    for (const { jour, canal, montant } of fraisEncaissements(cle, donnees, tresorerie, { jourDe, depuis }))
      yield {
        id: `FR-${canal}-${jour}`,
        le: `${jour}T23:59:59.999Z`,
        jour,
        categorie: "frais",
        compte: compteDe(canal),
        montant: -montant,
        libelle: LIBELLES_FRAIS[cle],
      };
  }
};

/** Cash that entered the drawers or left them. What only goes to the safe moves no account. */
const mouvementsCaisse: Source = function* (donnees, contexte) {
  const payes = new Map(donnees.reglementsFournisseurs.map((un) => [un.mouvementCaisseId, un]));
  for (const mouvement of donnees.mouvementsCaisse) {
    const { _id, nature, sens, montant, motif, categorie } = mouvement;
    if (nature === "appoint" || estRemiseAuCoffre(mouvement)) continue;
    const fournisseur = nomActuel(donnees.fournisseurs, payes.get(_id) ?? {});
    const ligne: LigneFlux = {
      ...datee(mouvement, contexte),
      montant: sens === "entree" ? montant : -montant,
      compte: "especes",
      ...(fournisseur
        ? { categorie: "fournisseurs", libelle: traduire("Règlement de {fournisseur}", { fournisseur }) }
        : {
            categorie: categorieCaisse(mouvement, contexte.tresorerie),
            libelle: motif || libelleNature(nature),
          }),
      detail: categorie || (motif && !fournisseur ? libelleNature(nature) : undefined),
    };
    yield ligne;
    if (nature === "depot")
      yield { ...ligne, id: `${_id}:banque`, compte: "banque", montant: -ligne.montant };
  }
};

const fondsCaisses: Source = function* (donnees, contexte) {
  for (const [source, montant] of especesHorsTiroirs(donnees).apports)
    yield {
      ...datee(source, contexte),
      id: `AN-${source._id}`,
      categorie: "apports",
      compte: "especes",
      montant,
      libelle: LIBELLE_FOND,
    };
};

const ecartFlux = (montant: number, compte: CompteTresorerie) =>
  ({ montant, compte, categorie: montant > 0 ? "autresEntrees" : "autresSorties" }) as const;

const ecartsCaisses: Source = function* (donnees, contexte) {
  for (const session of donnees.sessions) {
    const fermeture = fermetureDe(donnees, session._id);
    if (!fermeture) continue;
    const comptage = datee(fermeture, contexte);
    // Without the sales of its till, a count would look like money found.
    if (!dansPeriode(comptage, contexte) || comptage.jour < (contexte.premier ?? "")) continue;
    const { ecart = 0 } = bilanSession(donnees, session);
    yield { ...comptage, ...ecartFlux(ecart, "especes"), libelle: libelleEcartCaisse(ecart) };
  }
};

/** Those that cash of a drawer paid are told with it. */
const reglementsFournisseurs: Source = function* (donnees, contexte) {
  for (const reglement of donnees.reglementsFournisseurs) {
    if (reglement.mouvementCaisseId) continue;
    const fournisseur = nomActuel(donnees.fournisseurs, reglement);
    yield {
      ...datee(reglement, contexte),
      categorie: "fournisseurs",
      compte: compteDe(reglement.mode),
      montant: -reglement.montant,
      libelle: traduire("Règlement de {fournisseur}", { fournisseur }),
      detail: reglement.reference,
      horsCaisse: true,
    };
  }
};

const mouvementsTresorerie: Source = function* (donnees, { tresorerie }) {
  for (const mouvement of donnees.mouvementsTresorerie) {
    const { _id, le, jour, nature, de, vers, montant, motif: libelle } = mouvement;
    const categorie =
      nature === "depense"
        ? categorieDepense(mouvement, tresorerie)
        : (TRESORERIE[nature] ?? "autresEntrees");
    const detail = joindre(mouvement.categorie, mouvement.piece) || undefined;
    const sien = { le, jour, categorie, libelle, detail, horsCaisse: true } as const;
    if (de) yield { ...sien, id: `${_id}:de`, compte: compteDe(de), montant: -montant };
    if (vers) yield { ...sien, id: `${_id}:vers`, compte: compteDe(vers), montant };
  }
};

const ecartsJournees: Source = function* (donnees, { tresorerie }) {
  for (const { _id, fin: le, jour, canaux } of donnees.cloturesJournee)
    for (const ligne of canaux) {
      const ecart = ecartLigneCloture(ligne, tresorerie.frais);
      yield {
        id: `${_id}:${ligne.canal}`,
        le,
        jour,
        ...ecartFlux(ecart, compteDe(ligne.canal)),
        libelle: libelleEcartJournee(ecart, ligne.canal),
        detail: ligne.justification,
        horsCaisse: true,
      };
    }
};

const SOURCES: readonly Source[] = [
  ventes,
  reglements,
  remboursements,
  frais,
  mouvementsCaisse,
  fondsCaisses,
  ecartsCaisses,
  reglementsFournisseurs,
  mouvementsTresorerie,
  ecartsJournees,
];

/** All that money did over a period, oldest first: together, the lines are what the balances of its accounts did. */
export const lignesFlux = (donnees: Collections, contexte: ContexteFlux): LigneFlux[] =>
  SOURCES.flatMap((source) => [...source(donnees, contexte)])
    .filter((ligne) => ligne.montant && dansPeriode(ligne, contexte))
    .sort((a, b) => comparerTextes(a.le, b.le) || comparerTextes(a.id, b.id));

/** What came in on an account, and what left it. */
interface PassagesCompte {
  compte: CompteTresorerie;
  entrees: number;
  sorties: number;
}

export interface TotauxFlux {
  entrees: number;
  sorties: number;
  /** Not negative, largest first. */
  categories: readonly { categorie: CategorieFlux; montant: number }[];
  /** Transfers included: together they are what the balances did. */
  comptes: readonly PassagesCompte[];
}

export function totauxFlux(lignes: readonly LigneFlux[]): TotauxFlux {
  const positifs = (liste: readonly LigneFlux[]) => sommeDe(liste, ({ montant }) => Math.max(0, montant));
  const negatifs = (liste: readonly LigneFlux[]) => sommeDe(liste, ({ montant }) => Math.max(0, -montant));
  const parSens = (sens: 1 | -1) =>
    sens * sommeMontants(lignes.filter(({ categorie }) => CATEGORIES_FLUX[categorie].sens === sens));
  const categories = sommesPar(
    lignes,
    ({ categorie }) => categorie,
    ({ categorie, montant }) => CATEGORIES_FLUX[categorie].sens * montant,
  );
  const parCompte = grouper(lignes, ({ compte }) => compte);
  return {
    entrees: parSens(1),
    sorties: parSens(-1),
    categories: Array.from(categories, ([categorie, montant]) => ({ categorie, montant }))
      .filter(({ montant }) => montant > 0)
      .sort((a, b) => b.montant - a.montant),
    comptes: COMPTES_TRESORERIE.flatMap((compte) => {
      const siennes = parCompte.get(compte) ?? [];
      return siennes.length ? { compte, entrees: positifs(siennes), sorties: negatifs(siennes) } : [];
    }),
  };
}
