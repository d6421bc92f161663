/*
 * Shows one recorded return in a side panel and offers its printable note. The return is looked up
 * by id among those derived from the shared lists, so the panel follows the data and holds no
 * copy. The articles index serves the table and the note alike. The right to see costs governs the
 * credit in both places: it hides the paragraph on screen and is handed to the document model.
 */
import { Undo2 } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur, voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Article } from "@/core/data/documents/catalogue";
import type { LigneMouvement } from "@/core/data/documents/stock";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { ActionsDocument } from "@/dialogs/documents/ActionsDocument";
import { ficheNommee } from "@/domain/catalogue/nomFournisseur";
import { modeleBonRetour } from "@/domain/documents/modeleBonRetour";
import { retoursFournisseurs } from "@/domain/purchasing/retoursFournisseurs";
import { quantiteOuNombre } from "@/domain/stock/unites";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { Colonne } from "@/ui/table/colonnes";
import { type Rangee, TableauLignes } from "@/ui/table/TableauLignes";
import type { SuiteFenetre } from "../fenetres";

/**
 * The columns depend on the articles index because a movement line holds an articleId and no name
 * for these cells to use.
 */
const colonnesRendus = (
  articles: ReadonlyMap<string, Article>,
): readonly Colonne<Rangee<LigneMouvement>>[] => [
  {
    cle: "article",
    titre: traduire("Article"),
    // A line outlives its article: when the id is no longer in the index, the row stays and a
    // fallback text takes the place of the name.
    cellule: ({ ligne }) => articles.get(ligne.articleId)?.nom ?? traduire("Article supprimé"),
  },
  {
    cle: "quantite",
    titre: traduire("Quantité rendue"),
    // The article may be undefined here, for the same reason as in the name column, and
    // quantiteOuNombre is given it as it is.
    cellule: ({ ligne: { articleId, quantite } }) => quantiteOuNombre(quantite, articles.get(articleId)),
    droite: true,
    largeur: 11,
    carte: "valeur",
  },
];

/** One return, with the note that the supplier signs. */
export function FenetreBonRetour({ retourId, onFermer }: SuiteFenetre & { retourId: string }) {
  const couts = voitCouts(useRole());
  const emetteur = useReglagesCourants();
  const donnees = useListes();
  // The id wanted is that of the stock movement, not the number printed on the note.
  const retour = retoursFournisseurs(donnees).find(({ mouvement }) => mouvement._id === retourId);
  const articles = indexerParId(donnees.articles);
  // Must stay above the early return, since hooks may not be skipped between renders. The columns
  // are rebuilt only when the index changes identity.
  const colonnes = useMemo(() => colonnesRendus(articles), [articles]);
  // An id that matches no return renders nothing. Everything below can therefore rely on retour
  // being there.
  if (!retour) return null;
  // A credit of 0 is a valid case and not a missing value: the panel then tells those who see
  // costs that the goods were exchanged without credit.
  const { numero, mouvement, avoir } = retour;
  const { note, creeLe, parId } = mouvement;
  // Handed over as a function, so this component does not build the document while rendering. It
  // reads the supplier's record by the name kept on the return, and passes couts on so that the
  // paper is told the same rule on credits as the screen.
  const papier = () => {
    const fournisseur = ficheNommee(donnees.fournisseurs, retour.fournisseur);
    return modeleBonRetour({ emetteur, retour, articles, fournisseur, avecAvoir: couts });
  };
  return (
    <Fenetre
      forme="panneau"
      icone={Undo2}
      titre={traduire("Bon de retour {numero}", { numero })}
      description={joindre(
        retour.fournisseur,
        formaterDate(creeLe, { day: "numeric", month: "long" }),
        nomUtilisateur(donnees, parId),
      )}
      onFermer={onFermer}
      pied={<ActionsDocument principal papier={papier} />}
    >
      <div className="flex flex-col gap-4">
        <CadreCarte className="overflow-clip">
          <TableauLignes
            libelle={traduire("Articles rendus")}
            colonnes={colonnes}
            lignes={mouvement.lignes}
          />
        </CadreCarte>
        {note && <p className="text-petit wrap-anywhere">{traduire("Motif : {motif}", { motif: note })}</p>}
        {couts && (
          <p className="text-petit text-encre-2">
            {avoir > 0
              ? traduire("Avoir accordé : {montant}", { montant: formaterMontant(avoir) })
              : traduire("Échange sans avoir.")}
          </p>
        )}
      </div>
    </Fenetre>
  );
}
