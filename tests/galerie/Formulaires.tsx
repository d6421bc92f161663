/*
 * Presents one long article form twice, on the page and in a side window, along with a period
 * picker. The definir object holds the starting values, checks, warnings and save action;
 * useFormulaire turns it into a form object, and the Fiche component binds each field to that
 * object through ChampDe. Page and window each call useFormulaire, so typing in one does not alter
 * the other. The section lists feed both the index and the headings it points to, and must
 * therefore stay in step with the order of sections in Fiche.
 */
import { Package } from "lucide-react";
import { useState } from "react";
import type { JourSaisi } from "@/core/data/documents/formes";
import { notifier } from "@/core/device/notifications";
import { joursChoisis, type PeriodeChoisie } from "@/core/settings/jours";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { BarreFormulaire, CorpsIndexe, type SectionIndexee } from "@/ui/forms/BarreFormulaire";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixPeriode } from "@/ui/forms/ChoixPeriode";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { SaisieHeure, SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { type Proposition, SaisieChoix, SaisieProposee } from "@/ui/forms/SaisieProposee";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire } from "@/ui/forms/useFormulaire";
import { Groupe } from "./Groupe";

/**
 * A long list to try the search field at scale, generated once at module load. For n = 2 it gives
 * id "article:2", the label "Savon de ménage n° 3" and the detail "200 F" (100 + 2 × 50). Details
 * repeat every 90 entries, while the number in the label keeps labels distinct.
 */
const ARTICLES: Proposition[] = Array.from({ length: 20_000 }, (_, n) => ({
  id: `article:${n}`,
  libelle: `${["Lait en poudre", "Bière blonde", "Savon de ménage", "Pâte à tartiner"][n % 4]} n° ${n + 1}`,
  detail: `${100 + (n % 90) * 50} F`,
}));
/**
 * The label doubles as the id, so the stored marque is the readable name itself.
 */
const MARQUES = ["Brasseries du Littoral", "Éclat", "Nectar du Sahel"].map((libelle) => ({
  id: libelle,
  libelle,
}));
/** The same form stands on the page and in a window. */
const sections = (lieu: string): SectionIndexee[] =>
  ["Article", "Prix et quantités", "Livraison"].map((libelle, n) => ({ id: `${lieu}-${n}`, libelle }));
/**
 * The prefix keeps element ids distinct while both copies are on screen: "page-0" and "fenetre-0"
 * are both the Article section. Without it, an index link could land in the wrong copy.
 */
const SECTIONS = { page: sections("page"), fenetre: sections("fenetre") };

/**
 * The values as the form holds them. The same name is used below for the component, which
 * TypeScript permits because types and values live in separate namespaces.
 */
interface Fiche {
  nom: string;
  /**
   * Holds the id of an entry in ARTICLES, not its label.
   */
  article: string;
  marque: string;
  famille: string;
  /**
   * Required, with zero standing for a price not yet entered: verifier rejects it.
   */
  prix: number;
  /**
   * The optional numbers may be undefined, which lets an empty field differ from a zero.
   */
  poids?: number;
  pieces?: number;
  taux?: number;
  actif: boolean;
  telephone: string;
  jour: JourSaisi;
  heure: string;
}

/**
 * Kept outside the components so that both forms share the same rules. The window replaces only
 * the save action.
 */
const definir = {
  // A function, so each call returns a fresh object. pieces and taux are left out and start
  // undefined, while nom, famille and prix start with values that verifier refuses.
  depart: (): Fiche => ({
    nom: "",
    article: "article:2",
    marque: "",
    famille: "",
    prix: 0,
    poids: 0.75,
    actif: true,
    telephone: "237699112233",
    jour: "2027-08-01",
    heure: "20:00",
  }),
  // Each key carries either a message or false when the field passes. Trimming means a name made
  // only of spaces is refused as well. Run on the starting values, it returns all three messages.
  verifier: ({ nom, famille, prix }: Fiche) => ({
    nom: !nom.trim() && "Indiquez le nom de l’article.",
    famille: !famille && "Choisissez une famille.",
    prix: !prix && "Indiquez le prix.",
  }),
  // An absent taux counts as 0. The comparison is strict: 50 gives no warning, 51 does. The
  // field's own limit is 100, so this covers the upper half of its range.
  avertir: ({ taux = 0 }: Fiche) => ({ taux: taux > 50 && "Plus de la moitié du prix." }),
  // The exact name "Panne" triggers a failure on demand, to show how the form reports one. The
  // throw comes before the notification, so a failed save does not announce success.
  enregistrer: ({ nom }: Fiche) => {
    if (nom === "Panne") throw new Error("Le disque est plein.");
    notifier("Article enregistré", { detail: nom });
  },
};

/**
 * Sections are matched by position, first to Article, second to prices, third to delivery. The
 * optional chaining covers a shorter list, in which case a section simply gets no id. Spreading
 * champ passes the value and handlers from ChampDe to the input; the switch picks out valeur and
 * onChange because its value prop is called actif.
 */
const Fiche = ({ de, sections: [a, b, c] }: { de: Formulaire<Fiche>; sections: SectionIndexee[] }) => (
  <>
    <SectionFormulaire id={a?.id} titre="Article" icone={Package}>
      <ChampDe de={de} nom="nom" libelle="Nom de l’article" aide="Imprimé sur le ticket.">
        {(champ) => <SaisieTexte {...champ} maxLength={60} />}
      </ChampDe>
      <div className="grid gap-4 sm:grid-cols-2">
        <ChampDe de={de} nom="article" libelle="Article de stock" aide="20 000 articles.">
          {(champ) => <SaisieChoix {...champ} propositions={ARTICLES} />}
        </ChampDe>
        <ChampDe de={de} nom="marque" libelle="Marque">
          {(champ) => <SaisieProposee {...champ} propositions={MARQUES} />}
        </ChampDe>
        <ChampDe de={de} nom="famille" libelle="Famille de l’article">
          {(champ) => (
            <SaisieListe {...champ}>
              <option value="">Choisir…</option>
              <option value="boissons">Boissons</option>
            </SaisieListe>
          )}
        </ChampDe>
      </div>
    </SectionFormulaire>
    <SectionFormulaire id={b?.id} titre="Prix et quantités">
      <div className="grid gap-4 sm:grid-cols-4">
        <ChampDe de={de} nom="prix" libelle="Prix de vente">
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="poids" libelle="Poids net">
          {(champ) => <SaisieDecimale {...champ} suffixe="kg" />}
        </ChampDe>
        <ChampDe de={de} nom="pieces" libelle="Pièces par carton">
          {(champ) => <SaisieDecimale {...champ} decimales={0} />}
        </ChampDe>
        <ChampDe de={de} nom="taux" libelle="Remise">
          {(champ) => <SaisieDecimale {...champ} decimales={2} max={100} suffixe="%" />}
        </ChampDe>
      </div>
      <ChampDe groupe de={de} nom="actif" libelle="À la vente">
        {({ valeur, onChange }) => (
          <InterrupteurAide titre="Disponible à la vente" actif={valeur} onChange={onChange} />
        )}
      </ChampDe>
    </SectionFormulaire>
    <SectionFormulaire id={c?.id} titre="Livraison">
      <div className="grid gap-4 sm:grid-cols-3">
        <ChampDe de={de} nom="telephone" libelle="Téléphone du livreur">
          {(champ) => <SaisieTelephone {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="jour" libelle="Livré le">
          {(champ) => <SaisieJour {...champ} min="2027-01-01" />}
        </ChampDe>
        <ChampDe de={de} nom="heure" libelle="Livré à">
          {(champ) => <SaisieHeure {...champ} />}
        </ChampDe>
      </div>
    </SectionFormulaire>
  </>
);

function FenetreFiche({ onFermer }: { onFermer: () => void }) {
  // The spread must come first, since a later key wins: placed after it, this enregistrer replaces
  // the shared one while the rest is kept.
  const formulaire = useFormulaire({
    ...definir,
    // Closing comes after the shared save. If that throws, as with "Panne", onFermer is not
    // reached and the error goes up to the form.
    enregistrer: (fiche) => {
      definir.enregistrer(fiche);
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre="Nouvel article"
      icone={Package}
      onFermer={onFermer}
      pied={<PiedFormulaire de={formulaire} onAnnuler={onFermer} />}
    >
      <CadreFormulaire de={formulaire} className="">
        <CorpsIndexe sections={SECTIONS.fenetre}>
          <div>
            <Fiche de={formulaire} sections={SECTIONS.fenetre} />
          </div>
        </CorpsIndexe>
      </CadreFormulaire>
    </Fenetre>
  );
}

export function Formulaires() {
  const formulaire = useFormulaire(definir);
  // The window component is mounted only while this is true, so React discards its component state
  // on closing.
  const [ouverte, setOuverte] = useState(false);
  const [periode, setPeriode] = useState<PeriodeChoisie>({
    raccourci: "libre",
    du: "2027-01-01",
    au: "2027-01-15",
  });
  // A fixed reference day is passed instead of today's date, so the same choice gives the same
  // bounds whenever the gallery runs. Both bounds are printed in the output under the picker.
  const { du, au } = joursChoisis(periode, "2027-02-15");
  return (
    <>
      <Groupe titre="Période">
        <ChoixPeriode
          valeur={periode}
          onChange={setPeriode}
          raccourcis={["jour", "hier", "semaine", "mois", "moisDernier", "trimestre", "annee"]}
        />
        <output aria-label="Jours choisis" className="chiffres text-xs text-encre-3">{`${du} ${au}`}</output>
      </Groupe>
      <Groupe titre="Formulaire long" className="flex flex-col gap-4">
        <Bouton onClick={() => setOuverte(true)} className="self-start">
          Ouvrir la fiche
        </Bouton>
        <CorpsIndexe sections={SECTIONS.page}>
          <CadreCarte className="p-5">
            <CadreFormulaire de={formulaire} className="">
              <Fiche de={formulaire} sections={SECTIONS.page} />
            </CadreFormulaire>
          </CadreCarte>
          <BarreFormulaire de={formulaire} />
        </CorpsIndexe>
      </Groupe>
      {ouverte && <FenetreFiche onFermer={() => setOuverte(false)} />}
    </>
  );
}
