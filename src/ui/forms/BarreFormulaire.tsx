import { type ReactNode, useEffect, useState } from "react";
import { useStore } from "zustand";
import { traduire } from "@/core/i18n/traduire";
import { BarreBasse } from "@/ui/blocks/BarreBasse";
import { Bouton } from "@/ui/blocks/Bouton";
import { Defileur } from "@/ui/blocks/Defileur";
import { GardePage } from "@/ui/blocks/GardePage";
import { classes } from "@/ui/theme/classes";
import { BoutonFormulaire, ResumeRefus } from "./CadreFormulaire";
import { aucune, type Formulaire } from "./formulaire";

export interface SectionIndexee {
  /** Of its `SectionFormulaire`. */
  id: string;
  libelle: string;
}

/** The section under a line in the upper part of the screen, which one that was just asked for reaches. */
function useSectionLue(sections: readonly SectionIndexee[]): string | undefined {
  const [lue, setLue] = useState(sections[0]?.id);
  useEffect(() => {
    const observateur = new IntersectionObserver(
      (entrees) => {
        const visible = entrees.find(({ isIntersecting }) => isIntersecting);
        if (visible) setLue(visible.target.id);
      },
      { rootMargin: "-22% 0px -77%" },
    );
    for (const { id } of sections) {
      const section = document.getElementById(id);
      if (section) observateur.observe(section);
    }
    return () => observateur.disconnect();
  }, [sections]);
  return lue;
}

interface ProprietesIndexe {
  /** Keep the same array. */
  sections: readonly SectionIndexee[];
  children: ReactNode;
}

/** A long form and the index of its sections: a column beside it where there is room, else a strip that stays above. */
export function CorpsIndexe({ sections, children }: ProprietesIndexe) {
  const lue = useSectionLue(sections);
  return (
    <div className="@container">
      <div className="flex flex-col gap-4 @4xl:flex-row">
        <nav
          aria-label={traduire("Sur cette page")}
          className="sticky top-0 z-10 bg-fond in-[[role=dialog]]:-top-4 sm:in-[[role=dialog]]:-top-5 in-[[role=dialog]]:bg-surface @max-4xl:py-1 @4xl:top-5 @4xl:w-56 @4xl:shrink-0 @4xl:self-start"
        >
          <Defileur actif={lue} classeBande="gap-1 @4xl:flex-col">
            {sections.map(({ id, libelle }) => (
              <button
                key={id}
                type="button"
                aria-pressed={id === lue}
                onClick={() => document.getElementById(id)?.scrollIntoView({ behavior: "smooth" })}
                className={classes(
                  "h-10 shrink-0 rounded-lg px-3 text-left text-petit font-medium whitespace-nowrap focus-visible:-outline-offset-2 @4xl:truncate",
                  id === lue
                    ? "bg-laiton/10 text-laiton"
                    : "text-encre-2 hover:bg-surface-2 hover:text-encre",
                )}
              >
                {libelle}
              </button>
            ))}
          </Defileur>
        </nav>
        <div className="flex min-w-0 flex-1 flex-col gap-4">{children}</div>
      </div>
    </div>
  );
}

interface ProprietesBarre<Valeurs> {
  de: Formulaire<Valeurs>;
  /** In place of "Enregistrer". */
  enregistrer?: string;
  /** The foot of one card of a page, which saves itself. */
  carte?: boolean;
  /** What the form proposes can be saved as it is. */
  propose?: boolean;
}

/** Stays at the bottom of a page while its form holds something that isn't saved, and while that can't be. */
export function BarreFormulaire<Valeurs>({ de, enregistrer, carte, propose }: ProprietesBarre<Valeurs>) {
  const modifie = useStore(de.etat, de.estModifie);
  const juste = useStore(de.etat, ({ erreurs }) => aucune(erreurs));
  if (!modifie && !propose) return null;
  return (
    <BarreBasse carte={carte}>
      <ResumeRefus de={de} className="min-w-0 max-sm:w-full sm:flex-1" />
      {modifie && (
        <>
          {juste && (
            <span className="min-w-0 text-petit text-encre-2 max-sm:w-full sm:flex-1">
              {traduire("Modifications non enregistrées")}
            </span>
          )}
          <Bouton variante="fantome" onClick={de.abandonner}>
            {traduire("Annuler")}
          </Bouton>
          <GardePage abandonner={de.abandonner} />
        </>
      )}
      <BoutonFormulaire de={de} className="">
        {enregistrer}
      </BoutonFormulaire>
    </BarreBasse>
  );
}
