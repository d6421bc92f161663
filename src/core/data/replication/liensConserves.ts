import { JOUR_MS } from "@/core/settings/jours";
import type { Collections } from "../documents/collections";
import type { Ligne } from "../documents/ventes";
import { indexer } from "../listes";
import { dansFenetre, debutJourUtc, type FenetreConservation } from "./fenetreConservation";

/** Payments that reach a bank or Mobile Money account. */
export const MODES_COMPTES: readonly string[] = ["momo", "carte", "virement", "cheque"];
const STATUTS = ["preparation", "prete", "servie"];
const ETAPES_EMPORTER = ["prete", "depart", "remis", "annule"];

/** First day of the previous month; a day early at the turn of the month, wherever the establishment lies. */
export function debutMoisPrecedent(maintenant: number): string {
  const hier = new Date(maintenant - JOUR_MS);
  return new Date(Date.UTC(hier.getUTCFullYear(), hier.getUTCMonth() - 1, 1)).toISOString();
}

/** Instant from which the balances of the bank and Mobile Money accounts are computed, when they have a start. */
export function debutComptes(parametres: Collections["parametres"]): string | undefined {
  const soldes = Object.values(parametres[0]?.tresorerie?.soldes ?? {});
  const [premier] = soldes.flatMap((solde) => solde?.le ?? []).sort();
  return premier && debutJourUtc(Date.parse(premier) - JOUR_MS);
}

/** Orders older than the window that still wait for their payment. */
export function commandesEnSouffrance(donnees: Collections, historique: string): string[] {
  const { commandes, lignes, annulations, clotures } = donnees;
  const closes = indexer(clotures, "commandeId");
  const annulees = indexer(annulations, "ligneId");
  const parCommande = indexer(lignes, "commandeId");
  return commandes
    .filter(({ _id, creeLe }) => creeLe < historique && !closes.has(_id))
    .filter(({ _id }) => parCommande.get(_id)?.some((ligne) => !annulees.has(ligne._id)))
    .map(({ _id }) => _id);
}

/** Tills opened before the window and still open in it: the money expected in them follows from all that they took. */
export function caissesACompter({ sessions, fermetures }: Collections, historique: string): string[] {
  const fermees = new Set(
    fermetures.filter(({ creeLe }) => creeLe < historique).map(({ sessionId }) => sessionId),
  );
  return sessions.filter(({ _id, creeLe }) => creeLe < historique && !fermees.has(_id)).map(({ _id }) => _id);
}

interface Suite {
  _id: string;
  depart?: string;
}

/** Bookings kept, with every change and step of theirs. */
function reservationsGardees(
  donnees: Collections,
  fenetre: FenetreConservation,
  maintenant: number,
): string[] {
  const mois = debutMoisPrecedent(maintenant);
  const suivre = <P extends Suite, S extends Suite>(
    premiers: readonly P[],
    suites: readonly S[],
    base: (suite: S) => string,
  ) => {
    const duMois = ({ depart }: Suite) => !!depart && depart >= mois;
    const gardees = new Set<string>([
      ...premiers.filter((p) => dansFenetre(p, fenetre) || duMois(p)).map(({ _id }) => _id),
      ...suites.filter(duMois).map(base),
    ]);
    return [...gardees, ...suites.filter((suite) => gardees.has(base(suite))).map(({ _id }) => _id)];
  };
  return [
    ...suivre(donnees.rdvs, [...donnees.rdvModifs, ...donnees.rdvEtapes], (s) => s.rdvId),
    ...suivre(
      donnees.reservations,
      [...donnees.reservationModifs, ...donnees.reservationEtapes],
      (s) => s.reservationId,
    ),
    ...suivre(donnees.sejours, [...donnees.sejourModifs, ...donnees.sejourEtapes], (s) => s.sejourId),
  ];
}

/**
 * Ids of documents older than the window that must stay all the same, because a document kept, an unpaid order or
 * an account can't be read without them. Those that can be named without having them may be missing on the device.
 */
export function liensConserves(
  donnees: Collections,
  fenetre: FenetreConservation,
  maintenant: number,
): Set<string> {
  const liens = new Set<string>();
  const ajouter = (ids: Iterable<string>) => {
    for (const id of ids) liens.add(id);
  };
  const ancien = ({ creeLe }: { creeLe: string }) => creeLe < fenetre.historique;

  const vendus = donnees.lignes.filter(({ forfait }) => forfait);
  const utilises = donnees.remises.flatMap(({ forfait }) => forfait?.lignes ?? []);
  const lignesForfaits = new Set([
    ...vendus.map(({ _id }) => _id),
    ...utilises.map(({ ligneId }) => ligneId),
  ]);
  ajouter(lignesForfaits);
  ajouter(vendus.filter(ancien).map(({ commandeId }) => `cloture:${commandeId}`));
  ajouter(donnees.annulations.filter(({ ligneId }) => lignesForfaits.has(ligneId)).map(({ _id }) => _id));
  // A package that was given back must not count as sold again.
  const rendus = donnees.retours.filter(({ lignes }) => lignes.some((l) => lignesForfaits.has(l.ligneId)));
  ajouter(rendus.map(({ _id }) => _id));
  const avecLiens = { ...fenetre, liens };
  for (const remise of donnees.remises) {
    if (remise.forfait) liens.add(remise._id);
    if (ancien(remise) && dansFenetre(remise, avecLiens)) liens.add(`cloture:${remise.commandeId}`);
  }

  ajouter(donnees.ordonnances.map(({ _id }) => _id));
  ajouter(
    donnees.mouvementsCaisse
      .filter(({ nature, demandeId }) => nature === "pourboire" || demandeId)
      .map(({ _id }) => _id),
  );
  const caisses = new Set(caissesACompter(donnees, fenetre.historique));
  ajouter(
    [...donnees.paiements, ...donnees.retours, ...donnees.mouvementsCaisse]
      .filter(({ sessionId = "" }) => caisses.has(sessionId))
      .map(({ _id }) => _id),
  );
  ajouter(reservationsGardees(donnees, fenetre, maintenant));

  const ouvertes = new Set(fenetre.misesDeCote?.ouvertes);
  const attendues = donnees.lignes.filter((ligne: Ligne) => ouvertes.has(ligne.commandeId) && ancien(ligne));
  ajouter(attendues.flatMap(({ _id }) => STATUTS.map((statut) => `etat:${_id}:${statut}`)));
  const fiches = fenetre.misesDeCote?.fiches ?? [];
  ajouter(fiches.flatMap((id) => ETAPES_EMPORTER.map((etape) => `suivi_emporter:${id}:${etape}`)));
  const envois = donnees.envoisCaisse.filter((envoi) => ouvertes.has(envoi.commandeId) && ancien(envoi));
  ajouter(envois.map(({ _id }) => `envoi_caisse_fin:${_id}`));

  const comptes = debutComptes(donnees.parametres);
  if (comptes) {
    const bouge = (d: { creeLe: string; mode: string }) =>
      d.creeLe >= comptes && MODES_COMPTES.includes(d.mode);
    ajouter([...donnees.paiements.filter(bouge), ...donnees.retours.filter(bouge)].map(({ _id }) => _id));
    ajouter(
      donnees.mouvementsCaisse
        .filter(({ nature, creeLe }) => nature === "depot" && creeLe >= comptes)
        .map(({ _id }) => _id),
    );
  }
  return liens;
}
