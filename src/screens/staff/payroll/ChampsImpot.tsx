/*
 * Edits the income tax part of the payroll settings form. When the settings hold a monthly scale,
 * it is only displayed, as a table; otherwise the allowances, the threshold and the rate of each
 * yearly bracket are open to editing. The switch that turns the tax on is there in both cases.
 * Each field writes back a whole irpp object with one key replaced, so that fields sharing the
 * object keep each other's values.
 */
import type { BaremePaieMensuel } from "@/core/data/documents/personnel";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant, formaterPourcentage } from "@/core/settings/formats";
import { paysParCode } from "@/core/settings/pays";
import { baremeParPersonnes } from "@/domain/staff/reglagesPaie";
import { Montant } from "@/ui/blocks/Montant";
import { useValeurs } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { ChampActif, ChampNombre, ChampSomme, remplacer } from "./ChampsReglages";
import type { De } from "./FenetreReglagesPaie";

/** The income tax: a country's monthly scale, or the yearly method with its rates. */
export function ChampsImpot({ de, pays }: De) {
  // The whole set of values is taken, not only irpp, because baremeParPersonnes needs it and the
  // tax label sits in another group.
  const reglages = useValeurs(de, (valeurs) => valeurs);
  const { mensuel, tranches, cac } = reglages.irpp;
  const { impot } = reglages.libelles;
  // Decides wording and one field: CM gets the fixed names IRPP and CAC, other countries get the
  // tax label typed in the settings.
  const cameroun = pays === "CM";
  // Reaches the switch only for countries other than CM. Its second text tells them that the
  // yearly method on screen follows Cameroon's scale.
  const aide = mensuel
    ? traduire("Barème mensuel officiel : {pays}.", { pays: paysParCode(pays).nom })
    : traduire(
        "Le calcul proposé suit le barème annuel du Cameroun (abattements, tranches) : à adapter avec votre comptable avant de l’activer.",
      );
  // Outside CM the CAC field shows only while its rate is above 0. In the yearly scale only the
  // rates can be edited: each bracket's upper bound is written back unchanged, and a null bound
  // marks the open bracket that takes everything beyond the others.
  return (
    <>
      <ChampActif
        de={de}
        titre={cameroun ? traduire("IRPP et CAC") : traduire("{impot} au barème", { impot })}
        aide={cameroun ? undefined : aide}
        lire={({ irpp }) => irpp.actif}
        ecrire={({ irpp }, actif) => ({ irpp: { ...irpp, actif } })}
      />
      {mensuel ? (
        <BaremeMensuel bareme={mensuel} parPersonnes={baremeParPersonnes(reglages)} />
      ) : (
        <>
          <div className="grid gap-4 sm:grid-cols-2">
            <ChampNombre
              de={de}
              libelle={traduire("Abattement pour frais professionnels (%)")}
              lire={({ irpp }) => irpp.abattement}
              ecrire={({ irpp }, abattement) => ({ irpp: { ...irpp, abattement } })}
            />
            <ChampSomme
              de={de}
              libelle={traduire("Abattement annuel fixe")}
              lire={({ irpp }) => irpp.abattementFixe}
              ecrire={({ irpp }, abattementFixe) => ({ irpp: { ...irpp, abattementFixe } })}
            />
            <ChampSomme
              de={de}
              libelle={traduire("Salaire mensuel non imposé en dessous de")}
              lire={({ irpp }) => irpp.seuil}
              ecrire={({ irpp }, seuil) => ({ irpp: { ...irpp, seuil } })}
            />
            {(cameroun || cac > 0) && (
              <ChampNombre
                de={de}
                libelle={traduire("CAC (% de l’IRPP)")}
                lire={({ irpp }) => irpp.cac}
                ecrire={({ irpp }, taux) => ({ irpp: { ...irpp, cac: taux } })}
              />
            )}
          </div>
          <p className="text-sm font-medium">
            {cameroun ? traduire("Barème annuel de l’IRPP") : traduire("Barème annuel : {impot}", { impot })}
          </p>
          <div className="grid gap-4 sm:grid-cols-2">
            {tranches.map(({ jusqua }, rang) => (
              <ChampNombre
                key={rang}
                de={de}
                libelle={
                  jusqua === null
                    ? traduire("Au-delà")
                    : traduire("Jusqu’à {montant}", { montant: formaterMontant(jusqua) })
                }
                lire={({ irpp }) => irpp.tranches[rang]?.taux ?? 0}
                ecrire={({ irpp }, taux) => ({
                  irpp: { ...irpp, tranches: remplacer(irpp.tranches, rang, { jusqua, taux }) },
                })}
              />
            ))}
          </div>
        </>
      )}
    </>
  );
}

/**
 * Taken from the document type, so that the table follows any change to the shape of a bracket.
 */
type Tranche = BaremePaieMensuel["tranches"][number];

/**
 * The lower bound identifies a row, which relies on no two brackets of a scale starting at the
 * same amount.
 */
const cle = ({ des }: Tranche) => String(des);

const colonnes = (parPersonnes: boolean): readonly Colonne<Tranche>[] => [
  { cle: "des", titre: traduire("À partir de"), cellule: ({ des }) => <Montant valeur={des} /> },
  {
    cle: "fixe",
    titre: parPersonnes ? traduire("Partie fixe, sans personne à charge") : traduire("Partie fixe"),
    // A bracket carries a list of fixed parts and the table shows the first. When the scale
    // depends on dependants, the heading says that this is the part for someone who has none.
    montant: ({ fixes }) => fixes[0],
  },
  {
    cle: "taux",
    titre: traduire("Taux sur l’excédent"),
    cellule: ({ taux }) => formaterPourcentage(taux),
    droite: true,
    largeur: 9,
  },
];
/**
 * Both sets of columns are built once, when the module loads, so the table receives the same array
 * at each render instead of a new one.
 */
const COLONNES = { vrai: colonnes(true), faux: colonnes(false) };

interface ProprietesBareme {
  bareme: BaremePaieMensuel;
  /** The fixed part depends on the number of dependants. */
  parPersonnes: boolean;
}

function BaremeMensuel({ bareme, parPersonnes }: ProprietesBareme) {
  // Tells which salary the lower bounds apply to: the gross, or the gross less the employee's
  // social fund contribution when deduireCaisse is set.
  const base = bareme.deduireCaisse
    ? traduire("Calculé sur le salaire brut moins la caisse sociale du salarié.")
    : traduire("Calculé sur le salaire brut.");
  // Added after the sentence above only when parPersonnes is true.
  const personnes = traduire(
    "La partie fixe baisse avec les personnes à charge inscrites sur la fiche de chaque employé.",
  );
  return (
    <div>
      <Tableau
        libelle={traduire("Barème mensuel")}
        colonnes={parPersonnes ? COLONNES.vrai : COLONNES.faux}
        lignes={bareme.tranches}
        cle={cle}
        vide={null}
      />
      <p className="mt-2 text-xs text-encre-3">{parPersonnes ? `${base} ${personnes}` : base}</p>
    </div>
  );
}
