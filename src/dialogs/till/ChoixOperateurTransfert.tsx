/*
 * Lets the user name the wallet that a Mobile Money transfer goes out from; the parent holds the
 * value. The options are the operators of the country, followed by the other wallet derived from
 * the treasury settings when there is one.
 */
import { traduire } from "@/core/i18n/traduire";
import { moyensPaiement } from "@/core/settings/moyensPaiement";
import { operateursMomoPays } from "@/core/settings/operateurs";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { autrePorteMonnaie, type CanalMobile, LIBELLES_CANAUX } from "@/domain/payments/canaux";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";

interface Proprietes {
  valeur: CanalMobile | undefined;
  onChange: (operateur: CanalMobile | undefined) => void;
}

/** Merchant phone that a transfer leaves from. Nothing in a country without these operators. */
export function ChoixOperateurTransfert({ valeur, onChange }: Proprietes) {
  const { pays, tresorerie } = useReglagesCourants();
  const operateurs = operateursMomoPays(pays);
  const autre = autrePorteMonnaie(moyensPaiement(tresorerie));
  // The operators of the country decide alone: without them nothing is shown, even when `autre`
  // exists.
  if (!operateurs.length) return null;
  // Choosing the selected option a second time sends `undefined`, which is how a choice is taken
  // back.
  return (
    <div>
      <p className="intitule">{traduire("Téléphone")}</p>
      <GroupeChoix
        libelle={traduire("Opérateur du transfert")}
        options={[
          ...operateurs.map((id) => ({ id, libelle: LIBELLES_CANAUX[id] })),
          ...(autre ? [autre] : []),
        ]}
        valeur={valeur}
        onChoisir={(id) => onChange(id === valeur ? undefined : id)}
      />
    </div>
  );
}
