/*
 * Lays out the client part of the quote form in two columns, with the fields bound to the form
 * object passed in, so no value is kept here. Picking a known client has its own field, which
 * alone receives onSuite.
 */
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { ChampClientConnu } from "@/dialogs/documents/ChampClientConnu";
import type { DevisSaisi } from "@/domain/documents/devisSaisi";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";

interface Proprietes {
  de: Formulaire<DevisSaisi>;
  /** The client is named: the articles come next. */
  onSuite: () => void;
}

/** Who the quote is for. */
export function ChampsClientDevis({ de, onSuite }: Proprietes) {
  // The label of the "niu" field takes its wording from these settings. That field handles its
  // value by hand instead of spreading champ, so that letters are put in capitals before they
  // reach the form: typing "m01a" stores "M01A".
  const { fiscalite } = useReglagesCourants();
  return (
    <div className="grid grid-cols-2 gap-4">
      <ChampClientConnu de={de} onSuite={onSuite} className="col-span-2" />
      <ChampDe de={de} nom="telephone" libelle={traduire("Téléphone")}>
        {(champ) => <SaisieTelephone {...champ} />}
      </ChampDe>
      <ChampDe de={de} nom="objet" libelle={traduire("Objet ou chantier")}>
        {(champ) => <SaisieTexte {...champ} maxLength={80} placeholder={traduire("Ex. : Villa à Odza")} />}
      </ChampDe>
      <ChampDe de={de} nom="entreprise" libelle={traduire("Entreprise")}>
        {(champ) => <SaisieTexte {...champ} maxLength={80} />}
      </ChampDe>
      <ChampDe
        de={de}
        nom="niu"
        libelle={traduire("{identifiant} du client", { identifiant: fiscalite.identifiant })}
      >
        {({ valeur, onChange }) => (
          <SaisieTexte valeur={valeur} onChange={(niu) => onChange(niu.toUpperCase())} maxLength={20} />
        )}
      </ChampDe>
      <ChampDe de={de} nom="adresse" libelle={traduire("Adresse")} className="col-span-2">
        {(champ) => <SaisieTexte {...champ} maxLength={120} />}
      </ChampDe>
    </div>
  );
}
