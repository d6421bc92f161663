/*
 * Shows the accounts of all suppliers: key figures on top, a table with one line per supplier,
 * then the age of the debt. One call to `comptesFournisseurs` feeds everything, and
 * `chiffresComptes` sums the same accounts, so the figures and the lines rest on the same data.
 * Clicking a line opens that supplier's account, and the ordering right adds the buttons and the
 * actions column.
 */
import { CalendarClock, HandCoins, ReceiptText, TriangleAlert, Undo2, Wallet } from "lucide-react";
import { useMemo } from "react";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import {
  type CompteFournisseur,
  chiffresComptes,
  comptesFournisseurs,
} from "@/domain/purchasing/comptesFournisseurs";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { AncienneteDette, BarreAnciennete } from "@/ui/charts/Repartitions";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { colonneFournisseur } from "../colonneFournisseur";
import type { ProprietesOnglet } from "../proprietesOnglet";

/**
 * Taken from the tab's props, so the type follows the windows that the screen can open.
 */
type Ouvrir = ProprietesOnglet["ouvrir"];

const COLONNES: readonly Colonne<CompteFournisseur>[] = [
  colonneFournisseur,
  {
    cle: "du",
    titre: traduire("Dû"),
    // A negative balance means the supplier holds money paid ahead. The sign is turned and the
    // word says it: -3000 is shown as an advance of 3000.
    cellule: ({ du }) =>
      du < 0 ? (
        <span className="text-succes">{traduire("Avance {montant}", { montant: formaterMontant(-du) })}</span>
      ) : (
        <Montant valeur={du} />
      ),
    // Sorting uses the raw balance, not the text shown, so an advance of 3000 ranks as -3000,
    // below an account at zero.
    tri: ({ du }) => du,
    droite: true,
    largeur: 9,
    carte: "valeur",
  },
  {
    cle: "retard",
    titre: traduire("En retard¦échéance"),
    // Nothing is drawn when no amount is late, because React renders `false` as an empty cell. The
    // sort key below still gets the number.
    cellule: ({ enRetard }) => enRetard > 0 && <Pastille ton="danger">{formaterMontant(enRetard)}</Pastille>,
    tri: ({ enRetard }) => enRetard,
    largeur: 9,
  },
  {
    cle: "prochaine",
    titre: traduire("Prochaine échéance"),
    // An account may have no next due date; the cell is then empty, and `dateCourte` isn't called.
    cellule: ({ prochaine }) => prochaine && dateCourte(prochaine),
    // Sorts on the stored date rather than on its short form, whose text need not follow the
    // calendar.
    tri: ({ prochaine }) => prochaine,
    largeur: 12,
  },
  {
    cle: "anciennete",
    titre: traduire("Ancienneté¦dette"),
    // The bar splits the total by age, so it needs a positive one: a settled account or an advance
    // has no debt to split.
    cellule: ({ anciennete, du }) => du > 0 && <BarreAnciennete anciennete={anciennete} total={du} />,
    largeur: 9,
    carte: "absente",
  },
];

/**
 * Kept apart from `COLONNES` because it needs `ouvrir` and is added only for those who may order.
 */
const colonneActions = (ouvrir: Ouvrir): Colonne<CompteFournisseur> => ({
  cle: "actions",
  titre: traduire("Actions"),
  // Only a positive balance can be settled, the same limit as the settle button in the account
  // panel.
  cellule: ({ fournisseur, du }) =>
    du > 0 && (
      <Bouton
        icone={HandCoins}
        taille="sm"
        className="my-1.5 h-10"
        onClick={() => ouvrir({ genre: "reglement", fournisseur })}
      >
        {traduire("Régler")}
      </Bouton>
    ),
  largeur: 8,
  carte: "actions",
});

/**
 * The name is the line's key, so it relies on there being one account per supplier name. The
 * windows opened from a line identify the account by that same name.
 */
const cle = ({ fournisseur }: CompteFournisseur) => fournisseur;

/**
 * The late figure is accented as soon as its amount is above zero, while its caption depends on
 * the number of overdue invoices. Both come from `chiffres`; nothing is computed here but the
 * wording.
 */
function Chiffres({ chiffres }: { chiffres: ReturnType<typeof chiffresComptes> }) {
  const { du, fournisseurs, enRetard, echues, semaine } = chiffres;
  return (
    <BandeauChiffres libelle={traduire("Chiffres des fournisseurs")}>
      <Indicateur
        libelle={traduire("Dû aux fournisseurs")}
        valeur={formaterMontant(du)}
        detail={traduirePluriel(fournisseurs, "{n} fournisseur", "{n} fournisseurs")}
        icone={Wallet}
      />
      <Indicateur
        accent={enRetard > 0}
        libelle={traduire("En retard¦échéance")}
        valeur={formaterMontant(enRetard)}
        detail={
          echues > 0
            ? traduirePluriel(echues, "{n} facture échue", "{n} factures échues")
            : traduire("Aucune facture échue")
        }
        icone={TriangleAlert}
      />
      <Indicateur
        libelle={traduire("À payer sous 7 jours")}
        valeur={formaterMontant(semaine)}
        detail={traduire("Échéances de la semaine")}
        icone={CalendarClock}
      />
    </BandeauChiffres>
  );
}

/** What every supplier is owed, the most urgent first. */
export function OngletComptes({ aujourdhui, ouvrir }: ProprietesOnglet) {
  const commande = useDroit("stock.commande");
  // The day comes from the screen, so the accounts and the figures below judge lateness by the
  // same date. The order of the lines is the one returned here; this component doesn't sort them.
  const comptes = comptesFournisseurs(useListes(), aujourdhui);
  const chiffres = useMemo(() => chiffresComptes(comptes, aujourdhui), [comptes, aujourdhui]);
  // Without the right, the shared constant itself is passed. With it, a new array is made, leaving
  // `COLONNES` untouched, and the memo keeps that array until the right or `ouvrir` changes.
  const colonnes = useMemo(
    () => (commande ? [...COLONNES, colonneActions(ouvrir)] : COLONNES),
    [commande, ouvrir],
  );
  return (
    <>
      {commande && (
        <FinDeLigne>
          <Bouton icone={Undo2} className="max-sm:hidden" onClick={() => ouvrir({ genre: "retour" })}>
            {traduire("Retour au fournisseur")}
          </Bouton>
          <Bouton icone={ReceiptText} onClick={() => ouvrir({ genre: "facture", fournisseur: "" })}>
            {traduire("Nouvelle facture")}
          </Bouton>
        </FinDeLigne>
      )}
      <Chiffres chiffres={chiffres} />
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Comptes des fournisseurs")}
          colonnes={colonnes}
          lignes={comptes}
          cle={cle}
          onOuvrir={({ fournisseur }) => ouvrir({ genre: "compte", fournisseur })}
          vide={
            <EtatVide
              icone={ReceiptText}
              titre={traduire("Aucune facture de fournisseur")}
              description={traduire(
                "Enregistrez la facture à la réception de la marchandise, ou ici : échéances, retards et règlements se suivent ensuite tout seuls.",
              )}
            />
          }
        />
      </CadreCarte>
      {chiffres.du > 0 && (
        <CadreCarte className="px-4 py-3">
          <p className="intitule">{traduire("Ancienneté de la dette")}</p>
          <AncienneteDette anciennete={chiffres.anciennete} />
        </CadreCarte>
      )}
    </>
  );
}
