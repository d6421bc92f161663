import { createStore, type StoreApi } from "zustand/vanilla";
import { DejaEnregistre, demandesSous, reprendreCle, tirerCle } from "@/core/data/clesSaisies";
import { identiques } from "@/core/data/identiques";
import { texteEchec } from "@/core/device/notifications";
import type { SaisieGardee } from "@/ui/blocks/saisiesGardees";

/** What is wrong, under the name of the field that tells it. */
export type Erreurs<Valeurs> = { [Nom in keyof Valeurs]?: string | false | undefined };

export interface Regles<Valeurs> {
  /** A figure or a name alone: typing it again costs less than the question before it is lost. */
  bref?: boolean;
  /** Forbids the write. `cle`: what an unfinished write has already made is no reason to refuse the next try. */
  verifier?: (valeurs: Valeurs, cle: string) => Erreurs<Valeurs>;
  /** Shown at the first press; the second one writes all the same. */
  avertir?: (valeurs: Valeurs, cle: string) => Erreurs<Valeurs>;
  /**
   * Everything that it writes takes its ids from `cle`, which stays the same until a write succeeds: a second press
   * after a failure completes the first. `avant`: what the fields held at the opening, or since the last write. What it
   * throws shows beside the button.
   */
  enregistrer?: (valeurs: Valeurs, cle: string, avant: Valeurs) => unknown;
}

export interface EtatFormulaire<Valeurs> {
  valeurs: Valeurs;
  /** Empty until the first press, then kept up to date with every key. */
  erreurs: Erreurs<Valeurs>;
  avertissements: Erreurs<Valeurs>;
  /** The warnings are those that the last press showed: the next one writes. */
  averti: boolean;
  occupe: boolean;
  echec: string;
  /** What the fields on the screen are called, for the summary of what is wrong. */
  libelles: Readonly<Record<PropertyKey, string | undefined>>;
}

/** A group of fields asks for a form of its own few values, and takes any form that holds them among others. */
export interface Formulaire<Valeurs> {
  /** Of the `form` element, for buttons that stand outside of it. */
  id: string;
  etat: Pick<StoreApi<EtatFormulaire<Valeurs>>, "getState" | "getInitialState" | "subscribe">;
  changer: (changement: Partial<Valeurs>) => void;
  valider: () => Promise<void>;
  /** Does the one write in place of `enregistrer`, when a window asks for more before it. What it throws is the caller's to show. */
  ecrire: (ecriture: () => unknown) => Promise<void>;
  /** What the write takes its ids from, the same until it succeeds. */
  cle: () => string;
  /** Shows what is wrong, for a form whose write something else decides on; whether nothing is. */
  controler: () => boolean;
  /** What its rules read has changed: a refusal goes once what it asks for is done. */
  recontroler: () => void;
  estBref: () => boolean;
  /** Holds something that closing would lose. */
  estModifie: () => boolean;
  /** What it holds that isn't saved, to be kept on the device; undefined when nothing is lost with it. */
  saisie: () => SaisieGardee | undefined;
  /** Goes on with what an earlier one held. */
  retablir: (saisie: SaisieGardee) => void;
  /** Back to what it held at the opening, or since the last write. */
  abandonner: () => void;
  /** Starts again with other values, such as the next of a series. */
  reprendre(valeurs: Valeurs): void;
  /** What is stored has changed meanwhile: the fields that nobody touched follow it. */
  suivre(stockees: Valeurs): void;
  /** Of a field on the screen; nothing once it is gone. */
  nommer: (nom: PropertyKey, libelle: string | undefined) => void;
}

/** Never put down where others might read it. */
const SECRETS = ["pin"];
const tientSecret = (demande: object): boolean => SECRETS.some((nom) => nom in demande);

/** Only texts are kept: a file is chosen again. */
const tientFichier = (valeur: unknown): boolean =>
  valeur instanceof Blob ||
  (typeof valeur === "object" && valeur !== null && Object.values(valeur).some(tientFichier));

const presentes = <Valeurs>(erreurs: Erreurs<Valeurs> = {}) =>
  Object.fromEntries(Object.entries(erreurs).filter(([, texte]) => texte)) as Erreurs<Valeurs>;

export const aucune = (erreurs: object): boolean => Object.keys(erreurs).length === 0;

/** State of a form; `regles` is read at each use, since what it closes over changes with the screen. */
export function creerFormulaire<Valeurs extends object>(
  depart: Valeurs,
  regles: () => Regles<Valeurs>,
): Formulaire<Valeurs> {
  let initiales = depart;
  let cle = tirerCle();
  let essaye = false;
  const neuf = { erreurs: {}, avertissements: {}, averti: false, occupe: false, echec: "" };
  const etat = createStore<EtatFormulaire<Valeurs>>(() => ({ valeurs: depart, ...neuf, libelles: {} }));
  const refus = (valeurs: Valeurs) => presentes(regles().verifier?.(valeurs, cle));
  const reserves = (valeurs: Valeurs) => presentes(regles().avertir?.(valeurs, cle));

  const reprendre = (valeurs: Valeurs) => {
    initiales = valeurs;
    cle = tirerCle();
    essaye = false;
    etat.setState({ valeurs, ...neuf });
  };

  const intacte = (nom: keyof Valeurs) => identiques(etat.getState().valeurs[nom], initiales[nom]);

  let suivies = depart;
  const suivre = (stockees: Valeurs) => {
    const avant = suivies;
    // Where the stored value is what it was, a save may still be on its way back from the server.
    const changees = Object.entries(stockees).filter(
      ([nom, valeur]) => !identiques(valeur, avant[nom as keyof Valeurs]),
    );
    if (!changees.length) return;
    const intactes = changees.filter(([nom]) => intacte(nom as keyof Valeurs));
    suivies = stockees;
    initiales = { ...initiales, ...Object.fromEntries(changees) };
    etat.setState(({ valeurs }) => ({ valeurs: { ...valeurs, ...Object.fromEntries(intactes) } }));
  };

  const changer = (changement: Partial<Valeurs>) => {
    const avant = etat.getState();
    const valeurs = { ...avant.valeurs, ...changement };
    const avertissements = aucune(avant.avertissements) ? avant.avertissements : reserves(valeurs);
    etat.setState({
      valeurs,
      erreurs: essaye ? refus(valeurs) : avant.erreurs,
      avertissements,
      averti: avant.averti && identiques(avertissements, avant.avertissements),
      echec: "",
    });
  };

  const controler = () => {
    essaye = true;
    const erreurs = refus(etat.getState().valeurs);
    etat.setState({ erreurs });
    return aucune(erreurs);
  };

  const recontroler = () => {
    const { valeurs, erreurs, occupe } = etat.getState();
    // What is being written may look like a reason to refuse it.
    if (!essaye || occupe || aucune(erreurs)) return;
    const restantes = refus(valeurs);
    if (!identiques(restantes, erreurs)) etat.setState({ erreurs: restantes });
  };

  const ecrire = async (ecriture: () => unknown) => {
    const { valeurs } = etat.getState();
    const avant = suivies;
    etat.setState({ occupe: true, echec: "" });
    try {
      await ecriture();
    } catch (echec) {
      if (echec instanceof DejaEnregistre) cle = tirerCle();
      etat.setState({ occupe: false });
      throw echec;
    }
    initiales = valeurs;
    cle = tirerCle();
    essaye = false;
    etat.setState({ occupe: false, avertissements: {}, averti: false });
    // What is stored may have come back before the end of the write, and be other than what was typed.
    const stockees = suivies;
    suivies = avant;
    suivre(stockees);
  };

  const valider = async () => {
    const { valeurs, occupe, averti } = etat.getState();
    if (occupe) return;
    const juste = controler();
    const avertissements = juste ? reserves(valeurs) : {};
    const arrete = !juste || !(aucune(avertissements) || averti);
    etat.setState({ avertissements, averti: !aucune(avertissements), echec: "" });
    if (arrete) return;
    try {
      await ecrire(() => regles().enregistrer?.(valeurs, cle, initiales));
    } catch (echec) {
      etat.setState({ echec: texteEchec(echec) });
    }
  };

  const changes = () => {
    const { valeurs } = etat.getState();
    return Object.entries(valeurs).filter(([nom]) => !intacte(nom as keyof Valeurs));
  };

  return {
    id: `formulaire-${cle}`,
    etat,
    changer,
    valider,
    ecrire,
    cle: () => cle,
    controler,
    recontroler,
    reprendre,
    suivre,
    abandonner: () => reprendre(initiales),
    estBref: () => regles().bref ?? false,
    estModifie: () => !regles().bref && changes().length > 0,
    saisie: () => {
      if (regles().bref) return undefined;
      const gardes = changes().filter(([nom, valeur]) => !SECRETS.includes(nom) && !tientFichier(valeur));
      const demandes = Object.entries(demandesSous(cle)).filter(([, demande]) => !tientSecret(demande));
      return gardes.length
        ? { cle, valeurs: Object.fromEntries(gardes), demandes: Object.fromEntries(demandes) }
        : undefined;
    },
    retablir: (saisie) => {
      cle = reprendreCle(saisie.cle, saisie.demandes);
      changer(saisie.valeurs);
    },
    nommer: (nom, libelle) =>
      etat.setState(({ libelles }) => ({ libelles: { ...libelles, [nom]: libelle } })),
  };
}
