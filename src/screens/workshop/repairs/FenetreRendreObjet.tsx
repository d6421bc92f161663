import { PackageOpen } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { FenetreAnnulerAvecAcompte } from "@/dialogs/till/FenetreAnnulerAvecAcompte";
import { travauxEtat } from "@/domain/workshop/travaux";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { rendreSansTravail } from "@/writers/workshop/travaux";
import type { SuiteAtelier } from "./fenetres";

/** An object that goes back as it came: nothing is billed, and a deposit is kept or given back. */
export function FenetreRendreObjet({ travailId, onFermer }: { travailId: string } & SuiteAtelier) {
  const donnees = useListes();
  const travail = indexerParId(travauxEtat(donnees)).get(travailId);
  if (!travail) return null;
  const { numero, objet, client, commandeId } = travail;
  const rendre = async () => {
    await rendreSansTravail(travail, auteurCourant());
    await relireDonnees();
  };
  if (!commandeId)
    return (
      <FenetreConfirmation
        icone={PackageOpen}
        titre={traduire("Rendre sans facturer ?")}
        description={traduire("{objet} repart comme il est venu.", { objet })}
        confirmer={traduire("Rendre sans facturer")}
        renoncer={traduire("Retour")}
        agir={rendre}
        onFermer={onFermer}
      />
    );
  return (
    <FenetreAnnulerAvecAcompte
      titre={traduire("Rendre sans facturer")}
      commandeId={commandeId}
      reference={numero}
      libelleAcompte={traduire("Acompte du dépôt {numero}", { numero })}
      client={client.nom}
      motifs={[
        enFrancais("Devis refusé"),
        enFrancais("Le client a renoncé"),
        enFrancais("Réparation impossible"),
      ]}
      motifLigne={(motif) => enFrancais("Rendu sans travail : {motif}", { motif })}
      regle={traduire("Selon la règle de la maison.")}
      sansAcompte={traduire("Aucun acompte versé : l’objet est simplement rendu.")}
      apres={rendre}
      notification={(rendu, montant) => ({
        titre: traduire("Objet rendu"),
        detail: joindre(
          numero,
          montant &&
            (rendu
              ? traduire("acompte de {montant} rendu", { montant })
              : traduire("acompte de {montant} conservé", { montant })),
        ),
      })}
      onFermer={onFermer}
    />
  );
}
