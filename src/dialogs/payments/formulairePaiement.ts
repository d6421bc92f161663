import type { Session } from "@/core/data/documents/caisse";
import type { ModePaiement, Operateur } from "@/core/data/documents/commun";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Paiement } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { MODES_PAIEMENT, refMoyenPaiement } from "@/core/settings/moyensPaiement";
import { MODE_PAR_OPERATEUR } from "@/core/settings/operateurs";
import type { CanalMobile } from "@/domain/payments/canaux";
import { REFERENCES_MODES } from "@/domain/payments/referencesModes";
import { suitSoldesTelephones } from "@/domain/till/comptageTiroir";
import type { ConfigMomo, DemandeMomo } from "./demandeMomo";

/** What is typed to take money, whatever it pays. */
export interface FormulairePaiement {
  moyenId: string;
  montant?: number;
  /** Cash that is handed over. */
  remis?: number;
  /** Trace that the payment leaves outside the till. */
  reference: string;
  /** Phone that received a transfer. */
  operateur?: CanalMobile;
  voie: "demande" | "reference";
}

/** The form as it opens: cash, or the request to a customer's phone that a reload had interrupted. */
export const formulaireVide = (
  moyens: readonly MoyenPaiement[],
  demande?: Operateur,
): FormulairePaiement => ({
  moyenId: demande
    ? (moyens.find(({ operateur }) => operateur === demande)?.id ??
      idDeMode(moyens, MODE_PAR_OPERATEUR[demande]))
    : "especes",
  reference: "",
  voie: "demande",
});

/** The means of that id, else one that stands for the mode of that name. */
export const moyenChoisi = (moyens: readonly MoyenPaiement[], id: string): MoyenPaiement =>
  moyens.find((moyen) => moyen.id === id) ??
  (estMode(id)
    ? { id, mode: id, actif: true }
    : (moyens[0] ?? { id: "especes", mode: "especes", actif: true }));

const estMode = (id: string): id is ModePaiement => (MODES_PAIEMENT as readonly string[]).includes(id);

export const idDeMode = (moyens: readonly MoyenPaiement[], mode: ModePaiement): string =>
  moyens.find((moyen) => moyen.mode === mode)?.id ?? mode;

export const estMoyenADemande = ({ id, mode, operateur }: MoyenPaiement): boolean =>
  operateur === "mcx" || (mode === "momo" && (id === "momo" || !!operateur));

/** Whether the server can ask the customer's phone for money through this means. */
export const demandePossible = (moyen: MoyenPaiement, { actif, operateurs }: ConfigMomo): boolean =>
  estMoyenADemande(moyen) &&
  actif &&
  (operateurs?.some((relie) =>
    moyen.operateur ? relie === moyen.operateur : MODE_PAR_OPERATEUR[relie] === moyen.mode,
  ) ??
    true);

/** How money came: its means, and what was typed of it. */
export interface MoyenRecu extends Pick<FormulairePaiement, "reference" | "operateur"> {
  moyen: MoyenPaiement;
}

const operateurDe = ({ moyen, operateur }: MoyenRecu) => moyen.operateur ?? operateur;

/** What misses to find the money again outside the till. */
export function refusReference(recu: MoyenRecu, session: Session): string | undefined {
  const { id, mode } = recu.moyen;
  if (mode === "especes" || mode === "ardoise") return undefined;
  if (!recu.reference.trim()) return REFERENCES_MODES[mode].manque;
  if (id === "momo" && !operateurDe(recu) && suitSoldesTelephones(session))
    return traduire(
      "Choisissez l’opérateur qui a reçu le paiement (MTN ou Orange) : les soldes des téléphones sont suivis.",
    );
}

export const refusInsuffisant = (): string => traduire("La somme reçue est inférieure au montant encaissé.");

/** What a document records of how the money came; `demande` is a request that the customer has paid. */
export function champsMoyen(
  recu: MoyenRecu,
  demande?: DemandeMomo,
): Pick<Paiement, "mode" | "reference" | "momo" | "operateur" | "moyen" | "libelle"> {
  const { moyen, reference } = recu;
  const { mode } = moyen;
  const trace = mode === "especes" || mode === "ardoise" ? "" : (demande?.transaction ?? reference.trim());
  return {
    mode,
    reference: trace || undefined,
    momo: demande && {
      demande: demande.id,
      operateur: demande.operateur,
      telephone: demande.telephone,
    },
    operateur: mode === "momo" && !demande ? operateurDe(recu) : undefined,
    ...refMoyenPaiement(moyen),
  };
}
