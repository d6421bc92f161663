/*
 * Passes each product and article of every sector's demonstration through its form and back, and
 * expects no refusal and no change. The demonstration is installed anew for each sector, and its
 * documents become the lists that both the checks and the saving rules read.
 */
import "@/core/data/navigateurEssai";
import { expect, test } from "vitest";
import { SECTEURS } from "@/core/access/tables/secteurs";
import type { Produit } from "@/core/data/documents/catalogue";
import { enregistrerArticle } from "@/domain/catalogue/gestion/articles";
import { demandeProduit, enregistrerProduit } from "@/domain/catalogue/gestion/produits";
import { appliquerRegle } from "@/domain/catalogue/gestion/regle";
import { produitSaisi, saisieDeProduit, verifierProduit } from "@/domain/catalogue/produitSaisi";
import { articleSaisi, saisieDArticle, verifierArticle } from "@/domain/stock/articleSaisi";
import { calculerStock } from "@/domain/stock/niveauxEssai";
import { listesDe } from "./recit";
import { installerDemoRestaurant } from "./restaurant/installerDemoRestaurant";
import { installerDemoSecteur } from "./sectors/installerDemoSecteur";

/**
 * The demonstration and the saving context share this moment, so results don't depend on the clock
 * of the machine.
 */
const APRES_MIDI = Date.parse("2027-03-10T15:40:00Z");
const CODE = { sel: "00", pinHash: "00" };
const CONTEXTE = {
  parId: "utilisateur:1" as const,
  maintenant: new Date(APRES_MIDI).toISOString(),
  appareil: "",
  nouvelId: () => "",
};

/**
 * Keeps only the fields that hold an error, so a valid form gives an empty list.
 */
const refus = (erreurs: object) => Object.values(erreurs).filter(Boolean);

test.each(SECTEURS.map(({ id }) => id))(
  "the forms of %s open on every record, and change none by themselves",
  (secteur) => {
    const { catalogue, operations } =
      secteur === "restauration"
        ? installerDemoRestaurant(APRES_MIDI, CODE)
        : installerDemoSecteur(secteur, APRES_MIDI, CODE);
    const listes = listesDe([...catalogue.documents, ...catalogue.equipe, ...operations]);

    for (const produit of listes.produits) {
      const saisie = saisieDeProduit(produit);
      // The name stands in front so that a failure tells which record was refused.
      expect([produit.nom, ...refus(verifierProduit(saisie, listes.produits, true))]).toEqual([produit.nom]);
      // What the form gives is laid over the product, so fields that the form doesn't return keep
      // their value.
      const demande = demandeProduit({ ...produit, ...produitSaisi(saisie) });
      const [enregistre] = appliquerRegle(enregistrerProduit, listes, demande, CONTEXTE).fiches;
      // Both sides go through `demandeProduit`, so only what a request holds is compared.
      expect(demandeProduit(enregistre as Produit)).toEqual(demandeProduit(produit));
    }
    const etats = calculerStock(listes);
    for (const article of listes.articles) {
      const saisie = saisieDArticle(article, etats.get(article._id));
      expect([article.nom, ...refus(verifierArticle(saisie))]).toEqual([article.nom]);
      const { fiches, faits } = appliquerRegle(
        enregistrerArticle,
        listes,
        articleSaisi(saisie, article, saisie.cout),
        CONTEXTE,
      );
      // Stricter than for products: the saved record must equal the article itself, and saving it
      // unchanged must report no `faits`.
      expect([fiches, faits]).toEqual([[article], undefined]);
    }
  },
);
