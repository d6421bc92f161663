/*
 * Renders a gallery of form controls in their various states: plain, with an icon or suffix, in
 * error, with a warning, disabled, compact and large. Inputs given a defaultValue or only a
 * placeholder hold their own text, and nothing here reads it back. The others are controlled: the
 * value comes down from state in Champs and the matching setter goes back as the change handler.
 * Several controls deliberately share one state, so acting on one moves the others, which shows
 * that they follow their props. Nothing is saved or sent.
 */
import { Package, Phone } from "lucide-react";
import { useState } from "react";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Champ, ChampTexteLong } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { ChoixStation } from "@/ui/forms/ChoixStation";
import { Interrupteur, InterrupteurAide } from "@/ui/forms/Interrupteur";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { PaveCode } from "@/ui/forms/PaveCode";
import { ChampRecherche, Saisie } from "@/ui/forms/Saisie";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { Groupe } from "./Groupe";

export function Champs() {
  // Shared by the large amount input, the output below it, the quick choices and the purchase
  // price field. Picking 8500 therefore updates all four. The starting 25000 matches none of the
  // quick choices (8050 to 10000). Undefined is a legal value, for which the output renders
  // nothing.
  const [montant, setMontant] = useState<number | undefined>(25_000);
  // Kept apart from montant so that the field with an empty suffixe can change without moving the
  // other amounts.
  const [nombre, setNombre] = useState<number | undefined>(1500);
  const [recherche, setRecherche] = useState("lait");
  const [texte, setTexte] = useState("");
  // Must hold a value that ChoixStation understands, since it is passed straight in as the
  // selection.
  const [poste, setPoste] = useState("bar");
  // Drives two switches in opposite directions: while true, the first is on and Consigne is off.
  // Turning Consigne on calls setActif(false), which turns the first one off. The locked switch
  // ignores this state, as its actif prop is fixed to true.
  const [actif, setActif] = useState(true);
  // Starts with two digits so the first keypad appears partly filled, and validating empties it
  // for another entry. The second keypad does not use this state: its six digits are constant and
  // its handlers do nothing, which holds it in the error state.
  const [code, setCode] = useState("12");
  return (
    <Groupe titre="Formulaire" className="grid items-start gap-3 lg:grid-cols-2">
      <CadreCarte className="p-5">
        <SectionFormulaire titre="Article" icone={Package} description="Ce que lit le client sur son ticket.">
          <Champ libelle="Nom" aide="60 caractères au plus.">
            <Saisie placeholder="Ex. : Lait en poudre 400 g" />
          </Champ>
          <div className="grid gap-4 sm:grid-cols-2">
            <Champ libelle="Téléphone">
              <Saisie icone={Phone} type="tel" placeholder="6 XX XX XX XX" />
            </Champ>
            <Champ libelle="Poids">
              <Saisie suffixe="kg" defaultValue="1,250" />
            </Champ>
            <Champ libelle="Famille">
              <ListeDeroulante defaultValue="b">
                <option value="a">Boissons</option>
                <option value="b">Produits laitiers et petit-déjeuner</option>
              </ListeDeroulante>
            </Champ>
            <Champ libelle="Refusé" erreur="Numéro de téléphone invalide.">
              <Saisie defaultValue="6 12" />
            </Champ>
            <Champ libelle="Douteux" avertissement="Table déjà réservée à cette heure : Mme Ngo Bassa.">
              <Saisie defaultValue="Table 4" />
            </Champ>
            <Champ libelle="Désactivé">
              <Saisie disabled defaultValue="Fixé par le gérant" />
            </Champ>
          </div>
          <ChoixStation valeur={poste} onChange={setPoste} />
          <ChampTexteLong
            libelle="Conditions"
            valeur={texte}
            onChange={setTexte}
            placeholder="Acompte, délais"
          />
        </SectionFormulaire>
        <SectionFormulaire titre="Vente">
          <InterrupteurAide
            titre="Vente bloquée à zéro"
            aide="L’article ne se vend plus quand son stock est épuisé."
            actif={actif}
            onChange={setActif}
          />
          <InterrupteurAide titre="Consigne" actif={!actif} onChange={(oui) => setActif(!oui)} />
          <Interrupteur libelle="Réglage verrouillé" actif disabled onChange={setActif} />
        </SectionFormulaire>
      </CadreCarte>
      <div className="grid gap-3">
        <CadreCarte className="flex flex-col gap-4 p-5">
          <ChampRecherche valeur={recherche} onChange={setRecherche} />
          <SaisieMontant grand aria-label="Somme remise" valeur={montant} onChange={setMontant} />
          <output aria-label="Somme en petites unités" className="chiffres text-xs text-encre-3">
            {montant}
          </output>
          <ChoixRapides
            etale
            options={[8050, 8500, 9000, 10000].map((valeur) => ({
              libelle: String(valeur),
              valeur,
            }))}
            actif={montant}
            onChoisir={setMontant}
          />
          <div className="grid grid-cols-2 gap-3">
            <Champ libelle="Prix d’achat">
              <SaisieMontant valeur={montant} onChange={setMontant} />
            </Champ>
            <Champ libelle="Prix">
              <SaisieMontant valeur={nombre} onChange={setNombre} suffixe="" />
            </Champ>
          </div>
          <ChoixRapides
            compact
            options={[
              { libelle: "5 %", valeur: 5 },
              { libelle: "10 %", valeur: 10 },
            ]}
            onChoisir={() => {}}
          />
        </CadreCarte>
        <CadreCarte className="grid gap-8 p-5 sm:grid-cols-2">
          <PaveCode valeur={code} onChange={setCode} onValider={() => setCode("")} />
          <PaveCode valeur="123456" onChange={() => {}} onValider={() => {}} longueur={6} erreur />
        </CadreCarte>
      </div>
    </Groupe>
  );
}
