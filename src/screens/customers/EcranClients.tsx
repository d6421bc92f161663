/*
 * Shows the clients by group, with search, sorting, export and the windows opened over the list.
 * The lists from useListes are turned into accounts, activity and loyalty, which groupesClients
 * sorts into groups; the open group is then ordered, filtered by the search and given to the
 * table. The address can choose a client's card or the group of those who owe, through useVisite.
 * The right to manage clients decides which actions and windows are available.
 */
import { Download, MessageCircle, Upload, UserPlus } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import { useLocation } from "react-router";
import { useDroit } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { debutGarde } from "@/core/settings/dates";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { activiteClients } from "@/domain/customers/activiteClients";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import {
  clientsParNom,
  type GroupeClients,
  groupesClients,
  type SituationClient,
} from "@/domain/customers/situationsClients";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { type ActionMenu, ActionsPage } from "@/ui/blocks/ActionsPage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { Onglets } from "@/ui/blocks/Onglets";
import { type Tri, trier } from "@/ui/table/arranger";
import { Tableau } from "@/ui/table/Tableau";
import { FENETRES, type FenetreClients, FICHES } from "./fenetres";
import { AucunClient } from "./list/AucunClient";
import { ChiffresClients } from "./list/ChiffresClients";
import { colonnesClients, TRIS } from "./list/colonnesClients";
import { exporterClients } from "./list/exporterClients";

/**
 * Defined outside the component so that the table receives the same function on every render.
 */
const cle = ({ compte }: SituationClient) => compte.client._id;

/**
 * What each visit of an address opens, were it the same as before: the card of the client that it names, or those who owe.
 */
function useVisite(onArdoises: () => void) {
  // The router gives a new location object for each navigation, even to the same address, so
  // comparing objects tells a new visit from a mere render.
  const adresse = useLocation();
  const [lue, setLue] = useState<typeof adresse>();
  const [fenetre, ouvrir] = useState<FenetreClients>();
  // State is set during the render itself, so React starts over with the right window before
  // showing anything. Recording the address is what ends this: without setLue the condition would
  // hold on every pass and the render would loop. onArdoises may set state here as well, since it
  // belongs to the same component.
  if (adresse !== lue) {
    setLue(adresse);
    const demande = new URLSearchParams(adresse.search);
    // The two parameters are read independently, so one address can both open a card and choose
    // the group. An address with neither leaves the window and the group as they are.
    const clientId = demande.get("client");
    if (clientId) ouvrir({ genre: "fiche", clientId });
    if (demande.get("filtre") === "doivent") onArdoises();
  }
  return [fenetre, ouvrir] as const;
}

export function EcranClients() {
  const gere = useDroit("clients.gerer");
  const { fidelite, fiscalite } = useReglagesCourants();
  const donnees = useListes();
  // The time is read once, when the screen mounts. A time read at each render would change the
  // columns' dependencies and defeat their memo.
  const [maintenant] = useState(maintenantServeur);
  // Holds the group that was asked for, even while its tab is hidden; what is shown is ouvert. If
  // the group fills again, its tab is chosen again.
  const [groupe, setGroupe] = useState<GroupeClients>("tous");
  // Undefined means that the person hasn't chosen an order, and the default of the open group
  // applies.
  const [triChoisi, setTri] = useState<Tri>();
  // Forgets the chosen order, because the new group may not have the column it was based on and
  // has its own default in TRIS.
  const montrer = (choisi: GroupeClients) => {
    setGroupe(choisi);
    setTri(undefined);
  };
  // Must come after the state and montrer above, since useVisite may call them at once during this
  // render.
  const [fenetre, ouvrir] = useVisite(() => montrer("doivent"));
  const [saisie, setSaisie] = useState("");
  // Keys show at once, however long the list.
  const recherche = useDeferredValue(saisie);

  const depuisAchats = debutGarde(maintenant);
  const groupes = groupesClients(
    comptesClients(donnees),
    activiteClients(donnees, depuisAchats),
    comptesFidelite(donnees),
  );
  // A missing si means that the tab is always there. Loyalty shows when the programme is on, and
  // also when it is off but clients are still in that group.
  const onglets: { id: GroupeClients; libelle: string; si?: boolean }[] = [
    { id: "tous", libelle: traduire("Tous") },
    { id: "doivent", libelle: traduire("Doivent") },
    { id: "fideles", libelle: traduire("Fidèles"), si: fidelite.actif || groupes.fideles.length > 0 },
    { id: "entreprises", libelle: traduire("Entreprises"), si: groupes.entreprises.length > 0 },
    { id: "archives", libelle: traduire("Archivés"), si: groupes.archives.length > 0 },
  ];
  const visibles = onglets.filter(({ si = true }) => si);
  // The tab of a group that has become empty is gone.
  const ouvert = visibles.some(({ id }) => id === groupe) ? groupe : "tous";
  const tri = triChoisi ?? TRIS[ouvert];
  // Hardly two clients came at the same moment.
  const liste = tri.cle === "visite" ? groupes[ouvert] : clientsParNom(groupes[ouvert]);

  // The columns depend on the open group and on the two dates, so typing in the search doesn't
  // rebuild them.
  const colonnes = useMemo(
    () => colonnesClients(ouvert, maintenant, depuisAchats),
    [ouvert, maintenant, depuisAchats],
  );
  // Filters with the deferred text: the field updates first, and the longer work on the list may
  // follow in a later render.
  const clients = useMemo(
    () => liste.filter(({ compte }) => clientCorrespond(compte.client, recherche)),
    [liste, recherche],
  );

  const exporter = () => {
    // The clients held here aren't yet in the order of the chosen column, so the export looks up
    // that column and sorts by its tri, or by its montant if it has none. With neither, they are
    // exported in the order they have. The search and the open group apply in both cases.
    const valeur = colonnes.find((colonne) => colonne.cle === tri.cle);
    const ordre = valeur?.tri ?? valeur?.montant;
    exporterClients(ordre ? trier(clients, ordre, tri.decroissant) : clients, depuisAchats);
  };
  const voir = (clientId: string) => ouvrir({ genre: "fiche", clientId });
  // Undefined without the right to manage clients. That one value then leaves out the import,
  // campaign and creation actions, and is also what the empty list receives for its own creation
  // button.
  const creer = gere ? () => ouvrir({ genre: "formulaire" }) : undefined;
  // Built afresh on each render, so the push below can't pile up entries. Export needs no right in
  // this component, but is inactive when the search leaves nobody.
  const actions: ActionMenu[] = [
    { libelle: traduire("Exporter"), icone: Download, inactif: !clients.length, agir: exporter },
  ];
  if (creer)
    actions.push(
      { libelle: traduire("Importer"), icone: Upload, agir: () => ouvrir({ genre: "importer" }) },
      {
        libelle: traduire("Campagne WhatsApp"),
        icone: MessageCircle,
        agir: () => ouvrir({ genre: "campagne" }),
      },
      { libelle: traduire("Nouveau client"), icone: UserPlus, agir: creer },
    );

  return (
    <CadreEcran
      titre={traduire("Clients")}
      aide={traduire("Fiches, achats, ardoises et fidélité de vos clients")}
      actions={<ActionsPage actions={actions} />}
    >
      <FenetreOuverte
        table={FENETRES}
        // Whoever loses the right keeps the card alone.
        fenetre={gere || fenetre?.genre === "fiche" ? fenetre : undefined}
        ouvrir={ouvrir}
        fiches={FICHES}
      />
      <ChiffresClients groupes={groupes} maintenant={maintenant} onMontrer={montrer} onOuvrir={voir} />
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Clients")}
          outils={{
            recherche: {
              valeur: saisie,
              onChange: setSaisie,
              placeholder: traduire("Nom, téléphone, e-mail, {identifiant}", {
                identifiant: fiscalite.identifiant,
              }),
            },
            filtre: ouvert !== "tous",
            filtres: (
              <Onglets
                libelle={traduire("Clients affichés")}
                valeur={ouvert}
                onChange={montrer}
                options={visibles.map(({ id, libelle }) => ({ id, libelle, compte: groupes[id].length }))}
              />
            ),
          }}
          colonnes={colonnes}
          lignes={clients}
          cle={cle}
          tri={tri}
          onTri={setTri}
          onOuvrir={({ compte }) => voir(compte.client._id)}
          vide={<AucunClient groupe={ouvert} cherche={!!recherche.trim()} onNouveau={creer} />}
        />
      </CadreCarte>
    </CadreEcran>
  );
}
