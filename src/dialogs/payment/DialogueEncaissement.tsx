/*
 * Shows the payment form of a bill to a signed-in user who has an open till session, and otherwise
 * a window saying that the till is closed. The outer component reads the session from the local
 * data and hands it down; the form reports back whether it is frozen, which decides if a session
 * that is no longer open may still serve. The payment state comes from one `useEncaissement` call,
 * whose result is shared by the content, the footer, the description and the button label.
 */
import { Check, LockKeyhole } from "lucide-react";
import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { DialogueOuvertureCaisse } from "@/dialogs/till/DialogueOuvertureCaisse";
import { estVenteComptoir } from "@/domain/orders/commandes";
import { emporterDeCommande } from "@/domain/orders/emporter";
import { libelleTableCommande, nomApresTable } from "@/domain/orders/libellesCommandes";
import { sessionOuverte } from "@/domain/till/bilanSession";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { ContenuEncaissement } from "./ContenuEncaissement";
import { ApprobationArdoise } from "./SectionArdoise";
import { type EtatEncaissement, type ProprietesEncaissement, useEncaissement } from "./useEncaissement";
import { useToucheEntree } from "./useToucheEntree";

/** Takes the payment of a bill. Whatever happens to the till meanwhile, a payment under way keeps its form. */
export function DialogueEncaissement(proprietes: ProprietesEncaissement) {
  const utilisateur = useStore(sessionUtilisateur, (session) => session.utilisateur);
  const ouverte = useStore(donneesLocales, (donnees) =>
    utilisateur ? sessionOuverte(donnees, utilisateur._id) : undefined,
  );
  // Last open session seen by this component. It stays available when `ouverte` becomes undefined.
  const [derniere, setDerniere] = useState(ouverte);
  const [retenue, setRetenue] = useState(false);
  // Setting state during the render makes React render again at once; the comparison stops the
  // loop, since both are equal on the second pass. An undefined `ouverte` is not copied, or there
  // would be no session left to fall back on.
  if (ouverte && ouverte !== derniere) setDerniere(ouverte);

  // If the session closes while `retenue` is true, `derniere` takes its place and the form stays
  // mounted with what was entered. With `retenue` false, the same closing leads to the closed till
  // window.
  const session = ouverte ?? (retenue ? derniere : undefined);
  if (!utilisateur || !session)
    return <CaisseFermee role={utilisateur?.role} onFermer={proprietes.onFermer} />;
  return (
    <FenetreEncaissement {...proprietes} utilisateur={utilisateur} session={session} onRetenir={setRetenue} />
  );
}

/**
 * Only a role with the "caisse.session" right gets the button that opens a till. No success
 * callback is needed: once the local data holds an open session, the parent renders the payment
 * form in place of this component, opening dialog included.
 */
function CaisseFermee({ role, onFermer }: { role?: string; onFermer: () => void }) {
  const [ouverture, setOuverture] = useState(false);
  const peutOuvrir = aDroit(role, "caisse.session");
  return (
    <>
      <Fenetre titre={traduire("Encaisser")} onFermer={onFermer}>
        <EtatVide
          icone={LockKeyhole}
          titre={traduire("Votre caisse est fermée")}
          description={
            peutOuvrir
              ? traduire("Ouvrez votre caisse en comptant le fond de tiroir avant d'encaisser.")
              : traduire(
                  "Votre rôle n’ouvre pas de caisse : demandez à un caissier d’encaisser, ou au propriétaire d’accorder « Ouvrir et clôturer sa caisse ».",
                )
          }
          action={
            peutOuvrir && (
              <Bouton variante="principal" onClick={() => setOuverture(true)}>
                {traduire("Ouvrir ma caisse")}
              </Bouton>
            )
          }
        />
      </Fenetre>
      {ouverture && <DialogueOuvertureCaisse onFermer={() => setOuverture(false)} />}
    </>
  );
}

interface ProprietesFenetre extends ProprietesEncaissement {
  utilisateur: Utilisateur;
  /**
   * Can be a session that is no longer open, when the parent keeps the last one for a frozen form.
   */
  session: Session;
  /** Something is under way that must end before the form may go. */
  onRetenir: (retenue: boolean) => void;
}

function FenetreEncaissement({ utilisateur, session, onRetenir, ...proprietes }: ProprietesFenetre) {
  const encaissement = useEncaissement(proprietes, utilisateur, session);
  const { occupe, enAttente, fige, plafond, panneauDemande, valider, fermer } = encaissement;
  // The second argument is false while the request panel or the credit approval is shown, so that
  // Enter is not taken for a validation of the form behind them.
  const contenu = useToucheEntree(encaissement, !panneauDemande && !plafond);
  // Runs when `fige` changes. The parent passes a state setter, whose identity is stable, so other
  // renders do not trigger it.
  useEffect(() => onRetenir(fige), [onRetenir, fige]);
  return (
    <>
      <Fenetre
        titre={proprietes.versement ? traduire("Versement") : traduire("Encaissement")}
        description={description(encaissement, proprietes)}
        taille="xxl"
        retenue={occupe || enAttente}
        onFermer={fermer}
        classeCorps="flex flex-col"
        pied={!panneauDemande && <PiedEncaissement encaissement={encaissement} onValider={valider} />}
      >
        <div ref={contenu} className="contents">
          <ContenuEncaissement encaissement={encaissement} />
        </div>
      </Fenetre>
      {plafond && <ApprobationArdoise {...encaissement} />}
    </>
  );
}

/**
 * The first case that fits wins: the title of a `versement`, then a counter sale, then the name of
 * the order. An empty name is returned as it is, without the word "Table" before it.
 */
function description({ donnees }: EtatEncaissement, { commandeId, versement }: ProprietesEncaissement) {
  if (versement) return versement.titre;
  if (estVenteComptoir(donnees, commandeId)) return traduire("Vente au comptoir");
  const nom = libelleTableCommande(donnees, commandeId);
  return nom && !emporterDeCommande(donnees, commandeId)
    ? traduire("Table {nom}", { nom: nomApresTable(nom) })
    : nom;
}

interface ProprietesPied {
  encaissement: EtatEncaissement;
  onValider: () => void;
}

function PiedEncaissement({ encaissement, onValider }: ProprietesPied) {
  const { calcul, etat, occupe, interrompu, modifiee } = encaissement;
  const { excedent, rendu } = calcul;
  // An interrupted payment keeps its own amount, that of its request first, whatever the form now
  // calculates. `??` skips only null and undefined, so an amount of 0 would be kept.
  const montant = interrompu?.accord.demande?.montant ?? interrompu?.encaissement.montant ?? calcul.montant;
  // With 10000 left to pay, an amount of 4000 announces 6000 still to settle. An amount that
  // covers the rest goes on to the next test, which announces the change when there is an excess.
  const aide =
    montant > 0 && montant < etat.reste
      ? traduire("Paiement partiel : il restera {montant} à régler.", {
          montant: formaterMontant(etat.reste - montant),
        })
      : excedent > 0
        ? traduire("Rendez {montant} au client.", { montant: formaterMontant(rendu) })
        : traduire("Entrée pour valider.");
  // A click made from the keyboard has a `detail` of 0 and a single click has 1, so both validate;
  // the second click of a double click has 2 and is ignored.
  return (
    <>
      <span className="chiffres hidden w-76 text-petit text-encre-3 sm:block">{aide}</span>
      <Bouton
        variante="principal"
        taille="lg"
        icone={Check}
        chargement={occupe}
        disabled={montant <= 0 || modifiee}
        // The second half of a double tap that opened the dialog must not pay the bill.
        onClick={({ detail }) => detail <= 1 && onValider()}
        className="chiffres text-base sm:flex-1 bas:h-12"
      >
        {libelleValider(encaissement)} · {formaterMontant(montant)}
      </Bouton>
    </>
  );
}

function libelleValider({ formulaire, calcul, etat, moyen, avecCredit }: EtatEncaissement): string {
  const { facon, partsReglees, personnes, assureur } = formulaire;
  // With one share settled out of 4, the label reads share 2 of 4. The last share equals the whole
  // rest, so it fails this test and takes one of the labels below.
  if (facon === "personnes" && calcul.montant < etat.reste)
    return traduire("Régler la part {n} sur {total}", { n: partsReglees + 1, total: personnes });
  if (moyen.mode !== "ardoise") return traduire("Valider le paiement");
  if (assureur) return traduire("Part de l’assureur sur son compte");
  return avecCredit ? traduire("Payer avec son crédit") : traduire("Mettre sur l'ardoise");
}
