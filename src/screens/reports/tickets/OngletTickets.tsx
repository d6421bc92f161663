/*
 * Lists the receipts of the chosen business day and opens the dialogs that act on one of them. The
 * shared tickets are cut down to the day, totalled, then searched; a search may also bring back
 * receipts of other days, which the ailleurs flag signals to the columns and the grouping. One
 * state holds the open receipt and its dialog: the invoice, the delivery note and the return lead
 * back to the receipt panel when closed, and the panel leads back to the table.
 */
import { ReceiptText } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { niveauDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import type { Ticket } from "@/core/data/documents/ventes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte, formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { FactureTicket } from "@/dialogs/documents/FactureTicket";
import { LivraisonVente } from "@/dialogs/documents/LivraisonVente";
import { FenetreRetour } from "@/dialogs/till/FenetreRetour";
import { chercherTicketsDuJour, ticketsDuJour, totalTickets } from "@/domain/reports/ticketsDuJour";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Tableau } from "@/ui/table/Tableau";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { colonnesTickets } from "./colonnesTickets";
import { FenetreTicket } from "./FenetreTicket";

const cle = ({ _id }: Ticket) => _id;
/**
 * Ignores the row it is asked about, so the results from other days all fall under a single
 * heading.
 */
const autresJournees = () => traduire("Autres journées");

/** The receipts of a business day, to find one again, print it, send it or take articles back. */
export function OngletTickets({ debut, fin }: ProprietesOnglet) {
  const role = useRole();
  const donnees = useListes();
  // Decides the wording of the search field and the title of the second column: a house without
  // this module is never asked for a table.
  const tables = useReglagesCourants().modules.includes("restauration");
  const { tickets } = donnees;
  const [recherche, setRecherche] = useState("");
  // Ticket and dialog are set together so they cannot disagree, and undefined means that nothing
  // is open. The ticket itself is kept, not its position in the table, so the dialog stays when a
  // search removes its row.
  const [ouvert, setOuvert] = useState<{
    ticket: Ticket;
    pour: "voir" | "facture" | "livraison" | "retour";
  }>();
  // The field shows recherche at once while the filtering follows with this later value, which
  // keeps typing smooth on a long list. The empty state reads it too, so its title matches the
  // rows on screen.
  const texte = useDeferredValue(recherche);
  const duJour = ticketsDuJour(tickets, debut, fin);
  // Totalled before the search is applied, so the summary keeps describing the whole day while
  // someone types.
  const { nombre, montant } = totalTickets(duJour);
  const { trouves, ailleurs } = useMemo(
    () => chercherTicketsDuJour(duJour, tickets, texte),
    [duJour, tickets, texte],
  );
  // Reduced to yes or no: any level of this right shows the button, and which one it is makes no
  // difference here.
  const retourPermis = !!niveauDroit(role, "retour.effectuer");
  // An hour is enough within one day, but results from other days need their date as well.
  const colonnes = useMemo(
    () => colonnesTickets(donnees, ailleurs ? dateHeureCourte : formaterHeure, tables),
    [donnees, ailleurs, tables],
  );
  // With nothing open both names are undefined, so every dialog condition below fails.
  const { ticket, pour } = ouvert ?? {};
  const fermer = () => setOuvert(undefined);
  const revenir = () => ticket && setOuvert({ ticket, pour: "voir" });
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <Tableau
        libelle={traduire("Tickets")}
        outils={{
          recherche: {
            valeur: recherche,
            onChange: setRecherche,
            placeholder: tables ? traduire("Numéro ou table") : traduire("Numéro"),
          },
          bilan: traduirePluriel(
            nombre,
            "{n} ticket émis ce jour · {total}",
            "{n} tickets émis ce jour · {total}",
            { total: montantDansPhrase(montant) },
          ),
        }}
        onOuvrir={(choisi) => setOuvert({ ticket: choisi, pour: "voir" })}
        colonnes={colonnes}
        lignes={trouves}
        groupe={ailleurs ? autresJournees : undefined}
        cle={cle}
        vide={
          <EtatVide
            icone={ReceiptText}
            titre={texte.trim() ? traduire("Aucun ticket trouvé") : traduire("Aucun ticket ce jour")}
            description={traduire("Un ticket numéroté est émis à chaque vente payée.")}
          />
        }
      />
      {ticket && pour === "voir" && (
        <FenetreTicket
          ticket={ticket}
          onFacture={() => setOuvert({ ticket, pour: "facture" })}
          onLivrer={() => setOuvert({ ticket, pour: "livraison" })}
          onRetour={retourPermis ? () => setOuvert({ ticket, pour: "retour" }) : undefined}
          onFermer={fermer}
        />
      )}
      {ticket && pour === "facture" && <FactureTicket ticket={ticket} onFermer={revenir} />}
      {ticket && pour === "livraison" && <LivraisonVente commandeId={ticket.commandeId} onFermer={revenir} />}
      {ticket && pour === "retour" && <FenetreRetour ticket={ticket} onFermer={revenir} />}
    </CadreCarte>
  );
}
