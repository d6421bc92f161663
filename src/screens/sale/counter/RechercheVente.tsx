/*
 * Provides the search field of the counter sale and the row of buttons leading out of it. The
 * typed text lives in etatVente, not in the field, so other code can read or clear it. The buttons
 * take their counts from the local data and the waiting carts, and each opens a window by its
 * genre. Sortie gives the counted ones a common look that shrinks to the icon in a narrow
 * container.
 */
import { Clock, Keyboard, PackageCheck, PiggyBank, ScanBarcode, Undo2 } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { descendreAuxArticles } from "@/dialogs/articles/flechesArticles";
import { commandesClientsOuvertes, misesDeCoteOuvertes } from "@/domain/orders/commandesClients";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes, type Icone } from "@/ui/theme/classes";
import { validerRecherche } from "./ajouterParCode";
import { etatVente, type FenetreSansSujet, niveauVendeur, ouvrirFenetre } from "./etatVente";
import { ID_RECHERCHE } from "./focaliserRecherche";
import { usePaniersEnAttente } from "./PaniersEnAttente";

interface ProprietesSortie {
  icone: Icone;
  /**
   * Hidden from sight in a narrow container but kept for screen readers, so it must make sense
   * without the icon.
   */
  libelle: string;
  /** Tooltip; the label where the icon stands alone. */
  aide?: string;
  /** How many wait behind it. */
  compte?: number;
  /**
   * Changes only the colour of the badge, so it shows nothing while compte is 0.
   */
  danger?: boolean;
  /**
   * A disabled button also draws its badge invisibly at 0, which reserves the width for the first
   * count.
   */
  disabled?: boolean;
  onClick: () => void;
}

/** Its icon and what waits behind it; its words too where there is room for them. */
const Sortie = ({ libelle, aide = libelle, compte = 0, danger = false, ...bouton }: ProprietesSortie) => (
  <Bouton {...bouton} title={aide} className="relative @max-2xl:w-11 @max-2xl:p-0">
    <span className="@max-2xl:sr-only">{libelle}</span>
    {/* The first cart that waits moves nothing. */}
    {(compte > 0 || bouton.disabled) && (
      <span
        className={classes(
          compte === 0 && "invisible",
          "chiffres grid h-5 min-w-5 place-items-center rounded-full px-1.5 text-2xs leading-none font-bold @max-2xl:absolute @max-2xl:-top-1.5 @max-2xl:-right-1.5",
          danger ? "bg-danger-plein text-white" : "bg-laiton text-laiton-encre",
        )}
      >
        {compte || null}
      </span>
    )}
  </Bouton>
);

/** Takes what is typed and what a reader scans into it. */
export const ChampVente = () => {
  // Selecting the text alone spares the field a redraw when another part of the sale changes.
  const recherche = useStore(etatVente, (vente) => vente.recherche);
  return (
    <ChampRecherche
      id={ID_RECHERCHE}
      icone={ScanBarcode}
      valeur={recherche}
      onChange={(texte) => etatVente.setState({ recherche: texte })}
      onEntree={validerRecherche}
      onTouche={descendreAuxArticles}
      placeholder={traduire("Scanner ou chercher un article…")}
      className="min-w-0 flex-1 @2xl:basis-64"
    />
  );
};

/** The ways out of the sale under way, and back to those left open. */
export function SortiesVente() {
  const enAttente = usePaniersEnAttente().length;
  const commandes = useStore(donneesLocales, commandesClientsOuvertes).length;
  // The list itself is kept, not just its length, because the badge colour depends on the
  // deadlines.
  const misesDeCote = useStore(donneesLocales, misesDeCoteOuvertes);
  // Comes from a clock hook, so the day can move on while the screen stays open. A deadline equal
  // to today is not late yet: one set for the 3rd turns the badge red on the 4th, and an entry
  // without a deadline never does.
  const aujourdhui = jourLocal(useMaintenant(60_000));
  // Returns a handler rather than opening at once. The type admits only windows that need no
  // subject, such as a ticket.
  const ouvrir = (genre: FenetreSansSujet) => () => ouvrirFenetre({ genre });
  // Returns depend on the seller's level; set-aside goods and customer orders appear only when
  // some are open. Waiting carts always keep their place, disabled at 0.
  return (
    <div className="flex max-w-full shrink-0 gap-2 xl:gap-3 @2xl:flex-wrap">
      {niveauVendeur("retour.effectuer") && (
        <Sortie
          icone={Undo2}
          libelle={traduire("Retour d’articles")}
          aide={`${traduire("Retour d’articles")} (F8)`}
          onClick={ouvrir("choixRetour")}
        />
      )}
      {misesDeCote.length > 0 && (
        <Sortie
          icone={PiggyBank}
          libelle={traduire("Mises de côté")}
          compte={misesDeCote.length}
          danger={misesDeCote.some(({ c }) => c.echeance && c.echeance < aujourdhui)}
          onClick={ouvrir("misesDeCote")}
        />
      )}
      {commandes > 0 && (
        <Sortie
          icone={PackageCheck}
          libelle={traduire("Commandes¦clients")}
          aide={traduire("Commandes des clients : retrait et livraison")}
          compte={commandes}
          onClick={ouvrir("commandesClients")}
        />
      )}
      <Sortie
        icone={Clock}
        libelle={traduire("En attente¦panier")}
        aide={traduire("Paniers en attente (F7)")}
        compte={enAttente}
        disabled={enAttente === 0}
        onClick={ouvrir("enAttente")}
      />
      {pointeurFin() && (
        <BoutonIcone
          icone={Keyboard}
          variante="secondaire"
          libelle={traduire("Raccourcis clavier")}
          onClick={ouvrir("aide")}
          className="size-11"
        />
      )}
    </div>
  );
}
