import type { Operateur } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { nouvelId } from "@/core/data/ecrireDocument";
import { appelPoste, erreurHorsLigne, peutEtreFait } from "@/core/device/appelServeur";
import { estModeDemo, lirePoste } from "@/core/device/poste";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";
import { traduire } from "@/core/i18n/traduire";
import { operateurDuNumero } from "@/core/settings/operateurs";
import { normaliserTelephone } from "@/core/settings/telephones";

/** What the central server says of this establishment's Mobile Money requests. */
export interface ConfigMomo {
  actif: boolean;
  fournisseur?: string;
  /** The requests move no real money. */
  simulation?: boolean;
  /** Operators that the service reaches. */
  operateurs?: readonly Operateur[];
}

/** A request that the customer confirms on their own phone. */
export interface DemandeMomo {
  id: string;
  statut: "en_attente" | "reussi" | "echoue";
  operateur: Operateur;
  /** International digits. */
  telephone: string;
  montant: number;
  /** Reference of the operator, once paid. */
  transaction: string | null;
  motif: string | null;
  simulation?: boolean;
}

export interface ChampsDemande {
  montant: number;
  telephone: string;
  operateur: Operateur;
  parId: IdPersonne;
}

let derniereConfigMomo: ConfigMomo | undefined;

export async function configurationMomo(): Promise<ConfigMomo> {
  if (lirePoste()) {
    try {
      derniereConfigMomo = await appelPoste<ConfigMomo>("GET", "/v1/momo/config");
    } catch {
      // The last answer of this run still holds.
    }
    return derniereConfigMomo ?? { actif: false };
  }
  if (!estModeDemo()) return { actif: false };
  return {
    actif: true,
    fournisseur: traduire("Simulateur de démonstration"),
    simulation: true,
    operateurs: ["mtn", "orange", "mpesa", "mcx"],
  };
}

/** An answer that tells no state is none: taken for a refusal, the customer would pay and owe all the same. */
async function demandeRecue(...appel: Parameters<typeof appelPoste>): Promise<DemandeMomo> {
  const demande = await appelPoste<DemandeMomo>(...appel);
  if (!demande.statut) throw erreurHorsLigne();
  return demande;
}

export const texteSansReponse = (): string =>
  traduire(
    "Le serveur n’a pas répondu, mais le client a peut-être reçu la demande. Renvoyez-la : il ne paiera qu’une fois. Pour un autre montant ou un autre moyen, vérifiez d’abord son téléphone.",
  );

/** Asked again under the same `cle` for want of an answer, the customer gets one request. */
export async function demanderPaiementMomo(champs: ChampsDemande, cle?: string): Promise<DemandeMomo> {
  if (!lirePoste()) return simulerDemande(champs);
  return demandeRecue("POST", "/v1/momo/demandes", { corps: champs, cle });
}

export const lireDemandeMomo = async (id: string): Promise<DemandeMomo> =>
  lirePoste() ? demandeRecue("GET", `/v1/momo/demandes/${encodeURIComponent(id)}`) : etatSimule(id);

/** Requests of a device without a server, until it reloads. */
const demandesMomoDemo = new Map<string, DemandeMomo & { debut: number }>();

function simulerDemande({ montant, telephone, operateur }: ChampsDemande): DemandeMomo {
  const numero = normaliserTelephone(telephone);
  if (!numero) throw new Error(traduire("Numéro de téléphone invalide."));
  const choisi = operateur ?? operateurDuNumero(numero);
  if (!choisi) throw new Error(traduire("Opérateur inconnu pour ce numéro : choisissez MTN ou Orange."));
  const demande: DemandeMomo = {
    id: nouvelId(),
    statut: "en_attente",
    operateur: choisi,
    telephone: numero,
    montant,
    transaction: null,
    motif: null,
    simulation: true,
  };
  demandesMomoDemo.set(demande.id, { ...demande, debut: Date.now() });
  return demande;
}

/** The last digit of the number decides: 0 refuses, 9 never answers, any other pays after 3 seconds. */
function etatSimule(id: string): DemandeMomo {
  const connue = demandesMomoDemo.get(id);
  if (!connue) throw new Error(traduire("Demande inconnue."));
  const { debut, ...demande } = connue;
  const age = Date.now() - debut;
  if (demande.telephone.endsWith("9"))
    return age <= 60_000
      ? demande
      : {
          ...demande,
          statut: "echoue",
          motif: traduire("Délai dépassé : le client n’a pas répondu."),
        };
  if (age < 3_000) return demande;
  if (demande.telephone.endsWith("0"))
    return { ...demande, statut: "echoue", motif: traduire("Paiement refusé par le client.") };
  return { ...demande, statut: "reussi", transaction: `DEMO${id.replace(/\D/g, "").slice(0, 10)}` };
}

/**
 * A request that a bill or a client's account still waits for, with the id under which its payment will be recorded.
 * Kept on the device: after a reload, opening the same dialog goes on waiting, so that what the customer paid meanwhile
 * is recorded, once.
 */
export interface DemandeRetenue {
  documentId: string;
  cle: string;
  telephone: string;
  operateur: Operateur;
  /** Missing until the server has answered. */
  demande?: DemandeMomo;
}

const CLE_DEMANDES = CLES_TRAVAIL.demandesMomo;

function demandesRetenues(): Record<string, DemandeRetenue | undefined> {
  const lues = lireJson(lireCle(CLE_DEMANDES));
  return lues && typeof lues === "object" ? (lues as Record<string, DemandeRetenue>) : {};
}

/** `pour` is the order or the client that the money is for. */
export const demandeRetenue = (pour: string): DemandeRetenue | undefined =>
  lirePoste() ? demandesRetenues()[pour] : undefined;

const retenir = (pour: string, retenue: DemandeRetenue | undefined): Promise<void> =>
  garderCle(CLE_DEMANDES, JSON.stringify({ ...demandesRetenues(), [pour]: retenue }));

export function oublierDemande(pour: string): void {
  if (demandeRetenue(pour)) void retenir(pour, undefined);
}

/** Asks the customer for the money, and keeps the request before it leaves: the next try is the same one. */
export async function demanderPour(
  pour: string,
  documentId: string,
  champs: ChampsDemande,
): Promise<DemandeMomo> {
  const avant = demandeRetenue(pour);
  const cle = avant && !avant.demande ? avant.cle : nouvelId();
  const { telephone, operateur } = champs;
  const retenue = { documentId, cle, telephone, operateur };
  await retenir(pour, retenue);
  try {
    const demande = await demanderPaiementMomo(champs, cle);
    // Given up meanwhile, it is no longer waited for.
    if (demandeRetenue(pour)?.cle === cle) void retenir(pour, { ...retenue, demande });
    return demande;
  } catch (echec) {
    if (peutEtreFait(echec)) throw new Error(texteSansReponse());
    oublierDemande(pour);
    throw echec;
  }
}
