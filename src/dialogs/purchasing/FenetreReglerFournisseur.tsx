import { HandCoins } from "lucide-react";
import { useRef } from "react";
import { useStore } from "zustand";
import { niveauDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { Collections } from "@/core/data/documents/collections";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { jourCourant } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { FenetreMotifCodeGerant, type SaisieMotivee } from "@/dialogs/approval/FenetreMotifCodeGerant";
import { compteDe, comptesFournisseurs } from "@/domain/purchasing/comptesFournisseurs";
import {
  type ReglementSaisi,
  refusReglement,
  SOURCES_REGLEMENT,
  type SourceReglement,
} from "@/domain/purchasing/reglementFournisseur";
import { bilanSession, sessionOuverte } from "@/domain/till/bilanSession";
import { ChampDe } from "@/ui/forms/ChampDe";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { ICONES_MODES } from "@/ui/theme/icones";
import { reglerFournisseur } from "@/writers/purchasing/comptesFournisseurs";
import { SaisieFournisseur } from "./SaisieFournisseur";

const ICONES = { ...ICONES_MODES, banque: ICONES_MODES.virement };

const comptesDuJour = (donnees: Collections) => comptesFournisseurs(donnees, jourCourant());

const duA = (fournisseur: string): number =>
  Math.max(0, compteDe(comptesDuJour(donneesLocales.getState()), fournisseur)?.du ?? 0);

interface Proprietes {
  fournisseur: string;
  onFermer: () => void;
}

/** Pays a supplier, from the drawer or from one of the establishment's accounts. */
export function FenetreReglerFournisseur({ fournisseur, onFermer }: Proprietes) {
  const utilisateur = useUtilisateur();
  const parId = utilisateur?._id ?? "";
  const droitSortie = niveauDroit(utilisateur?.role, "caisse.sortie");
  const caisseOuverte = useStore(donneesLocales, (donnees) => !!sessionOuverte(donnees, parId));
  const montantChoisi = useRef(false);

  /** The till that cash can come from, and what its drawer holds now. */
  const caisse = () => {
    const donnees = donneesLocales.getState();
    const session = droitSortie && sessionOuverte(donnees, parId);
    return session ? { session, tiroir: bilanSession(donnees, session).attendues } : undefined;
  };
  const refuser = (saisi: ReglementSaisi, cle: string) => {
    const { reglementsFournisseurs } = donneesLocales.getState();
    // Recorded by a try that seemed to fail: the drawer has already paid.
    if (indexerParId(reglementsFournisseurs).has(`reglement_fournisseur:${cle}`)) return {};
    return refusReglement(saisi, caisse()?.tiroir);
  };
  const formulaire = useFormulaire<ReglementSaisi & SaisieMotivee>({
    // Somebody else may pay them meanwhile.
    suivi: useStore(donneesLocales, comptesDuJour),
    depart: () => ({ fournisseur, montant: duA(fournisseur), mode: "banque", reference: "" }),
    verifier: refuser,
  });
  const saisi = useValeurs(formulaire, (valeurs) => valeurs);
  const du = duA(saisi.fournisseur);
  const nom = saisi.fournisseur.trim();
  const reference = saisi.reference.trim();

  const regler = async (_motif: string, valideParId: IdPersonne) => {
    // The drawer may have paid something else while a manager was fetched.
    const cle = formulaire.cle();
    const refus = Object.values(refuser(saisi, cle)).find(Boolean);
    if (refus) throw new Error(refus);
    const ouverte = caisse();
    const { montant, mode } = saisi;
    const regle = await reglerFournisseur(
      { fournisseur: nom, montant, mode, reference: reference || undefined },
      parId,
      ouverte && { sessionId: ouverte.session._id, valideParId },
      cle,
    );
    notifier(traduire("Fournisseur réglé"), {
      detail: joindre(regle.fournisseur, formaterMontant(regle.montant), SOURCES_REGLEMENT[regle.mode]),
    });
    onFermer();
  };

  return (
    <FenetreMotifCodeGerant
      titre={traduire("Régler un fournisseur")}
      icone={HandCoins}
      besoinPinGerant={saisi.mode === "especes" && droitSortie === "gerant"}
      utilisateurId={parId}
      montant={saisi.montant}
      motifsRapides={[]}
      motifAuto={reference || traduire("Règlement {fournisseur}", { fournisseur: nom })}
      formulaire={formulaire}
      onValide={regler}
      onFermer={onFermer}
      enfants={
        <>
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
                  montantChoisi.current = true;
                  onChange(montant);
                }}
              />
            )}
          </ChampDe>
          <ChampDe
            groupe
            de={formulaire}
            nom="mode"
            libelle={traduire("Mode de paiement")}
            aide={
              droitSortie &&
              !caisseOuverte &&
              traduire("Espèces : ouvrez d’abord votre caisse, la sortie du tiroir y sera enregistrée.")
            }
          >
            {({ valeur, onChange }) => (
              <GroupeChoix
                libelle={traduire("Mode de paiement")}
                valeur={valeur}
                onChoisir={onChange}
                options={(Object.keys(SOURCES_REGLEMENT) as SourceReglement[]).map((source) => ({
                  id: source,
                  libelle: SOURCES_REGLEMENT[source],
                  icone: ICONES[source],
                  inactif: source === "especes" && !(droitSortie && caisseOuverte),
                }))}
              />
            )}
          </ChampDe>
          <ChampDe
            de={formulaire}
            nom="reference"
            libelle={traduire("Référence")}
            aide={traduire("Numéro du virement, du chèque ou de la transaction Mobile Money.")}
          >
            {(champ) => <SaisieTexte {...champ} maxLength={60} placeholder={traduire("Facultatif")} />}
          </ChampDe>
        </>
      }
    />
  );
}
