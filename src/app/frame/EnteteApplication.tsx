/*
 * Lays out the bar above each screen: the establishment with date and time, the search, the
 * synchronisation state, the alerts, the theme and the account menu. Nearly everything comes in as
 * props from the frame or from the settings and is passed on to the parts. Only the establishment
 * block follows the clock, which keeps its frequent redrawing away from the others. What is shown
 * shrinks with the width of the screen through CSS alone, so hidden parts remain mounted.
 */
import { Lock } from "lucide-react";
import { libelleRole } from "@/core/access/libellesRoles";
import { secteurParId } from "@/core/access/tables/secteurs";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { useMaintenant } from "@/core/device/horloge";
import { verrouiller } from "@/core/device/verrouillageInactivite";
import { traduire } from "@/core/i18n/traduire";
import { dateDuJourLongue, formaterHeure } from "@/core/settings/dates";
import { type Reglages, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import type { EtatReplication } from "@/replication/etatReplication";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { LogoMarque } from "@/ui/blocks/LogoMarque";
import { classes } from "@/ui/theme/classes";
import { ICONES_SECTEURS } from "@/ui/theme/icones";
import { type AlerteCloche, ClocheAlertes } from "./ClocheAlertes";
import { MenuCompte } from "./MenuCompte";
import { BoutonRecherche } from "./PaletteRecherche";
import { jointServeur, type LienNavigation, libelleSynchro } from "./routesNavigation";
import { BoutonTheme } from "./SelecteurLangue";

interface ProprietesEntete {
  utilisateur: Utilisateur;
  /**
   * Used only by the search, so that it works from the same links as the navigation.
   */
  liens: readonly LienNavigation[];
  alertes: readonly AlerteCloche[];
  /**
   * Passed down instead of being read again, so the pill agrees with the state from which the
   * frame built its alerts.
   */
  replication: EtatReplication;
}

export function EnteteApplication({ utilisateur, liens, alertes, replication }: ProprietesEntete) {
  const reglages = useReglagesCourants();
  // `fonction` may be empty; the account menu then gets the name of the role in its place.
  const { nom, role, fonction } = utilisateur;
  // The lock button here shows only on narrow screens, where the rail with its own lock button is
  // hidden. The printers entry of the account menu is offered to those whom `estResponsable`
  // accepts.
  return (
    <header className="flex h-16 couche:h-13 shrink-0 items-center gap-0.5 border-b border-trait bg-surface px-3 sm:gap-3 sm:px-5">
      <LogoMarque avecNom={false} className="md:hidden" />
      <Identite reglages={reglages} />
      <div className="max-sm:ml-auto sm:min-w-36 sm:flex-[0_1_28rem]">
        <BoutonRecherche liens={liens} />
      </div>
      <div className="flex items-center justify-end gap-0.5 sm:ml-auto sm:gap-1.5 md:flex-1">
        <PastilleSynchro replication={replication} />
        <ClocheAlertes alertes={alertes} />
        <BoutonTheme className="max-sm:hidden" />
        <BoutonIcone
          icone={Lock}
          libelle={traduire("Verrouiller la session")}
          onClick={verrouiller}
          className="rounded-full md:hidden"
        />
        <MenuCompte
          nom={nom}
          role={role}
          fonction={fonction || libelleRole(role)}
          etablissement={[reglages.nom, secteurParId(reglages.secteur).nom].join(" · ")}
          materiel={estResponsable(role)}
          onVerrouiller={verrouiller}
        />
      </div>
    </header>
  );
}

/** Apart from the rest of the header, since its clock draws it again every 10 s. */
function Identite({ reglages: { nom, secteur, documents } }: { reglages: Reglages }) {
  // The time is displayed from this instant, so it can lag behind the clock by up to about 10 s.
  const instant = useMaintenant(10_000);
  // Needed only when the establishment has no logo of its own. A sector without an icon leaves the
  // square empty rather than breaking the drawing.
  const Symbole = ICONES_SECTEURS[secteur];
  return (
    <div className="flex min-w-max flex-1 items-center gap-3 max-md:hidden">
      <span className="grid size-10 shrink-0 place-items-center overflow-hidden rounded-lg bg-surface-2 text-encre-2">
        {documents.logo ? (
          <img src={documents.logo} alt="" className="size-full bg-white object-contain" />
        ) : (
          Symbole && <Symbole className="size-4.5" />
        )}
      </span>
      <div className="max-w-56 xl:max-w-80">
        <p className="truncate text-titre leading-5 font-semibold">{nom}</p>
        <p className="chiffres truncate text-xs leading-4 text-encre-3">
          {dateDuJourLongue(instant)} · {formaterHeure(instant)}
        </p>
      </div>
    </div>
  );
}

/**
 * Tells whether the device is in touch with the server. As a status region, it lets assistive
 * technology announce a change of text without moving the focus.
 */
function PastilleSynchro({ replication }: Pick<ProprietesEntete, "replication">) {
  const { texte, point, aide } = libelleSynchro(replication);
  // The dot pulses only while `jointServeur` holds, the same test that makes the frame retry
  // waiting reports; otherwise it stands still in the colour from `libelleSynchro`. Below the xl
  // width the text is hidden from sight but still read out, and on the narrowest screens the whole
  // pill goes.
  return (
    <span
      role="status"
      title={aide}
      className="flex h-8 shrink-0 items-center gap-2 rounded-full px-3 text-petit font-medium whitespace-nowrap text-encre-2 max-sm:hidden xl:bg-surface-2"
    >
      {jointServeur(replication) ? (
        <PointPulse className={point} />
      ) : (
        <span aria-hidden="true" className={classes("size-2 rounded-full", point)} />
      )}
      <span className="max-xl:sr-only">{texte}</span>
    </span>
  );
}
