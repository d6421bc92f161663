/*
 * Shows the progress of the local server's activation as a list of steps, each with an icon and
 * colour for its state. Everything is derived from the deroule prop: the position of its current
 * step in ETAPES_ACTIVATION decides the state of the others, and no state is kept here. The
 * current step's label is repeated in a hidden live region, so screen readers hear step changes
 * without the download figures.
 */
import { Check, Circle, LoaderCircle, X } from "lucide-react";
import { localeCourante, traduire } from "@/core/i18n/traduire";
import { BarreAvancement } from "@/ui/blocks/BarreAvancement";
import { classes } from "@/ui/theme/classes";
import { type DerouleActivation, ETAPES_ACTIVATION } from "./activationServeurLocal";

/**
 * Counts in units of 1024 × 1024 bytes with at most one decimal: 1,572,864 bytes give 1.5, written
 * with the current locale's separator.
 */
const megaOctets = (octets: number): string =>
  (octets / 1024 / 1024).toLocaleString(localeCourante(), { maximumFractionDigits: 1 });

type Avancement = "faite" | "en-cours" | "echouee" | "a-venir";

/**
 * The satisfies clause makes a new Avancement value a type error until it gets an icon and a
 * colour here.
 */
const ASPECTS = {
  faite: { icone: Check, couleur: "text-succes" },
  "en-cours": { icone: LoaderCircle, couleur: "font-medium" },
  echouee: { icone: X, couleur: "font-medium text-danger" },
  "a-venir": { icone: Circle, couleur: "text-encre-3" },
} as const satisfies Record<Avancement, object>;

export function EtapesServeurLocal({ deroule }: { deroule: DerouleActivation }) {
  const { etape, recu = 0, total = 0, echec } = deroule;
  // An unknown step gives -1: every row then counts as still to come and the live region stays
  // empty.
  const courante = ETAPES_ACTIVATION.findIndex(({ id }) => id === etape);
  // With the current step at index 2, rows 0 and 1 are done, row 2 is running or failed, and later
  // rows are to come. A failure marks the current row alone.
  const avancement = (rang: number): Avancement => {
    if (rang !== courante) return rang < courante ? "faite" : "a-venir";
    return echec ? "echouee" : "en-cours";
  };
  return (
    <>
      {/* The list itself changes with each piece of the download. */}
      <p aria-live="polite" className="sr-only">
        {ETAPES_ACTIVATION[courante]?.libelle}
      </p>
      <ol className="flex w-full flex-col gap-3">
        {ETAPES_ACTIVATION.map(({ id, libelle }, rang) => {
          const etat = avancement(rang);
          const { icone: Symbole, couleur } = ASPECTS[etat];
          return (
            <li key={id} aria-current={rang === courante ? "step" : undefined} className={couleur}>
              <span className="flex items-center gap-2.5">
                <Symbole className={classes("size-4.5", etat === "en-cours" && "animate-spin text-laiton")} />
                {libelle}
              </span>
              {rang === courante && id === "telechargement" && total > 0 && (
                <Telechargement recu={recu} total={total} />
              )}
              {etat === "en-cours" && id === "pare-feu" && (
                <p className="mt-1 pl-7 text-petit font-normal text-encre-2">
                  {traduire("Si Windows demande votre accord, répondez « Oui ».")}
                </p>
              )}
            </li>
          );
        })}
      </ol>
    </>
  );
}

/**
 * Rendered only once total is above 0, so the bar has a real size to measure against. It depends
 * on the step being current, not on it running, so the amount reached stays visible after a
 * failure.
 */
function Telechargement({ recu, total }: { recu: number; total: number }) {
  return (
    <div className="mt-2 max-w-96 pl-7 font-normal text-encre-2">
      <BarreAvancement libelle={traduire("Téléchargement…")} fait={recu} total={total} />
      <p className="chiffres mt-1 text-xs">
        {traduire("{recu} Mo sur {total} Mo", { recu: megaOctets(recu), total: megaOctets(total) })}
      </p>
    </div>
  );
}
