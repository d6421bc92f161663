/*
 * Shows the purchasing cycle as a strip of figures, with the list of remaining tasks below. The
 * local lists are condensed into one summary, which feeds both `etapes` for the strip and
 * `tachesAchats` for the list; the stock analysis adds the suggestions to order. The role decides
 * whether amounts and invoices appear. Clicking a figure changes tab, while a task leads to a tab
 * or opens a window.
 */
import { ArrowRight, ChevronRight, CircleCheck, ListTodo } from "lucide-react";
import type { ReactNode } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant, sansCoupure } from "@/core/settings/formats";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { useAnalyseStock } from "@/dialogs/articles/useAnalyseStock";
import type { PropositionReappro } from "@/domain/purchasing/analyseStock";
import { type ApercuAchats, apercuAchats } from "@/domain/purchasing/apercuAchats";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes } from "@/ui/theme/classes";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { type Tache, tachesAchats } from "./taches";

/** The whole cycle of the purchases: how far each step is, and what is left to do. */
export function OngletApercu({ aujourdhui, ouvrir, aller }: ProprietesOnglet) {
  const role = useRole();
  // The establishment's time zone is passed along because the summary counts by calendar month,
  // and an instant near midnight can fall in another month elsewhere.
  const apercu = apercuAchats(useListes(), aujourdhui, fuseauEtablissement());
  // Stays undefined until the analysis is there, which the first figure shows as "…".
  const suggestions = useAnalyseStock()?.suggestions;
  const couts = voitCouts(role);
  // While the analysis is pending this is an empty list, so no shortage is announced too early.
  const urgentes = suggestions?.filter(({ urgence }) => urgence === "rupture") ?? [];
  // The button inside each label stretches its `after` layer over the tile, making more than the
  // title clickable. Arrows link each step to the next, so the last tile has none: four arrows for
  // five tiles, three when costs are hidden. Entering invoices takes both the sight of costs and
  // the ordering right. For a task, a string in `ouvre` is a tab and anything else is a window.
  return (
    <>
      <BandeauChiffres libelle={traduire("Étapes des achats")}>
        {etapes(apercu, suggestions, urgentes.length > 0, couts).map(
          ({ titre, valeur, detail, alerte, onglet }, rang, { length }) => (
            <Indicateur
              key={titre}
              libelle={
                <button
                  type="button"
                  onClick={() => aller(onglet)}
                  className="text-left after:absolute after:inset-0"
                >
                  {titre}
                </button>
              }
              valeur={valeur}
              detail={detail}
              icone={rang < length - 1 ? ArrowRight : undefined}
              className={classes("hover:bg-surface-2", alerte && "border-alerte/50 text-alerte")}
            />
          ),
        )}
      </BandeauChiffres>
      <Taches
        taches={tachesAchats(apercu, urgentes, { couts, facture: couts && aDroit(role, "stock.commande") })}
        onOuvrir={({ ouvre }) => (typeof ouvre === "string" ? aller(ouvre) : ouvrir(ouvre))}
      />
    </>
  );
}

interface Etape {
  /**
   * Also serves as the React key, so two steps may not share a title.
   */
  titre: string;
  valeur: ReactNode;
  detail: string;
  /**
   * Colours the tile as a warning; left out, it counts as false.
   */
  alerte?: boolean;
  /**
   * The tab that a click leads to; several steps may share one.
   */
  onglet: string;
}

/**
 * Turns the summary into tiles, in the order of the cycle. `suggestions` may still be undefined,
 * and `urgent` comes separately because the caller has already filtered the shortages.
 */
function etapes(
  { brouillons, envoyes, retards, recus, aFacturer, aPayer, echues }: ApercuAchats,
  suggestions: readonly PropositionReappro[] | undefined,
  urgent: boolean,
  couts: boolean,
): Etape[] {
  // The first four steps are there for every role. Late orders are a part of those sent: with 3
  // sent and 1 late, the tile reads 3 with "dont 1 en retard" and turns to a warning. The
  // deliveries tile mentions invoices to enter only if costs are visible and some are waiting;
  // otherwise it keeps a neutral text.
  const toutes: Etape[] = [
    {
      titre: traduire("Suggestions de commande"),
      // The analysis comes a moment later.
      valeur: suggestions ? formaterEntier(suggestions.length) : "…",
      detail: traduirePluriel(suggestions?.length ?? 0, "article à commander", "articles à commander"),
      alerte: urgent,
      onglet: "commandes",
    },
    {
      titre: traduire("Brouillons"),
      valeur: formaterEntier(brouillons.length),
      detail: traduire("à vérifier et envoyer"),
      onglet: "commandes",
    },
    {
      titre: traduire("Envoyés"),
      valeur: formaterEntier(envoyes.length),
      detail: retards.length
        ? traduire("dont {n} en retard", { n: retards.length })
        : traduire("en attente de livraison"),
      alerte: retards.length > 0,
      onglet: "commandes",
    },
    {
      titre: traduire("Reçus ce mois"),
      valeur: formaterEntier(recus),
      detail:
        couts && aFacturer.length
          ? traduirePluriel(aFacturer.length, "{n} facture à saisir", "{n} factures à saisir")
          : traduire("livraisons réceptionnées"),
      onglet: "receptions",
    },
  ];
  // Added last and for those who see costs alone, so without that right the amount owed is not
  // part of the result at all.
  if (couts)
    toutes.push({
      titre: traduire("À régler"),
      valeur: formaterMontant(aPayer),
      detail: echues.length
        ? traduirePluriel(echues.length, "{n} facture échue", "{n} factures échues")
        : traduire("aucune échue"),
      alerte: echues.length > 0,
      onglet: "factures",
    });
  return toutes;
}

/**
 * Lists the tasks, or a success message when there are none. The emptiness test looks at the full
 * list and not at the portion drawn so far. Tasks carry no id, so their rank serves as the key.
 */
function Taches({ taches, onOuvrir }: { taches: readonly Tache[]; onOuvrir: (tache: Tache) => void }) {
  // `debut` is the portion to draw now; `suite` has to be rendered after it, inside the same list,
  // for the rest to follow.
  const { debut, suite } = useListeProgressive(taches);
  return (
    <CadreCarte>
      <EnteteCarte
        icone={ListTodo}
        titre={traduire("À faire¦tâches")}
        aide={traduire("Retards, livraisons du jour, brouillons, ruptures, factures")}
      />
      {taches.length === 0 ? (
        <Encart ton="succes" icone={CircleCheck} className="m-4">
          {traduire("Rien à faire : les achats sont à jour.")}
        </Encart>
      ) : (
        <ul className="divide-y divide-trait">
          {debut.map((tache, rang) => (
            <li key={rang}>
              <button
                type="button"
                onClick={() => onOuvrir(tache)}
                className="flex w-full items-center gap-3 px-4 py-3 text-left -outline-offset-2 hover:bg-surface-2"
              >
                <TuileIcone icone={tache.icone} ton={tache.ton} className="size-9" />
                <span className="min-w-0 flex-1 wrap-anywhere">
                  <span className="block text-sm font-medium">{sansCoupure(tache.texte)}</span>
                  <span className="block text-xs leading-4.5 text-encre-3">{tache.detail}</span>
                </span>
                <ChevronRight className="size-4 shrink-0 text-encre-3" />
              </button>
            </li>
          ))}
          {suite}
        </ul>
      )}
    </CadreCarte>
  );
}
