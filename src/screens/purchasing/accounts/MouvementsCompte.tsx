/*
 * Lists a supplier's invoices and, in a second table, the payments and returns that reduce the
 * debt. Invoices come ready-made from the caller, with their remainder and lateness, whereas
 * payments and returns are read here from the lists by supplier name. Versions of an invoice that
 * were set aside are fetched too, and shown under the invoice they compete with.
 */
import { CircleCheck, Undo2 } from "lucide-react";
import { useMemo } from "react";
import type { FactureFournisseur, Mouvement, ReglementFournisseur } from "@/core/data/documents/stock";
import { useListes } from "@/core/data/useListes";
import { useVersionsEcartees } from "@/core/data/useVersionsEcartees";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { type FactureDuFournisseur, reglementsEtRetours } from "@/domain/purchasing/comptesFournisseurs";
import { SOURCES_REGLEMENT } from "@/domain/purchasing/reglementFournisseur";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

/**
 * The order of the tests matters. A settled invoice shows a dash even if its date has passed, and
 * lateness wins over the plain date. With 8000 left and 3 days late it reads as overdue for 3
 * days; with 8000 left, not late and no due date, it was payable on the spot.
 */
function Echeance({ reste, retard, echeance }: FactureDuFournisseur) {
  if (reste <= 0) return "—";
  if (retard > 0)
    return (
      <Pastille ton="danger">
        {traduirePluriel(retard, "Échue depuis {n} jour", "Échue depuis {n} jours")}
      </Pastille>
    );
  return echeance ? dateCourte(echeance) : traduire("Comptant");
}

/** The same paper, entered by two devices out of touch: whoever pays it checks which amount is right. */
const Doubles = ({ factures }: { factures: readonly FactureFournisseur[] }) =>
  factures.map(({ montant }, rang) => (
    <span key={rang} className="block text-xs leading-4.5 font-normal text-alerte">
      {traduire("Saisie aussi sur un autre appareil, pour {montant} : due une fois", {
        montant: montantDansPhrase(montant),
      })}
    </span>
  ));

/**
 * Built from the set-aside versions because the first cell needs them and a column sees only its
 * own row.
 */
const colonnesFactures = (
  ecartees: readonly FactureFournisseur[],
): readonly Colonne<FactureDuFournisseur>[] => [
  {
    cle: "facture",
    titre: traduire("Facture"),
    // Two sources of duplicates meet here: `doubles`, already attached to the invoice, and
    // set-aside versions carrying the same id. The latter count only when their amount differs:
    // for an invoice of 10000, a version at 12000 is shown and one at 10000 is not.
    cellule: ({ _id, numero, date, montant, doubles }) => (
      <span className="block py-1 wrap-anywhere">
        {numero || traduire("Sans numéro")}
        <span className="block text-xs font-normal text-encre-3">{dateCourte(date)}</span>
        <Doubles
          factures={[...doubles, ...ecartees.filter((une) => une._id === _id && une.montant !== montant)]}
        />
      </span>
    ),
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    cellule: ({ montant }) => <Montant valeur={montant} />,
    droite: true,
    largeur: 7,
  },
  {
    cle: "reste",
    titre: traduire("Reste"),
    // A remainder of zero or below counts as settled, in line with the dash in the due date
    // column.
    cellule: ({ reste }) =>
      reste > 0 ? <Montant valeur={reste} /> : <Pastille ton="succes">{traduire("Soldée")}</Pastille>,
    droite: true,
    largeur: 7,
    carte: "valeur",
  },
  {
    cle: "echeance",
    titre: traduire("Échéance"),
    cellule: (facture) => <Echeance {...facture} />,
    largeur: 11,
  },
];

/**
 * Payments and returned goods are different records shown in one table; `type` tells them apart
 * before any field of their own is read.
 */
type Ecriture = ReglementFournisseur | Mouvement;

function Operation({ ecriture }: { ecriture: Ecriture }) {
  const { creeLe, reference } = ecriture;
  // Besides choosing the icon, this test guards `ecriture.mode`, which is read only for a payment.
  const paye = ecriture.type === "reglement_fournisseur";
  const Symbole = paye ? CircleCheck : Undo2;
  return (
    <span className="flex items-start gap-2 py-1">
      <Symbole className={`mt-0.5 size-4 ${paye ? "text-succes" : "text-alerte"}`} />
      <span className="min-w-0 wrap-anywhere">
        {joindre(paye ? SOURCES_REGLEMENT[ecriture.mode] : traduire("Retour de marchandise"), reference)}
        <span className="block text-xs font-normal text-encre-3">{dateHeureCourte(creeLe)}</span>
      </span>
    </span>
  );
}

const ECRITURES: readonly Colonne<Ecriture>[] = [
  {
    cle: "operation",
    titre: traduire("Opération"),
    cellule: (ecriture) => <Operation ecriture={ecriture} />,
  },
  {
    cle: "montant",
    titre: traduire("Montant"),
    // Amounts are stored positive and shown negative, since both kinds lessen the debt: a credit
    // of 5000 reads as -5000. A return whose credit is missing or 0 shows words instead of an
    // amount.
    cellule: (ecriture) => {
      const montant = ecriture.type === "reglement_fournisseur" ? ecriture.montant : ecriture.avoir;
      return montant ? <Montant signe valeur={-montant} /> : traduire("sans avoir");
    },
    droite: true,
    largeur: 9,
    carte: "valeur",
  },
];

/**
 * Shared by both tables. In the second it must tell payments from returns as well, which the
 * record id does.
 */
const cle = ({ _id }: { _id: string }) => _id;

interface Proprietes {
  fournisseur: string;
  /** Oldest first. */
  factures: readonly FactureDuFournisseur[];
}

/** What a supplier billed, and what lessened the debt. */
export function MouvementsCompte({ fournisseur, factures }: Proprietes) {
  // `reverse` works in place, so the array is copied first; otherwise the caller's list would be
  // flipped. Oldest first [1, 2, 3] becomes [3, 2, 1] on screen.
  const recentes = useMemo(() => [...factures].reverse(), [factures]);
  const donnees = useListes();
  const ecartees = useVersionsEcartees("facture_fournisseur", donnees.facturesFournisseurs, "achat.facture");
  // The columns are rebuilt only when the set-aside versions change.
  const colonnes = useMemo(() => colonnesFactures(ecartees), [ecartees]);
  const ecritures = reglementsEtRetours(donnees, fournisseur);
  return (
    <>
      <Tableau
        libelle={traduire("Factures")}
        colonnes={colonnes}
        lignes={recentes}
        cle={cle}
        vide={<TexteVide>{traduire("Aucune facture.")}</TexteVide>}
      />
      {ecritures.length > 0 && (
        <section className="border-t border-trait">
          <h3 className="px-4 pt-5 pb-1 text-sm font-semibold">{traduire("Règlements et avoirs")}</h3>
          <Tableau
            libelle={traduire("Règlements et avoirs")}
            colonnes={ECRITURES}
            lignes={ecritures}
            cle={cle}
            vide={null}
          />
        </section>
      )}
    </>
  );
}
