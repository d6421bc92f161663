import { useState, useSyncExternalStore } from "react";
import type { Collection, Collections } from "./documents/collections";
import { donneesLocales } from "./donneesLocales";

/** A view of the store that is another object only once a list that was read through it has changed. */
export function suivreLectures(): () => Collections {
  // Rights, currency and time zone come from the settings, without passing through the view.
  const lues = new Set<string | symbol>(["parametres"]);
  const ouvrir = (listes: Collections) => {
    const vue = { listes };
    const lecture = new Proxy(listes, {
      get: (_, nom) => {
        lues.add(nom);
        return vue.listes[nom as Collection];
      },
    });
    return { vue, lecture };
  };
  let ouverte = ouvrir(donneesLocales.getState());
  return () => {
    const presentes = donneesLocales.getState();
    const { listes } = ouverte.vue;
    if ([...lues].some((nom) => presentes[nom as Collection] !== listes[nom as Collection]))
      ouverte = ouvrir(presentes);
    else ouverte.vue.listes = presentes;
    return ouverte.lecture;
  };
}

/**
 * The lists of the store. The component draws again only when one of those that it read, itself or through the rules
 * that it calls, has changed.
 */
export function useListes(): Collections {
  const [lire] = useState(suivreLectures);
  return useSyncExternalStore(donneesLocales.subscribe, lire);
}
