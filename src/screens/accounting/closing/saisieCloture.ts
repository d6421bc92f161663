import { useEffect } from "react";
import type { LigneCloture } from "@/core/data/documents/caisse";
import type { Canal } from "@/core/data/documents/commun";
import { lirePoste, secteurDemo } from "@/core/device/poste";
import { garderCle, lireCle, lireJson } from "@/core/device/stockage";
import { CLES_TRAVAIL } from "@/core/device/travail";
import { enFrancais, type TexteStocke, traduire } from "@/core/i18n/traduire";
import { motifAStocker } from "@/dialogs/approval/motifs";
import { CANAUX, estCanalMobile } from "@/domain/payments/canaux";
import { type ChiffresJournee, lignesCloture, verifierCloture } from "@/domain/till/clotureJournee";
import type { Erreurs, Formulaire } from "@/ui/forms/formulaire";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { JourneeVue } from "./journeeVue";

/** What is typed of a closing, by channel. */
export type SaisieCloture = { note: string } & {
  /** Null while the field is emptied: what was counted or declared then counts. */
  [C in Canal as `recu_${C}`]?: number | null;
} & { [C in Canal as `motif_${C}`]?: string };

export const NOTE_MAX = 500;
export const JUSTIFICATION_MAX = 200;

export const REFUS_CLOTURE = {
  ouvertes: traduire("Fermez d’abord les caisses de la journée."),
  montant: traduire("Un montant reçu n’est pas valable."),
  justification: traduire("Justifiez chaque écart pour clôturer."),
} as const;

/** Why a channel most often brought more or less than it should have. */
export const justificationsCourantes = (canal: Canal): TexteStocke[] =>
  canal === "especes"
    ? [enFrancais("Erreur de rendu de monnaie"), enFrancais("Dépense payée sans bon")]
    : [
        estCanalMobile(canal) ? enFrancais("Frais de l’opérateur") : enFrancais("Commission de la banque"),
        enFrancais("Paiement pas encore reçu"),
      ];

const parCanal = <V>(valeur: (canal: Canal) => V) =>
  Object.fromEntries(CANAUX.map((canal) => [canal, valeur(canal)])) as Record<Canal, V>;

export const lignesSaisies = (chiffres: ChiffresJournee, saisie: SaisieCloture): LigneCloture[] =>
  lignesCloture(
    chiffres,
    parCanal((canal) => saisie[`recu_${canal}`] ?? undefined),
    parCanal((canal) => motifAStocker(saisie[`motif_${canal}`] ?? "", justificationsCourantes(canal))),
  );

/** The lines of a day: as they were frozen, else as they are typed. */
export function useLignes(
  { cloture, chiffres }: Pick<JourneeVue, "cloture" | "chiffres">,
  formulaire: Formulaire<SaisieCloture>,
): readonly LigneCloture[] {
  const saisie = useValeurs(formulaire, (valeurs) => valeurs);
  return cloture?.canaux ?? lignesSaisies(chiffres, saisie);
}

/** What keeps a day whose tills are closed from being closed, by field. */
export const refusSaisie = (chiffres: ChiffresJournee, saisie: SaisieCloture): Erreurs<SaisieCloture> =>
  Object.fromEntries(
    lignesSaisies(chiffres, saisie).flatMap((ligne) => {
      const refus = verifierCloture({ ouvertes: 0 }, [ligne]);
      return refus
        ? [[`${refus === "montant" ? "recu" : "motif"}_${ligne.canal}`, REFUS_CLOTURE[refus]]]
        : [];
    }),
  );

const CLE = CLES_TRAVAIL.cloture;

const nomSaisie = (jour: string) => `${lirePoste()?.etablissement.id ?? secteurDemo()} ${jour}`;

/** What was typed for a day before the page was left, or the phone slept. */
export function saisieGardee(jour: string): SaisieCloture {
  const gardee = lireJson(lireCle(CLE)) as { de?: string; saisie?: SaisieCloture } | null | undefined;
  return { note: "", ...(gardee?.de === nomSaisie(jour) && gardee.saisie) };
}

export const oublierSaisie = (): Promise<void> => garderCle(CLE, null);

export function useSaisieGardee(jour: string, { etat }: Formulaire<SaisieCloture>): void {
  useEffect(
    () =>
      etat.subscribe(({ valeurs }, avant) => {
        if (valeurs !== avant.valeurs)
          void garderCle(CLE, JSON.stringify({ de: nomSaisie(jour), saisie: valeurs }));
      }),
    [jour, etat],
  );
}
