/*
 * Lists the packages on a card and opens one entry window for both creating and editing. Packages
 * and products come from the shared lists, and each row turns its package into the texts, badges
 * and writes that LigneOffre expects. The window's state lives in the tab, so a row only reports
 * that edit was pressed and the tab puts the package in that state. Switching and deleting go from
 * the row straight to the catalogue writers, with the current author passed along.
 */
import { Plus, Ticket } from "lucide-react";
import { useState } from "react";
import type { Forfait, Produit } from "@/core/data/documents/catalogue";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { montantDansPhrase } from "@/core/settings/formats";
import { joindre } from "@/core/settings/textes";
import { decrireForfait, texteValidite } from "@/domain/offers/forfaits";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { activerForfaitGestion, supprimerForfaitGestion } from "@/writers/catalogue/gestionCatalogue";
import { FenetreSaisieForfait } from "./FenetreSaisieForfait";
import { LigneOffre } from "./LigneOffre";

/** Sessions sold in advance. */
export function OngletForfaits({ demarrer }: { demarrer?: string }) {
  const { forfaits, produits } = useListes();
  // Three cases in one value: undefined keeps the window closed, {} opens it blank, and { forfait
  // } opens it on that package. The value is spread into the window's props. demarrer counts on
  // the first render alone, since useState ignores its initial value afterwards.
  const [ouvert, setOuvert] = useState<{ forfait?: Forfait } | undefined>(
    demarrer === "forfait" ? {} : undefined,
  );
  return (
    <CadreCarte>
      <EnteteCarte
        titre={traduire("Forfaits de séances")}
        sousTitre={traduire(
          "Le client paie le forfait une fois ; ensuite, ses séances ne coûtent plus rien à la caisse.",
        )}
        actions={
          <Bouton variante="principal" icone={Plus} onClick={() => setOuvert({})}>
            {traduire("Nouveau forfait")}
          </Bouton>
        }
      />
      {forfaits.length ? (
        <ul className="divide-y divide-trait">
          {forfaits.map((forfait) => (
            <LigneForfait
              key={forfait._id}
              forfait={forfait}
              produits={produits}
              onModifier={() => setOuvert({ forfait })}
            />
          ))}
        </ul>
      ) : (
        <EtatVide
          icone={Ticket}
          titre={traduire("Aucun forfait")}
          description={traduire(
            "Exemple : 5 massages et 3 manucures pour 80 000 F, valable 3 mois ; ou 10 séances au choix parmi les soins.",
          )}
        />
      )}
      {ouvert && <FenetreSaisieForfait {...ouvert} onFermer={() => setOuvert(undefined)} />}
    </CadreCarte>
  );
}

interface ProprietesLigne {
  forfait: Forfait;
  produits: readonly Produit[];
  onModifier: () => void;
}

function LigneForfait({ forfait, produits, onModifier }: ProprietesLigne) {
  const { _id, nom, prix, actif, validite } = forfait;
  // The package refers to its services by product id, so names are looked up here. An id that
  // isn't in the list still gives an entry, labelled as a withdrawn service: with ids a and b and
  // only a found, the detail is built from a's name and that label.
  const prestations = forfait.prestations.map((prestation) => ({
    ...prestation,
    nom: indexerParId(produits).get(prestation.produitId)?.nom ?? traduire("Prestation retirée"),
  }));
  return (
    <LigneOffre
      icone={Ticket}
      nom={nom}
      actif={actif}
      enCours={actif}
      pastilles={
        <>
          <Pastille>{montantDansPhrase(prix)}</Pastille>
          {!actif && <Pastille>{traduire("Retiré de la vente")}</Pastille>}
        </>
      }
      detail={joindre(decrireForfait({ ...forfait, prestations }), texteValidite(validite))}
      libelleInterrupteur={traduire("{nom} proposé à la vente", { nom })}
      basculee={(propose) =>
        propose ? traduire("Forfait proposé à la vente") : traduire("Forfait retiré de la vente")
      }
      basculer={(propose) => activerForfaitGestion(forfait, propose, auteurCourant())}
      onModifier={onModifier}
      suppression={{
        reste: traduire("Les forfaits déjà vendus restent valables : leurs clients gardent leurs séances."),
        conseil: traduire("Pour ne plus le vendre un temps, retirez-le plutôt de la vente."),
        faite: traduire("Forfait supprimé"),
        // Deletion needs just the id, and the author is read when it is confirmed, not when the
        // row is drawn.
        supprimer: () => supprimerForfaitGestion(_id, auteurCourant()),
      }}
    />
  );
}
