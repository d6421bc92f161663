/*
 * Turns the window recorded in the sale state into the dialog on screen. That state has a single
 * slot, so opening a window replaces the one before, and each kind carries the data its dialog
 * needs. The switch picks the dialog and ties its answers to the cart, payment and order actions;
 * kinds that need live data or their own state have a small component below. Order matters in the
 * callbacks: an action that may open a window has to run after the current one is closed, or the
 * close would wipe out the new window.
 */
import { PackageCheck, PiggyBank } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { FenetreAnnulerLigne } from "@/dialogs/approval/FenetreAnnulerLigne";
import { FenetreRemise, partDe } from "@/dialogs/approval/FenetreRemise";
import { FenetreAccordArticle } from "@/dialogs/approval/ValidationArticleGerant";
import { FenetreQuestion } from "@/dialogs/articles/FenetreQuestion";
import { FactureTicket } from "@/dialogs/documents/FactureTicket";
import { LivraisonVente } from "@/dialogs/documents/LivraisonVente";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { FenetreSurLaChambre } from "@/dialogs/payments/FenetreSurLaChambre";
import { FenetreRetour } from "@/dialogs/till/FenetreRetour";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { ressourcesActives } from "@/domain/bookings/creneauxRdv";
import { additionPayee } from "@/domain/orders/additionPayee";
import { commandeClientDe, commandesClientsOuvertes } from "@/domain/orders/commandesClients";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { FenetreClientVente } from "../dialogs/FenetreClientVente";
import { FenetreCommandeClient } from "../dialogs/FenetreCommandeClient";
import { FenetreLignePanier, TAUX_REMISE_ARTICLE } from "../dialogs/FenetreLignePanier";
import { FenetreOrdonnance } from "../dialogs/FenetreOrdonnance";
import { FenetreTicketRetour } from "../dialogs/FenetreTicketRetour";
import { FenetreVariantes } from "../dialogs/FenetreVariantes";
import { ListeCommandesClients } from "../dialogs/ListeCommandesClients";
import {
  appliquerRemise,
  choisirClientVente,
  coutPourQuantite,
  prixPourQuantite,
  quantiteMaxLigne,
  validerLignePanier,
} from "./actionsPanier";
import { ajouterAuPanier, retirerLigne } from "./ajouterAuPanier";
import { enregistrerCommandeClient, versementPartiel } from "./commandesClientsVente";
import { avanceRecue, demanderOrdonnance, reprendreReglement, venteSoldee } from "./encaisserVente";
import {
  chiffresEnCours,
  clientEnCours,
  etatVente,
  type FenetreVente,
  fermerFenetre,
  niveauVendeur,
  ouvrirFenetre,
} from "./etatVente";
import { FenetreAide } from "./FenetreAide";
import { FenetreUniteVente } from "./FenetreUniteVente";
import { focaliserRecherche } from "./focaliserRecherche";
import { FenetrePaniersEnAttente, reprendrePanier } from "./PaniersEnAttente";
import { chambresPossibles, mettreSurLaChambre } from "./surLaChambre";

/**
 * Picks from the union the one window of the given kind, so that each component below receives
 * exactly the fields stored for it.
 */
type Ouverte<G extends FenetreVente["genre"]> = Extract<FenetreVente, { genre: G }>;

/** Closes the window first: what follows may open another one. */
const puis =
  <A extends unknown[]>(agir: (...args: A) => void) =>
  (...args: A) => {
    // Arguments are passed on untouched, and the action runs in the same call, right after the
    // slot is emptied.
    fermerFenetre();
    agir(...args);
  };

/** The one window that the sale has open. */
export function FenetresVente(): ReactNode {
  // Subscribes to the window alone: typing in the search or changing the cart does not render this
  // component again.
  const fenetre = useStore(etatVente, (vente) => vente.fenetre);
  const onFermer = fermerFenetre;
  // No window gives undefined, which is a case of its own. Each other case narrows the type, so
  // fields such as lignes or ticket can be read without checks.
  switch (fenetre?.genre) {
    case undefined:
      return null;
    case "question":
      return <FenetreQuestion {...fenetre.question} />;
    case "accord":
      return (
        <FenetreAccordArticle
          nom={fenetre.ligne.nom}
          lignes={[fenetre.ligne]}
          onAccorder={puis(fenetre.accorder)}
          onFermer={onFermer}
        />
      );
    case "unites":
      return <FenetreUniteVente produit={fenetre.produit} />;
    case "variantes":
      return (
        <FenetreVariantes
          modele={fenetre.modele}
          variantes={fenetre.variantes}
          onChoisir={puis((variante: Produit) => ajouterAuPanier(variante))}
          onFermer={onFermer}
        />
      );
    // Leaving without a choice also clears forfaitEnAttente, in the same update as the window, so
    // that the waiting package is not left over for a client picked later.
    case "client":
      return (
        <FenetreClientVente
          actuel={clientEnCours()}
          onChoisir={choisirClientVente}
          onFermer={() => etatVente.setState({ fenetre: undefined, forfaitEnAttente: undefined })}
        />
      );
    case "ligne":
      return <Ligne {...fenetre} />;
    case "remise":
      return <Remise {...fenetre} />;
    case "annulation":
      return (
        <FenetreAnnulerLigne
          ligne={fenetre.ligne}
          motifs={[
            enFrancais("Erreur de saisie"),
            enFrancais("Client a changé d'avis"),
            enFrancais("Produit indisponible"),
          ]}
          onFermer={onFermer}
        />
      );
    // The order number is taken from the window before it closes, so the payment can be resumed
    // for that same order once the slot is empty. The resumption is started without waiting for
    // it.
    case "ordonnance": {
      const { commandeId, lignes } = fenetre;
      return (
        <FenetreOrdonnance
          commandeId={commandeId}
          lignes={lignes}
          onInscrite={puis(() => void reprendreReglement(commandeId))}
          onFermer={onFermer}
        />
      );
    }
    case "encaissement":
      return <Encaissement {...fenetre} />;
    case "versement":
      return <Versement {...fenetre} />;
    // First step of a return: the chosen ticket opens the "retour" window directly, which takes
    // over the slot without a separate close.
    case "choixRetour":
      return (
        <FenetreTicketRetour
          onChoisir={(ticket) => ouvrirFenetre({ genre: "retour", ticket })}
          onFermer={onFermer}
        />
      );
    case "retour":
      return <FenetreRetour ticket={fenetre.ticket} onFermer={onFermer} />;
    case "facture":
      return <FactureTicket ticket={fenetre.ticket} onFermer={onFermer} />;
    case "livraison":
      return <LivraisonVente commandeId={fenetre.ticket.commandeId} onFermer={onFermer} />;
    case "enAttente":
      return <FenetrePaniersEnAttente />;
    // The amount passed as total is what remains to be paid on the current sale, so sums already
    // settled are not counted again.
    case "commandeClient":
      return (
        <FenetreCommandeClient
          total={chiffresEnCours().totaux.reste}
          clientVente={clientEnCours()}
          onValider={enregistrerCommandeClient}
          onFermer={onFermer}
        />
      );
    case "commandesClients":
      return <CommandesClients />;
    // Taking up a basket closes this list first, whereas a payment replaces it with the
    // "versement" window. No amount is given there, so montant stays undefined.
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
            onVersement={(commandeId) => ouvrirFenetre({ genre: "versement", commandeId })}
          />
        </Fenetre>
      );
    case "chambre":
      return <Chambre />;
    case "aide":
      return <FenetreAide onFermer={onFermer} />;
  }
}

/**
 * Payment of the current sale. Part payments are accepted when the order belongs to a file found
 * by dossierEnCours; otherwise versement is undefined.
 */
function Encaissement({ commandeId, enRoute }: Ouverte<"encaissement">) {
  // Read at render without subscribing, and an absent client is passed on as null.
  const client = etatVente.getState().clientId;
  // Looked up once, when the window mounts. Payments recorded meanwhile change the local data, and
  // a fresh lookup could switch the dialog out of its part payment mode halfway.
  const [reserve] = useState(() => dossierEnCours(donneesLocales.getState(), commandeId));
  return (
    <FenetreEncaissement
      commandeId={commandeId}
      client={client ?? null}
      ecranVente
      enRoute={enRoute}
      versement={
        reserve
          ? {
              titre: reserve,
              ouverte: true,
              // Goes with the order and the file title, since a part payment leaves the order open
              // and is not handled as a settled sale.
              onPartiel: (avance) => avanceRecue(commandeId, reserve, avance),
            }
          : undefined
      }
      onSolde={(vente) => {
        // The end of the sale is dealt with before the cursor returns to the search field, ready
        // for the next article.
        venteSoldee(commandeId, vente);
        focaliserRecherche();
      }}
      onFermer={fermerFenetre}
    />
  );
}

/**
 * Editing of one cart line, found by its position. Validation and removal use the same index.
 */
function Ligne({ index }: Ouverte<"ligne">) {
  // Undefined once the cart has no line at this position; the window then renders nothing, which
  // is why the reads below allow for a missing line.
  const ligne = useStore(etatVente, ({ panier }) => panier[index]);
  const { produits, ressources } = useListes();
  // A product with a duration counts as a service, and the active people are then offered to carry
  // it out. With no duration, or a product that is no longer found, the list is empty.
  const prestation = !!indexerParId(produits).get(ligne?.produitId ?? "")?.duree;
  return (
    ligne && (
      <FenetreLignePanier
        ligne={ligne}
        prixPour={(qte) => prixPourQuantite(ligne, qte)}
        coutPour={(qte) => coutPourQuantite(ligne, qte)}
        max={quantiteMaxLigne(ligne)}
        remise={niveauVendeur("remise.appliquer") !== undefined}
        personnes={prestation ? ressourcesActives(ressources, "personne") : []}
        onValider={(changee, taux) => validerLignePanier(index, changee, taux)}
        onRetirer={puis(() => retirerLigne(index))}
        onFermer={fermerFenetre}
      />
    )
  );
}

/**
 * Follows both the data and the sale, so the guests on offer and the busy state stay current while
 * the window is open.
 */
function Chambre() {
  const donnees = useListes();
  // The selector builds a new object at each call. useShallow compares its two fields, so other
  // changes in the sale do not look like a change here.
  const { commandeId, occupe } = useStore(
    etatVente,
    useShallow((vente) => ({ commandeId: vente.commandeId, occupe: vente.occupe })),
  );
  return (
    <FenetreSurLaChambre
      presents={chambresPossibles(donnees, commandeId)}
      occupe={occupe}
      onChoisir={mettreSurLaChambre}
      onFermer={fermerFenetre}
    />
  );
}

/**
 * Shared by both discount windows; the one for a single article puts its own reason ahead of
 * these.
 */
const motifsRemise = () => [enFrancais("Client fidèle"), enFrancais("Geste commercial")];

/**
 * Sends a discount either to the whole order or to one article. The id of the window travels to
 * appliquerRemise unchanged in both cases.
 */
function Remise({ id, article }: Ouverte<"remise">) {
  const commandeId = useStore(etatVente, (vente) => vente.commandeId);
  const donnees = useListes();
  // A discount needs an order to apply to. The check stands after the hooks because React requires
  // them to run in the same order at each render.
  if (!commandeId) return null;
  if (article) return <RemiseArticle id={id} article={article} commandeId={commandeId} />;
  // For the whole order, its totals are passed as they are; the article version narrows them to
  // one line.
  const totaux = totauxCommande(donnees, commandeId);
  return (
    <FenetreRemise
      totaux={totaux}
      aide={traduire("Total actuel : {montant}", { montant: formaterMontant(totaux.net) })}
      motifs={motifsRemise()}
      taux={[5, 10]}
      onAccorder={(part, motif, valideParId) => appliquerRemise(id, part, motif, valideParId)}
      onFermer={fermerFenetre}
    />
  );
}

/** Off one article, at what it costs with its offers. */
function RemiseArticle({
  id,
  article: { ligneId, taux, nom },
  commandeId,
}: Pick<Required<Ouverte<"remise">>, "id" | "article"> & { commandeId: string }) {
  const donnees = useListes();
  const ligne = indexerParId(donnees.lignes).get(ligneId);
  // The line can disappear from the data while the window is open; there is then nothing left to
  // discount.
  if (!ligne) return null;
  const net = additionPayee(donnees, commandeId).cout(ligne).montant;
  // Never above what the order still owes. A line of 8000 in an order with 3000 left gives 3000;
  // with 20000 left it gives 8000.
  const reste = Math.min(net, totauxCommande(donnees, commandeId).reste);
  // The rate asked for on the article is turned into a share of these two amounts and filled in
  // beforehand. On approval, lignes limits the discount to this one line; without it the share
  // would carry no link to the article.
  return (
    <FenetreRemise
      totaux={{ net, reste }}
      initial={partDe({ net, reste }, taux)}
      aide={`${nom} : ${formaterMontant(net)}`}
      motifs={[enFrancais("{taux} % sur {nom}", { taux, nom }), ...motifsRemise()]}
      taux={TAUX_REMISE_ARTICLE}
      onAccorder={(part, motif, valideParId) =>
        appliquerRemise(id, { ...part, lignes: [ligneId] }, motif, valideParId)
      }
      onFermer={fermerFenetre}
    />
  );
}

/**
 * Payment towards an order put aside. The montant of the window may be missing, and is then passed
 * on as undefined.
 */
function Versement({ commandeId, montant }: Ouverte<"versement">) {
  const fiche = useStore(donneesLocales, (donnees) => commandeClientDe(donnees, commandeId));
  // Nothing is shown when no client order matches the number, and the lines below can count on a
  // file with its client.
  if (!fiche) return null;
  const { numero, client } = fiche;
  return (
    <FenetreEncaissement
      commandeId={commandeId}
      versement={{
        titre: traduire("Mise de côté {numero} · {client}", { numero, client: client.nom }),
        montant,
        // A part payment stays with the order and takes this path; the last one, which clears the
        // balance, goes to onSolde.
        onPartiel: (versement) => versementPartiel(commandeId, versement),
      }}
      onSolde={() => {
        // When this call answers yes, the rest is skipped: closing here would also remove a window
        // it had opened, and the message to hand over the goods would come too soon.
        if (demanderOrdonnance(commandeId)) return;
        fermerFenetre();
        notifier(traduire("Mise de côté {numero} soldée", { numero }), {
          detail: traduire("Remettez les articles à {client}.", { client: client.nom }),
        });
      }}
      onFermer={fermerFenetre}
    />
  );
}

/**
 * Lists the open client orders, or explains where to create one. Unlike the window for articles
 * put aside, it names no section and offers no payment callback.
 */
const CommandesClients = () => {
  // Used here to choose between the list and the empty message; the list component is not given
  // these orders.
  const ouvertes = useStore(donneesLocales, commandesClientsOuvertes);
  return (
    <Fenetre
      titre={traduire("Commandes des clients")}
      description={traduire(
        "À préparer, prêtes, en livraison : par heure de retrait. Reprenez-en une pour l’encaisser.",
      )}
      icone={PackageCheck}
      taille="xl"
      onFermer={fermerFenetre}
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
