/*
 * Cancels a set-aside order by giving the shared cancellation dialog its texts, its reasons and
 * its follow-up step. Through `apres` the order moves to the status "annule", and `notification`
 * words the result: the deposit is mentioned only when an amount is passed, as returned or kept
 * according to `rendu`.
 */
import { useUtilisateur } from "@/core/access/session";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { FenetreAnnulerAvecAcompte } from "@/dialogs/till/FenetreAnnulerAvecAcompte";
import type { CommandeClientSuivie } from "@/domain/orders/commandesClients";
import { suivreEmporter } from "@/writers/orders/commandes";

interface Proprietes {
  suivie: CommandeClientSuivie;
  onFermer: () => void;
}

export function FenetreAnnulerMiseDeCote({ suivie: { c }, onFermer }: Proprietes) {
  // Empty string when nobody is signed in; it accompanies the status change in `apres`.
  const parId = useUtilisateur()?._id ?? "";
  // Two ids with different uses: `_id` designates the followed order in `suivreEmporter`, while
  // `commandeId` goes to the shared dialog. Swapping them would target the wrong document.
  const { _id, numero, commandeId, client } = c;
  return (
    <FenetreAnnulerAvecAcompte
      titre={traduire("Annuler la mise de côté {numero}", { numero })}
      commandeId={commandeId}
      reference={numero}
      libelleAcompte={traduire("Acompte de la mise de côté {numero}", { numero })}
      client={client.nom}
      motifs={[
        enFrancais("Le client a renoncé"),
        enFrancais("Échéance dépassée"),
        enFrancais("Article indisponible"),
      ]}
      motifLigne={(motif) => enFrancais("Mise de côté annulée : {motif}", { motif })}
      regle={traduire("Selon la règle de la boutique.")}
      sansAcompte={traduire("Aucun acompte versé : les articles reviennent simplement en stock.")}
      apres={() => suivreEmporter(_id, "annule", parId)}
      notification={(rendu, montant) => ({
        titre: traduire("Mise de côté annulée"),
        detail: joindre(
          numero,
          traduire("articles remis en stock"),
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
