/*
 * Draws the window that the sale screen has open, chosen by the dialogue field of the sale's
 * state. Opening, replacing and closing a window are all changes of that one field, so two can't
 * stand open together, and a step such as picking a ticket for a return moves on by setting the
 * next one. Windows that need live data are small components of their own below, which subscribe
 * to just what they show. Actions that may open a further window are wrapped in puis.
 */
import { PackageCheck, PiggyBank } from "lucide-react";
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { DialogueAnnulationLigne } from "@/dialogs/approval/DialogueAnnulationLigne";
import { DialogueRemise } from "@/dialogs/approval/DialogueRemise";
import { FenetreQuestion } from "@/dialogs/articles/FenetreQuestion";
import { FactureTicket } from "@/dialogs/documents/FactureTicket";
import { LivraisonVente } from "@/dialogs/documents/LivraisonVente";
import { DialogueEncaissement } from "@/dialogs/payments/DialogueEncaissement";
import { DialogueSurLaChambre } from "@/dialogs/payments/DialogueSurLaChambre";
import { DialogueRetour } from "@/dialogs/till/DialogueRetour";
import { commandeClientDe, commandesClientsOuvertes } from "@/domain/orders/commandesClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { ChoixClientVente } from "../dialogs/ChoixClientVente";
import { ChoixTicketRetour } from "../dialogs/ChoixTicketRetour";
import { DialogueCommandeClient } from "../dialogs/DialogueCommandeClient";
import { DialogueOrdonnance } from "../dialogs/DialogueOrdonnance";
import { GrilleVariantes } from "../dialogs/GrilleVariantes";
import { ListeCommandesClients } from "../dialogs/ListeCommandesClients";
import { ModifierLignePanier } from "../dialogs/ModifierLignePanier";
import { AideRaccourcis } from "./AideRaccourcis";
import { appliquerRemise, choisirClientVente, quantiteMaxLigne, validerLignePanier } from "./actionsPanier";
import { ajouterAuPanier, retirerLigne } from "./ajouterAuPanier";
import { ChoixUniteVente } from "./ChoixUniteVente";
import { enregistrerCommandeClient, versementPartiel } from "./commandesClientsVente";
import { reprendreReglement, venteSoldee } from "./encaisserVente";
import {
  chiffresVente,
  clientVente,
  type DialogueVente,
  etatVente,
  fermerDialogue,
  niveauVendeur,
  ouvrirDialogue,
} from "./etatVente";
import { focaliserRecherche } from "./focaliserRecherche";
import { DialoguePaniersEnAttente, reprendrePanier } from "./PaniersEnAttente";
import { chambresPossibles, mettreSurLaChambre } from "./surLaChambre";

/**
 * Gives the variant of the union with that name, so each small component receives exactly the
 * fields its window was opened with.
 */
type Dialogue<N extends DialogueVente["nom"]> = Extract<DialogueVente, { nom: N }>;

/** Closes the window first: what follows may open another one. */
const puis =
  <A extends unknown[]>(agir: (...args: A) => void) =>
  (...args: A) => {
    // In the reverse order, this call would wipe out the window that the action had just opened.
    fermerDialogue();
    agir(...args);
  };

/** The one window that the sale has open. */
export function DialoguesVente(): ReactNode {
  // Subscribes to the dialogue alone, so a change of the cart doesn't redraw the open window from
  // here. Values read by plain calls in the cases below are those of the moment of drawing.
  const dialogue = useStore(etatVente, (vente) => vente.dialogue);
  const onFermer = fermerDialogue;
  switch (dialogue?.nom) {
    case undefined:
      return null;
    case "question":
      return <FenetreQuestion {...dialogue.question} />;
    case "unites":
      return <ChoixUniteVente produit={dialogue.produit} />;
    // The arrow passes on the variant alone, so further arguments from the grid can't reach
    // ajouterAuPanier.
    case "variantes":
      return (
        <GrilleVariantes
          modele={dialogue.modele}
          variantes={dialogue.variantes}
          onChoisir={puis((variante: Produit) => ajouterAuPanier(variante))}
          onFermer={onFermer}
        />
      );
    case "client":
      // Giving up the choice of a customer also drops the package that was waiting for one; the
      // plain fermerDialogue would not say so. The choice itself isn't wrapped in puis, as what
      // follows is up to choisirClientVente.
      return (
        <ChoixClientVente
          actuel={clientVente()}
          onChoisir={choisirClientVente}
          onFermer={() => etatVente.setState({ dialogue: undefined, forfaitEnAttente: undefined })}
        />
      );
    case "ligne":
      return <Ligne {...dialogue} />;
    case "remise":
      return <Remise {...dialogue} />;
    case "annulation":
      return (
        <DialogueAnnulationLigne
          ligne={dialogue.ligne}
          motifsRapides={[
            traduire("Erreur de saisie"),
            traduire("Client a changé d'avis"),
            traduire("Produit indisponible"),
          ]}
          onFermer={onFermer}
        />
      );
    case "ordonnance": {
      const { commandeId, lignes } = dialogue;
      // Once the prescription is entered, the window closes and the payment it had interrupted
      // resumes for the same order. The id was taken out of the dialogue beforehand, so closing
      // doesn't lose it.
      return (
        <DialogueOrdonnance
          commandeId={commandeId}
          lignes={lignes}
          onInscrite={puis(() => void reprendreReglement(commandeId))}
          onFermer={onFermer}
        />
      );
    }
    case "encaissement": {
      const { commandeId, enRoute } = dialogue;
      // Read once without subscribing: the payment window gets the customer known when it is
      // drawn, both as the loyal customer and as the suggested one.
      const client = etatVente.getState().clientId;
      return (
        <DialogueEncaissement
          commandeId={commandeId}
          clientFidele={client}
          clientSuggere={client}
          ecranVente
          enRoute={enRoute}
          onSolde={(vente) => {
            // The sale is wrapped up before the focus goes back to the search field, ready for the
            // next article. The window isn't closed here, so that belongs to venteSoldee.
            venteSoldee(commandeId, vente);
            focaliserRecherche();
          }}
          onFermer={onFermer}
        />
      );
    }
    case "versement":
      return <Versement {...dialogue} />;
    case "choixRetour":
      // Picking a ticket replaces this window with the return itself; the ticket travels in the
      // dialogue, and no separate state is kept between the two steps.
      return (
        <ChoixTicketRetour
          onChoisir={(ticket) => ouvrirDialogue({ nom: "retour", ticket })}
          onFermer={onFermer}
        />
      );
    case "retour":
      return <DialogueRetour ticket={dialogue.ticket} onFermer={onFermer} />;
    case "facture":
      return <FactureTicket ticket={dialogue.ticket} onFermer={onFermer} />;
    // Unlike the return and the invoice, the delivery needs only the order behind the ticket, not
    // the ticket.
    case "livraison":
      return <LivraisonVente commandeId={dialogue.ticket.commandeId} onFermer={onFermer} />;
    case "enAttente":
      return <DialoguePaniersEnAttente />;
    case "commandeClient":
      // The total handed over is what remains to be paid, not the full price of the sale.
      return (
        <DialogueCommandeClient
          total={chiffresVente().totaux.reste}
          clientVente={clientVente()}
          onValider={enregistrerCommandeClient}
          onFermer={onFermer}
        />
      );
    case "commandesClients":
      return <CommandesClients />;
    case "misesDeCote":
      // Resuming a set-aside order closes this window first, as its cart takes over the screen. A
      // payment needs no closing, because opening "versement" takes the place of this window.
      return (
        <Fenetre
          titre={traduire("Mises de côté")}
          description={traduire("Articles réservés, acomptes versés, reste à verser et échéance.")}
          icone={PiggyBank}
          taille="xl"
          onFermer={onFermer}
        >
          <ListeCommandesClients
            section="misesDeCote"
            onReprendre={puis(reprendrePanier)}
            onVersement={(commandeId) => ouvrirDialogue({ nom: "versement", commandeId })}
          />
        </Fenetre>
      );
    case "chambre":
      return <Chambre />;
    case "aide":
      return <AideRaccourcis onFermer={onFermer} />;
  }
}

function Ligne({ index }: Dialogue<"ligne">) {
  // Follows the line live by its place in the cart. If nothing stands at that index any more, the
  // result is undefined and the window disappears.
  const ligne = useStore(etatVente, ({ panier }) => panier[index]);
  // Removal closes the window before it touches the cart: otherwise the next line could slide into
  // the same index and appear in the open window. Any level for discounts unlocks the discount
  // field, even one that isn't full permission, since the test is against undefined.
  return (
    ligne && (
      <ModifierLignePanier
        ligne={ligne}
        max={quantiteMaxLigne(ligne)}
        remise={niveauVendeur("remise.appliquer") !== undefined}
        onValider={(quantite, remise) => validerLignePanier(index, quantite, remise)}
        onRetirer={puis(() => retirerLigne(index))}
        onFermer={fermerDialogue}
      />
    )
  );
}

function Chambre() {
  const donnees = useListes();
  // The selector returns a fresh object each time; useShallow compares its two fields, so typing
  // elsewhere in the sale doesn't redraw the window.
  const { commandeId, occupe } = useStore(
    etatVente,
    useShallow((vente) => ({ commandeId: vente.commandeId, occupe: vente.occupe })),
  );
  return (
    <DialogueSurLaChambre
      presents={chambresPossibles(donnees, commandeId)}
      occupe={occupe}
      onChoisir={mettreSurLaChambre}
      onFermer={fermerDialogue}
    />
  );
}

function Remise({ id, montant, motif }: Dialogue<"remise">) {
  const commandeId = useStore(etatVente, (vente) => vente.commandeId);
  const donnees = useListes();
  // A discount is computed on the totals of an order, so without an order id there is nothing to
  // show. The return stands after the hooks because React needs them called in the same order at
  // each render.
  if (!commandeId) return null;
  const totaux = totauxCommande(donnees, commandeId);
  // The reason that came with the dialogue, if there is one, leads the quick choices: three
  // buttons with it, two without. The id is handed back to appliquerRemise untouched, along with
  // who approved the discount.
  return (
    <DialogueRemise
      totaux={totaux}
      initial={montant}
      aide={traduire("Total actuel de l'addition : {montant}", { montant: formaterMontant(totaux.net) })}
      motifsRapides={[...(motif ? [motif] : []), traduire("Client fidèle"), traduire("Geste commercial")]}
      taux={[5, 10]}
      onAccorder={(remise, raison, valideParId) => appliquerRemise(id, remise, raison, valideParId)}
      onFermer={fermerDialogue}
    />
  );
}

function Versement({ commandeId, montant }: Dialogue<"versement">) {
  // Looked up in the local data and not in the current sale: the order being paid here needn't be
  // the one in the cart.
  const fiche = useStore(donneesLocales, (donnees) => commandeClientDe(donnees, commandeId));
  if (!fiche) return null;
  const { numero, client } = fiche;
  // The versement option turns the ordinary payment window into one for an instalment, with its
  // own title and a suggested amount that may be absent.
  return (
    <DialogueEncaissement
      commandeId={commandeId}
      versement={{
        titre: traduire("Mise de côté {numero} · {client}", { numero, client: client.nom }),
        montant,
        // An instalment that leaves something to pay takes this path, while the one that clears
        // the balance goes through onSolde.
        onPartiel: (versement) => versementPartiel(commandeId, versement),
      }}
      onSolde={() => {
        // Closes before notifying, so the reminder to hand over the articles doesn't come up
        // behind the payment window.
        fermerDialogue();
        notifier(traduire("Mise de côté {numero} soldée", { numero }), {
          detail: traduire("Remettez les articles à {client}.", { client: client.nom }),
        });
      }}
      onFermer={fermerDialogue}
    />
  );
}

const CommandesClients = () => {
  // The function serves directly as the selector, so it has to return the same array for unchanged
  // data: useStore compares by identity.
  const ouvertes = useStore(donneesLocales, commandesClientsOuvertes);
  return (
    <Fenetre
      titre={traduire("Commandes des clients")}
      description={traduire(
        "À préparer, prêtes, en livraison : par heure de retrait. Reprenez-en une pour l’encaisser.",
      )}
      icone={PackageCheck}
      taille="xl"
      onFermer={fermerDialogue}
    >
      {ouvertes.length > 0 ? (
        <ListeCommandesClients onReprendre={puis(reprendrePanier)} />
      ) : (
        <p className="text-sm text-encre-3">
          {traduire("Aucune commande de client en cours. Depuis le panier : « Commande client ».")}
        </p>
      )}
    </Fenetre>
  );
};
