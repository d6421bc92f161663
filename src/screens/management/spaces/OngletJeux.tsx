/*
 * Lists the games billed by time, one card per family, each game with its rate worded in the
 * currency of the settings. The families are regrouped from the shared resources at each render. A
 * row or the add button sets the one local state, and the window stays mounted as long as that
 * state holds an object.
 */
import { Gamepad2, Plus } from "lucide-react";
import { useState } from "react";
import type { Ressource } from "@/core/data/documents/catalogue";
import { grouper } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { decrireTarifTemps } from "@/domain/workshop/tarifsJeux";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { FenetreSaisieJeu } from "./FenetreSaisieJeu";
import { LigneRessource } from "./LigneRessource";

/** Games billed by time, by family. */
export function OngletJeux() {
  const { ressources } = useListes();
  const { monnaie } = useReglagesCourants();
  // Games without a family share the empty key, and their card is titled "Autres jeux". As the
  // filter comes before the grouping, an empty map means there is no game at all.
  const familles = grouper(
    ressources.filter(({ genre }) => genre === "jeu"),
    ({ famille = "" }) => famille,
  );
  // An empty object opens the window on a new game, a stored one opens it for changes, and
  // undefined closes it.
  const [ouvert, setOuvert] = useState<Partial<Ressource>>();
  // Shown in the empty state or in the header of the first family only, so it is not repeated on
  // each card.
  const nouveau = (
    <Bouton variante="principal" icone={Plus} onClick={() => setOuvert({})}>
      {traduire("Nouveau jeu")}
    </Bouton>
  );
  return (
    <>
      {familles.size === 0 && (
        <CadreCarte>
          <EtatVide
            icone={Gamepad2}
            titre={traduire("Aucun jeu")}
            description={traduire("Ajoutez vos billards, consoles et terrains, avec leur prix de l’heure.")}
            action={nouveau}
          />
        </CadreCarte>
      )}
      {[...familles].map(([famille, jeux], rang) => (
        <CadreCarte key={famille}>
          <EnteteCarte titre={famille || traduire("Autres jeux")} actions={rang === 0 && nouveau} />
          <ul className="divide-y divide-trait">
            {jeux.map((jeu) => (
              <LigneRessource key={jeu._id} ressource={jeu} onModifier={setOuvert}>
                <span className="chiffres text-petit text-encre-3">
                  {decrireTarifTemps(jeu.tarifTemps, monnaie)}
                </span>
                {!jeu.actif && <Pastille>{traduire("Masqué")}</Pastille>}
              </LigneRessource>
            ))}
          </ul>
        </CadreCarte>
      ))}
      {ouvert && <FenetreSaisieJeu jeu={ouvert} onFermer={() => setOuvert(undefined)} />}
    </>
  );
}
