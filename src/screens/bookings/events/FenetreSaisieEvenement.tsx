/*
 * Draws the panel in which an event's quote is written or changed, and saves it. One form object
 * is handed to the sections for identity, times, quote lines, instalments and option, so what is
 * typed in one is at once seen by the others: the guest count feeds quantities, the dates feed
 * stock and hall conflicts, the lines feed the total. Checking and conversion to stored fields are
 * left to the domain functions. Saving either creates the event with a fresh number or changes the
 * one present, asking for a manager's approval when a confirmed quote gets cheaper, then rereads
 * the data and opens the event.
 */
import { CalendarPlus, Plus, Wand2, X } from "lucide-react";
import { useState } from "react";
import { demandeAccord } from "@/core/access/droits";
import type { Jour } from "@/core/data/documents/formes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { facteurDevise } from "@/core/settings/devises";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { decalerJour } from "@/core/settings/jours";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { useAccordGerant } from "@/dialogs/approval/useAccordGerant";
import { ArticlesDevis } from "@/dialogs/documents/ArticlesDevis";
import { ChampClientConnu } from "@/dialogs/documents/ChampClientConnu";
import { proposerEcheancier } from "@/domain/bookings/echeancier";
import {
  champsEvenement,
  conflitsSaisie,
  type EvenementSaisi,
  ecartEcheancier,
  evenementSaisi,
  periodeSaisie,
  refusEvenement,
  totalSaisi,
} from "@/domain/bookings/evenementSaisi";
import {
  ETATS_EVENEMENT,
  type EvenementSuivi,
  estParPersonne,
  NATURES_EVENEMENT,
  numeroEvenement,
  picUtilisationMateriel,
  totalLignesDevis,
} from "@/domain/bookings/evenements";
import { jourEtMois, lieuEvenement } from "@/domain/bookings/textesEvenement";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { SaisieLongue } from "@/ui/forms/Champ";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { SaisieListe } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieDecimale, SaisieEntier } from "@/ui/forms/SaisieDecimale";
import { SaisieHeure, SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { SaisieTelephone } from "@/ui/forms/SaisieTelephone";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { creerEvenement, modifierEvenement } from "@/writers/bookings/evenements";
import { refuserReprise } from "@/writers/ecriture";
import type { SuiteEvenements } from "./fenetres";
import { useEvenements } from "./useEvenements";

/**
 * Props of the form's sections. They hold no copy of the values: they read from the form and write
 * back to it.
 */
interface ProprietesPartie {
  /**
   * The one form shared by the sections; a change made through it in one section redraws the
   * others that read the same values.
   */
  de: Formulaire<EvenementSaisi>;
  /** The one that is changed. */
  evenement: EvenementSuivi | undefined;
}

interface Proprietes extends SuiteEvenements {
  /**
   * Left out for a new event; the id is then built from the form's key at the time of saving.
   */
  evenementId?: string;
  /**
   * Day offered for a new event; today is used when it is left out.
   */
  jour?: Jour;
}

/** A quote for an event, its hall held or not; confirmed, its order follows. */
export function FenetreSaisieEvenement({ evenementId, jour, ouvrir, onFermer }: Proprietes) {
  const { donnees, tous, aujourdhui } = useEvenements();
  const { fuseau } = useReglagesCourants();
  // Read once, when the panel opens, and kept as it was: a later refresh of the data does not
  // replace it. It is therefore the state the user started from, and it is what the save hands
  // over as the "before" side. With no id, or an id that is not in the list, it is undefined and
  // the panel shows itself as a new event.
  const [evenement] = useState(() => indexerParId(tous).get(evenementId ?? ""));
  // Follows the kept copy, so the locked discount, the hidden option and the approval rule do not
  // switch while the panel is open.
  const confirme = evenement?.statut === "confirme";
  const { demander, fenetre: accord } = useAccordGerant();
  // What the refusal rules need besides the typed values. The other events are among it, as is the
  // one being changed, which has to be told apart from them.
  const contexte = { evenement, tous, fuseau, formater: formaterMontant };
  const formulaire = useFormulaire<EvenementSaisi>({
    // Starting values: those of the event if there is one, with defaults beside them for a new
    // one. Halls out of use are filtered out here, so they are not offered as a default.
    depart: () =>
      evenementSaisi(evenement, {
        jour: jour ?? aujourdhui,
        aujourdhui,
        fuseau,
        salles: donnees.ressources.filter(({ genre, actif }) => genre === "salle" && actif),
        cle: nouvelId,
      }),
    // Runs on the typed values, before their conversion into stored fields.
    verifier: (saisi) => refusEvenement(saisi, contexte),
    // The order matters: find out whether the event exists, get the approval if one is needed,
    // write, reread, and only then tell the user and move on. An error thrown on the way skips all
    // the steps after it, so no success message is shown for a failed write.
    enregistrer: async (saisi, cle) => {
      // A new event takes its id from the form's key and not from a random draw made here. A
      // second try with the same key thus aims at the same document and finds what the first one
      // wrote, where a fresh id would add a second event.
      const id = (evenementId as `evenement:${string}`) ?? `evenement:${cle}`;
      // Converted once, so that the compared total, the written document and the message all rest
      // on the same fields.
      const champs = champsEvenement(saisi, fuseau, confirme);
      const parId = auteurCourant();
      // Written by a try that seemed to have failed, it is there to be changed.
      const present = indexerParId(tous).get(id);
      // Only for a new event. When an event is being changed, finding it present is the normal
      // case and there is nothing to question. It runs before the branch below, which would
      // otherwise treat the found document as a plain change.
      if (!evenementId) refuserReprise(cle, present);
      if (present) {
        // Totals of the lines alone, before and after; the discount and the deposit are not passed
        // in. With 500 000 before and 420 000 after, the approval is asked for 80 000 out of 500
        // 000.
        const [avant, apres] = [totalLignesDevis(present.lignes), totalLignesDevis(champs.lignes)];
        // Who vouches for the change. A manager is asked only if the event is confirmed and its
        // lines now add up to less, since sold lines are then cancelled. An equal or higher total,
        // or a quote not yet confirmed, is vouched for by the author.
        const valideParId =
          confirme && apres < avant
            ? await demander({
                droit: "ligne.annuler",
                titre: traduire("Baisser le devis {numero}", { numero: present.numero }),
                montant: avant - apres,
                total: avant,
                explication: traduire(
                  "Le devis passe de {avant} à {apres} : des lignes de la vente sont annulées, un gérant valide.",
                  { avant: formaterMontant(avant), apres: formaterMontant(apres) },
                ),
              })
            : parId;
        // The "before" side is the copy from the opening of the panel, so the comparison is with
        // what the user saw. The document found just now stands in for it when the panel was
        // opened for a new event and an earlier try had already written it.
        await modifierEvenement(id, { avant: evenement ?? present, apres: champs }, parId, valideParId);
      } else {
        // Taken from the store at the moment of saving, not from the list of the last render, so
        // that events which arrived while the form was being filled in count towards the next
        // number.
        const numero = numeroEvenement(donneesLocales.getState().evenements);
        await creerEvenement({ ...champs, numero }, parId, id);
      }
      // Comes before the next window is opened: that window is given nothing but the id and has to
      // find the event in the data.
      await relireDonnees();
      // The wording follows how the panel was opened: an event being changed is "modifié", a new
      // one with an option date is "Option posée", any other new one is a saved quote. The option
      // date in the detail speaks of a held hall, or of reserved equipment if there is no hall.
      notifier(
        evenement
          ? traduire("Événement modifié")
          : champs.optionJusquau
            ? traduire("Option posée")
            : traduire("Devis enregistré"),
        {
          detail: joindre(
            champs.titre,
            lieuEvenement(donnees, champs),
            champs.optionJusquau &&
              (champs.salleId
                ? traduire("salle tenue jusqu’au {date}", { date: jourEtMois(champs.optionJusquau) })
                : traduire("réservé jusqu’au {date}", { date: jourEtMois(champs.optionJusquau) })),
          ),
        },
      );
      // Puts the event itself in place of this panel, for a new event as well as for a changed
      // one.
      ouvrir({ genre: "evenement", evenementId: id });
    },
  });
  return (
    <Fenetre
      forme="panneau"
      taille="xxl"
      icone={CalendarPlus}
      titre={
        evenement
          ? traduire("Modifier l’événement {numero}", { numero: evenement.numero })
          : traduire("Nouvel événement")
      }
      onFermer={onFermer}
      pied={
        <>
          <Total de={formulaire} />
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="" />
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <Identite de={formulaire} evenement={evenement} />
        <Horaires de={formulaire} evenement={evenement} />
        <Quote de={formulaire} evenement={evenement} />
        <Echeancier de={formulaire} evenement={evenement} />
        {!confirme && <Option de={formulaire} evenement={evenement} />}
        <ChampDe de={formulaire} nom="note" libelle={traduire("Note")}>
          {(champ) => (
            <SaisieLongue
              {...champ}
              maxLength={300}
              placeholder={traduire("Ex. : décoration or et blanc, DJ apporté par le client")}
            />
          )}
        </ChampDe>
        {accord}
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * Stands in the footer, outside the form's frame, and follows the form by itself. It subscribes
 * through a selector that returns the total, so the panel around it need not pass any value down.
 * The status role lets a screen reader announce the new amount.
 */
const Total = ({ de }: Pick<ProprietesPartie, "de">) => (
  <p role="status" className="chiffres mr-auto text-titre font-semibold max-sm:w-full">
    {traduire("Total du devis : {montant}", { montant: formaterMontant(useValeurs(de, totalSaisi)) })}
  </p>
);

/**
 * Who the event is for and where it takes place. The empty hall value means equipment delivered to
 * the client, and it makes the place field appear.
 */
function Identite({ de, evenement }: ProprietesPartie) {
  const { ressources } = useEvenements().donnees;
  // True when the hall id is empty, which is the value of the last choice in the list below.
  const horsSalle = useValeurs(de, ({ salleId }) => !salleId);
  // Halls in use, plus the one this event already has even if it has since been taken out of use.
  // Without that exception an old event would open with a hall that is missing from its own list,
  // and the list could not show the stored choice.
  const salles = ressources.filter(
    ({ _id, genre, actif }) => genre === "salle" && (actif || _id === evenement?.salleId),
  );
  return (
    <>
      <div className="deux-champs items-start">
        <ChampDe de={de} nom="titre" libelle={traduire("Événement")} className="max-sm:col-span-full">
          {(champ) => (
            <SaisieTexte
              {...champ}
              autoFocus={!evenement}
              maxLength={80}
              placeholder={traduire("Ex. : Mariage Ngo et Mballa")}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="nature" libelle={traduire("Nature")}>
          {(champ) => (
            <SaisieListe {...champ}>
              {Object.entries(NATURES_EVENEMENT).map(([cle, libelle]) => (
                <option key={cle} value={cle}>
                  {libelle}
                </option>
              ))}
            </SaisieListe>
          )}
        </ChampDe>
        <ChampClientConnu de={de} onSuite={() => {}} autoFocus={false} />
        <ChampDe
          de={de}
          nom="telephone"
          libelle={traduire("Téléphone")}
          aide={traduire("Pour le devis, les reçus et les rappels WhatsApp.")}
        >
          {(champ) => <SaisieTelephone {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="invites" libelle={traduire("Invités")}>
          {(champ) => <SaisieEntier {...champ} />}
        </ChampDe>
        <ChampDe de={de} nom="salleId" libelle={traduire("Salle¦événement")} className="max-sm:col-span-full">
          {(champ) => (
            <SaisieListe {...champ}>
              {salles.map(({ _id, nom, capacite }) => (
                <option key={_id} value={_id}>
                  {joindre(nom, !!capacite && traduirePluriel(capacite, "{n} place", "{n} places"))}
                </option>
              ))}
              <option value="">{traduire("Hors salle : matériel livré chez le client")}</option>
            </SaisieListe>
          )}
        </ChampDe>
      </div>
      {horsSalle && (
        <ChampDe
          de={de}
          nom="lieu"
          libelle={traduire("Lieu")}
          aide={traduire("Adresse de livraison du matériel : quartier, repère, nom de la salle.")}
        >
          {(champ) => (
            <SaisieTexte
              {...champ}
              maxLength={120}
              placeholder={traduire("Ex. : Akwa, derrière la pharmacie, domicile familial")}
            />
          )}
        </ChampDe>
      )}
    </>
  );
}

/**
 * Start, end, setting up and taking down, with the warnings that follow from them. The warnings
 * are worked out again at each render from the typed values, so they show before any attempt to
 * save.
 */
function Horaires({ de, evenement }: ProprietesPartie) {
  const { fuseau } = useReglagesCourants();
  const { tous, donnees } = useEvenements();
  // The whole set of values is read, because the conflict check depends on the hall, the days, the
  // times and the hours around them together.
  const saisi = useValeurs(de, (valeurs) => valeurs);
  // The event being changed goes along with the list so that it can be told apart from the others.
  // The second result sets the tone: a blocking conflict asks for another date or hall, any other
  // is only a warning.
  const { conflits, bloquant } = conflitsSaisie(saisi, { evenement, tous, fuseau });
  // Zero when there is no hall or its capacity is not filled in, and zero silences the warning
  // below. With 150 places, 150 guests pass and 151 bring it up.
  const capacite = indexerParId(donnees.ressources).get(saisi.salleId)?.capacite ?? 0;
  /** A party that ends at 2 ends the next morning; asked once the time is whole. */
  const finirLeLendemain = () => {
    // Read from the form's state at the moment the field is left, not from the values of the last
    // render, so an hour typed just before is counted.
    const { jourDebut, heureDebut, jourFin, heureFin } = de.etat.getState().valeurs;
    // From 20:00 to 02:00 on the same day, the end moves to the next day. Equal hours move it too,
    // which makes a full day of it. If the end day already differs from the start day nothing is
    // touched, so leaving the field twice does not add a second day.
    if (jourFin === jourDebut && heureFin <= heureDebut) de.changer({ jourFin: decalerJour(jourFin) });
  };
  // One shape for the two lengths of time around the event: hours with up to two decimals, at most
  // 99, so 1.5 stands for an hour and a half.
  const duree = (nom: "montage" | "demontage", libelle: string) => (
    <ChampDe de={de} nom={nom} libelle={libelle}>
      {(champ) => <SaisieDecimale {...champ} decimales={2} max={99} suffixe="h" />}
    </ChampDe>
  );
  return (
    <>
      <div className="grid grid-cols-2 gap-4 sm:grid-cols-4">
        <ChampDe de={de} nom="jourDebut" libelle={traduire("Jour de début")}>
          {({ valeur, onChange }) => (
            <SaisieJour
              valeur={valeur}
              onChange={(jour) => {
                // An emptied field is ignored and the former day stays, as with the other day and
                // time fields here: the calculations on the period always have a day to start
                // from.
                if (!jour) return;
                onChange(jour);
                // Pushes the end along when the start passes it: with an end on the 12th, a start
                // moved to the 15th moves the end to the 15th. A start moved back to the 10th
                // leaves the end on the 12th, so the event then spans three days.
                if (jour > saisi.jourFin) de.changer({ jourFin: jour });
              }}
            />
          )}
        </ChampDe>
        <ChampDe de={de} nom="heureDebut" libelle={traduire("Heure de début")}>
          {({ valeur, onChange }) => (
            <SaisieHeure valeur={valeur} onChange={(heure) => heure && onChange(heure)} />
          )}
        </ChampDe>
        <ChampDe de={de} nom="jourFin" libelle={traduire("Jour de fin")}>
          {({ valeur, onChange }) => (
            <SaisieJour valeur={valeur} onChange={(jour) => jour && onChange(jour)} />
          )}
        </ChampDe>
        <ChampDe de={de} nom="heureFin" libelle={traduire("Heure de fin")}>
          {({ valeur, onChange }) => (
            // biome-ignore lint/a11y/noStaticElementInteractions: only follows its field
            <span onBlur={finirLeLendemain}>
              <SaisieHeure valeur={valeur} onChange={(heure) => heure && onChange(heure)} />
            </span>
          )}
        </ChampDe>
      </div>
      <div className="deux-champs">
        {duree("montage", traduire("Montage avant (heures)"))}
        {duree("demontage", traduire("Démontage après (heures)"))}
      </div>
      {conflits.length > 0 && (
        <Encart ton={bloquant ? "danger" : "alerte"}>
          {traduire("La salle est déjà prise : {liste}.", {
            liste: conflits
              .map((un) => `${un.numero} ${un.titre} (${ETATS_EVENEMENT[un.statut].libelle.toLowerCase()})`)
              .join(", "),
          })}{" "}
          {bloquant
            ? traduire("Choisissez une autre date ou une autre salle.")
            : traduire("Un simple devis ne tient pas la salle.")}
        </Encart>
      )}
      {capacite > 0 && saisi.invites > capacite && (
        <Encart ton="alerte">
          {traduire("{n} invités pour {capacite} places dans cette salle.", { n: saisi.invites, capacite })}
        </Encart>
      )}
    </>
  );
}

/**
 * The lines of the quote, the discount and the deposit. A line whose name is counted per person is
 * offered with the number of guests, read when the line asks for it; with no guests, or for any
 * other name, the quantity is 1.
 */
function Quote({ de, evenement }: ProprietesPartie) {
  const { fuseau } = useReglagesCourants();
  const { tous, donnees } = useEvenements();
  const saisi = useValeurs(de, (valeurs) => valeurs);
  // Once confirmed, the discount field is locked while the lines and the deposit stay open.
  const confirme = evenement?.statut === "confirme";
  // May be missing, in which case the lines simply carry no remark on stock.
  const periode = periodeSaisie(saisi, fuseau);
  const produits = indexerParId(donnees.produits);
  return (
    <>
      <ArticlesDevis
        de={de}
        quantite={({ nom }) => (estParPersonne(nom) && de.etat.getState().valeurs.invites) || 1}
        remarque={({ produitId = "" }) => {
          // A free line has no product and looks up the empty id. Like a product without a stock
          // count, it ends at the next line with no remark.
          const parc = produits.get(produitId)?.parc;
          if (!parc || !periode) return undefined;
          // Stock less the peak use by the other events over the same period; this event is left
          // out by its id, otherwise its own stored lines would be counted against it. With 200
          // chairs and a peak of 150 elsewhere, 50 are free. If the peak is above the stock, the
          // result stays at 0 and does not go negative.
          const libre = Math.max(0, parc - picUtilisationMateriel(produitId, periode, tous, evenement?._id));
          // Adds up all the lines of the same product, as two lines of 30 chairs need 60 at once.
          // A quantity not yet filled in counts as 0.
          const demande = sommeDe(saisi.lignes, (ligne) =>
            ligne.produitId === produitId ? (ligne.qte ?? 0) : 0,
          );
          // Asking for exactly what is free is fine: with 50 free, 50 gives the plain remark and
          // 51 the warning. It is a remark beside the line and stops nothing by itself.
          return demande > libre ? (
            <strong className="font-medium text-alerte">
              {traduire(
                "Seulement {libre} libres sur {parc} à ces dates : louez le complément ailleurs ou changez la date.",
                { libre, parc },
              )}
            </strong>
          ) : (
            traduire("{libre} libres sur {parc} à ces dates", { libre, parc })
          );
        }}
      />
      {confirme && (
        <Encart>{traduire("Événement confirmé : un changement du devis met à jour sa vente.")}</Encart>
      )}
      <div className="deux-champs items-start">
        <ChampDe
          de={de}
          nom="remise"
          libelle={traduire("Remise")}
          aide={
            confirme
              ? traduire("Après la confirmation, une remise se fait à l’encaissement.")
              : saisi.remise > 0 && demandeAccord(utilisateurCourant().role, "remise.appliquer")
                ? traduire("Un gérant la valide à la confirmation.")
                : undefined
          }
        >
          {(champ) => <SaisieSomme {...champ} disabled={confirme} />}
        </ChampDe>
        <ChampDe
          de={de}
          nom="caution"
          libelle={traduire("Caution")}
          aide={traduire("Rendue après l’état des lieux.")}
        >
          {(champ) => <SaisieSomme {...champ} />}
        </ChampDe>
      </div>
    </>
  );
}

/**
 * The instalments planned for the quote, proposed as a whole or added one by one. Proposing
 * replaces the entire list, including lines typed by hand, and is disabled while the total is
 * zero.
 */
function Echeancier({ de }: ProprietesPartie) {
  const { monnaie } = useReglagesCourants();
  const { aujourdhui } = useEvenements();
  const saisi = useValeurs(de, (valeurs) => valeurs);
  const { echeancier } = saisi;
  const total = totalSaisi(saisi);
  // Planned instalments less the total. For a total of 500 000 with 450 000 planned it is -50 000,
  // so the button for a new instalment offers the missing 50 000. When the plan already reaches or
  // passes the total, the new line starts at 0.
  const ecart = ecartEcheancier(saisi);
  // The list is always replaced by a new one and never altered in place, as the rows below rely on
  // comparing the entries themselves.
  const changer = (suivant: EvenementSaisi["echeancier"]) => de.changer({ echeancier: suivant });
  return (
    <SectionFormulaire titre={traduire("Échéancier")}>
      <div className="flex flex-wrap gap-2">
        <Bouton
          icone={Wand2}
          disabled={!total}
          onClick={() =>
            changer(
              proposerEcheancier(total, saisi.jourDebut, aujourdhui, 1_000 * facteurDevise(monnaie)).map(
                (une) => ({ ...une, cle: nouvelId() }),
              ),
            )
          }
        >
          {traduire("Proposer")}
        </Bouton>
        <Bouton
          icone={Plus}
          onClick={() =>
            changer([...echeancier, { cle: nouvelId(), date: aujourdhui, montant: Math.max(0, -ecart) }])
          }
        >
          {traduire("Versement")}
        </Bouton>
      </div>
      {echeancier.length === 0 && (
        <p className="text-petit text-encre-3">
          {traduire("« Proposer » : 30 % d’acompte, 40 % un mois avant, le solde une semaine avant.")}
        </p>
      )}
      {echeancier.map((une, rang) => {
        // Finds the row by the identity of its entry, not by date or amount, so two equal
        // instalments can be edited apart. The copy keeps its key, so React keeps the same row,
        // and the focus in it, while the amount is being typed.
        const remplacer = (champs: Partial<typeof une>) =>
          changer(echeancier.map((autre) => (autre === une ? { ...autre, ...champs } : autre)));
        // Counted from 1, for the labels read aloud; the rows are told apart by their key and not
        // by this number.
        const n = rang + 1;
        return (
          <div key={une.cle} className="flex items-center gap-2">
            <SaisieJour
              aria-label={traduire("Date du versement {n}", { n })}
              valeur={une.date}
              onChange={(date) => date && remplacer({ date })}
              className="w-36 shrink-0 sm:w-44"
            />
            <SaisieSomme
              aria-label={traduire("Montant du versement {n}", { n })}
              valeur={une.montant}
              onChange={(montant) => remplacer({ montant })}
            />
            <BoutonIcone
              icone={X}
              libelle={traduire("Retirer le versement {n}", { n })}
              onClick={() => changer(echeancier.filter((autre) => autre !== une))}
            />
          </div>
        );
      })}
      {echeancier.length > 0 && ecart !== 0 && (
        <p className={classes("text-petit", ecart > 0 ? "text-danger" : "text-alerte")}>
          {traduire("Versements prévus : {prevu} pour un total de {total}.", {
            prevu: montantDansPhrase(total + ecart),
            total: montantDansPhrase(total),
          })}
        </p>
      )}
    </SectionFormulaire>
  );
}

/**
 * Holds the hall or the equipment until a chosen day. Drawn only while the event is not confirmed.
 * Switching it off changes the switch alone: the date stays among the form's values and is shown
 * again if the option is switched back on.
 */
function Option({ de }: ProprietesPartie) {
  const { aujourdhui } = useEvenements();
  const option = useValeurs(de, (valeurs) => valeurs.option);
  // Changes the wording only: with a hall it is the hall that is held, without one it is the
  // equipment.
  const salle = useValeurs(de, ({ salleId }) => !!salleId);
  return (
    <>
      <InterrupteurAide
        titre={traduire("Poser une option")}
        aide={
          salle
            ? traduire(
                "La salle est tenue pour ce client jusqu’à la date choisie ; sans confirmation, elle se libère.",
              )
            : traduire(
                "Le matériel est réservé pour ce client jusqu’à la date choisie ; sans confirmation, il se libère.",
              )
        }
        actif={option}
        onChange={(choix) => de.changer({ option: choix })}
      />
      {option && (
        <ChampDe de={de} nom="optionJusquau" libelle={traduire("Option jusqu’au")}>
          {({ valeur, onChange }) => (
            <SaisieJour
              valeur={valeur}
              min={aujourdhui}
              onChange={(jour) => jour && onChange(jour)}
              className="w-44"
            />
          )}
        </ChampDe>
      )}
    </>
  );
}
