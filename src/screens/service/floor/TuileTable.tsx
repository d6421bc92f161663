/*
 * Draws one table of the room as a button: its name and a badge on top, a drawing in the middle,
 * the bill or the reservation at the foot. TuileTable gets the badge from signeTable and the
 * colours of frame and drawing from etatTable; both read the same `info`, but rank its facts
 * separately. An open `commande` decides which foot is shown. Nothing here holds state, so a tile
 * follows entirely from its props.
 */
import { Clock, UserRound } from "lucide-react";
import type { ReactNode } from "react";
import type { Role } from "@/core/data/documents/catalogue";
import type { EnvoiCaisse } from "@/core/data/documents/ventes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { formatDuree } from "@/core/settings/fuseaux";
import { premierMot } from "@/core/settings/textes";
import { nomTable } from "@/domain/orders/libellesCommandes";
import type { TableSalle } from "@/domain/service/tablesSalle";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes, type Icone, type Ton } from "@/ui/theme/classes";

export interface ProprietesTuile {
  info: TableSalle;
  /** One of the bills is the signed-in person's. */
  mienne: boolean;
  /** Labels of the bills, when there are several. */
  noms: readonly string[];
  /** Who opened the first bill. */
  serveur: string;
  role?: Role;
  /** Since the first bill was opened. */
  minutes: number;
  /** Orders and calls that customers sent from the table. */
  qr?: number;
  /** What waits at the till for this table. */
  caisse?: readonly Pick<EnvoiCaisse, "nature">[];
  /**
   * On a free table its time takes the place of the number of seats in the badge. Once a bill is
   * open, it shows only at the foot.
   */
  reservation?: { heure: string; nom: string };
  onClick: () => void;
}

interface Signe {
  ton?: Ton;
  texte: ReactNode;
  /** Something waits for somebody. */
  vif?: boolean;
  icone?: Icone;
  /**
   * For a sign whose visible text is a bare number: it becomes the tooltip and is repeated for
   * screen readers.
   */
  titre?: string;
}

/** The one thing to know about a table, the most pressing first. */
export function signeTable({ info, qr = 0, caisse = [], reservation }: ProprietesTuile): Signe {
  const { table, additions, pretes } = info;
  // The order of these tests is the priority, and the first match returns. With one QR call and
  // two ready dishes the badge says "QR · 1"; the dishes show once `qr` is back to 0.
  if (qr > 0) return { ton: "info", texte: traduire("QR · {n}", { n: qr }), vif: true };
  if (pretes > 0)
    return { ton: "succes", texte: traduirePluriel(pretes, "{n} prêt", "{n} prêts"), vif: true };
  // Searches the whole list, so an order waiting at the till wins even when a request for the bill
  // comes before it.
  if (caisse.some(({ nature }) => nature === "commande"))
    return { ton: "laiton", texte: traduire("À la caisse"), vif: true };
  // Any entry left at this point is of another nature than "commande".
  if (caisse.length > 0) return { ton: "alerte", texte: traduire("Addition demandée"), vif: true };
  // `vif: false` isn't the same as leaving it out: false gives the badge a still dot, true a
  // pulsing one, and undefined none, as for a reserved or free table.
  if (additions.length > 1)
    return {
      ton: "laiton",
      texte: traduirePluriel(additions.length, "{n} addition", "{n} additions"),
      vif: false,
    };
  if (additions.length === 1) return { ton: "laiton", texte: traduire("Occupée"), vif: false };
  if (reservation) return { ton: "info", texte: reservation.heure, icone: Clock };
  // Nothing to report, so the badge falls back to the seats. `texte` stays a number here, and the
  // title carries the words.
  return {
    texte: table.places,
    icone: UserRound,
    titre: traduirePluriel(table.places, "{n} place", "{n} places"),
  };
}

export type EtatTable = "libre" | "occupee" | "prete";

/**
 * Ready dishes come before the open bill. A table without a `commande` can therefore still be
 * "prete": its frame is that of ready dishes while its foot is PiedLibre's.
 */
const etatTable = ({ commande, pretes }: TableSalle): EtatTable => {
  if (pretes > 0) return "prete";
  return commande ? "occupee" : "libre";
};

/**
 * Keyed by every EtatTable, so a new state doesn't compile until it has a frame here and colours
 * in TONS_DESSIN.
 */
const CADRES: Readonly<Record<EtatTable, string>> = {
  libre: "border-trait hover:border-trait-fort",
  occupee: "border-laiton/55 hover:border-laiton",
  prete: "border-succes/55 hover:border-succes",
};

export function TuileTable(proprietes: ProprietesTuile) {
  const { info, onClick } = proprietes;
  const { table, commande } = info;
  // Takes all the props, because the sign also depends on the calls, the till and the reservation,
  // which etatTable doesn't look at.
  const { ton, texte, vif, icone, titre } = signeTable(proprietes);
  const etat = etatTable(info);
  return (
    <button
      type="button"
      onClick={onClick}
      className={classes(
        "flex min-h-45 min-w-0 flex-col justify-between gap-y-2 serre:min-h-32 max-sm:min-h-24 rounded-2xl border bg-surface p-3 text-left shadow-carte transition-colors sm:p-4",
        CADRES[etat],
      )}
    >
      <span className="flex w-full flex-wrap items-start justify-between gap-x-2 gap-y-1">
        <span className="min-w-0 text-lg leading-6 font-semibold wrap-anywhere">{nomTable(table.nom)}</span>
        <Pastille
          ton={ton}
          icone={icone}
          title={titre}
          point={vif === false}
          className="chiffres h-auto min-h-6 whitespace-normal"
        >
          {vif && <PointPulse className="bg-current" />}
          {texte}
          {titre && <span className="sr-only">{titre}</span>}
        </Pastille>
      </span>
      {/* A phone shows more tables without. */}
      <span className="flex w-full grow items-center justify-center py-0.5 max-sm:hidden serre:-my-1">
        <DessinTable places={table.places} etat={etat} />
      </span>
      {commande ? <PiedOccupee {...proprietes} /> : <PiedLibre {...proprietes} />}
    </button>
  );
}

function PiedOccupee({ info, noms, reservation, mienne, serveur, role, minutes }: ProprietesTuile) {
  // The minimum is measured against `brut`, while the amount shown at the foot is `total`; the two
  // aren't interchangeable.
  const { total, brut, table } = info;
  // A table without a minimum counts as 0, which hides the line about it.
  const { minimum = 0 } = table;
  // With a minimum of 10 000 and a `brut` of 7 000, 3 000 remain. At exactly 10 000 the difference
  // is 0 and the minimum counts as reached; beyond that it is negative and never shown.
  const manque = minimum - brut;
  return (
    <span className="flex w-full flex-col gap-1.5">
      {noms.length > 1 && <span className="truncate text-xs leading-4 text-encre-2">{noms.join(" · ")}</span>}
      {minimum > 0 && (
        <span className={classes("chiffres text-xs leading-4", manque > 0 ? "text-alerte" : "text-succes")}>
          {manque > 0
            ? traduire("Minimum {montant} · reste {reste}", {
                montant: montantDansPhrase(minimum),
                reste: montantDansPhrase(manque),
              })
            : traduire("Minimum atteint")}
        </span>
      )}
      {reservation && (
        <span className="text-xs leading-4 text-info">
          {traduire("Réservée à {heure}", { heure: reservation.heure })} · {reservation.nom}
        </span>
      )}
      <span className="flex flex-wrap items-center justify-between gap-x-2 gap-y-1">
        <Montant valeur={total} className="text-lg leading-6 font-semibold" />
        <span className="chiffres flex min-w-0 items-center gap-1.5 text-xs leading-4 text-encre-3">
          {role && <AvatarRole nom={serveur} role={role} taille="xs" />}
          <span className="truncate">
            {mienne ? traduire("Vous") : premierMot(serveur)} · {formatDuree(minutes)}
          </span>
        </span>
      </span>
    </span>
  );
}

/**
 * A reservation hides both other texts. Without one, ready dishes give "Réglé"; otherwise the left
 * side is false and `||` falls through to "Libre".
 */
const PiedLibre = ({ info, reservation }: ProprietesTuile) => (
  <span className="flex min-h-6 flex-col justify-end text-petit leading-4.5 text-encre-3">
    {reservation ? (
      <>
        {traduire("Réservée à {heure}", { heure: reservation.heure })}
        <span className="truncate">{reservation.nom}</span>
      </>
    ) : (
      // Its guests have paid and wait for their dishes.
      (info.pretes > 0 && traduire("Réglé")) || traduire("Libre")
    )}
  </span>
);

const TONS_DESSIN: Readonly<Record<EtatTable, { table: string; chaise: string }>> = {
  libre: { table: "fill-surface-2/70 stroke-trait-fort/60", chaise: "fill-trait-fort/60" },
  occupee: { table: "fill-laiton/15 stroke-laiton/75", chaise: "fill-laiton/60" },
  prete: { table: "fill-succes/15 stroke-succes/75", chaise: "fill-succes/60" },
};

/**
 * Width of a chair, in units of the drawing's viewBox.
 */
const CHAISE = 11;
/**
 * Distance from the left edge of one chair to that of the next, which leaves a gap of 5 between
 * them.
 */
const PAS = 16;

/** A table seen from above, its chairs along two sides. */
function DessinTable({ places, etat }: { places: number; etat: EtatTable }) {
  // Keeps the drawing between 1 and 12 chairs: a table of 20 shows 12, and one with 0 places still
  // shows one. The badge gives the real number.
  const chaises = Math.min(12, Math.max(1, places));
  // An odd chair goes to the upper side: 5 chairs make 3 above and 2 below.
  const dessus = Math.ceil(chaises / 2);
  // Follows the upper row, which is never the shorter one. At least two steps are counted, so a
  // table for one is as wide as a table for four: 2 × 16 + 10 = 42.
  const largeur = Math.max(dessus, 2) * PAS + 10;
  const tons = TONS_DESSIN[etat];
  const rangee = (nombre: number, y: number) => {
    // Centres the row. The gap after the last chair doesn't count, so two chairs take 16 × 2 − 5 =
    // 27 units and start at (42 − 27) / 2 = 7.5. A row of 0 draws nothing.
    const debut = (largeur - (PAS * nombre - (PAS - CHAISE))) / 2;
    return Array.from({ length: nombre }, (_, i) => (
      <rect
        key={`${y} ${i}`}
        x={debut + PAS * i}
        y={y}
        width={CHAISE}
        height={5}
        rx={2.5}
        className={tons.chaise}
      />
    ));
  };
  // The viewBox leaves 2 units on each side, as the outline of the table straddles its edge at 0
  // and would be cut off. Its height of 42 is the lower row at 37 plus chairs of 5.
  return (
    <svg aria-hidden="true" viewBox={`-2 0 ${largeur + 4} 42`} className="h-18 max-w-full serre:h-11">
      {rangee(dessus, 0)}
      <rect y={8.5} width={largeur} height={25} rx={7} strokeWidth={1.2} className={tons.table} />
      {rangee(chaises - dessus, 37)}
    </svg>
  );
}
