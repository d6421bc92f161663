/*
 * Turns a list of described jobs into dated workshop records. Each job is queued at its drop-off;
 * that callback writes the ticket and queues the steps, and the step `retire` also goes through
 * `rendre`, which sells and settles the work. The ticket's id links the steps and the sale to it,
 * so the ticket has to be written first.
 */
import type { EtapeTravail, LigneTravail, Travail } from "@/core/data/documents/atelier";
import { entree } from "@/core/data/ecrireDocument";
import { nomAvecQualite, type StatutTravail } from "@/domain/workshop/travaux";
import { entreeTravail } from "@/writers/workshop/travaux";
import type { Chronique } from "../chronique";
import type { Champs } from "../metier";
import { articlesDuDevis, lignesNommees } from "./activitesDemo";

export interface TravailDemo
  extends Omit<Champs<Travail>, "client" | "lignes" | "promisLe" | "technicienId"> {
  objet: string;
  probleme: string;
  /** Key of a client, or the name of somebody without an account. */
  client: string;
  telephone?: string;
  /** Day on which it was dropped off, and days until it was promised. */
  jour: number;
  /**
   * Counted from the drop-off: `jour` 13 with `promis` 2 is promised for day 11, and a negative
   * result lies in the future. 0 means the same day; only undefined leaves the promise out.
   */
  promis?: number;
  /** The next service, and days until it is due. */
  entretien?: { motif: string; dans: number };
  travaux: Readonly<Record<string, number>>;
  /** Hours between one step and the next. */
  etapes?: readonly StatutTravail[];
  rythme?: number;
  pieces?: readonly LigneTravail[];
}

/** Jobs of the workshop, from the counter to the day they are collected and paid. */
export function suivreTravaux(
  chronique: Chronique,
  prefixe: "OT" | "L",
  travaux: readonly TravailDemo[],
): void {
  const techniciens = chronique.catalogue.equipe.filter(({ role }) => role === "serveur");
  // Numbers follow the order in which things were brought.
  for (const [i, travail] of [...travaux].sort((a, b) => b.jour - a.jour).entries()) {
    // What is left in `champs` is copied onto the ticket as it stands, so a field used only for
    // the story must be taken out here.
    const {
      client,
      telephone,
      jour,
      promis,
      entretien,
      travaux,
      etapes = [],
      rythme = 5,
      pieces = [],
      ...champs
    } = travail;
    const numero = `${prefixe}-${String(i + 1).padStart(4, "0")}`;
    // Jobs of today have no fixed hour but an age that shrinks with their rank: the eleventh, `i`
    // = 10, gives 200 - 90 = 110. From `i` = 23 on it would turn negative.
    const depot = jour ? chronique.instant(jour, 500 + (i % 7) * 47) : chronique.ilYA(200 - i * 9);
    const connu = chronique.catalogue.metier.clients.some(({ cle }) => cle === client);
    chronique.prevoir(depot, (le) => {
      const parId = chronique.caissier;
      const bloc = connu ? chronique.blocClient(client) : { nom: client, ...(telephone && { telephone }) };
      const lignes = [...lignesNommees(chronique, travaux), ...pieces];
      const recu = chronique.noter<Travail>("travail", `demo-${prefixe}-${i + 1}`, le, {
        numero,
        client: bloc,
        lignes,
        technicienId: techniciens[i % techniciens.length]?._id,
        promisLe: promis === undefined ? undefined : chronique.jour(jour - promis),
        ...(entretien && {
          rappel: { motif: entretien.motif, le: chronique.instant(-entretien.dans, 720) },
        }),
        ...champs,
        parId,
      });
      const { _id } = recu;
      chronique.journal(le, entreeTravail(recu, parId));
      for (const [rang, etape] of etapes.entries())
        chronique.prevoir(chronique.enOuvrant(le, rythme * (rang + 1)), (quand) => {
          // The sale is written before the step that records the collection.
          if (etape === "retire")
            rendre(chronique, quand, _id, `travail-${prefixe.toLowerCase()}-${i + 1}`, lignes);
          // The key joins job and step, so a step should appear only once in `etapes`.
          chronique.noter<EtapeTravail>("travail_etape", `${_id}:${etape}`, quand, {
            travailId: _id,
            etape,
            parId,
          });
          chronique.journal(quand, entree(parId, `travail.${etape}`, _id));
        });
    });
  }
}

function rendre(
  chronique: Chronique,
  le: string,
  travailId: string,
  cle: string,
  lignes: readonly LigneTravail[],
) {
  const nommees = lignes.map((ligne) => ({ ...ligne, nom: nomAvecQualite(ligne) }));
  // Times run back from the collection: order at -240, its link to the job at -239, payment at
  // -60, settlement at -59.
  const note = chronique.commander(chronique.apres(le, -240), {
    cle,
    articles: articlesDuDevis(chronique, nommees),
  });
  chronique.noter<EtapeTravail>("travail_etape", `${travailId}:vente`, chronique.apres(le, -239), {
    travailId,
    etape: "vente",
    commandeId: note.commande._id,
    parId: chronique.caissier,
  });
  chronique.encaisser(note, chronique.apres(le, -60));
  chronique.solder(note, chronique.apres(le, -59));
}
