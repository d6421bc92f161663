import type { Article } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { parCreation } from "@/core/data/documents/ordres";
import type {
  BonDemandeAchat,
  DecisionDemandeAchat,
  DemandeAchat,
  LigneDemandeAchat,
} from "@/core/data/documents/stock";
import { indexer, indexerParId, memoriserListes } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { jourIso } from "@/core/settings/jours";
import { arrondiQuantite, formaterNombre } from "@/core/settings/nombres";
import { etatsBonsCommande } from "./bonsCommande";

export const STATUTS_DEMANDE = {
  attente: { libelle: traduire("En attente"), ton: "laiton" },
  validee: { libelle: traduire("Validée"), ton: "succes" },
  rejetee: { libelle: traduire("Rejetée"), ton: "danger" },
  commandee: { libelle: traduire("Commandée"), ton: "info" },
  payee: { libelle: traduire("Payée¦demande"), ton: "succes" },
} as const;

/** Group of the lines that name no stock article. */
export const GROUPE_LIBRES = "~libres";

/** In place of an order, for what was bought without one. */
export const HORS_BON = "hors-bon";

export interface EtatDemandeAchat {
  demande: DemandeAchat;
  decision?: DecisionDemandeAchat;
  statut: keyof typeof STATUTS_DEMANDE;
  /** As decided, else as asked. */
  lignes: readonly LigneDemandeAchat[];
  montant: number;
  /** Approved, but not as it was asked. */
  modifiee: boolean;
  /** For each line, whether it is ordered or bought. */
  commandees: readonly boolean[];
  /** For each line, the quantity still to order. */
  restes: readonly number[];
  /** The till's cash-out for an expense. */
  paiement?: Collections["mouvementsCaisse"][number];
}

type Articles = ReadonlyMap<string, Article>;

/** Purchase order that a line goes to: its usual supplier, or the empty text for an article without one. */
function groupeLigneDemande({ articleId }: LigneDemandeAchat, articles: Articles): string {
  const article = articles.get(articleId ?? "");
  return article ? (article.fournisseurId ?? "") : GROUPE_LIBRES;
}

const memesLignesDemande = (a: readonly LigneDemandeAchat[], b: readonly LigneDemandeAchat[]): boolean =>
  a.length === b.length &&
  a.every(
    ({ articleId, nom, quantite }, i) =>
      articleId === b[i]?.articleId && nom === b[i]?.nom && quantite === b[i]?.quantite,
  );

function lienCouvre(lien: BonDemandeAchat, ligne: LigneDemandeAchat, articles: Articles): boolean {
  if (lien.groupe === undefined) return true;
  // The usual supplier of an article may have changed since it was ordered, or the article be gone.
  return lien.articles && ligne.articleId
    ? lien.articles.includes(ligne.articleId)
    : lien.groupe === groupeLigneDemande(ligne, articles);
}

function statutDemande(
  nature: DemandeAchat["nature"],
  decision: DecisionDemandeAchat | undefined,
  commandees: readonly boolean[],
  paye: boolean,
): EtatDemandeAchat["statut"] {
  if (!decision) return "attente";
  if (decision.decision === "rejetee") return "rejetee";
  if (nature === "depense") return paye ? "payee" : "validee";
  return commandees.length > 0 && commandees.every(Boolean) ? "commandee" : "validee";
}

/** Cancelled orders, with what they brought all the same; whether they were late doesn't matter. */
const bonsAnnules = memoriserListes((donnees) => {
  const etats = etatsBonsCommande(donnees, jourIso(0));
  return new Map(
    donnees.cloturesBons.flatMap(({ bonId, motif }) =>
      motif === "annule" ? [[bonId, etats.get(bonId)] as const] : [],
    ),
  );
});

/** Shares out what cancelled orders brought among the requests that they covered, each piece once. */
function partagerLivraisons(annules: ReturnType<typeof bonsAnnules>) {
  const partage = new Map<string, number>();
  return (bonId: string, { articleId = "" }: LigneDemandeAchat, voulu: number): number => {
    const { recu, reste } = annules.get(bonId) ?? {};
    // It came whole: what somebody ordered beside the request was enough.
    if (reste?.get(articleId) === 0) return voulu;
    const cle = `${bonId} ${articleId}`;
    const pris = partage.get(cle) ?? 0;
    const part = Math.min(voulu, Math.max(0, (recu?.get(articleId) ?? 0) - pris));
    partage.set(cle, pris + part);
    return part;
  };
}

/** Where each request stands, the newest first. What a cancelled order covered and didn't bring is to order again. */
export const etatsDemandesAchat = memoriserListes((donnees): readonly EtatDemandeAchat[] => {
  const articles = indexerParId(donnees.articles);
  const decisions = indexer(donnees.decisionsDemandesAchat, "demandeId");
  const liens = indexer(donnees.bonsDemandesAchat, "demandeId");
  const paiements = indexer(donnees.mouvementsCaisse, "demandeId");
  const annules = bonsAnnules(donnees);
  const livrer = partagerLivraisons(annules);
  const aCommander = (ligne: LigneDemandeAchat, liens: readonly BonDemandeAchat[]): number => {
    const siens = liens.filter((lien) => lienCouvre(lien, ligne, articles));
    if (siens.some(({ bonId }) => !annules.has(bonId))) return 0;
    return siens.reduce(
      (reste, { bonId }) => arrondiQuantite(reste - livrer(bonId, ligne, reste)),
      ligne.quantite,
    );
  };
  return donnees.demandesAchat
    .map((demande): EtatDemandeAchat => {
      const { _id, nature } = demande;
      const decision = decisions.get(_id)?.[0];
      const paiement = paiements.get(_id)?.[0];
      const siens = liens.get(_id) ?? [];
      const lignes = decision?.lignes ?? demande.lignes ?? [];
      const montant = decision?.montant ?? demande.montant ?? 0;
      const restes = lignes.map((ligne) => aCommander(ligne, siens));
      const commandees = restes.map((reste) => reste <= 0);
      return {
        demande,
        ...(decision && { decision }),
        statut: statutDemande(nature, decision, commandees, paiement !== undefined),
        lignes,
        montant,
        modifiee:
          decision?.decision === "validee" &&
          (!memesLignesDemande(lignes, demande.lignes ?? []) || montant !== (demande.montant ?? 0)),
        commandees,
        restes,
        ...(paiement && { paiement }),
      };
    })
    .sort((a, b) => parCreation(b.demande, a.demande));
});

/** Expenses that the manager approved and that no till has paid yet, oldest first. */
export const depensesValideesAPayer = (etats: readonly EtatDemandeAchat[]): EtatDemandeAchat[] =>
  etats
    .filter(({ demande, statut }) => demande.nature === "depense" && statut === "validee")
    .sort((a, b) => parCreation(a.demande, b.demande));

export interface GroupeACommander {
  /** Usual supplier, the empty text, or `GROUPE_LIBRES`. */
  cle: string;
  demandes: readonly DemandeAchat[];
  /** Each stock article once. */
  lignes: readonly { articleId: string; quantite: number }[];
  libres: readonly LigneDemandeAchat[];
}

const groupeVide = () => ({
  demandes: new Set<DemandeAchat>(),
  lignes: new Map<string, number>(),
  libres: [] as LigneDemandeAchat[],
});

const rangGroupe = (cle: string) => (cle === GROUPE_LIBRES ? 2 : cle === "" ? 1 : 0);

/** What was approved and is still to order: the suppliers, then what has none, then what isn't followed in stock. */
export function regrouperDemandesParFournisseur(
  etats: readonly EtatDemandeAchat[],
  articles: readonly Article[],
): GroupeACommander[] {
  const parId = indexerParId(articles);
  const groupes = new Map<string, ReturnType<typeof groupeVide>>();
  for (const { demande, statut, lignes, restes } of etats) {
    if (demande.nature !== "achat" || statut !== "validee") continue;
    lignes.forEach((ligne, rang) => {
      const quantite = restes[rang] ?? 0;
      if (quantite <= 0) return;
      const cle = groupeLigneDemande(ligne, parId);
      const groupe = groupes.get(cle) ?? groupeVide();
      groupes.set(cle, groupe);
      groupe.demandes.add(demande);
      const { articleId } = ligne;
      if (cle === GROUPE_LIBRES || !articleId) groupe.libres.push(ligne);
      else groupe.lignes.set(articleId, arrondiQuantite((groupe.lignes.get(articleId) ?? 0) + quantite));
    });
  }
  return [...groupes]
    .map(([cle, { demandes, lignes, libres }]) => ({
      cle,
      demandes: [...demandes],
      lignes: [...lignes].map(([articleId, quantite]) => ({ articleId, quantite })),
      libres,
    }))
    .sort((a, b) => rangGroupe(a.cle) - rangGroupe(b.cle));
}

/** What is asked for, or granted. */
export interface DemandeSaisie {
  nature: DemandeAchat["nature"];
  lignes: readonly { nom: string; quantite?: number | undefined }[];
  montant: number;
  motif: string;
}

const LIGNES_MAXIMUM = 100;
export const QUANTITE_MAXIMUM = 1_000_000;
const MONTANT_MAXIMUM = 100_000_000;

function refusLignes(lignes: DemandeSaisie["lignes"]): string | false {
  const nommees = lignes.filter(({ nom }) => nom.trim());
  if (!nommees.length) return traduire("Ajoutez au moins un article.");
  if (nommees.length > LIGNES_MAXIMUM) return traduire("100 articles au plus par demande.");
  const juste = ({ quantite = 0 }) => quantite > 0 && quantite <= QUANTITE_MAXIMUM;
  return !nommees.every(juste) && traduire("Indiquez une quantité pour chaque article.");
}

function refusMontant(montant: number): string | false {
  if (!Number.isInteger(montant) || montant <= 0) return traduire("Indiquez le montant de la dépense.");
  return montant > MONTANT_MAXIMUM && traduire("Montant trop élevé pour une demande de dépense.");
}

/** What keeps a request from being sent, by field. */
export const verifierDemandeAchat = ({ nature, lignes, montant, motif }: DemandeSaisie) =>
  nature === "achat"
    ? { lignes: refusLignes(lignes) }
    : {
        montant: refusMontant(montant),
        motif: motif.trim().length < 3 && traduire("Indiquez à quoi sert la dépense."),
      };

/** "2 × Menthe, 1 × Glace". */
export const texteLignesDemande = (lignes: readonly LigneDemandeAchat[], entre = " × "): string =>
  lignes.map(({ nom, quantite }) => `${formaterNombre(quantite)}${entre}${nom}`).join(", ");
