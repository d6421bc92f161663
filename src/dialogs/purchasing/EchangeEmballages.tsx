/*
 * Shows the returnable packaging that the received lines imply and takes the number of empties
 * handed back for each. The lines of the form and the articles of the local store give what came
 * in, while the rendus field holds only what the user typed, keyed by packaging id. Both go to
 * consigneDue, and the sign of its result decides whether a deposit is to be paid, recovered or
 * neither.
 */
import { useStore } from "zustand";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { type EmballageRecu, emballagesRecus } from "@/domain/stock/emballages";
import { type EtatStockArticle, stockCourant } from "@/domain/stock/niveaux";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { consigneDue, lignesRecues, type ReceptionSaisie } from "./receptionSaisie";

/** Bottles and crates that came full, against those that leave empty. */
export function EchangeEmballages({ de }: { de: Formulaire<ReceptionSaisie> }) {
  const etats = useStore(donneesLocales, stockCourant);
  const articles = useStore(donneesLocales, (donnees) => donnees.articles);
  // Taken from the same form as the lines, so the packaging listed here follows the quantities
  // typed above.
  const recues = lignesRecues(useValeurs(de, ({ lignes }) => lignes));
  const recus = emballagesRecus(
    recues.map(({ mouvement }) => mouvement),
    articles,
  );
  // A delivery without returnable packaging shows no section at all, and rendus is left as it is.
  if (!recus.size) return null;
  return (
    <ChampDe
      groupe
      de={de}
      nom="rendus"
      libelle={traduire("Emballages consignés : échange avec le livreur")}
      className="rounded-xl border border-trait p-4"
    >
      {({ valeur: rendus, onChange }) => (
        <>
          <ul className="divide-y divide-trait">
            {[...recus].map(([id, recu]) => {
              // Name, unit and stock come from this state, so an id without one gets no row. The
              // field tells three cases apart: no key in rendus proposes the received count, null
              // is a field that was emptied, a number is what was typed. With 12 received, an
              // untouched row shows 12, and a cleared one stays blank instead of jumping back to
              // 12.
              const etat = etats.get(id);
              return (
                etat && (
                  <li key={id} className="flex flex-wrap items-center gap-x-3 gap-y-1 py-2.5">
                    <span className="min-w-0 flex-[1_1_12rem]">
                      <span className="block font-medium wrap-anywhere">{etat.article.nom}</span>
                      <span className="text-xs text-encre-3">{texteRecus(recu, etat)}</span>
                    </span>
                    <SaisieDecimale
                      aria-label={traduire("{nom} rendus", { nom: etat.article.nom })}
                      valeur={id in rendus ? (rendus[id] ?? undefined) : recu.recus}
                      onChange={(rendu) => onChange({ ...rendus, [id]: rendu ?? null })}
                      suffixe={uniteAccordee(etat.article.unite, 2)}
                      className="w-40"
                    />
                  </li>
                )
              );
            })}
          </ul>
          <Solde valeur={consigneDue(recus, rendus)} />
        </>
      )}
    </ChampDe>
  );
}

function texteRecus({ recus, entrent }: EmballageRecu, { article, quantite }: EtatStockArticle): string {
  const n = formaterNombre(recus);
  // When entrent is above zero the stock is worded with the article's unit; otherwise the same
  // stock figure is announced as empties.
  return entrent > 0
    ? traduire("{n} livrés · {stock} en stock", { n, stock: quantiteAvecUnite(quantite, article.unite) })
    : traduire("{n} dans la livraison · {stock} vides en stock", { n, stock: formaterNombre(quantite) });
}

/**
 * The sign of valeur picks the sentence: 1500 is a deposit to pay, -1500 one to recover, 0 a
 * complete exchange.
 */
function texteSolde(valeur: number, couts: boolean): string {
  if (valeur === 0) return traduire("Échange complet : aucune consigne à payer.");
  // The sentence already gives the direction, so the amount goes in without its sign.
  const montant = montantDansPhrase(Math.abs(valeur));
  // Roles that may not see costs get a comparison of empties with packaging received, and no
  // amount.
  if (valeur > 0)
    return couts
      ? traduire("Consigne à payer au fournisseur : {montant} (emballages non rendus).", { montant })
      : traduire("Moins de vides rendus que d’emballages reçus.");
  return couts
    ? traduire("Consigne à récupérer auprès du fournisseur : {montant}.", { montant })
    : traduire("Plus de vides rendus que d’emballages reçus.");
}

/** What the exchange leaves to pay, or to get back. */
function Solde({ valeur }: { valeur: number }) {
  // The role affects the wording only; the colour follows the sign of valeur for everyone.
  const couts = voitCouts(useRole());
  return (
    <p
      role="status"
      className={classes(
        "border-t border-trait pt-3 text-petit",
        valeur > 0 ? "text-alerte" : valeur < 0 ? "text-succes" : "text-encre-2",
      )}
    >
      {texteSolde(valeur, couts)}
    </p>
  );
}
