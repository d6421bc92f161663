/*
 * Shows the entries of a period as a table with one row per entry line, grouped under the heading
 * of the entry. Data narrows in steps: entries of the period, then those that match the chosen
 * journal and the search, then their lines flattened into rows. The same rows feed the table and
 * the check that debit equals credit. The steps are memoised separately, so a change of search
 * does not filter the period again.
 */
import { BookText } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { sommeChamp } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateCourte } from "@/core/settings/fuseaux";
import { joindre, replierAccents } from "@/core/settings/textes";
import { CODES_JOURNAUX, compteDuPlan, type Journal, journalDuPlan } from "@/domain/accounting/comptes";
import type { Ecriture, LigneEcriture } from "@/domain/accounting/ecriture";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import type { Comptes } from "../comptes";
import { montantOuTiret } from "../montants";
import type { ProprietesOnglet } from "../proprietesOnglet";

/**
 * One line of an entry as the table takes it. `titre` is the heading of the whole entry, repeated
 * on its rows because the table groups by it.
 */
interface Rangee {
  cle: string;
  titre: string;
  ligne: LigneEcriture;
}

const cle = (rangee: Rangee) => rangee.cle;
const titre = (rangee: Rangee) => rangee.titre;
/**
 * Takes the side first, then the rows, which gives the columns a ready-made total function. The
 * heading of the card also compares its two results, so that check is made on the amounts as
 * displayed and not on the raw sums.
 */
const total = (cote: "debit" | "credit") => (rangees: readonly Rangee[]) =>
  montantOuTiret(
    sommeChamp(
      rangees.map(({ ligne }) => ligne),
      cote,
    ),
  );

const colonnesDe = ({ plan, nomTiers }: Comptes): readonly Colonne<Rangee>[] => [
  {
    cle: "numero",
    titre: traduire("Compte"),
    largeur: 7,
    carte: "sousTitre",
    cellule: ({ ligne }) => <span className="chiffres">{compteDuPlan(ligne.compte, plan).numero}</span>,
  },
  {
    cle: "intitule",
    titre: traduire("Intitulé"),
    carte: "titre",
    // A line with a credit is indented from the `sm` width up, the usual way of setting credits
    // apart in a journal. The third party's name is added when the line has one.
    cellule: ({ ligne: { compte, tiers, credit } }) => (
      <span className={credit ? "font-normal sm:pl-6" : "font-normal"}>
        {joindre(compteDuPlan(compte, plan).intitule, tiers && nomTiers(tiers))}
      </span>
    ),
  },
  {
    cle: "debit",
    titre: traduire("Débit"),
    largeur: 8,
    droite: true,
    // With a debit of 0 the cell is `false`, for which React draws nothing, so the side that is
    // not used stays blank.
    cellule: ({ ligne: { debit } }) => debit > 0 && montantOuTiret(debit),
    total: total("debit"),
  },
  {
    cle: "credit",
    titre: traduire("Crédit"),
    largeur: 8,
    droite: true,
    cellule: ({ ligne: { credit } }) => credit > 0 && montantOuTiret(credit),
    total: total("credit"),
  },
];

/** What an entry is found by. */
const texteDe = ({ libelle, piece, lignes }: Ecriture, { plan, nomTiers }: Comptes): string =>
  replierAccents(
    [
      libelle,
      piece,
      ...lignes.flatMap(({ compte, tiers }) => [
        ...Object.values(compteDuPlan(compte, plan)),
        tiers ? nomTiers(tiers) : "",
      ]),
    ].join(" "),
  );

/** The journal of the period, as an accountant reads it. */
export function OngletEcritures({ comptes, periode: { du, au } }: ProprietesOnglet) {
  const { ecritures, plan } = comptes;
  const [journal, setJournal] = useState<Journal | "">("");
  const [recherche, setRecherche] = useState("");
  // Folded with the same function as the texts searched in, so that both sides compare alike. As
  // the deferred value is a string, a key that leaves it unchanged, such as a trailing space, sets
  // off no new filtering.
  const texte = useDeferredValue(replierAccents(recherche).trim());
  // Both bounds belong to the period: an entry dated exactly `au` is kept.
  const duPeriode = useMemo(
    () => ecritures.filter(({ date }) => date >= du && date <= au),
    [ecritures, du, au],
  );
  // Reduces the text to yes or no, so that the map below does not depend on its letters: going
  // from "ca" to "cai" leaves this true and the map untouched.
  const cherche = texte !== "";
  // Once for all keys of a search.
  const textes = useMemo(
    () => new Map(cherche ? duPeriode.map((ecriture) => [ecriture, texteDe(ecriture, comptes)]) : []),
    [duPeriode, comptes, cherche],
  );
  // A condition that is not set lets everything through; when both are set, both must hold. The
  // map is keyed by the entry objects themselves, so it has to be built from this same
  // `duPeriode`: an entry it lacks would never be found.
  const trouvees = useMemo(
    () =>
      duPeriode.filter(
        (ecriture) =>
          (!journal || ecriture.journal === journal) && (!texte || textes.get(ecriture)?.includes(texte)),
      ),
    [duPeriode, journal, texte, textes],
  );
  // An entry of three lines gives three rows, whose keys end in 0, 1 and 2 because they share the
  // entry's id. An entry without lines would give no row, yet still count in the number of
  // entries.
  const rangees = useMemo(
    () =>
      trouvees.flatMap(({ id, date, journal: sien, libelle, piece, lignes }): Rangee[] =>
        lignes.map((ligne, rang) => ({
          cle: `${id} ${rang}`,
          titre: joindre(dateCourte(date), journalDuPlan(sien, plan).code, libelle, piece),
          ligne,
        })),
      ),
    [trouvees, plan],
  );
  // Counts over the whole period, before the search and the filter, so the numbers in the list
  // stay put while someone types. A journal without entries is left out unless it is the chosen
  // one, which would otherwise vanish from its own list when the period changes.
  const nombreDe = (code: Journal) => duPeriode.filter((ecriture) => ecriture.journal === code).length;
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={BookText}
        titre={traduire("Écritures")}
        repete
        sousTitre={joindre(
          traduirePluriel(trouvees.length, "{n} écriture", "{n} écritures"),
          trouvees.length > 0 &&
            total("debit")(rangees) === total("credit")(rangees) &&
            traduire("Équilibré"),
        )}
      />
      <Tableau
        libelle={traduire("Écritures")}
        colonnes={useMemo(() => colonnesDe(comptes), [comptes])}
        lignes={rangees}
        cle={cle}
        groupe={titre}
        outils={{
          recherche: {
            valeur: recherche,
            onChange: setRecherche,
            placeholder: traduire("Libellé, pièce, compte, tiers"),
          },
          filtre: !!journal,
          filtres: (
            <ListeDeroulante
              aria-label={traduire("Journal")}
              value={journal}
              onChange={({ target }) => setJournal(target.value as typeof journal)}
            >
              <option value="">{traduire("Tous les journaux")}</option>
              {CODES_JOURNAUX.filter((code) => code === journal || nombreDe(code)).map((code) => (
                <option key={code} value={code}>
                  {joindre(journalDuPlan(code, plan).intitule, String(nombreDe(code)))}
                </option>
              ))}
            </ListeDeroulante>
          ),
        }}
        vide={
          <EtatVide
            icone={BookText}
            titre={
              recherche || journal
                ? traduire("Aucune écriture trouvée")
                : traduire("Aucune écriture sur la période")
            }
          />
        }
      />
    </CadreCarte>
  );
}
