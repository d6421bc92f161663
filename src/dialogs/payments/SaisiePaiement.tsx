/*
 * Assembles the form in which the cashier records a payment: its means, the amount, and the
 * reference or phone request. All the values come from `encaissement`, and the fields write back
 * through its `changer`, so the calculation and the notices follow the same form. The sections
 * about sharing, cash and customer accounts are passed as children to `SaisieMoyen`, which places
 * them after the choice of means and hides them once a payment is engaged.
 */
import { useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { Encart } from "@/ui/blocks/Encart";
import { Onglets } from "@/ui/blocks/Onglets";
import { Refus } from "@/ui/blocks/Refus";
import { Champ } from "@/ui/forms/Champ";
import { Saisie } from "@/ui/forms/Saisie";
import { refusMontant } from "./enregistrerEncaissement";
import { maximumEncaisse, viser } from "./formulaireEncaissement";
import { refusInsuffisant } from "./formulairePaiement";
import { MontantEncaisse } from "./MontantEncaisse";
import { classeCible, PaveNumerique } from "./PaveNumerique";
import { LONGUEUR_REFERENCE } from "./ReferencePaiement";
import { SaisieMoyen } from "./SaisieMoyen";
import { SectionArdoise } from "./SectionArdoise";
import { SectionPourboire } from "./SectionPourboire";
import { SommeRemise } from "./SommeRemise";
import type { EtatEncaissement } from "./useEncaissement";

/**
 * The ids are the values that `formulaire.facon` takes.
 */
const FACONS = [
  { id: "montant", libelle: traduire("Montant") },
  { id: "articles", libelle: traduire("Par articles") },
  { id: "personnes", libelle: traduire("Par personne") },
] as const;

interface Proprietes {
  encaissement: EtatEncaissement;
}

/** How the customer pays, and how much. */
export function SaisiePaiement({ encaissement }: Proprietes) {
  const { vue, paiement, documentId, erreur } = encaissement;
  const { formulaire, changer, moyen, engage } = paiement;
  const { reste, assureur, versement } = vue.encaissement;
  // Remembers that a way of sharing was pressed. Choosing "montant" while the whole amount is
  // still entered changes nothing in the form, so without this flag the amount field would stay
  // hidden.
  const [choisie, setChoisie] = useState(false);
  // Most bills are paid whole, by one customer.
  const partagee =
    choisie ||
    !!versement ||
    formulaire.facon !== "montant" ||
    formulaire.montant !== maximumEncaisse(reste, assureur);
  // Nothing is left to pay, so the whole form gives way to a notice. The test stands after the
  // hook, which has to run at every render.
  if (encaissement.aTerminer)
    return (
      <Encart ton="succes">
        {traduire("Rien ne reste à payer : terminez la vente pour émettre son ticket.")}
      </Encart>
    );
  return (
    <div className="flex flex-col gap-4 bas:gap-2.5">
      <SaisieMoyen
        paiement={paiement}
        montant={vue.calcul.montant}
        parId={vue.encaissement.caissier._id}
        documentId={documentId}
        telephone={vue.telephone}
        verifier={() => refusMontant(vue.encaissement)}
        onConfirme={encaissement.confirmerDemande}
        complement={<BanqueClient {...paiement} />}
      >
        {!assureur && (
          <div className="-my-2 flex flex-wrap items-center gap-x-2 text-petit text-encre-3">
            <span>{traduire("Partager le paiement :")}</span>
            <Onglets
              discret
              options={FACONS}
              valeur={partagee ? formulaire.facon : undefined}
              onChange={(facon) => {
                // Opens the amount section even when the way chosen is the one already in the
                // form.
                setChoisie(true);
                changer({ facon });
              }}
              libelle={traduire("Montant encaissé")}
            />
          </div>
        )}
        {partagee && <MontantEncaisse encaissement={encaissement} />}
        {moyen.mode === "especes" && <PaiementEspeces encaissement={encaissement} />}
        {moyen.mode === "ardoise" && <SectionArdoise {...encaissement} />}
      </SaisieMoyen>
      {!engage && (
        <>
          <AvisEspeces {...encaissement} />
          <SectionPourboire {...encaissement} />
        </>
      )}
      <Refus>{erreur}</Refus>
    </div>
  );
}

/**
 * Gives false for means other than cheque and transfer, which React draws as nothing.
 */
const BanqueClient = ({ moyen: { mode }, formulaire, changer }: EtatEncaissement["paiement"]) =>
  (mode === "cheque" || mode === "virement") && (
    <Champ libelle={traduire("Banque du client")} aide={traduire("Facultatif.")}>
      <Saisie
        value={formulaire.banque}
        maxLength={LONGUEUR_REFERENCE}
        placeholder={traduire("Banque du Commerce")}
        autoComplete="off"
        onChange={({ target }) => changer({ banque: target.value })}
      />
    </Champ>
  );

/**
 * Cash entry: the sum handed over, with a keypad on wider screens. Focusing the field or changing
 * its sum makes it the keypad's target, so the next key goes where the cashier last worked.
 */
function PaiementEspeces({ encaissement }: Proprietes) {
  const { formulaire, changer, setFormulaire } = encaissement.paiement;
  // The keypad can serve the amount field only when sharing by amount. By articles or by person it
  // types into the cash handed over, whatever target was remembered. The result names the form
  // field that is both read and written below.
  const cible = formulaire.facon === "montant" ? formulaire.cible : "remis";
  return (
    <div className="grid gap-4 sm:grid-cols-[minmax(0,1fr)_15rem]">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only follows the focus of its field */}
      <div
        onFocus={() => setFormulaire(viser("remis"))}
        className={classeCible(formulaire.cible === "remis")}
      >
        <SommeRemise
          montant={encaissement.vue.calcul.base}
          valeur={formulaire.remis}
          onChange={(remis) => changer({ remis, cible: "remis" })}
        />
      </div>
      <PaveNumerique
        valeur={formulaire[cible]}
        onChange={(valeur) => changer({ [cible]: valeur })}
        className="hidden sm:grid"
      />
    </div>
  );
}

/** What the cash handed over doesn't pay. */
function AvisEspeces({ vue: { calcul, etat }, paiement }: EtatEncaissement) {
  // An empty field counts as nothing handed over.
  const { remis: recu = 0 } = paiement.formulaire;
  // The refusal comes first and replaces the notice about a partial payment. In that notice, 6,000
  // given on 10,000 left to pay announces 4,000 to settle by another means.
  if (calcul.insuffisant) return <Encart ton="alerte">{refusInsuffisant()}</Encart>;
  return (
    calcul.partiel && (
      <Encart ton="info" className="chiffres">
        {traduire(
          "Le client donne {recu} : ils sont encaissés en espèces, et il restera {reste} à régler par un autre moyen.",
          { recu: montantDansPhrase(recu), reste: montantDansPhrase(etat.reste - recu) },
        )}
      </Encart>
    )
  );
}
