/*
 * Lays out the order of a table: a heading, the tabs of its bills, a middle part that scrolls, and
 * a footer to send or settle. `PanneauCommande` works out what to show from the shared lists and
 * from `panier` and `enRoute` in `etatCommande`, then hands the data down to its parts. A send
 * goes up through `onEnvoyer`, and the order id that comes back is what opens the payment.
 * Changing bill touches two places that must agree: `pour` in the shared state and the parameters
 * of the address.
 */
import { ChevronDown, ClipboardList, LayoutGrid, Send, WalletCards } from "lucide-react";
import { type ReactNode, type RefObject, useRef, useState } from "react";
import { useSearchParams } from "react-router";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { aDroit, doitValiderParCaisse } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { articlesEnRoute, articlesPris } from "@/dialogs/articles/envoyerPanier";
import { libelleRemisePromo } from "@/domain/offers/promotions";
import { effetPromosLot } from "@/domain/orders/effetPromosLot";
import { lignesActives, lignesGroupe } from "@/domain/orders/etatsLignes";
import { libelleNouvelleAddition } from "@/domain/orders/feuilleCommande";
import { nomCommande } from "@/domain/orders/libellesCommandes";
import { routeSalle } from "@/domain/orders/routesSalle";
import { demandesTablesEnCours } from "@/domain/service/demandesTables";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { pretesReglees } from "@/domain/service/tablesSalle";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { montrer, useDerniereLigneVisible } from "@/ui/blocks/derniereLigneVisible";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { nommerCommande } from "@/writers/orders/commandes";
import { FenetreNomAddition, FenetreNouvelleAddition } from "../floor/FenetresAdditions";
import { OngletsAdditions } from "../floor/OngletsAdditions";
import { CarteAppelTable, CarteDemandeTable } from "../sends/CarteDemandeTable";
import { useLignesEnCours } from "../useLignesEnCours";
import { AdditionEnCours } from "./AdditionEnCours";
import { CartePretsRegles, CartesEnvois, useEnvoisAddition } from "./CartesEnvois";
import { ChoixAddition } from "./ChoixAddition";
import { parametresAddition } from "./commandesGardees";
import { type AdditionAffichee, demanderEncaissement, etatCommande } from "./etatCommande";
import { LignePanierCommande } from "./LignePanierCommande";
import { montantTable } from "./montantTable";
import { PiedAddition } from "./PiedAddition";
import { viderPanier } from "./panierCommande";

/** Articles of a bill that were sent, served ones left out: their quantity. */
export const quantiteEnvoyeeAddition = (donnees: Collections, commandeId: string | undefined): number =>
  commandeId ? quantiteArticles(lignesActives(donnees, commandeId).filter(({ parentId }) => !parentId)) : 0;

interface Proprietes {
  /**
   * Its `commande` is missing for a bill that does not exist yet. The count of sent articles is
   * then zero, and there is no server to show.
   */
  affichee: AdditionAffichee;
  /** The bill of the list is no longer the one shown: somebody has to say which one gets it. */
  aChoisir: boolean;
  /** Sends the list; gives the order that has it. */
  onEnvoyer: () => Promise<string | undefined>;
  /** What the heading of the screen has no room for. */
  entete?: ReactNode;
  /** Takes the panel off a screen that it fills. */
  onFermer?: () => void;
}

/** The order of the table: what was sent, what waits at the till, and the list to send. */
export function PanneauCommande({ affichee, aChoisir, onEnvoyer, entete, onFermer }: Proprietes) {
  const donnees = useListes();
  // The selector builds a new object at each call. `useShallow` compares the two fields instead,
  // so that other changes of the state, such as a note being opened, do not redraw the panel.
  const liste = useStore(
    etatCommande,
    useShallow(({ panier, enRoute }) => ({ panier, enRoute })),
  );
  // The element that scrolls. The list to send gets it as a prop, because the scrolling happens
  // outside that list.
  const cadre = useRef<HTMLDivElement>(null);
  const { commande, nouvelle, libelle } = affichee;
  const envois = useEnvoisAddition(donnees, affichee);
  // Asked for by table and not by bill, like the ready lines below: going from one bill to another
  // of the same table keeps the same calls and requests.
  const clients = demandesTablesEnCours(donnees, useMaintenant(30_000), affichee.feuille.tableId);
  const prets = pretesReglees(donnees, useLignesEnCours(), affichee.feuille.tableId);
  // Lines with a parent do not count: a bottle sent with two mixers under it adds the bottle alone
  // to the figure in the heading.
  const envoyes = quantiteEnvoyeeAddition(donnees, commande?._id);
  // Undefined without an order, and also when the user is not in the lists; the avatar is left out
  // in both cases.
  const serveur = commande && indexerParId(donnees.utilisateurs).get(commande.serveurId);
  // Worked out from the basket and the send under way together, not from `panier` alone. The list,
  // the send buttons and the link to the floor plan all depend on it.
  const aEnvoyer = articlesPris(donnees, liste).length > 0;
  // True when none of the sources of the middle part has something to show, so that the empty
  // message does not stand beside a card. A new kind of card placed there needs its own condition
  // here. Without an order the last condition holds by itself.
  const vide =
    !aEnvoyer &&
    !clients.total &&
    !prets.length &&
    !envois.attendus.length &&
    !envois.refuses.length &&
    !(commande && lignesGroupe(donnees, commande._id).length);
  // Only the middle part scrolls: `min-h-0` lets it shrink below its content, which keeps the
  // heading and the footer in view. `AdditionEnCours` has the order id as its key, so changing
  // bill mounts it afresh and drops the local state of the bill before. In the footer, the choice
  // of a bill takes the place of the send buttons, so the list cannot be sent from there until
  // `aChoisir` is false.
  return (
    <section className="flex h-full min-h-0 flex-col">
      <header className="flex items-center gap-3 px-4 pt-4 pb-3 sm:px-5">
        <div className="min-w-0 flex-1">
          <h2 className="flex items-center gap-2 text-titre leading-6 font-semibold">
            {traduire("Commande")}
            <Pastille ton={commande ? "laiton" : "neutre"}>
              {commande ? traduire("En cours") : traduire("Nouvelle¦commande")}
            </Pastille>
          </h2>
          <p className="chiffres text-xs text-encre-3 sm:truncate">
            {libelle} · {traduirePluriel(envoyes, "{n} article envoyé", "{n} articles envoyés")}
          </p>
        </div>
        {serveur && (
          <span title={nomUtilisateur(donnees, serveur._id)}>
            <AvatarRole nom={serveur.nom} role={serveur.role} taille="sm" />
          </span>
        )}
      </header>
      {affichee.feuille.table && (commande || nouvelle !== undefined) && (
        <div className="px-4 pb-3 empty:hidden sm:px-5">
          <Additions {...affichee} />
        </div>
      )}

      <div
        ref={cadre}
        className="flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto overscroll-contain px-4 pb-4 sm:px-5"
      >
        {entete}
        {clients.appels.map((appel) => (
          <CarteAppelTable key={appel._id} appel={appel} compacte />
        ))}
        {clients.demandes.map((demande) => (
          <CarteDemandeTable key={demande._id} demande={demande} compacte />
        ))}
        <CartePretsRegles lignes={prets} />
        <CartesEnvois {...envois} />
        {vide && (
          <EtatVide
            icone={ClipboardList}
            titre={traduire("Aucun article")}
            description={traduire("Touchez un article du menu pour l'ajouter à la commande.")}
          />
        )}
        <AdditionEnCours key={commande?._id} {...affichee} />
        {aEnvoyer && <ListeAEnvoyer donnees={donnees} commandeId={commande?._id} cadre={cadre} />}
      </div>

      <footer className="border-t border-trait px-4 pt-3 pb-[max(1rem,env(safe-area-inset-bottom))] empty:hidden max-lg:pb-[max(0.25rem,env(safe-area-inset-bottom))] sm:px-5">
        <PiedAddition {...affichee} />
        {aChoisir ? (
          <ChoixAddition donnees={donnees} tableId={affichee.feuille.tableId} />
        ) : (
          aEnvoyer && <BoutonsEnvoi affichee={affichee} donnees={donnees} onEnvoyer={onEnvoyer} />
        )}
        {/* Under the thumb, where no notice comes over it. */}
        {onFermer && (
          <div className="mt-1 flex *:flex-1">
            <Bouton variante="fantome" icone={ChevronDown} onClick={onFermer}>
              {traduire("Fermer le ticket")}
            </Bouton>
            {commande && !aEnvoyer && (
              <LienBouton variante="fantome" icone={LayoutGrid} to={routeSalle(affichee.feuille)}>
                {traduire("Plan de salle")}
              </LienBouton>
            )}
          </div>
        )}
      </footer>
    </section>
  );
}

/** The bills of the table, one more, and the name of the one shown. */
function Additions({ feuille, commande, nouvelle, libelle }: AdditionAffichee) {
  const [, changerAdresse] = useSearchParams();
  // One value for both windows, so they cannot be open together; undefined means that neither is.
  const [fenetre, setFenetre] = useState<"nouvelle" | "nom">();
  const donnees = donneesLocales.getState();
  const fermer = () => setFenetre(undefined);
  const { tableId, titre } = feuille;
  return (
    <>
      <OngletsAdditions
        tableId={tableId}
        actuelle={commande?._id}
        nouvelle={nouvelle === undefined ? undefined : libelleNouvelleAddition(donnees, tableId, nouvelle)}
        onChoisir={(addition) => {
          // Records the chosen bill as the one the list is for, along with the address. Changing
          // the address alone would leave the list tied to the bill that was shown before.
          etatCommande.setState({ pour: addition });
          // The object replaces all the parameters, so the name of a new bill does not stay in the
          // address beside `addition`. With `replace`, the Back button does not go through the
          // tabs that were tapped one by one.
          changerAdresse({ addition }, { replace: true });
        }}
        onNouvelle={() => setFenetre("nouvelle")}
        onRenommer={() => setFenetre("nom")}
      />
      {fenetre === "nouvelle" && (
        <FenetreNouvelleAddition
          table={titre}
          onValider={async (nom) => {
            // A new bill has no id yet, so there is none to tie the list to. Its name goes into
            // the address instead, and nothing is written to the data at this point.
            etatCommande.setState({ pour: undefined });
            changerAdresse(parametresAddition({ nouvelle: nom }), { replace: true });
            // Going elsewhere has React read the form once its press is over: it must still be there.
            await Promise.resolve();
            fermer();
          }}
          onFermer={fermer}
        />
      )}
      {fenetre === "nom" && commande && (
        <FenetreNomAddition
          titre={traduire("Nommer l’addition")}
          description={libelle}
          initial={nomCommande(donnees, commande._id)}
          action={traduire("Enregistrer")}
          onValider={async (nom) => {
            // The order matters: the name is written, the local data is read again, and then the
            // window closes over a heading that can show the new name. If one of the first two
            // steps is rejected, `fermer` is not reached and the form stays open with what was
            // typed.
            await nommerCommande(commande._id, nom, utilisateurCourant()._id);
            await relireDonnees();
            fermer();
          }}
          onFermer={fermer}
        />
      )}
    </>
  );
}

interface ProprietesListe {
  donnees: Collections;
  /**
   * Undefined for a new bill; the promotions are then worked out without an order to attach them
   * to.
   */
  commandeId: string | undefined;
  /** What scrolls around the list. */
  cadre: RefObject<HTMLElement | null>;
}

/**
 * Draws two groups in one list. The articles under way come first and get no rank, which makes
 * their lines read-only; those of the basket follow, with their index as the rank that changes go
 * by. The figure in the heading covers `articlesPris`, and so does the effect of the promotions at
 * the bottom.
 */
function ListeAEnvoyer({ donnees, commandeId, cadre }: ProprietesListe) {
  const liste = useStore(
    etatCommande,
    useShallow(({ panier, enRoute }) => ({ panier, enRoute })),
  );
  // The promotions are worked out for this moment and in the time zone of the establishment, so
  // the time is an input of the list and not just something to display.
  const maintenant = useMaintenant(60_000);
  const { panier } = liste;
  const articles = articlesPris(donnees, liste);
  // Follows the basket alone: the articles under way are not part of what this hook is given.
  const refListe = useDerniereLigneVisible<HTMLUListElement>(panier, cadre);
  const n = quantiteArticles(articles);
  // The button that removes everything appears when the basket holds something, not when the list
  // has just articles under way. The index as key keeps a line mounted when its article is
  // replaced by a changed one, so a note field being typed in stays in place. For promotions, the
  // key adds quantity and price to the id, since one promotion may give several rows. A gain of
  // 500 is passed on as -500, and the number of lots shows from 2 upwards.
  return (
    <section ref={montrer} className="rounded-xl border border-laiton/50 px-3.5">
      <header className="flex min-h-12 items-center justify-between gap-3">
        <h3 className="chiffres text-petit font-semibold text-laiton">
          {traduire("À envoyer")} · {texteDecimal(n)}
        </h3>
        {panier.length > 0 && (
          <Bouton variante="fantome" taille="sm" onClick={viderPanier} className="-mr-2">
            {traduire("Tout retirer")}
          </Bouton>
        )}
      </header>
      <ul ref={refListe} aria-label={traduire("À envoyer")}>
        {articlesEnRoute(donnees, liste).map((article, i) => (
          <LignePanierCommande key={`envoi ${i}`} article={article} />
        ))}
        {panier.map((article, rang) => (
          <LignePanierCommande key={rang} article={article} rang={rang} />
        ))}
      </ul>
      <dl className="border-t border-trait py-2 empty:hidden">
        {effetPromosLot(donnees, {
          commandeId,
          panier: articles,
          maintenant,
          fuseau: fuseauEtablissement(),
        }).map(({ promotion: { _id, nom, remise }, lots, montant }) => (
          <div
            key={`${_id} ${remise.quantite} ${remise.prix}`}
            className="flex justify-between gap-4 text-petit leading-5.5 text-encre-2"
          >
            <dt className="min-w-0 wrap-anywhere">
              {nom} · {libelleRemisePromo(remise, montantDansPhrase)}
              {lots > 1 && ` × ${lots}`}
            </dt>
            <dd className={montant > 0 ? "chiffres text-succes" : "chiffres"}>{montantSigne(-montant)}</dd>
          </div>
        ))}
      </dl>
    </section>
  );
}

interface ProprietesEnvoi extends Pick<Proprietes, "affichee" | "onEnvoyer"> {
  donnees: Collections;
}

/**
 * Offers either two buttons, to be paid now or later, or a single one to send. The footer draws it
 * when there is something to send and the bill is settled on.
 */
function BoutonsEnvoi({ affichee, donnees, onEnvoyer }: ProprietesEnvoi) {
  const { feuille, commande } = affichee;
  const { role } = utilisateurCourant();
  // A send is under way as long as `enRoute` is set. The main button then shows that it is
  // working, and the second one is disabled.
  const enCours = useStore(etatCommande, ({ enRoute }) => !!enRoute);
  const parCaisse = doitValiderParCaisse(role);
  // `aEnvoyer` is an amount here, whereas the panel above uses the same name for a yes or no. Both
  // figures come from the order shown and the local data.
  const { aEnvoyer, envoye } = montantTable(donnees, commande?._id);
  // The send must end first, because the payment needs the id of the order that received the list.
  // When `onEnvoyer` gives no id, no payment is asked for. The payment window itself is drawn
  // elsewhere, from the shared state that `demanderEncaissement` changes.
  const envoyerEtEncaisser = async () => {
    const commandeId = await onEnvoyer();
    if (commandeId) demanderEncaissement(commandeId);
  };

  // Paying at once takes three conditions: an order at the counter, a role with the right to take
  // payments, and a role whose sends do not have to go through the till. The price on the button
  // covers the whole bill, not just the list: with 3,000 to send and 2,000 already sent, it shows
  // 5,000.
  if (feuille.auComptoir && aDroit(role, "commande.encaisser") && !parCaisse) {
    return (
      <div className="flex flex-col gap-2 not-first:mt-3">
        <Bouton
          variante="principal"
          taille="lg"
          icone={WalletCards}
          chargement={enCours}
          onClick={envoyerEtEncaisser}
          className="chiffres"
        >
          {traduire("Envoyer et encaisser")} · {formaterMontant(aEnvoyer + envoye)}
        </Bouton>
        <Bouton icone={Send} disabled={enCours} onClick={onEnvoyer}>
          {traduire("Envoyer, payer plus tard")}
        </Bouton>
      </div>
    );
  }
  // All other cases end here, with one button whose label says whether the list goes to the till
  // or straight to preparation. Its price is that of the list alone: 3,000 in the same example,
  // since what was sent before is not part of this send.
  return (
    <Bouton
      variante="principal"
      taille="lg"
      icone={Send}
      chargement={enCours}
      onClick={onEnvoyer}
      className="chiffres w-full not-first:mt-3"
    >
      {parCaisse ? traduire("Envoyer à la caisse") : traduire("Envoyer en préparation")} ·{" "}
      {formaterMontant(aEnvoyer)}
    </Bouton>
  );
}
