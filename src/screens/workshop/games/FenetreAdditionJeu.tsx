/*
 * Moves the bill of a game onto the open bill of a table. The candidates come from
 * additionsAReunir, with those that seem to belong to the client put first, and each shows its net
 * total. A press merges the bills, rereads the local data, tells the user and closes, all inside
 * `confirmer`, which also provides the busy flag and the error shown at the bottom.
 */
import { Utensils } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { sansAccents } from "@/core/settings/textes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { additionsAReunir } from "@/domain/service/tablesSalle";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { reunirCommandes } from "@/writers/orders/commandes";
import type { SuiteJeux } from "./fenetres";

/** The table whose ticket holds the game too. One press is enough: the game waits under "À encaisser" until then. */
export function FenetreAdditionJeu({ commandeId, onFermer }: { commandeId: string } & SuiteJeux) {
  const donnees = useListes();
  const { occupe, erreur, confirmer } = useConfirmation();
  // Read once, when the window opens, through the state initialiser. The order of the choices thus
  // stays put under the finger even if the session changes while the window is open. A session
  // without a client gives an empty string.
  const [client] = useState(() =>
    sansAccents(indexer(donnees.seances, "commandeId").get(commandeId)?.[0]?.client ?? ""),
  );
  // The empty name is ruled out first, because any string includes the empty string and each bill
  // would then count as a match. A part of the label is enough to match.
  const duClient = (libelle: string) => client !== "" && sansAccents(libelle).includes(client);
  // Matches count 1 and the others 0, in descending order: with b a match and a not, 1 - 0 is
  // positive and b goes first. Equal ones keep the order they came in, as the sort is stable.
  const additions = additionsAReunir(donnees, commandeId).sort(
    (a, b) => Number(duClient(b.libelle)) - Number(duClient(a.libelle)),
  );
  return (
    <Fenetre
      titre={traduire("Mettre sur une addition")}
      description={traduire("La table paie tout sur un seul ticket.")}
      icone={Utensils}
      retenue={occupe}
      onFermer={onFermer}
    >
      {additions.length > 0 ? (
        <GroupeChoix
          libelle={traduire("Additions en cours")}
          valeur={undefined}
          options={additions.map(({ commande, libelle }) => ({
            id: commande._id,
            libelle,
            detail: formaterMontant(totauxCommande(donnees, commande._id).net),
          }))}
          onChoisir={(id) =>
            confirmer(async () => {
              const libelle = additions.find(({ commande }) => commande._id === id)?.libelle ?? "";
              // The game's bill goes into the chosen one, not the other way round. Closing comes
              // last, so a write that throws leaves the window open for another try.
              await reunirCommandes(donnees, { commandeId, dans: id, detail: libelle }, auteurCourant());
              await relireDonnees();
              notifier(traduire("Partie mise sur l’addition"), { detail: libelle });
              onFermer();
            })
          }
        />
      ) : (
        <Encart>{traduire("Aucune addition en cours : encaissez la partie.")}</Encart>
      )}
      <Refus>{erreur}</Refus>
    </Fenetre>
  );
}
