import { ArrowLeft } from "lucide-react";
import type { ReactNode } from "react";
import { traduire } from "@/core/i18n/traduire";
import { premierMot } from "@/core/settings/textes";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { PaveCode } from "@/ui/forms/PaveCode";
import { useSaisieCode } from "@/ui/forms/useSaisieCode";
import { TitreVue } from "./CadreEntree";

interface ProprietesEtape {
  personne: { nom: string; role: string };
  titre: ReactNode;
  consigne: string;
  retour: { libelle?: string; onClick: () => void; disabled?: boolean };
  /** State of the pad and what it calls. */
  pave: { valeur: string; onChange: (valeur: string) => void; onValider: () => void; longueur?: number };
  occupe: boolean;
  erreur: string;
  children?: ReactNode;
}

/**
 * Somebody in front of the PIN pad. On low screens the pad keeps its size and the rest gives way; what is wrong with the
 * code then stands above it, or beside it on a phone held flat, where it is seen without scrolling.
 */
export const EtapeCode = ({
  personne: { nom, role },
  titre,
  consigne,
  retour: { libelle = traduire("Changer d'utilisateur"), ...retour },
  pave,
  occupe,
  erreur,
  children,
}: ProprietesEtape) => (
  <div className="flex flex-col items-center couche:grid couche:grid-cols-2 couche:justify-items-center couche:gap-x-6">
    <Bouton variante="fantome" icone={ArrowLeft} {...retour}>
      {libelle}
    </Bouton>
    <AvatarRole
      nom={nom}
      role={role}
      taille="xl"
      className="mt-2 mb-4 court:mt-0 court:mb-2 [@media(height<40rem)]:hidden court:size-12 court:text-base"
    />
    <TitreVue titre={titre}>{consigne}</TitreVue>
    <PaveCode
      {...pave}
      occupe={occupe}
      erreur={erreur !== ""}
      className="mt-7 court:order-1 court:mt-2 couche:col-start-2 couche:row-span-4 couche:row-start-1"
    />
    <p
      role="alert"
      className="mt-4 min-h-5 text-center text-petit leading-5 text-balance text-danger court:mt-1"
    >
      {erreur}
    </p>
    <div className="court:order-1 court:mt-3">{children}</div>
  </div>
);

interface ProprietesCodePin {
  personne: { nom: string; role: string };
  consigne: string;
  onRetour: () => void;
  /** Fails with what to tell the person. After a success the view stays busy: the screen is leaving. */
  verifier: (code: string) => Promise<void>;
  children?: ReactNode;
}

/** A person types their PIN. The answer to it is about that person: nobody else can be chosen meanwhile. */
export function EtapeCodePin({ personne, consigne, onRetour, verifier, children }: ProprietesCodePin) {
  const { erreur, occupe, pave } = useSaisieCode(verifier);
  return (
    <EtapeCode
      personne={personne}
      titre={traduire("Bonjour {prenom}", { prenom: premierMot(personne.nom) })}
      consigne={consigne}
      retour={{ onClick: onRetour, disabled: occupe }}
      pave={pave}
      occupe={occupe}
      erreur={erreur}
    >
      {children}
    </EtapeCode>
  );
}
