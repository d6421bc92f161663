/*
 * Records salary advances, payslips, their payments and their cancellations, along with the
 * payroll settings. A payslip is validated first, then either paid or, as long as its month has no
 * payment, cancelled. A cancellation is a document of its own that names what it cancels. Whatever
 * could contradict an earlier act reads the lists first and throws before it writes.
 */
import type { Collections } from "@/core/data/documents/collections";
import type { ADocument, IdDe } from "@/core/data/documents/commun";
import type { IdPersonne } from "@/core/data/documents/formes";
import type {
  AvanceSalaire,
  LignePaie,
  Paie,
  ReglagesPersonnel,
  ReglementPaie,
} from "@/core/data/documents/personnel";
import { ecrireDocuments, entree } from "@/core/data/ecrireDocument";
import { lireListes } from "@/core/data/magasin";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { paieDeLAvance } from "@/domain/staff/avances";
import { CATEGORIE_SALAIRES, paiesDuMois } from "@/domain/staff/paies";
import { ecrireActe, essaiPrecedent, sansVides } from "../ecriture";
import { type Champs, creerFiche, modifierFiche } from "../fiches";
import { ecrireAvecEspeces, preparerEspeces, type Tiroir } from "../till/caisse";
import type { EmployeNomme } from "./personnel";

export function enregistrerAvanceSalaire(
  avance: Champs<AvanceSalaire, "employeId">,
  { id: employeId, nom }: EmployeNomme,
  parId: IdPersonne,
  id: IdDe<"avance_salaire">,
): Promise<AvanceSalaire> {
  // Rounded before anything else, so that the document and the journal tell the same amount:
  // 19,999.6 becomes 20,000 in both.
  const montant = Math.round(avance.montant);
  const reference = avance.reference?.trim() || undefined;
  const champs = { ...avance, employeId, montant, reference, motif: avance.motif?.trim() || undefined };
  const detail = joindre(nom, formaterMontant(montant));
  return creerFiche("avance_salaire", champs, entree(parId, "personnel.avance", detail), id);
}

/** A payslip that holds may have taken it already. */
export async function annulerAvanceSalaire(
  avance: Pick<AvanceSalaire, "_id" | "montant">,
  { id, nom }: EmployeNomme,
  parId: IdPersonne,
): Promise<void> {
  const paie = paieDeLAvance(await lireListes(), id, avance._id);
  if (paie) throw new Error(traduire("La paie de {mois} a déjà retenu cette avance.", { mois: paie.mois }));
  await ecrireDocuments(
    [
      {
        _id: `avance_salaire_annulation:${avance._id}`,
        type: "avance_salaire_annulation",
        avanceId: avance._id,
        parId,
      },
    ],
    entree(parId, "personnel.avance_annulation", joindre(nom, formaterMontant(avance.montant))),
  );
}

export const enregistrerReglagesPaie = (
  reglages: Pick<ReglagesPersonnel, "paie" | "depuis">,
  parId: IdPersonne,
  id: IdDe<"reglages_personnel">,
): Promise<void> =>
  modifierFiche(
    "reglages_personnel",
    reglages,
    { parId, id },
    entree(parId, "personnel.reglages", "Réglages de la paie"),
  );

/**
 * Validation and cancellation share this wording, such as "Awa · 2026-06 · 150 000 F", and differ
 * by `action`.
 */
const recitPaie = ({ mois, net }: LignePaie, nom: string, parId: IdPersonne, action: string) =>
  entree(parId, action, joindre(nom, mois, formaterMontant(net)));

/** Freezes a payslip as it is shown. `cle` is drawn for it. */
export function enregistrerPaie(
  ligne: LignePaie,
  nom: string,
  parId: IdPersonne,
  cle: string,
): Promise<Paie> {
  const { mois, employeId } = ligne;
  // The same `cle` gives the same id when a save is tried again; another one makes a further
  // payslip for the same employee and month, as after a cancellation.
  return ecrireActe(
    { _id: `paie:${mois}:${employeId}:${cle}`, type: "paie", mois, employeId, ligne, parId },
    recitPaie(ligne, nom, parId, "personnel.paie"),
  );
}

/**
 * Judges by month and employee, not by the payslip given: a payment made through another payslip
 * of the month refuses this one too. An employee with nothing in that month passes.
 */
function refuserVersee(donnees: Collections, { mois, employeId }: Paie): void {
  if (paiesDuMois(donnees, mois).get(employeId)?.versements.length)
    throw new Error(traduire("Ce salaire a déjà été versé."));
}

export async function annulerPaie(paie: Paie, nom: string, parId: IdPersonne): Promise<void> {
  refuserVersee(await lireListes(), paie);
  await ecrireDocuments(
    [{ _id: `paie_annulation:${paie._id}`, type: "paie_annulation", paieId: paie._id, parId }],
    recitPaie(paie.ligne, nom, parId, "personnel.paie_annulation"),
  );
}

/**
 * Cash needs a drawer and takes no reference; the other modes may carry a reference and have no
 * drawer. The drawer's `parId` is left out because `verserSalaire` fills in its own.
 */
type Versement =
  | { mode: "especes"; caisse: Omit<Tiroir, "parId"> }
  | { mode: Exclude<ReglementPaie["mode"], "especes">; reference?: string };

/** The payment and its cash-out are one write, which must not happen twice: it would skip the one and repeat the other. */
export async function verserSalaire(
  paie: Paie,
  nom: string,
  versement: Versement,
  parId: IdPersonne,
): Promise<void> {
  const { mois, ligne } = paie;
  if (ligne.net <= 0) throw new Error(traduire("Rien à verser : le net de cette paie est nul."));
  // Derived from the payslip like the payment's own id, so that a second try names the same
  // movement instead of a new one.
  const mouvementCaisseId = `mouvement_caisse:${paie._id}` as const;
  const especes =
    versement.mode === "especes"
      ? preparerEspeces(
          {
            ...versement.caisse,
            parId,
            sens: "sortie",
            nature: "depense",
            montant: ligne.net,
            motif: enFrancais("Salaire {mois} · {nom}", { mois, nom }),
            categorie: CATEGORIE_SALAIRES,
            paieId: paie._id,
          },
          mouvementCaisseId,
        )
      : undefined;
  const reglement: ADocument<ReglementPaie> = sansVides({
    _id: `paie_reglement:${paie._id}`,
    type: "paie_reglement",
    paieId: paie._id,
    montant: ligne.net,
    mode: versement.mode,
    reference: ("reference" in versement && versement.reference?.trim()) || undefined,
    mouvementCaisseId: especes && mouvementCaisseId,
    parId,
  });
  const donnees = await lireListes();
  // Must come before the refusals: after a lost answer the payment is already stored, and
  // `refuserVersee` would report an error for a payment that succeeded. A stored payment that
  // differs, such as a transfer when cash is now asked, goes on to be refused.
  const deja = donnees.reglementsPaies.find(({ paieId }) => paieId === paie._id);
  if (deja && essaiPrecedent(reglement, deja)) return;
  refuserVersee(donnees, paie);
  // The check above doesn't cover this: a cancelled payslip in an unpaid month has no payment to
  // stop it.
  if (donnees.annulationsPaies.some(({ paieId }) => paieId === paie._id))
    throw new Error(traduire("Cette paie n’est plus validée : son calcul a pu changer."));
  await ecrireAvecEspeces(
    reglement,
    especes,
    entree(parId, "personnel.reglement", joindre(nom, formaterMontant(ligne.net))),
  );
}
