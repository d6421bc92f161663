/*
 * Lets the owner choose a business sector, see what it includes, and switch modules on or off. The
 * components hold no state: the current value comes in as a property and each choice goes out
 * through `onChange`, so the parent must pass the new value back for the screen to change. Entries
 * not yet available stay visible with a badge, but can't be newly chosen.
 */
import { Check } from "lucide-react";
import { MODULES } from "@/core/access/tables/modules";
import { SECTEURS, secteurDisponible, secteurParId } from "@/core/access/tables/secteurs";
import { traduire } from "@/core/i18n/traduire";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { Interrupteur } from "@/ui/forms/Interrupteur";
import { classes } from "@/ui/theme/classes";
import { ICONES_MODULES, ICONES_SECTEURS } from "@/ui/theme/icones";

const NomBientot = ({ nom, disponible }: { nom: string; disponible: boolean }) =>
  disponible ? (
    nom
  ) : (
    <span className="flex flex-wrap items-center gap-2">
      {nom}
      <Pastille ton="info">{traduire("Bientôt")}</Pastille>
    </span>
  );

interface ProprietesSecteur {
  valeur: string;
  /** The stored one, which can be kept even when it isn't open to others. */
  actuel: string;
  onChange: (secteur: string) => void;
}

/**
 * The exception compares with the stored sector, not the selected one. An owner whose sector is
 * unavailable can therefore try another and still come back to it.
 */
export const ChoixSecteur = ({ valeur, actuel, onChange }: ProprietesSecteur) => (
  <GroupeChoix
    libelle={traduire("Secteur d'activité")}
    className="sm:grid-cols-2 lg:grid-cols-3"
    valeur={valeur}
    onChoisir={onChange}
    options={SECTEURS.map((secteur) => ({
      id: secteur.id,
      libelle: <NomBientot nom={secteur.nom} disponible={secteurDisponible(secteur)} />,
      detail: secteur.exemples,
      icone: ICONES_SECTEURS[secteur.id],
      inactif: !secteurDisponible(secteur) && secteur.id !== actuel,
    }))}
  />
);

/** What the application does for a sector, and what is still to come. */
export function FonctionsSecteur({ secteur }: { secteur: string }) {
  // With nothing to come, the included list has the full width and splits into two columns itself;
  // otherwise the two lists stand side by side.
  const { inclus, bientot } = secteurParId(secteur);
  return (
    <div className={classes("grid gap-x-6 gap-y-4", bientot.length > 0 && "sm:grid-cols-2")}>
      <Fonctions titre={traduire("Inclus")} textes={inclus} acquises colonnes={!bientot.length} />
      {bientot.length > 0 && <Fonctions titre={traduire("Bientôt")} textes={bientot} />}
    </div>
  );
}

interface ProprietesFonctions {
  titre: string;
  textes: readonly string[];
  acquises?: boolean;
  /** In two columns, alone in its card. */
  colonnes?: boolean;
}

/**
 * Each text is its own React key, so a list can't hold the same one twice. An empty list shows a
 * message instead.
 */
const Fonctions = ({ titre, textes, acquises, colonnes }: ProprietesFonctions) => (
  <div>
    <h3 className="intitule">{titre}</h3>
    {textes.length ? (
      <ul className={classes("text-petit leading-4.5", colonnes && "gap-6 sm:columns-2")}>
        {textes.map((texte) => (
          <li
            key={texte}
            className={classes("flex break-inside-avoid gap-2 pb-1", !acquises && "text-encre-3")}
          >
            {acquises && <Check className="mt-0.5 size-3.5 shrink-0 text-succes" />}
            {texte}
          </li>
        ))}
      </ul>
    ) : (
      <p className="text-petit text-encre-3">{traduire("Ce secteur arrive bientôt.")}</p>
    )}
  </div>
);

interface ProprietesModules {
  /** In the order in which they were switched on; never empty. */
  valeur: readonly string[];
  /**
   * Receives the complete new list, not just the module that changed.
   */
  onChange: (modules: string[]) => void;
}

export const ChoixModules = ({ valeur, onChange }: ProprietesModules) => (
  <ul className="divide-y divide-trait">
    {MODULES.map(({ id, nom, description, disponible }) => {
      // A module that is on can be switched off even if unavailable, unless it is the last one,
      // which keeps the list from becoming empty. From ["a", "b"], switching off "a" gives ["b"],
      // whose switch is then locked. One that is off needs to be available, and goes to the end of
      // the list.
      const actif = valeur.includes(id);
      return (
        <li
          key={id}
          className={classes("flex items-center gap-3 py-3", !actif && !disponible && "opacity-60")}
        >
          <TuileIcone
            icone={ICONES_MODULES[id as keyof typeof ICONES_MODULES]}
            ton={actif ? "laiton" : undefined}
          />
          <div className="min-w-0 flex-1">
            <p className="text-sm font-medium">
              <NomBientot nom={nom} disponible={disponible} />
            </p>
            <p className="mt-0.5 text-xs leading-4.5 text-encre-3">{description}</p>
          </div>
          <Interrupteur
            libelle={nom}
            actif={actif}
            disabled={actif ? valeur.length === 1 : !disponible}
            onChange={(allume) => onChange(allume ? [...valeur, id] : valeur.filter((autre) => autre !== id))}
          />
        </li>
      );
    })}
  </ul>
);
