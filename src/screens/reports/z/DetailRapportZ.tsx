/*
 * Draws the figures of a daily report section by section, down to the grand total. The main
 * component spreads the report over small private sections, each reading only the fields it needs.
 * Amounts come from the report; the few derived ones, such as net sales and the gap of a till, are
 * worked out from it on display. Only the names of the cashiers come from elsewhere, the shared
 * lists.
 */
import type { ReactNode } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant, formaterPourcentage, montantSigne } from "@/core/settings/formats";
import { LIBELLES_MODES, MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { joindre } from "@/core/settings/textes";
import { LigneBilan, tonEcart } from "@/dialogs/till/BilanCaisse";
import { MODES_ENCAISSEMENT, modesAffiches } from "@/domain/payments/modesPaiement";
import { type ChiffresZ, ventesNettesZ } from "@/domain/till/rapportZ";

/**
 * Gives a section its heading and leaves the content free, since some sections put a sentence in
 * place of the list when they have nothing to show.
 */
const SectionRapportZ = ({ titre, children }: { titre: string; children: ReactNode }) => (
  <section>
    <h3 className="mb-1 text-petit font-semibold text-encre-2">{titre}</h3>
    {children}
  </section>
);

/** The figures of a report, recorded or about to be. */
export function DetailRapportZ({ rapport }: { rapport: ChiffresZ }) {
  // A range of tickets shows its first number whole and its last one without the prefix: slicing
  // at `code.length + 1` removes the code and one separator. With the code "A1", going from
  // "A1-0012" to "A1-0047" reads "A1-0012 → 0047". This requires `dernier` to begin with its own
  // code, and each code to appear once, since it is the key.
  return (
    <div className="flex flex-col gap-5">
      <Ventes {...rapport} />
      <Modes {...rapport} />
      <SectionRapportZ titre={traduire("Tickets")}>
        {rapport.tickets.length ? (
          <dl>
            {rapport.tickets.map(({ code, premier, dernier, nombre }) => (
              <LigneBilan
                key={code}
                libelle={`${premier} → ${dernier.slice(code.length + 1)}`}
                valeur={nombre}
              />
            ))}
          </dl>
        ) : (
          <p className="text-petit text-encre-3">{traduire("Aucun ticket émis.")}</p>
        )}
      </SectionRapportZ>
      <Caisses {...rapport} />
      <div className="flex items-center justify-between gap-4 rounded-xl bg-surface-2 px-4 py-3">
        <p>
          <span className="block font-semibold">{traduire("Grand total")}</span>
          <span className="text-xs text-encre-3">
            {traduire("Ventes cumulées depuis le premier rapport Z")}
          </span>
        </p>
        <strong className="chiffres text-lg whitespace-nowrap">{formaterMontant(rapport.cumul)}</strong>
      </div>
    </div>
  );
}

/**
 * `retours` and `tva` may be missing from a report, and their lines then go with them. The
 * presence of `tva` also decides whether the turnover is labelled as including tax.
 */
function Ventes({ ventes, tva, retours }: Pick<ChiffresZ, "ventes" | "tva" | "retours">) {
  // Returns are held as a positive amount and negated for display. Net sales use the same function
  // as the notification sent after closing, so both tell one figure. Tax and the amount before tax
  // are read from the report and not recalculated from the rate, which keeps a recorded report as
  // it was filed.
  const { ttc, additions, remises, annulations } = ventes;
  return (
    <SectionRapportZ titre={traduire("Ventes")}>
      <dl>
        <LigneBilan
          libelle={
            <strong className="text-sm text-encre">
              {tva ? traduire("Chiffre d'affaires TTC") : traduire("Chiffre d'affaires")}
            </strong>
          }
          valeur={<strong className="text-sm">{formaterMontant(ttc)}</strong>}
        />
        {retours && (
          <>
            <LigneBilan
              libelle={traduire("Retours ({n})", { n: retours.nombre })}
              valeur={montantSigne(-retours.montant)}
            />
            <LigneBilan
              fort
              libelle={traduire("Ventes nettes")}
              valeur={formaterMontant(ventesNettesZ({ ventes, retours }))}
            />
          </>
        )}
        {tva && (
          <>
            <LigneBilan
              libelle={traduire("TVA {taux}", { taux: formaterPourcentage(tva.taux) })}
              valeur={formaterMontant(tva.montant)}
            />
            <LigneBilan libelle={traduire("Total hors taxes")} valeur={formaterMontant(tva.ht)} />
          </>
        )}
        <LigneBilan libelle={traduire("Ventes réglées")} valeur={additions} />
        <LigneBilan
          libelle={traduire("Remises ({n})", { n: remises.nombre })}
          valeur={formaterMontant(remises.montant)}
        />
        <LigneBilan
          libelle={traduire("Annulations ({n})", { n: annulations.nombre })}
          valeur={formaterMontant(annulations.montant)}
        />
      </dl>
    </SectionRapportZ>
  );
}

/**
 * The lines beginning with "dont" are worded as a share of other amounts, not as something to add
 * to them. A mode chosen for display without an amount of its own is shown as 0.
 */
function Modes({ modes, reglements, prepaye, avances }: ChiffresZ) {
  // Adds up the debts settled over the collection modes, a missing mode counting as 0: 2000 in one
  // mode and nothing in the others gives 2000. The line is left out when the sum is 0.
  const regle = sommeDe(MODES_ENCAISSEMENT, (mode) => reglements[mode] ?? 0);
  return (
    <SectionRapportZ titre={traduire("Modes de paiement")}>
      <dl>
        {modesAffiches(MODES_PAIEMENT, modes).map((mode) => (
          <LigneBilan key={mode} libelle={LIBELLES_MODES[mode]} valeur={formaterMontant(modes[mode] ?? 0)} />
        ))}
        {prepaye && (
          <LigneBilan
            libelle={traduire("dont carte prépayée ou acompte")}
            valeur={formaterMontant(prepaye)}
          />
        )}
        {regle > 0 && <LigneBilan libelle={traduire("Ardoises réglées")} valeur={formaterMontant(regle)} />}
        {avances && (
          <LigneBilan
            libelle={traduire("dont cartes chargées et acomptes")}
            valeur={formaterMontant(avances)}
          />
        )}
      </dl>
    </SectionRapportZ>
  );
}

/**
 * A cashier may have closed several tills within one report, so the key joins the cashier's id and
 * the opening time; the id alone could repeat.
 */
function Caisses({ sessions }: Pick<ChiffresZ, "sessions">) {
  // The sessions carry ids only. Names are looked up at display time, so a past report shows them
  // as the lists have them now.
  const listes = useListes();
  return (
    <SectionRapportZ titre={traduire("Caisses")}>
      {sessions.length ? (
        <dl>
          {sessions.map(({ caissierId, ouverture, comptees, attendues }) => {
            // Counted minus expected, so a shortage is negative: 48,500 counted for 50,000
            // expected gives -1,500, written after the counted amount. Exactly 0 reads "juste".
            // The same value sets the tone of the line.
            const ecart = comptees - attendues;
            return (
              <LigneBilan
                key={`${caissierId} ${ouverture}`}
                libelle={joindre(nomUtilisateur(listes, caissierId), formaterHeure(ouverture))}
                valeur={`${formaterMontant(comptees)} (${ecart === 0 ? traduire("juste") : montantSigne(ecart)})`}
                ton={tonEcart(ecart)}
              />
            );
          })}
        </dl>
      ) : (
        <p className="text-petit text-encre-3">{traduire("Aucune caisse clôturée.")}</p>
      )}
    </SectionRapportZ>
  );
}
