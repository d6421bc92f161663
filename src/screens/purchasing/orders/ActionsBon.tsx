/*
 * Renders the footer buttons of one order from its status, the person's rights and what
 * useEnvoiBon returns. That hook gives envoyer or nothing, and its mere presence switches on the
 * buttons to delete, edit and mark as sent. Sending is started here, while closing goes up through
 * onCloturer, and editing and receiving open another window through ouvrir.
 */
import { PackagePlus, Pencil } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { bonAttendu, type EtatBonCommande } from "@/domain/purchasing/bonsCommande";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import type { SuiteFenetre } from "../fenetres";
import type { CloturePossible } from "./FenetreCloturerBon";
import { useEnvoiBon } from "./useEnvoiBon";

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  etat: EtatBonCommande;
  message: string;
  telephone: string | undefined;
  /**
   * Tells the parent which closure is wanted; nothing is written until the confirmation window has
   * been accepted.
   */
  onCloturer: (motif: CloturePossible) => void;
}

/** What moves an order along, for who may. */
export function ActionsBon({ etat, message, telephone, onCloturer, ouvrir }: Proprietes) {
  const role = useRole();
  // Without envoyer an awaited order keeps its WhatsApp button, but as a plain link: the message
  // can be opened again and no new sending goes through the hook.
  const { occupe, envoyer } = useEnvoiBon(etat);
  const { bon, statut } = etat;
  // Cancelling an awaited order and settling a partial one need this right. Receiving asks for
  // stock.mouvement instead, so a person can have one without the other.
  const commande = aDroit(role, "stock.commande");
  const enCours = bonAttendu(etat);
  return (
    <>
      {(envoyer || (commande && enCours)) && (
        <Bouton variante="danger" onClick={() => onCloturer("annule")}>
          {envoyer ? traduire("Supprimer") : traduire("Annuler le bon")}
        </Bouton>
      )}
      {envoyer && (
        <Bouton icone={Pencil} onClick={() => ouvrir({ genre: "saisieBon", bonId: bon._id })}>
          {traduire("Modifier")}
        </Bouton>
      )}
      {commande && statut === "partielle" && (
        <Bouton onClick={() => onCloturer("solde")}>{traduire("Solder")}</Bouton>
      )}
      {envoyer && (
        <Bouton chargement={occupe} onClick={() => void envoyer("autre")}>
          {traduire("Marquer comme envoyé")}
        </Bouton>
      )}
      {(envoyer || enCours) && (
        <BoutonWhatsApp
          taille="md"
          href={lienWhatsAppLibre(telephone, message)}
          onClick={envoyer && (() => void envoyer("whatsapp"))}
        >
          WhatsApp
        </BoutonWhatsApp>
      )}
      {enCours && aDroit(role, "stock.mouvement") && (
        <Bouton
          variante="principal"
          icone={PackagePlus}
          onClick={() => ouvrir({ genre: "reception", bon: etat })}
        >
          {traduire("Réceptionner")}
        </Bouton>
      )}
    </>
  );
}
