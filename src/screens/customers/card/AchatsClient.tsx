/*
 * Lists a client's tickets in a table and opens the invoice of the one picked. The invoice button
 * of a row puts its ticket in the component's state, which mounts the invoice dialog, and closing
 * the dialog clears that state.
 */
import { ShoppingBag } from "lucide-react";
import { useState } from "react";
import type { Ticket } from "@/core/data/documents/ventes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { joindre } from "@/core/settings/textes";
import { BoutonFacture, FactureTicket } from "@/dialogs/documents/FactureTicket";
import { quantiteEtNom } from "@/domain/catalogue/articleCompte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

/** Articles of a ticket that its row names. */
const ARTICLES_NOMMES = 2;

/**
 * Serves directly as the cell function of the articles column, so its props are the ticket itself.
 * A ticket of five lines shows the first two names and a count of 3 others; with two lines or
 * fewer the count is zero or negative and is left out. The title keeps the full list within reach.
 */
function Articles({ lignes }: Ticket) {
  const noms = lignes.map(quantiteEtNom);
  const autres = noms.length - ARTICLES_NOMMES;
  return (
    <span title={noms.join(", ")}>
      {joindre(
        noms.slice(0, ARTICLES_NOMMES).join(", "),
        autres > 0 && traduirePluriel(autres, "+ {n} autre article", "+ {n} autres articles"),
      )}
    </span>
  );
}

/**
 * A function and not a constant, because the invoice column needs the callback of the component
 * that shows the table.
 */
const colonnes = (onFacture: (ticket: Ticket) => void): readonly Colonne<Ticket>[] => [
  {
    cle: "date",
    titre: traduire("Date"),
    cellule: ({ creeLe, numero }) => (
      <>
        {dateHeureCourte(creeLe)}
        <span className="block text-xs font-normal text-encre-3">
          {traduire("Ticket {numero}", { numero })}
        </span>
      </>
    ),
    largeur: 11,
  },
  { cle: "articles", titre: traduire("Articles"), cellule: Articles, carte: "sousTitre" },
  { cle: "montant", titre: traduire("Montant"), montant: ({ net }) => net, largeur: 8, carte: "valeur" },
  {
    cle: "facture",
    titre: traduire("Facture"),
    cellule: (ticket) => <BoutonFacture ticket={ticket} onFacture={onFacture} />,
    largeur: 4.25,
    carte: "actions",
  },
];

const cle = ({ _id }: Ticket) => _id;

export function AchatsClient({ tickets }: { tickets: readonly Ticket[] }) {
  // Keeps the ticket itself, so the dialog needs no lookup by id.
  const [facture, setFacture] = useState<Ticket>();
  // The initialiser runs once per mount, which gives the table the same columns on each render.
  // This is sound because a React state setter keeps its identity, so the stored callback cannot
  // go stale.
  const [titres] = useState(() => colonnes(setFacture));
  return (
    <>
      <Tableau
        libelle={traduire("Achats")}
        colonnes={titres}
        lignes={tickets}
        cle={cle}
        vide={
          <EtatVide
            icone={ShoppingBag}
            titre={traduire("Aucun achat rattaché")}
            description={traduire(
              "À l’encaissement, choisissez ce client : ses achats apparaîtront ici, avec leur facture.",
            )}
          />
        }
      />
      {facture && <FactureTicket ticket={facture} onFermer={() => setFacture(undefined)} />}
    </>
  );
}
