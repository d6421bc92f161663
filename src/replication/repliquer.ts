import PouchDB from "pouchdb-browser";
import type { Base } from "@/core/data/bases";
import { dernierEchange } from "./baseDistante";
import { type EtatCopie, persister } from "./persister";
import type { Retenue } from "./retenir";

type Options = PouchDB.Replication.ReplicateOptions;
type Copie = PouchDB.Replication.Replication<object>;

interface NoteCopie {
  last_seq?: number | string;
}

const rang = ({ last_seq = 0 }: NoteCopie): number => Number.parseInt(String(last_seq), 10);

/**
 * Both sides note how far a copy has come. A power cut takes the last documents that the device had received, and its
 * note of them; the library then believes the server's newer one. Here the older one counts.
 */
function selonLesDeux(source: Base, cible: Base): Base {
  const lire = async (id: string, ...reste: []) => {
    const la = await source.get<NoteCopie>(id, ...reste);
    const ici = id.startsWith("_local/") && (await cible.get<NoteCopie>(id).catch(() => undefined));
    return ici && rang(ici) < rang(la) ? { ...la, last_seq: ici.last_seq } : la;
  };
  // Under the ids of before, devices from which a cut has taken documents would go on without them.
  const id = async () => `${await (source as unknown as { id(): Promise<string> }).id()} 2`;
  return Object.assign(Object.create(source), { get: lire, id });
}

/**
 * The library's replication goes on after a failure, past the changes that it had queued, and remembers them as done:
 * whoever pulls would never see them. It has to be cancelled in the very moment it fails, hence no `retry` either.
 */
function copier(source: Base, cible: Base, options: Options): Copie {
  const copie = PouchDB.replicate(selonLesDeux(source, cible), cible, { ...options, retry: false }) as Copie;
  copie.on("error", () => copie.cancel());
  return copie;
}

/** Copies what the target lacks, once. */
export async function repliquer(source: Base, cible: Base, options: Options = {}): Promise<void> {
  await copier(source, cible, options);
}

/** A live copy asks for changes again and again; the longest search for them is shorter. */
const SILENCE = 15 * 60_000;
const LOT_MIN = 10;

interface Suivi {
  surEtat?: (etat: EtatCopie) => void;
  /** Hears of each batch. */
  surLot?: (lot: { docs_read: number; pending?: number }) => void;
  /** Holds back what comes between both until all of it is there. */
  retenue?: Retenue;
}

/** Copies what the target lacks and whatever comes, through every failure, until the returned operation is called. */
export const repliquerEnContinu = (
  source: Base,
  cible: Base,
  options: Options,
  { surEtat = () => {}, surLot = () => {}, retenue }: Suivi = {},
): (() => void) => {
  const { batch_size = 100 } = options;
  let taille = batch_size;
  return persister(({ avancer, echouer }) => {
    const depart = performance.now();
    let arrives = false;
    const copie = copier(retenue?.source ?? source, retenue?.cible ?? cible, {
      ...options,
      batch_size: taille,
      live: true,
    });
    const arreter = () => {
      clearInterval(veille);
      copie.cancel();
    };
    const abandonner = (erreur: unknown) => {
      arreter();
      // What this line doesn't carry between two cuts would be asked for again and again.
      if (arrives) taille = batch_size;
      else if (dernierEchange(source) > depart) taille = Math.max(LOT_MIN, Math.ceil(taille / 3));
      echouer(erreur);
    };
    const veille = setInterval(() => {
      if (performance.now() - Math.max(depart, dernierEchange(source)) > SILENCE)
        abandonner(new Error("The copy has stopped without a word."));
    }, SILENCE / 10);
    copie
      .on("active", () => avancer())
      .on("change", (lot) => {
        arrives = true;
        surLot(lot);
      })
      .on("error", abandonner);
    const finir = () => avancer("a-jour");
    if (retenue) retenue.suivre(copie, finir, abandonner);
    else copie.on("paused", finir);
    return arreter;
  }, surEtat);
};
