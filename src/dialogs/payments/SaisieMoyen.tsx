import type { ReactNode } from "react";
import type { IdPersonne } from "@/core/data/documents/formes";
import { traduire } from "@/core/i18n/traduire";
import { Onglets } from "@/ui/blocks/Onglets";
import { ChoixMoyenPaiement } from "./ChoixMoyenPaiement";
import type { DemandeMomo } from "./demandeMomo";
import type { FormulairePaiement } from "./formulairePaiement";
import { PanneauDemandeMomo } from "./PanneauDemandeMomo";
import { ReferencePaiement } from "./ReferencePaiement";
import type { EtatPaiement } from "./usePaiement";

const VOIES = [
  { id: "demande", libelle: traduire("Demande au client") },
  { id: "reference", libelle: traduire("Référence reçue") },
] as const;

interface Proprietes {
  paiement: Pick<
    EtatPaiement,
    | "pour"
    | "moyens"
    | "moyen"
    | "formulaire"
    | "config"
    | "engage"
    | "aDemande"
    | "panneauDemande"
    | "retrait"
  > & {
    changer: (changement: Partial<FormulairePaiement>) => void;
    suivreAttente: EtatPaiement["suivreAttente"];
  };
  /** Accessible name of the means. */
  libelle?: string;
  montant: number;
  parId: IdPersonne;
  /** Id under which the payment will be recorded. */
  documentId: string;
  /** Of whoever pays, when they are known. */
  telephone?: string;
  /** Why this amount can't be asked of a customer's phone. */
  verifier: () => string | undefined;
  onConfirme: (demande: DemandeMomo) => void;
  /** The amount, between the means and what they ask for. */
  children: ReactNode;
  /** Under the reference. */
  complement?: ReactNode;
}

/** How money comes: its means, and then its reference or the request to the customer's phone. */
export function SaisieMoyen({
  paiement,
  libelle,
  montant,
  parId,
  documentId,
  telephone,
  verifier,
  onConfirme,
  children,
  complement,
}: Proprietes) {
  const { pour, moyens, moyen, formulaire, changer, config, engage, aDemande, panneauDemande } = paiement;
  return (
    <>
      {!engage && (
        <>
          <ChoixMoyenPaiement
            libelle={libelle}
            moyens={moyens}
            valeur={moyen.id}
            onChange={(moyenId) => changer({ moyenId, reference: "" })}
          />
          {children}
          {aDemande && (
            <Onglets
              options={VOIES}
              valeur={formulaire.voie}
              onChange={(voie) => changer({ voie })}
              className="w-full"
            />
          )}
          {!panneauDemande && (
            <ReferencePaiement moyen={moyen} formulaire={formulaire} changer={changer} montant={montant}>
              {complement}
            </ReferencePaiement>
          )}
        </>
      )}
      {panneauDemande && (
        <PanneauDemandeMomo
          montant={montant}
          parId={parId}
          config={config}
          pour={pour}
          documentId={documentId}
          telephone={telephone}
          verifier={() => paiement.retrait ?? verifier()}
          onConfirme={onConfirme}
          onAttente={paiement.suivreAttente}
        />
      )}
    </>
  );
}
