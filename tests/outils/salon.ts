/** Turns the example establishment into a beauty salon: who receives, what they do, and a client with sessions paid ahead. */

import type { Forfait, Produit, Ressource } from "@/core/data/documents/catalogue";
import { ouvrirEpicerie } from "./epicerie";
import type { Terrain } from "./terrain";

/**
 * The fields that a caller gives, without the three that `document` fills in. Being partial, it
 * reports a misspelt field or a wrong type, but not a missing one.
 */
type Champs<D> = Partial<Omit<D, "_id" | "type" | "creeLe">>;

export function ouvrirSalon(terrain: Terrain): void {
  // Must come first: the settings read further down are those that the grocery has left, and the
  // salon is written over them.
  ouvrirEpicerie(terrain);
  const { plateforme } = terrain.serveur;
  const catalogue = plateforme.catalogue(terrain.etablissement.id);
  // One hour before the clock of the platform, so the documents are already in the past when a
  // device opens.
  const creeLe = new Date(plateforme.maintenant() - 3_600_000).toISOString();
  // The id is made of type and key: `produit` and `visage` give `produit:visage`, which other
  // documents refer to.
  const document = (type: string, cle: string, champs: object) => ({
    _id: `${type}:${cle}`,
    type,
    creeLe,
    appareil: "serveur",
    ...champs,
  });
  const personne = (nom: string, ordre: number) =>
    document("ressource", nom, { nom, ordre, genre: "personne", actif: true } satisfies Champs<Ressource>);
  const service = (cle: string, nom: string, prix: number, duree: number) =>
    document("produit", cle, {
      nom,
      prix,
      duree,
      categorieId: "categorie:soins",
      actif: true,
    } satisfies Champs<Produit>);
  // `produit:visage` must match the key given to `service` below. The package itself can use the
  // key `visage` too, since its id begins with another type.
  const forfait = {
    nom: "5 soins du visage",
    prix: 30_000,
    formule: "seances",
    prestations: [{ produitId: "produit:visage", seances: 5 }],
    actif: true,
  } satisfies Champs<Forfait>;
  // Spread into the first document written, so it keeps its id and the settings that aren't
  // changed here.
  const reglages = catalogue.lire("parametres:etablissement");
  catalogue.ecrire([
    { ...reglages, nom: "Institut Belle Rose", secteur: "beaute", modules: ["agenda", "epicerie"] } as never,
    document("categorie", "soins", { nom: "Soins", ordre: 0, station: "" }),
    personne("Aminata", 0),
    personne("Francis", 1),
    service("tresses", "Tresses longues", 15_000, 180),
    service("coupe", "Coupe homme", 3_000, 30),
    service("visage", "Soin du visage", 8_000, 60),
    document("produit", "huile", {
      nom: "Huile de karité",
      prix: 2_500,
      categorieId: "categorie:soins",
      actif: true,
    }),
    document("forfait", "visage", forfait),
  ] as never[]);
  // The client goes with the operations, not with the catalogue.
  terrain
    .operations()
    .ecrire([
      document("client", "ines", { nom: "Inès Kamga", telephone: "677000111", note: "", plafond: 0 }),
    ] as never[]);
}
