/*
 * Lists the waiting clients in order, with an estimate of when and by whom each can be served, and
 * lets staff warn them, take them on or record that they left. The estimates are computed once for
 * the whole queue, as each place depends on those before it, and are then handed to the rows by
 * id. A row without an estimate has no place left today. The clock that drives the estimates also
 * drives the waiting times, so both move together.
 */
import { Hourglass } from "lucide-react";
import { useDroit } from "@/core/access/session";
import type { Attente } from "@/core/data/documents/reservations";
import { useMaintenant } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { heureLocaleVersIso, libelleDuree, minutesEntre } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsApp } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { dureeVisite, type EstimationPassage, estimerPassagesFile } from "@/domain/bookings/fileAttente";
import { messageTourProche } from "@/domain/bookings/messagesRendezVous";
import { FERMETURE } from "@/domain/bookings/rendezVousSaisi";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Pastille } from "@/ui/blocks/Pastille";
import { useEcriture } from "@/ui/forms/useEcriture";
import { partirSansAttendre } from "@/writers/bookings/rendezVous";
import type { SuiteAgenda } from "./fenetres";
import { useAgenda } from "./useAgenda";

/** Those who wait, with the time at which each will be taken and by whom. */
export function FileAttente({ file, ouvrir }: Pick<SuiteAgenda, "ouvrir"> & { file: readonly Attente[] }) {
  const { tous, personnes } = useAgenda();
  const { fuseau } = useReglagesCourants();
  // Refreshed at intervals of 30,000 ms, so the estimates move on even when no data changes.
  const maintenant = useMaintenant(30_000);
  // The queue is weighed against the people who receive and the appointments already booked, up to
  // closing time. Closing is a local hour: it is turned into an instant with the house's time
  // zone, for the local day of `maintenant`, so that it compares correctly with the other
  // instants.
  const estimations = estimerPassagesFile(file, {
    personnes: personnes.map(({ _id }) => _id),
    tous,
    maintenant: new Date(maintenant).toISOString(),
    fermeture: heureLocaleVersIso(jourLocal(maintenant), FERMETURE, fuseau),
  });
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={Hourglass}
        repete
        titre={
          <>
            {traduire("File d’attente")} <Pastille className="chiffres ml-1">{file.length}</Pastille>
          </>
        }
      />
      <ol className="divide-y divide-trait overflow-y-auto overscroll-contain sm:max-h-56">
        {file.map((attente, rang) => (
          <Attendant
            key={attente._id}
            attente={attente}
            rang={rang + 1}
            estimation={estimations.get(attente._id)}
            maintenant={maintenant}
            ouvrir={ouvrir}
          />
        ))}
      </ol>
    </CadreCarte>
  );
}

interface Proprietes extends Pick<SuiteAgenda, "ouvrir"> {
  attente: Attente;
  rang: number;
  /**
   * Undefined when the client can't be fitted in before closing; the row then says so and has no
   * message to send.
   */
  estimation: EstimationPassage | undefined;
  /**
   * Passed down rather than read again, so that every row measures its wait from the same instant
   * as the estimates.
   */
  maintenant: number;
}

function Attendant({ attente, rang, estimation, maintenant, ouvrir }: Proprietes) {
  const { nomRessource } = useAgenda();
  const { nom: etablissement } = useReglagesCourants();
  // Without this right the row can still be read and the client warned, but the buttons that
  // change the queue are absent.
  const gere = useDroit("agenda.gerer");
  const { occupe, ecrire } = useEcriture();
  const { _id: attenteId, client, prestations, preferenceId, creeLe } = attente;
  // Stays undefined without an estimate, and that carries over to the message below.
  const heure = estimation && formaterHeure(estimation.debut);
  // The message quotes the estimated hour, so it is built just when there is one. If no link
  // results, the WhatsApp button is left out.
  const message =
    heure && lienWhatsApp(client.telephone, messageTourProche({ nom: client.nom, etablissement, heure }));
  // Run through `ecrire`, whose `occupe` flag disables the button in the meantime, so a second
  // press can't send the same departure again.
  const partir = () =>
    ecrire(async () => {
      // Awaited before the notice, so a failed write isn't announced as a departure.
      await partirSansAttendre(attenteId, auteurCourant());
      notifier(traduire("Client parti"), { detail: client.nom });
    });
  // Names that can't be resolved show as "?", and a client without services shows that they are
  // still to be chosen instead of a duration. Taking someone on passes the estimated person as a
  // suggestion; it is undefined when there was no estimate.
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-2.5">
      <span className="chiffres w-5 text-titre font-semibold text-encre-3">{rang}</span>
      <span className="min-w-0 flex-1">
        <span className="flex items-baseline gap-3">
          <span className="min-w-0 flex-1 truncate font-medium">{client.nom}</span>
          <span className="text-petit font-medium">
            {estimation
              ? traduire("vers {heure} avec {nom}", {
                  heure: heure ?? "",
                  nom: nomRessource(estimation.ressourceId) ?? "?",
                })
              : traduire("plus de place aujourd’hui")}
          </span>
        </span>
        <span className="line-clamp-3 text-xs leading-4.5 wrap-anywhere text-encre-3">
          {joindre(
            prestations.length
              ? joindre(prestations.map(({ nom }) => nom).join(", "), libelleDuree(dureeVisite(attente)))
              : traduire("prestation à choisir"),
            traduire("attend depuis {n} min", { n: Math.round(minutesEntre(creeLe, maintenant)) }),
            preferenceId && traduire("demande {nom}", { nom: nomRessource(preferenceId) ?? "?" }),
          )}
        </span>
      </span>
      <span className="flex flex-wrap items-center gap-2 max-sm:w-full max-sm:pl-8">
        {message && <BoutonWhatsApp href={message}>{traduire("Prévenir")}</BoutonWhatsApp>}
        {gere && (
          <>
            <Bouton
              taille="sm"
              onClick={() =>
                ouvrir({ genre: "priseEnCharge", attenteId, ressourceId: estimation?.ressourceId })
              }
            >
              {traduire("Prendre en charge")}
            </Bouton>
            <Bouton taille="sm" variante="fantome" disabled={occupe} onClick={() => void partir()}>
              {traduire("Parti¦file")}
            </Bouton>
          </>
        )}
      </span>
    </li>
  );
}
