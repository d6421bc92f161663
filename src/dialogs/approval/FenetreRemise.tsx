import { Percent } from "lucide-react";
import { niveauDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import type { TotauxCommande } from "@/domain/orders/totauxCommande";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { FenetreMotifCodeGerant, type SaisieMotivee } from "./FenetreMotifCodeGerant";

interface Proprietes {
  /** The bill as it stands: a discount never exceeds what is left to pay. */
  totaux: Pick<TotauxCommande, "net" | "reste">;
  /** Typed at opening: minor units as text. */
  initial?: string;
  aide: string;
  motifsRapides: readonly string[];
  /** Quick choices, in percent of the bill. */
  taux: readonly number[];
  onAccorder: (montant: number, motif: string, valideParId: IdPersonne) => unknown;
  onFermer: () => void;
}

/** Grants a discount on an open bill, with a reason and, when the role asks for it, a responsible's code. */
export function FenetreRemise({ totaux, initial = "", aide, taux, onAccorder, ...reste }: Proprietes) {
  const utilisateur = useUtilisateur();
  const formulaire = useFormulaire<{ montant: number } & SaisieMotivee>({
    bref: true,
    depart: () => ({ montant: Number(initial) || 0 }),
    verifier: ({ montant }) => ({
      montant: !(montant > 0 && montant <= totaux.reste) && traduire("Montant de la remise invalide."),
    }),
  });
  const montant = useValeurs(formulaire, (saisie) => saisie.montant);
  if (!utilisateur) return null;
  return (
    <FenetreMotifCodeGerant
      {...reste}
      titre={traduire("Appliquer une remise")}
      icone={Percent}
      besoinPinGerant={niveauDroit(utilisateur.role, "remise.appliquer") !== "oui"}
      utilisateurId={utilisateur._id}
      montant={Math.min(montant, totaux.reste)}
      total={totaux.net}
      formulaire={formulaire}
      enfants={
        <div>
          <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant de la remise")} aide={aide}>
            {(champ) => <SaisieSomme {...champ} autoFocus />}
          </ChampDe>
          <ChoixRapides
            className="mt-2.5"
            options={taux.map((pourcentage) => ({
              libelle: `${pourcentage} %`,
              valeur: Math.min(totaux.reste, Math.round((totaux.net * pourcentage) / 100)),
            }))}
            actif={montant}
            onChoisir={(choisi) => formulaire.changer({ montant: choisi })}
          />
        </div>
      }
      onValide={(motif, valideParId) => onAccorder(Math.min(montant, totaux.reste), motif, valideParId)}
    />
  );
}
