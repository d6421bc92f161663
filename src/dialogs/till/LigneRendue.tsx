/*
 * Draws one returnable line of a ticket and passes on what the user picks. A line with serial
 * numbers shows one toggle per device, and any other line shows a counter. The choice lives with
 * the parent: it comes in through saisie, and each change goes out through one of the two
 * callbacks. What came back earlier limits what can still be picked.
 */
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { formaterNombre } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { quantiteAuPrix, quantiteChoisie, quantiteMesuree } from "@/domain/catalogue/articleCompte";
import { idTropPercu, type LigneRetournable } from "@/domain/orders/retours";
import { normaliserSerie } from "@/domain/stock/series";
import { Compteur } from "@/ui/forms/Compteur";
import { classes } from "@/ui/theme/classes";
import { quantiteRendue, type SaisieRetour } from "./enregistrerRetourTicket";

interface Proprietes {
  retournable: LigneRetournable;
  saisie: SaisieRetour;
  /** Serial numbers that came back earlier. */
  rendus: ReadonlySet<string>;
  onQuantite: (qte: number) => void;
  /**
   * Receives the whole list chosen for this line, not just the number that changed.
   */
  onSeries: (numeros: readonly string[]) => void;
}

/** One line of a ticket: how many units come back, or which devices. */
export function LigneRendue({ retournable, saisie, rendus, onQuantite, onSeries }: Proprietes) {
  // The counter stops at possible. When paye.qte is below vendue, the row adds that sessions
  // return to the package, and at 0 it leaves out the unit price.
  const { ligne, vendue, rendue, possible, paye, prix } = retournable;
  const { nom, series = [] } = ligne;
  // The chosen and the returned numbers are compared with these as plain text, so they must have
  // gone through the same normalisation.
  const numeros = series.map(({ numero }) => normaliserSerie(numero));
  const mesuree = quantiteMesuree({ ...ligne, qte: vendue, prix });
  // A line that nobody has touched yet may have no entry.
  const choisis = saisie.series[ligne._id] ?? [];
  // The length is tested first because every() is true for an empty list, which would fade each
  // line without serials. Of two devices, one returned leaves the line normal and both returned
  // fade it.
  const epuisee = numeros.length ? numeros.every((numero) => rendus.has(numero)) : possible === 0;
  const reste = rendue
    ? traduire("Déjà rendu : {n} sur {v}", { n: formaterNombre(rendue), v: formaterNombre(vendue) })
    : traduire("Vendu : {v}", { v: formaterNombre(vendue) });
  // Builds a new list instead of changing the one in saisie: with A and B chosen, pressing A sends
  // B alone, and pressing C sends A, B and C.
  const basculer = (numero: string) =>
    onSeries(choisis.includes(numero) ? choisis.filter((un) => un !== numero) : [...choisis, numero]);

  return (
    <li
      className={classes("flex flex-wrap items-center gap-x-3 gap-y-2 px-3 py-2.5", epuisee && "opacity-55")}
    >
      <div className="min-w-28 flex-1">
        <p className="text-sm font-medium wrap-anywhere">{mesuree?.nom ?? nom}</p>
        <p className="text-xs text-encre-3">
          {ligne._id === idTropPercu(ligne.commandeId)
            ? traduire("{montant} payés au-delà du total", { montant: montantDansPhrase(prix) })
            : joindre(
                mesuree
                  ? quantiteAuPrix(mesuree.quantite, formaterMontant(mesuree.prix))
                  : paye.qte > 0 && traduire("{prix} l’unité", { prix: formaterMontant(prix) }),
                numeros.length ? traduire("cochez les appareils rendus") : (!mesuree || rendue > 0) && reste,
                ligne.forfait && traduire("séances utilisées déduites"),
                paye.qte < vendue && traduire("les séances reviennent au forfait"),
              )}
        </p>
      </div>
      {numeros.length ? (
        <div className="flex w-full flex-wrap gap-2">
          {numeros.map((numero) => {
            const choisi = choisis.includes(numero);
            // One that came back to another till since it was chosen can still be let go.
            const parti = rendus.has(numero) && !choisi;
            return (
              <button
                key={numero}
                type="button"
                aria-pressed={choisi}
                disabled={parti}
                onClick={() => basculer(numero)}
                className="choix chiffres min-h-10 px-3 wrap-anywhere disabled:border-trait disabled:text-encre-3 disabled:line-through"
              >
                {numero}
              </button>
            );
          })}
        </div>
      ) : (
        <Compteur
          valeur={quantiteRendue(retournable, saisie)}
          max={possible}
          onChange={onQuantite}
          affichage={quantiteChoisie(ligne, quantiteRendue(retournable, saisie))}
          moins={traduire("Rendre un {nom} de moins", { nom })}
          plus={traduire("Rendre un {nom} de plus", { nom })}
        />
      )}
    </li>
  );
}
