import { ajoutsDepuis } from "@/core/data/ajouts";
import { detruireBases, ouvrirBases } from "@/core/data/bases";
import { menerEnDouceur } from "@/core/data/cadence";
import { donneesLocales } from "@/core/data/donneesLocales";
import { charger, chargerEquipe, lireListes } from "@/core/data/magasin";
import { suivreChangements } from "@/core/data/replication/suivreChangements";
import { catalogueIncomplet, telechargerCatalogue } from "@/core/data/replication/telechargerCatalogue";
import { revocationEfface, surPosteRevoque } from "@/core/device/appelServeur";
import { maintenantServeur } from "@/core/device/horloge";
import { lirePoste, oublierPoste } from "@/core/device/poste";
import { deconnecter } from "@/core/device/sessionUtilisateur";
import { suivreHorloge } from "@/core/device/suivreHorloge";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { debutsService } from "@/domain/service/lignesEnCours";
import { alignerVentes } from "@/writers/bookings/dossiers";
import { classerEvinces } from "@/writers/evinces";

interface Revocation {
  motif: string;
  /** Whether the establishment's data left the device with its pairing. */
  donneesEffacees: boolean;
}

export interface EtatDemarrage {
  etape?: string;
  echec?: string;
  revocation?: Revocation;
}

/** What the frame of the screens counts: a year of documents would hold up the first one. */
async function compterDAvance(): Promise<void> {
  const listes = await lireListes();
  const { preparerCompteurs } = await import("@/app/frame/compteursNavigation");
  await menerEnDouceur(
    preparerCompteurs(listes, debutsService(reglagesEtablissement(), maintenantServeur())),
  );
}

/** Opens the databases of the device, fills them when they are empty, and loads the store. */
async function preparerDonnees(signaler: (etat: EtatDemarrage) => unknown): Promise<void> {
  ouvrirBases();
  if (lirePoste()) {
    void navigator.storage?.persist?.().catch(() => {});
    if (await catalogueIncomplet()) {
      signaler({ etape: traduire("Téléchargement du menu et de l'équipe…") });
      await telechargerCatalogue().catch((cause) => {
        throw new Error(
          traduire(
            "Impossible de télécharger les données de l'établissement. Vérifiez la connexion Internet du poste.",
          ),
          { cause },
        );
      });
      signaler({});
    }
  } else await (await import("@/demo/installerDemo")).installerDemo();
  await chargerEquipe();
  // What stops a count here stops it again where it shows, and is told there.
  await compterDAvance().catch(() => {});
  await charger();
}

/** Where another device's document may take the place of one of this device. A game ends with its line. */
const DISPUTEES = ["tickets", "mouvementsCaisse", "reglementsPaies", "seanceEtapes"] as const;

/** At each start, and whenever a document may have taken the place of one of this device. */
function suivreEvinces(): () => void {
  let classement = Promise.resolve();
  const classer = () => {
    classement = classement.then(classerEvinces).catch(() => {});
  };
  classer();
  return donneesLocales.subscribe((donnees, avant) => {
    if (DISPUTEES.some((liste) => !ajoutsDepuis<object>(avant[liste], donnees[liste]))) classer();
  });
}

/** What other devices decided of bookings reaches their orders. */
function suivreDossiers(): () => void {
  let alignement = alignerVentes(donneesLocales.getState()).catch(() => {});
  return donneesLocales.subscribe((donnees, avant) => {
    alignement = alignement.then(() => alignerVentes(donnees, avant)).catch(() => {});
  });
}

/** Returns what stops it all. */
export function demarrerDonnees(signaler: (etat: EtatDemarrage) => void): () => void {
  let abandonne = false;
  let arreterSuivi: (() => void) | undefined;
  const arreterHorloge = lirePoste() ? suivreHorloge() : undefined;
  const arreter = () => {
    abandonne = true;
    arreterHorloge?.();
    arreterSuivi?.();
    arreterSuivi = undefined;
  };

  // Requests under way are refused one after the other: the first refusal counts.
  let revoque = false;
  surPosteRevoque(async (motif, code) => {
    if (revoque) return;
    revoque = true;
    arreter();
    const donneesEffacees = revocationEfface(code) && (await detruireBases());
    oublierPoste();
    deconnecter();
    signaler({ revocation: { motif, donneesEffacees } });
  });

  preparerDonnees((etat) => abandonne || signaler(etat))
    .then(() => {
      if (abandonne) return;
      const arrets = [suivreChangements(), suivreEvinces(), suivreDossiers()];
      arreterSuivi = () => {
        for (const arret of arrets) arret();
      };
    })
    .catch((erreur) => {
      if (!abandonne) signaler({ echec: erreur instanceof Error ? erreur.message : String(erreur) });
    });
  return arreter;
}
