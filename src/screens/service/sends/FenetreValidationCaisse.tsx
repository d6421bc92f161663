/*
 * Shows the till what waiters have sent for its approval, as a panel of cards and as a banner that
 * opens it. Both select the same pending list from the local store, so a send that leaves the list
 * disappears from the two together. The banner also splits the list by nature to word its title.
 */
import { ClipboardCheck } from "lucide-react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import { envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BandeauAttente } from "./CadreDemande";
import { CarteEnvoiCaisse } from "./CarteEnvoiCaisse";

export function FenetreValidationCaisse({ onFermer }: { onFermer: () => void }) {
  // The selector is passed as it is, without a wrapper, and must return a stable reference while
  // the store is unchanged.
  const envois = useStore(donneesLocales, envoisEnAttenteCaisse);
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={ClipboardCheck}
      titre={traduire("À valider par la caisse")}
      description={traduire("Les commandes des serveurs ne partent en préparation qu’une fois validées.")}
      onFermer={onFermer}
    >
      {envois.length > 0 ? (
        <div className="flex flex-col gap-3">
          {envois.map((envoi) => (
            <CarteEnvoiCaisse key={envoi._id} envoi={envoi} />
          ))}
        </div>
      ) : (
        <EtatVide icone={ClipboardCheck} titre={traduire("Rien n’attend la caisse.")} />
      )}
    </Fenetre>
  );
}

/** Tells the till, above the floor plan, what waits for it; nothing when nothing does. */
export function BandeauValidationCaisse({ onOuvrir }: { onOuvrir: () => void }) {
  const envois = useStore(donneesLocales, envoisEnAttenteCaisse);
  // Past this point the list has at least one entry, so one of the two counts below is above zero
  // and the title has a part to show.
  if (!envois.length) return null;
  const commandes = envois.filter(({ nature }) => nature === "commande").length;
  // Whatever is not a "commande" counts as a bill request: 5 sends with 3 orders give 2 bills. A
  // further nature would be counted here too, so it would need its own filter.
  const additions = envois.length - commandes;
  const titre = joindre(
    commandes > 0 && traduirePluriel(commandes, "{n} commande à valider", "{n} commandes à valider"),
    additions > 0 && traduirePluriel(additions, "{n} addition demandée", "{n} additions demandées"),
  );
  // The tables follow the order of the pending list, with one entry for each send, so a table that
  // sent twice is given twice.
  return (
    <BandeauAttente
      ton="laiton"
      icone={ClipboardCheck}
      titre={titre}
      tables={envois.map(({ table }) => table)}
      onOuvrir={onOuvrir}
    />
  );
}
