/*
 * Shows one table component in four situations: a long list, a grouped list, one that is loading
 * and one that is empty. The rows are computed from their index, so each load gives the same
 * articles, and the four tables share the same columns and key function. In the long list, typing
 * a search or choosing a family changes state held here, which filters the rows again before they
 * go back down to the table. Opening a row sends its name up to the card's header.
 */
import { Percent, Plus, Printer, ReceiptText } from "lucide-react";
import { useMemo, useState } from "react";
import { notifier } from "@/core/device/notifications";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { Groupe } from "./Groupe";

interface Article {
  id: string;
  nom: string;
  famille: string;
  stock: number;
  prix: number;
  valeur: number;
}

const NOMS = ["Riz parfumé 5 kg", "Lait en poudre 400 g", "Savon de ménage", "Huile végétale", "Eau 1,5 L"];
const FAMILLES = ["Épicerie", "Hygiène et entretien de la maison", "Boissons"];
/**
 * Each value follows from the index. For n = 9: name 5 of the 5 with number 10, the first family,
 * stock 63 % 60 = 3, price 150 + 3150 = 3300 and value 3 × 3300 = 9900. Stock stays within 0 to
 * 59, and is 0 at every sixtieth article, starting with the first.
 */
const articles = (nombre: number): Article[] =>
  Array.from({ length: nombre }, (_, n) => ({
    id: `article ${n}`,
    nom: `${NOMS[n % NOMS.length]} n° ${n + 1}`,
    famille: FAMILLES[n % FAMILLES.length]!,
    stock: (n * 7) % 60,
    prix: 150 + ((n * 350) % 9000),
    valeur: ((n * 7) % 60) * (150 + ((n * 350) % 9000)),
  }));

const COLONNES: readonly Colonne<Article>[] = [
  { cle: "nom", titre: "Article", cellule: ({ nom }) => nom, tri: ({ nom }) => nom },
  {
    cle: "famille",
    titre: "Famille",
    cellule: ({ famille }) => famille,
    tri: ({ famille }) => famille,
    carte: "sousTitre",
  },
  {
    cle: "stock",
    titre: "Stock",
    // Five or fewer turns the number into an alert badge: 3 reads "3 à commander", 7 stays a plain
    // 7. Sorting therefore needs its own accessor, which returns the bare number.
    cellule: ({ stock }) => (stock > 5 ? stock : <Pastille ton="alerte">{stock} à commander</Pastille>),
    tri: ({ stock }) => stock,
    droite: true,
    largeur: 9,
  },
  { cle: "prix", titre: "Prix", montant: ({ prix }) => prix, largeur: 8, carte: "absente" },
  {
    cle: "valeur",
    titre: "Valeur",
    // A value of 0 becomes null, so an article out of stock, such as the first one, hands the
    // table no amount instead of a zero.
    montant: ({ valeur }) => valeur || null,
    largeur: 10,
    carte: "valeur",
    total: true,
  },
  {
    cle: "actions",
    titre: "Étiquette",
    cellule: ({ nom }) => (
      <BoutonIcone
        icone={Printer}
        libelle={`Étiquette : ${nom}`}
        onClick={() => notifier(`Étiquette : ${nom}`)}
      />
    ),
    carte: "actions",
    largeur: 4.5,
  },
];

/**
 * Built once when the module loads, outside the component, so that a render neither makes 20 000
 * objects again nor changes the identity of the rows.
 */
const BEAUCOUP = articles(20_000);
/**
 * Families alternate from row to row, so grouping these 14 has to gather rows that aren't
 * neighbours: 5, 5 and 4 of them.
 */
const QUELQUES = articles(14);
const cle = ({ id }: Article) => id;
const famille = (article: Article) => article.famille;

export function Tableaux() {
  const [ouvert, setOuvert] = useState("");
  const [recherche, setRecherche] = useState("");
  const [choisie, setChoisie] = useState("");
  // Empty strings match everything in both tests, so the list starts whole. The search respects
  // capitals and accents. No family name begins with another, which makes the prefix test as
  // strict as equality once one is chosen. Opening an article renders again without filtering
  // again.
  const trouves = useMemo(
    () =>
      BEAUCOUP.filter((article) => article.nom.includes(recherche) && article.famille.startsWith(choisie)),
    [recherche, choisie],
  );
  return (
    <Groupe titre="Tableaux" className="grid grid-cols-[minmax(0,1fr)] gap-3">
      <CadreCarte className="h-128 overflow-y-auto">
        <EnteteCarte
          icone={ReceiptText}
          titre="20 000 articles"
          sousTitre={ouvert || "Aucun article ouvert"}
        />
        <Tableau
          libelle="Articles"
          colonnes={COLONNES}
          lignes={trouves}
          outils={{
            recherche: { valeur: recherche, onChange: setRecherche, placeholder: "Rechercher un article" },
            filtre: !!choisie,
            filtres: (
              <ListeDeroulante
                aria-label="Famille"
                value={choisie}
                onChange={({ target }) => setChoisie(target.value)}
              >
                <option value="">Toutes les familles</option>
                {FAMILLES.map((nom) => (
                  <option key={nom}>{nom}</option>
                ))}
              </ListeDeroulante>
            ),
            actions: (
              <BoutonIcone icone={Plus} libelle="Créer un article" variante="principal" className="size-11" />
            ),
          }}
          cle={cle}
          onOuvrir={({ nom }) => setOuvert(nom)}
          actions={(choisis, terminer) => (
            <Bouton
              taille="sm"
              icone={Percent}
              onClick={() => {
                // The count is read before the selection is handed back through terminer.
                notifier(`${choisis.length} prix changés`);
                terminer();
              }}
            >
              Changer les prix
            </Bouton>
          )}
          vide={null}
        />
      </CadreCarte>
      <CadreCarte className="h-96 overflow-y-auto">
        <Tableau
          libelle="Articles par famille"
          colonnes={COLONNES}
          lignes={QUELQUES}
          cle={cle}
          groupe={famille}
          vide={null}
        />
      </CadreCarte>
      <div className="grid gap-3 sm:grid-cols-2">
        <CadreCarte>
          <Tableau libelle="En route" colonnes={COLONNES} lignes={[]} cle={cle} vide={null} chargement />
        </CadreCarte>
        <CadreCarte>
          <Tableau
            libelle="Vide"
            colonnes={COLONNES}
            lignes={[]}
            cle={cle}
            vide={<EtatVide icone={ReceiptText} titre="Aucun article" description="Créez le premier." />}
          />
        </CadreCarte>
      </div>
    </Groupe>
  );
}
