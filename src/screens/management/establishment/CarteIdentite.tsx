/*
 * Draws two cards of the establishment form: its name and town, then its country. Both read the
 * unsaved values held by `de`, so a country picked in the second card at once changes the example
 * town in the first. The second card also compares the choice with the stored settings, and lists
 * tax, payroll and accounting facts from the chosen country's record, for display only.
 */
import { traduire } from "@/core/i18n/traduire";
import { FUSEAUX } from "@/core/settings/choixEtablissement";
import { facteurDevise, PLANS_COMPTABLES, planComptablePays, resoudreDevise } from "@/core/settings/devises";
import { formaterPourcentage } from "@/core/settings/formats";
import { formaterMontantDevise } from "@/core/settings/montants";
import { type Pays, paysParCode, paysTries } from "@/core/settings/pays";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { CadreCarte, LigneInfo } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Champ } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { changerPays, type ProprietesFiche } from "./formulaireFiche";

export function CarteIdentite({ de }: ProprietesFiche) {
  const { fuseau } = useValeurs(de, ({ pays }) => paysParCode(pays));
  // The part of the zone's label before the first comma serves as the example town: "A, B" gives
  // "A". When no zone matches, the empty array leaves `exemple` undefined, and the field has no
  // placeholder rather than a sentence with a gap.
  const [exemple] = FUSEAUX.find(({ id }) => id === fuseau)?.libelle.split(",") ?? [];
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Identité")}
        sousTitre={traduire("Affichée sur les postes et les tickets")}
      />
      <div className="grid gap-4 p-4 sm:grid-cols-2">
        <ChampDe de={de} nom="nom" libelle={traduire("Nom de l'établissement")}>
          {(champ) => <SaisieTexte {...champ} maxLength={80} />}
        </ChampDe>
        <ChampDe de={de} nom="ville" libelle={traduire("Ville")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={60}
              placeholder={exemple && traduire("Ex. : {ville}", { ville: exemple })}
            />
          )}
        </ChampDe>
      </div>
    </CadreCarte>
  );
}

/**
 * A new choice goes through changerPays along with the values the form holds at that moment,
 * because the country brings its own time zone, currency, VAT rate and identifier label. Writing
 * `pays` alone would leave those of the previous country in place.
 */
export function CartePays({ de }: ProprietesFiche) {
  const code = useValeurs(de, ({ pays }) => pays);
  // The stored country decides when the help text shows: it appears while the form differs from it
  // and goes away if that country is picked again.
  const { pays: enregistre } = useReglagesCourants();
  const pays = paysParCode(code);
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Pays")}
        sousTitre={traduire(
          "Identifiant fiscal, TVA, caisse sociale et impôt sur les salaires proposés par défaut",
        )}
      />
      <div className="flex flex-col gap-4 p-4">
        <Champ
          libelle={traduire("Pays de l’établissement")}
          aide={
            code !== enregistre &&
            traduire(
              "Fuseau, devise, taux de TVA et libellé de l’identifiant fiscal sont repris de ce pays : vérifiez-les avant d’enregistrer.",
            )
          }
        >
          <ListeDeroulante
            value={code}
            onChange={({ target }) => de.changer(changerPays(de.etat.getState().valeurs, target.value))}
          >
            {paysTries().map(({ code: id, nom }) => (
              <option key={id} value={id}>
                {nom}
              </option>
            ))}
          </ListeDeroulante>
        </Champ>
        <dl className="divide-y divide-trait">
          {faitsPays(pays).map(([libelle, valeur]) => (
            <LigneInfo key={libelle} libelle={libelle} valeur={valeur} />
          ))}
        </dl>
        {pays.factureCertifiee && (
          <Encart ton="alerte">
            {`${pays.factureCertifiee} ${traduire("Mavek ne délivre pas encore ces factures : renseignez-vous auprès de l’administration fiscale avant d’utiliser la caisse pour vos factures.")}`}
          </Encart>
        )}
        {pays.aVerifier.length > 0 && (
          <Encart>
            {traduire("À vérifier avec votre comptable :")}
            <ul className="list-disc pl-5">
              {pays.aVerifier.map((point) => (
                <li key={point}>{point}</li>
              ))}
            </ul>
          </Encart>
        )}
      </div>
    </CadreCarte>
  );
}

/** What the law of a country sets, in its own currency. */
function faitsPays(pays: Pays): [string, string][] {
  // CartePays uses the first text of each pair as a React key, so two rows can't share a label.
  // Without an employer share the whole row is dropped, while a missing reduced rate or ceiling
  // only changes the wording of its row.
  const { tva, tvaReduite: reduite, caisse, retraite, patronal, impot } = pays;
  const devise = resoudreDevise(pays.devise);
  const taux = formaterPourcentage(tva);
  // The ceiling is stored in whole units and has to be scaled before formatting: with a factor of
  // 100, 3,000 becomes 300,000. A ceiling of zero is formatted too, but the row then says "sans
  // plafond" and ignores this text.
  const montant = formaterMontantDevise(retraite.plafond * facteurDevise(devise), devise);
  return [
    [traduire("Identifiant fiscal"), joindre(pays.identifiant, pays.identifiantLong)],
    [traduire("TVA"), reduite ? traduire("{taux} ; réduite : {reduite}", { taux, reduite }) : taux],
    [
      traduire("Caisse sociale"),
      traduire("{caisse} · {taux} pour le salarié, {plafond}", {
        caisse,
        taux: formaterPourcentage(retraite.taux),
        plafond: retraite.plafond
          ? traduire("plafond de {montant} par mois", { montant })
          : traduire("sans plafond"),
      }),
    ],
    ...(patronal
      ? [
          [traduire("Part de l’employeur"), joindre(caisse, formaterPourcentage(patronal))] as [
            string,
            string,
          ],
        ]
      : []),
    [
      traduire("Impôt sur les salaires"),
      pays.code === "CM" || pays.bareme
        ? traduire("{impot}, calculé au barème", { impot })
        : traduire("{impot}, à paramétrer avec votre comptable", { impot }),
    ],
    [traduire("Plan comptable"), PLANS_COMPTABLES[planComptablePays(pays)]],
  ];
}
