/*
 * Shows what the sale costs and the buttons that act on it. PiedPanier hands the same sale object
 * to both halves: Totaux turns its figures into rows leading from the subtotal to the amount due,
 * while Actions decides from the order, the cart and the seller's level which buttons appear and
 * which are locked. Neither half keeps state of its own; clicks open a window or call an imported
 * action. The empty span at the end carries an id shared with focaliserRecherche.
 */
import { BedDouble, Clock, PackageCheck, Percent, Printer, WalletCards } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterNombre } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { AvisAddition } from "@/dialogs/payments/AvisAddition";
import { dossierEnCours } from "@/domain/bookings/commandesAutresModules";
import { remiseForfaits } from "@/domain/offers/forfaits";
import { additionPayee } from "@/domain/orders/additionPayee";
import { estCloturee } from "@/domain/orders/commandes";
import { commandeClientDe } from "@/domain/orders/commandesClients";
import { partTva } from "@/domain/orders/contenuTicket";
import { economiesVente } from "@/domain/orders/panier";
import { Bouton } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { GrandTotal, RangeeMontant } from "@/ui/blocks/Totaux";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import { ActionVente } from "./ActionVente";
import { abandonnerVente, imprimerNote, ouvrirRemise } from "./actionsPanier";
import { encaisserVente } from "./encaisserVente";
import { niveauVendeur, ouvrirFenetre, type useVente } from "./etatVente";
import { ID_FIN_PANIER } from "./focaliserRecherche";
import { mettreEnAttente } from "./PaniersEnAttente";
import { chambresPossibles } from "./surLaChambre";

/**
 * The hook is imported as a type only: the footer never calls it and depends on its parent for the
 * values.
 */
type Vente = ReturnType<typeof useVente>;

/** What the sale comes to, and what can be done with it. */
export const PiedPanier = (vente: Vente) => (
  <footer className="border-t border-trait px-4 pt-2 pb-3 sm:px-5">
    <Totaux {...vente} />
    <Actions {...vente} />
    <span id={ID_FIN_PANIER} className="block" />
  </footer>
);

/**
 * Prints deductions in order, then the amount left to pay. With no article the rows vanish, but
 * the grand total stays.
 */
function Totaux({ donnees, commandeId, panier, partis, chiffres }: Vente) {
  const { tva, taux } = useReglagesCourants().fiscalite;
  const { nombre, enregistrees, totaux, taxeSejour } = chiffres;
  // Saved lines, those in partis and the unsaved cart are counted together, so the savings cover
  // the whole sale and not just one stage of it.
  const economies = economiesVente([...enregistrees, ...partis, ...panier], donnees.produits);
  // Packages are deducted on a saved order, so a sale without one has no such part.
  const parForfait = commandeId ? remiseForfaits(additionPayee(donnees, commandeId)) : undefined;
  // The package part is contained in totaux.remise and has its own row, so it is taken out here to
  // avoid showing it twice: a total discount of 1500 with 1000 paid by package leaves 500 under
  // "Remise".
  const remise = totaux.remise - (parForfait?.montant ?? 0);
  // Worked out on the net, not on what remains due, so a part payment doesn't shrink the tax
  // shown. With VAT switched off it is 0, which also hides the detail under the total.
  const partDeTva = tva ? partTva(totaux.net, taux, taxeSejour).montant : 0;
  // Adds the savings back to brut, because the next row deducts them: with brut at 9000 and
  // savings of 1000, the subtotal reads 10000 and the promotions row takes 1000 off.
  const sousTotal = totaux.brut + economies;
  // The subtotal is dropped when it equals the amount due, since it would only repeat the grand
  // total.
  return (
    <dl>
      {nombre > 0 && (
        <>
          {sousTotal !== totaux.reste && (
            <RangeeMontant libelle={traduire("Sous-total")} montant={sousTotal} />
          )}
          {economies > 0 && (
            <RangeeMontant libelle={traduire("Promotions et prix de gros")} montant={economies} deduit />
          )}
          {parForfait && (
            <RangeeMontant libelle={traduire("Payé par forfait")} montant={parForfait.montant} deduit />
          )}
          {remise > 0 && <RangeeMontant libelle={traduire("Remise")} montant={remise} deduit />}
          {totaux.paye > 0 && <RangeeMontant libelle={traduire("Déjà payé")} montant={totaux.paye} deduit />}
        </>
      )}
      <GrandTotal
        libelle={traduire("Total à payer")}
        montant={totaux.reste}
        detail={
          nombre > 0 &&
          partDeTva > 0 && (
            <>
              <span>{traduire("dont TVA ({taux} %)", { taux: formaterNombre(taux) })}</span>{" "}
              <Montant valeur={partDeTva} />
            </>
          )
        }
      />
    </dl>
  );
}

/** Two by two; beside the articles on one row, each word under its icon, so that the list keeps the height. */
const GRILLE_ACTIONS =
  "grid grid-cols-2 gap-2 *:h-auto *:min-h-10 *:px-2 *:text-petit *:leading-4.5 *:whitespace-normal max-lg:*:odd:last:col-span-2 lg:auto-cols-fr lg:grid-flow-col lg:grid-cols-none lg:gap-1.5 lg:*:h-12 lg:*:flex-col lg:*:gap-1 lg:*:px-0 lg:*:text-2xs lg:*:leading-3";

/**
 * Permissions remove a button altogether, while the state of the sale mostly just disables it.
 */
function Actions(vente: Vente) {
  const { donnees, commandeId, panier, enRoute, occupe, chiffres } = vente;
  const { nombre, enregistrees, totaux } = chiffres;
  const large = useEcranLarge();
  const aPayer = totaux.reste;
  // Shared lock of the buttons that need articles: nothing to act on, or an operation still
  // running.
  const fige = occupe || nombre === 0;
  const dossier = commandeId && dossierEnCours(donnees, commandeId);
  // Neither twice, nor once it was settled, nor for a booking, which ends elsewhere.
  const reservable =
    !commandeId || !(dossier || estCloturee(donnees, commandeId) || commandeClientDe(donnees, commandeId));
  // Lines that have left the cart but are still under way count as present, otherwise an order
  // would look empty for a moment during a save.
  const sansPanier = panier.length === 0 && !enRoute;
  // Abandoning closes the order without a ticket, so it is offered only for an existing order with
  // no cart, no saved line and nothing paid. A single payment is enough to hide the button.
  const aAbandonner = !!commandeId && sansPanier && enregistrees.length === 0 && totaux.paye === 0;
  // The discount is locked by the amount due rather than by fige: with nothing left to pay, there
  // is nothing to take off. It is opened without an article, so it applies to the whole order. For
  // a dossier, holding the sale is not offered; taking payment appears instead, once the cart has
  // articles. On a narrow screen ActionVente is not drawn here.
  return (
    <div className="mt-1.5 flex flex-col gap-2">
      {commandeId && <AvisAddition donnees={donnees} commandeId={commandeId} totaux={totaux} />}
      <div className={GRILLE_ACTIONS}>
        {niveauVendeur("remise.appliquer") && (
          <Bouton
            icone={Percent}
            title={traduire("Remise (F4)")}
            disabled={occupe || aPayer <= 0}
            onClick={() => ouvrirRemise()}
          >
            {traduire("Remise")}
          </Bouton>
        )}
        <Bouton
          icone={Printer}
          title={traduire("Imprimer la note pour le client, avant le paiement")}
          disabled={fige}
          onClick={imprimerNote}
        >
          {traduire("Imprimer")}
        </Bouton>
        {!dossier && niveauVendeur("commande.encaisser") && (
          <Bouton
            icone={Clock}
            title={traduire("Mettre en attente (F6)")}
            disabled={fige}
            onClick={mettreEnAttente}
          >
            {traduire("Mettre en attente")}
          </Bouton>
        )}
        {dossier && panier.length > 0 && niveauVendeur("commande.encaisser") && (
          <Bouton icone={WalletCards} disabled={fige} onClick={encaisserVente}>
            {traduire("Encaisser")}
          </Bouton>
        )}
        {reservable && (
          <Bouton
            icone={PackageCheck}
            disabled={fige}
            onClick={() => ouvrirFenetre({ genre: "commandeClient" })}
          >
            {traduire("Commande client")}
          </Bouton>
        )}
        {chambresPossibles(donnees, commandeId).length > 0 && (
          <Bouton icone={BedDouble} disabled={fige} onClick={() => ouvrirFenetre({ genre: "chambre" })}>
            {traduire("Sur la chambre")}
          </Bouton>
        )}
      </div>
      {large && <ActionVente {...vente} taille="lg" />}
      {pointeurFin() && (
        <button
          type="button"
          onClick={() => ouvrirFenetre({ genre: "aide" })}
          className="-my-1 py-1 text-center text-xs text-encre-3 hover:text-encre [@media(max-height:820px)]:hidden"
        >
          {traduire("F9 encaisser · F2 chercher · F1 tous les raccourcis")}
        </button>
      )}
      {aAbandonner && (
        <Bouton variante="danger" disabled={occupe} onClick={abandonnerVente}>
          {traduire("Abandonner cette vente")}
        </Bouton>
      )}
    </div>
  );
}
