import { Activity } from "react";
import { createRoot } from "react-dom/client";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { auRepos } from "@/ui/blocks/apresAffichage";
import { ContenuEncaissement } from "./ContenuEncaissement";
import { useEncaissement } from "./useEncaissement";

/** Time for a slow device to draw the form between two gestures. */
const DELAI_MS = 2_000;

let prepare = false;

/**
 * The first payment of a run would wait for code that never ran, sizes of text never shown and the indexes of a month
 * of orders. While the seller is at rest, React draws the form of the last bill in spare moments, outside the document:
 * nothing of it shows, listens or asks anything.
 */
export function preparerEncaissement(): void {
  if (prepare) return;
  prepare = true;
  auRepos(() => {
    const { utilisateur } = sessionUtilisateur.getState();
    if (!utilisateur) return;
    const feuille = document.createElement("div");
    const racine = createRoot(feuille);
    racine.render(
      <Activity mode="hidden">
        <DernierFormulaire caissier={utilisateur} />
      </Activity>,
    );
    const finir = () => {
      mettreEnPage(feuille);
      racine.unmount();
    };
    setTimeout(() => auRepos(finir), DELAI_MS);
  });
}

function DernierFormulaire({ caissier }: { caissier: Utilisateur }) {
  const session: Session = {
    _id: "",
    type: "session",
    creeLe: "",
    appareil: "",
    caissierId: caissier._id,
    fondInitial: 0,
  };
  const commandeId = donneesLocales.getState().commandes.at(-1)?._id ?? "";
  const rien = () => {};
  const encaissement = useEncaissement({ commandeId, onFermer: rien, onSolde: rien }, caissier, session);
  return <ContenuEncaissement encaissement={encaissement} />;
}

/** In the document for the time of one measure, and gone before anything is painted. */
function mettreEnPage(feuille: HTMLElement): void {
  const copie = feuille.cloneNode(true) as HTMLElement;
  copie.className = "invisible fixed inset-0";
  // React hides what it prepares.
  for (const element of copie.children) (element as HTMLElement).style.removeProperty("display");
  document.body.append(copie);
  copie.getBoundingClientRect();
  copie.remove();
}
