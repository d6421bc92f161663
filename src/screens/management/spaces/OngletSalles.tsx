/*
 * Lists the halls let for events with their capacity, above the card of the contract terms. The
 * halls are taken from the shared resources at each render, and the single local state opens the
 * same entry window as the agenda tab, on a new hall or on the one whose row was chosen.
 */
import { DoorOpen, Plus } from "lucide-react";
import { useState } from "react";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { CarteConditionsContrat } from "./CarteConditionsContrat";
import { FenetreSaisieRessource, type RessourceOuverte } from "./FenetreSaisieRessource";
import { LigneRessource } from "./LigneRessource";

/** Halls let for events, and what their contracts say. */
export function OngletSalles() {
  const { ressources } = useListes();
  // People, workstations and other resources come in the same list, so the counts and the empty
  // state below must use this filtered array.
  const salles = ressources.filter(({ genre }) => genre === "salle");
  // A row stores its whole resource here, whereas the add button stores only the genre, which
  // tells the window what kind to create.
  const [ouverte, setOuverte] = useState<RessourceOuverte>();
  // Goes in the card's header once a hall exists, and in the empty state before that, so it is
  // drawn once.
  const nouvelle = (
    <Bouton variante="principal" icone={Plus} onClick={() => setOuverte({ genre: "salle" })}>
      {traduire("Nouvelle salle")}
    </Bouton>
  );
  // The double negation on the capacity matters: React would print a bare 0 in the row, while
  // false draws nothing.
  return (
    <div className="flex flex-col gap-3">
      <CadreCarte>
        <EnteteCarte
          titre={traduire("Salles")}
          sousTitre={traduire(
            "Les salles louées pour les événements ; une salle ne sert qu’un événement à la fois, montage compris.",
          )}
          actions={salles.length > 0 && nouvelle}
        />
        {salles.length === 0 ? (
          <EtatVide
            icone={DoorOpen}
            titre={traduire("Aucune salle")}
            description={traduire("Ajoutez vos salles (grande salle, jardin, terrasse…) avec leur capacité.")}
            action={nouvelle}
          />
        ) : (
          <ul className="divide-y divide-trait">
            {salles.map((salle) => (
              <LigneRessource key={salle._id} ressource={salle} onModifier={setOuverte}>
                {!!salle.capacite && (
                  <Pastille ton="info">{traduirePluriel(salle.capacite, "{n} place", "{n} places")}</Pastille>
                )}
                {!salle.actif && <Pastille>{traduire("Masquée")}</Pastille>}
              </LigneRessource>
            ))}
          </ul>
        )}
      </CadreCarte>
      <CarteConditionsContrat />
      {ouverte && <FenetreSaisieRessource ouverte={ouverte} onFermer={() => setOuverte(undefined)} />}
    </div>
  );
}
