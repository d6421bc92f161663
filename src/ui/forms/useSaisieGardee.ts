import { use, useLayoutEffect, useState } from "react";
import { ContexteFenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { ContexteSaisie } from "@/ui/blocks/saisieEnCours";
import { PlaceSaisie } from "@/ui/blocks/saisiesGardees";
import type { Formulaire } from "./formulaire";

/** From the last key until the device keeps it. */
const DELAI = 400;

/**
 * Keeps what is typed on the device until it is saved or given up: after the idle lock, another screen, a reload or a
 * power cut it stands in the form again. Whether it came back that way.
 */
export function useSaisieGardee<Valeurs>(de: Formulaire<Valeurs>): boolean {
  const idTitre = use(ContexteSaisie)?.idTitre ?? "";
  const ouverte = use(ContexteFenetreOuverte);
  const fenetre =
    ouverte && Object.values(ouverte).every((valeur) => typeof valeur !== "object") ? ouverte : undefined;
  const [reprise, setReprise] = useState(false);
  useLayoutEffect(() => {
    const titre = document.getElementById(idTitre)?.textContent ?? "";
    const place = new PlaceSaisie(titre, de.etat.getInitialState().valeurs as object);
    const garder = () => {
      const saisie = de.saisie();
      place.garder(saisie && { ...saisie, fenetre });
    };
    let minuterie: ReturnType<typeof setTimeout> | undefined;
    const attendre = () => {
      clearTimeout(minuterie);
      minuterie = setTimeout(garder, DELAI);
    };
    const gardee = place.prendre();
    if (gardee && !de.saisie()) {
      de.retablir(gardee);
      setReprise(true);
    }
    if (gardee) attendre();
    // A press may ask a server for something, which is kept with the rest.
    const arreter = de.etat.subscribe(
      ({ valeurs, occupe }, avant) => (valeurs !== avant.valeurs || occupe !== avant.occupe) && attendre(),
    );
    window.addEventListener("pagehide", garder);
    return () => {
      clearTimeout(minuterie);
      arreter();
      window.removeEventListener("pagehide", garder);
      if (!de.etat.getState().occupe) return garder();
      // It closes while it is being written.
      const finir = de.etat.subscribe(({ occupe }) => {
        if (occupe) return;
        finir();
        garder();
      });
    };
  }, [de, idTitre, fenetre]);
  return reprise;
}
