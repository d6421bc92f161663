/*
 * Presents clothing bales in two groups, open ones as cards and closed ones as a table, under a
 * band of totals. The figures come from the summaries that bilanBalles derives from the local
 * store; the code here only splits them on the presence of fin, adds them up and formats them.
 * Nothing is written from this tab: the buttons pass a request to ouvrir, and the display follows
 * when the store changes.
 */
import { Package, Plus, Shirt } from "lucide-react";
import { useMemo } from "react";
import { useStore } from "zustand";
import { useDroit } from "@/core/access/session";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { type BilanBalle, bilanBalles } from "@/domain/stock/balles";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Montant } from "@/ui/blocks/Montant";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { classes } from "@/ui/theme/classes";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { CarteBalle, dateBalle, joursEnVente, pourcentBalle } from "./CarteBalle";

const cle = ({ balle }: BilanBalle) => balle._id;
/**
 * Adds the raw values and formats the sum once, so the shown total does not accumulate rounding
 * from formatted amounts.
 */
const total = (bilans: readonly BilanBalle[], valeur: (bilan: BilanBalle) => number) =>
  formaterMontant(sommeDe(bilans, valeur));

/** Bales of second-hand clothing: whether their pieces have paid for them. */
export function OngletBalles({ ouvrir }: ProprietesOnglet) {
  // bilanBalles serves directly as the store selector, and zustand compares results by reference.
  // It therefore has to return the same array while its data is unchanged, otherwise each check
  // would look like a change.
  const bilans = useStore(donneesLocales, bilanBalles);
  // One right governs both opening a new bale and closing an existing one; without it the cards
  // receive no onCloturer.
  const ouvre = useDroit("stock.mouvement");
  const ouvertes = bilans.filter(({ fin }) => !fin);
  // Memoised so that the table of closed bales keeps receiving the same array until bilans
  // changes.
  const closes = useMemo(() => bilans.filter(({ fin }) => fin), [bilans]);
  // Becomes false without the right, which renders as nothing in both places that use it: the
  // empty state and the heading of the open bales.
  const bouton = ouvre && (
    <Bouton variante="principal" icone={Plus} onClick={() => ouvrir({ genre: "ouvrirBalle" })}>
      {traduire("Ouvrir une balle")}
    </Bouton>
  );
  // Applies only when there are no bales at all. If every bale is closed, the normal page is shown
  // with a short sentence in place of the cards.
  if (!bilans.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={Shirt}
          titre={traduire("Aucune balle ouverte")}
          description={traduire(
            "Friperie : ouvrez une balle sur une catégorie (« Chemises », « Jeans »…) avec son coût. Chaque pièce vendue dans cette catégorie lui revient : vous voyez quand vous êtes rentré dans votre argent, puis ce qu’elle vous rapporte.",
          )}
          action={bouton}
        />
      </CadreCarte>
    );
  // Kept as a number because its sign picks the colour. Closed bales at +300 and -500 give -200,
  // shown as a loss, while exactly 0 takes the success colour.
  const benefice = sommeDe(closes, (bilan) => bilan.benefice);
  return (
    <>
      <BandeauChiffres libelle={traduire("Balles")}>
        <Indicateur
          libelle={traduire("Balles ouvertes")}
          valeur={formaterEntier(ouvertes.length)}
          detail={traduire("{montant} engagés", { montant: total(ouvertes, ({ balle }) => balle.cout) })}
          icone={Package}
        />
        <Indicateur
          accent
          libelle={traduire("Déjà rentré")}
          valeur={total(ouvertes, ({ ca }) => ca)}
          detail={traduire("sur les balles ouvertes")}
        />
        <Indicateur libelle={traduire("Balles closes")} valeur={formaterEntier(closes.length)} />
        <Indicateur
          libelle={traduire("Bénéfice des balles closes")}
          valeur={
            <span className={benefice < 0 ? "text-danger" : "text-succes"}>{formaterMontant(benefice)}</span>
          }
        />
      </BandeauChiffres>
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h2 className="text-titre font-semibold">{traduire("Balles ouvertes")}</h2>
        {bouton}
      </div>
      {ouvertes.length ? (
        <ul className="grid gap-3 md:grid-cols-2">
          {ouvertes.map((bilan) => (
            <CarteBalle
              key={bilan.balle._id}
              bilan={bilan}
              onCloturer={
                ouvre ? () => ouvrir({ genre: "cloturerBalle", balleId: bilan.balle._id }) : undefined
              }
            />
          ))}
        </ul>
      ) : (
        <p className="text-petit text-encre-3">{traduire("Aucune balle ouverte en ce moment.")}</p>
      )}
      {closes.length > 0 && <BallesCloses bilans={closes} />}
    </>
  );
}

/**
 * Mounted only when at least one bale is closed, which is why the table is given no empty state.
 */
function BallesCloses({ bilans }: { bilans: readonly BilanBalle[] }) {
  const categories = useStore(donneesLocales, (donnees) => donnees.categories);
  const colonnes = useMemo(
    (): readonly Colonne<BilanBalle>[] => [
      {
        cle: "balle",
        titre: traduire("Balle"),
        // A category that can't be found is shown as "?" so that the bale itself still gets its
        // row.
        cellule: ({ balle }) => (
          <>
            {`${balle.numero} ${balle.nom}`}
            <span className="block text-xs font-normal text-encre-3">
              {indexerParId(categories).get(balle.categorieId)?.nom ?? "?"}
            </span>
          </>
        ),
      },
      {
        cle: "duree",
        titre: traduire("Durée"),
        // The days are counted up to the closing record, not to today, so the duration of a closed
        // bale no longer grows. The test on fin is there because the type allows it to be absent,
        // even though the parent passes only closed bales.
        cellule: ({ balle, fin }) => {
          if (!fin) return null;
          const jours = traduirePluriel(joursEnVente(balle, fin.creeLe), "{n} jour", "{n} jours");
          return `${dateBalle(balle.creeLe)} → ${dateBalle(fin.creeLe)} · ${jours}`;
        },
        largeur: 15,
        carte: "sousTitre",
      },
      { cle: "cout", titre: traduire("Coût"), montant: ({ balle }) => balle.cout, largeur: 8 },
      { cle: "vendu", titre: traduire("Vendu"), montant: ({ ca }) => ca, largeur: 8 },
      {
        cle: "benefice",
        titre: traduire("Bénéfice"),
        // The percentage is profit over cost: a bale bought for 200 with a profit of 50 gives
        // 0.25, and a loss of 50 gives -0.25. A cost of 0 would divide by zero, so the percentage
        // is then left out and only the amount remains.
        cellule: ({ balle, benefice }) => (
          <span className={classes(benefice < 0 ? "text-danger" : "text-succes")}>
            <Montant valeur={benefice} />
            {balle.cout !== 0 && (
              <span className="block text-xs font-normal">{pourcentBalle(benefice / balle.cout)}</span>
            )}
          </span>
        ),
        // The cell is markup, so the column supplies the bare number to sort on; losses sort below
        // profits.
        tri: ({ benefice }) => benefice,
        droite: true,
        largeur: 9,
        carte: "valeur",
      },
      {
        cle: "pieces",
        titre: traduire("Pièces¦articles"),
        cellule: ({ pieces }) => formaterEntier(pieces),
        // Sorts on the count rather than its formatted text, where "10" would come before "9".
        tri: ({ pieces }) => pieces,
        droite: true,
        largeur: 7.5,
      },
    ],
    [categories],
  );
  return (
    <>
      <h2 className="text-titre font-semibold">{traduire("Balles closes")}</h2>
      <CadreCarte className="min-w-0 overflow-clip">
        <Tableau
          libelle={traduire("Balles closes")}
          colonnes={colonnes}
          lignes={bilans}
          cle={cle}
          vide={null}
        />
      </CadreCarte>
    </>
  );
}
