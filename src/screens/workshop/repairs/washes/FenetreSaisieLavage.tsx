/*
 * Adds a car to the wash queue from its plate, a wash formula, and optionally a phone and a
 * washer. While the plate is typed, earlier washes under the same plate propose the phone and the
 * formula. On saving, the form refuses an empty plate or one already in the queue, then creates
 * the job, reloads the data, notifies and closes.
 */
import { Car } from "lucide-react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formulesLavage } from "@/domain/workshop/tablesAtelier";
import { numeroTravail } from "@/domain/workshop/travailSaisi";
import {
  lavagesParReference,
  normaliserReference,
  travauxEtat,
  travauxPresents,
} from "@/domain/workshop/travaux";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { creerTravail } from "@/writers/workshop/travaux";
import { ChoixTechnicien } from "../ChoixTechnicien";
import type { SuiteAtelier } from "../fenetres";

/** `id`: the car that is being added, which a first try may have stored. */
const presente = (plaque: string, id: string) =>
  travauxPresents(donneesLocales.getState()).some(
    ({ _id, lavage, reference = "" }) =>
      lavage && _id !== id && normaliserReference(reference) === normaliserReference(plaque),
  );

/** A car that joins the line: its plate and the wash. */
export function FenetreSaisieLavage({ onFermer }: SuiteAtelier) {
  const formules = formulesLavage(useListes());
  const formulaire = useFormulaire({
    // The first formula is chosen from the start; with no formulas the field is an empty string.
    depart: () => ({ plaque: "", formule: formules[0]?._id ?? "", telephone: "", laveur: "" }),
    // `cle` names the same record here and in `enregistrer`. Leaving that id out of the duplicate
    // search lets a retry pass when the first try did store the car but failed afterwards.
    verifier: ({ plaque }, cle) => ({
      plaque: plaque.trim()
        ? presente(plaque, `travail:${cle}`) && traduire("Déjà dans la file.")
        : traduire("Indiquez la plaque."),
    }),
    enregistrer: async ({ plaque, formule, telephone, laveur }, cle) => {
      const produit = formules.find(({ _id }) => _id === formule);
      if (!produit) return;
      // Trimmed and in capitals, the plate serves as both client name and reference: the queue's
      // cards show the first, the duplicate check and the search for past washes use the second.
      const nom = plaque.trim().toUpperCase();
      // Name and price are copied from the formula into the line, next to its product id. An empty
      // phone is left out of the client altogether, and an empty washer becomes undefined, so the
      // job waits without one.
      const lavage = {
        numero: numeroTravail(travauxEtat(donneesLocales.getState()), true),
        lavage: true as const,
        client: { nom, ...(telephone && { telephone }) },
        reference: nom,
        objet: traduire("Véhicule"),
        probleme: produit.nom,
        technicienId: laveur || undefined,
        lignes: [{ produitId: produit._id, nom: produit.nom, prix: produit.prix, qte: 1 }],
      };
      await creerTravail(lavage, auteurCourant(), `travail:${cle}`);
      await relireDonnees();
      notifier(traduire("Ajouté à la file"), { detail: nom });
      onFermer();
    },
  });
  /** A car that comes back is called by the same phone, and mostly takes the same wash. */
  const habitudes = (plaque: string) => {
    // Plates are compared in normalised form, and an unknown plate gives an empty list, hence no
    // `dernier`.
    const [dernier] = lavagesParReference(donneesLocales.getState()).get(normaliserReference(plaque)) ?? [];
    // Falls back to the first formula when the plate has no past wash, or when the formula of that
    // wash is no longer offered.
    const formule = formules.find(({ _id }) => _id === dernier?.lignes[0]?.produitId) ?? formules[0];
    return { telephone: dernier?.client.telephone ?? "", formule: formule?._id ?? "" };
  };
  /** At once, so that nobody adds another wash than the one that they see; what was chosen by hand stays. */
  const changerPlaque = (texte: string) => {
    const { plaque: avant, telephone, formule } = formulaire.etat.getState().valeurs;
    const plaque = texte.toUpperCase();
    // What the old plate proposed tells a proposed value from a chosen one. If a known plate
    // filled in the phone and one more letter makes it unknown, the phone still equals the old
    // proposal and is emptied again. A phone typed by hand differs from it and stays. The formula
    // follows the same rule, so a hand choice equal to the proposal counts as proposed.
    const [proposees, habituelles] = [habitudes(avant), habitudes(plaque)];
    formulaire.changer({
      plaque,
      telephone: telephone === proposees.telephone ? habituelles.telephone : telephone,
      formule: formule === proposees.formule ? habituelles.formule : formule,
    });
  };
  return (
    <FenetreFormulaire
      de={formulaire}
      titre={traduire("Ajouter à la file")}
      icone={Car}
      action={traduire("Ajouter")}
      onFermer={onFermer}
    >
      <ChampDe de={formulaire} nom="plaque" libelle={traduire("Immatriculation")}>
        {({ valeur }) => <SaisieTexte autoFocus valeur={valeur} onChange={changerPlaque} maxLength={20} />}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="formule" libelle={traduire("Formule¦lavage")}>
        {({ valeur, onChange }) => (
          <GroupeChoix
            libelle={traduire("Formule¦lavage")}
            valeur={valeur}
            onChoisir={onChange}
            options={formules.map(({ _id, nom, prix }) => ({
              id: _id,
              libelle: nom,
              detail: formaterMontant(prix),
            }))}
          />
        )}
      </ChampDe>
      <div className="deux-champs">
        <ChampDe de={formulaire} nom="telephone" libelle={traduire("Téléphone (facultatif)")}>
          {(champ) => <SaisieTelephone {...champ} />}
        </ChampDe>
        <ChampDe de={formulaire} nom="laveur" libelle={traduire("Laveur (facultatif)")}>
          {(champ) => <ChoixTechnicien {...champ} />}
        </ChampDe>
      </div>
    </FenetreFormulaire>
  );
}
