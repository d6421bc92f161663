/*
 * Shows the current counter, take-away and delivery orders as cards, with the number finished
 * today below them. The lists that the cards need are derived once per render from useListes and
 * then shared out by order. Cards only report clicks: a single state value in the board decides
 * whether the preparation, payment or departure window is open, and closing any of them clears it.
 */
import { ShoppingBag } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import type { Collections } from "@/core/data/documents/collections";
import type { Emporter } from "@/core/data/documents/ventes";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutJourneeCourante } from "@/core/settings/dates";
import { FenetreEncaissement } from "@/dialogs/payments/FenetreEncaissement";
import { type CommandeComptoir, commandesComptoir, nombreTerminees } from "@/domain/orders/commandesComptoir";
import { libelleEmporter } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { envoisEnAttenteCaisse } from "@/domain/service/envoisCaisse";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreSuiviPreparation } from "../stations/FenetreSuiviPreparation";
import { CarteCommandeComptoir } from "./CarteCommandeComptoir";
import { FenetreDepartLivraison } from "./FenetresEmporter";

/**
 * A single value of this type is held at a time, so two of these windows can't be open together.
 * Each variant carries what its window needs: the whole tracked order, the id of the bill to pay,
 * or the delivery that leaves.
 */
type Fenetre =
  | { nom: "suivi"; suivie: CommandeComptoir }
  | { nom: "encaisser"; commandeId: string }
  | { nom: "depart"; emporter: Emporter };

/** Every counter, take-away and delivery order, from its creation until its customer has it. */
export function TableauComptoirEmporter({ onNouvelle }: { onNouvelle: () => void }) {
  const utilisateur = useUtilisateur();
  const donnees = useListes();
  // One clock serves the cards and the daily count, so both work from the same instant within a
  // render.
  const maintenant = useMaintenant(15_000);
  const [fenetre, setFenetre] = useState<Fenetre>();
  // Placed after the hooks, whose order must not change between renders. Below it, the cards can
  // rely on a user being present.
  if (!utilisateur) return null;

  const fermer = () => setFenetre(undefined);
  const suivies = commandesComptoir(donnees);
  // These values are compared with the _id of each take-away order, which here stands where a
  // table would. The set merges several sends of one order and spares each card a search through
  // the list.
  const aLaCaisse = new Set(envoisEnAttenteCaisse(donnees).map(({ tableActuelle }) => tableActuelle));
  // Indexed once, so that each card does not go through all the states. A line without a state is
  // skipped by `?? []`: of three lines where one has none, the card gets the states of the other
  // two.
  const parLigne = indexer(donnees.etats, "ligneId");
  return (
    <>
      {suivies.length > 0 ? (
        <ul className="grid gap-3 sm:grid-cols-[repeat(auto-fill,minmax(21rem,1fr))] sm:gap-4">
          {suivies.map((suivie) => {
            // `commande` can be missing, so the payment window opens only when there is an id to
            // give it.
            const { emporter, commande, lignes } = suivie;
            return (
              <CarteCommandeComptoir
                key={emporter._id}
                suivie={suivie}
                etats={lignes.flatMap(({ _id }) => parLigne.get(_id) ?? [])}
                aLaCaisse={aLaCaisse.has(emporter._id)}
                utilisateur={utilisateur}
                maintenant={maintenant}
                onSuivi={() => setFenetre({ nom: "suivi", suivie })}
                onEncaisser={() => commande && setFenetre({ nom: "encaisser", commandeId: commande._id })}
                onDepart={() => setFenetre({ nom: "depart", emporter })}
              />
            );
          })}
        </ul>
      ) : (
        <CadreCarte>
          <EtatVide
            icone={ShoppingBag}
            titre={traduire("Aucune commande au comptoir ou à emporter en cours")}
            description={traduire(
              "Les commandes au comptoir, à emporter et les livraisons s’affichent ici jusqu’à leur remise au client.",
            )}
            action={
              <Bouton variante="principal" onClick={onNouvelle}>
                {traduire("Nouvelle commande")}
              </Bouton>
            }
          />
        </CadreCarte>
      )}
      <Terminees donnees={donnees} maintenant={maintenant} />
      {fenetre?.nom === "suivi" && <Suivi {...fenetre} donnees={donnees} onFermer={fermer} />}
      {fenetre?.nom === "encaisser" && (
        <FenetreEncaissement commandeId={fenetre.commandeId} onFermer={fermer} onSolde={fermer} />
      )}
      {fenetre?.nom === "depart" && <FenetreDepartLivraison emporter={fenetre.emporter} onFermer={fermer} />}
    </>
  );
}

/**
 * Works out the start of the day from the time it is given, so the count moves on to the new day
 * if the board stays open past the change. A count of zero shows nothing.
 */
function Terminees({ donnees, maintenant }: { donnees: Collections; maintenant: number }) {
  const n = nombreTerminees(donnees, debutJourneeCourante(maintenant).toISOString());
  if (!n) return null;
  return (
    <p className="chiffres text-center text-petit text-encre-3">
      {traduirePluriel(n, "{n} terminée aujourd’hui", "{n} terminées aujourd’hui")}
    </p>
  );
}

interface ProprietesSuivi {
  suivie: CommandeComptoir;
  donnees: Collections;
  onFermer: () => void;
}

/**
 * Without a `commande` there is no preparation to follow, so nothing is drawn. The server named is
 * the one on the bill, or else the `parId` of the take-away order; `||` also passes over a blank
 * id, which `??` would keep. A closed order gets no action, so its window has no button to open
 * it.
 */
function Suivi({ suivie, donnees, onFermer }: ProprietesSuivi) {
  const naviguer = useNavigate();
  const { emporter, commande, cloturee } = suivie;
  if (!commande) return null;
  return (
    <FenetreSuiviPreparation
      commandeId={commande._id}
      titre={libelleEmporter(emporter)}
      serveur={nomUtilisateur(donnees, commande.serveurId || emporter.parId)}
      action={
        cloturee
          ? undefined
          : {
              libelle: traduire("Ouvrir la commande"),
              // The route takes the id of the take-away order and not that of its bill, just as it
              // does right after creation.
              onClick: () => naviguer(routeTable(emporter._id)),
            }
      }
      onFermer={onFermer}
    />
  );
}
