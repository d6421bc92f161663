/*
 * Warns, above figures for a period, about tills opened earlier that took money during it. The
 * hook turns business days into instants and finds those sessions; the component writes one notice
 * for each, and nothing when there are none.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { Jour } from "@/core/data/documents/formes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { debutJourneeCommerciale, finJourneeCommerciale, jourCommercial } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { formaterJour } from "@/core/settings/fuseaux";
import { caissesAnterieures } from "@/domain/reports/suiviCaisses";
import { fermetureDe } from "@/domain/till/bilanSession";
import { Encart } from "@/ui/blocks/Encart";
import { LienFermerCaisse } from "./LienFermerCaisse";

/**
 * With no second day the period is the single day du, including when au is passed as undefined.
 * The bounds run from the start of the first business day to the end of the last, as ISO strings.
 */
export const useCaissesAnterieures = (du: Jour, au = du) =>
  caissesAnterieures(
    useListes(),
    debutJourneeCommerciale(du).toISOString(),
    finJourneeCommerciale(au).toISOString(),
  );

/** Why days tell less than they sold: a till that nobody closed goes on counting for the day it was opened. */
export function AvisCaissesAnterieures({ du, au }: { du: Jour; au?: Jour }) {
  const donnees = useListes();
  return useCaissesAnterieures(du, au).map(({ session, recu }) => {
    // A closed till only needs explaining, so its notice is informative; one still open gets the
    // alert tone and the link to close it.
    const fermee = fermetureDe(donnees, session._id);
    return (
      <Encart key={session._id} ton={fermee ? "info" : "alerte"}>
        {traduire(
          "La caisse de {nom} a été ouverte le {date} : les {montant} qu’elle a reçus sur cette période comptent dans le rapport du {date}.",
          {
            nom: nomUtilisateur(donnees, session.caissierId),
            date: formaterJour(jourCommercial(session.creeLe), { day: "numeric", month: "long" }),
            montant: montantDansPhrase(recu),
          },
        )}
        {!fermee && (
          <span className="block">
            <LienFermerCaisse session={session} />
          </span>
        )}
      </Encart>
    );
  });
}
