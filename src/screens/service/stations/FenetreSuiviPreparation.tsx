/*
 * Shows how far each station has come with one bill. The bill's lines, completed with their
 * current state, and their state records go to avancementParStation, and each result becomes a
 * section with its stage, times, staff and articles. A single clock value is passed down, so
 * durations and lateness agree across all sections. From here the user can move to the reprint
 * window, which takes this window's place and works on the same lines.
 */
import { Activity, Check, Printer, TriangleAlert } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Collections } from "@/core/data/documents/collections";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { texteDecimal, traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formatDuree, minutesDepuis, minutesEntre } from "@/core/settings/fuseaux";
import { citer, joindre } from "@/core/settings/textes";
import { texteOptions } from "@/domain/catalogue/options";
import { ETATS_LIGNE, etatLigne, lignesGroupe } from "@/domain/orders/etatsLignes";
import {
  type ArticleStation,
  type AvancementStation,
  avancementParStation,
  type EtapeStation,
  libelleEtapePreparation,
} from "@/domain/service/avancement";
import { quartsOuverts, RETARD_PREPARATION_MINUTES } from "@/domain/service/quarts";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";
import { FenetreReimprimerBons } from "./FenetreReimprimerBons";

/**
 * The satisfies clause makes the compiler reject the table if a stage has no entry, while as const
 * keeps the tones as exact literals instead of plain strings.
 */
const etatsPreparation = {
  attente: { libelle: traduire("En attente"), ton: "info" },
  preparation: { libelle: traduire("En préparation"), ton: "laiton" },
  prete: { libelle: traduire("Prêt"), ton: "succes" },
  servie: { libelle: traduire("Servi"), ton: "neutre" },
} as const satisfies Record<EtapeStation, object>;

/**
 * True while the station still has work to do. This one test governs lateness, the reprint button
 * and the display of who is on duty, so changing it affects all three.
 */
const enCours = ({ etape }: AvancementStation) => etape === "attente" || etape === "preparation";

/**
 * Lateness runs from the sending, not from the moment the station took the ticket. The comparison
 * is strict: a wait equal to the limit is not late yet. A station that has reached "prete" or
 * "servie" is not marked late, however long it took.
 */
const estEnRetard = (station: AvancementStation, maintenant: number): boolean =>
  enCours(station) && minutesEntre(station.envoyeLe, maintenant) > RETARD_PREPARATION_MINUTES;

interface Proprietes {
  commandeId: string;
  /** Label of the bill. */
  titre: string;
  /** Name of its waiter. */
  serveur: string;
  /**
   * Also handed to the reprint window, so closing that one closes the whole view instead of coming
   * back to the progress.
   */
  onFermer: () => void;
  /** A way on from here. */
  action?: { libelle: string; onClick: () => void };
}

/** How far each station is with a bill. */
export function FenetreSuiviPreparation({ commandeId, titre, serveur, onFermer, action }: Proprietes) {
  const donnees = useListes();
  const { stations } = useStationsCourantes();
  // Asks for a clock step of 30 seconds, so waits and lateness move on even when no data changes.
  const maintenant = useMaintenant(30_000);
  const [fiches, setFiches] = useState(false);

  const lignes = lignesGroupe(donnees, commandeId);
  // Built once per render so that finding the records of each line does not mean scanning the
  // whole collection again.
  const parLigne = indexer(donnees.etats, "ligneId");
  // This early return has to stay below the hooks: React needs the same hooks in the same order on
  // each render, and setting fiches would otherwise change their number.
  if (fiches)
    return <FenetreReimprimerBons lignes={lignes} table={titre} serveur={serveur} onFermer={onFermer} />;

  // The computed state overrides any statut already on the line. A line with no state record adds
  // an empty list, which flatMap removes, so the second argument holds only records that exist.
  const avancements = avancementParStation(
    lignes.map((ligne) => ({ ...ligne, statut: etatLigne(donnees, ligne._id) })),
    lignes.flatMap(({ _id }) => parLigne.get(_id) ?? []),
    stations.map(({ id }) => id),
  );
  // Finds the earliest sending by sorting the times as text, which matches time order as long as
  // they share one ISO format: "T09:58" comes before "T12:05". The sort works on the array made by
  // map, so the order of the sections is not disturbed. With nothing sent the value is undefined
  // and the window has no description.
  const premier = avancements.map(({ envoyeLe }) => envoyeLe).sort()[0];
  return (
    <Fenetre
      taille="lg"
      titre={traduire("Préparation · {nom}", { nom: titre })}
      description={
        premier &&
        traduire("Envoyée à {heure} par {nom} · il y a {duree}", {
          heure: formaterHeure(premier),
          nom: serveur,
          duree: formatDuree(minutesDepuis(premier, maintenant)),
        })
      }
      icone={Activity}
      onFermer={onFermer}
      pied={
        <>
          <Bouton icone={Printer} disabled={!avancements.some(enCours)} onClick={() => setFiches(true)}>
            {traduire("Réimprimer les bons")}
          </Bouton>
          {action && (
            <Bouton variante="principal" onClick={action.onClick}>
              {action.libelle}
            </Bouton>
          )}
        </>
      }
    >
      {avancements.length > 0 ? (
        <div className="flex flex-col gap-3">
          {avancements.map((avancement) => (
            <SectionStation
              key={avancement.station}
              avancement={avancement}
              donnees={donnees}
              maintenant={maintenant}
            />
          ))}
        </div>
      ) : (
        <EtatVide icone={Check} titre={traduire("Rien n’a encore été envoyé en préparation.")} />
      )}
    </Fenetre>
  );
}

interface ProprietesSection {
  avancement: AvancementStation;
  donnees: Collections;
  /**
   * Received from the parent instead of read here, so that a section cannot be judged at a
   * different instant from its neighbours.
   */
  maintenant: number;
}

function SectionStation({ avancement, donnees, maintenant }: ProprietesSection) {
  const { station, etape, envoyeLe, prisLe, preteLe, par, articles } = avancement;
  const { libelle, ton } = etatsPreparation[etape];
  // Drives both the danger border and the bold red wait text, so the two cannot disagree.
  const retard = estEnRetard(avancement, maintenant);
  const heure = (instant: string) => ({ heure: formaterHeure(instant) });
  // Measured from the sending, so it includes the time the ticket waited before anyone took it.
  const duree = formatDuree(minutesDepuis(envoyeLe, maintenant));
  // Steps that have not happened yet pass an empty value instead of text. For a ticket sent at
  // 12:00 and taken at 12:04, seen at 12:10 while in preparation, the parts are the sending, the
  // taking and a total wait of 10 minutes. The total is given only in preparation.
  const temps = joindre(
    traduire("Envoyé à {heure}", heure(envoyeLe)),
    prisLe && traduire("pris à {heure}", heure(prisLe)),
    preteLe && traduire("prêt à {heure}", heure(preteLe)),
    etape === "preparation" && traduire("attente totale {duree}", { duree }),
  );
  return (
    <CadreCarte role="group" className={classes("p-4 shadow-none", retard && "border-danger")}>
      <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
        <h3 className="text-titre font-semibold">
          <NomStation id={station} />
        </h3>
        <Pastille ton={ton} point={etape === "preparation"}>
          {libelle}
        </Pastille>
        <span
          className={classes(
            "chiffres ml-auto text-petit",
            retard ? "font-bold text-danger" : "text-encre-2",
          )}
        >
          {libelleEtapePreparation(avancement, maintenant)}
        </span>
      </div>
      <p className="chiffres mt-1 text-petit leading-5 text-encre-3">{temps}</p>
      {par.length > 0 && (
        <p className="text-petit leading-5 text-encre-2">
          {traduire("Préparé par {noms}", { noms: par.map((id) => nomUtilisateur(donnees, id)).join(", ") })}
        </p>
      )}
      {enCours(avancement) && <EnService station={station} donnees={donnees} />}
      <ul className="mt-2">
        {articles.map((article) => (
          <LigneSuivie key={article.ligneId} article={article} />
        ))}
      </ul>
    </CadreCarte>
  );
}

/**
 * Rendered only for stations whose work is not finished, so the warning to print the slip does not
 * show for a station that is ready or served.
 */
function EnService({ station, donnees }: Pick<ProprietesSection, "donnees"> & { station: string }) {
  // The set keeps each displayed name once, so a person with two open shifts at the station is not
  // listed twice. Because it compares names and not identifiers, two people with the same
  // displayed name also appear as one.
  const presents = new Set(
    quartsOuverts(donnees, station).map(({ parId }) => nomUtilisateur(donnees, parId)),
  );
  return presents.size > 0 ? (
    <p className="text-petit leading-5 text-encre-2">
      {traduire("En service à ce poste : {noms}", { noms: [...presents].join(", ") })}
    </p>
  ) : (
    <Encart ton="alerte" icone={TriangleAlert} className="mt-2">
      {traduire("Personne n’a pris son service à ce poste : imprimez le bon et remettez-le au préparateur.")}
    </Encart>
  );
}

function LigneSuivie({ article }: { article: ArticleStation }) {
  // The badge uses the article's own state, which is separate from the stage shown for the station
  // as a whole.
  const { qte, nom, options, pour, note, statut } = article;
  // Gathers the options, the dish the article goes with and the quoted note on one secondary line;
  // the last two are added only when they are set.
  const precisions = joindre(
    texteOptions(options),
    pour && traduire("pour {plat}", { plat: pour }),
    note && citer(note),
  );
  return (
    <li className="flex items-start gap-2.5 border-t border-trait py-2 text-sm">
      <span className="chiffres shrink-0 font-semibold">{texteDecimal(qte)} ×</span>
      <span className="min-w-0 flex-1 wrap-anywhere">
        {nom}
        <span className="block text-xs leading-4.5 text-encre-3">{precisions}</span>
      </span>
      <Pastille ton={ETATS_LIGNE[statut].ton}>{ETATS_LIGNE[statut].libelle}</Pastille>
    </li>
  );
}
