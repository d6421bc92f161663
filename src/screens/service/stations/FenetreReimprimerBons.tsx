/*
 * Lets the user print preparation slips again, one per station. The chosen range narrows the
 * bill's lines, each line gets its current state, bonsParStation groups them into slips, and the
 * cards then let the user drop stations before printing. Only the range and the dropped stations
 * are kept as state; the slips are worked out again on each render, so they follow the data while
 * the window is open. Printing runs through ecrire, and the window closes once it has succeeded.
 */
import { Check, Printer } from "lucide-react";
import { useState } from "react";
import { auteurNomFonction } from "@/core/access/libellesRoles";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Ligne } from "@/core/data/documents/ventes";
import { trierParDate } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { imprimerFichesPreparation } from "@/devices/output/imprimerFichesPreparation";
import { texteOptions } from "@/domain/catalogue/options";
import { etatLigne } from "@/domain/orders/etatsLignes";
import {
  type ArticleBon,
  type BonPreparation,
  bonsParStation,
  datesEnvoiLignes,
} from "@/domain/service/bonsParStation";
import { quantiteArticles } from "@/domain/service/envoisCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";

interface Proprietes {
  /** Every line of the bill. */
  lignes: readonly Ligne[];
  /** Label of the bill. */
  table: string;
  /** Name of its waiter. */
  serveur: string;
  onFermer: () => void;
}

/**
 * "dernier" narrows the lines to one sending. "reste" hands over all the bill's lines, and this
 * component does no filtering by state itself: it attaches the state and leaves bonsParStation to
 * work with it.
 */
type Choix = "dernier" | "reste";

/** Prints slips again, for the stations whose screen is out of order or that have none. */
export function FenetreReimprimerBons({ lignes, table, serveur, onFermer }: Proprietes) {
  const donnees = useListes();
  const { stations, nom: nomStation } = useStationsCourantes();
  const [choix, setChoix] = useState<Choix>("dernier");
  // Holds the stations left out, not those kept. Each slip therefore starts selected, and a
  // station that turns up while the window is open is included without any extra step.
  const [ecartes, setEcartes] = useState<readonly string[]>([]);
  const { occupe, ecrire } = useEcriture();

  // Takes the first date of the list as the latest sending, so this relies on datesEnvoiLignes
  // putting the newest first. With no lines it is undefined, and the option's detail shows a dash
  // instead of an hour.
  const [dernierEnvoi] = datesEnvoiLignes(lignes);
  // Matches on the exact creation time, so lines count as one sending only if they carry an
  // identical creeLe. With lines created at 12:05, 12:05 and 12:40 and a latest sending of 12:40,
  // "dernier" keeps one line and "reste" keeps three.
  const gardees = choix === "dernier" ? lignes.filter(({ creeLe }) => creeLe === dernierEnvoi) : lignes;
  // The state is written after the spread, so the one computed from the current data replaces any
  // statut already on the line. The copies leave the received lines untouched.
  const bons = bonsParStation(
    gardees.map((ligne) => ({ ...ligne, statut: etatLigne(donnees, ligne._id) })),
    stations.map(({ id }) => id),
  );
  // This list feeds both the printout and the button's count. With three slips and one station
  // dropped, the button announces two; with none left, the button receives the message asking for
  // at least one station.
  const aImprimer = bons.filter(({ station }) => !ecartes.includes(station));

  const imprimer = async () => {
    // The name on the slips comes from the last line in date order within the chosen range.
    // Dropped stations are not taken into account, so leaving out a card does not change the name.
    const auteur = trierParDate(gardees).at(-1)?.parId;
    // When no author is found on that line, the bill's waiter is printed instead, with an empty
    // function.
    const preneur = auteur ? auteurNomFonction(donnees, auteur) : { nom: serveur, fonction: "" };
    await imprimerFichesPreparation(aImprimer, {
      table,
      serveur: preneur.nom,
      fonction: preneur.fonction,
      nomStation,
      reimpression: true,
    });
    // Reached only after the awaited printing has finished. If that throws, the window stays open
    // with the range and the dropped stations as they were, ready for another attempt.
    onFermer();
  };

  return (
    <Fenetre
      forme="panneau"
      titre={traduire("Fiches de préparation")}
      description={traduire(
        "Une fiche par poste, à remettre au préparateur quand son écran ne fonctionne pas ou qu’il n’en a pas.",
      )}
      icone={Printer}
      onFermer={onFermer}
      pied={
        <>
          <BoutonQuitter onClick={onFermer} />
          <Bouton
            variante="principal"
            icone={Printer}
            chargement={occupe}
            manque={!aImprimer.length && traduire("Choisissez au moins un poste.")}
            onClick={() => ecrire(imprimer)}
            className="sm:grow"
          >
            {traduirePluriel(aImprimer.length, "Imprimer {n} fiche", "Imprimer {n} fiches")}
          </Bouton>
        </>
      }
    >
      <GroupeChoix<Choix>
        libelle={traduire("Articles")}
        valeur={choix}
        onChoisir={(id) => {
          setChoix(id);
          // Exclusions were made while looking at the other range's slips. Clearing them prevents
          // a station from staying unticked in a list the user has not yet looked at.
          setEcartes([]);
        }}
        options={[
          {
            id: "dernier",
            libelle: traduire("Dernier envoi"),
            detail: traduire("Envoyé à {heure}", { heure: dernierEnvoi ? formaterHeure(dernierEnvoi) : "—" }),
          },
          {
            id: "reste",
            libelle: traduire("Tout ce qui reste à préparer"),
            detail: traduire("Ni servi ni annulé"),
          },
        ]}
      />
      {bons.length > 0 ? (
        <div className="mt-4 flex flex-col gap-3">
          {bons.map((bon) => {
            const { station } = bon;
            // Clicking a kept card adds its station to the exclusions, and clicking a dropped one
            // removes it. From ["a"], a click on station b gives ["a", "b"]; a click on a then
            // gives ["b"]. A new array is built each time, so React sees the change.
            const garde = !ecartes.includes(station);
            return (
              <CarteFiche
                key={station}
                bon={bon}
                garde={garde}
                onBasculer={() =>
                  setEcartes(garde ? [...ecartes, station] : ecartes.filter((autre) => autre !== station))
                }
              />
            );
          })}
        </div>
      ) : (
        <EtatVide icone={Check} titre={traduire("Rien à préparer : tout est servi ou annulé.")} />
      )}
    </Fenetre>
  );
}

interface ProprietesCarte {
  bon: BonPreparation;
  garde: boolean;
  onBasculer: () => void;
}

/**
 * The whole card is one toggle button. Its state reaches assistive technology through
 * aria-pressed, since the tick box is decorative and hidden from it. The content is built from
 * spans because HTML allows only inline-level content inside a button. Articles are keyed by
 * position, which works here because the rows hold no state of their own.
 */
function CarteFiche({ bon: { station, articles }, garde, onBasculer }: ProprietesCarte) {
  return (
    <button
      type="button"
      aria-pressed={garde}
      onClick={onBasculer}
      className={classes(
        "flex flex-col gap-2 rounded-xl border p-3.5 text-left transition-colors",
        garde ? "border-laiton" : "border-trait text-encre-3 hover:border-trait-fort",
      )}
    >
      <span className="flex items-center gap-3">
        <span className="min-w-0 flex-1">
          <span className="block text-titre font-semibold">
            <NomStation id={station} />
          </span>
          <span className="block text-xs text-encre-3">
            {compterArticles(quantiteArticles(articles))}
            {!garde && ` · ${traduire("non imprimée")}`}
          </span>
        </span>
        <span
          aria-hidden="true"
          className={classes(
            "grid size-6 place-items-center rounded-md border",
            garde ? "border-laiton bg-laiton text-laiton-encre" : "border-trait-fort",
          )}
        >
          {garde && <Check className="size-4" />}
        </span>
      </span>
      <span className="flex flex-col gap-1 text-petit leading-4.5">
        {articles.map((article, rang) => (
          <ArticleFiche key={rang} {...article} />
        ))}
      </span>
    </button>
  );
}

/**
 * The recipient is added only when one is set. The note stays out of the joined text so that it
 * can be emphasised.
 */
const ArticleFiche = ({ qte, nom, options, pour, note }: ArticleBon) => (
  <span className="flex gap-2">
    <span className="chiffres shrink-0 font-semibold">{texteDecimal(qte)} ×</span>
    <span className="min-w-0 wrap-anywhere">
      {joindre(nom, texteOptions(options), pour && traduire("Pour : {nom}", { nom: pour }))}
      {note && (
        <>
          {" · "}
          <em>{note}</em>
        </>
      )}
    </span>
  </span>
);
