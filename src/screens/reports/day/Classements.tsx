/*
 * Shows three rankings of the day's sales: by product, by category and by person. Each one turns
 * its own data into the common Rang shape and leaves the drawing to Classement, which handles the
 * card, the empty state and the bars. Nothing is sorted here: the lists must arrive with the
 * highest total first. The product ranking also offers an export.
 */
import { Download, Layers, Trophy, Users } from "lucide-react";
import type { ReactNode } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { indexerParId, sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { texteQuantiteArticle } from "@/domain/catalogue/articleCompte";
import type { CategorieVendue, ProduitVendu, ResumeJournee } from "@/domain/reports/resumeJournee";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { BarreProportion } from "@/ui/charts/Repartitions";
import type { Icone } from "@/ui/theme/classes";
import { exporterVentes } from "./exports";

/**
 * What a row needs, whatever is being ranked.
 */
interface Rang {
  /**
   * Serves as the React key, so it must be unique within a ranking.
   */
  cle: string;
  avant?: ReactNode;
  nom: string;
  /** Beside the amount: a quantity, a share. */
  note: string;
  /**
   * Printed as the amount and also used for the length of the bar.
   */
  total: number;
  detail?: ReactNode;
}

interface Proprietes {
  icone: Icone;
  titre: string;
  sousTitre: string;
  /**
   * Shown only when there are rows, so an empty day offers no export.
   */
  actions?: ReactNode;
  /** The highest first. */
  rangs: readonly Rang[];
}

function Classement({ icone, titre, sousTitre, actions, rangs }: Proprietes) {
  // The first row sets the scale, which is why the order matters: a later, larger total would give
  // a part above 1. The floor of 1 avoids dividing by zero when the list is empty or its first
  // total is 0.
  const premier = Math.max(1, rangs[0]?.total ?? 0);
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte icone={icone} titre={titre} sousTitre={sousTitre} actions={rangs.length > 0 && actions} />
      {rangs.length === 0 ? (
        <EtatVide icone={icone} titre={traduire("Aucune vente ce jour")} />
      ) : (
        <ol className="flex flex-col gap-3.5 p-4">
          {rangs.map(({ cle, avant, nom, note, total, detail }) => (
            <li key={cle} className="flex items-start gap-3">
              {avant}
              <div className="min-w-0 flex-1">
                <p className="flex items-baseline gap-3 text-sm">
                  <span className="min-w-0 flex-1 font-medium wrap-anywhere">{nom}</span>
                  <span className="chiffres text-petit whitespace-nowrap text-encre-3">{note}</span>
                  <Montant valeur={total} className="min-w-20 text-right font-semibold" />
                </p>
                <BarreProportion part={total / premier} className="mt-1.5" />
                {detail}
              </div>
            </li>
          ))}
        </ol>
      )}
    </CadreCarte>
  );
}

/** Share of a whole, in whole percents. */
const part = (total: number, somme: number) =>
  traduire("{n} %", { n: Math.round((total / Math.max(1, somme)) * 100) });

/**
 * Limits the rows on screen only; the export receives the whole of produits.
 */
const AFFICHES = 10;

/**
 * The fields left after cle, nom and total are passed together to texteQuantiteArticle, which
 * writes the quantity. The number in front of each name is its position in the list, so equal
 * totals still get different ranks.
 */
export const MeilleuresVentes = ({ jour, produits }: { jour: string; produits: readonly ProduitVendu[] }) => (
  <Classement
    icone={Trophy}
    titre={traduire("Meilleures ventes")}
    sousTitre={traduire("Classées par montant")}
    actions={
      <Bouton icone={Download} onClick={() => exporterVentes(jour, produits)}>
        {traduire("Ventes")}
      </Bouton>
    }
    rangs={produits.slice(0, AFFICHES).map(({ cle, nom, total, ...quantite }, i) => ({
      cle,
      avant: <span className="chiffres w-5 text-right text-petit leading-5 text-encre-3">{i + 1}</span>,
      nom,
      note: `× ${texteQuantiteArticle(quantite)}`,
      total,
    }))}
  />
);

export function VentesParCategorie({ categories }: { categories: readonly CategorieVendue[] }) {
  // Adds the top-level categories only; the lines of detail are not counted again. The percentage
  // is of this sum, while the bar is relative to the first row: 40 000 and 10 000 read 80 % and 20
  // %, with bars at 1 and 0.25.
  const somme = sommeChamp(categories, "total");
  return (
    <Classement
      icone={Layers}
      titre={traduire("Ventes par catégorie")}
      sousTitre={traduire("Chaque catégorie avec ses sous-catégories, hors annulations")}
      rangs={categories.map(({ id, nom, total, detail }) => ({
        cle: id,
        nom,
        note: part(total, somme),
        total,
        detail: detail.length > 0 && (
          <ul className="mt-1.5 text-petit text-encre-2">
            {detail.map((fille) => (
              <li key={fille.id} className="flex justify-between gap-3 py-0.5">
                <span className="min-w-0 wrap-anywhere">{fille.nom}</span>
                <Montant valeur={fille.total} />
              </li>
            ))}
          </ul>
        ),
      }))}
    />
  );
}

export function VentesParServeur({ vendeurs }: Pick<ResumeJournee, "vendeurs">) {
  const { utilisateurs } = useListes();
  // Each share is rounded on its own, so they may not add up to 100: three equal sellers show 33 %
  // each.
  const somme = sommeChamp(vendeurs, "total");
  return (
    <Classement
      icone={Users}
      titre={traduire("Ventes par personne")}
      sousTitre={traduire("Hors annulations")}
      rangs={vendeurs.map(({ id, total }) => {
        // The defaults cover an id that matches no user, and feed only the avatar; the name
        // displayed comes from nomUtilisateur.
        const { nom = "?", role = "serveur" } = indexerParId(utilisateurs).get(id) ?? {};
        return {
          cle: id,
          avant: <AvatarRole nom={nom} role={role} taille="sm" />,
          nom: nomUtilisateur({ utilisateurs }, id),
          note: part(total, somme),
          total,
        };
      })}
    />
  );
}
