import { nomUtilisateur } from "@/core/access/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { traduire } from "@/core/i18n/traduire";
import { formaterDateHeure, jourLocal } from "@/core/settings/dates";
import { formaterEntier } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { joindre } from "@/core/settings/textes";
import { imprimerTicket } from "@/devices/output/imprimerTicket";
import { formatEtiquettesChoisi } from "@/devices/pages/etiquettes";
import { etiquettesDepot, imprimerEtiquettesDepot } from "@/devices/pages/etiquettesDepot";
import { ticketDepot } from "@/devices/tickets/ticketsClient";
import { comptesTravail } from "@/domain/workshop/comptesTravail";
import { NIVEAUX_CARBURANT } from "@/domain/workshop/tablesAtelier";
import { type EtatTravail, nomAvecQualite } from "@/domain/workshop/travaux";

const jour = (instant: string) => dateLongue(jourLocal(instant));

/** What the client shows to get the object back. */
export function imprimerFicheDepot(travail: EtatTravail): void {
  const donnees = donneesLocales.getState();
  const { numero, creeLe, client, lignes, vehicule, mesures, promisLe, garantieJours, rappel, parId } =
    travail;
  const carburant = NIVEAUX_CARBURANT[vehicule?.carburant as keyof typeof NIVEAUX_CARBURANT];
  void imprimerTicket(
    traduire("Dépôt {numero}", { numero }),
    ticketDepot({
      numero,
      date: formaterDateHeure(creeLe),
      client: client.nom,
      telephone: client.telephone,
      objet: travail.objet,
      reference: travail.reference,
      vehicule: joindre(
        vehicule?.annee,
        !!vehicule?.km && traduire("{n} km", { n: formaterEntier(vehicule.km) }),
        carburant,
        vehicule?.chassis,
      ),
      mesures:
        mesures &&
        Object.entries(mesures)
          .map(([nom, valeur]) => `${nom} ${valeur}`.trim())
          .join(", "),
      probleme: travail.probleme,
      etat: travail.etat,
      accessoires: travail.accessoires,
      promisLe: promisLe && dateLongue(promisLe),
      lignes: lignes.map((ligne) => ({ ...ligne, nom: nomAvecQualite(ligne) })),
      verse: comptesTravail(donnees, travail).paye,
      garantie: garantieJours
        ? traduire("Garantie de la réparation : {n} jours après le retrait.", { n: garantieJours })
        : undefined,
      rappel:
        rappel &&
        joindre(
          rappel.motif,
          rappel.le && jour(rappel.le),
          !!rappel.km && traduire("{n} km", { n: formaterEntier(rappel.km) }),
        ),
      caissier: nomUtilisateur(donnees, parId),
    }),
  );
}

export function imprimerEtiquettes({ promisLe, client, ...travail }: EtatTravail): void {
  const promis = promisLe && dateLongue(promisLe);
  imprimerEtiquettesDepot(
    etiquettesDepot({ ...travail, client: client.nom, promis }),
    formatEtiquettesChoisi(),
  );
}
