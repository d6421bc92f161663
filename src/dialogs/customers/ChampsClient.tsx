import { useId } from "react";
import { useStore } from "zustand";
import type { ClientEmporter } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { nomsIdentiques } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import { ChampDe } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useValeurs } from "@/ui/forms/useFormulaire";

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
export const verifierClient = ({ nom, telephone, adresse }: SaisieClient, livraison: boolean) => ({
  nom: !nom.trim() && traduire("Indiquez le nom du client."),
  telephone: livraison && !telephone.trim() && traduire("Indiquez le téléphone du client."),
  adresse: livraison && !adresse.trim() && traduire("Indiquez l’adresse de livraison."),
});

const MAX_PROPOSES = 20;

interface Proprietes {
  de: Formulaire<SaisieClient>;
  livraison: boolean;
  libelleNom?: string;
  libelleTelephone?: string;
  aideTelephone?: string;
}

/** Fields for a grid of two columns. The name of a known client brings their phone, and takes it away again. */
export function ChampsClient({
  de,
  livraison,
  libelleNom = traduire("Nom du client"),
  libelleTelephone = traduire("Téléphone"),
  aideTelephone,
}: Proprietes) {
  const nom = useValeurs(de, (saisie) => saisie.nom);
  const idNoms = useId();
  const clients = [...useStore(donneesLocales, comptesClients).values()].flatMap(({ client }) =>
    client.actif ? client : [],
  );
  const telephoneDe = (cherche: string) =>
    clients.find((client) => nomsIdentiques(client.nom, cherche))?.telephone ?? "";

  const saisirNom = (texte: string) => {
    const { telephone } = de.etat.getState().valeurs;
    de.changer({ nom: texte, telephone: telephone === telephoneDe(nom) ? telephoneDe(texte) : telephone });
  };
  return (
    <>
      <ChampDe de={de} nom="nom" libelle={libelleNom}>
        {({ valeur }) => <SaisieTexte autoFocus list={idNoms} valeur={valeur} onChange={saisirNom} />}
      </ChampDe>
      <datalist id={idNoms}>
        {clients
          .filter((client) => clientCorrespond(client, nom))
          .slice(0, MAX_PROPOSES)
          .map((client) => (
            <option key={client._id} value={client.nom} />
          ))}
      </datalist>
      <ChampDe de={de} nom="telephone" libelle={libelleTelephone} aide={aideTelephone}>
        {(champ) => <SaisieTexte {...champ} type="tel" placeholder={traduire("6 XX XX XX XX")} />}
      </ChampDe>
      {livraison && (
        <ChampDe de={de} nom="adresse" libelle={traduire("Adresse de livraison")} className="sm:col-span-2">
          {(champ) => <SaisieTexte {...champ} placeholder={traduire("Quartier, repère…")} />}
        </ChampDe>
      )}
    </>
  );
}
