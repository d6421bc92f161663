/*
 * Records a payment to a supplier, in cash from the drawer or through another source of the
 * establishment. What is owed is computed from the local data as of today and proposed as the
 * amount until the user enters one. After validation, regler writes the payment directly or, for
 * cash, hands the writing function to bougerEspeces, which supplies the drawer. The form's key
 * ties the steps together: the cash check, the cash movement and the payment are all given it.
 */
import { HandCoins } from "lucide-react";
import { useRef } from "react";
import { useStore } from "zustand";
import { useDroit } from "@/core/access/session";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire } from "@/core/i18n/traduire";
import { jourCourant } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreMotif, type SaisieMotivee } from "@/dialogs/approval/FenetreMotif";
import { AvisCaisse, useCaisse } from "@/dialogs/till/AvecCaisse";
import { ChoixOperateurTransfert } from "@/dialogs/till/ChoixOperateurTransfert";
import { bougerEspeces, refusEspeces } from "@/dialogs/till/especes";
import { compteDe, comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import {
  type ReglementSaisi,
  SOURCES_REGLEMENT,
  type SourceReglement,
} from "@/domain/purchasing/reglementFournisseur";
import { sessionsOuvertes } from "@/domain/till/bilanSession";
import { refusSansTelephone } from "@/domain/till/comptageTiroir";
import { ChampDe } from "@/ui/forms/ChampDe";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ICONES_MODES } from "@/ui/theme/icones";
import { reglerFournisseur } from "@/writers/purchasing/comptesFournisseurs";
import type { Tiroir } from "@/writers/till/caisse";
import { SaisieFournisseur } from "./SaisieFournisseur";

/**
 * Payment sources are looked up here by key; banque borrows the icon of a transfer.
 */
const ICONES = { ...ICONES_MODES, banque: ICONES_MODES.virement };

/**
 * Defined outside the component, so the store receives the same selector at each render. The
 * form's suivi and duA both read the accounts through it.
 */
const comptesDuJour = (donnees: Collections) => comptesFournisseurs(donnees, jourCourant());

/**
 * Gives 0 for a supplier without an account, and also for one whose balance is negative: a du of
 * -2000 proposes 0, not a negative payment.
 */
const duA = (fournisseur: string): number =>
  Math.max(0, compteDe(comptesDuJour(donneesLocales.getState()), fournisseur)?.du ?? 0);

interface Proprietes {
  fournisseur: string;
  onFermer: () => void;
}

/** Pays a supplier, from the drawer or from one of the establishment's accounts. */
export function FenetreReglerFournisseur({ fournisseur, onFermer }: Proprietes) {
  const droitSortie = useDroit("caisse.sortie");
  // Cash can be picked only with both the right to take money out and a till; when either is
  // missing, the option is shown but inactive.
  const caisse = useCaisse();
  // Remembers that the amount was entered by hand. A ref is enough, since nothing on screen
  // depends on it; it is only read when the supplier changes.
  const montantChoisi = useRef(false);
  // Check and write both build the movement here from the form's key, so what was checked carries
  // the same id as what is written.
  const especes = (montant: number, cle: string) => ({ montant, id: `mouvement_caisse:${cle}` as const });
  const formulaire = useFormulaire<ReglementSaisi & SaisieMotivee>({
    // Somebody else may pay them meanwhile.
    suivi: useStore(donneesLocales, comptesDuJour),
    // Starts from the whole debt, paid from the bank, the source that needs neither a till nor an
    // operator.
    depart: () => ({ fournisseur, montant: duA(fournisseur), mode: "banque", reference: "" }),
    // Each entry is a message, or a falsy value when nothing is wrong. The amount is tested first,
    // so the cash check runs only for an amount above zero and only in cash mode.
    verifier: (saisi, cle) => ({
      fournisseur: !saisi.fournisseur.trim() && traduire("Indiquez le fournisseur."),
      montant:
        saisi.montant > 0
          ? saisi.mode === "especes" && refusEspeces(especes(saisi.montant, cle))
          : traduire("Indiquez le montant."),
      mode: refusSansTelephone(saisi, sessionsOuvertes(donneesLocales.getState())),
    }),
  });
  const saisi = useValeurs(formulaire, (valeurs) => valeurs);
  // Recomputed for the supplier now in the form, and compared with the amount under the field:
  // with 10000 owed and 12000 entered, the help shows 10000 due and an advance of 2000. An advance
  // is announced only once a supplier is named.
  const du = duA(saisi.fournisseur);
  const nom = saisi.fournisseur.trim();
  const reference = saisi.reference.trim();

  // The reason handed back is ignored, as the reference is written on its own. The validating
  // person is passed on for cash only.
  const regler = async (_motif: string, valideParId: IdPersonne) => {
    const cle = formulaire.cle();
    const { montant, mode } = saisi;
    // An operator picked earlier stays in the form after switching to another source, so it is
    // dropped here for everything but momo.
    const operateur = mode === "momo" ? saisi.operateur : undefined;
    // Kept as a function because for cash it must run inside bougerEspeces, which passes the
    // drawer. The other sources call it without one.
    const ecrire = (tiroir?: Tiroir) =>
      reglerFournisseur(
        { fournisseur: nom, montant, mode, operateur, reference: reference || undefined },
        auteurCourant(),
        tiroir,
        cle,
      );
    const regle = await (mode === "especes"
      ? bougerEspeces(especes(montant, cle), valideParId, ecrire)
      : ecrire());
    // Built from the payment that was returned, and reached only if the writing succeeded;
    // otherwise the window is not closed from here.
    notifier(traduire("Fournisseur réglé"), {
      detail: joindre(regle.fournisseur, formaterMontant(regle.montant), SOURCES_REGLEMENT[regle.mode]),
    });
    onFermer();
  };

  // The cash right is requested through accord only when the money leaves the drawer. The reason
  // is the typed reference or, without one, a French sentence naming the supplier.
  return (
    <FenetreMotif
      titre={traduire("Régler un fournisseur")}
      icone={HandCoins}
      accord={saisi.mode === "especes" ? "caisse.sortie" : undefined}
      montant={saisi.montant}
      motifs={reference || enFrancais("Règlement {fournisseur}", { fournisseur: nom })}
      formulaire={formulaire}
      onValide={regler}
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="fournisseur" libelle={traduire("Fournisseur")}>
        {({ valeur }) => (
          <SaisieFournisseur
            valeur={valeur}
            onChange={(choisi) =>
              formulaire.changer({
                fournisseur: choisi,
                ...(!montantChoisi.current && { montant: duA(choisi) }),
              })
            }
          />
        )}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="montant"
        libelle={traduire("Montant")}
        aide={joindre(
          du > 0 && traduire("Dû : {montant}", { montant: formaterMontant(du) }),
          // Nothing takes a payment back.
          !!nom &&
            saisi.montant > du &&
            traduire("Avance {montant}", { montant: formaterMontant(saisi.montant - du) }),
        )}
      >
        {({ valeur, onChange }) => (
          <SaisieSomme
            grand
            valeur={valeur}
            onChange={(montant) => {
              // From here on a change of supplier leaves the amount alone. If 8000 was proposed
              // and the user entered 5000, choosing another supplier keeps 5000; without this mark
              // it would be replaced by what that supplier is owed.
              montantChoisi.current = true;
              onChange(montant);
            }}
          />
        )}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="mode" libelle={traduire("Mode de paiement")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Mode de paiement")}
            valeur={valeur}
            onChoisir={onChange}
            options={(Object.keys(SOURCES_REGLEMENT) as SourceReglement[]).map((source) => ({
              id: source,
              libelle: SOURCES_REGLEMENT[source],
              icone: ICONES[source],
              inactif: source === "especes" && !(droitSortie && caisse),
            }))}
          />
        )}
      </ChampDe>
      {saisi.mode === "momo" && (
        <ChoixOperateurTransfert
          valeur={saisi.operateur}
          onChange={(operateur) => formulaire.changer({ operateur })}
        />
      )}
      {droitSortie && (
        <AvisCaisse ton="info">
          {traduire("Espèces : ouvrez d’abord votre caisse, la sortie du tiroir y sera enregistrée.")}
        </AvisCaisse>
      )}
      <ChampDe
        de={formulaire}
        nom="reference"
        libelle={traduire("Référence")}
        aide={traduire("Numéro du virement, du chèque ou de la transaction Mobile Money.")}
      >
        {(champ) => <SaisieTexte {...champ} maxLength={60} placeholder={traduire("Facultatif")} />}
      </ChampDe>
    </FenetreMotif>
  );
}
