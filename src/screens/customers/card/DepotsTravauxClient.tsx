/*
 * Shows what the workshop did for a client in a chosen month, on screen and as a printed
 * statement. All the client's jobs are gathered first and decide whether the section appears and
 * whether it is laid out as a fleet; the month then selects the groups. Screen, total and print
 * all start from those same groups.
 */
import { useState } from "react";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { moisCourant } from "@/core/settings/dates";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { nomMois } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlReleveFlotte, STYLE_RELEVE_TRAVAUX } from "@/devices/pages/releveTravaux";
import {
  type GroupeReleve,
  releveTravaux,
  totalGroupe,
  travauxClient,
  type VehiculeClient,
  vehiculesClient,
} from "@/domain/workshop/relevesTravaux";
import { normaliserReference, travauxEtat } from "@/domain/workshop/travaux";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { dateChiffree } from "./ReleveTiersPayant";
import { jourAbrege, LigneMois, SectionMois } from "./SectionMois";

/** What the workshop did for a client in a month: by vehicle for a fleet. */
export function DepotsTravauxClient({ clientId, nom }: { clientId: string; nom: string }) {
  const { nom: etablissement, fuseau, secteur } = useReglagesCourants();
  const donnees = useListes();
  // The function itself is passed, so React calls it for the first render only and the chosen
  // month survives later ones.
  const [mois, setMois] = useState(moisCourant);
  const travaux = travauxClient(travauxEtat(donnees), clientId);
  // Tests the jobs of all months, so a client with past work keeps the section, and its month
  // picker, in an empty month. It stands after the hooks, which must run on each render.
  if (!travaux.length) return null;
  // Vehicles are drawn from all the jobs and not from the month's, in the car trade only. Any
  // other trade gets an empty list and therefore the plain list of deposits.
  const vehicules = secteur === "auto" ? vehiculesClient(travaux) : [];
  const flotte = vehicules.length > 0;
  const groupes = releveTravaux(donnees, travaux, { clientId, mois, fuseau, parVehicule: flotte });

  // Prints the month on display from the groups already computed. The title follows the same fleet
  // test as the screen, and heads both the page and the name of the print job.
  const imprimer = () => {
    const titre = flotte ? traduire("Relevé de flotte") : traduire("Relevé mensuel des dépôts");
    const releve = { titre, etablissement, client: nom, periode: nomMois(mois), groupes };
    const corps = htmlReleveFlotte(releve, formaterMontant, dateChiffree);
    imprimerPageHtml(joindre(titre, nom), STYLE_RELEVE_TRAVAUX, corps);
  };
  // The print action is false when the month has no group, so there is no empty statement to
  // print. The total adds up the groups, whichever of the two layouts is shown.
  return (
    <SectionMois
      titre={
        flotte ? (
          <>
            {traduire("Flotte")}
            <Pastille>{traduirePluriel(vehicules.length, "{n} véhicule", "{n} véhicules")}</Pastille>
          </>
        ) : (
          traduire("Dépôts et travaux")
        )
      }
      mois={mois}
      onMois={setMois}
      imprimer={flotte ? traduire("Imprimer le relevé de flotte") : traduire("Imprimer le relevé")}
      onImprimer={groupes.length > 0 && imprimer}
    >
      <ul className="divide-y divide-trait text-petit">
        {flotte ? <Vehicules vehicules={vehicules} groupes={groupes} /> : <Depots groupes={groupes} />}
        <LigneMois
          titre={<b>{traduire("Travaux du mois")}</b>}
          valeur={<Montant valeur={sommeDe(groupes, totalGroupe)} className="font-bold" />}
        />
      </ul>
    </SectionMois>
  );
}

interface ProprietesVehicules {
  vehicules: readonly VehiculeClient[];
  groupes: readonly GroupeReleve[];
}

/**
 * Starts from the vehicles and not from the groups, so one that did not come in this month keeps
 * its row, with a dash for the amount.
 */
function Vehicules({ vehicules, groupes }: ProprietesVehicules) {
  // Both the map keys and the lookup go through the same normalisation, so a plate typed in two
  // ways still finds its group. Two groups with the same normalised plate would leave only the
  // later one in the map.
  const duMois = new Map(groupes.map((groupe) => [normaliserReference(groupe.plaque), groupe]));
  // The mileage is compared with undefined and not tested for truth, so a reading of 0 km is still
  // shown.
  return vehicules.map(({ plaque, objet, passages, km }) => {
    const groupe = duMois.get(normaliserReference(plaque));
    return (
      <LigneMois
        key={plaque}
        titre={plaque}
        detail={joindre(
          objet,
          traduirePluriel(passages, "{n} passage", "{n} passages"),
          km !== undefined && traduire("{n} km", { n: formaterEntier(km) }),
        )}
        valeur={groupe ? <Montant valeur={totalGroupe(groupe)} /> : "—"}
      />
    );
  });
}

/**
 * Outside a fleet the grouping has no use on screen, so the lines of the groups are flattened into
 * one list in their existing order.
 */
function Depots({ groupes }: Pick<ProprietesVehicules, "groupes">) {
  const lignes = groupes.flatMap((groupe) => groupe.lignes);
  if (!lignes.length)
    return <li className="py-2 text-encre-3">{traduire("Aucun dépôt retiré ce mois-ci.")}</li>;
  // The deposit number is the row key and has to be unique within the month. The badge appears as
  // soon as part of the amount went on the client's account, while the value shown remains the
  // full amount.
  return lignes.map(({ date, numero, travail, montant, surCompte }) => (
    <LigneMois
      key={numero}
      titre={joindre(jourAbrege(date), numero)}
      detail={
        <>
          {travail} {surCompte > 0 && <Pastille ton="alerte">{traduire("sur le compte")}</Pastille>}
        </>
      }
      valeur={<Montant valeur={montant} />}
    />
  ));
}
