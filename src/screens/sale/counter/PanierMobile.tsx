import { ShoppingCart } from "lucide-react";
import { useEffect, useLayoutEffect, useRef } from "react";
import { compterArticles } from "@/core/settings/nombres";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Montant } from "@/ui/blocks/Montant";
import { ActionVente } from "./ActionVente";
import { useVente } from "./etatVente";
import { ID_FIN_PANIER, ID_PANIER } from "./focaliserRecherche";
import { PanneauPanier } from "./PanneauPanier";

/**
 * The cart above the articles, on a screen too narrow for a column. It grows with each article tapped below it: the
 * page then moves by as much, so that the next tap falls where the seller aims.
 */
export function PanierMobile({ defilant }: { defilant: HTMLElement | null }) {
  const { commandeId, venteFaite, chiffres } = useVente();
  const cadre = useRef<HTMLDivElement>(null);
  const dansArticles = useRef(false);

  useEffect(() => {
    const noter = ({ target }: PointerEvent) => {
      const place = cadre.current?.compareDocumentPosition(target as Node);
      dansArticles.current = place === Node.DOCUMENT_POSITION_FOLLOWING;
    };
    defilant?.addEventListener("pointerdown", noter, true);
    return () => defilant?.removeEventListener("pointerdown", noter, true);
  }, [defilant]);

  useLayoutEffect(() => {
    const element = cadre.current;
    if (!element) return;
    let hauteur = element.offsetHeight;
    const observateur = new ResizeObserver(() => {
      const suivante = element.offsetHeight;
      if (dansArticles.current) defilant?.scrollBy({ top: suivante - hauteur, behavior: "instant" });
      hauteur = suivante;
    });
    observateur.observe(element);
    return () => observateur.disconnect();
  }, [defilant]);

  // The change to give back comes first, and stays there when the cart makes room for it.
  useLayoutEffect(() => {
    if (!venteFaite) return;
    dansArticles.current = false;
    defilant?.scrollTo({ top: 0, behavior: "instant" });
  }, [venteFaite, defilant]);

  const montre = chiffres.nombre > 0 || !!commandeId || !!venteFaite;
  return (
    <div ref={cadre} id={ID_PANIER} className="scroll-mt-15">
      {montre && (
        <div className="pb-3">
          <CadreCarte className="overflow-clip">
            <PanneauPanier />
          </CadreCarte>
        </div>
      )}
    </div>
  );
}

/**
 * The total and the main action under the thumb, wherever the page has been scrolled to. Always there: what comes up under
 * a finger would take its next tap.
 */
export function BarreVente() {
  const vente = useVente();
  const { nombre, totaux } = vente.chiffres;
  return (
    <div className="flex items-center gap-3 border-t border-trait bg-surface px-3 py-2">
      <button
        type="button"
        disabled={nombre === 0}
        onClick={() =>
          document.getElementById(ID_FIN_PANIER)?.scrollIntoView({ behavior: "smooth", block: "end" })
        }
        className="flex min-h-11 min-w-0 flex-1 items-center gap-2 rounded-lg text-left"
      >
        <ShoppingCart className="size-5 text-encre-3" />
        <span className="min-w-0">
          <span className="block text-xs leading-4 text-encre-3">{compterArticles(nombre)}</span>
          <Montant valeur={totaux.reste} className="block truncate text-lg leading-6 font-bold" />
        </span>
      </button>
      <ActionVente {...vente} taille="lg" sansMontant />
    </div>
  );
}
