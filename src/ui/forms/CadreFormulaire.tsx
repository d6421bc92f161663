import { type ReactNode, useEffect } from "react";
import { flushSync } from "react-dom";
import { useStore } from "zustand";
import { traduire } from "@/core/i18n/traduire";
import { Bouton } from "@/ui/blocks/Bouton";
import { Refus } from "@/ui/blocks/Refus";
import { useSaisieEnCours } from "@/ui/blocks/saisieEnCours";
import type { Icone } from "@/ui/theme/classes";
import { Champ, type ProprietesChamp } from "./Champ";
import { aucune, type Formulaire } from "./etatFormulaire";

const CONTROLES = "input, select, textarea, button, [tabindex]";

/** Leads to the first field that is refused. */
function montrerRefus(cadre: HTMLElement): void {
  const champ = cadre.querySelector<HTMLElement>("[data-refuse]");
  const controles = [...(champ?.querySelectorAll<HTMLElement>(CONTROLES) ?? [])];
  controles.find((c) => c.tabIndex >= 0 && !c.matches(":disabled"))?.focus({ preventScroll: true });
  champ?.scrollIntoView({ block: "center" });
}

interface ProprietesCadre<Valeurs> {
  de: Formulaire<Valeurs>;
  children: ReactNode;
  className?: string;
}

/** The fields. Enter does the same as the button, and what was typed isn't lost without a question. */
export function CadreFormulaire<Valeurs>({
  de,
  children,
  className = "flex flex-col gap-5",
}: ProprietesCadre<Valeurs>) {
  useSaisieEnCours(de.estModifie);
  return (
    <form
      id={de.id}
      noValidate
      onSubmit={(evenement) => {
        evenement.preventDefault();
        // A form inside a window is one inside the screen below, as React sees it.
        evenement.stopPropagation();
        flushSync(() => void de.valider());
        montrerRefus(evenement.currentTarget);
      }}
      className={className}
    >
      {children}
    </form>
  );
}

interface ChampLie<Valeur> {
  valeur: Valeur;
  onChange: (valeur: Valeur) => void;
}

interface ProprietesChampDe<Valeurs, Nom extends keyof Valeurs>
  extends Omit<ProprietesChamp, "erreur" | "avertissement" | "children"> {
  de: Formulaire<Valeurs>;
  nom: Nom;
  children: (champ: ChampLie<Valeurs[Nom]>) => ReactNode;
}

/** One value of a form with its label, its control and what is wrong with it, drawn again alone. */
export function ChampDe<Valeurs, Nom extends keyof Valeurs>({
  de,
  nom,
  children,
  ...reste
}: ProprietesChampDe<Valeurs, Nom>) {
  const valeur = useStore(de.etat, ({ valeurs }) => valeurs[nom]);
  const erreur = useStore(de.etat, ({ erreurs }) => erreurs[nom]);
  const avertissement = useStore(de.etat, ({ avertissements }) => avertissements[nom]);
  const { libelle } = reste;
  useEffect(() => {
    if (typeof libelle !== "string") return;
    de.libelles.set(nom, libelle);
    return () => {
      de.libelles.delete(nom);
    };
  }, [de, nom, libelle]);
  const onChange = (nouvelle: Valeurs[Nom]) => de.changer({ [nom]: nouvelle } as unknown as Partial<Valeurs>);
  return (
    <Champ {...reste} erreur={erreur} avertissement={avertissement}>
      {children({ valeur, onChange })}
    </Champ>
  );
}

/** What keeps a form from being written, by the names of its fields; in words where none of them is on the screen. */
function ResumeRefus<Valeurs>({ de }: { de: Formulaire<Valeurs> }) {
  const { erreurs, echec } = useStore(de.etat);
  const noms = Object.keys(erreurs) as (keyof Valeurs)[];
  const liste = noms.map((nom) => de.libelles.get(nom) ?? erreurs[nom]).join(", ");
  return <Refus className="w-full">{echec || (liste && traduire("À corriger : {liste}", { liste }))}</Refus>;
}

interface ProprietesBoutonFormulaire<Valeurs> {
  de: Formulaire<Valeurs>;
  icone?: Icone;
  taille?: "md" | "lg";
  className?: string;
  children?: ReactNode;
}

/** Writes the form. It is never disabled: pressed too early, it shows what is missing. */
export function BoutonFormulaire<Valeurs>({
  de,
  children = traduire("Enregistrer"),
  className = "grow",
  ...reste
}: ProprietesBoutonFormulaire<Valeurs>) {
  const occupe = useStore(de.etat, (etat) => etat.occupe);
  const averti = useStore(de.etat, (etat) => etat.averti && !aucune(etat.avertissements));
  return (
    <Bouton
      {...reste}
      type="submit"
      form={de.id}
      variante="principal"
      chargement={occupe}
      className={className}
    >
      {averti ? traduire("Enregistrer quand même") : children}
    </Bouton>
  );
}

interface ProprietesPied<Valeurs> extends ProprietesBoutonFormulaire<Valeurs> {
  onAnnuler?: () => void;
}

/** Footer of a window that holds a form, or of a page: what is wrong, then the buttons. */
export const PiedFormulaire = <Valeurs,>({ onAnnuler, ...bouton }: ProprietesPied<Valeurs>) => (
  <>
    <ResumeRefus de={bouton.de} />
    {onAnnuler && (
      <Bouton variante="fantome" taille={bouton.taille} onClick={onAnnuler}>
        {traduire("Annuler")}
      </Bouton>
    )}
    <BoutonFormulaire {...bouton} />
  </>
);
