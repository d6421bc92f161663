/*
 * Draws one row of an offers list, for packages and promotions alike: icon, name, badges, a detail
 * text, an on/off switch, and edit and delete buttons. The row knows nothing of either kind of
 * offer: texts and writes come in as props, so what differs between the two stays with the
 * callers. Switching goes straight through the form launcher, while deletion first opens a
 * confirmation window, whose open state lives in the row itself.
 */
import { Pencil, Trash2 } from "lucide-react";
import { type ReactNode, useState } from "react";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { Interrupteur } from "@/ui/forms/Interrupteur";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import { classes, type Icone } from "@/ui/theme/classes";

export const LONGUEUR_NOM_OFFRE = 40;

interface Suppression {
  /** What stays once it is deleted. */
  reste: string;
  /** What would do as well. */
  conseil: string;
  faite: string;
  supprimer: () => Promise<unknown>;
}

interface Proprietes {
  icone: Icone;
  nom: string;
  /**
   * The switch position and the greyed name follow this, while the tile's colour follows enCours.
   * A promotion that is switched on but outside its hours has actif true and enCours false: plain
   * name, uncoloured tile.
   */
  actif: boolean;
  /** Applies at this moment. */
  enCours: boolean;
  /** Badges after the name. */
  pastilles: ReactNode;
  detail: ReactNode;
  libelleInterrupteur: string;
  /** Turned on, or off. */
  basculee: (actif: boolean) => string;
  /**
   * Receives the wanted state, not the present one; basculee gets the same value for the title
   * passed along with the write.
   */
  basculer: (actif: boolean) => Promise<unknown>;
  onModifier: () => void;
  suppression: Suppression;
}

/** A promotion or a package, with its switch. */
export function LigneOffre({
  icone,
  nom,
  actif,
  enCours,
  pastilles,
  detail,
  libelleInterrupteur,
  basculee,
  basculer,
  onModifier,
  suppression,
}: Proprietes) {
  const { lancer, occupe } = useLanceurModification();
  const [aSupprimer, setASupprimer] = useState(false);
  return (
    <li className="flex flex-wrap items-center justify-end gap-x-3 px-4 py-2.5">
      <TuileIcone icone={icone} ton={enCours ? "laiton" : undefined} className="size-9" />
      <div className="min-w-0 flex-[1_1_16rem] py-1">
        <p className="flex flex-wrap items-center gap-x-2 gap-y-1">
          <span className={classes("font-medium wrap-anywhere", !actif && "text-encre-3")}>{nom}</span>
          {pastilles}
        </p>
        <p className="mt-0.5 text-petit leading-4.5 wrap-anywhere text-encre-3">{detail}</p>
      </div>
      <span className="flex shrink-0 items-center gap-1">
        <Interrupteur
          libelle={libelleInterrupteur}
          actif={actif}
          disabled={occupe}
          onChange={(choix) => void lancer(() => basculer(choix), { titre: basculee(choix), detail: nom })}
          className="mr-2"
        />
        <BoutonIcone icone={Pencil} libelle={traduire("Modifier {nom}", { nom })} onClick={onModifier} />
        <BoutonIcone
          icone={Trash2}
          libelle={traduire("Supprimer {nom}", { nom })}
          onClick={() => setASupprimer(true)}
        />
      </span>
      {aSupprimer && (
        <FenetreSupprimerOffre {...suppression} nom={nom} onFermer={() => setASupprimer(false)} />
      )}
    </li>
  );
}

function FenetreSupprimerOffre({
  nom,
  reste,
  conseil,
  faite,
  supprimer,
  onFermer,
}: Suppression & { nom: string; onFermer: () => void }) {
  const agir = async () => {
    // The deletion must succeed before anything is announced: if it rejects, neither the
    // notification nor the closing below runs, and the failure goes back to whoever called agir.
    await supprimer();
    notifier(faite, { detail: nom });
    onFermer();
  };
  return (
    <FenetreConfirmation
      icone={Trash2}
      danger
      titre={traduire("Supprimer « {nom} » ?", { nom })}
      description={reste}
      confirmer={traduire("Supprimer")}
      agir={agir}
      onFermer={onFermer}
    >
      <p className="text-petit text-encre-2">{conseil}</p>
    </FenetreConfirmation>
  );
}
