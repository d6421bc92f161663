import type { EtapeTravail, Travail } from "@/core/data/documents/atelier";
import type { Collections } from "@/core/data/documents/collections";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { attendreLignes, relireDonnees } from "@/core/data/donneesLocales";
import { entree } from "@/core/data/ecrireDocument";
import { indexer } from "@/core/data/listes";
import { type ChampsDossier, idCommandeDossier } from "@/domain/bookings/dossiers";
import type { EtatTravail, StatutTravail } from "@/domain/workshop/travaux";
import { alignerVente, decider, ficheDossier, modifDossier } from "../bookings/dossiers";
import type { Champs } from "../fiches";

type IdTravail = IdDe<"travail">;
export type ChampsTravail = ChampsDossier<"travail">;

export const entreeTravail = (
  { numero, objet, client }: Pick<Travail, "numero" | "objet" | "client">,
  parId: IdPersonne,
) => entree(parId, "travail.creation", `${numero} · ${objet} · ${client.nom}`);

export async function creerTravail(champs: Champs<Travail>, parId: IdPersonne, id: IdTravail): Promise<void> {
  await decider(id, [ficheDossier(id, champs, parId)], entreeTravail(champs, parId));
}

/** `avant`: what the person had before their eyes; `valideParId`: who approved a lower price. */
export async function modifierTravail(
  id: string,
  { avant, apres }: { avant: ChampsTravail; apres: ChampsTravail },
  parId: IdPersonne,
  valideParId?: IdPersonne,
): Promise<void> {
  await decider(
    id as IdTravail,
    modifDossier(id as IdTravail, { avant, apres }, parId, valideParId),
    entree(parId, "travail.modification", apres.objet),
  );
}

type EtapeNotee = Exclude<StatutTravail, "recu"> | "rappel" | "vente";

const preparerEtape = (
  {
    travailId,
    etape,
    cle,
    commandeId,
  }: { travailId: string; etape: EtapeNotee; cle: string; commandeId?: string },
  parId: IdPersonne,
): ADocument<EtapeTravail> => ({
  _id: `travail_etape:${travailId}:${cle}`,
  type: "travail_etape",
  travailId,
  etape,
  parId,
  ...(commandeId && { commandeId }),
});

/** A job may be in one state several times: how often something was said of it tells one from the next. */
export const cleEtape = ({ travailEtapes }: Collections, travailId: string): number =>
  indexer(travailEtapes, "travailId").get(travailId)?.length ?? 0;

export async function etapeTravail(
  travailId: string,
  etape: Exclude<EtapeNotee, "vente">,
  parId: IdPersonne,
  cle: string,
): Promise<void> {
  await decider(
    travailId as IdTravail,
    [preparerEtape({ travailId, etape, cle }, parId)],
    entree(parId, `travail.${etape}`, travailId),
  );
}

/** The order on which a job is paid, with its lines as they stand; opened at its first payment. */
export async function ouvrirVenteTravail(
  { _id, commandeId, lignes }: EtatTravail,
  parId: IdPersonne,
): Promise<string> {
  const ouverte = commandeId ?? idCommandeDossier(_id as IdTravail);
  if (commandeId) await alignerVente(commandeId);
  else
    await decider(_id as IdTravail, [
      preparerEtape({ travailId: _id, etape: "vente", cle: "vente", commandeId: ouverte }, parId),
    ]);
  void relireDonnees();
  await attendreLignes(ouverte, lignes.length);
  return ouverte;
}

/** The object goes back as it came, and owes nothing. */
export async function rendreSansTravail(travail: EtatTravail, parId: IdPersonne): Promise<void> {
  const id = travail._id as IdTravail;
  const sansLignes = { ...travail, lignes: [], express: undefined };
  await decider(
    id,
    [
      ...modifDossier(id, { avant: travail, apres: sansLignes }, parId),
      preparerEtape({ travailId: id, etape: "retire", cle: "retire" }, parId),
    ],
    entree(parId, "travail.retire", id),
  );
}
