/*
 * Records a supplier's invoice, or attaches a delivery to an invoice that was already entered.
 * Opened for a given delivery, it can do either; opened without one, it lets the user pick which
 * of the supplier's deliveries is billed. The comprise value of the form decides the path: empty
 * means a new invoice with its own fields, while an id hides those fields and turns the save into
 * an attachment. A change of supplier also recomputes the due date and, under some conditions, the
 * delivery billed.
 */
import { ReceiptText } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { FactureFournisseur } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { jourCourant, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules } from "@/core/settings/jours";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { lignesLivrees, referenceLivraison } from "@/domain/purchasing/receptions";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerFactureFournisseur, rattacherReception } from "@/writers/purchasing/comptesFournisseurs";
import {
  changerLivraison,
  echeanceDe,
  type FactureSaisie,
  facturer,
  facturesRecentes,
  livraisonsDe,
  refusFacture,
  reservesFacture,
} from "./factureSaisie";
import { SaisieFournisseur } from "./SaisieFournisseur";

interface Proprietes {
  fournisseur: string;
  /** The delivery that it bills; without one, whichever of the supplier waits for its invoice. */
  receptionId?: string;
  onFermer: () => void;
}

/** What a supplier is owed, and until when. */
export function FenetreFactureFournisseur({ fournisseur, receptionId, onFermer }: Proprietes) {
  // Selects the one movement rather than the index built around it, because zustand compares the
  // selected value to decide whether to redraw. When the delivery is not found, the reminder at
  // the top is left out.
  const reception = useStore(donneesLocales, ({ mouvements }) =>
    indexerParId(mouvements).get(receptionId ?? ""),
  );
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  const formulaire = useFormulaire<FactureSaisie>({
    depart: () => {
      const date = jourCourant();
      // A delivery given by the caller wins; otherwise the first one listed for the supplier is
      // taken. With no delivery at all, facturer receives undefined.
      const facturee = facturer(receptionId ?? livraisonsDe(fournisseur)[0]?.mouvement._id);
      // The due date is derived from the supplier and today's date. The values drawn from the
      // delivery are spread last, so they win over a default of the same name.
      return { fournisseur, date, echeance: echeanceDe(fournisseur, date), comprise: "", ...facturee };
    },
    verifier: refusFacture,
    avertir: reservesFacture,
    enregistrer: async (saisie, cle) => {
      const { echeance, date } = saisie;
      // Looked up in the current data at the time of saving, since the choices on screen were read
      // when their field was mounted.
      const commune = indexerParId(donneesLocales.getState().facturesFournisseurs).get(saisie.comprise);
      // Attaching needs both a delivery and an existing invoice. This branch returns before the
      // creation below, so the delivery joins the invoice without a second debt being recorded.
      if (receptionId && commune) {
        await rattacherReception(receptionId, commune, auteurCourant());
        notifier(traduire("Livraison rattachée à sa facture"), { detail: libelleFacture(commune) });
        onFermer();
        return;
      }
      // Optional texts left blank are passed as undefined rather than as empty strings. The form's
      // key goes along with the write.
      const facture = await enregistrerFactureFournisseur(
        {
          fournisseur: saisie.fournisseur.trim(),
          date,
          montant: saisie.montant,
          numero: saisie.numero.trim() || undefined,
          echeance: echeance || undefined,
          receptionId: saisie.receptionId || undefined,
        },
        auteurCourant(),
        cle,
      );
      // Supplier and amount are taken from the invoice that the writer returned, not from the
      // form.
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
  // Drives both the label of the save button and the presence of the invoice fields, so the two
  // agree on what saving will do.
  const comprise = useValeurs(formulaire, (saisie) => saisie.comprise);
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
          {comprise ? traduire("Rattacher la livraison") : traduire("Enregistrer la facture")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col">
        {reception && (
          <Encart className="mb-5">
            {joindre(
              traduire("Réception du {date}", { date: dateCourte(jourLocal(reception.creeLe)) }),
              compterArticles(lignesLivrees(reception.lignes, articles)),
            )}
          </Encart>
        )}
        {receptionId && <FactureCommune de={formulaire} fournisseur={fournisseur} />}
        {!comprise && (
          <>
            <SectionFormulaire titre={traduire("Fournisseur et facture")}>
              <ChampDe de={formulaire} nom="fournisseur" libelle={traduire("Fournisseur")}>
                {({ valeur }) => (
                  <SaisieFournisseur
                    valeur={valeur}
                    onChange={(nom) => {
                      // Read from the form at the moment of the change, so the test below judges
                      // the current values and not those of the last render.
                      const saisie = formulaire.etat.getState().valeurs;
                      // The delivery follows the new supplier only if the window was not opened
                      // for a given delivery, and if one is already selected or no amount is
                      // entered. With 5000 typed by hand and no delivery selected, changing the
                      // supplier keeps the 5000; with a delivery selected, the first one of the
                      // new supplier takes its place, or none.
                      const suivre = !receptionId && (saisie.receptionId || !saisie.montant);
                      // Supplier, due date and delivery change in a single update, so no
                      // intermediate state pairs a new supplier with the delivery of the former
                      // one. When suivre is false, the last spread adds nothing.
                      formulaire.changer({
                        fournisseur: nom,
                        echeance: echeanceDe(nom, saisie.date),
                        ...(suivre && changerLivraison(saisie, livraisonsDe(nom)[0]?.mouvement._id)),
                      });
                    }}
                  />
                )}
              </ChampDe>
              {!receptionId && <LivraisonFacturee de={formulaire} />}
              <ChampDe de={formulaire} nom="numero" libelle={traduire("Numéro de la facture")}>
                {(champ) => <SaisieTexte {...champ} maxLength={40} placeholder={traduire("Facultatif")} />}
              </ChampDe>
              <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant")}>
                {(champ) => <SaisieSomme {...champ} />}
              </ChampDe>
            </SectionFormulaire>
            <Dates de={formulaire} />
          </>
        )}
      </CadreFormulaire>
    </Fenetre>
  );
}

/** What others have entered is for those who may know what things cost. */
const libelleFacture = ({ numero, date, montant }: FactureFournisseur): string => {
  // The session is read from its store and not through a hook, because this label is also built
  // while saving, outside of rendering.
  const { utilisateur } = sessionUtilisateur.getState();
  return joindre(numero, dateCourte(date), voitCouts(utilisateur?.role) && formaterMontant(montant));
};

/** Suppliers may bill several deliveries on one paper, which is owed once. */
function FactureCommune({ de, fournisseur }: { de: Formulaire<FactureSaisie>; fournisseur: string }) {
  // Kept from the first render, so the choices do not move under the user while the window is
  // open.
  const [factures] = useState(() => facturesRecentes(fournisseur));
  // With no recent invoice there is nothing to attach to: comprise keeps its empty starting value
  // and saving creates a new invoice.
  if (!factures.length) return null;
  return (
    <ChampDe de={de} nom="comprise" libelle={traduire("Facture de cette livraison")} className="mb-5">
      {(champ) => (
        <SaisieListe {...champ}>
          <option value="">{traduire("Une nouvelle facture")}</option>
          {factures.map((facture) => (
            <option key={facture._id} value={facture._id}>
              {traduire("Déjà saisie : {facture}", { facture: libelleFacture(facture) })}
            </option>
          ))}
        </SaisieListe>
      )}
    </ChampDe>
  );
}

/** Once billed here, a delivery no longer waits for its invoice. */
function LivraisonFacturee({ de }: { de: Formulaire<FactureSaisie> }) {
  const couts = voitCouts(useRole());
  // Listed anew for the supplier currently in the form. Picking one goes through changerLivraison
  // with the form's current values, so that whatever depends on the delivery changes along with
  // it.
  const livraisons = livraisonsDe(useValeurs(de, ({ fournisseur }) => fournisseur));
  // The field disappears for a supplier without such deliveries, and the invoice can still be
  // entered by hand.
  if (!livraisons.length) return null;
  return (
    <ChampDe de={de} nom="receptionId" libelle={traduire("Livraison facturée")}>
      {({ valeur }) => (
        <SaisieListe
          valeur={valeur}
          onChange={(id) => de.changer(changerLivraison(de.etat.getState().valeurs, id))}
        >
          <option value="">{traduire("Aucune")}</option>
          {livraisons.map((livraison) => (
            <option key={livraison.mouvement._id} value={livraison.mouvement._id}>
              {joindre(
                dateCourte(jourLocal(livraison.mouvement.creeLe)),
                couts && formaterMontant(livraison.valeur),
                referenceLivraison(livraison),
              )}
            </option>
          ))}
        </SaisieListe>
      )}
    </ChampDe>
  );
}

/**
 * The shortcuts hold no value of their own: a press writes the due date, and the highlighted one
 * is worked out again from the two dates.
 */
function Dates({ de }: { de: Formulaire<FactureSaisie> }) {
  // Also the earliest day that the due date field accepts; without an invoice date that field has
  // no lower bound.
  const date = useValeurs(de, (facture) => facture.date);
  // Days between the two dates, matched against the shortcuts: 30 days apart highlights the one
  // for 30, and 20 days highlights none. A missing date counts as 0, the value of cash payment. In
  // the other direction, choosing 0, or any delay while the invoice date is blank, clears the due
  // date.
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
          {(champ) => <SaisieJour {...champ} max={jourCourant()} />}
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
