/*
 * Turns requests about staff members into the documents to keep, a journal entry and a reply,
 * without storing anything itself. `creerMembre` builds a new document; the other rules go through
 * `surMembre`, which finds the member, applies a partial change and words the journal from the
 * result.
 */
import type { Role, Utilisateur } from "@/core/data/documents/catalogue";
import { traduire } from "@/core/i18n/traduire";
import { couper } from "@/core/settings/textes";
import { changee, exiger, nomDemande, nouvelle, RefusGestion, type Regle } from "../catalogue/gestion/regle";

/**
 * Gives an empty string for a missing title, which the rules below store as undefined. The last
 * trim is for a cut that falls just after a space.
 */
export const intituleFonction = (fonction: string | null | undefined): string =>
  couper((fonction ?? "").trim().replace(/\s+/g, " "), 40).trim();

/** A new code comes hashed: only whoever keeps the catalogue may see it. */
type CodeHache = Pick<Utilisateur, "sel" | "pinHash">;

export interface NouveauMembre extends CodeHache {
  nom: string;
  role: Role;
  fonction?: string;
}

export const creerMembre: Regle<NouveauMembre, { id: string }> = (_, demande, contexte) => {
  const { role, sel, pinHash } = demande;
  const nom = nomDemande(demande);
  if (!nom) throw new RefusGestion(traduire("Indiquez un nom."));
  const fonction = intituleFonction(demande.fonction) || undefined;
  const membre = nouvelle<Utilisateur>(
    "utilisateur",
    { nom, role, sel, pinHash, actif: true, fonction },
    contexte,
  );
  return {
    fiches: [membre],
    journal: { action: "utilisateur.creation", detail: `${nom} (${role})` },
    reponse: { id: membre._id },
  };
};

/** A change of one member, and the journal's words for it. */
const surMembre =
  <C>(
    changement: (demande: C) => Partial<Utilisateur>,
    noter: (membre: Utilisateur, demande: C) => { action: string; detail: string },
  ): Regle<{ id: string } & C, object> =>
  ({ utilisateurs }, demande) => {
    // `noter` receives the changed member, so the journal tells the new values and not the old
    // ones.
    const membre = changee(exiger(utilisateurs, demande.id), changement(demande));
    return { fiches: [membre], journal: noter(membre, demande), reponse: {} };
  };

/**
 * Anything but a true boolean deactivates, a missing value included.
 */
export const changerActif = surMembre<{ actif: boolean }>(
  ({ actif }) => ({ actif: actif === true }),
  ({ nom, actif }) => ({
    action: actif ? "utilisateur.activation" : "utilisateur.desactivation",
    detail: nom,
  }),
);

export const definirFonction = surMembre<{ fonction: string }>(
  ({ fonction }) => ({ fonction: intituleFonction(fonction) || undefined }),
  ({ nom, fonction = "—" }) => ({ action: "utilisateur.fonction", detail: `${nom} : ${fonction}` }),
);

/**
 * An empty choice is kept as undefined, not as an empty list, and the journal shows a dash for it.
 */
export const definirStations = surMembre<{ postes: readonly string[] }>(
  ({ postes: stations }) => ({ postes: stations?.length ? [...stations] : undefined }),
  ({ nom, postes }) => ({ action: "utilisateur.postes", detail: `${nom} : ${postes?.join(", ") || "—"}` }),
);

/** A new role opens other stations; somebody who had left is back. */
export const affecter = surMembre<{ role: Role }>(
  ({ role }) => ({ role, postes: undefined, actif: true }),
  ({ nom, role }) => ({ action: "utilisateur.role", detail: `${nom} (${role})` }),
);

/**
 * The journal names the member and leaves out the salt and the hash.
 */
export const changerCode = surMembre<CodeHache>(
  ({ sel, pinHash }) => ({ sel, pinHash }),
  ({ nom }) => ({ action: "utilisateur.pin", detail: nom }),
);
