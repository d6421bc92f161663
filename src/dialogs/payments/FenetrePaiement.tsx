import { useEffect, useState } from "react";
import type { Droit } from "@/core/access/tables/groupesDroits";
import type { IdDe, ModeEncaissement } from "@/core/data/documents/commun";
import type { TypeOperation } from "@/core/data/documents/definitions";
import type { IdPersonne } from "@/core/data/documents/formes";
import type { MoyenPaiement } from "@/core/data/documents/parametres";
import type { Paiement } from "@/core/data/documents/ventes";
import { tirerId } from "@/core/data/ecrireDocument";
import { traduire } from "@/core/i18n/traduire";
import { moyensActifs } from "@/core/settings/moyensPaiement";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { AvecCaisse, type Caisse } from "@/dialogs/till/AvecCaisse";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import type { DemandeMomo } from "./demandeMomo";
import { champsMoyen, refusInsuffisant, refusReference } from "./formulairePaiement";
import { PiedPaiement } from "./PiedPaiement";
import { SaisieMoyen } from "./SaisieMoyen";
import { SommeRemise } from "./SommeRemise";
import { useClavierPaiement } from "./useClavierPaiement";
import { usePaiement } from "./usePaiement";

/** Money as it came in, under the names that documents give to its parts. */
export interface ArgentRecu<T extends TypeOperation = TypeOperation>
  extends Pick<Paiement, "montant" | "reference" | "momo" | "operateur" | "moyen" | "libelle"> {
  /** The same at each try: the document that records the money is written under it, once. */
  _id: IdDe<T>;
  mode: ModeEncaissement;
  caissierId: IdPersonne;
  sessionId: string;
}

interface Proprietes<T extends TypeOperation> {
  titre: string;
  description?: string;
  /** What the money is for: a request to a phone is found again under it after a reload. */
  pour: string;
  /** Lets people take this money. */
  droit: Droit;
  /** Type of the document that records the money. */
  type: T;
  /** Those of the establishment unless told, the tab left out. */
  moyens?: readonly MoyenPaiement[];
  libelleMoyens?: string;
  /** Proposed at first. */
  montant?: number;
  /** Of whoever pays, when they are known. */
  telephone?: string;
  libelleMontant?: string;
  /** Amounts to choose by a tap. */
  choix?: readonly { libelle: string; valeur: number }[];
  /** Why an amount can't be taken. */
  refuser?: (montant: number) => string | undefined;
  /** Why nothing can be taken at all. */
  bloque?: string;
  /** Why the till must be open. */
  sansCaisse?: string;
  /** Records the money. After a failure it is called again with the same money, and must complete what misses. */
  onRecu: (argent: ArgentRecu<T>) => Promise<unknown>;
  onFermer: () => void;
}

/**
 * Takes money for anything but a bill, which has `FenetreEncaissement`.
 *
 *     <FenetrePaiement titre={traduire("Solde du séjour")} pour={sejour._id} droit="hebergement.gerer"
 *       type="reglement" montant={reste} onRecu={(argent) => reglerSejour(sejour, argent)} onFermer={fermer} />
 */
export const FenetrePaiement = <T extends TypeOperation>(proprietes: Proprietes<T>) => (
  <AvecCaisse titre={proprietes.titre} description={proprietes.sansCaisse} onFermer={proprietes.onFermer}>
    {(caisse) => <ContenuPaiement {...proprietes} {...caisse} />}
  </AvecCaisse>
);

function ContenuPaiement<T extends TypeOperation>(proprietes: Proprietes<T> & Caisse) {
  const { titre, description, pour, droit, type, choix = [], refuser, bloque, onRecu, onFermer } = proprietes;
  const { caissier, session, onRetenir } = proprietes;
  const { tresorerie } = useReglagesCourants();
  const paiement = usePaiement({
    pour,
    droit,
    moyens: proprietes.moyens ?? moyensActifs(tresorerie).filter(({ mode }) => mode !== "ardoise"),
    completer: (formulaire) => ({ ...formulaire, montant: proprietes.montant || undefined }),
    onFermer,
  });
  const { formulaire, changer, moyen, interrompue, engage, occupe, enAttente, fige, erreur } = paiement;
  const [_id] = useState(() => (paiement.documentRetenu as IdDe<T>) ?? tirerId(type));
  useEffect(() => onRetenir(fige), [onRetenir, fige]);

  const { montant = 0 } = formulaire;
  const remis = moyen.mode === "especes" ? (formulaire.remis ?? 0) : 0;
  const refusMontant = () => bloque ?? refuser?.(montant);

  const aEcrire = (demande?: DemandeMomo) => {
    const recu = { moyen, reference: formulaire.reference, operateur: formulaire.operateur };
    const argent: ArgentRecu<T> = {
      ...champsMoyen(recu, demande),
      _id,
      mode: moyen.mode as ModeEncaissement,
      montant: demande?.montant ?? montant,
      caissierId: caissier._id,
      sessionId: session._id,
    };
    let echouee = false;
    return {
      montant: argent.montant,
      demande,
      // What looked failed may have been stored all the same: nothing else can be tried after it.
      enregistre: () => echouee,
      ecrire: async () => {
        echouee = false;
        await onRecu(argent).catch((echec) => {
          echouee = true;
          throw echec;
        });
        onFermer();
        return false;
      },
    };
  };
  const valider = () =>
    paiement.valider(
      () =>
        refusMontant() ??
        (remis > 0 && remis < montant ? refusInsuffisant() : undefined) ??
        refusReference({ ...formulaire, moyen }, session) ??
        aEcrire(),
    );
  const panneau = paiement.panneauDemande && !bloque;
  const contenu = useClavierPaiement({
    active: !panneau,
    valider,
    effacerScan: () => changer({ remis: undefined }),
  });

  const aPayer = interrompue?.montant ?? montant;
  return (
    <Fenetre
      titre={titre}
      description={description}
      taille="lg"
      stable
      retenue={occupe || enAttente}
      onFermer={paiement.fermer}
      pied={
        !panneau && (
          <PiedPaiement
            libelle={traduire("Encaisser")}
            montant={aPayer}
            rendu={!engage && montant > 0 && remis > montant ? remis - montant : undefined}
            occupe={occupe}
            disabled={aPayer <= 0 || (!!bloque && !interrompue)}
            onValider={valider}
          />
        )
      }
    >
      <div ref={contenu} className="flex flex-col gap-4">
        {bloque && !engage ? (
          <Encart ton="alerte">{bloque}</Encart>
        ) : (
          <SaisieMoyen
            paiement={paiement}
            libelle={proprietes.libelleMoyens}
            montant={montant}
            parId={caissier._id}
            documentId={_id}
            telephone={proprietes.telephone}
            verifier={refusMontant}
            onConfirme={(demande) => void paiement.lancer(aEcrire(demande))}
          >
            <div>
              <Champ libelle={proprietes.libelleMontant ?? traduire("Montant encaissé")}>
                <SaisieMontant
                  grand
                  valeur={formulaire.montant}
                  onChange={(valeur) => changer({ montant: valeur })}
                />
              </Champ>
              <ChoixRapides
                options={choix.filter(({ valeur }) => valeur > 0)}
                actif={montant}
                onChoisir={(valeur) => changer({ montant: valeur })}
                className="mt-2"
              />
            </div>
            {moyen.mode === "especes" && (
              <div>
                <SommeRemise
                  montant={montant}
                  valeur={formulaire.remis}
                  onChange={(valeur) => changer({ remis: valeur })}
                />
              </div>
            )}
          </SaisieMoyen>
        )}
        <Refus>{erreur}</Refus>
      </div>
    </Fenetre>
  );
}
