/**
 * Storage of the local databases. The library closes a database at the first write that the browser refuses, for want
 * of space or by a fault of the disk: no sale could be stored until the page is loaded again. Here the next request
 * opens it anew, and what the device can do without makes room for what has to be stored.
 */

import PouchDB from "pouchdb-browser";
import { createStore } from "zustand/vanilla";
import { enMoinsDe } from "@/core/device/enMoinsDe";
import { erreurStockage } from "@/core/device/stockage";
import { traduire } from "@/core/i18n/traduire";

type Erreur = Error & { reason?: unknown };
type Rappel = (erreur: Erreur | null, resultat?: unknown) => void;
type Connexion = Record<string, (...args: unknown[]) => unknown> & { _meta: { instanceId: string } };

interface Adaptateur {
  (this: Connexion, options: { name: string }, pret: Rappel): void;
  valid?: () => boolean;
}

const bibliotheque = PouchDB as unknown as {
  adapters: { idb: Adaptateur };
  adapter(nom: string, adaptateur: Adaptateur): void;
};

/** Local documents whose ids begin so are given up when there is no space left. */
export const RESERVE = "_local/magasin";

const basesPleines = new Set<string>();
/** Whether a database ran out of space since the page was loaded. */
export const aManqueDePlace = ({ name }: { name: string }): boolean => basesPleines.has(name);

/** What people do, and what a replication brings: where large batches no longer fit, a sale may. */
type Ecriture = "acte" | "copie" | "note";
/** Of which the last one was refused for want of space. */
export const ecrituresRefusees = createStore<ReadonlySet<Ecriture>>()(() => new Set<Ecriture>());

function noterPlace(ecriture: Ecriture, manque: boolean): void {
  const refusees = new Set(ecrituresRefusees.getState());
  if (ecriture === "note" || refusees.has(ecriture) === manque) return;
  if (manque) refusees.add(ecriture);
  else refusees.delete(ecriture);
  ecrituresRefusees.setState(refusees, true);
}

/** A write that the browser refused or could not finish. */
const aEchoue = (erreur: Erreur | null): boolean => erreur?.name === "indexed_db_went_bad";
const sansPlace = (erreur: Erreur | null): boolean => erreur?.reason === "QuotaExceededError";

/** A newer application has changed the database since. Each browser has words of its own, and the library keeps only these. */
const tropRecente = (erreur: Erreur | null): boolean => /\bversion\b/.test(String(erreur?.reason));

/** The library only says "unknown". */
function enClair(cause: Erreur | null): Error {
  if (!tropRecente(cause)) return erreurStockage(cause, sansPlace(cause));
  const message = traduire(
    "Les données de cet appareil viennent d’une version plus récente de l’application. Mettez l’application à jour.",
  );
  return new Error(message, { cause });
}

/** True when there was something to give up. Past the library, which can't open a database without writing to it. */
const libererReserve = (nom: string): Promise<boolean> =>
  new Promise((finir) => {
    const demande = indexedDB.open(nom);
    demande.onupgradeneeded = () => demande.transaction?.abort();
    demande.onerror = () => finir(false);
    demande.onsuccess = () => {
      const base = demande.result;
      const transaction = base.transaction("local-store", "readwrite");
      const documents = transaction.objectStore("local-store");
      const reserve = IDBKeyRange.bound(RESERVE, `${RESERVE}\uffff`);
      const nombre = documents.count(reserve);
      documents.delete(reserve);
      transaction.oncomplete = () => {
        base.close();
        finir(nombre.result > 0);
      };
      transaction.onabort = () => {
        base.close();
        finir(false);
      };
    };
  });

const DELAI_LECTURE = 30_000;

/** A read that the browser interrupts never answers by itself, and whoever waits for it would wait for ever. */
function borner(rappel: Rappel): Rappel {
  let attendu = true;
  const repondre: Rappel = (erreur, resultat) => {
    clearTimeout(minuterie);
    if (!attendu) return;
    attendu = false;
    try {
      rappel(erreur, resultat);
    } catch (refus) {
      // Of several reads that were asked for together, the library hears only the first failure.
      if (!erreur) throw refus;
    }
  };
  const minuterie = setTimeout(() => repondre(enClair(new Error("A read was interrupted."))), DELAI_LECTURE);
  return repondre;
}

const LECTURES = ["_get", "_getAttachment", "_getLocal", "_getRevisionTree", "_info"];
/** They tell an interruption, and may take their time. */
const LONGUES = ["_allDocs", "_doCompaction"];

const genreEcriture = (
  documents: readonly { _id?: string }[],
  reglages: { new_edits?: boolean },
): Ecriture =>
  reglages.new_edits === false
    ? "copie"
    : documents.every(({ _id }) => _id?.startsWith("_local/"))
      ? "note"
      : "acte";

/**
 * The browser calls a write done before the disk has it. What people did is only told once it would outlive a power cut;
 * what a replication copies and notes can be had again.
 */
const surete = (ecriture: Ecriture) => ({ durability: ecriture === "acte" ? "strict" : "relaxed" });

const adaptateurDurable: Adaptateur = function (options, pret) {
  let actuelle: Connexion;
  let ouverture: Promise<void> | undefined;
  let terminee = false;

  const faireDeLaPlace = () => {
    basesPleines.add(String(this.name));
    return libererReserve(options.name);
  };

  const connecter = () => {
    const ouverte = new Promise<Connexion>((reussir, echouer) => {
      const connexion: Connexion = Object.create(this);
      // Live feeds read through here: they outlive the connection they began with.
      connexion.changes = (...args) => this.changes?.(...args);
      bibliotheque.adapters.idb.call(connexion, options, (erreur) =>
        erreur ? echouer(erreur) : reussir(connexion),
      );
    });
    // An opening that is interrupted holds up all later ones: whoever sells must at least hear of it.
    return enMoinsDe(DELAI_LECTURE, ouverte, () => new Error("The opening was interrupted."));
  };

  const ouvrir = (): Promise<Connexion> =>
    connecter().catch(async (erreur) => {
      if (sansPlace(erreur) && (await faireDeLaPlace())) return connecter();
      throw enClair(erreur);
    });

  async function remplacer(fermee: Connexion): Promise<void> {
    if (terminee) throw enClair(new Error("The database was destroyed."));
    if (fermee !== actuelle) return;
    ouverture ??= ouvrir()
      .then((connexion) => {
        if (connexion._meta.instanceId !== fermee._meta.instanceId)
          throw enClair(new Error("The database was destroyed by another window."));
        actuelle = connexion;
      })
      .finally(() => {
        ouverture = undefined;
      });
    await ouverture;
  }

  const demander = (requete: (connexion: Connexion, rappel: Rappel) => unknown, rappel: Rappel) => {
    const connexion = actuelle;
    return requete(connexion, (erreur, resultat) => {
      // A failed write closes the connection only after it has answered.
      if (aEchoue(erreur)) return setTimeout(rappel, 0, erreur);
      if (erreur?.name !== "InvalidStateError") return rappel(erreur, resultat);
      remplacer(connexion).then(() => requete(actuelle, rappel), rappel);
    });
  };

  for (const nom of [...LECTURES, ...LONGUES])
    this[nom] = (...args) => {
      const rappel = args.at(-1) as Rappel;
      return demander(
        (connexion, fini) => connexion[nom]?.(...args.slice(0, -1), fini),
        LONGUES.includes(nom) ? rappel : borner(rappel),
      );
    };

  this._changes = (suivi) =>
    demander(
      (connexion, complete) => connexion._changes?.({ ...(suivi as object), complete }),
      (suivi as { complete: Rappel }).complete,
    );

  this._bulkDocs = (requete, reglages, fini) => {
    const { docs } = requete as { docs: object[] };
    const ecriture = genreEcriture(docs, reglages as object);
    const ecrire = (rappel: Rappel) =>
      demander(
        (connexion, ecrit) =>
          connexion._bulkDocs?.(
            // The library changes what it is given: a second try needs the originals.
            { docs: docs.map((document) => ({ ...document })) },
            { ...(reglages as object), ...surete(ecriture) },
            ecrit,
          ),
        rappel,
      );
    const repondre: Rappel = (erreur, resultat) => {
      noterPlace(ecriture, sansPlace(erreur));
      (fini as Rappel)(aEchoue(erreur) ? enClair(erreur) : erreur, resultat);
    };
    ecrire(async (erreur, resultat) => {
      if (aEchoue(erreur) && sansPlace(erreur) && (await faireDeLaPlace())) ecrire(repondre);
      else repondre(erreur, resultat);
    });
  };

  // By themselves the library's own never answer when there is no space left.
  const ecrireLocal = (document: unknown, rappel: Rappel) =>
    this._bulkDocs?.({ docs: [document] }, {}, ((erreur, resultat) => {
      const [reponse] = (resultat ?? []) as (Erreur & { error?: unknown })[];
      if (erreur || reponse?.error) rappel(erreur ?? reponse ?? null);
      else rappel(null, reponse);
    }) satisfies Rappel);
  this._putLocal = (document, rappel) => ecrireLocal(document, rappel as Rappel);
  this._removeLocal = (document, rappel) =>
    ecrireLocal({ ...(document as object), _deleted: true }, rappel as Rappel);

  this._close = (rappel) => {
    terminee = true;
    return actuelle._close?.(rappel);
  };
  this._destroy = (reglages, rappel) => {
    terminee = true;
    return actuelle._destroy?.(reglages, rappel);
  };

  ouvrir().then((connexion) => {
    actuelle = connexion;
    Object.assign(this, { type: connexion.type, _id: connexion._id, _remote: false });
    pret(null, this);
  }, pret);
};
adaptateurDurable.valid = () => bibliotheque.adapters.idb.valid?.() ?? false;

/** Name under which a database asks for it. */
export const ADAPTATEUR_DURABLE = "durable";
bibliotheque.adapter(ADAPTATEUR_DURABLE, adaptateurDurable);
