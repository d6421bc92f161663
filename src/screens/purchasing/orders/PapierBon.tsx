/*
 * Offers the order as an A4 document carrying the establishment's details, the supplier's record
 * and, for those who may see them, the prices. The document model is built from the same state,
 * articles and telephone as the window around it. Issuing it also counts as sending the order when
 * the order can still be sent.
 */
import type { Article, Fournisseur } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { ActionsDocument } from "@/dialogs/documents/ActionsDocument";
import { modeleBonCommande } from "@/domain/documents/modeleBonCommande";
import type { EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { useEnvoiBon } from "./useEnvoiBon";

interface Proprietes {
  etat: EtatBonCommande;
  articles: ReadonlyMap<string, Article>;
  fournisseur: Fournisseur | undefined;
  telephone: string | undefined;
  /**
   * Becomes avecPrix in the model, so the paper follows the rights of the person who issues it.
   */
  couts: boolean;
}

/** The order on paper, for suppliers who want one. */
export function PapierBon({ etat, articles, fournisseur, telephone, couts }: Proprietes) {
  const emetteur = useReglagesCourants();
  // envoyer can be undefined; the optional call below then does nothing, so the document can be
  // issued again without another sending.
  const { envoyer } = useEnvoiBon(etat);
  // papier is passed as a function, so the model is built when ActionsDocument calls it and not on
  // each render of this card.
  return (
    <CadreCarte className="flex flex-wrap items-center gap-3 p-4">
      <div className="min-w-0 flex-1 basis-60">
        <h3 className="text-titre font-semibold">{traduire("Bon de commande en A4")}</h3>
        <p className="text-xs text-encre-3">
          {traduire("À l’en-tête de l’établissement, avec la fiche du fournisseur et les signatures")}
        </p>
      </div>
      <div className="flex flex-wrap gap-2">
        <ActionsDocument
          papier={() =>
            modeleBonCommande({ emetteur, bon: etat.bon, articles, fournisseur, telephone, avecPrix: couts })
          }
          onEnvoi={() => envoyer?.("pdf")}
        />
      </div>
    </CadreCarte>
  );
}
