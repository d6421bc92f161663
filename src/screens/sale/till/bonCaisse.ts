/*
 * Prints vouchers for cash movements and notifies the user once a movement is recorded.
 * `annoncerMouvement` does both, whereas `annoncerConsigne` only notifies; they share
 * `detailMouvement` for the amount and reason.
 */
import { nomUtilisateur } from "@/core/access/roles";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { ADocument } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { horodatage } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { ticketMouvementCaisse } from "@/devices/tickets/ticketMouvementCaisse";

/**
 * The `_id` is dropped and `creeLe` is optional, so a movement can be announced or printed without
 * either.
 */
type MouvementEcrit = Omit<ADocument<MouvementCaisse>, "_id"> & { creeLe?: string };

/** Voucher of a cash movement. `auto`: printed without anyone asking. */
export const imprimerBonCaisse = (
  mouvement: MouvementEcrit,
  nom: (id: string) => string,
  auto = false,
): Promise<void> => {
  // A movement without a creation time is dated now, and that time is put back into the copy given
  // to the ticket. The approver's name is looked up only when there is an approver.
  const { sens, parId = "", valideParId, creeLe = horodatage() } = mouvement;
  return imprimerTicket(
    sens === "entree" ? traduire("Bon d'entrée en caisse") : traduire("Bon de sortie de caisse"),
    ticketMouvementCaisse({
      etablissement: reglagesEtablissement(),
      mouvement: { ...mouvement, creeLe },
      caissier: nom(parId),
      validePar: valideParId && nom(valideParId),
    }),
    { auto },
  );
};

const detailMouvement = ({ montant, motif }: MouvementEcrit) =>
  `${formaterMontant(montant)} · ${traduireStocke(motif)}`;

/** After cash came in or went out: the notice, and the voucher when no print window has to open for it. */
export function annoncerMouvement(mouvement: MouvementEcrit, imprimer: boolean): void {
  // The notice does not wait for the printing. Names are read from the local data when the ticket
  // is built, since this is a plain function and cannot use hooks.
  if (imprimer) imprimerBonCaisse(mouvement, (id) => nomUtilisateur(donneesLocales.getState(), id), true);
  notifier(
    mouvement.sens === "entree"
      ? traduire("Entrée d'espèces enregistrée")
      : traduire("Sortie d'espèces enregistrée"),
    { detail: detailMouvement(mouvement) },
  );
}

export const annoncerConsigne = (mouvement: MouvementEcrit): void =>
  notifier(mouvement.sens === "entree" ? traduire("Consigne encaissée") : traduire("Consigne remboursée"), {
    detail: detailMouvement(mouvement),
  });
