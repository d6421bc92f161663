/*
 * Draws the parts of a till session's balance: expected cash and where it comes from, the count
 * and its difference, takings by payment mode, and the list of cash movements. The figures arrive
 * already computed in a BilanSession; what is worked out here is the difference, the sum of
 * refunds and the signs. A difference is counted less expected throughout, so the tone, the text
 * and the alert agree on what a negative one means. LigneBilan and OrigineEspeces bring no `dl` of
 * their own: the caller must wrap them in one.
 */
import { ArrowDownToLine, ArrowUpFromLine, ShieldCheck } from "lucide-react";
import type { ReactNode } from "react";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { sommeDe } from "@/core/data/listes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { joindre } from "@/core/settings/textes";
import { MODES_ENCAISSEMENT, modesAffiches } from "@/domain/payments/modesPaiement";
import { type BilanSession, libelleMouvementCaisse } from "@/domain/till/bilanSession";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { classes } from "@/ui/theme/classes";

/**
 * The keys serve twice: they pick the text colour here, and AlerteEcart passes them as the tone of
 * an Encart. A new key must therefore be a tone that Encart accepts.
 */
const COULEURS_VALEUR = { succes: "text-succes", alerte: "text-alerte", danger: "text-danger" } as const;
export type TonEcart = keyof typeof COULEURS_VALEUR;

/** Too much money is a question, missing money is a loss. */
export const tonEcart = (ecart: number): TonEcart =>
  ecart === 0 ? "succes" : ecart > 0 ? "alerte" : "danger";

/**
 * For an amount shown outside LigneBilan, which takes the tone itself and looks the colour up.
 */
export const couleurEcart = (ecart: number): string => COULEURS_VALEUR[tonEcart(ecart)];

/**
 * An exact count reads as a word rather than a zero; otherwise the sign is part of the text, so
 * the meaning doesn't rest on colour alone.
 */
export const texteEcart = (ecart: number): string =>
  ecart === 0 ? traduire("Aucun¦écart") : montantSigne(ecart);

interface ProprietesLigne {
  libelle: ReactNode;
  valeur: ReactNode;
  /** Bold, under a rule: a total. */
  fort?: boolean;
  /**
   * Colours the value, not the label. Left out, the value keeps the colour of the text around it.
   */
  ton?: TonEcart;
}

/** One row of a balance, inside a `dl`. */
export const LigneBilan = ({ libelle, valeur, fort = false, ton }: ProprietesLigne) => (
  <div
    className={classes(
      "flex items-baseline justify-between gap-4 py-1.5 text-petit",
      fort && "mt-1 border-t border-trait pt-2.5 text-sm font-semibold",
    )}
  >
    <dt className={classes("min-w-0", !fort && "text-encre-2")}>{libelle}</dt>
    <dd className={classes("chiffres shrink-0 text-right", ton && COULEURS_VALEUR[ton])}>{valeur}</dd>
  </div>
);

interface ProprietesEspeces {
  /**
   * Supplies the expected cash, and the count too when comptees is left out.
   */
  bilan: BilanSession;
  /** Before the closing is stored; the session's own count once it is. */
  comptees?: number;
}

/** The money that should be in the drawer. */
export const EspecesAttendues = ({ bilan }: { bilan: BilanSession }) => (
  <dl>
    <div className="flex items-baseline justify-between gap-3">
      <dt className="text-petit font-medium text-encre-2">{traduire("Espèces attendues")}</dt>
      <dd className="chiffres text-3xl font-bold">{formaterMontant(bilan.attendues)}</dd>
    </div>
  </dl>
);

/** How the expected cash comes about. */
export function OrigineEspeces({ bilan }: { bilan: BilanSession }) {
  // Outflows are held as positive amounts, here as in the refunds, and are negated only for
  // display: sorties of 5000 shows as minus 5000. The opening float and the cash sales show even
  // at 0, while the other rows appear only above 0.
  const { session, ventesEspeces, reglementsEspeces, entrees, sorties, rembourse } = bilan;
  return (
    <>
      <LigneBilan libelle={traduire("Fond initial")} valeur={formaterMontant(session.fondInitial)} />
      <LigneBilan libelle={traduire("Encaissements en espèces")} valeur={montantSigne(ventesEspeces)} />
      {reglementsEspeces > 0 && (
        <LigneBilan
          libelle={traduire("Ardoises réglées en espèces")}
          valeur={montantSigne(reglementsEspeces)}
        />
      )}
      {entrees > 0 && <LigneBilan libelle={traduire("Entrées d'espèces")} valeur={montantSigne(entrees)} />}
      {sorties > 0 && <LigneBilan libelle={traduire("Sorties d'espèces")} valeur={montantSigne(-sorties)} />}
      {rembourse.especes > 0 && (
        <LigneBilan
          libelle={traduire("Retours remboursés en espèces")}
          valeur={montantSigne(-rembourse.especes)}
        />
      )}
    </>
  );
}

/** The same with its sum, and how far the count is from it. */
export function BilanEspeces({ bilan, comptees = bilan.comptees }: ProprietesEspeces) {
  // Taken from the balance, not added up from the rows above it: a row added to OrigineEspeces
  // doesn't change this total.
  const { attendues } = bilan;
  // Undefined means not counted yet, and hides both the count and the difference. A count of 0 is
  // a real one: with 45000 expected it gives minus 45000, in the danger tone. With 44500 counted
  // the difference is minus 500.
  const ecart = comptees === undefined ? undefined : comptees - attendues;
  return (
    <dl>
      <OrigineEspeces bilan={bilan} />
      <LigneBilan fort libelle={traduire("Espèces attendues")} valeur={formaterMontant(attendues)} />
      {comptees !== undefined && ecart !== undefined && (
        <>
          <LigneBilan libelle={traduire("Espèces comptées")} valeur={formaterMontant(comptees)} />
          <LigneBilan fort libelle={traduire("Écart")} valeur={texteEcart(ecart)} ton={tonEcart(ecart)} />
        </>
      )}
    </dl>
  );
}

/** What a session took, by payment mode. */
export function BilanEncaissements({ bilan }: { bilan: BilanSession }) {
  // The total is read from encaisse and not summed here. Amounts put on a tab or paid from a
  // prepaid balance have rows of their own, whose labels say that this session didn't collect
  // them.
  const { modes, ardoises, prepayes, rembourse, nbRetours, encaisse } = bilan;
  // Refunds are added over all the collecting modes, then negated: 2000 in one and 500 in another
  // show as minus 2500. The row depends on the number of returns, not on their amount.
  return (
    <dl>
      {modesAffiches(MODES_ENCAISSEMENT, modes).map((mode) => (
        <LigneBilan key={mode} libelle={LIBELLES_MODES[mode]} valeur={formaterMontant(modes[mode])} />
      ))}
      {ardoises > 0 && (
        <LigneBilan libelle={traduire("Mis sur ardoise (non encaissé)")} valeur={formaterMontant(ardoises)} />
      )}
      {prepayes > 0 && (
        <LigneBilan
          libelle={traduire("Payé avec la carte prépayée ou l’acompte (déjà encaissé)")}
          valeur={formaterMontant(prepayes)}
        />
      )}
      {nbRetours > 0 && (
        <LigneBilan
          libelle={traduire("Retours remboursés ({n})", { n: nbRetours })}
          valeur={montantSigne(-sommeDe(MODES_ENCAISSEMENT, (mode) => rembourse[mode]))}
        />
      )}
      <LigneBilan fort libelle={traduire("Total encaissé")} valeur={formaterMontant(encaisse)} />
    </dl>
  );
}

/** Counted less expected cash, in words. */
export const AlerteEcart = ({ ecart }: { ecart: number }) => (
  <Encart ton={tonEcart(ecart)} role="status">
    {ecart === 0 ? (
      traduire("La caisse est juste.")
    ) : (
      <>
        {ecart > 0 ? traduire("Excédent de") : traduire("Manque de")}{" "}
        <strong>
          <Montant valeur={Math.abs(ecart)} />
        </strong>
      </>
    )}
  </Encart>
);

interface ProprietesMouvements {
  /**
   * Shown in the order received; nothing is sorted here.
   */
  mouvements: readonly MouvementCaisse[];
  /** Name of a person. */
  nom: (id: string) => string;
}

/**
 * The sign, icon and tone of each row come from the direction of the movement, since the amount
 * itself is stored without one.
 */
export const ListeMouvementsCaisse = ({ mouvements, nom }: ProprietesMouvements) => (
  <ul className="divide-y divide-trait">
    {mouvements.map((mouvement) => {
      // A movement without an author calls nom with an empty string, so that function must accept
      // an id that matches nobody.
      const { _id, sens, montant, motif, creeLe, parId = "", valideParId } = mouvement;
      // Whatever isn't "entree" is drawn as money going out: 1500 then shows as minus 1500, with
      // the alert tone.
      const entree = sens === "entree";
      const Symbole = entree ? ArrowDownToLine : ArrowUpFromLine;
      const ton = entree ? "info" : "alerte";
      // The approval badge needs a validator other than the author: somebody who validated their
      // own movement gets none. The reason passes through traduireStocke because it comes from
      // stored data, not from a literal in the code.
      return (
        <li key={_id} className="flex items-start gap-3 px-4 py-3">
          <TuileIcone icone={Symbole} ton={ton} className="size-9 ring-1 ring-inset" />
          <div className="min-w-0 flex-1">
            <p className="flex items-baseline justify-between gap-3 text-sm font-medium">
              <span>{libelleMouvementCaisse(mouvement)}</span>
              <span className="chiffres shrink-0 font-semibold">
                {montantSigne(entree ? montant : -montant)}
              </span>
            </p>
            <p className="text-petit text-encre-2 wrap-anywhere">{traduireStocke(motif)}</p>
            <p className="mt-1 flex flex-wrap items-center gap-2 text-xs text-encre-3">
              {joindre(formaterHeure(creeLe), nom(parId))}
              {valideParId && valideParId !== parId && (
                <Pastille ton="laiton" icone={ShieldCheck}>
                  {traduire("Validé par {nom}", { nom: nom(valideParId) })}
                </Pastille>
              )}
            </p>
          </div>
        </li>
      );
    })}
  </ul>
);
