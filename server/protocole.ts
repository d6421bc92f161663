/** The document replication protocol over HTTP, for one database. */

import type { BaseDocuments, DocumentCouch, OptionsChangements } from "./baseDocuments";
import { type Demande, Refuse, repondre } from "./http";
import { correspond } from "./selecteur";

const ATTENTE_MAX = 60_000;

function optionsChangements({ parametres, corps }: Demande): OptionsChangements {
  // "now" becomes a number beyond any sequence, which `changements` then lowers to the current
  // one. Otherwise the leading digits count, so "12-x" gives 12, and unreadable text gives 0, the
  // beginning.
  const depuis = parametres.get("since") ?? "0";
  const ids = parametres.get("filter") === "_doc_ids" && new Set(corps.doc_ids as string[]);
  const selecteur = parametres.get("filter") === "_selector" && (corps.selector as Record<string, unknown>);
  return {
    depuis: depuis === "now" ? Number.MAX_SAFE_INTEGER : Number.parseInt(depuis, 10) || 0,
    limite: parametres.has("limit") ? Math.max(1, Number(parametres.get("limit"))) : undefined,
    toutesFeuilles: parametres.get("style") === "all_docs",
    avecDocuments: parametres.get("include_docs") === "true",
    decroissant: parametres.get("descending") === "true",
    garder: ids
      ? (document) => ids.has(document._id)
      : selecteur
        ? (document) => correspond(document, selecteur)
        : undefined,
  };
}

function changements(base: BaseDocuments, demande: Demande) {
  const { reponse, parametres } = demande;
  const options = optionsChangements(demande);
  // Without this cap, a `since` beyond the current sequence would lie ahead of the next writes,
  // and a waiting device would miss them.
  options.depuis = Math.min(options.depuis ?? 0, base.sequence);
  const premiers = base.changements(options);
  // A long poll waits just when there is nothing to tell yet; with results, or any other kind of
  // feed, the answer goes out at once.
  if (premiers.results.length || parametres.get("feed") !== "longpoll") return repondre(reponse, premiers);

  // Sent before the result is known, so the status is fixed at 200 from here on. A later failure
  // can no longer become an error answer and has to break the connection.
  reponse.writeHead(200, { "Content-Type": "application/json", "Cache-Control": "no-store" });
  // Line breaks ahead of the JSON are whitespace to its parser, so they keep an idle connection
  // busy without spoiling the answer. The default is one every 30 s.
  const battement = setInterval(
    () => reponse.write("\n"),
    Number(parametres.get("heartbeat")) || ATTENTE_MAX / 2,
  );
  // Runs on a write and when the time is up. It answers when something matches or the wait has
  // expired; otherwise the wait goes on.
  const terminer = () => {
    let suite: ReturnType<typeof base.changements>;
    try {
      suite = base.changements(options);
    } catch {
      // A selector that can't be applied: whoever is writing at this moment has no part in it.
      reponse.destroy();
      return fermer();
    }
    if (!suite.results.length && !expire) {
      // Moves past changes that the filter turned down, so the next write doesn't have them
      // examined again.
      options.depuis = suite.last_seq;
      return;
    }
    fermer();
    reponse.end(JSON.stringify(suite));
  };
  let expire = false;
  const delai = setTimeout(
    () => {
      // Has to be set before `terminer` runs, which would otherwise take the empty result as a
      // reason to go on waiting.
      expire = true;
      terminer();
    },
    Number(parametres.get("timeout")) || ATTENTE_MAX,
  );
  // `terminer` uses `fermer`, which is declared below, so `guetter` must register it without
  // calling it on the spot.
  const cesser = base.guetter(terminer);
  const fermer = () => {
    clearInterval(battement);
    clearTimeout(delai);
    cesser();
  };
  // Stops the timers and the watch when a device hangs up. It also fires after a normal end, so
  // `fermer` can run twice, and `cesser` has to bear that.
  reponse.on("close", fermer);
}

function toutesLignes(base: BaseDocuments, { parametres, corps }: Demande) {
  const avecDocuments = parametres.get("include_docs") === "true";
  // Keys arrive as JSON, quotes included: startkey="a" gives the text a, and a missing parameter
  // gives null, which means no bound.
  const texte = (nom: string) => JSON.parse(parametres.get(nom) ?? "null") as string | null;
  const cle = texte("key");
  // Going down, `startkey` is the upper end of the range. Swapping the two keeps `debut` the lower
  // bound for the filter, and the list is turned round afterwards.
  const [debut, fin] =
    parametres.get("descending") === "true"
      ? [texte("endkey"), texte("startkey")]
      : [texte("startkey"), texte("endkey")];
  // Named keys replace the range entirely, and a list in the body goes before a single `key`.
  const voulus = (corps.keys as string[] | undefined) ?? (cle ? [cle] : undefined);
  let ids = voulus ?? base.ids().filter((id) => (!debut || id >= debut) && (!fin || id <= fin));
  // The copy matters: `reverse` works in place and would turn round the list in the request body.
  if (parametres.get("descending") === "true") ids = [...ids].reverse();
  const saut = Number(parametres.get("skip") ?? 0);
  if (parametres.has("limit")) ids = ids.slice(saut, saut + Number(parametres.get("limit")));
  const rows = ids.map((id) => {
    const ligne = base.ligne(id, avecDocuments);
    if (!("doc" in ligne && ligne.doc) || parametres.get("conflicts") !== "true") return ligne;
    const conflits = base.conflits(id);
    return conflits.length ? { ...ligne, doc: { ...ligne.doc, _conflicts: conflits } } : ligne;
  });
  return { total_rows: base.nombre, offset: saut, rows };
}

function lectureGroupee(base: BaseDocuments, { parametres, corps }: Demande) {
  const options = {
    revs: parametres.get("revs") === "true",
    contenus: parametres.get("attachments") === "true",
  };
  const demandes = corps.docs as { id: string; rev?: string }[];
  return {
    results: demandes.map(({ id, rev }) => {
      // With `latest`, the revision asked for gives way to the leaves that feuillesDe finds for
      // it, so one request can yield several documents.
      const feuilles = rev && parametres.get("latest") === "true" ? base.feuillesDe(id, rev) : [rev];
      // Revisions that can't be read drop out here. When none is left, the entry carries its own
      // error, and the other documents of the batch are still delivered.
      const documents = feuilles.map((r) => base.lire(id, { ...options, rev: r })).filter(Boolean);
      return {
        id,
        docs: documents.length
          ? documents.map((ok) => ({ ok }))
          : [{ error: { id, rev, error: "not_found", reason: "missing" } }],
      };
    }),
  };
}

function document(base: BaseDocuments, demande: Demande, id: string, piece?: string) {
  const { methode, parametres, reponse, corps } = demande;
  const rev = parametres.get("rev") ?? undefined;
  if (piece) {
    const lue = base.lirePiece(id, piece, rev);
    if (!lue) throw new Refuse(404, "not_found", "missing");
    reponse.writeHead(200, { "Content-Type": lue.type, "Content-Length": lue.contenu.length });
    return reponse.end(lue.contenu);
  }
  if (methode === "GET") {
    const revs = parametres.get("revs") === "true";
    const ouvertes = parametres.get("open_revs");
    if (ouvertes && ouvertes !== "all") {
      const feuilles = (JSON.parse(ouvertes) as string[]).flatMap((r) => base.feuillesDe(id, r));
      return repondre(
        reponse,
        feuilles.map((r) => ({ ok: base.lire(id, { rev: r, revs }) })),
      );
    }
    const lu = base.lire(id, { rev, revs, contenus: parametres.get("attachments") === "true" });
    if (!lu) throw new Refuse(404, "not_found", "missing");
    const conflits = parametres.get("conflicts") === "true" ? base.conflits(id) : [];
    return repondre(reponse, conflits.length ? { ...lu, _conflicts: conflits } : lu);
  }
  // The id in the path is written last and so prevails over one in the body. A deletion is a write
  // too: a document marked `_deleted` on top of `rev`.
  const ecriture: DocumentCouch =
    methode === "DELETE" ? { _id: id, _rev: rev, _deleted: true } : { ...corps, _id: id };
  const [resultat] = base.ecrire([ecriture]);
  if (resultat && "error" in resultat)
    throw new Refuse(resultat.error === "conflict" ? 409 : 403, resultat.error, resultat.reason);
  repondre(reponse, resultat, 201);
}

/** Answers one request of a device; `chemin` is what follows the database's name. */
export function servirBase(base: BaseDocuments, demande: Demande, chemin: string[]) {
  const { methode, reponse, corps } = demande;
  const [premier, second, troisieme] = chemin;
  // Several reading calls arrive as POST, such as `_revs_diff` and `_bulk_get`, so the method
  // alone doesn't tell a write. `_local` isn't counted either: devices can keep their replication
  // checkpoints beside a catalogue they may not change.
  const ecrit = methode !== "GET" && (premier === "_bulk_docs" || !premier?.startsWith("_"));
  if (ecrit && base.nom.endsWith("_catalogue"))
    throw new Refuse(403, "forbidden", "Le catalogue se modifie par les opérations de gestion.");
  switch (premier) {
    case undefined:
      if (methode !== "GET") throw new Refuse(403, "forbidden", "Base administrée par le serveur.");
      return repondre(reponse, {
        db_name: base.nom,
        uuid: base.uuid,
        doc_count: base.nombre,
        update_seq: base.sequence,
      });
    case "_changes":
      return changements(base, demande);
    case "_all_docs":
      return repondre(reponse, toutesLignes(base, demande));
    case "_revs_diff":
      return repondre(reponse, base.manquantes(corps as Record<string, string[]>));
    case "_bulk_get":
      return repondre(reponse, lectureGroupee(base, demande));
    case "_bulk_docs": {
      const documents = corps.docs as DocumentCouch[];
      // `new_edits: false` is how replication pushes: the documents bring revisions made
      // elsewhere, and go to `recevoir` rather than `ecrire`.
      return repondre(
        reponse,
        corps.new_edits === false ? base.recevoir(documents) : base.ecrire(documents),
        201,
      );
    }
    case "_local": {
      const id = `_local/${second}`;
      if (methode === "PUT") return repondre(reponse, base.ecrireLocal({ ...corps, _id: id }), 201);
      const lu = base.locaux.get(id);
      if (!lu) throw new Refuse(404, "not_found", "missing");
      return repondre(reponse, lu);
    }
    default:
      if (premier.startsWith("_")) throw new Refuse(404, "not_found", "missing");
      // The rest of the path names an attachment, which may hold one slash: "a" and "b" become
      // "a/b", and no rest at all means the document itself.
      return document(base, demande, premier, [second, troisieme].filter(Boolean).join("/") || undefined);
  }
}
