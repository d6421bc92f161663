import type { Jour } from "@/core/data/documents/formes";
import type { Paiement, Ticket } from "@/core/data/documents/ventes";
import { grouper, plusRecent, sommeDe, sommesPar } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { idAcompteRendu } from "@/domain/orders/retours";
import { type Vente, venteRendue, venteTicket } from "@/domain/reports/venteTicket";
import { FAITS_ARGENT, type FaitArgent } from "@/domain/till/faitsArgent";
import type { Compte } from "../comptes";
import { argentDe, datee, ecrire, type Fait, type Poste } from "../ecriture";

const AUCUN: readonly never[] = [];
const CHAMPS = ["ht", "marchandises", "tva", "taxeSejour"] as const;

/** What sales are made of: `sens` is -1 for what was sold, 1 for what came back. */
function postesVente(ventes: readonly Vente[], sens: 1 | -1): Poste[] {
  const [ht, marchandises, tva, taxeSejour] = CHAMPS.map(
    (champ) => sens * sommeDe(ventes, (vente) => vente[champ]),
  ) as [number, number, number, number];
  return [
    ["701", marchandises],
    ["706", ht - marchandises],
    ["4431", tva],
    ["4478", taxeSejour],
  ];
}

type Recus = ReadonlyMap<Compte, number>;

/** What the sales of each day brought to each account of money. */
function recusParJour(faits: Iterable<FaitArgent>): ReadonlyMap<Jour, Recus> {
  const jours = new Map<Jour, Map<Compte, number>>();
  for (const { jour, compte, montant } of faits) {
    const [numero] = argentDe(compte);
    const duJour = jours.get(jour);
    if (duJour) duJour.set(numero, (duJour.get(numero) ?? 0) + montant);
    else jours.set(jour, new Map([[numero, montant]]));
  }
  return jours;
}

/** Where the money of a day went, and who owes the rest. */
const postesPaiements = (recus: Recus, paiements: readonly Paiement[]): Poste[] => [
  ...recus,
  ...Array.from(
    sommesPar(
      paiements.filter(({ mode }) => mode === "ardoise"),
      ({ clientId }) => clientId,
      ({ montant }) => montant,
    ),
    ([client, montant]): Poste => ["411", montant, client],
  ),
];

/** One entry a day. What was paid on bills that aren't settled yet waits with the advances of clients. */
export const ventes: Fait = function* (donnees, contexte) {
  const journee = ({ creeLe }: Paiement | Ticket) => contexte.jourDe(creeLe);
  const recus = recusParJour(FAITS_ARGENT.ventes(donnees, contexte));
  const paiements = grouper(donnees.paiements, journee);
  const tickets = grouper(
    donnees.tickets.filter(({ doublonDe }) => !doublonDe),
    journee,
  );
  yield;
  for (const jour of new Set([...paiements.keys(), ...tickets.keys()])) {
    const [payes, vendus] = [paiements.get(jour) ?? AUCUN, tickets.get(jour) ?? AUCUN];
    const id = `VE-${jour}`;
    const le = plusRecent<Paiement | Ticket>([...payes.slice(-1), ...vendus.slice(-1)])?.creeLe ?? "";
    const postes = [
      ...postesPaiements(recus.get(jour) ?? new Map(), payes),
      ...postesVente(
        vendus.map((ticket) => venteTicket(donnees, ticket)),
        -1,
      ),
    ];
    const libelle = traduire("Ventes de la journée");
    yield* ecrire({ id, piece: id, date: jour, le, journal: "VE", libelle }, postes, ["4191"]);
  }
};

/** A deposit, or money paid beyond a bill, comes back from the advances of clients; articles come back from the sales. */
export const retours: Fait = function* (donnees, contexte) {
  const rembourses = new Map(
    Array.from(FAITS_ARGENT.remboursements(donnees, contexte), ({ source, compte }) => [source, compte]),
  );
  for (const retour of donnees.retours) {
    const { numero: piece, ticketNumero: numero, clientId } = retour;
    const compte = rembourses.get(retour);
    const acompte = retour.lignes[0]?.ligneId === idAcompteRendu(retour.commandeId);
    const libelle = acompte
      ? traduire("Acompte rendu · {reference}", { reference: numero })
      : traduire("Avoir sur le ticket {numero}", { numero });
    const rendue = venteRendue(donnees, retour, contexte.taux);
    const postes: Poste[] = [["4191", retour.montant - rendue.ventes], ...postesVente([rendue], 1)];
    const solde = compte ? ([argentDe(compte)[0]] as const) : (["411", clientId] as const);
    yield* ecrire({ ...datee(retour, contexte), journal: "VE", piece, libelle }, postes, solde);
  }
};
