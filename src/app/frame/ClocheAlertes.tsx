/*
 * Shows a bell with the number of alerts and, once pressed, a panel listing them. The alerts come
 * ready-made from the parent; the only state kept here is whether the panel is open. Each row
 * becomes a link, a button or plain text depending on what its alert carries, and the first two
 * close the panel when used.
 */
import { Bell, Check, ChevronRight } from "lucide-react";
import { useState } from "react";
import { Link } from "react-router";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import { classes, type Icone, type Ton } from "@/ui/theme/classes";

export interface AlerteCloche {
  /**
   * React key of the row, so it has to be unique within the list and stay the same for as long as
   * the alert lasts.
   */
  cle: string;
  icone: Icone;
  /**
   * Selects the colours of the disc in TONS_ALERTES, whose type demands an entry for each Ton.
   */
  ton: Ton;
  titre: string;
  detail?: string;
  /** Path to open; wins over `action`. */
  vers?: string;
  /**
   * Used only when there is no `vers`; called after the panel has been told to close.
   */
  action?: () => void;
}

/** The disc behind an alert's icon. */
const TONS_ALERTES: Readonly<Record<Ton, string>> = {
  neutre: "bg-surface-3 text-encre-2",
  laiton: "bg-laiton/12 text-laiton",
  succes: "bg-succes/12 text-succes",
  alerte: "bg-alerte/12 text-alerte",
  danger: "bg-danger/12 text-danger",
  info: "bg-info/12 text-info",
};

/**
 * Layout shared by the three kinds of row. The hover background is added only to those that can be
 * pressed, so that a purely informative row doesn't look clickable.
 */
const LIGNE = "flex w-full items-center gap-3 px-3 py-2.5 text-left";

export function ClocheAlertes({ alertes }: { alertes: readonly AlerteCloche[] }) {
  const [ouvert, setOuvert] = useState(false);
  const n = alertes.length;
  // Shared by the panel and its rows, so that closing from either side goes through the same
  // state.
  const fermer = () => setOuvert(false);
  // The panel is a menu only while it has rows, which are its menu items; with nothing but the
  // "Rien à signaler" text it is a group. The badge stops at "9+", so 10 alerts show as "9+", but
  // the button's label is given the exact number for screen readers.
  return (
    <MenuDeroulant
      ouvert={ouvert}
      onFermer={fermer}
      libelle={traduire("Alertes")}
      largeur="22rem"
      role={n ? "menu" : "group"}
      bouton={
        <button
          type="button"
          aria-label={n ? traduirePluriel(n, "{n} alerte", "{n} alertes") : traduire("Aucune alerte")}
          aria-expanded={ouvert}
          onClick={() => setOuvert(!ouvert)}
          className={classes(
            "relative grid size-10 place-items-center rounded-full text-encre-2 hover:bg-surface-2 hover:text-encre",
            ouvert && "bg-surface-2 text-encre",
          )}
        >
          <Bell className="size-4.5" />
          {n > 0 && (
            <span className="chiffres absolute top-0.5 right-0.5 grid h-4.5 min-w-4.5 place-items-center rounded-full bg-danger-plein px-1 text-2xs leading-none font-bold text-white ring-2 ring-surface">
              {n > 9 ? "9+" : n}
            </span>
          )}
        </button>
      }
    >
      <div className="flex items-baseline justify-between gap-3 px-3 pt-1.5 pb-2.5">
        <span className="text-titre font-semibold">{traduire("Alertes")}</span>
        {n > 0 && <span className="text-xs text-encre-3">{traduire("{n} à traiter", { n })}</span>}
      </div>
      {n === 0 ? (
        <div className="flex flex-col items-center px-4 pt-4 pb-6 text-center">
          <span className="mb-3 grid size-12 place-items-center rounded-full bg-succes/12 text-succes">
            <Check className="size-5" />
          </span>
          <p className="font-semibold">{traduire("Rien à signaler")}</p>
          <p className="mt-1 text-petit text-encre-3">
            {traduire("Stock, service et synchronisation sont en ordre.")}
          </p>
        </div>
      ) : (
        <div className="-mx-1.5 -mb-1.5 max-h-[60dvh] divide-y divide-trait overflow-y-auto border-t border-trait">
          {alertes.map((alerte) => (
            <LigneAlerte key={alerte.cle} alerte={alerte} fermer={fermer} />
          ))}
        </div>
      )}
    </MenuDeroulant>
  );
}

function LigneAlerte({ alerte, fermer }: { alerte: AlerteCloche; fermer: () => void }) {
  const { icone: Symbole, ton, titre, detail, vers, action } = alerte;
  // Built once and wrapped by one of the three returns below, so the rows look alike whatever they
  // do. The chevron appears only where pressing leads somewhere.
  const contenu = (
    <>
      <span className={classes("grid size-9 shrink-0 place-items-center rounded-full", TONS_ALERTES[ton])}>
        <Symbole className="size-4.5" />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block text-sm leading-5 font-medium wrap-anywhere text-encre">{titre}</span>
        {detail && <span className="block text-xs leading-4.5 text-encre-3">{detail}</span>}
      </span>
      {(vers || action) && <ChevronRight aria-hidden="true" className="size-4 text-encre-3" />}
    </>
  );
  // Tested before `action`, which is therefore ignored when an alert has both.
  if (vers)
    return (
      <Link
        to={vers}
        role="menuitem"
        onClick={fermer}
        className={`${LIGNE} -outline-offset-2 hover:bg-surface-2`}
      >
        {contenu}
      </Link>
    );
  if (action)
    return (
      <button
        type="button"
        role="menuitem"
        onClick={() => {
          // Closes first, so the panel is already on its way out whatever the action opens, and
          // even if it throws.
          fermer();
          action();
        }}
        className={`${LIGNE} -outline-offset-2 hover:bg-surface-2`}
      >
        {contenu}
      </button>
    );
  // Neither path nor action: still a menu item, since it sits inside a menu, but marked as
  // disabled and kept out of the Tab order.
  return (
    <div role="menuitem" aria-disabled="true" tabIndex={-1} className={LIGNE}>
      {contenu}
    </div>
  );
}
