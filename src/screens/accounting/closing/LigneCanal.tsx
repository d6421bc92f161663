/*
 * Draws one payment channel of a closing: what was expected, what was received, the gap and its
 * justification. The same line serves for reading and for typing, depending on whether
 * `formulaire` is given. Typed values live in that form under names built from the channel,
 * `recu_` and `motif_` followed by its code, while the displayed gap comes from `ligne`, which the
 * caller must keep in step with the form.
 */
import { CircleCheck } from "lucide-react";
import type { ReactNode } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { LigneCloture } from "@/core/data/documents/caisse";
import { useListes } from "@/core/data/useListes";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { couper, premierMot } from "@/core/settings/textes";
import { motifsProposes } from "@/dialogs/approval/motifs";
import { tonEcart } from "@/dialogs/till/BilanCaisse";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { classes } from "@/ui/theme/classes";
import type { JourneeVue } from "./journeeVue";
import { JUSTIFICATION_MAX, justificationsCourantes, type SaisieCloture } from "./saisieCloture";

interface ProprietesLigne {
  ligne: LigneCloture;
  precision?: ReactNode;
  /** None where nothing can be typed. */
  formulaire?: Formulaire<SaisieCloture>;
  /** Tills whose notes may say why cash is missing. */
  notes?: JourneeVue["bilans"];
}

/** What one channel should have brought, what it did, and why they differ. */
export function LigneCanal({ ligne, precision, formulaire, notes }: ProprietesLigne) {
  // These are the figures of the line as given; nothing is recomputed here, not even the gap after
  // a keystroke.
  const { canal, attendu, recu, ecart, justification } = ligne;
  // The received field has three states. Undefined means untouched and shows `recu`, null means
  // emptied, and a number is what was typed. With 12,000 received, clearing the box stores null
  // and leaves it empty with 12,000 as placeholder; leaving it then stores undefined and 12,000
  // comes back. Storing undefined at once would refill the box while the person is still typing.
  // The justification exists only for a gap other than 0, and a dash stands for a missing one when
  // reading.
  return (
    <li className="grid grid-cols-2 gap-x-4 gap-y-2 px-4 py-3 sm:grid-cols-[minmax(0,1fr)_8rem_11rem]">
      <div className="min-w-0 max-sm:col-span-2">
        <p className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1 sm:justify-start">
          <span className="text-sm font-semibold">{LIBELLES_CANAUX[canal]}</span>
          <Pastille ton={tonEcart(ecart)} icone={ecart ? undefined : CircleCheck}>
            {ecart ? montantSigne(ecart) : traduire("Conforme")}
          </Pastille>
        </p>
        {precision && <p className="mt-1 text-xs leading-4.5 text-encre-3">{precision}</p>}
      </div>
      <Somme libelle={traduire("Attendu")} montant={attendu} saisie={!!formulaire} />
      {formulaire ? (
        <ChampDe de={formulaire} nom={`recu_${canal}`} libelle={traduire("Reçu")}>
          {({ valeur, onChange }) => (
            <SaisieMontant
              suffixe=""
              aria-label={traduire("Reçu : {canal}", { canal: LIBELLES_CANAUX[canal] })}
              valeur={valeur === undefined ? recu : (valeur ?? undefined)}
              onChange={(montant) => onChange(montant ?? null)}
              onFocus={({ target }) => target.select()}
              onBlur={() => valeur === null && onChange(undefined)}
              placeholder={formaterMontant(recu)}
            />
          )}
        </ChampDe>
      ) : (
        <Somme libelle={traduire("Reçu")} montant={recu} />
      )}
      {ecart !== 0 && (
        <div className="col-span-full max-w-2xl">
          {formulaire ? (
            <Justification canal={canal} formulaire={formulaire} notes={notes} />
          ) : (
            <p className="text-petit wrap-anywhere">{justification ? traduireStocke(justification) : "—"}</p>
          )}
        </div>
      )}
    </li>
  );
}

interface ProprietesSomme {
  libelle: string;
  montant: number;
  /** Beside a field, on whose line it stands. */
  saisie?: boolean;
}

/**
 * Beside a field, the label takes the field's label style and the amount a taller line, so that
 * both sit level with the input next to them.
 */
const Somme = ({ libelle, montant, saisie }: ProprietesSomme) => (
  <p className="min-w-0">
    <span className={saisie ? "intitule" : "text-xs text-encre-3"}>{libelle}</span>
    <Montant valeur={montant} className={classes("block text-sm font-medium", saisie && "leading-11")} />
  </p>
);

interface ProprietesJustification {
  /**
   * Completes the name of the form field and selects the usual reasons that are proposed.
   */
  canal: LigneCloture["canal"];
  formulaire: Formulaire<SaisieCloture>;
  notes?: JourneeVue["bilans"];
}

/** Most evenings, one press says why. */
function Justification({ canal, formulaire, notes = [] }: ProprietesJustification) {
  const listes = useListes();
  // Cashiers' notes come before the usual reasons, and a session that is still open or has no note
  // adds nothing. A note is cut to `JUSTIFICATION_MAX` because the limit of the text box applies
  // to typing, not to a value set by a press.
  const options = [
    ...notes.flatMap(({ session, fermeture }) =>
      fermeture?.note
        ? {
            libelle: traduire("Note de {nom}", {
              nom: premierMot(nomUtilisateur(listes, session.caissierId)),
            }),
            valeur: couper(fermeture.note, JUSTIFICATION_MAX),
          }
        : [],
    ),
    ...motifsProposes(justificationsCourantes(canal)),
  ];
  // The field is undefined until something is entered, hence the empty default. The quick choices
  // disappear as soon as there is text, so a press cannot overwrite it, and they return when the
  // box is cleared.
  return (
    <ChampDe de={formulaire} nom={`motif_${canal}`} libelle={traduire("Justification")}>
      {({ valeur = "", onChange }) => (
        <>
          <SaisieTexte
            aria-label={traduire("Justification de l’écart : {canal}", { canal: LIBELLES_CANAUX[canal] })}
            valeur={valeur}
            onChange={onChange}
            maxLength={JUSTIFICATION_MAX}
            placeholder={traduire("Pourquoi cet écart ?")}
          />
          {!valeur && <ChoixRapides options={options} onChoisir={onChange} className="mt-2" />}
        </>
      )}
    </ChampDe>
  );
}
