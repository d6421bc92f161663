/*
 * Shows the ledger of one account, or of one person on it, in a side panel with an opening
 * balance, the lines of the period and the closing balance. The opening balance and lines are
 * computed once from the entries, then feed the table, the footer and the CSV export alike. The
 * table mixes two kinds of row, and the cells tell them apart by whether the row has an entry.
 */
import { BookOpen, Download } from "lucide-react";
import { useMemo } from "react";
import type { Jour } from "@/core/data/documents/formes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantPourExport } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { exporterCsv } from "@/devices/output/fichiers";
import { type CompteBalance, grandLivre, type LigneLivre } from "@/domain/accounting/balance";
import { journalDuPlan } from "@/domain/accounting/comptes";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { Colonne } from "@/ui/table/colonnes";
import { type Rangee, TableauLignes } from "@/ui/table/TableauLignes";
import type { Comptes } from "../comptes";
import { montantOuTiret, soldeDC } from "../montants";
import { PastilleJournal } from "../PastilleJournal";

/** A line of the ledger, or the balance that it opens with. */
type RangeeLivre = Rangee<LigneLivre | { ouverture: number }>;

/**
 * For the screen alone; the CSV file gets the date as it is stored.
 */
const jourComptable = (jour: Jour) =>
  formaterJour(jour, { day: "2-digit", month: "2-digit", year: "numeric" });

interface Proprietes {
  comptes: Comptes;
  /**
   * Its list of accounts selects the lines of the ledger, while its number serves the title and
   * the file name.
   */
  compte: CompteBalance;
  /** One of those on the account; empty for what names nobody. */
  tiers?: string;
  onFermer: () => void;
}

/**
 * The flag is true when the whole account is shown. The name of the person then stands under each
 * label; for a single person it would repeat the title.
 */
const colonnesDe = ({ plan, nomTiers }: Comptes, tous: boolean): readonly Colonne<RangeeLivre>[] => [
  {
    cle: "date",
    titre: traduire("Date"),
    largeur: 6.5,
    carte: "sousTitre",
    // For the opening row this gives false, which React renders as nothing. The journal, debit and
    // credit cells work the same way.
    cellule: ({ ligne }) => "ecriture" in ligne && jourComptable(ligne.ecriture.date),
  },
  {
    cle: "journal",
    titre: traduire("Journal"),
    largeur: 5,
    carte: "absente",
    cellule: ({ ligne }) =>
      "ecriture" in ligne && <PastilleJournal journal={ligne.ecriture.journal} plan={plan} />,
  },
  {
    cle: "libelle",
    titre: traduire("Libellé"),
    carte: "titre",
    cellule: ({ ligne }) =>
      "ecriture" in ligne ? (
        <>
          {ligne.ecriture.libelle}
          <span className="block text-xs font-normal text-encre-3">
            {joindre(ligne.ecriture.piece, tous && ligne.tiers && nomTiers(ligne.tiers))}
          </span>
        </>
      ) : (
        <em>{traduire("Solde d'ouverture")}</em>
      ),
  },
  {
    cle: "debit",
    titre: traduire("Débit"),
    droite: true,
    largeur: 7.5,
    cellule: ({ ligne }) => "ecriture" in ligne && montantOuTiret(ligne.debit),
  },
  {
    cle: "credit",
    titre: traduire("Crédit"),
    droite: true,
    largeur: 7.5,
    cellule: ({ ligne }) => "ecriture" in ligne && montantOuTiret(ligne.credit),
  },
  {
    cle: "solde",
    titre: traduire("Solde"),
    droite: true,
    largeur: 8,
    carte: "valeur",
    // The opening row keeps its balance in a field of its own. The balance of a line arrives
    // already computed, so nothing is added up here and the rows must keep their order to make
    // sense.
    cellule: ({ ligne }) => soldeDC("ecriture" in ligne ? ligne.solde : ligne.ouverture),
  },
];

/** All that moved an account over the period, and the balance after each line. */
export function FenetreGrandLivre({ comptes, compte, tiers, onFermer }: Proprietes) {
  const { ecritures, periode, plan, nomTiers } = comptes;
  const { du, au } = periode;
  const { numero } = compte;
  // The person is passed on as received, because undefined and empty differ: the first takes the
  // whole account, the second the lines that name nobody.
  const { ouverture, lignes } = useMemo(
    () => grandLivre(ecritures, compte.comptes, periode, tiers),
    [ecritures, compte, periode, tiers],
  );
  // Compared with undefined rather than tested for truth, or the lines that name nobody would be
  // treated as the whole account.
  const colonnes = useMemo(() => colonnesDe(comptes, tiers === undefined), [comptes, tiers]);
  // A person whose name comes back empty gets the general label, so the title does not lose its
  // second half.
  const nom = tiers === undefined ? compte.intitule : nomTiers(tiers) || traduire("Sans tiers");

  // Each row has eight cells. The opening row fills the unused ones with empty text, so that its
  // label falls in the fourth column and its amount in the eighth, under the balance. The person
  // has a column of their own, filled in even when the title already names them.
  const exporter = () =>
    exporterCsv(traduire("grand-livre-{compte}-{du}-{au}.csv", { compte: numero, du, au }), [
      [
        traduire("Date"),
        traduire("Journal"),
        traduire("Pièce"),
        traduire("Libellé"),
        traduire("Tiers"),
        traduire("Débit"),
        traduire("Crédit"),
        traduire("Solde"),
      ],
      ["", "", "", traduire("Solde d'ouverture"), "", "", "", montantPourExport(ouverture)],
      ...lignes.map(({ ecriture: { date, journal, piece, libelle }, tiers: sien, debit, credit, solde }) => [
        date,
        journalDuPlan(journal, plan).code,
        piece,
        libelle,
        sien ? nomTiers(sien) : "",
        montantPourExport(debit),
        montantPourExport(credit),
        montantPourExport(solde),
      ]),
    ]);

  // The rows are memoised inside the markup, which is still a hook call: it must run at each
  // render and cannot move behind a condition. The footer counts the lines without the opening
  // row, so two lines make three rows and a count of 2. With no line, the closing balance is the
  // opening one.
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={BookOpen}
      titre={joindre(numero, nom)}
      description={traduire("Grand livre du {du} au {au}", { du: jourComptable(du), au: jourComptable(au) })}
      onFermer={onFermer}
      pied={
        <>
          <Bouton icone={Download} onClick={exporter}>
            {traduire("Exporter")}
          </Bouton>
          <Bouton variante="principal" onClick={onFermer}>
            {traduire("Fermer")}
          </Bouton>
        </>
      }
    >
      <TableauLignes
        libelle={traduire("Grand livre")}
        colonnes={colonnes}
        lignes={useMemo(() => [{ ouverture }, ...lignes], [ouverture, lignes])}
      />
      <p className="mt-3 flex flex-wrap justify-between gap-x-4 text-petit text-encre-2">
        {traduirePluriel(lignes.length, "{n} opération", "{n} opérations")}
        <span className="font-semibold text-encre">
          {traduire("Solde au {date} : {solde}", {
            date: jourComptable(au),
            solde: soldeDC(lignes.at(-1)?.solde ?? ouverture),
          })}
        </span>
      </p>
    </Fenetre>
  );
}
