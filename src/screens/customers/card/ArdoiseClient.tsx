/*
 * Shows the statement of a client's account as a table, with a receipt to print for each payment.
 * The domain code supplies the entries with their balance; the functions here turn one entry into
 * an icon, a label, a detail line and a row key. They all branch on the entry's nature, which also
 * tells which document the entry carries, so a new nature has to be considered in each of them.
 */
import { NotebookPen, Printer, ReceiptText, Undo2, Wallet } from "lucide-react";
import { useMemo } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerRecuReglement } from "@/dialogs/customers/imprimerRecuReglement";
import { type EcritureCompteClient, montantEcriture, releveClient } from "@/domain/customers/comptesClients";
import { libelleEcritureClient } from "@/domain/customers/libelleEcritureClient";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { classes } from "@/ui/theme/classes";
import { ICONES_MODES } from "@/ui/theme/icones";

/**
 * The test narrows the type, since the payment is read from entries of that nature. The data comes
 * from the store at the moment of the click, not from the last render, and the printing is started
 * without being awaited.
 */
const imprimerRecu = (ecriture: EcritureCompteClient) => {
  if (ecriture.nature === "reglement")
    void imprimerRecuReglement(donneesLocales.getState(), reglagesEtablissement().nom, ecriture.reglement);
};

/**
 * A payment takes the icon of its mode, and a sale on the account shows a wallet when prepaid
 * money covered it, a notebook otherwise. The last line handles the two natures left, the credit
 * note and the refund.
 */
function symbole(ecriture: EcritureCompteClient) {
  if (ecriture.nature === "reglement") return ICONES_MODES[ecriture.reglement.mode];
  if (ecriture.nature === "ardoise") return ecriture.paiement.prepaye ? Wallet : NotebookPen;
  return ecriture.nature === "avoir" ? ReceiptText : Undo2;
}

/**
 * Gives the small second line of an operation, or nothing. A payment without a reference passes
 * the first test and leaves at the second.
 */
function precision(donnees: Collections, ecriture: EcritureCompteClient) {
  if (ecriture.nature === "reglement" && ecriture.reglement.reference)
    return traduire("Réf. {reference}", { reference: ecriture.reglement.reference });
  if (ecriture.nature !== "ardoise") return;
  const { valideParId, caissierId } = ecriture.paiement;
  // The approver is named when they are somebody other than the cashier. A cashier who validated
  // their own sale adds no line.
  if (valideParId && valideParId !== caissierId)
    return traduire("Au-delà du plafond, autorisé par {nom}", { nom: nomUtilisateur(donnees, valideParId) });
}

function Operation({ donnees, ecriture }: { donnees: Collections; ecriture: EcritureCompteClient }) {
  const Symbole = symbole(ecriture);
  // Picks the icon's colour: alert for a sale that adds to the debt, success for a payment or a
  // credit note, and grey for what is left, namely sales covered by prepaid money and refunds.
  const du = ecriture.nature === "ardoise" && !ecriture.paiement.prepaye;
  const recu = ecriture.nature === "reglement" || ecriture.nature === "avoir";
  return (
    <span className="flex items-start gap-2">
      <Symbole
        className={classes("mt-0.5 size-4", du ? "text-alerte" : recu ? "text-succes" : "text-encre-3")}
      />
      <span className="min-w-0">
        {libelleEcritureClient(donnees, ecriture)}
        <span className="block text-xs font-normal text-encre-3">{precision(donnees, ecriture)}</span>
      </span>
    </span>
  );
}

/**
 * Depends on the data because the operation column looks up labels and names in it.
 */
const colonnesArdoise = (donnees: Collections): readonly Colonne<EcritureCompteClient>[] => [
  {
    cle: "date",
    titre: traduire("Date"),
    cellule: ({ date }) => dateHeureCourte(date),
    largeur: 9,
    carte: "sousTitre",
  },
  {
    cle: "operation",
    titre: traduire("Opération"),
    cellule: (ecriture) => <Operation donnees={donnees} ecriture={ecriture} />,
    carte: "titre",
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    cellule: (ecriture) => {
      // The amount is shown with its sign, and a negative one, such as money taken off the debt,
      // is set in the success colour.
      const montant = montantEcriture(ecriture);
      return <Montant signe valeur={montant} className={montant < 0 ? "text-succes" : undefined} />;
    },
    droite: true,
    largeur: 7,
    carte: "valeur",
  },
  {
    cle: "solde",
    titre: traduire("Solde"),
    // The balance travels with its entry and is not added up from the rows on screen, so the
    // display order cannot alter it.
    cellule: ({ solde }) => <Montant valeur={solde} />,
    droite: true,
    largeur: 7,
    carte: "absente",
  },
  {
    cle: "recu",
    titre: traduire("Reçu¦document"),
    cellule: (ecriture) =>
      ecriture.nature === "reglement" && (
        <BoutonIcone
          icone={Printer}
          libelle={traduire("Imprimer le reçu")}
          onClick={() => imprimerRecu(ecriture)}
        />
      ),
    largeur: 4,
    carte: "actions",
  },
];

/**
 * An entry is keyed by the document behind it, found under a different property for each nature.
 * There is no default case: under strict null checks, a nature added to the type without a case
 * here fails to compile, because the function must return a string.
 */
const cle = (ecriture: EcritureCompteClient): string => {
  switch (ecriture.nature) {
    case "ardoise":
      return ecriture.paiement._id;
    case "reglement":
      return ecriture.reglement._id;
    case "avoir":
      return ecriture.retour._id;
    case "remboursement":
      return ecriture.mouvement._id;
  }
};

/** Everything that changed a client's account, the latest first. */
export function ArdoiseClient({ clientId, donnees }: { clientId: string; donnees: Collections }) {
  // The reversal happens in place, so it belongs inside the memo together with the call that makes
  // the array. Run on a kept array at each render, it would flip the order back and forth. Columns
  // and entries share the memo as both depend on the data.
  const { colonnes, ecritures } = useMemo(
    () => ({ colonnes: colonnesArdoise(donnees), ecritures: releveClient(donnees, clientId).reverse() }),
    [donnees, clientId],
  );
  return (
    <Tableau
      libelle={traduire("Ardoise")}
      colonnes={colonnes}
      lignes={ecritures}
      cle={cle}
      vide={
        <EtatVide
          icone={NotebookPen}
          titre={traduire("Aucune ardoise pour l'instant")}
          description={traduire(
            "Les ventes mises sur l'ardoise de ce client et ses règlements apparaîtront ici.",
          )}
        />
      }
    />
  );
}
