/*
 * Turns a count of notes and coins into one total and hands it to the caller. The denominations
 * come from the currency of the shop, and the form keeps one number per denomination under the key
 * given by `cleCoupure`. Each change goes through `changer`, which bounds it, and the total is
 * derived again from the counts at each render. This window itself records nothing: `onValider`
 * receives the sum alone, without the detail.
 */
import { Banknote, Minus, Plus } from "lucide-react";
import { traduire } from "@/core/i18n/traduire";
import { billetsEtPieces, type Coupure } from "@/core/settings/devises";
import { formaterMontant, formaterMontantSansSymbole } from "@/core/settings/formats";
import { deviseEtablissement } from "@/core/settings/reglagesEtablissement";
import { cleCoupure, totalComptage } from "@/domain/till/comptageTiroir";
import { BoutonIcone } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { TotalSaisi } from "@/ui/blocks/Totaux";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieEntier } from "@/ui/forms/SaisieDecimale";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Upper bound for one denomination, not for the whole drawer.
 */
const MAX_PAR_COUPURE = 99_999;

interface Proprietes {
  titre?: string;
  /**
   * Receives the total only; closing the window after it is not done in this component.
   */
  onValider: (total: number) => void;
  onFermer: () => void;
}

/** Counts a drawer note by note. */
export function FenetreComptageTiroir({
  titre = traduire("Compter le tiroir"),
  onValider,
  onFermer,
}: Proprietes) {
  const coupures = billetsEtPieces(deviseEtablissement());
  // The counts start as an empty record: a denomination that was not touched has no entry and
  // reads as 0.
  const formulaire = useFormulaire<{ comptes: Readonly<Record<string, number>> }>({
    depart: () => ({ comptes: {} }),
    // `total` is declared further down, so this function may run only after the render has passed
    // that line, as it does on submission.
    enregistrer: () => onValider(total),
  });
  const comptes = useValeurs(formulaire, (valeurs) => valeurs.comptes);
  // Derived and not stored, so it cannot drift from the counts.
  const total = totalComptage(coupures, comptes);
  // Brings any number into the whole range from 0 to the bound: 2.7 becomes 2, -1 becomes 0 and
  // 120 000 becomes 99 999. The other counts are copied along, since the record is replaced as a
  // whole.
  const changer = (cle: string, nombre: number) =>
    formulaire.changer({
      comptes: { ...comptes, [cle]: Math.min(MAX_PAR_COUPURE, Math.max(0, Math.floor(nombre))) },
    });

  // Gives `false` when the currency has no denomination of this kind, and React then draws
  // nothing, not even the heading.
  const section = (nature: Coupure["nature"], libelle: string) => {
    const lignes = coupures.filter((coupure) => coupure.nature === nature);
    return (
      lignes.length > 0 && (
        <section>
          <h3 className="mb-1 text-petit font-semibold text-encre-2">{libelle}</h3>
          {lignes.map((coupure) => {
            // One key for both the stored count and the React row; it has to be the key that
            // `totalComptage` looks up.
            const cle = cleCoupure(coupure);
            return (
              <LigneCoupure
                key={cle}
                coupure={coupure}
                nombre={comptes[cle] ?? 0}
                onChange={(nombre) => changer(cle, nombre)}
              />
            );
          })}
        </section>
      )
    );
  };

  return (
    <Fenetre
      titre={titre}
      description={traduire(
        "Indiquez le nombre de billets et de pièces de chaque valeur : le total se calcule seul.",
      )}
      icone={Banknote}
      onFermer={onFermer}
      pied={
        <>
          <TotalSaisi libelle={traduire("Total compté")} montant={total} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer}>
            {traduire("Utiliser ce total")}
          </PiedFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col gap-4">
        {section("billet", traduire("Billets"))}
        {section("piece", traduire("Pièces¦monnaie"))}
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesLigne {
  coupure: Coupure;
  nombre: number;
  /**
   * Gets the raw number wanted; the bounds are applied by the parent, not by the row.
   */
  onChange: (nombre: number) => void;
}

/**
 * One denomination, with its count and its subtotal. The row holds no state: the buttons send the
 * count plus or minus one, and the field sends what was typed. Three notes of 5 000 show 15 000,
 * and a count of 0 shows a dash and disables the minus button.
 */
function LigneCoupure({ coupure, nombre, onChange }: ProprietesLigne) {
  const valeur = formaterMontantSansSymbole(coupure.valeur);
  const libelle =
    coupure.nature === "billet"
      ? traduire("Billets de {valeur}", { valeur })
      : traduire("Pièces de {valeur}", { valeur });
  return (
    <div className="flex items-center gap-1.5 border-b border-trait py-1.5 last:border-b-0">
      <span className="chiffres w-16 shrink-0 font-medium">{valeur}</span>
      <BoutonIcone
        icone={Minus}
        variante="secondaire"
        libelle={traduire("Un de moins : {libelle}", { libelle })}
        disabled={nombre === 0}
        onClick={() => onChange(nombre - 1)}
      />
      <SaisieEntier
        aria-label={libelle}
        placeholder="0"
        valeur={nombre}
        onFocus={({ target }) => target.select()}
        onChange={onChange}
        className="w-20 text-center"
      />
      <BoutonIcone
        icone={Plus}
        variante="secondaire"
        libelle={traduire("Un de plus : {libelle}", { libelle })}
        onClick={() => onChange(nombre + 1)}
      />
      <span className="chiffres min-w-0 flex-1 text-right text-petit text-encre-2">
        {nombre ? formaterMontant(nombre * coupure.valeur) : "—"}
      </span>
    </div>
  );
}
