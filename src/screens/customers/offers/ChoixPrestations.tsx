/*
 * Draws the checklist of services in the package form, with a session count beside each ticked one
 * when the formula is "seances". The form holds the ticked services and their counts, while the
 * search text lives in local state. A tick or a typed count builds a new prestations array and
 * hands it to de.changer, and useValeurs brings the result back for the next render. The rows go
 * from the proposed services through the search filter to the progressive list.
 */
import { useMemo, useState } from "react";
import type { Forfait, Produit } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { joindre, sansAccents } from "@/core/settings/textes";
import { cheminCategorie } from "@/domain/catalogue/categories";
import { prestationsProposees, type SaisieForfait } from "@/domain/offers/saisieForfait";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useValeurs } from "@/ui/forms/useFormulaire";

interface Proprietes {
  de: Formulaire<SaisieForfait>;
  /** As the editor opened it. */
  forfait?: Forfait;
}

/** As many as fit without a search. */
const PEU = 8;

/** The services of a package, and how many sessions of each. */
export function ChoixPrestations({ de, forfait }: Proprietes) {
  const { produits, categories } = useListes();
  // Depends on the package as it was opened, not on what is ticked now, so ticking a box or typing
  // a search does not rebuild the proposals.
  const proposees = useMemo(
    () => prestationsProposees(produits, forfait?.prestations ?? []),
    [produits, forfait],
  );
  const [recherche, setRecherche] = useState("");
  // Decides only whether the counts are shown and how the field is titled. Switching formula
  // leaves the stored counts as they are, and a service ticked under the other formula still gets
  // its count of 1.
  const parSeances = useValeurs(de, ({ formule }) => formule === "seances");
  const prestations = useValeurs(de, (saisie) => saisie.prestations);
  // Indexed by product id, so each row finds its entry without scanning the array.
  const cochees = new Map(prestations.map((prestation) => [prestation.produitId, prestation]));
  const texte = sansAccents(recherche);
  // Ticked services stay in view whatever the search says, so a choice is never hidden by it. With
  // A ticked and a search that matches only B, both A and B are listed.
  const visibles = texte
    ? proposees.filter(({ _id, nom }) => cochees.has(_id) || sansAccents(nom).includes(texte))
    : proposees;
  // Takes the filtered rows, so a search covers the whole list and not just the rows drawn so far.
  const { debut, suite } = useListeProgressive(visibles);

  // Unticking drops the entry together with its count, and ticking again appends it with 1. From
  // [A: 5, B: 2], unticking A gives [B: 2], and ticking it again gives [B: 2, A: 1].
  const cocher = (produitId: string) =>
    de.changer({
      prestations: cochees.has(produitId)
        ? prestations.filter((prestation) => prestation.produitId !== produitId)
        : [...prestations, { produitId, seances: 1 }],
    });
  // Keeps the order of the entries. A cleared field stores undefined as the count, and the service
  // stays ticked.
  const compter = (produitId: string, seances: number | undefined) =>
    de.changer({
      prestations: prestations.map((une) => (une.produitId === produitId ? { produitId, seances } : une)),
    });
  return (
    <ChampDe
      de={de}
      nom="prestations"
      libelle={joindre(
        parSeances ? traduire("Prestations et séances") : traduire("Prestations au choix"),
        prestations.length > 0 && traduirePluriel(prestations.length, "{n} choisie", "{n} choisies"),
      )}
      groupe
    >
      {() => (
        <div className="flex flex-col gap-2">
          {proposees.length > PEU && (
            <ChampRecherche
              valeur={recherche}
              onChange={setRecherche}
              placeholder={traduire("Chercher une prestation")}
              onTouche={(evenement) => {
                // It only narrows the list down.
                if (evenement.key === "Enter") evenement.preventDefault();
              }}
            />
          )}
          <ul className="max-h-80 divide-y divide-trait overflow-y-auto rounded-xl border border-trait">
            {debut.map((produit) => {
              const cochee = cochees.get(produit._id);
              return (
                <li key={produit._id} className="flex flex-wrap items-center gap-x-3 px-3 py-1">
                  <Prestation
                    produit={produit}
                    detail={joindre(
                      cheminCategorie(categories, produit.categorieId),
                      produit.prix > 0 && formaterMontant(produit.prix),
                    )}
                    cochee={!!cochee}
                    onCocher={() => cocher(produit._id)}
                  />
                  {parSeances && cochee && (
                    <SaisieDecimale
                      aria-label={traduire("Séances de {nom}", { nom: produit.nom })}
                      valeur={cochee.seances}
                      onChange={(seances) => compter(produit._id, seances)}
                      decimales={0}
                      max={999}
                      suffixe={traduire("séances")}
                      className="w-32"
                    />
                  )}
                </li>
              );
            })}
            {suite}
          </ul>
        </div>
      )}
    </ChampDe>
  );
}

interface ProprietesPrestation {
  produit: Produit;
  /**
   * When empty, the second line of the row is left out.
   */
  detail: string;
  cochee: boolean;
  onCocher: () => void;
}

/**
 * The label wraps the checkbox, so a click on the name toggles it too. The count field is a
 * sibling of this component, outside the label, so using it does not untick the service.
 */
const Prestation = ({ produit, detail, cochee, onCocher }: ProprietesPrestation) => (
  <label className="flex min-h-11 min-w-0 flex-[1_1_12rem] cursor-pointer items-center gap-3 py-1">
    <input type="checkbox" checked={cochee} onChange={onCocher} className="case" />
    <span className="min-w-0">
      <span className="block text-sm leading-5 wrap-anywhere">{produit.nom}</span>
      {detail && <span className="block text-xs leading-4 text-encre-3">{detail}</span>}
    </span>
  </label>
);
