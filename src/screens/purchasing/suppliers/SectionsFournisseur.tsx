/*
 * Provides the sections of a supplier's sheet: a band of figures, the contact details and the
 * table of supplied articles. The first two only format the follow-up they are given. The article
 * table also subscribes to the local data for stock levels, which it joins to the articles by id.
 */
import { useMemo } from "react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { ilYA } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";
import { libelleIdentifiantFiscal } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone } from "@/core/settings/telephones";
import { achatsDepuis, type SuiviFournisseur } from "@/domain/purchasing/suiviFournisseurs";
import { type EtatsStock, stockCourant, vaManquer } from "@/domain/stock/niveaux";
import { quantiteEnStock } from "@/domain/stock/unites";
import { FicheCoordonnees } from "@/ui/blocks/Coordonnees";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

interface ProprietesChiffres {
  /**
   * Follow-up already derived by the caller; nothing here looks up the supplier again.
   */
  suivi: SuiviFournisseur;
  /**
   * Instant in milliseconds from which both the age of the last delivery and the 90-day window are
   * counted.
   */
  maintenant: number;
  couts: boolean;
}

export function ChiffresFournisseur({ suivi, maintenant, couts }: ProprietesChiffres) {
  const { bons, enCours, retard, receptions, compte } = suivi;
  // Takes the first reception as the latest, so the list must arrive newest first. With none, the
  // value is undefined and the indicator shows a dash with its own wording.
  const derniere = receptions[0]?.mouvement.creeLe;
  // The window is 90 times 24 hours back from the exact instant, not from midnight: from 31 March
  // at 14:00 UTC in a common year it starts on 31 December at 14:00 UTC. The bound is an ISO
  // string in UTC.
  const achats = achatsDepuis(receptions, new Date(maintenant - 90 * JOUR_MS).toISOString());
  return (
    <BandeauChiffres libelle={traduire("Chiffres du fournisseur")}>
      <Indicateur
        accent={retard}
        libelle={traduire("Bons en cours")}
        valeur={enCours.length}
        detail={
          retard ? traduire("En retard") : traduirePluriel(bons.length, "{n} bon en tout", "{n} bons en tout")
        }
      />
      <Indicateur
        libelle={traduire("Dernière livraison")}
        valeur={derniere ? ilYA(derniere, maintenant) : "—"}
        detail={!derniere && traduire("Aucune livraison")}
      />
      {couts && (
        <>
          <Indicateur
            libelle={traduire("Achats sur 90 jours")}
            valeur={formaterMontant(achats.valeur)}
            detail={traduirePluriel(achats.livraisons, "{n} livraison", "{n} livraisons")}
          />
          <Du compte={compte} />
        </>
      )}
    </BandeauChiffres>
  );
}

/**
 * The sign of the balance picks the label and the amount is shown without it: -2000 reads as an
 * advance of 2000, while 0 stays under the due label.
 */
function Du({ compte }: Pick<SuiviFournisseur, "compte">) {
  // A supplier without an account is shown like a settled one: nothing due and nothing late. An
  // overdue amount then takes precedence in the detail line, so with 20000 overdue out of 50000
  // the next due date is not shown.
  const { du = 0, enRetard = 0, prochaine } = compte ?? {};
  return (
    <Indicateur
      accent={enRetard > 0}
      libelle={du < 0 ? traduire("Avance") : traduire("Dû")}
      valeur={formaterMontant(Math.abs(du))}
      detail={
        enRetard > 0
          ? traduire("dont {montant} échu", { montant: formaterMontant(enRetard) })
          : prochaine
            ? traduire("Prochaine échéance : {date}", { date: dateCourte(prochaine) })
            : traduire("Rien en retard")
      }
    />
  );
}

/**
 * Blank fields are passed along as they are, with no filtering here; the message in vide is there
 * for a supplier whose details are still to be filled in. The tax label is a function call because
 * it depends on the settings.
 */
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

/**
 * Takes the stock states as an argument because the article rows do not carry them: each cell
 * finds its own by article id. The columns therefore have to be rebuilt whenever the states
 * change.
 */
const colonnesArticles = (etats: EtatsStock, couts: boolean): readonly Colonne<Article>[] => {
  const colonnes: Colonne<Article>[] = [
    { cle: "nom", titre: traduire("Article"), cellule: ({ nom }) => nom },
    {
      cle: "stock",
      titre: traduire("En stock"),
      // An article without a stock state leaves the cell blank instead of showing a zero. The
      // alert colour comes from vaManquer, not from a threshold set here.
      cellule: ({ _id }) => {
        const etat = etats.get(_id);
        return (
          etat && <span className={vaManquer(etat) ? "text-alerte" : undefined}>{quantiteEnStock(etat)}</span>
        );
      },
      droite: true,
      carte: "valeur",
    },
  ];
  // Left out of the table altogether, not merely blanked, when costs are not to be seen.
  if (couts)
    colonnes.push({
      cle: "prix",
      titre: traduire("Dernier prix"),
      // The cost is rounded first and a zero then becomes null: 1250.6 gives 1251, while 0.4, 0
      // and a missing state all give null, so no article appears to have a price of zero.
      montant: ({ _id }) => Math.round(etats.get(_id)?.cout ?? 0) || null,
    });
  return colonnes;
};

/**
 * Rows are identified by article id, since two articles may share a name.
 */
const cle = ({ _id }: Article) => _id;

interface ProprietesArticles {
  articles: readonly Article[];
  couts: boolean;
}

export function ArticlesFournis({ articles, couts }: ProprietesArticles) {
  // Subscribes through the selector, so a stock movement updates the quantities while the sheet is
  // open.
  const etats = useStore(donneesLocales, stockCourant);
  // Keeps the column array the same between renders as long as neither the states nor the right to
  // see costs has changed.
  const colonnes = useMemo(() => colonnesArticles(etats, couts), [etats, couts]);
  return (
    <Tableau
      libelle={traduire("Articles")}
      colonnes={colonnes}
      lignes={articles}
      cle={cle}
      vide={
        <TexteVide>
          {traduire(
            "Choisissez ce fournisseur comme fournisseur habituel dans la fiche des articles : ses suggestions de commande se regroupent ici.",
          )}
        </TexteVide>
      }
    />
  );
}
