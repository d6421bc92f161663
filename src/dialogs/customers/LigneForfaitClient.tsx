/*
 * Shows one package of sessions with its number, its description and its end, and prints its card
 * on request. The button to use a session appears only when the caller passes onUtiliser, and the
 * caller also decides whether it is enabled. With detail, the state, the sessions used in excess
 * and the list of uses are added. The component keeps no state of its own.
 */
import { IdCard, Printer } from "lucide-react";
import { sommeChamp } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate } from "@/core/settings/dates";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { type ForfaitImprime, ticketCarteForfait } from "@/devices/tickets/ticketsClient";
import {
  decrireForfait,
  ETATS_FORFAIT,
  libelleFinForfait,
  type SuiviForfait,
} from "@/domain/offers/forfaits";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";

/**
 * The promise is dropped, so the caller neither waits for the printer nor learns the outcome. The
 * settings are read at the time of the call and not through a hook, which lets code outside a
 * component use it.
 */
export const imprimerCarteForfait = (forfait: ForfaitImprime, client: string): void =>
  void imprimerTicket(
    traduire("Carte de forfait {numero}", { numero: forfait.f.numero }),
    ticketCarteForfait(reglagesEtablissement(), forfait, client),
  );

interface Proprietes {
  c: SuiviForfait;
  /** Name printed on the card. */
  client: string;
  /** Offers to pay with a session. */
  onUtiliser?: () => void;
  /**
   * Counts only along with onUtiliser. It is false by default, so the button stays disabled, with
   * a title that gives the reason, until the caller says that the sale has something to pay for.
   */
  peutUtiliser?: boolean;
  /**
   * Disables the button as well, but adds no title of its own.
   */
  occupe?: boolean;
  /** With the state and the uses. */
  detail?: boolean;
}

/** A package of sessions that a customer has bought. */
export function LigneForfaitClient({
  c,
  client,
  onUtiliser,
  peutUtiliser = false,
  occupe = false,
  detail = false,
}: Proprietes) {
  // The parts are taken out for display, but c stays whole for decrireForfait, libelleFinForfait
  // and the printing.
  const { f, etat, utilisations } = c;
  const { libelle, ton } = ETATS_FORFAIT[etat];
  // Total over all the uses: one with 1 session too many and another with 2 give 3. The badge
  // appears only with detail and above 0.
  const enTrop = sommeChamp(utilisations, "enTrop");
  // Only an active package is highlighted. In the list of uses, the key joins the line and the
  // time, because one line may have several uses. The quantity is written from 2 upwards: a single
  // session shows just its name, two show "2 ×" before it.
  return (
    <div
      className={classes(
        "rounded-xl border px-3 py-2.5",
        etat === "active" ? "border-laiton/40 bg-laiton/5" : "border-trait bg-surface",
      )}
    >
      <div className="flex items-center gap-2.5">
        <IdCard className={classes("size-4.5", etat === "active" ? "text-laiton" : "text-encre-3")} />
        <div className="min-w-0 flex-1">
          <p className="flex flex-wrap items-center gap-x-2 text-petit leading-5 font-medium">
            {f.nom}
            <span className="chiffres text-xs font-normal text-encre-3">{f.numero}</span>
            {detail && <Pastille ton={ton}>{libelle}</Pastille>}
            {detail && enTrop > 0 && (
              <Pastille ton="danger">
                {traduirePluriel(enTrop, "{n} séance de trop", "{n} séances de trop")}
              </Pastille>
            )}
          </p>
          <p className="text-xs leading-4.5 text-encre-2">
            {joindre(decrireForfait(f, c), libelleFinForfait(c))}
          </p>
        </div>
        {onUtiliser && (
          <Bouton
            taille="sm"
            disabled={occupe || !peutUtiliser}
            title={peutUtiliser ? undefined : traduire("Aucune prestation de ce forfait dans la vente")}
            onClick={onUtiliser}
          >
            {traduire("Utiliser")}
          </Bouton>
        )}
        <BoutonIcone
          icone={Printer}
          libelle={traduire("Imprimer la carte {numero}", { numero: f.numero })}
          onClick={() => imprimerCarteForfait(c, client)}
        />
      </div>
      {detail && utilisations.length > 0 && (
        <ul className="mt-2 border-t border-trait pt-2 text-xs leading-5 text-encre-2">
          {utilisations.map(({ ligneId, creeLe, qte, nom }) => (
            <li key={`${ligneId} ${creeLe}`} className="flex justify-between gap-3">
              <span className="min-w-0 truncate">{qte > 1 ? `${qte} × ${nom}` : nom}</span>
              <span className="chiffres shrink-0 text-encre-3">
                {formaterDate(creeLe, { day: "numeric", month: "short" })}
              </span>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
