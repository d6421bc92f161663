/*
 * Defines the columns of the client table, which differ with the group shown, and the order each
 * group starts in. The keys in TRIS must match the cle of a column that colonnesClients returns
 * for that group, such as "solde" for those who owe or "points" for loyal clients. Cells turn a
 * client's situation into what is displayed, while tri gives the raw value to sort on, so
 * formatted text doesn't decide the order of amounts and dates. titreDepense is exported so that
 * other lists can carry the same heading.
 */
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte, formaterDate, ilYA, jourLocal } from "@/core/settings/dates";
import { formaterEntier } from "@/core/settings/formats";
import { JOUR_MS } from "@/core/settings/jours";
import { joindre } from "@/core/settings/textes";
import { joursDepuis } from "@/domain/customers/anniversaires";
import type { GroupeClients, SituationClient } from "@/domain/customers/situationsClients";
import type { Tri } from "@/ui/table/arranger";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteClient, SoldeClient } from "./IdentiteClient";

/** Until the person chooses another order. */
export const TRIS: Readonly<Record<GroupeClients, Tri>> = {
  tous: { cle: "visite", decroissant: true },
  doivent: { cle: "solde", decroissant: true },
  fideles: { cle: "points", decroissant: true },
  entreprises: { cle: "visite", decroissant: true },
  archives: { cle: "client" },
};

/** An older tab shows as an alert. */
const ARDOISE_ANCIENNE = 30 * JOUR_MS;

/**
 * The comparison is strict: a tab exactly 30 days old stays in the normal colour, and one a
 * millisecond older turns to the alert colour.
 */
const ardoiseAncienne = (depuis: string, maintenant: number) => (
  <span className={maintenant - Date.parse(depuis) > ARDOISE_ANCIENNE ? "text-alerte" : undefined}>
    {joindre(joursDepuis(depuis, maintenant), formaterDate(depuis, { day: "numeric", month: "short" }))}
  </span>
);

/** Of purchases that the device no longer has, nothing is told. */
export const titreDepense = (depuis: string | undefined): string =>
  depuis
    ? traduire("Dépensé depuis le {date}", {
        date: formaterDate(depuis, { day: "numeric", month: "short" }),
      })
    : traduire("Dépensé");

/**
 * Builds a fresh array at each call. The group of those who owe has its own set of columns and
 * returns early; the other groups share one set, with points added for loyal clients.
 */
export function colonnesClients(
  groupe: GroupeClients,
  maintenant: number,
  depuisAchats: string | undefined,
): readonly Colonne<SituationClient>[] {
  const aujourdhui = jourLocal(maintenant);
  const client: Colonne<SituationClient> = {
    cle: "client",
    titre: traduire("Client"),
    // The archived badge is asked for only among those who owe, where archived clients can sit
    // beside active ones; in the archives it would mark each row.
    cellule: ({ compte, points }) => (
      <IdentiteClient
        client={compte.client}
        points={points}
        aujourdhui={aujourdhui}
        archive={groupe === "doivent" && !compte.client.actif}
      />
    ),
    // Sorts on the name, as the cell is a component with no order of its own.
    tri: ({ compte }) => compte.client.nom,
  };
  const solde: Colonne<SituationClient> = {
    cle: "solde",
    titre: groupe === "doivent" ? traduire("Doit") : traduire("Solde"),
    // The last visit under the balance is hidden unless the row sits in the card layout, where the
    // column of visits may not be at hand. It is left out among those who owe.
    cellule: ({ compte, visite }) => (
      <>
        <SoldeClient compte={compte} />
        {groupe !== "doivent" && visite && (
          <span className="hidden text-xs font-normal text-encre-3 in-data-carte:block">
            {ilYA(visite, maintenant)}
          </span>
        )}
      </>
    ),
    tri: ({ compte }) => compte.du,
    droite: true,
    largeur: 11,
    carte: "valeur",
  };
  if (groupe === "doivent")
    return [
      client,
      solde,
      {
        cle: "plafond",
        titre: traduire("Plafond"),
        // A limit of 0 becomes null, so it isn't shown as an amount.
        montant: ({ compte }) => compte.client.plafond || null,
        largeur: 8,
      },
      {
        cle: "depuis",
        titre: traduire("Ardoise la plus ancienne"),
        cellule: ({ compte: { depuis } }) => depuis && ardoiseAncienne(depuis, maintenant),
        // Sorted by the parsed instant, since the cell's wording of days and month has no usable
        // order. A client without an open tab date gives no value.
        tri: ({ compte: { depuis } }) => depuis && Date.parse(depuis),
        largeur: 12.5,
      },
      {
        cle: "derniere",
        titre: traduire("Dernière opération"),
        cellule: ({ compte: { derniere } }) => derniere && dateHeureCourte(derniere),
        tri: ({ compte: { derniere } }) => derniere && Date.parse(derniere),
        largeur: 10.5,
        carte: "absente",
      },
    ];
  const colonnes: Colonne<SituationClient>[] = [
    client,
    {
      cle: "achats",
      titre: traduire("Achats"),
      cellule: ({ activite }) => activite && formaterEntier(activite.achats),
      tri: ({ activite }) => activite?.achats,
      droite: true,
      largeur: 8,
      carte: "absente",
    },
    {
      cle: "depense",
      titre: titreDepense(depuisAchats),
      // Both a client without activity and one who spent 0 give null, so neither shows an amount.
      montant: ({ activite }) => activite?.depense || null,
      largeur: depuisAchats ? 13.5 : 8.5,
      carte: "tableau",
    },
    {
      cle: "visite",
      titre: traduire("Dernière visite"),
      cellule: ({ visite }) => (visite ? ilYA(visite, maintenant) : traduire("Jamais venu")),
      // A new client is looked for among those who were just here.
      tri: ({ visite, compte }) => Date.parse(visite ?? compte.client.creeLe),
      largeur: 9.5,
      carte: "tableau",
    },
    solde,
  ];
  // Inserted at index 1, just after the name, without removing anything: client, points, achats
  // and so on.
  if (groupe === "fideles")
    colonnes.splice(1, 0, {
      cle: "points",
      titre: traduire("Points"),
      // A negative total displays as 0, but tri keeps the real number, so -5 still ranks below 0.
      cellule: ({ points }) => formaterEntier(Math.max(0, points)),
      tri: ({ points }) => points,
      droite: true,
      largeur: 6,
      carte: "absente",
    });
  return colonnes;
}
