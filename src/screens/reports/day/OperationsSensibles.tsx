/*
 * Lists the cancellations and discounts it receives, one row each and in the order given, or a
 * message when there are none. The card knows only the operations; a row reads the lists itself to
 * turn user ids into names and to find the order line that a cancellation points to.
 */
import { ShieldAlert } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { texteDecimal, traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import type { ResumeJournee } from "@/domain/reports/resumeJournee";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";

/**
 * Taken from the summary, so a change of its operations reaches this card through the type
 * checker.
 */
type Operation = ResumeJournee["operationsSensibles"][number];

/** Cancellations and discounts, with who approved them. */
export function OperationsSensibles({ operations }: { operations: readonly Operation[] }) {
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={ShieldAlert}
        titre={traduire("Annulations et remises")}
        aide={traduire("Opérations sensibles et leur validation")}
      />
      {operations.length === 0 ? (
        <EtatVide icone={ShieldAlert} titre={traduire("Aucune annulation ni remise ce jour")} />
      ) : (
        <ul className="divide-y divide-trait">
          {operations.map((operation) => (
            <LigneOperation key={operation._id} operation={operation} />
          ))}
        </ul>
      )}
    </CadreCarte>
  );
}

/**
 * The approver is named only when their id differs from the author's: someone who approved their
 * own discount appears once, as "Par {nom}". The reason is left out when it is empty.
 */
function LigneOperation({ operation }: { operation: Operation }) {
  const { lignes, utilisateurs } = useListes();
  const { creeLe, type, motif, parId, valideParId } = operation;
  const nom = nomUtilisateur({ utilisateurs }, parId);
  // Only a cancellation has a line to look up. The line may be absent from the lists, and the row
  // then says "Article" instead of a quantity and a name; with a line of 2 it reads "2 × " and the
  // name. Testing `type` also narrows `operation`, so `ligneId` here and `montant` below are read
  // behind such a test.
  const annulee = type === "annulation" ? indexerParId(lignes).get(operation.ligneId) : undefined;
  return (
    <li className="flex items-start gap-3 px-4 py-3 text-petit">
      <span className="chiffres leading-5 text-encre-3">{formaterHeure(creeLe)}</span>
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-center gap-x-2 gap-y-1 text-sm font-medium">
          {type === "annulation" ? (
            <Pastille ton="danger">{traduire("Annulation")}</Pastille>
          ) : (
            <Pastille ton="alerte">{traduire("Remise")}</Pastille>
          )}
          <span className="min-w-0 wrap-anywhere">
            {type === "remise"
              ? formaterMontant(operation.montant)
              : annulee
                ? `${texteDecimal(annulee.qte)} × ${annulee.nom}`
                : traduire("Article")}
          </span>
        </p>
        {motif && <p className="mt-1 text-encre-2 wrap-anywhere">{traduireStocke(motif)}</p>}
        <p className="text-xs text-encre-3">
          {valideParId !== parId
            ? traduire("Par {nom}, validé par {valideur}", {
                nom,
                valideur: nomUtilisateur({ utilisateurs }, valideParId),
              })
            : traduire("Par {nom}", { nom })}
        </p>
      </div>
    </li>
  );
}
