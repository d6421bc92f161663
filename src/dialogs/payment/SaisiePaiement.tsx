/*
 * Lays out the payment form from the state that useEncaissement returns, which it hands whole to
 * its sections; what they type comes back through `changer`. The means decides which sections
 * show: cash gets the numeric pad and the change to give back, a tab its own section, and a means
 * that allows requests a choice between asking the customer and typing a reference. Once the
 * customer is being asked, or a payment was interrupted, the editable sections go and just the
 * request panel, if there is one, and the last refusal remain.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { Encart } from "@/ui/blocks/EtatVide";
import { Onglets } from "@/ui/blocks/Onglets";
import { Refus } from "@/ui/blocks/Refus";
import { ChoixMoyenPaiement } from "./ChoixMoyenPaiement";
import { refusMontant } from "./enregistrerEncaissement";
import { MontantEncaisse } from "./MontantEncaisse";
import { PanneauDemandeMomo } from "./PanneauDemandeMomo";
import { PaveNumerique } from "./PaveNumerique";
import { ReferencePaiement } from "./ReferencePaiement";
import { SectionArdoise } from "./SectionArdoise";
import { SectionPourboire } from "./SectionPourboire";
import { SommeRemise } from "./SommeRemise";
import type { EtatEncaissement } from "./useEncaissement";

/**
 * The ids are the values that `formulaire.facon` takes; `as const` keeps them literal, so that
 * `onChange` fits its type. The labels are translated once, when the module loads.
 */
const FACONS = [
  { id: "montant", libelle: traduire("Montant") },
  { id: "articles", libelle: traduire("Par articles") },
  { id: "personnes", libelle: traduire("Par personne") },
] as const;

/**
 * Offered only if `aDemande` holds: "demande" brings up the request panel, "reference" the field
 * for a reference.
 */
const VOIES = [
  { id: "demande", libelle: traduire("Demande au client") },
  { id: "reference", libelle: traduire("Référence reçue") },
] as const;

interface Proprietes {
  /**
   * The whole state of the hook, which has a field of the same name for the payment to record:
   * hence `encaissement.encaissement` further down.
   */
  encaissement: EtatEncaissement;
}

/** How the customer pays, and how much. */
export function SaisiePaiement({ encaissement }: Proprietes) {
  const { formulaire, changer, moyens, moyen, aDemande, panneauDemande, erreur } = encaissement;
  // The money is on its way, or recorded: nothing of it can change any more.
  const engage = encaissement.enAttente || !!encaissement.interrompu;
  // The request panel stands between the two editable blocks, not inside one: when the wait begins
  // they disappear, but it keeps its place in the tree and so its own state. A change of means
  // clears the reference, which belonged to the previous one.
  return (
    <div className="flex flex-col gap-4 bas:gap-2.5">
      {!engage && (
        <>
          <ChoixMoyenPaiement
            moyens={moyens}
            valeur={moyen.id}
            onChange={(moyenId) => changer({ moyenId, reference: "" })}
          />
          <Onglets
            options={FACONS}
            valeur={formulaire.facon}
            onChange={(facon) => changer({ facon })}
            libelle={traduire("Montant encaissé")}
            className="w-full"
          />
          {moyen.mode === "especes" ? (
            <PaiementEspeces {...encaissement} />
          ) : (
            <MontantEncaisse encaissement={encaissement} />
          )}
          {aDemande && (
            <Onglets
              options={VOIES}
              valeur={formulaire.voie}
              onChange={(voie) => changer({ voie })}
              className="w-full"
            />
          )}
          {moyen.mode === "ardoise" && <SectionArdoise {...encaissement} />}
          {!panneauDemande && <ReferencePaiement {...encaissement} />}
        </>
      )}
      {panneauDemande && <DemandeAuClient {...encaissement} />}
      {!engage && (
        <>
          <Monnaie {...encaissement} />
          <SectionPourboire {...encaissement} />
        </>
      )}
      <Refus>{erreur}</Refus>
    </div>
  );
}

function PaiementEspeces(encaissement: EtatEncaissement) {
  const { formulaire, changer } = encaissement;
  const { facon } = formulaire;
  // The pad follows the last focused field only when the amount is typed freely. By articles or by
  // person it writes to `remis`, even if `formulaire.cible` still says "montant" from before.
  const cible = facon === "montant" ? formulaire.cible : "remis";
  return (
    <>
      {facon !== "montant" && <MontantEncaisse encaissement={encaissement} />}
      <div className="grid gap-4 sm:grid-cols-[minmax(0,1fr)_13.5rem]">
        <div className="flex min-w-0 flex-col gap-4 bas:gap-2">
          {facon === "montant" && <MontantEncaisse encaissement={encaissement} />}
          <SommeRemise {...encaissement} />
        </div>
        <PaveNumerique
          valeur={formulaire[cible]}
          onChange={(valeur) => changer({ [cible]: valeur })}
          className="hidden sm:grid"
        />
      </div>
    </>
  );
}

function DemandeAuClient(encaissement: EtatEncaissement) {
  // The document id comes from the current attempt, which takes up the id of a request that a
  // reload interrupted: the request and the payment recorded after it share it.
  const { config, tentative, caissier, calcul, confirmerDemande, suivreAttente } = encaissement;
  return (
    <PanneauDemandeMomo
      montant={calcul.montant}
      parId={caissier._id}
      config={config}
      pour={encaissement.encaissement.commandeId}
      documentId={tentative.ids.paiement}
      verifier={() => refusMontant(encaissement.encaissement)}
      onConfirme={confirmerDemande}
      onAttente={suivreAttente}
    />
  );
}

/** What the cashier gives back, or what the cash handed over doesn't pay. */
function Monnaie({ calcul, etat, formulaire }: EtatEncaissement) {
  const { excedent, rendu, partiel, insuffisant } = calcul;
  // An empty or unreadable field counts as 0.
  const recu = Number(formulaire.remis) || 0;
  // The order matters: a sum that is too small is told first, then one accepted as part payment,
  // and change comes last. With 10000 left and 4000 handed over as a part, the notice says 4000
  // cashed and 6000 still to pay.
  if (insuffisant)
    return <Encart ton="alerte">{traduire("La somme reçue est inférieure au montant encaissé.")}</Encart>;
  if (partiel)
    return (
      <Encart ton="info" className="chiffres">
        {traduire(
          "Le client donne {recu} : ils sont encaissés en espèces, et il restera {reste} à régler par un autre moyen.",
          { recu: montantDansPhrase(recu), reste: montantDansPhrase(etat.reste - recu) },
        )}
      </Encart>
    );
  if (excedent <= 0) return null;
  return (
    // A phone doesn't show the whole form: what to give back stays in sight, unless the keyboard leaves it no room.
    <div className="rounded-xl bg-surface max-sm:[@media(min-height:36rem)]:sticky max-sm:bottom-2">
      <div
        role="status"
        className="flex items-center justify-between gap-3 rounded-xl bg-succes/10 px-4 py-3 text-succes bas:py-1.5"
      >
        <span className="text-sm font-medium">{traduire("Monnaie à rendre")}</span>
        <b className="chiffres text-2xl font-bold">{formaterMontant(rendu)}</b>
      </div>
    </div>
  );
}
