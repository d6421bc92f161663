/*
 * Ties a loyalty client to the bill being paid and turns points into a discount. The panel goes
 * from an invitation to the client search, then to the client's card, which shows either the
 * discount already granted or `Reduction`. The chosen client belongs to the caller, through
 * `clientId` and `onChange`. A granted discount is not kept in state: it is written inside
 * `modifier`, the local data is reread, and the panel finds it among the `remises`.
 */
import { Gift } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { CompteurQuantite } from "@/dialogs/payments/CompteurQuantite";
import { comptesClients } from "@/domain/customers/comptesClients";
import {
  compteFidelite,
  echelonsUtilisables,
  fideliteCommandes,
  pointsGagnes,
} from "@/domain/offers/fidelite";
import { groupeCommandes } from "@/domain/orders/commandes";
import { Bouton } from "@/ui/blocks/Bouton";
import { classes } from "@/ui/theme/classes";
import { accorderRemise } from "@/writers/orders/remises";
import { ChoixClientFidele } from "./ChoixClientFidele";

interface Proprietes {
  commandeId: string;
  /** Orders of the bill. */
  groupe: readonly string[];
  /** What the next ticket sells: it earns the points. */
  aVendre: number;
  /**
   * Passed to `echelonsUtilisables`, which decides from it how many steps the bill can take.
   */
  reste: number;
  clientId?: string;
  /**
   * Called with undefined to detach the client.
   */
  onChange: (clientId: string | undefined) => void;
  /** Runs what changes the bill. */
  modifier: (ecrire: () => Promise<unknown>) => Promise<void>;
  /** That is under way. */
  modifiee: boolean;
  className?: string;
}

/** Attaches a loyalty client to the bill, and turns their points into a discount. */
export function PanneauFidelitePaiement(proprietes: Proprietes) {
  const { groupe, aVendre, clientId, onChange, className } = proprietes;
  const donnees = useListes();
  const { actif, palier } = useReglagesCourants().fidelite;
  // Whether the client search is open. It is closed on picking as well as on cancelling, so
  // detaching a client later leads back to the invitation, not to the search.
  const [choix, setChoix] = useState(false);
  const utilises = fideliteCommandes(donnees.remises, groupe);
  // Points already used on the bill keep the panel in view even when the programme is switched
  // off.
  if (!actif && !utilises.points) return null;

  // An id with no account in the local data is treated as no client at all.
  const client = clientId ? comptesClients(donnees).get(clientId)?.client : undefined;
  // With the programme off, no gain is announced, whatever the sale.
  const gain = actif ? pointsGagnes(aVendre, palier) : 0;
  if (!client && choix)
    return (
      <div className={classes("rounded-xl border border-trait bg-surface p-3", className)}>
        <ChoixClientFidele
          onChoisir={(id) => {
            onChange(id);
            setChoix(false);
          }}
          onAnnuler={() => setChoix(false)}
        />
      </div>
    );
  if (!client)
    return (
      <div
        className={classes(
          "flex flex-col items-start gap-2.5 rounded-xl border border-dashed border-trait-fort bg-surface p-3.5",
          className,
        )}
      >
        <p className="flex items-start gap-2.5 text-petit leading-5 text-encre-2">
          <Gift className="mt-0.5 size-4 text-laiton" />
          {gain > 0
            ? traduirePluriel(
                gain,
                "Client fidèle ? Rattachez-le : cette vente lui rapporte {n} point.",
                "Client fidèle ? Rattachez-le : cette vente lui rapporte {n} points.",
              )
            : traduire("Client fidèle ? Rattachez-le pour qu’il cumule ses achats.")}
        </p>
        <Bouton taille="sm" onClick={() => setChoix(true)}>
          {traduire("Rattacher un client")}
        </Bouton>
      </div>
    );

  // A negative balance is shown as 0. This floor is for display: `Reduction` reads the balance
  // again without it.
  const solde = Math.max(0, compteFidelite(donnees, client._id).solde);
  const points = traduirePluriel(solde, "{n} point", "{n} points");
  // `false` when the sale earns nothing, so the card does not announce "+0".
  const apport =
    gain > 0 && traduirePluriel(gain, "+{n} point avec cette vente", "+{n} points avec cette vente");
  // The client can be changed only until points are used, since the granted discount was taken
  // from that client's points.
  return (
    <div
      className={classes(
        "flex flex-col gap-3 rounded-xl border border-laiton/30 bg-laiton/5 p-3.5",
        className,
      )}
    >
      <div className="flex items-center gap-2.5">
        <span className="grid size-8 shrink-0 place-items-center rounded-full bg-laiton/12 text-laiton">
          <Gift className="size-4" />
        </span>
        <span className="min-w-0 flex-1">
          <span className="block truncate text-sm font-semibold">{client.nom}</span>
          <span className="chiffres block text-xs leading-4.5 text-encre-2">{joindre(points, apport)}</span>
        </span>
        {!utilises.points && (
          <Bouton variante="fantome" taille="sm" onClick={() => onChange(undefined)} className="-mr-2 px-2">
            {traduire("Changer")}
          </Bouton>
        )}
      </div>
      {utilises.points > 0 ? (
        <p className="chiffres text-petit font-medium text-succes">
          {traduire("{points} points utilisés : {montant} de réduction", {
            points: utilises.points,
            montant: montantDansPhrase(utilises.montant),
          })}
        </p>
      ) : (
        <Reduction {...proprietes} client={client} />
      )}
    </div>
  );
}

/** Whole steps of points against their discount. */
function Reduction({
  commandeId,
  reste,
  modifier,
  modifiee,
  client,
}: Proprietes & { client: { _id: string; nom: string } }) {
  const { fidelite } = useReglagesCourants();
  const { solde } = useStore(donneesLocales, (donnees) => compteFidelite(donnees, client._id));
  // Steps asked for. It can exceed what is available after the bill or the balance changes, so it
  // is bounded below rather than used as it is.
  const [voulus, setVoulus] = useState(1);
  // Drawn once for the life of this component. A second try after a failure therefore carries the
  // same id instead of asking for another discount.
  const [remiseId] = useState(() => tirerId("remise"));

  const disponibles = echelonsUtilisables(solde, fidelite, reste);
  // While the bill is being changed the controls stay, even if the new discount already brings the
  // available steps to zero. Otherwise the hint appears only when the balance covers a step,
  // meaning that the bill and not the points is what falls short.
  if (!disponibles && !modifiee)
    return fidelite.actif && solde >= fidelite.seuil ? (
      <p className="text-xs text-encre-3">
        {traduire("Réduction possible à partir de {montant} à payer.", {
          montant: montantDansPhrase(fidelite.valeur),
        })}
      </p>
    ) : null;

  // With 3 steps asked for and 2 available, 2 are used. At 100 points and 500 off per step, that
  // makes 200 points for a discount of 1000.
  const echelons = Math.min(voulus, disponibles);
  const points = echelons * fidelite.seuil;
  const montant = echelons * fidelite.valeur;

  // Runs through `modifier`, never directly, so the caller knows that the bill is changing. The
  // success notice comes after the write and the reread; a failure of either skips it.
  const accorder = async () => {
    const parId = auteurCourant();
    // The reason is saved with the discount and goes through `enFrancais`, whereas the notice
    // below is for the screen and goes through `traduire`.
    const motif = enFrancais("Fidélité · {points} points", { points });
    // Read from the store at the time of the press, so the discount gets the orders grouped at
    // that moment, not those of the last render.
    const commandes = groupeCommandes(donneesLocales.getState(), commandeId);
    // Hides the settings of the same name inside this function: here it is the client and the
    // points to take. The amounts were computed above from the settings.
    const fidelite = { clientId: client._id, points };
    // The current user is recorded both as the one who grants the discount and as the one who
    // approves it.
    await accorderRemise(
      { commandeId, commandes, montant, motif, parId, valideParId: parId, fidelite },
      remiseId,
    );
    await relireDonnees();
    notifier(traduire("Réduction de fidélité accordée"), {
      detail: traduire("{client} · {points} points · −{montant}", {
        client: client.nom,
        points,
        montant: formaterMontant(montant),
      }),
    });
  };
  // During the change the counter's minimum and maximum are both the current number of steps, so
  // it cannot move under a discount being written.
  return (
    <div className="flex flex-wrap items-center gap-2">
      {disponibles > 1 && (
        <CompteurQuantite
          libelle={traduire("Réductions")}
          valeur={echelons}
          onChange={setVoulus}
          min={modifiee ? echelons : 1}
          max={modifiee ? echelons : disponibles}
        />
      )}
      <Bouton
        variante="principal"
        taille="sm"
        chargement={modifiee}
        onClick={() => modifier(accorder)}
        className="chiffres h-auto min-h-9 grow py-1 whitespace-normal"
      >
        {traduire("Utiliser {points} points · −{montant}", { points, montant: montantDansPhrase(montant) })}
      </Bouton>
    </div>
  );
}
