/** An evening at the tables, played by chance on a device without screens. */

import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeChamp, sommeMontants } from "@/core/data/listes";
import { documentEssai } from "@/core/data/listesEssai";
import { connecter } from "@/core/device/sessionUtilisateur";
import { encaissementEssai } from "@/dialogs/payments/encaissementEssai";
import { enregistrerEncaissement, nouvelleTentative } from "@/dialogs/payments/enregistrerEncaissement";
import { additionsEnCours } from "@/domain/orders/additionsEnCours";
import {
  commandeParId,
  commandePrincipale,
  estCloturee,
  prochainNumeroTable,
} from "@/domain/orders/commandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { articlesDejaPartis, envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { additionsAReunir, tablesSalle } from "@/domain/service/tablesSalle";
import { libererTable, reunirAdditions } from "@/screens/service/order/actionsAddition";
import { confirmerDeplacementTable } from "@/screens/service/order/FenetreDeplacerTable";
import { ouvrirCommande } from "@/writers/orders/commandes";
import { envoyerLignes } from "@/writers/orders/lignes";
import {
  envoyerCommandeCaisse,
  refuserEnvoiCaisse,
  retirerEnvoiCaisse,
  validerEnvoiCaisse,
} from "@/writers/service/envoisCaisse";

/**
 * The whole state of the generator. `commencer` sets it to the seed, so an evening can be played
 * again, provided the draws come in the same order.
 */
let etat = 1;
/** Below `n`; the same sequence for the same seed. */
function alea(n: number): number {
  // `Math.imul` keeps the exact low 32 bits of a product too large for a plain number, and the
  // mask keeps the state from going negative. From 1 the state becomes 1,103,527,590.
  etat = (Math.imul(etat, 1_103_515_245) + 12_345) & 0x7fffffff;
  // The low bits of such a generator repeat after a few draws, so eight are dropped: 1,103,527,590
  // leaves 4,310,654, and `alea(13)` gives 10.
  return (etat >>> 8) % n;
}
/**
 * An empty list gives undefined. It still draws once, with 1 in place of a modulo by zero.
 */
const parmi = <T>(liste: readonly T[]): T | undefined => liste[alea(liste.length || 1)];

/**
 * The state is fetched again after loading, as the one held before may be out of date.
 */
const lireDonnees = async () => {
  await donneesLocales.getState().charger();
  return donneesLocales.getState();
};

/**
 * Three beers at 650 for the price of two.
 */
const PROMO = { id: "promotion:lot", nom: "Trois pour deux", quantite: 3, prix: 1_300 };
/**
 * One to three at a time, so the lot can be reached by one line or by several together.
 */
const bieres = () => ({
  produitId: "produit:p2-3",
  nom: "Bière",
  prix: 650,
  station: "bar",
  qte: 1 + alea(3),
  promoLot: [PROMO],
});
/**
 * The default is drawn anew at each call: 2 gives `Plat 2` at 2,000.
 */
const plats = (n = 1 + alea(3)) => ({
  produitId: `produit:p0-${n}`,
  nom: `Plat ${n}`,
  prix: 1_000 * n,
  station: "cuisine",
  qte: 1 + alea(2),
});

/**
 * Who signs what is written; `commencer` must set it before anything is played.
 */
let parId: IdPersonne = "";

/**
 * Pays a share of what remains, rounded up: 1,301 in two parts takes 651. The remainder is
 * computed from freshly loaded data, and a bill with nothing left to pay is passed over.
 */
async function encaisser(commandeId: string, part = 1): Promise<void> {
  const { reste } = totauxCommande(await lireDonnees(), commandeId);
  if (!reste) return;
  const encaissement = encaissementEssai(commandeId, documentEssai<Utilisateur>({ _id: parId }), {
    montant: Math.ceil(reste / part),
  });
  await enregistrerEncaissement(encaissement, {}, nouvelleTentative());
}

/**
 * Handles the first order waiting at the till and tells whether there was one, which is how
 * `solder` knows when to stop.
 */
async function valider(): Promise<boolean> {
  const donnees = await lireDonnees();
  const [envoi] = envoisEnAttenteCaisse(donnees);
  if (!envoi) return false;
  const { articles = [], repriseDe, table } = envoi;
  // An order that was taken back and sent again may hold articles that had already left with the
  // first sending. It is then refused whole as a duplicate; otherwise all its articles are kept.
  if (articlesDejaPartis(donnees, repriseDe, articles).length)
    await refuserEnvoiCaisse(donnees, envoi, {
      motif: "Commande en double",
      libelle: table,
      caissierId: parId,
    });
  else await validerEnvoiCaisse(donnees, envoi, { gardes: articles, libelle: table, caissierId: parId });
  return true;
}

/** Something that waits at the till is refused, or taken back and sent again. */
async function revenirSurEnvoi(): Promise<void> {
  const donnees = await lireDonnees();
  const envoi = parmi(envoisEnAttenteCaisse(donnees));
  const commande = envoi && commandeParId(donnees, envoi.commandeId);
  if (!commande) return;
  const { _id: repriseDe, articles = [], table } = envoi;
  // 1 refuses, 0 takes back and sends again.
  if (alea(2))
    return refuserEnvoiCaisse(donnees, envoi, {
      motif: "Erreur de saisie",
      libelle: table,
      caissierId: parId,
    });
  // Taken back before the new sending, which has an id of its own and names the old one in
  // `repriseDe`, so that `valider` can spot what went out twice.
  await retirerEnvoiCaisse(donnees, envoi, parId);
  await envoyerCommandeCaisse(commande, articles, {
    id: tirerId("envoi_caisse"),
    libelle: "",
    parId,
    repriseDe,
  });
}

/** Devices in touch may set about the same thing: the later one is told so, and goes on with something else. */
const DEJA_FAIT = /^(La caisse a déjà traité cet envoi|Une de ces additions vient d’être)/;

/**
 * Draws one gesture and plays it on a bill chosen by chance. The data is a snapshot: another
 * device may act meanwhile, which `soiree.agir` tolerates for the known messages.
 */
async function agir(caisse: boolean): Promise<void> {
  const donnees = await lireDonnees();
  const tables = donnees.tables.slice(0, 5);
  const addition = parmi(tablesSalle(donnees).flatMap(({ additions }) => additions));
  // Without a bill the only thing to do is open one, and no gesture is drawn. Other devices draw 0
  // to 6; the till draws up to 12, where 7 handles a waiting order, 8 pays half and 9 to 12 pay in
  // full.
  const geste = addition ? alea(caisse ? 13 : 7) : 0;
  if (!addition || geste === 0) {
    const { _id: tableId = "" } = parmi(tables) ?? {};
    const ouverte = await ouvrirCommande(
      tableId,
      parId,
      prochainNumeroTable(donnees, tableId),
      tirerId("commande"),
    );
    await envoyerLignes(ouverte, [plats()], { parId, prefixe: tirerId("ligne") });
  } else if (geste <= 2)
    await envoyerLignes(addition, [bieres(), plats()], { parId, prefixe: tirerId("ligne") });
  else if (geste === 3) {
    const cible = parmi(tables);
    if (cible) await confirmerDeplacementTable(addition, "", cible, tirerId("transfert"));
  } else if (geste === 4) {
    const autre = parmi(additionsAReunir(donnees, addition._id));
    // A bill that is already closed isn't joined to another.
    if (autre && !estCloturee(donnees, addition._id)) await reunirAdditions(autre.commande, addition, "");
  } else if (geste === 5)
    await envoyerCommandeCaisse(addition, [plats()], { id: tirerId("envoi_caisse"), libelle: "", parId });
  else if (geste === 6) await revenirSurEnvoi();
  else if (geste === 7) await valider();
  else await encaisser(addition._id, geste === 8 ? 2 : 1);
}

/**
 * `commencer` comes first; `agir` is then called as often as wished, `solder` ends the evening,
 * and `chiffres` gives totals to compare.
 */
export const soiree = {
  commencer(utilisateurId: IdPersonne, graine: number) {
    parId = utilisateurId;
    etat = graine;
    // The staff must already be in the store, since nothing is loaded here.
    const membre = donneesLocales.getState().utilisateurs.find(({ _id }) => _id === parId);
    if (!membre) throw new Error(`${parId} is not of the staff.`);
    connecter(membre);
  },

  /** One thing that happens at a table; the till alone takes money. */
  agir: (caisse: boolean) =>
    agir(caisse).catch((echec: Error) => {
      // Anything but the two known messages is a real failure and goes on to the caller.
      if (!DEJA_FAIT.test(echec.message)) throw echec;
    }),

  /** What the till does before it closes: every bill that it sees is paid. */
  async solder() {
    // Waiting orders come before the bills, because accepting one can add to what a table owes.
    while (await valider());
    // The list is read again after each bill. The loop ends because a bill is either paid or, with
    // nothing left to pay, freed; one that did neither would come back for ever.
    for (
      let due = additionsEnCours(await lireDonnees())[0];
      due;
      due = additionsEnCours(await lireDonnees())[0]
    )
      if (totauxCommande(donneesLocales.getState(), due._id).reste > 0) await encaisser(due._id);
      else await libererTable(due, "");
  },

  async chiffres() {
    const donnees = await lireDonnees();
    // Orders that were joined lead to the same main order, and the set counts it once, so a joined
    // bill isn't added twice.
    const additions = new Set(donnees.commandes.map(({ _id }) => commandePrincipale(donnees, _id)));
    // Sales come from the orders, takings from the payments and `tickets` from the receipts: three
    // separate sources that can be held against each other.
    return {
      vendu: sommeChamp(
        [...additions].map((id) => totauxCommande(donnees, id)),
        "net",
      ),
      encaisse: sommeMontants(donnees.paiements),
      tickets: sommeChamp(donnees.tickets, "net"),
      enCours: additionsEnCours(donnees).length,
    };
  },
};
