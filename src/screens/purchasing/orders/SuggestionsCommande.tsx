/*
 * Groups what the stock analysis proposes to order by supplier, and turns a group into a prefilled
 * order form. Ticks and typed quantities live in one small store shared by the groups, restored
 * from a kept entry at the start and kept again after each change. The tables write to that store,
 * and the button of a group reads from it which lines to order and what they are worth. While
 * somebody types, the list is held still so that new data doesn't move the rows.
 */
import { FilePlus, Phone, ShoppingCart } from "lucide-react";
import { useMemo, useState } from "react";
import { useStore } from "zustand";
import { createStore } from "zustand/vanilla";
import { voitCouts } from "@/core/access/roles";
import { useDroit, useRole } from "@/core/access/session";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { formaterTelephone } from "@/core/settings/telephones";
import { useAnalyseStock } from "@/dialogs/articles/useAnalyseStock";
import type { PropositionReappro } from "@/domain/purchasing/analyseStock";
import { texteDelaiLivraison } from "@/domain/purchasing/ficheFournisseur";
import {
  type ChoixSuggestions,
  commandeDuGroupe,
  type GroupeSuggestions,
  grouperSuggestions,
} from "@/domain/purchasing/suggestions";
import { seuilsAnalyseStock } from "@/domain/stock/seuilsAnalyse";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { useListeProgressive } from "@/ui/blocks/listeProgressive";
import { PlaceSaisie } from "@/ui/blocks/saisiesGardees";
import { Tableau } from "@/ui/table/Tableau";
import { TableauReplie } from "@/ui/table/TableauReplie";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { colonnesSuggestions, type EtatChoix } from "./colonnesSuggestions";

/** Rows shown before somebody asks for more: the orders below stay within reach, of a thumb too. */
const MONTREES = { large: 12, telephone: 3 };

/** What to order now, one purchase order for each supplier. */
export function SuggestionsCommande({ ouvrir }: Pick<ProprietesOnglet, "ouvrir">) {
  // Without this right the suggestions can still be read, but the tick boxes and the buttons that
  // create orders are left out.
  const commande = useDroit("stock.commande");
  // Undefined while there is no analysis yet, which shows the loading table; an empty list means
  // that nothing needs ordering.
  const suggestions = useAnalyseStock()?.suggestions;
  // Sales of the others don't move the row that somebody types in.
  const [tenues, tenir] = useState<readonly PropositionReappro[]>();
  // The held list wins while a quantity field has the focus. Leaving the field clears it, and the
  // latest suggestions take its place.
  const montrees = tenues ?? suggestions;
  if (montrees && !montrees.length)
    return (
      <Encart ton="succes" className="serre:py-1">
        <strong className="font-semibold">{traduire("Rien à commander")}</strong>
        <span className="max-sm:hidden">
          {" · "}
          {traduire("Le stock couvre les jours visés pour chaque article, commandes en cours comprises.")}
        </span>
      </Encart>
    );
  return (
    <CadreCarte className="min-w-0 overflow-clip">
      <EnteteCarte
        icone={ShoppingCart}
        titre={traduire("Suggestions de commande")}
        // The buttons that create orders tell it too.
        repete={commande}
        aide={traduire("Pour tenir jusqu'à la livraison suivante, au rythme des 30 derniers jours")}
      />
      {montrees ? (
        <div
          role="group"
          aria-label={traduire("Suggestions de commande")}
          onFocus={({ target }) => target.matches("input[inputmode]") && tenir(montrees)}
          onBlur={() => tenir(undefined)}
          // Nearly all are ticked: those that aren't stand back.
          className="[&_tr[aria-selected=false]]:text-encre-3 [&_tr[aria-selected=true]]:bg-transparent"
        >
          <Groupes groupes={grouperSuggestions(montrees)} commande={commande} ouvrir={ouvrir} />
        </div>
      ) : (
        <Tableau
          libelle={traduire("Suggestions de commande")}
          colonnes={[]}
          lignes={[]}
          cle={String}
          chargement
          vide={null}
        />
      )}
    </CadreCarte>
  );
}

/** The quantities that were typed and the rows left out, as they were before an interruption. */
function choixGarde(): EtatChoix {
  // Reads and writes go through this one place, so what is kept here is what the next mount finds.
  const place = new PlaceSaisie("suggestions", {});
  // Sets and maps are kept as plain arrays, and the cast to never[] lets the two constructors
  // below accept them. With nothing kept, both get undefined and start empty.
  const garde = place.lire()?.valeurs as { [N in keyof ChoixSuggestions]: never[] } | undefined;
  const choix = createStore<ChoixSuggestions>(() => ({
    ecartes: new Set(garde?.ecartes),
    quantites: new Map(garde?.quantites),
  }));
  // Subscribed after the store has its starting values, so restoring them doesn't trigger a write.
  // A change keeps both collections whole, not just the one that moved.
  choix.subscribe((etat) =>
    place.garder({
      cle: "",
      valeurs: { ecartes: [...etat.ecartes], quantites: [...etat.quantites] },
    }),
  );
  return choix;
}

interface ProprietesGroupes extends Pick<ProprietesOnglet, "ouvrir"> {
  groupes: readonly GroupeSuggestions[];
  /** Whether the person may order. */
  commande: boolean;
}

function Groupes({ groupes, ...reste }: ProprietesGroupes) {
  // The function is passed, not called, so the kept choices are read once and the same store
  // serves for the life of the list.
  const [choix] = useState(choixGarde);
  const { debut, suite } = useListeProgressive(groupes);
  const montrees = useEcranLarge() ? MONTREES.large : MONTREES.telephone;
  // Counts the rows of the groups already passed in this render; it starts again from 0 each time.
  let avant = 0;
  return (
    <>
      <ul className="divide-y divide-trait-fort">
        {debut.map((groupe) => {
          // A group opens if fewer rows than the limit come before it. With a limit of 12 and
          // groups of 5, 8 and 4 rows, the counts before them are 0, 5 and 13, so the first two
          // open and the third stays folded. An open group gets the full limit, not what is left
          // of it, and the first group always opens.
          const ouvert = avant < montrees;
          avant += groupe.suggestions.length;
          return (
            <Groupe
              key={groupe.fournisseur?._id ?? ""}
              {...groupe}
              {...reste}
              choix={choix}
              montreesAuDebut={ouvert ? montrees : 0}
            />
          );
        })}
        {suite}
      </ul>
      <p className="border-t border-trait px-4 py-3 text-xs leading-4.5 text-encre-3">
        {traduire(
          "Quantité suggérée = sorties par jour × (jours à couvrir + délai de livraison) + seuil d'alerte − stock − déjà commandé, arrondie au lot entier supérieur. Les jours à couvrir ({n} par défaut) et le fournisseur se règlent dans la fiche de l'article.",
          { n: seuilsAnalyseStock.couverture },
        )}
      </p>
    </>
  );
}

interface ProprietesGroupe extends GroupeSuggestions, Omit<ProprietesGroupes, "groupes"> {
  choix: EtatChoix;
  /** Rows, as the group first came: it doesn't fold under the hands of who looks at it. */
  montreesAuDebut: number;
}

const cle = ({ analyse }: PropositionReappro) => analyse.etat.article._id;

function Groupe({ fournisseur, suggestions, choix, commande, montreesAuDebut, ouvrir }: ProprietesGroupe) {
  // Only the first value is used: when new data shifts the groups, the prop may change, but a
  // group on screen keeps its starting number of rows.
  const [montrees] = useState(montreesAuDebut);
  // The columns receive the store itself, whose reference doesn't change, so typing a quantity
  // doesn't rebuild them.
  const colonnes = useMemo(() => colonnesSuggestions(choix, commande), [choix, commande]);
  const ecartes = useStore(choix, (etat) => etat.ecartes);
  // The store records what was left out, not what was chosen. An article that joins the
  // suggestions later is therefore ticked without anybody doing anything.
  const retenus = useMemo(
    () => new Set(suggestions.map(cle).filter((id) => !ecartes.has(id))),
    [suggestions, ecartes],
  );
  const nom = fournisseur?.nom ?? traduire("Sans fournisseur habituel");
  const n = suggestions.length;
  return (
    <li>
      <div className="flex flex-wrap items-center gap-3 px-4 py-3 max-sm:py-2 serre:py-1">
        {fournisseur && <AvatarTeinte nom={nom} className="max-sm:hidden" />}
        <div className="min-w-32 flex-1 max-sm:min-w-28">
          <h3 className="leading-4.5 font-semibold wrap-anywhere">{nom}</h3>
          <p className="flex flex-wrap items-center gap-x-3 text-xs leading-4.5 text-encre-3">
            {fournisseur ? (
              <>
                {texteDelaiLivraison(fournisseur)}
                {fournisseur.telephone && (
                  <span className="chiffres inline-flex items-center gap-1 max-sm:hidden">
                    <Phone className="size-3" />
                    {formaterTelephone(fournisseur.telephone)}
                  </span>
                )}
              </>
            ) : (
              traduire("Choisissez un fournisseur habituel dans la fiche de chaque article.")
            )}
          </p>
        </div>
        {commande && <CreerBon {...{ fournisseur, suggestions, choix, ouvrir }} />}
      </div>
      <TableauReplie
        libelle={nom}
        colonnes={colonnes}
        lignes={suggestions}
        cle={cle}
        choix={
          commande
            ? {
                cles: retenus,
                // cles holds the ticked rows of this table alone, whereas ecartes spans the
                // groups, so one can't simply replace the other.
                onChange: (cles) => {
                  // A copy, because subscribers compare by reference: changing the set in place
                  // would leave the ticks and the button as they were.
                  const autres = new Set(ecartes);
                  // Touches the ids of this group and no others. With rows A, B and C, ecartes at
                  // B and Z, and A and B now ticked, B is removed, C is added and Z from another
                  // group stays: the result is Z and C.
                  for (const id of suggestions.map(cle)) cles.has(id) ? autres.delete(id) : autres.add(id);
                  // setState merges, so the typed quantities are left as they are.
                  choix.setState({ ecartes: autres });
                },
              }
            : undefined
        }
        montrees={montrees}
        deplier={n > 1 ? traduire("Afficher les {n} articles", { n }) : traduire("Afficher l’article")}
        vide={null}
      />
    </li>
  );
}

function CreerBon({
  fournisseur,
  suggestions,
  choix,
  ouvrir,
}: GroupeSuggestions & Pick<ProprietesGroupe, "choix" | "ouvrir">) {
  const couts = voitCouts(useRole());
  // Reads the whole store, without a selector, because ticks and typed quantities both change the
  // lines and their value.
  const { lignes, valeur } = commandeDuGroupe(suggestions, useStore(choix));
  // The number on the button counts the lines to be ordered, not the suggestions shown, and with
  // none the button is disabled. A group without a usual supplier passes an undefined id, so the
  // form opens with its lines and no supplier given.
  return (
    <Bouton
      icone={FilePlus}
      disabled={!lignes.length}
      className="max-sm:[&>svg]:hidden"
      onClick={() => ouvrir({ genre: "saisieBon", fournisseurId: fournisseur?._id, lignes })}
    >
      {traduire("Créer le bon ({n})", { n: lignes.length })}
      {couts && valeur > 0 && <span className="max-sm:hidden"> · {formaterMontant(valeur)}</span>}
    </Bouton>
  );
}
