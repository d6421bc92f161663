import { useMemo } from "react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { ilYA } from "@/core/settings/dates";
import { libelleIdentifiantFiscal } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import type { SuiviFournisseur } from "@/domain/purchasing/suiviFournisseurs";
import { type EtatsStock, stockCourant } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { FicheCoordonnees } from "@/ui/blocks/Coordonnees";
import { Indicateur } from "@/ui/blocks/Indicateur";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

interface ProprietesChiffres {
  suivi: SuiviFournisseur;
  maintenant: number;
}

export const ChiffresFournisseur = ({ suivi, maintenant }: ProprietesChiffres) => (
  <div className="grid grid-cols-2 gap-2">
    <Indicateur
      accent={suivi.retard}
      libelle={traduire("Bons en cours")}
      valeur={suivi.enCours.length}
      detail={
        suivi.retard
          ? traduire("Livraison en retard")
          : traduirePluriel(suivi.bons.length, "{n} bon en tout", "{n} bons en tout")
      }
    />
    <Indicateur
      libelle={traduire("Dernière livraison")}
      valeur={suivi.livraison ? ilYA(suivi.livraison, maintenant) : "—"}
      detail={!suivi.livraison && traduire("Aucune livraison")}
    />
  </div>
);

export function CoordonneesFournisseur({ fournisseur }: Pick<SuiviFournisseur, "fournisseur">) {
  const { contact, telephone, email, adresse, niu, paiement, note } = fournisseur;
  return (
    <FicheCoordonnees
      coordonnees={[
        { libelle: traduire("Contact"), valeur: contact },
        { libelle: traduire("Téléphone"), valeur: formaterTelephone(telephone) },
        { libelle: traduire("E-mail"), valeur: email },
        { libelle: traduire("Adresse"), valeur: adresse },
        { libelle: libelleIdentifiantFiscal(), valeur: niu },
        { libelle: traduire("Comment le payer"), valeur: paiement },
      ]}
      vide={traduire("Coordonnées à compléter")}
      note={note}
    />
  );
}

const colonnesArticles = (etats: EtatsStock, couts: boolean): readonly Colonne<Article>[] => {
  const colonnes: Colonne<Article>[] = [
    { cle: "nom", titre: traduire("Article"), cellule: ({ nom }) => nom },
    {
      cle: "stock",
      titre: traduire("En stock"),
      cellule: ({ _id, unite }) => {
        const etat = etats.get(_id);
        return (
          etat && (
            <span className={etat.statut === "ok" ? undefined : "text-alerte"}>
              {quantiteAvecUnite(etat.quantite, unite)}
            </span>
          )
        );
      },
      droite: true,
      carte: "valeur",
    },
  ];
  if (couts)
    colonnes.push({
      cle: "prix",
      titre: traduire("Dernier prix"),
      montant: ({ _id }) => Math.round(etats.get(_id)?.cout ?? 0) || null,
    });
  return colonnes;
};

const cle = ({ _id }: Article) => _id;

interface ProprietesArticles {
  articles: readonly Article[];
  couts: boolean;
}

export function ArticlesFournis({ articles, couts }: ProprietesArticles) {
  const etats = useStore(donneesLocales, stockCourant);
  const colonnes = useMemo(() => colonnesArticles(etats, couts), [etats, couts]);
  return (
    <Tableau
      libelle={traduire("Articles")}
      colonnes={colonnes}
      lignes={articles}
      cle={cle}
      vide={
        <p className="p-4 text-petit text-encre-3">
          {traduire(
            "Choisissez ce fournisseur comme fournisseur habituel dans la fiche des articles : ses suggestions de commande se regroupent ici.",
          )}
        </p>
      }
    />
  );
}
