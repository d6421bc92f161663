import { useCallback, useState } from "react";
import { useLocation } from "react-router";
import type { VueArticles } from "./list/OngletArticles";
import type { GenreJournal } from "./log/journalStock";

/** The first tab. */
export const ARTICLES = "articles";

/** What somebody chose to see; the lists keep theirs while another tab is looked at. */
export interface VueStock extends VueArticles {
  onglet: string;
  journal: GenreJournal;
}

/** What is looked at, and what the address asks for each time it leads here, even from the screen itself. */
export function useVue() {
  const { key, search } = useLocation();
  const [suivie, setSuivie] = useState("");
  const [vue, setVue] = useState<VueStock>({
    onglet: ARTICLES,
    filtre: "tous",
    categorie: "toutes",
    recherche: "",
    journal: "tous",
  });
  const changer = useCallback(
    (changements: Partial<VueStock>) => setVue((connue) => ({ ...connue, ...changements })),
    [],
  );
  if (key !== suivie) {
    setSuivie(key);
    const adresse = new URLSearchParams(search);
    const recherche = adresse.get("q");
    if (recherche) changer({ onglet: ARTICLES, recherche });
    if (adresse.get("filtre") === "alerte") changer({ onglet: ARTICLES, filtre: "alerte" });
  }
  return [vue, changer] as const;
}
