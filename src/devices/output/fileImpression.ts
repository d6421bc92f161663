import type { BlocTicket } from "@/devices/tickets/blocTicket";
import { ticketEnEscPos } from "@/devices/tickets/ticketEnEscPos";
import type { Imprimante } from "./imprimantes";
import { envoyerImprimante, messageSansReponse } from "./transports";

/** Time given to a printer, in ms. */
const delaiImpression = (octets: Uint8Array): number => 20_000 + 2 * octets.length;

interface Travail {
  /** The caller knows how it ended. */
  fini: Promise<unknown>;
  /** Nothing of it is being sent any more. */
  libere: Promise<unknown>;
}

/** Last job of each device: two printer records may stand for one. */
const derniers = new Map<string, Travail>();

const sansEchec = (promesse: Promise<unknown>) => promesse.catch(() => {});

function avecDelai(livraison: Promise<void>, delai: number, arret: AbortController): Promise<void> {
  return new Promise((terminer, echouer) => {
    const minuterie = setTimeout(() => {
      arret.abort();
      echouer(new Error(messageSansReponse()));
    }, delai);
    livraison.then(terminer, echouer).finally(() => clearTimeout(minuterie));
  });
}

/**
 * One job at a time for each device, in the order asked. A job that takes too long fails and sends nothing more, but the
 * next one waits until the piece under way is gone: two tickets never mix on the paper. Its own time runs meanwhile, so
 * that a printer that stays silent fails every job in turn.
 */
export async function fileImpression(imprimante: Imprimante, octets: Uint8Array): Promise<void> {
  const cle = `${imprimante.type}|${imprimante.adresse ?? ""}`;
  const precedent = derniers.get(cle);
  const arret = new AbortController();

  const livrer = async () => {
    await precedent?.libere;
    if (!arret.signal.aborted) await envoyerImprimante(imprimante, { octets, arret: arret.signal });
  };
  const livraison = livrer();
  const attendre = async () => {
    await precedent?.fini;
    await avecDelai(livraison, delaiImpression(octets), arret);
  };
  const issue = attendre();

  const travail = { fini: sansEchec(issue), libere: sansEchec(livraison) };
  derniers.set(cle, travail);
  void Promise.all([travail.fini, travail.libere]).then(() => {
    if (derniers.get(cle) === travail) derniers.delete(cle);
  });
  return issue;
}

export const imprimerBlocs = async (imprimante: Imprimante, blocs: readonly BlocTicket[]): Promise<void> =>
  fileImpression(imprimante, ticketEnEscPos(blocs, imprimante));
