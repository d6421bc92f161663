/*
 * Shows what remains to be paid on a bill, with a progress bar and the list of payments received
 * once there are some. The figures arrive already computed. Each payment row looks up only what it
 * lacks, the name behind a customer account, in the local data.
 */
import { useStore } from "zustand";
import type { Paiement } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import type { EtatAddition } from "@/domain/orders/calculEncaissement";
import { libelleReglement } from "@/domain/payments/modesPaiement";
import { Montant } from "@/ui/blocks/Montant";
import { ICONES_MODES } from "@/ui/theme/icones";

/** The one figure that decides, and what was already paid. */
export function ResumeAddition({ reste, net, paye, paiements }: EtatAddition) {
  // The bar's width is the paid share of the net total: 2,500 paid out of 10,000 gives 25%. It is
  // capped at 100 so that paying more than the total can't overflow, and a net of zero gives 0%
  // instead of a division by zero.
  return (
    <div className="flex flex-col gap-5">
      <div>
        <div className="max-sm:flex max-sm:items-baseline max-sm:justify-between">
          <p className="text-petit text-encre-2">{traduire("Reste à payer")}</p>
          <p className="chiffres text-3xl leading-10 font-bold tracking-tight sm:text-4xl sm:leading-12">
            <Montant valeur={reste} />
          </p>
        </div>
        {paye > 0 && (
          <>
            <div className="mt-2 h-1.5 overflow-hidden rounded-full bg-surface-3">
              <div
                className="h-full rounded-full bg-succes"
                style={{ width: `${net > 0 ? Math.min(100, (paye / net) * 100) : 0}%` }}
              />
            </div>
            <p className="chiffres mt-1.5 flex flex-wrap justify-between gap-x-3 text-xs text-encre-3">
              <span>{traduire("Total {montant}", { montant: formaterMontant(net) })}</span>
              <span>{traduire("Déjà réglé {montant}", { montant: formaterMontant(paye) })}</span>
            </p>
          </>
        )}
      </div>
      {paiements.length > 0 && (
        <section className="text-petit">
          <h3 className="mb-2 font-semibold">{traduire("Paiements reçus")}</h3>
          <ul className="flex flex-col gap-2.5">
            {paiements.map((paiement) => (
              <LignePaiement key={paiement._id} paiement={paiement} />
            ))}
          </ul>
        </section>
      )}
    </div>
  );
}

/**
 * One received payment: its means, then the day if needed, the time and a detail that tells it
 * apart from others.
 */
function LignePaiement({ paiement }: { paiement: Paiement }) {
  const { mode, montant, libelle, reference, clientId, creeLe } = paiement;
  // The accounts are worked out only for a payment put on a customer account. The selector returns
  // a plain name or undefined, so the row redraws only when that name changes.
  const client = useStore(donneesLocales, (donnees) =>
    mode === "ardoise" && clientId ? comptesClients(donnees).get(clientId)?.client.nom : undefined,
  );
  const Symbole = ICONES_MODES[mode];
  // The day appears only for a payment made on another day than today. Both sides go through
  // `jourLocal`, so calendar days are compared rather than elapsed hours, and today comes from the
  // server's clock. For a payment of today this is false.
  const jour =
    jourLocal(creeLe) !== jourLocal(maintenantServeur()) &&
    formaterDate(creeLe, { day: "numeric", month: "short" });
  // A payment on account is identified by whose account it is, any other by its reference, which
  // may be absent.
  const precision = mode === "ardoise" ? client : reference;
  return (
    <li className="flex items-center gap-2.5">
      <Symbole className="size-4 text-encre-3" />
      <span className="min-w-0 flex-1">
        <span className="block truncate">{libelleReglement({ libelle, mode })}</span>
        <span className="block truncate text-xs text-encre-3">
          {joindre(jour, formaterHeure(creeLe), precision)}
        </span>
      </span>
      <Montant valeur={montant} className="font-medium" />
    </li>
  );
}
