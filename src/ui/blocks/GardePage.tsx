import { useEffect, useState } from "react";
import { QuestionAbandon } from "./Fenetre";
import { fermerAuRetour } from "./retour";

/** What forgets the Back button for each form of the page that holds something: the first one asks for all. */
const gardes: (() => void)[] = [];

/** While it is drawn, asks before a link, the Back button or a closed tab loses what was typed on the page. */
export function GardePage() {
  const [partir, setPartir] = useState<() => void>();

  useEffect(() => {
    let libre = false;
    const oublierRetour = fermerAuRetour(() =>
      setPartir(() => () => {
        for (const oublier of gardes) oublier();
        history.back();
      }),
    );
    gardes.push(oublierRetour);
    const suivreLien = (evenement: MouseEvent) => {
      const lien = evenement.target instanceof Element ? evenement.target.closest("a") : null;
      if (
        libre ||
        gardes[0] !== oublierRetour ||
        !lien?.href ||
        lien.target === "_blank" ||
        evenement.ctrlKey ||
        evenement.metaKey
      )
        return;
      evenement.preventDefault();
      evenement.stopPropagation();
      setPartir(() => () => {
        libre = true;
        lien.click();
      });
    };
    const fermerOnglet = (evenement: BeforeUnloadEvent) => evenement.preventDefault();
    window.addEventListener("click", suivreLien, { capture: true });
    window.addEventListener("beforeunload", fermerOnglet);
    return () => {
      oublierRetour();
      gardes.splice(gardes.indexOf(oublierRetour), 1);
      window.removeEventListener("click", suivreLien, { capture: true });
      window.removeEventListener("beforeunload", fermerOnglet);
    };
  }, []);

  return partir ? (
    <QuestionAbandon
      onRester={() => setPartir(undefined)}
      onAbandonner={() => {
        setPartir(undefined);
        partir();
      }}
    />
  ) : null;
}
