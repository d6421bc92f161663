/*
 * Lists what a purchase request asks for and lets each quantity be typed, stepped by one or taken
 * off. The list belongs to the caller: a change builds a new array in which only the line
 * concerned is replaced, found by identity, and hands it to onChange. The rows keep no state of
 * their own. Before the lines are stored, lignesDemandees strips what only the form needs.
 */
import { Minus, Plus, Trash2 } from "lucide-react";
import { useStore } from "zustand";
import type { LigneDemandeAchat } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { QUANTITE_MAXIMUM } from "@/domain/purchasing/demandesAchat";
import { uniteAccordee } from "@/domain/stock/unites";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { classes } from "@/ui/theme/classes";

/**
 * A request line as the form holds it. The way back is lignesDemandees, which drops cle and turns
 * an undefined quantity into 0.
 */
export interface LigneDemandeSaisie extends Omit<LigneDemandeAchat, "quantite"> {
  /**
   * React key of the row. It must be unique in the list and stay the same while the line is
   * edited, or the field would be mounted again and lose the focus.
   */
  cle: string;
  /**
   * Undefined and 0 differ on screen: only 0 strikes the name through, as for a line taken off but
   * kept in sight.
   */
  quantite: number | undefined;
}

/** The lines that ask for something. */
export const lignesDemandees = (lignes: readonly LigneDemandeSaisie[]): LigneDemandeAchat[] =>
  lignes.map(({ cle, quantite = 0, ...ligne }) => ({ ...ligne, quantite }));

interface Proprietes {
  lignes: readonly LigneDemandeSaisie[];
  onChange: (lignes: readonly LigneDemandeSaisie[]) => void;
  /** What is taken off stays in sight, at nothing. */
  garderRetirees?: boolean;
}

/** What is asked for, with its quantity under the finger. */
export const LignesDemande = ({ lignes, onChange, garderRetirees = false }: Proprietes) => (
  <ul className="divide-y divide-trait rounded-xl border border-trait">
    {lignes.map((ligne) => (
      <Ligne
        key={ligne.cle}
        ligne={ligne}
        onQuantite={(quantite) => onChange(lignes.map((une) => (une === ligne ? { ...une, quantite } : une)))}
        onRetirer={() =>
          onChange(
            garderRetirees
              ? lignes.map((une) => (une === ligne ? { ...une, quantite: 0 } : une))
              : lignes.filter((une) => une !== ligne),
          )
        }
      />
    ))}
  </ul>
);

interface ProprietesLigne {
  ligne: LigneDemandeSaisie;
  /**
   * Takes the new quantity itself, not the difference.
   */
  onQuantite: (quantite: number | undefined) => void;
  /**
   * The list decides what this means: the line is dropped, or set to 0 when garderRetirees is on.
   * A line at 0 comes back with the plus button, which makes it 1.
   */
  onRetirer: () => void;
}

function Ligne({ ligne: { articleId, nom, quantite }, onQuantite, onRetirer }: ProprietesLigne) {
  // A line may have no articleId, for something that isn't tracked. The lookup then uses an empty
  // id, and a line without an article found says so in place of its unit.
  const article = useStore(donneesLocales, ({ articles }) => indexerParId(articles).get(articleId ?? ""));
  // An undefined quantity counts as 0, and the result never goes below 0: 0.5 less 1 gives 0,
  // while 2.5 and 1 more give 3.5.
  const ajouter = (n: number) => onQuantite(Math.max(0, arrondiQuantite((quantite ?? 0) + n)));
  return (
    <li className="flex flex-wrap items-center gap-x-2 gap-y-2 py-2 pr-1 pl-3">
      <span className={classes("min-w-24 flex-1 leading-5", quantite === 0 && "text-encre-3 line-through")}>
        <span className="font-medium wrap-anywhere">{nom}</span>
        <span className="block text-xs text-encre-3">
          {article ? uniteAccordee(article.unite, quantite ?? 0) : traduire("Article non suivi")}
        </span>
      </span>
      <span className="ml-auto flex items-center gap-1">
        <BoutonIcone
          icone={Minus}
          variante="secondaire"
          libelle={traduire("Un {nom} de moins", { nom })}
          disabled={!quantite}
          onClick={() => ajouter(-1)}
        />
        <SaisieDecimale
          aria-label={traduire("Quantité de {nom}", { nom })}
          valeur={quantite}
          max={QUANTITE_MAXIMUM}
          onChange={onQuantite}
          className="w-16 text-center"
        />
        <BoutonIcone
          icone={Plus}
          variante="secondaire"
          libelle={traduire("Un {nom} de plus", { nom })}
          onClick={() => ajouter(1)}
        />
        <BoutonIcone icone={Trash2} libelle={traduire("Retirer {nom}", { nom })} onClick={onRetirer} />
      </span>
    </li>
  );
}
