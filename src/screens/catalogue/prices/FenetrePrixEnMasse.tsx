/*
 * Changes the prices of many products in one go, in two phases held by a single form. As long as
 * there is no series, the filters, the change and the ticks decide which products are chosen, and
 * submitting turns them into a series of new prices. Once there is one, the window shows its
 * progress, and submitting again continues that same series instead of computing prices anew.
 * Prices left over from an interrupted change are picked up on opening, so the window can start
 * straight in the second phase.
 */
import { TrendingDown, TrendingUp } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useStore } from "zustand";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier } from "@/core/settings/formats";
import { sansAccents } from "@/core/settings/textes";
import { SuiviSerie } from "@/dialogs/articles/SuiviSerie";
import { dansCategorie } from "@/domain/catalogue/categories";
import { type ChangementPrix, changementPrixValide } from "@/domain/catalogue/changementPrix";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { useEcranAllume } from "@/ui/blocks/useEcranAllume";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import {
  type NouveauTarif,
  nouveauxTarifs,
  oublierTarifs,
  serieTarifs,
  tarifsRestants,
} from "@/writers/catalogue/changerPrix";
import type { Serie } from "@/writers/serie";
import { ApercuPrix } from "./ApercuPrix";
import { ChampsChangement, type FiltrePrix, FiltresPrix, type SaisiePrix } from "./ChampsPrix";

/** All products, hidden ones and variants too, that the filters leave. */
function useProduitsVises({ categorieId, nom }: FiltrePrix): readonly Produit[] {
  const { produits, categories } = useListes();
  return useMemo(() => {
    const cherche = sansAccents(nom);
    // An empty filter lets every product through; with both set, a product has to pass both. The
    // typed text and the name go through the same sansAccents, so they are compared in the same
    // form.
    return produits.filter(
      (produit) =>
        (!categorieId || dansCategorie(categories, produit.categorieId, categorieId)) &&
        (!cherche || sansAccents(produit.nom).includes(cherche)),
    );
  }, [produits, categories, categorieId, nom]);
}

interface SaisieEnMasse extends SaisiePrix {
  filtre: FiltrePrix;
  /** Unticked, by id. */
  ecartes: readonly string[];
}

/** Raises or lowers many prices at once, each shown before it is written. */
export function FenetrePrixEnMasse({ onFermer }: { onFermer: () => void }) {
  const [serie, setSerie] = useState(serieInterrompue);

  // Drops the prices not yet written and goes back to the filters and the preview. Nothing here
  // puts back those already written.
  const abandonner = () => {
    oublierTarifs();
    setSerie(undefined);
  };
  const formulaire: Formulaire<SaisieEnMasse> = useFormulaire<SaisieEnMasse>({
    depart: () => ({
      sens: "hausse",
      valeur: 0,
      unite: "%",
      arrondi: 25,
      gros: true,
      filtre: { categorieId: "", nom: "" },
      ecartes: [],
    }),
    // A series has its prices fixed already, so the fields are no longer judged. A resumed one
    // opens with the starting value of 0, which would otherwise be refused and block the submit
    // that continues it.
    verifier: (changement) =>
      serie
        ? {}
        : {
            valeur: !changementPrixValide(changement) && refusValeur(changement),
            articles: refusArticles(choisis, changement),
          },
    enregistrer: async (changement) => {
      // An existing series must be reused. Computing again after a stop would start from prices
      // already raised: 10 % on 1000 gives 1100, and a second 10 % gives 1210 before any rounding.
      const enCours = serie ?? serieTarifs(nouveauxTarifs(choisis, changement), auteurCourant());
      // Set before the first write, so that the window can show the progress and has a series to
      // stop while mener runs.
      setSerie(enCours);
      try {
        await enCours.mener();
      } catch (echec) {
        // Nothing is written yet: the change can still become another one.
        if (!serie && !enCours.etat.getState().faits) abandonner();
        // In the test above, serie is still the value of the render that submitted, so it stays
        // undefined on a first attempt even after setSerie. Throwing again passes the failure to
        // the form and skips the two steps below.
        throw echec;
      }
      oublierTarifs();
      if (annoncer(enCours)) onFermer();
    },
  });
  const { filtre, ecartes: retires } = useValeurs(formulaire, (valeurs) => ({
    filtre: valeurs.filtre,
    ecartes: valeurs.ecartes,
  }));
  const ecartes = useMemo(() => new Set(retires), [retires]);
  const vises = useProduitsVises(useDeferredValue(filtre));
  // The count on the button, the check and the save all use this list, which comes from the same
  // products and unticked ids as the preview.
  const choisis = useMemo(() => vises.filter(({ _id }) => !ecartes.has(_id)), [vises, ecartes]);
  const sens = useValeurs(formulaire, (valeurs) => valeurs.sens);
  const occupe = useStore(formulaire.etat, (etat) => etat.occupe);
  useEcranAllume(occupe);
  // A new filter ticks everything again, so that no product stays left out because of a choice
  // made in another list.
  const changerFiltre = (changement: Partial<FiltrePrix>) =>
    formulaire.changer({ filtre: { ...filtre, ...changement }, ecartes: [] });

  return (
    <Fenetre
      taille="xl"
      stable={!serie}
      icone={sens === "hausse" ? TrendingUp : TrendingDown}
      titre={traduire("Modifier les prix en masse")}
      onFermer={occupe ? () => serie?.arreter() : onFermer}
      retenue={occupe}
      pied={
        serie ? (
          <PiedSerie
            de={formulaire}
            serie={serie}
            occupe={occupe}
            onAbandonner={abandonner}
            onFermer={onFermer}
          />
        ) : (
          <PiedFormulaire de={formulaire} onAnnuler={onFermer}>
            <Appliquer n={choisis.length} />
          </PiedFormulaire>
        )
      }
    >
      <CadreFormulaire de={formulaire}>
        {serie ? (
          <SuiviSerie serie={serie} nom={({ produit }) => produit.nom}>
            {occupe
              ? traduire("Chaque prix est inscrit au journal d’activité.")
              : reste(serie) > 0 &&
                traduire(
                  "Le changement s’est arrêté en route : les autres articles ont encore leur ancien prix.",
                )}
          </SuiviSerie>
        ) : (
          <>
            <FiltresPrix filtre={filtre} onChange={changerFiltre} />
            <ChampsChangement de={formulaire} />
            <ApercuPrix
              de={formulaire}
              produits={vises}
              ecartes={ecartes}
              onEcarter={(choix) => formulaire.changer({ ecartes: [...choix] })}
            />
          </>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesPied {
  de: Formulaire<SaisiePrix>;
  serie: Serie<NouveauTarif>;
  occupe: boolean;
  onAbandonner: () => void;
  onFermer: () => void;
}

/** While the prices are written, and after they stopped half-way or left some refused. */
function PiedSerie({ de, serie, occupe, onAbandonner, onFermer }: ProprietesPied) {
  if (occupe) return <Bouton onClick={serie.arreter}>{traduire("Arrêter")}</Bouton>;
  const n = reste(serie);
  if (!n) return <Bouton onClick={onFermer}>{traduire("Fermer")}</Bouton>;
  return (
    <PiedFormulaire de={de} retour={traduire("Abandonner le reste")} onAnnuler={onAbandonner}>
      <Appliquer n={n} />
    </PiedFormulaire>
  );
}

const Appliquer = ({ n }: { n: number }) =>
  traduirePluriel(n, "Appliquer à {n} article", "Appliquer à {n} articles", { n: formaterEntier(n) });

/** A power cut may have stopped the last change half-way. */
function serieInterrompue(): Serie<NouveauTarif> | undefined {
  const restants = tarifsRestants(donneesLocales.getState().produits);
  // No leftovers must give undefined: an empty series would still count as one and hide the
  // filters and the fields.
  return restants.length ? serieTarifs(restants, auteurCourant()) : undefined;
}

const refusValeur = ({ sens, valeur }: ChangementPrix): string => {
  if (!valeur) return traduire("Indiquez de combien les prix changent.");
  return sens === "hausse" ? traduire("500 % au plus.") : traduire("90 % au plus.");
};

const refusArticles = (choisis: readonly Produit[], changement: ChangementPrix): string | false => {
  if (!choisis.length) return traduire("Cochez au moins un article.");
  // Looked at only when the change itself is valid, so that a bad value is reported once, under
  // its own field. An empty result from nouveauxTarifs means that no chosen price would move.
  const sansEffet = changementPrixValide(changement) && !nouveauxTarifs(choisis, changement).length;
  return sansEffet && traduire("Aucun de ces prix ne change.");
};

/**
 * Refused products count as dealt with: of 40 prices, 25 written and 3 refused leave 12. This
 * reads the state once without subscribing, so it is called only when the writing isn't running.
 */
const reste = ({ etat }: Serie<NouveauTarif>): number => {
  const { total, faits, refuses } = etat.getState();
  return total - faits - refuses.length;
};

/** Whether all was said in the notice: refused articles still have to be read. */
function annoncer({ etat }: Serie<NouveauTarif>): boolean {
  const { faits, refuses } = etat.getState();
  const modifies = traduirePluriel(faits, "{n} prix modifié", "{n} prix modifiés", {
    n: formaterEntier(faits),
  });
  // With refusals there is no notice and the result is false, which keeps the window open on the
  // list.
  if (!refuses.length) notifier(modifies, { detail: traduire("Inscrits au journal d’activité.") });
  return !refuses.length;
}
