/*
 * Asks for the reference of a payment made outside the till and shows what the customer needs to
 * make it. The means of payment decides which parts appear: merchant numbers, the choice of
 * operator, bank details or the cheque's payee, followed by the reference field. Nothing is kept
 * here: values come from the parent's form and each edit goes back through `changer` as a partial
 * change.
 */
import type { ReactNode } from "react";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { LIBELLES_OPERATEURS, operateursMomoPays } from "@/core/settings/operateurs";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { autrePorteMonnaie } from "@/domain/payments/canaux";
import { REFERENCES_MODES } from "@/domain/payments/referencesModes";
import { Encart } from "@/ui/blocks/Encart";
import { Champ } from "@/ui/forms/Champ";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { prendLeClavier } from "@/ui/forms/pointeurFin";
import { Saisie } from "@/ui/forms/Saisie";
import { estMoyenADemande, type FormulairePaiement } from "./formulairePaiement";

/**
 * Also limits the field for the customer's bank in the payment form.
 */
export const LONGUEUR_REFERENCE = 60;

interface Proprietes {
  moyen: MoyenPaiement;
  formulaire: Pick<FormulairePaiement, "reference" | "operateur">;
  changer: (changement: Partial<FormulairePaiement>) => void;
  montant: number;
  /** What else is asked of the same payment. */
  children?: ReactNode;
}

/** Where the customer sends the money, and the trace that the payment leaves outside the till. */
export function ReferencePaiement({ moyen, formulaire, changer, montant, children }: Proprietes) {
  const { documents, pays, nom, tresorerie } = useReglagesCourants();
  const { mode } = moyen;
  // Cash and customer accounts have no reference to ask for. The test also narrows `mode` to the
  // modes that have an entry in `REFERENCES_MODES`, so it must come before the lookup.
  if (mode === "especes" || mode === "ardoise") return null;
  const textes = REFERENCES_MODES[mode];
  // Merchant numbers to show, only for a means that can send a request.
  const marchands = estMoyenADemande(moyen)
    ? (["mtn", "orange"] as const).flatMap((operateur) => {
        const numero = documents[operateur];
        // An empty array makes `flatMap` drop the operator. With both numbers set, a means tied to
        // "mtn" keeps that one alone, and a means tied to no operator keeps both.
        return numero && (!moyen.operateur || moyen.operateur === operateur) ? [{ operateur, numero }] : [];
      })
    : [];
  // Only the means whose id is "momo" asks which operator received the money; for others the list
  // is empty and the choice is hidden. Choosing the selected operator again sets it back to
  // undefined.
  const operateurs = moyen.id === "momo" ? operateursMomoPays(pays) : [];
  // Added after the operators when there is one, but it doesn't make the choice appear by itself.
  const autre = autrePorteMonnaie(moyensPaiement(tresorerie));
  return (
    <div className="flex flex-col gap-4">
      {mode === "momo" && marchands.length > 0 && (
        <Encart ton="info">
          {traduire("Le client envoie {montant} au numéro marchand :", {
            montant: formaterMontant(montant),
          })}
          {marchands.map(({ operateur, numero }) => (
            <span key={operateur} className="mt-1 flex justify-between gap-3">
              {LIBELLES_OPERATEURS[operateur]}
              <b className="chiffres">{numero}</b>
            </span>
          ))}
        </Encart>
      )}
      {operateurs.length > 0 && (
        <div>
          <p className="intitule">{traduire("Reçu sur")}</p>
          <GroupeChoix
            libelle={traduire("Opérateur du transfert")}
            options={[
              ...operateurs.map((id) => ({ id, libelle: LIBELLES_OPERATEURS[id] })),
              ...(autre ? [autre] : []),
            ]}
            valeur={formulaire.operateur}
            onChoisir={(id) => changer({ operateur: id === formulaire.operateur ? undefined : id })}
          />
        </div>
      )}
      {mode === "virement" && documents.banque && (
        <Encart ton="info">
          {traduire("À verser sur le compte")}
          <b className="mt-0.5 block whitespace-pre-line">{documents.banque}</b>
        </Encart>
      )}
      {mode === "cheque" && (
        <Encart ton="info">
          {traduire("À l’ordre de {nom}. Vérifiez la date, le montant en lettres et la signature.", { nom })}
        </Encart>
      )}
      <Champ libelle={textes.libelle}>
        <Saisie
          autoFocus={prendLeClavier()}
          data-premiere-saisie=""
          value={formulaire.reference}
          maxLength={LONGUEUR_REFERENCE}
          placeholder={textes.exemple}
          autoComplete="off"
          onChange={({ target }) => changer({ reference: target.value })}
        />
      </Champ>
      {children}
    </div>
  );
}
