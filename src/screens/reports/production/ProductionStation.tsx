/*
 * Renders the card of one preparation station: a heading with the totals of its rows, then a table
 * with one line per person. ProductionStation adds up the articles of the rows and hands that
 * total, with the user list, to colonnesStation, whose first column draws each person's share
 * against it. The statistics arrive already computed, so apart from the totals and the average per
 * ticket this code only formats them.
 */
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { indexerParId, sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { formatDuree } from "@/core/settings/fuseaux";
import { arrondiQuantite } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import {
  RETARD_PREPARATION_MINUTES,
  type StatistiquesStation,
  tempsMoyenBons,
} from "@/domain/service/quarts";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { BarreProportion } from "@/ui/charts/Repartitions";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import type { Icone } from "@/ui/theme/classes";

/**
 * Identifies a row by the person alone, so the list given to one card must not hold the same
 * person twice.
 */
const cle = ({ parId }: StatistiquesStation) => parId;
const minutes = (n: number) => traduire("{n} min", { n });

/** `articles` are all those that the station made. */
const colonnesStation = (
  utilisateurs: readonly Utilisateur[],
  articles: number,
): readonly Colonne<StatistiquesStation>[] => [
  {
    cle: "personne",
    titre: traduire("Personne"),
    // The row's own articles are renamed siens because articles here is the station total. Someone
    // with 30 out of 120 gets a bar at 0.25. A person who made everything gets no bar, and at a
    // total of 0 the test 0 < 0 fails, so nothing is divided by zero. One shift without an end is
    // enough for the badge, and a person absent from the user list gets the avatar of a barman.
    cellule: ({ parId, articles: siens, services }) => {
      const nom = nomUtilisateur({ utilisateurs }, parId);
      return (
        <span className="flex min-w-0 items-center gap-3 py-1.5">
          <AvatarRole nom={nom} role={indexerParId(utilisateurs).get(parId)?.role ?? "barman"} taille="sm" />
          <span className="min-w-0 flex-1">
            <span className="flex flex-wrap items-center gap-x-2 gap-y-1 font-medium wrap-anywhere">
              {nom}
              {services.some(({ fin }) => !fin) && (
                <Pastille ton="succes" point>
                  {traduire("En service")}
                </Pastille>
              )}
            </span>
            {siens < articles && <BarreProportion part={siens / articles} className="mt-1.5 max-w-48" />}
          </span>
        </span>
      );
    },
  },
  {
    cle: "articles",
    titre: traduire("Articles"),
    cellule: (station) => texteDecimal(arrondiQuantite(station.articles)),
    droite: true,
    largeur: 6,
    carte: "valeur",
  },
  {
    cle: "bons",
    titre: traduire("Bons"),
    cellule: ({ bons }) => String(bons),
    droite: true,
    largeur: 5,
  },
  {
    cle: "valeur",
    titre: traduire("Valeur"),
    cellule: ({ montant }) => <Montant valeur={montant} />,
    droite: true,
    largeur: 8,
  },
  {
    cle: "temps",
    titre: traduire("Temps moyen"),
    // Without a finished ticket there is no average: the cell gets false, which React renders as
    // nothing, and not a misleading "0 min".
    cellule: ({ bons, minutesMoyennes }) => bons > 0 && minutes(minutesMoyennes),
    droite: true,
    largeur: 7.5,
  },
  {
    cle: "retards",
    titre: traduire("Plus de {n} min", { n: RETARD_PREPARATION_MINUTES }),
    cellule: ({ retards }) => <span className={retards > 0 ? "text-alerte" : undefined}>{retards}</span>,
    droite: true,
    largeur: 8,
  },
  {
    cle: "service",
    titre: traduire("En service"),
    // Tests the number of shifts and not the minutes, so a shift that has just begun, still at 0
    // minutes, shows a duration.
    cellule: ({ services, minutesService }) =>
      services.length ? formatDuree(minutesService) : traduire("Hors service¦personne"),
    droite: true,
    largeur: 7.5,
  },
  {
    cle: "cadence",
    titre: traduire("Par heure"),
    // A bare 0 would be printed by React; null leaves the cell empty.
    cellule: ({ cadence }) => cadence || null,
    droite: true,
    largeur: 6.5,
  },
];

interface Proprietes {
  titre: string;
  icone: Icone;
  stations: readonly StatistiquesStation[];
}

/** Who made what at one station, and how fast. */
export function ProductionStation({ titre, icone, stations }: Proprietes) {
  const { utilisateurs } = useListes();
  // Rounded once, after the addition, so the heading and the shares start from the same total.
  const articles = arrondiQuantite(sommeChamp(stations, "articles"));
  const colonnes = useMemo(() => colonnesStation(utilisateurs, articles), [utilisateurs, articles]);
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        className="serre:py-1!"
        icone={icone}
        titre={titre}
        sousTitre={joindre(
          traduirePluriel(articles, "{n} article préparé", "{n} articles préparés"),
          montantDansPhrase(sommeChamp(stations, "montant")),
          traduire("{temps} en moyenne par bon", { temps: minutes(tempsMoyenBons(stations)) }),
        )}
      />
      <Tableau libelle={titre} colonnes={colonnes} lignes={stations} cle={cle} vide={null} />
    </CadreCarte>
  );
}
