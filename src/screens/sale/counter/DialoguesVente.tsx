import { CircleX, PackageCheck, Percent, PiggyBank } from "lucide-react";
import { type ReactNode, Suspense } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexer, indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { DialogueMotifCodeGerant } from "@/dialogs/approval/DialogueMotifCodeGerant";
import { DialogueOptionsProduit } from "@/dialogs/articles/DialogueOptionsProduit";
import { DialogueEncaissement } from "@/dialogs/payment/DialogueEncaissement";
import { DialogueRetour } from "@/dialogs/till/DialogueRetour";
import { comptesClients } from "@/domain/customers/comptesClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { etatNumerosSerie } from "@/domain/stock/series";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { ChoixClientVente } from "../dialogs/ChoixClientVente";
import { ChoixTicketRetour } from "../dialogs/ChoixTicketRetour";
import { DialogueCommandeClient } from "../dialogs/DialogueCommandeClient";
import { DialogueNumeroSerie } from "../dialogs/DialogueNumeroSerie";
import { DialogueOrdonnance } from "../dialogs/DialogueOrdonnance";
import { GrilleVariantes } from "../dialogs/GrilleVariantes";
import { ListeCommandesClients } from "../dialogs/ListeCommandesClients";
import { ModifierLignePanier, Pesee, SaisiePrixLibre } from "../dialogs/SaisiesArticle";
import { AideRaccourcis } from "./AideRaccourcis";
import {
  annulerLigneEnregistree,
  appliquerRemise,
  choisirClientVente,
  quantiteMaxLigne,
  validerLignePanier,
} from "./actionsPanier";
import { ajouterAuPanier, ajouterAvecOptions, retirerLigne, seriesVente } from "./ajouterAuPanier";
import { autresRubriques } from "./autresRubriques";
import { ChoixUniteVente } from "./ChoixUniteVente";
import {
  commandesClientsOuvertes,
  enregistrerCommandeClient,
  versementPartiel,
} from "./commandesClientsVente";
import { ouvrirEncaissement, venteSoldee } from "./encaisserVente";
import {
  chiffresVente,
  clientVente,
  type DialogueVente,
  etatVente,
  fermerDialogue,
  niveauVendeur,
  ouvrirDialogue,
  vendeur,
} from "./etatVente";
import { focaliserRecherche } from "./focaliserRecherche";
import { DialoguePaniersEnAttente, reprendrePanier } from "./PaniersEnAttente";

type Dialogue<N extends DialogueVente["nom"]> = Extract<DialogueVente, { nom: N }>;

/** Closes the window first: what follows may open another one. */
const puis =
  <A extends unknown[]>(agir: (...args: A) => void) =>
  (...args: A) => {
    fermerDialogue();
    agir(...args);
  };

/** The one window that the sale has open. */
export function DialoguesVente(): ReactNode {
  const dialogue = etatVente((vente) => vente.dialogue);
  const onFermer = fermerDialogue;
  switch (dialogue?.nom) {
    case undefined:
      return null;
    case "pesee": {
      const { produit } = dialogue;
      return (
        <Pesee
          produit={produit}
          onPeser={puis((poids: number) => ajouterAuPanier(produit, { poids }))}
          onFermer={onFermer}
        />
      );
    }
    case "prixLibre": {
      const { produit } = dialogue;
      return (
        <SaisiePrixLibre
          produit={produit}
          onValider={puis((prix: number) => ajouterAuPanier(produit, { prix }))}
          onFermer={onFermer}
        />
      );
    }
    case "options": {
      const { produit } = dialogue;
      return (
        <DialogueOptionsProduit
          produit={produit}
          onAjouter={(choix, quantite, note) => ajouterAvecOptions(produit, choix, quantite, note)}
          onFermer={onFermer}
        />
      );
    }
    case "unites":
      return <ChoixUniteVente produit={dialogue.produit} />;
    case "variantes":
      return (
        <GrilleVariantes
          modele={dialogue.modele}
          variantes={dialogue.variantes}
          onChoisir={puis((variante: Produit) => ajouterAuPanier(variante))}
          onFermer={onFermer}
        />
      );
    case "serie":
      return <NumeroSerie {...dialogue} />;
    case "client":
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
    case "annulation": {
      const { ligne, ids } = dialogue;
      return (
        <DialogueMotifCodeGerant
          titre={traduire("Annuler {qte} × {nom}", { qte: ligne.qte, nom: ligne.nom })}
          icone={CircleX}
          danger
          besoinPinGerant={niveauVendeur("ligne.annuler") === "gerant"}
          utilisateurId={vendeur()._id}
          motifsRapides={[
            traduire("Erreur de saisie"),
            traduire("Client a changé d’avis"),
            traduire("Produit indisponible"),
          ]}
          onValide={(motif, valideParId) => annulerLigneEnregistree(ligne, ids, motif, valideParId)}
          onFermer={onFermer}
        />
      );
    }
    case "ordonnance": {
      const { commandeId, lignes } = dialogue;
      return (
        <DialogueOrdonnance
          commandeId={commandeId}
          lignes={lignes}
          onInscrite={() => ouvrirEncaissement(commandeId)}
          onFermer={onFermer}
        />
      );
    }
    case "encaissement": {
      const { commandeId } = dialogue;
      const client = etatVente.getState().clientId;
      return (
        <DialogueEncaissement
          commandeId={commandeId}
          clientFidele={client}
          clientSuggere={client}
          ecranVente
          onSolde={(vente) => {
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
      return (
        <ChoixTicketRetour
          onChoisir={(ticket) => ouvrirDialogue({ nom: "retour", ticket })}
          onFermer={onFermer}
        />
      );
    case "retour":
      return <DialogueRetour ticket={dialogue.ticket} onFermer={onFermer} />;
    case "facture": {
      const { facture: PanneauFacture } = autresRubriques;
      return (
        PanneauFacture && (
          <Suspense>
            <PanneauFacture ticket={dialogue.ticket} onFermer={onFermer} />
          </Suspense>
        )
      );
    }
    case "enAttente":
      return <DialoguePaniersEnAttente />;
    case "commandeClient": {
      const { clientId = "" } = etatVente.getState();
      return (
        <DialogueCommandeClient
          total={chiffresVente().aPayer}
          client={comptesClients(donneesLocales.getState()).get(clientId)?.client}
          onValider={enregistrerCommandeClient}
          onFermer={onFermer}
        />
      );
    }
    case "commandesClients":
      return <CommandesClients />;
    case "misesDeCote":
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
    case "aide":
      return <AideRaccourcis onFermer={onFermer} />;
  }
}

function NumeroSerie({ produit, article }: Dialogue<"serie">) {
  const etats = donneesLocales(etatNumerosSerie);
  const articles = donneesLocales((donnees) => donnees.articles);
  return (
    <DialogueNumeroSerie
      produit={produit}
      article={article}
      etats={etats}
      panier={seriesVente()}
      nomArticle={(id) => indexerParId(articles).get(id)?.nom ?? id}
      onChoisir={puis((numero: string) => ajouterAuPanier(produit, undefined, numero))}
      onFermer={fermerDialogue}
    />
  );
}

function Ligne({ index }: Dialogue<"ligne">) {
  const ligne = etatVente(({ panier }) => panier[index]);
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

function Remise({ id, montant, motif }: Dialogue<"remise">) {
  const commandeId = etatVente((vente) => vente.commandeId);
  const donnees = donneesLocales();
  if (!commandeId) return null;
  const { net, reste } = totauxCommande(donnees, commandeId);
  const saisi = Number(montant);
  const choisir = (texte: string) => ouvrirDialogue({ nom: "remise", id, montant: texte, motif });
  return (
    <DialogueMotifCodeGerant
      titre={traduire("Appliquer une remise")}
      icone={Percent}
      besoinPinGerant={niveauVendeur("remise.appliquer") === "gerant"}
      utilisateurId={vendeur()._id}
      motifsRapides={[...(motif ? [motif] : []), traduire("Client fidèle"), traduire("Geste commercial")]}
      verifier={() => (saisi > 0 && saisi <= reste ? undefined : traduire("Montant de la remise invalide."))}
      enfants={
        <div>
          <Champ
            libelle={traduire("Montant de la remise")}
            aide={traduire("Total actuel de l'addition : {montant}", { montant: formaterMontant(net) })}
          >
            <SaisieMontant autoFocus valeur={montant} onChange={choisir} />
          </Champ>
          <ChoixRapides
            className="mt-2.5"
            options={[5, 10].map((taux) => ({
              libelle: `${taux} %`,
              valeur: Math.round((net * taux) / 100),
            }))}
            actif={saisi}
            onChoisir={(valeur) => choisir(String(valeur))}
          />
        </div>
      }
      onValide={(raison, valideParId) => appliquerRemise(id, saisi, raison, valideParId)}
      onFermer={fermerDialogue}
    />
  );
}

function Versement({ commandeId, montant }: Dialogue<"versement">) {
  const fiche = donneesLocales(
    ({ commandesClients }) => indexer(commandesClients, "commandeId").get(commandeId)?.[0],
  );
  if (!fiche) return null;
  const { numero, client } = fiche;
  return (
    <DialogueEncaissement
      commandeId={commandeId}
      versement={{
        titre: traduire("Mise de côté {numero} · {client}", { numero, client: client.nom }),
        montant,
        onPartiel: (versement) => versementPartiel(commandeId, versement),
      }}
      onSolde={() => {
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
  const ouvertes = donneesLocales(commandesClientsOuvertes);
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
