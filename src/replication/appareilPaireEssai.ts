/** For tests: the application as pages that load one after the other, on a device paired once. Import `navigateurEssai` first. */

import { afterEach, beforeEach, expect, vi } from "vitest";
import { demarrerServeur, type Serveur } from "../../server/serveur";

/** Each test finds a server, with the establishment of this id, and a new device of it. */
export let serveur: Serveur;
export let id: string;
export let appareil: ReturnType<typeof appareilPaire>;

beforeEach(async () => {
  serveur = await demarrerServeur();
  id = serveur.plateforme.etat.etablissements[0]!.id;
  // Pages read what earlier ones left here, such as the note of the last reception, so one test's
  // device would leak into the next.
  localStorage.clear();
  appareil = appareilPaire(serveur, id);
});
afterEach(async () => {
  // Mocks go first, so that stopping runs on the real functions; pages stop before the server, so
  // no replication is left calling one that is gone.
  vi.restoreAllMocks();
  appareil.arreter();
  await serveur.arreter();
});

/** The device of an establishment; `arreter` closes its page. */
function appareilPaire(serveur: Serveur, etablissementId: string) {
  const arrets: (() => void)[] = [];
  const arreter = () => {
    // `splice(0)` empties the list as it hands it over: a test may stop its pages itself, and
    // `afterEach` then finds nothing left to stop.
    for (const un of arrets.splice(0)) un();
  };

  async function ouvrirPage() {
    // Modules imported after this run anew, with variables of their own, while localStorage and
    // the databases stay: to the device it is a reload.
    vi.resetModules();
    const poste = await import("@/core/device/poste");
    // Later pages find the pairing and keep it, so they remain the same device.
    if (!poste.lirePoste())
      poste.enregistrerPoste(
        structuredClone({
          api: serveur.adresse,
          ...serveur.plateforme.creerPoste(etablissementId, "Caisse", serveur.adresse),
        }) as never,
      );
    const bases = await import("@/core/data/bases");
    const magasin = await import("@/core/data/magasin");
    const { lancerReplication } = await import("./lancerReplication");
    const { lireConservation } = await import("./conservation");
    const { notificationsEnCours } = await import("@/core/device/notifications");
    const { telechargerCatalogue } = await import("./telechargerCatalogue");
    const { tirerAbsence, tirerOperationsOuvertes } = await import("./avantEcrans");
    const { passeConnu } = await import("@/core/data/passeConnu");
    const { attendRetour, estAJour } = await import("@/core/data/retour");
    bases.ouvrirBases();
    if (!(await bases.baseCatalogue.info()).doc_count) await telechargerCatalogue();
    const etats: string[] = [];
    const santes: unknown[] = [];
    const lancer = () => {
      const arret = lancerReplication(
        (etat) => etats.push(etat),
        (sante) => santes.push(sante),
      );
      // Kept even when a test drops the returned function, so that `arreter` reaches each
      // replication begun here.
      arrets.push(arret);
      return arret;
    };
    return {
      ...bases,
      etats,
      santes,
      lancer,
      passeConnu,
      attendRetour,
      estAJour,
      tirerAbsence,
      tirerOperationsOuvertes,
      charger: magasin.charger,
      lireListes: magasin.lireListes,
      notifications: () => notificationsEnCours.getState().liste.map(({ titre }) => titre),
      conservation: () => lireConservation(bases.baseOperations),
      ids: async () => (await bases.baseOperations.allDocs()).rows.map((row) => row.id),
      /** One pass of replication, to its end. */
      async passer() {
        // The note's revision before the start tells this pass from earlier ones: `finie` wants
        // another one, with `connue` set and no `rattrapage` left. Replication goes on afterwards,
        // until the returned function or `arreter` stops it.
        const { _rev: avant } = await lireConservation(bases.baseOperations);
        const finie = async () => {
          const { _rev, connue, rattrapage } = await lireConservation(bases.baseOperations);
          return _rev !== avant && connue !== undefined && !rattrapage;
        };
        const arret = lancer();
        await expect.poll(finie).toBe(true);
        return arret;
      },
    };
  }
  return { ouvrirPage, arreter };
}
