/*
 * Lists what third parties owe the establishment and what it owes them, with the net balance
 * below. The ledger lines go through `engagements`, and the resulting list feeds both the rows and
 * the sum. The sign of an amount carries its meaning: positive is owed to the house, negative is
 * owed by it.
 */
import { ArrowRight, Handshake } from "lucide-react";
import { Link } from "react-router";
import { sommeMontants } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type Engagement, engagements } from "@/domain/accounting/synthese";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { Montant } from "@/ui/blocks/Montant";
import type { Comptes } from "../comptes";

/**
 * With `vers`, the link's `after` layer stretches over the nearest positioned ancestor, the
 * `relative` list item, so the whole row can be clicked. Without `relative` the layer would spread
 * beyond its row.
 */
const Rangee = ({ libelle, detail, montant, vers }: Engagement) => (
  <li className="relative flex items-center justify-between gap-3 px-4 py-2.5 has-[a]:hover:bg-surface-2">
    <div className="min-w-0">
      <p className="text-sm font-medium">
        {vers ? (
          <Link to={vers} className="after:absolute after:inset-0">
            {libelle}
            <ArrowRight aria-hidden="true" className="ml-1.5 inline size-3.5 text-encre-3" />
          </Link>
        ) : (
          libelle
        )}
      </p>
      <p className="text-xs text-encre-3">{detail}</p>
    </div>
    <Montant
      valeur={montant}
      signe
      className={montant > 0 ? "text-sm font-semibold text-succes" : "text-sm font-semibold"}
    />
  </li>
);

/** Who owes the establishment, and whom it owes. */
export function CarteEngagements({ comptes: { lignes } }: { comptes: Comptes }) {
  // The label is the React key of a row, so two commitments must not share one.
  const tous = engagements(lignes);
  // Claims and debts offset each other: 50 000 owed to the house and −80 000 owed by it give −30
  // 000, shown in red. Zero keeps the plain colour.
  const solde = sommeMontants(tous);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={Handshake}
        titre={traduire("Créances et dettes")}
        sousTitre={traduire("Ce qu’on vous doit, ce que vous devez")}
      />
      {tous.length ? (
        <>
          <ul className="divide-y divide-trait">
            {tous.map((engagement) => (
              <Rangee key={engagement.libelle} {...engagement} />
            ))}
          </ul>
          <p className="flex items-baseline justify-between gap-3 border-t border-trait px-4 py-3 text-sm font-semibold">
            {traduire("Solde des tiers")}
            <Montant valeur={solde} signe className={solde < 0 ? "text-danger" : undefined} />
          </p>
        </>
      ) : (
        <TexteVide>{traduire("Ni créance ni dette en cours.")}</TexteVide>
      )}
    </CadreCarte>
  );
}
