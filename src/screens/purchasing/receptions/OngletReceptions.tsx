/*
 * Draws the deliveries tab: filter tabs, key figures and the table, all fed from a single register
 * of deliveries. The register is split into groups, and those groups supply the tab counts, the
 * figures and the rows, so the numbers agree with the list shown. Choosing a filter changes only
 * the rows; the figures still describe the full register. Roles that may not see costs lose the
 * amounts and the tab and figure for invoices still to enter.
 */
import { PackageCheck, PackageOpen, PackagePlus, ReceiptText, TriangleAlert } from "lucide-react";
import { useMemo, useState } from "react";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { moisDe } from "@/core/settings/jours";
import {
  type ReceptionRapprochee,
  receptionAvecEcarts,
  registreReceptions,
} from "@/domain/purchasing/receptions";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { Onglets } from "@/ui/blocks/Onglets";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { TableauReceptions } from "./TableauReceptions";

/**
 * Adds up the received value of a group and formats it. It does not check the role, so call it
 * only where costs may be shown.
 */
const valeurDe = (receptions: readonly ReceptionRapprochee[]) =>
  formaterMontant(sommeDe(receptions, ({ valeur }) => valeur));

/** What was delivered, beside what was ordered and what was billed. */
export function OngletReceptions({ aujourdhui, ouvrir }: ProprietesOnglet) {
  const role = useRole();
  const couts = voitCouts(role);
  const toutes = registreReceptions(useListes(), aujourdhui);
  // Each filter value is also a key of the groups below and the id of a tab, so a new one has to
  // be added in all three places.
  const [filtre, setFiltre] = useState<"toutes" | "ecarts" | "aFacturer">("toutes");
  // The current month follows the day given by the parent, and each delivery's timestamp is
  // reduced to its local day before the months are compared.
  const mois = moisDe(aujourdhui);
  // The groups overlap: a delivery can have a discrepancy, await its invoice and belong to this
  // month at once, so the counts need not add up to the total. duMois is taken out of the rest
  // because it feeds a figure and is not a filter.
  const { duMois, ...groupes } = useMemo(
    () => ({
      toutes,
      ecarts: toutes.filter(receptionAvecEcarts),
      aFacturer: toutes.filter(({ aFacturer }) => aFacturer),
      duMois: toutes.filter(({ mouvement }) => moisDe(jourLocal(mouvement.creeLe)) === mois),
    }),
    [toutes, mois],
  );
  const { ecarts, aFacturer } = groupes;
  return (
    <>
      <FinDeLigne>
        <Onglets
          libelle={traduire("Réceptions affichées")}
          valeur={filtre}
          onChange={setFiltre}
          options={[
            { id: "toutes", libelle: traduire("Toutes"), compte: toutes.length },
            { id: "ecarts", libelle: traduire("Avec un écart"), compte: ecarts.length },
            ...(couts
              ? [{ id: "aFacturer" as const, libelle: traduire("À facturer"), compte: aFacturer.length }]
              : []),
          ]}
        />
      </FinDeLigne>
      <BandeauChiffres libelle={traduire("Chiffres des réceptions")}>
        <Indicateur
          libelle={traduire("Réceptions du mois")}
          valeur={duMois.length}
          detail={couts ? valeurDe(duMois) : traduire("Livraisons reçues")}
          icone={PackageCheck}
        />
        <Indicateur
          accent={ecarts.length > 0}
          libelle={traduire("Avec un écart")}
          valeur={ecarts.length}
          detail={traduire("Prix, quantité ou article hors du bon")}
          icone={TriangleAlert}
        />
        {couts && (
          <Indicateur
            libelle={traduire("Factures à saisir")}
            valeur={aFacturer.length}
            detail={valeurDe(aFacturer)}
            icone={ReceiptText}
          />
        )}
      </BandeauChiffres>
      <CadreCarte className="min-w-0 overflow-clip">
        <TableauReceptions
          receptions={groupes[filtre]}
          ouvrir={ouvrir}
          vide={
            <EtatVide
              icone={PackageOpen}
              titre={traduire("Aucune réception")}
              description={traduire(
                "Les livraisons reçues, avec ou sans bon de commande, s’affichent ici avec leurs écarts.",
              )}
              action={
                aDroit(role, "stock.mouvement") && (
                  <Bouton icone={PackagePlus} onClick={() => ouvrir({ genre: "reception" })}>
                    {traduire("Nouvelle réception")}
                  </Bouton>
                )
              }
            />
          }
        />
      </CadreCarte>
    </>
  );
}
