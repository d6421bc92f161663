import { effacerEtablissement, ouvrirBases } from "@/core/data/bases";
import { menerEnDouceur } from "@/core/data/cadence";
import { charger, chargerEquipe, lireListes } from "@/core/data/magasin";
import {
  erreurServeurOccupe,
  revocationEfface,
  serveurOccupe,
  surPosteRevoque,
} from "@/core/device/appelServeur";
import { maintenantServeur } from "@/core/device/horloge";
import { lirePoste, oublierPoste } from "@/core/device/poste";
import { deconnecter } from "@/core/device/sessionUtilisateur";
import { suivreHorloge } from "@/core/device/suivreHorloge";
import { traduire } from "@/core/i18n/traduire";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { debutsService } from "@/domain/service/lignesEnCours";
import { premiereFoisEnCours, tirerAbsence, tirerOperationsOuvertes } from "@/replication/avantEcrans";
import { suivreChangements } from "@/replication/suivreChangements";
import { catalogueIncomplet, telechargerCatalogue } from "@/replication/telechargerCatalogue";

interface Revocation {
  motif: string;
  /** Whether the establishment's data left the device with its pairing. */
  donneesEffacees: boolean;
}

export interface EtatDemarrage {
  etape?: string;
  /** Share of it that is done, when that is known. */
  part?: number;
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
    const tirer = () =>
      tirerOperationsOuvertes((part) =>
        signaler({ etape: traduire("Téléchargement des opérations en cours…"), part }),
      );
    if (await catalogueIncomplet()) {
      signaler({ etape: traduire("Téléchargement du menu et de l'équipe…") });
      await telechargerCatalogue().then(tirer).catch(refuserTelechargement);
    } else if (premiereFoisEnCours()) await tirer().catch(refuserTelechargement);
    signaler({});
    // Profiles show before the operations of a year are even opened.
    await chargerEquipe();
    await tirer().catch(refuserTelechargement);
    await tirerAbsence((part) => signaler({ etape: traduire("Mise à jour des opérations…"), part }));
    signaler({});
  } else {
    await (await import("@/demo/installerDemo")).installerDemo();
    await chargerEquipe();
  }
  // What stops a count here stops it again where it shows, and is told there.
  await compterDAvance().catch(() => {});
  await charger();
}

function refuserTelechargement(cause: unknown): never {
  const { status } = cause as { status?: number };
  if (status && serveurOccupe(status)) throw erreurServeurOccupe(status);
  throw new Error(
    traduire(
      "Impossible de télécharger les données de l'établissement. Vérifiez la connexion Internet du poste.",
    ),
    { cause },
  );
}

/** It brings most rules and writers along, which the first screen does without. */
const chargerSuivi = () =>
  import("./suivreActes").catch((cause) => {
    throw new Error(traduire("L’application n’a pas pu se charger. Vérifiez la connexion, puis réessayez."), {
      cause,
    });
  });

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
    const donneesEffacees = revocationEfface(code) && (await effacerEtablissement());
    oublierPoste();
    deconnecter();
    signaler({ revocation: { motif, donneesEffacees } });
  });

  preparerDonnees((etat) => abandonne || signaler(etat))
    .then(chargerSuivi)
    .then(({ suivreActes }) => {
      if (abandonne) return;
      const arrets = [suivreChangements(), suivreActes()];
      arreterSuivi = () => {
        for (const arret of arrets) arret();
      };
    })
    .catch((erreur) => {
      if (!abandonne) signaler({ echec: erreur instanceof Error ? erreur.message : String(erreur) });
    });
  return arreter;
}
