/*
 * Shows the people and the workstations of the agenda in two lists, and below them the articles
 * that have a duration. Everything is derived from the shared lists at render; the only local
 * state says what the entry window is open on. A row hands its resource up through ListeGenre to
 * that state, and the add buttons put a bare genre in it. Closing the window resets it to
 * undefined.
 */
import { CalendarDays, Plus } from "lucide-react";
import { useState } from "react";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import type { Produit, Ressource } from "@/core/data/documents/catalogue";
import { memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { libelleDuree } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide, TexteVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { BoutonsDeplacer } from "./BoutonsDeplacer";
import { FenetreSaisieRessource, type RessourceOuverte } from "./FenetreSaisieRessource";
import { LigneRessource } from "./LigneRessource";

/** Who receives clients, and where. */
export function OngletAgenda() {
  const { ressources } = useListes();
  const { secteur } = useReglagesCourants();
  // Undefined while the window is closed. A new entry is only a genre, such as { genre: "poste" },
  // whereas a row puts its existing resource here.
  const [ouverte, setOuverte] = useState<RessourceOuverte>();
  // Built once and placed in one of two spots: beside the introduction when there are resources,
  // inside the empty state otherwise. The two conditions exclude each other, so the button appears
  // once.
  const nouvelle = (
    <Bouton
      variante="principal"
      icone={Plus}
      onClick={() => setOuverte({ genre: "personne" })}
      className="max-sm:grow"
    >
      {traduire("Nouvelle personne")}
    </Bouton>
  );
  // The genre serves both as React key and as filter on the resources, so it must match the stored
  // value exactly. The order here is the order of the cards.
  const listes = [
    {
      genre: "personne",
      titre: traduire("Personnes"),
      vide: traduire("Aucune personne : l’agenda n’a pas encore de colonne."),
    },
    {
      genre: "poste",
      titre: traduire("Postes (cabines, fauteuils)"),
      vide: traduire("Facultatif : pour qu’une cabine ou un fauteuil ne serve pas deux clients à la fois."),
    },
  ];
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <p className="mr-auto flex-[1_1_18rem] text-petit text-encre-2">
          {traduire(
            "Une colonne par personne dans l’agenda ; un poste (cabine, fauteuil) ne sert qu’un client à la fois.",
          )}
        </p>
        <Bouton icone={Plus} onClick={() => setOuverte({ genre: "poste" })} className="max-sm:grow">
          {traduire("Nouveau poste")}
        </Bouton>
        {ressources.length > 0 && nouvelle}
      </div>
      {ressources.length === 0 ? (
        <CadreCarte>
          <EtatVide
            icone={CalendarDays}
            titre={traduire("Préparez votre agenda")}
            description={traduire(
              "Ajoutez les personnes qui reçoivent les clients ({role}) et, si besoin, vos cabines ou fauteuils. Donnez ensuite une durée à vos prestations, dans la fiche de chaque article.",
              { role: vocabulaireSecteur(secteur).serveur.toLowerCase() },
            )}
            action={nouvelle}
          />
        </CadreCarte>
      ) : (
        <div className="grid grid-cols-1 items-start gap-3 xl:grid-cols-2">
          {listes.map(({ genre, titre, vide }) => (
            <ListeGenre
              key={genre}
              titre={titre}
              vide={vide}
              ressources={ressources.filter((ressource) => ressource.genre === genre)}
              onModifier={setOuverte}
            />
          ))}
        </div>
      )}
      <PrestationsReservables />
      {ouverte && <FenetreSaisieRessource ouverte={ouverte} onFermer={() => setOuverte(undefined)} />}
    </div>
  );
}

interface ProprietesListe {
  titre: string;
  vide: string;
  /**
   * Resources of a single genre, in display order. The same array goes to the move buttons as the
   * set the row belongs to, so people and workstations are not mixed there.
   */
  ressources: readonly Ressource[];
  onModifier: (ressource: Ressource) => void;
}

/**
 * Hidden resources stay in the list with a badge, and the count in the header includes them. A
 * resource without a commission spreads nothing into Commission, which then relies on its own
 * defaults.
 */
const ListeGenre = ({ titre, vide, ressources, onModifier }: ProprietesListe) => (
  <CadreCarte>
    <EnteteCarte titre={titre} actions={<Pastille>{ressources.length}</Pastille>} />
    {ressources.length === 0 ? (
      <TexteVide>{vide}</TexteVide>
    ) : (
      <ul className="divide-y divide-trait">
        {ressources.map((ressource) => (
          <LigneRessource
            key={ressource._id}
            ressource={ressource}
            onModifier={onModifier}
            actions={<BoutonsDeplacer genre="ressource" fiche={ressource} siennes={ressources} />}
          >
            <Commission {...ressource.commission} />
            {!ressource.actif && <Pastille>{traduire("Masqué")}</Pastille>}
          </LigneRessource>
        ))}
      </ul>
    )}
  </CadreCarte>
);

/**
 * Either rate may be missing and counts as 0. With prestations at 10 and no produits, the badge
 * reads "10 % · 0 % produits"; with both at 0, nothing is drawn.
 */
function Commission({ prestations = 0, produits = 0 }: NonNullable<Ressource["commission"]>) {
  if (!prestations && !produits) return null;
  return (
    <Pastille ton="info">{traduire("{p} % · {q} % produits", { p: prestations, q: produits })}</Pastille>
  );
}

/**
 * Wrapped at module level, since a wrapper made inside the component would be a new one at each
 * render. The flatMap filters and formats in one pass: a hidden article, or one whose duration is
 * missing or 0, gives an empty array and vanishes, and the others give their name with the
 * duration in brackets.
 */
const reservables = memoriser((produits: readonly Produit[]) =>
  produits.flatMap(({ actif, nom, duree }) => (actif && duree ? `${nom} (${libelleDuree(duree)})` : [])),
);

function PrestationsReservables() {
  const { produits } = useListes();
  // Both the sentence and the count below come from this array, so they agree. When it is empty, a
  // hint on where to set a duration takes their place.
  const prestations = reservables(produits);
  return (
    <CadreCarte>
      <EnteteCarte titre={traduire("Prestations avec une durée")} />
      <p className="p-4 text-petit text-encre-2">
        {prestations.length ? (
          <>
            {joindre(...prestations)}
            <span className="mt-1.5 block text-encre-3">
              {traduirePluriel(
                prestations.length,
                "{n} prestation réservable",
                "{n} prestations réservables",
              )}
            </span>
          </>
        ) : (
          traduire(
            "Aucune encore : ouvrez un article de la carte et indiquez sa durée pour le proposer à la prise de rendez-vous.",
          )
        )}
      </p>
    </CadreCarte>
  );
}
