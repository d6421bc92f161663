/*
 * Shows the signed-in person's avatar and, once pressed, a panel with language, theme, printers
 * and locking. Identity and the lock function come from the header; the theme is read and changed
 * directly through the theme module. The only state kept here is whether the panel is open.
 * Following the printers link or locking closes it, while changing the theme leaves it open.
 */
import { ChevronDown, Lock, Moon, Printer, Sun } from "lucide-react";
import { useState } from "react";
import { Link } from "react-router";
import { traduire } from "@/core/i18n/traduire";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import { classes } from "@/ui/theme/classes";
import { choisirTheme, useThemeCourant } from "@/ui/theme/theme";
import { SelecteurLangue } from "./SelecteurLangue";

/**
 * Shared by the theme and lock buttons and the printers link, so that they look the same although
 * their elements differ.
 */
const LIGNE =
  "flex min-h-11 w-full items-center gap-2.5 rounded-lg px-2.5 text-left text-petit text-encre-2 hover:bg-surface-2 hover:text-encre";

interface ProprietesMenuCompte {
  nom: string;
  role: string;
  /** The person's job title, or the name of the role. */
  fonction: string;
  /**
   * Already joined by the header from the establishment's name and its sector. The panel puts
   * `fonction` before it, giving for example "Serveur · Le Lac · Restaurant".
   */
  etablissement: string;
  /** Whether the printers of this device are offered. */
  materiel: boolean;
  /**
   * Called after the panel has been told to close.
   */
  onVerrouiller: () => void;
}

export function MenuCompte({
  nom,
  role,
  fonction,
  etablissement,
  materiel,
  onVerrouiller,
}: ProprietesMenuCompte) {
  const [ouvert, setOuvert] = useState(false);
  // Decides the icon, the label and the effect of the theme button together, so the three can't
  // disagree.
  const clair = useThemeCourant() === "clair";
  const fermer = () => setOuvert(false);
  // The icon stands for the theme one would switch to, not the current one: a moon while the theme
  // is light.
  const SymboleTheme = clair ? Moon : Sun;
  // A group rather than a menu, because it holds a language selector and ordinary buttons instead
  // of menu items. The button that opens it lies over the avatar and the names and covers them
  // entirely, so a press anywhere on them counts; the wrapper has to stay `relative` for that.
  return (
    <MenuDeroulant
      ouvert={ouvert}
      onFermer={fermer}
      libelle={traduire("Mon compte")}
      largeur="18rem"
      role="group"
      bouton={
        <div
          className={classes(
            "relative flex h-11 items-center gap-2 rounded-full p-1 hover:bg-surface-2 lg:rounded-xl lg:pr-2",
            ouvert && "bg-surface-2",
          )}
        >
          <AvatarRole nom={nom} role={role} taille="sm" className="size-9" />
          <span aria-hidden="true" className="hidden max-w-40 min-w-0 lg:block">
            <span className="block truncate text-petit leading-4.5 font-semibold">{nom}</span>
            <span className="block truncate text-2xs leading-4 text-encre-3">{fonction}</span>
          </span>
          <ChevronDown aria-hidden="true" className="size-4 text-encre-3 max-lg:hidden" />
          {/* Laid over what it shows: its name says what it opens, not who is there. */}
          <button
            type="button"
            aria-label={traduire("Mon compte")}
            aria-expanded={ouvert}
            onClick={() => setOuvert(!ouvert)}
            className="absolute inset-0 rounded-[inherit]"
          />
        </div>
      }
    >
      <div className="flex items-center gap-3 px-2.5 pt-2 pb-3">
        <AvatarRole nom={nom} role={role} />
        <div className="min-w-0 flex-1">
          <p className="truncate font-semibold">{nom}</p>
          <p className="truncate text-xs text-encre-3">{[fonction, etablissement].join(" · ")}</p>
        </div>
      </div>
      <SelecteurLangue className="mb-1.5 w-full" />
      <button type="button" className={LIGNE} onClick={() => choisirTheme(clair ? "sombre" : "clair")}>
        <SymboleTheme className="size-4.5" />
        {clair ? traduire("Thème sombre") : traduire("Thème clair")}
      </button>
      {materiel && (
        <Link to="/admin?onglet=materiel" className={LIGNE} onClick={fermer}>
          <Printer className="size-4.5" />
          {traduire("Imprimantes de ce poste")}
        </Link>
      )}
      <div className="mt-1.5 border-t border-trait pt-1.5">
        <button
          type="button"
          className={LIGNE}
          onClick={() => {
            // Closes before locking, so that the panel isn't left open if this component stays
            // mounted through the lock.
            fermer();
            onVerrouiller();
          }}
        >
          <Lock className="size-4.5" />
          {traduire("Verrouiller et changer d’utilisateur")}
        </button>
      </div>
    </MenuDeroulant>
  );
}
