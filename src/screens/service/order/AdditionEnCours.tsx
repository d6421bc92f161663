/*
 * Lists what a bill has sent to preparation, with the state of each line and what can still be
 * done about it. AdditionEnCours collects the lines and payments of the bill and of those merged
 * into it, and hands each top-level line to LigneAdditionCommande, which shows the components of a
 * menu beneath it. Marking as served goes through BoutonServir, for one line or for the whole
 * bill. Cancelling passes the line back up, since the dialog belongs to the list. Mixers still to
 * be given open a window through the shared order state.
 */
import { Activity, Check, CloudOff, CupSoda, Merge, Printer, X } from "lucide-react";
import { useLayoutEffect, useRef, useState } from "react";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { doitValiderParCaisse, niveauDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import type { Ligne } from "@/core/data/documents/ventes";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { enFrancais, texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { stationsAvecImprimante } from "@/devices/output/reglagesMateriel";
import { FenetreAnnulerLigne } from "@/dialogs/approval/FenetreAnnulerLigne";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { VignetteLigne } from "@/dialogs/articles/VignetteArticle";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { texteOptions } from "@/domain/catalogue/options";
import { groupeCommandes } from "@/domain/orders/commandes";
import { diluantsADonner, totalReste } from "@/domain/orders/diluants";
import {
  ETATS_LIGNE,
  etatLigne,
  lignesGroupe,
  quantitesPayees,
  sePrepare,
} from "@/domain/orders/etatsLignes";
import { libelleTableCommande } from "@/domain/orders/libellesCommandes";
import { pretesAddition } from "@/domain/service/tablesSalle";
import { attendReseau } from "@/replication/attenteReseau";
import { etatReplication } from "@/replication/etatReplication";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { montrer } from "@/ui/blocks/derniereLigneVisible";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes } from "@/ui/theme/classes";
import { FenetreReimprimerBons } from "../stations/FenetreReimprimerBons";
import { FenetreSuiviPreparation } from "../stations/FenetreSuiviPreparation";
import { marquerServies } from "./actionsAddition";
import { type AdditionAffichee, etatCommande, ouvrirFenetreCommande } from "./etatCommande";
import { TextePromotion } from "./TextePromotion";

/** What was sent to preparation, bills merged into this one included. */
export function AdditionEnCours({ commande, libelle }: AdditionAffichee) {
  // All hooks stand before the early returns below: React needs the same hooks in the same order
  // on each render, whether there is a bill or not.
  const donnees = useListes();
  // One value for both windows, so they can't be open at the same time; undefined means neither.
  const [panneau, setPanneau] = useState<"suivi" | "fiches">();
  // The line whose cancellation is being asked for; its dialog is open as long as this is set.
  const [annulee, setAnnulee] = useState<Ligne>();
  const cadre = useRef<HTMLElement>(null);
  // After a long evening, what is ready hides among what was served. Cards above the list wait for an answer first, and
  // what becomes ready later must not move what one is reading.
  useLayoutEffect(() => {
    // Finds the first ready line in the order of the page, through the `data-prete` attribute that
    // LigneAdditionCommande sets. Any element before this section keeps the list from moving. If
    // nothing is ready, `montrer` gets null.
    if (!cadre.current?.previousElementSibling) montrer(cadre.current?.querySelector("[data-prete]") ?? null);
  }, []);
  if (!commande) return null;
  const lignes = lignesGroupe(donnees, commande._id);
  // Without lines the whole section is left out, its heading and buttons included.
  if (!lignes.length) return null;

  // The button that serves everything appears only from two different top-level lines on.
  // Components count under their `parentId`: two ready dishes of one menu make one entry, and the
  // button on that menu's own row already serves both.
  const pretes = pretesAddition(donnees, commande._id);
  const fermer = () => setPanneau(undefined);
  const serveur = nomUtilisateur(donnees, commande.serveurId);
  // Payments may have been made on a bill before it was merged, so they are collected from every
  // bill of the group, not just from this one.
  const groupe = groupeCommandes(donnees, commande._id);
  // Indexed once, so each bill of the group is a lookup instead of a search through all payments.
  // A bill without payments gives undefined, hence the empty list below.
  const parCommande = indexer(donnees.paiements, "commandeId");
  // Gives the paid quantity by line id. A line without an entry is read as 0 when the rows are
  // drawn.
  const payees = quantitesPayees(
    groupe.flatMap((id) => parCommande.get(id) ?? []),
    groupe,
  );
  return (
    <section ref={cadre} aria-label={traduire("Envoyé en préparation")}>
      <header className="flex min-h-10 items-center gap-1">
        <h3 className="min-w-0 flex-1 text-petit font-semibold text-encre-2">
          {traduire("Envoyé en préparation")}
        </h3>
        <Bouton variante="fantome" taille="sm" icone={Activity} onClick={() => setPanneau("suivi")}>
          {traduire("Suivi")}
        </Bouton>
        {!doitValiderParCaisse(utilisateurCourant().role) && (
          <Bouton
            variante="fantome"
            taille="sm"
            icone={Printer}
            onClick={() => setPanneau("fiches")}
            className="-mr-3"
          >
            {traduire("Fiches")}
          </Bouton>
        )}
      </header>
      <ul>
        {lignes
          .filter(({ parentId }) => !parentId)
          .map((ligne) => (
            <LigneAdditionCommande
              key={ligne._id}
              ligne={ligne}
              payee={payees.get(ligne._id) ?? 0}
              source={
                ligne.commandeId === commande._id
                  ? undefined
                  : libelleTableCommande(donnees, ligne.commandeId)
              }
              donnees={donnees}
              onAnnuler={() => setAnnulee(ligne)}
            />
          ))}
      </ul>
      {new Set(pretes.map(({ _id, parentId = _id }) => parentId)).size > 1 && (
        <BoutonServir pretes={pretes} toutes />
      )}
      {panneau === "fiches" && (
        <FenetreReimprimerBons lignes={lignes} table={libelle} serveur={serveur} onFermer={fermer} />
      )}
      {panneau === "suivi" && (
        <FenetreSuiviPreparation
          commandeId={commande._id}
          titre={libelle}
          serveur={serveur}
          onFermer={fermer}
        />
      )}
      {annulee && (
        <FenetreAnnulerLigne
          ligne={annulee}
          motifs={[
            enFrancais("Erreur de saisie"),
            enFrancais("Client a changé d'avis"),
            enFrancais("Produit indisponible"),
            enFrancais("Attente trop longue"),
          ]}
          onFermer={() => setAnnulee(undefined)}
        />
      )}
    </section>
  );
}

/** `toutes`: what is ready of the whole bill, brought in one go. */
function BoutonServir({ pretes, toutes = false }: { pretes: readonly Ligne[]; toutes?: boolean }) {
  // `toutes` changes only the size, width and label of the button. What gets served is exactly the
  // list in `pretes`, so the caller decides how far it reaches.
  const { occupe, ecrire } = useEcriture();
  return (
    <Bouton
      variante="succes"
      taille={toutes ? "md" : "sm"}
      icone={Check}
      chargement={occupe}
      onClick={() => ecrire(() => marquerServies(pretes))}
      className={toutes ? "w-full" : undefined}
    >
      {toutes ? traduire("Tout marquer servi") : traduire("Marquer servi")}
    </Bouton>
  );
}

interface ProprietesLigne {
  ligne: Ligne;
  /** Quantity already paid. */
  payee: number;
  /** Label of the bill that it came from, when that one was merged into this one. */
  source?: string;
  /**
   * Handed down by the list, so that all rows are drawn from the same data.
   */
  donnees: Collections;
  onAnnuler: () => void;
}

function LigneAdditionCommande({ ligne, payee, source, donnees, onAnnuler }: ProprietesLigne) {
  // A line can be partly paid: with a quantity of 3 of which 1 is paid, it shows "Réglé 1/3", and
  // from 3 on just "Réglé". Any paid quantity also removes the button that cancels the line,
  // whatever the rights of the person.
  const { _id, nom, qte, promotion, note } = ligne;
  const etat = etatLigne(donnees, _id);
  const replication = useStore(etatReplication);
  // "En attente du réseau" replaces the usual state only when all three hold: the line is merely
  // sent, it still waits for the network, and its station isn't among those with a printer. As
  // soon as the line moves on to another state, that state shows again.
  const enAttente =
    etat === "envoyee" &&
    attendReseau(ligne, replication) &&
    !stationsAvecImprimante().includes(ligne.station);
  // A cancelled line stays in the list, faded and struck through, but loses its payment badge, its
  // mixers and its cancel button. It shows its state even if it is nothing that gets prepared, and
  // even if it is a menu.
  const annulee = etat === "annulee";
  const options = texteOptions(ligne.options);
  // The list above leaves out lines with a `parentId`, so components appear only here, under their
  // menu. For an ordinary line this is usually empty, and `pretes` then holds at most the line
  // itself.
  const servies = indexer(donnees.lignes, "parentId").get(_id) ?? [];
  // A menu is never ready itself: its components are brought to the table.
  const pretes = [ligne, ...servies].filter((une) => etatLigne(donnees, une._id) === "prete");
  // `|| undefined` matters: React leaves out an attribute that is undefined, but would write
  // `data-prete="false"`, which the selector `[data-prete]` matches too. The list would then
  // scroll to a line that isn't ready.
  return (
    <li data-prete={pretes.length > 0 || undefined} className="flex gap-3 border-t border-trait py-3">
      <span className={classes("relative h-fit", annulee && "opacity-45")}>
        <VignetteLigne ligne={ligne} />
        <span className="chiffres absolute -top-1.5 -right-1.5 min-w-5 rounded-full bg-encre px-1.5 text-center text-2xs leading-5 font-semibold text-surface">
          {texteDecimal(qte)}
        </span>
      </span>
      <div className="min-w-0 flex-1">
        <div className={classes(annulee && "text-encre-3 line-through")}>
          <div className="flex items-start justify-between gap-3">
            <p className="text-petit leading-4.5 font-medium wrap-anywhere">{nom}</p>
            <p className="shrink-0 text-sm leading-4.5 font-semibold">
              <Montant valeur={montantLigne(ligne)} />
            </p>
          </div>
          {options && <p className="text-xs leading-4.5 text-encre-3">{options}</p>}
          <TextePromotion promotion={promotion} />
          {note && <p className="text-xs leading-4.5 text-encre-2 italic">{note}</p>}
        </div>
        {servies.length > 0 && (
          <ul className="mt-1.5 flex flex-col gap-1 border-l-2 border-trait pl-2.5">
            {servies.map((servie) => {
              // Each component has a state of its own, so one dish of a menu can be cancelled or
              // ready while the others aren't.
              const sonEtat = etatLigne(donnees, servie._id);
              return (
                <li key={servie._id} className="flex items-center justify-between gap-2 text-xs leading-4.5">
                  <span
                    className={classes(
                      "min-w-0 wrap-anywhere text-encre-2",
                      sonEtat === "annulee" && "line-through",
                    )}
                  >
                    {texteDecimal(servie.qte)} × {servie.nom}
                  </span>
                  <Pastille ton={ETATS_LIGNE[sonEtat].ton}>{ETATS_LIGNE[sonEtat].libelle}</Pastille>
                </li>
              );
            })}
          </ul>
        )}
        <div className="mt-1.5 flex flex-wrap items-center gap-1.5">
          {ligne.formule && !annulee ? (
            <Pastille ton="laiton">{traduire("Menu¦formule")}</Pastille>
          ) : (
            (annulee || sePrepare(ligne)) &&
            (enAttente ? (
              <Pastille ton="alerte" icone={CloudOff}>
                {traduire("En attente du réseau")}
              </Pastille>
            ) : (
              <Pastille ton={ETATS_LIGNE[etat].ton}>{ETATS_LIGNE[etat].libelle}</Pastille>
            ))
          )}
          {source && (
            <Pastille icone={Merge} className="max-w-full">
              <span className="truncate">{source}</span>
            </Pastille>
          )}
          {!annulee && payee > 0 && (
            <Pastille ton="succes" icone={Check}>
              {payee >= qte ? traduire("Réglé") : traduire("Réglé {n}/{total}", { n: payee, total: qte })}
            </Pastille>
          )}
          {!annulee && <DiluantsADonner ligne={ligne} donnees={donnees} />}
          {pretes.length > 0 && <BoutonServir pretes={pretes} />}
        </div>
      </div>
      {!annulee && payee <= 0 && niveauDroit(utilisateurCourant().role, "ligne.annuler") && (
        <BoutonIcone
          icone={X}
          libelle={traduire("Annuler {nom}", { nom })}
          onClick={onAnnuler}
          className="-my-1.5 -mr-2.5"
        />
      )}
    </li>
  );
}

/** Mixers that came with the price of a bottle and that the table hasn't had yet. */
function DiluantsADonner({ ligne, donnees }: { ligne: Ligne; donnees: Collections }) {
  // The mixers for this line that are already picked in the order being composed. `filter` makes a
  // new array on each call, so without the shallow comparison the store would report a change
  // every time, even when the same articles are in it.
  const enListe = useStore(
    etatCommande,
    useShallow((etat) => articlesPris(donnees, etat).filter(({ rattacheA }) => rattacheA === ligne._id)),
  );
  // Takes the picked ones into account beside the line itself, and gives nothing when no mixer is
  // left to give; the button then disappears.
  const aDonner = diluantsADonner(donnees, ligne, enListe);
  if (!aDonner) return null;
  // The window gets what is left to give together with the id of this line, so that the choice is
  // made for this bottle and not for another on the same bill. The number on the button is the
  // total over everything in `reste`.
  return (
    <Bouton
      taille="sm"
      icone={CupSoda}
      onClick={() => ouvrirFenetreCommande({ genre: "diluants", ...aDonner, pour: { ligneId: ligne._id } })}
    >
      {traduirePluriel(totalReste(aDonner.reste), "{n} diluant à donner", "{n} diluants à donner")}
    </Bouton>
  );
}
