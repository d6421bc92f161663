/*
 * Shows the promotions on one card, the loyalty card below it, and a single entry window for
 * creating or editing a promotion. The tab reads the lists, the settings and the clock, works out
 * each promotion's state at that moment, and hands it to the row, which turns it into a badge, a
 * colour and the text given to LigneOffre. Whether the window is open is held in the tab;
 * switching and deleting go from the row to the catalogue writers.
 */
import { BadgePercent, Plus } from "lucide-react";
import { useState } from "react";
import type { Categorie, Promotion } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { compterArticles } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { cheminCategorie } from "@/domain/catalogue/categories";
import { ETATS_PROMOTION, etatPromotion, libelleJours, libelleRemisePromo } from "@/domain/offers/promotions";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { activerPromotionGestion, supprimerPromotionGestion } from "@/writers/catalogue/gestionCatalogue";
import { CarteFidelite } from "./CarteFidelite";
import { FenetreSaisiePromotion } from "./FenetreSaisiePromotion";
import { LigneOffre } from "./LigneOffre";

/**
 * Both lists empty means the promotion covers everything, so that case is tested first; otherwise
 * the result would be an empty text. Categories are spelled out by path while products are merely
 * counted: two categories and three products give three parts, the two paths and then the count of
 * 3.
 */
function textePortee({ categories, produits }: Promotion, toutes: readonly Categorie[]): string {
  if (!categories.length && !produits.length) return traduire("Tous les articles");
  // A category whose path comes out empty shows as "?" rather than leaving a hole between commas.
  return [
    ...categories.map((id) => cheminCategorie(toutes, id) || "?"),
    ...(produits.length ? [compterArticles(produits.length)] : []),
  ].join(", ");
}

/**
 * Either end may be missing. With both, the text gives a range; with one, just the start or the
 * end; with neither, the last line returns undefined and the row has no dates to show.
 */
function texteDates({ du, au }: Promotion): string | undefined {
  if (du && au) return traduire("du {du} au {au}", { du: dateCourte(du), au: dateCourte(au) });
  if (du) return traduire("à partir du {du}", { du: dateCourte(du) });
  return au && traduire("jusqu’au {au}", { au: dateCourte(au) });
}

/** What lowers prices by itself, and the loyalty programme. */
export function OngletPromotions({ demarrer }: { demarrer?: string }) {
  const { promotions, categories } = useListes();
  const { fuseau, modules } = useReglagesCourants();
  const restauration = modules.includes("restauration");
  // One instant serves all the rows, so their states are judged at the same moment and in the same
  // time zone.
  const instant = useMaintenant(60_000);
  // undefined is closed, {} is a new promotion, { promotion } edits that one. demarrer only sets
  // the first state, so changing it later opens nothing.
  const [ouverte, setOuverte] = useState<{ promotion?: Promotion } | undefined>(
    demarrer === "promotion" ? {} : undefined,
  );
  return (
    <div className="flex flex-col gap-4">
      <CadreCarte>
        <EnteteCarte
          titre={restauration ? traduire("Promotions et happy hour") : traduire("Promotions")}
          aide={traduire(
            "Le prix réduit s’applique tout seul à la prise de commande, aux jours et heures choisis.",
          )}
          actions={
            <Bouton variante="principal" icone={Plus} onClick={() => setOuverte({})}>
              {traduire("Nouvelle promotion")}
            </Bouton>
          }
        />
        {promotions.length ? (
          <ul className="divide-y divide-trait">
            {promotions.map((promotion) => (
              <LignePromotion
                key={promotion._id}
                promotion={promotion}
                etat={etatPromotion(promotion, instant, fuseau)}
                categories={categories}
                onModifier={() => setOuverte({ promotion })}
              />
            ))}
          </ul>
        ) : (
          <EtatVide
            icone={BadgePercent}
            titre={traduire("Aucune promotion")}
            description={
              restauration
                ? traduire("Exemple : −20 % du lundi au vendredi, de 17 h à 19 h.")
                : traduire("Exemple : −20 % sur une catégorie pendant une semaine.")
            }
          />
        )}
      </CadreCarte>
      <CarteFidelite />
      {ouverte && <FenetreSaisiePromotion {...ouverte} onFermer={() => setOuverte(undefined)} />}
    </div>
  );
}

interface ProprietesLigne {
  promotion: Promotion;
  /**
   * Tied to the function's return type, so a state added there must also find its entry in
   * ETATS_PROMOTION, which is indexed with it.
   */
  etat: ReturnType<typeof etatPromotion>;
  categories: readonly Categorie[];
  onModifier: () => void;
}

function LignePromotion({ promotion, etat, categories, onModifier }: ProprietesLigne) {
  // Hours appear only when both debut and fin are set; otherwise the row says all day. Only the
  // state "cours" colours the tile and puts the dot on the badge.
  const { _id, nom, actif, remise, jours, debut, fin } = promotion;
  const { libelle, ton } = ETATS_PROMOTION[etat];
  return (
    <LigneOffre
      icone={BadgePercent}
      nom={nom}
      actif={actif}
      enCours={etat === "cours"}
      pastilles={
        <>
          <Pastille>{libelleRemisePromo(remise, montantDansPhrase)}</Pastille>
          <Pastille ton={ton} point={etat === "cours"}>
            {libelle}
          </Pastille>
        </>
      }
      detail={joindre(
        libelleJours(jours),
        debut && fin ? `${debut} – ${fin}` : traduire("Toute la journée"),
        textePortee(promotion, categories),
        texteDates(promotion),
      )}
      libelleInterrupteur={traduire("{nom} active", { nom })}
      basculee={(active) => (active ? traduire("Promotion activée") : traduire("Promotion suspendue"))}
      basculer={(active) => activerPromotionGestion(promotion, active, auteurCourant())}
      onModifier={onModifier}
      suppression={{
        reste: traduire("Les ventes déjà faites gardent leur prix réduit et le nom de la promotion."),
        conseil: traduire("Pour l’arrêter seulement un temps, suspendez-la plutôt."),
        faite: traduire("Promotion supprimée"),
        supprimer: () => supprimerPromotionGestion(_id, auteurCourant()),
      }}
    />
  );
}
