/*
 * Turns changes in the local data into sounds and notices for the signed-in person: groups ready
 * to serve, sends that wait for the till, and the till's answers to a waiter. VeillesService
 * mounts the watchers that fit the role; these render nothing themselves. Most rely on
 * useNouveautes to find new entries, while the waiter's answers are checked against a record kept
 * on the device. Refusals contradicted by another till are followed through two shared memories,
 * refusDonnes and refusIgnores.
 */
import { useEffect, useState } from "react";
import { useLocation, useNavigate } from "react-router";
import { useStore } from "zustand";
import { aDroit, doitValiderParCaisse, valideEnvoisCaisse } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import type { IdPersonne } from "@/core/data/documents/formes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { notifier, type OptionsNotification } from "@/core/device/notifications";
import { ecrireCle, lireCle } from "@/core/device/stockage";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { estEmporter } from "@/domain/orders/emporter";
import { routeTable } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import type { GroupePret } from "@/domain/service/avancement";
import {
  cleIssue,
  type EnvoiEnAttente,
  envoisEnAttenteCaisse,
  envoisMaintenus,
  type IssueEnvoi,
  issuesEnvoisServeur,
  nombreArticlesEnvoi,
  routeTableEnvoi,
  situerEnvoi,
} from "@/domain/service/envoisCaisse";
import { carillon } from "@/ui/theme/sons";
import { rappelerCommandes } from "../order/commandesGardees";
import { refusDonnes, refusIgnores } from "../refusMemorises";
import { useNouveautes } from "../useNouveautes";
import { VeilleDemandesTables } from "./VeilleDemandesTables";

interface Proprietes {
  /** What is ready for the signed-in person. */
  prets: readonly GroupePret[];
  /** The floor plan is in their navigation. */
  salleOuverte: boolean;
}

/** What the table service announces to the signed-in person, whatever screen they are on. */
export function VeillesService({ prets, salleOuverte }: Proprietes) {
  const utilisateur = useUtilisateur();
  // Called before the early return below, so ready groups are announced even to somebody without
  // the floor plan in their navigation.
  useAnnoncerPrets(prets);
  const utilisateurId = utilisateur?._id;
  const naviguer = useNavigate();
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each person who comes
  useEffect(() => {
    if (utilisateurId) rappelerCommandes(utilisateurId, naviguer);
  }, [utilisateurId]);
  // The notices of the watchers below lead to screens of the floor plan, so they are not mounted
  // without it.
  if (!utilisateur || !salleOuverte) return null;
  // The three conditions are independent: a role that meets two of them gets both watchers.
  return (
    <>
      {aDroit(utilisateur.role, "commande.prendre") && <VeilleDemandesTables />}
      {valideEnvoisCaisse(utilisateur.role) && <VeilleEnvoisCaisse />}
      {doitValiderParCaisse(utilisateur.role) && <VeilleRetoursCaisse serveurId={utilisateur._id} />}
    </>
  );
}

/**
 * Limits the notices of one batch, not the sound: of 5 groups that become ready together, the last
 * 3 in the list are shown after a single chime.
 */
const ANNONCES_MAXIMUM = 3;

function useAnnoncerPrets(prets: readonly GroupePret[]): void {
  const naviguer = useNavigate();
  useNouveautes(
    prets,
    ({ cle }) => cle,
    (nouveaux) => {
      carillon();
      for (const { tableId, commandeId, table, articles } of nouveaux.slice(-ANNONCES_MAXIMUM))
        notifier(traduire("Prêt à servir · {table}", { table }), {
          detail: articles,
          action: {
            libelle: traduire("Ouvrir"),
            // The board hands over what has no table, paid or not.
            onClick: () =>
              naviguer(
                estEmporter(tableId) ? "/salle?vue=emporter" : routeTable(tableId, { addition: commandeId }),
              ),
          },
        });
    },
  );
}

/**
 * Both the target of the notice and the exact path and query that mean the panel is open.
 */
const PANNEAU_CAISSE = "/salle?caisse=1";

/** Tells the till what waiters send it. */
function VeilleEnvoisCaisse() {
  const naviguer = useNavigate();
  const { pathname, search } = useLocation();
  const envois = useStore(donneesLocales, envoisEnAttenteCaisse);
  // Lives in this watcher, so contradicted refusals are followed for people who validate sends,
  // whichever screen they are on.
  useRefusDementis();
  const annoncer = (envoi: EnvoiEnAttente) => {
    const { nature, table, parId, principale } = envoi;
    // Read when the notice is made, not subscribed to: the name and the total are those of that
    // moment and do not follow later changes.
    const donnees = donneesLocales.getState();
    const serveur = nomUtilisateur(donnees, parId);
    // A bill request shows the net total of its main order; any other nature shows the waiter and
    // the number of articles.
    const [titre, detail] =
      nature === "addition"
        ? [
            traduire("{serveur} demande l’addition · {table}", { serveur, table }),
            formaterMontant(totauxCommande(donnees, principale).net),
          ]
        : [
            traduire("Commande à valider · {table}", { table }),
            `${serveur} · ${compterArticles(nombreArticlesEnvoi(envoi))}`,
          ];
    const action = { libelle: traduire("Voir"), onClick: () => naviguer(PANNEAU_CAISSE) };
    notifier(titre, { ton: "info", detail, action });
  };
  useNouveautes(
    envois,
    ({ _id }) => _id,
    (nouveaux) => {
      carillon();
      // The panel shows them already, and a notice would cover them.
      if (pathname + search !== PANNEAU_CAISSE) nouveaux.forEach(annoncer);
    },
    true,
  );
  return null;
}

const annonceMaintenue = (): string => traduire("Commande déjà en préparation");

/** Tells who refused an order that another till had validated it: its articles stand. */
function useRefusDementis(): void {
  const ids = useStore(refusDonnes.magasin, (memoire) => memoire.ids);
  const donnees = useListes();
  // Depends on the lists as well as on the remembered ids, because the other till's validation may
  // reach this device after the refusal was stored.
  useEffect(() => {
    for (const envoi of envoisMaintenus(donnees, ids)) {
      // Forgotten before it is announced. The change of ids runs the effect again, and an id left
      // in place could bring the same notice back.
      refusDonnes.retirer(envoi._id);
      const { table } = situerEnvoi(donneesLocales.getState(), envoi);
      notifier(annonceMaintenue(), { ton: "erreur", detail: detailMaintenue(table) });
    }
  }, [donnees, ids]);
}

const detailMaintenue = (table: string): string =>
  traduire("{table} · validée à une autre caisse, elle reste sur l’addition", { table });

/**
 * Limits the record in storage, which would otherwise grow with each answer from the till.
 */
const RETOURS_GARDES = 500;

/** What the waiter was told on this device; nothing was ever read on a first run. */
function lireRetours(cle: string): { vues: Set<string>; premiere: boolean } {
  // A null means that the key was never written, which is the one case that counts as a first run;
  // a stored "[]" is an empty record, not a first run.
  const texte = lireCle(cle);
  try {
    const vues: unknown = JSON.parse(texte ?? "[]");
    // Stored JSON that is not an array is treated as an empty record, since a Set built from
    // something else could throw or hold wrong keys.
    return { vues: new Set(Array.isArray(vues) ? vues : []), premiere: texte === null };
  } catch {
    // Something was stored but cannot be parsed. It is not a first run, so outcomes still in the
    // lists are announced, perhaps again, rather than silently passed over.
    return { vues: new Set(), premiere: false };
  }
}

/** Tells a waiter what the till did with their sends. */
function VeilleRetoursCaisse({ serveurId }: { serveurId: IdPersonne }) {
  const naviguer = useNavigate();
  // Carries the waiter's id, so that people who share a device do not share one record.
  const cle = `mavek_retours_caisse:${serveurId}`;
  // Read once at mount and then changed in place: the effect below adds keys and clears the
  // first-run mark without causing a render.
  const [memoire] = useState(() => lireRetours(cle));
  const pret = useStore(donneesLocales, (donnees) => donnees.pret);
  const donnees = useListes();

  const annoncer = ({ envoi, fin }: IssueEnvoi) => {
    const situe = situerEnvoi(donneesLocales.getState(), envoi);
    const { table } = situe;
    const action = { libelle: traduire("Ouvrir la table"), onClick: () => naviguer(routeTableEnvoi(situe)) };
    const renvoyee = refusIgnores.magasin.getState().ids.includes(envoi._id);
    const validee = fin.statut === "validee";
    // A validation contradicts a refusal if the send is among the ignored refusals or its refusal
    // was already told. With fin._id "a1", a record holding "a1:refusee" makes a later "validee" a
    // kept order. The text built here must match the keys that cleIssue produces.
    const maintenue = validee && (renvoyee || memoire.vues.has(`${fin._id}:refusee`));
    const { titre, ...options } = maintenue
      ? { titre: annonceMaintenue(), ton: "erreur" as const, detail: detailMaintenue(table) }
      : annonceIssue(fin, table);
    // A plain validation needs nothing from the waiter and gets no button; a refusal, a printed
    // bill or a kept order offers to open the table.
    notifier(titre, { ...options, ...((!validee || maintenue) && { action }) });
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the lists is what is waited for
  useEffect(() => {
    // Before the data is ready the lists may be empty. Going on would use up the first run on
    // nothing, and old outcomes would then be announced as new.
    if (!pret) return;
    const issues = issuesEnvoisServeur(donnees, serveurId, memoire.vues, maintenantServeur());
    // A first run goes on even without outcomes, so that the key gets written and the next mount
    // is no longer a first run.
    if (!issues.length && !memoire.premiere) return;
    // Outcomes are recorded and stored before they are announced, so the next change of the lists
    // does not repeat them.
    for (const { fin } of issues) memoire.vues.add(cleIssue(fin));
    // A Set keeps the order of insertion, so the slice drops the oldest keys: with 501, the first
    // goes. The set in memory is not cut.
    ecrireCle(cle, JSON.stringify([...memoire.vues].slice(-RETOURS_GARDES)));
    // On a first run the outcomes found are history; they are recorded without sound or notice.
    if (memoire.premiere) {
      memoire.premiere = false;
      return;
    }
    // One chime for the batch, and none when all of it was validated.
    if (issues.some(({ fin }) => fin.statut !== "validee")) carillon();
    issues.forEach(annoncer);
  }, [pret, donnees]);
  return null;
}

/**
 * Refused and printed have their own wording; every other status falls through to the text of a
 * validation. The defaults cover outcomes without removed articles or reason.
 */
function annonceIssue(
  { statut, retires = [], motif = "" }: IssueEnvoi["fin"],
  table: string,
): OptionsNotification & { titre: string } {
  if (statut === "refusee")
    return {
      titre: traduire("Commande refusée par la caisse"),
      ton: "erreur",
      detail: joindre(table, traduireStocke(motif)),
    };
  if (statut === "imprimee")
    return {
      titre: traduire("Addition prête à la caisse"),
      ton: "info",
      detail: traduire("{table} · à remettre au client", { table }),
    };
  const partie = traduire("{table} · partie en préparation", { table });
  // False when nothing was removed, and that also picks the tone: removing "Soupe" and "Tarte"
  // adds "sans : Soupe, Tarte" and turns the success into an error tone.
  const sans = retires.length > 0 && traduire("sans : {liste}", { liste: retires.join(", ") });
  return {
    titre: traduire("Commande validée par la caisse"),
    ton: sans ? "erreur" : "succes",
    detail: joindre(partie, sans),
  };
}
