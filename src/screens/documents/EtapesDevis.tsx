/*
 * Carries a quote from the client's answer to a recorded step or an opened sale. The hook writes
 * sent, accepted or refused; the component shows the buttons and, where the "epicerie" module is
 * on, leads acceptance through stock, article approval, device numbers and discount approval
 * before selling. What has been gathered sits in accords, and each device number goes back through
 * poursuivre, which either asks for the next thing or sells. The busy flag and the writing
 * functions come from the hook's result, passed in as a prop.
 */
import { CircleCheck, CircleX, PackageMinus, Percent, ShoppingCart } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { demandeAccord } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { FenetreCodeGerant } from "@/dialogs/approval/FenetreCodeGerant";
import { useValidationArticleGerant } from "@/dialogs/approval/ValidationArticleGerant";
import { NumeroAppareil } from "@/dialogs/articles/FenetreQuestion";
import { rayonnages } from "@/dialogs/articles/rayonnages";
import { refuser } from "@/dialogs/articles/refusArticles";
import type { Devis } from "@/domain/documents/devis";
import { type AccordsDevis, appareilsDevis, manquesDevis } from "@/domain/documents/venteDevis";
import { routeEncaissement } from "@/domain/orders/routesSalle";
import { Bouton } from "@/ui/blocks/Bouton";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { useEcriture } from "@/ui/forms/useEcriture";
import { marquerDevis } from "@/writers/documents/devis";
import { vendreDevis } from "./vendreDevis";

type Reponse = Parameters<typeof marquerDevis>[1];

/** Records what becomes of a quote, once for each opening of its window. */
export function useEtapesDevis({ _id, numero }: Devis) {
  const { occupe, ecrire } = useEcriture();
  const [cle] = useState(nouvelId);
  const noter = async (etape: Reponse) => {
    // The id is drawn once per mounted caller, so repeating a step from the same window sends the
    // same key: with id k, "k:envoye" both times, but "k:refuse" for another step.
    await marquerDevis(_id, etape, auteurCourant(), `${cle}:${etape}`);
    if (etape === "accepte")
      notifier(traduire("Devis {numero} accepté", { numero }), {
        detail: traduire("Vendez-le comme d’habitude, à la table ou au comptoir."),
      });
    else
      notifier(etape === "envoye" ? traduire("Devis envoyé") : traduire("Devis refusé"), { detail: numero });
    // Awaited so that noter finishes only once the local data has been read again after the write.
    await relireDonnees();
  };
  return { occupe, ecrire, noter };
}

interface Proprietes {
  devis: Devis;
  etapes: ReturnType<typeof useEtapesDevis>;
  onVendu: () => void;
}

/** What the client answers, up to the till. */
export function EtapesDevis({ devis, etapes, onVendu }: Proprietes) {
  const role = useRole();
  // With "epicerie", accepting opens a sale, and the button stays even on a quote already
  // accepted. Without it, acceptance is merely recorded and the button goes once that is done.
  const { modules } = useReglagesCourants();
  const naviguer = useNavigate();
  const { approuver, fenetre: validation } = useValidationArticleGerant();
  /** What is known of the sale, while the rest is asked. */
  const [accords, setAccords] = useState<AccordsDevis>();
  const [refus, setRefus] = useState(false);
  /** What the shelf doesn't hold yet of the accepted articles. */
  const [aVenir, setAVenir] = useState("");
  const { occupe, ecrire, noter } = etapes;
  const { statut, numero, remise = 0 } = devis;
  // Position matters in this list: the count of numbers already chosen is the index of the next
  // device to ask about.
  const appareils = appareilsDevis(devis.lignes, donneesLocales.getState());
  const vendre = async (obtenus: AccordsDevis, valideParId: IdPersonne) => {
    // Selling comes first: if it fails, there is no notice, no onVendu and no move to the till,
    // whose route needs the new order's id.
    const commandeId = await vendreDevis(devis, obtenus, valideParId);
    notifier(traduire("Devis {numero} accepté", { numero }), {
      detail: traduire("La vente est ouverte : encaissez, en entier ou un acompte."),
    });
    onVendu();
    naviguer(routeEncaissement(commandeId));
  };
  /** What the sale still lacks is asked first: the number of each device, then who approves the discount. */
  const poursuivre = (obtenus: AccordsDevis) => {
    const aApprouver = remise > 0 && demandeAccord(role, "remise.appliquer");
    // With two devices, 0 and then 1 numbers are incomplete; the second choice makes 2, and the
    // sale starts unless the discount still needs a manager. In that case accords stays set with
    // no device left, which opens the code window.
    const complet = obtenus.numeros.length >= appareils.length && !aApprouver;
    setAccords(complet ? undefined : obtenus);
    // Hands obtenus on directly, since this call can't read back the state set above. No manager's
    // code was needed for a discount, so the current user is given as the approver.
    if (complet) void ecrire(() => vendre(obtenus, auteurCourant()));
  };
  const faireApprouver = () =>
    approuver(devis.lignes, (approbateurs) => poursuivre({ numeros: [], approbateurs }));
  const accepter = () => {
    // Stock is read at the click, not taken from the render. A refusal ends the attempt; articles
    // still to come ask for a confirmation; otherwise approval begins at once.
    const manques = manquesDevis(devis.lignes, donneesLocales.getState(), rayonnages());
    if (manques.refus) refuser(manques.refus);
    else if (manques.aVenir) setAVenir(manques.aVenir.detail);
    else faireApprouver();
  };
  // Has no device in two cases: nothing is being asked, or all the numbers are given. The render
  // tells them apart by testing accords as well. The same count serves as the question's key, so
  // each device gets a fresh window.
  const appareil = accords && appareils[accords.numeros.length];
  return (
    <>
      <Bouton variante="fantome" disabled={occupe} onClick={() => setRefus(true)}>
        {traduire("Refusé")}
      </Bouton>
      {statut === "brouillon" && (
        <Bouton disabled={occupe} onClick={() => ecrire(() => noter("envoye"))}>
          {traduire("Marquer envoyé")}
        </Bouton>
      )}
      {modules.includes("epicerie") ? (
        <Bouton variante="principal" icone={ShoppingCart} chargement={occupe} onClick={accepter}>
          {traduire("Accepté : vendre")}
        </Bouton>
      ) : (
        statut !== "accepte" && (
          <Bouton
            variante="principal"
            icone={CircleCheck}
            chargement={occupe}
            onClick={() => ecrire(() => noter("accepte"))}
          >
            {traduire("Accepté")}
          </Bouton>
        )
      )}
      {refus && (
        <FenetreConfirmation
          icone={CircleX}
          danger
          titre={traduire("Devis {numero} refusé ?", { numero })}
          description={traduire("Il ne pourra plus être vendu. Si le client change d’avis, dupliquez-le.")}
          confirmer={traduire("Refusé")}
          renoncer={traduire("Retour")}
          agir={() => noter("refuse")}
          onFermer={() => setRefus(false)}
        />
      )}
      {aVenir && (
        <FenetreConfirmation
          icone={PackageMinus}
          titre={traduire("Vendre plus que le stock ?")}
          description={`${aVenir} ${traduire("Encaissez tout ou un acompte, et livrez en plusieurs fois.")}`}
          confirmer={traduire("Accepter quand même")}
          agir={() => {
            setAVenir("");
            faireApprouver();
          }}
          onFermer={() => setAVenir("")}
        />
      )}
      {appareil && (
        <NumeroAppareil
          key={accords.numeros.length}
          {...appareil}
          panier={accords.numeros}
          onChoisir={(choisi) => poursuivre({ ...accords, numeros: [...accords.numeros, choisi] })}
          onFermer={() => setAccords(undefined)}
        />
      )}
      {validation}
      {accords && !appareil && (
        <FenetreCodeGerant
          titre={traduire("Remise du devis {numero}", { numero })}
          icone={Percent}
          montant={remise}
          explication={traduire("Le devis porte une remise de {montant} : un gérant la valide.", {
            montant: formaterMontant(remise),
          })}
          onValide={(valideParId) => vendre(accords, valideParId)}
          onFermer={() => setAccords(undefined)}
        />
      )}
    </>
  );
}
