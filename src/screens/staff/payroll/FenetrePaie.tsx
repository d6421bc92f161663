/*
 * Shows one employee's pay for a month and takes it from draft to validated to paid. A draft
 * offers the entry fields and can be validated, after a confirmation if reservePaie has an
 * objection; a validated pay can be cancelled or, when its net is positive, paid out. Validation
 * and cancelling go through one helper that notifies and rereads the local data, while payment is
 * left to its own window. AvisPaie gathers the notices placed above the figures.
 */
import { CheckCheck, HandCoins, Printer } from "lucide-react";
import { useState } from "react";
import { relireDonnees } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { dateCourte, dateLongue, jourDansFuseau, nomMois } from "@/core/settings/fuseaux";
import { decalerMois, moisDe } from "@/core/settings/jours";
import { reglagesEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { imprimerPageHtml } from "@/devices/output/imprimerPageHtml";
import { htmlBulletinPaie } from "@/devices/pages/bulletinPaie";
import { styleRh } from "@/devices/pages/documentRh";
import { avancesARetenir, retenuAnnule } from "@/domain/staff/avances";
import type { ElementsPaie } from "@/domain/staff/calculerPaie";
import { salairesEmploye } from "@/domain/staff/donneesPersonnel";
import { PERIODES_SALAIRE } from "@/domain/staff/libellesPersonnel";
import { reservePaie, statutPaie } from "@/domain/staff/paies";
import { brutDepuisValidation } from "@/domain/staff/projeterPaie";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { TotalSaisi } from "@/ui/blocks/Totaux";
import { FenetreConfirmation } from "@/ui/forms/FenetreConfirmation";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useEcriture } from "@/ui/forms/useEcriture";
import type { Ton } from "@/ui/theme/classes";
import { annulerPaie, enregistrerPaie } from "@/writers/staff/paies";
import { PhotoEmploye } from "../employee/PhotoEmploye";
import { usePersonnel } from "../usePersonnel";
import { AvancesDuMois } from "./AvancesDuMois";
import { BilanMois } from "./BilanMois";
import { CalculPaie } from "./CalculPaie";
import { texteVersements } from "./colonnesPaie";
import { ElementsDuMois } from "./ElementsDuMois";
import { FenetreVersement } from "./FenetreVersement";
import type { PaieAffichee } from "./paiesAffichees";

/**
 * Typed elements belong to the caller and come back through onElements, so this window holds no
 * copy of them.
 */
export interface ProprietesPaie {
  paie: PaieAffichee;
  /** What was typed for the month. */
  elements: ElementsPaie;
  onElements: (elements: ElementsPaie) => void;
}

/**
 * The keys are the answers reservePaie can give. The texts are functions, so the translation is
 * looked up when the question is displayed.
 */
const RESERVES = {
  enCours: () =>
    traduire("Le mois n’est pas fini : ce qui sera pointé après la validation ne sera pas payé."),
  nulle: () => traduire("Cette paie ne verse rien : le salaire brut est nul."),
};

/** One person's pay of a month: typed, validated, paid. */
export function FenetrePaie({ onFermer, ...proprietes }: ProprietesPaie & { onFermer: () => void }) {
  const { paie, elements, onElements } = proprietes;
  // retenue is the validated record and is absent while the pay is a draft. Its presence hides the
  // entry fields and turns the preview button into the one for the payslip.
  const { employe, ligne, retenue } = paie;
  const { aujourdhui } = usePersonnel();
  // At most one window is open over the panel, and undefined means none.
  const [fenetre, setFenetre] = useState<"versement" | "question">();
  const { occupe, ecrire } = useEcriture();
  const { nom, poste } = employe;
  const periode = nomMois(ligne.mois);
  const statut = statutPaie(retenue);
  const reserve = reservePaie(employe, ligne, aujourdhui);

  /** Busy until the screen knows what was written. */
  const faire = async (agir: () => Promise<unknown>, succes: string) => {
    // A failed write skips the success message but not the reread, since the screen has to match
    // the stored data in either case. The error then goes on to the caller.
    try {
      await agir();
      notifier(succes, { detail: nom });
    } finally {
      await relireDonnees();
    }
  };
  // The id is made inside the action, so each attempt to validate gets a new one.
  const valider = () =>
    faire(() => enregistrerPaie(ligne, nom, auteurCourant(), nouvelId()), traduire("Paie validée"));
  // The button for this shows only in the "validee" status, so a pay already paid out cannot be
  // cancelled from here.
  const annuler = () =>
    faire(
      async () => retenue && annulerPaie(retenue.paie, nom, auteurCourant()),
      traduire("Validation annulée"),
    );
  // Works for a draft as well: valide tells the page whether a validated record stands behind the
  // figures, and the same page serves as preview and payslip.
  const imprimer = () => {
    const reglages = reglagesEtablissement();
    imprimerPageHtml(
      traduire("Bulletin de paie · {nom} · {mois}", { nom, mois: periode }),
      styleRh(reglages),
      htmlBulletinPaie({ employe, ligne, periode, valide: !!retenue }, reglages),
    );
  };

  // The status decides the buttons. A draft can be printed or validated; a validated pay can be
  // cancelled, printed and, with a net above 0, paid; a paid one can only be printed. A net of 0
  // or less can thus be validated but offers no payment.
  return (
    <Fenetre
      forme="panneau"
      taille="xl"
      titre={traduire("Paie de {nom}", { nom })}
      description={joindre(periode, poste)}
      vignette={<PhotoEmploye employeId={employe.id} nom={nom} taille="lg" />}
      retenue={occupe}
      onFermer={onFermer}
      pied={
        <>
          <TotalSaisi libelle={traduire("Net à payer")} montant={ligne.net} />
          {statut === "validee" && (
            <Bouton variante="fantome" disabled={occupe} onClick={() => void ecrire(annuler)}>
              {traduire("Annuler la validation")}
            </Bouton>
          )}
          <Bouton icone={Printer} onClick={imprimer}>
            {retenue ? traduire("Bulletin de paie") : traduire("Aperçu du bulletin")}
          </Bouton>
          {statut === "projet" && (
            <Bouton
              variante="principal"
              icone={CheckCheck}
              chargement={occupe}
              onClick={() => (reserve ? setFenetre("question") : void ecrire(valider))}
            >
              {traduire("Valider la paie")}
            </Bouton>
          )}
          {statut === "validee" && ligne.net > 0 && (
            <Bouton variante="principal" icone={HandCoins} onClick={() => setFenetre("versement")}>
              {traduire("Verser le salaire")}
            </Bouton>
          )}
        </>
      }
    >
      <AvisPaie {...paie} />
      {!retenue && <ElementsDuMois paie={paie} elements={elements} onElements={onElements} />}
      <AvancesDuMois paie={paie} />
      <SectionFormulaire titre={traduire("Présences du mois")}>
        <BilanMois presence={ligne.presence} />
      </SectionFormulaire>
      <SectionFormulaire titre={traduire("Calcul")}>
        <CalculPaie ligne={ligne} />
      </SectionFormulaire>
      {fenetre === "versement" && retenue && (
        <FenetreVersement employe={employe} paie={retenue.paie} onFermer={() => setFenetre(undefined)} />
      )}
      {fenetre === "question" && reserve && (
        <FenetreConfirmation
          titre={traduire("Valider la paie de {nom} dès maintenant ?", { nom })}
          description={RESERVES[reserve]()}
          confirmer={traduire("Valider la paie")}
          agir={async () => {
            // The question closes only once validation has ended. If that throws, the next line is
            // not reached and the question stays open.
            await valider();
            setFenetre(undefined);
          }}
          onFermer={() => setFenetre(undefined)}
        />
      )}
    </Fenetre>
  );
}

/** What is to be known before the figures. */
function AvisPaie({ employe, ligne, retenue, oublies, departsManquants }: PaieAffichee) {
  const personnel = usePersonnel();
  const { donnees, fuseau, aujourdhui } = personnel;
  const statut = statutPaie(retenue);
  // Older months may rest on rules of an older version.
  const recente = ligne.mois >= decalerMois(moisDe(aujourdhui), -1);
  // The gross is worked out again only for a validated pay of the current or the previous month:
  // in March, February is compared and January is not. The result counts as a difference when it
  // is a number.
  const brut = retenue && recente && brutDepuisValidation(donnees, employe, retenue.paie, personnel);
  // Filled when the month was paid more than once. It then replaces the plain notice that the
  // salary was paid.
  const versements = retenue && texteVersements(retenue);
  // The amount of advances that this month's pay took back although they were cancelled
  // afterwards; above 0, it is owed to the employee.
  const annulees = retenuAnnule(avancesARetenir(donnees, employe.id, ligne.mois, fuseau));
  // Half of the month was paid otherwise, or the record already tells what the next ones will bring.
  const augmentation =
    !retenue && salairesEmploye(donnees, employe.id).find(({ depuis }) => depuis > `${ligne.mois}-01`);
  // Each entry pairs a tone with a text, or with a falsy value when its condition fails, and the
  // order here is the order on screen. The recomputed gross is tested with typeof because 0 is a
  // valid result that must still be reported. Salary and hiring dates are compared strictly with
  // the first of the month: a start on the 1st covers the whole month and needs no notice, a start
  // on the 2nd gets one.
  const avis: readonly (readonly [Ton, string | false | undefined])[] = [
    ["succes", statut === "versee" && !versements && traduire("Salaire versé.")],
    [
      "danger",
      versements &&
        traduire("Ce mois a été payé plus d’une fois, sur des appareils sans connexion. {versements}.", {
          versements,
        }),
    ],
    [
      "info",
      statut === "validee" &&
        traduire("Paie validée : ses chiffres sont figés. Annulez la validation pour la corriger."),
    ],
    [
      "alerte",
      oublies.length > 0 &&
        traduire(
          "Saisi trop tard pour cette paie, validée entre-temps sur un autre appareil : {elements}. Annulez la validation pour l’ajouter, ou comptez-le le mois prochain.",
          {
            elements: oublies
              .map(({ libelle, montant }) => `${libelle} ${formaterMontant(montant)}`.trim())
              .join(", "),
          },
        ),
    ],
    [
      "alerte",
      typeof brut === "number" &&
        traduire(
          "Pointages, absences ou salaire ont changé depuis la validation : le brut serait de {montant}.",
          { montant: formaterMontant(brut) },
        ),
    ],
    [
      "alerte",
      annulees > 0 &&
        traduire("Une avance retenue ici a été annulée depuis : {montant} à rendre à l’employé.", {
          montant: formaterMontant(annulees),
        }),
    ],
    [
      "info",
      augmentation &&
        traduire("{salaire} à partir du {date} : les jours d’avant sont payés à l’ancien salaire.", {
          salaire: `${formaterMontant(augmentation.montant)} ${PERIODES_SALAIRE[augmentation.periode]}`,
          date: dateLongue(augmentation.depuis),
        }),
    ],
    [
      "info",
      employe.salaire.periode === "mois" &&
        employe.contrat.debut > `${ligne.mois}-01` &&
        traduire("Embauche le {date} : le salaire de ce mois compte à partir de ce jour.", {
          date: dateLongue(employe.contrat.debut),
        }),
    ],
    [
      "alerte",
      departsManquants.length > 0 &&
        traduire("Départs non pointés, dont les heures manquent : {jours}.", {
          jours: departsManquants.map((arrivee) => dateCourte(jourDansFuseau(arrivee, fuseau))).join(", "),
        }),
    ],
  ];
  // Keeps only the entries whose condition held.
  const dits = avis.filter(([, texte]) => texte);
  // With nothing to say, the container is left out too, so its margin does not push the figures
  // down.
  if (!dits.length) return null;
  return (
    <div className="mb-5 flex flex-col gap-2">
      {dits.map(([ton, texte], rang) => (
        <Encart key={rang} ton={ton}>
          {texte}
        </Encart>
      ))}
    </div>
  );
}
