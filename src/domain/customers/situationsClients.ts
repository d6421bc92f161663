import { comparerFrancais } from "@/core/data/documents/ordres";
import { memoriser, sommeDe } from "@/core/data/listes";
import { enMs, type Instant, jourDansFuseau } from "@/core/settings/fuseaux";
import { JOUR_MS, moisDe } from "@/core/settings/jours";
import type { CompteFidelite } from "@/domain/offers/fidelite";
import type { ActiviteClient } from "./activiteClients";
import { joursAvantAnniversaire } from "./anniversaires";
import type { CompteClient, ComptesClients } from "./comptesClients";

/** Everything that a list of clients says of one of them. */
export interface SituationClient {
  compte: CompteClient;
  /** Place by name among all clients. */
  rang: number;
  activite?: ActiviteClient;
  /** Latest sale or operation on the account. */
  visite?: string;
  points: number;
  fidele: boolean;
}

export type ActivitesClients = ReadonlyMap<string, ActiviteClient>;
type ComptesFidelite = ReadonlyMap<string, Readonly<CompteFidelite>>;

const parNom = memoriser((comptes: ComptesClients): readonly CompteClient[] =>
  [...comptes.values()].sort((a, b) => comparerFrancais(a.client.nom, b.client.nom)),
);

/** The latest of some instants; the tickets of a client may have left the device before their points and account. */
export const derniereVisite = (...instants: (string | undefined)[]): string | undefined =>
  instants.reduce((derniere, instant) => (instant && instant > (derniere ?? "") ? instant : derniere));

export type GroupeClients = "tous" | "doivent" | "fideles" | "entreprises" | "archives";

/** The clients by name, in the groups that one looks for. */
export const groupesClients = memoriser(
  (comptes: ComptesClients, activites: ActivitesClients, fidelites: ComptesFidelite) => {
    const groupes: Record<GroupeClients, SituationClient[]> = {
      tous: [],
      doivent: [],
      fideles: [],
      entreprises: [],
      archives: [],
    };
    for (const [rang, compte] of parNom(comptes).entries()) {
      const { client, du } = compte;
      const activite = activites.get(client._id);
      const fidelite = fidelites.get(client._id);
      const situation: SituationClient = {
        compte,
        rang,
        activite,
        visite: derniereVisite(activite?.derniere, compte.derniere, fidelite?.dernier),
        points: fidelite?.solde ?? 0,
        fidele: !!fidelite?.achats,
      };
      if (!client.actif) {
        groupes.archives.push(situation);
        continue;
      }
      groupes.tous.push(situation);
      if (du > 0) groupes.doivent.push(situation);
      if (situation.fidele) groupes.fideles.push(situation);
      if (client.genre === "entreprise") groupes.entreprises.push(situation);
    }
    return groupes as Readonly<Record<GroupeClients, readonly SituationClient[]>>;
  },
);

/** A limit of 0 grants no credit: whatever is owed is over it. */
export const depassement = ({ du, client }: CompteClient): number =>
  Math.max(0, du - client.plafond) * +(du > 0);

const PERIODE_VISITES = 30 * JOUR_MS;

/** Figures above the list, at an instant. */
export function chiffresClients(
  { tous, doivent }: Pick<Record<GroupeClients, readonly SituationClient[]>, "tous" | "doivent">,
  maintenant: Instant,
  fuseau: string,
) {
  const mois = moisDe(jourDansFuseau(maintenant, fuseau));
  const depuis = new Date(enMs(maintenant) - PERIODE_VISITES).toISOString();
  const venus = tous.filter(({ visite }) => visite && visite >= depuis);
  const depasses = doivent.filter(({ compte }) => depassement(compte) > 0);
  return {
    nouveaux: tous.filter(({ compte }) => moisDe(jourDansFuseau(compte.client.creeLe, fuseau)) === mois)
      .length,
    ardoises: sommeDe(doivent, ({ compte }) => compte.du),
    depasses: depasses.length,
    exces: sommeDe(depasses, ({ compte }) => depassement(compte)),
    venus: venus.length,
    achats: sommeDe(venus, ({ activite }) =>
      sommeDe(activite?.tickets ?? [], ({ creeLe, net }) => (creeLe >= depuis ? net : 0)),
    ),
  };
}

/** Clients whose birthday is at most so many days away, the nearest first. */
export const anniversairesProches = (
  clients: readonly SituationClient[],
  aujourdhui: string,
  jours: number,
): { compte: CompteClient; dans: number }[] =>
  clients
    .flatMap(({ compte }) => {
      const { anniversaire } = compte.client;
      return anniversaire ? { compte, dans: joursAvantAnniversaire(anniversaire, aujourdhui) } : [];
    })
    .filter(({ dans }) => dans <= jours)
    .sort((a, b) => a.dans - b.dans);
