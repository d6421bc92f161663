import type { TarifTemps } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import type { Devise } from "@/core/settings/devises";
import { dateFuseau, libelleDuree, minutesHoraire } from "@/core/settings/fuseaux";
import { formaterMontantDevise } from "@/core/settings/montants";
import { joindre } from "@/core/settings/textes";
import { intervallesJeu, jeuActuel, type SeanceJeu } from "./jeux";

export const FAMILLES_JEUX: readonly string[] = [
  "PS5",
  "PS4",
  "Xbox",
  "Billard",
  "Baby-foot",
  "Ping-pong",
  "Terrain",
  "PC",
  "Simulateur",
];

/** Minutes by which a game's time can be billed. */
export const ARRONDIS_JEU: readonly number[] = [1, 5, 10, 15, 30];

const PREFIXE_JEU = "jeu:";

/** What stands for the article of a line that sells time on a game. */
export const produitJeu = (jeuId: string): string => `${PREFIXE_JEU}${jeuId}`;
export const vendDuTemps = ({ produitId }: { produitId: string }): boolean =>
  produitId.startsWith(PREFIXE_JEU);

const MINUTE_MS = 60_000;
const JOUR_MINUTES = 24 * 60;
/** The evening price holds until 06:00. */
const FIN_SOIR = 6 * 60;

const SANS_TARIF: TarifTemps = { heure: 0 };

/** Price of one minute at a minute of the day. */
function tarifMinute({ heure, soir }: TarifTemps, minuteDuJour: number): number {
  const debutSoir = minutesHoraire(soir?.a);
  const leSoir = soir && debutSoir !== null && (minuteDuJour >= debutSoir || minuteDuJour < FIN_SOIR);
  return (leSoir ? soir.heure : heure) / 60;
}

/** What an hour costs to whoever begins now. */
export const prixHeure = (tarif: TarifTemps = SANS_TARIF, maintenant: number, fuseau: string): number =>
  Math.round(tarifMinute(tarif, dateFuseau(maintenant, fuseau).minutes) * 60);

/** Up to the next multiple of 25. */
export const arrondi25 = (montant: number): number => Math.ceil(Math.round(montant) / 25) * 25;

const auPas = (minutes: number, { arrondi = 1 }: TarifTemps): number =>
  Math.ceil(minutes / Math.max(1, arrondi)) * Math.max(1, arrondi);

export interface FactureSeance {
  /** Played. */
  minutes: number;
  facturees: number;
  montant: number;
}

/**
 * What a session owes up to its end, or up to now. Whole minutes are paid at the price of the game and of the moment at
 * which they were played; those that the step or the minimum adds, at the last one. Time sold ahead has its price, and
 * only what exceeds it is counted.
 */
export function factureSeance(
  seance: SeanceJeu,
  tarifDuJour: (jeuId: string) => TarifTemps | undefined,
  maintenant: number,
  fuseau: string,
): FactureSeance {
  const tarifDe = tarifsDeSeance(seance, tarifDuJour);
  const minuteDuJour = (ms: number) => dateFuseau(ms, fuseau).minutes;
  let joue = 0;
  let minutes = 0;
  let prix = 0;
  let dernier = tarifMinute(tarifDe(seance.posteId), minuteDuJour(Date.parse(seance.debut)));
  for (const { de, a, posteId } of intervallesJeu(seance, maintenant)) {
    joue += a - de;
    const tarif = tarifDe(posteId);
    const premiere = minuteDuJour(de);
    const nombre = Math.round(joue / MINUTE_MS) - minutes;
    for (let i = 0; i < nombre; i++) {
      dernier = tarifMinute(tarif, (premiere + i) % JOUR_MINUTES);
      prix += dernier;
    }
    if (!nombre) dernier = tarifMinute(tarif, premiere);
    minutes += nombre;
  }
  const tarif = tarifDe(jeuActuel(seance));
  const { forfait } = seance;
  if (forfait) {
    const enPlus = auPas(Math.max(0, minutes - forfait.minutes), tarif);
    return {
      minutes,
      facturees: forfait.minutes + enPlus,
      montant: forfait.prix + arrondi25(enPlus * dernier),
    };
  }
  const facturees = Math.max(auPas(minutes, tarif), tarif.minimum ?? 0);
  return { minutes, facturees, montant: arrondi25(prix + (facturees - minutes) * dernier) };
}

/** The prices that held when each game was begun; today's where nobody noted them. */
function tarifsDeSeance(
  { posteId, tarif, etapes }: SeanceJeu,
  tarifDuJour: (jeuId: string) => TarifTemps | undefined,
): (jeuId: string) => TarifTemps {
  const changes = etapes.flatMap((etape) => (etape.posteId ? [[etape.posteId, etape.tarif] as const] : []));
  // Those who come back to a game find its first price again.
  const notes = new Map([...changes.reverse(), [posteId, tarif]]);
  return (jeuId) => notes.get(jeuId) ?? tarifDuJour(jeuId) ?? SANS_TARIF;
}

/** The prices of the game on which a session is. */
export const tarifActuel = (seance: SeanceJeu, tarifDuJour: TarifTemps | undefined): TarifTemps =>
  tarifsDeSeance(seance, () => tarifDuJour)(jeuActuel(seance));

/** "3 000 F/h · minimum 15 min · par 5 min · soir 4 000 F/h dès 18:00". */
export function decrireTarifTemps(tarif: TarifTemps | undefined, monnaie: Devise): string {
  if (!tarif) return "";
  const parHeure = (prix: number) => traduire("{prix}/h", { prix: formaterMontantDevise(prix, monnaie) });
  const { heure, minimum, arrondi = 1, soir } = tarif;
  return joindre(
    parHeure(heure),
    minimum ? traduire("minimum {duree}", { duree: libelleDuree(minimum) }) : "",
    arrondi > 1 ? traduire("par {n} min", { n: arrondi }) : "",
    soir
      ? traduire("soir {prix}/h dès {heure}", {
          prix: formaterMontantDevise(soir.heure, monnaie),
          heure: soir.a,
        })
      : "",
  );
}
