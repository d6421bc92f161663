/*
 * Shows the state of the cashier's till as a band: closed, with a button that opens it, or open,
 * with its main figures and actions. The choice depends on the session given by useCaisse, so
 * opening or closing the till swaps one band for the other. In the open band, the actions only
 * report a direction, entry or exit, to their parent, which holds it as state and shows the cash
 * movement window for it. The figures are derived from the local data at each render.
 */
import {
  ArrowDownToLine,
  ArrowUpFromLine,
  Ellipsis,
  LockKeyhole,
  LockOpen,
  TriangleAlert,
} from "lucide-react";
import { useState } from "react";
import { Link } from "react-router";
import { aDroit } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { Session } from "@/core/data/documents/caisse";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import { indexer } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { espacesInsecables } from "@/core/settings/montants";
import { premierMot } from "@/core/settings/textes";
import { ticketDirectDisponible } from "@/devices/output/reglagesMateriel";
import { useCaisse } from "@/dialogs/till/AvecCaisse";
import { FenetreOuvertureCaisse } from "@/dialogs/till/FenetreOuvertureCaisse";
import { bilanSession } from "@/domain/till/bilanSession";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { PointPulse } from "@/ui/blocks/CadreCarte";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { MenuDeroulant } from "@/ui/blocks/MenuDeroulant";
import { focaliserRecherche } from "../counter/focaliserRecherche";
import { annoncerMouvement } from "./bonCaisse";
import { FenetreMouvementEspeces } from "./FenetreMouvementEspeces";

/**
 * Shared by both bands, so that the frame keeps its shape when the till opens; each adds its own
 * colours.
 */
const CADRE = "flex flex-wrap items-center gap-x-3 gap-y-2 rounded-xl border px-4 py-2.5 serre:py-1";

/** The cashier's till in one line, above the sale. */
export function BandeauCaisse() {
  const utilisateur = useUtilisateur();
  const session = useCaisse();
  // A role without the right to hold a till sees no band at all, not even the closed one.
  if (!utilisateur || !aDroit(utilisateur.role, "caisse.session")) return null;
  return session ? <CaisseOuverte session={session} utilisateur={utilisateur} /> : <CaisseFermee />;
}

function CaisseFermee() {
  const [ouverture, setOuverture] = useState(false);
  const fermer = () => setOuverture(false);
  return (
    <div className={`${CADRE} border-alerte/30 bg-alerte/7`}>
      <TriangleAlert className="size-4.5 text-alerte" />
      <p className="min-w-48 flex-1 text-petit">
        <strong className="font-semibold text-alerte">{traduire("Caisse fermée")}</strong> ·{" "}
        {traduire("comptez le fond de tiroir pour commencer la journée")}
      </p>
      <Bouton variante="principal" icone={LockOpen} onClick={() => setOuverture(true)}>
        {traduire("Ouvrir la caisse")}
      </Bouton>
      {ouverture && (
        <FenetreOuvertureCaisse
          onFermer={fermer}
          onOuverte={() => {
            // The window goes first, then the focus moves to the search field, ready for the first
            // sale.
            fermer();
            focaliserRecherche();
          }}
        />
      )}
    </div>
  );
}

function CaisseOuverte({ session, utilisateur }: { session: Session; utilisateur: Utilisateur }) {
  const donnees = useListes();
  const imprimer = ticketDirectDisponible();
  // Doubles as the open state of the movement window: undefined means closed, a value says which
  // way the cash goes.
  const [sens, setSens] = useState<"entree" | "sortie">();
  const bilan = bilanSession(donnees, session);
  // A session without any payment has no entry in the index, hence the empty list.
  const paiements = indexer(donnees.paiements, "sessionId").get(session._id) ?? [];
  // Counts distinct orders rather than payments: an order settled half in cash and half by card is
  // two payments but one sale.
  const ventes = new Set(paiements.map(({ commandeId }) => commandeId)).size;
  // Each part goes through espacesInsecables separately before being joined, so that a narrow band
  // breaks the line between the figures and not inside one.
  const resume = [
    traduire("Fond {fond}", { fond: formaterMontant(session.fondInitial) }),
    traduirePluriel(ventes, "{n} vente", "{n} ventes"),
    traduire("{montant} encaissés", { montant: formaterMontant(bilan.encaisse) }),
  ];
  return (
    <div className={`${CADRE} border-trait bg-surface @max-2xl:flex-nowrap @max-2xl:py-1 @max-2xl:pr-1.5`}>
      <PointPulse />
      <div className="min-w-0 flex-1 text-petit leading-4.5">
        <p>
          <strong className="font-semibold whitespace-nowrap">{traduire("Caisse ouverte")}</strong>
          <span className="text-encre-2">
            {" · "}
            {espacesInsecables(
              traduire("{nom} depuis {heure}", {
                nom: premierMot(utilisateur.nom),
                heure: formaterHeure(session.creeLe),
              }),
            )}
          </span>
        </p>
        <p className="chiffres text-xs text-encre-3">{resume.map(espacesInsecables).join(" · ")}</p>
      </div>
      <ActionsCaisse role={utilisateur.role} onMouvement={setSens} />
      {sens && (
        <FenetreMouvementEspeces
          sens={sens}
          bilan={bilan}
          onFermer={() => setSens(undefined)}
          onEnregistre={(mouvement) => {
            // Clears the direction, which unmounts the window, before the movement is announced
            // with the printing ability read at render.
            setSens(undefined);
            annoncerMouvement(mouvement, imprimer);
          }}
        />
      )}
    </div>
  );
}

/**
 * The actions know nothing of the window: they pass a direction up and CaisseOuverte does the
 * rest.
 */
interface ProprietesActions {
  role: string;
  onMouvement: (sens: "entree" | "sortie") => void;
}

/** Side by side where there is room for their words; under one button on small screens, where articles need it. */
function ActionsCaisse({ role, onMouvement }: ProprietesActions) {
  const [menu, setMenu] = useState(false);
  // The constant assertion keeps each direction as a literal, from which the right is built:
  // "entree" asks for caisse.entree, "sortie" for caisse.sortie. A role with neither right is left
  // with the link that closes the till.
  const mouvements = (
    [
      { sens: "entree", libelle: traduire("Entrée d'espèces"), icone: ArrowDownToLine },
      { sens: "sortie", libelle: traduire("Sortie d'espèces"), icone: ArrowUpFromLine },
    ] as const
  ).filter(({ sens }) => aDroit(role, `caisse.${sens}`));
  const fermerCaisse = traduire("Fermer la caisse");
  const ligne =
    "flex h-11 w-full items-center gap-2.5 rounded-lg px-2.5 text-left text-sm text-encre-2 hover:bg-surface-2 hover:text-encre";
  // Both layouts are rendered and the style sheet hides one of them, at the same container width
  // in opposite directions. A new action has to be added to both, or to the list that they share.
  return (
    <>
      <div className="flex gap-2 @max-2xl:hidden">
        {mouvements.map(({ sens, libelle, icone }) => (
          <Bouton key={sens} taille="sm" icone={icone} onClick={() => onMouvement(sens)}>
            {libelle}
          </Bouton>
        ))}
        <LienBouton to="/caisse" taille="sm" variante="fantome" icone={LockKeyhole}>
          {fermerCaisse}
        </LienBouton>
      </div>
      <MenuDeroulant
        ouvert={menu}
        onFermer={() => setMenu(false)}
        libelle={traduire("Ma caisse")}
        largeur="14rem"
        className="@2xl:hidden"
        bouton={
          <BoutonIcone
            icone={Ellipsis}
            libelle={traduire("Ma caisse")}
            aria-expanded={menu}
            onClick={() => setMenu(!menu)}
          />
        }
      >
        {mouvements.map(({ sens, libelle, icone: Symbole }) => (
          <button
            key={sens}
            type="button"
            role="menuitem"
            className={ligne}
            onClick={() => {
              // Closes the menu first, so that it does not stay open behind the movement window.
              setMenu(false);
              onMouvement(sens);
            }}
          >
            <Symbole className="size-4.5" />
            {libelle}
          </button>
        ))}
        <Link to="/caisse" role="menuitem" className={ligne}>
          <LockKeyhole className="size-4.5" />
          {fermerCaisse}
        </Link>
      </MenuDeroulant>
    </>
  );
}
