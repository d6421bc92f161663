/*
 * Turns a queue entry into a visit that starts now. The form begins with the person and services
 * already known from the entry, and requires both before saving. On submission the entry is
 * checked again against the current store, because another device may have dealt with the client
 * in the meantime; then the visit is written, announced, and the window closed.
 */
import { UserCheck } from "lucide-react";
import type { Prestation } from "@/core/data/documents/reservations";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nomAppareil } from "@/core/data/ecrireDocument";
import { indexer, indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { prendreAttente } from "@/writers/bookings/rendezVous";
import { ChoixPrestations } from "./ChoixPrestations";
import type { SuiteAgenda } from "./fenetres";
import { useAgenda } from "./useAgenda";

interface Proprietes extends SuiteAgenda {
  attenteId: string;
  /** Who is to be free first. */
  ressourceId?: string;
}

interface Prise {
  ressourceId: string;
  prestations: readonly Prestation[];
}

/**
 * In milliseconds, the unit of the server time it divides.
 */
const CINQ_MINUTES = 5 * 60_000;

/** A walk-in's visit begins now. */
export function FenetrePriseEnCharge({ attenteId, ressourceId, onFermer }: Proprietes) {
  const { donnees, personnes, nomRessource } = useAgenda();
  // May be undefined when the id matches no entry; the form then starts empty and saving does
  // nothing.
  const attente = indexerParId(donnees.attentes).get(attenteId);
  const formulaire = useFormulaire<Prise>({
    // The person passed by the caller wins over the client's preference. The id is looked up among
    // the current people, so one who is no longer listed gives an empty choice instead of an id
    // the select cannot show. A caller's person who is not found does not fall back to the
    // preference.
    depart: () => ({
      ressourceId: personnes.find(({ _id }) => _id === (ressourceId ?? attente?.preferenceId))?._id ?? "",
      prestations: attente?.prestations ?? [],
    }),
    verifier: (prise) => ({
      ressourceId: !prise.ressourceId && traduire("Choisissez une personne."),
      prestations: !prise.prestations.length && traduire("Choisissez les prestations"),
    }),
    enregistrer: async (prise) => {
      if (!attente) return;
      // Taken from the store directly, not from the render's data, to see an end recorded just
      // before the press. No end lets the visit go ahead; an end by another device, or with an
      // issue other than "pris", is refused.
      const [fin] = indexer(donneesLocales.getState().finsAttente, "attenteId").get(attenteId) ?? [];
      // Taken from here a moment ago, by a press that seemed to fail: the same visit is completed.
      if (fin && !(fin.issue === "pris" && fin.appareil === nomAppareil()))
        throw new Error(traduire("Ce client n’attend plus."));
      // Rounds down to a multiple of five minutes: 14:13 gives 14:10, and 14:15 stays 14:15. The
      // start is thus never later than the present.
      const debut = new Date(Math.floor(maintenantServeur() / CINQ_MINUTES) * CINQ_MINUTES).toISOString();
      const { client } = attente;
      // The copied services come after the spread so that they replace the readonly array it
      // brings.
      const champs = { client, debut, ...prise, prestations: [...prise.prestations] };
      await prendreAttente(attenteId, champs, auteurCourant());
      notifier(traduire("Client pris en charge"), {
        detail: joindre(client.nom, nomRessource(prise.ressourceId)),
      });
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      icone={UserCheck}
      titre={traduire("Prendre en charge {nom}", { nom: attente?.client.nom ?? "" })}
      description={traduire(
        "Le rendez-vous commence maintenant ; la vente s’ouvre pour l’encaissement à la fin.",
      )}
      action={traduire("Prendre en charge")}
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="ressourceId" libelle={traduire("Avec")}>
        {(champ) => (
          <SaisieListe {...champ}>
            <option value="">{traduire("Choisir…")}</option>
            {personnes.map(({ _id, nom }) => (
              <option key={_id} value={_id}>
                {nom}
              </option>
            ))}
          </SaisieListe>
        )}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="prestations" libelle={traduire("Prestations")}>
        {(champ) => <ChoixPrestations {...champ} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}
