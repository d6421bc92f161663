/*
 * Drives the window that adds stock, removes it or records a count for one article. The properties
 * give the starting values, the form holds what is typed, and the chosen article and kind decide
 * which fields and which footer are drawn. Typing and scanning both change that one form, from
 * which the preview reads. On saving, the level is read first, the adjustment is then recorded,
 * and a message is built from the two before the window closes. Entries of articles with serie are
 * sent to the reception window instead.
 */
import { PackagePlus, SlidersHorizontal } from "lucide-react";
import { useRef } from "react";
import { flushSync } from "react-dom";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { PartLot } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { texteJour } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { SaisieQuantiteStock } from "@/dialogs/articles/SaisieQuantiteStock";
import { VignetteArticle } from "@/dialogs/articles/VignetteArticle";
import { produitUnitaireDeArticle } from "@/domain/stock/marges";
import { type EtatStockArticle, stockCourant } from "@/domain/stock/niveaux";
import { MOTIFS_PERTE, quantiteAvecUnite } from "@/domain/stock/unites";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { SuiteFenetre } from "../fenetres";
import { quantiteSignee } from "../log/journalStock";
import { ApercuAjustement } from "./ApercuAjustement";
import {
  type Ajustement,
  enregistrerAjustement,
  type GenreAjustement,
  typesPermis,
  variation,
  verifierAjustement,
} from "./ajustement";
import {
  ChampArticle,
  ChampMotif,
  ChampNumerosSortis,
  ChampsEntree,
  lireCodeAjustement,
} from "./ChampsAjustement";
import { compterArticle, niveauArticle } from "./compterArticle";

/**
 * Builds the message from the entry and the state as it was before recording. With 10 in stock and
 * 4 added it announces 14, so passing a state read afterwards would count the 4 twice.
 */
function reussite(saisie: Ajustement, { article, quantite: niveau }: EtatStockArticle) {
  const { genre, quantite = 0, motif } = saisie;
  const bouge = traduire("{quantite} de {article}", {
    quantite: quantiteAvecUnite(quantite, article.unite),
    article: article.nom,
  });
  // Used by the count alone: the signed gap between what was counted and the computed level, where
  // 0 reads as conforming.
  const ecart = variation(saisie);
  if (genre === "entree") {
    const reste = quantiteAvecUnite(niveau + quantite, article.unite);
    const detail = joindre(bouge, traduire("en stock : {quantite}", { quantite: reste }));
    return { titre: traduire("Stock ajouté"), detail };
  }
  if (genre === "sortie")
    return { titre: traduire("Stock retiré"), detail: joindre(bouge, MOTIFS_PERTE[motif]) };
  return {
    titre: traduire("Comptage enregistré"),
    detail: joindre(
      article.nom,
      ecart
        ? traduire("écart {ecart}", { ecart: quantiteSignee(ecart) })
        : traduire("conforme au stock calculé"),
    ),
  };
}

/**
 * Either part may be missing; joindre is then handed an empty value in its place.
 */
const texteLot = ({ lot, peremption }: PartLot) =>
  joindre(lot && traduire("lot {lot}", { lot }), peremption && texteJour(peremption));

/**
 * An articleId ties the window to that article: the choice of article disappears and codes of
 * other articles are ignored. With duLot the choice of kind disappears as well, so mode settles
 * it.
 */
interface Proprietes
  extends SuiteFenetre,
    Partial<Pick<Ajustement, "articleId" | "motif" | "quantite" | "duLot">> {
  mode?: GenreAjustement;
}

/** Changes the level of one article outside sales and deliveries. */
export function FenetreAjustement({
  articleId = "",
  mode = "entree",
  motif = "casse",
  quantite,
  duLot,
  onFermer,
  ouvrir,
}: Proprietes) {
  // The role limits the kinds offered here and decides further down whether costs appear.
  const role = useRole();
  const etats = useStore(donneesLocales, stockCourant);
  const types = typesPermis(role);
  // The form opens on the requested kind if the role allows it, else on the first allowed one, and
  // on the requested one again if the list is empty. Since compte and cout come from the same
  // articleId and quantity as the fields, a prefilled window starts out consistent.
  const formulaire = useFormulaire<Ajustement>({
    depart: () => ({
      genre: (types.find(({ id }) => id === mode) ?? types[0])?.id ?? mode,
      articleId,
      quantite,
      compte: compterArticle(articleId, quantite),
      cout: niveauArticle(articleId)?.cout,
      fournisseur: "",
      peremption: "",
      lot: "",
      motif,
      duLot,
      series: "",
      note: "",
    }),
    verifier: verifierAjustement,
    enregistrer: async (saisie, cle) => {
      // Read before the write, because afterwards the level could already include this adjustment.
      const avant = niveauArticle(saisie.articleId);
      // If this rejects, the lines below do not run: no success is announced and the window stays
      // open with what was typed.
      await enregistrerAjustement(saisie, cle);
      // Without a known level there is nothing to base the message on; the window still closes.
      if (avant) {
        const { titre, detail } = reussite(saisie, avant);
        notifier(titre, { detail });
      }
      onFermer();
    },
  });
  const choisi = useValeurs(formulaire, (valeurs) => valeurs.articleId);
  const genre = useValeurs(formulaire, (valeurs) => valeurs.genre);
  const type = types.find(({ id }) => id === genre);
  // Undefined when no state exists for the chosen id, for instance before an article is picked;
  // the uses below allow for it.
  const etat = etats.get(choisi);
  // One quantity cannot say which devices came in. For such an entry the fields give way to a
  // notice, and the save button to one that opens the reception for the chosen article. Exits and
  // counts of the same article keep the ordinary form.
  const parNumeros = genre === "entree" && !!etat?.article.serie;
  // A hidden marker inside the window: its parent is where the quantity field is looked for, which
  // keeps the search out of the rest of the page.
  const zone = useRef<HTMLSpanElement>(null);
  useCodesLus((code) => {
    // flushSync makes React draw the change at once. Without it the lookup below could run against
    // the fields of the previous article. The articleId of the properties, not the chosen one, is
    // passed as the tie.
    flushSync(() => lireCodeAjustement(formulaire, code, articleId));
    // Its quantity is what one types next.
    const champ = zone.current?.parentElement?.querySelector<HTMLInputElement>('[inputmode="decimal"]');
    // Selecting the content lets the next digits replace it. The field may be absent, as when the
    // notice about numbers stands in its place, hence the optional calls.
    champ?.focus();
    champ?.select();
  }, zone);

  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={SlidersHorizontal}
      titre={traduire("Ajuster le stock")}
      description={
        articleId
          ? joindre(etat?.article.nom, duLot ? texteLot(duLot) : etat?.article.famille)
          : traduire("Entrée, sortie ou comptage d’un article.")
      }
      vignette={articleId && etat ? <Vignette etat={etat} /> : undefined}
      danger={genre === "sortie"}
      onFermer={onFermer}
      pied={
        parNumeros ? (
          <Bouton
            variante="principal"
            icone={PackagePlus}
            onClick={() => ouvrir({ genre: "reception", articleId: choisi })}
          >
            {traduire("Ouvrir la réception")}
          </Bouton>
        ) : (
          <PiedFormulaire de={formulaire} icone={type?.icone} onAnnuler={onFermer}>
            {type?.action}
          </PiedFormulaire>
        )
      }
    >
      <span ref={zone} hidden />
      <CadreFormulaire de={formulaire}>
        {types.length > 1 && !duLot && (
          <GroupeChoix
            libelle={traduire("Type d’ajustement")}
            options={types.map(({ id, libelle, detail, icone }) => ({ id, libelle, detail, icone }))}
            valeur={genre}
            onChoisir={(id) => formulaire.changer({ genre: id })}
            className="sm:grid-cols-3"
          />
        )}
        {!articleId && <ChampArticle de={formulaire} />}
        {parNumeros ? (
          <Encart>
            {traduire(
              "Chaque appareil entre avec son numéro (IMEI ou série) : saisissez-les dans la réception.",
            )}
          </Encart>
        ) : (
          <>
            <ChampDe de={formulaire} nom="quantite" libelle={type?.quantite}>
              {({ valeur }) => (
                <SaisieQuantiteStock
                  article={etat?.article}
                  aria-label={type?.quantite ?? traduire("Quantité")}
                  valeur={valeur}
                  onChange={(tapee) =>
                    formulaire.changer({ quantite: tapee, compte: compterArticle(choisi, tapee) })
                  }
                  autoFocus={!!articleId}
                />
              )}
            </ChampDe>
            {etat && <ApercuAjustement de={formulaire} etat={etat} couts={voitCouts(role)} />}
            {genre === "entree" && <ChampsEntree de={formulaire} etat={etat} couts={voitCouts(role)} />}
            {genre === "sortie" && etat?.article.serie && <ChampNumerosSortis de={formulaire} />}
            {genre === "sortie" && <ChampMotif de={formulaire} />}
            <ChampDe
              de={formulaire}
              nom="note"
              libelle={genre === "sortie" ? traduire("Précision") : traduire("Note")}
              aide={traduire("Facultatif : circonstances, référence du bon…")}
            >
              {(champ) => <SaisieTexte {...champ} maxLength={200} />}
            </ChampDe>
          </>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * The article carries no photo of its own here: it is taken from the product that
 * produitUnitaireDeArticle finds, and stays undefined if there is none.
 */
function Vignette({ etat: { article } }: { etat: EtatStockArticle }) {
  const produits = useStore(donneesLocales, (donnees) => donnees.produits);
  return (
    <VignetteArticle
      nom={article.nom}
      photo={produitUnitaireDeArticle(article._id, produits)?.photo}
      teinteDe={article.famille}
    />
  );
}
