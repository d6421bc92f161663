/*
 * Builds the side panel for one client by combining several reads of the same local lists: the
 * account, the purchases since a start date and the loyalty totals. These results go down as props
 * to the blocks of the panel, while the points history, the insurer statement, the bookings and
 * the packages read their own data. One clock value, taken when the panel mounts, is shared by the
 * blocks that need dates. The lower part shows one history at a time, chosen by a tab state held
 * here. Editing goes through ouvrir, which asks for the form window with the same client id.
 */
import { Pencil, Printer } from "lucide-react";
import { useState } from "react";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { debutGarde, formaterDate, jourLocal } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { activiteClients } from "@/domain/customers/activiteClients";
import { comptesClients } from "@/domain/customers/comptesClients";
import { derniereVisite } from "@/domain/customers/situationsClients";
import { compteFidelite } from "@/domain/offers/fidelite";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { LiensContact } from "@/ui/blocks/Coordonnees";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Onglets } from "@/ui/blocks/Onglets";
import type { SuiteFenetre } from "../fenetres";
import { VignetteClient } from "../list/IdentiteClient";
import { AchatsClient } from "./AchatsClient";
import { ActionsCompte } from "./ActionsCompte";
import { ArdoiseClient } from "./ArdoiseClient";
import { ChiffresClient } from "./ChiffresClient";
import { CoordonneesClient, PastillesClient } from "./CoordonneesClient";
import { DepotsTravauxClient } from "./DepotsTravauxClient";
import { HistoriquePoints } from "./HistoriquePoints";
import { imprimerReleve } from "./imprimerReleve";
import { ReleveTiersPayant } from "./ReleveTiersPayant";
import { ForfaitsClient, PointsFideliteClient, RdvClient } from "./SectionsClient";

/**
 * These ids are both the option ids of the tab bar and the values tested to pick the table under
 * it, so a new tab needs an entry in both places.
 */
type OngletFiche = "achats" | "ardoise" | "points";

/** Everything that the establishment knows about one client, and what is done on their account. */
export function FenetreClient({ clientId, onFermer, ouvrir }: SuiteFenetre & { clientId: string }) {
  // The right shows the edit button and is handed on to the account actions. Without it, the
  // footer still appears for a client who owes something.
  const gere = useDroit("clients.gerer");
  const { modules, fidelite: programme } = useReglagesCourants();
  const donnees = useListes();
  // Passing the function lets React call it once, on mount. The value then stays the same through
  // later renders, so every date derived from it agrees.
  const [maintenant] = useState(maintenantServeur);
  const compte = comptesClients(donnees).get(clientId);
  // The same bound is used to gather the purchases and is handed to ChiffresClient, so the figures
  // and the period they are shown with cannot drift apart.
  const depuisAchats = debutGarde(maintenant);
  const activite = activiteClients(donnees, depuisAchats).get(clientId);
  // React reads this initial value on the first render alone, so a payment made while the panel is
  // open does not move the user to another tab. With purchases and a du of 0 the panel opens on
  // "achats"; with purchases and a du of 5,000, or with no activity at all, it opens on "ardoise".
  const [onglet, setOnglet] = useState<OngletFiche>(
    activite && !(compte && compte.du > 0) ? "achats" : "ardoise",
  );
  // An id without an account renders nothing. The test has to stay below the hooks, because React
  // needs them called in the same order on each render.
  if (!compte) return null;
  const { client } = compte;
  const fidelite = compteFidelite(donnees, clientId);
  // Points stay visible after the programme is switched off if the client has a past with it.
  // Testing gagnes against zero, not above it, also keeps a client whose returns brought the total
  // below zero.
  const avecPoints = programme.actif || fidelite.achats > 0 || fidelite.gagnes !== 0;
  // A client without activity gets an empty list, which gives the tab a count of 0 and
  // AchatsClient an array in every case.
  const tickets = activite?.tickets ?? [];

  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={client.nom}
      description={joindre(
        client.genre === "entreprise" ? traduire("Entreprise") : traduire("Particulier"),
        traduire("client depuis {date}", {
          date: formaterDate(client.creeLe, { month: "long", year: "numeric" }),
        }),
      )}
      vignette={<VignetteClient client={client} />}
      onFermer={onFermer}
      pied={(gere || compte.du > 0) && <ActionsCompte compte={compte} gere={gere} />}
    >
      <div className="flex flex-col gap-5">
        <div className="flex flex-wrap gap-2">
          <LiensContact {...client} />
          {gere && (
            <Bouton
              icone={Pencil}
              taille="sm"
              className="h-10"
              onClick={() => ouvrir({ genre: "formulaire", clientId })}
            >
              {traduire("Modifier la fiche")}
            </Bouton>
          )}
        </div>
        <PastillesClient client={client} aujourdhui={jourLocal(maintenant)} />
        <ChiffresClient
          compte={compte}
          activite={activite}
          depuisAchats={depuisAchats}
          visite={derniereVisite(activite?.derniere, compte.derniere, fidelite.dernier)}
          maintenant={maintenant}
        />
        <CoordonneesClient client={client} />
        {avecPoints && <PointsFideliteClient client={client} fidelite={fidelite} />}
        {modules.includes("agenda") && <RdvClient client={client} />}
        {client.assureur && <ReleveTiersPayant assureurId={clientId} assureur={client.nom} />}
        {modules.includes("atelier") && <DepotsTravauxClient clientId={clientId} nom={client.nom} />}
        <ForfaitsClient client={client} maintenant={maintenant} />
        <div>
          <div className="mb-3 flex flex-wrap items-center justify-between gap-2">
            <Onglets<OngletFiche>
              libelle={traduire("Historique du client")}
              valeur={onglet}
              onChange={setOnglet}
              options={[
                { id: "achats", libelle: traduire("Achats"), compte: tickets.length },
                { id: "ardoise", libelle: traduire("Ardoise") },
                ...(avecPoints ? [{ id: "points" as const, libelle: traduire("Points de fidélité") }] : []),
              ]}
            />
            {onglet === "ardoise" && (
              <Bouton
                icone={Printer}
                taille="sm"
                className="h-10"
                onClick={() => void imprimerReleve(clientId)}
              >
                {traduire("Imprimer le relevé")}
              </Bouton>
            )}
          </div>
          <CadreCarte className="overflow-clip">
            {onglet === "achats" && <AchatsClient tickets={tickets} />}
            {onglet === "ardoise" && <ArdoiseClient clientId={clientId} donnees={donnees} />}
            {onglet === "points" && <HistoriquePoints clientId={clientId} />}
          </CadreCarte>
        </div>
      </div>
    </Fenetre>
  );
}
