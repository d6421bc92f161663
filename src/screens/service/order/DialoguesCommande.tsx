import { useEffect } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { FenetreQuestion } from "@/dialogs/articles/FenetreQuestion";
import { preparerRecherche } from "@/dialogs/articles/preparerRecherche";
import { DialogueEncaissement } from "@/dialogs/payments/DialogueEncaissement";
import { preparerEncaissement } from "@/dialogs/payments/preparerEncaissement";
import { routeApresReglement } from "./actionsAddition";
import { ajouterDiluantsBrouillon } from "./brouillonCommande";
import {
  type AdditionAffichee,
  demanderEncaissement,
  etatCommande,
  fermerDialogueCommande,
} from "./etatCommande";

import { FenetreDiluants } from "./FenetreDiluants";

/** The payment that was asked for, from the bill or with the last send. Settling takes it off the screen first. */
function Encaissement({ feuille }: Pick<AdditionAffichee, "feuille">) {
  const naviguer = useNavigate();
  const commandeId = useStore(etatCommande, ({ aEncaisser }) => aEncaisser);
  const connue = useStore(
    donneesLocales,
    ({ commandes }) => !!commandeId && indexerParId(commandes).has(commandeId),
  );
  useEffect(preparerRecherche, []);
  useEffect(preparerEncaissement, []);
  if (!commandeId || !connue) return null;
  return (
    <DialogueEncaissement
      commandeId={commandeId}
      onFermer={() => demanderEncaissement()}
      onSolde={() => {
        demanderEncaissement();
        void naviguer(routeApresReglement(feuille, commandeId), { replace: true });
      }}
    />
  );
}

/** The windows over the order. They stand apart from what the width of the screen moves around. */
export const DialoguesCommande = ({ feuille }: Pick<AdditionAffichee, "feuille">) => (
  <>
    <DialogueListe />
    <Encaissement feuille={feuille} />
  </>
);

/** The window that the catalogue or the list has open. */
function DialogueListe() {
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
