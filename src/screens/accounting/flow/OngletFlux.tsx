import { ArrowDownToLine, ArrowUpFromLine, Scale } from "lucide-react";
import { useMemo, useState } from "react";
import { useDroit } from "@/core/access/session";
import { sommeMontants } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourCommercial, premierJourGarde } from "@/core/settings/dates";
import { formaterMontant, montantDansPhrase, montantSigne } from "@/core/settings/formats";
import { creerJourDe } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { CATEGORIES_FLUX, type CategorieFlux, lignesFlux, totauxFlux } from "@/domain/accounting/flux";
import type { CompteTresorerie, NatureTresorerie } from "@/domain/till/mouvementsTresorerie";
import { Bouton } from "@/ui/blocks/Bouton";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FenetreMouvementTresorerie } from "../closing/FenetreMouvementTresorerie";
import { libellePeriode } from "../libellePeriode";
import type { ProprietesOnglet } from "../onglets";
import { CarteCategories } from "./CarteCategories";
import { CarteComptes } from "./CarteComptes";
import { JournalFlux } from "./JournalFlux";

const NATURES = {
  entree: ["apport", "entree"],
  sortie: ["depense", "frais", "sortie"],
} as const satisfies Record<string, readonly [NatureTresorerie, ...NatureTresorerie[]]>;

/** Which of the lines are looked at; each card narrows them. */
export interface FiltreFlux {
  sens: "tout" | "entree" | "sortie";
  categorie?: CategorieFlux;
  compte?: CompteTresorerie;
}

/** The money that really came in and went out, as it stands now. */
export function OngletFlux({ periode }: Pick<ProprietesOnglet, "periode">) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const { finJournee, fuseau, tresorerie } = reglages;
  const peutAjouter = useDroit("comptabilite.cloture");
  const maintenant = useMaintenant(60_000);
  const aujourdhui = jourCommercial(maintenant);
  const premier = premierJourGarde(maintenant);
  const { du, au } = periode;
  const lignes = useMemo(
    () =>
      lignesFlux(donnees, {
        du,
        au,
        premier,
        tresorerie,
        fuseau,
        jourDe: creerJourDe({ finJournee, fuseau }),
      }),
    [donnees, du, au, premier, tresorerie, finJournee, fuseau],
  );
  const totaux = useMemo(() => totauxFlux(lignes), [lignes]);
  const [filtre, setFiltre] = useState<FiltreFlux>({ sens: "tout" });
  const [ajout, setAjout] = useState<keyof typeof NATURES>();
  const close = donnees.cloturesJournee.some(({ jour }) => jour === au);

  const { entrees, sorties, categories } = totaux;
  const montantDe = (...voulues: CategorieFlux[]) =>
    sommeMontants(categories.filter(({ categorie }) => voulues.includes(categorie)));
  const ventes = montantDe("ventes");
  const achats = montantDe("achats", "fournisseurs");
  const choisirCategorie = (categorie: CategorieFlux) =>
    setFiltre({ ...filtre, sens: "tout", categorie: categorie === filtre.categorie ? undefined : categorie });
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-3">
        <p className="text-petit text-encre-2 max-sm:hidden">
          {traduire("L’argent réellement entré et sorti · {periode}", { periode: libellePeriode(periode) })}
        </p>
        {peutAjouter && (
          <div className="flex flex-wrap gap-2 max-sm:w-full max-sm:*:grow">
            <Bouton icone={ArrowDownToLine} onClick={() => setAjout("entree")}>
              {traduire("Nouvelle entrée")}
            </Bouton>
            <Bouton variante="principal" icone={ArrowUpFromLine} onClick={() => setAjout("sortie")}>
              {traduire("Nouvelle dépense")}
            </Bouton>
          </div>
        )}
      </div>
      <BandeauChiffres libelle={traduire("Chiffres de la période")}>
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
      <div className="grid items-start gap-4 lg:grid-cols-3">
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
      <JournalFlux lignes={lignes} periode={periode} filtre={filtre} onFiltre={setFiltre} />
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
