/*
 * Draws one till session as a card, from its opening to its count. The presence of fermeture
 * drives most of it: without one the till is open, its border is highlighted and its duration runs
 * up to maintenant. bilanComplet then chooses between the full balances and a short list with the
 * opening float and the counted cash, for sessions whose operations this device no longer holds in
 * full. Cash movements and the closing note follow when there are any.
 */
import { MessageSquareText } from "lucide-react";
import type { ReactNode } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, formaterMoment, jourCommercial, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { formatDuree, minutesEntre } from "@/core/settings/fuseaux";
import { espacesInsecables } from "@/core/settings/montants";
import {
  BilanEncaissements,
  BilanEspeces,
  LigneBilan,
  ListeMouvementsCaisse,
} from "@/dialogs/till/BilanCaisse";
import { EtatCaisse } from "@/dialogs/till/EtatCaisse";
import { LienFermerCaisse } from "@/dialogs/till/LienFermerCaisse";
import { type BilanSession, bilanComplet } from "@/domain/till/bilanSession";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  bilan: BilanSession;
  /** In ms. */
  maintenant: number;
  /**
   * Goes both to the state badge and to bilanComplet, so that the two judge the session by the
   * same limit.
   */
  gardeDepuis: string | undefined;
}

export function CarteCaisse({ bilan, maintenant, gardeDepuis }: Proprietes) {
  const { utilisateurs } = useListes();
  const { session, fermeture, mouvements } = bilan;
  // Shared by the heading and the list of movements, where the person named may be someone other
  // than the cashier.
  const nomDe = (id: string) => nomUtilisateur({ utilisateurs }, id);
  // These defaults serve the avatar when the cashier is not in the user list; the heading takes
  // its text from nomDe instead.
  const { nom = "?", role = "caissier" } = indexerParId(utilisateurs).get(session.caissierId) ?? {};
  // A closed till stops counting at its closing. For an open one the milliseconds become an ISO
  // string, so both ends of the interval have the same form.
  const jusqua = fermeture?.creeLe ?? new Date(maintenant).toISOString();
  // The opening may carry a later time than maintenant, which is refreshed only at intervals and
  // may differ from the clock of another device. An opening 2 minutes ahead gives −2, which is
  // shown as 0.
  const duree = espacesInsecables(formatDuree(Math.max(0, Math.round(minutesEntre(session.creeLe, jusqua)))));
  // The line under the name has three forms: start and end for a closed till, the hour alone for
  // one opened on the same calendar day, the date for an older one. The warning further down
  // compares business days instead. Where a business day runs past midnight, a till opened at
  // 23:00 and looked at shortly after midnight therefore shows its date without being reported as
  // left over from another day.
  return (
    <CadreCarte className={classes("overflow-hidden", !fermeture && "border-succes/50")}>
      <header className="flex items-center gap-3 border-b border-trait px-4 py-3">
        <AvatarRole nom={nom} role={role} />
        <div className="min-w-0 flex-1">
          <h2 className="text-titre leading-5 font-semibold wrap-anywhere">{nomDe(session.caissierId)}</h2>
          <p className="text-xs text-encre-3">
            {fermeture
              ? traduire("De {debut} à {fin} · {duree}", {
                  debut: formaterMoment(session.creeLe, fermeture.creeLe),
                  fin: formaterMoment(fermeture.creeLe, fermeture.creeLe),
                  duree,
                })
              : jourLocal(session.creeLe) === jourLocal(maintenant)
                ? traduire("Ouverte à {heure}, depuis {duree}", {
                    heure: formaterHeure(session.creeLe),
                    duree,
                  })
                : traduire("Ouverte le {date}, depuis {duree}", {
                    date: formaterMoment(session.creeLe, maintenant),
                    duree,
                  })}
          </p>
        </div>
        <EtatCaisse bilan={bilan} gardeDepuis={gardeDepuis} />
      </header>
      {bilanComplet(bilan, gardeDepuis) ? (
        <div className="grid gap-x-6 gap-y-4 p-4 sm:grid-cols-2">
          <Partie titre={traduire("Encaissements")}>
            <BilanEncaissements bilan={bilan} />
          </Partie>
          <Partie titre={traduire("Espèces")}>
            <BilanEspeces bilan={bilan} />
          </Partie>
        </div>
      ) : (
        <dl className="p-4">
          <LigneBilan libelle={traduire("Fond initial")} valeur={formaterMontant(session.fondInitial)} />
          <LigneBilan
            libelle={traduire("Espèces comptées")}
            valeur={formaterMontant(fermeture?.especesComptees ?? 0)}
          />
        </dl>
      )}
      {!fermeture && jourCommercial(session.creeLe) !== jourCommercial(maintenant) && (
        <Encart ton="alerte" className="mx-4 mb-4">
          {traduire("Cette caisse date d’une autre journée, qui attend son comptage.")}
          <LienFermerCaisse session={session} />
        </Encart>
      )}
      {mouvements.length > 0 && (
        <section className="border-t border-trait pt-3">
          <h3 className="px-4 text-petit font-semibold text-encre-2">
            {traduire("Entrées et sorties d'espèces")}
          </h3>
          <ListeMouvementsCaisse mouvements={mouvements} nom={nomDe} />
        </section>
      )}
      {fermeture?.note && (
        <p
          title={traduire("Note du caissier pour la comptabilité")}
          className="flex items-start gap-2.5 border-t border-trait px-4 py-3 text-petit text-encre-2"
        >
          <MessageSquareText className="mt-0.5 size-4 shrink-0 text-encre-3" />
          <span className="min-w-0 wrap-anywhere">{fermeture.note}</span>
        </p>
      )}
    </CadreCarte>
  );
}

/**
 * Titled half of the full balance. It can be declared after CarteCaisse because it is read only
 * when the card renders, once the module has loaded.
 */
const Partie = ({ titre, children }: { titre: string; children: ReactNode }) => (
  <section>
    <h3 className="text-petit font-semibold text-encre-2">{titre}</h3>
    {children}
  </section>
);
