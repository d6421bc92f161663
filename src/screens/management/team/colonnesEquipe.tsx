/*
 * Builds the columns of the team table and the row actions that change a member. The exported
 * function receives the callback that opens the edit form and hands it to the actions cell; each
 * row then asks `usePouvoirs` what the signed-in person may do to that member. Reactivating writes
 * straight from the button through `lancer`, while deactivating first opens a confirmation window
 * held in the row's own state. Both end in `changerActifGestion`, signed with `auteurCourant()`.
 */
import { Pencil, UserCheck, UserX } from "lucide-react";
import { useState } from "react";
import { descriptionRole, libelleRole } from "@/core/access/libellesRoles";
import { useUtilisateur } from "@/core/access/session";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre, nomsIdentiques } from "@/core/settings/textes";
import { AvatarRole } from "@/ui/blocks/Avatars";
import { Bouton } from "@/ui/blocks/Bouton";
import { Pastille } from "@/ui/blocks/Pastille";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { useLanceurModification } from "@/ui/forms/useEcriture";
import type { Colonne } from "@/ui/table/colonnes";
import { IdentiteLigne } from "@/ui/table/IdentiteLigne";
import { changerActifGestion } from "@/writers/staff/gestionMembres";
import { usePouvoirs } from "./useEquipe";

/**
 * The function is left out when `nomsIdentiques` matches it with the role label, so a cashier
 * whose function is also "Caissier" doesn't read the same word twice. A member without `postes`
 * gets an empty list, which keeps the `includes` below from failing.
 */
function Identite({ membre: { _id, nom, role, fonction, postes: siens = [], actif } }: ProprietesMembre) {
  // With nobody signed in, the left side is undefined and equals no member's id, so no row is
  // marked as one's own.
  const soi = useUtilisateur()?._id === _id;
  const { modules } = useReglagesCourants();
  const { stations } = useStationsCourantes();
  // Station names are shown only while the restaurant module is on; a member may still hold
  // `postes` when it is off. Filtering the current stations, rather than mapping the member's ids,
  // gives the names in station order and drops ids that match no current station.
  const noms = modules.includes("restauration")
    ? stations.filter(({ id }) => siens.includes(id)).map((station) => station.nom)
    : [];
  return (
    <IdentiteLigne
      image={<AvatarRole nom={nom} role={role} taille="sm" />}
      nom={nom}
      marques={soi && <Pastille ton="laiton">{traduire("Vous")}</Pastille>}
      detail={joindre(
        !nomsIdentiques(fonction ?? "", libelleRole(role)) && fonction,
        libelleRole(role),
        noms.join(", "),
      )}
      eteinte={!actif}
    />
  );
}

interface ProprietesMembre {
  membre: Utilisateur;
}

interface ProprietesActions extends ProprietesMembre {
  onModifier: (membre: Utilisateur) => void;
}

/** On a phone the names need its room. */
const MotAction = ({ children }: { children: string }) => <span className="max-sm:sr-only">{children}</span>;

/**
 * The two buttons answer to separate rights: a person may be allowed to edit a member's function
 * without managing the member. In that case the first button speaks of the function alone, and the
 * second isn't drawn.
 */
function Actions({ membre, onModifier }: ProprietesActions) {
  const { nom, actif } = membre;
  const { gere, modifieFonction } = usePouvoirs();
  // Only reactivation goes through `lancer`, so `occupe` is wired to that button. Deactivation is
  // awaited by the confirmation window instead.
  const { lancer, occupe } = useLanceurModification();
  // Held per row, so the window opened here concerns this row's member and no other.
  const [aDesactiver, setADesactiver] = useState(false);
  const gerable = gere(membre);
  return (
    <span className="inline-flex gap-1">
      {modifieFonction(membre) && (
        <Bouton
          variante="fantome"
          taille="sm"
          icone={Pencil}
          aria-label={
            gerable ? traduire("Rôle et fonction de {nom}", { nom }) : traduire("Fonction de {nom}", { nom })
          }
          onClick={() => onModifier(membre)}
        >
          <MotAction>{gerable ? traduire("Rôle") : traduire("Fonction")}</MotAction>
        </Bouton>
      )}
      {gerable && (
        <Bouton
          variante="fantome"
          taille="sm"
          icone={actif ? UserX : UserCheck}
          chargement={occupe}
          onClick={() =>
            actif
              ? setADesactiver(true)
              : lancer(() => changerActifGestion(membre, true, auteurCourant()), {
                  titre: traduire("Membre réactivé"),
                  detail: nom,
                })
          }
        >
          <MotAction>{actif ? traduire("Désactiver") : traduire("Réactiver")}</MotAction>
        </Bouton>
      )}
      {aDesactiver && (
        <FenetreConfirmation
          icone={UserX}
          danger
          titre={traduire("Désactiver {nom} ?", { nom })}
          description={traduire(
            "Cette personne est déconnectée et n’ouvre plus de session, sur aucun appareil. Ses ventes restent, et vous pourrez la réactiver.",
          )}
          confirmer={traduire("Désactiver")}
          agir={async () => {
            // The write is awaited before anything is announced. If it rejects, the two lines
            // below don't run: no success message appears and this code leaves the window open.
            await changerActifGestion(membre, false, auteurCourant());
            notifier(traduire("Membre désactivé"), { detail: nom });
            setADesactiver(false);
          }}
          onFermer={() => setADesactiver(false)}
        />
      )}
    </span>
  );
}

/**
 * A function rather than a constant, because the actions cell needs the caller's `onModifier`. It
 * also means the titles are translated at each call, not once when the module loads.
 */
export const colonnesEquipe = (
  onModifier: (membre: Utilisateur) => void,
): readonly Colonne<Utilisateur>[] => [
  {
    cle: "membre",
    titre: traduire("Membre"),
    cellule: (membre) => <Identite membre={membre} />,
    // The cell is a component, so the sort key is given apart, as the bare name.
    tri: ({ nom }) => nom,
    largeur: 16,
  },
  {
    cle: "acces",
    titre: traduire("Accès"),
    cellule: ({ role }) => <span className="text-encre-2">{descriptionRole(role)}</span>,
    carte: "absente",
  },
  {
    cle: "statut",
    titre: traduire("Statut"),
    cellule: ({ actif }) => (
      <Pastille ton={actif ? "succes" : "neutre"} point>
        {actif ? traduire("Actif¦membre") : traduire("Désactivé")}
      </Pastille>
    ),
    carte: "valeur",
    largeur: 8,
  },
  {
    cle: "actions",
    titre: traduire("Actions"),
    cellule: (membre) => <Actions membre={membre} onModifier={onModifier} />,
    carte: "actions",
    largeur: 15,
  },
];
