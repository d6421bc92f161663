/*
 * Lets the seller search the locally held tickets and hands the one picked to onChoisir. Each
 * change of the search text renders the window again, which filters the tickets anew and lists the
 * matches, or an empty state when there are none. A tap on a row picks its ticket, and Enter does
 * the same once the search has narrowed the list to one.
 */
import { ReceiptText, Undo2 } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import type { Ticket } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterMoment } from "@/core/settings/dates";
import { chercherTickets } from "@/domain/orders/chercherTickets";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { ChampRecherche } from "@/ui/forms/Saisie";

interface Proprietes {
  /**
   * Called with the whole ticket. The window does not call onFermer after a choice, so whoever
   * receives the ticket also decides what becomes of the window.
   */
  onChoisir: (ticket: Ticket) => void;
  onFermer: () => void;
}

/** Finds the ticket of articles that come back. */
export function FenetreTicketRetour({ onChoisir, onFermer }: Proprietes) {
  const tickets = useStore(donneesLocales, (donnees) => donnees.tickets);
  const [recherche, setRecherche] = useState("");
  const trouves = chercherTickets(tickets, recherche);
  // Splits the matches so that Enter can tell one from several. With three matches, seul is the
  // first and autres holds two, so Enter does nothing; with none, seul is undefined. Enter also
  // needs text in the field, so a shop with a single ticket does not open it on an empty search.
  const [seul, ...autres] = trouves;
  return (
    <Fenetre
      taille="lg"
      titre={traduire("Retour d’articles")}
      description={traduire(
        "Choisissez le ticket du client : son numéro est imprimé dessus ; un appareil se retrouve par son IMEI.",
      )}
      icone={Undo2}
      onFermer={onFermer}
    >
      <ChampRecherche
        autoFocus
        valeur={recherche}
        onChange={setRecherche}
        onEntree={() => recherche.trim() && seul && !autres.length && onChoisir(seul.ticket)}
        placeholder={traduire("Numéro du ticket, IMEI ou n° de série")}
      />
      {trouves.length ? (
        <ul className="mt-3 divide-y divide-trait rounded-xl border border-trait">
          {trouves.map(({ ticket, serie }) => (
            <li key={ticket._id}>
              <button
                type="button"
                onClick={() => onChoisir(ticket)}
                className="flex w-full items-start gap-3 px-3.5 py-3 text-left hover:bg-surface-2 focus-visible:-outline-offset-2"
              >
                <span className="min-w-0 flex-1">
                  <span className="chiffres block font-semibold">{ticket.numero}</span>
                  <span className="line-clamp-2 text-xs leading-4.5 text-encre-3">
                    {formaterMoment(ticket.creeLe)} · {ticket.lignes.map(({ nom }) => nom).join(", ")}
                  </span>
                  {serie && <span className="chiffres block text-xs text-laiton">{serie}</span>}
                </span>
                <Montant valeur={ticket.net} className="shrink-0 font-semibold" />
              </button>
            </li>
          ))}
        </ul>
      ) : (
        <EtatVide icone={ReceiptText} titre={traduire("Aucun ticket trouvé")} />
      )}
    </Fenetre>
  );
}
