/*
 * Creates the members of the staff and changes their status, job title, posts and role in the
 * local catalogue. Edits go through `changerMembre`, which lays the changed fields over the stored
 * record and hands the result back, so that the journal entry written afterwards can name the
 * member.
 */
import { baseCatalogue } from "@/core/data/bases";
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { ecrireDocument, journaliserApres, nouvelId } from "@/core/data/ecrireDocument";
import { hacherPin, nouveauSel } from "@/core/device/codePin";
import { sansVides } from "../ecriture";
import { changerFiche } from "./enregistrement";

/**
 * Trims, reduces each run of spaces to one and keeps 40 characters at the most. The second trim is
 * needed because the cut can fall right after a space.
 */
const intitule = (fonction: string) => fonction.trim().replace(/\s+/g, " ").slice(0, 40).trim();

export async function creerMembreLocal(nom: string, role: Role, pin: string, parId: string, fonction = "") {
  // Each member gets a salt of their own, so two members with the same PIN don't share a hash. It
  // is stored beside the hash, because checking an entered PIN takes the same salt.
  const sel = nouveauSel();
  const membre = {
    _id: `utilisateur:${nouvelId()}`,
    type: "utilisateur",
    nom,
    role,
    sel,
    pinHash: await hacherPin(pin, sel),
    actif: true,
    fonction: intitule(fonction) || undefined,
  };
  await ecrireDocument(baseCatalogue, sansVides(membre));
  await journaliserApres(parId, "utilisateur.creation", `${nom} (${role})`);
}

/** Changes the stored record, read again so that the latest revision is the one replaced. */
async function changerMembre(
  { _id }: Pick<Utilisateur, "_id">,
  champs: Partial<Utilisateur>,
): Promise<Utilisateur> {
  // The given fields are spread last, so a field passed as undefined overrides the stored value.
  // That is how callers clear a title or the posts.
  const membre = { ...(await baseCatalogue.get<Utilisateur>(_id)), ...champs };
  await changerFiche(membre);
  return membre;
}

/**
 * Only the id is taken from the caller: the other fields of a copy held on screen could be out of
 * date and never reach the record.
 */
type Membre = Pick<Utilisateur, "_id">;

export async function changerActifLocal(membre: Membre, actif: boolean, parId: string) {
  const { nom } = await changerMembre(membre, { actif });
  await journaliserApres(parId, actif ? "utilisateur.activation" : "utilisateur.desactivation", nom);
}

export async function definirFonctionLocal(membre: Membre, fonction: string, parId: string) {
  // The title is cleaned once for both uses: an empty result clears the stored field and shows as
  // a dash in the journal.
  const taillee = intitule(fonction);
  const { nom } = await changerMembre(membre, { fonction: taillee || undefined });
  await journaliserApres(parId, "utilisateur.fonction", `${nom} : ${taillee || "—"}`);
}

export async function definirPostesLocal(membre: Membre, postes: readonly string[], parId: string) {
  // An empty list is stored as undefined, so no posts has a single form in the record.
  const { nom } = await changerMembre(membre, { postes: postes.length ? [...postes] : undefined });
  await journaliserApres(parId, "utilisateur.postes", `${nom} : ${postes.join(", ") || "—"}`);
}

/**
 * A new role also clears the posts, so those picked under the former role don't follow the member
 * into the new one.
 */
export async function affecterLocal(membre: Membre, role: Role, parId: string) {
  const { nom } = await changerMembre(membre, { role, postes: undefined });
  await journaliserApres(parId, "utilisateur.role", `${nom} (${role})`);
}
