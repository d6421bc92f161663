/*
 * Lets somebody tick products that are already on sale and gives each a stock article, with a
 * unit, a current stock, an alert threshold and a cost. The shelves are read once at the opening
 * and flattened into headings and product lines, drawn progressively. Ticks and typed details live
 * in one form; the lines read their part of it and write back through it. On saving, the ticked
 * products are joined with their details, or with defaults, and handed to suivreProduits, after
 * which a notice is shown and the window closes.
 */
import { PackageCheck, PackageSearch } from "lucide-react";
import { useMemo, useState } from "react";
import { voitCouts } from "@/core/access/roles";
import { useRole } from "@/core/access/session";
import type { Categorie, Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { notifier } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { compterArticles } from "@/core/settings/nombres";
import { reglagesEtablissement, useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { cheminCategorie } from "@/domain/catalogue/categories";
import { uniteAccordee, unitesProposees } from "@/domain/stock/unites";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { Champ } from "@/ui/forms/Champ";
import type { Formulaire } from "@/ui/forms/formulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";
import {
  type RayonASuivre,
  rayonsASuivre,
  type SaisieSuivi,
  suiviInitial,
  suivreProduits,
} from "./suivreProduits";

/**
 * Ticks and details are kept apart, so unticking a product doesn't lose what was typed beside it:
 * the figures are back when it is ticked again.
 */
interface Saisie {
  coches: ReadonlySet<string>;
  /** Of the products that somebody filled in. */
  suivis: Readonly<Record<string, SaisieSuivi>>;
}

/** A heading, then its products: the window draws them as they come into sight. */
type Ligne = { rayon: RayonASuivre; produit?: undefined } | { rayon: RayonASuivre; produit: Produit };

/**
 * One flat list lets the progressive drawing stop in the middle of a shelf. A shelf of 3 products
 * gives 4 lines, the heading first.
 */
const lignesDe = (rayons: readonly RayonASuivre[]): readonly Ligne[] =>
  rayons.flatMap((rayon): Ligne[] => [{ rayon }, ...rayon.produits.map((produit) => ({ rayon, produit }))]);

/** Starts to follow the stock of products that are on sale already, many at once. */
export function FenetreSuivreProduits({ onFermer }: { onFermer: () => void }) {
  // As they stood at the opening: what was typed beside a product stays when it is followed meanwhile.
  const [rayons] = useState(() => rayonsASuivre(donneesLocales.getState()));
  // One map for the life of the window, handed to suivreProduits at each attempt to save and
  // filled there in place: its size is the number of articles given in the notice. A map made anew
  // inside the save would forget what an earlier attempt had put in it.
  const [crees] = useState(() => new Map<string, string>());
  const restauration = useReglagesCourants().modules.includes("restauration");
  const formulaire = useFormulaire<Saisie>({
    // Products of the bar start ticked, the others don't: with 4 products at the bar and 6 in the
    // kitchen, the window opens on 4 ticks.
    depart: () => ({
      coches: new Set(
        rayons.flatMap(({ categorie, produits }) =>
          categorie.station === "bar" ? produits.map(({ _id }) => _id) : [],
        ),
      ),
      suivis: {},
    }),
    verifier: ({ coches }) => ({ coches: !coches.size && traduire("Cochez au moins un produit.") }),
    enregistrer: async ({ coches, suivis }, cle) => {
      // Goes through the shelves rather than the ticks, so the products are passed on in the order
      // of the window. Details typed beside a product that was unticked afterwards are left out,
      // and a ticked product that nobody touched gets its defaults here, since suivis has no entry
      // for it.
      const choisis = rayons.flatMap(({ categorie, produits }) =>
        produits
          .filter(({ _id }) => coches.has(_id))
          .map(({ _id }): [string, SaisieSuivi] => [
            _id,
            suivis[_id] ?? suiviInitial(categorie, reglagesEtablissement()),
          ]),
      );
      // The notice and the closing wait for this call: if it fails, neither happens and the window
      // keeps what was typed. The second part of the notice is dropped when comptes is 0.
      const { comptes } = await suivreProduits(new Map(choisis), crees, cle);
      notifier(traduire("Stock suivi"), {
        detail: [
          compterArticles(crees.size),
          ...(comptes ? [traduire("dont {n} avec leur stock actuel", { n: comptes })] : []),
        ].join(", "),
      });
      onFermer();
    },
  });
  // Picks the number of ticks alone, which is what the button shows; at 0 its label carries no
  // figure.
  const choisis = useValeurs(formulaire, ({ coches }) => coches.size);
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={PackageSearch}
      titre={traduire("Suivre des produits existants")}
      description={[
        traduire(
          "Un article de stock est créé pour chaque produit coché ; chaque vente en retire une unité.",
        ),
        restauration &&
          traduire(
            "Pour un verre tiré d'une bouteille ou un cocktail, réglez la composition dans la fiche du produit.",
          ),
      ]
        .filter(Boolean)
        .join(" ")}
      onFermer={onFermer}
      pied={
        rayons.length > 0 && (
          <PiedFormulaire de={formulaire} onAnnuler={onFermer}>
            {choisis
              ? traduirePluriel(choisis, "Suivre {n} produit", "Suivre {n} produits")
              : traduire("Suivre les produits")}
          </PiedFormulaire>
        )
      }
    >
      {rayons.length ? (
        <CadreFormulaire de={formulaire} className="">
          <Lignes de={formulaire} rayons={rayons} />
        </CadreFormulaire>
      ) : (
        <EtatVide icone={PackageCheck} titre={traduire("Tous les produits sont déjà suivis")} />
      )}
    </Fenetre>
  );
}

function Lignes({ de, rayons }: { de: Formulaire<Saisie>; rayons: readonly RayonASuivre[] }) {
  // The shelves keep their identity while the window is open, so the memo hands the same array to
  // the progressive list at each render instead of a new one.
  const { debut, suite } = useListeProgressive(useMemo(() => lignesDe(rayons), [rayons]));
  const voit = voitCouts(useRole());
  return (
    <ul
      // After a figure comes the next one: only the button follows all that is ticked.
      onKeyDown={(evenement) => {
        // Enter in a field of a form submits it by default in browsers, which would follow the
        // products while figures are still being typed.
        if (evenement.key === "Enter") evenement.preventDefault();
      }}
      className="flex flex-col gap-2"
    >
      {debut.map(({ rayon, produit }) =>
        produit ? (
          <LigneProduit
            key={produit._id}
            de={de}
            produit={produit}
            categorie={rayon.categorie}
            voitCouts={voit}
          />
        ) : (
          <TitreRayon key={rayon.categorie._id} de={de} rayon={rayon} />
        ),
      )}
      {suite}
    </ul>
  );
}

/**
 * Serves a single product as well as a whole shelf. The current ticks are read from the store and
 * copied into a new set, because the one in the form is read-only and a change has to arrive as a
 * new value. Ticking what is ticked already changes nothing.
 */
function cocher(de: Formulaire<Saisie>, produits: readonly Produit[], coche: boolean): void {
  const coches = new Set(de.etat.getState().valeurs.coches);
  for (const { _id } of produits) {
    if (coche) coches.add(_id);
    else coches.delete(_id);
  }
  de.changer({ coches });
}

function TitreRayon({ de, rayon }: { de: Formulaire<Saisie>; rayon: RayonASuivre }) {
  const { categorie, produits } = rayon;
  // A shelf that is partly ticked shows an empty box. With 2 products of 5 ticked, a first click
  // ticks the 3 others and a second one unticks the 5.
  const tous = useValeurs(de, ({ coches }) => produits.every(({ _id }) => coches.has(_id)));
  const { categories } = donneesLocales.getState();
  return (
    <li className="mt-3 first:mt-0">
      <label className="flex min-h-10 cursor-pointer items-center gap-3 font-semibold">
        <input type="checkbox" checked={tous} onChange={() => cocher(de, produits, !tous)} className="case" />
        {cheminCategorie(categories, categorie._id)}
        {categorie.station && reglagesEtablissement().modules.includes("restauration") && (
          <span className="text-petit font-normal text-encre-3">
            · <NomStation id={categorie.station} icone={false} />
          </span>
        )}
      </label>
    </li>
  );
}

interface ProprietesLigne {
  de: Formulaire<Saisie>;
  produit: Produit;
  categorie: Categorie;
  voitCouts: boolean;
}

/**
 * The detail fields are drawn for ticked products only. The prop voitCouts is renamed so that it
 * doesn't hide the imported function of that name. Without access to costs the field is left out,
 * and the cost stays as suiviInitial gives it.
 */
function LigneProduit({ de, produit, categorie, voitCouts: voit }: ProprietesLigne) {
  const { _id, nom } = produit;
  const coche = useValeurs(de, ({ coches }) => coches.has(_id));
  const saisi = useValeurs(de, ({ suivis }) => suivis[_id]);
  // Until something is typed the defaults are worked out at each render and not stored, so the
  // record holds just the products that were edited.
  const suivi = saisi ?? suiviInitial(categorie, reglagesEtablissement());
  // The first change stores the complete details, defaults included: typing a stock of 12 also
  // fixes the unit and the threshold shown at that time. The other products' entries come from the
  // store as it is now, so they aren't overwritten by an older render.
  const changer = (changement: Partial<SaisieSuivi>) =>
    de.changer({ suivis: { ...de.etat.getState().valeurs.suivis, [_id]: { ...suivi, ...changement } } });
  return (
    <li className="flex flex-wrap items-end gap-x-3 gap-y-2 rounded-xl border border-trait px-3 py-1.5">
      <label className="flex min-h-11 min-w-0 grow basis-52 cursor-pointer items-center gap-3">
        <input
          type="checkbox"
          checked={coche}
          onChange={() => cocher(de, [produit], !coche)}
          className="case"
        />
        <span className={classes("min-w-0 wrap-anywhere", coche ? "font-medium" : "text-encre-2")}>
          {nom}
        </span>
      </label>
      {coche && (
        <div className="grid grow grid-cols-2 gap-2 sm:flex-[0_1_34rem] sm:grid-cols-4">
          <Champ libelle={traduire("Unité")}>
            <ListeDeroulante
              aria-label={traduire("Unité de {nom}", { nom })}
              value={suivi.unite}
              onChange={({ target }) => changer({ unite: target.value })}
            >
              {unitesProposees(reglagesEtablissement()).map((unite) => (
                <option key={unite} value={unite}>
                  {uniteAccordee(unite, 1)}
                </option>
              ))}
            </ListeDeroulante>
          </Champ>
          <Champ libelle={traduire("Stock actuel")}>
            <SaisieDecimale
              aria-label={traduire("Stock actuel de {nom}", { nom })}
              placeholder={traduire("À compter")}
              valeur={suivi.stock}
              onChange={(stock) => changer({ stock })}
            />
          </Champ>
          <Champ libelle={traduire("Seuil")}>
            <SaisieDecimale
              aria-label={traduire("Seuil d'alerte de {nom}", { nom })}
              valeur={suivi.seuil}
              onChange={(seuil) => changer({ seuil })}
            />
          </Champ>
          {voit && (
            <Champ libelle={traduire("Prix d'achat")}>
              <SaisieSomme
                aria-label={traduire("Prix d’achat de {nom}", { nom })}
                valeur={suivi.cout}
                onChange={(cout) => changer({ cout })}
              />
            </Champ>
          )}
        </div>
      )}
    </li>
  );
}
