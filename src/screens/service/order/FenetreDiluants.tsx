/*
 * Lets staff choose how many of each mixer go with a bottle, within what is left to give. The
 * choice is held in the window as quantities by product id, and the counts, the refusal and the
 * limits of the counters are worked out from it at each render. Mixers come in two kinds: those
 * that share one allowance (`commun`) and those that have their own (`aPart`). Nothing is written
 * here: the choice goes to `onValider` when it is confirmed.
 */
import { CupSoda } from "lucide-react";
import { type ReactNode, useState } from "react";
import { useStore } from "zustand";
import type { Produit } from "@/core/data/documents/catalogue";
import { donneesLocales } from "@/core/data/donneesLocales";
import { sommeDe } from "@/core/data/listes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { estEpuise } from "@/domain/orders/articleCommande";
import {
  type ChoixDiluants,
  type DroitsDiluants,
  type ResteDiluants,
  totalDiluantsCommuns,
  verifierDiluants,
} from "@/domain/orders/diluants";
import { Bouton } from "@/ui/blocks/Bouton";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { Refus } from "@/ui/blocks/Refus";
import { Compteur } from "@/ui/forms/Compteur";
import { classes } from "@/ui/theme/classes";

interface Proprietes {
  bouteille: Pick<Produit, "nom">;
  diluants: DroitsDiluants;
  /**
   * What may still be given: one number for all the shared mixers together, and a map by product
   * id for the others.
   */
  reste: ResteDiluants;
  /** The bottle was sent before: only what is left of its mixers is given. */
  plusTard?: boolean;
  /**
   * Gets an empty choice when the bottle is taken without mixers.
   */
  onValider: (choix: ChoixDiluants) => void;
  onFermer: () => void;
}

/** Chooses the mixers that come with the price of a bottle. */
export function FenetreDiluants({
  bouteille,
  diluants,
  reste,
  plusTard = false,
  onValider,
  onFermer,
}: Proprietes) {
  // A product that is not in the record counts as zero, so the window starts with nothing chosen.
  const [choix, setChoix] = useState<ChoixDiluants>({});
  const nombre = sommeDe(Object.values(choix), (qte) => qte);
  // Checked again at each render. A message here is shown under the sections and also blocks the
  // main button.
  const refus = verifierDiluants(diluants, reste, choix);
  // Counts the shared mixers alone, unlike `nombre`, which adds up both kinds for the label of the
  // button.
  const communs = totalDiluantsCommuns(diluants, choix);

  // `restants` is what the whole section has left, not the limit of one row. With a shared
  // allowance of 4, one of A and two of B chosen, `communs` is 3 and `restants` 1: A can go up to
  // 2 or B up to 3, and either tap brings the other row's room down to zero.
  const rangee = (produit: Produit, restants: number) => (
    <Rangee
      key={produit._id}
      produit={produit}
      valeur={choix[produit._id] ?? 0}
      restants={restants}
      onChange={(qte) => setChoix({ ...choix, [produit._id]: qte })}
    />
  );
  // With `plusTard` the bottle is already on the order, so the first button just closes the window
  // and a choice of zero cannot be confirmed. Otherwise the bottle itself is being added: zero
  // mixers is a valid answer, and the first button gives it even after some were chosen.
  return (
    <Fenetre
      titre={traduire("Diluants compris · {bouteille}", { bouteille: bouteille.nom })}
      description={
        plusTard
          ? traduire(
              "Les diluants qui restent à donner avec cette bouteille. Ils sortent à 0 F, marqués « # ».",
            )
          : traduire(
              "Servis avec la bouteille, à 0 F et marqués « # ». Les diluants en plus se vendent normalement.",
            )
      }
      icone={CupSoda}
      taille="lg"
      onFermer={onFermer}
      pied={
        <>
          <Bouton onClick={() => (plusTard ? onFermer() : onValider({}))}>
            {plusTard ? traduire("Annuler") : traduire("Sans diluant")}
          </Bouton>
          <Bouton
            variante="principal"
            disabled={!!refus || (plusTard && nombre === 0)}
            onClick={() => onValider(choix)}
            className="grow"
          >
            {nombre > 0 || plusTard
              ? traduirePluriel(nombre, "Ajouter {n} diluant", "Ajouter {n} diluants")
              : traduire("Ajouter la bouteille")}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-5">
        {diluants.commun.diluants.length > 0 && (
          <Section titre={traduire("Diluants")} choisis={communs} total={reste.commun}>
            {reste.commun > 0 ? (
              diluants.commun.diluants.map((produit) => rangee(produit, reste.commun - communs))
            ) : (
              <Donne>{traduire("Tous les diluants compris ont été donnés.")}</Donne>
            )}
          </Section>
        )}
        {diluants.aPart.map(({ produit }) => {
          // A product without an entry in the map has nothing left to give: its section then shows
          // a sentence in place of the counter.
          const total = reste.aPart.get(produit._id) ?? 0;
          const choisis = choix[produit._id] ?? 0;
          return (
            <Section key={produit._id} titre={produit.nom} choisis={choisis} total={total}>
              {total > 0 ? rangee(produit, total - choisis) : <Donne>{traduire("Déjà donné.")}</Donne>}
            </Section>
          );
        })}
        <Refus>{refus}</Refus>
      </div>
    </Fenetre>
  );
}

const Donne = ({ children }: { children: ReactNode }) => (
  <p className="py-2 text-petit text-encre-3">{children}</p>
);

interface ProprietesSection {
  titre: string;
  choisis: number;
  total: number;
  children: ReactNode;
}

/**
 * The badge takes the success colour once the allowance is used up: 2 of 3 is not there yet, 3 of
 * 3 is. A section with nothing left, 0 of 0, counts as complete too.
 */
const Section = ({ titre, choisis, total, children }: ProprietesSection) => (
  <section>
    <header className="flex items-center justify-between gap-3 pb-1">
      <h3 className="text-sm font-semibold">{titre}</h3>
      <Pastille ton={choisis >= total ? "succes" : "laiton"} className="chiffres">
        {traduire("{n} / {total} compris", { n: choisis, total })}
      </Pastille>
    </header>
    {children}
  </section>
);

interface ProprietesRangee {
  produit: Produit;
  valeur: number;
  /** How many more the section allows. */
  restants: number;
  /**
   * Gets the new quantity, not the difference: the parent stores it as it comes.
   */
  onChange: (qte: number) => void;
}

/**
 * The limit is the present quantity plus what the section still allows: 2 chosen with 1 left gives
 * 3. A negative rest counts as zero, so the limit does not fall below what is chosen. For a
 * product that is sold out the limit is the present quantity, which can then go down but not up.
 */
function Rangee({ produit, valeur, restants, onChange }: ProprietesRangee) {
  const { nom } = produit;
  // The selector gives a plain yes or no, so a change in the local data redraws the row just when
  // that answer changes.
  const epuise = useStore(donneesLocales, (donnees) => estEpuise(donnees, produit));
  return (
    <div className="flex min-h-14 items-center justify-between gap-3 border-b border-trait last:border-b-0">
      <p className={classes("min-w-0 text-sm wrap-anywhere", epuise && "text-encre-3")}>
        {nom}
        {epuise && <span className="block text-xs text-danger">{traduire("Épuisé")}</span>}
      </p>
      <Compteur
        valeur={valeur}
        onChange={onChange}
        max={epuise ? valeur : valeur + Math.max(0, restants)}
        moins={traduire("Un {nom} de moins", { nom })}
        plus={traduire("Un {nom} de plus", { nom })}
      />
    </div>
  );
}
