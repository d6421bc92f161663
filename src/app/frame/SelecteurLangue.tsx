/*
 * Provides two controls: a radio group for the language and a button that swaps the light and dark
 * themes. A press on a language marks it at once, asks whether the application may restart, then
 * shelters the session, retains the screen and changes the language, in that order. If that is
 * refused or fails, the mark goes back to the language in use.
 */
import { Globe, Moon, Sun } from "lucide-react";
import { useState } from "react";
import { signalerEchec } from "@/core/device/notifications";
import { peutRedemarrer } from "@/core/device/redemarrage";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { mettreALAbri } from "@/core/device/verrouillageInactivite";
import { changerLangue, LANGUES, type Langue, langueCourante, traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { choisirTheme, useThemeCourant } from "@/ui/theme/theme";
import { retenirEcran } from "./ecranInterrompu";

/** Whoever is signed in comes back to the same screen. */
async function redemarrerEn(langue: Langue): Promise<void> {
  // Awaited before anything else: if it fails, the language is left alone and the caller reports
  // the failure.
  await mettreALAbri(true);
  const parId = auteurCourant();
  // Reads the current address, so it has to come before the change of language. With nobody signed
  // in there is no one to keep a screen for.
  if (parId) retenirEcran(parId);
  changerLangue(langue);
}

/** Another language restarts the application, so the arrow keys only lead to it: a press chooses. */
export function SelecteurLangue({ className }: { className?: string }) {
  const [choisie, setChoisie] = useState(langueCourante);
  const choisir = async (langue: Langue) => {
    if (langue === choisie) return;
    // Marked before the answer is known, so that the press shows while `peutRedemarrer` is
    // awaited.
    setChoisie(langue);
    if (await peutRedemarrer()) await redemarrerEn(langue).catch(signalerEchec);
    // It is still there.
    setChoisie(langueCourante);
  };
  return (
    <div
      role="radiogroup"
      aria-label={traduire("Langue")}
      onKeyDown={(evenement) => suivreFleches(evenement, "button")}
      className={classes(
        "inline-flex h-10 items-center rounded-full border border-trait bg-surface pl-3",
        className,
      )}
    >
      <Globe aria-hidden="true" className="mr-1 size-4 text-encre-3" />
      {LANGUES.map(({ id, libelle, court }) => (
        <button
          key={id}
          type="button"
          role="radio"
          aria-checked={id === choisie}
          aria-label={libelle}
          title={libelle}
          lang={id}
          tabIndex={id === choisie ? 0 : -1}
          onClick={() => choisir(id)}
          className="group h-10 min-w-10 flex-1 text-xs font-semibold text-encre-3 hover:text-encre aria-checked:text-laiton"
        >
          <span className="mx-0.5 grid h-7.5 place-items-center rounded-full group-aria-checked:bg-laiton/12">
            {court}
          </span>
        </button>
      ))}
    </div>
  );
}

/**
 * Icon and label show the theme that a press leads to, not the one in use: a moon while the theme
 * is light.
 */
export function BoutonTheme({ className }: { className?: string }) {
  const clair = useThemeCourant() === "clair";
  return (
    <BoutonIcone
      icone={clair ? Moon : Sun}
      libelle={clair ? traduire("Passer en thème sombre") : traduire("Passer en thème clair")}
      onClick={() => choisirTheme(clair ? "sombre" : "clair")}
      className={classes("rounded-full", className)}
    />
  );
}
