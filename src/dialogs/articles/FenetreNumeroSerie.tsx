/*
 * Asks which numbered device is being sold and gives its number to `onChoisir`. A typed or scanned
 * number is checked by `verifierSerieVente`; a press in the list skips that check, as the list
 * holds just devices in stock for this article that aren't in the sale. A refusal stays on screen
 * until the text changes, and a number never received can still be sold by a separate press. The
 * window doesn't close itself: that is up to the caller.
 */
import { Barcode, ShieldCheck } from "lucide-react";
import { useRef, useState } from "react";
import type { Article, Produit } from "@/core/data/documents/catalogue";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterDateSerie } from "@/core/settings/dates";
import { bipLecteur } from "@/devices/output/reglagesMateriel";
import {
  normaliserSerie,
  type RegistreSeries,
  seriesEnStock,
  type VerdictSerie,
  verifierSerieVente,
} from "@/domain/stock/series";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { Saisie } from "@/ui/forms/Saisie";

/**
 * Limits the rows drawn, not the search: with 120 matches the badge says 120 and 50 are listed.
 * Typing more digits brings up the others.
 */
const MAX_MONTRES = 50;

interface Proprietes {
  produit: Pick<Produit, "nom" | "garantieMois">;
  /** The article of the product that is followed by serial number. */
  article: Pick<Article, "_id" | "serie">;
  etats: RegistreSeries;
  /** Numbers that the sale holds already. */
  panier: readonly string[];
  /**
   * Used to name the other article when the number turns out to belong to it.
   */
  nomArticle: (id: string) => string;
  onChoisir: (numero: string) => void;
  onFermer: () => void;
}

/** Names the very device that the client takes home. */
export function FenetreNumeroSerie({
  produit,
  article,
  etats,
  panier,
  nomArticle,
  onChoisir,
  onFermer,
}: Proprietes) {
  const formulaire = useRef<HTMLFormElement>(null);
  const [texte, setTexte] = useState("");
  const [verdict, setVerdict] = useState<VerdictSerie>();
  // Decides the wording and whether the check demands an IMEI.
  const imei = article.serie === "imei";
  // Both sides of the comparisons below are normalised, so a difference in the way a number is
  // written doesn't hide a device.
  const saisi = normaliserSerie(texte);
  const pris = new Set(panier.map(normaliserSerie));
  // An empty text is included in any number, so the list starts with all the free devices. The
  // text may match anywhere in the number, not just at its end.
  const candidats = seriesEnStock(etats, article._id).filter(
    ({ numero }) => !pris.has(normaliserSerie(numero)) && normaliserSerie(numero).includes(saisi),
  );

  // On success it passes on the number as the register holds it, not as it was typed. Any other
  // result is kept for display. The status is returned for the sound of the reader.
  const verifier = (numero: string) => {
    const resultat = verifierSerieVente(numero, { articleId: article._id, exigeImei: imei }, etats, panier);
    if (resultat.statut === "ok") onChoisir(resultat.etat.numero);
    else setVerdict(resultat);
    return resultat.statut;
  };
  const valider = () => {
    // Two are enough to know whether the match is unique: `seul` without `autre` means exactly
    // one.
    const [seul, autre] = candidats;
    // The last digits are enough when they name one device.
    const complet = seul && !autre && saisi && normaliserSerie(seul.numero).length > saisi.length;
    // With AB1234 as the sole match, typing "234" checks AB1234. With two matches the text is
    // checked as it stands. An empty text is never completed, otherwise pressing Enter would sell
    // the last device in stock without anyone naming it.
    verifier(complet ? seul.numero : texte);
  };
  // The code goes straight to `verifier`, because `texte` keeps its old value until the next
  // render. It isn't completed as typed digits are: a reader gives the whole number.
  useCodesLus((code) => {
    setTexte(code);
    bipLecteur(verifier(code) === "ok" ? "ok" : "erreur");
  }, formulaire);

  // Zero months or no value shows no warranty line.
  const { garantieMois: garantie } = produit;
  return (
    <Fenetre
      titre={produit.nom}
      description={
        imei
          ? traduire("Scannez ou choisissez l’IMEI de l’appareil remis au client.")
          : traduire("Scannez ou choisissez le numéro de série de l’appareil remis au client.")
      }
      icone={Barcode}
      onFermer={onFermer}
    >
      <form
        ref={formulaire}
        className="flex flex-col gap-4"
        onSubmit={(evenement) => {
          // Without this the browser would submit the form itself and reload the page.
          evenement.preventDefault();
          valider();
        }}
      >
        <Champ libelle={imei ? traduire("IMEI") : traduire("Numéro de série")}>
          <Saisie
            autoFocus
            autoComplete="off"
            maxLength={40}
            placeholder={
              imei ? traduire("IMEI (15 chiffres) ou ses derniers chiffres") : traduire("Numéro de série")
            }
            value={texte}
            onChange={({ target }) => {
              setTexte(target.value);
              // The verdict was about the previous text. Left in place, it would keep the button
              // that sells an unknown number, and that button takes the current text, which hasn't
              // been checked.
              setVerdict(undefined);
            }}
          />
        </Champ>
        {verdict?.statut === "refus" && (
          <Encart ton="danger" role="alert">
            {messageRefus(verdict, nomArticle)}
          </Encart>
        )}
        {verdict?.statut === "inconnu" && (
          <Encart ton="alerte" role="alert">
            <p>
              {traduire(
                "Ce numéro n’a jamais été reçu en stock (appareil d’avant le suivi ?). Vérifiez-le sur l’appareil avant de le vendre.",
              )}
            </p>
            <Bouton className="mt-2.5 h-auto min-h-11 whitespace-normal" onClick={() => onChoisir(saisi)}>
              {traduire("Vendre avec le numéro {numero}", { numero: saisi })}
            </Bouton>
          </Encart>
        )}
        {garantie ? (
          <p className="flex items-center gap-2 text-petit text-encre-2">
            <ShieldCheck className="size-4 text-succes" />
            {traduirePluriel(
              garantie,
              "Garantie {n} mois, imprimée sur le ticket.¦un",
              "Garantie {n} mois, imprimée sur le ticket.",
            )}
          </p>
        ) : null}
        <section>
          <h3 className="mb-2 flex items-center gap-2 text-petit font-semibold">
            {traduire("En stock")}
            <Pastille>{traduirePluriel(candidats.length, "{n} appareil", "{n} appareils")}</Pastille>
          </h3>
          {candidats.length ? (
            <ul className="divide-y divide-trait rounded-xl border border-trait">
              {candidats.slice(0, MAX_MONTRES).map(({ numero, recuLe }) => (
                <li key={numero}>
                  <button
                    type="button"
                    onClick={() => onChoisir(numero)}
                    className="flex min-h-12 w-full flex-wrap items-center justify-between gap-x-3 px-3.5 py-2 text-left hover:bg-surface-2 focus-visible:-outline-offset-2"
                  >
                    <span className="chiffres font-medium wrap-anywhere">{numero}</span>
                    {recuLe && (
                      <span className="text-xs text-encre-3">
                        {traduire("reçu le {date}", { date: formaterDateSerie(recuLe) })}
                      </span>
                    )}
                  </button>
                </li>
              ))}
            </ul>
          ) : (
            <p className="text-petit text-encre-3">
              {saisi
                ? traduire("Aucun appareil en stock avec ce numéro.")
                : traduire("Aucun numéro en stock : scannez celui de l’appareil.")}
            </p>
          )}
        </section>
      </form>
    </Fenetre>
  );
}

/**
 * Puts a refusal into words. There is no default case: as the function must return a string,
 * strict type checking reports a new reason that has no message.
 */
function messageRefus(
  verdict: Extract<VerdictSerie, { statut: "refus" }>,
  nomArticle: Proprietes["nomArticle"],
): string {
  switch (verdict.motif) {
    case "vide":
      return traduire("Scannez ou saisissez le numéro.");
    case "imei":
      return traduire("IMEI invalide : vérifiez la saisie (composez *#06# sur le téléphone).");
    // The number is among those the sale holds already, so the same device can't be added twice.
    case "panier":
      return traduire("Ce numéro est déjà dans la vente.");
    case "vendu": {
      const { vente } = verdict.etat;
      // The sale may be absent from the record; the message then goes without its date.
      return vente
        ? traduire("Déjà vendu le {date}.", { date: formaterDateSerie(vente.le) })
        : traduire("Déjà vendu.");
    }
    case "sorti":
      return traduire("Ce numéro est sorti du stock (perte, retour défectueux).");
    case "article":
      return traduire("Ce numéro est celui d’un autre article : {nom}.", {
        nom: nomArticle(verdict.etat.articleId),
      });
  }
}
