/*
 * Shows what guests have sent from their tables and not yet had answered: a panel with one card
 * for each call and each order, and a banner that opens it from above the floor plan. Both views
 * take their data from the same hook, which derives the waiting list from the local store and the
 * current time. Nothing is written here; the cards receive the whole document and deal with it.
 */
import { QrCode } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { type DemandesTables, demandesTablesEnCours } from "@/domain/service/demandesTables";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BandeauAttente } from "./CadreDemande";
import { CarteAppelTable, CarteDemandeTable } from "./CarteDemandeTable";

/** What guests wait for at all tables, followed by the screen that calls it. */
export function useDemandesTables(): DemandesTables {
  // The list depends on the time as well as on the store, so the clock is read here and handed to
  // the selector.
  const maintenant = useMaintenant(30_000);
  // zustand compares results by reference, so the domain function has to give back the same object
  // for unchanged data and time; a fresh one at each call would look like a change.
  return useStore(donneesLocales, (donnees) => demandesTablesEnCours(donnees, maintenant));
}

export function FenetreDemandesTables({ onFermer }: { onFermer: () => void }) {
  const { demandes, appels, total } = useDemandesTables();
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={QrCode}
      titre={traduire("Commandes depuis les tables")}
      description={traduire("Rien ne part en préparation avant d’être accepté.")}
      onFermer={onFermer}
    >
      {total > 0 ? (
        <div className="flex flex-col gap-3">
          {appels.map((appel) => (
            <CarteAppelTable key={appel._id} appel={appel} />
          ))}
          {demandes.map((demande) => (
            <CarteDemandeTable key={demande._id} demande={demande} />
          ))}
        </div>
      ) : (
        <EtatVide icone={QrCode} titre={traduire("Aucune commande ni aucun appel en attente.")} />
      )}
    </Fenetre>
  );
}

/** "2 commandes à valider · 1 appel"; empty when nobody waits. */
export function resumeDemandes({ demandes, appels }: Pick<DemandesTables, "demandes" | "appels">): string {
  // A part whose count is zero is passed as false instead of a text, so 2 orders and 0 calls read
  // "2 commandes à valider", without "0 appel".
  return joindre(
    demandes.length > 0 &&
      traduirePluriel(demandes.length, "{n} commande à valider", "{n} commandes à valider"),
    appels.length > 0 && traduirePluriel(appels.length, "{n} appel", "{n} appels"),
  );
}

/** Tells, above the floor plan, which tables wait for somebody; nothing when none does. */
export function BandeauDemandesTables({ onOuvrir }: { onOuvrir: () => void }) {
  // The hook runs before the early return below, which keeps the order of hooks the same whether
  // or not somebody waits.
  const enCours = useDemandesTables();
  if (!enCours.total) return null;
  // Calls come before orders, as in the panel. Nothing is merged here: a table with one call and
  // one order is in the list twice.
  const tables = [...enCours.appels, ...enCours.demandes].map(({ table }) => table);
  return (
    <BandeauAttente
      ton="info"
      icone={QrCode}
      titre={resumeDemandes(enCours)}
      tables={tables}
      onOuvrir={onOuvrir}
    />
  );
}
