/*
 * Writes the establishment's settings, kept in one catalogue document, and journals each change.
 * Each exported writer prepares its own group of fields and hands it to changerParametres, which
 * reads the stored document, lays the group over it and writes the result; the journal entry comes
 * after that write. The merge goes one level deep, so a group replaces the stored one whole,
 * except where enregistrerEtablissementLocal merges inside it first. Changing the preparation
 * posts also touches the users who were given them.
 */
import { estResponsable } from "@/core/access/droits";
import { estPosteStandard, postesPreparation } from "@/core/access/postesPreparation";
import { baseCatalogue } from "@/core/data/bases";
import type { Categorie, Utilisateur } from "@/core/data/documents/catalogue";
import type { DocumentParametres } from "@/core/data/documents/collections";
import type {
  AjustementsDroits,
  Fiscalite,
  ParametresEtablissement,
  PostePreparation,
  ProgrammeFidelite,
  ReglagesTresorerie,
  TaxeSejour,
} from "@/core/data/documents/parametres";
import { ecrireDocument, journaliserApres } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { ecrireEnLot, lireCatalogueParType, rempli, sansVides } from "../ecriture";
import { changerFiche } from "./enregistrement";

/**
 * Used only when the first settings document is made: a fixed id keeps a second first write from
 * making another document beside it.
 */
const ID_PARAMETRES = "parametres:etablissement";

/** Lays fields over the settings document, made when there is none; an undefined field is removed. */
async function changerParametres(
  changer: (actuels: ParametresEtablissement) => ParametresEtablissement,
): Promise<ParametresEtablissement> {
  // With no settings yet, actuels is undefined, and that decides further down between changing and
  // creating.
  const [actuels] = await lireCatalogueParType<DocumentParametres>("parametres");
  // A key given as undefined overrides the stored value, while a key left out keeps it: { postes:
  // undefined } clears the posts and { } changes nothing.
  const changes = { ...actuels, ...changer(actuels ?? {}) };
  // The merged object still carries the _id it was read with, so an existing document is changed
  // in place.
  if (actuels) await changerFiche(changes as DocumentParametres);
  else await ecrireDocument(baseCatalogue, sansVides({ ...changes, _id: ID_PARAMETRES, type: "parametres" }));
  // Gives back the whole merge, so callers can journal fields they didn't send, such as the name.
  return changes;
}

/**
 * Tax details may come one at a time; the stored ones fill in the rest.
 */
type ChampsEtablissement = Omit<ParametresEtablissement, "fiscalite"> & { fiscalite?: Partial<Fiscalite> };

/**
 * Undefined stays undefined, so an emptied number is dropped by sansVides instead of becoming
 * text.
 */
const majuscules = (texte: string | undefined) => texte?.toUpperCase();

export async function enregistrerEtablissementLocal(champs: ChampsEtablissement, parId: string) {
  // Both groups are taken out of the spread below, or a partial one would replace all that is
  // stored of it.
  const { parametres, fiscalite, ...autres } = champs;
  // Stored { a: 1, b: 2 } with { b: 3 } sent gives { a: 1, b: 3 }. The "in" tests matter: without
  // them a number that wasn't sent would be laid over as undefined and erase the stored one.
  const changes = await changerParametres((actuels) => ({
    ...autres,
    ...(parametres && { parametres: { ...actuels.parametres, ...parametres } }),
    ...(fiscalite && {
      fiscalite: sansVides({
        ...actuels.fiscalite,
        ...fiscalite,
        ...("niu" in fiscalite && { niu: majuscules(fiscalite.niu) }),
        ...("rccm" in fiscalite && { rccm: majuscules(fiscalite.rccm) }),
        ...("identifiant" in fiscalite && { identifiant: majuscules(fiscalite.identifiant) }),
      }),
    }),
  }));
  // An empty list of modules still counts as a change of modules, since an array is truthy. The
  // detail is read from the merge, so it names the sector even when only modules were sent.
  if (champs.modules || champs.secteur) {
    const detail = [changes.secteur, ...(changes.modules ?? [])].filter(Boolean).join(", ");
    return journaliserApres(parId, "modules.modification", detail);
  }
  await journaliserApres(parId, "etablissement.modification", champs.nom ?? "");
}

/**
 * Three steps in a fixed order: refuse while a category still depends on a missing post, save the
 * posts, then take from the members those they may no longer hold. The refusal comes before any
 * write, so nothing is half done.
 */
export async function enregistrerPostesPreparation(postes: readonly PostePreparation[], parId: string) {
  const connus = new Set(postesPreparation(postes).map(({ id }) => id));
  const categories = await lireCatalogueParType<Categorie>("categorie");
  // Stops at the first category whose station is unknown; the message names that post alone.
  const orpheline = categories.find(({ station }) => !connus.has(station));
  if (orpheline)
    throw new Error(
      traduire(
        "Le poste « {poste} » prépare encore des catégories : choisissez-leur un autre poste avant de le retirer.",
        { poste: orpheline.station },
      ),
    );
  const nommes = postes.map((poste) => ({ ...poste, nom: poste.nom.trim() }));
  await changerParametres(() => ({ postes: nommes.length ? nommes : undefined }));

  // A standard post stays open to everyone. Another must be in the new list, and the member must
  // be in charge or have a role the post accepts.
  const ouvert = ({ role }: Utilisateur, id: string) =>
    estPosteStandard(id) ||
    nommes.some((poste) => poste.id === id && (estResponsable(role) || poste.roles.includes(role)));
  const membres = await lireCatalogueParType<Utilisateur>("utilisateur");
  // Filtering can only shorten the list, so equal lengths mean nothing changed and the member
  // isn't rewritten. With posts ["a", "b"] and "b" closed, 1 differs from 2 and the member is
  // written with ["a"]. Members without posts compare 0 with 0 and are skipped.
  const ajustes = membres.flatMap((membre) => {
    const gardes = membre.postes?.filter((id) => ouvert(membre, id)) ?? [];
    if (gardes.length === (membre.postes?.length ?? 0)) return [];
    return [{ ...membre, postes: gardes.length ? gardes : undefined }];
  });
  await ecrireEnLot(ajustes, baseCatalogue);
  const noms = nommes.map(({ nom }) => nom).join(", ");
  await journaliserApres(parId, "postes.modification", noms || traduire("Bar et cuisine"));
}

export async function reglerTresorerie(
  { categories, frais, soldes, comptes, modes, moyens }: ReglagesTresorerie,
  parId: string,
) {
  // The modes are picked out of MODES_PAIEMENT, so they take its order, lose duplicates and
  // unknown names, and keep cash even when it wasn't ticked. Cash is likewise forced active among
  // the moyens.
  const tresorerie: ReglagesTresorerie = sansVides({
    categories: categories?.length ? categories : undefined,
    frais: rempli(frais),
    soldes: rempli(soldes),
    comptes: rempli(comptes),
    modes: modes && MODES_PAIEMENT.filter((mode) => mode === "especes" || modes.includes(mode)),
    moyens: moyens?.length
      ? moyens.map((moyen) => (moyen.id === "especes" ? { ...moyen, actif: true } : moyen))
      : undefined,
  });
  await changerParametres(() => ({ tresorerie: rempli(tresorerie) }));
  // Zero counts and zero rates are falsy and go unmentioned; when nothing is left, a general label
  // is journaled.
  const detail = [
    categories?.length && `${categories.length} catégories de caisse`,
    frais?.momo && `frais Mobile Money ${frais.momo} %`,
    frais?.carte && `frais carte ${frais.carte} %`,
  ].filter(Boolean);
  await journaliserApres(parId, "tresorerie.modification", detail.join(" · ") || "Réglages de trésorerie");
}

/** Changes one group of the settings and journals it under the establishment's name. */
async function reglerGroupe(champs: ParametresEtablissement, parId: string, action: string) {
  const { nom = "" } = await changerParametres(() => champs);
  await journaliserApres(parId, action, nom);
}

export const enregistrerDroitsLocal = (droits: AjustementsDroits, parId: string) =>
  reglerGroupe({ droits }, parId, "droits.modification");

export function enregistrerDocumentsLocal(documents: Record<string, unknown>, parId: string) {
  // Blank strings, empty objects, numbers and booleans are dropped. The trim only serves the test:
  // { a: " ", b: {}, c: "x " } keeps c as "x ", space included.
  const remplis = Object.entries(documents).filter(([, valeur]) =>
    typeof valeur === "string"
      ? valeur.trim()
      : valeur && typeof valeur === "object" && Object.keys(valeur).length,
  );
  return reglerGroupe({ documents: rempli(Object.fromEntries(remplis)) }, parId, "documents.modification");
}

/**
 * Blank conditions become undefined, which removes the field.
 */
export const enregistrerConditionsEvenementLocal = (conditions: string, parId: string) =>
  reglerGroupe({ conditionsEvenement: conditions.trim() || undefined }, parId, "contrat.modification");

/**
 * The rule is saved even when the programme is suspended, so its figures are still there when it
 * resumes; only the journal text differs.
 */
export async function enregistrerFideliteLocal(fidelite: ProgrammeFidelite, parId: string) {
  await changerParametres(() => ({ fidelite }));
  const { actif, palier, seuil, valeur } = fidelite;
  const regle = `1 point / ${formaterMontant(palier)} · ${seuil} points = ${formaterMontant(valeur)}`;
  await journaliserApres(parId, "fidelite.modification", actif ? regle : "Programme suspendu");
}

export async function enregistrerTaxeSejourLocal(taxe: TaxeSejour, parId: string) {
  // An amount of zero removes the whole tax, its per-person choice included.
  await changerParametres(() => ({ taxeSejour: taxe.montant ? taxe : undefined }));
  const unite = taxe.parPersonne ? "par personne et par nuit" : "par nuit";
  const detail = taxe.montant ? `${formaterMontant(taxe.montant)} ${unite}` : "Sans taxe de séjour";
  await journaliserApres(parId, "taxe.modification", detail);
}
