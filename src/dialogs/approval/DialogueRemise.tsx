import { Percent } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { niveauDroit } from "@/core/access/droits";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import type { TotauxCommande } from "@/domain/orders/totauxCommande";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { DialogueMotifCodeGerant } from "./DialogueMotifCodeGerant";

interface Proprietes {
  /** The bill as it stands: a discount never exceeds what is left to pay. */
  totaux: Pick<TotauxCommande, "net" | "reste">;
  /** Typed at opening: minor units as text. */
  initial?: string;
  aide: string;
  motifsRapides: readonly string[];
  /** Quick choices, in percent of the bill. */
  taux: readonly number[];
  onAccorder: (montant: number, motif: string, valideParId: string) => unknown;
  onFermer: () => void;
}

/** Grants a discount on an open bill, with a reason and, when the role asks for it, a responsible's code. */
export function DialogueRemise({ totaux, initial = "", aide, taux, onAccorder, ...reste }: Proprietes) {
  const utilisateur = useStore(sessionUtilisateur, (session) => session.utilisateur);
  const [montant, setMontant] = useState(initial);
  const saisi = Number(montant);
  if (!utilisateur) return null;
  return (
    <DialogueMotifCodeGerant
      {...reste}
      titre={traduire("Appliquer une remise")}
      icone={Percent}
      besoinPinGerant={niveauDroit(utilisateur.role, "remise.appliquer") !== "oui"}
      utilisateurId={utilisateur._id}
      verifier={() =>
        saisi > 0 && saisi <= totaux.reste ? undefined : traduire("Montant de la remise invalide.")
      }
      enfants={
        <div>
          <Champ libelle={traduire("Montant de la remise")} aide={aide}>
            <SaisieMontant autoFocus valeur={montant} onChange={setMontant} />
          </Champ>
          <ChoixRapides
            className="mt-2.5"
            options={taux.map((pourcentage) => ({
              libelle: `${pourcentage} %`,
              valeur: Math.min(totaux.reste, Math.round((totaux.net * pourcentage) / 100)),
            }))}
            actif={saisi}
            onChoisir={(valeur) => setMontant(String(valeur))}
          />
        </div>
      }
      onValide={(motif, valideParId) => onAccorder(Math.min(saisi, totaux.reste), motif, valideParId)}
    />
  );
}
