/*
 * Draws a single link to the next closing step of a day. The domain gives the steps that remain,
 * the rights of the role pick one of them, and a table turns that step into a label, an icon and
 * an address carrying the day.
 */
import { LockKeyhole, Scale } from "lucide-react";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { type EtapeCloture, etapesCloture } from "@/domain/till/journeesCloture";
import { LienBouton } from "@/ui/blocks/LienBouton";
import type { Icone } from "@/ui/theme/classes";

/**
 * Typed as a `Record` over the steps, so a step added to the type does not compile until it has
 * its entry here.
 */
const ETAPES: Readonly<
  Record<EtapeCloture, { droit: Droit; libelle: string; icone: Icone; vers: (jour: Jour) => string }>
> = {
  caisses: {
    droit: "rapports.voir",
    libelle: traduire("Fermer les caisses"),
    icone: LockKeyhole,
    vers: (jour) => `/rapports?onglet=caisses&jour=${jour}`,
  },
  rapportZ: {
    droit: "rapports.cloture",
    libelle: traduire("Clôturer la journée"),
    icone: LockKeyhole,
    vers: (jour) => `/rapports?onglet=z&cloturer=${jour}`,
  },
  comptes: {
    droit: "comptabilite.cloture",
    libelle: traduire("Clôturer les comptes du jour"),
    icone: Scale,
    vers: (jour) => `/comptabilite?onglet=journees&jour=${jour}`,
  },
};

interface Proprietes {
  jour: Jour;
  /** The step that is done here. */
  ici?: EtapeCloture;
  className?: string;
}

/** The way to what the evening still misses, for those who may do it; nothing once all is done. */
export function LienEtapeCloture({ jour, ici, className }: Proprietes) {
  const role = useRole();
  const reste = etapesCloture(useListes(), jour, useReglagesCourants());
  // The order of `reste` sets the priority. With `caisses` and `rapportZ` left, a role that holds
  // only `rapports.cloture` is led to `rapportZ`.
  const etape = reste.find((une) => aDroit(role, ETAPES[une].droit));
  // If the step found is the one done here, the link disappears; the search does not go on to a
  // later step.
  if (!etape || etape === ici) return null;
  const { libelle, icone, vers } = ETAPES[etape];
  return (
    <LienBouton to={vers(jour)} icone={icone} className={className}>
      {libelle}
    </LienBouton>
  );
}
