import { Car } from "lucide-react";
import { useState } from "react";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formulesLavage } from "@/domain/workshop/tablesAtelier";
import { numeroTravail } from "@/domain/workshop/travailSaisi";
import { normaliserReference, travauxEtat, travauxPresents } from "@/domain/workshop/travaux";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { creerTravail } from "@/writers/workshop/travaux";
import { ChoixTechnicien } from "../ChoixTechnicien";
import type { SuiteAtelier } from "../fenetres";

const memeReference = (a: string, b: string): boolean => normaliserReference(a) === normaliserReference(b);

/** `id`: the car that is being added, which a first try may have stored. */
const presente = (plaque: string, id: string) =>
  travauxPresents(donneesLocales.getState()).some(
    ({ _id, lavage, reference = "" }) => lavage && _id !== id && memeReference(reference, plaque),
  );

/** A car that joins the line: its plate and the wash. */
export function FenetreSaisieLavage({ onFermer }: SuiteAtelier) {
  const formules = formulesLavage(useListes());
  const [id] = useState(() => tirerId("travail"));
  const formulaire = useFormulaire({
    depart: () => ({ plaque: "", formule: formules[0]?._id ?? "", telephone: "", laveur: "" }),
    verifier: ({ plaque }) => ({
      plaque: plaque.trim()
        ? presente(plaque, id) && traduire("Déjà dans la file.")
        : traduire("Indiquez la plaque."),
    }),
    enregistrer: async ({ plaque, formule, telephone, laveur }) => {
      const produit = formules.find(({ _id }) => _id === formule);
      if (!produit) return;
      const nom = plaque.trim().toUpperCase();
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
      await creerTravail(lavage, auteurCourant(), id);
      await relireDonnees();
      notifier(traduire("Ajouté à la file"), { detail: nom });
      onFermer();
    },
  });
  /** A car that comes back is called by the same phone, and mostly takes the same wash. */
  const reprendre = () => {
    const { plaque, formule, telephone } = formulaire.etat.getState().valeurs;
    const dernier = travauxEtat(donneesLocales.getState()).find(
      ({ lavage, reference = "" }) => lavage && reference && memeReference(reference, plaque),
    );
    const habituelle = formules.find(({ _id }) => _id === dernier?.lignes[0]?.produitId)?._id;
    formulaire.changer({
      telephone: telephone || dernier?.client.telephone || "",
      formule: (formule === formules[0]?._id && habituelle) || formule,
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
        {({ valeur, onChange }) => (
          <SaisieTexte
            autoFocus
            valeur={valeur}
            onChange={(texte) => onChange(texte.toUpperCase())}
            onBlur={reprendre}
            maxLength={20}
          />
        )}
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
