/*
 * Holds the form that creates a booking, records an arrival without one, or changes an existing
 * stay. The main component gathers a contexte from the current data and gives it, with the form,
 * to the sections below, which keep no copy of the values typed. The domain functions fill, check
 * and convert those values, and useApercu derives the figures on display from them. Saving writes
 * the stay, reads the data again, then either closes or passes on to the payment window: the
 * amount typed in the form is only a proposal until that window takes it.
 */
import { BedDouble, ChevronDown } from "lucide-react";
import { useState } from "react";
import type { Jour, JourSaisi } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { tirerId } from "@/core/data/ecrireDocument";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte } from "@/core/settings/fuseaux";
import { decalerJour, joursEcoules } from "@/core/settings/jours";
import { joindre, preciser } from "@/core/settings/textes";
import { ChampsContact } from "@/dialogs/customers/ChampsClient";
import { tarifsPassage } from "@/domain/bookings/chambres";
import { chambresActives, ETATS_CHAMBRE, etatsChambres } from "@/domain/bookings/chambresDuJour";
import {
  apercuSejour,
  type Contexte,
  champsSejour,
  changerChambre,
  changerFormule,
  clientPresent,
  identiteIncomplete,
  piecesIdentite,
  refusSejour,
  type SejourSaisi,
  sejourSaisi,
  type Voyageur,
} from "@/domain/bookings/sejourSaisi";
import {
  chevauchementsSejour,
  formulesChambre,
  LIBELLES_FORMULE,
  listeSejours,
  montantSejour,
  numeroSejour,
  ORIGINES_RESERVATION,
  taxeDuSejour,
  texteQuantite,
} from "@/domain/bookings/sejours";
import { comptesClients } from "@/domain/customers/comptesClients";
import { blocClientSaisi } from "@/domain/customers/ficheClient";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { Champ, SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieEntier } from "@/ui/forms/SaisieDecimale";
import { SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieProposee } from "@/ui/forms/SaisieProposee";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { creerSejour, modifierSejour } from "@/writers/bookings/sejours";
import type { SuiteSejours } from "./fenetres";
import { useAccordBaisse } from "./useAccordBaisse";
import { useSejours } from "./useSejours";

/**
 * Shared by the sections of the form: they read and change the values through de, and take from
 * contexte what the user does not type, such as rooms, other stays and today's date.
 */
interface ProprietesPartie {
  de: Formulaire<SejourSaisi>;
  contexte: Contexte;
}

/**
 * With a sejourId that is found, the form changes that stay; without one it creates a stay. The
 * room and the day only prefill the form, and immediat means that the guest is already at the
 * desk.
 */
interface Proprietes extends SuiteSejours {
  sejourId?: string;
  chambreId?: string;
  jour?: Jour;
  immediat?: boolean;
}

/** Books a room, receives a guest without a booking, or changes a stay. */
export function FenetreSaisieSejour({
  sejourId,
  chambreId,
  jour,
  immediat = false,
  ouvrir,
  onFermer,
}: Proprietes) {
  const { donnees, tous, aujourdhui, maintenant, fuseau, nomChambre } = useSejours();
  // Drawn once for the life of the form. A save tried again after a failure therefore aims at the
  // same stay; an id drawn on each attempt could leave two stays for one guest.
  const [id] = useState(() => (sejourId as `sejour:${string}`) ?? tirerId("sejour"));
  /** As it was when the form opened. */
  const [sejour] = useState(() => indexerParId(tous).get(id));
  const { accorder, fenetre: accord } = useAccordBaisse();
  // The room states serve only to find those with something left to do, which the room list then
  // points out for a guest who is present.
  const etats = etatsChambres(chambresActives(donnees.ressources), tous, donnees.menages, {
    aujourdhui,
    fuseau,
  });
  // Rebuilt on each render from the latest data, except sejour, which stays as it was at opening.
  // Rooms out of service are left out, unless it is the room this stay already has: without that
  // exception, the list could not show the current room of a stay being changed.
  const contexte: Contexte = {
    sejour,
    immediat,
    aFaire: new Set(etats.flatMap(({ chambre, aFaire }) => (aFaire ? chambre._id : []))),
    // The one that an unfinished save has written is no obstacle to itself.
    tous: tous.filter(({ _id }) => _id !== id),
    chambres: chambresActives(donnees.ressources, sejour?.chambreId).filter(
      ({ _id, horsService }) => !horsService || _id === sejour?.chambreId,
    ),
    taxe: taxeDuSejour(donnees, sejour ?? {}),
    aujourdhui,
    maintenant,
    fuseau,
  };

  const formulaire = useFormulaire<SejourSaisi>({
    // The room and day received from the caller are only starting values; the user can still
    // change both, except the day of arrival once the guest is present.
    depart: () => sejourSaisi(contexte, { chambreId, jour }),
    // Uses the same contexte as the preview, so the check and the warnings on screen rest on the
    // same rooms and the same other stays.
    verifier: (saisi) => refusSejour(saisi, contexte),
    enregistrer: async (saisi) => {
      // Reads the store at the time of saving, since customers may have changed while the form was
      // open. The stay's former client block is passed along when there is one.
      const client = blocClientSaisi(comptesClients(donneesLocales.getState()), saisi, sejour?.client);
      const champs = champsSejour(saisi, client, contexte);
      const parId = auteurCourant();
      const chambre = nomChambre(champs.chambreId);
      if (sejour) {
        // Both sums come from the same function, one from the stay as opened and one from the new
        // fields, so they can be compared. Shortening a stay might bring 45 000 down to 30 000,
        // and accorder receives exactly these two figures.
        const [avant, apres] = [montantSejour(sejour, fuseau), montantSejour(champs, fuseau)];
        // As for an arrival, a stay without a bill needs no agreement and the author stands as the
        // one who validates. The wait comes before the write, so a failure here leaves the stay
        // unchanged.
        const valideParId = sejour.commandeId ? await accorder(sejour, avant, apres) : parId;
        // Receives the stay as it was at opening beside the new fields, so the writer knows what
        // the change started from.
        await modifierSejour(id, { avant: sejour, apres: champs }, parId, valideParId);
        await relireDonnees();
        notifier(traduire("Séjour modifié"), { detail: joindre(sejour.numero, chambre, client.nom) });
        return onFermer();
      }
      // Finds the stay if an earlier attempt wrote it and then failed. Its number is kept, where
      // computing a new one would give the same booking a second number.
      const connu = indexerParId(donneesLocales.getState().sejours).get(id);
      const numero = connu?.numero ?? numeroSejour(donneesLocales.getState().sejours);
      const { versement } = saisi;
      // Tells the writer why a bill is needed, if at all. An arrival on the spot gives "arrivee"
      // even with no payment; a booking with 10 000 typed gives "acompte"; a booking with 0 gives
      // undefined. The order matters: a guest present who pays at once must count as an arrival.
      const ouverture = immediat ? "arrivee" : versement > 0 ? "acompte" : undefined;
      const commandeId = await creerSejour({ ...champs, numero }, parId, id, ouverture);
      // Must come before the payment window opens, because that window is given only the id of a
      // bill that has just been written.
      await relireDonnees();
      if (immediat) notifier(traduire("Arrivée enregistrée"), { detail: joindre(chambre, client.nom) });
      else
        notifier(traduire("Réservation enregistrée"), {
          detail: joindre(
            numero,
            chambre,
            `${dateCourte(jourLocal(champs.arrivee))} → ${dateCourte(jourLocal(champs.depart))}`,
          ),
        });
      // An empty or zero payment ends here. Otherwise ouvrir takes over without a call to
      // onFermer, and the sum typed becomes the amount proposed for payment.
      if (!versement) return onFermer();
      ouvrir({
        genre: "versement",
        commandeId,
        montant: versement,
        titre: immediat
          ? joindre(chambre, client.nom)
          : traduire("Acompte {numero} · {client}", { numero, client: client.nom }),
      });
    },
  });

  // The payment field appears only for a new stay; an existing one is paid from its card. The
  // window of accorder sits inside the form because saving a change may have to wait for its
  // answer.
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={BedDouble}
      titre={
        sejour
          ? traduire("Séjour {numero}", { numero: sejour.numero })
          : immediat
            ? traduire("Arrivée sans réservation")
            : traduire("Nouvelle réservation")
      }
      onFermer={onFermer}
      pied={
        <>
          <Total de={formulaire} contexte={contexte} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="">
            {sejour
              ? traduire("Enregistrer")
              : immediat
                ? traduire("Enregistrer l’arrivée")
                : traduire("Enregistrer la réservation")}
          </PiedFormulaire>
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <div className="deux-champs items-start">
          <ChampsContact
            de={formulaire as unknown as Formulaire<Pick<SejourSaisi, "nom" | "telephone">>}
            libelleNom={traduire("Client")}
            aideTelephone={traduire("Pour la confirmation et la note par WhatsApp.")}
            autoFocus={!sejour}
          />
        </div>
        <ChoixChambre de={formulaire} contexte={contexte} />
        <Duree de={formulaire} contexte={contexte} />
        <Prix de={formulaire} contexte={contexte} />
        <Police de={formulaire} contexte={contexte} />
        {!sejour && <Versement de={formulaire} contexte={contexte} />}
        {accord}
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * Follows all the values of the form, so the preview is derived again whenever one changes. The
 * sections that call it get the same figures for the same input, and need not pass them to each
 * other.
 */
function useApercu({ de, contexte }: ProprietesPartie) {
  const saisi = useValeurs(de, (valeurs) => valeurs);
  return { saisi, apercu: apercuSejour(saisi, contexte) };
}

function Total(partie: ProprietesPartie) {
  const { apercu } = useApercu(partie);
  // While the values do not make a valid stay, no total is shown, rather than a figure drawn from
  // incomplete dates or prices.
  if (!apercu.valable) return null;
  const total = joindre(texteQuantite(apercu, partie.contexte.fuseau), formaterMontant(apercu.total));
  return (
    <p role="status" className="chiffres mr-auto text-petit font-semibold max-sm:w-full">
      {total}
      {apercu.taxe > 0 && (
        <span className="block text-xs font-normal text-encre-3">{traduire("taxe de séjour comprise")}</span>
      )}
    </p>
  );
}

function ChoixChambre({ de, contexte }: ProprietesPartie) {
  const { saisi, apercu } = useApercu({ de, contexte });
  const { chambres, aFaire, sejour, tous, maintenant } = contexte;
  // May be undefined when the chosen id matches no room in the list. The formulas and passage
  // rates then fall back to empty lists and the choices that depend on them disappear.
  const chambre = indexerParId(chambres).get(saisi.chambreId);
  // The passage formula is kept only for a guest who is present, so it cannot be picked for a
  // later booking. With a single formula left, the choice itself is hidden.
  const formules = chambre
    ? formulesChambre(chambre).filter((une) => une !== "passage" || clientPresent(contexte))
    : [];
  const passages = chambre ? tarifsPassage(chambre) : [];
  // A room without a capacity gives no warning. With a capacity of 2, three persons bring up the
  // notice and two do not.
  const { capacite } = chambre ?? {};
  // Each option is tested with the previewed dates but its own room id, so the list shows which
  // rooms are taken for this very period. That test waits for a valid preview. Rooms marked as
  // taken or as having work to do can still be chosen; the notice below then names the stays in
  // conflict with the selected one.
  return (
    <>
      <ChampDe de={de} nom="chambreId" libelle={traduire("Chambre")}>
        {({ valeur }) => (
          <SaisieListe
            valeur={valeur}
            onChange={(id) => {
              // An id missing from the list changes nothing. The last argument is true only for a
              // new stay, which lets changerChambre treat a stay already agreed with the guest
              // differently.
              const choisie = indexerParId(chambres).get(id);
              if (choisie) de.changer(changerChambre(saisi, choisie, !sejour));
            }}
          >
            {chambres.map(({ _id, nom, typeChambre }) => (
              <option key={_id} value={_id}>
                {joindre(
                  nom,
                  typeChambre,
                  apercu.valable &&
                    chevauchementsSejour({ ...apercu, chambreId: _id }, tous, maintenant).length > 0 &&
                    traduire("occupée¦chambre"),
                  clientPresent(contexte) && aFaire.has(_id) && ETATS_CHAMBRE.aFaire.libelle.toLowerCase(),
                )}
              </option>
            ))}
          </SaisieListe>
        )}
      </ChampDe>
      {apercu.chevauches.length > 0 && (
        <Encart ton="danger">
          {traduire("La chambre est déjà prise : {liste}.", { liste: listeSejours(apercu.chevauches) })}{" "}
          {traduire("Choisissez une autre chambre ou d’autres dates.")}
        </Encart>
      )}
      {!!capacite && saisi.personnes > capacite && (
        <Encart ton="alerte">
          {traduire("{n} personnes pour une chambre de {capacite}.", { n: saisi.personnes, capacite })}
        </Encart>
      )}
      {chambre && formules.length > 1 && (
        <Champ groupe libelle={traduire("Formule¦séjour")}>
          <GroupeChoix
            libelle={traduire("Formule¦séjour")}
            valeur={saisi.formule}
            onChoisir={(formule) => de.changer(changerFormule(saisi, chambre, formule))}
            className="grid-cols-2 sm:grid-cols-4"
            options={formules.map((id) => ({ id, libelle: LIBELLES_FORMULE[id] }))}
          />
        </Champ>
      )}
      {saisi.formule === "passage" && (
        <>
          {passages.length > 1 && (
            <Champ groupe libelle={traduire("Durée du passage")}>
              <GroupeChoix
                libelle={traduire("Durée du passage")}
                valeur={String(saisi.heures)}
                onChoisir={(choisi) => {
                  // The choice works with text and the rates with numbers, hence the comparison
                  // through String: "3" finds the rate whose heures is 3. Hours and price change
                  // together, otherwise the price of the former duration would remain.
                  const passage = passages.find(({ heures }) => String(heures) === choisi);
                  if (passage) de.changer({ heures: passage.heures, prix: passage.prix });
                }}
                className="grid-cols-2 sm:grid-cols-4"
                options={passages.map(({ heures, prix }) => ({
                  id: String(heures),
                  libelle: `${heures} h`,
                  detail: formaterMontant(prix),
                }))}
              />
            </Champ>
          )}
          <p className="text-petit text-encre-2">
            {traduire("Passage de {heures} h : jusqu’à {heure}.", {
              heures: saisi.heures,
              heure: formaterHeure(apercu.depart),
            })}
          </p>
        </>
      )}
    </>
  );
}

/**
 * Lengths offered as shortcuts; any other length is reached through the day of departure.
 */
const NUITS = [1, 2, 3, 7];

/**
 * The number of nights is not stored: it is derived from the two days, and choosing one moves only
 * the departure. Arriving on the 10th, the shortcut 3 sets the departure to the 13th; a stay of 5
 * nights highlights no shortcut.
 */
function Duree({ de, contexte }: ProprietesPartie) {
  const saisi = useValeurs(de, (valeurs) => valeurs);
  // A passage is counted in hours, so it has no days to enter. This exit must stay after the hook
  // above, since React needs the same hooks in the same order on each render.
  if (saisi.formule === "passage") return null;
  const { jourArrivee, jourDepart } = saisi;
  return (
    <>
      <div className="grid grid-cols-2 gap-4">
        <ChampDe de={de} nom="jourArrivee" libelle={traduire("Arrivée")}>
          {({ valeur }) => (
            <SaisieJour
              valeur={valeur}
              disabled={clientPresent(contexte)}
              aria-label={traduire("Jour d’arrivée")}
              onChange={(jour) => {
                // Clearing the field is ignored, so the form keeps its last valid day and the
                // night count always has two days to work with.
                if (!jour) return;
                // The departure moves only if the new arrival reaches or passes it. For a stay
                // from the 10th to the 12th, arriving on the 11th keeps the 12th, while arriving
                // on the 12th replaces the departure with a day derived from the new arrival. Both
                // go in one change, so no state in between has them in the wrong order.
                de.changer({
                  jourArrivee: jour,
                  ...(jourDepart <= jour && { jourDepart: decalerJour(jour) }),
                });
              }}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="jourDepart" libelle={traduire("Départ")}>
          {({ valeur, onChange }) => (
            <SaisieJour
              valeur={valeur}
              aria-label={traduire("Jour de départ")}
              onChange={(jour) => jour && onChange(jour)}
            />
          )}
        </ChampDe>
      </div>
      <Champ groupe libelle={traduire("Nuits")}>
        <ChoixRapides
          options={NUITS.map((nuits) => ({ libelle: String(nuits), valeur: nuits }))}
          actif={joursEcoules(jourArrivee, jourDepart)}
          onChoisir={(nuits) => de.changer({ jourDepart: decalerJour(jourArrivee, nuits) })}
        />
      </Champ>
    </>
  );
}

/**
 * Indexed by the formula of the stay: a new formula needs its label here, or the lookup in the
 * price field no longer type-checks.
 */
const LIBELLES_PRIX = {
  nuit: traduire("Prix de la nuit"),
  passage: traduire("Prix du passage"),
  semaine: traduire("Prix de la semaine"),
  mois: traduire("Prix du mois"),
} as const;

/**
 * The price typed is that of one unit of the formula, a night or a week for example. The help
 * under it shows the quantity and the lodging alone, while the total at the foot of the form also
 * counts the tourist tax, so the two sums may differ.
 */
function Prix({ de, contexte }: ProprietesPartie) {
  const { saisi, apercu } = useApercu({ de, contexte });
  return (
    <>
      <div className="deux-champs items-start">
        <ChampDe
          de={de}
          nom="prix"
          libelle={LIBELLES_PRIX[saisi.formule]}
          aide={
            apercu.valable &&
            preciser(texteQuantite(apercu, contexte.fuseau), formaterMontant(apercu.hebergement))
          }
        >
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="personnes" libelle={traduire("Personnes")}>
          {(champ) => <SaisieEntier {...champ} max={99} />}
        </ChampDe>
        <ChampDe de={de} nom="source" libelle={traduire("Origine")}>
          {(champ) => (
            <SaisieListe {...champ}>
              {Object.entries(ORIGINES_RESERVATION).map(([id, libelle]) => (
                <option key={id} value={id}>
                  {libelle}
                </option>
              ))}
            </SaisieListe>
          )}
        </ChampDe>
      </div>
      <ChampDe de={de} nom="note" libelle={traduire("Note")}>
        {(champ) => (
          <SaisieLongue
            {...champ}
            maxLength={200}
            placeholder={traduire("Ex. : arrivée tardive, lit bébé")}
          />
        )}
      </ChampDe>
    </>
  );
}

/**
 * The id is the label itself, so picking a suggestion puts the same text in the field as typing it
 * would.
 */
const NATIONALITES_PROPOSEES = [
  traduire("Camerounaise"),
  traduire("Nigériane"),
  traduire("Tchadienne"),
  traduire("Centrafricaine"),
  traduire("Gabonaise"),
  traduire("Congolaise"),
  traduire("Équato-guinéenne"),
  traduire("Ivoirienne"),
  traduire("Sénégalaise"),
  traduire("Française"),
  traduire("Chinoise"),
  traduire("Libanaise"),
].map((libelle) => ({ id: libelle, libelle }));

/**
 * Key, label and greatest length of the plain text fields, in the order shown. The keys excluded
 * by the type have a control of their own below; the number of the document is also plain text,
 * but is placed by hand next to the kind of document.
 */
const TEXTES_POLICE: readonly [
  Exclude<keyof Voyageur, "piece" | "nationalite" | "naissance">,
  string,
  number,
][] = [
  ["lieuNaissance", traduire("Lieu de naissance"), 60],
  ["profession", traduire("Profession"), 60],
  ["domicile", traduire("Domicile"), 80],
  ["provenance", traduire("Venant de"), 60],
  ["destination", traduire("Allant à"), 60],
];

/** What the police asks of each traveller. */
function Police({ de, contexte }: ProprietesPartie) {
  const voyageur = useValeurs(de, (valeurs) => valeurs.voyageur);
  // Computed from the values typed, so the badge turns to complete or back as soon as a field
  // changes, even before saving.
  const incomplete = identiteIncomplete(voyageur);
  // Decided once, when the section first appears: open if the guest is present and something is
  // missing, closed for a later booking. Filling in the last field does not fold the section while
  // the user is still typing.
  const [ouverte, setOuverte] = useState(() => clientPresent(contexte) && incomplete);
  // The form holds the traveller as a single value, so the other fields must be copied along with
  // the new one; passing the changed field alone would erase them.
  const changer = (champs: Voyageur) => de.changer({ voyageur: { ...voyageur, ...champs } });
  // Called as a plain function and not used as a component. A component defined inside the render
  // would be a new type each time, and React would remount the input and lose the focus at each
  // keystroke.
  const texte = (nom: keyof Voyageur, libelle: string, maxLength: number) => (
    <Champ key={nom} libelle={libelle}>
      <SaisieTexte
        valeur={voyageur[nom] ?? ""}
        onChange={(valeur) => changer({ [nom]: valeur })}
        maxLength={maxLength}
      />
    </Champ>
  );
  return (
    <section className="rounded-xl border border-trait">
      <button
        type="button"
        aria-expanded={ouverte}
        onClick={() => setOuverte(!ouverte)}
        className="flex min-h-12 w-full items-center gap-3 rounded-xl px-4 py-2.5 text-left font-medium hover:bg-surface-2"
      >
        <span className="flex-1">{traduire("Fiche de police")}</span>
        <Pastille ton={incomplete ? "alerte" : "succes"}>
          {incomplete ? traduire("À compléter") : traduire("Complète")}
        </Pastille>
        <ChevronDown aria-hidden="true" className={classes("size-4", ouverte && "rotate-180")} />
      </button>
      {ouverte && (
        <div className="deux-champs items-start border-t border-trait p-4">
          <Champ libelle={traduire("Pièce d’identité")}>
            <SaisieListe valeur={voyageur.piece ?? ""} onChange={(piece) => changer({ piece })}>
              <option value="">—</option>
              {Object.entries(piecesIdentite).map(([id, libelle]) => (
                <option key={id} value={id}>
                  {libelle}
                </option>
              ))}
            </SaisieListe>
          </Champ>
          {texte("numeroPiece", traduire("Numéro de la pièce"), 40)}
          <Champ libelle={traduire("Nationalité")}>
            <SaisieProposee
              valeur={voyageur.nationalite ?? ""}
              onChange={(nationalite) => changer({ nationalite })}
              propositions={NATIONALITES_PROPOSEES}
              maxLength={40}
            />
          </Champ>
          <Champ libelle={traduire("Date de naissance")}>
            <SaisieJour
              valeur={(voyageur.naissance ?? "") as JourSaisi}
              onChange={(naissance) => changer({ naissance })}
              max={contexte.aujourdhui}
            />
          </Champ>
          {TEXTES_POLICE.map(([nom, libelle, max]) => texte(nom, libelle, max))}
        </div>
      )}
    </section>
  );
}

/**
 * Percentages of the total, offered for a deposit on a booking but not for a guest who is already
 * there.
 */
const PARTS = [30, 50];

/**
 * Typing or choosing a sum only fills the versement field, which is read when the form is saved.
 * For a total of 12 345, 30 % gives 3 703.5, rounded to 3 704, and 50 % gives 6 173. On an
 * immediate arrival only the full total is offered. An amount of zero is turned into undefined, so
 * that no shortcut looks selected.
 */
function Versement({ de, contexte }: ProprietesPartie) {
  const { saisi, apercu } = useApercu({ de, contexte });
  // Includes the tax where there is one, so the shares and the full amount are taken from the same
  // sum as the foot of the form. At zero the shortcuts are hidden, since each of them would
  // propose nothing.
  const { total } = apercu;
  const { immediat } = contexte;
  return (
    <ChampDe
      de={de}
      nom="versement"
      libelle={immediat ? traduire("Encaisser maintenant") : traduire("Acompte")}
      aide={
        immediat
          ? traduire("Avance sur la note, souvent le prix des nuits ; vide : tout se règle au départ.")
          : traduire("Facultatif : la réservation est confirmée et l’acompte déduit de la note.")
      }
    >
      {(champ) => (
        <>
          <SaisieSomme {...champ} />
          {total > 0 && (
            <ChoixRapides
              className="mt-2"
              actif={saisi.versement || undefined}
              onChoisir={(versement) => de.changer({ versement })}
              options={[
                ...(immediat
                  ? []
                  : PARTS.map((part) => ({
                      libelle: traduire("{n} %", { n: part }),
                      valeur: Math.round((total * part) / 100),
                    }))),
                {
                  libelle: traduire("Tout ({montant})", { montant: formaterMontant(total) }),
                  valeur: total,
                },
              ]}
            />
          )}
        </>
      )}
    </ChampDe>
  );
}
