/** The part of the Windows stand-in that installs and runs the establishment's local server. */

import { Refuse } from "../http";
import type { Plateforme } from "../plateforme";
import { demarrerServeurLocal } from "../serveurLocal";
import { type Commandes, EchecCommande, type EchecHote, type Telechargement } from "./commandes";

interface Options {
  centrale: Plateforme;
  port?: number;
  accord: () => boolean;
  telecharger: (demande: Telechargement) => Promise<void>;
}

/**
 * Without a package name the installation stops, and without a digest `telecharger` refuses the
 * package as `paquet-invalide`.
 */
interface Manifeste {
  version?: string;
  serveurLocal?: string;
  empreintes?: { serveurLocal?: string };
}

const VIERGE = {
  appaire: false,
  plateforme: { liaison: "non-appaire" },
  postes: { reconnus: 0, connectesRecemment: 0 },
  adresses: [],
};

/**
 * Two things are tracked apart: `etat.actif` is the person's choice, `local` the server that
 * really runs. After a first activation and before pairing, the first is true while the second is
 * still undefined.
 */
export function commandesServeurLocal({ centrale, port, accord, telecharger }: Options) {
  let local: Awaited<ReturnType<typeof demarrerServeurLocal>> | undefined;
  /** Kept while the server is stopped, like its data. */
  let associe: string | undefined;
  const etat = {
    actif: false,
    installe: false,
    version: undefined as string | undefined,
    demarrageWindows: true,
    pareFeu: { etat: "bloque", reseauPublic: false },
    libelles: undefined as unknown,
    /** While set, the server doesn't answer: the host reports this process state instead. */
    processus: undefined as { processus: string; relanceDans?: number; erreur?: EchecHote } | undefined,
  };

  const sante = () => (local ? fetch(`${local.adresse}/v1/sante`).then((r) => r.json()) : VIERGE);
  // An inactive server reports `demarrageWindows` as false though the field keeps its value. When
  // `etat.processus` is set, it replaces the health request, so the running server isn't asked.
  const lireEtat = async () => {
    const { actif, installe, version, demarrageWindows, processus } = etat;
    const visible = { actif, installe, version, demarrageWindows: actif && demarrageWindows };
    if (!actif) return { ...visible, processus: "arrete" };
    return processus
      ? { ...visible, ...processus }
      : { ...visible, processus: "marche", local: await sante() };
  };
  // The old server is stopped first, since the new one may need the same port. `associe` is set
  // before the start, so it stays known if the start fails; an unknown code clears it.
  const associer = async (code: string) => {
    await arreter();
    associe = centrale.etat.codes[code]?.etablissementId;
    // Known failures become records with a code that the page can read; other errors pass through
    // unchanged.
    local = await demarrerServeurLocal(centrale, { code, port }).catch((erreur) => {
      if (erreur instanceof Refuse) throw new EchecCommande({ code: "refuse", detail: erreur.message });
      throw erreur.code === "EADDRINUSE" ? new EchecCommande({ code: "port-occupe" }) : erreur;
    });
  };
  const arreter = async () => {
    await local?.arreter();
    local = undefined;
  };

  const commandes: Commandes = {
    serveur_local_etat: lireEtat,
    serveur_local_installer: async ({ plateforme: base }, annoncer) => {
      const reponse = await fetch(`${base}/telechargements/version.json`).catch(() => null);
      if (!reponse) throw new EchecCommande({ code: "hors-ligne" });
      const manifeste = (await reponse.json()) as Manifeste;
      if (!manifeste.serveurLocal) throw new EchecCommande({ code: "telechargement", detail: "404" });
      await telecharger({
        base: String(base),
        fichier: manifeste.serveurLocal,
        empreinte: manifeste.empreintes?.serveurLocal,
        // Each piece received becomes an event line in the command's answer, ahead of its result.
        suivre: (recu, total) => annoncer("serveur-local-progression", { recu, total }),
      });
      // Reached only once the digest matched, so a failed download leaves the earlier `installe`
      // and `version` as they were.
      Object.assign(etat, { installe: true, version: manifeste.version });
    },
    serveur_local_activer: async () => {
      if (!etat.installe) throw new EchecCommande({ code: "paquet-absent" });
      etat.actif = true;
      // After a deactivation the establishment is still known, so a fresh code pairs it again
      // without asking the person. A server that already runs is left alone.
      if (associe && !local) await associer(centrale.creerCode(associe));
      return lireEtat();
    },
    serveur_local_appairer: async ({ code }) => {
      if (!etat.actif) throw new EchecCommande({ code: "injoignable" });
      await associer(String(code));
    },
    serveur_local_pare_feu: () => etat.pareFeu,
    serveur_local_autoriser_pare_feu: () => {
      if (!accord()) throw new EchecCommande({ code: "pare-feu-refuse" });
      etat.pareFeu.etat = "ouvert";
    },
    serveur_local_desactiver: async () => {
      await arreter();
      etat.actif = false;
    },
    serveur_local_libelles: ({ libelles }) => {
      etat.libelles = libelles;
    },
  };
  // `etat` itself is returned, not a copy, so what a test changes on it is what the commands read.
  // `local` is a function because the variable is reassigned; a plain property would stay
  // undefined.
  return Object.assign(etat, { commandes, arreter, local: () => local });
}
