/*
 * Shows the bars of a code and offers its label in two ways: a dialog that prints copies, or a
 * file to download as PNG or SVG. The name and price are asked of the parent through `lireArticle`
 * only on a click, so the label carries what they are at that moment and not at the last render.
 * The label to print is kept in state, and the dialog is open as long as there is one.
 */
import { Download, Printer } from "lucide-react";
import { useMemo, useState } from "react";
import { signalerEchec } from "@/core/device/notifications";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { enregistrerFichier, nomFichierSur } from "@/devices/output/fichiers";
import type { EtiquettePrix } from "@/devices/pages/etiquettesPrix";
import { estCodeInterne, svgEan13 } from "@/domain/catalogue/codesBarres";
import { libellePrixUnite, uniteMesure } from "@/domain/catalogue/mesures";
import { Bouton } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { FenetreEtiquettesArticle } from "./FenetreEtiquettesArticle";
import { svgEnPng, svgEtiquette } from "./svgEtiquette";

interface Proprietes {
  code: string;
  /** What the label says besides, at the moment it is wanted. */
  lireArticle: () => Pick<EtiquettePrix, "nom" | "prix" | "parPoids" | "mesure">;
}

/** The bars of a valid code, where it comes from, and its label to print or to keep. */
export function ApercuCodeBarres({ code, lireArticle }: Proprietes) {
  // Holds the label as it was on the click, and opens the dialog by being set. Closing puts it
  // back to undefined.
  const [aImprimer, setAImprimer] = useState<EtiquettePrix>();
  // The SVG must be encoded, as characters such as # would cut a data address short. It is drawn
  // again only when the code changes.
  const image = useMemo(() => `data:image/svg+xml,${encodeURIComponent(svgEan13(code) ?? "")}`, [code]);
  const interne = estCodeInterne(code);
  const article = () => {
    const { nom, prix, parPoids, mesure } = lireArticle();
    return { nom: nom.trim() || traduire("Produit"), prix, parPoids, mesure };
  };

  const telecharger = async (extension: "png" | "svg") => {
    // What remains in `vendu` is `parPoids` and `mesure`, all that the unit is worked out from.
    const { nom, prix, ...vendu } = article();
    // What is sold by weight or measure gets its price per unit; anything else gets the bare
    // amount.
    const montant = vendu.parPoids
      ? libellePrixUnite(formaterMontant(prix), uniteMesure(vendu))
      : formaterMontant(prix);
    // A price of 0 leaves the amount off the label instead of printing a zero.
    const svg = svgEtiquette(code, nom, prix ? montant : undefined) ?? "";
    const fichier = nomFichierSur(`${traduire("Code-barres")} ${nom} ${code}`, extension);
    try {
      // Both formats start from the same SVG, so they show the same label. Only the PNG needs a
      // conversion, which is waited for inside the `try` so that its failure is reported.
      const contenu = extension === "svg" ? new Blob([svg], { type: "image/svg+xml" }) : await svgEnPng(svg);
      void enregistrerFichier(contenu, fichier);
    } catch (echec) {
      signalerEchec(echec, traduire("Téléchargement impossible"));
    }
  };

  return (
    <div className="flex flex-wrap items-center gap-4 rounded-xl border border-trait p-3">
      <img
        src={image}
        alt={traduire("Code-barres {code}", { code })}
        className="w-36 rounded-lg bg-white p-2"
      />
      <div className="min-w-0 flex-1 basis-56">
        <Pastille ton={interne ? "laiton" : "info"}>
          {interne ? traduire("Code interne") : traduire("Code du fabricant")}
        </Pastille>
        <p className="mt-1.5 text-xs leading-4.5 text-encre-2">
          {interne
            ? traduire(
                "Créé par Mavek, unique parmi vos produits : imprimez-le et collez-le sur l’article pour le vendre au lecteur.",
              )
            : traduire("Le code imprimé sur l’emballage : la caisse le reconnaît au lecteur.")}
        </p>
      </div>
      <div className="flex flex-wrap gap-2">
        <Bouton icone={Printer} onClick={() => setAImprimer({ ...article(), codeBarre: code })}>
          {traduire("Imprimer des étiquettes")}
        </Bouton>
        <Bouton icone={Download} onClick={() => telecharger("png")}>
          {traduire("Télécharger")}
        </Bouton>
        <Bouton
          variante="fantome"
          title={traduire("Format vectoriel, pour un imprimeur")}
          onClick={() => telecharger("svg")}
        >
          SVG
        </Bouton>
      </div>
      {aImprimer && (
        <FenetreEtiquettesArticle etiquette={aImprimer} onFermer={() => setAImprimer(undefined)} />
      )}
    </div>
  );
}
