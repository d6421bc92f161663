/*
 * Shows one line of a delivery being entered: its article and quantity, then the numbers of its
 * devices, or the lot and use-by date of perishable goods. The line lives in the parent: a field
 * hands back a partial change, which is merged into a copy of the line and passed up through
 * onChange. The article is looked up by id in the local store, and its serie and perissable fields
 * decide which parts appear, so an article that isn't found shows neither.
 */
import type { ReactNode } from "react";
import { useStore } from "zustand";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { type LigneReceptionSaisie, lireLigneReception } from "@/domain/purchasing/lignesAchat";
import { Champ } from "@/ui/forms/Champ";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { Saisie, SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { ChampsAchat } from "./ChampsAchat";
import type { ProprietesLigne } from "./LignesArticles";
import { ligneDeLivraison } from "./receptionSaisie";
import { SeriesRecues } from "./SeriesRecues";

interface Proprietes extends ProprietesLigne<LigneReceptionSaisie> {
  /** All lines of the delivery: a serial number enters it once. */
  autres: readonly LigneReceptionSaisie[];
  /**
   * Only handed on to ChampsAchat: nothing in this component depends on it.
   */
  couts: boolean;
}

/**
 * For an article with serial numbers the quantity is read-only and follows the list: 3 numbers
 * show as 3, or as "3 sur 5" when attendu is 5. Choosing another article replaces the whole line
 * with a fresh one but keeps cle, the React key of the row, so the row stays mounted.
 */
export function LigneReception({ ligne, autres, couts, onChange, onRetirer }: Proprietes) {
  const article = useStore(donneesLocales, ({ articles }) => indexerParId(articles).get(ligne.articleId));
  const recue = lireLigneReception(ligne, article);
  // Starts from the line of this render. Two calls before the next render would both copy the same
  // line and the second would drop the first, so fields that change together belong in one call.
  const changer = (changement: Partial<LigneReceptionSaisie>) => onChange({ ...ligne, ...changement });
  return (
    <li className="rounded-xl border border-trait p-3 lg:rounded-none lg:border-0 lg:px-0 lg:py-2">
      <ChampsAchat
        {...{ ligne, article, couts, changer, onRetirer }}
        lue={recue && { quantite: recue.mouvement.quantite, total: recue.total }}
        libelleQuantite={traduire("Quantité reçue")}
        quantite={article?.serie && <NombreSeries {...ligne} />}
        onArticle={(articleId) => onChange({ ...ligneDeLivraison(articleId), cle: ligne.cle })}
      />
      {article?.serie && (
        <SeriesRecues
          article={article}
          series={ligne.series}
          toutes={autres.flatMap(({ series }) => series)}
          autoFocus={ligne.attendu === undefined && pointeurFin()}
          onChange={(series) => changer({ series })}
        />
      )}
      {article?.perissable && <LotRecu article={article} ligne={ligne} changer={changer} />}
    </li>
  );
}

/** Devices are counted by their numbers. */
const NombreSeries = ({ series, attendu }: Pick<LigneReceptionSaisie, "series" | "attendu">) => (
  <Saisie
    readOnly
    aria-label={traduire("Quantité reçue")}
    value={
      attendu === undefined ? series.length : traduire("{n} sur {attendu}", { n: series.length, attendu })
    }
    className="chiffres"
  />
);

interface ProprietesLot {
  article: Article;
  ligne: LigneReceptionSaisie;
  changer: (changement: Partial<LigneReceptionSaisie>) => void;
}

/**
 * The date is optional here: the hint that recommends it shows only while none is entered.
 */
const LotRecu = ({ article: { nom }, ligne, changer }: ProprietesLot): ReactNode => (
  <div className="mt-3 grid gap-2 sm:grid-cols-2">
    <Champ
      libelle={traduire("À consommer avant le")}
      aide={!ligne.peremption && traduire("Recommandé : les lots proches de leur date seront signalés.")}
    >
      <SaisieJour
        aria-label={traduire("Date limite de {nom}", { nom })}
        valeur={ligne.peremption}
        onChange={(peremption) => changer({ peremption })}
      />
    </Champ>
    <Champ libelle={traduire("N° de lot")}>
      <SaisieTexte
        aria-label={traduire("Numéro de lot de {nom}", { nom })}
        maxLength={40}
        valeur={ligne.lot}
        onChange={(lot) => changer({ lot })}
      />
    </Champ>
  </div>
);
