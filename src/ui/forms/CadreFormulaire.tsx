import { History } from "lucide-react";
import { type FormEvent, type ReactNode, useCallback, useRef } from "react";
import { flushSync } from "react-dom";
import { useStore } from "zustand";
import { traduire } from "@/core/i18n/traduire";
import { sansCoupure } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { Bouton } from "@/ui/blocks/Bouton";
import { BoutonQuitter } from "@/ui/blocks/BoutonQuitter";
import { Refus } from "@/ui/blocks/Refus";
import { useSaisieEnCours } from "@/ui/blocks/saisieEnCours";
import { classes, type Icone, type Taille } from "@/ui/theme/classes";
import { suivreEntree } from "./entree";
import { aucune, type Formulaire } from "./formulaire";
import { useSaisieGardee } from "./useSaisieGardee";

const CONTROLES = "input, select, textarea, button, [tabindex]";

/**
 * Has a form checked, and leads to the first field that stops it: one that can't be read, or that is refused. Whether
 * there is one.
 */
export function arreterSur(cadre: HTMLElement, controler: () => unknown): boolean {
  // A page that is one form may hold others, which answer for themselves.
  const premier = (selecteur: string) =>
    [...cadre.querySelectorAll<HTMLElement>(selecteur)].find(
      (champ) => champ.closest("form") === cadre.closest("form"),
    );
  const illisible = premier("[data-illisible] input");
  if (illisible) {
    // It says what is wrong once it was left.
    illisible.blur();
    illisible.focus();
    return true;
  }
  flushSync(controler);
  const champ = premier("[data-refuse]");
  const controles = [...(champ?.querySelectorAll<HTMLElement>(CONTROLES) ?? [])];
  controles.find((c) => c.tabIndex >= 0 && !c.matches(":disabled"))?.focus({ preventScroll: true });
  champ?.scrollIntoView({ block: "center" });
  return !!champ;
}

/** Among the fields of a form: neither a press beside it nor an interruption loses what was typed. */
export function GardeSaisie<Valeurs>({ de }: { de: Formulaire<Valeurs> }) {
  useSaisieEnCours(
    useCallback(() => (de.etat.getState().occupe ? "ecrite" : de.estModifie()), [de]),
    de.abandonner,
  );
  return useSaisieGardee(de) && <RepriseSaisie de={de} />;
}

interface ProprietesCadre<Valeurs> {
  de: Formulaire<Valeurs>;
  /** A whole page, between whose fields stand other forms: only the button writes it. */
  page?: boolean;
  children: ReactNode;
  className?: string;
}

/** The fields. Enter goes through them, or does the same as the button where they are few. */
export function CadreFormulaire<Valeurs>({
  de,
  page = false,
  children,
  className = "flex flex-col gap-5",
}: ProprietesCadre<Valeurs>) {
  const cadre = useRef<HTMLDivElement & HTMLFormElement>(null);
  const garde = <GardeSaisie de={de} />;
  const attributs = {
    id: de.id,
    noValidate: true,
    onSubmit: (evenement: FormEvent<HTMLFormElement>) => {
      evenement.preventDefault();
      // A form inside a window is one inside the screen below, as React sees it.
      evenement.stopPropagation();
      arreterSur(cadre.current ?? evenement.currentTarget, () => void de.valider());
    },
  };
  if (!page)
    return (
      <form
        {...attributs}
        ref={cadre}
        onKeyDown={(evenement) => suivreEntree(evenement, de.id, de.estBref())}
        className={className}
      >
        {garde}
        {children}
      </form>
    );
  return (
    <div ref={cadre} className={className}>
      {/* Browsers take no form inside another: the button submits this one, which is empty. */}
      <form {...attributs} hidden />
      {garde}
      {children}
    </div>
  );
}

/** Above what was typed before an interruption, as long as it isn't saved. */
function RepriseSaisie<Valeurs>({ de }: { de: Formulaire<Valeurs> }) {
  const modifie = useStore(de.etat, de.estModifie);
  return (
    modifie && (
      <div className="flex flex-wrap items-center gap-x-3 text-petit text-encre-2 in-[form:has(table)]:px-4">
        <History className="size-4 text-encre-3" />
        <span role="status">{traduire("Reprise de votre saisie")}</span>
        <Bouton variante="fantome" taille="sm" onClick={de.abandonner} className="-my-2 px-2 text-laiton">
          {traduire("Recommencer")}
        </Bouton>
      </div>
    )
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
  const libelles = useStore(de.etat, (etat) => etat.libelles);
  const noms = Object.keys(erreurs) as (keyof Valeurs)[];
  if (echec || !noms.length) return <Refus className="w-full">{echec}</Refus>;
  // The rows of a list have fields of the same name.
  const liste = [...new Set(noms.flatMap((nom) => libelles[nom] ?? []))].join(", ");
  const phrases = noms.flatMap((nom) => (libelles[nom] ? [] : erreurs[nom]));
  return (
    <p role="alert" className={classes("text-petit text-danger", className)}>
      {sansCoupure(joindre(liste && traduire("À corriger : {liste}", { liste }), ...phrases))}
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
export const PiedFormulaire = <Valeurs,>({ onAnnuler, retour, ...bouton }: ProprietesPied<Valeurs>) => (
  <>
    <ResumeRefus de={bouton.de} />
    {onAnnuler && (
      <BoutonQuitter taille={bouton.taille} onClick={onAnnuler}>
        {retour}
      </BoutonQuitter>
    )}
    <BoutonFormulaire {...bouton} />
  </>
);
