import { LockKeyhole } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useStore } from "zustand";
import { useDroit, useUtilisateur } from "@/core/access/session";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { FenetreOuvertureCaisse } from "./FenetreOuvertureCaisse";

/** The open till of whoever is signed in. */
export function useCaisse(): Session | undefined {
  const parId = useUtilisateur()?._id ?? "";
  return useStore(donneesLocales, (donnees) => sessionOuverte(donnees, parId));
}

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
  children: (caisse: Caisse) => ReactNode;
}

/** Money passes through an open till: shows the form to those who have one, and offers to open it to the others. */
export function AvecCaisse({
  titre,
  description = traduire("Ouvrez votre caisse en comptant le fond de tiroir avant d'encaisser."),
  onFermer,
  children,
}: Proprietes) {
  const utilisateur = useUtilisateur();
  const ouverte = useCaisse();
  const [derniere, setDerniere] = useState(ouverte);
  const [retenue, setRetenue] = useState(false);
  if (ouverte && ouverte !== derniere) setDerniere(ouverte);

  const session = ouverte ?? (retenue ? derniere : undefined);
  if (utilisateur && session) return children({ caissier: utilisateur, session, onRetenir: setRetenue });
  return <CaisseFermee titre={titre} description={description} onFermer={onFermer} />;
}

function CaisseFermee({ titre, description, onFermer }: Omit<Proprietes, "children">) {
  const { ouvrir, ouverture } = useOuvrirCaisse();
  return (
    <>
      <Fenetre titre={titre} onFermer={onFermer}>
        <EtatVide
          icone={LockKeyhole}
          titre={traduire("Votre caisse est fermée")}
          description={ouvrir ? description : sansDroit()}
          action={
            ouvrir && (
              <Bouton variante="principal" onClick={ouvrir}>
                {traduire("Ouvrir ma caisse")}
              </Bouton>
            )
          }
        />
      </Fenetre>
      {ouverture}
    </>
  );
}

const sansDroit = () =>
  traduire(
    "Votre rôle n’ouvre pas de caisse : demandez à un caissier d’encaisser, ou au propriétaire d’accorder « Ouvrir et clôturer sa caisse ».",
  );

interface ProprietesAvis {
  ton?: "info" | "alerte";
  /** What the till is needed for. */
  children: string;
}

/** The same beside other ways to pay, or beside figures that need no till. Nothing shows while one is open. */
export function AvisCaisse({ ton = "alerte", children }: ProprietesAvis) {
  const { ouvrir, ouverture } = useOuvrirCaisse();
  if (useCaisse()) return null;
  return (
    <Encart ton={ton}>
      <p>{children}</p>
      {ouvrir && (
        <Bouton taille="sm" className="mt-2" onClick={ouvrir}>
          {traduire("Ouvrir ma caisse")}
        </Bouton>
      )}
      {ouverture}
    </Encart>
  );
}

/** Nothing to press for a role that opens no till. */
function useOuvrirCaisse() {
  const permis = useDroit("caisse.session");
  const [ouverte, setOuverte] = useState(false);
  return {
    ouvrir: permis ? () => setOuverte(true) : undefined,
    ouverture: ouverte && <FenetreOuvertureCaisse onFermer={() => setOuverte(false)} />,
  };
}
