/*
 * Keeps the device's two databases in step with a server, either the central one or a local relay.
 * Each pass looks for a relay first, then starts the live replications with the address found, and
 * lastly runs `conserver`, which sets the pull of operations through `tirer`. A pass starts again
 * every six hours, when the relay's address changes and after a replication has failed; the
 * earlier replications are cancelled first. What they report is merged into the one state told to
 * `surEtat`.
 */
import { lirePoste } from "@/core/device/poste";
import { adressesRelais, type SanteRelais, trouverRelais } from "@/core/device/relais";
import { baseCatalogue, baseOperations } from "../bases";
import type { EtatSync } from "../donneesLocales";
import { ATTENTE_CHANGEMENTS, baseDistante } from "./baseDistante";
import type { Etendue } from "./conservation";
import { conserver } from "./conserver";
import { estRetabli } from "./rapatrier";
import { avecRefusNotes, reoffrirRefuses } from "./refus";
import { selecteurReplication } from "./selecteurReplication";

const PERIODE_REPRISE = 6 * 3_600_000;
const PERIODE_SONDE = 60_000;
const DELAI_NOUVELLE_SONDE = 5_000;
const ATTENTE_MIN = 1_000;
const ATTENTE_MAX = 30_000;

/** Everything goes to the server but deletions, which only free this device; a product back in stock is told. */
export const filtreEnvoi = Object.assign(
  ({ _id, _rev, _deleted }: { _id: string; _rev: string; _deleted?: boolean }) =>
    _deleted ? _id.startsWith("rupture:") : !estRetabli(_rev),
  // Progress is remembered under this text; the code's own changes with each build.
  { toString: () => "envoi-operations" },
);

/**
 * Without a heartbeat the timeout takes effect and bounds each wait for changes.
 */
const CONTINU = {
  live: true,
  retry: true,
  heartbeat: false as const,
  timeout: ATTENTE_CHANGEMENTS,
  // From 0 it waits about 1 s, then the wait doubles up to about 30 s. The random factor, 0.75 to
  // 1.25, comes last, so that devices cut off together don't all come back at once; a wait can
  // therefore reach 37.5 s.
  back_off_function: (attente: number) =>
    Math.min(ATTENTE_MAX, Math.max(ATTENTE_MIN, attente * 2)) * (0.75 + Math.random() / 2),
};

type Flux = PouchDB.Replication.Replication<object>;

/** Replicates both databases until the returned operation is called. */
export function lancerReplication(
  surEtat: (etat: EtatSync) => void,
  surSante: (sante: SanteRelais | null) => void,
): () => void {
  if (!lirePoste()) {
    surEtat("local");
    return () => {};
  }
  const replication = new Replication(surEtat, surSante);
  return () => replication.arreter();
}

class Replication {
  /** Live replications with what each last reported; nothing before it has. */
  private readonly flux = new Map<Flux, EtatSync | undefined>();
  private tirage: { flux: Flux; etendue: Etendue } | undefined;
  private relais: string | null = null;
  private passe = 0;
  private arretee = false;
  private refus = false;
  private readonly periodes: ReturnType<typeof setInterval>[];
  /**
   * Keyed by the operation itself, so that one already waiting is not planned twice. This needs
   * the same function each time, which is why `reprendre` and `verifierRelais` are fields.
   */
  private readonly attentes = new Map<() => void, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly surEtat: (etat: EtatSync) => void,
    private readonly surSante: (sante: SanteRelais | null) => void,
  ) {
    void this.demarrerPasse();
    this.periodes = [
      setInterval(this.reprendre, PERIODE_REPRISE),
      setInterval(() => {
        // A relay still in use is checked even if no address is known any more, so that the device
        // can go back to the central server.
        if (this.relais || adressesRelais().length) this.verifierRelais();
      }, PERIODE_SONDE),
    ];
  }

  arreter(): void {
    this.arretee = true;
    for (const periode of this.periodes) clearInterval(periode);
    this.annuler();
  }

  private annuler(): void {
    for (const attente of this.attentes.values()) clearTimeout(attente);
    this.attentes.clear();
    const anciens = [...this.flux.keys()];
    // Emptied before the cancelling: `suivre` ignores events of a replication that is no longer in
    // the map, so the cancelled ones report nothing.
    this.flux.clear();
    this.tirage = undefined;
    for (const flux of anciens) flux.cancel();
  }

  private plusTard(delai: number, operation: () => void): void {
    if (this.arretee || this.attentes.has(operation)) return;
    const attente = setTimeout(() => {
      // Removed before it runs, so that the operation can plan itself again, as `tour` does.
      this.attentes.delete(operation);
      operation();
    }, delai);
    this.attentes.set(operation, attente);
  }

  private readonly reprendre = (): void => {
    this.annuler();
    void this.demarrerPasse();
  };

  private readonly sonder = () => (adressesRelais().length ? trouverRelais() : Promise.resolve(null));

  private readonly verifierRelais = async (): Promise<void> => {
    const trouve = await this.sonder();
    if (this.arretee) return;
    this.surSante(trouve?.sante ?? null);
    if ((trouve?.adresse ?? null) !== this.relais) this.reprendre();
  };

  private async demarrerPasse(): Promise<void> {
    // Two passes may overlap while they wait for the network; raising the number makes the earlier
    // one out of date, and it stops at its next check.
    const passe = ++this.passe;
    const perimee = () => this.arretee || passe !== this.passe;
    const trouve = await this.sonder();
    const poste = lirePoste();
    if (perimee() || !poste) return;
    this.relais = trouve?.adresse ?? null;
    this.surSante(trouve?.sante ?? null);

    const operations = baseDistante(poste.bases.operations, this.relais);
    const catalogue = baseDistante(poste.bases.catalogue, this.relais);
    const signalerRefus = (refus: boolean) => {
      this.refus = refus;
      this.publier();
    };
    const cible = avecRefusNotes(operations, baseOperations, () => signalerRefus(true));
    this.suivre(baseOperations.replicate.to(cible, { ...CONTINU, batch_size: 200, filter: filtreEnvoi }));
    // Small batches: the photos of a hundred products would never get through a poor network.
    this.suivre(baseCatalogue.replicate.from(catalogue, { ...CONTINU, batch_size: 25 }));

    const tirer = (etendue: Etendue) => {
      // Asking again for the same extent must leave the running pull alone; extents are plain
      // data, so their text tells.
      if (this.tirage && JSON.stringify(this.tirage.etendue) === JSON.stringify(etendue)) return;
      if (this.tirage) {
        this.flux.delete(this.tirage.flux);
        this.tirage.flux.cancel();
      }
      // A null extent gives no selector, and the whole feed is pulled.
      const selection = etendue && { selector: selecteurReplication(etendue) };
      const flux = baseOperations.replicate.from(operations, { ...CONTINU, batch_size: 500, ...selection });
      this.tirage = { flux: this.suivre(flux), etendue };
    };
    const tour = async () => {
      try {
        signalerRefus(await reoffrirRefuses(baseOperations, operations));
        await conserver(operations, tirer, perimee);
      } catch {
        // Cut on the way: the live replications go on by themselves, the rest is tried again.
        if (!perimee()) this.plusTard(PERIODE_SONDE, tour);
      }
    };
    await tour();
  }

  private suivre(flux: Flux): Flux {
    const noter = (etat: EtatSync) => {
      if (!this.flux.has(flux)) return;
      this.flux.set(flux, etat);
      this.publier();
      if (etat === "hors-ligne" && this.relais) this.plusTard(DELAI_NOUVELLE_SONDE, this.verifierRelais);
      // It doesn't start again by itself, and sales would wait hours for the next pass.
      if (etat === "erreur") this.plusTard(PERIODE_SONDE, this.reprendre);
    };
    this.flux.set(flux, undefined);
    // `paused` without an error means that there is nothing more to copy for now; with one, the
    // connection is lost and retrying goes on.
    return flux
      .on("active", () => noter("connecte"))
      .on("paused", (erreur) => noter(erreur ? "hors-ligne" : "connecte"))
      .on("error", () => noter("erreur"));
  }

  /** The worst of the live replications. */
  private publier(): void {
    const etats = [...this.flux.values()];
    // Nothing is told until one replication has reported; those that haven't are passed over.
    // "connecte" beside "hors-ligne" gives "hors-ligne", and from then on a refused document alone
    // is enough for "erreur".
    if (this.arretee || !etats.some(Boolean)) return;
    if (this.refus || etats.includes("erreur")) this.surEtat("erreur");
    else if (etats.includes("hors-ligne")) this.surEtat("hors-ligne");
    else this.surEtat(this.relais ? "relais" : "connecte");
  }
}
