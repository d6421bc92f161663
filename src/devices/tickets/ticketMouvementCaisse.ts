/*
 * Builds the blocks of the voucher for one cash movement: establishment, direction, date, amount,
 * nature, reason, the people involved and room for a signature. It only assembles blocks, and
 * leaves their rendering to the code that receives the list.
 */
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterDateHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import type { Reglages } from "@/core/settings/reglagesEtablissement";
import { libelleMouvementCaisse } from "@/domain/till/bilanSession";
import {
  type BlocTicket,
  blocCentre,
  blocInfos,
  blocLigne,
  blocsPresents,
  blocTexte,
  SEPARATEUR_TICKET,
} from "./blocTicket";
import { enteteTicket } from "./enteteTicket";

/**
 * Takes just the fields of the movement that get printed. The names of the people arrive ready to
 * print, as nothing here looks them up.
 */
export interface BonCaisse {
  etablissement: Reglages;
  mouvement: Pick<MouvementCaisse, "sens" | "nature" | "montant" | "motif" | "creeLe">;
  caissier: string;
  validePar?: string;
}

/** The voucher that whoever brings or takes cash signs. */
export function ticketMouvementCaisse(bon: BonCaisse): BlocTicket[] {
  const { sens, montant, motif, creeLe } = bon.mouvement;
  // A blank line, used before and after the signature label to leave space for writing. The same
  // block object stands three times in the result, so a change made to one place would show in all
  // of them.
  const vide = blocTexte("");
  return blocsPresents(
    enteteTicket(bon.etablissement),
    SEPARATEUR_TICKET,
    blocCentre(
      sens === "entree" ? traduire("BON D'ENTRÉE EN CAISSE") : traduire("BON DE SORTIE DE CAISSE"),
      true,
    ),
    blocCentre(formaterDateHeure(creeLe)),
    SEPARATEUR_TICKET,
    blocLigne(traduire("Montant"), formaterMontant(montant), true),
    blocLigne(traduire("Nature"), libelleMouvementCaisse(bon.mouvement)),
    blocTexte(traduire("Motif : {motif}", { motif: traduireStocke(motif) })),
    SEPARATEUR_TICKET,
    blocInfos([traduire("Caissier"), bon.caissier], [traduire("Validé par"), bon.validePar]),
    vide,
    blocTexte(traduire("Signature :")),
    vide,
    vide,
  );
}
