import { type ReactNode, useEffect } from "react";
import { flushSync } from "react-dom";
import { useStore } from "zustand";
import { traduire } from "@/core/i18n/traduire";
import { ponctuationInsecable } from "@/core/settings/formats";
import { Bouton } from "@/ui/blocks/Bouton";
import { Refus } from "@/ui/blocks/Refus";
import { useSaisieEnCours } from "@/ui/blocks/saisieEnCours";
import { classes, type Icone, type Taille } from "@/ui/theme/classes";
import { Champ, type ProprietesChamp } from "./Champ";
import { aucune, type Formulaire } from "./etatFormulaire";

const CONTROLES = "input, select, textarea, button, [tabindex]";

/**
 * Has a form checked, and leads to the first field that stops it: one that can't be read, or that is refused. Whether
 * there is one.
 */
export function arreterSur(cadre: HTMLElement, controler: () => unknown): boolean {
  const illisible = cadre.querySelector<HTMLElement>("[data-illisible] input");
  if (illisible) {
    // It says what is wrong once it was left.
    illisible.blur();
    illisible.focus();
    return true;
  }
  flushSync(controler);
  const champ = cadre.querySelector<HTMLElement>("[data-refuse]");
  const controles = [...(champ?.querySelectorAll<HTMLElement>(CONTROLES) ?? [])];
  controles.find((c) => c.tabIndex >= 0 && !c.matches(":disabled"))?.focus({ preventScroll: true });
  champ?.scrollIntoView({ block: "center" });
  return !!champ;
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
        arreterSur(evenement.currentTarget, () => void de.valider());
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

interface ProprietesResume<Valeurs> {
  de: Formulaire<Valeurs>;
  className?: string;
}

/** What keeps a form from being written: the names of its fields, or what is wrong where none is on the screen. */
export function ResumeRefus<Valeurs>({ de, className = "w-full" }: ProprietesResume<Valeurs>) {
  const erreurs = useStore(de.etat, (etat) => etat.erreurs);
  const echec = useStore(de.etat, (etat) => etat.echec);
  const noms = Object.keys(erreurs) as (keyof Valeurs)[];
  if (echec || !noms.length) return <Refus className="w-full">{echec}</Refus>;
  const liste = noms.map((nom) => de.libelles.get(nom) ?? erreurs[nom]).join(", ");
  return (
    <p role="alert" className={classes("text-petit text-danger", className)}>
      {ponctuationInsecable(traduire("À corriger : {liste}", { liste }))}
    </p>
  );
}

interface ProprietesBoutonFormulaire<Valeurs> {
  de: Formulaire<Valeurs>;
  icone?: Icone;
  taille?: Taille;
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
  /** In place of "Annuler". */
  retour?: string;
}

/** Footer of a window that holds a form, or of a page: what is wrong, then the buttons. */
export const PiedFormulaire = <Valeurs,>({
  onAnnuler,
  retour = traduire("Annuler"),
  ...bouton
}: ProprietesPied<Valeurs>) => (
  <>
    <ResumeRefus de={bouton.de} />
    {onAnnuler && (
      <Bouton variante="fantome" taille={bouton.taille} onClick={onAnnuler}>
        {retour}
      </Bouton>
    )}
    <BoutonFormulaire {...bouton} />
  </>
);
