/*
 * Turns one matched delivery into badges for how far it fills its order, its price differences and
 * what came outside the order, or into a plain text when it has no order.
 */
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import type { EtatLivraison, ReceptionRapprochee } from "@/domain/purchasing/receptions";
import { Pastille } from "@/ui/blocks/Pastille";

/**
 * The Record type asks for an entry per delivery state, so a new state does not compile until it
 * has a label and a tone.
 */
const LIVRAISONS: Readonly<Record<EtatLivraison, { libelle: string; ton: "succes" | "alerte" }>> = {
  complete: { libelle: traduire("Bon complet"), ton: "succes" },
  partielle: { libelle: traduire("Reste à livrer"), ton: "alerte" },
  trop: { libelle: traduire("Plus que commandé"), ton: "alerte" },
};

/** What a delivery left of its order, and what is surprising about it. */
export function BadgesReception({ reception }: { reception: ReceptionRapprochee }) {
  const { bon, livraison, ecartsPrix, horsBon } = reception;
  if (!bon)
    return <span className="inline-block py-1 text-xs text-encre-3">{traduire("Sans bon de commande")}</span>;
  // Counts of zero draw nothing; the > 0 tests also keep React from printing a bare 0.
  return (
    <span className="inline-flex flex-wrap gap-1.5 py-1">
      {livraison && <Pastille ton={LIVRAISONS[livraison].ton}>{LIVRAISONS[livraison].libelle}</Pastille>}
      {ecartsPrix > 0 && (
        <Pastille ton="alerte">
          {traduirePluriel(ecartsPrix, "{n} prix différent", "{n} prix différents")}
        </Pastille>
      )}
      {horsBon > 0 && <Pastille ton="info">{traduire("{n} hors du bon", { n: horsBon })}</Pastille>}
    </span>
  );
}
