/*
 * Plans the quotes of a demonstration business and plays out what becomes of each. `devisDemo`
 * hands the chronicle one callback for each quote of the trade; that callback runs `proposer`,
 * which notes the quote and plans the steps of its outcome. The step "vente" goes through
 * `vendre`, which orders, serves, collects, settles and, where the quote has a transport, notes a
 * delivery. All of them write through the one `chronique` passed along, and each callback dates
 * its documents with the moment it is given.
 */
import type { DevisInitial, EtapeDevis, Livraison } from "@/core/data/documents/ventes";
import { entree } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { type ClientDeCompte, clientPourFacture } from "@/domain/customers/comptesClients";
import { numeroBonLivraison } from "@/domain/documents/livraisons";
import { entreeDevis, entreeLivraison } from "@/writers/documents/devis";
import type { Chronique } from "./chronique";
import type { DevisDemo } from "./metier";
import { articlesDuDevis, lignesNommees } from "./sectors/activitesDemo";
import { servirLignes } from "./tablesDemo";

/** What becomes of the quotes of each trade, in turn. */
const SUITES: readonly { jour: number; etapes: readonly EtapeDevis["etape"][] }[] = [
  { jour: 12, etapes: ["envoye"] },
  { jour: 8, etapes: ["envoye", "refuse"] },
  { jour: 5, etapes: ["envoye", "accepte", "vente"] },
  { jour: 3, etapes: ["envoye", "accepte"] },
  { jour: 1, etapes: [] },
];

export function devisDemo(chronique: Chronique): void {
  for (const [i, devis] of chronique.catalogue.metier.devis.entries()) {
    // The outcomes come round again when a trade has more quotes than `SUITES` has entries: with
    // five, the sixth quote (i = 5) gets the first outcome.
    const { jour, etapes } = SUITES[i % SUITES.length] as (typeof SUITES)[number];
    const [ouverture] = chronique.catalogue.metier.activite.horaires;
    const numero = `PF-${String(i + 1).padStart(4, "0")}`;
    chronique.prevoir(chronique.instant(jour, ouverture + 45), (le) =>
      proposer(chronique, le, numero, devis, etapes),
    );
  }
}

function proposer(
  chronique: Chronique,
  le: string,
  numero: string,
  devis: DevisDemo,
  etapes: readonly EtapeDevis["etape"][],
) {
  const parId = chronique.gerant;
  const client = clientPourFacture({ ...chronique.client(devis.client), actif: true } as ClientDeCompte);
  // The lines handed to the sale later are those of the noted document, so what is sold is what
  // was quoted.
  const { _id: proformaId, lignes } = chronique.noter<DevisInitial>("proforma", `demo-${numero}`, le, {
    numero,
    client,
    objet: devis.objet,
    lignes: lignesNommees(chronique, devis.lignes),
    validiteJours: 15,
    parId,
  });
  chronique.journal(le, entreeDevis({ numero, client }, parId));
  // Steps keep their order by their delay: the first comes 3,600 seconds after the quote, the
  // second 7,200, the third 10,800.
  for (const [i, etape] of etapes.entries())
    chronique.prevoir(chronique.apres(le, 3_600 * (i + 1)), (quand) => {
      // The sale comes before its step is noted, because the step carries the id of the order.
      const commandeId = etape === "vente" ? vendre(chronique, quand, numero, devis, lignes) : undefined;
      chronique.noter<EtapeDevis>("proforma_etape", `${proformaId}:${etape}`, quand, {
        proformaId,
        etape,
        commandeId,
        parId,
      });
      // A step that made a sale gets no entry here.
      if (!commandeId) chronique.journal(quand, entree(parId, `proforma.${etape}`, proformaId));
    });
}

/** On the client's account where it may go that far, else paid by transfer. */
function vendre(
  chronique: Chronique,
  le: string,
  numero: string,
  { client: cle, transport }: DevisDemo,
  lignes: DevisInitial["lignes"],
): string {
  const { _id: clientId, plafond } = chronique.client(cle);
  const articles = articlesDuDevis(chronique, lignes);
  const note = chronique.commander(le, { cle: numero.toLowerCase(), articles });
  servirLignes(chronique, note.lignes, chronique.tirer);
  const total = sommeDe(lignes, montantLigne);
  // The debt is read before this sale is charged, hence the sum. With a ceiling of 100,000 and
  // 60,000 due, a total of 40,000 still goes on the account; 40,001 is paid by transfer.
  const surArdoise = chronique.compte(clientId).du + total <= plafond;
  const paye = chronique.apres(le, 200);
  chronique.encaisser(note, paye, { mode: surArdoise ? "ardoise" : "virement", clientId });
  const { numero: ticket } = chronique.solder(note, chronique.apres(paye, 1));
  if (surArdoise)
    chronique.prevoir(chronique.apres(le, 3 * 86_400), (plusTard) => {
      // About half the total, in steps of 500: 25,400 gives 25 × 500 = 12,500. It is capped by
      // what is due when the callback runs, and a total under 500 gives 0, so nothing is paid.
      const montant = Math.min(Math.round(total / 1_000) * 500, chronique.compte(clientId).du);
      if (montant > 0) chronique.regler(plusTard, clientId, montant, "virement");
    });
  const commandeId = note.commande._id;
  if (transport) {
    const vendues = note.lignes.map(({ _id: ligneId, nom, qte }) => ({ ligneId, nom, qte }));
    const parti = chronique.apres(paye, 1_800);
    // A first delivery with half of each line, rounded up: 5 sold sends 3, and 1 sold sends 1.
    // `vendues` keeps the full quantities beside it.
    const bon = chronique.noter<Livraison>("livraison", chronique.cle(), parti, {
      numero: numeroBonLivraison([]),
      commandeId,
      ticket,
      client: chronique.blocClient(cle),
      lignes: vendues.map((ligne) => ({ ...ligne, qte: Math.ceil(ligne.qte / 2) })),
      vendues,
      transport,
      parId: chronique.caissier,
    });
    chronique.journal(parti, entreeLivraison(bon, chronique.caissier));
  }
  return commandeId;
}
