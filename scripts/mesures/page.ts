/*
 * Runs inside the browser page and offers the `atelier` object, through which a driver outside
 * prepares the databases and starts measures. A device is first paired and filled by `preparer`;
 * later pages only reopen its databases and load the store. The salon and counter variants add
 * documents to that base, then load again so that the store holds them. Page measures are looked
 * up by file name and run once the store is loaded.
 */
import { type Base, baseCatalogue, baseOperations, ouvrirBases } from "@/core/data/bases";
import type { DocumentBase } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger } from "@/core/data/magasin";
import { hacherPin, nouveauSel } from "@/core/device/codePin";
import { enregistrerPoste } from "@/core/device/poste";
import { jourLocal } from "@/core/settings/dates";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { type Figure, type MesurePage, PIN_MESURES } from "./mesure";
import { moisDeRestaurant } from "./moisDeRestaurant";

/**
 * Vite turns this into a table of loaders by path, such as ./journal.lent.ts; a module is loaded
 * only when its measure is asked for. Files in .navigateur.ts don't match, as they run outside the
 * page.
 */
const MESURES = import.meta.glob<{ default: MesurePage }>("./*.{page,lent}.ts");
const LOT = 5_000;
/** Nothing answers there, as when the Internet is away. */
const SANS_RESEAU = "http://127.0.0.1:9";

async function remplir(base: Base, documents: DocumentBase[]): Promise<void> {
  // One batch after another: 12,000 documents go as 5,000, 5,000 and 2,000.
  for (let i = 0; i < documents.length; i += LOT) await base.bulkDocs(documents.slice(i, i + LOT));
}

/** Waits for the blocks that the store writes by itself after a first start. */
async function attendreBlocs(base: Base): Promise<void> {
  // Any failed read counts as not written yet, and is tried again 200 ms later.
  for (;;) {
    const pret = await base.get("_local/magasin").then(
      () => true,
      () => false,
    );
    if (pret) return;
    await new Promise((suite) => setTimeout(suite, 200));
  }
}

/** As heavy as the photo of an article: shapes that don't compress to nothing. */
function photoEssai(graine: number): string {
  const toile = document.createElement("canvas");
  toile.width = toile.height = 320;
  const dessin = toile.getContext("2d") as CanvasRenderingContext2D;
  for (let i = 0; i < 400; i++) {
    // Plain arithmetic in place of random draws, so a given seed repeats its shapes. With seed 0,
    // step 1 gives 919, hence a lightness of 30 + 19 = 49%.
    const hasard = (i * 7919 + graine * 104_729) % 1_000;
    dessin.fillStyle = `hsl(${hasard} 60% ${30 + (hasard % 50)}%)`;
    dessin.fillRect((hasard * 13) % 320, (hasard * 29 + i) % 320, 12 + (i % 60), 12 + (hasard % 50));
  }
  return toile.toDataURL("image/webp", 0.7);
}

/** What a device keeps: a busy month, or a year of the same restaurant on a PC that forgets nothing. */
const DUREES = { mesures: {}, annee: { documents: 400_000, jours: 365 } } as const;
export type Duree = keyof typeof DUREES;

const atelier = {
  // The name of the duration goes into the database names, so the month and the year don't mix on
  // one device.
  relier(duree: Duree): Promise<void> {
    return enregistrerPoste({
      api: SANS_RESEAU,
      couchdb: `${SANS_RESEAU}/couchdb`,
      poste: { id: "poste:mesures", nom: "Caisse principale" },
      secret: "mesures",
      etablissement: { id: duree, nom: "Chez Aïcha", secteur: "restauration", modules: ["restauration"] },
      bases: { catalogue: `${duree}_catalogue`, operations: `${duree}_operations` },
    });
  },

  /** Pairs the device with the restaurant and writes what it keeps. */
  async preparer(duree: Duree = "mesures"): Promise<void> {
    await atelier.relier(duree);
    ouvrirBases();
    const { catalogue, operations } = moisDeRestaurant(DUREES[duree]);
    const sel = nouveauSel();
    const pinHash = await hacherPin(PIN_MESURES, sel);
    // The generated team has no usable code. Everyone gets the same salt and hash, so a single
    // code opens any session.
    const avecPin = catalogue.map((document) =>
      document.type === "utilisateur" ? { ...document, sel, pinHash } : document,
    );
    await remplir(baseCatalogue, avecPin);
    await remplir(baseOperations, operations);
    await charger();
    // Without this wait, the page could close before the blocks are written, and a later start
    // meant to read them would have to read every document.
    await Promise.all([attendreBlocs(baseCatalogue), attendreBlocs(baseOperations)]);
  },

  /** Time to load the store, in ms, as at a start. */
  async ouvrir(sansBlocs = false): Promise<number> {
    ouvrirBases();
    // Makes the blocks look absent, so the store falls back on reading everything. The replacement
    // lasts as long as the page, hence a new page for each try.
    if (sansBlocs)
      for (const base of [baseCatalogue, baseOperations])
        base.get = () => Promise.reject(new Error("missing"));
    const debut = performance.now();
    await charger();
    return performance.now() - debut;
  },

  /** Gives the restaurant a shop's counter, where `photos` articles are known by their picture. */
  async ouvrirComptoir(photos: number): Promise<void> {
    await atelier.ouvrir();
    const { parametres, produits } = donneesLocales.getState();
    // Twenty pictures are drawn once and shared in turn: product 20 has the same one as product 0.
    const images = Array.from({ length: 20 }, (_, i) => photoEssai(i));
    await remplir(baseCatalogue, [
      ...parametres.map((document) => ({ ...document, modules: ["restauration", "epicerie"] })),
      ...produits.slice(0, photos).map((produit, i) => ({ ...produit, photo: images[i % images.length] })),
    ]);
    await charger();
  },

  /** Makes a large salon of it: 400 appointments today, half as many on each day around. */
  async ouvrirSalon(): Promise<void> {
    await atelier.ouvrir();
    const { parametres } = donneesLocales.getState();
    const commun = { creeLe: new Date().toISOString(), appareil: "Caisse principale" };
    const personnes = Array.from({ length: 12 }, (_, i) => `ressource:personne-${i}` as const);
    await remplir(baseCatalogue, [
      ...parametres.map((document) => ({ ...document, modules: ["restauration", "agenda"] })),
      ...personnes.map((_id, ordre) => ({
        ...commun,
        _id,
        type: "ressource",
        nom: `Coiffeuse ${ordre + 1}`,
        ordre,
        genre: "personne",
        actif: true,
      })),
    ]);
    const matin = Date.parse(heureLocaleVersIso(jourLocal(Date.now()), "07:00", fuseauEtablissement()));
    // Day 30 of the 61 is today. Appointments start every 15 minutes in 50 slots, from 07:00 to
    // 19:15, so today's 400 put 8 in each slot, and the other days' 200 put 4.
    const rendezVous = Array.from({ length: 61 }, (_, jour) =>
      Array.from({ length: jour === 30 ? 400 : 200 }, (_, rang) => ({
        ...commun,
        _id: `rdv:${jour}-${rang}`,
        type: "rdv",
        parId: "" as const,
        client: { nom: `Cliente ${rang}` },
        debut: new Date(matin + (jour - 30) * 86_400_000 + (rang % 50) * 900_000).toISOString(),
        prestations: [{ produitId: "produit:brushing", nom: "Brushing", prix: 5_000, duree: 30 }],
        ressourceId: personnes[rang % personnes.length],
      })),
    );
    await remplir(baseOperations, rendezVous.flat());
    await charger();
  },

  async mesurer(fichier: string): Promise<Figure[]> {
    // An unknown name finds no loader and leaves `module` undefined, which gives the error below.
    const module = await MESURES[`./${fichier}`]?.();
    if (!module) throw new Error(`${fichier} is not in the page`);
    await atelier.ouvrir();
    return module.default();
  },
};

export type Atelier = typeof atelier;
// Code evaluated in the page from outside can't import this module, so it reaches the object as a
// global.
Object.assign(globalThis, { atelier });
