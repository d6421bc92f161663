import type { Jour } from "@/core/data/documents/formes";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { memoriser, sommeDe } from "@/core/data/listes";
import { enMs, heureLocaleVersIso, type Instant, jourDansFuseau } from "@/core/settings/fuseaux";
import { JOUR_MS, moisDe } from "@/core/settings/jours";
import type { CompteFidelite } from "@/domain/offers/fidelite";
import type { ActiviteClient } from "./activiteClients";
import { joursAvantAnniversaire } from "./anniversaires";
import { type CompteClient, type ComptesClients, depassePlafond } from "./comptesClients";

/** Everything that a list of clients says of one of them. */
export interface SituationClient {
  compte: CompteClient;
  activite?: ActiviteClient;
  /** Latest sale or operation on the account. */
  visite?: string;
  points: number;
  fidele: boolean;
}

export type ActivitesClients = ReadonlyMap<string, ActiviteClient>;
type ComptesFidelite = ReadonlyMap<string, Readonly<CompteFidelite>>;

/** As a list shows clients whom nothing else tells apart. Made when it is asked for: a long list opens without it. */
export const clientsParNom = memoriser((clients: readonly SituationClient[]): readonly SituationClient[] =>
  [...clients].sort((a, b) => comparerFrancais(a.compte.client.nom, b.compte.client.nom)),
);

/** The latest of some instants; the tickets of a client may have left the device before their points and account. */
export const derniereVisite = (...instants: (string | undefined)[]): string | undefined =>
  instants.reduce((derniere, instant) => (instant && instant > (derniere ?? "") ? instant : derniere));

export type GroupeClients = "tous" | "doivent" | "fideles" | "entreprises" | "archives";

/** The clients in the groups that one looks for. */
export const groupesClients = memoriser(
  (comptes: ComptesClients, activites: ActivitesClients, fidelites: ComptesFidelite) => {
    const groupes: Record<GroupeClients, SituationClient[]> = {
      tous: [],
      doivent: [],
      fideles: [],
      entreprises: [],
      archives: [],
    };
    for (const compte of comptes.values()) {
      const { client, du } = compte;
      const activite = activites.get(client._id);
      const fidelite = fidelites.get(client._id);
      const situation: SituationClient = {
        compte,
        activite,
        visite: derniereVisite(activite?.derniere, compte.derniere, fidelite?.dernier),
        points: fidelite?.solde ?? 0,
        fidele: !!fidelite?.achats,
      };
      // Whoever is archived still has to pay.
      if (du > 0) groupes.doivent.push(situation);
      if (!client.actif) {
        groupes.archives.push(situation);
        continue;
      }
      groupes.tous.push(situation);
      if (situation.fidele) groupes.fideles.push(situation);
      if (client.genre === "entreprise") groupes.entreprises.push(situation);
    }
    return groupes as Readonly<Record<GroupeClients, readonly SituationClient[]>>;
  },
);

/** A limit of 0 grants no credit: whatever is owed is over it. */
export const depassement = (compte: CompteClient): number =>
  compte.du > 0 && depassePlafond(compte, 0) ? compte.du - compte.client.plafond : 0;

const PERIODE_VISITES = 30 * JOUR_MS;

/** Figures above the list, at an instant. `repris`: what was taken back of the sale of each ticket. */
export function chiffresClients(
  { tous, doivent }: Pick<Record<GroupeClients, readonly SituationClient[]>, "tous" | "doivent">,
  maintenant: Instant,
  fuseau: string,
  repris: ReadonlyMap<string, number>,
) {
  const debutMois = heureLocaleVersIso(`${moisDe(jourDansFuseau(maintenant, fuseau))}-01`, "00:00", fuseau);
  const depuis = new Date(enMs(maintenant) - PERIODE_VISITES).toISOString();
  const venus = tous.filter(({ visite }) => visite && visite >= depuis);
  const depasses = doivent.filter(({ compte }) => depassement(compte) > 0);
  return {
    nouveaux: tous.filter(({ compte }) => compte.client.creeLe >= debutMois).length,
    ardoises: sommeDe(doivent, ({ compte }) => compte.du),
    depasses: depasses.length,
    exces: sommeDe(depasses, ({ compte }) => depassement(compte)),
    venus: venus.length,
    achats: sommeDe(venus, ({ activite }) =>
      sommeDe(activite?.tickets ?? [], (ticket) =>
        ticket.creeLe >= depuis ? ticket.net - (repris.get(ticket._id) ?? 0) : 0,
      ),
    ),
  };
}

/** Clients whose birthday is at most so many days away, the nearest first. */
export function anniversairesProches(
  clients: readonly SituationClient[],
  aujourdhui: Jour,
  jours: number,
): { compte: CompteClient; dans: number }[] {
  const attentes = new Map<string, number>();
  return clients
    .flatMap(({ compte }) => {
      const { anniversaire } = compte.client;
      if (!anniversaire) return [];
      const dans = attentes.get(anniversaire) ?? joursAvantAnniversaire(anniversaire, aujourdhui);
      attentes.set(anniversaire, dans);
      return dans <= jours ? { compte, dans } : [];
    })
    .sort((a, b) => a.dans - b.dans);
}
