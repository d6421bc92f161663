/*
 * Draws the bills of one table as a row of tabs, with buttons to add a bill and to rename the one
 * shown. It keeps no state: the caller says which bill is shown and whether one is in preparation,
 * and hears of clicks through callbacks.
 */
import { Pencil, Plus } from "lucide-react";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { additionsTable } from "@/domain/orders/additionsEnCours";
import { libelleAddition } from "@/domain/orders/libellesCommandes";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Montant } from "@/ui/blocks/Montant";
import { type Onglet, Onglets } from "@/ui/blocks/Onglets";

/**
 * Takes the place of an id on the tab of a bill that does not exist yet. It must differ from the
 * id of every real bill, since onChange tells them apart by it.
 */
const NOUVELLE = "nouvelle";

interface Proprietes {
  tableId: string;
  /** Bill shown. */
  actuelle?: string;
  /** Label of a bill that the next send will open. */
  nouvelle?: string;
  /**
   * Gets ids of existing bills only, as a click on the tab in preparation is ignored.
   */
  onChoisir: (commandeId: string) => void;
  onNouvelle: () => void;
  /**
   * Without it there is no rename button.
   */
  onRenommer?: () => void;
}

/** The bills of a table, where customers order and pay apart from each other. */
export function OngletsAdditions({
  tableId,
  actuelle,
  nouvelle,
  onChoisir,
  onNouvelle,
  onRenommer,
}: Proprietes) {
  const donnees = useListes();
  // Tests for undefined and not for truth, so a blank label still counts as a bill in preparation.
  const enCreation = nouvelle !== undefined;
  const additions = additionsTable(donnees, tableId);
  if (!additions.length && !enCreation) return null;

  const onglets: Onglet[] = additions.map((commande) => ({
    id: commande._id,
    libelle: (
      <>
        <span className="max-w-32 truncate only:max-w-20">{libelleAddition(donnees, commande)}</span>
        {/* Alone it is the total of the table, below. */}
        {additions.length > 1 && (
          <Montant
            valeur={totauxCommande(donnees, commande._id).net}
            className="text-xs font-normal text-encre-3"
          />
        )}
      </>
    ),
  }));
  if (enCreation)
    onglets.push({
      id: NOUVELLE,
      icone: Plus,
      libelle: <span className="max-w-32 truncate">{nouvelle}</span>,
    });
  // The tab in preparation wins over `actuelle`. From two tabs on, the add button shrinks to an
  // icon, and one existing bill plus one in preparation already makes two.
  return (
    <div className="flex min-w-0 items-center gap-1.5">
      <Onglets
        libelle={traduire("Additions de la table")}
        options={onglets}
        valeur={enCreation ? NOUVELLE : (actuelle ?? "")}
        onChange={(id) => id !== NOUVELLE && onChoisir(id)}
        className="min-w-0"
      />
      {onglets.length > 1 ? (
        <BoutonIcone icone={Plus} libelle={traduire("Nouvelle addition")} onClick={onNouvelle} />
      ) : (
        <Bouton
          variante="fantome"
          icone={Plus}
          title={traduire("Un client de plus à la table, qui commande et paie à part")}
          onClick={onNouvelle}
          className="shrink-0 border-dashed border-trait-fort px-3 text-petit"
        >
          {traduire("Nouvelle addition")}
        </Bouton>
      )}
      {onRenommer && actuelle && !enCreation && (
        <BoutonIcone icone={Pencil} libelle={traduire("Nommer l’addition")} onClick={onRenommer} />
      )}
    </div>
  );
}
