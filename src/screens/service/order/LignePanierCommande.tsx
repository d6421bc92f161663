/*
 * Draws one article of the list to send, with its amount, options, mixers, promotion and note. Its
 * `rang` decides what can be done: with one, the line has quantity buttons and a note field;
 * without one, the article is on its way and the line is read-only. Changes go by that rank to
 * `changerQuantite` and `noterArticle`. The open note is shared through `noteDe` in
 * `etatCommande`, so opening one closes another.
 */
import { MessageSquarePlus, MessageSquareText, Minus, Plus, Trash2 } from "lucide-react";
import { memo } from "react";
import { useStore } from "zustand";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Collections } from "@/core/data/documents/collections";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { VignetteLigne } from "@/dialogs/articles/VignetteArticle";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { Saisie } from "@/ui/forms/Saisie";
import { iconeStation } from "@/ui/theme/NomStation";
import { etatCommande } from "./etatCommande";
import { changerQuantite, noterArticle } from "./panierCommande";
import { TextePromotion } from "./TextePromotion";

interface Proprietes {
  article: ArticleCommande;
  /** Its place in the list; none while it is being sent. */
  rang?: number;
}

/** Products served with an article, and the bottle that a mixer given later goes with. */
function accompagnement({ lignes }: Collections, article: ArticleCommande): string {
  const { servis = [], rattacheA } = article;
  // The link to a bottle comes first: such an article shows the bottle it goes with and not its
  // own served products. If that line is not in the local data, the name is left blank.
  if (rattacheA)
    return traduire("Compris avec {bouteille}", {
      bouteille: indexerParId(lignes).get(rattacheA)?.nom ?? "",
    });
  // Other served products are left out, and a missing quantity counts as one. Two mixers with
  // quantities 2 and none give a text such as "2 Tonic, 1 Soda"; without mixers the text is empty
  // and its paragraph is not drawn.
  return servis
    .filter(({ diluant }) => diluant)
    .map(({ qte = 1, nom }) => `${texteDecimal(qte)} ${nom}`)
    .join(", ");
}

/** An article still to be sent. */
export const LignePanierCommande = memo(function LignePanierCommande({ article, rang }: Proprietes) {
  const { nom, station, promotion, options, note } = article;
  const { ajoutes, nom: nomStation } = useStationsCourantes();
  // Read without a subscription: a change in the local data does not redraw the line by itself.
  const donnees = donneesLocales.getState();
  // The test on `rang` is needed because `noteDe` is undefined when no note is open, and so is the
  // rank of an article being sent. Comparing the two alone would open a note field on such lines.
  const noteOuverte = useStore(etatCommande, ({ noteDe }) => rang !== undefined && noteDe === rang);
  const Station = iconeStation(station, ajoutes);
  const avec = accompagnement(donnees, article);
  const choix = texteOptions(options);
  return (
    <li className="border-t border-trait py-3">
      <div className="flex gap-3">
        <VignetteLigne ligne={article} />
        <div className="min-w-0 flex-1">
          <div className="flex items-start justify-between gap-3">
            <p className="text-petit leading-4.5 font-medium wrap-anywhere">
              <span title={nomStation(station)} className="mr-1.5 inline-block align-[-2px] text-encre-3">
                <Station className="size-3.5" />
              </span>
              {nom}
            </p>
            <p className="shrink-0 text-sm leading-4.5 font-semibold">
              <Montant valeur={montantLigne(article)} />
            </p>
          </div>
          {choix && <p className="text-xs leading-4.5 text-encre-3">{choix}</p>}
          {avec && <p className="text-xs leading-4.5 text-encre-3">{avec}</p>}
          <TextePromotion promotion={promotion} />
          {note && !noteOuverte && <p className="text-xs leading-4.5 text-encre-2 italic">{note}</p>}
          {rang === undefined ? (
            <p className="chiffres text-xs leading-4.5 text-encre-3">× {texteDecimal(article.qte)}</p>
          ) : (
            <Commandes article={article} rang={rang} noteOuverte={noteOuverte} />
          )}
        </div>
      </div>
      {noteOuverte && rang !== undefined && (
        <Saisie
          autoFocus
          maxLength={120}
          aria-label={traduire("Note pour la préparation (facultatif)")}
          placeholder={traduire("Ex. : sans glaçons, bien cuit, sans piment")}
          value={note ?? ""}
          onChange={({ target }) => noterArticle(rang, target.value)}
          onKeyDown={({ key }) => {
            // Enter just closes the field. There is nothing left to save, since each change of the
            // text has already gone to `noterArticle`.
            if (key === "Enter") etatCommande.setState({ noteDe: undefined });
          }}
          className="mt-2.5"
        />
      )}
    </li>
  );
});

/**
 * `Required` makes the rank compulsory here, so the buttons have a place in the list to act on.
 * The parent draws this part after checking that there is one.
 */
function Commandes({
  article: { nom, qte, note },
  rang,
  noteOuverte,
}: Required<Proprietes> & { noteOuverte: boolean }) {
  // From one downwards, the minus button becomes a bin with the label for removal, though the call
  // is the same change of -1. A quantity of 2 or 1.5 shows the minus; 1 or 0.5 shows the bin.
  const dernier = qte <= 1;
  // The note button works as a switch: it writes this rank to `noteDe`, or clears it if this note
  // was open. Its icon, label and colour depend on whether there is a text, not on whether the
  // field is open.
  return (
    <div className="mt-1.5 flex items-center justify-between gap-3">
      <div className="flex h-10 items-stretch overflow-hidden rounded-lg border border-trait-fort/70 sombre:border-trait">
        <BoutonIcone
          icone={dernier ? Trash2 : Minus}
          libelle={dernier ? traduire("Retirer {nom}", { nom }) : traduire("Diminuer la quantité")}
          onClick={() => changerQuantite(rang, -1)}
          className="h-full rounded-none -outline-offset-2"
        />
        <output className="chiffres grid min-w-9 place-items-center px-1 text-sm font-semibold">
          {texteDecimal(qte)}
        </output>
        <BoutonIcone
          icone={Plus}
          libelle={traduire("Augmenter la quantité")}
          onClick={() => changerQuantite(rang, 1)}
          className="h-full rounded-none -outline-offset-2"
        />
      </div>
      <BoutonIcone
        icone={note ? MessageSquareText : MessageSquarePlus}
        libelle={note ? traduire("Modifier la note") : traduire("Ajouter une note")}
        aria-expanded={noteOuverte}
        onClick={() => etatCommande.setState({ noteDe: noteOuverte ? undefined : rang })}
        className={note ? "text-laiton" : undefined}
      />
    </div>
  );
}
