/*
 * Edits the tourist tax: an amount per night and whether it counts per person. Both values live in
 * one form that starts from the current settings and is saved as a whole through
 * enregistrerTaxeSejourGestion. The right regleEtablissement enables the two inputs; without it
 * they are disabled and a line says who may change them.
 */
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { BarreFormulaire } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { enregistrerTaxeSejourGestion } from "@/writers/settings/gestionReglages";
import { usePouvoirs } from "../team/useEquipe";

export function CarteTaxeSejour() {
  const reglages = useReglagesCourants();
  const { regleEtablissement } = usePouvoirs();
  const formulaire = useFormulaire({
    // Settings without a tax open as 0 and not per person. With ??, a stored 0 or false is kept as
    // it is.
    depart: () => ({
      montant: reglages.taxeSejour?.montant ?? 0,
      parPersonne: reglages.taxeSejour?.parPersonne ?? false,
    }),
    suivi: reglages,
    // The amount and the per-person choice go to the writer together, so changing one sends the
    // other again as the form holds it. The notice comes after the awaited write and is skipped if
    // that fails.
    enregistrer: async (taxe) => {
      await enregistrerTaxeSejourGestion(taxe, auteurCourant());
      notifier(traduire("Taxe de séjour enregistrée"));
    },
  });
  // Read separately because the switch sits outside ChampDe, which feeds the amount field its
  // value.
  const parPersonne = useValeurs(formulaire, (taxe) => taxe.parPersonne);
  return (
    <CadreFormulaire de={formulaire} className="carte">
      <EnteteCarte
        titre={traduire("Taxe de séjour")}
        sousTitre={traduire(
          "Ajoutée à la note de chaque séjour, par nuit ; les passages n’en paient pas. Vide : pas de taxe.",
        )}
      />
      <div className="flex flex-col gap-4 p-4">
        <div className="grid items-center gap-4 sm:grid-cols-2">
          <ChampDe de={formulaire} nom="montant" libelle={traduire("Montant par nuit")}>
            {(champ) => <SaisieSomme {...champ} disabled={!regleEtablissement} />}
          </ChampDe>
          <InterrupteurAide
            titre={traduire("Par personne")}
            actif={parPersonne}
            onChange={(choix) => formulaire.changer({ parPersonne: choix })}
            disabled={!regleEtablissement}
          />
        </div>
        {!regleEtablissement && (
          <p className="text-petit text-encre-3">
            {traduire("Seul le propriétaire modifie la taxe de séjour.")}
          </p>
        )}
      </div>
      <BarreFormulaire de={formulaire} carte />
    </CadreFormulaire>
  );
}
