/*
 * Draws the strip of key figures above the client list: number of clients, tabs owed, exceeded
 * limits, visits and birthdays. The groups arrive already sorted out, and chiffresClients derives
 * the totals from them, while plain counts are read straight from the group lengths. A click on
 * one of the first three figures asks the parent to show a group, and a click on a birthday opens
 * that client.
 */
import { Footprints, NotebookPen, TriangleAlert, Users } from "lucide-react";
import { useMemo } from "react";
import { usePasseComplet } from "@/core/data/passeConnu";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { jourDansFuseau } from "@/core/settings/fuseaux";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import {
  chiffresClients,
  type GroupeClients,
  type groupesClients,
} from "@/domain/customers/situationsClients";
import { reprisParTicket } from "@/domain/orders/compteAddition";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { AnniversairesSemaine } from "./AnniversairesSemaine";

interface Proprietes {
  groupes: ReturnType<typeof groupesClients>;
  /**
   * One instant in milliseconds serves both the totals and the birthday card, so the two can't
   * disagree on what today is.
   */
  maintenant: number;
  onMontrer: (groupe: GroupeClients) => void;
  onOuvrir: (clientId: string) => void;
}

/**
 * The first figure's small line picks the first that applies: clients new this month, then the
 * number of companies, then a plain caption. With 0 new and 4 companies it tells the 4 companies.
 */
export function ChiffresClients({ groupes, maintenant, onMontrer, onOuvrir }: Proprietes) {
  // The establishment's time zone, not the device's, sets the day given to the birthday card.
  const fuseau = fuseauEtablissement();
  const repris = reprisParTicket(useListes());
  // All four inputs are dependencies: a change of time zone or of repris recomputes the totals
  // even when the groups stay the same.
  const chiffres = useMemo(
    () => chiffresClients(groupes, maintenant, fuseau, repris),
    [groupes, maintenant, fuseau, repris],
  );
  const { tous, doivent, entreprises } = groupes;
  // exces is shown only when depasses is above zero; otherwise the tile says that everyone is
  // within their credit. venus and achats appear only when usePasseComplet is true.
  const { nouveaux, ardoises, depasses, exces, venus, achats } = chiffres;
  return (
    <BandeauChiffres libelle={traduire("Chiffres des clients")}>
      <Indicateur
        onOuvrir={() => onMontrer("tous")}
        libelle={traduire("Clients")}
        valeur={formaterEntier(tous.length)}
        detail={
          nouveaux > 0
            ? traduirePluriel(nouveaux, "{n} nouveau ce mois", "{n} nouveaux ce mois")
            : entreprises.length > 0
              ? traduirePluriel(entreprises.length, "{n} entreprise", "{n} entreprises")
              : traduire("Fiches actives")
        }
        icone={Users}
      />
      <Indicateur
        accent
        onOuvrir={() => onMontrer("doivent")}
        libelle={traduire("Total des ardoises")}
        valeur={formaterMontant(ardoises)}
        detail={traduirePluriel(doivent.length, "{n} client à relancer", "{n} clients à relancer")}
        icone={NotebookPen}
      />
      <Indicateur
        onOuvrir={() => onMontrer("doivent")}
        libelle={traduire("Plafonds dépassés")}
        valeur={formaterEntier(depasses)}
        detail={
          depasses > 0
            ? traduire("{montant} au-delà du crédit accordé", { montant: formaterMontant(exces) })
            : traduire("Tous dans leur crédit")
        }
        icone={TriangleAlert}
      />
      {usePasseComplet() && (
        <Indicateur
          libelle={traduire("Clients venus, 30 jours")}
          valeur={formaterEntier(venus)}
          detail={traduire("{montant} d’achats rattachés", { montant: formaterMontant(achats) })}
          icone={Footprints}
        />
      )}
      <AnniversairesSemaine
        clients={tous}
        aujourdhui={jourDansFuseau(maintenant, fuseau)}
        onOuvrir={onOuvrir}
      />
    </BandeauChiffres>
  );
}
