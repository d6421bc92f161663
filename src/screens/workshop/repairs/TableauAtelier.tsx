/*
 * Draws the jobs now in the workshop as cards sorted by urgency and grouped by column. The search
 * and the sort are applied once, and each layout uses that same result. A wide screen shows the
 * columns side by side; a narrow one shows a column chosen by tab, or one flat list during a
 * search. A card only reports its job id, which TableauAtelier turns into a window to open.
 */
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { grouper } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { dateCourte } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import {
  type ColonneAtelier,
  colonneTravail,
  estDepot,
  libelleStatutTravail,
  parUrgence,
  TITRES_COLONNES_ATELIER,
  TONS_STATUT_TRAVAIL,
} from "@/domain/workshop/suiviTravail";
import { type EtatTravail, travailCorrespond, travauxPresents } from "@/domain/workshop/travaux";
import { TexteVide } from "@/ui/blocks/EtatVide";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Onglets } from "@/ui/blocks/Onglets";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import type { ProprietesOnglet } from "./proprietesOnglet";

/**
 * The order of the keys in the titles table is the order of the columns and of the tabs. The cast
 * is needed because Object.keys is typed as plain strings.
 */
const COLONNES = Object.keys(TITRES_COLONNES_ATELIER) as ColonneAtelier[];

/** What is in the house, in four columns; on a phone, one at a time. */
export function TableauAtelier({ recherche, ouvrir }: ProprietesOnglet) {
  const donnees = useListes();
  const large = useEcranLarge();
  // Matters only on a narrow screen, but is held here, so the chosen tab survives a search or a
  // change of width.
  const [choisie, setChoisie] = useState<ColonneAtelier>("recus");
  // Washes are left out before sorting, so neither the columns nor the tab counts include them.
  const presents = travauxPresents(donnees)
    .filter((travail) => !travail.lavage && travailCorrespond(travail, recherche))
    .sort(parUrgence);
  const colonnes = grouper(presents, colonneTravail);
  const ouvrirTravail = (travailId: string) => ouvrir({ genre: "travail", travailId });
  // The title is passed only on a wide screen, since on a narrow one the tab already gives the
  // name and the count. A column with no group gets an empty list.
  const colonne = (id: ColonneAtelier) => (
    <Colonne
      key={id}
      titre={large ? TITRES_COLONNES_ATELIER[id] : undefined}
      travaux={colonnes.get(id) ?? []}
      onOuvrir={ouvrirTravail}
    />
  );
  // Tested before the search: on a wide screen a search thins out the columns in place rather than
  // merging them.
  if (large) return <div className="grid grid-cols-4 items-start gap-3">{COLONNES.map(colonne)}</div>;
  // What is looked for may stand in any of them.
  if (recherche) return <Colonne titre={undefined} travaux={presents} onOuvrir={ouvrirTravail} />;
  return (
    <>
      <Onglets
        libelle={traduire("Colonnes de l’atelier")}
        valeur={choisie}
        onChange={setChoisie}
        options={COLONNES.map((id) => ({
          id,
          libelle: TITRES_COLONNES_ATELIER[id],
          compte: colonnes.get(id)?.length ?? 0,
        }))}
      />
      {colonne(choisie)}
    </>
  );
}

interface ProprietesColonne {
  /**
   * Undefined when something else names the list; both the heading and the section's aria-label
   * then go away.
   */
  titre: string | undefined;
  travaux: readonly EtatTravail[];
  onOuvrir: (travailId: string) => void;
}

function Colonne({ titre, travaux, onOuvrir }: ProprietesColonne) {
  // Only `debut` is drawn as cards, with `suite` placed after them. The heading counts `travaux`,
  // so its number is the full one even when part of the list is not drawn yet.
  const { debut, suite } = useListeProgressive(travaux);
  return (
    <section aria-label={titre} className="flex min-w-0 flex-col gap-2 rounded-xl lg:bg-surface-2 lg:p-2">
      {titre && (
        <h2 className="flex items-center justify-between px-1.5 py-1 text-petit font-semibold">
          {titre}
          <span className="chiffres font-normal text-encre-3">{travaux.length}</span>
        </h2>
      )}
      <ul className="flex flex-col gap-2">
        {debut.map((travail) => (
          <li key={travail._id}>
            <CarteTravail travail={travail} onOuvrir={onOuvrir} />
          </li>
        ))}
        {suite}
      </ul>
      {!travaux.length && <TexteVide>{traduire("Rien ici")}</TexteVide>}
    </section>
  );
}

interface ProprietesCarte {
  travail: EtatTravail;
  onOuvrir: (travailId: string) => void;
}

/**
 * Shared by the board and the finished tab, so it must cope with jobs that no longer belong to a
 * column.
 */
export function CarteTravail({ travail, onOuvrir }: ProprietesCarte) {
  const donnees = useListes();
  const { secteur } = useReglagesCourants();
  const aujourdhui = jourLocal(useMaintenant(60_000));
  const { _id, numero, objet, reference, client, statut, technicienId, promisLe, emplacement } = travail;
  const colonne = colonneTravail(travail);
  // Late means promised before today, still in a column and not yet ready. A job promised on the
  // 3rd turns red on the 4th, not on the 3rd, because the comparison is strict. One without a
  // column is not marked late, however old its promise.
  const enRetard = !!promisLe && promisLe < aujourdhui && !!colonne && colonne !== "prets";
  return (
    <button
      type="button"
      onClick={() => onOuvrir(_id)}
      className="carte flex w-full min-w-0 flex-col gap-1.5 p-3 text-left transition-colors hover:border-trait-fort hover:bg-surface-2"
    >
      <span className="flex w-full items-start justify-between gap-2">
        <span className="min-w-0">
          <span className="block leading-5 font-semibold wrap-anywhere">{objet}</span>
          <span className="chiffres block text-xs text-encre-3">{joindre(numero, reference)}</span>
        </span>
        <Pastille ton={TONS_STATUT_TRAVAIL[statut]}>
          {libelleStatutTravail(statut, estDepot(secteur))}
        </Pastille>
      </span>
      <span className="flex w-full flex-wrap items-baseline justify-between gap-x-2 text-petit">
        <span className="min-w-0 truncate text-encre-2">{client.nom}</span>
        {promisLe && (
          <span className={classes("chiffres", enRetard ? "font-medium text-danger" : "text-encre-3")}>
            {dateCourte(promisLe)}
          </span>
        )}
      </span>
      {(technicienId || emplacement) && (
        <span className="text-xs text-encre-3">
          {joindre(technicienId && nomUtilisateur(donnees, technicienId), emplacement)}
        </span>
      )}
    </button>
  );
}
