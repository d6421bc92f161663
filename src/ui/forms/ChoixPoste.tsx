import { postesCourants } from "@/core/access/postesPreparation";
import { traduire } from "@/core/i18n/traduire";
import { suivreFleches } from "@/ui/blocks/fleches";
import { classes } from "@/ui/theme/classes";
import { iconePoste } from "@/ui/theme/NomPoste";

interface ProprietesChoixPoste {
  /** Id of the chosen station. */
  valeur: string;
  onChange: (id: string) => void;
  className?: string;
}

/** The preparation station that makes an article. */
export function ChoixPoste({ valeur, onChange, className }: ProprietesChoixPoste) {
  const { postes, ajoutes } = postesCourants();
  const atteignable = postes.some(({ id }) => id === valeur) ? valeur : postes[0]?.id;
  return (
    <div
      role="radiogroup"
      aria-label={traduire("Préparée")}
      onKeyDown={(evenement) => suivreFleches(evenement, '[role="radio"]')?.click()}
      className={classes("flex flex-wrap gap-2", className)}
    >
      {postes.map(({ id, nom }) => {
        const Symbole = iconePoste(id, ajoutes);
        const choisi = id === valeur;
        return (
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={choisi}
            tabIndex={id === atteignable ? 0 : -1}
            onClick={() => onChange(id)}
            className={classes(
              "inline-flex h-11 grow items-center justify-center gap-2 rounded-lg border px-3.5 text-[13px] font-medium transition-colors sm:grow-0",
              choisi
                ? "border-laiton bg-laiton/10 text-laiton"
                : "border-trait-fort/70 bg-surface text-encre-2 hover:bg-surface-2 sombre:border-trait sombre:bg-surface-2",
            )}
          >
            <Symbole className="size-4" />
            {nom}
          </button>
        );
      })}
    </div>
  );
}
