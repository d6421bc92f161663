/** For tests: a device that is paired anew, comes back from a drawer, or forgets what is old, while people wait at it. */

import PouchDB from "pouchdb-browser";
import { vi } from "vitest";
import { type AppareilEssai, ouvrirAppareil } from "@/core/data/appareilEssai";
import { type Base, baseCatalogue, baseOperations, detruireBases } from "@/core/data/bases";
import { lireListes } from "@/core/data/magasin";
import { noterPasse } from "@/core/data/passeConnu";
import { maintenantServeur } from "@/core/device/horloge";
import { fenetreDesDonnees } from "@/replication/calculerFenetre";
import { lireConservation } from "@/replication/conservation";
import { finDuFil } from "@/replication/fil";
import { purgerHorsFenetre } from "@/replication/purgerHorsFenetre";
import { avancerRattrapage, commencerRattrapage, ETAPES_AVANT_ECRANS } from "@/replication/rattrapage";
import { repliquerEnContinu } from "@/replication/repliquer";
import { retenueEntre } from "@/replication/retenir";
import { demarrerServeur } from "../../../server/serveur";

/** The operations of an establishment on a central server, as a device reaches them. */
async function ouvrirCentrale() {
  const serveur = await demarrerServeur();
  const [etablissement] = serveur.plateforme.etat.etablissements;
  const { poste, secret, bases } = serveur.plateforme.creerPoste(etablissement!.id, "Neuf", serveur.adresse);
  // Days pass while it is open.
  serveur.plateforme.dureeJeton *= 100;
  const { jeton } = serveur.plateforme.jetonPoste(poste.id, secret);
  let reponses = Number.POSITIVE_INFINITY;
  const requete = async (adresse: string | Request, options: RequestInit = {}) => {
    if (reponses-- <= 0) throw new TypeError("Failed to fetch");
    const headers = new Headers(options.headers);
    headers.set("Authorization", `Bearer ${jeton}`);
    return fetch(adresse, { ...options, headers });
  };
  const adresse = `${serveur.adresse}/couchdb/${bases.operations}`;
  const operations: Base = new PouchDB(adresse, { skip_setup: true, fetch: requete });
  /** So many more times; always, unless told. */
  const repondre = (fois = Number.POSITIVE_INFINITY) => {
    reponses = fois;
  };
  return { operations, repondre, arreter: serveur.arreter };
}

/** `agir`: what people do at it, from the first screen on, after each step of the past. */
export async function appairerEssai(
  appareil: AppareilEssai,
  complet: AppareilEssai,
  agir: () => Promise<void>,
): Promise<void> {
  const centrale = await ouvrirCentrale();
  await ouvrirAppareil(complet).replicate.to(centrale.operations);
  const { rows } = await baseCatalogue.allDocs({ include_docs: true });
  ouvrirAppareil(appareil);
  await detruireBases();
  ouvrirAppareil(appareil);
  // The disk has it for sure: a start without it would download it again.
  await baseCatalogue.bulkDocs(rows.map(({ doc }) => ({ ...doc, _rev: undefined })));

  for (let fini = false; !fini; ) {
    // A power cut may have taken the last steps.
    const { rattrapage: note } = await lireConservation(baseOperations);
    const avant =
      note ?? (await commencerRattrapage(centrale.operations, await finDuFil(centrale.operations)));
    const { etape, recents } = await avancerRattrapage(centrale.operations, avant, {
      jusqua: avant.etape + 1,
    });
    noterPasse(recents);
    fini = etape === avant.etape;
    if (etape >= ETAPES_AVANT_ECRANS) await agir();
  }
  noterPasse();
  await centrale.arreter();
}

/** What keeps a device from knowing what the others do: each comes back in its own way. */
export type Absence = "asleep" | "without a clock" | "reached for a moment";

interface Gestes {
  /** What the others do meanwhile. */
  manquer: () => Promise<void>;
  /** What people do at it before it has heard of that, and afterwards. */
  agir: () => Promise<void>;
}

export async function revenirEssai(
  appareil: AppareilEssai,
  complet: AppareilEssai,
  absence: Absence,
  { manquer, agir }: Gestes,
): Promise<void> {
  const { operations, repondre, arreter } = await ouvrirCentrale();
  /** Until all is here, or the line dies. */
  const recevoir = async () => {
    const locale = ouvrirAppareil(appareil);
    let cesser = () => {};
    await new Promise<void>((suite) => {
      cesser = repliquerEnContinu(
        operations,
        locale,
        { batch_size: 20 },
        {
          surEtat: (etat) => etat !== "en-cours" && suite(),
          retenue: retenueEntre(operations, locale),
        },
      );
    });
    cesser();
  };
  await ouvrirAppareil(appareil).replicate.to(operations);
  await recevoir();
  const endormi = Date.now();
  await manquer();
  await ouvrirAppareil(complet).replicate.to(operations);

  const reveil = Date.now();
  if (absence === "without a clock") vi.setSystemTime(endormi);
  const avant = (await ouvrirAppareil(appareil).info()).update_seq;
  if (absence === "reached for a moment") {
    repondre(6);
    await recevoir();
    repondre();
    if ((await ouvrirAppareil(appareil).info()).update_seq !== avant)
      throw new Error("A part of what the others did has entered.");
  }
  await agir();
  if (absence === "without a clock") vi.setSystemTime(reveil);
  await recevoir();
  await agir();
  // A power cut may have taken what had just come.
  await recevoir();
  await arreter();
}

/** Its page is closed after so many writes of the purge; `agir`: what people do then, and once it is done. */
export async function purgerEssai(
  appareil: AppareilEssai,
  ecritures: number,
  agir: () => Promise<void>,
): Promise<void> {
  const centrale = await ouvrirCentrale();
  await ouvrirAppareil(appareil).replicate.to(centrale.operations);
  for (const limite of [ecritures, Number.POSITIVE_INFINITY]) {
    // A Z report would keep the sales of the week before it.
    const fenetre = fenetreDesDonnees({ ...(await lireListes()), rapportsZ: [] }, maintenantServeur(), 2);
    const ecrire = baseOperations.bulkDocs.bind(baseOperations) as (...args: unknown[]) => Promise<never>;
    let reste = limite;
    const coupure = vi.spyOn(baseOperations, "bulkDocs").mockImplementation((async (...args: unknown[]) => {
      if (reste-- <= 0) throw new Error("The page was closed.");
      return ecrire(...args);
    }) as never);
    await purgerHorsFenetre(fenetre!, centrale.operations).catch(() => {});
    coupure.mockRestore();
    await agir();
    await ouvrirAppareil(appareil).replicate.to(centrale.operations, { filter: ({ _deleted }) => !_deleted });
  }
  await centrale.arreter();
}
