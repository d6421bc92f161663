/*
 * Shows the floor of the establishment: tables by zone on one tab, orders without a table on the
 * other, with totals and alerts above. The screen derives the list of tables once from the shared
 * data and the current lines, then passes that same list to the totals, the tabs and the tiles, so
 * that they agree. The tab and the alert panels live in the address, whereas the zone comes from a
 * hook tied to the user. A press on a tile goes to the order directly, or through a choice when
 * the table has several bills.
 */
import {
  BellRing,
  LayoutGrid,
  ReceiptText,
  ShoppingBag,
  UserRound,
  Utensils,
  UtensilsCrossed,
} from "lucide-react";
import { type ReactNode, useState } from "react";
import { useNavigate, useSearchParams } from "react-router";
import { aDroit, valideEnvoisCaisse } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { Table, Utilisateur } from "@/core/data/documents/catalogue";
import type { Collections } from "@/core/data/documents/collections";
import { indexer, indexerParId, sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { minutesDepuis } from "@/core/settings/fuseaux";
import { reservationsParTable, vueReservations } from "@/domain/bookings/reservationsTables";
import { TABLE_NOUVEAU_COMPTOIR } from "@/domain/orders/commandes";
import { commandesComptoir } from "@/domain/orders/commandesComptoir";
import { libelleAddition } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { demandesTablesEnCours } from "@/domain/service/demandesTables";
import { type EnvoiEnAttente, envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { parZone, type TableSalle, tablesSalle } from "@/domain/service/tablesSalle";
import { Bouton } from "@/ui/blocks/Bouton";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { EntetePage } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Onglets } from "@/ui/blocks/Onglets";
import { classes } from "@/ui/theme/classes";
import { BandeauDemandesTables, FenetreDemandesTables } from "../sends/FenetreDemandesTables";
import { BandeauValidationCaisse, FenetreValidationCaisse } from "../sends/FenetreValidationCaisse";
import { useLignesEnCours } from "../useLignesEnCours";
import { FenetreChoixAddition } from "./FenetresAdditions";
import { FenetreNouvelleCommandeEmporter } from "./FenetresEmporter";
import { TableauComptoirEmporter } from "./TableauComptoirEmporter";
import { TuileTable } from "./TuileTable";
import { TOUTES_ZONES, useVueSalle } from "./useVueSalle";

type Vue = "tables" | "emporter";

/** The address names the tab, or a panel that opens over it: the tab then stays. */
function useAdresseSalle() {
  // Links elsewhere can open a tab or a panel by address alone. Each change replaces the whole
  // query and the current history entry, so the back button leaves the screen instead of going
  // through its tabs.
  const [adresse, changerAdresse] = useSearchParams();
  // Only the value "1" opens a panel. If the address names both, the requests come first.
  const panneau = ["demandes", "caisse"].find((nom) => adresse.get(nom) === "1");
  // Any other value, or none, means the tables.
  const demandee: Vue = adresse.get("vue") === "emporter" ? "emporter" : "tables";
  // Remembers the last tab, since an address that names a panel no longer names the tab.
  const [vue, setVue] = useState(demandee);
  // Setting state while rendering is allowed here because the condition ends it: the next pass
  // finds both equal. With a panel open it is skipped. From "vue=emporter" to "caisse=1", the
  // address alone would mean the tables, yet the take-away tab stays behind the panel, and closing
  // writes "vue=emporter" back.
  if (!panneau && vue !== demandee) setVue(demandee);
  // The tables are the default and leave the query empty. As the query is replaced whole, choosing
  // a tab also closes an open panel.
  const montrer = (choisie: Vue) =>
    changerAdresse(choisie === "emporter" ? { vue: choisie } : {}, { replace: true });
  return {
    panneau,
    vue,
    montrer,
    // Names this panel alone, so opening one closes the other.
    ouvrirPanneau: (nom: string) => changerAdresse({ [nom]: "1" }, { replace: true }),
    fermerPanneau: () => montrer(vue),
  };
}

/** Every table with its state, what it owes and what waits for it, and the orders that have no table. */
export function EcranPlanSalle() {
  // May be missing for a moment. The hooks below run all the same, with an empty id where one is
  // needed, because React requires the same hooks in the same order on each render; the early
  // return has to stay after them.
  const utilisateur = useUtilisateur();
  const donnees = useListes();
  const enCours = useLignesEnCours();
  const { panneau, vue, montrer, ouvrirPanneau, fermerPanneau } = useAdresseSalle();
  // Shared by the button in the header and the one in the take-away board, which open the same
  // window.
  const [nouvelle, setNouvelle] = useState(false);
  // The reference goes on the outermost element of the screen, so the hook works on the real page
  // element.
  const { ecran, zone, changerZone } = useVueSalle(utilisateur?._id ?? "");
  if (!utilisateur) return null;

  const { role } = utilisateur;
  // Computed here and not in each part, so that the totals, the tab counts and the tiles can't
  // differ within one render.
  const tables = tablesSalle(donnees, enCours);
  // Guards the window as well as the banner: an address with "caisse=1" opens nothing for a role
  // that may not validate.
  const valide = valideEnvoisCaisse(role);
  return (
    <div ref={ecran} className="flex flex-col gap-5 p-4 sm:p-5 lg:px-6 serre:gap-3 serre:py-3">
      <EntetePage
        // The bar below names the screen on a phone, whose room is for the tables.
        className="max-sm:*:last:w-full max-sm:*:last:*:grow max-sm:[&_h1]:sr-only"
        titre={traduire("Plan de salle")}
        aide={traduire("Touchez une table pour prendre ou consulter la commande.")}
        actions={
          <>
            <Legende />
            <LienBouton icone={Utensils} to={routeTable(TABLE_NOUVEAU_COMPTOIR)}>
              {traduire("Au comptoir")}
            </LienBouton>
            <Bouton variante="principal" icone={ShoppingBag} onClick={() => setNouvelle(true)}>
              {traduire("À emporter")}
            </Bouton>
          </>
        }
      />
      <Chiffres tables={tables} utilisateur={utilisateur} />
      <div className="grid gap-3 empty:hidden lg:grid-flow-col lg:auto-cols-fr">
        {valide && <BandeauValidationCaisse onOuvrir={() => ouvrirPanneau("caisse")} />}
        <BandeauDemandesTables onOuvrir={() => ouvrirPanneau("demandes")} />
      </div>
      {panneau === "demandes" && <FenetreDemandesTables onFermer={fermerPanneau} />}
      {valide && panneau === "caisse" && <FenetreValidationCaisse onFermer={fermerPanneau} />}
      <div className="flex flex-wrap gap-3">
        <OngletsSalle tables={tables} donnees={donnees} vue={vue} onChange={montrer} />
        {vue === "tables" && tables.length > 0 && (
          <OngletsZones tables={tables} zone={zone} onChange={changerZone} />
        )}
      </div>
      {vue === "emporter" ? (
        <TableauComptoirEmporter onNouvelle={() => setNouvelle(true)} />
      ) : tables.length > 0 ? (
        <Zones tables={tables} donnees={donnees} utilisateur={utilisateur} zone={zone} />
      ) : (
        <SansTable peutAjouter={aDroit(role, "admin")} />
      )}
      {nouvelle && <FenetreNouvelleCommandeEmporter onFermer={() => setNouvelle(false)} />}
    </div>
  );
}

/**
 * The whole data come along with the tables because the orders of the second tab have none.
 */
interface ProprietesOnglets {
  tables: readonly TableSalle[];
  donnees: Collections;
  vue: Vue;
  onChange: (vue: Vue) => void;
}

function OngletsSalle({ tables, donnees, vue, onChange }: ProprietesOnglets) {
  // The badge counts all the orders followed, while the words count only those that are ready:
  // with 6 orders of which 2 are ready, the tab reads "2 prêtes" beside a count of 6. On a phone a
  // pulsing dot replaces the words.
  const suivies = commandesComptoir(donnees);
  const pretes = suivies.filter(({ statut }) => statut === "prete").length;
  return (
    <Onglets<Vue>
      libelle={traduire("Plan de salle")}
      valeur={vue}
      onChange={onChange}
      options={[
        {
          id: "tables",
          libelle: traduire("Tables"),
          compte: tables.filter(({ commande }) => commande).length,
        },
        {
          id: "emporter",
          libelle: (
            <>
              <span className={classes(pretes > 0 && "sm:hidden")}>{traduire("Comptoir et à emporter")}</span>
              {pretes > 0 && (
                <>
                  <span className="max-sm:hidden">
                    {traduirePluriel(
                      pretes,
                      "Comptoir et à emporter · {n} prête",
                      "Comptoir et à emporter · {n} prêtes",
                    )}
                  </span>
                  {/* A phone has no room for the words. */}
                  <span className="flex sm:hidden">
                    <PointPulse />
                  </span>
                </>
              )}
            </>
          ),
          compte: suivies.length,
        },
      ]}
    />
  );
}

/**
 * Pairs of a translated name and the class of its dot. The name also serves as the key of the
 * list, so two entries can't share one.
 */
const LEGENDE = [
  [traduire("Libre"), "bg-trait-fort"],
  [traduire("Occupée"), "bg-laiton"],
  [traduire("À servir"), "bg-succes"],
] as const;

/**
 * Appears on very wide screens only, where the header has room left beside its buttons.
 */
const Legende = () => (
  <ul className="mr-3 hidden gap-4 text-petit text-encre-2 xl:flex">
    {LEGENDE.map(([libelle, couleur]) => (
      <li key={libelle} className="flex items-center gap-2">
        <span aria-hidden="true" className={classes("size-2 rounded-full", couleur)} />
        {libelle}
      </li>
    ))}
  </ul>
);

/**
 * Shown in place of the zones when there is no table. Only a role that can add tables gets the
 * button towards the settings; the others read whom to ask.
 */
function SansTable({ peutAjouter }: { peutAjouter: boolean }) {
  return (
    <EtatVide
      icone={LayoutGrid}
      titre={traduire("Aucune table sur le plan de salle")}
      description={
        peutAjouter
          ? traduire("Ajoutez les tables de votre établissement pour commencer à prendre des commandes.")
          : traduire("Le propriétaire ou un gérant doit d'abord ajouter les tables de l'établissement.")
      }
      action={
        peutAjouter && (
          <LienBouton variante="principal" to="/admin?onglet=salle">
            {traduire("Ajouter des tables")}
          </LienBouton>
        )
      }
    />
  );
}

interface ProprietesTables {
  tables: readonly TableSalle[];
  utilisateur: Utilisateur;
}

/**
 * One bill in the user's name is enough. A table whose two bills belong to two servers therefore
 * counts for both, and a table without bills counts for nobody.
 */
const estServie = ({ additions }: TableSalle, { _id }: Utilisateur) =>
  additions.some(({ serveurId }) => serveurId === _id);

/** Phones keep the room for the tables. */
const Detail = ({ children }: { children: ReactNode }) => <span className="max-sm:hidden">{children}</span>;

/**
 * With 12 tables of which 5 have an order, the first figure reads "5 / 12" and its detail 7 free
 * tables. The figures cover the whole floor, whatever zone is chosen below.
 */
function Chiffres({ tables, utilisateur }: ProprietesTables) {
  const occupees = tables.filter(({ commande }) => commande);
  // Summed over all the tables, not just the occupied ones, unlike the amount of the open bills.
  const pretes = sommeChamp(tables, "pretes");
  return (
    <BandeauChiffres libelle={traduire("Chiffres de la salle")} className="max-sm:order-last">
      <Indicateur
        libelle={traduire("Tables occupées")}
        valeur={`${occupees.length} / ${tables.length}`}
        detail={
          <Detail>
            {traduirePluriel(tables.length - occupees.length, "{n} table libre", "{n} tables libres")}
          </Detail>
        }
        icone={UtensilsCrossed}
      />
      <Indicateur
        libelle={traduire("Additions en cours")}
        valeur={formaterMontant(sommeChamp(occupees, "total"))}
        detail={<Detail>{traduire("Total des tables ouvertes")}</Detail>}
        icone={ReceiptText}
        accent
      />
      <Indicateur
        libelle={traduire("Prêts à servir")}
        valeur={<span className={classes(pretes > 0 && "text-succes")}>{pretes}</span>}
        detail={
          <Detail>
            {pretes > 0 ? traduire("Articles à apporter en salle") : traduire("Rien en attente")}
          </Detail>
        }
        icone={BellRing}
      />
      <Indicateur
        libelle={traduire("Mes tables")}
        valeur={occupees.filter((info) => estServie(info, utilisateur)).length}
        detail={<Detail>{traduire("Ouvertes à votre nom")}</Detail>}
        icone={UserRound}
      />
    </BandeauChiffres>
  );
}

interface ProprietesZones extends ProprietesTables {
  donnees: Collections;
  /** All of them when there is none of that name. */
  zone: string;
}

/**
 * Files a pending send under its current table, the key by which each tile looks it up.
 */
const parTableActuelle = ({ tableActuelle }: EnvoiEnAttente) => tableActuelle;

interface ProprietesOngletsZones {
  tables: readonly TableSalle[];
  zone: string;
  onChange: (zone: string) => void;
}

/**
 * A zone that no longer exists, for instance after it was renamed, selects the tab for all of
 * them. The tiles apply the same test, and the two must stay alike, or the tab would announce
 * another zone than the one on display.
 */
function OngletsZones({ tables, zone, onChange }: ProprietesOngletsZones) {
  const zones = parZone(tables);
  return (
    <Onglets
      libelle={traduire("Zones")}
      valeur={zones.has(zone) ? zone : TOUTES_ZONES}
      onChange={onChange}
      options={[
        { id: TOUTES_ZONES, libelle: traduire("Toutes"), compte: tables.length },
        ...[...zones].map(([id, siennes]) => ({ id, libelle: id, compte: siennes.length })),
      ]}
    />
  );
}

/**
 * Prepares bookings, sends and requests once for the whole floor, then lets each tile pick its own
 * by table id.
 */
function Zones({ tables, donnees, utilisateur, zone }: ProprietesZones) {
  const naviguer = useNavigate();
  // The table whose bills are offered for choice; undefined keeps the window closed. From that
  // window, a new bill carries its name in the address only when one was given.
  const [choix, setChoix] = useState<Table>();
  const maintenant = useMaintenant(15_000);
  // Rounded down to the minute: 12:34:50 becomes 12:34:00. The bookings thus get the same time for
  // all the renders of one minute.
  const minute = Math.floor(maintenant / 60_000) * 60_000;
  const reservations = reservationsParTable(vueReservations(donnees), minute);
  const envois = indexer(envoisEnAttenteCaisse(donnees), parTableActuelle);
  // The total for the floor comes first, because it spares the count by table when it is 0: each
  // tile then receives that 0 straight away.
  const demandes = demandesTablesEnCours(donnees, maintenant);
  const zones = parZone(tables);
  // A known zone shows alone; otherwise all of them follow one another in the order of the map.
  const montrees = zones.has(zone) ? [zone] : [...zones.keys()];
  return (
    <>
      {montrees.map((nom) => {
        // The names come from the map itself, so the empty list only satisfies the type of the
        // lookup.
        const siennes = zones.get(nom) ?? [];
        // Also decides the plural: 1 of 6 reads "occupée", 3 of 6 "occupées".
        const n = siennes.filter(({ commande }) => commande).length;
        return (
          <section key={nom} aria-label={nom}>
            <h2 className="mb-3 flex items-baseline gap-3 text-titre font-semibold serre:mb-2">
              {nom}
              <span className="chiffres text-xs font-normal text-encre-3">
                {traduirePluriel(n, "{n} / {total} occupée", "{n} / {total} occupées", {
                  total: siennes.length,
                })}
              </span>
            </h2>
            <div className="grid grid-cols-2 gap-3 sm:grid-cols-[repeat(auto-fill,minmax(17rem,1fr))] sm:gap-4">
              {siennes.map((info) => {
                const { table, additions, commande } = info;
                // A free table has no server id; the empty one finds nobody, and the tile then
                // receives the name for an unknown server.
                const serveur = indexerParId(donnees.utilisateurs).get(commande?.serveurId ?? "");
                const reservation = reservations.get(table._id);
                // A single bill, or none, leads straight to the table's order; from two bills on,
                // a press opens the choice instead. The names of the bills are worked out only in
                // that second case, and the elapsed minutes are 0 while the table has no order.
                return (
                  <TuileTable
                    key={table._id}
                    info={info}
                    mienne={estServie(info, utilisateur)}
                    noms={additions.length > 1 ? additions.map((une) => libelleAddition(donnees, une)) : []}
                    serveur={serveur?.nom ?? traduire("Inconnu")}
                    role={serveur?.role}
                    minutes={commande ? minutesDepuis(commande.creeLe, maintenant) : 0}
                    qr={demandes.total && demandesTablesEnCours(donnees, maintenant, table._id).total}
                    caisse={envois.get(table._id)}
                    reservation={
                      reservation && {
                        heure: formaterHeure(reservation.debut),
                        nom: reservation.client.nom,
                      }
                    }
                    onClick={() => (additions.length > 1 ? setChoix(table) : naviguer(routeTable(table._id)))}
                  />
                );
              })}
            </div>
          </section>
        );
      })}
      {choix && (
        <FenetreChoixAddition
          table={choix}
          onOuvrir={(addition) => naviguer(routeTable(choix._id, { addition }))}
          onNouvelle={(nom) => naviguer(routeTable(choix._id, { addition: "nouvelle", ...(nom && { nom }) }))}
          onFermer={() => setChoix(undefined)}
        />
      )}
    </>
  );
}
