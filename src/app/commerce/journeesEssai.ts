/** For tests: people who buy, sell and pay by chance on three devices that are often out of touch. */
import { vi } from "vitest";
import { type AppareilEssai, repliquerAppareils } from "@/core/data/appareilEssai";
import { horodatage, tirerId } from "@/core/data/ecrireDocument";
import { debutJourneeCourante, jourCommercial } from "@/core/settings/dates";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { calculerRapportZ, resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import { cloturerCommeSaisi } from "@/screens/accounting/closing/cloturer";
import { alignerVentes } from "@/writers/bookings/dossiers";
import { creerClient } from "@/writers/customers/clients";
import { classerEvinces } from "@/writers/evinces";
import { enregistrerRapportZ, fermerSession, ouvrirSession } from "@/writers/till/caisse";
import { achatsEssai } from "./achatsEssai";
import { APPAREILS, CLIENT, fonderCommerce, MINUTE } from "./commerceEssai";
import { gestionEssai } from "./gestionEssai";
import { reservationsEssai } from "./reservationsEssai";
import { ventesEssai } from "./ventesEssai";

/** `reserve`: it also takes bookings, among less of the rest. */
export async function ouvrirCommerce(graine: number, reserve = false) {
  const commerce = await fonderCommerce(graine);
  const { tirer, parmi, presser, lire, asseoir, qui, caisse, tiroir, especes } = commerce;
  const ventes = ventesEssai(commerce);
  const achats = achatsEssai(commerce);
  const { vendre, commander, encaisser, annuler, rendre, reglerArdoise, mettreDeCote, renoncer } = ventes;
  const { recevoir, payerFournisseur, rendreAuDepot, depenser } = achats;
  const gestion = gestionEssai(commerce);

  const reservations = reservationsEssai(commerce, encaisser);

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
  const GESTES = reserve ? [vendre, () => encaisser(), () => rendre(), ...reservations.gestes] : TOUS;

  const avancer = () => vi.setSystemTime(Date.now() + (1 + tirer(9)) * MINUTE);

  /** What the application does once a replication has brought something. */
  async function repliquer(appareils: readonly AppareilEssai[]) {
    await repliquerAppareils(appareils);
    for (const appareil of appareils) {
      await asseoir(appareil);
      await classerEvinces();
      await alignerVentes(lire());
    }
    await repliquerAppareils(appareils);
  }

  return {
    ...commerce,

    async passerJournee(derniere: boolean) {
      for (const appareil of APPAREILS) {
        await asseoir(appareil);
        const id = tirerId("session");
        await presser("session", () => ouvrirSession(qui(), 20_000, {}, id));
        especes(20_000, id);
      }
      await asseoir("caisse");
      const fiche = { nom: "Inès", telephone: "", note: "", plafond: 0 };
      if (!lire().clients.length) {
        await creerClient(fiche, qui(), CLIENT);
        await gestion.installer();
      }
      await achats.prevoir();
      await recevoir();
      await repliquer(APPAREILS);
      for (let tour = 0; tour < 4; tour++) {
        for (const appareil of APPAREILS) {
          await asseoir(appareil);
          for (let geste = 0; geste < 6; geste++) {
            avancer();
            await parmi(GESTES)?.();
          }
        }
        // One of them stays out of touch.
        await repliquer(APPAREILS.filter((_, rang) => rang !== tour % 4));
      }
      await repliquer(APPAREILS);
      await asseoir("caisse");
      if (derniere) {
        await reservations.liberer();
        await ventes.solder();
        avancer();
        await gestion.compter();
      }
      for (const appareil of APPAREILS) {
        await asseoir(appareil);
        const session = caisse();
        if (session) await fermerSession({ sessionId: session._id, especesComptees: tiroir() }, qui());
      }
      await repliquer(APPAREILS);
      await asseoir("caisse");
      avancer();
      const chiffres = calculerRapportZ(lire(), {
        maintenant: horodatage(),
        debutService: debutJourneeCourante().toISOString(),
        fiscalite: reglagesEtablissement().fiscalite,
        ouvertes: resumeAdditionsOuvertes(lire()),
      });
      await presser("rapport_z", () => enregistrerRapportZ(chiffres, jourCommercial(), qui()));
      const refus = await presser("cloture_journee", () =>
        cloturerCommeSaisi(jourCommercial(), { note: "" }, qui()),
      );
      if (refus) throw new Error(`The day can't be closed: ${refus}.`);
      await repliquer(APPAREILS);
      vi.setSystemTime(Date.parse(`${jourCommercial()}T08:00:00.000Z`) + 24 * 60 * MINUTE);
    },
  };
}
