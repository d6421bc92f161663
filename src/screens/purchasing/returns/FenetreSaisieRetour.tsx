/*
 * Records goods going back to a supplier, with the credit obtained for them. One form object holds
 * the whole entry, and the sections for articles and credit both work on it through the De props.
 * Changing the lines also moves the proposed credit, as long as nobody has typed one. On submit,
 * verifierRetourFournisseur checks the entry and rendreAuFournisseur writes the stock movement;
 * both take the cle of the entry, which ties a second try to the first.
 */
import { Undo2 } from "lucide-react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { memoriser } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { avecNumero, LigneSortieStock } from "@/dialogs/purchasing/LigneSortieStock";
import { LignesArticles, type ProprietesLigne } from "@/dialogs/purchasing/LignesArticles";
import { SaisieFournisseur } from "@/dialogs/purchasing/SaisieFournisseur";
import {
  type ArticleRendu,
  articlesRendus,
  avoirPropose,
  type LigneRetour,
  type RetourSaisi,
  refusQuantite,
} from "@/domain/purchasing/retoursFournisseurs";
import { estConsigne } from "@/domain/stock/emballages";
import { stockCourant } from "@/domain/stock/niveaux";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { SuiteFenetre } from "../fenetres";
import { rendreAuFournisseur, verifierRetourFournisseur } from "./retourFournisseur";

/**
 * Each line gets a fresh key, so two lines of the same article stay distinct. The quantity starts
 * undefined and not 0, which keeps "nothing typed yet" apart from a typed number. The function
 * also serves LignesArticles for the lines it adds.
 */
const nouvelleLigne = (articleId = ""): LigneRetour => ({
  cle: nouvelId(),
  articleId,
  quantite: undefined,
  series: "",
});

/** Goods that a supplier takes back: they leave the stock, and the credit lowers what is owed. */
export function FenetreSaisieRetour({ fournisseur = "", onFermer }: SuiteFenetre & { fournisseur?: string }) {
  // Read before the form is created, because the starting value of the credit depends on it.
  const couts = voitCouts(useRole());
  const formulaire = useFormulaire<RetourSaisi>({
    // An undefined credit means that the proposal still applies, while 0 is a real answer: no
    // credit. People who may not see costs start at 0, so the proposal, which would reveal the
    // purchase cost, is never worked out for them.
    depart: () => ({
      fournisseur,
      lignes: [nouvelleLigne()],
      // What the goods cost is proposed to those who may know it.
      avoir: couts ? undefined : 0,
      motif: "",
    }),
    verifier: verifierRetourFournisseur,
    // The cle ends up in the id of the stock movement. A retry with the same cle therefore aims at
    // the same movement, and the goods do not leave the stock twice.
    enregistrer: async (saisi, cle) => {
      const retour = await rendreAuFournisseur(saisi, auteurCourant(), cle);
      // The credit is read from the saved movement and not from the entry, where it may still be
      // undefined. The double negation turns a credit of 0 into false, so joindre receives no
      // stray 0.
      notifier(traduire("Retour au fournisseur enregistré"), {
        detail: joindre(
          retour.fournisseur,
          !!retour.avoir && traduire("avoir {montant}", { montant: formaterMontant(retour.avoir) }),
        ),
      });
      // Comes last: if the write throws, the panel is not closed here and the entry is not lost
      // with it.
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="lg"
      icone={Undo2}
      titre={traduire("Retour au fournisseur")}
      description={traduire("La marchandise quitte le stock ; l’avoir accordé réduit ce qui lui est dû.")}
      onFermer={onFermer}
      action={traduire("Enregistrer le retour")}
    >
      <ChampDe de={formulaire} nom="fournisseur" libelle={traduire("Fournisseur")}>
        {(champ) => <SaisieFournisseur {...champ} />}
      </ChampDe>
      <ArticlesRendus de={formulaire} />
      <Avoir de={formulaire} />
      <ChampDe de={formulaire} nom="motif" libelle={traduire("Motif")}>
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={120}
            placeholder={traduire("Ex. : sacs déchirés, mauvaise référence")}
          />
        )}
      </ChampDe>
    </FenetreFormulaire>
  );
}

/**
 * Both sections receive the form itself rather than values, so each can subscribe to the part it
 * needs.
 */
interface De {
  de: Formulaire<RetourSaisi>;
}

/**
 * Shows a proposed credit until one is typed. The proposal is a default on the value, and such a
 * default applies to undefined only, so a typed 0 stays 0. It is recomputed from the lines at each
 * render and is not written into the form: for 5 bags bought at 4 500, the field shows 22 500
 * while the stored value is still undefined.
 */
function Avoir({ de }: De) {
  const stock = useStore(donneesLocales, stockCourant);
  // Subscribes to the lines, which belong to another field, so that the proposal follows each
  // change of article or quantity.
  const lignes = useValeurs(de, (retour) => retour.lignes);
  return (
    <ChampDe
      de={de}
      nom="avoir"
      libelle={traduire("Avoir accordé")}
      aide={traduire("L’avoir est proposé au coût d’achat ; 0 : échange sans avoir.")}
    >
      {({ valeur = avoirPropose(articlesRendus(lignes, stock)), onChange }) => (
        <SaisieSomme valeur={valeur} onChange={onChange} />
      )}
    </ChampDe>
  );
}

/**
 * Edits the lines and judges them article by article, since several lines can take from the same
 * stock.
 */
function ArticlesRendus({ de }: De) {
  const stock = useStore(donneesLocales, stockCourant);
  return (
    <ChampDe groupe de={de} nom="lignes" libelle={traduire("Articles rendus")}>
      {({ valeur: lignes, onChange }) => {
        // The result is looked up by articleId, so two lines of one article receive the same entry
        // and show the same refusal. A line whose article has no entry gets undefined.
        const rendus = articlesRendus(lignes, stock);
        return (
          <LignesArticles
            lignes={lignes}
            onChange={onChange}
            nouvelle={nouvelleLigne}
            avecNumero={avecNumero}
          >
            {(ligne) => <LigneRendue {...ligne} rendu={rendus.get(ligne.ligne.articleId)} />}
          </LignesArticles>
        );
      }}
    </ChampDe>
  );
}

/** Returnable packaging goes back with a delivery. */
const articlesARendre = memoriser((articles: readonly Article[]): readonly Article[] =>
  articles.filter((article) => article.actif && !estConsigne(article)),
);

/**
 * Adds the shared result to the usual line props. LigneRendue takes it out again before passing
 * the rest to LigneSortieStock.
 */
interface ProprietesLigneRendue extends ProprietesLigne<LigneRetour> {
  /** The article of the line, with its other lines. */
  rendu: ArticleRendu | undefined;
}

/**
 * Without a result for its article, the line has no quantity refusal to show, as refusQuantite is
 * not called.
 */
function LigneRendue({ rendu, ...ligne }: ProprietesLigneRendue) {
  // A filter makes a new array at each call, and useStore compares what its selector returns. The
  // selector relies on articlesARendre giving back the same array for the same articles; a fresh
  // one at each read would look like a change of state. Inactive articles are left out of the
  // choice here.
  const articles = useStore(donneesLocales, (donnees) => articlesARendre(donnees.articles));
  return (
    <LigneSortieStock
      {...ligne}
      articles={articles}
      libelleArticle={traduire("Article rendu")}
      libelleQuantite={traduire("Quantité rendue")}
      libelleNumeros={traduire("Numéros rendus")}
      numerosAttendus={traduire(
        "Numéros de série ou IMEI rendus (scannés ou saisis, séparés par des espaces)",
      )}
      refus={rendu && refusQuantite(rendu)}
    />
  );
}
