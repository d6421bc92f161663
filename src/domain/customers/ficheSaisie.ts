import type { Client } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { nomsIdentiques } from "@/core/settings/textes";
import { clientParCarte, codeCarteValide, normaliserCarte } from "@/domain/payments/cartesClient";
import { anniversaireValide } from "./anniversaires";
import type { ClientDeCompte, ComptesClients } from "./comptesClients";
import { clientMemeTelephone, emailValide, niuValide, telephoneValide } from "./ficheClient";

/** A client's sheet as the form holds it. What belongs to the other kind of client stays, and isn't written. */
export interface FicheSaisie {
  genre: "particulier" | "entreprise";
  nom: string;
  contact: string;
  niu: string;
  /** MM-DD, of which one half may be missing. */
  anniversaire: string;
  telephone: string;
  email: string;
  adresse: string;
  carte: string;
  messages: boolean;
  plafond: number;
  tarif: "detail" | "demiGros" | "gros";
  assure: boolean;
  /** Percent. */
  taux: string;
  note: string;
  actif: boolean;
}

const TAUX_PROPOSE = 80;

export const ficheSaisie = (client?: ClientDeCompte): FicheSaisie => ({
  genre: client?.genre ?? "particulier",
  nom: client?.nom ?? "",
  contact: client?.contact ?? "",
  niu: client?.niu ?? "",
  anniversaire: client?.anniversaire ?? "",
  telephone: client?.telephone ?? "",
  email: client?.email ?? "",
  adresse: client?.adresse ?? "",
  carte: client?.carte ?? "",
  messages: !client?.sansMessages,
  plafond: client?.plafond ?? 0,
  tarif: client?.tarif ?? "detail",
  assure: !!client?.assureur,
  taux: String(client?.assureur?.taux ?? TAUX_PROPOSE),
  note: client?.note ?? "",
  actif: client?.actif ?? true,
});

const lireEmail = (texte: string) => texte.trim().toLowerCase();
const lireNiu = (texte: string) => texte.replace(/\s/g, "").toUpperCase();

interface Contexte {
  comptes: ComptesClients;
  /** The client that the form is about. */
  clientId: string;
  /** What the country calls its tax identifier. */
  identifiant: string;
}

/** What keeps a sheet from being written, by field. */
export function refusFicheClient(saisie: FicheSaisie, { comptes, clientId, identifiant }: Contexte) {
  const { genre, nom, telephone, email, niu, anniversaire, carte, assure, taux, actif } = saisie;
  const entreprise = genre === "entreprise";
  // A client created on two devices is archived once, with the name and the card of the one that stays.
  const autres = actif ? [...comptes.values()] : [];
  const homonyme = autres.find(
    ({ client }) => client.actif && client._id !== clientId && nomsIdentiques(client.nom, nom),
  )?.client;
  const titulaire = clientParCarte(autres, carte, clientId);
  const pourcentage = Number(taux);
  return {
    nom: nom.trim()
      ? homonyme && traduire("Un client « {nom} » existe déjà.", { nom: homonyme.nom })
      : entreprise
        ? traduire("Indiquez le nom de l'entreprise.")
        : traduire("Indiquez le nom du client."),
    telephone:
      !telephoneValide(telephone) &&
      traduire("Numéro de téléphone invalide (6 à 15 chiffres, indicatif facultatif)."),
    email: !emailValide(lireEmail(email)) && traduire("Adresse e-mail invalide."),
    niu:
      entreprise &&
      !niuValide(lireNiu(niu)) &&
      traduire("{identifiant} invalide : 5 à 20 lettres et chiffres.", { identifiant }),
    anniversaire:
      !entreprise &&
      !!anniversaire &&
      !anniversaireValide(anniversaire) &&
      traduire("Anniversaire : choisissez un jour et un mois qui existent."),
    carte: codeCarteValide(normaliserCarte(carte))
      ? titulaire && traduire("Cette carte est déjà celle de « {nom} ».", { nom: titulaire.nom })
      : traduire("Numéro de carte invalide : 4 à 40 lettres, chiffres ou tirets."),
    taux:
      assure &&
      !(Number.isInteger(pourcentage) && pourcentage >= 1 && pourcentage <= 100) &&
      traduire("Taux de prise en charge : de 1 à 100 %."),
  };
}

/** Two clients may share a phone; more often they are one. */
export function doutesFicheClient(
  { telephone, actif }: Pick<FicheSaisie, "telephone" | "actif">,
  { comptes, clientId }: Pick<Contexte, "comptes" | "clientId">,
) {
  const autre = actif ? clientMemeTelephone(comptes, telephone, clientId) : undefined;
  return {
    telephone:
      autre &&
      traduire(
        "Ce numéro est déjà celui de « {nom} ». Vérifiez qu’il ne s’agit pas du même client, ou enregistrez quand même.",
        { nom: autre.nom },
      ),
  };
}

type Accords = Pick<Client, "plafond" | "tarif" | "assureur">;

/** What only the owner or a manager grants, as the record has it now. No limit holds back the tab of an insurer. */
export const accordsDe = (client?: ClientDeCompte): Accords => ({
  plafond: client?.plafond ?? 0,
  tarif: client?.tarif,
  assureur: client?.assureur,
});

/** The sheet to write. `accords`: in place of those typed, for who may not change them. */
export function ficheDeSaisie(saisie: FicheSaisie, accords?: Accords) {
  const { genre, anniversaire, messages, assure, actif } = saisie;
  const entreprise = genre === "entreprise";
  const { plafond, tarif, assureur } = accords ?? {
    plafond: saisie.plafond,
    tarif: saisie.tarif === "detail" ? undefined : saisie.tarif,
    assureur: assure ? { taux: Number(saisie.taux) } : undefined,
  };
  return {
    nom: saisie.nom.trim(),
    telephone: saisie.telephone,
    note: saisie.note.trim(),
    plafond,
    tarif,
    assureur,
    genre: entreprise ? genre : undefined,
    contact: (entreprise && saisie.contact.trim()) || undefined,
    niu: (entreprise && lireNiu(saisie.niu)) || undefined,
    email: lireEmail(saisie.email) || undefined,
    adresse: saisie.adresse.trim() || undefined,
    anniversaire: (!entreprise && anniversaire) || undefined,
    carte: normaliserCarte(saisie.carte) || undefined,
    sansMessages: messages ? undefined : (true as const),
    actif,
  };
}
