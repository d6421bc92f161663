/*
 * Turns approved requests into work to do, one row per supplier group. A group with catalogue
 * lines opens the purchase order form, filled with those lines and with the ids of the requests
 * they come from. A group without such lines has nothing to put on an order, so it is marked as
 * bought directly. The open window is held by the list, while each row runs its own write and then
 * rereads the local data.
 */
import { Check, FilePlus, ShoppingBasket } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import {
  type EtatDemandeAchat,
  GROUPE_LIBRES,
  type GroupeACommander,
  regrouperDemandesParFournisseur,
} from "@/domain/purchasing/demandesAchat";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { useEcriture } from "@/ui/forms/useEcriture";
import { marquerDemandesAchetees } from "@/writers/purchasing/demandesAchat";
import { FENETRES, type FenetreAchats, FICHES } from "../fenetres";
import { ArticleDemande, ArticlesDemande } from "./LigneDemande";

/** What was approved, by usual supplier: each group makes one purchase order. */
export function ACommander({ etats }: { etats: readonly EtatDemandeAchat[] }) {
  const { articles } = useListes();
  const [fenetre, ouvrir] = useState<FenetreAchats>();
  const groupes = regrouperDemandesParFournisseur(etats, articles);
  // The key is passed twice, as the supplier and as groupe beside the request ids: the ids alone
  // do not say which group is being ordered.
  const commander = ({ cle, demandes, lignes }: GroupeACommander) =>
    ouvrir({
      genre: "saisieBon",
      fournisseurId: cle,
      lignes,
      demandes: {
        demandeIds: demandes.map(({ _id }) => _id),
        groupe: cle,
        articles: lignes.map(({ articleId }) => articleId),
      },
    });
  // The window stays outside the test on groups, so it is not unmounted if the last group leaves
  // the list while it is open.
  return (
    <>
      {groupes.length > 0 && (
        <CadreCarte>
          <EnteteCarte
            icone={ShoppingBasket}
            titre={traduire("À commander")}
            aide={traduire("Achats validés, par fournisseur habituel")}
          />
          <ul className="divide-y divide-trait">
            {groupes.map((groupe) => (
              <Groupe key={groupe.cle} groupe={groupe} onCommander={() => commander(groupe)} />
            ))}
          </ul>
        </CadreCarte>
      )}
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
    </>
  );
}

interface ProprietesGroupe {
  groupe: GroupeACommander;
  onCommander: () => void;
}

function Groupe({ groupe: { cle, demandes, lignes, libres }, onCommander }: ProprietesGroupe) {
  const donnees = useListes();
  // Each row has its own busy state, so marking one group does not show the others as loading.
  const { occupe, ecrire } = useEcriture();
  const articles = indexerParId(donnees.articles);
  // The set gives each name once: three requests from two people give a count of 3 followed by two
  // names.
  const demandeurs = new Set(demandes.map(({ parId }) => nomUtilisateur(donnees, parId)));
  // The order matters: the notice appears only once the write has succeeded, and the reread comes
  // last so that the notice does not wait for it.
  const marquerAchete = () =>
    ecrire(async () => {
      const demandeIds = demandes.map(({ _id }) => _id);
      await marquerDemandesAchetees({ demandeIds, groupe: cle }, auteurCourant());
      notifier(traduire("Marqué comme acheté"));
      await relireDonnees();
    });
  // The title falls back to a supplier still to choose when the key is neither the free group nor
  // a known supplier. The button follows the number of catalogue lines: one or more leads to an
  // order, 0 to marking as bought. Free lines use their rank as React key, catalogue lines their
  // articleId.
  return (
    <li className="flex flex-wrap items-end gap-x-4 gap-y-3 px-4 py-3.5">
      <div className="flex min-w-60 flex-1 flex-col gap-2">
        <p className="flex flex-wrap items-baseline gap-x-2.5">
          <b className="font-semibold wrap-anywhere">
            {cle === GROUPE_LIBRES
              ? traduire("Articles non suivis : à acheter à part")
              : (indexerParId(donnees.fournisseurs).get(cle)?.nom ?? traduire("Fournisseur à choisir"))}
          </b>
          <span className="text-petit text-encre-3">
            {joindre(
              traduirePluriel(demandes.length, "{n} demande", "{n} demandes"),
              [...demandeurs].join(", "),
            )}
          </span>
        </p>
        <ArticlesDemande>
          {lignes.map((ligne) => (
            <ArticleDemande
              key={ligne.articleId}
              ligne={{ ...ligne, nom: articles.get(ligne.articleId)?.nom ?? traduire("Article") }}
            />
          ))}
          {libres.map((ligne, rang) => (
            <ArticleDemande key={rang} ligne={ligne} libre />
          ))}
        </ArticlesDemande>
      </div>
      {lignes.length ? (
        <Bouton icone={FilePlus} onClick={onCommander} className="max-sm:w-full">
          {traduire("Créer le bon de commande")}
        </Bouton>
      ) : (
        <Bouton icone={Check} chargement={occupe} onClick={marquerAchete} className="max-sm:w-full">
          {traduire("Marquer comme acheté")}
        </Bouton>
      )}
    </li>
  );
}
