/*
 * Collects the approvals that a group of ordered articles needs, one product at a time.
 * `approuver` looks for the first product still without approval, settles it through
 * `accordImmediat` or by opening the window, then calls itself with a larger map. Once no product
 * is left, `suite` receives that map, synchronously if no window was needed. The caller has to
 * render `fenetre`, or a pending approval can't be answered.
 */
import { ShieldCheck } from "lucide-react";
import { type ReactElement, useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { ArticleCommande } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { journaliserApres } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { accordImmediat } from "./accordImmediat";
import { FenetreCodeGerant } from "./FenetreCodeGerant";

type LigneApprouvee = Pick<ArticleCommande, "prix" | "qte">;

interface Proprietes extends Pick<Produit, "nom"> {
  /** All that is ordered of it. */
  lignes: readonly LigneApprouvee[];
  /** The owner removes the window. */
  onAccorder: (valideParId: IdPersonne) => void;
  onFermer: () => void;
}

/** Asks a responsible for the order of an article. */
export function FenetreAccordArticle({ nom, lignes, onAccorder, onFermer }: Proprietes) {
  // Added up over the lines: 2 and 1 of the same article are approved together as 3.
  const quantite = texteDecimal(sommeDe(lignes, ({ qte }) => qte));
  return (
    <FenetreCodeGerant
      titre={traduire("Valider {nom}", { nom: `${quantite} × ${nom}` })}
      icone={ShieldCheck}
      montant={sommeDe(lignes, montantLigne)}
      explication={traduire("Cet article demande le code d’un responsable à chaque commande.")}
      onValide={async (valideParId) => {
        // Awaited first: if the journal entry fails, `onAccorder` isn't called and the article
        // stays unapproved.
        await journaliserApres(auteurCourant(), "article.validation", nom);
        onAccorder(valideParId);
      }}
      onFermer={onFermer}
    />
  );
}

/**
 * From the product's id to the id of whoever approved it.
 */
type Approbateurs = ReadonlyMap<string, IdPersonne>;
type Commande = LigneApprouvee & { produitId?: string };

/** For orders that others have put together: an owner or a manager passes, anybody else asks for a code. */
export function useValidationArticleGerant(): {
  /** Gives, once it has them all, who approved each of the products that need it. */
  approuver: (commandes: readonly Commande[], suite: (approbateurs: Approbateurs) => void) => void;
  /** To show while an approval is pending. */
  fenetre: ReactElement | null;
} {
  const [attente, setAttente] = useState<{
    produit: Produit;
    lignes: readonly LigneApprouvee[];
    accorder: (parId: IdPersonne) => void;
  }>();
  // Callers leave `accordes` out; it carries the approvals gathered so far from one pass to the
  // next.
  const approuver = (
    commandes: readonly Commande[],
    suite: (approbateurs: Approbateurs) => void,
    accordes: Approbateurs = new Map(),
  ): void => {
    const connus = indexerParId(donneesLocales.getState().produits);
    // Lines without a product, or whose product isn't in the local data, drop out here and need no
    // approval.
    const produits = commandes.flatMap(({ produitId = "" }) => connus.get(produitId) ?? []);
    const produit = produits.find(({ _id, validation }) => validation && !accordes.has(_id));
    // Copies the map, so each pass adds one entry without changing the one before. Two lines of
    // one product need a single approval.
    const accorder = (parId: IdPersonne) =>
      approuver(commandes, suite, new Map(accordes).set(produit?._id ?? "", parId));
    const parId = produit && accordImmediat(produit);
    const lignes = commandes.filter(({ produitId }) => produitId === produit?._id);
    if (!produit) suite(accordes);
    else if (parId) accorder(parId);
    else setAttente({ produit, lignes, accorder });
  };
  // Closing without a code only clears the pending request: `suite` is then not called, even if
  // earlier products were approved.
  const fermer = () => setAttente(undefined);
  const fenetre = attente ? (
    <FenetreAccordArticle
      key={attente.produit._id}
      nom={attente.produit.nom}
      lignes={attente.lignes}
      onAccorder={(valideParId) => {
        // Must come before `accorder`, which may open the window for the next product; the other
        // way round, this would close it again.
        fermer();
        attente.accorder(valideParId);
      }}
      onFermer={fermer}
    />
  ) : null;
  return { approuver, fenetre };
}
