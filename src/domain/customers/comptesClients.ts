import { filtreStable } from "@/core/data/ajouts";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { BlocClient } from "@/core/data/documents/commun";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Client, FicheClient, Paiement, Reglement, Retour } from "@/core/data/documents/ventes";
import { indexer, memoriser, trierChangements, trierParDate } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { comparerTextes } from "@/core/settings/textes";

/** A client as their latest sheet describes them. */
export interface ClientDeCompte extends Omit<Client, "_rev" | "type" | "appareil" | "parId" | "actif"> {
  actif: boolean;
}

export interface CompteClient {
  client: ClientDeCompte;
  /** Put on the account: bills on the tab and bills paid from the client's credit. */
  credit: number;
  /** Settled, loaded or credited, less what was given back. */
  regle: number;
  /** Above 0: owed by the client. Below 0: held as credit. */
  du: number;
  derniere?: string;
  /** Oldest tab payment that the settlements don't cover yet. */
  depuis?: string;
}

export type ComptesClients = ReadonlyMap<string, CompteClient>;

type DeClient<D> = D & { clientId: string };
const AUCUN: readonly never[] = [];

const ardoises = filtreStable(
  (p: Paiement): p is DeClient<Paiement> => p.mode === "ardoise" && Boolean(p.clientId),
);
const avoirs = filtreStable((r: Retour): r is DeClient<Retour> => r.mode === "avoir" && Boolean(r.clientId));
const remboursements = filtreStable(
  (m: MouvementCaisse): m is DeClient<MouvementCaisse> => m.nature === "remboursement" && Boolean(m.clientId),
);

const paiementsArdoise = ({ paiements }: Collections) => ardoises(paiements);
const retoursAvoir = ({ retours = AUCUN }: Collections) => avoirs(retours);
const remboursementsClients = ({ mouvementsCaisse = AUCUN }: Collections) => remboursements(mouvementsCaisse);

/** Field by field: there may be thousands of clients, and copying whatever a record holds takes ten times longer. */
const ficheAJour = (
  { _id, creeLe }: Pick<ClientDeCompte, "_id" | "creeLe">,
  fiche: Client | FicheClient,
  actif: boolean,
): ClientDeCompte => ({
  _id,
  nom: fiche.nom,
  telephone: fiche.telephone,
  note: fiche.note,
  plafond: fiche.plafond,
  tarif: fiche.tarif,
  assureur: fiche.assureur,
  genre: fiche.genre,
  contact: fiche.contact,
  niu: fiche.niu,
  email: fiche.email,
  adresse: fiche.adresse,
  anniversaire: fiche.anniversaire,
  carte: fiche.carte,
  sansMessages: fiche.sansMessages,
  creeLe,
  actif,
});

/** A device that was out of touch writes what it knew: only what was changed there counts. */
function appliquerFiche(client: ClientDeCompte, fiche: FicheClient): ClientDeCompte {
  const nouvelle = ficheAJour(client, fiche, fiche.actif !== false);
  if (!fiche.modifies) return nouvelle;
  const champs = fiche.modifies as (keyof ClientDeCompte)[];
  return { ...client, ...Object.fromEntries(champs.map((champ) => [champ, nouvelle[champ]])) };
}

const clientsAJour = memoriser((clients: readonly Client[], fiches: readonly FicheClient[]) => {
  const parId = new Map<string, ClientDeCompte>();
  for (const client of clients) parId.set(client._id, ficheAJour(client, client, true));
  for (const fiche of trierChangements(fiches)) {
    const client = parId.get(fiche.clientId);
    if (client) parId.set(client._id, appliquerFiche(client, fiche));
  }
  return parId;
});

const clientInconnu = (_id: string, creeLe: string): ClientDeCompte => ({
  _id,
  nom: traduire("Client inconnu"),
  telephone: "",
  note: "",
  plafond: 0,
  actif: true,
  creeLe,
});

/** Settlements count against the oldest tab payments first, whatever they were meant for. */
function plusAncienneDue(ardoisesClient: readonly Paiement[], regle: number): string | undefined {
  let reste = regle;
  for (const { montant, creeLe } of ardoisesClient) {
    if (reste < montant) return creeLe;
    reste -= montant;
  }
}

interface FaitsComptes {
  clients: ReadonlyMap<string, ClientDeCompte>;
  deArdoise: readonly DeClient<Paiement>[];
  reglements: readonly Reglement[];
  enAvoir: readonly DeClient<Retour>[];
  rembourses: readonly DeClient<MouvementCaisse>[];
}

const calculerComptes = memoriser(
  ({ clients, deArdoise, reglements, enAvoir, rembourses }: FaitsComptes): ComptesClients => {
    const comptes = new Map<string, CompteClient>();
    for (const [id, client] of clients) comptes.set(id, { client, credit: 0, regle: 0, du: 0 });
    const compteDe = ({ clientId, creeLe }: { clientId: string; creeLe: string }) => {
      let compte = comptes.get(clientId);
      if (!compte) {
        compte = { client: clientInconnu(clientId, creeLe), credit: 0, regle: 0, du: 0 };
        comptes.set(clientId, compte);
      }
      if (!compte.derniere || creeLe > compte.derniere) compte.derniere = creeLe;
      return compte;
    };
    for (const paiement of deArdoise) compteDe(paiement).credit += paiement.montant;
    for (const reglement of reglements)
      if (reglement.clientId) compteDe(reglement).regle += reglement.montant;
    for (const retour of enAvoir) compteDe(retour).regle += retour.montant;
    for (const sortie of rembourses) compteDe(sortie).regle -= sortie.montant;
    const parClient = indexer(deArdoise, "clientId");
    for (const [id, compte] of comptes) {
      compte.du = compte.credit - compte.regle;
      const siennes = parClient.get(id);
      const depuis = siennes && plusAncienneDue(trierParDate(siennes), compte.regle);
      if (depuis) compte.depuis = depuis;
    }
    return comptes;
  },
);

/** Every client's account, as a selector of the store: it only changes with a document that counts for an account. */
export const comptesClients = (donnees: Collections): ComptesClients =>
  calculerComptes({
    clients: clientsAJour(donnees.clients, donnees.fichesClients),
    deArdoise: paiementsArdoise(donnees),
    reglements: donnees.reglements,
    enAvoir: retoursAvoir(donnees),
    rembourses: remboursementsClients(donnees),
  });

export type EcritureCompteClient = {
  date: string;
  montant: number;
  /** Running balance, with the sign of the account's `du`. */
  solde: number;
} & (
  | { nature: "ardoise"; paiement: Paiement }
  | { nature: "reglement"; reglement: Reglement }
  | { nature: "avoir"; retour: Retour }
  | { nature: "remboursement"; mouvement: MouvementCaisse }
);

/** With the sign of what the client owes: above 0 for what was put on the tab or given back. */
export const montantEcriture = ({ nature, montant }: EcritureCompteClient): number =>
  nature === "ardoise" || nature === "remboursement" ? montant : -montant;

/** Entries of one client's account, oldest first; the last balance is what the client owes. */
export function releveClient(donnees: Collections, clientId: string): EcritureCompteClient[] {
  const duClient = <D extends { clientId?: string }>(liste: readonly D[]) =>
    liste.filter((document) => document.clientId === clientId);
  const base = ({ creeLe: date, montant }: { creeLe: string; montant: number }) => ({
    date,
    montant,
    solde: 0,
  });
  const ecritures: EcritureCompteClient[] = [
    ...duClient(paiementsArdoise(donnees)).map(
      (paiement) => ({ ...base(paiement), nature: "ardoise", paiement }) as const,
    ),
    ...duClient(donnees.reglements).map(
      (reglement) => ({ ...base(reglement), nature: "reglement", reglement }) as const,
    ),
    ...duClient(retoursAvoir(donnees)).map(
      (retour) => ({ ...base(retour), nature: "avoir", retour }) as const,
    ),
    ...duClient(remboursementsClients(donnees)).map(
      (mouvement) => ({ ...base(mouvement), nature: "remboursement", mouvement }) as const,
    ),
  ];
  ecritures.sort((a, b) => comparerTextes(a.date, b.date));
  let solde = 0;
  for (const ecriture of ecritures) {
    solde += montantEcriture(ecriture);
    ecriture.solde = solde;
  }
  return ecritures;
}

/** Whether a further amount on the tab would break the client's credit limit. None holds back an insurer. */
export const depassePlafond = ({ du, client }: CompteClient, montant: number): boolean =>
  !client.assureur && du + montant > client.plafond;

const debiteurs = memoriser((comptes: ComptesClients): readonly CompteClient[] =>
  [...comptes.values()]
    .filter(({ client }) => client.actif)
    .sort((a, b) => Math.max(0, b.du) - Math.max(0, a.du) || comparerFrancais(a.client.nom, b.client.nom)),
);

/** Accounts of the active clients, the biggest debtors first. */
export const clientsDebiteurs = (donnees: Collections): readonly CompteClient[] =>
  debiteurs(comptesClients(donnees));

/** How a document names its customer: a company by its name, with the person to contact. */
export function clientPourFacture(client: ClientDeCompte): BlocClient & {
  entreprise?: string;
  niu?: string;
  adresse?: string;
} {
  const { _id: clientId, nom, genre, contact, telephone, niu, adresse } = client;
  return {
    ...(genre === "entreprise" && contact ? { nom: contact, entreprise: nom } : { nom }),
    clientId,
    ...(telephone && { telephone }),
    ...(niu && { niu }),
    ...(adresse && { adresse }),
  };
}

/** Reminder of an unpaid tab; the amount and the date are already formatted. */
export function messageRappelArdoise({
  nom,
  etablissement,
  du,
  depuis,
}: {
  nom: string;
  etablissement: string;
  du: string;
  depuis?: string;
}): string {
  return [
    traduire("Bonjour {nom},", { nom }),
    depuis
      ? traduire("Votre ardoise chez {etablissement} s'élève à {du} (depuis le {depuis}).", {
          etablissement,
          du,
          depuis,
        })
      : traduire("Votre ardoise chez {etablissement} s'élève à {du}.", { etablissement, du }),
    traduire("Merci de passer la régler à votre convenance (espèces ou Mobile Money)."),
    traduire("À bientôt !"),
  ].join("\n");
}
