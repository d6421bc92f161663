/*
 * Asks which bill should receive the articles in the list, and acts on the answer. The choices are
 * the open bills of this table, the bill that took in the list's former one if it is now
 * elsewhere, and a new bill. An existing bill goes through usePorterListe; a new one clears the
 * link kept in etatCommande and changes the address.
 */
import { useNavigate } from "react-router";
import type { Collections } from "@/core/data/documents/collections";
import { traduire } from "@/core/i18n/traduire";
import { additionsEnCours, additionsTable } from "@/domain/orders/additionsEnCours";
import { commandePrincipale } from "@/domain/orders/commandes";
import { libelleAddition, libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { parametresAddition } from "./commandesGardees";
import { etatCommande } from "./etatCommande";
import { usePorterListe } from "./useAdditionListe";

interface Proprietes {
  donnees: Collections;
  tableId: string;
}

/** In place of the send buttons when the bill of the list was settled or merged elsewhere: whose articles are they? */
export function ChoixAddition({ donnees, tableId }: Proprietes) {
  const naviguer = useNavigate();
  const porter = usePorterListe();
  const { pour } = etatCommande.getState();
  const ici = additionsTable(donnees, tableId);
  // Follows a merged bill to the one that now holds it. If the list has no bill, this stays
  // undefined and matches nothing below.
  const jointe = pour && commandePrincipale(donnees, pour);
  // Kept only while it is still open, and left out when it is on this table, where it would get a
  // second button.
  const ailleurs = additionsEnCours(donnees).filter((une) => une._id === jointe && !ici.includes(une));
  // Unlinks the list from its former bill before the address changes, so the screen that follows
  // does not find the old link again.
  const ouvrirNouvelle = () => {
    etatCommande.setState({ pour: undefined });
    // On a table that is free again, the next bill is simply its own.
    const parametres = ici.length ? parametresAddition({ nouvelle: "" }) : {};
    return naviguer(routeTable(tableId, parametres), { replace: true });
  };
  return (
    <div className="flex flex-col gap-2 not-first:mt-3">
      <Encart ton="alerte">
        {pour && !ici.some(({ _id }) => _id === pour)
          ? traduire(
              "L’addition de ces articles a été réglée ou réunie à une autre entre-temps. Choisissez celle qui les reçoit.",
            )
          : traduire("Cette table a une autre addition. Choisissez celle qui reçoit ces articles.")}
      </Encart>
      <div className="flex flex-wrap gap-2 *:grow">
        {ici.map((une) => (
          <Bouton key={une._id} onClick={() => porter(une._id)}>
            {libelleAddition(donnees, une)}
          </Bouton>
        ))}
        {ailleurs.map(({ _id }) => (
          <Bouton key={_id} onClick={() => porter(_id)}>
            {libelleTableCommande(donnees, _id)}
          </Bouton>
        ))}
        <Bouton onClick={ouvrirNouvelle}>{traduire("Nouvelle addition")}</Bouton>
      </div>
    </div>
  );
}
