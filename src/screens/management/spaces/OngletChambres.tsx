/*
 * Lists the rooms of a hotel in a table with their category and rates, followed by the card of the
 * tourist tax. Rooms are filtered out of the shared resources and sorted by number, then drawn by
 * columns defined outside the component. Opening a row or pressing the add button fills one state,
 * which mounts the entry window with either a stored room or a draft.
 */
import { BedDouble, Plus } from "lucide-react";
import { useState } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { memoriser } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { comparerNumerotes, joindre } from "@/core/settings/textes";
import { tarifsPassage } from "@/domain/bookings/chambres";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { classes } from "@/ui/theme/classes";
import { CarteTaxeSejour } from "./CarteTaxeSejour";
import { FenetreSaisieChambre } from "./FenetreSaisieChambre";

/** 2 before 10. */
const chambresParNumero = memoriser((ressources: readonly Ressource[]) =>
  ressources.filter(({ genre }) => genre === "chambre").sort((a, b) => comparerNumerotes(a.nom, b.nom)),
);

/**
 * Sums up the stays of some hours in one phrase, or gives undefined when the room has none.
 */
function textePassages(chambre: Ressource): string | undefined {
  const passages = tarifsPassage(chambre);
  // The ends of the array become the ends of the range, so this counts on tarifsPassage giving the
  // shortest stay first.
  const [court, long] = [passages[0], passages.at(-1)];
  if (!court || !long) return undefined;
  // The same object at both ends means a single stay, which is worded with its own price instead
  // of a range.
  if (court === long)
    return traduire("Passage {heures} h · {prix}", {
      heures: court.heures,
      prix: formaterMontant(court.prix),
    });
  // The lowest price is sought among all stays because it need not belong to the shortest. With 2
  // h at 30, 4 h at 25 and 6 h at 50, the range is 2 to 6 h and the price shown is 25.
  return traduire("Passages {de} à {a} h · dès {prix}", {
    de: court.heures,
    a: long.heures,
    prix: formaterMontant(Math.min(...passages.map(({ prix }) => prix))),
  });
}

/**
 * No column depends on the state of the component, so the table gets the same array at each
 * render.
 */
const COLONNES: readonly Colonne<Ressource>[] = [
  {
    cle: "chambre",
    titre: traduire("Chambre"),
    // The value of horsService is itself the text of the badge. It is independent of actif, so a
    // room can carry both badges.
    cellule: ({ nom, actif, horsService }) => (
      <span className="inline-flex flex-wrap items-center gap-x-2 gap-y-1">
        <span className={classes(!actif && "text-encre-3")}>{nom}</span>
        {horsService && <Pastille ton="danger">{horsService}</Pastille>}
        {!actif && <Pastille>{traduire("Masquée¦chambre")}</Pastille>}
      </span>
    ),
  },
  {
    cle: "categorie",
    titre: traduire("Catégorie"),
    cellule: ({ typeChambre }) => typeChambre,
    tri: ({ typeChambre }) => typeChambre,
    carte: "sousTitre",
  },
  {
    cle: "passages",
    titre: traduire("Autres tarifs"),
    cellule: (chambre) => {
      // A room may have no rates at all. A rate of 0 counts as absent, and the double negation
      // below passes false instead of the number 0 to joindre.
      const { semaine, mois } = chambre.tarifs ?? {};
      return joindre(
        textePassages(chambre),
        !!semaine && traduire("Semaine · {prix}", { prix: formaterMontant(semaine) }),
        !!mois && traduire("Mois · {prix}", { prix: formaterMontant(mois) }),
      );
    },
    carte: "sousTitre",
    largeur: 20,
  },
  {
    cle: "nuit",
    titre: traduire("La nuit"),
    // Gives the bare number, unlike the column above, which formats its amounts into text.
    montant: ({ tarifs }) => tarifs?.nuit,
    carte: "valeur",
    largeur: 8,
  },
];

const cleChambre = ({ _id }: Ressource) => _id;

/** Rooms of a hotel with their rates, and the tourist tax. */
export function OngletChambres() {
  const { ressources } = useListes();
  // The filter makes a new array before the sort, so the order of the shared list is not
  // disturbed.
  const chambres = chambresParNumero(ressources);
  // Partial because a draft has no id yet; undefined keeps the window closed.
  const [ouverte, setOuverte] = useState<Partial<Ressource>>();
  // A new room starts with the category and rates of the first one in number order. If 101 is a
  // double, the draft is a double at the same rates; with no room yet, both are undefined and the
  // window still opens. The rates object is shared with that first room, so it must be copied, not
  // changed in place.
  const nouvelle = (
    <Bouton
      variante="principal"
      icone={Plus}
      onClick={() => setOuverte({ typeChambre: chambres[0]?.typeChambre, tarifs: chambres[0]?.tarifs })}
      className="max-sm:grow"
    >
      {traduire("Nouvelle chambre")}
    </Bouton>
  );
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <p className="mr-auto flex-[1_1_18rem] text-petit text-encre-2">
          {traduire(
            "Chaque chambre avec sa catégorie et ses tarifs : la nuit, et si vous les pratiquez le passage, la semaine, le mois.",
          )}
        </p>
        {chambres.length > 0 && nouvelle}
      </div>
      <CadreCarte className="overflow-clip">
        <Tableau
          libelle={traduire("Chambres")}
          colonnes={COLONNES}
          lignes={chambres}
          cle={cleChambre}
          onOuvrir={setOuverte}
          vide={
            <EtatVide
              icone={BedDouble}
              titre={traduire("Aucune chambre")}
              description={traduire(
                "Ajoutez vos chambres (101, 102…) avec leur prix de la nuit ; « Plusieurs chambres » les crée en série.",
              )}
              action={nouvelle}
            />
          }
        />
      </CadreCarte>
      <CarteTaxeSejour />
      {ouverte && <FenetreSaisieChambre chambre={ouverte} onFermer={() => setOuverte(undefined)} />}
    </div>
  );
}
