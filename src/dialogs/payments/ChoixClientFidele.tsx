/*
 * Searches the clients for the one who earns points on a bill, ranks them by points balance, and
 * can switch to a creation form. The client list and the loyalty balances are two separate sources
 * joined by client id. Choosing a row, pressing Enter on a single match and creating a client all
 * end in onChoisir; this component keeps no chosen client of its own, so the caller must react to
 * that call.
 */
import { Gift } from "lucide-react";
import { useState } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { clientsDebiteurs } from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { Bouton } from "@/ui/blocks/Bouton";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";
import { CLIENTS_MAX, ListeClients } from "./ListeClients";
import { type DepartClient, NouveauClient } from "./NouveauClient";

interface Proprietes {
  onChoisir: (clientId: string) => void;
  onAnnuler: () => void;
}

/** Finds the loyalty client of a bill, those with the most points first, or creates one. */
export function ChoixClientFidele({ onChoisir, onAnnuler }: Proprietes) {
  const donnees = useListes();
  const [recherche, setRecherche] = useState("");
  // Serves both as the switch to the creation form and as its starting values: undefined means the
  // list is showing. The search text is carried over as the name, and also as the telephone when
  // it holds six digits in a row, so "771234" fills the telephone while "77 12 34" leaves it
  // empty.
  const [nouveau, setNouveau] = useState<DepartClient>();
  if (nouveau)
    return (
      <NouveauClient
        titre={traduire("Nouveau client fidèle")}
        depart={nouveau}
        exempleTelephone={traduire("Pour lui envoyer son solde")}
        retour={traduire("Retour")}
        valider={traduire("Créer et rattacher")}
        onRetour={() => setNouveau(undefined)}
        onCree={onChoisir}
      />
    );

  const soldes = comptesFidelite(donnees);
  // A client without a loyalty account counts as 0 points, which keeps the sort comparison numeric
  // and gives the row a figure to show.
  const soldeDe = (id: string) => soldes.get(id)?.solde ?? 0;
  // The order of steps matters: sorting before the cut keeps the clients with the most points when
  // more than CLIENTS_MAX match. The filter returns a new array, so the in-place sort leaves the
  // list from clientsDebiteurs untouched, and equal balances keep the order they had there.
  const trouves = clientsDebiteurs(donnees)
    .filter(({ client }) => clientCorrespond(client, recherche))
    .sort((a, b) => soldeDe(b.client._id) - soldeDe(a.client._id))
    .slice(0, CLIENTS_MAX);
  // Splitting off the first match lets Enter check that it is alone. With two matches autres is
  // not empty and Enter does nothing, so the user has to pick a row.
  const [seul, ...autres] = trouves;
  return (
    <div className="flex flex-col gap-2.5">
      <div className="flex items-center gap-2">
        <Gift className="size-4 text-laiton" />
        <h3 className="flex-1 text-sm font-semibold">{traduire("Client fidèle")}</h3>
        <Bouton
          variante="fantome"
          taille="sm"
          onClick={() =>
            setNouveau({ nom: recherche.trim(), telephone: /\d{6}/.test(recherche) ? recherche : "" })
          }
        >
          {traduire("Nouveau client")}
        </Bouton>
        <Bouton variante="fantome" taille="sm" onClick={onAnnuler} className="-mr-2">
          {traduire("Annuler")}
        </Bouton>
      </div>
      <ChampRecherche
        autoFocus
        valeur={recherche}
        onChange={setRecherche}
        onEntree={() => recherche.trim() && seul && !autres.length && onChoisir(seul.client._id)}
        placeholder={traduire("Nom ou téléphone du client")}
      />
      {trouves.length === 0 ? (
        <p className="py-3 text-center text-petit text-encre-3">
          {recherche ? traduire("Aucun client trouvé.") : traduire("Aucun client enregistré.")}
        </p>
      ) : (
        <ListeClients
          comptes={trouves}
          onChoisir={onChoisir}
          droite={({ client }) => {
            const solde = soldeDe(client._id);
            return (
              <span
                className={classes(
                  "chiffres text-xs font-medium",
                  solde > 0 ? "text-laiton" : "text-encre-3",
                )}
              >
                {traduirePluriel(solde, "{n} point", "{n} points")}
              </span>
            );
          }}
        />
      )}
    </div>
  );
}
