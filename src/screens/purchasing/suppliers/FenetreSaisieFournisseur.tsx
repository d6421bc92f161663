/*
 * Shows the panel form that adds a supplier or edits an existing one, the presence of
 * fournisseurId deciding which. useFormulaire holds the values being typed, and the section
 * components receive that same form object and bind their fields to it by name. Saving turns the
 * values into a record, writes it through fichesSaisies, announces it, rereads the local data and
 * only then opens the supplier's sheet.
 */
import { Truck } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  type FournisseurSaisi,
  ficheFournisseur,
  refusFournisseur,
  valeursFournisseur,
} from "@/domain/purchasing/ficheFournisseur";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieEmail, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { fichesSaisies } from "@/writers/catalogue/fichesEcrites";
import { enregistrerFournisseurGestion } from "@/writers/catalogue/gestionCatalogue";
import type { SuiteFenetre } from "../fenetres";

/**
 * Reads the store once through getState, without subscribing, so a later change to the suppliers
 * does not disturb a form already open. An id the store does not hold gives undefined, which
 * valeursFournisseur then receives.
 */
const trouver = (id: string | undefined) =>
  indexerParId(donneesLocales.getState().fournisseurs).get(id ?? "");

/**
 * The presence of fournisseurId switches the starting values, the id used in the check, the
 * wording and the activity switch together.
 */
interface Proprietes extends SuiteFenetre {
  /** Without one: a new supplier. */
  fournisseurId?: string;
}

export function FenetreSaisieFournisseur({ fournisseurId, onFermer, ouvrir }: Proprietes) {
  // The form passes the same cle to the check and to the write, and both hand it to fichesSaisies,
  // which ties the two to the same entry.
  const formulaire = useFormulaire<FournisseurSaisi>({
    depart: () => valeursFournisseur(trouver(fournisseurId)),
    // The supplier list is read again at each check rather than captured on opening, so a supplier
    // loaded in the meantime counts. The last argument is the record's own id: the edited
    // supplier's, or the one fichesSaisies gives for this cle when the supplier is new.
    verifier: (saisi, cle) =>
      refusFournisseur(
        saisi,
        donneesLocales.getState().fournisseurs,
        fournisseurId ?? fichesSaisies(cle).id("fournisseurs"),
      ),
    // The steps depend on their order: the write supplies the name and id used below, and if it
    // rejects, there is neither a notification nor a sheet to open.
    enregistrer: async (saisi, cle, avant) => {
      // Typed and starting values go through the same conversion, so the write can compare two
      // records of the same shape. The _id comes after the spread in order to win over any the
      // conversion might set; it is undefined for a new supplier.
      const decrire = (un: FournisseurSaisi) => ({ ...ficheFournisseur(un), _id: fournisseurId });
      const fiche = await fichesSaisies(cle).ecrire(
        "fournisseurs",
        decrire(saisi),
        enregistrerFournisseurGestion,
        {
          avant: decrire(avant),
        },
      );
      // Uses the name from the written record, not the text as typed.
      notifier(fournisseurId ? traduire("Fournisseur modifié") : traduire("Fournisseur ajouté"), {
        detail: fiche.nom,
      });
      // The sheet that opens next reads the store.
      await relireDonnees();
      // The id must come from the written record, since fournisseurId is undefined after an
      // addition. The sheet renders nothing for an id missing from its lists, which is what would
      // happen if it opened before the reread finished.
      ouvrir({ genre: "fournisseur", fournisseurId: fiche._id });
    },
  });
  // The activity switch appears only when editing. A new supplier keeps whatever actif value
  // valeursFournisseur started the form with.
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="lg"
      icone={Truck}
      titre={fournisseurId ? traduire("Modifier le fournisseur") : traduire("Nouveau fournisseur")}
      description={traduire(
        "Sa fiche sert aux bons de commande, aux factures et aux suggestions de commande.",
      )}
      onFermer={onFermer}
      action={fournisseurId ? traduire("Enregistrer") : traduire("Ajouter le fournisseur")}
      className="flex flex-col"
    >
      <Identite de={formulaire} />
      <Coordonnees de={formulaire} />
      <Conditions de={formulaire} />
      <SectionFormulaire titre={traduire("Paiement et note")}>
        <ChampDe de={formulaire} nom="paiement" libelle={traduire("Comment le payer")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={160}
              placeholder={traduire("Ex. : Mobile Money 6 99 00 00 00, ou virement")}
            />
          )}
        </ChampDe>
        <ChampDe de={formulaire} nom="note" libelle={traduire("Note interne")}>
          {(champ) => (
            <SaisieLongue
              {...champ}
              maxLength={200}
              placeholder={traduire("Jours de passage, conditions, minimum de commande…")}
            />
          )}
        </ChampDe>
        {fournisseurId && <Activite de={formulaire} />}
      </SectionFormulaire>
    </FenetreFormulaire>
  );
}

/**
 * The sections take the whole form rather than single values, so a field added to one of them
 * needs no new prop here.
 */
interface De {
  de: Formulaire<FournisseurSaisi>;
}

/**
 * Holds the name, the field that takes the focus when the form opens, along with the tax number
 * and the contact person.
 */
function Identite({ de }: De) {
  // The name of the tax identifier comes from the establishment's tax settings and is inserted
  // into the field label, so it is not fixed in the text.
  const { identifiant } = useReglagesCourants().fiscalite;
  return (
    <SectionFormulaire titre={traduire("Identité")}>
      <ChampDe de={de} nom="nom" libelle={traduire("Raison sociale")}>
        {(champ) => (
          <SaisieTexte
            {...champ}
            autoFocus
            autoCapitalize="words"
            maxLength={60}
            placeholder={traduire("Ex. : Grossiste du marché, Akwa")}
          />
        )}
      </ChampDe>
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampDe de={de} nom="niu" libelle={traduire("Identifiant fiscal ({identifiant})", { identifiant })}>
          {(champ) => <SaisieTexte {...champ} maxLength={30} placeholder={traduire("Facultatif")} />}
        </ChampDe>
        <ChampDe de={de} nom="contact" libelle={traduire("Personne à contacter")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              autoCapitalize="words"
              maxLength={60}
              placeholder={traduire("Ex. : M. Essomba, commercial")}
            />
          )}
        </ChampDe>
      </div>
    </SectionFormulaire>
  );
}

/**
 * Phone and e-mail have their own input components, which take the complete champ object; the
 * delays further down pick only valeur and onChange from it.
 */
const Coordonnees = ({ de }: De) => (
  <SectionFormulaire
    titre={traduire("Coordonnées")}
    description={traduire("Le téléphone reçoit les bons de commande par WhatsApp.")}
  >
    <div className="grid gap-4 sm:grid-cols-2">
      <ChampDe de={de} nom="telephone" libelle={traduire("Téléphone (WhatsApp)")}>
        {(champ) => <SaisieTelephone {...champ} />}
      </ChampDe>
      <ChampDe de={de} nom="email" libelle={traduire("E-mail")}>
        {(champ) => <SaisieEmail {...champ} placeholder={traduire("Facultatif")} />}
      </ChampDe>
    </div>
    <ChampDe de={de} nom="adresse" libelle={traduire("Adresse")}>
      {(champ) => (
        <SaisieTexte {...champ} maxLength={120} placeholder={traduire("Quartier, ville, repère")} />
      )}
    </ChampDe>
  </SectionFormulaire>
);

/**
 * Turns day counts into quick choices: [15, 30] gives "15 j" with value 15 and "30 j" with value
 * 30. Callers add zero themselves because it has its own wording in each field.
 */
const enJours = (jours: readonly number[]) =>
  jours.map((valeur) => ({ libelle: traduire("{n} j", { n: valeur }), valeur }));

/**
 * Both delays are whole days but have different ceilings, 99 for delivery and 999 for payment.
 * Zero is a real choice in each: same-day delivery for one, cash payment for the other.
 */
const Conditions = ({ de }: De) => (
  <SectionFormulaire
    titre={traduire("Conditions")}
    description={traduire(
      "Le délai de livraison entre dans les suggestions de commande ; le délai de paiement fixe l’échéance des factures.",
    )}
  >
    <ChampDe de={de} nom="delai" libelle={traduire("Délai de livraison")}>
      {({ valeur, onChange }) => (
        <SaisieDelai
          valeur={valeur}
          onChange={onChange}
          max={99}
          options={[{ libelle: traduire("Jour même"), valeur: 0 }, ...enJours([1, 2, 3, 7])]}
        />
      )}
    </ChampDe>
    <ChampDe de={de} nom="delaiPaiement" libelle={traduire("Délai de paiement")}>
      {({ valeur, onChange }) => (
        <SaisieDelai
          valeur={valeur}
          onChange={onChange}
          max={999}
          options={[{ libelle: traduire("Comptant"), valeur: 0 }, ...enJours([15, 30, 45, 60])]}
        />
      )}
    </ChampDe>
  </SectionFormulaire>
);

/**
 * Typing and quick choices go through the same onChange, so the two inputs cannot drift apart.
 * With valeur undefined, the field shows its placeholder 0 and the choices get 0 as the active
 * value; typing 7 makes 7 active, while 5 equals none of the offered values.
 */
interface ProprietesDelai {
  /**
   * Undefined means that the field is empty, which is kept apart from a typed 0 even though the
   * quick choices treat the two alike.
   */
  valeur: number | undefined;
  onChange: (jours: number | undefined) => void;
  /**
   * Upper bound given to the typed field only; the options are not checked against it, so keep
   * them within it.
   */
  max: number;
  options: readonly { libelle: string; valeur: number }[];
}

/** An empty field stands for no delay at all. */
const SaisieDelai = ({ valeur, onChange, max, options }: ProprietesDelai) => (
  <div className="flex flex-wrap items-center gap-2">
    <SaisieDecimale
      valeur={valeur}
      onChange={onChange}
      decimales={0}
      max={max}
      placeholder="0"
      suffixe={traduire("jours")}
      className="w-28"
    />
    <ChoixRapides options={options} actif={valeur ?? 0} onChoisir={onChange} />
  </div>
);

/**
 * Kept as its own component so that its subscription to the form state re-renders the switch alone
 * and not the whole window.
 */
function Activite({ de }: De) {
  // Selects the single value it needs. The switch does not go through ChampDe, so it has to read
  // from the form state and write back with changer itself.
  const actif = useStore(de.etat, ({ valeurs }) => valeurs.actif);
  return (
    <InterrupteurAide
      titre={traduire("Fournisseur actif")}
      aide={traduire("Un fournisseur inactif n'est plus proposé dans les commandes.")}
      actif={actif}
      onChange={(choisi) => de.changer({ actif: choisi })}
    />
  );
}
