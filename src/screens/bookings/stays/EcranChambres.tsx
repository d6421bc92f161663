/*
 * Draws the main screen of the rooms: counts for the day in the subtitle, two ways to start a
 * stay, the tabs, and a warning when a room is taken twice. Everything shown is derived at render
 * from the stays, the rooms and the cleaning records; the only state kept here is which window is
 * open. The function that opens a window is also handed to the tabs, so they share that one
 * window.
 */
import { BedDouble, CalendarPlus, LogIn } from "lucide-react";
import { useState } from "react";
import { Link } from "react-router";
import { aDroit } from "@/core/access/droits";
import { utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { joindre } from "@/core/settings/textes";
import {
  arriveesAttendues,
  chambresActives,
  departsDus,
  etatsChambres,
} from "@/domain/bookings/chambresDuJour";
import { chambresEnDouble, listeSejours } from "@/domain/bookings/sejours";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { EcranOnglets } from "@/ui/blocks/EcranOnglets";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { FENETRES, type FenetreSejours, FICHES } from "./fenetres";
import { ongletsChambres } from "./onglets";
import { useSejours } from "./useSejours";

/** The rooms of a hotel: who is in them, who comes and who goes. */
export function EcranChambres() {
  const { donnees, tous, aujourdhui, maintenant, fuseau, nomChambre } = useSejours();
  const [fenetre, ouvrir] = useState<FenetreSejours>();
  const chambres = chambresActives(donnees.ressources);
  // Stands after the hooks, which React needs called in the same order at each render, and before
  // the counts, which would say nothing without rooms.
  if (!chambres.length) return <SansChambre />;

  const etats = etatsChambres(chambres, tous, donnees.menages, { aujourdhui, fuseau });
  // The accepted states are taken from the type of the list itself, so a misspelt state does not
  // compile.
  const nombre = (voulu: (typeof etats)[number]["etat"]) => etats.filter(({ etat }) => etat === voulu).length;
  // Counted on the stays and not on the state of the rooms, as an expected guest is not in a room
  // yet. A count of zero is left out of the subtitle, except for the occupied rooms, which always
  // show, as in "0 occupées sur 12".
  const arrivees = arriveesAttendues(tous, aujourdhui, fuseau).length;
  const departs = departsDus(tous, aujourdhui, fuseau).length;
  const aFaire = nombre("aFaire");
  // Stays that clash over a room, judged at the present moment. Each gets its own button below, as
  // either side of the clash may be the one to move.
  const doubles = chambresEnDouble(tous, maintenant);
  return (
    <EcranOnglets
      titre={traduire("Chambres")}
      sousTitre={joindre(
        traduire("{n} occupées sur {total}", { n: nombre("occupee"), total: chambres.length }),
        arrivees > 0 && traduirePluriel(arrivees, "{n} arrivée attendue", "{n} arrivées attendues"),
        departs > 0 && traduirePluriel(departs, "{n} départ", "{n} départs"),
        aFaire > 0 && traduirePluriel(aFaire, "{n} chambre à faire", "{n} chambres à faire"),
      )}
      gestes={[
        {
          libelle: traduire("Nouvelle réservation"),
          icone: CalendarPlus,
          agir: () => ouvrir({ genre: "saisie" }),
        },
        {
          libelle: traduire("Arrivée sans réservation"),
          icone: LogIn,
          // The same window as a reservation, told by this flag that the guest is already there.
          agir: () => ouvrir({ genre: "saisie", immediat: true }),
        },
      ]}
      libelle={traduire("Rubriques des chambres")}
      onglets={ongletsChambres}
      avec={{ ouvrir }}
    >
      {doubles.length > 0 && (
        <Encart ton="danger">
          {traduire("Une chambre est prise deux fois : {liste}.", { liste: listeSejours(doubles) })}{" "}
          {traduire("Choisissez une autre chambre ou d’autres dates.")}
          <div className="mt-2 flex flex-wrap gap-2">
            {doubles.map(({ _id: sejourId, chambreId, client }) => (
              <Bouton key={sejourId} taille="sm" onClick={() => ouvrir({ genre: "sejour", sejourId })}>
                {joindre(nomChambre(chambreId), client.nom)}
              </Bouton>
            ))}
          </div>
        </Encart>
      )}
      <FenetreOuverte table={FENETRES} fiches={FICHES} fenetre={fenetre} ouvrir={ouvrir} />
    </EcranOnglets>
  );
}

/**
 * Shown in place of the whole screen while no room is in use. The link to the settings appears
 * only for a role with the admin right; others read the explanation without a button.
 */
const SansChambre = () => (
  <CadreEcran titre={traduire("Chambres")}>
    <CadreCarte>
      <EtatVide
        icone={BedDouble}
        titre={traduire("Ajoutez vos chambres")}
        description={traduire(
          "Dans Gestion › Chambres : chaque chambre avec son prix de la nuit (et du passage, de la semaine, du mois si vous les pratiquez).",
        )}
        action={
          aDroit(utilisateurCourant().role, "admin") && (
            <Link to="/admin?onglet=chambres" className="bouton bouton-principal h-11 px-4 text-sm">
              {traduire("Ajouter des chambres")}
            </Link>
          )
        }
      />
    </CadreCarte>
  </CadreEcran>
);
