/*
 * Provides the form fields that say who an order is for, with the check and the conversion that go
 * with them. verifierClient and clientSaisi take the same livraison flag, so the address that the
 * first requires is the one that the second keeps. ChampsContact reads the client accounts from
 * the local store, and repertoire turns them into suggestions and a lookup of phones by name.
 */
import { useStore } from "zustand";
import type { ClientEmporter } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterTelephone } from "@/core/settings/telephones";
import { sansAccents } from "@/core/settings/textes";
import { type ComptesClients, comptesClients } from "@/domain/customers/comptesClients";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";

/** Who an order is for, as it is typed. */
export type SaisieClient = Required<ClientEmporter>;

/**
 * Every value is trimmed. A blank phone leaves its key out altogether, and an address typed before
 * the order stopped being a delivery is dropped.
 */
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

/** Active clients by name, with the phone that their name brings. */
export const repertoire = memoriser((comptes: ComptesClients) => {
  // An inactive client yields an empty array, which flatMap drops. When two active clients have
  // the same name once accents are removed, the Map of phones keeps the last one.
  const actifs = [...comptes.values()].flatMap(({ client }) => (client.actif ? client : []));
  return {
    propositions: actifs.map(({ _id, nom, telephone }) => ({
      id: _id,
      libelle: nom,
      detail: formaterTelephone(telephone),
    })),
    telephones: new Map(actifs.map(({ nom, telephone }) => [sansAccents(nom), telephone])),
  };
});

interface ProprietesContact {
  /**
   * Asks for these two fields only, so the larger form of ChampsClient fits as well.
   */
  de: Formulaire<Pick<SaisieClient, "nom" | "telephone">>;
  libelleNom?: string;
  libelleTelephone?: string;
  aideTelephone?: string;
  autoFocus?: boolean;
}

/** Two fields. The name of a known client brings their phone, and takes it away again. */
export function ChampsContact({
  de,
  libelleNom = traduire("Nom du client"),
  libelleTelephone = traduire("Téléphone"),
  aideTelephone,
  autoFocus = true,
}: ProprietesContact) {
  const { propositions, telephones } = repertoire(useStore(donneesLocales, comptesClients));
  // Looks the name up in the same form as the keys of the Map. An unknown name gives an empty
  // phone, which the comparison in saisirNom relies on.
  const telephoneDe = (nom: string) => telephones.get(sansAccents(nom)) ?? "";

  // The phone follows the name only while it is still the one that the previous name brought. If
  // Awa is known, typing her name fills in her phone, and going on to an unknown name empties it.
  // A number typed by hand differs from the one looked up, so it stays.
  const saisirNom = (texte: string) => {
    // The name before this keystroke is needed for the comparison, so both values are read before
    // changer replaces them.
    const { nom, telephone } = de.etat.getState().valeurs;
    de.changer({ nom: texte, telephone: telephone === telephoneDe(nom) ? telephoneDe(texte) : telephone });
  };
  return (
    <>
      <ChampDe de={de} nom="nom" libelle={libelleNom}>
        {({ valeur }) => (
          <SaisieProposee
            autoFocus={autoFocus}
            maxLength={80}
            propositions={propositions}
            valeur={valeur}
            onChange={saisirNom}
          />
        )}
      </ChampDe>
      <ChampDe de={de} nom="telephone" libelle={libelleTelephone} aide={aideTelephone}>
        {(champ) => <SaisieTelephone {...champ} />}
      </ChampDe>
    </>
  );
}

interface Proprietes extends ProprietesContact {
  /**
   * Narrowed to the whole form, because the address field needs it too.
   */
  de: Formulaire<SaisieClient>;
  livraison: boolean;
}

/** Fields for a grid of two columns. */
export const ChampsClient = ({ livraison, ...contact }: Proprietes) => (
  <>
    <ChampsContact {...contact} />
    {livraison && (
      <ChampDe
        de={contact.de}
        nom="adresse"
        libelle={traduire("Adresse de livraison")}
        className="sm:col-span-2"
      >
        {(champ) => <SaisieTexte {...champ} placeholder={traduire("Quartier, repère…")} />}
      </ChampDe>
    )}
  </>
);
