import { Clock, Keyboard, PackageCheck, PiggyBank, ScanBarcode, Undo2 } from "lucide-react";
import type { ReactNode } from "react";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { ChampRecherche } from "@/ui/forms/Saisie";
import { classes } from "@/ui/theme/classes";
import { validerRecherche } from "./ajouterParCode";
import { commandesClientsOuvertes, misesDeCoteOuvertes } from "./commandesClientsVente";
import { etatVente, niveauVendeur, ouvrirDialogue } from "./etatVente";
import { ID_RECHERCHE, pointeurFin } from "./focaliserRecherche";
import { usePaniersEnAttente } from "./PaniersEnAttente";

const Compte = ({ danger = false, children }: { danger?: boolean; children: ReactNode }) => (
  <span
    className={classes(
      "chiffres grid h-5 min-w-5 place-items-center rounded-full px-1.5 text-[11px] leading-none font-bold",
      danger ? "bg-danger-plein text-white" : "bg-laiton text-laiton-encre",
    )}
  >
    {children}
  </span>
);

/** Takes what is typed and what a reader scans into it. */
export const ChampVente = () => {
  const recherche = etatVente((vente) => vente.recherche);
  return (
    <ChampRecherche
      id={ID_RECHERCHE}
      icone={ScanBarcode}
      valeur={recherche}
      onChange={(texte) => etatVente.setState({ recherche: texte })}
      onEntree={validerRecherche}
      placeholder={traduire("Scanner ou chercher un article…")}
      className="flex-[1_1_18rem]"
    />
  );
};

/** The ways out of the sale under way, and back to those left open. */
export function SortiesVente() {
  const enAttente = usePaniersEnAttente().length;
  const commandes = donneesLocales(commandesClientsOuvertes).length;
  const { liste: misesDeCote, enRetard } = donneesLocales(misesDeCoteOuvertes);
  return (
    <div className="sans-barre flex max-w-full shrink-0 gap-2 overflow-x-auto xl:gap-3">
      {niveauVendeur("retour.effectuer") && (
        <Bouton icone={Undo2} title="F8" onClick={() => ouvrirDialogue({ nom: "choixRetour" })}>
          {traduire("Retour d’articles")}
        </Bouton>
      )}
      {misesDeCote.length > 0 && (
        <Bouton icone={PiggyBank} onClick={() => ouvrirDialogue({ nom: "misesDeCote" })}>
          {traduire("Mises de côté")}
          <Compte danger={enRetard}>{misesDeCote.length}</Compte>
        </Bouton>
      )}
      {commandes > 0 && (
        <Bouton
          icone={PackageCheck}
          title={traduire("Commandes des clients : retrait et livraison")}
          onClick={() => ouvrirDialogue({ nom: "commandesClients" })}
        >
          {traduire("Commandes¦clients")}
          <Compte>{commandes}</Compte>
        </Bouton>
      )}
      <Bouton
        icone={Clock}
        title={traduire("Paniers en attente (F7)")}
        disabled={enAttente === 0}
        onClick={() => ouvrirDialogue({ nom: "enAttente" })}
      >
        {traduire("En attente¦panier")}
        {enAttente > 0 && <Compte>{enAttente}</Compte>}
      </Bouton>
      {pointeurFin() && (
        <BoutonIcone
          icone={Keyboard}
          variante="secondaire"
          libelle={traduire("Raccourcis clavier")}
          onClick={() => ouvrirDialogue({ nom: "aide" })}
          className="size-11"
        />
      )}
    </div>
  );
}
