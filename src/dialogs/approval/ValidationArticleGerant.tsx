import { ShieldCheck } from "lucide-react";
import { type ReactElement, useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { accordImmediat } from "./accordImmediat";
import { FenetreCodeGerant } from "./FenetreCodeGerant";

interface Proprietes {
  produit: Pick<Produit, "nom">;
  /** The owner removes the window. */
  onAccorder: (valideParId: IdPersonne) => void;
  onFermer: () => void;
}

/** Asks a responsible for the order of an article. */
export function FenetreAccordArticle({ produit: { nom }, onAccorder, onFermer }: Proprietes) {
  return (
    <FenetreCodeGerant
      titre={traduire("Valider {nom}", { nom })}
      icone={ShieldCheck}
      montant={undefined}
      explication={traduire("Cet article demande le code d’un responsable à chaque commande.")}
      onValide={async (valideParId) => {
        await journaliserApres(auteurCourant(), "article.validation", nom);
        onAccorder(valideParId);
      }}
      onFermer={onFermer}
    />
  );
}

type Approbateurs = ReadonlyMap<string, IdPersonne>;

/** For orders that others have put together: an owner or a manager passes, anybody else asks for a code. */
export function useValidationArticleGerant(): {
  /** Gives, once it has them all, who approved each of the products that need it. */
  approuver: (produitIds: readonly string[], suite: (approbateurs: Approbateurs) => void) => void;
  /** To show while an approval is pending. */
  fenetre: ReactElement | null;
} {
  const [attente, setAttente] = useState<{ produit: Produit; accorder: (parId: IdPersonne) => void }>();
  const demander = (
    [produit, ...autres]: readonly Produit[],
    accordes: Approbateurs,
    suite: (approbateurs: Approbateurs) => void,
  ): void => {
    const accorder = (parId: IdPersonne) =>
      demander(autres, new Map(accordes).set(produit?._id ?? "", parId), suite);
    const parId = produit && accordImmediat(produit);
    if (!produit) suite(accordes);
    else if (parId) accorder(parId);
    else setAttente({ produit, accorder });
  };
  const approuver = (produitIds: readonly string[], suite: (approbateurs: Approbateurs) => void) => {
    const connus = indexerParId(donneesLocales.getState().produits);
    const produits = [...new Set(produitIds)].flatMap((id) => connus.get(id) ?? []);
    demander(
      produits.filter(({ validation }) => validation),
      new Map(),
      suite,
    );
  };
  const fermer = () => setAttente(undefined);
  const fenetre = attente ? (
    <FenetreAccordArticle
      key={attente.produit._id}
      produit={attente.produit}
      onAccorder={(valideParId) => {
        fermer();
        attente.accorder(valideParId);
      }}
      onFermer={fermer}
    />
  ) : null;
  return { approuver, fenetre };
}
