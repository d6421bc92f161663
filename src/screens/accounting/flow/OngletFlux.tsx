/*
 * Shows the money flow of a period as three figures, a journal, cards by category and by account,
 * and a window to add a movement. The lines are computed from the local collections and settings,
 * and the totals from those lines, so the figures, cards and journal agree. One filter is shared:
 * the cards and the journal's drop-downs write it, but it narrows the journal alone, while the
 * figures and cards keep covering the whole period. The add buttons set a second state, which
 * opens the window.
 */
import { ArrowDownToLine, ArrowUpFromLine, Plus, Scale } from "lucide-react";
import { useMemo, useState } from "react";
import { useDroit } from "@/core/access/session";
import { sommeMontants } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial, premierJourGarde } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { CATEGORIES_FLUX, type CategorieFlux, lignesFlux, totauxFlux } from "@/domain/accounting/flux";
import type { CompteTresorerie, NatureTresorerie } from "@/domain/till/mouvementsTresorerie";
import { MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton } from "@/ui/blocks/Bouton";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { ContexteFinDeLigne } from "@/ui/blocks/LigneOnglets";
import { FenetreMouvementTresorerie } from "../closing/FenetreMouvementTresorerie";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { CarteCategories } from "./CarteCategories";
import { CarteComptes } from "./CarteComptes";
import { JournalFlux } from "./JournalFlux";

/**
 * The natures that the window offers for each add button. The type check refuses an empty list or
 * an unknown nature, and the keys serve as the type of the state that opens the window.
 */
const NATURES = {
  entree: ["apport", "entree"],
  sortie: ["depense", "frais", "sortie"],
} as const satisfies Record<string, readonly [NatureTresorerie, ...NatureTresorerie[]]>;

/** Which of the lines are looked at; each card narrows them. */
export interface FiltreFlux {
  sens: "tout" | "entree" | "sortie";
  /**
   * Undefined means no narrowing, here and for the account. The three choices add up: a line must
   * meet each one that is set.
   */
  categorie?: CategorieFlux;
  compte?: CompteTresorerie;
}

/** The money that really came in and went out, as it stands now. */
export function OngletFlux({ periode }: Pick<ProprietesOnglet, "periode">) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  // Without this right the journal gets no add buttons, and so nothing here opens the window.
  const peutAjouter = useDroit("comptabilite.cloture");
  // The two days below are worked out again from this clock at each render, so a tab left open can
  // move on to the next business day.
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourCommercial(maintenant);
  // Bounds the lines together with the period. The CSV export passes the same kind of bound, which
  // keeps the file in step with the screen.
  const premier = premierJourGarde(maintenant);
  const { du, au } = periode;
  // The two days are listed instead of the period object, so a new object with the same days does
  // not compute the lines again.
  const lignes = useMemo(
    () => lignesFlux(donnees, { du, au, premier }, reglages),
    [donnees, du, au, premier, reglages],
  );
  const totaux = useMemo(() => totauxFlux(lignes), [lignes]);
  // Nothing here resets the filter when the period changes, so a chosen category or account stays
  // chosen.
  const [filtre, setFiltre] = useState<FiltreFlux>({ sens: "tout" });
  // Undefined while the window is shut; otherwise the direction that picks its title and natures.
  const [ajout, setAjout] = useState<keyof typeof NATURES>();
  // Looks at the last day of the period alone, since that is the day the window may propose.
  const close = donnees.cloturesJournee.some(({ jour }) => jour === au);

  const { entrees, sorties, categories } = totaux;
  // A category without an entry in the period adds nothing. When the sum is 0, the detail under
  // the figure falls back to a general text.
  const montantDe = (...voulues: CategorieFlux[]) =>
    sommeMontants(categories.filter(({ categorie }) => voulues.includes(categorie)));
  const ventes = montantDe("ventes");
  // Two categories read as one figure: 300 and 200 show as 500.
  const achats = montantDe("achats", "fournisseurs");
  // A second press on the chosen category clears it. The direction goes back to "tout" either way,
  // because a press on an expense while the journal shows entries would otherwise leave it empty.
  // The account is kept: from "entree" with "especes", a press on "achats" gives "tout", "achats"
  // and "especes".
  const choisirCategorie = (categorie: CategorieFlux) =>
    setFiltre({ ...filtre, sens: "tout", categorie: categorie === filtre.categorie ? undefined : categorie });
  // The window starts on the last day of the period if that day is past and not closed, otherwise
  // on today. For a period that ends on the 10th, seen on the 15th, it proposes the 10th, or the
  // 15th once the 10th is closed. The two category cards take directions 1 and -1, so a category
  // with direction 0 appears in neither.
  return (
    <>
      <div className="grid items-start gap-4 serre:gap-2 lg:grid-cols-3 lg:grid-rows-[auto_1fr]">
        <BandeauChiffres
          libelle={traduire("Chiffres de la période")}
          className="lg:grid-flow-row lg:col-start-3 lg:serre:flex-col"
        >
          <Indicateur
            libelle={traduire("Entrées")}
            icone={ArrowDownToLine}
            valeur={formaterMontant(entrees)}
            detail={
              ventes
                ? traduire("Dont ventes encaissées {montant}", { montant: montantDansPhrase(ventes) })
                : traduire("Ventes, ardoises, apports")
            }
            className="text-succes"
          />
          <Indicateur
            libelle={traduire("Dépenses")}
            icone={ArrowUpFromLine}
            valeur={formaterMontant(sorties)}
            detail={
              achats
                ? traduire("Dont achats et fournisseurs {montant}", { montant: montantDansPhrase(achats) })
                : traduire("Achats, fournisseurs, charges")
            }
          />
          <Indicateur
            accent
            libelle={traduire("Solde de la période")}
            icone={Scale}
            valeur={entrees === sorties ? formaterMontant(0) : montantSigne(entrees - sorties)}
            detail={traduire("Entrées moins dépenses")}
            className={entrees < sorties ? "text-danger" : undefined}
          />
        </BandeauChiffres>
        <div className="min-w-0 lg:col-span-2 lg:row-span-2 lg:row-start-1">
          {/* Its tools stand over it, not over the cards. */}
          <ContexteFinDeLigne value={null}>
            <JournalFlux
              lignes={lignes}
              filtre={filtre}
              onFiltre={setFiltre}
              actions={peutAjouter && <Ajouts onAjouter={setAjout} />}
            />
          </ContexteFinDeLigne>
        </div>
        <div className="flex min-w-0 flex-col gap-4">
          <CarteCategories
            titre={traduire("Entrées")}
            sousTitre={traduire("D’où vient l’argent")}
            icone={ArrowDownToLine}
            categories={categories.filter(({ categorie }) => CATEGORIES_FLUX[categorie].sens === 1)}
            choisie={filtre.categorie}
            onChoisir={choisirCategorie}
          />
          <CarteCategories
            titre={traduire("Dépenses")}
            sousTitre={traduire("Où va l’argent")}
            icone={ArrowUpFromLine}
            categories={categories.filter(({ categorie }) => CATEGORIES_FLUX[categorie].sens === -1)}
            choisie={filtre.categorie}
            onChoisir={choisirCategorie}
          />
          <CarteComptes
            comptes={totaux.comptes}
            choisi={filtre.compte}
            onChoisir={(compte) =>
              setFiltre({ ...filtre, compte: compte === filtre.compte ? undefined : compte })
            }
          />
        </div>
      </div>
      {ajout && (
        <FenetreMouvementTresorerie
          jour={au < aujourdhui && !close ? au : aujourdhui}
          aujourdhui={aujourdhui}
          natures={NATURES[ajout]}
          titre={ajout === "sortie" ? traduire("Nouvelle dépense") : traduire("Nouvelle entrée")}
          choisirJour
          onFermer={() => setAjout(undefined)}
        />
      )}
    </>
  );
}

/**
 * The same two actions are rendered twice, as buttons for wide screens and as a menu for narrow
 * ones, and the classes hide one of them. An action added to one must be added to the other.
 */
const Ajouts = ({ onAjouter }: { onAjouter: (sens: keyof typeof NATURES) => void }) => (
  <>
    <Bouton icone={ArrowDownToLine} onClick={() => onAjouter("entree")} className="max-sm:hidden">
      {traduire("Nouvelle entrée")}
    </Bouton>
    <Bouton
      variante="principal"
      icone={ArrowUpFromLine}
      onClick={() => onAjouter("sortie")}
      className="max-sm:hidden"
    >
      {traduire("Nouvelle dépense")}
    </Bouton>
    <MenuActions
      libelle={traduire("Ajouter")}
      icone={Plus}
      actions={[
        {
          libelle: traduire("Nouvelle dépense"),
          icone: ArrowUpFromLine,
          agir: () => onAjouter("sortie"),
        },
        { libelle: traduire("Nouvelle entrée"), icone: ArrowDownToLine, agir: () => onAjouter("entree") },
      ]}
      className="sm:hidden"
    />
  </>
);
