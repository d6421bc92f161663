/** For tests: people who buy, sell and pay by chance on three devices that are often out of touch. */

import { vi } from "vitest";
import { retouches } from "@/core/data/acquis";
import { type AppareilEssai, ouvrirAppareil, repliquerAppareils } from "@/core/data/appareilEssai";
import { baseOperations } from "@/core/data/bases";
import { couperCourant } from "@/core/data/disqueEssai";
import { horodatage, tirerId } from "@/core/data/ecrireDocument";
import { lireVersions, parcourirDisputes } from "@/core/data/versionsEcartees";
import { jourCommercial } from "@/core/settings/dates";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { recusFermeture } from "@/domain/till/encaissementsParCompte";
import { debutPremierZ } from "@/domain/till/journeesCloture";
import { calculerRapportZ, resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import { cloturerCommeSaisi } from "@/screens/accounting/closing/cloturer";
import { chiffresAFiger } from "@/screens/accounting/closing/journeeVue";
import { comptesSession } from "@/screens/sale/till/comptesSession";
import { alignerVentes } from "@/writers/bookings/dossiers";
import { creerClient } from "@/writers/customers/clients";
import { classerEvinces } from "@/writers/evinces";
import { suivreComplements } from "@/writers/orders/minimumTable";
import { enregistrerRapportZ, fermerSession, ouvrirSession } from "@/writers/till/caisse";
import { achatsEssai } from "./achatsEssai";
import { type Absence, appairerEssai, purgerEssai, revenirEssai } from "./appairageEssai";
import { atelierEssai } from "./atelierEssai";
import { APPAREILS, ASSUREUR, CLIENT, Coupure, fonderCommerce, MINUTE, PERSONNES } from "./commerceEssai";
import { faveursEssai } from "./faveursEssai";
import { gestionEssai } from "./gestionEssai";
import { reservationsEssai } from "./reservationsEssai";
import { salleEssai } from "./salleEssai";
import { ventesEssai } from "./ventesEssai";

/**
 * Besides what every shop does: it buys, takes bookings, repairs things and rents games, or serves tables, whose bills one
 * till takes, or all three. Those who treat their guests take bookings, or serve tables.
 */
export type MetierEssai = "sold" | "booked" | "repaired" | "served" | "shared" | "treated" | "invited";

export async function ouvrirCommerce(graine: number, metier: MetierEssai) {
  const commerce = await fonderCommerce(graine);
  const { tirer, parmi, presser, lire, asseoir, qui, caisse, tiroir, especes } = commerce;
  const ventes = ventesEssai(commerce);
  const achats = achatsEssai(commerce);
  const { vendre, commander, encaisser, annuler, rendre, reglerArdoise, mettreDeCote, renoncer } = ventes;
  const { recevoir, payerFournisseur, rendreAuDepot, depenser } = achats;
  const gestion = gestionEssai(commerce);

  const caisses = { served: ["caisse"], shared: APPAREILS, invited: APPAREILS }[metier as string];
  const salle = caisses && salleEssai(commerce, ventes, caisses);
  const dossiers =
    salle ?? (metier === "repaired" ? atelierEssai(commerce, ventes) : reservationsEssai(commerce, ventes));

  /** What happens most stands there most. */
  const TOUS: readonly (() => Promise<unknown>)[] = [
    vendre,
    vendre,
    vendre,
    commander,
    mettreDeCote,
    renoncer,
    reglerArdoise,
    depenser,
    depenser,
    recevoir,
    recevoir,
    payerFournisseur,
    payerFournisseur,
    rendreAuDepot,
    () => encaisser(),
    () => encaisser(),
    () => annuler(),
    () => rendre(),
    gestion.echanger,
    gestion.passerEspeces,
    gestion.bougerTresorerie,
    gestion.payerEmploye,
  ];
  const COMPTOIR = [vendre, () => encaisser(), () => rendre()];
  const FAVEURS = ["treated", "invited"].includes(metier) ? faveursEssai(commerce, ventes) : [];
  const GESTES = metier === "sold" ? TOUS : [...(salle ? [] : COMPTOIR), ...dossiers.gestes, ...FAVEURS];

  const avancer = () => vi.setSystemTime(Date.now() + (1 + tirer(9)) * MINUTE);

  /** What the application does once a replication has brought something, unless the power goes at that moment. */
  async function repliquer(appareils: readonly AppareilEssai[]) {
    for (const coupures of [true, false]) {
      await repliquerAppareils(appareils);
      for (const appareil of appareils) {
        const { name } = ouvrirAppareil(appareil);
        if (coupures && tirer(6) === 0) couperCourant(name);
        await asseoir(appareil);
        await classerEvinces();
        await alignerVentes(lire());
        await suivreComplements(lire());
        await asseoir(appareil);
        ventes.constater();
        salle?.constater();
      }
    }
    await repliquerAppareils(appareils);
  }

  /** What the power interrupts is done again, once the others have given the device back what it had of them. */
  async function mener(appareil: AppareilEssai, faire: () => Promise<unknown>): Promise<void> {
    for (let coupe = true; coupe; ) {
      await asseoir(appareil);
      coupe = await faire().then(() => false, siCoupure);
      if (coupe) await repliquer(APPAREILS);
    }
  }
  const siCoupure = (echec: unknown) => {
    if (echec instanceof Coupure) return true;
    throw echec;
  };

  /** It lies at the first till, whose cashier reads its balance. */
  const telephone = (): Record<string, number> =>
    qui() === PERSONNES.caisse ? { mtn: commerce.comptes.mtn } : {};

  async function fermerCaisse() {
    const session = caisse();
    if (!session) return;
    const soldes = telephone();
    const { encaissements, lignes } = comptesSession(lire(), session, soldes);
    const encaisse = recusFermeture(lignes, encaissements);
    await fermerSession({ sessionId: session._id, especesComptees: tiroir(), soldes, encaisse }, qui());
  }

  async function ouvrirCaisse() {
    const id = tirerId("session");
    await presser("session", () => ouvrirSession(qui(), 20_000, telephone(), id));
    especes(20_000, id);
  }

  async function editerZ() {
    const chiffres = calculerRapportZ(lire(), {
      maintenant: horodatage(),
      debutService: debutPremierZ(lire(), jourCommercial(), reglagesEtablissement()),
      fiscalite: reglagesEtablissement().fiscalite,
      ouvertes: resumeAdditionsOuvertes(lire()),
    });
    await presser("rapport_z", () => enregistrerRapportZ(chiffres, jourCommercial(), qui()));
  }

  /** The fee of a till's takings is rounded apart from the day's: who closes the day corrects that franc, no more. */
  function corrigerArrondi(): { recu_mtn?: number } {
    const { canaux, declare } = chiffresAFiger(lire(), jourCommercial()).chiffres;
    const { attendu } = canaux.mtn;
    return Math.abs((declare.mtn ?? attendu) - attendu) === 1 ? { recu_mtn: attendu } : {};
  }

  async function cloturer() {
    const refus = await presser("cloture_journee", () =>
      cloturerCommeSaisi(jourCommercial(), { note: "", ...corrigerArrondi() }, qui()),
    );
    if (refus) throw new Error(`The day can't be closed: ${refus}.`);
  }

  async function agir() {
    for (let geste = 0; geste < 6; geste++) {
      avancer();
      await parmi(GESTES)?.().catch(siCoupure);
      salle?.constater();
    }
  }

  async function travailler(appareil: AppareilEssai) {
    await asseoir(appareil);
    while (!caisse()) await ouvrirCaisse().catch(siCoupure);
    await agir();
  }

  async function finirTravail(appareil: AppareilEssai) {
    await asseoir(appareil);
    await fermerCaisse();
    await repliquer(APPAREILS);
  }

  return {
    ...commerce,

    /** What the house would refuse of what the device that is open holds: acts of which two versions contradict each other. */
    async refuses(): Promise<string[]> {
      const refuses: string[] = [];
      for await (const { ids } of parcourirDisputes(baseOperations, 0))
        for (const versions of await lireVersions(baseOperations, { keys: ids }))
          if (versions.some((une) => versions.some((autre) => retouches(une, autre).length)))
            refuses.push(versions[0]?._id ?? "");
      return refuses;
    },

    /** Days later a device starts from nothing, and its person works while it learns what the others know. */
    async appairer(appareil: AppareilEssai, jours: number) {
      vi.setSystemTime(Date.now() + jours * 24 * 60 * MINUTE);
      await appairerEssai(appareil, appareil === "caisse" ? "depot" : "caisse", () => travailler(appareil));
      await finirTravail(appareil);
    },

    /**
     * It is out of touch while the others work and end their days. Its person goes on with what it knows, then with all that
     * they did, and ends the day at it.
     */
    async revenir(appareil: AppareilEssai, jours: number, absence: Absence) {
      const autres = APPAREILS.filter((un) => un !== appareil);
      await travailler(appareil);
      await repliquer(APPAREILS);
      const manquer = async () => {
        vi.setSystemTime(Date.now() + jours * 24 * 60 * MINUTE);
        for (const un of autres) {
          await travailler(un);
          await fermerCaisse();
        }
        await repliquer(autres);
      };
      await revenirEssai(appareil, autres[0]!, absence, { manquer, agir: () => travailler(appareil) });
      // Before it meets the others again by any other way.
      await asseoir(appareil);
      await classerEvinces();
      await asseoir(appareil);
      for (const finir of [fermerCaisse, editerZ, cloturer])
        for (let coupe = true; coupe; ) coupe = await finir().then(() => false, siCoupure);
      await repliquer(APPAREILS);
      vi.setSystemTime(Date.parse(`${jourCommercial()}T08:00:00.000Z`) + 24 * 60 * MINUTE);
    },

    /** It forgets what is older than two days, in two goes. */
    async purger(appareil: AppareilEssai) {
      await purgerEssai(appareil, 1 + tirer(3), () => travailler(appareil));
      await finirTravail(appareil);
    },

    async passerJournee(derniere: boolean) {
      for (const appareil of APPAREILS) await mener(appareil, ouvrirCaisse);
      await asseoir("caisse");
      const fiche = { nom: "Inès", telephone: "", note: "", plafond: 0 };
      if (!lire().clients.length) {
        await creerClient(fiche, qui(), CLIENT);
        await creerClient({ ...fiche, nom: "Mutuelle", assureur: { taux: 70 } }, qui(), ASSUREUR);
        await mener("caisse", gestion.installer);
      }
      await mener("caisse", achats.prevoir);
      await mener("caisse", recevoir);
      await repliquer(APPAREILS);
      for (let tour = 0; tour < 4; tour++) {
        for (const appareil of APPAREILS) {
          await asseoir(appareil);
          await agir();
        }
        // One of them stays out of touch.
        await repliquer(APPAREILS.filter((_, rang) => rang !== tour % 4));
      }
      await repliquer(APPAREILS);
      if (derniere) {
        await mener("caisse", dossiers.liberer);
        await mener("caisse", ventes.solder);
        avancer();
        await mener("caisse", gestion.compter);
      }
      for (const appareil of APPAREILS) {
        await asseoir(appareil);
        await fermerCaisse();
      }
      await repliquer(APPAREILS);
      avancer();
      await mener("caisse", editerZ);
      await repliquer(APPAREILS);
      await mener("caisse", cloturer);
      await repliquer(APPAREILS);
      vi.setSystemTime(Date.parse(`${jourCommercial()}T08:00:00.000Z`) + 24 * 60 * MINUTE);
    },
  };
}
