import { cleId } from "@/core/data/documents/commun";
import { maintenantServeur } from "@/core/device/horloge";
import { type Base, baseOperations } from "../bases";
import type { DocumentBase } from "../documents/commun";
import type { FenetreConservation, Selecteur } from "../documents/gardes";
import { donneesLocales } from "../donneesLocales";
import { charger } from "../magasin";
import {
  type Derniers,
  debutComptes,
  debutMoisPrecedent,
  derniersCherches,
  derniersPar,
  type Suite,
  suitesDesLiens,
} from "./liensConserves";
import { idsDistants, parLots, rapatrier } from "./rapatrier";
import { repliquer } from "./repliquer";
import { selecteurEtapesSejour, selecteursGardes, selecteursParListe } from "./selecteurReplication";

/**
 * What stays whatever the window, and what the window is computed from. The dates move with the month only: with every
 * new selector the remote's whole feed is read again.
 */
export function selecteurPremierTirage(
  maintenant: number,
  comptes: string | undefined,
): { $or: Selecteur[] } {
  const mois = debutMoisPrecedent(maintenant);
  return {
    $or: [
      ...selecteursGardes({ mois, comptes }),
      { type: "fusion" },
      selecteurEtapesSejour(Date.parse(mois)),
    ],
  };
}

export async function premierTirage(distante: Base): Promise<void> {
  const selector = selecteurPremierTirage(
    maintenantServeur(),
    debutComptes(donneesLocales.getState().parametres),
  );
  await repliquer(distante, baseOperations, { selector, batch_size: 500 });
}

/** Orders older than the window that the remote knows and that nobody closed. */
async function commandesOuvertesDistantes(distante: Base, historique: string): Promise<string[]> {
  const closes = new Set<string>();
  const ouvertes = new Set<string>();
  const selecteur = { type: { $in: ["commande", "cloture"] }, creeLe: { $lt: historique } };
  for await (const ids of idsDistants(distante, selecteur))
    for (const id of ids) {
      const commande = id.startsWith("cloture:") ? cleId(id) : undefined;
      if (!commande) {
        if (!closes.delete(id)) ouvertes.add(id);
      } else if (!ouvertes.delete(commande)) closes.add(commande);
    }
  return [...ouvertes];
}

/**
 * For a device that starts, or that keeps more than before: everything older than the window that goes with what it
 * keeps. Later such documents are already there when they leave the window.
 */
export async function tirerLiens(distante: Base, fenetre: FenetreConservation): Promise<void> {
  const ouvertes = await commandesOuvertesDistantes(distante, fenetre.historique);
  ouvertes.push(...(fenetre.misesDeCote?.ouvertes ?? []));
  const dues = { type: "commande_client", heure: { $gte: fenetre.historique } };
  await tirer(distante, [...selecteursParListe(fenetre), dues]);
  await charger();
  const donnees = donneesLocales.getState();
  for (const { commandeId, heure = "" } of donnees.commandesClients)
    if (heure >= fenetre.historique) ouvertes.push(commandeId);

  const suites: readonly Suite[] = [
    { champ: "commandeId", concernes: ouvertes },
    { champ: "_id", concernes: ouvertes },
    ...suitesDesLiens(donnees, fenetre),
  ];
  for (const { types, champ, concernes } of suites)
    for (const lot of parLots(concernes, IDS_PAR_DEMANDE))
      await tirer(distante, [{ ...(types && { type: { $in: types } }), [champ]: { $in: lot } }]);
  for (const derniers of derniersCherches(donnees))
    for (const cles of parLots(derniers.cles, IDS_PAR_DEMANDE))
      await tirerDerniers(distante, { ...derniers, cles }, fenetre);
}

const IDS_PAR_DEMANDE = 1_000;
const PAGE_DERNIERS = 200;

/** Reads from the newest change back: whoever is found isn't asked for any more. */
async function tirerDerniers(
  distante: Base,
  { type, champ, cleDe, cles }: Derniers,
  { historique }: FenetreConservation,
): Promise<void> {
  const restants = new Set(cles);
  const ids: string[] = [];
  let fini = false;
  while (restants.size && !fini) {
    const { results } = await distante.changes<DocumentBase>({
      descending: true,
      include_docs: true,
      limit: PAGE_DERNIERS,
      selector: { type, creeLe: { $lt: historique }, [champ]: { $in: [...restants] } },
    });
    const trouves = derniersPar(
      results.flatMap(({ doc }) => doc ?? []),
      cleDe,
    );
    fini = results.length < PAGE_DERNIERS || !trouves.size;
    for (const [cle, { _id }] of trouves) {
      restants.delete(cle);
      ids.push(_id);
    }
  }
  await rapatrier(baseOperations, distante, ids);
}

async function tirer(distante: Base, alternatives: Selecteur[]): Promise<void> {
  if (!alternatives.length) return;
  await repliquer(distante, baseOperations, {
    selector: { $or: alternatives },
    checkpoint: false,
    batch_size: 500,
  });
}
