import { Check, Clock, PackageCheck, Percent, Printer, WalletCards } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { AvisAddition } from "@/dialogs/payment/AvisAddition";
import { remiseForfaits } from "@/domain/offers/forfaits";
import { estCloturee } from "@/domain/orders/commandes";
import { commandeClientDe } from "@/domain/orders/commandesClients";
import { partTva } from "@/domain/orders/contenuTicket";
import { economiesVente } from "@/domain/orders/panier";
import { remisesCommande } from "@/domain/orders/totauxCommande";
import { Bouton } from "@/ui/blocks/Bouton";
import { GrandTotal, RangeeMontant } from "@/ui/blocks/Totaux";
import { abandonnerVente, imprimerNote, ouvrirRemise } from "./actionsPanier";
import { encaisserVente } from "./encaisserVente";
import { niveauVendeur, ouvrirDialogue, type useVente } from "./etatVente";
import { ID_FIN_PANIER, pointeurFin } from "./focaliserRecherche";
import { mettreEnAttente } from "./PaniersEnAttente";

type Vente = ReturnType<typeof useVente>;

/** What the sale comes to, and what can be done with it. */
export const PiedPanier = (vente: Vente) => (
  <footer className="border-t border-trait px-4 pt-3 pb-4 sm:px-5 bas:pt-2 bas:pb-3">
    <Totaux {...vente} />
    <Actions {...vente} />
    <span id={ID_FIN_PANIER} className="block" />
  </footer>
);

function Totaux({ donnees, commandeId, panier, enChemin, chiffres }: Vente) {
  const { tva, taux } = useReglagesCourants().fiscalite;
  const { nombre, enregistrees, totaux, taxeSejour } = chiffres;
  const economies = economiesVente([...enregistrees, ...enChemin, ...panier], donnees.produits);
  const parForfait = commandeId ? remiseForfaits(remisesCommande(donnees, commandeId).ecrites) : undefined;
  const remise = totaux.remise - (parForfait?.montant ?? 0);
  const partDeTva = tva ? partTva(totaux.net, taux, taxeSejour).montant : 0;
  return (
    <dl>
      {nombre > 0 && (
        <>
          <RangeeMontant libelle={traduire("Sous-total")} montant={totaux.brut + economies} />
          {economies > 0 && (
            <RangeeMontant libelle={traduire("Promotions et prix de gros")} montant={economies} deduit />
          )}
          {parForfait && (
            <RangeeMontant libelle={traduire("Payé par forfait")} montant={parForfait.montant} deduit />
          )}
          {remise > 0 && <RangeeMontant libelle={traduire("Remise")} montant={remise} deduit />}
          {totaux.paye > 0 && <RangeeMontant libelle={traduire("Déjà payé")} montant={totaux.paye} deduit />}
          {partDeTva > 0 && (
            <RangeeMontant
              libelle={traduire("dont TVA ({taux} %)", { taux: formaterNombre(taux) })}
              montant={partDeTva}
            />
          )}
        </>
      )}
      <GrandTotal libelle={traduire("Total à payer")} montant={totaux.reste} />
    </dl>
  );
}

/** Two by two; on one row, each word under its icon, where the list of articles needs the height. */
const GRILLE_ACTIONS =
  "grid grid-cols-2 gap-2 *:h-10 *:px-2 *:text-petit bas:grid-cols-4 bas:gap-1.5 bas:*:h-13 bas:*:flex-col bas:*:gap-1 bas:*:px-0 bas:*:text-2xs bas:*:leading-3 bas:*:whitespace-normal";

function Actions({ donnees, commandeId, panier, envoi, occupe, chiffres }: Vente) {
  const { nombre, enregistrees, totaux } = chiffres;
  const aPayer = totaux.reste;
  const fige = occupe || nombre === 0;
  // Neither twice, nor once it was settled.
  const reservable =
    !commandeId || !(estCloturee(donnees, commandeId) || commandeClientDe(donnees, commandeId));
  const sansPanier = panier.length === 0 && !envoi;
  const aTerminer = aPayer <= 0 && (nombre > 0 || totaux.paye > 0);
  const aAbandonner = !!commandeId && sansPanier && enregistrees.length === 0 && totaux.paye === 0;
  return (
    <div className="mt-3 flex flex-col gap-2.5 bas:mt-1.5 bas:gap-2">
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
        <Bouton
          icone={Clock}
          title={traduire("Mettre en attente (F6)")}
          disabled={fige}
          onClick={mettreEnAttente}
        >
          {traduire("Mettre en attente")}
        </Bouton>
        {reservable && (
          <Bouton
            icone={PackageCheck}
            disabled={fige}
            onClick={() => ouvrirDialogue({ nom: "commandeClient" })}
          >
            {traduire("Commande client")}
          </Bouton>
        )}
      </div>
      {niveauVendeur("commande.encaisser") && (
        <Bouton
          variante="principal"
          taille="lg"
          icone={aTerminer ? Check : WalletCards}
          title={aTerminer ? undefined : traduire("Encaisser (F9)")}
          chargement={occupe}
          disabled={aPayer <= 0 && !aTerminer}
          onClick={encaisserVente}
          className="chiffres"
        >
          {aTerminer
            ? traduire("Terminer la vente")
            : traduire("Encaisser {montant}", { montant: formaterMontant(aPayer) })}
        </Bouton>
      )}
      {pointeurFin() && (
        <button
          type="button"
          onClick={() => ouvrirDialogue({ nom: "aide" })}
          className="-my-1 py-1 text-center text-xs text-encre-3 hover:text-encre [@media(max-height:760px)]:hidden"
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
