/*
 * Lists the vehicles due for a service reminder and prepares a WhatsApp message for each client.
 * The rows come from the local lists and the current local day. Choosing a row opens its job,
 * while sending the message records a "rappel" step on that job and re-reads the lists, so the tab
 * is drawn again from data that includes it.
 */
import { BellRing } from "lucide-react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateLongue } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsApp } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { rappelsAFaire } from "@/domain/workshop/travailSaisi";
import { BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { useEcriture } from "@/ui/forms/useEcriture";
import { etapeTravail } from "@/writers/workshop/travaux";
import type { ProprietesOnglet } from "./proprietesOnglet";

/** Vehicles whose next service is near. */
export function OngletRappels({ ouvrir }: ProprietesOnglet) {
  const { nom: etablissement } = useReglagesCourants();
  // The domain function receives a local day, not a time, so what is due does not depend on the
  // hour.
  const rappels = rappelsAFaire(useListes(), jourLocal(useMaintenant(60_000)));
  const { ecrire } = useEcriture();
  // Placed after the last hook, since React needs the same hooks on each render whether or not the
  // list is empty.
  if (!rappels.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={BellRing}
          titre={traduire("Aucun entretien à rappeler")}
          description={traduire("Notez le prochain entretien dans la fiche d’un véhicule.")}
        />
      </CadreCarte>
    );
  return (
    <CadreCarte>
      <ul className="divide-y divide-trait">
        {rappels.map((travail) => {
          const { _id, objet, reference, client, rappel } = travail;
          // Goes through jourLocal before formatting, as decrireTravail does, so the row, the
          // message and the job window agree on the day.
          const date = dateLongue(jourLocal(rappel?.le ?? ""));
          // Three lines joined by line breaks: greeting, reason with vehicle and day, invitation.
          // The object and its reference, such as "Berline" and "AB 123", fill {vehicule}
          // together.
          const message = [
            traduire("Bonjour {nom},", { nom: client.nom }),
            traduire("{motif} de votre véhicule {vehicule} : prévu le {date}.", {
              motif: rappel?.motif ?? "",
              vehicule: joindre(objet, reference),
              date,
            }),
            traduire("Prenez rendez-vous chez {etablissement}.", { etablissement }),
          ].join("\n");
          // The job button and the WhatsApp link sit side by side, because HTML does not allow a
          // link inside a button.
          return (
            <li key={_id} className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-2.5">
              <button
                type="button"
                className="min-w-0 flex-1 text-left max-sm:basis-full"
                onClick={() => ouvrir({ genre: "travail", travailId: _id })}
              >
                <span className="block font-medium">{joindre(objet, reference)}</span>
                <span className="block text-petit text-encre-3">
                  {joindre(client.nom, rappel?.motif, date)}
                </span>
              </button>
              <BoutonWhatsApp
                href={lienWhatsApp(client.telephone, message)}
                taille="md"
                onClick={() =>
                  void ecrire(async () => {
                    // Recorded when the link is followed, so the step means the message was
                    // opened, not that it was received. rappelsAtelier looks for this same step
                    // name to know who was already reminded.
                    await etapeTravail(travail, "rappel", auteurCourant());
                    await relireDonnees();
                  })
                }
              >
                {traduire("Envoyer le rappel")}
              </BoutonWhatsApp>
            </li>
          );
        })}
      </ul>
    </CadreCarte>
  );
}
