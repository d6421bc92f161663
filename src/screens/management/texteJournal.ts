import { LIBELLES_ROLES } from "@/core/access/libellesRoles";
import { collectionDe } from "@/core/data/collections";
import type { Audit } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import type { Jour } from "@/core/data/documents/formes";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { LIBELLES_MODES } from "@/core/settings/moyensPaiement";
import { joindre } from "@/core/settings/textes";
import { TABLE_COMPTOIR } from "@/domain/orders/commandes";

/** Amounts that were written before the currency was known, as "1500 F"; the tail of "12 500 F" is none. */
const MONTANTS_BRUTS = /(?<!\d|\d[\s.,])(\d+) F(?!\w)/g;
const enDevise = (texte: string) =>
  texte.replace(MONTANTS_BRUTS, (_, montant) => formaterMontant(Number(montant)));

/** "2 article(s)", in any language. */
const PLURIELS = /\b(\d+) ([^\s()]+)\(s\)/g;
const JOURS = /\b\d{4}-\d\d-\d\d\b/g;

/** "1500 F (momo) · Awa", "Awa (caissier)": writers note the code of a mode or of a role in brackets. */
const ENTRE_PARENTHESES = /^(.+?) \((\w+)\)( · .*)?$/s;
const LIBELLES_CODES: readonly [RegExp, Readonly<Record<string, string>>][] = [
  [/^(paiement$|ardoise\.reglement$|client\.)/, LIBELLES_MODES],
  [/^utilisateur\./, LIBELLES_ROLES],
];

/** How many parts come before the reason, which may have some of its own. */
const PARTS_AVANT_MOTIF: Readonly<Record<string, number>> = {
  "caisse.entree": 1,
  "caisse.sortie": 1,
  "personnel.sortie": 1,
  retour: 3,
  "seance.fin": 3,
};

function traduireDetail(detail: string, action: string): string {
  const avant = PARTS_AVANT_MOTIF[action];
  if (!avant) return traduire(detail);
  const parts = detail.split(" · ");
  return joindre(...parts.slice(0, avant), traduire(parts.slice(avant).join(" · ")));
}

/** What a writer noted in French, in the language and the currency of the screen. */
export function texteJournal(detail: string, action = ""): string {
  if (!detail) return "";
  const [, libelles = {}] = LIBELLES_CODES.find(([actions]) => actions.test(action)) ?? [];
  const [, debut = "", code = "", suite = ""] = ENTRE_PARENTHESES.exec(detail) ?? [];
  if (Object.hasOwn(libelles, code)) return `${enDevise(debut)} · ${libelles[code]}${suite}`;
  return enDevise(traduireDetail(detail, action))
    .replace(" — ", " · ")
    .replace(PLURIELS, (_, n, mot) => `${n} ${mot}${Number(n) > 1 ? "s" : ""}`)
    .replace(JOURS, (jour) => dateCourte(jour as Jour));
}

/** Whatever names a record: a quote has a number and a client, a table a name, a repair an object. */
interface Nommee {
  numero?: unknown;
  nom?: string;
  titre?: string;
  objet?: string;
  client?: { nom?: string };
}

/** A record as people call it; one that this device no longer holds keeps its id. */
function nomFiche(listes: Collections, id: string): string {
  if (id === TABLE_COMPTOIR) return traduire("Comptoir");
  const collection = collectionDe(id);
  const fiche = collection && indexerParId<{ _id: string }>(listes[collection]).get(id);
  const { numero, nom, titre, objet, client } = (fiche ?? {}) as Nommee;
  return joindre(numero ? String(numero) : "", nom ?? titre ?? objet ?? client?.nom) || id;
}

/** Writers note the id of a record whose name may still change, alone or before something else. */
export function detailEvenementJournal(
  listes: Collections,
  { action, detail = "" }: Pick<Audit, "action" | "detail">,
): string {
  const [premier = "", ...suite] = detail.split(" · ");
  return texteJournal([nomFiche(listes, premier), ...suite].join(" · "), action);
}
