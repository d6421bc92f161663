import { useStore } from "zustand";
import { DialogueOptionsProduit } from "@/dialogs/articles/DialogueOptionsProduit";
import { ajouterArticleOptions, ajouterDiluantsBrouillon } from "./brouillonCommande";
import { etatCommande, fermerDialogueCommande } from "./etatCommande";
import { FenetreDiluants } from "./FenetreDiluants";

/** The window that the catalogue or the list has open. */
export function DialoguesCommande() {
  const dialogue = useStore(etatCommande, (etat) => etat.dialogue);
  if (dialogue?.nom === "options") {
    const { produit } = dialogue;
    return (
      <DialogueOptionsProduit
        produit={produit}
        onAjouter={(choix, quantite, note) => ajouterArticleOptions(produit, choix, quantite, note)}
        onFermer={fermerDialogueCommande}
      />
    );
  }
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
