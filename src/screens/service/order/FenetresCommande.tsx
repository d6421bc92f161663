import { useEffect } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { FenetreQuestion } from "@/dialogs/articles/FenetreQuestion";
import { preparerRecherche } from "@/dialogs/articles/preparerRecherche";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { preparerEncaissement } from "@/dialogs/payments/preparerEncaissement";
import { routeApresReglement } from "./actionsAddition";
import {
  type AdditionAffichee,
  demanderEncaissement,
  etatCommande,
  fermerFenetreCommande,
} from "./etatCommande";
import { FenetreDiluants } from "./FenetreDiluants";
import { ajouterDiluants } from "./panierCommande";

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
    <FenetreEncaissement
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
export const FenetresCommande = ({ feuille }: Pick<AdditionAffichee, "feuille">) => (
  <>
    <FenetreListe />
    <Encaissement feuille={feuille} />
  </>
);

/** The window that the catalogue or the list has open. */
function FenetreListe() {
  const fenetre = useStore(etatCommande, (etat) => etat.fenetre);
  if (fenetre?.genre === "question") return <FenetreQuestion {...fenetre.question} />;
  if (fenetre?.genre === "diluants") {
    const { bouteille, droits, reste, pour } = fenetre;
    return (
      <FenetreDiluants
        bouteille={bouteille}
        diluants={droits}
        reste={reste}
        plusTard={"ligneId" in pour}
        onValider={ajouterDiluants}
        onFermer={fermerFenetreCommande}
      />
    );
  }
  return null;
}
