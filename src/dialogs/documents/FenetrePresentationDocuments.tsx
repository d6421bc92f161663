/*
 * Edits the look and wording of the establishment's A4 papers, with a sample quote or invoice
 * redrawn beside the form. One form object is handed to the sections and to the preview: the
 * sections write to it, and the preview reads all its values and lays them over the current
 * settings. Saving splits the values again, because the presentation and the tax details are
 * stored by two separate writers. The window closes only once the needed writes have succeeded, or
 * when the user leaves it.
 */
import { FileText, ImageIcon, PenLine, Stamp } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useUtilisateur } from "@/core/access/session";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { exempleTelephone } from "@/core/settings/numerosTelephone";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { rendreDocumentHtml } from "@/devices/pages/rendreDocumentHtml";
import { STYLE_DOCUMENT_A4 } from "@/devices/pages/styleDocumentA4";
import { reporter } from "@/domain/catalogue/gestion/reporter";
import type { ChangementReglages } from "@/domain/settings/gestionReglages";
import { ApercuPage } from "@/ui/blocks/ApercuPage";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { type Onglet, Onglets } from "@/ui/blocks/Onglets";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieEmail, SaisieTexte } from "@/ui/forms/Saisie";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import {
  enregistrerDocumentsGestion,
  enregistrerEtablissementGestion,
} from "@/writers/settings/gestionReglages";
import { ChampImageDocument } from "./ChampImageDocument";
import {
  devisExemple,
  factureExemple,
  mentionsChangees,
  mentionsSaisies,
  presentationSaisie,
  type ValeursPresentation,
  valeursPresentation,
  verifierPresentation,
} from "./formulairePresentation";
import { SectionCouleur, SectionMiseEnPage } from "./SectionsHabillage";

/**
 * Sections and preview receive the form itself rather than values, so each reads what it needs
 * from it and sends changes back to it.
 */
interface Proprietes {
  de: Formulaire<ValeursPresentation>;
}

/** How the establishment's A4 papers look, and what they say of it. */
export function FenetrePresentationDocuments({ onFermer }: { onFermer: () => void }) {
  const reglages = useReglagesCourants();
  // Ties the three stages of the form together: starting values from the settings, the check of
  // what was typed, and the save.
  const formulaire = useFormulaire({
    depart: () => valeursPresentation(reglages),
    verifier: verifierPresentation,
    // The values from before the edit are needed as well as the new ones, since both writes are
    // worked out from the pair.
    enregistrer: async (valeurs, _, avant) => {
      // Builds a function from the presentation before and after the edit. It is applied to the
      // settings that the writer supplies at the time of writing, not to the copy this window was
      // opened with.
      const changer = reporter<object>(presentationSaisie(avant), presentationSaisie(valeurs));
      await enregistrerDocumentsGestion((actuels) => ({ ...changer(actuels) }), auteurCourant());
      // The tax details live outside the document settings, so they take a second write. It is
      // skipped when the comparison gives nothing, as when only the colour was edited.
      const fiscalite = mentionsChangees(avant, valeurs);
      if (fiscalite)
        await enregistrerEtablissementGestion(
          { fiscalite: fiscalite as ChangementReglages["fiscalite"] },
          auteurCourant(),
        );
      // Reached only after the awaited writes. If either rejects, neither this message nor the
      // closing below happens, and the typed values stay on screen.
      notifier(traduire("Présentation des documents enregistrée"), {
        detail: traduire("Devis, factures et bons de livraison la reprennent aussitôt."),
      });
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="plein"
      icone={FileText}
      titre={traduire("Personnaliser les documents")}
      description={traduire(
        "Logo, couleur et mise en page de vos devis, factures et bons de livraison ; l’aperçu suit chaque changement.",
      )}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <div className="grid grid-cols-[minmax(0,1fr)] gap-6 lg:grid-cols-[minmax(0,5fr)_minmax(0,6fr)]">
        <CadreFormulaire de={formulaire} className="min-w-0">
          <SectionMiseEnPage de={formulaire} />
          <SectionCouleur de={formulaire} />
          <SectionEntete de={formulaire} />
          <SectionReglement de={formulaire} />
          <SectionTextes de={formulaire} />
          <SectionSignature de={formulaire} />
        </CadreFormulaire>
        <Apercu de={formulaire} />
      </div>
    </Fenetre>
  );
}

/**
 * The two sample papers that the preview can show. Each tab's id is typed by this union, so a
 * misspelt one fails to compile.
 */
type PapierDemo = "devis" | "facture";

const PAPIERS: readonly Onglet<PapierDemo>[] = [
  { id: "devis", libelle: traduire("Devis") },
  { id: "facture", libelle: traduire("Facture") },
];

/**
 * Draws a sample paper from the unsaved values. Nothing is stored on the way: the typed values are
 * merged into a copy of the settings, which goes to the sample builder and then to the HTML
 * renderer.
 */
function Apercu({ de }: Proprietes) {
  const reglages = useReglagesCourants();
  // Falls back to an empty name when there is no current user, so the sample quote can still be
  // built.
  const vendeur = useUtilisateur()?.nom ?? "";
  // The identity selector takes all the values, because a change in any section can alter the
  // page. Deferring them keeps typing ahead of the rendering of the page.
  const valeurs = useDeferredValue(useValeurs(de, (saisies) => saisies));
  // The date is taken once, by the state's initialiser. Read on each render, it would differ every
  // time, and the memo below, which depends on it, would never be reused.
  const [creeLe] = useState(() => new Date(maintenantServeur()).toISOString());
  const [papier, setPapier] = useState<PapierDemo>("devis");
  // Renders again only when a listed input changes. During the render where the deferred values
  // are still the old ones, the previous HTML is reused.
  const corps = useMemo(() => {
    // Typed details come last so that they win over the stored ones, while tax settings that the
    // form doesn't hold, such as labels, are kept from the stored copy.
    const fiscalite = { ...reglages.fiscalite, ...mentionsSaisies(valeurs) };
    // Here the document settings are replaced whole by what the form holds, whereas the tax
    // details above were merged field by field.
    const saisis = { ...reglages, documents: presentationSaisie(valeurs), fiscalite };
    return rendreDocumentHtml(
      papier === "devis" ? devisExemple(saisis, creeLe, vendeur) : factureExemple(saisis, creeLe),
    );
  }, [reglages, valeurs, creeLe, papier, vendeur]);
  return (
    <div className="min-w-0 lg:sticky lg:top-0 lg:self-start">
      <Onglets
        libelle={traduire("Aperçu")}
        valeur={papier}
        onChange={setPapier}
        options={PAPIERS}
        className="mb-2"
      />
      <ApercuPage style={STYLE_DOCUMENT_A4} corps={corps} />
    </div>
  );
}

/**
 * What the papers say at the top. The country decides the sample phone number and the help under
 * the tax number, which is called mandatory for "CM" only; the labels of both registration numbers
 * come from the tax settings.
 */
function SectionEntete({ de }: Proprietes) {
  // The image picker takes a plain value and a change handler instead of the field wrapper used
  // below, so the logo is read and written by hand. The change passes just the logo key.
  const logo = useValeurs(de, (valeurs) => valeurs.logo);
  const { pays, fiscalite } = useReglagesCourants();
  return (
    <SectionFormulaire titre={traduire("Logo et en-tête")}>
      <ChampImageDocument
        sorte="logo"
        libelle={traduire("Logo")}
        aide={traduire("PNG ou JPEG, de préférence sur fond transparent. Réduit automatiquement.")}
        icone={ImageIcon}
        valeur={logo}
        onChange={(image) => de.changer({ logo: image })}
      />
      <ChampDe
        de={de}
        nom="slogan"
        libelle={traduire("Accroche")}
        aide={traduire("Sous le nom : votre métier en quelques mots.")}
      >
        {(champ) => (
          <SaisieTexte
            {...champ}
            maxLength={80}
            placeholder={traduire("Ex. : Matériaux de construction et quincaillerie")}
          />
        )}
      </ChampDe>
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampDe de={de} nom="adresse" libelle={traduire("Adresse")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={120}
              placeholder={traduire("Ex. : Avenue de l’Indépendance, centre-ville")}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="telephone" libelle={traduire("Téléphone")}>
          {(champ) => (
            <SaisieTexte {...champ} type="tel" maxLength={30} placeholder={exempleTelephone(pays)} />
          )}
        </ChampDe>
        <ChampDe de={de} nom="email" libelle={traduire("E-mail")}>
          {(champ) => <SaisieEmail {...champ} placeholder="contact@exemple.com" />}
        </ChampDe>
        <ChampDe de={de} nom="siteWeb" libelle={traduire("Site web")}>
          {(champ) => <SaisieTexte {...champ} inputMode="url" maxLength={80} placeholder="www.exemple.com" />}
        </ChampDe>
        <ChampDe
          de={de}
          nom="niu"
          libelle={fiscalite.identifiant}
          aide={
            pays === "CM"
              ? traduire("Obligatoire sur les factures (CGI, art. 150).")
              : traduire("Imprimé sur les devis et factures.")
          }
        >
          {(champ) => <SaisieTexte {...champ} maxLength={20} className="uppercase" />}
        </ChampDe>
        <ChampDe de={de} nom="rccm" libelle={fiscalite.registre}>
          {(champ) => <SaisieTexte {...champ} maxLength={40} className="uppercase" />}
        </ChampDe>
      </div>
    </SectionFormulaire>
  );
}

/**
 * How a customer can pay: bank details for transfers, and a merchant number for each mobile money
 * service.
 */
function SectionReglement({ de }: Proprietes) {
  // Shared by both mobile money fields so that they stay alike. It is spread after the field's own
  // props, so its values would win over any of the same name.
  const marchand = { type: "tel", maxLength: 40, placeholder: traduire("Numéro ou code marchand") };
  return (
    <SectionFormulaire titre={traduire("Règlement")}>
      <ChampDe
        de={de}
        nom="banque"
        libelle={traduire("Banque et RIB")}
        aide={traduire("Pour les virements ; imprimé sur les devis et les factures restant à payer.")}
      >
        {(champ) => <SaisieTexte {...champ} maxLength={160} />}
      </ChampDe>
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampDe de={de} nom="mtn" libelle="MTN Mobile Money">
          {(champ) => <SaisieTexte {...champ} {...marchand} />}
        </ChampDe>
        <ChampDe de={de} nom="orange" libelle="Orange Money">
          {(champ) => <SaisieTexte {...champ} {...marchand} />}
        </ChampDe>
      </div>
    </SectionFormulaire>
  );
}

/**
 * Free wording for the papers. The quote conditions get a long input of up to 800 characters, the
 * closing words a single line of up to 160.
 */
const SectionTextes = ({ de }: Proprietes) => (
  <SectionFormulaire titre={traduire("Textes")}>
    <ChampDe
      de={de}
      nom="conditions"
      libelle={traduire("Conditions des devis")}
      aide={traduire("Acompte, délais, garantie : imprimées sur chaque devis.")}
    >
      {(champ) => (
        <SaisieLongue
          {...champ}
          maxLength={800}
          placeholder={traduire(
            "Ex. : Acompte de 50 % à la commande, solde à la livraison. Livraison sous 72 h.",
          )}
        />
      )}
    </ChampDe>
    <ChampDe
      de={de}
      nom="remerciement"
      libelle={traduire("Mot de remerciement")}
      aide={traduire("En bas de chaque page.")}
    >
      {(champ) => (
        <SaisieTexte {...champ} maxLength={160} placeholder={traduire("Ex. : Merci de votre confiance")} />
      )}
    </ChampDe>
  </SectionFormulaire>
);

/**
 * Two independent images: each handler passes only its own key, so replacing the stamp sends
 * nothing about the signature.
 */
function SectionSignature({ de }: Proprietes) {
  const signature = useValeurs(de, (valeurs) => valeurs.signature);
  const cachet = useValeurs(de, (valeurs) => valeurs.cachet);
  return (
    <SectionFormulaire titre={traduire("Signature et cachet")}>
      <ChampImageDocument
        sorte="signature"
        libelle={traduire("Signature")}
        aide={traduire("Signez sur une feuille blanche et photographiez-la : le fond blanc disparaît.")}
        icone={PenLine}
        valeur={signature}
        onChange={(image) => de.changer({ signature: image })}
      />
      <ChampImageDocument
        sorte="cachet"
        libelle={traduire("Cachet")}
        aide={traduire("Tamponnez une feuille blanche et photographiez-la.")}
        icone={Stamp}
        valeur={cachet}
        onChange={(image) => de.changer({ cachet: image })}
      />
    </SectionFormulaire>
  );
}
