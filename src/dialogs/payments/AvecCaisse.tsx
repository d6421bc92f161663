/*
 * Stands between a window and its form so that the form always has a user and a till session. The
 * open session is watched in the local data: opening the till brings up the form by itself, and
 * closing it takes the form away unless the form has asked to stay.
 */
import { LockKeyhole } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { FenetreOuvertureCaisse } from "@/dialogs/till/FenetreOuvertureCaisse";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";

export interface Caisse {
  caissier: Utilisateur;
  session: Session;
  /** Something is under way: its form stays, whatever happens to the till meanwhile. */
  onRetenir: (retenue: boolean) => void;
}

interface Proprietes {
  /** Of the window that shows in place of the form. */
  titre: string;
  /** Why the till must be open. */
  description?: string;
  onFermer: () => void;
  /**
   * Called during render, only with a user and a session at hand.
   */
  children: (caisse: Caisse) => ReactNode;
}

/** Money enters an open till: shows the form to those who have one, and offers to open it to the others. */
export function AvecCaisse({ titre, description, onFermer, children }: Proprietes) {
  const utilisateur = useUtilisateur();
  const ouverte = useStore(donneesLocales, (donnees) =>
    utilisateur ? sessionOuverte(donnees, utilisateur._id) : undefined,
  );
  const [derniere, setDerniere] = useState(ouverte);
  const [retenue, setRetenue] = useState(false);
  // Set during render, and only when the session differs, so it settles after one more pass. It
  // keeps the last open session for when `ouverte` becomes undefined.
  if (ouverte && ouverte !== derniere) setDerniere(ouverte);

  // If the till closes during a payment, the form goes on with the last session; once it calls
  // `onRetenir(false)`, the closed till shows instead.
  const session = ouverte ?? (retenue ? derniere : undefined);
  if (utilisateur && session) return children({ caissier: utilisateur, session, onRetenir: setRetenue });
  return (
    <CaisseFermee
      titre={titre}
      description={description}
      peutOuvrir={aDroit(utilisateur?.role, "caisse.session")}
      onFermer={onFermer}
    />
  );
}

function CaisseFermee({
  titre,
  description = traduire("Ouvrez votre caisse en comptant le fond de tiroir avant d'encaisser."),
  peutOuvrir,
  onFermer,
}: Omit<Proprietes, "children"> & { peutOuvrir: boolean }) {
  // Needs no word of success: once the session is open, AvecCaisse renders the form in place of
  // this component, opening window included.
  const [ouverture, setOuverture] = useState(false);
  return (
    <>
      <Fenetre titre={titre} onFermer={onFermer}>
        <EtatVide
          icone={LockKeyhole}
          titre={traduire("Votre caisse est fermée")}
          description={
            peutOuvrir
              ? description
              : traduire(
                  "Votre rôle n’ouvre pas de caisse : demandez à un caissier d’encaisser, ou au propriétaire d’accorder « Ouvrir et clôturer sa caisse ».",
                )
          }
          action={
            peutOuvrir && (
              <Bouton variante="principal" onClick={() => setOuverture(true)}>
                {traduire("Ouvrir ma caisse")}
              </Bouton>
            )
          }
        />
      </Fenetre>
      {ouverture && <FenetreOuvertureCaisse onFermer={() => setOuverture(false)} />}
    </>
  );
}
