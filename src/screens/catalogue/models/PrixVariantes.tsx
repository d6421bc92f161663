/*
 * Lists the variants on sale in a section that folds, so that each can be given a price or barcode
 * of its own. The section shows once at least one variant is on sale, and its lines are mounted
 * only while it is open. What is typed goes straight into the prixPropres and codes records of the
 * shared Formulaire under the variant's key, so folding the section loses nothing.
 */
import { ChevronDown } from "lucide-react";
import { useState } from "react";
import type { Modele } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { SaisieCodeBarres } from "@/dialogs/articles/ChampCodeBarres";
import { PastilleCouleur } from "@/dialogs/articles/PastilleCouleur";
import {
  type SaisieModele,
  type VarianteSaisie,
  variantesDuModele,
  variantesSaisies,
} from "@/domain/stock/modeleSaisi";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  de: Formulaire<SaisieModele>;
  modele: Modele | undefined;
}

/** Where a variant has a price or a barcode of its own. */
export function PrixVariantes({ de, modele }: Proprietes) {
  // Reduced to a boolean, because the section only needs to know whether there is a variant at
  // all, not which ones.
  const vendues = useValeurs(de, (saisie) => variantesSaisies(saisie).length > 0);
  const [ouverte, setOuverte] = useState(false);
  // Placed after both hooks, so their number stays the same. If the last variant goes and another
  // comes, the section returns open or folded as it was.
  if (!vendues) return null;
  return (
    <section className="border-t border-trait py-3">
      <button
        type="button"
        aria-expanded={ouverte}
        onClick={() => setOuverte(!ouverte)}
        className="flex min-h-11 w-full items-center justify-between gap-3 text-left text-xs font-semibold tracking-wider text-encre-2 uppercase"
      >
        {traduire("Prix et codes-barres par variante")}
        <ChevronDown className={classes("size-4 transition-transform", ouverte && "rotate-180")} />
      </button>
      {ouverte ? (
        <ListeVariantes de={de} modele={modele} />
      ) : (
        <p className="text-xs leading-4.5 text-encre-3">
          {traduire(
            "Sans code du fournisseur, chaque variante reçoit un code-barres à imprimer sur son étiquette.",
          )}
        </p>
      )}
    </section>
  );
}

function ListeVariantes({ de, modele }: Proprietes) {
  const { produits } = useListes();
  // The three fields are selected one by one. A single selector returning them in an object
  // literal would give a new object at each call, even with nothing changed.
  const tailles = useValeurs(de, (saisie) => saisie.tailles);
  const couleurs = useValeurs(de, (saisie) => saisie.couleurs);
  const horsVente = useValeurs(de, (saisie) => saisie.horsVente);
  // Keys of the variants already saved, used only to mark the others as new.
  const existants = variantesDuModele(produits, modele?._id);
  return (
    <ul className="flex flex-col divide-y divide-trait">
      {variantesSaisies({ tailles, couleurs, horsVente }).map((variante) => (
        <LigneVariante
          key={variante.cle}
          de={de}
          variante={variante}
          nouvelle={!existants.has(variante.cle)}
        />
      ))}
    </ul>
  );
}

interface ProprietesLigne {
  de: Formulaire<SaisieModele>;
  variante: VarianteSaisie;
  nouvelle: boolean;
}

function LigneVariante({ de, variante: { cle, taille, couleur }, nouvelle }: ProprietesLigne) {
  const prixModele = useValeurs(de, (saisie) => saisie.prix);
  // Undefined means that the model's price applies, and that price is then the placeholder: with
  // 5000 on the model and nothing typed here, the field is empty and hints at 5000.
  const prix = useValeurs(de, (saisie) => saisie.prixPropres[cle]);
  const code = useValeurs(de, (saisie) => saisie.codes[cle]);
  const nom = joindre(taille, couleur);
  // A function, so that the state is read when a change happens. Each line follows only its own
  // entry but writes the whole record back, and must start from the latest one to keep what was
  // typed on other lines.
  const actuelle = () => de.etat.getState().valeurs;
  return (
    <li className="grid grid-cols-2 items-center gap-2 py-2 sm:grid-cols-[1fr_9rem_14rem]">
      <span className="flex items-center gap-2 text-sm font-medium max-sm:col-span-2">
        {couleur && <PastilleCouleur couleur={couleur} />}
        {nom}
        {nouvelle && <Pastille ton="info">{traduire("Nouvelle¦variante")}</Pastille>}
      </span>
      <SaisieMontant
        suffixe=""
        aria-label={traduire("Prix de {nom}", { nom })}
        placeholder={prixModele ? formaterMontant(prixModele) : traduire("Prix")}
        valeur={prix}
        onChange={(propre) => de.changer({ prixPropres: { ...actuelle().prixPropres, [cle]: propre } })}
      />
      <SaisieCodeBarres
        aria-label={traduire("Code-barres de {nom}", { nom })}
        placeholder={traduire("Automatique")}
        valeur={code ?? ""}
        onChange={(lu) => de.changer({ codes: { ...actuelle().codes, [cle]: lu } })}
      />
    </li>
  );
}
