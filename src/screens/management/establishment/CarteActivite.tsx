import { useState } from "react";
import { useStore } from "zustand";
import { secteurParId } from "@/core/access/tables/secteurs";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommeDe } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { additionsOuvertes } from "@/domain/till/transactionsCaisse";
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
import { type ProprietesFiche, serviceArrete } from "./formulaireFiche";

/** Without table service nobody would find these bills again. */
function AdditionsARegler() {
  const additions = useStore(donneesLocales, additionsOuvertes);
  if (!additions.length) return null;
  return (
    <Encart ton="danger" data-refuse>
      <p>
        {traduirePluriel(
          additions.length,
          "Une addition de la salle n’est pas réglée ({montant}) : encaissez-la avant d’arrêter le service à table.",
          "{n} additions de la salle ne sont pas réglées ({montant}) : encaissez-les avant d’arrêter le service à table.",
          { montant: formaterMontant(sommeDe(additions, ({ reste }) => reste)) },
        )}
      </p>
      <LienBouton to="/salle" className="mt-2">
        {traduire("Voir la salle")}
      </LienBouton>
    </Encart>
  );
}

/** The trade, which decides on words, categories and functions. */
export function CarteActivite({ de }: ProprietesFiche) {
  const secteur = useValeurs(de, (valeurs) => valeurs.secteur);
  const modules = useValeurs(de, (valeurs) => valeurs.modules);
  const { secteur: actuel, modules: actuels } = useReglagesCourants();
  const [ouverte, setOuverte] = useState(false);
  const { nom, exemples } = secteurParId(secteur);
  const titre = traduire("Secteur d'activité");
  const choisir = (choisi: string) => {
    // A module that was switched on stays: what it sold would no longer be found.
    de.changer({ secteur: choisi, modules: [...new Set([...modules, ...secteurParId(choisi).modules])] });
    setOuverte(false);
  };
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
          {serviceArrete(modules, actuels) && <AdditionsARegler />}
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
