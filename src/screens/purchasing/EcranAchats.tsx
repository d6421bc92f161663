/*
 * Assembles the purchasing screen: its tabs, the buttons at the top and the one window open over
 * it. The tabs and the buttons share the `ouvrir` setter, and `FenetreOuverte` turns the value it
 * stores into the matching window from `FENETRES`. Rights are read from the role and decide which
 * buttons exist and whether waiting requests are counted.
 */
import { ClipboardPen, FilePlus, PackagePlus } from "lucide-react";
import { useState } from "react";
import { Link } from "react-router";
import { aDroit } from "@/core/access/droits";
import { useRole } from "@/core/access/session";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { etatsDemandesAchat } from "@/domain/purchasing/demandesAchat";
import { type ActionMenu, ActionsPage } from "@/ui/blocks/ActionsPage";
import { EcranOnglets, useOnglet } from "@/ui/blocks/EcranOnglets";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { useEcranLarge } from "@/ui/theme/ecranLarge";
import { FENETRES, type FenetreAchats, FICHES } from "./fenetres";
import { ongletsAchats } from "./onglets";

export function EcranAchats() {
  const role = useRole();
  const donnees = useListes();
  const aujourdhui = jourLocal(useMaintenant(60_000));
  const large = useEcranLarge();
  // A single value, so opening a window from within another replaces it; undefined means that none
  // is open.
  const [fenetre, ouvrir] = useState<FenetreAchats>();

  const onglets = ongletsAchats({ donnees, role, aujourdhui });
  // The test below compares by identity with `onglets[0]`, so the same array must serve both, and
  // the tab that shows the count must stay first. On another tab, or without the ordering right,
  // the count is 0 and the subtitle isn't drawn.
  const [ouvert] = useOnglet(onglets);
  // One tab tells what waits; the others are lists.
  const demandes =
    ouvert === onglets[0] && aDroit(role, "stock.commande")
      ? etatsDemandesAchat(donnees).filter(({ statut }) => statut === "attente").length
      : 0;
  // Filled in display order, receiving before ordering. Each right adds its own entry, so someone
  // with neither gets an empty list.
  const actions: ActionMenu[] = [];
  if (aDroit(role, "stock.mouvement"))
    actions.push({
      libelle: traduire("Réception"),
      icone: PackagePlus,
      agir: () => ouvrir({ genre: "reception" }),
    });
  if (aDroit(role, "stock.commande"))
    actions.push({
      libelle: large ? traduire("Nouveau bon de commande") : traduire("Bon de commande"),
      icone: FilePlus,
      agir: () => ouvrir({ genre: "saisieBon" }),
    });

  return (
    <EcranOnglets
      titre={traduire("Achats")}
      sousTitre={demandes > 0 && <DemandesEnAttente nombre={demandes} />}
      aide={traduire("Fournisseurs, commandes, réceptions, retours et factures")}
      actions={<ActionsPage actions={actions} />}
      libelle={traduire("Rubriques des achats")}
      onglets={onglets}
      avec={{ aujourdhui, ouvrir }}
    >
      <FenetreOuverte table={FENETRES} fenetre={fenetre} ouvrir={ouvrir} fiches={FICHES} />
    </EcranOnglets>
  );
}

/** What the staff asks for becomes orders on another screen. */
const DemandesEnAttente = ({ nombre }: { nombre: number }) => (
  <Link to="/demandes" className="inline-flex min-h-6 items-center gap-1.5 font-medium text-alerte underline">
    <ClipboardPen className="size-4" />
    {traduirePluriel(nombre, "{n} demande du personnel à traiter", "{n} demandes du personnel à traiter")}
  </Link>
);
