/*
 * Shows the balance of accounts over the period, grouped by class, where an account can be
 * unfolded into the people on it. The accounts are computed from the lines and the chart, then
 * flattened into rows according to the set of unfolded numbers, the one state kept here. The
 * columns read that set too and carry the button that changes it. Opening a row asks the parent
 * for the ledger of that account or person, and the export works from the accounting data, not
 * from the rows.
 */
import { ChevronDown, ChevronRight, CircleCheck, Download, Scale } from "lucide-react";
import { useMemo, useState } from "react";
import { sommeChamp } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { nomDevise } from "@/core/settings/formats";
import { type CompteBalance, comptesBalance, type TiersBalance } from "@/domain/accounting/balance";
import { titreClasse } from "@/domain/accounting/comptes";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { exporterBalance } from "../exports";
import { montantOuTiret, soldeDC } from "../montants";
import type { ProprietesOnglet } from "../proprietesOnglet";

/** An account, or one of the people on it once they are told apart. */
interface Rangee {
  /**
   * Must be unique in the table: the number for an account, the number and the person for a row
   * beneath it.
   */
  cle: string;
  classe: string;
  /**
   * Present on a person's row as well, where it is the account they belong to; opening the ledger
   * needs both.
   */
  compte: CompteBalance;
  /**
   * Its presence is what marks a row as a person's; the cells, totals and opening all rely on it.
   */
  tiers?: TiersBalance;
}

const cle = (rangee: Rangee) => rangee.cle;
const classe = (rangee: Rangee) => rangee.classe;
/**
 * Lets the amount columns treat both kinds of row alike: a person's own figures if there is one,
 * otherwise those of the account.
 */
const montants = ({ tiers, compte }: Rangee) => tiers ?? compte;

/** Those who are told apart are in the total of their account. */
const total = (cote: "debit" | "credit") => (rangees: readonly Rangee[]) =>
  montantOuTiret(
    sommeChamp(
      rangees.flatMap(({ tiers, compte }) => (tiers ? [] : compte)),
      cote,
    ),
  );

interface Detail {
  /**
   * Holds account numbers, not row keys, since a person's row cannot be unfolded.
   */
  deplies: ReadonlySet<string>;
  basculer: (numero: string) => void;
  nomTiers: (tiers: string) => string;
}

const colonnesDe = ({ deplies, basculer, nomTiers }: Detail): readonly Colonne<Rangee>[] => [
  {
    cle: "compte",
    titre: traduire("Compte"),
    largeur: 7,
    carte: "sousTitre",
    cellule: ({ tiers, compte }) => !tiers && <span className="chiffres">{compte.numero}</span>,
  },
  {
    cle: "intitule",
    titre: traduire("Intitulé"),
    carte: "titre",
    // The button appears only when the account has at least one person to show.
    cellule: ({ tiers, compte }) =>
      tiers ? (
        <span className="pl-6 font-normal text-encre-2">
          {nomTiers(tiers.tiers) || traduire("Sans tiers")}
        </span>
      ) : (
        <>
          {compte.tiers.length > 0 && (
            <Deplier compte={compte} deplie={deplies.has(compte.numero)} onBasculer={basculer} />
          )}
          {compte.intitule}
        </>
      ),
  },
  {
    cle: "ouverture",
    titre: traduire("Ouverture"),
    largeur: 8,
    droite: true,
    carte: "absente",
    cellule: (rangee) => soldeDC(montants(rangee).ouverture),
  },
  {
    cle: "debit",
    titre: traduire("Débit"),
    largeur: 7.5,
    droite: true,
    // An account with a debit of 100 unfolded into 60 and 40 shows three amounts, yet the total
    // stays 100 because it skips the people.
    cellule: (rangee) => montantOuTiret(montants(rangee).debit),
    total: total("debit"),
  },
  {
    cle: "credit",
    titre: traduire("Crédit"),
    largeur: 7.5,
    droite: true,
    cellule: (rangee) => montantOuTiret(montants(rangee).credit),
    total: total("credit"),
  },
  {
    cle: "solde",
    titre: traduire("Solde"),
    largeur: 8,
    droite: true,
    carte: "valeur",
    cellule: (rangee) => <span className="font-semibold">{soldeDC(montants(rangee).solde)}</span>,
  },
];

interface ProprietesDeplier {
  compte: CompteBalance;
  deplie: boolean;
  onBasculer: (numero: string) => void;
}

/**
 * The number is renamed because the translated labels expect it under that name. The button keeps
 * no state: it reports the number and is drawn again from the set above.
 */
function Deplier({ compte: { numero: compte }, deplie, onBasculer }: ProprietesDeplier) {
  const Chevron = deplie ? ChevronDown : ChevronRight;
  return (
    <button
      type="button"
      aria-expanded={deplie}
      aria-label={
        deplie
          ? traduire("Replier les tiers de {compte}", { compte })
          : traduire("Détailler les tiers de {compte}", { compte })
      }
      onClick={() => onBasculer(compte)}
      className="-my-2 -ml-2.5 inline-grid size-10 place-items-center rounded-lg align-middle text-encre-3 hover:text-encre"
    >
      <Chevron className="size-4" />
    </button>
  );
}

/** Every account over the period; a press on one opens its ledger. */
export function OngletBalance({ comptes, ouvrir }: ProprietesOnglet) {
  const { lignes, plan, nomTiers } = comptes;
  // Starts with each account folded. Because it holds numbers, an account stays unfolded when the
  // balance is computed again.
  const [deplies, setDeplies] = useState<ReadonlySet<string>>(new Set());
  const balance = useMemo(() => comptesBalance(lignes, plan), [lignes, plan]);
  // People come straight after their account and share its class, so they stay in its group. An
  // account with two people gives one row when folded and three when unfolded.
  const rangees = useMemo(
    () =>
      balance.flatMap((compte): Rangee[] => {
        const base = { classe: titreClasse(compte.numero, plan), compte };
        const tiers = deplies.has(compte.numero) ? compte.tiers : [];
        return [
          { ...base, cle: compte.numero },
          ...tiers.map((un) => ({ ...base, cle: `${compte.numero} ${un.tiers}`, tiers: un })),
        ];
      }),
    [balance, plan, deplies],
  );
  // The set is a dependency because the cells read it to draw the chevrons; without it they would
  // keep their old state after a press.
  const colonnes = useMemo(() => {
    // The update starts from the latest set that React holds, not from the one seen at render, so
    // two quick presses both count.
    const basculer = (numero: string) =>
      setDeplies((connus) => {
        // A copy is needed: React skips the render when it gets the same object back, and the set
        // may be in use by the current rows.
        const suivants = new Set(connus);
        // Deleting tells whether the number was there, so one call both tests and removes. With
        // 411 in the set, a press on 411 empties it, and a press on 401 leaves both.
        if (!suivants.delete(numero)) suivants.add(numero);
        return suivants;
      });
    return colonnesDe({ deplies, basculer, nomTiers });
  }, [deplies, nomTiers]);
  // Summed over the accounts rather than the rows, so unfolding changes nothing. The badge needs
  // the two sums to be exactly equal and at least one account, as an empty balance would otherwise
  // pass with 0 on both sides.
  const [debit, credit] = [sommeChamp(balance, "debit"), sommeChamp(balance, "credit")];
  // For an account row the person passed to the ledger is undefined, which the ledger takes as the
  // whole account.
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={Scale}
        titre={traduire("Balance des comptes")}
        repete
        sousTitre={traduire("En {devise} ; un compte ouvre son grand livre", { devise: nomDevise() })}
        actions={
          <>
            {balance.length > 0 && debit === credit && (
              <Pastille ton="succes" icone={CircleCheck} className="max-sm:grow-0!">
                {traduire("Équilibrée")}
              </Pastille>
            )}
            <Bouton
              taille="sm"
              icone={Download}
              disabled={!balance.length}
              onClick={() => exporterBalance(comptes)}
            >
              {traduire("Exporter")}
            </Bouton>
          </>
        }
      />
      <Tableau
        libelle={traduire("Balance des comptes")}
        colonnes={colonnes}
        lignes={rangees}
        cle={cle}
        groupe={classe}
        onOuvrir={({ compte, tiers }) =>
          ouvrir({ genre: "grandLivre", comptes, compte, tiers: tiers?.tiers })
        }
        vide={<EtatVide icone={Scale} titre={traduire("Aucune écriture jusqu’à cette date.")} />}
      />
    </CadreCarte>
  );
}
