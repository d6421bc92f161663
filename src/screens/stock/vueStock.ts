import { useCallback, useState } from "react";
import { useLocation } from "react-router";
import type { VueArticles } from "./list/OngletArticles";
import type { GenreJournal } from "./log/journalStock";

/** What somebody chose to see; the lists keep theirs while another tab is looked at. */
export interface VueStock extends VueArticles {
  journal: GenreJournal;
}

/** What is looked at, and what the address asks for each time it leads here, even from the screen itself. */
export function useVue() {
  const { key, search } = useLocation();
  const [suivie, setSuivie] = useState("");
  const [vue, setVue] = useState<VueStock>({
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
    if (recherche) changer({ recherche });
    if (adresse.get("filtre") === "alerte") changer({ filtre: "alerte" });
  }
  return [vue, changer] as const;
}
