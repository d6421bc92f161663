/*
 * Renders the day tab of the reports from one summary, worked out from the local lists between
 * `debut` and `fin`. The key figures, the hourly takings, the rankings and the sensitive
 * operations are handed parts of that same summary, so they can't disagree on what the day holds.
 * The sessions card is the exception: it receives the properties of the tab and computes its own
 * rows.
 */
import { sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { texteDecimal, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import { joindre, preciser } from "@/core/settings/textes";
import { resumeJournee } from "@/domain/reports/resumeJournee";
import { resumeAdditionsOuvertes } from "@/domain/till/rapportZ";
import { Encart } from "@/ui/blocks/Encart";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { ChiffresJournee } from "./ChiffresJournee";
import { MeilleuresVentes, VentesParCategorie, VentesParServeur } from "./Classements";
import { EncaissementsParHeure } from "./EncaissementsParHeure";
import { OperationsSensibles } from "./OperationsSensibles";
import { SessionsDuJour } from "./SessionsDuJour";

/** What one business day brought. */
export function OngletJournee(journee: ProprietesOnglet) {
  // `resumeAdditionsOuvertes` gets the lists but no bounds, so it can't tell the open bills of a
  // past day. That is why it is called only while `enCours` holds; otherwise `ouvertes` is
  // undefined.
  const { jour, debut, fin, enCours } = journee;
  const donnees = useListes();
  const resume = resumeJournee(donnees, debut, fin);
  // An empty `produits` drops the category and server cards, while the best sellers card still
  // renders.
  const { retours, promotions, produits } = resume;
  // CSS columns put `gap-4` between columns only, so each card carries its own bottom margin and
  // the negative margin of the container takes the last one back. In the promotions notice,
  // quantities are summed first and rounded once.
  return (
    <>
      <ChiffresJournee resume={resume} ouvertes={enCours ? resumeAdditionsOuvertes(donnees) : undefined} />
      {retours.nombre > 0 && (
        <Encart ton="alerte">
          {traduirePluriel(
            retours.nombre,
            "Retour : {n} avoir de {montant}, déduit du chiffre d’affaires.",
            "Retours : {n} avoirs pour {montant}, déduits du chiffre d’affaires.",
            { montant: montantDansPhrase(retours.montant) },
          )}
        </Encart>
      )}
      {promotions.length > 0 && (
        <Encart>
          {traduirePluriel(
            arrondiQuantite(sommeChamp(promotions, "qte")),
            "Promotions : {n} article vendu pour {ventes}, soit {reduction} de réduction.",
            "Promotions : {n} articles vendus pour {ventes}, soit {reduction} de réduction.",
            {
              ventes: montantDansPhrase(sommeChamp(promotions, "ventes")),
              reduction: montantDansPhrase(sommeChamp(promotions, "reduction")),
            },
          )}{" "}
          {joindre(...promotions.map(({ nom, qte }) => preciser(nom, texteDecimal(arrondiQuantite(qte)))))}
        </Encart>
      )}
      <EncaissementsParHeure jour={jour} debut={debut} resume={resume} />
      <div className="-mb-4 gap-4 *:mb-4 *:break-inside-avoid lg:columns-2">
        <MeilleuresVentes jour={jour} produits={produits} />
        {produits.length > 0 && (
          <>
            <VentesParCategorie categories={resume.categories} />
            <VentesParServeur vendeurs={resume.vendeurs} />
          </>
        )}
        <SessionsDuJour {...journee} />
        <OperationsSensibles operations={resume.operationsSensibles} />
      </div>
    </>
  );
}
