/** What the central server knows: establishments with their databases, devices, codes and tokens. */

import { createHash, createHmac, pbkdf2Sync, randomBytes, randomInt, randomUUID } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { BaseDocuments, type DocumentCouch } from "./baseDocuments";
import { Refuse } from "./http";
import { garderOperations } from "./retouches";

export interface Etablissement {
  id: string;
  organisation: string;
  /** Path piece of the staff's access address, and the six digits that go with it. */
  adresse: string;
  code: string;
  jetonAcces: string;
  relais: string[];
}

/**
 * A revoked device keeps its row with `revoque` set, so jetonPoste can answer 403 for it rather
 * than the 401 of a device it doesn't know.
 */
export interface Poste {
  id: string;
  nom: string;
  secret: string;
  etablissementId: string;
  revoque?: boolean;
  /** What the online space asks of the local server on this device, and what the device last said of it. */
  consigne?: "actif" | "arret";
  rapport?: { etat: string; detail?: string };
}

/**
 * `statut` leaves "en_attente" once, in etatMomo. `transaction` is then filled on success or
 * `motif` on failure, and the other one stays null.
 */
export interface DemandeMomo {
  id: string;
  statut: "en_attente" | "reussi" | "echoue";
  operateur: string;
  telephone: string;
  montant: number;
  transaction: string | null;
  motif: string | null;
  simulation: true;
  debut: number;
}

/**
 * Goes to etat.json and back as JSON, so it can hold nothing but plain data: a Map or a Date put
 * here would not come back as one.
 */
interface Etat {
  /**
   * HMAC key of the device tokens, used as this hex text. Changing it makes lireJeton reject the
   * tokens signed before.
   */
  cle: string;
  etablissements: Etablissement[];
  postes: Poste[];
  codes: Record<string, { etablissementId: string; poste?: string }>;
  sessions: Record<string, { posteId: string; utilisateurId: string; expire: number }>;
  demandes: Record<string, DemandeMomo>;
  rapports: { etablissementId: string; jour: string; sujet: string; texte: string; parId: string }[];
}

export interface Utilisateur extends DocumentCouch {
  nom: string;
  role: string;
  sel: string;
  pinHash: string;
  actif: boolean;
  fonction?: string;
  postes?: string[];
}

/**
 * 32 signs, without I, O, 0 and 1, which are easily misread. Eight of them give 32^8, about 1.1 ×
 * 10^12 codes.
 */
const ALPHABET_CODES = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
const ESSAIS_MAX = 10;
const PAUSE_ESSAIS = 5 * 60_000;
/** Devices ask again for what they typed that day, for a pairing or for a report that waited for the network. */
const MEMOIRE_ACTES = 30 * 86_400_000;

/**
 * `sel` is hex, and the result is 32 bytes as 64 hex characters. Stored `pinHash` values depend on
 * the round count, the length and the digest: change one of these and existing PINs stop matching.
 */
export const hacherPin = (pin: string, sel: string) =>
  pbkdf2Sync(pin, Uint8Array.from(Buffer.from(sel, "hex")), 120_000, 32, "sha256").toString("hex");

/** Takes the same time wherever the texts differ. */
const memeTexte = (a: string, b: string) => {
  // Both texts become digests of 64 characters first, so the place where the digests differ tells
  // nothing of the place where the texts do.
  const [ea, eb] = [a, b].map((texte) => createHash("sha256").update(texte).digest("hex"));
  return ea === eb;
};

const estResponsable = (membre?: Utilisateur) => membre?.role === "proprietaire" || membre?.role === "gerant";

/** What came from outside may be `constructor`, which every record seems to hold. */
const chercher = <T>(table: Record<string, T>, cle: string): T | undefined =>
  Object.hasOwn(table, cle) ? table[cle] : undefined;

/**
 * Accounts, codes and sessions live in `etat`, which garder rewrites whole; members, settings and
 * operations live in document databases that `base` opens on first use. Without `dossier` no
 * etat.json is read or written, and the state lasts as long as the object.
 */
export class Plateforme {
  /** Server clock minus true time, in ms. */
  decalage = 0;
  dureeJeton = 12 * 3_600_000;
  readonly etat: Etat;
  private readonly bases = new Map<string, BaseDocuments>();
  /**
   * Keyed by what limiterEssais is given; verifierPin gives establishment and member. `jusqua` is
   * 0 while no pause runs.
   */
  private readonly essais = new Map<string, { nombre: number; jusqua: number }>();
  /** Answers by the name that devices gave their act. */
  private readonly actes: BaseDocuments;

  constructor(private readonly dossier?: string) {
    if (dossier) mkdirSync(dossier, { recursive: true, mode: 0o700 });
    this.actes = new BaseDocuments("actes", dossier && join(dossier, "actes.jsonl"));
    // A saved state is taken as it was written, with no defaults filled in: a field added to Etat
    // stays undefined after loading an etat.json that lacks it.
    this.etat =
      dossier && existsSync(join(dossier, "etat.json"))
        ? JSON.parse(readFileSync(join(dossier, "etat.json"), "utf8"))
        : {
            cle: randomBytes(32).toString("hex"),
            etablissements: [],
            postes: [],
            codes: {},
            sessions: {},
            demandes: {},
            rapports: [],
          };
  }

  garder() {
    if (this.dossier) writeFileSync(join(this.dossier, "etat.json"), JSON.stringify(this.etat, null, 1));
  }

  /**
   * Does an act once: whoever asks for it again hears the same answer, and nobody else does. `auteur` is what they alone
   * can say. What was refused can still be done.
   */
  faireUneFois(acte: string | undefined, auteur: string, faire: () => unknown): unknown {
    if (!acte) return faire();
    // The pair is serialised before hashing so that its border counts: ["a","bc"] and ["ab","c"]
    // give different ids, where plain joining would give "abc" twice.
    const _id = `acte:${createHash("sha256")
      .update(JSON.stringify([acte, auteur]))
      .digest("hex")}`;
    const fait = this.actes.lire(_id);
    if (fait && this.maintenant() - Number(fait.le) < MEMOIRE_ACTES) return fait.reponse;
    // Runs before anything is stored, so an act that throws leaves no record and can be tried
    // again. `faire` must finish synchronously, since its return value is stored as it stands.
    const reponse = faire();
    // An answer older than MEMOIRE_ACTES is still in the database under the same id; passing its
    // revision lets the new answer replace it.
    this.actes.ecrire([{ _id, _rev: fait?._rev, reponse, le: this.maintenant() }]);
    return reponse;
  }

  /**
   * An arrow field keeps its `this`, which lets ouvrirBase hand `heure` to garderOperations as a
   * bare function.
   */
  maintenant = () => Date.now() + this.decalage;
  heure = () => new Date(this.maintenant()).toISOString();

  base(nom: string): BaseDocuments | undefined {
    return this.bases.get(nom) ?? this.ouvrirBase(nom);
  }

  private ouvrirBase(nom: string) {
    // "a1_operations" gives the id "a1"; a name without either ending gives undefined, which
    // matches no establishment. The name becomes a file name below, so it has to pass this check
    // first.
    const id = /^(.+)_(catalogue|operations)$/.exec(nom)?.[1];
    if (!this.etat.etablissements.some((e) => e.id === id)) return undefined;
    const base = new BaseDocuments(nom, this.dossier && join(this.dossier, `${nom}.jsonl`));
    // The hook is set before the database enters the cache, so nobody gets an operations database
    // through `base` without it.
    if (nom.endsWith("_operations")) garderOperations(base, this.heure);
    this.bases.set(nom, base);
    return base;
  }

  /**
   * The cast hides that `base` returns undefined for an unknown id: callers must pass an existing
   * establishment, or the next call on the result throws.
   */
  catalogue = (id: string) => this.base(`${id}_catalogue`) as BaseDocuments;
  operations = (id: string) => this.base(`${id}_operations`) as BaseDocuments;

  creerEtablissement(champs: Partial<Etablissement>, documents: DocumentCouch[] = []): Etablissement {
    const etablissement: Etablissement = {
      id: randomBytes(6).toString("hex"),
      organisation: "Organisation",
      adresse: `acces-${randomBytes(3).toString("hex")}`,
      code: String(randomInt(100_000, 1_000_000)),
      jetonAcces: randomBytes(18).toString("base64url"),
      relais: [],
      ...champs,
    };
    // Has to come before the catalogue is opened, because ouvrirBase looks the id up in this list
    // and returns undefined when it isn't there.
    this.etat.etablissements.push(etablissement);
    this.catalogue(etablissement.id).ecrire(documents);
    this.garder();
    return etablissement;
  }

  etablissement(id: string): Etablissement {
    const trouve = this.etat.etablissements.find((e) => e.id === id);
    if (!trouve) throw new Refuse(404, "etablissement_inconnu", "Établissement introuvable.");
    return trouve;
  }

  /** The establishment as its devices keep it in their record. */
  fiche(id: string): { id: string; nom: string } & Record<string, unknown> {
    const { relais, organisation } = this.etablissement(id);
    const document = this.catalogue(id).lire("parametres:etablissement");
    // Drops the document's bookkeeping fields and keeps the settings. Without a document
    // `reglages` is empty, and the record falls back to an empty name.
    const { _id, _rev, type, creeLe, appareil, ...reglages } = document ?? { _id: "" };
    // Order decides who wins: the document's `nom` replaces the empty default, while
    // `organisation` and `relais` come last so that the values in `etat` prevail over the
    // document's.
    return { id, nom: "", ...reglages, organisation, relais: { adresses: relais } };
  }

  utilisateurs = (id: string) =>
    this.catalogue(id)
      .documents<Utilisateur>("utilisateur")
      .filter((u) => u.actif);

  creerCode(etablissementId: string, poste?: string): string {
    const signes = Array.from({ length: 8 }, () => ALPHABET_CODES[randomInt(ALPHABET_CODES.length)]).join("");
    // The dash is part of the stored key, as in "ABCD-2345". consommerCode looks up the exact
    // text, so a code given without it is unknown.
    const code = `${signes.slice(0, 4)}-${signes.slice(4)}`;
    this.etat.codes[code] = { etablissementId, poste };
    this.garder();
    return code;
  }

  /** A code serves once. */
  consommerCode(code: string) {
    const trouve = chercher(this.etat.codes, code);
    if (!trouve) throw new Refuse(404, "code_invalide", "Code d'appairage inconnu ou déjà utilisé.");
    delete this.etat.codes[code];
    return trouve;
  }

  /** Documents bear it: it tells what a device wrote from what its twin did. */
  private nomLibre(etablissementId: string, voulu: string): string {
    // Revoked devices are not filtered out, so their names stay taken and documents written under
    // them keep one author.
    const pris = this.etat.postes.flatMap((p) => (p.etablissementId === etablissementId ? p.nom : []));
    let nom = voulu;
    // With "Caisse" and "Caisse 2" taken, n goes from 2 to 3 and the result is "Caisse 3".
    for (let n = 2; pris.includes(nom); n++) nom = `${voulu} ${n}`;
    return nom;
  }

  creerPoste(etablissementId: string, voulu: string, adresse: string) {
    const nom = this.nomLibre(etablissementId, voulu);
    const poste: Poste = {
      id: `poste:${randomBytes(8).toString("hex")}`,
      nom,
      secret: randomBytes(24).toString("base64url"),
      etablissementId,
    };
    this.etat.postes.push(poste);
    this.garder();
    return {
      poste: { id: poste.id, nom },
      secret: poste.secret,
      etablissement: this.fiche(etablissementId),
      bases: { catalogue: `${etablissementId}_catalogue`, operations: `${etablissementId}_operations` },
      couchdb: `${adresse}/couchdb`,
    };
  }

  /** Tokens are signed, not stored: they outlive a restart of the server. */
  signer(contenu: object): string {
    // The signature covers the encoded text rather than the object, so checking it needs no second
    // serialisation that might order the keys otherwise.
    const texte = Buffer.from(JSON.stringify(contenu)).toString("base64url");
    return `${texte}.${createHmac("sha256", this.etat.cle).update(texte).digest("base64url")}`;
  }

  /**
   * Checks the signature but not the expiry, which posteDuJeton compares itself. A text without a
   * dot gets an empty signature and yields undefined, and JSON.parse runs after the signature has
   * matched.
   */
  lireJeton(jeton: string): { p: string; x: number } | undefined {
    const [texte = "", signature = ""] = jeton.split(".");
    if (!memeTexte(signature, createHmac("sha256", this.etat.cle).update(texte).digest("base64url")))
      return undefined;
    return JSON.parse(Buffer.from(texte, "base64url").toString("utf8"));
  }

  jetonPoste(posteId: string, secret: string) {
    const poste = this.etat.postes.find((p) => p.id === posteId);
    // An unknown id and a wrong secret get the same answer. Revocation is tested afterwards, so it
    // is told to a caller who holds the right secret.
    if (!poste || !memeTexte(poste.secret, secret))
      throw new Refuse(
        401,
        "poste_inconnu",
        "Ce poste n'est pas reconnu par le serveur. Associez-le de nouveau.",
      );
    if (poste.revoque)
      throw new Refuse(403, "poste_revoque", "L'accès de ce poste a été révoqué par l'établissement.");
    // Read once, so that `expire` and `heure` lie exactly `dureeJeton` apart and a device can work
    // out the lifetime whatever its own clock says.
    const maintenant = this.maintenant();
    const expire = maintenant + this.dureeJeton;
    return {
      jeton: this.signer({ p: posteId, x: expire }),
      expire: new Date(expire).toISOString(),
      heure: new Date(maintenant).toISOString(),
      etablissement: this.fiche(poste.etablissementId),
    };
  }

  /** The device that a token stands for. */
  posteDuJeton(jeton: string): Poste {
    const lu = this.lireJeton(jeton);
    // Revocation is looked up at each use, so it takes effect before the token's `x` has passed.
    const poste = lu && lu.x > this.maintenant() ? this.etat.postes.find((p) => p.id === lu.p) : undefined;
    if (!poste || poste.revoque) throw new Refuse(401, "unauthorized", "Jeton de poste refusé.");
    return poste;
  }

  /** Refuses what is wrong, and everything for a while after too many wrong tries. */
  limiterEssais(cle: string, juste: boolean) {
    const { nombre = 0, jusqua = 0 } = this.essais.get(cle) ?? {};
    // Comes before the answer is looked at: during the pause even the right code is refused.
    if (jusqua > Date.now())
      throw new Refuse(429, "trop_essais", "Trop d'essais. Réessayez dans quelques minutes.");
    if (juste) return void this.essais.delete(cle);
    // With nine wrong tries counted, the next one makes 9 + 1 >= 10: the count returns to 0 and a
    // pause of 300,000 ms starts. That try itself still gets 401; the ones after it get 429.
    const bloque = nombre + 1 >= ESSAIS_MAX;
    this.essais.set(
      cle,
      bloque ? { nombre: 0, jusqua: Date.now() + PAUSE_ESSAIS } : { nombre: nombre + 1, jusqua: 0 },
    );
    throw new Refuse(401, "code_incorrect", "Code incorrect.");
  }

  verifierPin(etablissementId: string, utilisateurId: string, pin: string): Utilisateur {
    const utilisateur = this.utilisateurs(etablissementId).find((u) => u._id === utilisateurId);
    const juste = !!utilisateur && memeTexte(hacherPin(pin, utilisateur.sel), utilisateur.pinHash);
    this.limiterEssais(`${etablissementId} ${utilisateurId}`, juste);
    // The cast holds because limiterEssais throws unless `juste` is true, and `juste` requires a
    // member to have been found.
    return utilisateur as Utilisateur;
  }

  ouvrirSession(poste: Poste, utilisateurId: string, pin: string) {
    // The PIN is judged before the role: a wrong PIN gives 401 and counts as a try, while a right
    // one from a member who isn't in charge gives 403.
    if (!estResponsable(this.verifierPin(poste.etablissementId, utilisateurId, pin)))
      throw new Refuse(403, "interdit", "Réservé au propriétaire et au gérant.");
    const session = randomBytes(24).toString("base64url");
    // Sessions run on the real clock, here and in utilisateurDeSession, so `decalage` doesn't move
    // them. Use doesn't extend the 30 minutes.
    this.etat.sessions[session] = { posteId: poste.id, utilisateurId, expire: Date.now() + 30 * 60_000 };
    this.garder();
    return session;
  }

  utilisateurDeSession(poste: Poste, jeton: string | undefined): string {
    const session = chercher(this.etat.sessions, jeton ?? "");
    // The member is read again on each call, so someone deactivated or given a lesser role loses
    // an open session at once.
    const membre = this.utilisateurs(poste.etablissementId).find(({ _id }) => _id === session?.utilisateurId);
    if (!session || session.posteId !== poste.id || session.expire < Date.now() || !estResponsable(membre))
      throw new Refuse(401, "session_requise", "Confirmez votre code pour gérer l'établissement en ligne.");
    return session.utilisateurId;
  }

  demanderMomo({ montant, telephone, operateur }: Record<string, unknown>) {
    // Written as a negation so that NaN is refused too: Number("abc") > 0 is false, as is
    // Number(undefined) > 0.
    if (!(Number(montant) > 0)) throw new Refuse(400, "montant_invalide", "Montant invalide.");
    const demande: DemandeMomo = {
      id: randomUUID(),
      statut: "en_attente",
      operateur: String(operateur),
      telephone: String(telephone),
      montant: Number(montant),
      transaction: null,
      motif: null,
      simulation: true,
      debut: Date.now(),
    };
    this.etat.demandes[demande.id] = demande;
    this.garder();
    return this.etatMomo(demande.id);
  }

  /** No money moves: a number ending in 0 refuses, in 9 never answers, any other pays after 3 seconds. */
  etatMomo(id: string) {
    const demande = chercher(this.etat.demandes, id);
    if (!demande) throw new Refuse(404, "demande_inconnue", "Demande inconnue.");
    const [age, chiffre] = [Date.now() - demande.debut, demande.telephone.at(-1)];
    // No timer runs; a request moves on when somebody asks about it. At an age of 5 s, a number
    // ending in 4 has succeeded and one ending in 9 still waits until 60 s.
    if (demande.statut === "en_attente" && age >= (chiffre === "9" ? 60_000 : 3000)) {
      if (chiffre === "9")
        Object.assign(demande, { statut: "echoue", motif: "Délai dépassé : le client n’a pas répondu." });
      else if (chiffre === "0")
        Object.assign(demande, { statut: "echoue", motif: "Paiement refusé par le client." });
      else
        Object.assign(demande, { statut: "reussi", transaction: `SIM${id.replace(/\D/g, "").slice(0, 10)}` });
      this.garder();
    }
    const { debut, ...visible } = demande;
    return visible;
  }

  /** What a local server needs to know its establishment's devices: never their secrets. */
  empreintesPostes = (etablissementId: string) =>
    new Map(
      this.etat.postes
        .filter((p) => p.etablissementId === etablissementId && !p.revoque)
        .map((p) => [p.id, createHash("sha256").update(p.secret).digest("hex")]),
    );
}
