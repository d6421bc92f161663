import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { useEcriture } from "@/ui/forms/useEcriture";
import type { SuiteSejours } from "./fenetres";
import { partir } from "./partir";
import { useAccordBaisse } from "./useAccordBaisse";
import { useSejour } from "./useSejours";

/** The last payment of a guest: the stay ends with it, and not before. */
export function FenetreDepart({ sejourId, onFermer }: { sejourId: string } & SuiteSejours) {
  const { sejour } = useSejour(sejourId);
  const { ecrire } = useEcriture();
  const { accorder, fenetre: accord } = useAccordBaisse();
  const { commandeId } = sejour;
  if (!commandeId) return null;
  return (
    <>
      <FenetreEncaissement
        commandeId={commandeId}
        onFermer={onFermer}
        onSolde={() =>
          ecrire(async () => {
            try {
              await partir(sejour, accorder);
            } finally {
              // The bill is paid whatever became of the rest, which "Départ" then completes.
              onFermer();
            }
          })
        }
      />
      {accord}
    </>
  );
}
