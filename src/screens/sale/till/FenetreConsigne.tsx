/*
 * Records a packaging deposit as one cash movement together with the articles and quantities it
 * covers. The form holds only a direction and a count per article; the chosen lines, the amount
 * and the reason text are derived from these and from the packaging list on each render.
 * FenetreEspeces receives the derived amount and the refusal test, then calls back to save with
 * the drawer details. The two cash rights decide which directions are offered.
 */
import { PackageMinus, PackageOpen, PackagePlus } from "lucide-react";
import { useStore } from "zustand";
import { useDroit } from "@/core/access/session";
import type { MouvementCaisse } from "@/core/data/documents/caisse";
import type { ADocument } from "@/core/data/documents/commun";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommeDe } from "@/core/data/listes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import type { SaisieMotivee } from "@/dialogs/approval/FenetreMotif";
import { FenetreEspeces } from "@/dialogs/till/FenetreEspeces";
import { emballagesConsignes } from "@/domain/stock/emballages";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import type { BilanSession } from "@/domain/till/bilanSession";
import { TotalSaisi } from "@/ui/blocks/Totaux";
import { Compteur } from "@/ui/forms/Compteur";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { mouvementConsigne } from "@/writers/stock/mouvements";
import { duTiroir } from "./FenetreMouvementEspeces";

/**
 * Upper limit of each counter, so it bounds one article and not the whole deposit.
 */
const MAX_EMBALLAGES = 999;

interface Proprietes {
  bilan: BilanSession;
  onFermer: () => void;
  /**
   * Called with the saved movement, once the write has succeeded.
   */
  onEnregistre: (mouvement: ADocument<MouvementCaisse>) => void;
}

interface Saisie extends SaisieMotivee {
  /**
   * "entree" takes a deposit in from the customer, "sortie" pays one back.
   */
  sens: MouvementCaisse["sens"];
  /** Of each packaging, by article. */
  nombres: Readonly<Record<string, number>>;
}

/** Deposits on packaging that leaves without an exchange, and on empties that come back. */
export function FenetreConsigne({ bilan, onFermer, onEnregistre }: Proprietes) {
  const droitEntree = useDroit("caisse.entree");
  const droitSortie = useDroit("caisse.sortie");
  const emballages = useStore(donneesLocales, emballagesConsignes);
  const formulaire = useFormulaire<Saisie>({
    // Starts on the incoming direction when the user has that right, otherwise on the outgoing
    // one, so that someone with a single right finds it already selected. No article has an entry
    // yet; a missing entry counts as zero.
    depart: () => ({ sens: droitEntree ? "entree" : "sortie", nombres: {} }),
  });
  const { sens, nombres } = useValeurs(formulaire, (valeurs) => valeurs);

  // Built from the packaging list rather than from the counts, so a count whose article has left
  // the list drops out of both the amount and the saved lines. Articles at zero are left out too.
  const choisis = emballages
    .map((emballage) => ({ ...emballage, nombre: nombres[emballage.article._id] ?? 0 }))
    .filter(({ nombre }) => nombre > 0);
  // Rounded once, on the total, not line by line: 2 at 150.25 and 1 at 100 make 400.5, saved as
  // 401.
  const montant = Math.round(sommeDe(choisis, ({ nombre, cout }) => nombre * cout));

  // Returns the reason to refuse, or undefined when the entry can go through. The empty choice is
  // tested first, since it would also give an amount of zero and so the wrong message.
  const refus = () => {
    if (!choisis.length) return traduire("Indiquez les emballages.");
    // Tests the total alone: one article without a deposit value passes as long as another brings
    // the sum above zero.
    if (montant <= 0)
      return traduire("Ces emballages n’ont pas de valeur de consigne : réglez-la dans le stock.");
  };

  // The id given to the window and the key given to the writer both come from formulaire.cle(),
  // which ties the check and the write to the same entry. The reason is composed from the choice,
  // such as "2 × A, 1 × B", and so the typed one is not used when saving. Changing a counter
  // copies the other counts first, because the new object replaces the whole nombres field.
  return (
    <FenetreEspeces
      {...duTiroir(bilan)}
      titre={traduire("Consigne d’emballages")}
      icone={PackageOpen}
      sens={sens}
      montant={montant}
      id={`mouvement_caisse:${formulaire.cle()}`}
      motifs={choisis.map(({ nombre, article }) => `${nombre} × ${article.nom}`).join(", ")}
      formulaire={formulaire}
      verifier={refus}
      enregistrer={async (_motif, tiroir) => {
        // Quantities stay positive in both directions; sens alone tells whether the packaging
        // leaves or returns.
        const lignes = choisis.map(({ article, nombre }) => ({ articleId: article._id, quantite: nombre }));
        // The same amount that was shown is saved, rather than one worked out again. A failed
        // write throws here, so onEnregistre is not called.
        onEnregistre(await mouvementConsigne({ sens, lignes, montant }, tiroir, formulaire.cle()));
      }}
      onFermer={onFermer}
    >
      <div>
        <GroupeChoix
          libelle={traduire("Consigne")}
          valeur={sens}
          onChoisir={(choisi) => formulaire.changer({ sens: choisi })}
          className="sm:grid-cols-2"
          options={[
            ...(droitEntree
              ? [
                  {
                    id: "entree" as const,
                    icone: PackageMinus,
                    libelle: traduire("Le client emporte des emballages"),
                    detail: traduire("Consigne encaissée"),
                  },
                ]
              : []),
            ...(droitSortie
              ? [
                  {
                    id: "sortie" as const,
                    icone: PackagePlus,
                    libelle: traduire("Le client rapporte des vides"),
                    detail: traduire("Consigne remboursée"),
                  },
                ]
              : []),
          ]}
        />
        <p className="mt-2 text-xs leading-4.5 text-encre-3">
          {sens === "entree"
            ? traduire(
                "Les boissons se vendent comme d’habitude ; ici, seulement la consigne des emballages qui partent sans échange.",
              )
            : traduire("Les vides rapportés reviennent dans le stock d’emballages.")}
        </p>
      </div>
      <ul className="divide-y divide-trait rounded-xl border border-trait">
        {emballages.map(({ article, cout, quantite }) => (
          <li key={article._id} className="flex items-center gap-3 px-3 py-2.5">
            <div className="min-w-0 flex-1">
              <p className="text-sm font-medium wrap-anywhere">{article.nom}</p>
              <p className="text-xs text-encre-3">
                {traduire("{prix} la consigne", { prix: formaterMontant(cout) })} ·{" "}
                {traduire("{quantite} en stock", {
                  quantite: quantiteAvecUnite(quantite, article.unite),
                })}
              </p>
            </div>
            <Compteur
              valeur={nombres[article._id] ?? 0}
              max={MAX_EMBALLAGES}
              onChange={(nombre) => formulaire.changer({ nombres: { ...nombres, [article._id]: nombre } })}
              moins={traduire("Retirer un {nom}", { nom: article.nom })}
              plus={traduire("Ajouter un {nom}", { nom: article.nom })}
            />
          </li>
        ))}
      </ul>
      <TotalSaisi
        libelle={sens === "entree" ? traduire("À encaisser") : traduire("À rendre au client")}
        montant={montant}
      />
    </FenetreEspeces>
  );
}
