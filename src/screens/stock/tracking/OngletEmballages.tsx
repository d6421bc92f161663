/*
 * Lists packaging that carries a deposit, with stock, movements since the last count and, for
 * roles allowed to see costs, its value. The rows come from emballagesConsignes on the local
 * store, and both the indicators and the table are computed from that same list. Creating,
 * returning empties and opening an article's sheet are all handed to ouvrir, each button being
 * shown according to the user's role. With no packaging at all, an explanation replaces the whole
 * page.
 */
import { Package2, PackageOpen, Plus, Undo2 } from "lucide-react";
import { useMemo } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { emballagesConsignes } from "@/domain/stock/emballages";
import type { EtatStockArticle } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { boissonsDe } from "../article/LiensArticle";
import type { ProprietesOnglet } from "../proprietesOnglet";

const cle = ({ article }: EtatStockArticle) => article._id;
/**
 * Keeps a negative stock from reducing the others in a total: quantities of 12 and -3 count as 12,
 * not 9. The table does not use this and shows the negative figure in red.
 */
const enMain = ({ quantite }: EtatStockArticle) => Math.max(0, quantite);

/** Bottles and crates on which a deposit is paid. */
export function OngletEmballages({ ouvrir }: ProprietesOnglet) {
  const role = useRole();
  // The selector's result is compared by reference, so emballagesConsignes must hand back the same
  // array as long as the data has not changed.
  const emballages = useStore(donneesLocales, emballagesConsignes);
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  // Controls both the value indicator and the value column, so the total can't reveal what the
  // column hides. The deposit per unit stays visible to every role that reaches this tab.
  const couts = voitCouts(role);
  // The columns depend on the articles, used to name the linked drinks, and on the cost
  // permission, which adds or removes the last column. Both must stay in the dependency list or
  // the table would keep outdated cells.
  const colonnes = useMemo(
    (): readonly Colonne<EtatStockArticle>[] => [
      {
        cle: "emballage",
        titre: traduire("Emballage"),
        // With no linked drink the joined names form an empty text, which is falsy, so the "Lié à
        // aucune boisson" wording takes over.
        cellule: ({ article }) => (
          <>
            {article.nom}
            <span className="block text-xs font-normal text-encre-3">
              {boissonsDe(article, articles)
                .map(({ nom }) => nom)
                .join(", ") || traduire("Lié à aucune boisson")}
            </span>
          </>
        ),
      },
      {
        cle: "stock",
        titre: traduire("En stock"),
        // A quantity below zero is displayed as it is, in the danger colour, so that the
        // discrepancy remains visible.
        cellule: ({ quantite, article }) => (
          <span className={quantite < 0 ? "text-danger" : undefined}>
            {quantiteAvecUnite(quantite, article.unite)}
          </span>
        ),
        droite: true,
        largeur: 9,
        carte: "valeur",
      },
      {
        cle: "mouvements",
        titre: traduire("Depuis le dernier comptage"),
        cellule: mouvementsEmballage,
        carte: "sousTitre",
      },
      { cle: "consigne", titre: traduire("Consigne¦unité"), montant: ({ cout }) => cout, largeur: 7 },
      ...(couts
        ? [{ cle: "valeur", titre: traduire("Valeur"), montant: valeurDe, largeur: 8 } as const]
        : []),
    ],
    [articles, couts],
  );
  // Creating packaging asks for the "admin" right, while returning empties further down asks for
  // "stock.mouvement", so a user may see one button without the other.
  const cree = aDroit(role, "admin");
  const creer = () => ouvrir({ genre: "nouvelEmballage" });

  // This return must stay after the hooks above, so that going from an empty list to a filled one
  // does not change how many hooks run.
  if (!emballages.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={PackageOpen}
          titre={traduire("Aucun emballage consigné")}
          description={traduire(
            "Créez vos bouteilles et casiers consignés, puis liez-les aux boissons : chaque bouteille vendue laisse un vide, la réception propose l’échange avec le fournisseur, et la caisse encaisse ou rembourse la consigne des clients.",
          )}
          action={
            cree && (
              <Bouton variante="principal" icone={Plus} onClick={creer}>
                {traduire("Nouvel emballage consigné")}
              </Bouton>
            )
          }
        />
      </CadreCarte>
    );

  // Compares the unit exactly. Packaging counted in a unit other than "bouteille" or "casier"
  // enters neither quantity indicator, but still has its row and its share of the deposit value.
  const deUnite = (unite: string) => emballages.filter(({ article }) => article.unite === unite);
  return (
    <>
      <BandeauChiffres libelle={traduire("Emballages")} className="max-sm:order-last">
        {couts && (
          <Indicateur
            accent
            libelle={traduire("Valeur des consignes")}
            valeur={formaterMontant(sommeDe(emballages, valeurDe))}
            detail={traduire("Emballages en stock × consigne")}
          />
        )}
        <Indicateur
          libelle={traduire("Bouteilles vides")}
          valeur={formaterNombre(sommeDe(deUnite("bouteille"), enMain))}
          detail={traduire("En attente de retour")}
        />
        <Indicateur
          libelle={traduire("Casiers")}
          valeur={formaterNombre(sommeDe(deUnite("casier"), enMain))}
          detail={traduire("Pleins ou vides")}
        />
      </BandeauChiffres>
      <FinDeLigne>
        {cree && (
          <Bouton icone={Plus} onClick={creer}>
            {traduire("Nouvel emballage")}
          </Bouton>
        )}
        {aDroit(role, "stock.mouvement") && (
          <Bouton variante="principal" icone={Undo2} onClick={() => ouvrir({ genre: "vides" })}>
            {traduire("Rendre des vides")}
          </Bouton>
        )}
      </FinDeLigne>
      <CadreCarte className="min-w-0 overflow-clip">
        <EnteteCarte
          icone={Package2}
          titre={traduire("Emballages")}
          repete
          aide={traduire("Chaque bouteille vendue laisse un vide ; la réception et la caisse font le reste.")}
        />
        <Tableau
          libelle={traduire("Emballages")}
          colonnes={colonnes}
          lignes={emballages}
          cle={cle}
          onOuvrir={({ article }) => ouvrir({ genre: "fiche", articleId: article._id })}
          vide={null}
        />
      </CadreCarte>
    </>
  );
}

/**
 * Shared by the value column and the total above it, so the two read the same figure. Being
 * declared below the component is fine because it is read only at render time, once the module has
 * been evaluated.
 */
const valeurDe = ({ valeur }: EtatStockArticle) => valeur;

/**
 * Passes one text per kind of movement to joindre, and false for a kind that is zero. With vides
 * 24, entrees 0, sorties 12 and pertes 1, it supplies "+24 des ventes", "−12 rendus ou emportés"
 * and "−1 cassés". The signs are part of the wording: the fields themselves are tested as positive
 * numbers.
 */
const mouvementsEmballage = ({ vides, entrees, sorties, pertes }: EtatStockArticle): string =>
  joindre(
    vides > 0 && traduire("+{n} des ventes", { n: formaterNombre(vides) }),
    entrees > 0 && traduire("+{n} reçus ou repris", { n: formaterNombre(entrees) }),
    sorties > 0 && traduire("−{n} rendus ou emportés", { n: formaterNombre(sorties) }),
    pertes > 0 && traduire("−{n} cassés", { n: formaterNombre(pertes) }),
  );
