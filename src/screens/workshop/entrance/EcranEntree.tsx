/*
 * Puts the two ways into the club side by side and counts the people let in. The data and a
 * ticking clock are read here, cut down to the current business day, then handed to the ticket and
 * guest panels.
 */
import { Ticket, Users } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutJourneeCourante, jourCommercial } from "@/core/settings/dates";
import { entreesVendues, invitesDuJour, produitsEntree } from "@/domain/workshop/entrees";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { Pastille } from "@/ui/blocks/Pastille";
import { Billets } from "./Billets";
import { Invites } from "./Invites";

/** The door of a club: tickets on one side, guest lists on the other. Nobody is counted out. */
export function EcranEntree() {
  const donnees = useListes();
  const maintenant = useMaintenant(60_000);
  // The same tickets feed the panel and the count of sales, so both agree on what an entry is.
  const billets = produitsEntree(donnees.produits, donnees.categories);
  // Sales are bounded by the instant the business day began, guests by the day itself.
  const depuis = debutJourneeCourante(maintenant).toISOString();
  const invites = invitesDuJour(donnees.invites, donnees.arriveesInvites, jourCommercial(maintenant));
  const vendues = entreesVendues(donnees, new Set(billets.map(({ _id }) => _id)), depuis);
  // Counts people, not names: a party of 3 with 2 arrived adds 2. With 12 tickets sold, the header
  // then shows 14 people and 12 tickets.
  const arrives = invites.reduce((somme, { arrives: n }) => somme + n, 0);
  return (
    <CadreEcran
      titre={traduire("Entrée")}
      actions={
        <>
          <Pastille ton="laiton" icone={Users}>
            {traduirePluriel(vendues + arrives, "{n} personne entrée", "{n} personnes entrées")}
          </Pastille>
          <Pastille icone={Ticket}>{traduirePluriel(vendues, "{n} billet", "{n} billets")}</Pastille>
        </>
      }
    >
      <div className="grid grid-cols-1 items-start gap-4 lg:grid-cols-2">
        <Billets billets={billets} />
        <Invites invites={invites} />
      </div>
    </CadreEcran>
  );
}
