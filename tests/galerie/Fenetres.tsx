/*
 * Lets a person open windows, a menu, notifications and sounds by pressing buttons. Open windows
 * form a stack in the ouvertes state: ouvrir adds a name at the end, fermer removes the last one,
 * and the list is rendered in order. A window's footer can push the delete confirmation on top of
 * it, which is how stacked windows are exercised. The confirmation runs echouer, so its failure
 * path is what gets shown. The menu has its own state and does not take part in the stack.
 */
import { Bell, Lock, Trash, User } from "lucide-react";
import { useState } from "react";
import { notifier } from "@/core/device/notifications";
import { AvatarTeinte } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import { Champ } from "@/ui/forms/Champ";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { Saisie } from "@/ui/forms/Saisie";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { bipAppel, bipStation, carillon, sonLecture } from "@/ui/theme/sons";
import { Groupe } from "./Groupe";

/**
 * The first two names are also passed directly as the forme of Fenetre, so they must remain values
 * it accepts. The third selects the confirmation instead.
 */
type Ouverte = "fenetre" | "panneau" | "suppression";

/**
 * Shared by the menu entries so that they keep the same height and hover style.
 */
const LIGNE_MENU = "flex h-11 w-full items-center gap-3 rounded-lg px-3 text-left hover:bg-surface-2";

export function Fenetres() {
  // Order matters, because the last entry is the one fermer removes. Using the index as the React
  // key works since entries are added and removed only at the end, so a window that stays open
  // keeps its index and its state.
  const [ouvertes, setOuvertes] = useState<Ouverte[]>([]);
  const [menu, setMenu] = useState(false);
  // The updater form builds on the latest list, even when several calls happen before a render.
  // From ["fenetre"], opening the confirmation gives ["fenetre", "suppression"]. A name may appear
  // more than once.
  const ouvrir = (nom: Ouverte) => setOuvertes((liste) => [...liste, nom]);
  // Takes no name: it drops whichever entry is last, so ["fenetre", "suppression"] becomes
  // ["fenetre"]. On an empty list, slice returns an empty list.
  const fermer = () => setOuvertes((liste) => liste.slice(0, -1));
  // Never resolves. After 600 ms setTimeout calls the reject function with its third argument, the
  // Error, which leaves time to see the pending state before the failure.
  const echouer = () =>
    new Promise((_, refuser) => setTimeout(refuser, 600, new Error("Le disque est plein.")));
  return (
    <Groupe titre="Fenêtres, menu, notifications et sons">
      <Bouton onClick={() => ouvrir("fenetre")}>Ouvrir une fenêtre</Bouton>
      <Bouton onClick={() => ouvrir("panneau")}>Ouvrir un panneau</Bouton>
      <CadreCarte className="overflow-clip">
        <MenuDeroulant
          ouvert={menu}
          onFermer={() => setMenu(false)}
          libelle="Mon compte"
          largeur="18rem"
          bouton={
            <Bouton aria-expanded={menu} aria-haspopup="menu" icone={User} onClick={() => setMenu(!menu)}>
              Menu
            </Bouton>
          }
        >
          <button type="button" role="menuitem" className={LIGNE_MENU}>
            <Bell className="size-4" /> Alertes
          </button>
          <button type="button" role="menuitem" className={LIGNE_MENU}>
            <Lock className="size-4" /> Verrouiller
          </button>
        </MenuDeroulant>
      </CadreCarte>
      <Bouton onClick={() => notifier("Vente enregistrée", { detail: "Ticket P1-0042 · 8 050 F" })}>
        Succès
      </Bouton>
      <Bouton
        onClick={() =>
          notifier("L’imprimante ne répond pas", {
            ton: "erreur",
            detail: "Vérifiez le câble et le papier.",
            action: { libelle: "Imprimer autrement", onClick: () => notifier("Envoyé", { ton: "info" }) },
            lien: { libelle: "WhatsApp", href: "#" },
          })
        }
      >
        Erreur
      </Bouton>
      <Bouton onClick={carillon}>Carillon</Bouton>
      <Bouton onClick={bipStation}>Station</Bouton>
      <Bouton onClick={bipAppel}>Appel</Bouton>
      <Bouton onClick={() => sonLecture(true)}>Code lu</Bouton>
      <Bouton onClick={() => sonLecture(false)}>Code inconnu</Bouton>

      {ouvertes.map((nom, rang) =>
        nom === "suppression" ? (
          <FenetreConfirmation
            key={rang}
            titre="Supprimer ce client ?"
            description="Son historique reste dans les rapports."
            icone={Trash}
            danger
            confirmer="Supprimer"
            agir={echouer}
            onFermer={fermer}
          />
        ) : (
          <Fenetre
            key={rang}
            titre={nom === "panneau" ? "Mme Ngo Bassa" : "Nouveau client"}
            description="Client depuis janvier"
            forme={nom}
            icone={User}
            vignette={<AvatarTeinte nom="Ngo Bassa" />}
            onFermer={fermer}
            pied={
              <>
                <Bouton variante="danger" icone={Trash} onClick={() => ouvrir("suppression")}>
                  Retirer
                </Bouton>
                <Bouton variante="principal" onClick={fermer}>
                  Enregistrer
                </Bouton>
              </>
            }
          >
            <div className="flex flex-col gap-4">
              {["Nom", "Téléphone", "Adresse", "Entreprise", "Carte de fidélité", "Note"].map((champ) => (
                <Champ key={champ} libelle={champ}>
                  <Saisie autoFocus={nom === "panneau" && champ === "Nom"} />
                </Champ>
              ))}
              <Champ libelle="Anniversaire">
                <SaisieJour valeur="" onChange={() => {}} />
              </Champ>
            </div>
          </Fenetre>
        ),
      )}
    </Groupe>
  );
}
