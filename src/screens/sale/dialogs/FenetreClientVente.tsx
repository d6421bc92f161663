/*
 * Lets the seller pick the customer of a sale, keep it as a walk-in, or create a new customer on
 * the spot. The search text filters the active accounts of the local store, and it also becomes
 * the starting name when the creation form opens. Both paths end in `onChoisir`, with a customer
 * or with nothing for a walk-in. Closing is left to the parent, as choosing does not call
 * `onFermer`.
 */
import { User, UserPlus, UserRoundX } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useStore } from "zustand";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterTelephone } from "@/core/settings/telephones";
import { NouveauClient } from "@/dialogs/payments/NouveauClient";
import { type ClientDeCompte, comptesClients } from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Pastille } from "@/ui/blocks/Pastille";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  /** Client of the sale, if it has one. */
  actuel?: Pick<ClientDeCompte, "_id">;
  /** Nothing: a walk-in customer. */
  onChoisir: (client?: ClientDeCompte) => void;
  onFermer: () => void;
}

/** Customer of the sale: a reseller pays wholesale prices. */
export function FenetreClientVente({ actuel, onChoisir, onFermer }: Proprietes) {
  // Kept here and not in the form, so the search is still there after coming back from the
  // creation form.
  const [recherche, setRecherche] = useState("");
  const [creation, setCreation] = useState(false);
  // `comptesClients` serves as the selector. Zustand compares selected values by identity, so it
  // has to return the same map for an unchanged state, or the component would keep rendering.
  const comptes = useStore(donneesLocales, comptesClients);
  // Filters and unwraps in a single pass. Inactive customers are dropped even when they match, so
  // a current customer who became inactive has no row, and no choice appears pressed.
  const clients = [...comptes.values()].flatMap(({ client }) =>
    client.actif && clientCorrespond(client, recherche) ? [client] : [],
  );
  // `debut` is the part of the list to draw and `suite` is placed after it. Tests on the number of
  // matches use `clients`, which also counts rows not drawn yet.
  const { debut, suite } = useListeProgressive(clients);
  const nom = recherche.trim();
  // This early return must stay below the hooks, because React needs them called in the same order
  // at each render. `onCree` looks the new id up in the current store state, since the `comptes`
  // of this render may predate the creation. The account must be in the store by then: an id that
  // is not found would pass undefined, which means a walk-in.
  if (creation)
    return (
      <Fenetre titre={traduire("Client de la vente")} icone={User} onFermer={onFermer}>
        <NouveauClient
          titre={traduire("Nouveau client")}
          depart={{ nom, telephone: "" }}
          exempleTelephone={traduire("Pour la relance WhatsApp")}
          retour={traduire("Retour")}
          valider={traduire("Créer et choisir")}
          onRetour={() => setCreation(false)}
          onCree={(id) => onChoisir(comptesClients(donneesLocales.getState()).get(id)?.client)}
        />
      </Fenetre>
    );
  // Enter chooses only when the search is not blank and exactly one customer matches; with none or
  // several it does nothing. The footer button offers to create the typed name only when nothing
  // matches: " abc " without a match gives « abc », while a blank search keeps the general label.
  return (
    <Fenetre
      titre={traduire("Client de la vente")}
      description={traduire("Un revendeur paie le prix de demi-gros ou de gros.")}
      icone={User}
      onFermer={onFermer}
      pied={
        <Bouton icone={UserPlus} onClick={() => setCreation(true)} className="grow">
          {nom && !clients.length ? traduire("Créer « {nom} »", { nom }) : traduire("Nouveau client")}
        </Bouton>
      }
    >
      <ChampRecherche
        autoFocus
        valeur={recherche}
        onChange={setRecherche}
        onEntree={() => recherche.trim() && clients.length === 1 && onChoisir(clients[0])}
        placeholder={traduire("Nom ou téléphone")}
      />
      <ul className="mt-3 flex flex-col gap-1">
        <Choix choisi={!actuel} onClick={() => onChoisir()}>
          <span className="grid size-10 place-items-center rounded-full bg-surface-3 text-encre-2">
            <UserRoundX className="size-4.5" />
          </span>
          <Nom nom={traduire("Client de passage")} detail={traduire("Prix de détail")} />
        </Choix>
        {debut.map((client) => (
          <Choix key={client._id} choisi={client._id === actuel?._id} onClick={() => onChoisir(client)}>
            <AvatarTeinte nom={client.nom} />
            <Nom nom={client.nom} detail={client.telephone && formaterTelephone(client.telephone)} />
            {client.tarif ? (
              <Pastille ton="succes">
                {client.tarif === "gros" ? traduire("Gros") : traduire("Demi-gros")}
              </Pastille>
            ) : (
              <span className="text-xs text-encre-3">{traduire("Détail¦tarif")}</span>
            )}
          </Choix>
        ))}
        {suite}
      </ul>
    </Fenetre>
  );
}

/**
 * One selectable row. `aria-pressed` tells assistive technology what the tinted background shows
 * on screen, so both must follow `choisi`.
 */
const Choix = ({
  choisi,
  onClick,
  children,
}: {
  choisi: boolean;
  onClick: () => void;
  children: ReactNode;
}) => (
  <li>
    <button
      type="button"
      aria-pressed={choisi}
      onClick={onClick}
      className={classes(
        "flex min-h-14 w-full items-center gap-3 rounded-lg px-2.5 py-1.5 text-left focus-visible:-outline-offset-2",
        choisi ? "bg-laiton/10 ring-1 ring-laiton/40 ring-inset" : "hover:bg-surface-2",
      )}
    >
      {children}
    </button>
  </li>
);

/**
 * An empty `detail` removes the second line altogether; this is what a customer without a
 * telephone gets.
 */
const Nom = ({ nom, detail }: { nom: string; detail: string }) => (
  <span className="min-w-0 flex-1">
    <span className="block font-medium wrap-anywhere">{nom}</span>
    {detail && <span className="block text-xs text-encre-3">{detail}</span>}
  </span>
);
