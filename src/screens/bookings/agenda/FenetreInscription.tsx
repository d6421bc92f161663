/*
 * Records a client who has just walked in as an entry in the queue. The form state holds the
 * contact, the person asked for and the services; on submission the contact is turned into a
 * client block using the known customer accounts, the entry is written, and then the notification
 * appears and the window closes. A failed write stops before those last two steps, so what was
 * typed stays on screen.
 */
import { UserPlus } from "lucide-react";
import type { Prestation } from "@/core/data/documents/reservations";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { ChampsContact } from "@/dialogs/customers/ChampsClient";
import { comptesClients } from "@/domain/customers/comptesClients";
import { blocClientSaisi } from "@/domain/customers/ficheClient";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { ajouterAttente } from "@/writers/bookings/rendezVous";
import { ChoixPrestations } from "./ChoixPrestations";
import type { SuiteAgenda } from "./fenetres";
import { useAgenda } from "./useAgenda";

interface Inscription {
  nom: string;
  telephone: string;
  /**
   * Empty when the client takes the first person free. A select works with strings, so the absence
   * of a preference becomes undefined at saving.
   */
  preferenceId: string;
  prestations: readonly Prestation[];
}

/** Puts a client who came without an appointment in the queue. */
export function FenetreInscription({ onFermer }: SuiteAgenda) {
  const { personnes } = useAgenda();
  const formulaire = useFormulaire<Inscription>({
    depart: () => ({ nom: "", telephone: "", preferenceId: "", prestations: [] }),
    // The name is the one required field, and spaces alone do not count as a name. Services may
    // stay empty here, since they are asked for when the client is taken.
    verifier: ({ nom }) => ({ nom: !nom.trim() && traduire("Indiquez le nom du client.") }),
    // Taking out the preference and the services leaves nom and telephone in contact, which is
    // what the client block is built from. A field added to Inscription would land in contact too
    // unless it is also taken out here.
    enregistrer: async ({ preferenceId, prestations, ...contact }, cle) => {
      // Reads the store at the moment of saving, so that customers added while the window was open
      // are included.
      const client = blocClientSaisi(comptesClients(donneesLocales.getState()), contact);
      const attente = { client, prestations: [...prestations], preferenceId: preferenceId || undefined };
      // The entry's key is made from the one the form supplies, under the attente: prefix, instead
      // of being drawn anew here.
      await ajouterAttente(attente, auteurCourant(), `attente:${cle}`);
      notifier(traduire("Ajouté à la file d’attente"), { detail: client.nom });
      onFermer();
    },
  });
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="lg"
      icone={UserPlus}
      titre={traduire("Client sans rendez-vous")}
      description={traduire(
        "Il est inscrit dans la file d’attente ; l’agenda estime quand il sera pris et par qui.",
      )}
      action={traduire("Inscrire dans la file")}
      onFermer={onFermer}
    >
      <div className="deux-champs">
        <ChampsContact
          de={formulaire}
          libelleNom={traduire("Client")}
          aideTelephone={traduire("Pour le prévenir quand son tour approche.")}
        />
      </div>
      <ChampDe de={formulaire} nom="preferenceId" libelle={traduire("Personne demandée")}>
        {(champ) => (
          <SaisieListe {...champ}>
            <option value="">{traduire("La première libre")}</option>
            {personnes.map(({ _id, nom }) => (
              <option key={_id} value={_id}>
                {nom}
              </option>
            ))}
          </SaisieListe>
        )}
      </ChampDe>
      <ChampDe
        groupe
        de={formulaire}
        nom="prestations"
        libelle={traduire("Prestations")}
        aide={traduire("Les prestations peuvent être choisies plus tard, au moment de la prise en charge.")}
      >
        {(champ) => <ChoixPrestations {...champ} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}
