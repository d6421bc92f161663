/*
 * Draws one card of the report: a header, dated rows, then sums on a tinted background. The caller
 * describes the content as a section and supplies `moment`, which decides how an instant is
 * written, so the same card serves a day and a month. A long section starts folded behind a
 * button, and an empty one shrinks to its header.
 */
import { type ReactNode, useState } from "react";
import { traduirePluriel } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes, type Icone, type Ton } from "@/ui/theme/classes";

export interface LigneRapport {
  /** When it happened; a sum has no moment of its own. */
  creeLe?: string;
  titre: string;
  detail?: string;
  /** Of a dot before the title. */
  couleur?: string;
  pastille?: { texte: string; ton: Ton };
  /** With its sign when it is `signe`. */
  montant?: number;
  signe?: boolean;
}

/**
 * Plain data apart from the subtitle: sections can be built away from any component and spread
 * into the card.
 */
export interface SectionRapport {
  icone: Icone;
  titre: string;
  sousTitre?: ReactNode;
  /** Under the title when nothing happened. */
  vide: string;
  lignes: readonly LigneRapport[];
  /** Under the rows. */
  sommes?: readonly LigneRapport[];
}

/**
 * Sums count as content: a section with no rows but one sum is not empty and keeps its list.
 */
export const estVide = ({ lignes, sommes }: SectionRapport): boolean => !lignes.length && !sommes?.length;

/** Rows of a list that show at first: the page is gone through with a thumb. */
const MONTREES = 5;

interface Proprietes extends SectionRapport {
  actions?: ReactNode;
  /** Writes when something happened. */
  moment: (instant: string) => string;
}

/** What a period holds of one kind. Without any, only its title stands. */
export function CarteRapport({ actions, moment, ...section }: Proprietes) {
  // `section` holds everything but `actions` and `moment`, which is just what `estVide` takes.
  const { icone, titre, sousTitre, vide, lignes, sommes = [] } = section;
  // Nothing here sets it back to false. The card folds again only when it is mounted anew, as the
  // report screen does when its period changes.
  const [entier, setEntier] = useState(false);
  // A card never folds to hide a single row, since the button would take the room of that row.
  // With 6 rows, 6 > 6 is false and all show; with 7, five show and the button offers the 2
  // others.
  const cachees = lignes.length > MONTREES + 1 && !entier ? lignes.length - MONTREES : 0;
  // When empty, `vide` replaces the subtitle, and the header loses its border because no list
  // follows.
  const videe = estVide(section);
  return (
    <CadreCarte className="min-w-0 overflow-hidden">
      <EnteteCarte
        icone={icone}
        titre={titre}
        sousTitre={videe ? vide : sousTitre}
        actions={actions}
        className={videe ? "border-b-0" : undefined}
      />
      {!videe && (
        <ul className="divide-y divide-trait">
          {cachees > 0 ? (
            <>
              <Lignes lignes={lignes.slice(0, MONTREES)} moment={moment} />
              <li className="flex justify-center">
                <Bouton variante="fantome" onClick={() => setEntier(true)}>
                  {traduirePluriel(cachees, "Voir {n} autre", "Voir les {n} autres")}
                </Bouton>
              </li>
            </>
          ) : (
            <Lignes lignes={lignes} moment={moment} />
          )}
          {sommes.map((somme, rang) => (
            <Ligne key={rang} ligne={somme} moment={moment} somme />
          ))}
        </ul>
      )}
    </CadreCarte>
  );
}

/**
 * Keys are positions, as rows have no id; this holds because a row keeps no state of its own.
 */
function Lignes({ lignes, moment }: Pick<Proprietes, "lignes" | "moment">) {
  // `debut` are the rows drawn here, and `suite` has to follow them inside the same list.
  const { debut, suite } = useListeProgressive(lignes);
  return (
    <>
      {debut.map((ligne, rang) => (
        <Ligne key={rang} ligne={ligne} moment={moment} />
      ))}
      {suite}
    </>
  );
}

interface ProprietesLigne extends Pick<Proprietes, "moment"> {
  ligne: LigneRapport;
  somme?: boolean;
}

/**
 * An amount of 0 is shown; only an undefined one leaves the place blank. A negative amount turns
 * red whether or not `signe` is set.
 */
function Ligne({ ligne, moment, somme = false }: ProprietesLigne) {
  const { creeLe, titre, detail, couleur, pastille, montant, signe = false } = ligne;
  return (
    <li className={classes("flex items-baseline gap-3 px-4 py-2.5 text-petit", somme && "bg-surface-2")}>
      {creeLe && <span className="chiffres w-12 shrink-0 text-xs text-encre-3">{moment(creeLe)}</span>}
      <div className="min-w-0 flex-1">
        <p className="flex flex-wrap items-center gap-x-2 gap-y-1 font-medium">
          {couleur && (
            <span
              aria-hidden="true"
              className="size-2.5 shrink-0 rounded-full"
              style={{ background: couleur }}
            />
          )}
          <span className="min-w-0 wrap-anywhere">{titre}</span>
          {pastille && <Pastille ton={pastille.ton}>{pastille.texte}</Pastille>}
        </p>
        {detail && <p className="text-xs leading-4.5 text-encre-3 wrap-anywhere">{detail}</p>}
      </div>
      {montant !== undefined && (
        <Montant
          valeur={montant}
          signe={signe}
          className={classes("shrink-0 font-semibold", montant < 0 && "text-danger")}
        />
      )}
    </li>
  );
}
