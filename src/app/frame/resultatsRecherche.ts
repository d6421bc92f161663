/*
 * Turns what is typed into one flat list of results, each with the function that opens it. The
 * links that the person may open act as the filter throughout: they are the pages searched, and
 * they decide which actions, clients, articles and tickets are looked at. Words are compared after
 * accents are folded, and every word must be found. An empty search stops early with actions and
 * pages; otherwise the groups are gathered one by one and joined in a fixed order. Folded texts of
 * articles and tickets are kept between calls.
 */
import { ArrowRight, ReceiptText, Tag, User } from "lucide-react";
import type { Collections } from "@/core/data/documents/collections";
import type { Ticket } from "@/core/data/documents/ventes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { joindre, replierAccents } from "@/core/settings/textes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { clientCorrespond } from "@/domain/customers/ficheClient";
import { codeLu } from "@/ui/forms/lecteurCodesBarres";
import type { Icone } from "@/ui/theme/classes";
import type { LienNavigation } from "./routesNavigation";

export interface ResultatRecherche {
  cle: string;
  groupe: string;
  libelle: string;
  icone: Icone;
  detail?: string;
  ouvrir: () => void;
}

export interface SourcesRecherche {
  donnees: Collections;
  /** Screens that the person may open: they decide what is searched. */
  liens: readonly LienNavigation[];
  aller: (vers: string) => void;
  /** Shows the invoice of a ticket. Without it tickets, which have no screen of their own, are not searched. */
  onFacture: (ticket: Ticket) => void;
}

const ACTIONS = [
  { libelle: traduire("Nouvelle vente"), si: "/vente", vers: "/vente" },
  { libelle: traduire("Ouvrir ou clôturer ma caisse"), si: "/caisse", vers: "/caisse" },
  { libelle: traduire("Articles à réapprovisionner"), si: "/stock", vers: "/stock?filtre=alerte" },
  {
    libelle: traduire("Préparer une commande fournisseur"),
    si: "/achats",
    vers: "/achats?onglet=commandes",
  },
  { libelle: traduire("Préparer un devis"), si: "/devis", vers: "/devis" },
  { libelle: traduire("Rapport du jour"), si: "/rapports", vers: "/rapports" },
];

/**
 * Limit for clients, articles and tickets, each on its own.
 */
const PAR_GROUPE = 5;
const PAGES_TROUVEES = 4;

/**
 * Keyed by the object itself, so an entry goes when its document is dropped. A document must be
 * replaced rather than changed in place, or its old text would still be searched.
 */
const replies = new WeakMap<object, string>();

/** Folding every name at each key would be felt with thousands of articles. */
function texteReplie(document: object, ...textes: (string | undefined)[]): string {
  let replie = replies.get(document);
  if (replie === undefined) {
    // The line break keeps fields apart: searched words contain no white space, so none can match
    // across the end of one field and the start of the next. Only the document is the key, so a
    // given document must come with the same fields each time.
    replie = replierAccents(textes.join("\n"));
    replies.set(document, replie);
  }
  return replie;
}

function premiers<T>(liste: Iterable<T>, garder: (element: T) => boolean): T[] {
  const trouves: T[] = [];
  for (const element of liste) {
    // push returns the new length, so the loop ends on the fifth match and the rest of the list
    // isn't tested.
    if (garder(element) && trouves.push(element) === PAR_GROUPE) break;
  }
  return trouves;
}

/**
 * Walks backwards without copying the list, and premiers stops it early. It counts on the newest
 * element being last.
 */
function* duPlusRecent<T>(liste: readonly T[]): Iterable<T> {
  for (let i = liste.length - 1; i >= 0; i--) yield liste[i] as T;
}

export function resultatsRecherche(recherche: string, sources: SourcesRecherche): ResultatRecherche[] {
  const { donnees, liens, aller, onFacture } = sources;
  const saisie = recherche.trim();
  const cherche = replierAccents(saisie);
  // An empty search gives one empty word, which every text contains, so all pages and allowed
  // actions pass the filters below.
  const mots = cherche.split(/\s+/);
  /** In any order, as at the counter. */
  const correspond = (texte: string) => mots.every((mot) => texte.includes(mot));
  // Read from the unfolded entry, because é and à can stand for digits here and folding would lose
  // them.
  const code = codeLu(saisie);
  const ouvre = (vers: string) => liens.some((lien) => lien.vers === vers);

  const pages = liens
    .filter(({ libelle }) => correspond(replierAccents(libelle)))
    .map(({ vers, libelle, icone }) => ({
      cle: `page:${vers}`,
      groupe: traduire("Pages"),
      libelle,
      icone,
      ouvrir: () => aller(vers),
    }));
  // The right is tested on si, since vers may carry a query that equals no link:
  // "/stock?filtre=alerte" needs "/stock".
  const actions = ACTIONS.filter(({ si, libelle }) => ouvre(si) && correspond(replierAccents(libelle))).map(
    ({ vers, libelle }) => ({
      cle: `action:${vers}`,
      groupe: traduire("Actions"),
      libelle,
      icone: ArrowRight,
      ouvrir: () => aller(vers),
    }),
  );
  // Here actions come first and pages aren't cut; once something is typed, pages lead and stop at
  // four.
  if (!cherche) return [...actions, ...pages];

  const clients = ouvre("/clients")
    ? premiers(
        comptesClients(donnees).values(),
        ({ client }) => client.actif && clientCorrespond(client, saisie),
      )
    : [];
  // The sale screen wins when both are open; the stock screen serves those who don't sell.
  const ecranArticles = ["/vente", "/stock"].find(ouvre);
  const articles = ecranArticles
    ? premiers(
        donnees.produits,
        (produit) =>
          produit.actif && (correspond(texteReplie(produit, produit.nom)) || produit.codeBarre === code),
      )
    : [];
  // One letter would match too many tickets to help, so this group starts at two.
  const tickets =
    ouvre("/rapports") && cherche.length >= 2
      ? premiers(duPlusRecent(donnees.tickets), (ticket) =>
          correspond(texteReplie(ticket, ticket.numero, ticket.client?.nom)),
        )
      : [];

  return [
    ...pages.slice(0, PAGES_TROUVEES),
    ...actions,
    ...clients.map(({ client: { _id, nom, telephone }, du }) => ({
      cle: `client:${_id}`,
      groupe: traduire("Clients"),
      libelle: nom,
      icone: User,
      detail: joindre(telephone, du > 0 && traduire("doit {montant}", { montant: formaterMontant(du) })),
      // Encoding keeps an id such as "client:a&b" in one parameter; a bare & would end it after
      // "a".
      ouvrir: () => aller(`/clients?client=${encodeURIComponent(_id)}`),
    })),
    ...articles.map(({ _id, nom, prix, categorieId }) => ({
      cle: `article:${_id}`,
      groupe: traduire("Articles"),
      libelle: nom,
      icone: Tag,
      detail: joindre(formaterMontant(prix), indexerParId(donnees.categories).get(categorieId)?.nom),
      // The screen is opened with the name as its search, not with the id. ecranArticles is set
      // whenever there is an article to map.
      ouvrir: () => aller(`${ecranArticles}?q=${encodeURIComponent(nom)}`),
    })),
    ...tickets.map((ticket) => ({
      cle: `ticket:${ticket._id}`,
      groupe: traduire("Tickets"),
      libelle: traduire("Ticket {numero}", { numero: ticket.numero }),
      icone: ReceiptText,
      detail: joindre(dateHeureCourte(ticket.creeLe), formaterMontant(ticket.net), ticket.client?.nom),
      ouvrir: () => onFacture(ticket),
    })),
  ];
}
