import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { QuestionAbandon } from "./Fenetre";
import { fermerAuRetour } from "./retour";

interface Garde {
  oublierRetour: () => void;
  demander: (partir: () => void) => void;
  /** Forgets what was typed. */
  abandonner: () => void;
}

/** A file to save, a number to call and another tab leave the page as it is. */
const faitQuitter = ({ protocol, download, target }: HTMLAnchorElement): boolean =>
  protocol.startsWith("http") && !download && target !== "_blank";

/** One for each form of the page that holds something: the first one asks for all. */
const gardes: Garde[] = [];

/** Leaves what the page shows, once somebody who would lose something typed has agreed. */
export function quitterSaisie(partir: () => void): void {
  const [garde] = gardes;
  if (garde) garde.demander(partir);
  else partir();
}

/** While it is drawn, asks before a link, the Back button or a closed tab loses what was typed on the page. */
export function GardePage({ abandonner }: Pick<Garde, "abandonner">) {
  const [partir, setPartir] = useState<() => void>();
  const oublier = useRef(abandonner);
  useLayoutEffect(() => {
    oublier.current = abandonner;
  });

  // Once: the Back button closes first what opened last.
  useEffect(() => {
    let libre = false;
    const demander = (action: () => void) => setPartir(() => action);
    const oublierRetour = fermerAuRetour(() =>
      demander(() => {
        for (const ouverte of gardes) ouverte.oublierRetour();
        history.back();
      }),
    );
    const garde = { oublierRetour, demander, abandonner: () => oublier.current() };
    gardes.push(garde);
    const suivreLien = (evenement: MouseEvent) => {
      const lien = evenement.target instanceof Element ? evenement.target.closest("a") : null;
      if (
        libre ||
        gardes[0] !== garde ||
        !lien?.href ||
        !faitQuitter(lien) ||
        evenement.ctrlKey ||
        evenement.metaKey
      )
        return;
      evenement.preventDefault();
      evenement.stopPropagation();
      demander(() => {
        libre = true;
        lien.click();
      });
    };
    const fermerOnglet = (evenement: BeforeUnloadEvent) => evenement.preventDefault();
    window.addEventListener("click", suivreLien, { capture: true });
    window.addEventListener("beforeunload", fermerOnglet);
    return () => {
      oublierRetour();
      gardes.splice(gardes.indexOf(garde), 1);
      window.removeEventListener("click", suivreLien, { capture: true });
      window.removeEventListener("beforeunload", fermerOnglet);
    };
  }, []);

  return partir ? (
    <QuestionAbandon
      onRester={() => setPartir(undefined)}
      onAbandonner={() => {
        setPartir(undefined);
        for (const garde of gardes) garde.abandonner();
        partir();
      }}
    />
  ) : null;
}
