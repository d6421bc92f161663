/*
 * Sells the tickets of the door. Presses go through `vendre`, which works on the local cart by way
 * of the callbacks in `liste`; cashing in writes the cart as an order, then opens the payment
 * window on that order's id. The window ends in `finir` once paid, or in `renoncer` when closed,
 * which gives up an order that received nothing. Orders whose payment was cut off are listed below
 * and go through the same window.
 */
import { HandCoins, Minus, Plus, Ticket, X } from "lucide-react";
import { useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { usePrixDuMoment } from "@/dialogs/articles/contextePrix";
import { FenetreQuestion } from "@/dialogs/articles/FenetreQuestion";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { type ListeVente, type QuestionVente, vendre } from "@/dialogs/articles/vendre";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { lignesActives } from "@/domain/orders/etatsLignes";
import { ajouterArticle, chiffresVente, type LignePanier, limiteStock } from "@/domain/orders/panier";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { useEcriture } from "@/ui/forms/useEcriture";
import { abandonnerEntrees, ecrireEntrees, entreesNonPayees } from "./ventesEntrees";

/** Tickets of the door: a press for each person, one payment for all. */
export function Billets({ billets }: { billets: readonly Produit[] }) {
  const donnees = useListes();
  const { fuseau } = useReglagesCourants();
  const maintenant = useMaintenant(60_000);
  const prix = usePrixDuMoment();
  // Lives in this component only, until `encaisser` writes it as an order.
  const [panier, setPanier] = useState<readonly LignePanier[]>([]);
  // Set by `vendre` when a ticket needs an answer before it can be added; its content becomes the
  // props of the question window.
  const [question, setQuestion] = useState<QuestionVente>();
  /** What is being paid: the tickets just chosen, or some whose payment was cut off. */
  const [vente, setVente] = useState<{ commandeId: string; choisis?: true }>();
  const { occupe, ecrire } = useEcriture();

  // Adds up the quantities, as one ticket may stand on several lines of the cart: lines of 2 and 1
  // give 3.
  const presents = (produit: Produit) =>
    panier.reduce((somme, { produitId, qte }) => somme + (produitId === produit._id ? qte : 0), 0);
  // What `vendre` needs to know of this cart and may do to it: how many are allowed and already
  // chosen, how to ask a question, and how to add a line.
  const liste: ListeVente = {
    place: (produit) => ({ limite: limiteStock(produit, rayonnages()), presents: presents(produit) }),
    series: () => [],
    demander: setQuestion,
    // Starts from the latest cart rather than the one of this render, so two quick presses both
    // count.
    ajouter: (ligne) => setPanier((lignes) => ajouterArticle(lignes, ligne)),
  };

  // Computed from the cart before anything is written. `nombre` also keeps the button disabled
  // while nothing is chosen.
  const { nombre, totaux } = chiffresVente(donnees, { panier, maintenant, fuseau });
  // The order is written first because the payment window needs its id. If writing fails,
  // `setVente` is not reached: no window opens and the cart keeps its tickets. `choisis` remembers
  // that this order came from the cart.
  const encaisser = () =>
    ecrire(async () => setVente({ commandeId: await ecrireEntrees(panier), choisis: true }));
  // Only a payment that began with the cart empties it. Cashing in an older, cut-off order leaves
  // the tickets being chosen meanwhile where they are.
  const finir = () => {
    setVente(undefined);
    if (vente?.choisis) setPanier([]);
  };
  /** Closed without a payment: nobody is left with a bill. */
  const renoncer = ({ commandeId }: { commandeId: string }) => {
    // Reads the store at the moment of closing, not the data of the last render, so that a payment
    // just taken is seen. With a part already paid, the order is kept and the cart is emptied,
    // otherwise the same tickets could be written a second time.
    if (totauxCommande(donneesLocales.getState(), commandeId).paye > 0) return finir();
    // The cart is left as it was, so the tickets can be corrected and cashed in again under a new
    // write.
    setVente(undefined);
    void ecrire(() => abandonnerEntrees(commandeId));
  };

  // Has to come after the hooks above, which React needs in the same order on each render, with or
  // without tickets.
  if (!billets.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={Ticket}
          titre={traduire("Aucun billet d’entrée")}
          description={traduire("Créez une catégorie « Entrées » et ses billets.")}
        />
      </CadreCarte>
    );
  return (
    <CadreCarte className="flex flex-col gap-3 p-3 sm:p-4">
      <ul className="flex flex-col gap-3">
        {billets.map((produit) => (
          <LigneBillet
            key={produit._id}
            produit={produit}
            prix={prix(produit)}
            choisis={presents(produit)}
            onPlus={() => vendre(produit, {}, liste)}
            onMoins={() => setPanier((lignes) => retirerUn(lignes, produit))}
          />
        ))}
      </ul>
      <Bouton
        variante="principal"
        taille="lg"
        icone={HandCoins}
        disabled={!nombre}
        chargement={occupe}
        onClick={encaisser}
        className="sticky bottom-3"
      >
        {nombre
          ? traduirePluriel(nombre, "Encaisser {n} entrée · {montant}", "Encaisser {n} entrées · {montant}", {
              montant: formaterMontant(totaux.net),
            })
          : traduire("Encaisser")}
      </Bouton>
      {/* What is being written, or given up, is no bill that somebody forgot. */}
      {!occupe && (
        <NonPayees
          sauf={vente?.commandeId}
          billets={billets}
          onEncaisser={(commandeId) => setVente({ commandeId })}
        />
      )}
      {question && <FenetreQuestion {...question} />}
      {vente && (
        <FenetreEncaissement commandeId={vente.commandeId} onFermer={() => renoncer(vente)} onSolde={finir} />
      )}
    </CadreCarte>
  );
}

/**
 * Takes one ticket off the last cart line of this product, without changing the array it was
 * given. Lines of 2 and 1 become a single line of 2, since a line that falls to 0 is dropped; the
 * next call leaves 1. If the product is not in the cart, nothing is taken off.
 */
function retirerUn(lignes: readonly LignePanier[], { _id }: Produit): readonly LignePanier[] {
  const derniere = lignes.findLast(({ produitId }) => produitId === _id);
  return lignes
    .map((ligne) => (ligne === derniere ? { ...ligne, qte: ligne.qte - 1 } : ligne))
    .filter(({ qte }) => qte > 0);
}

/**
 * What one row shows and does; the cart itself stays with `Billets`.
 */
interface ProprietesBillet {
  produit: Produit;
  prix: number;
  /**
   * Total over all cart lines of this ticket. At 0 the row shows no figure and its minus button is
   * disabled.
   */
  choisis: number;
  onPlus: () => void;
  onMoins: () => void;
}

/**
 * The large button and the small plus do the same thing, so a ticket can be added by pressing
 * nearly anywhere on the row.
 */
const LigneBillet = ({ produit: { nom }, prix, choisis, onPlus, onMoins }: ProprietesBillet) => (
  <li className="flex items-center gap-2">
    <button
      type="button"
      onClick={onPlus}
      className="carte flex min-h-20 min-w-0 flex-1 items-center justify-between gap-3 px-4 py-3 text-left transition-colors hover:border-trait-fort hover:bg-surface-2"
    >
      <span className="min-w-0">
        <span className="block text-titre font-semibold wrap-anywhere">{nom}</span>
        <Montant valeur={prix} className="text-petit text-encre-3" />
      </span>
      <span className="chiffres text-2xl font-bold">{choisis || ""}</span>
    </button>
    <span className="flex flex-col gap-1">
      <BoutonIcone
        icone={Plus}
        variante="secondaire"
        libelle={traduire("Un {nom} de plus", { nom })}
        onClick={onPlus}
      />
      <BoutonIcone
        icone={Minus}
        variante="secondaire"
        libelle={traduire("Un {nom} de moins", { nom })}
        disabled={!choisis}
        onClick={onMoins}
      />
    </span>
  </li>
);

interface ProprietesNonPayees {
  billets: readonly Produit[];
  /** Being paid now. */
  sauf: string | undefined;
  /**
   * Opens the parent's payment window on an existing order, without marking it as coming from the
   * cart.
   */
  onEncaisser: (commandeId: string) => void;
}

/** Tickets whose payment was cut off, by the power or by a reload. */
function NonPayees({ billets, sauf, onEncaisser }: ProprietesNonPayees) {
  const donnees = useListes();
  // One write state serves all rows: while one entry is being cancelled, the cancel buttons of the
  // others show as busy too.
  const { occupe, ecrire } = useEcriture();
  // The order in the payment window is left out, or it could be cancelled here while it is being
  // paid. Cancelling is also offered only while nothing has been paid on the order.
  const commandes = entreesNonPayees(donnees, billets).filter(({ _id }) => _id !== sauf);
  if (!commandes.length) return null;
  return (
    <section>
      <EnteteCarte titre={traduire("Entrées non payées")} className="-mx-4 border-t" />
      <ul className="divide-y divide-trait">
        {commandes.map(({ _id, creeLe }) => (
          <li key={_id} className="flex flex-wrap items-center gap-2 py-2">
            <span className="min-w-0 flex-1 text-petit">
              {traduire("Entrée non payée · {heure}", { heure: formaterHeure(creeLe) })}
              <span className="block text-xs text-encre-3">
                {lignesActives(donnees, _id)
                  .map(({ qte, nom }) => `${qte} × ${nom}`)
                  .join(", ")}
              </span>
            </span>
            <Bouton taille="sm" onClick={() => onEncaisser(_id)}>
              {traduire("Encaisser")}
            </Bouton>
            {totauxCommande(donnees, _id).paye === 0 && (
              <Bouton
                taille="sm"
                variante="fantome"
                icone={X}
                chargement={occupe}
                onClick={() => ecrire(() => abandonnerEntrees(_id))}
              >
                {traduire("Annuler l’entrée")}
              </Bouton>
            )}
          </li>
        ))}
      </ul>
    </section>
  );
}
