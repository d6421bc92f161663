/*
 * Edits the rules of the loyalty programme in a panel: the spend that earns a point, the points
 * needed for a reduction, and what that reduction is worth. The form starts from the rules
 * received, is checked by refusRegles, and is saved with the programme switched on, so one window
 * serves both to launch and to modify. Rendu reads the same form as it is typed, and shows either
 * what the rules give a client or why the reduction is refused.
 */
import { Gift } from "lucide-react";
import { useStore } from "zustand";
import type { ProgrammeFidelite } from "@/core/data/documents/parametres";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase, pourcentUneDecimale } from "@/core/settings/formats";
import { sommesRondes } from "@/core/settings/reglagesEtablissement";
import { refusRegles, tauxRetourFidelite, texteRegleFidelite } from "@/domain/offers/fidelite";
import { Encart } from "@/ui/blocks/Encart";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerFideliteGestion } from "@/writers/settings/gestionReglages";

/**
 * The on/off flag is left out because it is not typed here: saving sets it.
 */
type Saisies = Omit<ProgrammeFidelite, "actif">;

interface Proprietes {
  regles: ProgrammeFidelite;
  onFermer: () => void;
}

/** What a point is worth. Saving launches the programme. */
export function FenetreSaisieFidelite({ regles, onFermer }: Proprietes) {
  // Tells a launch from a change in the button and in the notice. The save handler holds the value
  // from its own render, so the notice still says "launched" after the write has switched the
  // programme on.
  const { actif } = regles;
  const formulaire = useFormulaire<Saisies>({
    // Fields are picked one by one to keep actif out of the form values. The save spreads those
    // values after actif: true, so a stray flag would override it.
    depart: () => ({ palier: regles.palier, seuil: regles.seuil, valeur: regles.valeur }),
    suivi: regles,
    verifier: (saisies) => refusRegles(saisies, montantDansPhrase),
    enregistrer: async (saisies) => {
      // Awaited before the notice and the closing: if the write fails, neither happens and the
      // entries stay on screen.
      await enregistrerFideliteGestion(() => ({ actif: true, ...saisies }), auteurCourant());
      notifier(actif ? traduire("Programme de fidélité modifié") : traduire("Programme de fidélité lancé"), {
        detail: texteRegleFidelite(saisies, montantDansPhrase),
      });
      onFermer();
    },
  });
  // In the points field, 0 and blank stand for each other: a stored 0 is shown as blank, and
  // clearing the field stores 0, so seuil remains a number.
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      titre={traduire("Programme de fidélité")}
      description={traduire(
        "Les points se gagnent sur le montant payé, quand le client est rattaché à la vente.",
      )}
      icone={Gift}
      onFermer={onFermer}
      action={actif ? undefined : traduire("Lancer le programme")}
    >
      <ChampDe de={formulaire} nom="palier" libelle={traduire("Un point pour chaque tranche de")}>
        {(champ) => (
          <>
            <SaisieSomme {...champ} />
            <ChoixRapides
              options={sommesRondes(100, 500, 1_000, 5_000).map((valeur) => ({
                libelle: formaterMontant(valeur),
                valeur,
              }))}
              actif={champ.valeur}
              onChoisir={champ.onChange}
              className="mt-2"
            />
          </>
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="seuil" libelle={traduire("Points pour une réduction")}>
        {({ valeur, onChange }) => (
          <SaisieDecimale
            valeur={valeur || undefined}
            onChange={(seuil = 0) => onChange(seuil)}
            decimales={0}
          />
        )}
      </ChampDe>
      <ChampDe de={formulaire} nom="valeur" libelle={traduire("Montant de la réduction")}>
        {(champ) => <SaisieSomme {...champ} />}
      </ChampDe>
      <Rendu de={formulaire} />
      <p className="text-xs leading-4.5 text-encre-3">
        {traduire(
          "Modifier les règles ne change pas les points déjà gagnés. Suspendre le programme garde les points des clients.",
        )}
      </p>
    </FenetreFormulaire>
  );
}

/** What the rules come to for a client, while they are typed. */
function Rendu({ de }: { de: Formulaire<Saisies> }) {
  const { palier, seuil, valeur } = useValeurs(de, (saisies) => saisies);
  // Once the form itself holds an error on valeur, this block gives way, so the refusal is not
  // shown twice.
  const dejaDit = useStore(de.etat, ({ erreurs }) => !!erreurs.valeur);
  // Written as a negated test, so a missing value hides the block just as zero does.
  if (!(palier > 0 && seuil > 0 && valeur > 0) || dejaDit) return null;
  // Runs the form's own check ahead of saving, with the same formatter, and keeps only the refusal
  // about valeur.
  const refus = refusRegles({ palier, seuil, valeur }, montantDansPhrase).valeur;
  if (refus) return <Encart ton="danger">{refus}</Encart>;
  // The spend is the tranche times the points: with palier 500, seuil 10 and valeur 250, a client
  // spends 5 000, earns 10 points and gets 250 off.
  return (
    <Encart>
      {traduire(
        "Un client qui dépense {depense} gagne {seuil} points, soit {valeur} de réduction : {taux} de ses achats lui sont rendus.",
        {
          depense: montantDansPhrase(palier * seuil),
          seuil,
          valeur: montantDansPhrase(valeur),
          taux: pourcentUneDecimale(tauxRetourFidelite({ palier, seuil, valeur })),
        },
      )}
    </Encart>
  );
}
