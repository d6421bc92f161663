/*
 * Hands an object back without billing the work, through one of three windows. Which one depends
 * on the job: a quote without a bill asks for a reason and approval, no bill and nothing quoted
 * asks for a plain confirmation, and an existing bill goes through the cancellation that settles
 * the deposit. All three end in the same rendre, which writes the return and then reads the data
 * again.
 */
import { PackageOpen } from "lucide-react";
import type { IdPersonne } from "@/core/data/documents/formes";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { FenetreMotif } from "@/dialogs/approval/FenetreMotif";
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
  const { numero, objet, client, commandeId, total } = travail;
  // Both arguments are optional because the plain confirmation has neither a reason nor an
  // approver to give.
  const rendre = async (motif?: string, valideParId?: IdPersonne) => {
    await rendreSansTravail(travail, { parId: auteurCourant(), motif, valideParId });
    await relireDonnees();
  };
  // Put through enFrancais and not traduire, unlike the labels: the reason picked is handed on to
  // the write.
  const motifs = [
    enFrancais("Devis refusé"),
    enFrancais("Le client a renoncé"),
    enFrancais("Réparation impossible"),
  ];
  // Dropping a quote of 300 is treated as cancelling 300: it falls under ligne.annuler, with that
  // amount.
  if (!commandeId && total > 0)
    return (
      <FenetreMotif
        icone={PackageOpen}
        danger
        titre={traduire("Rendre sans facturer")}
        accord="ligne.annuler"
        montant={total}
        motifs={motifs}
        onValide={async (motif, valideParId) => {
          // Awaited before the notice and the closing, so a write that fails does neither.
          await rendre(motif, valideParId);
          notifier(traduire("Objet rendu"), { detail: joindre(numero, objet) });
          onFermer();
        }}
        onFermer={onFermer}
      >
        <p>{traduire("{objet} repart comme il est venu.", { objet })}</p>
      </FenetreMotif>
    );
  // Only a total of zero gets here, so there is no amount to approve.
  if (!commandeId)
    return (
      <FenetreConfirmation
        icone={PackageOpen}
        titre={traduire("Rendre sans facturer ?")}
        description={traduire("{objet} repart comme il est venu.", { objet })}
        confirmer={traduire("Rendre sans facturer")}
        renoncer={traduire("Retour")}
        agir={() => rendre()}
        onFermer={onFermer}
      />
    );
  // With a bill, the deposit has to be settled too. The notice says whether it was given back or
  // kept, and leaves that part out when there is no amount.
  return (
    <FenetreAnnulerAvecAcompte
      titre={traduire("Rendre sans facturer")}
      commandeId={commandeId}
      reference={numero}
      libelleAcompte={traduire("Acompte du dépôt {numero}", { numero })}
      client={client.nom}
      motifs={motifs}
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
