import { type Base, baseCatalogue, baseOperations } from "@/core/data/bases";
import { charger } from "@/core/data/magasin";
import { passeComplet } from "@/core/data/passeConnu";
import { definirAJour, estAJour, surReveil } from "@/core/data/retour";
import { oublierJetonPoste } from "@/core/device/appelServeur";
import { lirePoste } from "@/core/device/poste";
import { adressesRelais, type SanteRelais } from "@/core/device/relais";
import { maisonCoupee } from "./attenteReseau";
import { ATTENTE_CHANGEMENTS, baseDistante } from "./baseDistante";
import type { Etendue } from "./conservation";
import { conserver, liberer, reprendrePasse, surveillerFenetre } from "./conserver";
import { Envoi, envoyerEnContinu } from "./envoi";
import type { EtatSync } from "./etatReplication";
import type { EtatCopie } from "./persister";
import { repliquerEnContinu } from "./repliquer";
import { type Retenue, retenueEntre } from "./retenir";
import { optionsTirage } from "./selecteurReplication";
import { estEnRetard, trouverSource } from "./source";

const PERIODE_REPRISE = 6 * 3_600_000;
const PERIODE_SONDE = 60_000;
const DELAI_NOUVELLE_SONDE = 5_000;
/** How long a local server that may have moved, or that is new, stays unknown. */
const AGE_ADRESSES = 15 * 60_000;
/** Events of the browser. */
const RESEAU = ["online", "offline"] as const;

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

interface Flux {
  arreter: () => void;
  /** What it last reported; nothing before it has. */
  etat?: EtatCopie;
  /** Ends once nothing is left to copy, or with the copy itself. */
  aJour: Promise<void>;
}

class Replication {
  private readonly flux = new Set<Flux>();
  private tirage: { flux: Flux; etendue: Etendue } | undefined;
  private relais: string | null = null;
  /** The local server in use lacks some of what happened, and so does whoever follows it. */
  private relaisEnRetard = false;
  /** Of the pass that runs. */
  private arret = new AbortController();
  private arretee = false;
  private adressesLues = performance.now();
  private envoi: Flux | undefined;
  private readonly periodes: ReturnType<typeof setInterval>[];
  private readonly surveillance: () => void;
  private readonly arreterReveil = surReveil(() => this.reprendre());
  private readonly attentes = new Map<() => void, ReturnType<typeof setTimeout>>();

  constructor(
    private readonly surEtat: (etat: EtatSync) => void,
    private readonly surSante: (sante: SanteRelais | null) => void,
  ) {
    void this.demarrerPasse();
    this.periodes = [
      setInterval(this.reprendre, PERIODE_REPRISE),
      setInterval(() => {
        if (this.relais || adressesRelais().length) void this.verifierRelais();
        else this.relireAdresses(AGE_ADRESSES);
      }, PERIODE_SONDE),
    ];
    for (const type of RESEAU) addEventListener(type, this.publier);
    this.surveillance = surveillerFenetre(this.reprendre);
  }

  arreter(): void {
    this.arretee = true;
    for (const periode of this.periodes) clearInterval(periode);
    for (const type of RESEAU) removeEventListener(type, this.publier);
    this.surveillance();
    this.arreterReveil();
    this.annuler();
  }

  private annuler(): void {
    for (const attente of this.attentes.values()) clearTimeout(attente);
    this.attentes.clear();
    this.arret.abort();
    for (const { arreter } of this.flux) arreter();
    this.flux.clear();
    this.tirage = undefined;
    definirAJour(false);
  }

  private plusTard(delai: number, operation: () => void): void {
    if (this.arretee || this.attentes.has(operation)) return;
    const attente = setTimeout(() => {
      this.attentes.delete(operation);
      operation();
    }, delai);
    this.attentes.set(operation, attente);
  }

  private readonly reprendre = (): void => {
    this.annuler();
    void this.demarrerPasse();
  };

  private readonly verifierRelais = async (): Promise<void> => {
    const trouve = await trouverSource();
    if (this.arretee) return;
    this.surSante(trouve?.sante ?? null);
    if (!trouve) this.relireAdresses(this.relais ? 0 : AGE_ADRESSES);
    if ((trouve?.adresse ?? null) !== this.relais || estEnRetard(trouve) !== this.relaisEnRetard)
      this.reprendre();
  };

  /** The central server tells with each token where the local ones are: the next request brings a new one. */
  private relireAdresses(age: number): void {
    if (performance.now() - this.adressesLues < age) return;
    this.adressesLues = performance.now();
    oublierJetonPoste();
  }

  private async demarrerPasse(): Promise<void> {
    this.arret = new AbortController();
    const { signal } = this.arret;
    const trouve = await trouverSource();
    const poste = lirePoste();
    if (signal.aborted || !poste) return;
    this.relais = trouve?.adresse ?? null;
    this.relaisEnRetard = estEnRetard(trouve);
    this.surSante(trouve?.sante ?? null);

    const operations = baseDistante(poste.bases.operations, this.relais);
    const centrale = baseDistante(poste.bases.operations);
    const direct = this.relais ? new Envoi(baseOperations, centrale) : undefined;
    const envoi = new Envoi(baseOperations, operations, direct);
    this.envoi = this.suivre((surEtat) => envoyerEnContinu(envoi, baseOperations, surEtat));
    // Small batches: the photos of a hundred products would never get through a poor network.
    const catalogue = baseDistante(poste.bases.catalogue, this.relais);
    this.tirer(catalogue, baseCatalogue, { batch_size: 25 });

    const suivre = async (etendue?: Etendue) => {
      if (signal.aborted) return;
      if (this.tirage && JSON.stringify(this.tirage.etendue) !== JSON.stringify(etendue)) {
        this.tirage.flux.arreter();
        this.flux.delete(this.tirage.flux);
        this.tirage = undefined;
      }
      if (etendue === undefined) return;
      const retenue = retenueEntre(operations, baseOperations);
      this.tirage ??= {
        flux: this.tirer(operations, baseOperations, optionsTirage(etendue), retenue),
        etendue,
      };
      await this.tirage.flux.aJour;
    };
    const ranger = async () => {
      try {
        // Whoever answers in the house may keep to themselves what they were given.
        while (!signal.aborted && (await direct?.avancer()));
        if (!signal.aborted) await liberer(centrale);
      } catch {
        if (!signal.aborted) this.plusTard(PERIODE_SONDE, ranger);
      }
    };
    const tour = async () => {
      try {
        await conserver(operations, { suivre, signal });
        if (!signal.aborted) await envoi.comparer(() => signal.aborted);
      } catch {
        // Cut on the way: the live replications go on by themselves, the rest is tried again.
        if (signal.aborted) return;
        this.plusTard(passeComplet() ? PERIODE_SONDE : DELAI_NOUVELLE_SONDE, tour);
        return reprendrePasse().catch(() => {});
      }
      await ranger();
    };
    await tour();
  }

  private suivre(lancer: (surEtat: (etat: EtatCopie) => void) => () => void): Flux {
    let finir = () => {};
    const aJour = new Promise<void>((suite) => {
      finir = suite;
    });
    const flux: Flux = { arreter: finir, aJour };
    this.flux.add(flux);
    const arreter = lancer((etat) => {
      flux.etat = etat;
      if (etat === "a-jour") finir();
      if (this.tirage?.flux === flux) void this.suivreTirage(flux);
      this.publier();
      if (etat === "coupee" && this.relais) this.plusTard(DELAI_NOUVELLE_SONDE, this.verifierRelais);
    });
    flux.arreter = () => {
      arreter();
      finir();
    };
    return flux;
  }

  /** What has come counts once the lists show it, and only from where the whole house is heard. */
  private async suivreTirage(flux: Flux): Promise<void> {
    const { etat } = flux;
    if (etat === "en-cours") return;
    if (etat === "a-jour" && !estAJour()) await charger().catch(() => {});
    // A cut meanwhile tells by itself; that others go on changes nothing.
    if (this.tirage?.flux === flux && (flux.etat === etat || flux.etat === "en-cours"))
      definirAJour(etat === "a-jour" && !this.relaisEnRetard && !maisonCoupee());
  }

  private tirer(
    source: Base,
    cible: Base,
    options: PouchDB.Replication.ReplicateOptions,
    retenue?: Retenue,
  ): Flux {
    const continu = { ...options, heartbeat: false as const, timeout: ATTENTE_CHANGEMENTS };
    return this.suivre((surEtat) => repliquerEnContinu(source, cible, continu, { surEtat, retenue }));
  }

  /** The worst of the live replications. They take half a minute to notice a cut of which the browser knows at once. */
  private readonly publier = (): void => {
    const etats = [...this.flux].flatMap(({ etat }) => etat ?? []);
    if (this.arretee || !etats.length) return;
    const coupe = !this.relais && navigator.onLine === false;
    if (etats.includes("refusee")) this.surEtat("erreur");
    else if (coupe || etats.includes("coupee")) this.surEtat("hors-ligne");
    else if (this.envoi?.etat) this.surEtat(this.relais ? "relais" : maisonCoupee() ? "isole" : "connecte");
  };
}
