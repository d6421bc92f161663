/*
 * Draws the part of a product's form that deals with mixers, seen from both sides. A product
 * marked as a mixer gets the list of bottles it goes with and the way it is counted; a saved
 * product that receives mixers itself shows which ones, and how many are included. The values
 * belong to the form passed in, and the fields write back to it. Just the search text of the
 * bottle list is kept locally.
 */
import { useMemo, useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { comparerFrancais } from "@/core/data/documents/ordres";
import { grouper, indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre, sansAccents } from "@/core/settings/textes";
import { diluantsComprisParDefaut, droitsDiluants } from "@/domain/orders/diluants";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/EtatVide";
import { ChampDe } from "@/ui/forms/CadreFormulaire";
import type { Formulaire } from "@/ui/forms/etatFormulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { ChampRecherche, InterrupteurAide } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { SaisieDiluant } from "./produitStock";

/**
 * Without a produit, as for one that isn't saved yet, there is nothing to leave out of the bottle
 * list and no received mixers to show.
 */
interface Proprietes {
  de: Formulaire<SaisieDiluant>;
  produit: Produit | undefined;
}

/** Soft drinks that come with the bottles of a bar: which bottles one goes with, how many a bottle includes. */
export function SectionDiluants({ de, produit }: Proprietes) {
  // The switch changes this flag alone. Turning it off hides the fields below, but the bottles and
  // the number already entered stay in the form and show again when it is turned back on.
  const estDiluant = useValeurs(de, (valeurs) => valeurs.estDiluant);
  // Kept as a boolean in the form and turned into the two choice ids for display. The number per
  // bottle is asked for only when the mixer is counted apart.
  const aPart = useValeurs(de, (valeurs) => valeurs.aPart);
  return (
    <>
      <InterrupteurAide
        titre={traduire("C’est un diluant")}
        aide={traduire(
          "Soda ou jus donné avec les bouteilles : servi compris, il sort à 0 F et s’affiche « # » au bar, sur les bons et dans les ventes.",
        )}
        actif={estDiluant}
        onChange={(actif) => de.changer({ estDiluant: actif })}
      />
      {estDiluant && (
        <>
          <ChampDe
            groupe
            de={de}
            nom="liqueurs"
            libelle={traduire("Bouteilles qui prennent ce diluant")}
            aide={traduire("Laissez de côté celles qui n’en prennent pas (Martini, Baileys…).")}
          >
            {(champ) => <ChoixBouteilles {...champ} sauf={produit?._id} />}
          </ChampDe>
          <GroupeChoix
            libelle={traduire("Compte du diluant")}
            valeur={aPart ? "part" : "commun"}
            onChoisir={(choix) => de.changer({ aPart: choix === "part" })}
            options={[
              {
                id: "commun",
                libelle: traduire("Parmi les diluants compris"),
                detail: traduire("{n} par bouteille, au choix du client", { n: diluantsComprisParDefaut }),
              },
              {
                id: "part",
                libelle: traduire("À part"),
                detail: traduire("Un nombre propre, en plus (un Fruitas avec chaque vodka)"),
              },
            ]}
            className="grid-cols-1 sm:grid-cols-2"
          />
          {aPart && (
            <ChampDe de={de} nom="nombre" libelle={traduire("Nombre par bouteille")}>
              {(champ) => <SaisieDecimale {...champ} decimales={0} max={10} />}
            </ChampDe>
          )}
        </>
      )}
      {produit && <DiluantsRecus de={de} bouteille={produit} />}
    </>
  );
}

/**
 * Lists the mixers a bottle gives: first the names of the shared pool, then those counted apart
 * with their own number. Just the id is handed to droitsDiluants, so a number stored on the bottle
 * plays no part in whether the pool is listed. The field for the pool's size needs at least one
 * mixer in it.
 */
function DiluantsRecus({ de, bouteille }: { de: Formulaire<SaisieDiluant>; bouteille: Produit }) {
  const { produits } = useListes("produits");
  // With none included the pool would be left out, and its size couldn't be set again.
  const droits = droitsDiluants({ _id: bouteille._id }, produits);
  // A product that no mixer goes with gets no frame at all.
  if (!droits) return null;
  const { commun, aPart } = droits;
  return (
    <div className="flex flex-col gap-3 rounded-xl border border-trait p-3.5 text-petit">
      <div>
        <p className="font-medium">{traduire("Cette bouteille donne des diluants")}</p>
        <p className="text-encre-2">
          {joindre(
            commun.diluants.map(({ nom }) => nom).join(", "),
            ...aPart.map(({ produit: { nom }, nombre }) =>
              traduire("{nom} : {n} à part", { nom, n: nombre }),
            ),
          )}
        </p>
      </div>
      {commun.diluants.length > 0 && (
        <ChampDe
          de={de}
          nom="diluantsCompris"
          libelle={traduire("Diluants compris par bouteille")}
          aide={traduire("Vide : {n}. 0 : seulement ceux comptés à part.", { n: diluantsComprisParDefaut })}
        >
          {(champ) => (
            <SaisieDecimale
              {...champ}
              decimales={0}
              max={20}
              placeholder={String(diluantsComprisParDefaut)}
            />
          )}
        </ChampDe>
      )}
    </div>
  );
}

/** Categories where bottles for mixing usually stand, in the languages of the menus. */
const MOTIF_SPIRITUEUX =
  /spiritu|bouteille|liqueur|whisk|vodka|gin|rhum|cognac|champagne|vin|spirit|bottle|liquor/i;

interface ProprietesBouteilles {
  valeur: readonly string[];
  onChange: (ids: readonly string[]) => void;
  /** The mixer itself. */
  sauf: string | undefined;
}

/**
 * The chosen ids belong to the caller, and each change is sent up as a new array. An id whose
 * bottle is no longer offered, because it was deactivated for instance, has no row here but stays
 * in valeur and counts in the number shown at the top.
 */
function ChoixBouteilles({ valeur, onChange, sauf }: ProprietesBouteilles) {
  const { produits, categories } = useListes("produits", "categories");
  const [recherche, setRecherche] = useState("");
  const bouteilles = useMemo(() => {
    const parId = indexerParId(categories);
    return produits.flatMap((produit) => {
      const categorie = parId.get(produit.categorieId);
      // A bottle is offered when it is active, isn't a mixer, isn't the product being edited and
      // stands in a category of the bar. A product whose category can't be found fails the last
      // test and is left out.
      const offerte =
        produit.actif && !produit.diluant && produit._id !== sauf && categorie?.station === "bar";
      // An empty array makes flatMap skip the product. The test being a constant, TypeScript knows
      // here that categorie is defined.
      return offerte ? { id: produit._id, nom: produit.nom, rayon: categorie.nom } : [];
    });
  }, [produits, categories, sauf]);

  const choisies = new Set(valeur);
  const cherche = sansAccents(recherche);
  // Shelves with a chosen bottle come first, then those whose name suggests spirits, then the
  // rest. With nothing chosen, "Vins" gets 1 and "Bières" 2; tick one beer and "Bières" gets 0 and
  // moves ahead. The ids are those left by the search, so a chosen bottle that is filtered out
  // doesn't lift its shelf.
  const rang = (rayon: string, ids: readonly string[]) =>
    ids.some((id) => choisies.has(id)) ? 0 : MOTIF_SPIRITUEUX.test(rayon) ? 1 : 2;
  // The search runs over the bottle's name and its category's name together, accents removed on
  // both sides, so typing a category brings up its bottles. Grouping is by name: two categories
  // that share one appear as a single section, which also keeps the section keys unique.
  const groupes = [
    ...grouper(
      bouteilles.filter(({ nom, rayon }) => sansAccents(`${nom} ${rayon}`).includes(cherche)),
      ({ rayon }) => rayon,
    ),
  ]
    .map(([rayon, siennes]) => ({ rayon, siennes, ids: siennes.map(({ id }) => id) }))
    .sort((a, b) => rang(a.rayon, a.ids) - rang(b.rayon, b.ids) || comparerFrancais(a.rayon, b.rayon));

  // Adding goes through a set so that no id is there twice: ["a"] with ["a", "b"] gives ["a",
  // "b"]. Removing takes out the given ids and leaves the others in their order.
  const cocher = (ids: readonly string[], coche: boolean) =>
    onChange(coche ? [...new Set([...valeur, ...ids])] : valeur.filter((id) => !ids.includes(id)));

  return (
    <div className="rounded-xl border border-trait">
      <div className="flex items-center gap-3 border-b border-trait p-2">
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Rechercher une bouteille")}
          className="flex-1"
        />
        <span className="shrink-0 pr-1 text-petit text-encre-2">
          {traduirePluriel(valeur.length, "{n} choisie", "{n} choisies")}
        </span>
      </div>
      <div className="max-h-72 overflow-y-auto p-2">
        {groupes.map(({ rayon, siennes, ids }) => {
          // Looks at the bottles that the search leaves in the section, and the button acts on the
          // same ones: those filtered out keep their tick or lack of one. If a single one is
          // unticked, the button ticks the whole section.
          const toutes = ids.every((id) => choisies.has(id));
          return (
            <section key={rayon} aria-label={rayon}>
              <div className="flex items-center justify-between gap-2 pl-2">
                <h4 className="text-xs font-semibold text-encre-3">{rayon}</h4>
                <Bouton taille="sm" variante="fantome" onClick={() => cocher(ids, !toutes)}>
                  {toutes ? traduire("Tout décocher") : traduire("Tout cocher")}
                </Bouton>
              </div>
              {siennes.map(({ id, nom }) => (
                <label
                  key={id}
                  className="flex min-h-10 cursor-pointer items-center gap-3 rounded-lg px-2 hover:bg-surface-2"
                >
                  <input
                    type="checkbox"
                    checked={choisies.has(id)}
                    onChange={({ target }) => cocher([id], target.checked)}
                    className="case"
                  />
                  <span className="min-w-0 wrap-anywhere">{nom}</span>
                </label>
              ))}
            </section>
          );
        })}
        {groupes.length === 0 && (
          <Encart ton="neutre">{traduire("Aucune bouteille du bar ne correspond.")}</Encart>
        )}
      </div>
    </div>
  );
}
