/*
 * Chooses the clients that a campaign writes to and fills in the message for each. ciblesCampagne
 * first drops those who can't or mustn't be reached, then each segment orders its own list and
 * keeps one client per phone. The sets of clientsContactes and clientsRelances aren't consulted
 * there: they tell separately who has already been written to. remplirMessage takes the client's
 * name and credit from the chosen target.
 */
import type { EnvoiCampagne, Reglement } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { enMs, type Instant, jourDansFuseau } from "@/core/settings/fuseaux";
import { JOUR_MS } from "@/core/settings/jours";
import { creditPrepaye } from "@/domain/payments/modesPaiement";
import { quandAnniversaire } from "./anniversaires";
import type { ClientDeCompte } from "./comptesClients";
import { anniversairesProches, clientsParNom, type SituationClient } from "./situationsClients";

/**
 * The type below derives from this list, and the records of labels and messages are keyed by it: a
 * segment added here doesn't compile until it has both.
 */
export const SEGMENTS_CAMPAGNE = ["anniversaires", "absents", "meilleurs", "prepayes", "tous"] as const;
export type SegmentCampagne = (typeof SEGMENTS_CAMPAGNE)[number];

export const LIBELLES_SEGMENTS_CAMPAGNE: Readonly<
  Record<SegmentCampagne, { libelle: string; detail: string }>
> = {
  anniversaires: {
    libelle: traduire("Anniversaires à venir"),
    detail: traduire("Dans les 30 prochains jours"),
  },
  absents: { libelle: traduire("Clients absents"), detail: traduire("Pas venus depuis un mois") },
  meilleurs: { libelle: traduire("Meilleurs clients"), detail: traduire("Les 20 qui ont le plus dépensé") },
  prepayes: { libelle: traduire("Cartes prépayées"), detail: traduire("Un solde sur leur carte") },
  tous: { libelle: traduire("Tous les clients"), detail: traduire("Avec un numéro de téléphone") },
};

/**
 * Complete for every segment, because messageCampagne falls back on it where the bar has no
 * wording of its own. The marks in braces must be ones that remplirMessage knows.
 */
const MESSAGES_CAMPAGNE: Readonly<Record<SegmentCampagne, string>> = {
  anniversaires: traduire(
    "Bonjour {prenom} ! Toute l’équipe de {etablissement} vous souhaite un joyeux anniversaire. Passez nous voir cette semaine : une surprise vous attend.",
  ),
  absents: traduire(
    "Bonjour {prenom}, vous nous manquez chez {etablissement} ! Venez découvrir nos nouveautés ce week-end.",
  ),
  meilleurs: traduire(
    "Bonjour {prenom}, merci de votre fidélité ! {etablissement} vous réserve une surprise lors de votre prochaine visite.",
  ),
  prepayes: traduire(
    "Bonjour {prenom}, il vous reste {solde} sur votre carte chez {etablissement}. À très bientôt !",
  ),
  tous: traduire(
    "Bonjour {prenom}, {etablissement} a des nouveautés pour vous. Passez nous voir, ou répondez à ce message.",
  ),
};

/** Where people sit down for a drink. */
const MESSAGES_DE_BAR: Partial<typeof MESSAGES_CAMPAGNE> = {
  anniversaires: traduire(
    "Bonjour {prenom} ! Toute l’équipe de {etablissement} vous souhaite un joyeux anniversaire. Passez nous voir cette semaine : un verre vous est offert.",
  ),
  tous: traduire(
    "Bonjour {prenom}, {etablissement} vous invite à sa soirée spéciale ce samedi. Réservez votre table en répondant à ce message.",
  ),
};

/** What a campaign says until somebody changes it. */
export const messageCampagne = (segment: SegmentCampagne, bar: boolean): string =>
  (bar && MESSAGES_DE_BAR[segment]) || MESSAGES_CAMPAGNE[segment];

/**
 * The labels above spell out these limits in words (30 days, a month, 20 clients), so a change
 * here needs one there.
 */
const JOURS_ANNIVERSAIRES = 30;
const JOURS_SANS_VISITE = 30;
const NOMBRE_MEILLEURS_CLIENTS = 20;
/** Nobody is written to twice in a week. */
const DELAI_RELANCE_MS = 7 * JOUR_MS;
export const MAX_CLIENTS_CAMPAGNE = 2_000;

/**
 * `genre` comes along because the greeting depends on it: a company isn't called by its first
 * word.
 */
export interface CibleCampagne extends Pick<ClientDeCompte, "nom" | "genre" | "telephone"> {
  clientId: string;
  /** The phone as WhatsApp knows it. */
  numero: string;
  /** Why the client is among those written to. */
  raison: string;
  /** Prepaid credit. */
  solde: number;
}

interface Contexte {
  maintenant: Instant;
  fuseau: string;
  /**
   * Words an amount for the reasons shown beside the clients.
   */
  montant: (montant: number) => string;
  /** Clients who have loaded a card. */
  prepayes: ReadonlySet<string>;
  /** A phone as WhatsApp knows it; null for one that it can't reach, which stops nobody. */
  numero: (telephone: string) => string | null;
}

/** Phones on which an active client wants no messages: one for somebody else would reach them too. */
export const numerosRefuses = (
  clients: readonly ClientDeCompte[],
  numero: Contexte["numero"],
): ReadonlySet<string | null> =>
  new Set(
    clients.flatMap(({ actif, sansMessages, telephone }) => (actif && sansMessages ? numero(telephone) : [])),
  );

/** Whom each segment writes to, among the active clients: one of those who share a phone. */
export function ciblesCampagne(
  actifs: readonly SituationClient[],
  { maintenant, fuseau, montant, prepayes, numero }: Contexte,
): Readonly<Record<SegmentCampagne, readonly CibleCampagne[]>> {
  // Keyed by the client object itself, so later lookups need that same object and not a copy. Each
  // phone is converted once here and the result serves the filter, the sharing of phones and the
  // targets.
  const numeros = new Map(actifs.map(({ compte: { client } }) => [client, numero(client.telephone)]));
  // Read from the whole list before anybody is dropped: a refusal must also hold for the others on
  // that phone.
  const refuses = numerosRefuses([...numeros.keys()], numero);
  const clients = actifs.filter(({ compte: { client } }) => {
    // Null for an unreachable phone, which the next line drops before it looks at refusals.
    const sien = numeros.get(client);
    return sien && !client.assureur && !refuses.has(sien);
  });
  // Keeps the first client of each phone, so a list must be in its final order before it comes
  // here.
  const unParNumero = <C extends Pick<SituationClient, "compte">>(liste: readonly C[]): C[] => {
    const pris = new Set<unknown>();
    // The size on the left is read before `add` runs, so the test holds only when the set has
    // grown: 0 < 1 for a new number, then 1 < 1 for the same one again.
    return liste.filter(({ compte: { client } }) => pris.size < pris.add(numeros.get(client)).size);
  };
  const cible = (compte: SituationClient["compte"], raison = ""): CibleCampagne => {
    const { _id: clientId, nom, genre, telephone } = compte.client;
    const solde = creditPrepaye(compte);
    return { clientId, nom, genre, telephone, numero: numeros.get(compte.client) ?? "", raison, solde };
  };
  // A client without a known visit counts as absent for 0 ms and so never enters the absent
  // segment.
  const absence = ({ visite }: SituationClient) => (visite ? enMs(maintenant) - enMs(visite) : 0);
  const depense = ({ activite }: SituationClient) => activite?.depense ?? 0;
  const credit = ({ compte }: SituationClient) => creditPrepaye(compte);
  // Birthdays go by the calendar day of the time zone: at 23:30 UTC it is already tomorrow in
  // Douala.
  const aujourdhui = jourDansFuseau(maintenant, fuseau);
  // Beyond a week quandAnniversaire gives null, and the day count takes its place. The best
  // clients are cut to 20 after shared phones are merged, otherwise a couple would use up two
  // places. The sorts work on the arrays that `filter` made, so the caller's list keeps its order.
  return {
    anniversaires: unParNumero(anniversairesProches(clients, aujourdhui, JOURS_ANNIVERSAIRES)).map(
      ({ compte, dans }) =>
        cible(
          compte,
          quandAnniversaire(compte.client.anniversaire, aujourdhui) ??
            traduire("dans {n} jours", { n: dans }),
        ),
    ),
    absents: unParNumero(
      clients
        .filter((client) => absence(client) > JOURS_SANS_VISITE * JOUR_MS)
        .sort((a, b) => absence(b) - absence(a)),
    ).map((client) =>
      cible(client.compte, traduire("{n} jours sans venir", { n: Math.floor(absence(client) / JOUR_MS) })),
    ),
    meilleurs: unParNumero(
      clients.filter((client) => depense(client) > 0).sort((a, b) => depense(b) - depense(a)),
    )
      .slice(0, NOMBRE_MEILLEURS_CLIENTS)
      .map((client) =>
        cible(client.compte, traduire("{montant} dépensés", { montant: montant(depense(client)) })),
      ),
    prepayes: unParNumero(
      clients
        .filter(
          (client) =>
            credit(client) > 0 && (client.compte.client.carte || prepayes.has(client.compte.client._id)),
        )
        .sort((a, b) => credit(b) - credit(a)),
    ).map((client) =>
      cible(client.compte, traduire("solde {montant}", { montant: montant(credit(client)) })),
    ),
    tous: unParNumero(clientsParNom(clients)).map(({ compte }) => cible(compte)),
  };
}

/**
 * In these `flatMap` calls an id is added as it is and an empty array adds nothing, which filters
 * and maps in one pass.
 */
export const clientsPrepayes = (reglements: readonly Reglement[]): ReadonlySet<string> =>
  new Set(reglements.flatMap(({ nature, clientId }) => (nature === "prepaiement" ? clientId : [])));

export const clientsContactes = (campagneId: string, envois: readonly EnvoiCampagne[]): ReadonlySet<string> =>
  new Set(envois.flatMap((envoi) => (envoi.campagneId === campagneId ? envoi.clientId : [])));

/**
 * Clients who were written to less than a week before an instant, by their id and by their phone: the same person may
 * have another record.
 */
export function clientsRelances(
  envois: readonly EnvoiCampagne[],
  maintenant: Instant,
  numero: (clientId: string) => string | null,
): ReadonlySet<string> {
  // ISO instants in UTC sort as text in the order of time, so they can be compared without
  // parsing. The comparison is strict: a message sent exactly seven days ago no longer counts.
  const depuis = new Date(enMs(maintenant) - DELAI_RELANCE_MS).toISOString();
  const ids = new Set(envois.flatMap(({ creeLe, clientId }) => (creeLe > depuis ? clientId : [])));
  // Without a phone the id is given twice, and the set keeps it once.
  return new Set([...ids].flatMap((id) => [id, numero(id) ?? id]));
}

/**
 * Compared in lower case and with their dot: "M." is a title here, "M" is not.
 */
const TITRES = new Set([
  "papa",
  "maman",
  "mama",
  "tonton",
  "tata",
  "m.",
  "mme",
  "mlle",
  "dr",
  "me",
  "famille",
]);

type Personne = Pick<ClientDeCompte, "nom" | "genre">;

/** How one greets a client: "Awa", "Mme Ngo", a company by its whole name. */
function prenomClient({ nom, genre }: Personne): string {
  if (genre === "entreprise") return nom.trim();
  // "Awa Ndiaye" gives "Awa" and "Mme Ngo Marie" gives "Mme Ngo"; a title alone stays as it is,
  // since the slice takes what there is.
  const mots = nom.trim().split(/\s+/);
  return mots.slice(0, TITRES.has(mots[0]?.toLowerCase() ?? "") ? 2 : 1).join(" ");
}

/** Fills the marks of a message for one client; any other text in braces stays. */
export function remplirMessage(
  message: string,
  { nom, genre, solde, etablissement }: Personne & { solde: number; etablissement: string },
  montant: (montant: number) => string,
): string {
  // In a plain object, a mark such as {constructor} would find an inherited property; a Map knows
  // only these four.
  const valeurs = new Map([
    ["prenom", prenomClient({ nom, genre })],
    ["nom", nom.trim()],
    ["solde", montant(solde)],
    ["etablissement", etablissement],
  ]);
  // A function gives the replacement, so "$&" or "$1" in a name isn't read as a pattern. The text
  // is gone through once: braces inside a value are not filled in turn.
  return message.replace(/\{(\w+)\}/g, (repere, cle: string) => valeurs.get(cle) ?? repere);
}
