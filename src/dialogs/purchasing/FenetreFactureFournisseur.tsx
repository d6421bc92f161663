import { ReceiptText } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { dateCourte, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { decalerJour, joursEcoules } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { ficheNommee } from "@/domain/purchasing/nomFournisseur";
import { compterArticles } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, ChampDe, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { ChoixRapides, SaisieTexte, SectionFormulaire } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerFactureFournisseur } from "@/writers/stock/comptesFournisseurs";
import { SaisieFournisseur } from "./SaisieFournisseur";

interface Facture {
  fournisseur: string;
  numero: string;
  montant: number;
  date: string;
  /** Empty when it is paid at once. */
  echeance: string;
}

/** From the delay that the supplier's record gives. */
function echeanceDe(fournisseur: string, date: string): string {
  const delai = ficheNommee(donneesLocales.getState().fournisseurs, fournisseur)?.delaiPaiement;
  return delai && date ? decalerJour(date, delai) : "";
}

interface Proprietes {
  fournisseur: string;
  montant?: number;
  numero?: string;
  /** The delivery that it bills. */
  receptionId?: string;
  onFermer: () => void;
}

/** What a supplier is owed, and until when. */
export function FenetreFactureFournisseur({
  fournisseur,
  montant = 0,
  numero = "",
  receptionId,
  onFermer,
}: Proprietes) {
  const reception = useStore(donneesLocales, ({ mouvements }) =>
    indexerParId(mouvements).get(receptionId ?? ""),
  );
  const formulaire = useFormulaire<Facture>({
    depart: () => {
      const date = jourLocal(maintenantServeur());
      const echeance = echeanceDe(fournisseur, date);
      return { fournisseur, numero, montant: Math.round(montant), date, echeance };
    },
    verifier: (facture) => ({
      fournisseur: !facture.fournisseur.trim() && traduire("Indiquez le fournisseur."),
      montant: !facture.montant && traduire("Indiquez le montant."),
      date: !facture.date && traduire("Indiquez la date de la facture."),
      echeance:
        facture.echeance !== "" &&
        facture.echeance < facture.date &&
        traduire("L’échéance vient avant la facture."),
    }),
    enregistrer: async (saisie, cle) => {
      const { echeance, date } = saisie;
      const facture = await enregistrerFactureFournisseur(
        {
          fournisseur: saisie.fournisseur.trim(),
          date,
          montant: saisie.montant,
          numero: saisie.numero.trim() || undefined,
          echeance: echeance || undefined,
          receptionId,
        },
        auteurCourant(),
        cle,
      );
      notifier(traduire("Facture enregistrée"), {
        detail: joindre(
          facture.fournisseur,
          formaterMontant(facture.montant),
          echeance && traduire("échéance {date}", { date: dateCourte(echeance) }),
        ),
      });
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      icone={ReceiptText}
      titre={traduire("Facture du fournisseur")}
      description={traduire("Ce qui lui est dû : l’échéance suit le délai de paiement de sa fiche.")}
      onFermer={onFermer}
      pied={
        <PiedFormulaire
          de={formulaire}
          onAnnuler={onFermer}
          retour={receptionId ? traduire("Plus tard") : undefined}
        >
          {traduire("Enregistrer la facture")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col">
        {reception && (
          <Encart className="mb-5">
            {joindre(
              traduire("Réception du {date}", { date: dateCourte(jourLocal(reception.creeLe)) }),
              compterArticles(reception.lignes),
            )}
          </Encart>
        )}
        <SectionFormulaire titre={traduire("Fournisseur et facture")}>
          <ChampDe de={formulaire} nom="fournisseur" libelle={traduire("Fournisseur")}>
            {({ valeur }) => (
              <SaisieFournisseur
                valeur={valeur}
                onChange={(nom) => {
                  const { date } = formulaire.etat.getState().valeurs;
                  formulaire.changer({ fournisseur: nom, echeance: echeanceDe(nom, date) });
                }}
              />
            )}
          </ChampDe>
          <ChampDe de={formulaire} nom="numero" libelle={traduire("Numéro de la facture")}>
            {(champ) => <SaisieTexte {...champ} maxLength={40} placeholder={traduire("Facultatif")} />}
          </ChampDe>
          <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant")}>
            {(champ) => <SaisieSomme {...champ} />}
          </ChampDe>
        </SectionFormulaire>
        <Dates de={formulaire} />
      </CadreFormulaire>
    </Fenetre>
  );
}

function Dates({ de }: { de: Formulaire<Facture> }) {
  const date = useValeurs(de, (facture) => facture.date);
  const delai = useValeurs(de, (facture) =>
    facture.echeance && facture.date ? joursEcoules(facture.date, facture.echeance) : 0,
  );
  return (
    <SectionFormulaire
      titre={traduire("Dates")}
      description={traduire("Sans échéance, la facture est payable comptant.")}
    >
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampDe de={de} nom="date" libelle={traduire("Date de la facture")}>
          {(champ) => <SaisieJour {...champ} max={jourLocal(maintenantServeur())} />}
        </ChampDe>
        <ChampDe de={de} nom="echeance" libelle={traduire("Échéance")}>
          {(champ) => <SaisieJour {...champ} min={date || undefined} />}
        </ChampDe>
      </div>
      <ChoixRapides
        options={[
          { libelle: traduire("Comptant"), valeur: 0 },
          ...[15, 30, 45, 60].map((valeur) => ({ libelle: traduire("{n} j", { n: valeur }), valeur })),
        ]}
        actif={delai}
        onChoisir={(jours) => de.changer({ echeance: jours && date ? decalerJour(date, jours) : "" })}
      />
    </SectionFormulaire>
  );
}
