/*
 * Opens the payment window of a bill once AvecCaisse has supplied a cashier and a till session.
 * One hook builds the whole state, which the body, the footer and the approval dialog then share,
 * so what is typed in the body decides the amount and label of the footer button. The button and
 * the keyboard call the same valider.
 */
import { useEffect } from "react";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { AvecCaisse, type Caisse } from "@/dialogs/till/AvecCaisse";
import { libelleDossier } from "@/domain/bookings/commandesAutresModules";
import { estVenteComptoir } from "@/domain/orders/commandes";
import { libelleTableCommande, titreTable } from "@/domain/orders/libellesCommandes";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { ContenuEncaissement } from "./ContenuEncaissement";
import { PiedPaiement } from "./PiedPaiement";
import { FenetreApprobationArdoise } from "./SectionArdoise";
import { useClavierPaiement } from "./useClavierPaiement";
import { type EtatEncaissement, type ProprietesEncaissement, useEncaissement } from "./useEncaissement";

/** Takes the payment of a bill. */
export const FenetreEncaissement = (proprietes: ProprietesEncaissement) => (
  <AvecCaisse titre={traduire("Encaisser")} onFermer={proprietes.onFermer}>
    {(caisse) => <Encaissement {...proprietes} {...caisse} />}
  </AvecCaisse>
);

/**
 * Kept apart from the exported component because useEncaissement needs the cashier and the
 * session, which exist only inside the AvecCaisse callback.
 */
function Encaissement({ caissier, session, onRetenir, ...proprietes }: ProprietesEncaissement & Caisse) {
  const encaissement = useEncaissement(proprietes, caissier, session);
  const { vue, paiement, plafond, aTerminer } = encaissement;
  const { occupe, enAttente, fige, panneauDemande, fermer, moyen, formulaire, changer } = paiement;
  // The shortcuts are off while a request panel or the approval dialog is showing; otherwise Enter
  // could validate the payment behind it.
  const contenu = useClavierPaiement({
    active: !panneauDemande && !plafond,
    valider: encaissement.valider,
    // Undoes the effect of a scan on the field being typed, for cash only: the sum handed over is
    // emptied, or the amount goes back to all that is left. With another means the form isn't
    // touched.
    effacerScan: () => {
      if (moyen.mode === "especes")
        changer(formulaire.cible === "remis" ? { remis: undefined } : { montant: vue.etat.reste });
    },
  });
  // Passes the frozen state up to AvecCaisse at mount and at each change, since that wrapper sits
  // above the payment state and can't read it.
  useEffect(() => onRetenir(fige), [onRetenir, fige]);
  return (
    <>
      <Fenetre
        titre={proprietes.versement ? traduire("Versement") : traduire("Encaissement")}
        description={description(encaissement, proprietes)}
        taille="xxl"
        stable
        retenue={occupe || enAttente}
        onFermer={fermer}
        classeCorps="flex flex-col"
        pied={(!panneauDemande || aTerminer) && <PiedEncaissement {...encaissement} />}
      >
        <div ref={contenu} className="contents">
          <ContenuEncaissement encaissement={encaissement} />
        </div>
      </Fenetre>
      {plafond && <FenetreApprobationArdoise vue={vue} {...plafond} />}
    </>
  );
}

/**
 * The first match wins, from the most specific to the most general: the title of a versement, a
 * booking file, a counter sale, then the table. A counter sale must be caught before the last
 * line, which builds its title from a table label.
 */
function description(
  { donnees }: EtatEncaissement,
  { commandeId, versement, ecranVente }: ProprietesEncaissement,
) {
  if (versement) return versement.titre;
  const reserve = libelleDossier(donnees, commandeId);
  if (reserve) return reserve;
  if (ecranVente || estVenteComptoir(donnees, commandeId)) return traduire("Vente au comptoir");
  return titreTable(libelleTableCommande(donnees, commandeId));
}

function PiedEncaissement(encaissement: EtatEncaissement) {
  const { vue, paiement, modifiee, aTerminer, valider } = encaissement;
  const { calcul, etat, cloturee } = vue;
  const { boutonOccupe, interrompue } = paiement;
  // Finishing a sale collects nothing, so this footer has no amount and skips the check that would
  // disable the button at 0. A change to the bill still being written does block it.
  if (aTerminer)
    return (
      <PiedPaiement
        libelle={traduire("Terminer la vente")}
        occupe={boutonOccupe}
        disabled={modifiee}
        onValider={valider}
      />
    );
  // An interrupted payment keeps its own amount, whatever the form now says. It is also the one
  // case in which a closed bill can still be validated.
  const montant = interrompue?.montant ?? calcul.montant;
  // With 10000 left and 4000 entered, the hint announces 6000 still to pay. An amount of 0, or one
  // that covers the remainder, gets the keyboard hint instead.
  const aide =
    montant > 0 && montant < etat.reste
      ? traduire("Paiement partiel : il restera {montant} à régler.", {
          montant: montantDansPhrase(etat.reste - montant),
        })
      : traduire("Entrée pour valider.");
  return (
    <PiedPaiement
      libelle={libelleValider(encaissement)}
      montant={montant}
      rendu={calcul.excedent > 0 ? calcul.rendu : undefined}
      aide={aide}
      occupe={boutonOccupe}
      disabled={montant <= 0 || modifiee || (cloturee && !interrompue)}
      onValider={valider}
    />
  );
}

function libelleValider({ vue, paiement: { formulaire, moyen } }: EtatEncaissement): string {
  const { calcul, etat, avecCredit } = vue;
  const { facon, partsReglees, personnes, assureur } = formulaire;
  // partsReglees counts the shares already paid, so with 1 settled out of 4 the button offers
  // share 2 of 4. A share that covers all that is left falls through to the labels below.
  if (facon === "personnes" && calcul.montant < etat.reste)
    return traduire("Régler la part {n} sur {total}", { n: partsReglees + 1, total: personnes });
  if (moyen.mode !== "ardoise") return traduire("Valider le paiement");
  // Tested before the credit, so a part charged to an insurer is named as such even when
  // avecCredit is true.
  if (assureur) return traduire("Part de l’assureur sur son compte");
  return avecCredit ? traduire("Payer avec son crédit") : traduire("Mettre sur l'ardoise");
}
