import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { comparerFrancais } from "@/core/data/documents/ordres";
import type { ArriveeInvite, Invite } from "@/core/data/documents/reservations";
import { indexer, memoriser, sommeDe } from "@/core/data/listes";
import { cleNom, comparerTextes, couper, replierAccents } from "@/core/settings/textes";

const NOM_ENTREES = /entree|entrada|\bentry\b|\bentries\b/;

/** Tickets on sale at the door, cheapest first. */
export const produitsEntree = memoriser(
  (produits: readonly Produit[], categories: readonly Categorie[]): readonly Produit[] => {
    const entrees = new Set(
      categories.filter(({ nom }) => NOM_ENTREES.test(replierAccents(nom))).map(({ _id }) => _id),
    );
    return produits
      .filter(({ actif, categorieId }) => actif && entrees.has(categorieId))
      .sort((a, b) => a.prix - b.prix);
  },
);

/** People let in by tickets of paid orders since an instant. */
export const entreesVendues = (
  { lignes, annulations, clotures }: Pick<Collections, "lignes" | "annulations" | "clotures">,
  billets: ReadonlySet<string>,
  depuis: string,
): number => {
  const annulees = indexer(annulations, "ligneId");
  const soldees = indexer(clotures, "commandeId");
  return sommeDe(
    lignes.filter(
      ({ _id, produitId, creeLe, commandeId }) =>
        creeLe >= depuis && billets.has(produitId) && !annulees.has(_id) && soldees.has(commandeId),
    ),
    ({ qte }) => qte,
  );
};

/** People on a guest list, some of whom may be in. */
export interface InviteDuJour extends Invite {
  arrives: number;
  /** The first of them. */
  arriveLe?: string;
  /** More came in than were invited: two doors out of touch let in the same people. */
  enTrop: boolean;
}

export const invitesDuJour = memoriser(
  (invites: readonly Invite[], arrivees: readonly ArriveeInvite[], jour: string): readonly InviteDuJour[] => {
    const parInvite = indexer(arrivees, "inviteId");
    return invites
      .filter((invite) => invite.jour === jour)
      .map((invite): InviteDuJour => {
        const siennes = parInvite.get(invite._id) ?? [];
        const entres = sommeDe(siennes, ({ nombre }) => nombre);
        const arriveLe = siennes.map(({ creeLe }) => creeLe).sort()[0];
        return {
          ...invite,
          arrives: Math.min(entres, invite.nombre),
          ...(arriveLe && { arriveLe }),
          enTrop: entres > invite.nombre,
        };
      })
      .sort((a, b) => comparerTextes(cleNom(a.liste), cleNom(b.liste)) || comparerFrancais(a.nom, b.nom));
  },
);

export type InviteLu = Pick<Invite, "nom" | "nombre">;

const NOM_MAX = 80;

/** A pasted list: one guest a line, or between ";"; "Awa +2" comes with two others. */
export const lireListeInvites = (texte: string): InviteLu[] =>
  texte
    .split(/[\n\r;]+/)
    .map((morceau) => morceau.trim())
    .filter(Boolean)
    .map((morceau) => {
      const [, nom = morceau, autres = 0] = /^(.*?)\s*\+\s*(\d{1,2})$/.exec(morceau) ?? [];
      return { nom: couper(nom.trim(), NOM_MAX), nombre: 1 + Number(autres) };
    })
    .filter(({ nom }) => nom);

/** A list that is pasted again, also on another device, adds nobody twice. */
export const idInvite = (jour: string, liste: string, nom: string): `invite:${string}` =>
  `invite:${jour}:${cleNom(liste)}:${cleNom(nom)}`;
