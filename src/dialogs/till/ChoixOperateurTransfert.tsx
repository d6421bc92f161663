import { traduire } from "@/core/i18n/traduire";
import { operateursMomoPays } from "@/core/settings/operateurs";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";

export type OperateurTransfert = "mtn" | "orange";

interface Proprietes {
  valeur: OperateurTransfert | undefined;
  onChange: (operateur: OperateurTransfert | undefined) => void;
}

/** Merchant phone that a transfer leaves from. Nothing in a country without these operators. */
export function ChoixOperateurTransfert({ valeur, onChange }: Proprietes) {
  const operateurs = operateursMomoPays(useReglagesCourants().pays);
  if (!operateurs.length) return null;
  return (
    <div>
      <p className="intitule">{traduire("Téléphone")}</p>
      <GroupeChoix
        libelle={traduire("Opérateur du transfert")}
        options={operateurs.map((id) => ({ id, libelle: LIBELLES_CANAUX[id] }))}
        valeur={valeur}
        onChoisir={(id) => onChange(id === valeur ? undefined : id)}
      />
    </div>
  );
}
