/*
 * Shows one workshop job in a side panel and lets the user move it forward. The window is given an
 * id, not a job: it finds the job in the local lists on each render, so a write has to be followed
 * by relireDonnees before new values can show. The body holds the assignment, the details and the
 * accounts, each computed from the same job. The footer turns the steps allowed by the status into
 * buttons. Payment and handover go on in other windows, reached through `ouvrir`.
 */
import { Ellipsis, HandCoins, Pencil, Printer, Tag, Wrench } from "lucide-react";
import { useState } from "react";
import { aDroit } from "@/core/access/droits";
import { nomUtilisateur } from "@/core/access/roles";
import { relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant, utilisateurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduireStocke } from "@/core/i18n/traduire";
import { formaterMontant, montantDansPhrase } from "@/core/settings/formats";
import { dateLongue } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { ArticlesConvenus } from "@/dialogs/payments/ArticlesConvenus";
import { LignesVersees } from "@/dialogs/payments/LignesVersees";
import { TropPercu } from "@/dialogs/payments/TropPercu";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { comptesTravail, lignesTravail } from "@/domain/workshop/comptesTravail";
import { messageDevisTravail, messageObjetPret } from "@/domain/workshop/messagesTravail";
import {
  estDepot,
  libelleStatutTravail,
  libellesActionsTravail,
  motsDepot,
  suitesTravail,
  TONS_STATUT_TRAVAIL,
} from "@/domain/workshop/suiviTravail";
import { type EtatTravail, travauxEtat } from "@/domain/workshop/travaux";
import { MenuActions } from "@/ui/blocks/ActionsPage";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { LigneInfo } from "@/ui/blocks/CadreCarte";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { Pastille } from "@/ui/blocks/Pastille";
import { Champ } from "@/ui/forms/Champ";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useEcriture } from "@/ui/forms/useEcriture";
import {
  type ChampsTravail,
  etapeTravail,
  modifierTravail,
  ouvrirVenteTravail,
} from "@/writers/workshop/travaux";
import { ChoixTechnicien } from "./ChoixTechnicien";
import { decrireTravail } from "./decrireTravail";
import type { SuiteAtelier } from "./fenetres";
import { imprimerEtiquettes, imprimerFicheDepot } from "./papiersTravail";
import { attendCaisse, remettreObjet } from "./remettreObjet";

/**
 * Taken from what suitesTravail returns, so a step added there is known here without a second list
 * to keep in line.
 */
type Suite = ReturnType<typeof suitesTravail>[number];

/** A job: what was left, what it costs, and the next step. */
export function FenetreTravail({ travailId, ouvrir, onFermer }: { travailId: string } & SuiteAtelier) {
  const donnees = useListes();
  const { secteur } = useReglagesCourants();
  // Looked up afresh on each render, so the panel and its children share one current state of the
  // job.
  const travail = indexerParId(travauxEtat(donnees)).get(travailId);
  // An id that matches no job draws no window at all. The hooks stand above this line because
  // React needs them called in the same order on each render.
  if (!travail) return null;
  const { numero, objet, reference, statut, client } = travail;
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={Wrench}
      titre={joindre(numero, objet)}
      description={joindre(reference, client.nom, client.telephone && formaterTelephone(client.telephone))}
      onFermer={onFermer}
      pied={<Etapes travail={travail} ouvrir={ouvrir} />}
    >
      <div className="flex flex-col gap-5">
        <div className="flex flex-wrap items-center justify-between gap-2">
          <Pastille ton={TONS_STATUT_TRAVAIL[statut]}>
            {libelleStatutTravail(statut, estDepot(secteur))}
          </Pastille>
          <span className="flex flex-wrap gap-2">
            <Bouton taille="sm" icone={Printer} onClick={() => imprimerFicheDepot(travail)}>
              {traduire("Fiche de dépôt")}
            </Bouton>
            <Bouton taille="sm" icone={Tag} onClick={() => imprimerEtiquettes(travail)}>
              {traduire("Étiquettes")}
            </Bouton>
            {statut !== "retire" && statut !== "abandonne" && (
              <Bouton taille="sm" icone={Pencil} onClick={() => ouvrir({ genre: "saisie", travailId })}>
                {traduire("Modifier")}
              </Bouton>
            )}
          </span>
        </div>
        {!travail.finiLe && <Affectation travail={travail} />}
        <Renseignements travail={travail} />
        <Comptes travail={travail} ouvrir={ouvrir} />
      </div>
    </Fenetre>
  );
}

/** Who works on it, and where it is kept, change from day to day. */
function Affectation({ travail }: { travail: EtatTravail }) {
  const { secteur } = useReglagesCourants();
  const { ecrire } = useEcriture();
  // A draft, so that typing does not write to the job. It is filled once, on mount: a later change
  // of the stored place does not replace what stands in the field.
  const [emplacement, setEmplacement] = useState(travail.emplacement ?? "");
  // Shared by the technician choice and the storage place. Callers pass only the fields that
  // change; a field passed as undefined replaces the old value and so clears it.
  const changer = (champs: Partial<ChampsTravail>) =>
    ecrire(async () => {
      // The writer gets the whole job before and after. With { emplacement: "B2" }, `apres` is the
      // same job with that one field replaced, so the difference between the two is just what the
      // user touched.
      await modifierTravail(
        travail._id,
        { avant: travail, apres: { ...travail, ...champs } },
        auteurCourant(),
      );
      // Awaited after the write, so the re-read lists can include it. If the write rejects, this
      // is not reached.
      await relireDonnees();
    });
  // Saves the draft on leaving the field or on Enter. " B2 " is stored as "B2", and a field of
  // spaces alone becomes undefined, which removes the place.
  const ranger = () => changer({ emplacement: emplacement.trim() || undefined });
  return (
    <div className="deux-champs">
      <Champ libelle={traduire("Confié à")}>
        <ChoixTechnicien
          valeur={travail.technicienId ?? ""}
          onChange={(technicienId) => changer({ technicienId: technicienId || undefined })}
        />
      </Champ>
      {(estDepot(secteur) || travail.emplacement) && (
        <Champ libelle={traduire("Rangé à")}>
          <SaisieTexte
            valeur={emplacement}
            onChange={setEmplacement}
            onBlur={ranger}
            onKeyDown={({ key }) => key === "Enter" && ranger()}
            maxLength={40}
          />
        </Champ>
      )}
    </div>
  );
}

/**
 * Lists label and value pairs, and leaves out the ones with a falsy value, so a detail nobody
 * entered takes no row. The technician and the place appear here only once the job is finished;
 * until then Affectation shows them as fields to edit.
 */
function Renseignements({ travail }: { travail: EtatTravail }) {
  const donnees = useListes();
  const { secteur } = useReglagesCourants();
  const { technicienId, promisLe, garantieJours } = travail;
  const { vehicule, mesures, rappel } = decrireTravail(travail);
  const fini = !!travail.finiLe;
  // Conditions are written into the values themselves: false, undefined and empty text all drop
  // the row. The `!!` on garantieJours makes 0 days false, where a bare 0 would not fit the
  // declared type.
  const lignes: readonly (readonly [string, string | undefined | false])[] = [
    [traduire("Travail demandé"), travail.probleme],
    [traduire("Promis pour le"), promisLe && dateLongue(promisLe)],
    [traduire("Confié à"), fini && technicienId && nomUtilisateur(donnees, technicienId)],
    [traduire("Rangé à"), fini && travail.emplacement],
    [motsDepot(secteur).objet, vehicule],
    [traduire("État à l’arrivée"), travail.etat],
    [traduire("Laissé avec"), travail.accessoires],
    [traduire("Code de déverrouillage"), travail.code],
    [traduire("Mesures"), mesures],
    [
      traduire("Garantie du travail"),
      !!garantieJours && traduire("{n} jours après le retrait", { n: garantieJours }),
    ],
    [traduire("Prochain entretien"), rappel],
    [traduire("Note"), travail.note],
  ];
  // The label serves as React key, so no two rows may share one, including the word motsDepot
  // gives for the object in this sector.
  return (
    <dl className="divide-y divide-trait">
      {lignes.map(
        ([libelle, valeur]) => valeur && <LigneInfo key={libelle} libelle={libelle} valeur={valeur} />,
      )}
    </dl>
  );
}

/**
 * Shows what was agreed, what was paid and what is left, then offers the payment that fits the
 * moment: a deposit before collection, the remaining debt after it.
 */
function Comptes({ travail, ouvrir }: { travail: EtatTravail } & Pick<SuiteAtelier, "ouvrir">) {
  const donnees = useListes();
  const { occupe, ecrire } = useEcriture();
  const { total, paye, reste, tropPercu, regle } = comptesTravail(donnees, travail);
  const { _id: travailId, statut, fait, rendu } = travail;
  const lignes = lignesTravail(donnees, travail);
  // The discount is not read from the job but deduced: lines worth 3,000 and 2,000 with a total of
  // 4,500 give 500. The same gap is labelled as given back without billing when `rendu` is set,
  // with its reason and who approved it.
  const remise = sommeDe(lignes, montantLigne) - total;
  // Without this right the amount due is still shown, but as a sentence sending the client to the
  // till instead of a button.
  const encaisse = aDroit(utilisateurCourant().role, "commande.encaisser");
  const retire = statut === "retire";
  // Before collection, an unsettled job can be paid if its work was done, whatever its status, or
  // if it was neither given up nor refused. A refused job with `fait` false therefore offers
  // nothing.
  const aVenir = !regle && (fait || (statut !== "abandonne" && statut !== "refuse"));
  // What a device out of touch had added is still owed once the object has gone.
  const du = reste > 0 && (retire ? !!travail.commandeId : aVenir);
  // A job with neither lines nor a total has no accounts to show. A total without lines still gets
  // the block.
  if (!lignes.length && !total) return null;
  const encaisser = () =>
    ecrire(async () => {
      // The payment window needs the id of an order, so the sale has to be opened and awaited
      // first.
      const commandeId = await ouvrirVenteTravail(travail, auteurCourant());
      // Once the object is collected there is no deposit any more: `acompte` is false and the
      // payment is for what is still owed.
      ouvrir({ genre: "encaissement", travailId, commandeId, acompte: !retire });
    });
  // The remainder has its own row only after a partial payment. With a total of 5,000 and 2,000
  // paid it shows 3,000; with nothing paid it would only repeat the total.
  return (
    <section className="rounded-xl bg-surface-2 p-4">
      <ArticlesConvenus lignes={lignes} />
      <dl className="mt-3 border-t border-trait pt-2">
        {remise > 0 && (
          <LigneInfo
            libelle={rendu ? traduire("Rendu sans facturer") : traduire("Remise")}
            valeur={`− ${formaterMontant(remise)}`}
          />
        )}
        {remise > 0 && rendu?.motif && (
          <LigneInfo
            libelle={traduireStocke(rendu.motif)}
            valeur={nomUtilisateur(donnees, rendu.valideParId)}
          />
        )}
        <LigneInfo libelle={traduire("Total")} valeur={formaterMontant(total)} />
        {paye > 0 && <LignesVersees paye={paye} commandeId={travail.commandeId} />}
        {reste > 0 && reste < total && (
          <LigneInfo libelle={traduire("Reste")} valeur={formaterMontant(reste)} />
        )}
      </dl>
      <TropPercu tropPercu={tropPercu} commandeId={travail.commandeId} />
      {du && (
        <div className="mt-2">
          {encaisse ? (
            <Bouton icone={HandCoins} chargement={occupe} onClick={encaisser}>
              {retire ? traduire("Encaisser") : traduire("Encaisser un acompte")}
            </Bouton>
          ) : (
            <p className="text-petit text-encre-3">
              {traduire("À régler à la caisse : {reste}", { reste: montantDansPhrase(reste) })}
            </p>
          )}
        </div>
      )}
    </section>
  );
}

/** The usual next step as the main button, the others in a menu. */
function Etapes({ travail, ouvrir }: { travail: EtatTravail } & Pick<SuiteAtelier, "ouvrir">) {
  const donnees = useListes();
  const { secteur, nom: etablissement } = useReglagesCourants();
  const { occupe, ecrire } = useEcriture();
  const { statut, client, total } = travail;
  const libelles = libellesActionsTravail(estDepot(secteur));
  const suites = suitesTravail(statut, estDepot(secteur));

  // Runs a step from the main button, the menu or the quote link. The notice comes last, so a
  // write or a re-read that rejects announces nothing.
  const agir = (etape: Suite) =>
    ecrire(async () => {
      // Collection does not simply record a step: remettreObjet may open the return or payment
      // window instead, and it does its own re-read and notice when it finishes the job.
      if (etape === "retire") return remettreObjet(travail, ouvrir);
      await etapeTravail(travail, etape, auteurCourant());
      await relireDonnees();
      notifier(libelles[etape], { detail: joindre(travail.numero, travail.objet) });
    });

  // The order given by suitesTravail decides the layout: the first step becomes the main button
  // and the rest go to the menu. With no step left, `premiere` is undefined and neither is drawn.
  const [premiere, ...autres] = suites;
  const formater = formaterMontant;
  // Offered only while the quote is among the allowed steps and there is an amount to quote.
  // Following the link also records the "devis" step.
  const devis =
    suites.includes("devis") &&
    total > 0 &&
    lienWhatsApp(client.telephone, messageDevisTravail(travail, { etablissement, formater }));
  // Tells the client the object is ready, with what remains to pay taken from the current
  // accounts. Unlike the quote, following this link records nothing.
  const pret =
    statut === "pret" &&
    lienWhatsApp(
      client.telephone,
      messageObjetPret(travail, { etablissement, formater, reste: comptesTravail(donnees, travail).reste }),
    );
  // The main button disappears when collection comes next but attendCaisse holds it back: the work
  // is done, money is due and this user may not take payments.
  return (
    <>
      {autres.length > 0 && (
        <MenuActions
          libelle={traduire("Autres étapes")}
          icone={Ellipsis}
          actions={autres.map((etape) => ({
            libelle: libelles[etape],
            icone: Wrench,
            inactif: occupe,
            agir: () => void agir(etape),
          }))}
        />
      )}
      {devis && (
        <BoutonWhatsApp href={devis} taille="md" onClick={() => void agir("devis")}>
          {traduire("Envoyer le devis")}
        </BoutonWhatsApp>
      )}
      {pret && (
        <BoutonWhatsApp href={pret} taille="md">
          {traduire("Prévenir le client")}
        </BoutonWhatsApp>
      )}
      {premiere && !(premiere === "retire" && attendCaisse(donnees, travail)) && (
        <Bouton variante="principal" className="grow" chargement={occupe} onClick={() => void agir(premiere)}>
          {libelles[premiere]}
        </Bouton>
      )}
    </>
  );
}
