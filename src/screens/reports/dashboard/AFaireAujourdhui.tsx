/*
 * Shows, above the dashboard, either the steps to set up a new shop or a list of links to what the
 * day asks for. Which one depends on whether any ticket is present and on the rights of the role.
 * When nothing is left to do, it takes no room.
 */
import { ChevronRight } from "lucide-react";
import { Link, useNavigate } from "react-router";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { estRelieServeur } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { MiseEnPlace } from "@/dialogs/setup/MiseEnPlace";
import { regleEtablissement } from "@/domain/staff/equipe";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { classes } from "@/ui/theme/classes";
import { affairesDuJour } from "./aFaire";

/** What is to be done today; for a shop that has sold nothing yet, what is still to be set up. */
export function AFaireAujourdhui({ jour }: { jour: Jour }) {
  const donnees = useListes();
  const reglages = useReglagesCourants();
  const role = useRole();
  const naviguer = useNavigate();
  // Someone without the admin right goes on to the daily list even before the first sale. In the
  // links to the admin screen, action is added only when there is one, so the address does not
  // carry an "undefined". Each section counts as found except "etablissement", which
  // regleEtablissement decides.
  if (!donnees.tickets.length && aDroit(role, "admin"))
    return (
      <MiseEnPlace
        aller={(onglet, action) =>
          naviguer(`/admin?${new URLSearchParams({ onglet, ...(action && { action }) })}`)
        }
        trouve={(rubrique) => rubrique !== "etablissement" || regleEtablissement(role, estRelieServeur())}
      />
    );
  const affaires = affairesDuJour(donnees, jour, reglages, role);
  // No empty card: the whole block disappears.
  if (!affaires.length) return null;
  // The text of each entry is also its key, so two entries of one day must not read the same. The
  // ones marked presse differ only by the alert colour of their icon.
  return (
    <CadreCarte className="gap-x-6 px-4 py-2 sm:flex sm:items-baseline">
      <h2 className="shrink-0 text-petit font-semibold max-sm:pt-1">{traduire("À faire aujourd’hui")}</h2>
      <ul className="gap-x-6 sm:flex sm:flex-wrap">
        {affaires.map(({ icone: Symbole, texte, vers, presse }) => (
          <li key={texte} className="max-sm:border-b max-sm:border-trait max-sm:last:border-0">
            <Link
              to={vers}
              className="group flex min-h-9 items-center gap-2 rounded-lg text-petit font-medium hover:text-laiton max-sm:min-h-11"
            >
              <Symbole className={classes("size-4 shrink-0", presse ? "text-alerte" : "text-encre-3")} />
              <span className="min-w-0 flex-1">{texte}</span>
              <ChevronRight className="size-4 shrink-0 text-encre-3" />
            </Link>
          </li>
        ))}
      </ul>
    </CadreCarte>
  );
}
