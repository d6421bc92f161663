/*
 * Lists the sales that still have articles to deliver, and warns above them of recent sales that
 * were delivered in excess. Both come from the shared lists, so a new delivery note updates them
 * at the next render. Pressing the button of a row keeps that sale in state, which opens the
 * delivery dialog for its order; closing the dialog clears it.
 */
import { Truck } from "lucide-react";
import { useMemo, useState } from "react";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourte } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { LivraisonVente } from "@/dialogs/documents/LivraisonVente";
import {
  texteQuantites,
  type VenteALivrer,
  ventesALivrer,
  ventesLivreesEnTrop,
} from "@/domain/documents/livraisons";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";

/** Days during which too large a load is still told. */
const JOURS_EN_TROP = 7;

/**
 * A row stands for a sale, so the id of its order identifies it.
 */
const cle = ({ commandeId }: VenteALivrer) => commandeId;

/**
 * The company comes before the person, and a sale without either is put down to a passing
 * customer.
 */
const nomClient = ({ client }: VenteALivrer) =>
  client?.entreprise || client?.nom || traduire("Client de passage");
/**
 * Written in lower case because the warning uses it in mid-sentence; the table cell capitalises
 * the first letter through its style. Without a ticket number there is no text.
 */
const nomTicket = ({ ticket }: VenteALivrer) => ticket && traduire("ticket {numero}", { numero: ticket });

/**
 * The delivery column exists only if a handler is given, so a user without the right gets a table
 * without it rather than a disabled button.
 */
const colonnesALivrer = (
  onLivrer: ((vente: VenteALivrer) => void) | undefined,
): readonly Colonne<VenteALivrer>[] => [
  {
    cle: "vente",
    titre: traduire("Vente"),
    cellule: (vente) => (
      <>
        {nomClient(vente)}
        <span className="block text-xs font-normal text-encre-3 first-letter:uppercase">
          {nomTicket(vente)}
        </span>
      </>
    ),
    largeur: 17,
  },
  {
    cle: "reste",
    titre: traduire("Reste à livrer"),
    // The second argument names the quantity to tell: what remains here, what exceeds in the
    // warning.
    cellule: ({ reste }) => texteQuantites(reste, "reste"),
    carte: "sousTitre",
  },
  {
    cle: "bons",
    titre: traduire("Bons de livraison"),
    // `dernier` is turned into a day of the establishment before it is formatted.
    cellule: ({ bons, dernier }) => (
      <span className="text-encre-2">
        {joindre(
          traduirePluriel(bons, "{n} bon émis", "{n} bons émis"),
          traduire("dernier le {date}", { date: dateCourte(jourLocal(dernier)) }),
        )}
      </span>
    ),
    largeur: 15,
    carte: "sousTitre",
  },
  ...(onLivrer
    ? [
        {
          cle: "livrer",
          titre: traduire("Livrer"),
          cellule: (vente: VenteALivrer) => (
            <Bouton icone={Truck} onClick={() => onLivrer(vente)}>
              {traduire("Livrer")}
            </Bouton>
          ),
          largeur: 8,
          carte: "actions" as const,
        },
      ]
    : []),
];

/** Sales that leave in several loads, from their first delivery note until the last article is gone. */
export function VentesALivrer() {
  const donnees = useListes();
  const peutLivrer = useDroit("commande.prendre");
  // The sale whose dialog is open; undefined closes it.
  const [livree, setLivree] = useState<VenteALivrer>();
  // The state setter keeps its identity between renders, so the right is the only dependency and
  // the table keeps the same columns until it changes.
  const colonnes = useMemo(() => colonnesALivrer(peutLivrer ? setLivree : undefined), [peutLivrer]);
  // Start of the period for the warnings, counted back from the current day: on the 15th it is the
  // 8th. Older excesses are no longer mentioned.
  const depuis = decalerJour(jourLocal(useMaintenant(60_000)), -JOURS_EN_TROP);
  return (
    <div className="flex flex-col gap-3">
      {ventesLivreesEnTrop(donnees.livraisons, depuis).map((vente) => (
        <Encart key={vente.commandeId} ton="alerte">
          {traduire("{vente} : livré en trop, par deux bons faits en même temps : {articles}.", {
            vente: joindre(nomClient(vente), nomTicket(vente)),
            articles: texteQuantites(vente.enTrop, "enTrop"),
          })}
        </Encart>
      ))}
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("À livrer")}
          colonnes={colonnes}
          lignes={ventesALivrer(donnees)}
          cle={cle}
          vide={
            <EtatVide
              icone={Truck}
              titre={traduire("Rien à livrer")}
              description={traduire(
                "Les ventes enlevées en plusieurs fois apparaissent ici après leur premier bon de livraison, avec ce qui reste à livrer.",
              )}
            />
          }
        />
      </CadreCarte>
      {livree && <LivraisonVente commandeId={livree.commandeId} onFermer={() => setLivree(undefined)} />}
    </div>
  );
}
