import { Copy, PackagePlus, Pencil } from "lucide-react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import type { EnvoiBon } from "@/core/data/documents/stock";
import { relireDonnees } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { bonEnCours, type EtatBonCommande } from "@/domain/stock/commandesEnCours";
import { Bouton, BoutonIcone, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { useEcriture } from "@/ui/forms/useEcriture";
import { marquerBonEnvoye } from "@/writers/stock/bonsCommande";
import type { SuiteFenetre } from "../fenetres";
import type { CloturePossible } from "./CloturerBon";

async function copier(texte: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(texte);
    notifier(traduire("Message copié"));
  } catch {
    notifier(traduire("Copie impossible"), { ton: "erreur" });
  }
}

interface Proprietes extends Pick<SuiteFenetre, "ouvrir"> {
  etat: EtatBonCommande;
  message: string;
  telephone: string | undefined;
  onCloturer: (motif: CloturePossible) => void;
}

/** What moves an order along, for who may. */
export function ActionsBon({ etat, message, telephone, onCloturer, ouvrir }: Proprietes) {
  const role = useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur?.role);
  const { occupe, ecrire } = useEcriture();
  const { bon, statut } = etat;
  const commande = aDroit(role, "stock.commande");
  const brouillon = commande && statut === "brouillon";
  const enCours = bonEnCours(etat);
  const envoyer = (canal: EnvoiBon["canal"]) =>
    ecrire(async () => {
      await marquerBonEnvoye(bon, canal, auteurCourant());
      notifier(traduire("Bon envoyé au fournisseur"), { detail: joindre(bon.numero, bon.fournisseur) });
      await relireDonnees();
    }, traduire("Envoi non enregistré"));
  return (
    <>
      {(brouillon || (commande && enCours)) && (
        <Bouton variante="danger" onClick={() => onCloturer("annule")}>
          {brouillon ? traduire("Supprimer") : traduire("Annuler")}
        </Bouton>
      )}
      {brouillon && (
        <Bouton icone={Pencil} onClick={() => ouvrir({ genre: "saisieBon", bonId: bon._id })}>
          {traduire("Modifier")}
        </Bouton>
      )}
      {commande && statut === "partielle" && (
        <Bouton onClick={() => onCloturer("solde")}>{traduire("Solder")}</Bouton>
      )}
      {brouillon && (
        <Bouton chargement={occupe} onClick={() => void envoyer("autre")}>
          {traduire("Marquer comme envoyé")}
        </Bouton>
      )}
      <BoutonIcone
        icone={Copy}
        variante="secondaire"
        libelle={traduire("Copier le message")}
        className="size-11"
        onClick={() => void copier(message)}
      />
      {(brouillon || enCours) && (
        <BoutonWhatsApp
          taille="md"
          href={lienWhatsAppLibre(telephone, message)}
          onClick={brouillon ? () => void envoyer("whatsapp") : undefined}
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
