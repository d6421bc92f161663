/*
 * Records the recall of a lot, then moves on to the window that lists its buyers. The choice is
 * limited to active perishable articles, and the lot numbers suggested come from the stock
 * movements of the article chosen. A number that matches no known lot brings a warning, while an
 * empty article, lot or reason is refused. The window may be opened with the article and lot
 * already filled in.
 */
import { ShieldAlert } from "lucide-react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { Mouvement } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, memoriser } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { ChoixArticleStock } from "@/dialogs/articles/ChoixArticleStock";
import { cleLot } from "@/domain/stock/lots";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { rappelerLot } from "@/writers/stock/inventaires";
import type { SuiteFenetre } from "../fenetres";

/**
 * Serves as a store selector, so it must give back the same array for the same articles; a new one
 * at each call would look like a change.
 */
const perissables = memoriser((articles: readonly Article[]) =>
  articles.filter(({ actif, perissable }) => actif && perissable),
);

/**
 * Gathers the lot numbers found on an article's movement lines, whether on the line itself or in
 * its `lots`. Numbers are trimmed and blanks dropped: a line with " A12 " whose `lots` hold "A12"
 * and "B3" gives A12 and B3.
 */
const lotsRecus = memoriser((mouvements: readonly Mouvement[], articleId: string) => {
  // The set removes repeats after trimming but compares exact text, so "a12" and "A12" would
  // remain two suggestions.
  const lots = new Set(
    mouvements.flatMap(({ lignes }) =>
      lignes.flatMap((ligne) =>
        ligne.articleId === articleId
          ? [ligne, ...(ligne.lots ?? [])].flatMap(({ lot }) => lot?.trim() || [])
          : [],
      ),
    ),
  );
  // The number is both id and label, so choosing a suggestion puts the same text in the field as
  // typing it would.
  return [...lots].sort(comparerFrancais).map((lot) => ({ id: lot, libelle: lot }));
});

interface Proprietes extends SuiteFenetre {
  /**
   * When absent, the first perishable article is preselected.
   */
  articleId?: string;
  lot?: string;
}

/** Takes a lot off sale on every till, then shows who bought from it. */
export function FenetreRappelerLot({ articleId, lot = "", onFermer, ouvrir }: Proprietes) {
  const articles = useStore(donneesLocales, (donnees) => perissables(donnees.articles));
  const mouvements = useStore(donneesLocales, (donnees) => donnees.mouvements);
  // The warning compares lots through `cleLot`, not letter by letter. It stays silent for the lot
  // the window was opened with, even if no movement mentions it, and for an empty field when no
  // lot was given, where the refusal already speaks.
  const formulaire = useFormulaire({
    depart: () => ({ articleId: articleId ?? articles[0]?._id ?? "", lot, motif: "" }),
    verifier: (rappel) => ({
      articleId: !rappel.articleId && traduire("Choisissez un article."),
      lot: !rappel.lot.trim() && traduire("Indiquez le numéro du lot."),
      motif: !rappel.motif.trim() && traduire("Indiquez le motif du rappel."),
    }),
    // With a digit wrong, the boxes to take back would go on being sold.
    avertir: (rappel) => ({
      lot:
        cleLot(rappel.lot) !== cleLot(lot) &&
        !lotsRecus(mouvements, rappel.articleId).some(({ id }) => cleLot(id) === cleLot(rappel.lot)) &&
        traduire("Aucun lot reçu de cet article ne porte ce numéro : vérifiez-le."),
    }),
    enregistrer: async (saisi, cle) => {
      // Looked up among the perishable articles only; an article outside that list is recalled
      // with an empty name.
      const nom = indexerParId(articles).get(saisi.articleId)?.nom ?? "";
      // What follows uses the recall returned by the writer, not the text typed, so the notice and
      // the buyers' window show the lot as it was recorded.
      const rappel = await rappelerLot(saisi, nom, auteurCourant(), `rappel_lot:${cle}`);
      notifier(traduire("Lot rappelé"), {
        detail: joindre(nom, traduire("lot {lot}", { lot: rappel.lot })),
      });
      // Called in place of `onFermer`: the recall ends on the list of people to warn, not on a
      // closed window.
      ouvrir({ genre: "acheteursLot", articleId: rappel.articleId, lot: rappel.lot });
    },
  });
  // Followed live so that the suggestions change with the article.
  const choisi = useValeurs(formulaire, (valeurs) => valeurs.articleId);
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      danger
      icone={ShieldAlert}
      titre={traduire("Rappeler un lot")}
      description={traduire("Le lot ne se vend plus ; ses acheteurs s’affichent ensuite.")}
      onFermer={onFermer}
      action={traduire("Rappeler ce lot")}
    >
      <ChampDe de={formulaire} nom="articleId" libelle={traduire("Article")}>
        {(champ) => <ChoixArticleStock {...champ} articles={articles} />}
      </ChampDe>
      <ChampDe de={formulaire} nom="lot" libelle={traduire("Numéro du lot")}>
        {(champ) => <SaisieProposee {...champ} propositions={lotsRecus(mouvements, choisi)} maxLength={40} />}
      </ChampDe>
      <ChampDe de={formulaire} nom="motif" libelle={traduire("Motif du rappel")}>
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={120}
            placeholder={traduire("Ex. : rappel du laboratoire, défaut de qualité")}
          />
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}
