import { EcranDiffere } from "@/ui/blocks/EcranDiffere";

const charger = async () => (await import("./FenetreBonLivraison")).FenetreBonLivraison;

/** The delivery note of a sale, whose code comes when one is first asked for. */
export const LivraisonVente = (proprietes: { commandeId: string; onFermer: () => void }) => (
  <EcranDiffere charger={charger} avec={proprietes} />
);
