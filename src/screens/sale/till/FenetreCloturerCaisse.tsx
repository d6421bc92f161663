/*
 * Shows the final figures of a till and closes it on confirmation. The expected cash comes from
 * bilan and the counted cash from comptage; their difference is worked out here for display, while
 * the writer receives the session, the user and the count. Confirming goes through
 * useConfirmation, which supplies the busy state and the error shown at the foot of the window. A
 * pending refusal blocks the button and is tested again at the press.
 */
import { LockKeyhole } from "lucide-react";
import { useUtilisateur } from "@/core/access/session";
import { refusAttente, useRefusAttente } from "@/core/data/retour";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { LigneBilan, texteEcart, tonEcart } from "@/dialogs/till/BilanCaisse";
import type { BilanSession } from "@/domain/till/bilanSession";
import type { LigneCompteSession } from "@/domain/till/encaissementsParCompte";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Refus } from "@/ui/blocks/Refus";
import { useConfirmation } from "@/ui/forms/useConfirmation";
import { type Comptage, cloturerCaisse } from "./cloturerCaisse";

interface Proprietes {
  bilan: BilanSession;
  /**
   * One line for each account besides the cash figures, with its own closing balance and gap.
   */
  lignes: readonly LigneCompteSession[];
  comptage: Comptage;
  /** Number of open bills. */
  additions: number;
  /**
   * Called before the closing is written, so it must not assume that the write has succeeded.
   */
  onCloturee: () => void;
  onFermer: () => void;
}

/** The last look at the figures: a closing is final. */
export function FenetreCloturerCaisse({
  bilan,
  lignes,
  comptage,
  additions,
  onCloturee,
  onFermer,
}: Proprietes) {
  const utilisateur = useUtilisateur();
  const { occupe, erreur, confirmer } = useConfirmation();
  const attente = useRefusAttente();
  const { comptees, note } = comptage;
  // Counted less expected: 48,000 counted against 50,000 expected gives -2,000, a shortage; a
  // surplus is positive.
  const ecart = comptees - bilan.attendues;

  const cloturer = () => {
    if (!utilisateur) return;
    // Read again at the press, because attente dates from the last render and the state may have
    // changed since.
    const refus = refusAttente();
    // Thrown before onCloturee, so a refused closing neither tells the screen nor reaches the
    // writer.
    if (refus) throw new Error(refus);
    // Told first: the screen turns to the result as soon as the store holds the closing.
    onCloturee();
    // The result is returned so that confirmer receives the outcome of the write.
    return cloturerCaisse(bilan.session, utilisateur._id, comptage);
  };

  // While the closing is under way, the window ignores a request to close and its quit button is
  // disabled. An account without a closing balance is shown as zero, and its gap appears in
  // brackets only when it is neither missing nor zero: a balance of 12,000 with a gap of -500
  // shows both figures, a gap of 0 shows the balance alone.
  return (
    <Fenetre
      titre={traduire("Clôturer la caisse ?")}
      description={traduire("Le rapport sera imprimé et la session fermée. Cette opération est définitive.")}
      icone={LockKeyhole}
      onFermer={() => occupe || onFermer()}
      pied={
        <>
          <BoutonQuitter disabled={occupe} onClick={onFermer} />
          <Bouton
            variante="principal"
            chargement={occupe}
            disabled={!!attente}
            onClick={() => confirmer(cloturer)}
            className="grow"
          >
            {traduire("Confirmer la clôture")}
          </Bouton>
        </>
      }
    >
      <dl>
        <LigneBilan libelle={traduire("Total encaissé")} valeur={formaterMontant(bilan.encaisse)} />
        <LigneBilan libelle={traduire("Espèces attendues")} valeur={formaterMontant(bilan.attendues)} />
        <LigneBilan libelle={traduire("Espèces comptées")} valeur={formaterMontant(comptees)} />
        <LigneBilan fort libelle={traduire("Écart")} valeur={texteEcart(ecart)} ton={tonEcart(ecart)} />
        {lignes.map(({ cle, libelle, cloture, ecart: ecartSolde }) => (
          <LigneBilan
            key={cle}
            libelle={libelle}
            valeur={`${formaterMontant(cloture ?? 0)}${ecartSolde ? ` (${montantSigne(ecartSolde)})` : ""}`}
            ton={ecartSolde ? tonEcart(ecartSolde) : undefined}
          />
        ))}
      </dl>
      {additions > 0 && (
        <Encart ton="alerte" className="mt-3">
          {traduirePluriel(additions, "{n} vente reste ouverte.", "{n} ventes restent ouvertes.")}
        </Encart>
      )}
      {note && <p className="mt-3 text-petit text-encre-2 wrap-anywhere">{note}</p>}
      {attente && <Encart className="mt-3">{attente}</Encart>}
      <Refus className="mt-3">{erreur}</Refus>
    </Fenetre>
  );
}
