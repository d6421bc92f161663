/*
 * Shows the activity journal as a table, newest entries first, with a search over what the rows
 * say. Working out the text of an entry is the slow part, so each text is kept in a map that the
 * search and a reading in slices share. That reading starts when the tab opens, and the typed
 * filter applies once it has ended. The rows come from the lists through `chercherJournal`, and
 * the small components draw their cells.
 */
import { ScrollText } from "lucide-react";
import { useDeferredValue, useEffect, useMemo, useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { Audit } from "@/core/data/documents/caisse";
import type { Collections } from "@/core/data/documents/collections";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDate, formaterHeure } from "@/core/settings/dates";
import { formaterEntier } from "@/core/settings/formats";
import { sansAccents } from "@/core/settings/textes";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { parTranches } from "@/ui/blocks/apresAffichage";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { evenementJournal } from "./evenementsJournal";
import { detailEvenementJournal } from "./texteJournal";

/** What each entry is searched by, as long as the journal is open: there may be a hundred thousand. */
type Textes = WeakMap<Audit, string>;

/**
 * Joins the label, the detail and the person's name, and stores the result under the entry itself.
 * An entry that comes back as a new object is worked out again. The map being weak, it doesn't
 * keep alive entries that nothing else holds.
 */
function texteCherche(listes: Collections, audit: Audit, textes: Textes): string {
  const connu = textes.get(audit);
  if (connu !== undefined) return connu;
  const { libelle } = evenementJournal(audit.action);
  const detail = detailEvenementJournal(listes, audit);
  // The search text goes through `sansAccents` as well, and the two must be treated alike or
  // `includes` would miss matches. The spaces keep the end of one part from running into the start
  // of the next.
  const texte = sansAccents(`${libelle} ${detail} ${nomUtilisateur(listes, audit.parId)}`);
  textes.set(audit, texte);
  return texte;
}

/** Reads them all ahead of the first search. */
function* lireTextes(listes: Collections, textes: Textes) {
  // The useful result is the filled map, so the generator yields no value. Stopping after each
  // entry lets whoever runs it pause or give up between any two of them.
  for (const audit of listes.audits) {
    texteCherche(listes, audit, textes);
    yield;
  }
}

/** The newest entries first. */
export function chercherJournal(
  listes: Collections,
  filtre: string,
  textes: Textes = new WeakMap(),
): readonly Audit[] {
  // An empty filter skips the texts altogether, so the full journal costs a copy and no reading.
  const cherche = sansAccents(filtre);
  const { audits } = listes;
  const trouves = cherche
    ? audits.filter((audit) => texteCherche(listes, audit, textes).includes(cherche))
    : [...audits];
  // `reverse` works in place. Both branches above give a new array, filter or copy, so the shared
  // list keeps its order: entries 1, 2, 3 are shown as 3, 2, 1 and stay 1, 2, 3 in the lists.
  return trouves.reverse();
}

/**
 * The name and the user are looked up apart: when no user has this id, the avatar, which needs a
 * role, is left out and the name stands alone.
 */
function Personne({ audit: { parId } }: { audit: Audit }) {
  const listes = useListes();
  const nom = nomUtilisateur(listes, parId);
  const auteur = indexerParId(listes.utilisateurs).get(parId);
  return (
    <span className="flex min-w-0 items-center gap-2">
      {auteur && <AvatarRole nom={nom} role={auteur.role} taille="xs" />}
      <span className="min-w-0 truncate">{nom}</span>
    </span>
  );
}

/**
 * The label comes from the same lookup as the searched text, so a word read in this cell can be
 * searched for.
 */
function Evenement({ audit: { action } }: { audit: Audit }) {
  const { libelle, icone, ton } = evenementJournal(action);
  return (
    <Pastille ton={ton} icone={icone}>
      <span className="truncate">{libelle}</span>
    </Pastille>
  );
}

/**
 * A component and not a plain call in the column, because it uses a hook.
 */
const Detail = ({ audit }: { audit: Audit }) => detailEvenementJournal(useListes(), audit);

/**
 * Kept outside the component so that the table gets the same array at each render. Cells that need
 * the lists are components of their own, as `cellule` receives only the entry.
 */
const COLONNES: readonly Colonne<Audit>[] = [
  {
    cle: "date",
    titre: traduire("Date"),
    largeur: 6,
    carte: "valeur",
    cellule: ({ creeLe }) => (
      <span className="chiffres block leading-4.5">
        {formaterHeure(creeLe)}
        <span className="block text-xs text-encre-3">
          {formaterDate(creeLe, { day: "numeric", month: "short" })}
        </span>
      </span>
    ),
  },
  {
    cle: "personne",
    titre: traduire("Personne"),
    largeur: 12,
    carte: "sousTitre",
    cellule: (audit) => <Personne audit={audit} />,
  },
  {
    cle: "action",
    titre: traduire("Action"),
    largeur: 15,
    carte: "titre",
    cellule: (audit) => <Evenement audit={audit} />,
  },
  { cle: "detail", titre: traduire("Détail"), cellule: (audit) => <Detail audit={audit} /> },
  {
    cle: "appareil",
    titre: traduire("Appareil"),
    largeur: 9,
    carte: "absente",
    // An entry without a device leaves the cell empty.
    cellule: ({ appareil }) => appareil && <span className="font-mono text-xs">{traduire(appareil)}</span>,
  },
];

const cleLigne = ({ _id }: Audit) => _id;

export function OngletJournal() {
  const listes = useListes();
  const [filtre, setFiltre] = useState("");
  // The initial function runs once, so one map serves as long as the tab is mounted. A new map at
  // each render would lose the texts and start the reading again, as the effect depends on it.
  const [textes] = useState<Textes>(() => new WeakMap());
  // Turns true when the reading ahead ends, whether it succeeded or failed.
  const [lus, setLus] = useState(false);
  // Keys show at once, however long the journal takes to follow.
  const applique = useDeferredValue(lus ? filtre : "");
  // Someone who types "vente" during the reading sees the word in the field while `applique` is
  // still empty and the whole journal stays listed. Once `lus` is true, the deferred value follows
  // and the rows are filtered, at a lower priority than the keys.
  const lignes = useMemo(() => chercherJournal(listes, applique, textes), [listes, applique, textes]);
  // Reads the lists as they stand when the tab opens. Entries that arrive later are not part of
  // this pass; `texteCherche` works out their text when a search first meets them. Closing the tab
  // sets `ferme`, which the sliced reading asks about.
  useEffect(() => {
    let ferme = false;
    const finir = () => setLus(true);
    // `finir` stands for both outcomes: if a failed reading left `lus` false, the filter would
    // never apply.
    parTranches(lireTextes(donneesLocales.getState(), textes), () => ferme).then(finir, finir);
    return () => {
      ferme = true;
    };
  }, [textes]);
  // The first of the list is the oldest, since the display reverses it, and it gives the date the
  // count starts from. In an empty journal it is undefined and the count is not shown.
  const [premier] = listes.audits;
  return (
    <CadreCarte className="overflow-clip">
      <Tableau
        libelle={traduire("Journal d'activité")}
        outils={{
          recherche: {
            valeur: filtre,
            onChange: setFiltre,
            placeholder: traduire("Filtrer par action, personne, détail"),
          },
          actions: premier && (
            <span className="text-xs text-encre-3 max-sm:hidden">
              {traduirePluriel(
                listes.audits.length,
                "{n} événement depuis le {date}",
                "{n} événements depuis le {date}",
                {
                  n: formaterEntier(listes.audits.length),
                  date: formaterDate(premier.creeLe, { day: "numeric", month: "long" }),
                },
              )}
            </span>
          ),
        }}
        colonnes={COLONNES}
        lignes={lignes}
        cle={cleLigne}
        vide={
          <EtatVide
            icone={ScrollText}
            titre={
              filtre ? traduire("Aucun événement correspondant") : traduire("Aucune activité enregistrée")
            }
          />
        }
      />
    </CadreCarte>
  );
}
