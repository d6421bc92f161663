/*
 * Lets a shop write one message for a segment of its clients, save it as a campaign and go on to
 * send it. The hook works out the targets of the segments and who was written to recently; the
 * window takes the chosen segment, drops those clients and caps the rest. That one list feeds the
 * preview, the table, the export and the saved client ids. Saving writes the campaign, reloads the
 * local data, then sets the campaign id, and that id alone decides whether the form or the sending
 * window shows. Opening a previous campaign sets the same id and so takes the same path.
 */
import { Download, MessageCircle, Send } from "lucide-react";
import { useMemo, useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur } from "@/core/device/horloge";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { debutGarde, formaterDate } from "@/core/settings/dates";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, normaliserTelephone } from "@/core/settings/telephones";
import { exporterCsv } from "@/devices/output/fichiers";
import { activiteClients } from "@/domain/customers/activiteClients";
import {
  type CibleCampagne,
  ciblesCampagne,
  clientsPrepayes,
  clientsRelances,
  LIBELLES_SEGMENTS_CAMPAGNE,
  MAX_CLIENTS_CAMPAGNE,
  messageCampagne,
  remplirMessage,
  SEGMENTS_CAMPAGNE,
  type SegmentCampagne,
} from "@/domain/customers/campagnes";
import { comptesClients } from "@/domain/customers/comptesClients";
import { groupesClients } from "@/domain/customers/situationsClients";
import { comptesFidelite } from "@/domain/offers/fidelite";
import { secteurDeBar } from "@/domain/stock/articleSaisi";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { BoutonFormulaire, CadreFormulaire, ResumeRefus } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import type { Colonne } from "@/ui/table/colonnes";
import { Tableau } from "@/ui/table/Tableau";
import { creerCampagne } from "@/writers/customers/clients";
import type { SuiteFenetre } from "../fenetres";
import { CampagnesPrecedentes } from "./CampagnesPrecedentes";
import { FenetreEnvoiCampagne } from "./FenetreEnvoiCampagne";

/**
 * A missing telephone counts as an empty string. The targets and the clients already written to
 * both get their numbers through this function, so the two sides are normalised alike and can be
 * compared.
 */
const numero = (telephone = "") => normaliserTelephone(telephone);

/** Whom each segment would write to, and who was written to this week. */
function useCibles() {
  const donnees = useListes();
  const { reglements, envoisCampagnes } = donnees;
  const { fuseau } = useReglagesCourants();
  // The clock is read once, on mount, and then kept. A new instant on each render would change the
  // dependencies of both memos every time, and the segments, the weekly exclusion and the date in
  // the campaign's name could stop agreeing while the window is open.
  const [maintenant] = useState(maintenantServeur);
  const comptes = comptesClients(donnees);
  const { tous } = groupesClients(
    comptes,
    activiteClients(donnees, debutGarde(maintenant)),
    comptesFidelite(donnees),
  );
  // The two functions handed over, the money formatter and the number normaliser, live at module
  // level and keep their identity, so they are not dependencies. The prepaid clients are worked
  // out inside the memo, which is why the payments they come from are listed.
  const cibles = useMemo(
    () =>
      ciblesCampagne(tous, {
        maintenant,
        fuseau,
        montant: formaterMontant,
        prepayes: clientsPrepayes(reglements),
        numero,
      }),
    [tous, maintenant, fuseau, reglements],
  );
  // The callback turns a client id into a normalised number through the accounts. An id with no
  // account yields the number of an empty string instead of throwing.
  const relances = useMemo(
    () => clientsRelances(envoisCampagnes, maintenant, (id) => numero(comptes.get(id)?.client.telephone)),
    [envoisCampagnes, maintenant, comptes],
  );
  // The instant goes out with the results so that the campaign's name is dated from the same
  // moment as its targets.
  return { cibles, relances, maintenant };
}

/**
 * No column needs anything from the window, so one array made at load serves every render.
 */
const COLONNES: readonly Colonne<CibleCampagne>[] = [
  { cle: "client", titre: traduire("Client"), cellule: ({ nom }) => nom },
  { cle: "raison", titre: traduire("Repère"), cellule: ({ raison }) => raison, carte: "sousTitre" },
  {
    cle: "telephone",
    titre: traduire("Téléphone"),
    // Formatted for reading only; the export writes the telephone as the target holds it.
    cellule: ({ telephone }) => formaterTelephone(telephone),
    largeur: 11,
    carte: "valeur",
  },
];
/**
 * The client id serves as row key, which relies on a client appearing once at most in a segment.
 */
const cle = ({ clientId }: CibleCampagne) => clientId;

/** One message for each client of a segment, then its sending: WhatsApp opens with it, one client after the other. */
export function FenetreSaisieCampagne({ onFermer }: SuiteFenetre) {
  const { nom: etablissement, secteur } = useReglagesCourants();
  const bar = secteurDeBar(secteur);
  const { cibles, relances, maintenant } = useCibles();
  const [segment, setSegment] = useState<SegmentCampagne>("anniversaires");
  // Turns true at the first change in the message field and is not set back while the window is
  // mounted, even if the text is emptied again.
  const [ecrit, setEcrit] = useState(false);
  // Undefined while the form shows. Both a fresh save and a click on a previous campaign fill it.
  const [campagneId, setCampagneId] = useState<string>();

  // A client is dropped when either their id or their normalised number is among those written to.
  // The test on the number also covers two client records sharing one telephone, where a message
  // to the first should hold back the second.
  const restants = cibles[segment].filter(
    (cible) => !relances.has(cible.clientId) && !relances.has(cible.numero),
  );
  // The cap comes after the exclusion, so clients already written to do not use up places in the
  // campaign.
  const liste = restants.slice(0, MAX_CLIENTS_CAMPAGNE);
  // Counts the clients excluded by the filter, not those cut by the cap: 12 targets with 3 already
  // written to leave 9 in restants and 3 here, however small the cap is.
  const laisses = cibles[segment].length - restants.length;

  const formulaire = useFormulaire({
    depart: () => ({ message: messageCampagne(segment, bar) }),
    // Text made of spaces alone is refused. The trimmed value serves this test and nothing else.
    verifier: ({ message }) => ({ message: !message.trim() && traduire("Écrivez le message à envoyer.") }),
    // The message is saved with its markers unfilled, next to the ids of the capped list, so the
    // record holds one text and not one per client. The key supplied by the form is prefixed and
    // passed to the write. If the write fails, the steps after it do not run and the form stays in
    // view.
    enregistrer: async ({ message }, cleEcriture) => {
      const jour = formaterDate(maintenant, { day: "numeric", month: "short" });
      const nom = `${LIBELLES_SEGMENTS_CAMPAGNE[segment].libelle} · ${jour}`;
      const clientIds = liste.map(({ clientId }) => clientId);
      const { _id } = await creerCampagne(
        { nom, message, segment, clientIds },
        auteurCourant(),
        `campagne:${cleEcriture}`,
      );
      // The reload has to finish before the id is set: setting it swaps the form for the sending
      // window, which is given the id and not the campaign itself.
      await relireDonnees();
      setCampagneId(_id);
    },
  });
  const message = useValeurs(formulaire, (valeurs) => valeurs.message);
  // Fills the markers of the current text for one client. The shop's name is added here because it
  // comes from the settings and not from the target. Preview and export share this function, so
  // both show the same wording.
  const pour = (cible: CibleCampagne) =>
    remplirMessage(message, { ...cible, etablissement }, formaterMontant);

  // Until somebody types, a change of segment also brings in that segment's own text. The new text
  // is built from the argument because the segment in state still has its previous value during
  // this call.
  const choisir = (choisi: SegmentCampagne) => {
    setSegment(choisi);
    // What somebody has typed is theirs.
    if (!ecrit) formulaire.reprendre({ message: messageCampagne(choisi, bar) });
  };
  // Writes the capped list, one row per client with their own filled message, so the file matches
  // the table on screen and not the whole segment.
  const exporter = () =>
    exporterCsv(traduire("clients-{segment}.csv", { segment }), [
      [traduire("Nom"), traduire("Téléphone"), traduire("Repère"), traduire("Message")],
      ...liste.map((cible) => [cible.nom, cible.telephone, cible.raison, pour(cible)]),
    ]);

  // This early return must stay below the hooks, which have to run in the same order on each
  // render. Going back clears the id, and the form returns with the segment still chosen, since
  // that state lives in this component.
  if (campagneId)
    return (
      <FenetreEnvoiCampagne
        campagneId={campagneId}
        onRetour={() => setCampagneId(undefined)}
        onFermer={onFermer}
      />
    );
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      icone={MessageCircle}
      titre={traduire("Campagne WhatsApp")}
      description={traduire(
        "Un message à chaque client, ouvert dans WhatsApp : gratuit, depuis votre téléphone.",
      )}
      onFermer={onFermer}
      pied={
        <>
          <ResumeRefus de={formulaire} />
          <Bouton icone={Download} disabled={!liste.length} onClick={exporter}>
            {traduire("Exporter les numéros")}
          </Bouton>
          {liste.length > 0 && (
            <BoutonFormulaire de={formulaire} icone={Send}>
              {traduirePluriel(liste.length, "Préparer {n} message", "Préparer {n} messages")}
            </BoutonFormulaire>
          )}
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <GroupeChoix
          libelle={traduire("Clients")}
          className="grid-cols-1 sm:grid-cols-2"
          valeur={segment}
          onChoisir={choisir}
          options={SEGMENTS_CAMPAGNE.map((id) => {
            const { libelle, detail } = LIBELLES_SEGMENTS_CAMPAGNE[id];
            // The badge counts the whole segment before exclusion and cap, so it can exceed the
            // number on the send button: 12 here against 9 there when 3 clients were already
            // written to.
            const nombre = cibles[id].length;
            return {
              id,
              libelle: (
                <span className="flex items-center justify-between gap-2">
                  {libelle}
                  <Pastille ton={nombre > 0 ? "laiton" : "neutre"}>{formaterEntier(nombre)}</Pastille>
                </span>
              ),
              detail,
            };
          })}
        />
        <ChampDe
          de={formulaire}
          nom="message"
          libelle={traduire("Message")}
          aide={traduire("Repères remplacés pour chaque client : {prenom}, {nom}, {solde}, {etablissement}.")}
        >
          {({ valeur, onChange }) => (
            <SaisieLongue
              valeur={valeur}
              onChange={(texte) => {
                // From here on, choosing another segment leaves the text alone.
                setEcrit(true);
                onChange(texte);
              }}
              rows={4}
              maxLength={1_000}
            />
          )}
        </ChampDe>
        {liste[0] && (
          <figure className="rounded-xl bg-succes/7 px-4 py-3">
            <figcaption className="text-xs text-encre-3">
              {traduire("Aperçu pour {nom}", { nom: liste[0].nom })}
            </figcaption>
            <p className="mt-1 text-petit wrap-anywhere whitespace-pre-wrap">{pour(liste[0])}</p>
          </figure>
        )}
        {restants.length > MAX_CLIENTS_CAMPAGNE && (
          <Encart>
            {traduire("Les {n} premiers clients seulement : préparez une autre campagne pour les suivants.", {
              n: formaterEntier(MAX_CLIENTS_CAMPAGNE),
            })}
          </Encart>
        )}
        {laisses > 0 && (
          <Encart>
            {traduirePluriel(
              laisses,
              "{n} client a déjà reçu un message cette semaine : il est laissé de côté.",
              "{n} clients ont déjà reçu un message cette semaine : ils sont laissés de côté.",
            )}
          </Encart>
        )}
        <CampagnesPrecedentes onOuvrir={setCampagneId} />
        <CadreCarte className="overflow-clip">
          <Tableau
            libelle={traduire("Clients")}
            colonnes={COLONNES}
            lignes={liste}
            cle={cle}
            vide={
              <EtatVide
                icone={MessageCircle}
                titre={traduire("Aucun client à qui écrire")}
                description={traduire(
                  "Il faut un numéro de téléphone, et l’accord du client pour recevoir des messages.",
                )}
              />
            }
          />
        </CadreCarte>
      </CadreFormulaire>
    </Fenetre>
  );
}
