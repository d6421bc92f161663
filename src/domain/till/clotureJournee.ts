import type { ClotureJournee, LigneCloture, Session } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Canal } from "@/core/data/documents/commun";
import { parCreation } from "@/core/data/documents/ordres";
import type { MoyenPaiement, ReglagesTresorerie } from "@/core/data/documents/parametres";
import { indexer, sommeDe, sommeMontants } from "@/core/data/listes";
import { decalerJour, JOUR_MS } from "@/core/settings/jours";
import { CANAUX, estCanalMobile, fraisCanal, montantDeclare } from "@/domain/payments/canaux";
import { estArdoise } from "@/domain/payments/modesPaiement";
import { bilanSession, fermetureDe } from "./bilanSession";
import { encaissementsParCanal } from "./encaissementsParCompte";
import { reglementsRecus, remboursements, ventesPayees } from "./passagesArgent";

interface ChiffresCanal {
  ventes: number;
  reglements: number;
  rembourse: number;
  attendu: number;
}

export interface ChiffresJournee {
  sessions: Session[];
  /** Tills still open. */
  ouvertes: number;
  canaux: Record<Canal, ChiffresCanal>;
  especes: {
    fonds: number;
    entrees: number;
    sorties: number;
    attendu: number;
    compte: number;
    ecartCaisses: number;
  };
  /** What the cashiers declared at their closing. */
  declare: Partial<Record<Canal, number>>;
  ventes: { ttc: number; ardoises: number; encaisse: number; additions: number };
}

/** Tills opened in [debut, fin[, and on request every till still open: these first, then the newest. */
export function sessionsPeriode(
  donnees: Collections,
  debut: string,
  fin: string,
  avecOuvertes = false,
): Session[] {
  const ouverte = ({ _id }: Session) => !fermetureDe(donnees, _id);
  return donnees.sessions
    .filter(
      (session) => (session.creeLe >= debut && session.creeLe < fin) || (avecOuvertes && ouverte(session)),
    )
    .sort((a, b) => Number(ouverte(b)) - Number(ouverte(a)) || parCreation(b, a));
}

export function chiffresJournee(
  donnees: Collections,
  debut: string,
  fin: string,
  moyens: readonly MoyenPaiement[],
): ChiffresJournee {
  const sessions = sessionsPeriode(donnees, debut, fin);
  const desSessions = <D extends { sessionId?: string }>(documents: readonly D[]): D[] => {
    const parSession = indexer(documents, "sessionId") as ReadonlyMap<string, readonly D[]>;
    return sessions.flatMap(({ _id }) => parSession.get(_id) ?? []);
  };
  const paiements = desSessions(donnees.paiements);
  const retours = desSessions(donnees.retours).filter(({ mode }) => mode !== "avoir");

  const canaux = Object.fromEntries(
    CANAUX.map((canal) => [canal, { ventes: 0, reglements: 0, rembourse: 0, attendu: 0 }]),
  ) as Record<Canal, ChiffresCanal>;
  const reglements = desSessions(donnees.reglements);
  for (const { canal, montant } of ventesPayees({ paiements }, moyens)) canaux[canal].ventes += montant;
  for (const { canal, montant } of reglementsRecus({ reglements }, moyens))
    canaux[canal].reglements += montant;
  for (const { canal, montant } of remboursements({ retours }, moyens)) canaux[canal].rembourse -= montant;
  for (const canal of Object.values(canaux))
    canal.attendu = canal.ventes + canal.reglements - canal.rembourse;

  const bilans = sessions.map((session) => bilanSession(donnees, session));
  // A credit note undoes a sale too, though no till pays it out.
  const avoirs = donnees.retours.filter(
    ({ mode, creeLe }) => mode === "avoir" && creeLe >= debut && creeLe < fin,
  );
  return {
    sessions,
    ouvertes: bilans.filter(({ fermeture }) => !fermeture).length,
    canaux,
    especes: {
      fonds: sommeDe(sessions, ({ fondInitial }) => fondInitial),
      entrees: sommeDe(bilans, ({ entrees }) => entrees),
      sorties: sommeDe(bilans, ({ sorties }) => sorties),
      attendu: sommeDe(bilans, ({ attendues }) => attendues),
      compte: sommeDe(bilans, ({ comptees = 0 }) => comptees),
      ecartCaisses: sommeDe(bilans, ({ ecart = 0 }) => ecart),
    },
    declare: montantsDeclares(donnees, { sessions, canaux }, moyens),
    ventes: {
      ttc: sommeMontants(paiements) - sommeMontants([...retours, ...avoirs]),
      ardoises: sommeMontants(paiements.filter(estArdoise)),
      encaisse: sommeDe(Object.values(canaux), ({ attendu }) => attendu),
      additions: new Set(paiements.map(({ commandeId }) => commandeId)).size,
    },
  };
}

/**
 * Channels that at least one closing declared: what they should have brought, with the gaps that the cashiers found. A
 * balance holds all that came in until it was read, for tills of the next day too.
 */
function montantsDeclares(
  donnees: Collections,
  { sessions, canaux }: Pick<ChiffresJournee, "sessions" | "canaux">,
  moyens: readonly MoyenPaiement[],
): Partial<Record<Canal, number>> {
  const declares: Partial<Record<Canal, number>> = {};
  for (const { _id } of sessions)
    for (const canal of CANAUX) {
      const declare = montantDeclare(fermetureDe(donnees, _id), canal);
      if (declare === undefined) continue;
      const ecart = declare - (encaissementsParCanal(donnees, _id, moyens)[canal] ?? 0);
      declares[canal] = (declares[canal] ?? canaux[canal].attendu) + ecart;
    }
  return declares;
}

export const canauxCloture = ({ canaux, declare }: Pick<ChiffresJournee, "canaux" | "declare">): Canal[] =>
  CANAUX.filter((canal) => {
    const { ventes, reglements, rembourse } = canaux[canal];
    return canal === "especes" || ventes || reglements || rembourse || declare[canal];
  });

/** `recus` and `justifications`: what was entered, by channel. */
export function lignesCloture(
  chiffres: Pick<ChiffresJournee, "canaux" | "especes" | "declare">,
  recus: Readonly<Partial<Record<Canal, number>>>,
  justifications: Readonly<Partial<Record<Canal, string>>>,
): LigneCloture[] {
  const { canaux, especes, declare } = chiffres;
  return canauxCloture(chiffres).map((canal) => {
    const attendu = canal === "especes" ? especes.attendu : canaux[canal].attendu;
    const compte = canal === "especes" ? especes.compte : declare[canal];
    const recu = recus[canal] ?? compte ?? attendu;
    const justification = justifications[canal]?.trim();
    const { ventes, reglements, rembourse } = canaux[canal];
    return {
      canal,
      attendu,
      recu,
      ecart: recu - attendu,
      ...(compte !== undefined && { compte }),
      ...(canal !== "especes" && rembourse && { brut: ventes + reglements }),
      ...(justification && { justification }),
    };
  });
}

/**
 * A phone, or an account followed by its balance, may have paid out more than it received; so may a card, on a day that
 * only gave back what an earlier one had sold.
 */
const peutEtreNegatif = ({ canal, compte, attendu }: LigneCloture): boolean =>
  estCanalMobile(canal) || (canal !== "especes" && (compte !== undefined || attendu < 0));

/** Why the day can't be closed yet; null when it can. */
export function verifierCloture(
  { ouvertes }: Pick<ChiffresJournee, "ouvertes">,
  lignes: readonly LigneCloture[],
): "ouvertes" | "montant" | "justification" | null {
  if (ouvertes > 0) return "ouvertes";
  if (lignes.some((ligne) => !Number.isInteger(ligne.recu) || (ligne.recu < 0 && !peutEtreNegatif(ligne))))
    return "montant";
  return lignes.some(({ ecart, justification }) => ecart !== 0 && !justification?.trim())
    ? "justification"
    : null;
}

/**
 * Part of a gap that nothing else tells: the closings of the tills have recorded what cash was missing, and who counts
 * what arrived on an account counts it without the operator's fee, which the tills add to what they read. `frais`:
 * percentages.
 */
export function ecartLigneCloture(ligne: LigneCloture, frais?: ReglagesTresorerie["frais"]): number {
  const { canal, recu, compte, attendu, brut = attendu, ecart } = ligne;
  if (canal === "especes") return recu - (compte ?? attendu);
  if (ecart >= 0 || recu === compte) return ecart;
  return Math.min(0, ecart + Math.max(0, fraisCanal(canal, brut, frais)));
}

/**
 * The gaps of a closed day as they count now, in the order of its lines. A surplus was the money of a till that nobody
 * had heard of yet, as far as takings have arrived since.
 */
export function ecartsCloture(
  donnees: Collections,
  { jour, fin, canaux: lignes }: ClotureJournee,
  moyens: readonly MoyenPaiement[],
  frais?: ReglagesTresorerie["frais"],
): number[] {
  const ecarts = lignes.map((ligne) => ecartLigneCloture(ligne, frais));
  if (!ecarts.some((ecart) => ecart > 0)) return ecarts;
  const veille = indexer(donnees.cloturesJournee, "jour").get(decalerJour(jour, -1))?.[0];
  const debut = veille?.fin ?? new Date(Date.parse(fin) - JOUR_MS).toISOString();
  const comptees = () =>
    sommeDe(
      sessionsPeriode(donnees, debut, fin),
      ({ _id }) => fermetureDe(donnees, _id)?.especesComptees ?? 0,
    );
  return lignes.map(({ canal, attendu, compte = attendu }, rang) => {
    const ecart = ecarts[rang] ?? 0;
    if (ecart <= 0) return ecart;
    const arrive =
      canal === "especes"
        ? comptees() - compte
        : chiffresJournee(donnees, debut, fin, moyens).canaux[canal].attendu - attendu;
    return Math.max(0, ecart - Math.max(0, arrive));
  });
}
