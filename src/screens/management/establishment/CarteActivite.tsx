/*
 * Shows the trade and the functions of the till as the form has them, and lets both be changed.
 * Choices go into the shared form through `de.changer`; nothing is saved here. The form's values
 * are compared with the settings in force and with the open notes, and a warning appears for each
 * function that `modulesRetenus` returns. Picking another trade happens in a window, which closes
 * on the choice.
 */
import { useState } from "react";
import { useStore } from "zustand";
import { moduleParId } from "@/core/access/tables/modules";
import { secteurParId } from "@/core/access/tables/secteurs";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { notesOuvertes } from "@/domain/bookings/notesOuvertes";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { useValeurs } from "@/ui/forms/useFormulaire";
import { ICONES_SECTEURS } from "@/ui/theme/icones";
import { ChoixModules, ChoixSecteur, FonctionsSecteur } from "./ChoixSecteur";
import { modulesRetenus, type ProprietesFiche } from "./formulaireFiche";

/**
 * Where the notes of a function are settled, by module id. A module that isn't listed leads to
 * "/".
 */
const ADRESSES: Readonly<Record<string, string>> = {
  restauration: "/salle",
  epicerie: "/vente",
  agenda: "/agenda",
  evenements: "/evenements",
  hebergement: "/hebergement",
  atelier: "/atelier",
  temps: "/temps",
};

/**
 * Tells which function still has unpaid notes and links to the screen where they can be settled. A
 * module that the table doesn't know is shown by its id.
 */
function NotesARegler({ module, nombre }: { module: string; nombre: number }) {
  const nom = moduleParId(module)?.nom ?? module;
  return (
    <Encart ton="danger" data-refuse>
      <p>
        {traduirePluriel(
          nombre,
          "{nom} : une note n’est pas réglée. Encaissez-la avant d’arrêter cette fonction.",
          "{nom} : {n} notes ne sont pas réglées. Encaissez-les avant d’arrêter cette fonction.",
          { nom },
        )}
      </p>
      <LienBouton to={ADRESSES[module] ?? "/"} className="mt-2">
        {traduire("Ouvrir « {nom} »", { nom })}
      </LienBouton>
    </Encart>
  );
}

/** The trade, which decides on words, categories and functions. */
export function CarteActivite({ de }: ProprietesFiche) {
  // The trade and modules picked in the form, which may not be saved yet. The `actuel` and
  // `actuels` below are those in force.
  const secteur = useValeurs(de, (valeurs) => valeurs.secteur);
  const modules = useValeurs(de, (valeurs) => valeurs.modules);
  const { secteur: actuel, modules: actuels } = useReglagesCourants();
  // Open notes counted by module id. The store recomputes the selection when the local data
  // changes, so a warning can go once its notes are settled.
  const notes = useStore(donneesLocales, notesOuvertes);
  const [ouverte, setOuverte] = useState(false);
  const { nom, exemples } = secteurParId(secteur);
  const titre = traduire("Secteur d'activité");
  // Trade and modules change in one call, so the form never holds the new trade with the old
  // modules alone. The set removes duplicates: with "restauration" and "agenda" on, a trade that
  // brings "agenda" and "atelier" gives "restauration", "agenda", "atelier".
  const choisir = (choisi: string) => {
    // A module that was switched on stays: what it sold would no longer be found.
    de.changer({ secteur: choisi, modules: [...new Set([...modules, ...secteurParId(choisi).modules])] });
    setOuverte(false);
  };
  // A trade without an icon takes that of "commerce". The window gets both the form's trade and
  // the one in force, and it is mounted only while open, so it starts afresh each time.
  return (
    <CadreCarte>
      <EnteteCarte
        titre={titre}
        sousTitre={traduire(
          "Le vocabulaire, les catégories et les fonctions de la caisse suivent le métier de l’établissement",
        )}
        actions={<Bouton onClick={() => setOuverte(true)}>{traduire("Changer")}</Bouton>}
      />
      <div className="flex flex-col gap-5 p-4">
        <div className="flex items-center gap-3">
          <TuileIcone icone={ICONES_SECTEURS[secteur] ?? ICONES_SECTEURS.commerce} ton="laiton" />
          <div className="min-w-0">
            <p className="font-semibold">{nom}</p>
            <p className="text-xs leading-4.5 text-encre-3">{exemples}</p>
          </div>
        </div>
        <FonctionsSecteur secteur={secteur} />
        <div>
          <h3 className="intitule">{traduire("Fonctions de la caisse")}</h3>
          <ChoixModules valeur={modules} onChange={(choisis) => de.changer({ modules: choisis })} />
          {modulesRetenus({ modules }, actuels, notes).map((module) => (
            <NotesARegler key={module} module={module} nombre={notes.get(module) ?? 0} />
          ))}
        </div>
      </div>
      {ouverte && (
        <Fenetre
          titre={titre}
          description={traduire("Choisissez le métier de l’établissement.")}
          taille="xxl"
          onFermer={() => setOuverte(false)}
        >
          <ChoixSecteur valeur={secteur} actuel={actuel} onChange={choisir} />
        </Fenetre>
      )}
    </CadreCarte>
  );
}
