/*
 * Lets the user pick the client whose tab takes an amount, and shows what that tab becomes. Three
 * views follow one another in the same component: the chosen account, the creation form, and the
 * searchable list. The caller owns the chosen id and passes it back as valeur, while the search
 * text and the creation flag live here and survive a change of view. Debts are signed all through:
 * a positive balance is owed by the client, a negative one is credit in their favour.
 */
import { User } from "lucide-react";
import { useState } from "react";
import { useRole } from "@/core/access/session";
import { estResponsable } from "@/core/data/documents/roles";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import {
  type CompteClient,
  clientsDebiteurs,
  comptesClients,
  depassePlafond,
} from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { prendLeClavier } from "@/ui/forms/pointeurFin";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";
import { CLIENTS_MAX, ListeClients } from "./ListeClients";
import { NouveauClient } from "./NouveauClient";

interface Proprietes {
  valeur?: string;
  /**
   * Receives undefined when the user wants to change client, which brings the list back once the
   * caller clears valeur.
   */
  onChange: (clientId: string | undefined) => void;
  /** What goes on the tab. */
  montant: number;
}

/** Client who takes the bill on their tab, with what they owe and may owe. */
export function ChoixClientArdoise({ valeur, onChange, montant }: Proprietes) {
  const donnees = useListes();
  const [recherche, setRecherche] = useState("");
  const [creation, setCreation] = useState(false);
  // An id with no account in the current lists gives undefined here, so the search is shown
  // instead of an empty card.
  const compte = valeur ? comptesClients(donnees).get(valeur) : undefined;
  if (compte) return <CompteChoisi compte={compte} montant={montant} onChanger={() => onChange(undefined)} />;
  // Trimmed for the name that prefills the creation form and for the Enter key: with a blank
  // search Enter picks nobody, even if a single client is listed.
  const nom = recherche.trim();
  if (creation)
    return (
      <NouveauClient
        titre={traduire("Nouveau client")}
        depart={{ nom, telephone: "" }}
        exempleTelephone={traduire("Pour la relance WhatsApp")}
        note={traduire("Le plafond de crédit est fixé ensuite par un gérant, depuis la page Clients.")}
        retour={traduire("Annuler")}
        valider={traduire("Créer et choisir")}
        onRetour={() => setCreation(false)}
        onCree={(id) => {
          // The flag must be lowered as well as the id passed on. This component keeps its state
          // while the chosen account is displayed, so a flag left up would reopen the creation
          // form as soon as the user asks to change client.
          onChange(id);
          setCreation(false);
        }}
      />
    );

  // The full result is kept and cut to CLIENTS_MAX just for display, so Enter tests for a single
  // match among everyone found and not among the rows shown.
  const trouves = clientsDebiteurs(donnees).filter(({ client }) => clientCorrespond(client, recherche));
  return (
    <div className="flex flex-col gap-2">
      <div className="flex min-h-9 items-center justify-between gap-2">
        <span className="text-petit font-medium text-encre-2">{traduire("Client")}</span>
        <Bouton variante="fantome" taille="sm" onClick={() => setCreation(true)} className="-mr-2">
          {traduire("Nouveau client")}
        </Bouton>
      </div>
      <ChampRecherche
        autoFocus={prendLeClavier()}
        valeur={recherche}
        onChange={setRecherche}
        onEntree={() => nom && trouves.length === 1 && onChange(trouves[0]?.client._id)}
        placeholder={traduire("Nom ou téléphone du client")}
      />
      {trouves.length === 0 ? (
        <p className="py-3 text-center text-petit text-encre-3">
          {recherche ? traduire("Aucun client trouvé.") : traduire("Aucun client enregistré.")}{" "}
          <button
            type="button"
            onClick={() => setCreation(true)}
            className="min-h-10 font-medium text-laiton underline-offset-4 hover:underline"
          >
            {nom ? traduire("Créer « {nom} »", { nom }) : traduire("Créer un client")}
          </button>
        </p>
      ) : (
        <ListeClients comptes={trouves.slice(0, CLIENTS_MAX)} onChoisir={onChange} droite={Dette} />
      )}
    </div>
  );
}

/**
 * Right-hand label of a row in the list. Passing 0 to depassePlafond tests the debt as it stands,
 * before the present bill is added, and a tab already over its ceiling turns to the alert tone.
 */
function Dette(compte: CompteClient) {
  const { du } = compte;
  if (du > 0)
    return (
      <Pastille ton={depassePlafond(compte, 0) ? "alerte" : "neutre"} className="chiffres">
        {traduire("Doit {montant}", { montant: formaterMontant(du) })}
      </Pastille>
    );
  // The minus sign is dropped because the word for credit already carries it: a balance of -500 is
  // shown as a credit of 500.
  if (du < 0)
    return (
      <Pastille ton="succes" className="chiffres">
        {traduire("Crédit {montant}", { montant: formaterMontant(-du) })}
      </Pastille>
    );
  return <span className="text-xs text-encre-3">{traduire("À jour")}</span>;
}

interface ProprietesCompte {
  compte: CompteClient;
  montant: number;
  onChanger: () => void;
}

function CompteChoisi({ compte, montant, onChanger }: ProprietesCompte) {
  // The role changes the wording of the alert and nothing else here: this component announces the
  // approval but neither asks for the code nor blocks the choice.
  const responsable = estResponsable(useRole());
  const { client, du } = compte;
  const { nom, plafond } = client;
  // With a balance of -2000 and 1500 to put on the tab, this gives -500, shown as 500 of credit
  // left. With 3000 it gives 1000, shown as the tab after payment. The label follows the sign, so
  // the figure itself is displayed as an absolute value.
  const apres = du + montant;
  const depasse = depassePlafond(compte, montant);
  // Credit is tested first, so a client with money in their favour sees no ceiling. For an insurer
  // the debt is shown without a ceiling; any other client gets both figures.
  const situation =
    du < 0
      ? traduire("Crédit {montant} · carte, acompte ou avoir", { montant: montantDansPhrase(-du) })
      : client.assureur
        ? traduire("Doit {montant}", { montant: montantDansPhrase(du) })
        : traduire("Doit {du} · plafond {plafond}", {
            du: montantDansPhrase(du),
            plafond: montantDansPhrase(plafond),
          });
  // Worked out on each render but displayed only when depasse is true. A ceiling of 0 means that
  // no credit was granted, hence a sentence of its own rather than one about exceeding 0.
  const alerte =
    plafond === 0
      ? traduire("Aucun crédit accordé à ce client")
      : traduire("Plafond de {plafond} dépassé", { plafond: montantDansPhrase(plafond) });
  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center gap-3 rounded-xl border border-laiton/30 bg-laiton/5 p-3">
        <span className="grid size-10 shrink-0 place-items-center rounded-full bg-laiton/12 text-laiton">
          <User className="size-4.5" />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block truncate text-sm font-semibold">{nom}</span>
          <span className="chiffres block text-xs leading-4.5 text-encre-2">{situation}</span>
        </span>
        <Bouton variante="fantome" taille="sm" onClick={onChanger}>
          {traduire("Changer")}
        </Bouton>
      </div>
      <p className="flex items-baseline justify-between gap-3 text-petit text-encre-2">
        {apres < 0 ? traduire("Crédit restant après ce paiement") : traduire("Ardoise après ce paiement")}
        <b className={classes("chiffres text-base", depasse ? "text-alerte" : "text-encre")}>
          <Montant valeur={Math.abs(apres)} />
        </b>
      </p>
      {depasse && (
        <Encart ton="alerte">
          {alerte}
          {responsable
            ? traduire(" : vous autorisez cette ardoise en tant que responsable.")
            : traduire(" : le code d'un gérant sera demandé.")}
        </Encart>
      )}
    </div>
  );
}
