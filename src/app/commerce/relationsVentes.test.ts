/*
 * Checks the till by selling the same goods in two ways that should leave the same trace:
 * cancelled or not sold, paid in parts or at once, joined or single. A draw gives purchases,
 * advantages and payment choices; `commencer` turns them into an order, which the relation then
 * pays, cancels or returns. Orders are handed on by id, so totals and tickets are read back
 * through `lire` when a step needs them. Order matters, since a return asks for the ticket of a
 * paid order. Some relations compare computed figures through `ecarts` instead of two histories.
 */
import "@/core/data/navigateurEssai";
import { vi } from "vitest";
import { tirerId } from "@/core/data/ecrireDocument";
import { sommeDe } from "@/core/data/listes";
import { retourPossible } from "@/dialogs/till/enregistrerRetourTicket";
import { comptesClients } from "@/domain/customers/comptesClients";
import { etatAddition } from "@/domain/orders/calculEncaissement";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { ticketDeCommande } from "@/domain/payments/ticketDeCommande";
import { basculerExpress, suivreExpress } from "@/domain/workshop/travailSaisi";
import { paniersEnAttente } from "@/screens/sale/counter/attente";
import { enregistrerPanier } from "@/screens/sale/counter/enregistrerPanier";
import { etatVente } from "@/screens/sale/counter/etatVente";
import { mettreEnAttente, reprendrePanier } from "@/screens/sale/counter/PaniersEnAttente";
import { enregistrerReglement } from "@/writers/customers/clients";
import { reunirCommandes } from "@/writers/orders/commandes";
import {
  type Achat,
  type Avantage,
  accorder,
  ajouter,
  annuler,
  assurer,
  avancer,
  CLIENT,
  enTrop,
  estSeance,
  faire,
  Impossible,
  lire,
  MATIN,
  ouvrir,
  payer,
  QUI,
  QUOI,
  rendre,
  ticketDe,
  vendre,
} from "./boutiqueEssai";
import { comparer, ecarts, liste, parmi, relation, type Tirer, type Vue, voir } from "./relationsEssai";

vi.mock("@/core/data/bases", () => import("@/core/data/basesMemoireEssai"));

/**
 * One drawn sale, which the relations read in their own way: `rendu` is a return in some, and in
 * others picks between cancelling and returning, or between a full and a half payment.
 */
interface Vente {
  achats: Achat[];
  /** Which article is taken off, or comes back. */
  rang: number;
  avantages: Avantage[];
  /** Payments before the last. */
  facons: ("montant" | "articles" | "personnes")[];
  rendu: boolean;
  assure: boolean;
}

/** `remises`: percents off single articles too; `genres`: what the bill may get. */
const tirerVente =
  (remises: boolean, ...genres: Avantage["genre"][]) =>
  (tirer: Tirer): Vente => ({
    achats: liste(
      1,
      3,
      () => ({
        quoi: parmi(tirer, ...QUOI),
        qte: 1 + tirer(3),
        ...(remises && !tirer(3) && { taux: parmi(tirer, 10, 20, 50) }),
      }),
      tirer,
    ),
    rang: tirer(3),
    avantages: genres.length
      ? liste(0, 2, () => ({ genre: parmi(tirer, ...genres), valeur: parmi(tirer, 5, 10, 20) }), tirer)
      : [],
    facons: liste(0, 3, () => parmi(tirer, "montant", "articles", "personnes"), tirer),
    rendu: !tirer(2),
    assure: !tirer(2),
  });

const genresAvantages = ({ avantages, achats }: Vente) => [
  achats.some(({ taux }) => taux),
  avantages.map(({ genre }) => genre),
];

/**
 * Lines are known by the part of their name before the first " · ". A pack of water starts with
 * "eau" too, so names holding "Pack" are kept out when loose water is meant.
 */
const estDe = (achat: Achat) => (nom: string) =>
  achat.quoi === "pack"
    ? nom.startsWith("eau · Pack")
    : nom.split(" · ")[0] === achat.quoi && !nom.includes("Pack");

/** Points are earned by whole steps, and what moves none isn't noted. */
const FIDELITE = /^points|^spent/;

async function commencer({ achats, avantages }: Pick<Vente, "achats" | "avantages">): Promise<string> {
  const commandeId = await vendre(achats);
  for (const avantage of avantages) await accorder(commandeId, avantage);
  return commandeId;
}

/** Without every article of the kind that goes. */
function separer({ achats, rang }: Vente): { ote: Achat; reste: Achat[] } {
  // `rang` may point past the list, which leaves `ote` undefined and ends in Impossible below.
  const ote = achats[rang];
  // Pain, coupe, pain with rank 0 leaves coupe alone: cancelling goes by name, so both bread lines
  // leave together and neither may stay in the rest.
  const reste = achats.filter(({ quoi }) => quoi !== ote?.quoi);
  if (!ote || !reste.length) throw new Impossible("nothing goes, or all does");
  return { ote, reste };
}

// The advantages are granted on the full bill but must end up as if granted on the rest, so they
// have to be worked out anew once the article is gone.
relation(
  "cancelled before payment = never sold",
  tirerVente(false, "somme", "points", "seance", "pourcent"),
  async (cas) => {
    const { ote, reste } = separer(cas);
    return comparer(
      async () => {
        const commandeId = await commencer(cas);
        await annuler(commandeId, estDe(ote));
        await payer(commandeId);
      },
      async () => payer(await commencer({ ...cas, achats: reste })),
    );
  },
  genresAvantages,
);

relation(
  "a discount on an article goes with it",
  (tirer) => ({ ...tirerVente(false)(tirer), taux: parmi(tirer, 10, 20, 50) }),
  async ({ taux, ...cas }) => {
    const { ote, reste } = separer(cas);
    // The discounted article is put back once, even if its kind was drawn twice, since `reste`
    // holds none of that kind.
    const achats = [...reste, { ...ote, taux }];
    return comparer(
      async () => {
        const commandeId = await vendre(achats);
        // `rendu` picks the path: pay and bring the article back, or cancel it before any payment.
        // Both should leave no trace of its discount.
        if (cas.rendu) await payer(commandeId);
        if (cas.rendu)
          await rendre(ticketDe(commandeId), (nom, possible) => (estDe(ote)(nom) ? possible : 0));
        else await annuler(commandeId, estDe(ote));
        await payer(commandeId);
      },
      async () => payer(await vendre(reste)),
      FIDELITE,
    );
  },
  ({ rendu }) => rendu,
);

relation(
  "cancelled after a first payment = never sold",
  tirerVente(false, "somme", "seance"),
  async (cas) => {
    const { ote, reste } = separer(cas);
    return comparer(
      async () => {
        const commandeId = await commencer(cas);
        // The amount is read before the article goes. When `rendu` is set the bill is paid in
        // full, otherwise by half rounded up: 1001 gives 501.
        const { reste: du } = totauxCommande(lire(), commandeId);
        // A device that knew of no payment may cancel an article of a bill that has its ticket.
        await payer(commandeId, { montant: cas.rendu ? du : Math.ceil(du / 2) });
        await annuler(commandeId, estDe(ote));
        await payer(commandeId);
        // The first payment may exceed what the remaining articles cost, and that excess has to go
        // back. With 1500 paid and articles worth 1000 kept, 500 is too much.
        if (totauxCommande(lire(), commandeId).enTrop) await rendre(ticketDe(commandeId), enTrop);
      },
      async () => payer(await commencer({ ...cas, achats: reste })),
      // The ticket had shared a sum out among goods and services.
      cas.rendu && cas.avantages.length ? /^account 70/ : undefined,
    );
  },
  genresAvantages,
);

relation(
  "sold and returned = nothing sold",
  tirerVente(true, "pourcent", "somme", "points", "seance"),
  async (cas) =>
    comparer(
      async () => {
        const commandeId = await commencer(cas);
        // The client is named so that loyalty points take part in the sale, and the return has to
        // undo them as well.
        await payer(commandeId, { clientFidele: CLIENT });
        await rendre(ticketDe(commandeId));
      },
      async () => {},
    ),
  genresAvantages,
);

relation(
  "brought back one by one = brought back at once",
  tirerVente(true, "pourcent", "somme", "points", "seance"),
  async (cas) => {
    const vendu = async () => {
      const commandeId = await commencer(cas);
      if (cas.assure) await assurer(commandeId);
      await payer(commandeId, { clientFidele: CLIENT });
      return ticketDe(commandeId);
    };
    return comparer(
      async () => {
        const ticket = await vendu();
        // Read again after each return, since a return lowers what is still possible; the loop
        // ends when nothing is left above 0.
        const restants = () =>
          retourPossible(lire(), ticket, "").retournables.filter(({ possible }) => possible > 0);
        for (let [un] = restants(); un; [un] = restants()) {
          const { ligne } = un;
          // One piece at a time, or what is left if that is less than one: 0.5 possible gives 0.5.
          // The match is by name, so two lines of one name each give a piece.
          await rendre(ticket, (nom, possible) => (nom === ligne.nom ? Math.min(1, possible) : 0));
        }
      },
      async () => rendre(await vendu()),
      /^spent/,
    );
  },
  (cas) => [cas.assure, ...genresAvantages(cas)],
);

relation(
  "two bills joined = one bill",
  tirerVente(true, "pourcent", "somme", "seance"),
  async ({ achats, avantages, rendu }) => {
    const [premier, ...autres] = achats;
    if (!premier || !autres.length) throw new Impossible("one bill");
    // A wholesale price, and the pieces of a pack, look at one line.
    if (new Set(achats.map(({ quoi }) => quoi)).size < achats.length) throw new Impossible("on one line");
    // Advantages are granted after the joining, so that they weigh on the whole bill as they do in
    // the single one.
    const finir = async (commandeId: string) => {
      for (const avantage of avantages) await accorder(commandeId, avantage);
      await payer(commandeId, { montant: Math.ceil(totauxCommande(lire(), commandeId).reste / 2) });
      if (totauxCommande(lire(), commandeId).reste) await payer(commandeId);
      if (rendu) await rendre(ticketDe(commandeId), (_nom, possible) => Math.min(1, possible));
    };
    return comparer(
      async () => {
        // `dans` is opened first and receives the lines; `commandeId` is the bill that is merged
        // into it, so the sale goes on with `dans`.
        const [dans, commandeId] = [await vendre([premier]), await vendre(autres)];
        await faire(() => reunirCommandes(lire(), { commandeId, dans, detail: "" }, QUI));
        await finir(dans);
      },
      async () => finir(await vendre(achats)),
      FIDELITE,
    );
  },
  genresAvantages,
);

// Percents alone are drawn here: 10 off the whole, less the returned article at 10 off, is the
// rest at 10 off. A fixed sum wouldn't split that way.
relation(
  "a part returned = the rest sold",
  tirerVente(false, "pourcent"),
  async (cas) => {
    const { ote, reste } = separer(cas);
    return comparer(
      async () => {
        const commandeId = await commencer(cas);
        await payer(commandeId);
        await rendre(ticketDe(commandeId), (nom, possible) => (estDe(ote)(nom) ? possible : 0));
      },
      async () => payer(await commencer({ ...cas, achats: reste })),
      FIDELITE,
    );
  },
  genresAvantages,
);

/** Sessions of the client's package pay what they can of a service. */
async function soigner(quoi: string, qte: number): Promise<string> {
  const commandeId = await commencer({
    achats: [{ quoi, qte }],
    avantages: [{ genre: "seance", valeur: 1 }],
  });
  await payer(commandeId);
  return commandeId;
}

const tirerSoins = (tirer: Tirer) => ({ quoi: parmi(tirer, "coupe", "soin"), qte: 1 + tirer(4) });

relation(
  "what money paid of a service comes back before what the last session of a package paid",
  tirerSoins,
  async ({ quoi, qte }) =>
    comparer(
      async () => {
        // A package holds 12 sessions, so 11 used leave one. With `qte` 2, three services are
        // sold: one takes the last session and money pays two. Returning two must give back the
        // money and leave the session spent.
        await soigner("soin", 11);
        await rendre(ticketDe(await soigner(quoi, qte + 1)), () => qte);
      },
      async () => {
        await soigner("soin", 11);
        await soigner(quoi, 1);
      },
      FIDELITE,
    ),
);

relation(
  "a package that is given back keeps the price of the sessions that it paid",
  tirerSoins,
  async ({ quoi, qte }) => {
    await ouvrir();
    const { drawer = 0 } = voir();
    await soigner(quoi, qte);
    // The package is found by its line, the first that carries `forfait`, and is returned through
    // the ticket of the order that sold it.
    const { commandeId = "", nom, prix = 0 } = lire().lignes.find(({ forfait }) => forfait) ?? {};
    await rendre(ticketDe(commandeId), (rendu, possible) => (rendu === nom ? possible : 0));
    // The refund is the unused share: 3 sessions used of 12 on a price of 12000 give back 9000 and
    // keep 3000. The services are paid by sessions, so no other cash should move.
    return ecarts({ drawer: voir().drawer ?? 0 }, { drawer: Number(drawer) - (prix * (12 - qte)) / 12 });
  },
);

relation(
  "articles cost together what they cost apart",
  tirerVente(true, "seance"),
  async ({ achats, avantages }) => {
    if (new Set(achats.map(({ quoi }) => quoi)).size < achats.length) throw new Impossible("on one line");
    const seance = avantages.slice(0, 1);
    return comparer(
      async () => payer(await commencer({ achats, avantages: seance })),
      async () => {
        // The session goes along just with an article it can pay for, as it would on the common
        // bill.
        for (const achat of achats)
          await payer(await commencer({ achats: [achat], avantages: estSeance(achat) ? seance : [] }));
      },
      FIDELITE,
    );
  },
  ({ achats, avantages }) => [achats.some((achat) => estSeance(achat) && achat.taux), avantages.length > 0],
);

relation(
  "a part off an article is a part of what it costs",
  (tirer) => ({ quoi: parmi(tirer, ...QUOI), qte: 1 + tirer(6), part: parmi(tirer, 10, 20, 50) }),
  async ({ part: taux, ...achat }) => {
    // Opens the shop anew for each sale, so that the first can't weigh on the second through what
    // it left behind.
    const total = async (un: Achat) => {
      await ouvrir();
      const commandeId = await vendre([un]);
      return totauxCommande(lire(), commandeId).net;
    };
    const [entier, net] = [await total(achat), await total({ ...achat, taux })];
    const attendu = Math.round((entier * (100 - taux)) / 100);
    return ecarts({ total: net }, { total: attendu });
  },
  ({ quoi }) => quoi,
);

relation(
  "who pays by articles pays what they cost alone",
  tirerVente(true, "pourcent", "seance"),
  async ({ achats, avantages, assure }) => {
    if (new Set(achats.map(({ quoi }) => quoi)).size < achats.length) throw new Impossible("on one line");
    const [avantage] = avantages;
    const seuls: Vue = {};
    for (const achat of achats) {
      await ouvrir();
      // A percent cuts the price of any article, while a session counts for a service it fits and
      // is left out elsewhere.
      const sien = avantage && (avantage.genre === "pourcent" || estSeance(achat)) ? [avantage] : [];
      const commandeId = await commencer({ achats: [achat], avantages: sien });
      if (assure && totauxCommande(lire(), commandeId).net) await assurer(commandeId);
      seuls[achat.quoi] = totauxCommande(lire(), commandeId).reste;
    }
    await ouvrir();
    const commandeId = await commencer({ achats, avantages: avantages.slice(0, 1) });
    if (assure && totauxCommande(lire(), commandeId).net) await assurer(commandeId);
    const payes: Vue = {};
    for (const achat of achats) {
      // Read again before each payment, because the one before changed what is left and which
      // lines are still to pay.
      const { reste, aPayer } = etatAddition(lire(), commandeId);
      const sienne = aPayer.find(({ ligne }) => !ligne.parentId && estDe(achat)(ligne.nom));
      const quantites = sienne && { [sienne.ligne._id]: sienne.qte };
      // Nothing is charged when the bill is already settled or the line is no longer to pay; 0 is
      // noted then, to be compared with the price alone.
      payes[achat.quoi] = reste && quantites ? await payer(commandeId, { facon: "articles", quantites }) : 0;
    }
    return ecarts(payes, seuls);
  },
  genresAvantages,
);

relation(
  "paid in parts = paid at once",
  tirerVente(true, "pourcent", "somme", "points", "seance"),
  async (cas) => {
    const finir = async (commandeId: string) => {
      await payer(commandeId, { clientFidele: CLIENT });
      if (cas.rendu) await rendre(ticketDe(commandeId), (_nom, possible) => Math.min(1, possible));
    };
    return comparer(
      async () => {
        const commandeId = await commencer(cas);
        for (const facon of cas.facons) {
          const { reste, aPayer } = etatAddition(lire(), commandeId);
          const [a] = aPayer.filter(({ ligne }) => ligne.prix > 0);
          // Stops when under 3 is left, too little for three people to give one each, or when no
          // line with a price remains.
          if (reste < 3 || !a) break;
          const quantites = { [a.ligne._id]: a.qte };
          // The same part carries the figures for the three ways of paying; `facon` tells which
          // one is meant.
          const part = {
            facon,
            quantites,
            montant: Math.ceil(reste / 2),
            personnes: 3,
            clientFidele: CLIENT,
          };
          await payer(commandeId, part);
        }
        // The last part may have ended it.
        if (ticketDeCommande(lire().tickets, commandeId).ticket) {
          // `finir` would ask for payment again, so a bill that has its ticket goes straight to
          // the return.
          if (cas.rendu) await rendre(ticketDe(commandeId), (_nom, possible) => Math.min(1, possible));
        } else await finir(commandeId);
      },
      async () => finir(await commencer(cas)),
    );
  },
  genresAvantages,
);

relation(
  "on the client's account and settled = paid at once",
  tirerVente(true, "pourcent", "somme", "seance"),
  async (cas) =>
    comparer(
      async () => {
        const commandeId = await commencer(cas);
        await payer(commandeId, { mode: "ardoise", clientFidele: CLIENT });
        // Returned as credit, before the debt is read below, so that the client settles what is
        // owed after the return and not the full bill.
        if (cas.rendu) await rendre(ticketDe(commandeId), (_nom, possible) => Math.min(1, possible), "avoir");
        const montant = comptesClients(lire()).get(CLIENT)?.du ?? 0;
        const recu = {
          clientId: CLIENT,
          montant,
          mode: "especes",
          caissierId: QUI,
          sessionId: "session:1",
        } as const;
        // Sessions or a sum off may leave no debt, and then there is no payment to write.
        if (montant > 0) await faire(() => enregistrerReglement(recu, "", tirerId("reglement")));
      },
      async () => {
        const commandeId = await commencer(cas);
        await payer(commandeId, { clientFidele: CLIENT });
        if (cas.rendu) await rendre(ticketDe(commandeId), (_nom, possible) => Math.min(1, possible));
      },
    ),
  genresAvantages,
);

relation("an insurer bears its part of what was kept", tirerVente(false), async (cas) => {
  const { ote, reste } = separer(cas);
  return comparer(
    async () => {
      const commandeId = await vendre(cas.achats, undefined);
      await assurer(commandeId);
      // Cancelled before payment or returned after it: both ways the insurer's part, set on the
      // full bill, must shrink to what was kept.
      if (!cas.rendu) await annuler(commandeId, estDe(ote));
      await payer(commandeId);
      if (cas.rendu) await rendre(ticketDe(commandeId), (nom, possible) => (estDe(ote)(nom) ? possible : 0));
      else if (totauxCommande(lire(), commandeId).enTrop) await rendre(ticketDe(commandeId), enTrop);
    },
    async () => {
      const commandeId = await vendre(reste, undefined);
      await assurer(commandeId);
      await payer(commandeId);
    },
  );
});

relation(
  "set aside and taken up again = not set aside",
  (tirer) => ({
    ...tirerVente(false, "pourcent", "seance")(tirer),
    ecrits: liste(1, 3, () => parmi(tirer, 0, 1, 2), tirer),
  }),
  async ({ ecrits, ...cas }) => {
    // A wholesale price looks at one line.
    if (cas.achats.some(({ quoi }) => quoi === "riz")) throw new Impossible("wholesale");
    const finir = async () => {
      const commandeId = (await faire(enregistrerPanier)) ?? "";
      for (const avantage of cas.avantages) await accorder(commandeId, avantage);
      await payer(commandeId);
    };
    return comparer(
      async () => {
        etatVente.setState({ clientId: CLIENT });
        for (const [rang, achat] of cas.achats.entries()) {
          await ajouter(achat);
          // 1 saves the order midway, 2 sets it aside and takes it up again, 0 goes straight on. A
          // list shorter than the purchases gives undefined, which acts like 0.
          if (ecrits[rang] === 1) await faire(enregistrerPanier);
          if (ecrits[rang] !== 2) continue;
          await faire(mettreEnAttente);
          await faire(() => reprendrePanier(paniersEnAttente(lire())[0]?._id ?? ""));
        }
        await finir();
      },
      async () => {
        etatVente.setState({ clientId: CLIENT });
        for (const achat of cas.achats) await ajouter(achat);
        await finir();
      },
    );
  },
);

relation(
  "an evening is the same across midnight and the end of the day",
  tirerVente(true, "pourcent", "seance"),
  async (cas) => {
    const soiree = async (debut: string) => {
      await ouvrir(debut);
      const commandeId = await commencer(cas);
      // In seconds, so 20 minutes. From 22:30 UTC the payments fall at 22:50 and 23:10 and the
      // return at 23:30; on a clock one hour ahead, midnight passes between the two payments.
      avancer(20 * 60);
      await payer(commandeId, { montant: Math.ceil(totauxCommande(lire(), commandeId).reste / 2) });
      avancer(20 * 60);
      if (!ticketDeCommande(lire().tickets, commandeId).ticket) await payer(commandeId);
      avancer(20 * 60);
      if (cas.rendu) await rendre(ticketDe(commandeId), (_nom, possible) => Math.min(1, possible));
      return voir();
    };
    const jour = await soiree(MATIN);
    const minuit = ecarts(jour, await soiree("2027-03-31T22:30:00.000Z"));
    // Merging keeps a difference found in either evening; for the same key the later one shows.
    return { ...minuit, ...ecarts(jour, await soiree("2027-04-01T03:30:00.000Z")) };
  },
);

relation(
  "an express job costs half as much again, whatever is added after",
  (tirer) => liste(2, 4, () => 500 * (1 + tirer(9)), tirer),
  async (prix) => {
    const lignes = prix.map((un, i) => ({ cle: `${i}`, nom: `${i}`, prix: un, qte: 1, qtePrix: 1 }));
    const total = (un: readonly { prix?: number }[]) => sommeDe(un, (ligne) => ligne.prix ?? 0);
    const premiere = basculerExpress(lignes.slice(0, 1), "express");
    // The first line was made express alone; the former list is passed with the new one so that
    // lines added later can take the surcharge too.
    const toutes = suivreExpress(premiere, [...premiere, ...lignes.slice(1)]);
    const ecart = total(basculerExpress(lignes, "express")) - total(toutes);
    // A gap of up to 25 either way passes, so 26 is reported.
    return Math.abs(ecart) > 25 ? ecarts({ surcharge: ecart }, {}) : {};
  },
);
