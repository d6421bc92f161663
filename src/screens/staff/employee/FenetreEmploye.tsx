/*
 * Shows the full record of one employee in a side panel, with buttons to edit it, record a
 * departure or print a work certificate. The staff data comes from `usePersonnel`; the record
 * found in it is passed with that data to the sections, so they all describe the same state.
 * Nothing is changed here: editing and departures open other windows through `ouvrir`, and only
 * printing is started directly.
 */
import { FileText, Pencil, UserMinus } from "lucide-react";
import { libelleFonction } from "@/core/access/libellesRoles";
import type { Jour } from "@/core/data/documents/formes";
import { sessionUtilisateur } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { dateLongue } from "@/core/settings/fuseaux";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlAttestationTravail } from "@/devices/pages/attestationTravail";
import { styleRh } from "@/devices/pages/documentRh";
import { type EmployeCourant, fichesEmployes } from "@/domain/staff/donneesPersonnel";
import { employeActif } from "@/domain/staff/employes";
import { TYPES_CONTRAT } from "@/domain/staff/libellesPersonnel";
import { Bouton } from "@/ui/blocks/Bouton";
import { LiensContact } from "@/ui/blocks/Coordonnees";
import { Fenetre } from "@/ui/blocks/Fenetre";
import type { SuiteFenetre } from "../fenetres";
import { usePersonnel } from "../usePersonnel";
import { PhotoEmploye } from "./PhotoEmploye";
import {
  AvisCompte,
  Badges,
  CongesEtPresences,
  ContratEtSalaire,
  CoordonneesEmploye,
  PiecesIdentite,
  TravailCaisse,
} from "./SectionsEmploye";

/**
 * Prints the work document for the given day, signed with the name and role of whoever is logged
 * in when the button is pressed.
 */
function imprimerAttestation(employe: EmployeCourant, jour: Jour): void {
  const { utilisateur } = sessionUtilisateur.getState();
  const reglages = reglagesEtablissement();
  // Without a user in the session, both the name and the role are printed from empty strings
  // rather than stopping the print.
  const signataire = {
    nom: utilisateur?.nom ?? "",
    qualite: utilisateur ? libelleFonction(utilisateur) : "",
  };
  // The presence of `sortie` alone picks the title, whatever its date: a departure announced for
  // next week already gives a certificate. The footer button words its label by the same test, and
  // the two should stay in step.
  imprimerPageHtml(
    employe.sortie
      ? traduire("Certificat de travail · {nom}", { nom: employe.nom })
      : traduire("Attestation de travail · {nom}", { nom: employe.nom }),
    styleRh(reglages),
    htmlAttestationTravail(employe, signataire, reglages, jour),
  );
}

/** Everything that the establishment knows about one person. */
export function FenetreEmploye({ employeId, onFermer, ouvrir }: SuiteFenetre & { employeId: string }) {
  const personnel = usePersonnel();
  const { donnees, aujourdhui } = personnel;
  const employe = fichesEmployes(donnees).get(employeId);
  // An id with no record draws nothing. The return has to stay below `usePersonnel`, since React
  // needs the same hooks to run at each render.
  if (!employe) return null;
  const { nom, poste, contrat, sortie, telephone, email } = employe;
  // Shared by the footer and the identity documents section, whose add button therefore leads to
  // the full form.
  const modifier = () => ouvrir({ genre: "ficheEmploye", employeId });
  // Spread into the sections below, so a value that several of them need can be added here once.
  const sections = { employe, personnel };
  // The departure button shows for someone active today, and also for anyone with a recorded
  // departure; without that second case, a past departure could no longer be corrected from here.
  // The contact row hides itself when `LiensContact` renders nothing, which avoids a blank gap in
  // the column.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={nom}
      description={joindre(
        poste,
        TYPES_CONTRAT[contrat.type],
        sortie && traduire("parti le {date}", { date: dateLongue(sortie.date) }),
      )}
      vignette={<PhotoEmploye employeId={employeId} nom={nom} taille="lg" />}
      onFermer={onFermer}
      pied={
        <>
          {(sortie || employeActif(employe, aujourdhui)) && (
            <Bouton
              variante="fantome"
              icone={UserMinus}
              onClick={() => ouvrir({ genre: "depart", employeId })}
            >
              {sortie ? traduire("Modifier le départ") : traduire("Enregistrer un départ")}
            </Bouton>
          )}
          <Bouton icone={FileText} onClick={() => imprimerAttestation(employe, aujourdhui)}>
            {sortie ? traduire("Certificat de travail") : traduire("Attestation de travail")}
          </Bouton>
          <Bouton variante="principal" icone={Pencil} onClick={modifier}>
            {traduire("Modifier")}
          </Bouton>
        </>
      }
    >
      <div className="flex flex-col gap-4">
        <Badges {...sections} />
        <AvisCompte {...sections} />
        <div className="flex flex-wrap gap-2 empty:hidden">
          <LiensContact telephone={telephone} email={email} />
        </div>
        <ContratEtSalaire {...sections} />
        <CongesEtPresences {...sections} />
        <TravailCaisse {...sections} />
        <CoordonneesEmploye {...sections} />
        <PiecesIdentite {...sections} onAjouter={modifier} />
      </div>
    </Fenetre>
  );
}
