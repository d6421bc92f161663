import { nomFichierSur } from "@/devices/output/fichiers";
import type { PontNatif } from "./pontNatif";

declare global {
  interface HoteMavek {
    /** Fails with whatever the host gives as a reason: a text, or a record with a code. */
    appeler: (commande: string, valeurs: Record<string, unknown>) => Promise<unknown>;
    /** Returns what ends the subscription. */
    ecouter?: (evenement: string, suivre: (charge: unknown) => void) => () => void;
    /** Windows: the frame of the window, light or dark. */
    definirTheme?: (clair: boolean) => void;
    /** Android: this host downloads and installs updates by itself. */
    misesAJour?: boolean;
  }
}

export async function appelerHote<Resultat = void>(
  commande: string,
  valeurs: Record<string, unknown> = {},
): Promise<Resultat> {
  const hote = globalThis.hoteMavek;
  if (!hote?.appeler) throw new Error(`No native host to run ${commande}.`);
  return (await hote.appeler(commande, valeurs)) as Resultat;
}

/** Bytes go by pieces: a call takes only so many arguments. */
const MORCEAU = 0x8000;

async function versBase64(fichier: Blob): Promise<string> {
  const octets = new Uint8Array(await fichier.arrayBuffer());
  let texte = "";
  for (let debut = 0; debut < octets.length; debut += MORCEAU)
    texte += String.fromCharCode(...octets.subarray(debut, debut + MORCEAU));
  return btoa(texte);
}

const EXTENSIONS: Readonly<Record<string, string>> = {
  "application/pdf": "pdf",
  "image/jpeg": "jpg",
  "image/png": "png",
  "image/webp": "webp",
  "image/gif": "gif",
  "image/heic": "heic",
  "text/plain": "txt",
  "text/csv": "csv",
};

/** The system opens a file by its extension: a photo that somebody named `.exe` must open as a photo. */
function nomSelonType(nom: string, type: string): string {
  const genre = type.split(";")[0]?.trim().toLowerCase() ?? "";
  return nomFichierSur(nom.replace(/\.[a-z][a-z\d]{0,4}$/i, ""), EXTENSIONS[genre] ?? "bin");
}

/** What both hosts do under the same commands. */
export const operationsCommunes = {
  imprimantes: (genre) => appelerHote("imprimantes", { genre }),
  chercherReseau: () => appelerHote("chercher_reseau"),
  envoyer: (genre, adresse, octets, { vitesse }) =>
    appelerHote("envoyer", { genre, adresse, donnees: Array.from(octets), vitesse: vitesse ?? null }),
  enregistrer: async (nom, fichier) =>
    appelerHote("enregistrer", { nom, donnees: await versBase64(fichier) }),
  ouvrir: async (nom, fichier) =>
    appelerHote("ouvrir", {
      nom: nomSelonType(nom, fichier.type),
      donnees: await versBase64(fichier),
      mime: fichier.type,
    }),
  ouvrirLien: (url) => appelerHote("ouvrir_lien", { url }),
  ecranAllume: (oui) => appelerHote("ecran_allume", { oui }),
} satisfies Partial<PontNatif>;

export const operationsMiseAJour = {
  miseAJourPrete: () => appelerHote("mise_a_jour_etat"),
  preparerMiseAJour: ({ version, plateforme, fichier, empreinte }) =>
    appelerHote("mise_a_jour_preparer", { plateforme, fichier, version, empreinte }),
  installerMiseAJour: ({ auLancement }) => appelerHote("mise_a_jour_installer", { auLancement }),
} satisfies Partial<PontNatif>;
