import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { Retour } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexer, sommeDe } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { commandeParId, groupeCommandes } from "@/domain/orders/commandes";
import { articleAcompteConserve } from "@/domain/orders/commandesClients";
import { estPartagee, lignesCommande, versementsCommande } from "@/domain/orders/partCommande";
import { fondsRemboursables, idAcompteRendu, idTropPercu } from "@/domain/orders/retours";
import { ticketsAddition } from "@/domain/payments/ticketDeCommande";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { cloturerAvecTicket } from "@/writers/orders/cloturerAvecTicket";
import { cloturerCommandes } from "@/writers/orders/commandes";
import { annulerLigne, envoyerLignes } from "@/writers/orders/lignes";
import { enregistrerRetours } from "@/writers/till/caisse";

/** Ids of one cancellation, each drawn once: a second try finds what the first one wrote. */
export function tirerIds() {
  const tires = new Map<string, string>();
  return {
    de(cle: string): string {
      const id = tires.get(cle) ?? nouvelId();
      tires.set(cle, id);
      return id;
    },
    estRetour: ({ _id }: Pick<Retour, "_id">): boolean =>
      [...tires.values()].some((id) => _id === `retour:${id}`),
  };
}
export type IdsAnnulation = ReturnType<typeof tirerIds>;

export interface AcompteRecu {
  /** Came in as money, and may go out as money. */
  argent: number;
  /** Stands on clients' accounts, and goes back there. */
  comptes: readonly (readonly [clientId: string, montant: number])[];
  total: number;
}

/** What was paid on an order by itself and not given back yet, leaving out the returns of the cancellation under way. */
export function acompteRecu(donnees: Collections, commandeId: string, ids?: IdsAnnulation): AcompteRecu {
  const retours = indexer(donnees.retours, "ticketId").get(`ticket:${commandeId}`) ?? [];
  const { argent, avoirs } = fondsRemboursables(
    versementsCommande(donnees, commandeId),
    retours.filter((retour) => !ids?.estRetour(retour)),
  );
  const comptes = [...avoirs].filter(([, montant]) => montant > 0);
  return { argent, comptes, total: argent + sommeDe(comptes, ([, montant]) => montant) };
}

export interface AnnulationAcompte {
  commandeId: string;
  reference: string;
  libelleAcompte: string;
  /** Given back; otherwise the shop keeps it. */
  rendu: boolean;
  mode: "especes" | "momo";
  operateur?: string;
  motif: string;
  motifLigne: (motif: string) => TexteStocke;
  parId: IdPersonne;
  valideParId: IdPersonne;
  apres: (motif: string, valideParId: IdPersonne) => unknown;
}

/**
 * Cancels an order on which something may have been paid: its lines, then the deposit given back or turned into a sale, then
 * the order itself, unless others share its bill, which stays open for them. Whatever an earlier try has written is found
 * again, and only the rest is written.
 */
export async function annulerAvecAcompte(annulation: AnnulationAcompte, ids: IdsAnnulation): Promise<void> {
  const { commandeId, motif, motifLigne, parId, valideParId, apres, rendu } = annulation;
  const relire = async () => {
    await donneesLocales.getState().charger();
    return donneesLocales.getState();
  };
  const donnees = await relire();
  const acompte = acompteRecu(donnees, commandeId, ids);
  const ligneConservee = `ligne:${ids.de("conserve")}` as const;
  const commande = commandeParId(donnees, commandeId);
  const conserve = rendu || !acompte.total ? undefined : commande;

  for (const ligne of lignesCommande(donnees, commandeId))
    if (!ligne._id.startsWith(ligneConservee))
      await annulerLigne(
        ligne,
        { motif: motifLigne(motif), parId, valideParId, misDeCote: true },
        `annulation:${ids.de(ligne._id)}`,
      );
  if (rendu) await rendreAcompte(donnees, annulation, acompte, ids);
  if (conserve) {
    const article = articleAcompteConserve(annulation.libelleAcompte, acompte.total);
    await envoyerLignes(conserve, [article], { parId, prefixe: ligneConservee });
  }
  await apres(motif, valideParId);
  if (estPartagee(donnees, commandeId)) return;
  if (conserve) await cloturerAvecTicket(await relire(), commandeId, parId);
  else await cloturerCommandes([commandeId], parId);
}

/** Money leaves the till, and what stands on an account goes back to that account, in one write. */
async function rendreAcompte(
  donnees: Collections,
  { commandeId, reference, libelleAcompte, mode, operateur, motif, parId, valideParId }: AnnulationAcompte,
  { argent, comptes }: AcompteRecu,
  ids: IdsAnnulation,
): Promise<void> {
  const commandes = groupeCommandes(donnees, commandeId);
  // What a ticket has sold is no deposit any more.
  const vendue = ticketsAddition(donnees.tickets, commandes).length > 0;
  const ligneId = vendue ? idTropPercu(commandeId) : idAcompteRendu(commandeId);
  const rendre = (
    cle: string,
    montant: number,
    champs: Pick<Retour, "mode" | "clientId" | "sessionId" | "operateur">,
  ) => ({
    _id: `retour:${ids.de(cle)}` as const,
    ticketId: `ticket:${commandeId}`,
    ticketNumero: reference,
    commandeId,
    commandes,
    lignes: [{ ligneId, nom: libelleAcompte, qte: 1, prix: montant }],
    montant,
    motif,
    parId,
    valideParId,
    ...champs,
  });
  const sessionId = sessionOuverte(donnees, parId)?._id;
  await enregistrerRetours(
    [
      ...(argent > 0
        ? [rendre("argent", argent, { mode, sessionId, operateur: mode === "momo" ? operateur : undefined })]
        : []),
      ...comptes.map(([clientId, montant]) =>
        rendre(`compte:${clientId}`, montant, { mode: "avoir", clientId }),
      ),
    ],
    donnees.retours.map(({ numero }) => numero),
  );
}
