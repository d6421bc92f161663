/*
 * Draws one game of the wall as a button: its hourly price when free, or its clock, amount and
 * state when somebody plays. Each part asks for the time at its own pace, so that a wall full of
 * games redraws as little as possible. A running session also watches the time sold ahead and
 * notifies when it is nearly over, then when it has run out. What has been told is remembered at
 * module level, shared by the tiles.
 */
import { Pause } from "lucide-react";
import { useEffect } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { enPause, formatChrono, resteForfait, type SeanceJeu, tempsJoue } from "@/domain/workshop/jeux";
import { prixHeure } from "@/domain/workshop/tarifsJeux";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes } from "@/ui/theme/classes";
import { iconeJeu } from "@/ui/theme/icones";
import { useFacture } from "./useSeance";

/** Minutes before the end of the time sold ahead from which it is told. */
const BIENTOT = 5;
/** Told already, by session and by what was told. */
const annonces = new Set<string>();

interface Proprietes {
  jeu: Ressource;
  /** Those under way on it, the latest first. */
  seances: readonly SeanceJeu[];
  onOuvrir: () => void;
}

export function TuileJeu({ jeu, seances, onOuvrir }: Proprietes) {
  // The first session stands for the game. The others merely show as a count, in a badge that
  // appears from two on.
  const [seance] = seances;
  return (
    <button
      type="button"
      onClick={onOuvrir}
      className={classes(
        "carte flex min-h-32 w-[calc(50%-0.375rem)] flex-col sm:w-56 items-start gap-2 p-3 text-left transition-colors hover:border-trait-fort hover:bg-surface-2",
        seance && "border-laiton/60",
      )}
    >
      <span className="flex w-full min-w-0 items-center gap-2.5">
        <TuileIcone icone={iconeJeu(jeu.nom)} ton={seance ? "laiton" : undefined} className="size-9" />
        <span className="min-w-0 flex-1 leading-5 font-semibold wrap-anywhere">{jeu.nom}</span>
      </span>
      {seance ? <Partie seance={seance} jeu={jeu} ouvertes={seances.length} /> : <PrixLibre jeu={jeu} />}
    </button>
  );
}

/**
 * The price is looked up for the current time and may change during the day, so it is refreshed by
 * the minute even though nobody is playing.
 */
function PrixLibre({ jeu }: { jeu: Ressource }) {
  const { fuseau } = useReglagesCourants();
  const prix = formaterMontant(prixHeure(jeu.tarifTemps, useMaintenant(60_000), fuseau));
  return <span className="mt-auto text-petit text-encre-3">{traduire("{prix}/h", { prix })}</span>;
}

/** The only part of the wall that follows the seconds. */
const Chrono = ({ seance }: { seance: SeanceJeu }) => (
  <span className="chiffres text-2xl leading-8 font-bold">
    {formatChrono(tempsJoue(seance, useMaintenant(1_000)))}
  </span>
);

/**
 * Refreshes every 5 seconds, which is enough for the amount and the alerts. The running seconds
 * are left to Chrono.
 */
function Partie({ seance, jeu, ouvertes }: { seance: SeanceJeu; jeu: Ressource; ouvertes: number }) {
  const maintenant = useMaintenant(5_000);
  const facturer = useFacture();
  // Undefined when there is no limit to watch, and no alert is raised then.
  const reste = resteForfait(seance, maintenant);
  // In minutes: 12 left gives no alert, 5 and 1 give "bientot", 0 and below give "ecoule". The
  // undefined case must be tested before the comparisons.
  const alerte = reste === undefined || reste > BIENTOT ? undefined : reste > 0 ? "bientot" : "ecoule";
  useEffect(() => {
    // The effect runs again whenever the session or the game is a new object, as after a reread,
    // so the dependencies alone don't prevent repeats. The key joins session and alert, which lets
    // each session be told twice at most: once for "bientot", once for "ecoule".
    if (!alerte || annonces.has(`${seance._id} ${alerte}`)) return;
    // The set outlives the tile: leaving the wall and coming back does not repeat the message.
    // Reloading the page empties it, and an alert still in force is then told once more.
    annonces.add(`${seance._id} ${alerte}`);
    notifier(alerte === "ecoule" ? traduire("Temps écoulé") : traduire("Bientôt la fin du temps payé"), {
      ton: "info",
      detail: joindre(jeu.nom, seance.client),
    });
  }, [alerte, seance, jeu]);
  return (
    <>
      <span className="flex w-full flex-wrap items-baseline justify-between gap-x-3">
        <Chrono seance={seance} />
        <Montant valeur={facturer(seance, maintenant).montant} className="font-semibold text-encre-2" />
      </span>
      <span className="mt-auto flex w-full min-w-0 flex-wrap items-center gap-1.5">
        {seance.client && (
          <span className="min-w-0 flex-1 truncate text-petit text-encre-2">{seance.client}</span>
        )}
        {ouvertes > 1 && (
          <Pastille ton="danger">{traduire("{n} séances ouvertes", { n: ouvertes })}</Pastille>
        )}
        {enPause(seance) && <Pastille icone={Pause}>{traduire("En pause")}</Pastille>}
        {alerte === "bientot" && (
          <Pastille ton="alerte">{traduirePluriel(reste ?? 0, "Encore {n} min", "Encore {n} min")}</Pastille>
        )}
        {alerte === "ecoule" && <Pastille ton="danger">{traduire("Temps écoulé")}</Pastille>}
      </span>
    </>
  );
}
