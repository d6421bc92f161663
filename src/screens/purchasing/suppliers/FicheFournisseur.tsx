/*
 * Shows one supplier in a side panel: figures, contact details, then a tab of purchase orders and
 * a tab of articles. suiviFournisseurs derives the follow-up of the suppliers from the lists, the
 * panel picks its own by id, and the sections receive parts of that result instead of computing
 * them again. The user's role decides which actions are offered, and each action asks ouvrir for
 * the next window.
 */
import { FilePlus, Pencil } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { aDroit } from "@/core/access/droits";
import { voitCouts } from "@/core/access/roles";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { joindre } from "@/core/settings/textes";
import { texteDelaiLivraison } from "@/domain/purchasing/ficheFournisseur";
import { suiviFournisseurs } from "@/domain/purchasing/suiviFournisseurs";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { LiensContact } from "@/ui/blocks/Coordonnees";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Onglets } from "@/ui/blocks/Onglets";
import type { SuiteFenetre } from "../fenetres";
import { TableauBons } from "../orders/TableauBons";
import { ArticlesFournis, ChiffresFournisseur, CoordonneesFournisseur } from "./SectionsFournisseur";

/** Everything that the establishment knows about one supplier. */
export function FicheFournisseur({
  fournisseurId,
  onFermer,
  ouvrir,
}: SuiteFenetre & { fournisseurId: string }) {
  // The role is undefined when no user is signed in, and the rights checks below receive it as
  // such.
  const role = useStore(sessionUtilisateur, ({ utilisateur }) => utilisateur?.role);
  // The function itself is passed, so the server clock is read once on mount. The figures and the
  // local day therefore rest on one instant across renders, and a panel left open past midnight
  // keeps its day.
  const [maintenant] = useState(maintenantServeur);
  // Derived on each render from the current lists, so an order or a delivery that reaches them
  // shows up without reopening the panel.
  const suivi = suiviFournisseurs(useListes(), jourLocal(maintenant)).get(fournisseurId);
  // Must stay above the early return below, because hooks have to run in the same order on every
  // render.
  const [onglet, setOnglet] = useState<"bons" | "articles">("bons");
  // Covers an id that the lists do not hold, such as a supplier not loaded yet; the panel then
  // shows nothing at all.
  if (!suivi) return null;
  const { fournisseur, bons, articles } = suivi;
  const { nom, delaiPaiement, actif } = fournisseur;
  // Ordering needs both an active supplier and the stock.commande right. An inactive supplier can
  // still be consulted, but the footer loses its button.
  const commande = actif && aDroit(role, "stock.commande");
  // A payment delay of 0, or none, reads as cash; 1 takes the singular wording and 30 the plural
  // one. The row of contact links and the edit button hides itself through empty:hidden when
  // neither renders anything, so it leaves no gap above the figures.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={nom}
      description={joindre(
        !actif && traduire("Inactif"),
        texteDelaiLivraison(fournisseur),
        delaiPaiement
          ? traduirePluriel(delaiPaiement, "paiement à {n} jour", "paiement à {n} jours")
          : traduire("paiement comptant"),
      )}
      vignette={<AvatarTeinte nom={nom} />}
      onFermer={onFermer}
      pied={
        commande && (
          <Bouton
            icone={FilePlus}
            variante="principal"
            onClick={() => ouvrir({ genre: "saisieBon", fournisseurId })}
          >
            {traduire("Nouveau bon de commande")}
          </Bouton>
        )
      }
    >
      <div className="flex flex-col gap-5">
        <div className="flex flex-wrap gap-2 empty:hidden">
          <LiensContact {...fournisseur} />
          {aDroit(role, "admin") && (
            <Bouton
              icone={Pencil}
              taille="sm"
              className="h-10"
              onClick={() => ouvrir({ genre: "ficheFournisseur", fournisseurId })}
            >
              {traduire("Modifier la fiche")}
            </Bouton>
          )}
        </div>
        <ChiffresFournisseur suivi={suivi} maintenant={maintenant} />
        <CoordonneesFournisseur fournisseur={fournisseur} />
        <div>
          <Onglets
            libelle={traduire("Activité du fournisseur")}
            className="mb-3"
            valeur={onglet}
            onChange={setOnglet}
            options={[
              { id: "bons", libelle: traduire("Bons de commande"), compte: bons.length },
              { id: "articles", libelle: traduire("Articles"), compte: articles.length },
            ]}
          />
          <CadreCarte className="overflow-clip">
            {onglet === "bons" ? (
              <TableauBons
                bons={bons}
                duFournisseur
                onOuvrir={(bonId) => ouvrir({ genre: "bon", bonId })}
                vide={
                  <p className="p-4 text-petit text-encre-3">{traduire("Aucun bon pour ce fournisseur.")}</p>
                }
              />
            ) : (
              <ArticlesFournis articles={articles} couts={voitCouts(role)} />
            )}
          </CadreCarte>
        </div>
      </div>
    </Fenetre>
  );
}
