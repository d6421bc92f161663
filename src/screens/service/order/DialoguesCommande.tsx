import { useStore } from "zustand";
import { FenetreQuestion } from "@/dialogs/articles/FenetreQuestion";
import { ajouterDiluantsBrouillon } from "./brouillonCommande";
import { etatCommande, fermerDialogueCommande } from "./etatCommande";
import { FenetreDiluants } from "./FenetreDiluants";

/** The window that the catalogue or the list has open. */
export function DialoguesCommande() {
  const dialogue = useStore(etatCommande, (etat) => etat.dialogue);
  if (dialogue?.nom === "question") return <FenetreQuestion {...dialogue.question} />;
  if (dialogue?.nom === "diluants") {
    const { bouteille, droits, reste, pour } = dialogue;
    return (
      <FenetreDiluants
        bouteille={bouteille}
        diluants={droits}
        reste={reste}
        plusTard={"ligneId" in pour}
        onValider={ajouterDiluantsBrouillon}
        onFermer={fermerDialogueCommande}
      />
    );
  }
  return null;
}
