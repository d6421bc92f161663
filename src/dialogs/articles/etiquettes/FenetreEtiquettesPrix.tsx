/*
 * Lets the user tick articles, choose a paper format and a number of copies, then prints their
 * price labels. The catalogue is narrowed once to the articles that can have a label. From that
 * list, the search makes the rows of the table and the ticks make what is printed, neither
 * depending on the other. Ticks are kept as ids, and the number of labels follows from them and
 * from the copies.
 */
import { Printer, SearchX, Tag } from "lucide-react";
import { useDeferredValue, useMemo, useState } from "react";
import type { Produit } from "@/core/data/documents/catalogue";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formatEtiquettesChoisi } from "@/devices/pages/etiquettes";
import { etiquetteProduit, imprimerEtiquettesPrix } from "@/devices/pages/etiquettesPrix";
import { ean13Valide } from "@/domain/catalogue/codesBarres";
import { rechercheMedicament } from "@/domain/catalogue/medicaments";
import { libelleParUnite, uniteMesure } from "@/domain/catalogue/mesures";
import { Bouton } from "@/ui/blocks/Bouton";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { useEtatGarde } from "@/ui/forms/useEtatGarde";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { ChoixFormat, NombreEtiquettes } from "./ChoixFormat";

/**
 * Must hold 1, the value that `copies` starts with.
 */
const COPIES = [1, 2, 3, 4, 6, 8, 12, 24];

/**
 * Must give the same `_id` that `choisis` looks up, since the ticks of the table are kept by this
 * key.
 */
const cleProduit = ({ _id }: Produit) => _id;

const COLONNES: readonly Colonne<Produit>[] = [
  { cle: "nom", titre: traduire("Article"), cellule: ({ nom }) => nom, tri: ({ nom }) => nom },
  {
    cle: "code",
    titre: traduire("Code-barres"),
    // What the label can't show as bars stands out.
    cellule: ({ codeBarre }) =>
      codeBarre && ean13Valide(codeBarre) ? (
        <span className="chiffres">{codeBarre}</span>
      ) : (
        <Pastille>{codeBarre || traduire("Sans code-barres")}</Pastille>
      ),
    largeur: 10,
    carte: "sousTitre",
  },
  {
    cle: "prix",
    titre: traduire("Prix"),
    cellule: (produit) => (
      <>
        <Montant valeur={produit.prix} />
        {produit.parPoids && ` ${libelleParUnite(uniteMesure(produit))}`}
      </>
    ),
    // Sorts on the number, not on the text shown, so that 900 comes before 1000.
    tri: ({ prix }) => prix,
    droite: true,
    largeur: 9,
    carte: "valeur",
  },
];

/** Labels for the shelves: the articles, how many of each, and the paper. */
export function FenetreEtiquettesPrix({ onFermer }: { onFermer: () => void }) {
  const { produits, modeles } = useListes();
  const [format, setFormat] = useState(formatEtiquettesChoisi);
  const [copies, setCopies] = useState(1);
  const [coches, cocher] = useEtatGarde<readonly string[]>("étiquettes", () => []);
  // Ticks are stored as an array; the set serves lookups and the table, and stays the same object
  // until the ticks change.
  const cles = useMemo(() => new Set(coches), [coches]);
  const [recherche, setRecherche] = useState("");

  const etiquetables = useMemo(() => produits.filter(({ actif, formule }) => actif && !formule), [produits]);
  // The field shows each letter at once and the filter follows in a less urgent render, so that a
  // long catalogue doesn't hold up typing.
  const cherche = useDeferredValue(recherche);
  const trouves = useMemo(() => etiquetables.filter(rechercheMedicament(cherche)), [etiquetables, cherche]);
  // Taken from `etiquetables`, not from `trouves`: a ticked article that the search hides is still
  // counted and printed. An id that is no longer in the list drops out.
  const choisis = useMemo(() => etiquetables.filter(({ _id }) => cles.has(_id)), [etiquetables, cles]);
  // 3 articles with 4 copies give 12; at 0 the print button is disabled.
  const nombre = choisis.length * copies;

  // Copies of an article are printed in a row: A and B with 2 copies give A, A, B, B, in the order
  // of the catalogue and not of the ticks.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={Tag}
      titre={traduire("Étiquettes de prix")}
      description={traduire("Planches A4 ou rouleau d’étiquettes, avec le code-barres de chaque article.")}
      onFermer={() => {
        // Closing empties the ticks first, so that none stays kept under "étiquettes".
        cocher([]);
        onFermer();
      }}
      pied={
        <>
          <NombreEtiquettes nombre={nombre} format={format} />
          <Bouton
            variante="principal"
            icone={Printer}
            disabled={!nombre}
            onClick={() =>
              imprimerEtiquettesPrix(
                choisis.flatMap((produit) => Array(copies).fill(etiquetteProduit(produit, modeles))),
                format,
              )
            }
          >
            {traduire("Imprimer")}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        <div className="grid grid-cols-[minmax(0,1fr)_auto] gap-4">
          <ChoixFormat valeur={format} onChange={setFormat} />
          <Champ libelle={traduire("Par article¦étiquettes")}>
            <ListeDeroulante value={copies} onChange={({ target }) => setCopies(Number(target.value))}>
              {COPIES.map((n) => (
                <option key={n}>{n}</option>
              ))}
            </ListeDeroulante>
          </Champ>
        </div>
        <ChampRecherche
          valeur={recherche}
          onChange={setRecherche}
          placeholder={traduire("Rechercher un article")}
        />
        <div className="-mx-5 border-t border-trait sm:-mx-6">
          <Tableau
            libelle={traduire("Articles")}
            colonnes={COLONNES}
            lignes={trouves}
            cle={cleProduit}
            choix={{ cles, onChange: (choix) => cocher([...choix]) }}
            vide={<EtatVide icone={SearchX} titre={traduire("Aucun article trouvé")} />}
          />
        </div>
      </div>
    </Fenetre>
  );
}
