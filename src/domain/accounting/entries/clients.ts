import type { Reglement } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { argentDe, datee, ecrire, type Fait } from "../ecriture";

const LIBELLES: Readonly<Record<NonNullable<Reglement["nature"]>, string>> = {
  prepaiement: traduire("Carte prépayée chargée"),
  acompte: traduire("Acompte de réservation"),
};

export const libelleReglementClient = ({ nature }: Pick<Reglement, "nature">): string =>
  nature ? LIBELLES[nature] : traduire("Règlement d'ardoise");

/** Tabs that were settled, and what clients paid in advance. */
export const reglementsClients: Fait = function* (donnees, contexte) {
  for (const reglement of donnees.reglements) {
    const { mode, montant, clientId, reference: piece } = reglement;
    const [compte, journal] = argentDe(mode);
    const libelle = libelleReglementClient(reglement);
    yield* ecrire(
      { ...datee(reglement, contexte), journal, piece, libelle },
      [[compte, montant]],
      ["411", clientId],
    );
  }
};
