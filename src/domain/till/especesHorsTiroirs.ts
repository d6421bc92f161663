import type { MouvementCaisse, Session } from "@/core/data/documents/caisse";
import { memoriserListes, sommeDe, trierParDate } from "@/core/data/listes";
import { ecartsCloture } from "./clotureJournee";
import { estRemiseAuCoffre } from "./passagesArgent";

/** Cash that goes into the safe, below 0 when it leaves it. */
interface Passage {
  creeLe: string;
  montant: number;
  /** What a drawer takes from there. */
  tiroir?: Session | MouvementCaisse;
}

function passageCaisse(mouvement: MouvementCaisse): Passage | undefined {
  const { creeLe, nature, sens } = mouvement;
  const montant = sens === "sortie" ? mouvement.montant : -mouvement.montant;
  if (nature === "appoint") return { creeLe, montant, tiroir: mouvement };
  return estRemiseAuCoffre(mouvement) ? { creeLe, montant } : undefined;
}

/**
 * Cash outside of the open drawers: what they held when they were closed, less what went into others or elsewhere since.
 * A float or change beyond it is the owner's.
 */
export const especesHorsTiroirs = memoriserListes(
  (donnees): { solde: number; apports: ReadonlyMap<Session | MouvementCaisse, number> } => {
    const passages: Passage[] = [
      ...donnees.fermetures.map(({ creeLe, especesComptees: montant }) => ({ creeLe, montant })),
      ...donnees.sessions.map((session) => ({
        creeLe: session.creeLe,
        montant: -session.fondInitial,
        tiroir: session,
      })),
      ...donnees.mouvementsCaisse.flatMap((mouvement) => passageCaisse(mouvement) ?? []),
      // When it was recorded, the money was there.
      ...donnees.mouvementsTresorerie.map(({ creeLe, de, vers, montant }) => ({
        creeLe,
        montant: (vers === "especes" ? montant : 0) - (de === "especes" ? montant : 0),
      })),
      ...donnees.cloturesJournee.map((cloture) => {
        const canaux = cloture.canaux.filter(({ canal }) => canal === "especes");
        const ecarts = ecartsCloture(donnees, { ...cloture, canaux }, []);
        return { creeLe: cloture.creeLe, montant: sommeDe(ecarts, (ecart) => ecart) };
      }),
      ...donnees.reglementsFournisseurs
        .filter(({ mode, mouvementCaisseId }) => mode === "especes" && !mouvementCaisseId)
        .map(({ creeLe, montant }) => ({ creeLe, montant: -montant })),
    ];
    const apports = new Map<Session | MouvementCaisse, number>();
    let solde = 0;
    for (const { montant, tiroir } of trierParDate(passages)) {
      const manque = tiroir ? -montant - Math.max(0, solde) : 0;
      if (tiroir && manque > 0) apports.set(tiroir, manque);
      solde += montant + Math.max(0, manque);
    }
    return { solde, apports };
  },
);
