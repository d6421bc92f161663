import type { EtapeTravail, Travail } from "@/core/data/documents/atelier";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import { relireDonnees } from "@/core/data/donneesLocales";
import { entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import type { TexteStocke } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { type ChampsDossier, idCommandeDossier } from "@/domain/bookings/dossiers";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import type { EtatTravail, StatutTravail } from "@/domain/workshop/travaux";
import { alignerVente, ecrireDossier, ficheDossier, modifDossier } from "../bookings/dossiers";
import { recitModification, sansVides } from "../ecriture";
import type { Champs } from "../fiches";

type IdTravail = IdDe<"travail">;
export type ChampsTravail = ChampsDossier<"travail">;

export const entreeTravail = (
  { numero, objet, client }: Pick<Travail, "numero" | "objet" | "client">,
  parId: IdPersonne,
) => entree(parId, "travail.creation", `${numero} · ${objet} · ${client.nom}`);

export async function creerTravail(champs: Champs<Travail>, parId: IdPersonne, id: IdTravail): Promise<void> {
  await ecrireDossier(id, [ficheDossier(id, champs, parId)], entreeTravail(champs, parId));
}

/** `avant`: what the person had before their eyes; `valideParId`: who approved a lower price. */
export async function modifierTravail(
  id: string,
  { avant, apres }: { avant: ChampsTravail; apres: ChampsTravail },
  parId: IdPersonne,
  valideParId?: IdPersonne,
): Promise<void> {
  const totaux = { avant: sommeDe(avant.lignes, montantLigne), apres: sommeDe(apres.lignes, montantLigne) };
  await ecrireDossier(
    id as IdTravail,
    modifDossier(id as IdTravail, { avant, apres }, parId, valideParId),
    entree(parId, "travail.modification", recitModification(apres.objet, totaux)),
  );
}

type EtapeNotee = Exclude<StatutTravail, "recu"> | "rappel" | "vente";

/** What happens to a job once. */
const UNIQUES: ReadonlySet<EtapeNotee> = new Set(["retire", "vente"]);

/** Another step may repeat: how many the person knew of tells one from the next, and a second press from the first. */
const preparerEtape = (
  { _id, nombreEtapes }: Pick<EtatTravail, "_id" | "nombreEtapes">,
  etape: EtapeNotee,
  parId: IdPersonne,
  suites: Pick<EtapeTravail, "commandeId" | "sansFacturer" | "motif" | "valideParId"> = {},
): ADocument<EtapeTravail> => ({
  _id: `travail_etape:${_id}:${UNIQUES.has(etape) ? etape : `${nombreEtapes}-${etape}`}`,
  type: "travail_etape",
  travailId: _id,
  etape,
  parId,
  ...suites,
});

/** A step of a job as the person sees it, with what it changes of the job. */
export async function etapeTravail(
  travail: EtatTravail,
  etape: Exclude<EtapeNotee, "vente">,
  parId: IdPersonne,
  changes: Partial<ChampsTravail> = {},
): Promise<void> {
  const id = travail._id as IdTravail;
  await ecrireDossier(
    id,
    [
      ...modifDossier(id, { avant: travail, apres: { ...travail, ...changes } }, parId),
      preparerEtape(travail, etape, parId),
    ],
    entree(parId, `travail.${etape}`, id),
  );
}

/** The order on which a job is paid, with its lines as they stand; opened at its first payment. */
export async function ouvrirVenteTravail(travail: EtatTravail, parId: IdPersonne): Promise<string> {
  const { _id, commandeId } = travail;
  const ouverte = commandeId ?? idCommandeDossier(_id as IdTravail);
  if (commandeId) await alignerVente(commandeId);
  else
    await ecrireDossier(_id as IdTravail, [preparerEtape(travail, "vente", parId, { commandeId: ouverte })]);
  await relireDonnees();
  return ouverte;
}

interface Rendu {
  parId: IdPersonne;
  motif?: TexteStocke;
  /** Who approved that nothing is billed. */
  valideParId?: IdPersonne;
}

/** The object goes back as it came, and owes nothing. */
export const rendreSansTravail = (
  travail: EtatTravail,
  { parId, motif, valideParId }: Rendu,
): Promise<void> =>
  ecrireDossier(
    travail._id as IdTravail,
    [preparerEtape(travail, "retire", parId, sansVides({ sansFacturer: true, motif, valideParId }))],
    entree(
      parId,
      "travail.retire",
      joindre(recitModification(travail.numero, { avant: travail.total, apres: 0 }), motif),
    ),
  );
