/*
 * Opens the window that fits what a sale still lacks, and sends the answer to repondre together
 * with the question it came from. Closing without an answer calls liste.demander() with nothing.
 * For a serial number, the article is first looked up in the local data, then the window gets the
 * states of the numbers and the names of the articles from the same store.
 */
import type { ComponentProps } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { FenetreAccordArticle } from "@/dialogs/approval/ValidationArticleGerant";
import { articleSerie } from "@/domain/orders/vendreArticle";
import { etatNumerosSerie } from "@/domain/stock/series";
import { FenetreNumeroSerie } from "./FenetreNumeroSerie";
import { FenetreOptionsProduit } from "./FenetreOptionsProduit";
import { FenetrePesee, FenetrePrixLibre } from "./FenetresSaisie";
import { type QuestionVente, repondre } from "./vendre";

/** Asks what is missing to sell an article, and goes on with the answer. */
export function FenetreQuestion(question: QuestionVente) {
  const { produit, liste } = question;
  const communes = { produit, onFermer: () => liste.demander() };
  switch (question.demande) {
    case "poids":
      return <FenetrePesee {...communes} onPeser={(poids) => repondre(question, { poids })} />;
    case "prix":
      return <FenetrePrixLibre {...communes} onValider={(prix) => repondre(question, { prix })} />;
    case "options":
      return (
        <FenetreOptionsProduit
          {...communes}
          onAjouter={(choix, quantite, note) => repondre(question, { choix, quantite, note })}
        />
      );
    case "accord":
      return (
        <FenetreAccordArticle
          nom={produit.nom}
          lignes={[question.ligne]}
          onAccorder={(autoriseParId) => {
            // Withdraws the question before answering it. After repondre, the same call could also
            // withdraw a new question that the answer had led to.
            liste.demander();
            repondre(question, { autoriseParId });
          }}
          onFermer={communes.onFermer}
        />
      );
    case "serie":
      return <NumeroSerie {...question} />;
  }
}

/**
 * A component of its own because it calls a hook, which React does not allow inside one branch of
 * a switch. Nothing shows when articleSerie finds no article.
 */
function NumeroSerie(question: QuestionVente) {
  const { produit, liste } = question;
  const article = useStore(donneesLocales, ({ articles }) => articleSerie(produit, articles));
  return (
    article && (
      <NumeroAppareil
        produit={produit}
        article={article}
        panier={liste.series()}
        onChoisir={(numero) => repondre(question, { numero })}
        onFermer={() => liste.demander()}
      />
    )
  );
}

/**
 * The two props left out are filled by NumeroAppareil, after the spread, so callers cannot supply
 * them.
 */
type ProprietesNumero = Omit<ComponentProps<typeof FenetreNumeroSerie>, "etats" | "nomArticle">;

/** The number of one device, among those in stock. */
export function NumeroAppareil(proprietes: ProprietesNumero) {
  // Read by two selectors: one that built an object holding both would return a new reference at
  // each read, which zustand takes for a change.
  const etats = useStore(donneesLocales, etatNumerosSerie);
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  return (
    <FenetreNumeroSerie
      {...proprietes}
      etats={etats}
      nomArticle={(id) => indexerParId(articles).get(id)?.nom ?? id}
    />
  );
}
