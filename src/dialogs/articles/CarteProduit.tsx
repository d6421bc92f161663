/*
 * Draws the card of an article in a sale grid as one button, and the badge that can lie over its
 * picture. The caller passes the figures; the card decides which of them to show. Until
 * `usePasseComplet` gives true, counts and stock text are held back and just the sold-out and
 * unavailable flags reach `etatStock`. That state gives the mark in the picture's corner, while
 * `ferme` greys the picture and changes the foot of the card. The reduction drives the percent
 * badge, the green price and the struck price together.
 */
import { Ban, Plus } from "lucide-react";
import type { ReactNode } from "react";
import { usePasseComplet } from "@/core/data/passeConnu";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { Montant } from "@/ui/blocks/Montant";
import { classes, type Icone, type Ton } from "@/ui/theme/classes";
import { VignetteArticle } from "./VignetteArticle";

/**
 * Background of the dot for each tone. The class names are written out in full because Tailwind
 * finds them by reading the source: a name glued together from the tone would get no style.
 */
const POINTS: Record<Ton, string> = {
  neutre: "bg-encre-3",
  laiton: "bg-laiton",
  succes: "bg-succes",
  alerte: "bg-alerte",
  danger: "bg-danger",
  info: "bg-info",
};
/**
 * Text colour for each tone. It can't be derived from `POINTS` by changing the prefix: `neutre` is
 * `encre-2` here and `encre-3` there.
 */
const TEXTES: Record<Ton, string> = {
  neutre: "text-encre-2",
  laiton: "text-laiton",
  succes: "text-succes",
  alerte: "text-alerte",
  danger: "text-danger",
  info: "text-info",
};

/**
 * `point` and `icone` are independent: with both, the dot comes before the icon.
 */
interface ProprietesPastille {
  ton?: Ton;
  point?: boolean;
  icone?: Icone;
  children: ReactNode;
  className?: string;
}

/** A small badge over the picture of a card: opaque, so that it reads on any photo. */
export const PastilleCarte = ({
  ton = "neutre",
  point = false,
  icone: Symbole,
  children,
  className,
}: ProprietesPastille) => (
  <span
    className={classes(
      "inline-flex h-5 max-w-full items-center gap-1 truncate rounded-full bg-surface/95 px-2 text-2xs leading-none font-medium shadow-carte",
      TEXTES[ton],
      className,
    )}
  >
    {point && <span className={classes("size-1.5 shrink-0 rounded-full", POINTS[ton])} />}
    {Symbole && <Symbole className="size-3" />}
    {children}
  </span>
);

interface ProprietesCarte {
  nom: string;
  photo?: string;
  teinteDe: string;
  categorie?: string;
  /** A text is shown unchanged. */
  prix: number | string;
  /** Price before a promotion. */
  prixNormal?: number;
  /**
   * Green line under the price. It doesn't depend on `prixNormal`, so it also shows when there is
   * no percent to announce.
   */
  promotion?: string;
  /** A `PastilleCarte`. */
  pastille?: ReactNode;
  detail?: string;
  /** Units left worth announcing, once all sales are known; 0 when the list holds them all. */
  reste?: number;
  /**
   * Shown to the right of the price, and dropped when a struck price takes that place.
   */
  stock?: string;
  /** The stock is followed. */
  suivi?: boolean;
  /**
   * Units in the current sale. Above 0 the border turns brass and, unless the card is closed, the
   * foot shows the count.
   */
  dansPanier?: number;
  epuise?: boolean;
  /**
   * Disables the button, which `epuise` alone doesn't do.
   */
  indisponible?: boolean;
  onClick: () => void;
}

/** Whole percent; 0 when there is nothing to announce. */
const reductionPourcent = (prix: number | string, prixNormal = 0): number =>
  typeof prix === "number" && prixNormal > prix ? Math.round((1 - prix / prixNormal) * 100) : 0;

/**
 * Picks one state, the first that applies, so the order matters: an article both sold out and
 * unavailable reads "Épuisé".
 */
function etatStock({
  epuise,
  indisponible,
  reste,
  suivi,
  dansPanier = 0,
}: Pick<ProprietesCarte, "epuise" | "indisponible" | "reste" | "suivi" | "dansPanier">) {
  if (epuise) return { ton: "danger", texte: traduire("Épuisé") } as const;
  if (indisponible) return { ton: "danger", texte: traduire("Indisponible") } as const;
  // Nothing is left because this sale holds it: with `reste` 0 and `dansPanier` 3 the card says
  // "Tout est pris".
  if (reste !== undefined && reste <= 0 && dansPanier > 0)
    return { ton: "alerte", texte: traduire("Tout est pris") } as const;
  // `Number.isFinite` keeps an unlimited quantity from being announced as a number; it goes on to
  // the next case, as an undefined `reste` does.
  if (reste && reste > 0 && Number.isFinite(reste))
    return { ton: "alerte", texte: traduire("Plus que {n}", { n: reste }) } as const;
  // Undefined means no mark at all, for an article whose stock isn't followed.
  return suivi ? ({ ton: "succes", texte: traduire("Disponible") } as const) : undefined;
}

/** An article to tap in a sale grid. A card that is only sold out can be touched: the caller answers. */
export function CarteProduit(proprietes: ProprietesCarte) {
  const { nom, photo, teinteDe, categorie, prix, prixNormal, promotion, pastille, detail } = proprietes;
  // These defaults serve the card alone. `etatStock` gets the raw properties below and sets its
  // own default for `dansPanier`.
  const { dansPanier = 0, epuise = false, indisponible = false, onClick } = proprietes;
  const complet = usePasseComplet();
  // False while the past is incomplete, which React renders as nothing.
  const stock = complet && proprietes.stock;
  // A price of 750 instead of 1000 gives 25. One of 998 gives 0.2, rounded to 0, and then neither
  // the badge nor the struck price appears. A text price gives 0 too.
  const reduction = reductionPourcent(prix, prixNormal);
  // With the short form `suivi` is missing as well, so before all sales are known there is no
  // green dot: the result is a red badge or nothing.
  const etat = etatStock(complet ? proprietes : { epuise, indisponible });
  const ferme = epuise || indisponible;
  return (
    <button
      type="button"
      disabled={indisponible}
      onClick={onClick}
      className={classes(
        "group flex h-full w-full min-w-0 flex-col overflow-hidden rounded-xl border bg-surface text-left shadow-carte transition-[border-color,transform] duration-100 active:scale-98",
        dansPanier > 0 ? "border-laiton ring-1 ring-laiton/40" : "border-trait hover:border-trait-fort",
      )}
    >
      <span className="relative block w-full shrink-0">
        <VignetteArticle
          nom={nom}
          photo={photo}
          teinteDe={teinteDe}
          categorie={categorie}
          className={classes("h-22 w-full serre:h-17", ferme && "opacity-45 grayscale")}
        />
        {reduction > 0 && (
          <PastilleCarte ton="succes" className="absolute top-1.5 left-1.5 font-semibold">
            −{reduction} %
          </PastilleCarte>
        )}
        {etat?.ton === "succes" ? (
          // Nearly all are: what isn't has to stand out.
          <span
            title={etat.texte}
            className="absolute top-2 right-2 size-2.5 rounded-full bg-succes ring-2 ring-surface"
          >
            <span className="sr-only">{etat.texte}</span>
          </span>
        ) : (
          etat && (
            <PastilleCarte ton={etat.ton} point className="absolute top-1.5 right-1.5">
              {etat.texte}
            </PastilleCarte>
          )
        )}
        {pastille && (
          <span className="absolute bottom-1.5 left-1.5 flex max-w-[calc(100%-0.75rem)]">{pastille}</span>
        )}
      </span>
      <span className="flex min-h-0 w-full flex-1 flex-col px-3 pt-2">
        <span className="line-clamp-2 text-petit leading-4.5 font-medium wrap-anywhere">{nom}</span>
        {detail && <span className="truncate text-xs leading-4.5 text-encre-3">{detail}</span>}
        <span className="mt-auto flex items-baseline gap-2 pt-1">
          <span
            className={classes(
              "chiffres text-titre leading-5 font-semibold whitespace-nowrap",
              reduction > 0 && "text-succes",
            )}
          >
            {typeof prix === "number" ? formaterMontant(prix) : prix}
          </span>
          {reduction > 0 && prixNormal ? (
            <s className="truncate text-xs text-encre-3">
              <Montant valeur={prixNormal} />
            </s>
          ) : (
            stock && <span className="ml-auto truncate text-xs text-encre-3">{stock}</span>
          )}
        </span>
        {promotion && <span className="truncate text-xs leading-4 text-succes">{promotion}</span>}
      </span>
      <span
        className={classes(
          "mx-3 mt-1.5 flex h-8 shrink-0 items-center gap-1.5 border-t border-trait text-xs font-medium",
          !ferme && dansPanier > 0 ? "text-laiton" : "text-encre-3 group-hover:text-encre-2",
        )}
      >
        {ferme ? <Ban className="size-3.5" /> : <Plus className="size-3.5" />}
        {ferme
          ? epuise
            ? traduire("Épuisé")
            : traduire("Indisponible")
          : dansPanier > 0
            ? traduire("Ajouter encore")
            : traduire("Ajouter")}
        {!ferme && dansPanier > 0 && (
          <span className="chiffres ml-auto grid h-5 min-w-5 place-items-center rounded-full bg-laiton px-1.5 text-2xs leading-none font-bold text-laiton-encre">
            {formaterNombre(dansPanier)}
          </span>
        )}
      </span>
    </button>
  );
}
