import type { RapportZ, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { DocumentBase, IdDe } from "@/core/data/documents/commun";
import type { Jour } from "@/core/data/documents/formes";
import type { Fiscalite } from "@/core/data/documents/parametres";
import type { Ticket } from "@/core/data/documents/ventes";
import {
  grouper,
  indexer,
  indexerParId,
  sommeChamp,
  sommeDe,
  sommeMontants,
  sommesPar,
} from "@/core/data/listes";
import { plusTardif } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";
import { MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { remisesPrises } from "@/domain/orders/additionPayee";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import { montantTaxeSejour, partTva } from "@/domain/orders/contenuTicket";
import { annulationsArticles, lignesActives } from "@/domain/orders/etatsLignes";
import { nombreRetours } from "@/domain/orders/retours";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { estPrepaye, MODES_ENCAISSEMENT } from "@/domain/payments/modesPaiement";
import { bilanSession } from "./bilanSession";

export type ChiffresZ = Omit<RapportZ, "_id" | "_rev" | "type" | "creeLe" | "appareil" | "jour" | "parId">;

/** As the Z reports are numbered everywhere. */
export const sixChiffres = (numero: number): string => String(numero).padStart(6, "0");

/** Two devices can't record the same number. */
export const idRapportZ = (numero: number): IdDe<"rapport_z"> => `rapport_z:${sixChiffres(numero)}`;
export const numeroZ = (numero: number): string => `Z ${sixChiffres(numero)}`;

/** Bills that a report finds open, with what remains to pay on them. */
export function resumeAdditionsOuvertes(donnees: Collections): { nombre: number; montant: number } {
  const ouvertes = additionsEnCours(donnees).filter(({ _id }) => lignesActives(donnees, _id).length > 0);
  return {
    nombre: ouvertes.length,
    montant: sommeDe(ouvertes, ({ _id }) => totauxCommande(donnees, _id).reste),
  };
}

/** How far back a report looks for documents that a device brought late. */
const RATTRAPAGE_MS = 7 * JOUR_MS;
/** A device's clock may run ahead by so much before anything corrects it: what was just done at it counts too. */
const ECART_HORLOGES_MS = 5_000;

const lireSommes = <M extends string>(
  modes: readonly M[],
  documents: readonly { mode: string; montant: number }[],
): Record<M, number> =>
  Object.fromEntries(
    modes.map((mode) => [mode, sommeMontants(documents.filter((document) => document.mode === mode))]),
  ) as Record<M, number>;

/** A till whose clock ran ahead may have dated one in years to come: nothing is counted from there on. */
const dernierDate = (rapports: readonly RapportZ[], jusqua: string) =>
  rapports.findLast(({ creeLe }) => creeLe <= jusqua);

/** Tells the documents that no report has counted yet. `rapports` in the order of their numbers. */
function resteACompter(rapports: readonly RapportZ[], debutService: string, jusqua: string) {
  const dernier = dernierDate(rapports, jusqua);
  const premier = rapports.map(({ depuis }) => depuis).sort()[0];
  const borne = dernier
    ? plusTardif(premier, new Date(Date.parse(dernier.creeLe) - RATTRAPAGE_MS).toISOString())
    : (premier ?? debutService);
  const comptes = new Set(rapports.filter(({ creeLe }) => creeLe >= borne).flatMap(({ inclus }) => inclus));
  return ({ _id, creeLe }: DocumentBase): boolean => creeLe >= borne && creeLe <= jusqua && !comptes.has(_id);
}

/** What a report counts: each document is in one of them. */
function documentsComptes(donnees: Collections, aCompter: (document: DocumentBase) => boolean) {
  return {
    paiements: donnees.paiements.filter(aCompter),
    reglements: donnees.reglements.filter(aCompter),
    remises: remisesPrises(
      donnees,
      donnees.remises.filter(aCompter).filter(({ forfait }) => !forfait),
    ),
    annulations: donnees.annulations.filter(aCompter),
    tickets: donnees.tickets.filter(aCompter),
    fermetures: donnees.fermetures.filter(aCompter),
    retours: donnees.retours.filter(aCompter),
  };
}

type Comptes = ReturnType<typeof documentsComptes>;

/** Figures of the next report: what was recorded since the last ones and that none of them counted. */
export function calculerRapportZ(
  donnees: Collections,
  {
    maintenant,
    debutService,
    fiscalite,
    ouvertes,
  }: {
    maintenant: string;
    debutService: string;
    fiscalite: Pick<Fiscalite, "tva" | "taux">;
    ouvertes: ChiffresZ["ouvertes"];
  },
): ChiffresZ {
  const rapports = [...donnees.rapportsZ].sort((a, b) => a.numero - b.numero);
  const dernier = rapports.at(-1);
  const jusqua = new Date(Date.parse(maintenant) + ECART_HORLOGES_MS).toISOString();
  const comptes = documentsComptes(donnees, resteACompter(rapports, debutService, jusqua));
  const { paiements, tickets, fermetures, retours } = comptes;
  const net = sommeMontants(paiements) - sommeMontants(retours);
  return {
    numero: (dernier?.numero ?? 0) + 1,
    depuis: dernierDate(rapports, jusqua)?.creeLe ?? debutService,
    inclus: Object.values(comptes).flatMap((documents) => documents.map(({ _id }) => _id)),
    ventes: ventesComptees(donnees, comptes),
    tva: tvaComptee(donnees, comptes, fiscalite.tva ? fiscalite.taux : 0),
    ...argentCompte(comptes),
    tickets: seriesTickets(tickets),
    sessions: fermetures.flatMap(({ sessionId }) => sessionFermee(donnees, sessionId)),
    ouvertes,
    ...(retours.length > 0 && { retours: retoursComptes(retours) }),
    cumul: (dernier?.cumul ?? 0) + net,
  };
}

function ventesComptees(
  donnees: Collections,
  { paiements, remises, annulations }: Comptes,
): ChiffresZ["ventes"] {
  const comptees = new Set(annulations);
  const annulees = annulationsArticles(donnees).filter((annulation) => comptees.has(annulation));
  const parId = indexerParId(donnees.lignes);
  return {
    ttc: sommeMontants(paiements),
    additions: new Set(paiements.map(({ commandeId }) => commandeId)).size,
    remises: { nombre: remises.length, montant: sommeMontants(remises) },
    annulations: {
      nombre: annulees.length,
      montant: sommeDe(annulees, ({ ligneId }) => {
        const ligne = parId.get(ligneId);
        return ligne ? montantLigne(ligne) : 0;
      }),
    },
  };
}

/** How bills were paid, and how tabs and advances were. */
function argentCompte({
  paiements,
  reglements,
}: Comptes): Pick<ChiffresZ, "modes" | "reglements" | "prepaye" | "avances"> {
  const prepaye = sommeMontants(paiements.filter(estPrepaye));
  const avances = sommeMontants(reglements.filter(({ nature }) => nature));
  return {
    modes: lireSommes(MODES_PAIEMENT, paiements),
    reglements: lireSommes(MODES_ENCAISSEMENT, reglements),
    ...(prepaye && { prepaye }),
    ...(avances && { avances }),
  };
}

const retoursComptes = (retours: Comptes["retours"]): NonNullable<ChiffresZ["retours"]> => ({
  nombre: nombreRetours(retours),
  montant: sommeMontants(retours),
  modes: Object.fromEntries(
    Object.entries(lireSommes([...MODES_ENCAISSEMENT, "avoir"], retours)).filter(
      ([, montant]) => montant !== 0,
    ),
  ),
});

/**
 * VAT of what was paid, less what came back, at the rate of its ticket: whoever switches it on or off in the morning owes
 * that of last evening as it was. What has no ticket in the report goes by the present rate, `actuel`, 0 without VAT.
 */
function tvaComptee(
  donnees: Collections,
  { paiements, retours, tickets }: Pick<Comptes, "paiements" | "retours" | "tickets">,
  actuel: number,
): ChiffresZ["tva"] {
  const tauxDe = ({ tva }: Ticket) => tva?.taux ?? 0;
  const desCommandes = new Map(tickets.flatMap((un) => un.commandes.map((id) => [id, tauxDe(un)])));
  const desTickets = new Map(tickets.map((un) => [un._id, tauxDe(un)]));
  const nets = sommesPar(
    [
      ...paiements.map(({ commandeId, montant }) => [desCommandes.get(commandeId), montant] as const),
      ...retours.map(({ ticketId, montant }) => [desTickets.get(ticketId), -montant] as const),
    ],
    ([taux = actuel]) => taux,
    ([, montant]) => montant,
  );
  const taux = tickets.findLast(tauxDe)?.tva?.taux ?? actuel;
  if (!taux) return null;
  const parts = Array.from(nets, ([sien, net]) =>
    tvaNette(
      net,
      sien,
      taxeSejourDe(
        tickets.filter((un) => tauxDe(un) === sien),
        donnees,
      ),
    ),
  );
  return { taux, ht: sommeChamp(parts, "ht"), montant: sommeChamp(parts, "montant") };
}

/** Below 0 when more came back than was sold: the VAT of the days before is given back with it. */
function tvaNette(net: number, taux: number, taxe: number): ReturnType<typeof partTva> {
  if (net >= 0) return partTva(net, taux, taxe);
  const { ht, montant } = partTva(taxe - net, taux);
  return { ht: 0 - ht, montant: 0 - montant };
}

/** Whether a business day has its report: made on that day, or the next morning with the counts of its tills. */
export const aRapportZ = (
  rapports: readonly RapportZ[],
  jour: Jour,
  caisses: readonly Pick<Session, "caissierId" | "creeLe">[],
): boolean =>
  rapports.some(
    (rapport) =>
      rapport.jour === jour ||
      rapport.sessions.some(({ caissierId, ouverture }) =>
        caisses.some((caisse) => caisse.caissierId === caissierId && caisse.creeLe === ouverture),
      ),
  );

/** What was sold less what was taken back, as the other reports count it. */
export const ventesNettesZ = ({ ventes, retours }: Pick<ChiffresZ, "ventes" | "retours">): number =>
  ventes.ttc - (retours?.montant ?? 0);

/** Tourist tax of the bills whose tickets are counted. */
export function taxeSejourDe(tickets: Collections["tickets"], { lignes, annulations }: Collections): number {
  const parCommande = indexer(lignes, "commandeId");
  const annulees = indexer(annulations, "ligneId");
  const commandes = new Set(tickets.flatMap((ticket) => ticket.commandes));
  return sommeDe([...commandes], (id) =>
    montantTaxeSejour((parCommande.get(id) ?? []).filter(({ _id }) => !annulees.has(_id))),
  );
}

/** First and last number of each device's series. */
function seriesTickets(tickets: Collections["tickets"]): ChiffresZ["tickets"] {
  const series = grouper(
    tickets.map(({ numero }) => numero),
    (numero) => numero.slice(0, Math.max(0, numero.lastIndexOf("-"))),
  );
  return [...series].map(([code, numeros]) => {
    const tries = numeros.sort();
    return { code, premier: tries[0] ?? "", dernier: tries.at(-1) ?? "", nombre: tries.length };
  });
}

function sessionFermee(donnees: Collections, sessionId: string): ChiffresZ["sessions"] {
  const session = indexerParId(donnees.sessions).get(sessionId);
  if (!session) return [];
  const { entrees, sorties, attendues, comptees = 0 } = bilanSession(donnees, session);
  return [
    {
      caissierId: session.caissierId,
      ouverture: session.creeLe,
      fond: session.fondInitial,
      ...(entrees && { entrees }),
      ...(sorties && { sorties }),
      attendues,
      comptees,
    },
  ];
}
