/*
 * Lists the tills of a day with what each cashier took, counted and noted. The card reads the
 * closings once, collects the versions set aside by replication, and gives each row those of its
 * own session. A row then words itself according to whether its till has a closing: hours,
 * expected and counted cash if so, takings so far if not. Competing counts appear as extra lines
 * and leave the main figures untouched.
 */
import { MessageSquareText, Store } from "lucide-react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Fermeture } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { useVersionsEcartees } from "@/core/data/useVersionsEcartees";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { EtatCaisse } from "@/dialogs/till/EtatCaisse";
import { CANAUX, LIBELLES_CANAUX, montantDeclare } from "@/domain/payments/canaux";
import type { BilanSession } from "@/domain/till/bilanSession";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";

export function CarteCaisses({ bilans }: { bilans: readonly BilanSession[] }) {
  const { fermetures } = useListes();
  // Called once for the whole card, then filtered by session in the loop: a hook may not be called
  // inside the map, whose length varies from day to day.
  const ecartees = useVersionsEcartees("fermeture", fermetures, "caisse.fermeture");
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={Store}
        titre={traduire("Caisses de la journée")}
        sousTitre={traduire("Fermées par les caissiers : leur comptage et leurs remarques")}
      />
      <ul className="divide-y divide-trait">
        {bilans.map((bilan) => (
          <LigneCaisse
            key={bilan.session._id}
            bilan={bilan}
            ecartees={ecartees.filter(({ sessionId }) => sessionId === bilan.session._id)}
          />
        ))}
      </ul>
    </CadreCarte>
  );
}

/** What a cashier declared beside the cash. */
const texteRecusParSolde = (fermeture: Fermeture | undefined): string =>
  CANAUX.flatMap((canal) => {
    // Cash is skipped because the row already states its counted amount. Undefined means that
    // nothing was declared and drops the channel through the empty array, while a declared 0 is
    // kept and shown. With two declared channels the result is two "label amount" pairs joined by
    // a comma; with none, or without a closing amount, it is an empty string.
    const montant = canal === "especes" ? undefined : montantDeclare(fermeture, canal);
    return montant === undefined ? [] : `${LIBELLES_CANAUX[canal]} ${montantDansPhrase(montant)}`;
  }).join(", ");

interface ProprietesLigne {
  bilan: BilanSession;
  /** Other counts of the same till, by devices out of touch. */
  ecartees: readonly Fermeture[];
}

function LigneCaisse({ bilan, ecartees }: ProprietesLigne) {
  // The default of 0 gives the formatter a number; the counted amount is put into the sentence
  // when a closing exists, so an open till doesn't display a false count of zero.
  const { session, fermeture, attendues, comptees = 0 } = bilan;
  const listes = useListes();
  // The cashier who opened the session. Whoever counted the till is named separately below, and
  // just when it was someone else.
  const nom = nomUtilisateur(listes, session.caissierId);
  const encaisse = montantDansPhrase(bilan.encaisse);
  // Empty when nothing was declared beside the cash, which makes the test below leave out the
  // whole "Reçu constaté par solde" phrase instead of ending it on nothing.
  const parSolde = texteRecusParSolde(fermeture);
  return (
    <li className="px-4 py-3">
      <div className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <p className="min-w-0">
          <span className="text-sm font-medium wrap-anywhere">{nom}</span>{" "}
          <span className="text-xs text-encre-3">
            {fermeture
              ? traduire("De {debut} à {fin}", {
                  debut: formaterHeure(session.creeLe),
                  fin: formaterHeure(fermeture.creeLe),
                })
              : traduire("Ouverte à {heure}", { heure: formaterHeure(session.creeLe) })}
          </span>
        </p>
        <EtatCaisse bilan={bilan} aFermer />
      </div>
      <p className="mt-1 text-petit text-encre-2">
        {joindre(
          fermeture
            ? traduire("Encaissé {encaisse} · espèces attendues {attendues}, comptées {comptees}", {
                encaisse,
                attendues: montantDansPhrase(attendues),
                comptees: montantDansPhrase(comptees),
              })
            : traduire("Encaissé {encaisse} pour l’instant", { encaisse }),
          fermeture &&
            fermeture.parId !== session.caissierId &&
            traduire("comptée par {nom}", { nom: nomUtilisateur(listes, fermeture.parId) }),
          parSolde && traduire("Reçu constaté par solde : {detail}", { detail: parSolde }),
        )}
      </p>
      {ecartees.map(({ _rev, parId, especesComptees }) => (
        <p key={_rev} className="mt-1 text-petit text-alerte">
          {traduire("Comptée aussi par {nom} : {montant}", {
            nom: nomUtilisateur(listes, parId),
            montant: montantDansPhrase(especesComptees),
          })}
        </p>
      ))}
      {fermeture?.note && (
        <p className="mt-2 flex items-start gap-2 rounded-lg bg-surface-2 px-3 py-2 text-petit">
          <MessageSquareText className="mt-0.5 size-4 shrink-0 text-encre-3" />
          <span className="min-w-0 wrap-anywhere">
            <span className="sr-only">{traduire("Note du caissier :")} </span>
            {fermeture.note}
          </span>
        </p>
      )}
    </li>
  );
}
