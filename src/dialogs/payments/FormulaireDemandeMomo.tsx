/*
 * Draws the form that gathers a phone number and an operator for a payment request. It keeps no
 * state: the typed text and the hand-picked operator come in through `destinataire` and go back
 * through `onChange`, while the number, the operator and what is missing are derived at each
 * render. Enter and the button both end in `onEnvoyer`, which receives the normalised number, not
 * the text as typed.
 */
import { RotateCcw, Smartphone } from "lucide-react";
import type { Operateur } from "@/core/data/documents/commun";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import {
  autreOperateurMz,
  LIBELLES_OPERATEURS,
  operateurDuNumero,
  operateursPays,
} from "@/core/settings/operateurs";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { normaliserTelephone } from "@/core/settings/telephones";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Pastille } from "@/ui/blocks/Pastille";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { prendLeClavier } from "@/ui/forms/pointeurFin";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import type { ConfigMomo } from "./demandeMomo";

/**
 * Typing in the phone field replaces the whole object with `texte` alone, which drops `choisi`: a
 * changed number is judged by its own operator again.
 */
export interface Destinataire {
  /** The phone as it was typed. */
  texte: string;
  /** Chosen by hand, in place of the operator that the number tells. */
  choisi?: Operateur;
}

interface Proprietes {
  /**
   * Must be above zero for Enter or the button to send.
   */
  montant: number;
  config: ConfigMomo;
  /**
   * When not empty, it also turns the button into a resend, with another icon and label.
   */
  message: string;
  /**
   * While true, the phone field and the operators are locked and Enter does nothing.
   */
  envoi: boolean;
  destinataire: Destinataire;
  onChange: (destinataire: Destinataire) => void;
  onEnvoyer: (telephone: string, operateur: Operateur) => void;
}

/** Whom to ask, and through which operator. */
export function FormulaireDemandeMomo({
  montant,
  config,
  message,
  envoi,
  destinataire,
  onChange,
  onEnvoyer,
}: Proprietes) {
  const { pays } = useReglagesCourants();
  const { texte, choisi } = destinataire;
  const operateurs = operateursPays(pays);
  // A falsy `numero` means no usable phone yet: no operator is detected and nothing can be sent.
  const numero = normaliserTelephone(texte, pays);
  const detecte = numero && operateurDuNumero(numero);
  // A choice made by hand wins over detection. A detected operator counts only if the country
  // offers it; otherwise this stays undefined and the user is asked to choose.
  const operateur = choisi ?? (detecte && operateurs.includes(detecte) ? detecte : undefined);
  // Worked out for Mozambique alone, and only until an operator is chosen by hand. The value goes
  // into the notice as text; it does not block sending.
  const portefeuille = pays === "MZ" && !choisi && numero && autreOperateurMz(numero);

  // With no list in the settings, every operator counts as connected; an empty list would connect
  // none.
  const relie = (id: Operateur) => !config.operateurs || config.operateurs.includes(id);

  // Tells one thing at a time, the phone first, because the operator is usually read from it. It
  // is `false` once both are there, and the button is disabled as long as it holds a text.
  const manque = !numero
    ? traduire("Indiquez le téléphone du client.")
    : !operateur && traduire("Choisissez l’opérateur.");

  return (
    <div data-entree-reservee className="flex flex-col gap-4 bas:gap-2.5">
      <Champ libelle={traduire("Téléphone du client")}>
        <SaisieTelephone
          autoFocus={prendLeClavier()}
          data-premiere-saisie=""
          icone={Smartphone}
          valeur={texte}
          disabled={envoi}
          onChange={(telephone) => onChange({ texte: telephone })}
          onKeyDown={({ key }) => {
            // The disabled state of the button does not cover the keyboard, so the same conditions
            // are repeated here, plus `envoi` against a second request.
            if (key === "Enter" && numero && operateur && montant > 0 && !envoi) onEnvoyer(numero, operateur);
          }}
        />
      </Champ>
      <div>
        <div className="mb-1.5 flex min-h-6 flex-wrap items-center justify-between gap-2">
          <span className="text-petit font-medium text-encre-2">{traduire("Opérateur")}</span>
          {config.simulation && <Pastille ton="info">{traduire("Simulation : aucun argent réel")}</Pastille>}
        </div>
        <GroupeChoix
          libelle={traduire("Opérateur")}
          options={operateurs.map((id) => ({
            id,
            libelle: relie(id)
              ? LIBELLES_OPERATEURS[id]
              : `${LIBELLES_OPERATEURS[id]} · ${traduire("non relié")}`,
            inactif: envoi || !relie(id),
          }))}
          valeur={operateur}
          onChoisir={(id) => onChange({ texte, choisi: id })}
        />
      </div>
      {portefeuille && (
        <Encart ton="info">
          {traduire(
            "Numéro {portefeuille} : la demande au téléphone ne fonctionne qu’avec M-Pesa. Le client paie par transfert ; saisissez la référence reçue par SMS.",
            { portefeuille },
          )}
        </Encart>
      )}
      <Refus>{message}</Refus>
      <div className="flex flex-col gap-2">
        <Bouton
          variante="principal"
          taille="lg"
          icone={message ? RotateCcw : Smartphone}
          chargement={envoi}
          manque={manque}
          disabled={!!manque || montant <= 0}
          onClick={() => numero && operateur && onEnvoyer(numero, operateur)}
          className="chiffres w-full"
        >
          {message ? traduire("Renvoyer la demande") : traduire("Envoyer la demande")} ·{" "}
          {formaterMontant(montant)}
        </Bouton>
      </div>
    </div>
  );
}
