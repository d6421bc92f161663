/*
 * Lets the user build up a list of services by searching and pressing, without holding that list
 * itself: the parent keeps it in valeur and gets a new array through onChange on each addition or
 * removal. The choices are the active products of the local store that have a duration. Their
 * names, stripped of accents, are what the search runs on, and the ranks it returns lead back to
 * the products. The same service may be chosen more than once, so chosen rows are identified and
 * removed by position, not by product.
 */
import { X } from "lucide-react";
import { useMemo, useState } from "react";
import { useStore } from "zustand";
import type { Prestation } from "@/core/data/documents/reservations";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { libelleDuree } from "@/core/settings/fuseaux";
import { joindre, sansAccents } from "@/core/settings/textes";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { chercher } from "@/ui/forms/chercher";
import { ChampRecherche } from "@/ui/forms/Saisie";

interface Proprietes {
  valeur: readonly Prestation[];
  onChange: (prestations: readonly Prestation[]) => void;
}

/** Services of the catalogue, added one press after the other. */
export function ChoixPrestations({ valeur, onChange }: Proprietes) {
  const produits = useStore(donneesLocales, (donnees) => donnees.produits);
  const [recherche, setRecherche] = useState("");
  // Both arrays are built together from the same products, so rank n in textes is the service at
  // rank n in offerts. Filtering or sorting one without the other would make the search return the
  // wrong service.
  const services = useMemo(() => {
    // An inactive product, or one whose duration is absent or 0, yields an empty array and so
    // drops out; what remains has a usable duration.
    const offerts = produits.flatMap(({ _id: produitId, nom, prix, duree, actif }) =>
      actif && duree ? { produitId, nom, prix, duree } : [],
    );
    return { offerts, textes: offerts.map(({ nom }) => sansAccents(nom)) };
  }, [produits]);
  const trouves = chercher(services.textes, recherche, services.offerts.length).rangs.map(
    (rang) => services.offerts[rang]!,
  );

  return (
    <div className="flex flex-col gap-2.5">
      {valeur.length > 0 && (
        <ul className="divide-y divide-trait rounded-xl border border-trait">
          {valeur.map(({ produitId, nom, duree, prix }, rang) => (
            <li key={`${produitId} ${rang}`} className="flex min-h-11 items-center gap-3 pl-3.5 text-petit">
              <span className="min-w-0 flex-1 font-medium wrap-anywhere">{nom}</span>
              <span className="chiffres text-encre-3">{libelleDuree(duree)}</span>
              <Montant valeur={prix} />
              <BoutonIcone
                icone={X}
                libelle={traduire("Retirer {nom}", { nom })}
                onClick={() => onChange(valeur.filter((_, autre) => autre !== rang))}
              />
            </li>
          ))}
        </ul>
      )}
      <ChampRecherche
        valeur={recherche}
        onChange={setRecherche}
        libelle={traduire("Chercher une prestation")}
        placeholder={traduire("Chercher")}
        onTouche={(evenement) => {
          // Enter adds the first result shown. With a blank search or no result the key keeps its
          // normal effect.
          const [premiere] = trouves;
          if (evenement.key !== "Enter" || !recherche.trim() || !premiere) return;
          // Stops the browser from also doing its default for Enter, such as submitting a
          // surrounding form.
          evenement.preventDefault();
          // Builds a new array, since valeur belongs to the parent and is readonly.
          onChange([...valeur, premiere]);
          setRecherche("");
        }}
      />
      {trouves.length > 0 ? (
        <div className="flex max-h-44 flex-wrap gap-2 overflow-y-auto overscroll-contain p-0.5">
          {trouves.map((prestation) => (
            <button
              key={prestation.produitId}
              type="button"
              onClick={() => onChange([...valeur, prestation])}
              className="choix min-h-10 px-3.5 py-1.5 text-left"
            >
              {joindre(prestation.nom, libelleDuree(prestation.duree))}
            </button>
          ))}
        </div>
      ) : (
        <p className="text-petit text-encre-3">
          {recherche.trim()
            ? traduire("Aucune prestation trouvée.")
            : traduire(
                "Aucune prestation avec une durée : indiquez-la dans la fiche de vos articles (Gestion).",
              )}
        </p>
      )}
    </div>
  );
}
