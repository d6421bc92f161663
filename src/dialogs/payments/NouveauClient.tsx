/*
 * Creates a client from a small form and gives the new id to the caller. `useFormulaire` runs the
 * checks and the save, and passes both a key from which they build the same `client:` id. A save
 * writes the client, rereads the local data, then reports, in that order.
 */
import { UserPlus } from "lucide-react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { nomsIdentiques } from "@/core/settings/textes";
import { clientsDebiteurs } from "@/domain/customers/comptesClients";
import { telephoneValide } from "@/domain/customers/ficheClient";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { creerClient } from "@/writers/customers/clients";

export interface DepartClient {
  nom: string;
  telephone: string;
}

interface Proprietes {
  titre: string;
  /**
   * First values of the fields, for instance a name already typed elsewhere.
   */
  depart: DepartClient;
  /**
   * Shown as a placeholder only; it is never saved.
   */
  exempleTelephone: string;
  note?: string;
  retour: string;
  valider: string;
  onRetour: () => void;
  onCree: (clientId: string) => void;
}

/**
 * `id` is the one that this form writes under. Leaving it out of the search keeps a client already
 * stored by an earlier try of the same form from being reported as its own double.
 */
function verifier({ nom, telephone }: DepartClient, id: string) {
  const homonyme = clientsDebiteurs(donneesLocales.getState()).find(
    ({ client }) => client._id !== id && nomsIdentiques(client.nom, nom),
  )?.client;
  // A text is an error, a falsy value means the field is accepted. A blank name is reported before
  // any double is considered.
  return {
    nom: nom.trim()
      ? homonyme && traduire("« {nom} » existe déjà : choisissez-le dans la liste.", { nom: homonyme.nom })
      : traduire("Indiquez le nom du client."),
    telephone: !telephoneValide(telephone) && traduire("Numéro de téléphone invalide."),
  };
}

/** Creates a client with no more than a name and a phone, without leaving the payment. */
export function NouveauClient({ titre, depart, exempleTelephone, note, ...reste }: Proprietes) {
  const { retour, valider, onRetour, onCree } = reste;
  const formulaire = useFormulaire<DepartClient>({
    depart: () => depart,
    verifier: (fiche, cle) => verifier(fiche, `client:${cle}`),
    // `onCree` comes last, so the caller can look the id up in the reread data. If the write or
    // the reread fails, it is not called.
    enregistrer: async ({ nom, telephone }, cle) => {
      const parId = auteurCourant();
      // The name is trimmed here as it is in the check. `note` and `plafond` get neutral values
      // because this form does not ask for them. The id built from the key goes along, the same
      // one that the check leaves out.
      const { _id } = await creerClient(
        { nom: nom.trim(), telephone, note: "", plafond: 0 },
        parId,
        `client:${cle}`,
      );
      // The client's account shows at once.
      await relireDonnees();
      onCree(_id);
    },
  });

  return (
    <CadreFormulaire de={formulaire} className="flex flex-col gap-3">
      <h3 className="text-sm font-semibold">{titre}</h3>
      <div className="grid gap-3 sm:grid-cols-2">
        <ChampDe de={formulaire} nom="nom" libelle={traduire("Nom")}>
          {(champ) => (
            <SaisieTexte {...champ} autoFocus maxLength={60} placeholder={traduire("Mme Ngo Bassa")} />
          )}
        </ChampDe>
        <ChampDe de={formulaire} nom="telephone" libelle={traduire("Téléphone (facultatif)")}>
          {(champ) => <SaisieTelephone {...champ} placeholder={exempleTelephone} />}
        </ChampDe>
      </div>
      {note && <p className="text-xs text-encre-3">{note}</p>}
      <div className="flex flex-wrap justify-end gap-2">
        <PiedFormulaire
          de={formulaire}
          taille="sm"
          icone={UserPlus}
          className=""
          retour={retour}
          onAnnuler={onRetour}
        >
          {valider}
        </PiedFormulaire>
      </div>
    </CadreFormulaire>
  );
}
