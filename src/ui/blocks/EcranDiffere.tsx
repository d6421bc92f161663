import { CloudOff, LoaderCircle, TriangleAlert } from "lucide-react";
import { Component, type ComponentType, type ReactNode, useEffect, useLayoutEffect, useReducer } from "react";
import { FichierRetire } from "@/core/device/fichiersApplication";
import { traduire } from "@/core/i18n/traduire";
import type { Icone } from "@/ui/theme/classes";
import { auRepos } from "./apresAffichage";
import { Bouton } from "./Bouton";
import { EtatVide } from "./EtatVide";

export type ChargeurEcran<Proprietes extends object = object> = () => Promise<ComponentType<Proprietes>>;

class EchecChargement extends Error {}

interface Chargement {
  cle: number;
  ecran?: ComponentType;
  echec?: EchecChargement;
  fini: Promise<void>;
}

let dernier = 0;

function commencer(charger: ChargeurEcran, nouvelEssai = false): Chargement {
  const chargement: Chargement = {
    cle: ++dernier,
    fini: charger().then(
      (ecran) => {
        chargement.ecran = ecran;
      },
      (cause) => {
        if (nouvelEssai && cause instanceof FichierRetire) location.reload();
        chargement.echec = new EchecChargement("The screen could not be loaded.", { cause });
      },
    ),
  };
  return chargement;
}

const compter = (n: number) => n + 1;

/** Kept for the run: a screen that was opened once shows at once. */
const chargements = new Map<unknown, Chargement>();

interface ProprietesEcranDiffere<P extends object> {
  charger: ChargeurEcran<P>;
  /** What the screen is given. */
  avec?: NoInfer<P>;
}

/**
 * A screen whose code comes when it is first opened. Not by `Suspense`, which keeps what has come out of sight until
 * 300 ms after it showed that one waits.
 */
export function EcranDiffere<P extends object>({ charger, avec }: ProprietesEcranDiffere<P>) {
  const [, redessiner] = useReducer(compter, 0);
  const chargement = chargements.get(charger) ?? commencer(charger as ChargeurEcran);
  chargements.set(charger, chargement);
  const reessayer = () => {
    chargements.set(charger, commencer(charger as ChargeurEcran, true));
    redessiner();
  };
  return (
    <Garde key={chargement.cle} onReessayer={reessayer}>
      <Charge chargement={chargement} avec={avec} />
    </Garde>
  );
}

function Charge({ chargement, avec }: { chargement: Chargement; avec?: object }) {
  const [, redessiner] = useReducer(compter, 0);
  const { ecran: Ecran, echec, fini } = chargement;
  const attend = !Ecran && !echec;
  useLayoutEffect(() => {
    if (attend) void fini.then(redessiner);
  }, [attend, fini]);
  if (echec) throw echec;
  return Ecran ? <Ecran {...avec} /> : <Attente />;
}

const DELAI_PRECHARGEMENT = 300;

/**
 * Brings what may follow a screen, one after the other while it is at rest: it then needs no network, and shows at once.
 * Keep the same array.
 */
export function usePrechargement(chargeurs: readonly (() => Promise<unknown>)[]): void {
  useEffect(() => {
    let quitte = false;
    const precharger = async () => {
      for (const charger of chargeurs) {
        if (chargements.has(charger)) continue;
        await new Promise<void>(auRepos);
        if (quitte) return;
        const chargement = commencer(charger as ChargeurEcran);
        await chargement.fini;
        // What failed is asked for again by whoever opens it.
        if (!chargement.echec && !chargements.has(charger)) chargements.set(charger, chargement);
      }
    };
    const minuterie = setTimeout(precharger, DELAI_PRECHARGEMENT);
    return () => {
      quitte = true;
      clearTimeout(minuterie);
    };
  }, [chargeurs]);
}

/** Appears only when the screen takes its time. */
const Attente = () => (
  <div role="status" className="grid h-full place-items-center">
    <LoaderCircle
      aria-label={traduire("Chargement…")}
      className="size-6 animate-[spin_1s_linear_infinite,fondu_150ms_250ms_backwards] text-encre-3"
    />
  </div>
);

interface ProprietesGarde {
  children: ReactNode;
  onReessayer: () => void;
}

/** What fails inside leaves the rest of the application in use. */
export class Garde extends Component<ProprietesGarde, { erreur?: unknown }> {
  override state: { erreur?: unknown } = {};

  static getDerivedStateFromError = (erreur: unknown) => ({ erreur });

  override render() {
    const { erreur } = this.state;
    if (erreur === undefined) return this.props.children;
    const nonCharge = erreur instanceof EchecChargement;
    return (
      <Message
        icone={nonCharge ? CloudOff : TriangleAlert}
        titre={nonCharge ? traduire("Cet écran n’a pas pu se charger") : traduire("Cet écran s’est arrêté")}
        description={
          nonCharge
            ? traduire("Vérifiez la connexion, puis réessayez.")
            : traduire("Rien de ce qui est enregistré n’est perdu. Rouvrez-le pour continuer.")
        }
        action={<Bouton onClick={this.props.onReessayer}>{traduire("Réessayer")}</Bouton>}
      />
    );
  }
}

function Message({
  titre,
  ...reste
}: {
  icone: Icone;
  titre: string;
  description: string;
  action?: ReactNode;
}) {
  return (
    <div className="grid min-h-full place-items-center">
      <EtatVide {...reste} titre={<h1>{titre}</h1>} />
    </div>
  );
}
