/*
 * Lists the most recent campaigns and lets the person open one again. Campaigns and their sendings
 * both come from useListes, and clientsContactes joins them by campaign id to give the progress.
 * Nothing is rendered when there is no campaign, so the heading never stands alone.
 */
import { trierParDate } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { clientsContactes } from "@/domain/customers/campagnes";
import { Pastille } from "@/ui/blocks/Pastille";

/**
 * Taken from the end of the date-sorted list and then reversed: of 8 campaigns, the 4th to the 8th
 * are kept and the 8th comes first. With fewer than 5, slice returns them all.
 */
const MONTREES = 5;

/** The latest campaigns, each with how far its sending has come. */
export function CampagnesPrecedentes({ onOuvrir }: { onOuvrir: (campagneId: string) => void }) {
  const { campagnes, envoisCampagnes } = useListes();
  if (!campagnes.length) return null;
  return (
    <section>
      <h3 className="intitule">{traduire("Campagnes précédentes")}</h3>
      <ul className="divide-y divide-trait rounded-xl border border-trait">
        {trierParDate(campagnes)
          .slice(-MONTREES)
          .reverse()
          .map(({ _id, nom, creeLe, clientIds }) => {
            // Compared with all the clients the campaign was made for: 11 of 12 stays neutral, 12
            // of 12 turns to the success tone.
            const ouverts = clientsContactes(_id, envoisCampagnes).size;
            return (
              <li key={_id}>
                <button
                  type="button"
                  onClick={() => onOuvrir(_id)}
                  className="flex min-h-11 w-full items-center gap-3 px-4 py-2 text-left text-petit hover:bg-surface-2"
                >
                  <span className="min-w-0 flex-1 font-medium wrap-anywhere">
                    {nom}
                    <span className="block text-xs font-normal text-encre-3">{dateHeureCourte(creeLe)}</span>
                  </span>
                  <Pastille ton={ouverts >= clientIds.length ? "succes" : "neutre"} className="chiffres">
                    {`${ouverts} / ${clientIds.length}`}
                  </Pastille>
                </button>
              </li>
            );
          })}
      </ul>
    </section>
  );
}
