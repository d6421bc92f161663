import type { ComponentProps } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { DemandeAccord } from "@/dialogs/approval/ValidationArticleGerant";
import { articleSerie } from "@/domain/orders/vendreArticle";
import { etatNumerosSerie } from "@/domain/stock/series";
import { DialogueNumeroSerie } from "./DialogueNumeroSerie";
import { DialogueOptionsProduit } from "./DialogueOptionsProduit";
import { Pesee, SaisiePrixLibre } from "./SaisiesArticle";
import { type QuestionVente, repondre } from "./vendre";

/** Asks what is missing to sell an article, and goes on with the answer. */
export function FenetreQuestion(question: QuestionVente) {
  const { demande, produit, liste } = question;
  const communes = { produit, onFermer: () => liste.demander() };
  switch (demande) {
    case "poids":
      return <Pesee {...communes} onPeser={(poids) => repondre(question, { poids })} />;
    case "prix":
      return <SaisiePrixLibre {...communes} onValider={(prix) => repondre(question, { prix })} />;
    case "options":
      return (
        <DialogueOptionsProduit
          {...communes}
          onAjouter={(choix, quantite, note) => repondre(question, { choix, quantite, note })}
        />
      );
    case "accord":
      return (
        <DemandeAccord
          {...communes}
          onAccorder={(autoriseParId) => {
            liste.demander();
            repondre(question, { autoriseParId });
          }}
        />
      );
    case "serie":
      return <NumeroSerie {...question} />;
  }
}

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

type ProprietesNumero = Omit<ComponentProps<typeof DialogueNumeroSerie>, "etats" | "nomArticle">;

/** The number of one device, among those in stock. */
export function NumeroAppareil(proprietes: ProprietesNumero) {
  const etats = useStore(donneesLocales, etatNumerosSerie);
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  return (
    <DialogueNumeroSerie
      {...proprietes}
      etats={etats}
      nomArticle={(id) => indexerParId(articles).get(id)?.nom ?? id}
    />
  );
}
