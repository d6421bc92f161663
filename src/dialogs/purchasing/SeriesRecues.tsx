/*
 * Collects the serial numbers of the devices received on one line. Text from the keyboard, a
 * reader or the clipboard ends up in ajouter, which has it checked against the article, the
 * numbers already known and those of the whole delivery. Accepted numbers go to the parent through
 * onChange, while refusals stay here as a warning under the field.
 */
import { X } from "lucide-react";
import { useState } from "react";
import type { Article } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { lireNumerosRecus } from "@/domain/purchasing/lignesAchat";
import { etatNumerosSerie } from "@/domain/stock/series";
import { Champ } from "@/ui/forms/Champ";
import { SaisieTexte } from "@/ui/forms/Saisie";

interface Proprietes {
  article: Article;
  /**
   * Numbers of this line alone. They must be unique, since each is the React key of its entry and
   * removal filters by value.
   */
  series: readonly string[];
  /** Of the whole delivery. */
  toutes: readonly string[];
  autoFocus?: boolean;
  onChange: (series: readonly string[]) => void;
}

/** One number for each device: scanned one after the other, or pasted from a list. */
export function SeriesRecues({ article, series, toutes, autoFocus, onChange }: Proprietes) {
  const [saisie, setSaisie] = useState("");
  const [refus, setRefus] = useState<string>();
  const ajouter = (texte: string) => {
    // Cleared before anything else, so that leaving the field after Enter doesn't submit the same
    // number again.
    setSaisie("");
    // Returns before the refusals are touched: leaving an empty field keeps the last warning in
    // sight.
    if (!texte.trim()) return;
    // Read at the moment of the check, not subscribed to, so changes in the register don't render
    // this again.
    const registre = etatNumerosSerie(donneesLocales.getState());
    const lus = lireNumerosRecus(texte, article, registre, toutes);
    // Without refusals this is an empty string, which shows no warning. With three numbers read
    // and one refused, the other two are still added below.
    setRefus(lus.refus.join(" · "));
    if (lus.acceptes.length) onChange([...series, ...lus.acceptes]);
  };
  const imei = article.serie === "imei";
  return (
    <div className="mt-3">
      <Champ
        libelle={
          imei ? traduire("IMEI des appareils reçus") : traduire("Numéros de série des appareils reçus")
        }
        avertissement={refus}
        aide={!series.length && traduire("Un numéro par appareil : la quantité reçue en découle.")}
      >
        <SaisieTexte
          data-code-barres=""
          autoFocus={autoFocus}
          aria-label={traduire("Numéro de {nom}", { nom: article.nom })}
          placeholder={imei ? traduire("Scannez chaque IMEI") : traduire("Scannez chaque numéro")}
          maxLength={2000}
          valeur={saisie}
          onChange={(texte) => {
            setSaisie(texte);
            // The warning was about the previous entry, so it goes as soon as another is typed.
            setRefus(undefined);
          }}
          onKeyDown={(evenement) => {
            if (evenement.key !== "Enter") return;
            // A reader ends each number with it: the delivery isn't finished for that.
            evenement.preventDefault();
            ajouter(saisie);
          }}
          onPaste={(evenement) => {
            // A single-line field strips line breaks from pasted text, which would run a list of
            // numbers together. The raw text is read from the clipboard instead.
            evenement.preventDefault();
            ajouter(evenement.clipboardData.getData("text"));
          }}
          onBlur={() => ajouter(saisie)}
        />
      </Champ>
      {series.length > 0 && (
        <ul className="mt-2 flex flex-wrap gap-2">
          {series.map((numero) => (
            <li key={numero} className="chiffres flex items-center rounded-lg bg-surface-2 pl-3 text-petit">
              {numero}
              <button
                type="button"
                aria-label={traduire("Retirer {numero}", { numero })}
                onClick={() => onChange(series.filter((autre) => autre !== numero))}
                className="grid size-10 place-items-center text-encre-3 hover:text-encre"
              >
                <X className="size-4" />
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
}
