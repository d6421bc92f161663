/*
 * Shows a short form that checks a name and a phone, writes the client, and gives its id to the
 * parent. The id is drawn once, when the form mounts, and serves for each attempt, which ties the
 * duplicate check to the writing. The local data is read again before the parent is told, so the
 * parent can look the new client up by id.
 */
import { UserPlus } from "lucide-react";
import { useState } from "react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { nettoyerTelephone, telephoneValide } from "@/core/settings/telephones";
import { nomsIdentiques } from "@/core/settings/textes";
import { clientsDebiteurs } from "@/domain/customers/comptesClients";
import { Bouton } from "@/ui/blocks/Bouton";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { Saisie } from "@/ui/forms/Saisie";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { creerClient } from "@/writers/sales/clients";

export interface DepartClient {
  nom: string;
  telephone: string;
}

interface Proprietes {
  titre: string;
  depart: DepartClient;
  exempleTelephone: string;
  note?: string;
  retour: string;
  valider: string;
  onRetour: () => void;
  onCree: (clientId: string) => void;
}

/** Creates a client with no more than a name and a phone, without leaving the payment. */
export function NouveauClient({ titre, depart, exempleTelephone, note, ...reste }: Proprietes) {
  const { retour, valider, onRetour, onCree } = reste;
  // `depart` only fills the first render; a later change of that prop does not overwrite what has
  // been typed.
  const [fiche, setFiche] = useState(depart);
  // The initialiser function runs once per mount. A new id at each attempt could create the client
  // twice, if the first writing succeeded but its answer was lost.
  const [id] = useState(() => `client:${nouvelId()}`);
  const { occupe, erreur, setErreur, confirmer } = useConfirmation();

  // Clears the refusal at each change, since it may no longer apply to the new text.
  const saisir = (changement: Partial<DepartClient>) => {
    setFiche({ ...fiche, ...changement });
    setErreur("");
  };

  const creer = () => {
    const nom = fiche.nom.trim();
    const telephone = nettoyerTelephone(fiche.telephone);
    const donnees = donneesLocales.getState();
    const homonyme = clientsDebiteurs(donnees).find(({ client }) => nomsIdentiques(client.nom, nom))?.client;
    if (!nom) return setErreur(traduire("Indiquez le nom du client."));
    if (!telephoneValide(telephone)) return setErreur(traduire("Numéro de téléphone invalide."));
    // A client with this very id is not a duplicate but the trace of an earlier attempt. If that
    // attempt wrote the client and then failed, trying again passes here instead of being refused
    // for its own name.
    if (homonyme && homonyme._id !== id)
      return setErreur(
        traduire("« {nom} » existe déjà : choisissez-le dans la liste.", { nom: homonyme.nom }),
      );
    // Reached only when the checks above pass. A failure in either awaited call keeps `onCree`
    // from being called, and the form stays open with the same id for another try.
    return confirmer(async () => {
      const parId = sessionUtilisateur.getState().utilisateur?._id ?? "";
      await creerClient({ nom, telephone, note: "", plafond: 0 }, parId, id);
      // The client's account shows at once.
      await relireDonnees();
      onCree(id);
    });
  };

  return (
    <form
      onSubmit={(evenement) => {
        // Without this the browser would submit the form itself and reload the page, losing the
        // payment in progress. Both the button and Enter in a field come through here.
        evenement.preventDefault();
        creer();
      }}
      className="flex flex-col gap-3"
    >
      <h3 className="text-sm font-semibold">{titre}</h3>
      <div className="grid gap-3 sm:grid-cols-2">
        <Champ libelle={traduire("Nom")}>
          <Saisie
            autoFocus
            value={fiche.nom}
            maxLength={60}
            placeholder={traduire("Mme Ngo Bassa")}
            autoComplete="off"
            onChange={({ target }) => saisir({ nom: target.value })}
          />
        </Champ>
        <Champ libelle={traduire("Téléphone (facultatif)")}>
          <Saisie
            type="tel"
            inputMode="tel"
            value={fiche.telephone}
            maxLength={20}
            placeholder={exempleTelephone}
            autoComplete="off"
            onChange={({ target }) => saisir({ telephone: target.value })}
          />
        </Champ>
      </div>
      {note && <p className="text-xs text-encre-3">{note}</p>}
      <Refus>{erreur}</Refus>
      <div className="flex flex-wrap justify-end gap-2">
        <Bouton variante="fantome" taille="sm" disabled={occupe} onClick={onRetour}>
          {retour}
        </Bouton>
        <Bouton type="submit" variante="principal" taille="sm" icone={UserPlus} chargement={occupe}>
          {valider}
        </Bouton>
      </div>
    </form>
  );
}
