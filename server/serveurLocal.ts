/** Stand-in for an establishment's local server: copies of both databases, linked with the central server of this process. */

import { createHmac, randomBytes } from "node:crypto";
import { version } from "../package.json";
import { BaseDocuments, type DocumentCouch } from "./baseDocuments";
import { ecouter } from "./ecoute";
import { type Demande, porteur, Refuse, repondre } from "./http";
import type { Plateforme } from "./plateforme";
import { servirBase } from "./protocole";
import { garderOperations } from "./retouches";

/** Copies what the target lacks; returns the sequence reached. */
function copier(
  source: BaseDocuments,
  cible: BaseDocuments,
  depuis: number,
  avant: (documents: DocumentCouch[]) => void = () => {},
): number {
  // Sequences are counted per source, so depuis must come from an earlier call with the same
  // source and target; 0 rereads everything.
  const { results, last_seq } = source.changements({ depuis, toutesFeuilles: true });
  const manquantes = cible.manquantes(
    Object.fromEntries(results.map(({ id, changes }) => [id, changes.map(({ rev }) => rev)])),
  );
  // A revision that the source cannot give is dropped by the empty array, and the sequence still
  // moves past it. With { a: { missing: ["2-x", "2-y"] } }, both revisions of a are read, each
  // with its history and contents.
  const documents = Object.entries(manquantes).flatMap(([id, { missing }]) =>
    missing.flatMap((rev) => source.lire(id, { rev, revs: true, contenus: true }) ?? []),
  );
  // Runs before the write, so the callback sees the target as it was without these documents.
  avant(documents);
  cible.recevoir(documents);
  return last_seq;
}

export interface OptionsServeurLocal {
  port?: number;
  hote?: string;
  /** Code of `POST /v1/poste/relais/appairage` or of the control handle. */
  code: string;
}

/**
 * Spends the pairing code, fills both local copies, then listens. Requests are answered from the
 * copies, and later changes travel through the links in the background.
 */
export async function demarrerServeurLocal(plateforme: Plateforme, options: OptionsServeurLocal) {
  const { etablissementId } = plateforme.consommerCode(options.code);
  const defis = new Set<string>();
  const jetons = new Map<string, { posteId: string; expire: number }>();
  const vus = new Set<string>();
  let connecte = true;
  let demarre = true;
  // Refreshed at each request while connected; offline, the last known list keeps deciding which
  // devices are recognised.
  let postes = plateforme.empreintesPostes(etablissementId);
  let derniereActivite = plateforme.heure();

  // The order matters: the returned handle takes index 0 as the catalogue and index 1 as the
  // operations.
  const liens = [plateforme.catalogue(etablissementId), plateforme.operations(etablissementId)].map(
    (centrale) => {
      const locale = new BaseDocuments(centrale.nom);
      if (centrale.surRetouche) garderOperations(locale, plateforme.heure);
      // One mark per direction, since descente counts in the central database's sequence and
      // montee in the local one's.
      const reperes = { descente: 0, montee: 0 };
      let prevu = false;
      const synchroniser = () => {
        // Cleared before copying, so that a change signalled during the copy can schedule another
        // pass.
        prevu = false;
        // Offline, the marks stay where they are, and the next connected pass resumes from them.
        if (!connecte) return;
        reperes.descente = copier(centrale, locale, reperes.descente, (documents) => locale.ceder(documents));
        // The catalogue is the central server's alone.
        if (centrale.nom.endsWith("_operations")) reperes.montee = copier(locale, centrale, reperes.montee);
        derniereActivite = plateforme.heure();
      };
      // Groups bursts: ten changes within 20 ms lead to a single pass.
      const prevoir = () => {
        if (prevu) return;
        prevu = true;
        setTimeout(synchroniser, 20);
      };
      // The first copy is made before watching starts, so it does not trigger a pass of its own.
      synchroniser();
      const cesser = [centrale.guetter(prevoir), locale.guetter(prevoir)];
      return { locale, synchroniser, cesser: () => cesser.forEach((operation) => void operation()) };
    },
  );

  // Reads adresse, which is set only once the port is known, so it can't be called before
  // listening has begun. A false demarre hides the state of connecte.
  const sante = () => ({
    appaire: true,
    etablissement: { id: etablissementId, nom: plateforme.fiche(etablissementId).nom },
    postes: { reconnus: postes.size, connectesRecemment: vus.size },
    plateforme: {
      liaison: !demarre ? "demarrage" : connecte ? "connecte" : "hors-ligne",
      derniereActivite,
    },
    adresses: [adresse],
    version,
  });

  function donnerDefi() {
    const defi = randomBytes(16).toString("hex");
    defis.add(defi);
    return { defi };
  }

  /** A device proves that it knows its secret, of which this server has only the digest. */
  function donnerJeton({ posteId = "", defi = "", preuve }: Record<string, string>) {
    const empreinte = postes.get(posteId);
    const attendue = empreinte && createHmac("sha256", empreinte).update(`${defi}:${posteId}`).digest("hex");
    // The challenge is deleted first, so even a wrong proof uses it up and the device must ask for
    // another. For challenge "ab" and device "p1", the signed text is "ab:p1", keyed with the
    // stored digest.
    if (!defis.delete(defi) || !attendue || attendue !== preuve)
      throw new Refuse(403, "preuve_refusee", "Ce poste n'est pas reconnu par le serveur local.");
    const jeton = randomBytes(24).toString("base64url");
    const expire = Date.now() + 12 * 3_600_000;
    jetons.set(jeton, { posteId, expire });
    vus.add(posteId);
    return { jeton, expire: new Date(expire).toISOString(), heure: new Date().toISOString() };
  }

  function baseOuverte(nom: string | undefined, { requete }: Demande) {
    const jeton = jetons.get(porteur(requete));
    // The device is looked up again at each access: one that has left the list loses its access
    // before its 12 hours are over.
    if (!jeton || jeton.expire < Date.now() || !postes.has(jeton.posteId))
      throw new Refuse(401, "unauthorized", "Jeton refusé.");
    const base = liens.find(({ locale }) => locale.nom === nom)?.locale;
    if (!base) throw new Refuse(404, "not_found", "no_db_file");
    return base;
  }

  function traiter(demande: Demande) {
    const { chemin, corps, reponse } = demande;
    const [premier, second, troisieme] = chemin;
    // Must precede the routing, because both the token exchange and database access rely on this
    // list.
    if (connecte) postes = plateforme.empreintesPostes(etablissementId);
    if (premier === "couchdb") return servirBase(baseOuverte(second, demande), demande, chemin.slice(2));
    if (second === "sante") return repondre(reponse, sante());
    if (troisieme === "defi") return repondre(reponse, donnerDefi());
    if (troisieme === "jeton") return repondre(reponse, donnerJeton(corps as Record<string, string>));
    throw new Refuse(404, "introuvable", "Adresse inconnue du serveur local.");
  }

  const { port, ...ecoute } = await ecouter(
    options.port ?? 0,
    options.hote ?? "127.0.0.1",
    traiter,
    (jeton) => jetons.has(jeton),
  );
  const adresse = `http://127.0.0.1:${port}`;
  const { relais } = plateforme.etablissement(etablissementId);
  // The list is changed in place; the test keeps an address from appearing twice.
  if (!relais.includes(adresse)) relais.push(adresse);
  return {
    adresse,
    catalogue: liens[0]!.locale,
    operations: liens[1]!.locale,
    definirPannes: ecoute.definirPannes,
    /** The Internet of the establishment goes, or comes back; `pret`: whether this server has all it needs of it. */
    definirLiaison(active: boolean, pret = true) {
      demarre = pret;
      connecte = active;
      // Both flags are set by now: going online catches up at once, going offline makes these
      // calls return without copying.
      for (const { synchroniser } of liens) synchroniser();
    },
    async arreter() {
      for (const { cesser } of liens) cesser();
      await ecoute.arreter();
    },
  };
}
