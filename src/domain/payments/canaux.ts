import type { Fermeture, Session } from "@/core/data/documents/caisse";
import type { Canal, ModePaiement } from "@/core/data/documents/commun";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { sommesPar } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { LIBELLES_MODES, libelleMoyen, MODES_PAIEMENT } from "@/core/settings/moyensPaiement";
import { operateursMomoPays } from "@/core/settings/operateurs";

export const CANAUX: readonly Canal[] = ["especes", "mtn", "orange", "momo", "carte", "virement", "cheque"];

export const LIBELLES_CANAUX: Readonly<Record<Canal, string>> = {
  especes: traduire("Espèces"),
  mtn: traduire("MTN Mobile Money"),
  orange: traduire("Orange Money"),
  momo: traduire("Mobile Money (autre)"),
  carte: traduire("Carte"),
  virement: traduire("Virement"),
  cheque: traduire("Chèque"),
};

type Soldes = Readonly<Record<string, number>>;
type Frais = NonNullable<ReglagesTresorerie["frais"]>;

/** What a payment, a settlement or a refund says of where its money went. */
export interface VoieArgent {
  mode: ModePaiement | "avoir";
  moyen?: string;
  operateur?: string;
  momo?: { operateur: string };
}

/** Money on a phone: by operator, `momo` for any other. */
export type CanalMobile = "mtn" | "orange" | "momo";

export const estCanalMobile = (canal: string | null): canal is CanalMobile =>
  estOperateur(canal) || canal === "momo";

const estOperateur = (cle: string | null | undefined): cle is "mtn" | "orange" =>
  cle === "mtn" || cle === "orange";

const estModeConnu = (cle: string): cle is ModePaiement =>
  (MODES_PAIEMENT as readonly string[]).includes(cle);

/** The wallet of another operator, as Wave, under its own name where there is one alone. */
export function autrePorteMonnaie(
  moyens: readonly MoyenPaiement[],
): { id: CanalMobile; libelle: string } | undefined {
  const [seul, ...autres] = moyens.filter(
    ({ id, mode, operateur, actif }) => actif && mode === "momo" && id !== "momo" && !estOperateur(operateur),
  );
  return seul && { id: "momo", libelle: autres.length ? LIBELLES_CANAUX.momo : libelleMoyen(seul) };
}

export function canalOperateur(operateur: string | undefined): CanalMobile | undefined {
  if (!operateur) return undefined;
  return estOperateur(operateur) ? operateur : "momo";
}

/** Null for what brings no money: the tab and credit notes. */
export function canalPaiement(
  { mode, moyen, operateur, momo }: VoieArgent,
  moyens: readonly MoyenPaiement[],
): Canal | null {
  if (mode === "ardoise" || mode === "avoir") return null;
  if (mode !== "momo") return mode;
  const connu = momo?.operateur ?? operateur ?? moyens.find(({ id }) => id === moyen)?.operateur;
  return canalOperateur(connu) ?? "momo";
}

/** Account whose balance a payment moves; null for cash, which is counted. */
export function cleComptePaiement(encaissement: VoieArgent, moyens: readonly MoyenPaiement[]): string | null {
  if (encaissement.mode === "especes") return null;
  const canal = canalPaiement(encaissement, moyens);
  if (!canal) return null;
  return estOperateur(canal) ? canal : (encaissement.moyen ?? encaissement.mode);
}

export function modeDuCompte(cle: string, moyens: readonly MoyenPaiement[]): Canal {
  if (estOperateur(cle)) return cle;
  const mode = moyens.find(({ id }) => id === cle)?.mode ?? (estModeConnu(cle) ? cle : "momo");
  return mode === "ardoise" ? "momo" : mode;
}

export function libelleCompteTresorerie(cle: string, moyens: readonly MoyenPaiement[]): string {
  if (estOperateur(cle)) {
    const telephone = moyens.find(({ mode, operateur }) => mode === "momo" && operateur === cle);
    return telephone ? libelleMoyen(telephone) : LIBELLES_CANAUX[cle];
  }
  const moyen = moyens.find(({ id }) => id === cle);
  if (moyen) return libelleMoyen(moyen);
  // A means that was taken out of the settings: its id says nothing to anybody.
  return estModeConnu(cle) ? LIBELLES_MODES[cle] : LIBELLES_CANAUX[modeDuCompte(cle, moyens)];
}

export function modeRapprochement(moyen: MoyenPaiement): "solde" | "transactions" | null {
  if (moyen.mode === "ardoise") return null;
  if (moyen.mode === "especes") return "solde";
  return moyen.rapprochement ?? (moyen.mode === "momo" ? "solde" : "transactions");
}

/** Accounts whose balance the cashier enters when the till opens and when it closes. */
export function comptesSuivisEnSolde(
  moyens: readonly MoyenPaiement[],
  pays: string,
): { cle: string; libelle: string }[] {
  const comptes = new Map<string, string>();
  const suivre = (cle: string, libelle: string) => {
    if (!comptes.has(cle)) comptes.set(cle, libelle);
  };
  for (const moyen of moyens) {
    if (!moyen.actif || moyen.mode === "especes" || modeRapprochement(moyen) !== "solde") continue;
    const operateurs = moyen.id === "momo" ? operateursMomoPays(pays) : [];
    if (moyen.mode === "momo" && estOperateur(moyen.operateur)) suivre(moyen.operateur, libelleMoyen(moyen));
    else if (operateurs.length > 0)
      for (const cle of operateurs) suivre(cle, libelleCompteTresorerie(cle, moyens));
    else suivre(moyen.id, libelleMoyen(moyen));
  }
  return [...comptes].map(([cle, libelle]) => ({ cle, libelle }));
}

export const soldesOuvertureSession = (
  session: Pick<Session, "momoDepart" | "soldesDepart">,
): Record<string, number> => ({ ...session.momoDepart, ...session.soldesDepart });

export const soldesDeclares = (
  fermeture: Pick<Fermeture, "momoSoldes" | "soldesFin">,
): Record<string, number> => ({ ...fermeture.momoSoldes, ...fermeture.soldesFin });

/** The two groups in which balances are stored; an empty one is left out. */
export function repartirSoldes(soldes: Soldes): Pick<Session, "momoDepart" | "soldesDepart"> {
  const entrees = Object.entries(soldes);
  const momo = entrees.filter(([cle]) => estOperateur(cle));
  const autres = entrees.filter(([cle]) => !estOperateur(cle));
  return {
    ...(momo.length > 0 && { momoDepart: Object.fromEntries(momo) }),
    ...(autres.length > 0 && { soldesDepart: Object.fromEntries(autres) }),
  };
}

/** Money received on a channel as the closing of the till tells it. */
export function montantDeclare(
  fermeture: Pick<Fermeture, "momo" | "recus"> | undefined,
  canal: Canal,
): number | undefined {
  if (canal === "especes") return undefined;
  return estCanalMobile(canal) ? fermeture?.momo?.[canal] : fermeture?.recus?.[canal];
}

/** `taux` in percent. */
export const montantFrais = (montant: number, taux = 0): number => Math.round((montant * taux) / 100);

/** What operators and the bank keep of some takings, by channel. Refunds don't bring it back: they are no part of these. */
export const fraisRecus = (
  recus: Iterable<{ canal: Canal; montant: number }>,
  frais?: Frais,
): readonly (readonly [canal: Canal, montant: number])[] =>
  Array.from(
    sommesPar(
      recus,
      ({ canal }) => canal,
      ({ montant }) => montant,
    ),
    ([canal, montant]) => [canal, fraisCanal(canal, montant, frais)] as const,
  );

export function fraisCanal(canal: Canal, montant: number, frais: Frais = {}): number {
  if (canal === "carte") return montantFrais(montant, frais.carte);
  return estCanalMobile(canal) ? montantFrais(montant, frais.momo) : 0;
}
