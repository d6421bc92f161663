/*
 * Shows the loyalty operations of one client as a table, with the latest entry of the history
 * first. The lists come from the local data, historiqueFidelite turns them into rows carrying a
 * running balance, and the column definitions decide how a row reads both in the table and in its
 * card layout.
 */
import { Gift } from "lucide-react";
import { useMemo } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { historiqueFidelite, type OperationFidelite } from "@/domain/offers/fidelite";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

/**
 * The sign is written by hand and the number formatted from its absolute value, so −50 gives "−
 * 50" with a single sign. Zero counts as positive and reads "+ 0".
 */
const Points = ({ valeur }: { valeur: number }) => (
  <span className={valeur < 0 ? "block text-alerte" : "block text-succes"}>
    {`${valeur < 0 ? "−" : "+"} ${formaterEntier(Math.abs(valeur))}`}
  </span>
);

/**
 * Defined outside the component so that the table receives the same array on each render.
 */
const COLONNES: readonly Colonne<OperationFidelite>[] = [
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
    // Any nature other than "vente" is worded as a return. The points used are added under the
    // amount when there are some; otherwise joindre receives false in their place.
    cellule: ({ nature, ticketNumero: numero, montant, utilises }) => (
      <>
        {nature === "vente"
          ? traduire("Achat · ticket {numero}", { numero })
          : traduire("Retour · ticket {numero}", { numero })}
        <span className="block text-xs font-normal text-encre-3">
          {joindre(
            formaterMontant(montant),
            utilises > 0 && traduirePluriel(utilises, "{n} point utilisé", "{n} points utilisés"),
          )}
        </span>
      </>
    ),
    carte: "titre",
  },
  {
    cle: "points",
    titre: traduire("Points"),
    // Earned and used points get separate lines. Earning 12 and using 50 shows "+ 12" and "− 50";
    // earning 0 and using 50 shows the second line alone; 0 and 0 still shows "+ 0", so the cell
    // is not left blank.
    cellule: ({ gagnes, utilises }) => (
      <>
        {(gagnes !== 0 || !utilises) && <Points valeur={gagnes} />}
        {utilises !== 0 && <Points valeur={-utilises} />}
      </>
    ),
    droite: true,
    largeur: 6,
    carte: "valeur",
  },
  {
    cle: "solde",
    titre: traduire("Solde"),
    cellule: ({ solde }) => formaterEntier(solde),
    droite: true,
    largeur: 6,
    carte: "absente",
  },
];

/**
 * The nature is part of the key because a sale and its return can carry the same ticket number.
 */
const cle = ({ date, nature, ticketNumero }: OperationFidelite) => `${date} ${nature} ${ticketNumero}`;

export function HistoriquePoints({ clientId }: { clientId: string }) {
  const { fidelites } = useListes();
  // The reversal happens in place on the array that historiqueFidelite returns, so that function
  // has to give out an array nobody else holds. The memo keeps the result until the lists or the
  // client change, which also avoids reversing on every render.
  const operations = useMemo(() => historiqueFidelite(fidelites, clientId).reverse(), [fidelites, clientId]);
  return (
    <Tableau
      libelle={traduire("Points de fidélité")}
      colonnes={COLONNES}
      lignes={operations}
      cle={cle}
      vide={
        <EtatVide
          icone={Gift}
          titre={traduire("Aucun point pour l’instant")}
          description={traduire(
            "Rattachez ce client à ses achats, à l’encaissement : il gagne des points sur ce qu’il paie.",
          )}
        />
      }
    />
  );
}
