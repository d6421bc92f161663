/*
 * Draws the cart side of the counter sale: a title telling where the sale comes from, the customer
 * button, the lines, and the footer with totals and actions. One object from useVente feeds it,
 * handed whole to the customer button, the empty state and the footer, so they work on the same
 * figures. Clicks never edit that object: they go through etatVente, ouvrirFenetre, occuper or an
 * imported action, and the hook brings the result back. After a settled sale, while the current
 * one counts no article, another screen replaces the whole panel.
 */
import { ChevronRight, FileText, Printer, ShoppingCart, UserRound } from "lucide-react";
import type { Collections } from "@/core/data/documents/collections";
import type { Remise } from "@/core/data/documents/ventes";
import { indexer, indexerParId } from "@/core/data/listes";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles, formaterNombre } from "@/core/settings/nombres";
import { formaterTelephone } from "@/core/settings/telephones";
import { imprimerTicketVente } from "@/devices/output/imprimerTicketVente";
import { libelleDossier } from "@/domain/bookings/commandesAutresModules";
import { comptesClients } from "@/domain/customers/comptesClients";
import { devisDeCommande } from "@/domain/documents/devis";
import { remisesCommande } from "@/domain/orders/additionPayee";
import { commandeClientDe } from "@/domain/orders/commandesClients";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { useDerniereLigneVisible } from "@/ui/blocks/derniereLigneVisible";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes } from "@/ui/theme/classes";
import { viderPanier } from "./actionsPanier";
import { CarteLigneEnregistree, CarteLignePanier } from "./CarteLignePanier";
import { EcranVenteSoldee } from "./EcranVenteSoldee";
import { laisserVente } from "./enregistrerPanier";
import { etatVente, occuper, ouvrirFenetre, useVente } from "./etatVente";
import { ForfaitsClientVente } from "./ForfaitsVente";
import { focaliserRecherche } from "./focaliserRecherche";
import { PiedPanier } from "./PiedPanier";

type Vente = ReturnType<typeof useVente>;

/** Where the sale comes from. */
function titreVente(donnees: Collections, commandeId: string | undefined): string {
  // Without an order there is nothing to look up. From here on the first match wins: customer
  // order, session, quote, then whatever label another module gives.
  if (!commandeId) return traduire("Panier");
  const fiche = commandeClientDe(donnees, commandeId);
  if (fiche) return traduire("Commande {numero} · {nom}", { numero: fiche.numero, nom: fiche.client.nom });
  // Sessions are grouped by order and the first of the group names the sale. If its station is no
  // longer among the resources, the name is left empty rather than failing.
  const seance = indexer(donnees.seances, "commandeId").get(commandeId)?.[0];
  if (seance)
    return traduire("Séance · {jeu}", {
      jeu: indexerParId(donnees.ressources).get(seance.posteId)?.nom ?? "",
    });
  // The company name comes before the person's. The || also skips an empty company, which ?? would
  // have shown as a blank.
  const devis = devisDeCommande(donnees, commandeId);
  if (devis)
    return traduire("Devis {numero} · {client}", {
      numero: devis.numero,
      client: devis.client.entreprise || devis.client.nom,
    });
  return libelleDossier(donnees, commandeId) ?? traduire("Panier repris");
}

/** What a discount says below the lines that it is for. */
function avantagesLignes({ forfait, lignes, taux, montant }: Remise): [ligneId: string, texte: string][] {
  // The package is tested first, so a discount that comes from one shows the package number and
  // never its rate or amount.
  if (forfait) {
    const texte = traduire("payé par le forfait {numero}", { numero: forfait.numero });
    return forfait.lignes.map(({ ligneId }) => [ligneId, texte]);
  }
  // A discount on the whole order lists no lines and so yields no pairs, leaving its mention to
  // the totals. Otherwise each line gets the same text: a rate of 10 gives "−10 %", while a
  // missing or zero rate falls back to the formatted amount.
  return (lignes ?? []).map((id) => [
    id,
    taux ? `−${formaterNombre(taux)} %` : `− ${formaterMontant(montant)}`,
  ]);
}

export function PanneauPanier() {
  const vente = useVente();
  // The ref sits on the list, which is only drawn when the sale counts articles; with none,
  // PanierVide takes its place.
  const liste = useDerniereLigneVisible<HTMLUListElement>(vente.panier);
  const { donnees, commandeId, panier, partis, occupe, venteFaite, chiffres } = vente;
  const { nombre, enregistrees } = chiffres;
  // Both conditions are needed. As soon as the next sale counts an article the cart shows again,
  // even if venteFaite is still set, so a seller can go on without dismissing the settled sale.
  if (venteFaite && !nombre) {
    // The ticket's id serves as key below, so another settled sale mounts a fresh screen instead
    // of inheriting the state of the previous one.
    const { ticket } = venteFaite;
    return (
      <EcranVenteSoldee
        key={ticket._id}
        vente={venteFaite}
        caissier={utilisateurCourant().nom}
        onPapier={(genre) => ouvrirFenetre({ genre, ticket })}
        onSuivante={() => {
          // Clearing venteFaite makes the test above fail, which brings the cart back; the search
          // field then takes the focus for the next article.
          etatVente.setState({ venteFaite: undefined });
          focaliserRecherche();
        }}
      />
    );
  }

  // Maps a line id to the words shown under that line. Ids exist only on saved lines, so only
  // those receive an avantage below. If two discounts name the same line, the Map keeps the later
  // one.
  const avantages = new Map(
    (commandeId ? remisesCommande(donnees, commandeId).ecrites : []).flatMap(avantagesLignes),
  );
  // The header button depends on what would be lost: with unsaved lines it empties the cart,
  // otherwise an open order can be left for a new sale. The list runs from saved lines to those in
  // partis to the cart. Only cart lines get an index, their position in panier, which is how
  // validerLignePanier finds a line to change, so the array must not be sorted or filtered here.
  return (
    <div className="flex h-full min-h-0 flex-col">
      <div className="flex flex-col gap-1.5 px-4 pt-2 pb-1 sm:px-5">
        <header className="flex items-center gap-3">
          <TuileIcone icone={ShoppingCart} />
          <div className="min-w-0 flex-1">
            <h2 className="line-clamp-2 text-titre leading-5 font-semibold wrap-anywhere">
              {titreVente(donnees, commandeId)}
            </h2>
            <p className="chiffres text-xs text-encre-3">{compterArticles(nombre)}</p>
          </div>
          {panier.length > 0 ? (
            <Bouton variante="fantome" taille="sm" disabled={occupe} onClick={viderPanier}>
              {traduire("Vider")}
            </Bouton>
          ) : (
            commandeId && (
              <Bouton variante="fantome" taille="sm" disabled={occupe} onClick={() => occuper(laisserVente)}>
                {traduire("Nouvelle vente")}
              </Bouton>
            )
          )}
        </header>
        <BoutonClient {...vente} />
        <ForfaitsClientVente />
      </div>

      {nombre > 0 ? (
        <ul
          ref={liste}
          aria-label={traduire("Articles de la vente")}
          className="min-h-0 flex-1 overflow-y-auto px-4 max-lg:max-h-[45dvh] sm:px-5 lg:overscroll-contain"
        >
          {enregistrees.map((ligne) => (
            <CarteLigneEnregistree
              key={ligne._id}
              ligne={ligne}
              donnees={donnees}
              avantage={avantages.get(ligne._id)}
            />
          ))}
          {partis.map((ligne, i) => (
            <CarteLignePanier key={`envoi ${i}`} ligne={ligne} donnees={donnees} />
          ))}
          {panier.map((ligne, i) => (
            <CarteLignePanier key={i} ligne={ligne} donnees={donnees} index={i} />
          ))}
        </ul>
      ) : (
        <PanierVide {...vente} />
      )}

      <PiedPanier {...vente} />
    </div>
  );
}

function BoutonClient({ donnees, client }: Vente) {
  // A customer without an account entry counts as owing nothing, and so does a walk-in.
  const du = client ? (comptesClients(donnees).get(client._id)?.du ?? 0) : 0;
  // One line of detail, the most pressing first: a customer who owes 5000 and has a phone shows
  // the debt, not the number. The phone appears only when nothing is owed.
  const detail = !client
    ? traduire("Choisir un client : ardoise, fidélité, prix de gros")
    : du > 0
      ? traduire("Ardoise : {montant}", { montant: formaterMontant(du) })
      : client.telephone
        ? formaterTelephone(client.telephone)
        : traduire("Client enregistré");
  // The same window opens whether or not a customer is set. Without a tarif there is no badge; any
  // value other than "gros" reads as half wholesale.
  return (
    <button
      type="button"
      onClick={() => ouvrirFenetre({ genre: "client" })}
      className="flex w-full items-center gap-3 rounded-xl border border-trait px-2 py-0.5 text-left transition-colors hover:border-trait-fort hover:bg-surface-2"
    >
      {client ? (
        <AvatarTeinte nom={client.nom} />
      ) : (
        <span className="grid size-10 shrink-0 place-items-center rounded-full bg-surface-2 text-encre-3">
          <UserRound className="size-4.5" />
        </span>
      )}
      <span className="min-w-0 flex-1">
        <span className="block truncate text-petit leading-5 font-medium">
          {client?.nom ?? traduire("Client de passage")}
        </span>
        <span
          className={classes(
            "chiffres block truncate text-xs leading-4",
            du > 0 ? "text-laiton" : "text-encre-3",
          )}
        >
          {detail}
        </span>
      </span>
      {client?.tarif && (
        <Pastille ton="succes">{client.tarif === "gros" ? traduire("Gros") : traduire("Demi-gros")}</Pastille>
      )}
      <ChevronRight className="size-4 text-encre-3" />
    </button>
  );
}

function PanierVide({ donnees, derniereSoldee }: Vente) {
  // When no ticket is found for the last settled order, the block with its number and reprint
  // buttons is left out.
  const { ticket } = ticketDeCommande(donnees.tickets, derniereSoldee);
  // The invoice goes through a window that receives the ticket, whereas the receipt prints
  // straight away, under the name of the user signed in at the moment of the click.
  return (
    <div className="min-h-0 flex-1 overflow-y-auto px-4 sm:px-5">
      <EtatVide
        icone={ShoppingCart}
        titre={traduire("Panier vide")}
        description={traduire("Scannez un article ou choisissez-le dans la liste.")}
      />
      {ticket && (
        <div className="rounded-xl border border-trait p-3.5">
          <p className="text-xs text-encre-3">{traduire("Dernière vente")}</p>
          <p className="chiffres flex justify-between gap-3 text-sm font-semibold">
            <span>{ticket.numero}</span>
            <span>
              <Montant valeur={ticket.net} />
            </span>
          </p>
          <div className="mt-2.5 flex gap-2 *:flex-1">
            <Bouton taille="sm" icone={FileText} onClick={() => ouvrirFenetre({ genre: "facture", ticket })}>
              {traduire("Facture")}
            </Bouton>
            <Bouton
              taille="sm"
              icone={Printer}
              onClick={() => imprimerTicketVente(ticket, utilisateurCourant().nom, true)}
            >
              {traduire("Ticket")}
            </Bouton>
          </div>
        </div>
      )}
    </div>
  );
}
