/** Stand-in for the native programs around the application's page: it runs the same commands, on a port of its own. */

import { randomUUID } from "node:crypto";
import { connect } from "node:net";
import { ecouter } from "../ecoute";
import { type Demande, repondre } from "../http";
import { Imprimante } from "../imprimante/imprimante";
import type { Plateforme } from "../plateforme";
import { type Commandes, EchecCommande, type EchecHote, telecharger, type Valeurs } from "./commandes";
import { scriptHote } from "./scriptHote";
import { commandesServeurLocal } from "./serveurLocalHote";

export interface OptionsHote {
  plateforme?: "android" | "windows";
  /** Central server of this process, which the local server links with. */
  centrale: Plateforme;
  /** Of the local server; 0 takes a free one. */
  portServeurLocal?: number;
}

const envoyerReseau = (adresse: string, octets: Uint8Array) =>
  new Promise<void>((livre, echouer) => {
    const [hote = "", port = "9100"] = adresse.split(":");
    const refuser = () => echouer(new EchecCommande(`${adresse} ne répond pas.`));
    const lien = connect({ host: hote, port: Number(port), timeout: 3_000 }, () => lien.end(octets));
    lien.on("close", () => livre()).on("error", refuser);
    lien.on("timeout", () => lien.destroy(new Error("timeout")));
  });

export async function demarrerHote({ plateforme = "windows", centrale, portServeurLocal }: OptionsHote) {
  const imprimantes: { genre: string; adresse: string; nom: string; imprimante: Imprimante }[] = [];
  const trouver = (genre: unknown, adresse: unknown) => {
    const trouvee = imprimantes.find((une) => une.genre === genre && une.adresse === adresse);
    if (!trouvee) throw new EchecCommande(`Aucune imprimante « ${adresse} » sur cet appareil.`);
    return trouvee.imprimante;
  };

  /** What tests look at and change. */
  const etat = {
    /** Answer of the person to the questions of the system. */
    accord: true,
    questions: 0,
    /** Waiting time after each piece of a download, in ms. */
    lenteur: 0,
    /** Failure of the commands named, until it is taken away. */
    echecs: {} as Record<string, EchecHote | string | undefined>,
    /** Network printers that a search finds. */
    reseau: [] as { adresse: string; nom: string }[],
    pages: [] as { html: string; titre: string; imprimante: string | null }[],
    enregistres: [] as { nom: string; contenu: Buffer }[],
    ouverts: [] as { nom: string; mime: string; contenu: Buffer }[],
    liens: [] as string[],
    ecranAllume: false,
    barres: undefined as Valeurs | undefined,
    miseAJour: null as { version: string; demarrageWindows?: boolean } | null,
    installations: [] as { version: string; auLancement: boolean }[],
  };
  const accord = () => {
    etat.questions++;
    return etat.accord;
  };
  const pause = () => new Promise((suite) => setTimeout(suite, etat.lenteur));
  const fichier = ({ donnees }: Valeurs) => Buffer.from(String(donnees), "base64");
  const serveurLocal = commandesServeurLocal({
    centrale,
    port: portServeurLocal,
    accord,
    telecharger: (demande) => telecharger(demande, pause),
  });

  const commandes: Commandes = {
    imprimantes: ({ genre }) =>
      imprimantes.filter((une) => une.genre === genre).map(({ adresse, nom }) => ({ adresse, nom })),
    chercher_reseau: () => etat.reseau,
    envoyer: ({ genre, adresse, donnees }) => {
      const octets = Uint8Array.from(donnees as number[]);
      if (genre === "reseau") return envoyerReseau(String(adresse), octets);
      trouver(genre, adresse).recevoir(octets);
    },
    imprimer_html: ({ html, titre, imprimante }) => {
      if (plateforme === "windows") trouver("windows", imprimante);
      etat.pages.push({ html, titre, imprimante } as (typeof etat.pages)[number]);
    },
    enregistrer: (valeurs) => {
      etat.enregistres.push({ nom: String(valeurs.nom), contenu: fichier(valeurs) });
      return `Documents/Mavek/${valeurs.nom}`;
    },
    ouvrir: (valeurs) => {
      const { nom, mime } = valeurs;
      etat.ouverts.push({ nom: String(nom), mime: String(mime), contenu: fichier(valeurs) });
    },
    ouvrir_lien: ({ url }) => void etat.liens.push(String(url)),
    ecran_allume: ({ oui }) => {
      etat.ecranAllume = oui === true;
    },
    barres: (valeurs) => {
      etat.barres = valeurs;
    },
    mise_a_jour_etat: () => etat.miseAJour,
    mise_a_jour_preparer: async ({ plateforme: base, fichier: paquet, version, empreinte }) => {
      await telecharger({ base: String(base), fichier: String(paquet), empreinte }, pause);
      etat.miseAJour = { version: String(version) };
      return version;
    },
    mise_a_jour_installer: ({ auLancement }) => {
      if (!accord()) throw new EchecCommande({ code: "refuse" });
      const version = etat.miseAJour?.version ?? "";
      etat.installations.push({ version, auLancement: auLancement === true });
    },
    ...(plateforme === "windows" && serveurLocal.commandes),
  };

  /** Any page open in the same browser could ask: only the one that was given the script knows this. */
  const cle = randomUUID();

  /** One line for each event of the command, then one for its end. */
  async function traiter({ chemin: [recue, nom = ""], corps, reponse }: Demande) {
    const commande = recue === cle ? commandes[nom] : undefined;
    if (!commande) return repondre(reponse, { echec: `Commande inconnue : ${nom}` });
    const ecrire = (ligne: object) => reponse.write(`${JSON.stringify(ligne)}\n`);
    reponse.writeHead(200, { "Content-Type": "application/x-ndjson", "Cache-Control": "no-store" });
    try {
      const prevu = etat.echecs[nom];
      if (prevu) throw new EchecCommande(prevu);
      ecrire({ resultat: await commande(corps, (evenement, charge) => ecrire({ evenement, charge })) });
    } catch (erreur) {
      ecrire({ echec: erreur instanceof EchecCommande ? erreur.echec : String(erreur) });
    }
    reponse.end();
  }

  const { port, arreter } = await ecouter(0, "127.0.0.1", traiter);
  return Object.assign(etat, {
    /** Runs in the page before the application loads. */
    script: scriptHote(plateforme, `http://127.0.0.1:${port}/${cle}`),
    serveurLocal,
    /** Connects a printer: installed in Windows, on a serial port, by USB or paired. */
    brancher(genre: string, adresse: string, nom = adresse, imprimante = new Imprimante()): Imprimante {
      imprimantes.push({ genre, adresse, nom, imprimante });
      return imprimante;
    },
    async arreter() {
      await Promise.all([arreter(), serveurLocal.arreter()]);
    },
  });
}

export type Hote = Awaited<ReturnType<typeof demarrerHote>>;
