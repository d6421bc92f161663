/*
 * Shows the foot of a table's bill in the service screen: the amounts, then the buttons that
 * print, discount, settle or close it. Figures come from the local collections and are worked out
 * once in the parent, so the rows and the buttons agree on them. While articles are still picked
 * but not sent, the buttons give way and only the amounts remain. A button passes its action
 * through one shared write hook, and leaving for the room plan comes after the write has
 * succeeded.
 */
import { BedDouble, Percent, Printer, ReceiptText, WalletCards } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { aDroit, doitValiderParCaisse } from "@/core/access/droits";
import type { Collections } from "@/core/data/documents/collections";
import type { IdDe } from "@/core/data/documents/commun";
import type { Commande } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeMontants } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { FenetreRemise } from "@/dialogs/approval/FenetreRemise";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { AvisAddition } from "@/dialogs/payments/AvisAddition";
import { clientsPresents } from "@/dialogs/payments/clientsPresents";
import { FenetreSurLaChambre } from "@/dialogs/payments/FenetreSurLaChambre";
import type { SejourPresent } from "@/domain/bookings/sejoursPresents";
import { libelleRemisePromo } from "@/domain/offers/promotions";
import { additionPayee } from "@/domain/orders/additionPayee";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { type TotauxCommande, totauxCommande } from "@/domain/orders/totauxCommande";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { GrandTotal, RangeeMontant } from "@/ui/blocks/Totaux";
import { useEcriture } from "@/ui/forms/useEcriture";
import { imprimerEtSignaler } from "../sends/imprimerAddition";
import {
  appliquerRemiseAddition,
  commandeAValider,
  demanderAddition,
  envoisAddition,
  libererTable,
  mettreSurLaChambre,
} from "./actionsAddition";
import { type AdditionAffichee, demanderEncaissement, etatCommande } from "./etatCommande";
import { type MontantTable, montantTable } from "./montantTable";

/** The totals of a bill and what ends a service. */
export function PiedAddition(affichee: AdditionAffichee) {
  const { commande } = affichee;
  const donnees = useListes();
  // The selector result is compared entry by entry, so a list rebuilt with the same articles
  // causes no new render.
  const articles = useStore(
    etatCommande,
    useShallow((etat) => articlesPris(donnees, etat)),
  );
  const montant = montantTable(donnees, commande?._id);
  // A table without an order yet can already have picked articles: their total shows alone, and
  // nothing shows when there are none. Hooks stay above this return, because React needs the same
  // hooks on each render.
  if (!commande)
    return (
      articles.length > 0 && (
        <dl>
          <GrandTotal libelle={traduire("Total")} montant={montant.total} />
        </dl>
      )
    );
  const totaux = totauxCommande(donnees, commande._id);
  return (
    <div className="flex flex-col gap-3">
      <Totaux donnees={donnees} commande={commande} totaux={totaux} montant={montant} />
      {articles.length === 0 && (
        <Actions
          key={commande._id}
          affichee={affichee}
          donnees={donnees}
          commande={commande}
          totaux={totaux}
        />
      )}
    </div>
  );
}

/**
 * The parent computes `totaux` and hands the same object to the rows and the buttons, so the
 * amount on the pay button cannot differ from the one the rows were built on.
 */
interface ProprietesAddition {
  donnees: Collections;
  commande: Commande;
  totaux: TotauxCommande;
}

/**
 * Rows appear only for amounts above zero, and the discount block, subtotal included, only when
 * `remise` is. The last row always shows `total`; a payment already made changes its label, not
 * where the figure comes from.
 */
function Totaux({ donnees, commande, totaux, montant }: ProprietesAddition & { montant: MontantTable }) {
  const { brut, remise, paye } = totaux;
  // The split into sent, waiting and to send is shown only when `total` exceeds `envoye`. With
  // 4,500 sent and 650 to send, both rows appear above a total of 5,150; with everything sent, the
  // total is enough.
  const { envoye, enAttente, aEnvoyer, total } = montant;
  const { ecrites, lots, prise } = additionPayee(donnees, commande._id);
  // Lots come from two sources: discounts already written down with a `lot`, and those worked out
  // from the lines. Inside the first map, `remise` is one discount document and hides the total of
  // the same name. The key of a worked-out lot joins promotion, quantity and price, so one
  // promotion met under two sets of terms gives two rows with distinct keys. The count is added
  // from two lots up.
  const parLot = [
    ...ecrites
      .filter(({ lot }) => lot)
      .map((remise) => ({ cle: remise._id, libelle: remise.motif, montant: prise(remise) })),
    ...lots.map(({ promotion, montant, lots: nombre }) => ({
      cle: `${promotion._id} ${promotion.remise.quantite} ${promotion.remise.prix}`,
      libelle: `${promotion.nom} · ${libelleRemisePromo(promotion.remise, montantDansPhrase)}${nombre > 1 ? ` × ${nombre}` : ""}`,
      montant,
    })),
  ];
  // What the named rows do not explain goes into one general discount row. With 950 off in total
  // and a lot worth 650, that row shows 300.
  const autres = remise - sommeMontants(parLot);
  return (
    <dl>
      {remise > 0 && (
        <>
          <RangeeMontant libelle={traduire("Sous-total")} montant={brut} />
          {parLot.map(({ cle, ...rangee }) => (
            <RangeeMontant key={cle} {...rangee} deduit />
          ))}
          {autres > 0 && <RangeeMontant libelle={traduire("Remise")} montant={autres} deduit />}
        </>
      )}
      {paye > 0 && <RangeeMontant libelle={traduire("Déjà réglé")} montant={paye} />}
      {total > envoye && (
        <>
          {envoye > 0 && <RangeeMontant libelle={traduire("Envoyé")} montant={envoye} />}
          {enAttente > 0 && (
            <RangeeMontant libelle={traduire("En attente de la caisse")} montant={enAttente} />
          )}
          {aEnvoyer > 0 && <RangeeMontant libelle={traduire("À envoyer")} montant={aEnvoyer} />}
        </>
      )}
      <GrandTotal libelle={paye > 0 ? traduire("Reste à payer") : traduire("Total")} montant={total} />
    </dl>
  );
}

/**
 * Mounted with the order's `_id` as key, so going to another bill starts it afresh: no open window
 * or drawn discount id passes from one bill to the next.
 */
function Actions({
  affichee,
  donnees,
  commande,
  totaux,
}: ProprietesAddition & { affichee: AdditionAffichee }) {
  const { libelle } = affichee;
  const { role } = utilisateurCourant();
  const naviguer = useNavigate();
  // Both the open flag of the discount window and the id of the document it will write. It is
  // drawn on the click, not on confirmation, so a second try from the same window writes under the
  // same id.
  const [remiseId, setRemiseId] = useState<IdDe<"remise">>();
  const [chambres, setChambres] = useState(false);
  // One hook serves the writes here, so `occupe` also marks buttons other than the one that was
  // pressed.
  const { occupe, ecrire } = useEcriture();
  const peutEncaisser = aDroit(role, "commande.encaisser");
  const { reste } = totaux;
  // With nothing left to pay, the list is empty and the room button disappears.
  const presents = reste > 0 ? clientsPresents(donnees, role) : [];
  // Read from the waiting sends rather than kept in local state, so the button stays disabled
  // after the screen is left and opened again, for as long as the request waits.
  const demandee = envoisAddition(donnees, commande._id).some(({ nature }) => nature === "addition");

  // `false` means that an amount is due again, so the person stays on the bill. `replace` keeps
  // the back button from returning to a closed one.
  const liberer = async () => {
    if (await libererTable(commande, libelle)) await naviguer("/salle", { replace: true });
  };
  // A rejected write skips the navigation, which leaves the bill on screen for another try.
  const porter = async (sejour: SejourPresent) => {
    await mettreSurLaChambre(commande, libelle, sejour);
    await naviguer("/salle", { replace: true });
  };
  // Two choices shape the buttons. A role that goes through the till and may not take payments
  // asks for the bill, provided it has active lines; others print it. Someone who may take
  // payments gets the pay button while `reste` is above zero, and the button that frees the table
  // once it is not.
  return (
    <div className="grid grid-cols-2 gap-2 *:only:col-span-2">
      {commandeAValider(donnees, commande._id) && (
        <Encart ton="alerte" className="col-span-2">
          {traduire(
            "Une commande de cette table attend la caisse : validez-la ou refusez-la avant de clore l’addition.",
          )}
        </Encart>
      )}
      <AvisAddition donnees={donnees} commandeId={commande._id} totaux={totaux} className="col-span-2" />
      {doitValiderParCaisse(role) && !peutEncaisser ? (
        lignesActives(donnees, commande._id).length > 0 && (
          <Bouton
            variante="principal"
            taille="lg"
            icone={ReceiptText}
            chargement={occupe}
            disabled={demandee}
            onClick={() => ecrire(() => demanderAddition(commande, libelle), traduire("Demande non envoyée"))}
            className="col-span-2"
          >
            {demandee ? traduire("Addition demandée") : traduire("Demander l’addition")}
          </Bouton>
        )
      ) : (
        <Bouton
          icone={Printer}
          onClick={() => ecrire(() => imprimerEtSignaler(commande._id, utilisateurCourant()._id))}
        >
          {traduire("Addition")}
        </Bouton>
      )}
      {aDroit(role, "remise.appliquer") && (
        <Bouton icone={Percent} disabled={reste <= 0} onClick={() => setRemiseId(tirerId("remise"))}>
          {traduire("Remise")}
        </Bouton>
      )}
      {presents.length > 0 && (
        <Bouton icone={BedDouble} onClick={() => setChambres(true)} className="col-span-2">
          {traduire("Sur la chambre")}
        </Bouton>
      )}
      {chambres && (
        <FenetreSurLaChambre
          presents={presents}
          occupe={occupe}
          onChoisir={(sejour) => ecrire(() => porter(sejour))}
          onFermer={() => setChambres(false)}
        />
      )}
      {peutEncaisser &&
        (reste > 0 ? (
          <Bouton
            variante="principal"
            taille="lg"
            icone={WalletCards}
            onClick={() => demanderEncaissement(commande._id)}
            className="chiffres col-span-2"
          >
            {traduire("Encaisser")} · {formaterMontant(reste)}
          </Bouton>
        ) : (
          <Bouton
            variante="principal"
            taille="lg"
            chargement={occupe}
            onClick={() => ecrire(liberer)}
            className="col-span-2"
          >
            {traduire("Libérer la table")}
          </Bouton>
        ))}
      {remiseId && (
        <FenetreRemise
          totaux={totaux}
          aide={traduire("Reste à payer : {montant}", { montant: formaterMontant(reste) })}
          motifs={[
            enFrancais("Client fidèle"),
            enFrancais("Offert par la maison"),
            enFrancais("Geste commercial"),
          ]}
          taux={[5, 10, 15, 20]}
          onAccorder={async (part, motif, valideParId) => {
            // The window stays open until this resolves. If it rejects, `remiseId` is untouched
            // and confirming again repeats the same discount instead of adding one.
            await appliquerRemiseAddition(
              { commandeId: commande._id, ...part, motif, valideParId },
              remiseId,
            );
            // Clearing the id closes the window; the next click draws a new one, so a further
            // discount counts separately.
            setRemiseId(undefined);
          }}
          onFermer={() => setRemiseId(undefined)}
        />
      )}
    </div>
  );
}
