import { useId } from "react";
import { useStore } from "zustand";
import type { ClientEmporter } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { nomsIdentiques } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import { Champ } from "@/ui/forms/Champ";
import { Saisie } from "@/ui/forms/Saisie";

/** Who an order is for, as it is typed. */
export type SaisieClient = Required<ClientEmporter>;

export const clientSaisi = (
  { nom, telephone, adresse }: SaisieClient,
  livraison: boolean,
): ClientEmporter => ({
  nom: nom.trim(),
  ...(telephone.trim() && { telephone: telephone.trim() }),
  ...(livraison && { adresse: adresse.trim() }),
});

/** A delivery has to find its door, and somebody there. */
export const livrable = (client: SaisieClient): boolean =>
  [client.nom, client.telephone, client.adresse].every((texte) => texte.trim());

const MAX_PROPOSES = 20;

interface Proprietes {
  valeur: SaisieClient;
  onChange: (valeur: SaisieClient) => void;
  livraison: boolean;
  libelleNom?: string;
  libelleTelephone?: string;
  aideTelephone?: string;
}

/** Fields for a grid of two columns. The name of a known client brings their phone, and takes it away again. */
export function ChampsClient({
  valeur,
  onChange,
  livraison,
  libelleNom = traduire("Nom du client"),
  libelleTelephone = traduire("Téléphone"),
  aideTelephone,
}: Proprietes) {
  const { nom, telephone, adresse } = valeur;
  const idNoms = useId();
  const clients = [...useStore(donneesLocales, comptesClients).values()].flatMap(({ client }) =>
    client.actif ? client : [],
  );
  const telephoneDe = (cherche: string) =>
    clients.find((client) => nomsIdentiques(client.nom, cherche))?.telephone ?? "";

  const saisirNom = (texte: string) => {
    const propose = telephone === telephoneDe(nom);
    onChange({ ...valeur, nom: texte, telephone: propose ? telephoneDe(texte) : telephone });
  };
  return (
    <>
      <Champ libelle={libelleNom}>
        <Saisie
          autoFocus
          list={idNoms}
          autoComplete="off"
          value={nom}
          onChange={({ target }) => saisirNom(target.value)}
        />
      </Champ>
      <datalist id={idNoms}>
        {clients
          .filter((client) => clientCorrespond(client, nom))
          .slice(0, MAX_PROPOSES)
          .map((client) => (
            <option key={client._id} value={client.nom} />
          ))}
      </datalist>
      <Champ libelle={libelleTelephone} aide={aideTelephone}>
        <Saisie
          type="tel"
          placeholder={traduire("6 XX XX XX XX")}
          value={telephone}
          onChange={({ target }) => onChange({ ...valeur, telephone: target.value })}
        />
      </Champ>
      {livraison && (
        <Champ libelle={traduire("Adresse de livraison")} className="sm:col-span-2">
          <Saisie
            placeholder={traduire("Quartier, repère…")}
            value={adresse}
            onChange={({ target }) => onChange({ ...valeur, adresse: target.value })}
          />
        </Champ>
      )}
    </>
  );
}
