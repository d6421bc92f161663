/*
 * Lays out the establishment's settings page as five indexed sections and runs the main form
 * behind it. Cards that receive `de={fiche}` edit that shared form and are saved by the bar at the
 * bottom, while those rendered without it stay outside it. Saving first awaits the currency
 * confirmation, then writes the difference, then notifies. On arrival the page scrolls to the
 * element named by `demarrer`.
 */
import { type ReactNode, useEffect } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { notesOuvertes } from "@/domain/bookings/notesOuvertes";
import { BarreFormulaire, CorpsIndexe } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { enregistrerEtablissementGestion } from "@/writers/settings/gestionReglages";
import type { ProprietesRubrique } from "../rubriquesGestion";
import { CarteActivite } from "./CarteActivite";
import { CarteDevise } from "./CarteDevise";
import { CarteDocuments } from "./CarteDocuments";
import { CarteEnLigne } from "./CarteEnLigne";
import { CarteIdentite, CartePays } from "./CarteIdentite";
import { CarteHistorique, CarteJournee, CarteRapports } from "./CartesJournee";
import { CarteTicket } from "./CarteTicket";
import { CarteTvaMentions } from "./CarteTvaMentions";
import { changementFiche, modulesRetenus, prixRelu, valeursFiche, verifierFiche } from "./formulaireFiche";
import { MoyensPaiement } from "./MoyensPaiement";
import { ReglagesTresorerie } from "./ReglagesTresorerie";
import { useQuestionDevise } from "./useQuestionDevise";

/**
 * The single source for section ids and titles: the page index and `SectionFiche` both read it.
 * `as const` keeps the ids as literal types, so a section rendered with an id that is not listed
 * here fails to compile.
 */
const SECTIONS_FICHE = [
  { id: "fiche-activite", libelle: traduire("Activité et identité") },
  { id: "fiche-encaissement", libelle: traduire("Encaissement") },
  { id: "fiche-documents", libelle: traduire("Tickets et documents") },
  { id: "fiche-journee", libelle: traduire("Journée et rapports") },
  { id: "fiche-carte", libelle: traduire("Carte en ligne") },
] as const;

/**
 * Where the owner sets up the establishment. What describes it is one form; the other cards save themselves. `demarrer`
 * names the section, the card or the field to show first.
 */
export function FicheEtablissement({ demarrer }: Pick<ProprietesRubrique, "demarrer">) {
  const reglages = useReglagesCourants();
  // The two parts work together: `confirmerDevise` is awaited while saving, and `question` has to
  // remain rendered at the end of the page for the hook to have somewhere to show its element.
  const { question, confirmerDevise } = useQuestionDevise();
  const fiche = useFormulaire({
    depart: () => valeursFiche(reglages),
    suivi: reglages,
    // Adds a check that needs more than the form: open notes are read from the local data at the
    // moment of checking. When `modulesRetenus` returns anything, the `modules` field gets a
    // message, otherwise `false`. Its key comes after the spread, so it wins over a `modules`
    // entry from `verifierFiche`.
    verifier: (valeurs) => ({
      ...verifierFiche(valeurs),
      modules:
        modulesRetenus(valeurs, reglages.modules, notesOuvertes(donneesLocales.getState())).length > 0 &&
        traduire("Des notes ne sont pas réglées."),
    }),
    enregistrer: async (valeurs, _, avant) => {
      // Read through `getState` when saving, so the comparison uses the settings and products held
      // at that moment and not those of an earlier render.
      const {
        parametres: [stockes],
        produits,
      } = donneesLocales.getState();
      // Has to come before the write: if this promise rejects, nothing is saved and no success
      // message appears.
      await confirmerDevise(prixRelu(valeurs, reglages.monnaie, produits));
      // Passes on the change between the earlier and the entered values, worked out with the
      // stored settings at hand, and not the raw form values.
      await enregistrerEtablissementGestion(changementFiche(avant, valeurs, stockes), auteurCourant());
      notifier(traduire("Fiche enregistrée"), {
        detail: traduire("Les postes de l’établissement sont mis à jour."),
      });
    },
  });
  // Effects run after the page is in the DOM, so the ids of sections, cards and fields rendered
  // with it can be found. Depending on `demarrer` alone means that a settings update or a
  // keystroke does not scroll the page or move the focus again.
  useEffect(() => {
    // When no element has the requested id, the lookup gives null and both steps below do nothing.
    const lieu = document.getElementById(demarrer ?? "");
    // An input is centred and then focused, ready for typing; a section or card is aligned with
    // its top edge instead.
    lieu?.scrollIntoView({ block: lieu instanceof HTMLInputElement ? "center" : "start" });
    if (lieu instanceof HTMLInputElement) lieu.focus();
  }, [demarrer]);
  return (
    <CorpsIndexe sections={SECTIONS_FICHE}>
      <CadreFormulaire de={fiche} page className="flex flex-col gap-8">
        <SectionFiche
          id="fiche-activite"
          description={traduire("Le métier de l’établissement, ses fonctions et son nom")}
        >
          <CarteActivite de={fiche} />
          <CarteIdentite de={fiche} />
          <CartePays de={fiche} />
        </SectionFiche>
        <SectionFiche
          id="fiche-encaissement"
          description={traduire("Les moyens de paiement acceptés et les comptes de la trésorerie")}
        >
          <MoyensPaiement />
          <ReglagesTresorerie />
        </SectionFiche>
        <SectionFiche
          id="fiche-documents"
          description={traduire("Ticket de caisse, devis et factures, TVA et mentions légales")}
        >
          <CarteTicket />
          <CarteDocuments />
          <CarteTvaMentions de={fiche} />
        </SectionFiche>
        <SectionFiche
          id="fiche-journee"
          description={traduire(
            "Découpage de la journée, rapports sur WhatsApp, fuseau, devise et historique des postes",
          )}
        >
          <CarteJournee de={fiche} />
          <CarteRapports de={fiche} />
          <CarteDevise de={fiche} />
          <CarteHistorique de={fiche} />
        </SectionFiche>
        <SectionFiche id="fiche-carte" description={traduire("La carte consultable par QR code")}>
          <CarteEnLigne />
        </SectionFiche>
      </CadreFormulaire>
      <BarreFormulaire de={fiche} enregistrer={traduire("Enregistrer la fiche")} />
      {question}
    </CorpsIndexe>
  );
}

interface ProprietesSection {
  /**
   * Derived from `SECTIONS_FICHE`, so the title lookup in `SectionFiche` finds an entry for each
   * id the type allows.
   */
  id: (typeof SECTIONS_FICHE)[number]["id"];
  description: string;
  children: ReactNode;
}

/**
 * The `id` does three jobs: scroll target, key for the title and base of the heading's own id,
 * which `aria-labelledby` uses to name the section for screen readers.
 */
const SectionFiche = ({ id, description, children }: ProprietesSection) => (
  <section id={id} aria-labelledby={`${id}-titre`} className="flex scroll-mt-14 flex-col gap-3">
    <div>
      <h2 id={`${id}-titre`} className="text-lg font-semibold">
        {SECTIONS_FICHE.find((section) => section.id === id)?.libelle}
      </h2>
      <p className="text-petit text-encre-3">{description}</p>
    </div>
    {children}
  </section>
);
