import { useCallback, useEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import type { Collection, Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { type DonneesLocales, donneesLocales } from "@/core/data/donneesLocales";
import { premierJourGarde } from "@/core/settings/dates";
import { tauxTva, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { etablirLivre, type Livre } from "@/domain/accounting/livre";
import { parTranches } from "@/ui/blocks/apresAffichage";

/** The store at one moment, and whether its lists have grown since, of those that were read. */
interface Instantane {
  donnees: Collections;
  depasse: (presentes: DonneesLocales) => boolean;
}

function prendreInstantane(): Instantane {
  const listes = donneesLocales.getState();
  const lues = new Set<Collection>();
  return {
    donnees: new Proxy(listes, {
      get: (_, nom) => {
        if (Object.hasOwn(listes, nom)) lues.add(nom as Collection);
        return listes[nom as Collection];
      },
    }),
    depasse: (presentes) => [...lues].some((nom) => presentes[nom].length !== listes[nom].length),
  };
}

/** The books, and the documents that they come from. */
export interface LivreTenu extends Livre {
  donnees: Collections;
  /** First day whose operations they hold all; none when nothing was forgotten. */
  premier: Jour | undefined;
}

interface LivreGarde extends LivreTenu {
  instantane: Instantane;
  cle: string;
}

/** A sale arrives document by document: those that follow an opening or a press so soon belong to what was asked for. */
const SUITE_MS = 5_000;
/** They are taken in together. */
const GROUPE_MS = 1_000;

/** Whoever comes back to the screen finds them as they were, unless something happened since. */
let dernier: LivreGarde | undefined;

/**
 * The books, worked out once for all periods while the screen stays free. They are those of one moment: `depasse` tells
 * that more has happened, `actualiser` takes it in. Nobody waits for them who may not see them (`voit`).
 */
export function useLivre(voit: boolean, aujourdhui: Jour, maintenant: number) {
  const reglages = useReglagesCourants();
  const { finJournee, anciennesFins, fuseau, tresorerie } = reglages;
  const premier = premierJourGarde(maintenant);
  const taux = tauxTva(reglages);
  const cle = JSON.stringify([finJournee, anciennesFins, fuseau, tresorerie, taux, aujourdhui, premier]);
  const [instantane, setInstantane] = useState(() =>
    dernier && !dernier.instantane.depasse(donneesLocales.getState())
      ? dernier.instantane
      : prendreInstantane(),
  );
  const [livre, setLivre] = useState(dernier?.instantane === instantane ? dernier : undefined);
  const demande = useRef(performance.now());
  const [annonce, setAnnonce] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `cle` tells of all settings
  useEffect(() => {
    if (!voit || (dernier?.instantane === instantane && dernier.cle === cle)) return;
    let quitte = false;
    const { donnees } = instantane;
    const calcul = etablirLivre(donnees, reglages, { aujourdhui, premier, taux });
    parTranches(calcul, () => quitte).then(
      (etabli) => {
        if (!etabli || quitte) return;
        dernier = { ...etabli, instantane, cle, donnees, premier };
        setLivre(dernier);
      },
      // The screen stops, and says so.
      (echec) =>
        setLivre(() => {
          throw echec;
        }),
    );
    return () => {
      quitte = true;
    };
  }, [voit, instantane, cle]);

  const etabli = livre?.instantane === instantane;
  const depasse = useStore(donneesLocales, (presentes) => etabli && instantane.depasse(presentes));
  useEffect(() => {
    const suit = depasse && performance.now() - demande.current < SUITE_MS;
    setAnnonce(depasse && !suit);
    if (!suit) return;
    const attente = setTimeout(() => setInstantane(prendreInstantane()), GROUPE_MS);
    return () => clearTimeout(attente);
  }, [depasse]);

  return {
    livre: livre as LivreTenu | undefined,
    depasse: annonce,
    actualiser: useCallback(() => {
      demande.current = performance.now();
      setInstantane(prendreInstantane());
    }, []),
  };
}
