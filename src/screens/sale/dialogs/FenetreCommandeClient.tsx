/*
 * Asks how a cart is to be set aside for a customer: pickup, delivery, or a reservation paid by
 * deposits. One form holds the values of the three cases, and the chosen `forme` decides which
 * fields are shown, which are checked and which are handed to `onValider`. The visible part is
 * split between `ChampsRendezVous`, for a day and time, and `ChampsMiseDeCote`, for a due date and
 * deposit. Switching back and forth keeps what was typed, as hidden values are dropped only when
 * saving.
 */
import { PackageCheck, Store, Truck } from "lucide-react";
import type { Jour } from "@/core/data/documents/formes";
import type { CommandeClient } from "@/core/data/documents/ventes";
import { maintenantServeur } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { jourLocal } from "@/core/settings/dates";
import { formaterMontant, formaterPourcentage } from "@/core/settings/formats";
import { heureLocaleVersIso } from "@/core/settings/fuseaux";
import { decalerJour } from "@/core/settings/jours";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import {
  ChampsClient,
  clientSaisi,
  type SaisieClient,
  verifierClient,
} from "@/dialogs/customers/ChampsClient";
import type { ClientDeCompte } from "@/domain/customers/comptesClients";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import type { Formulaire } from "@/ui/forms/formulaire";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { SaisieHeure, SaisieJour } from "@/ui/forms/SaisieMoment";
import { SaisieSomme } from "@/ui/forms/SaisieMontant";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";

/**
 * Choice made on screen, wider than the saved `mode`: "cote" is saved as a "retrait" that carries
 * an `echeance`.
 */
type Forme = "retrait" | "livraison" | "cote";

/** What the cashier asks to set aside. */
export type SaisieCommandeClient = Pick<CommandeClient, "mode" | "client" | "heure" | "echeance" | "note"> & {
  /** Deposit to take now. */
  acompte?: number;
};

/**
 * Days allowed by default to finish paying. It equals the "2 semaines" shortcut, so that shortcut
 * matches the starting value.
 */
const ECHEANCE_DEFAUT = 14;

/** Round amounts that people pay as a deposit. */
const acomptesProposes = (total: number): { part: number; montant: number }[] =>
  [25, 30, 50].map((part) => ({ part, montant: Math.ceil((total * part) / 10_000) * 100 }));

interface Proprietes {
  /** What the cart will cost. */
  total: number;
  /**
   * Customer already attached to the sale, used only to fill in the name and telephone at the
   * start.
   */
  clientVente?: Pick<ClientDeCompte, "nom" | "telephone">;
  /** A failure keeps the dialog open. */
  onValider: (saisie: SaisieCommandeClient) => unknown;
  onFermer: () => void;
}

/**
 * Values of the three forms together. A field that does not concern the current `forme` still
 * holds a value, so code reading it must look at `forme` first.
 */
interface Saisies extends SaisieClient {
  forme: Forme;
  /**
   * Day of pickup or delivery; ignored for "cote".
   */
  jour: Jour;
  /**
   * Empty when no time was asked for.
   */
  heure: string;
  /**
   * Last day to finish paying; used for "cote" only.
   */
  echeance: Jour;
  /**
   * 0 means no deposit; used for "cote" only.
   */
  acompte: number;
  note: string;
}

/**
 * Gives one entry per field, holding a message or a falsy value when the field is fine. Each rule
 * is tied to the `forme` that shows its field, otherwise a hidden field could block the form with
 * a message nobody sees.
 */
function verifier(saisie: Saisies, total: number) {
  const { forme, jour, echeance, acompte, telephone } = saisie;
  const cote = forme === "cote";
  // The flag tells the shared customer check that this is a delivery.
  const client = verifierClient(saisie, forme === "livraison");
  // The shared messages come first, then this form's own rules override some keys. For the
  // telephone, a message of the shared check wins; failing that, a reservation also requires a
  // number. A deposit equal to the total passes: with a total of 5000, 5000 is accepted and 5001
  // is refused.
  return {
    ...client,
    telephone:
      client.telephone || (cote && !telephone.trim() && traduire("Indiquez le téléphone du client.")),
    jour: !cote && !jour && traduire("Choisissez le jour."),
    echeance: cote && !echeance && traduire("Choisissez le jour."),
    acompte: cote && acompte > total && traduire("L’acompte dépasse le total."),
  };
}

/** Sets a cart aside: to be picked up, delivered, or kept until it is paid. */
export function FenetreCommandeClient({ total, clientVente, onValider, onFermer }: Proprietes) {
  // Reference day for the starting values, the earliest selectable day and the shortcuts, taken
  // from the server clock rather than the device clock.
  const aujourdhui = jourLocal(maintenantServeur());
  const formulaire = useFormulaire<Saisies>({
    depart: () => ({
      forme: "retrait",
      nom: clientVente?.nom ?? "",
      telephone: clientVente?.telephone ?? "",
      adresse: "",
      jour: aujourdhui,
      heure: "",
      echeance: decalerJour(aujourdhui, ECHEANCE_DEFAUT),
      acompte: 0,
      note: "",
    }),
    // Wraps the check to hand it the total, which is a prop and not a form value.
    verifier: (saisie) => verifier(saisie, total),
    // Returns what `onValider` returns, so a promise and its failure reach the form instead of
    // being lost here.
    enregistrer: (saisie) => {
      const { forme, jour, heure, echeance, acompte } = saisie;
      const cote = forme === "cote";
      const note = saisie.note.trim();
      // Decides whether a moment is worth saving. Today without a time saves none, as nothing
      // particular was asked. Today at 15:30 saves that time, and tomorrow without a time saves
      // tomorrow at 00:00, so the day is not lost. A reservation never has one.
      const avecHeure = !cote && (heure !== "" || jour !== aujourdhui);
      // Keys without meaning for the chosen form are left out instead of being set to undefined, 0
      // or "". The day and time are read in the time zone of the shop, so a device set to another
      // zone gives the same moment.
      return onValider({
        mode: forme === "livraison" ? "livraison" : "retrait",
        client: clientSaisi(saisie, forme === "livraison"),
        ...(avecHeure && { heure: heureLocaleVersIso(jour, heure || "00:00", fuseauEtablissement()) }),
        ...(cote && { echeance }),
        ...(cote && acompte > 0 && { acompte }),
        ...(note && { note }),
      });
    },
  });
  const forme = useValeurs(formulaire, (saisie) => saisie.forme);
  // Needed outside the fields because the submit button announces the deposit.
  const verse = useValeurs(formulaire, (saisie) => saisie.acompte);
  const cote = forme === "cote";
  const livraison = forme === "livraison";

  const montant = formaterMontant(total);
  // The button says what will happen: set the cart aside, reserve without money, or reserve and
  // take the amount shown. The deposit counts only for "cote", since its value survives a change
  // of form.
  const libelleValider = () => {
    if (!cote) return traduire("Mettre de côté pour ce client");
    if (!verse) return traduire("Réserver sans acompte");
    return `${traduire("Réserver et encaisser l’acompte")} · ${formaterMontant(verse)}`;
  };

  return (
    <Fenetre
      taille="xl"
      titre={cote ? traduire("Mise de côté") : traduire("Commande d’un client")}
      description={
        cote
          ? traduire(
              "Les articles ({montant}) sont réservés pour ce client jusqu’à l’échéance ; il verse des acomptes, puis les emporte une fois soldés.",
              { montant },
            )
          : traduire(
              "Le panier ({montant}) est mis de côté pour ce client : préparez-le, prévenez-le, encaissez au retrait ou à la livraison.",
              { montant },
            )
      }
      icone={PackageCheck}
      onFermer={onFermer}
      pied={
        <PiedFormulaire de={formulaire} taille="lg">
          {libelleValider()}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire} className="flex flex-col gap-4">
        <GroupeChoix<Forme>
          libelle={traduire("Retrait, livraison ou mise de côté")}
          valeur={forme}
          onChoisir={(choisie) => formulaire.changer({ forme: choisie })}
          className="sm:grid-cols-3"
          options={[
            { id: "retrait", libelle: traduire("Retrait en boutique"), icone: Store },
            { id: "livraison", libelle: traduire("Livraison"), icone: Truck },
            { id: "cote", libelle: traduire("Mise de côté avec acompte"), icone: PackageCheck },
          ]}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <ChampsClient
            de={formulaire}
            livraison={livraison}
            libelleTelephone={forme === "retrait" ? traduire("Téléphone (pour le prévenir)") : undefined}
            aideTelephone={cote ? traduire("Pour le reçu et les relances par WhatsApp.") : undefined}
          />
        </div>
        {cote ? (
          <ChampsMiseDeCote de={formulaire} total={total} aujourdhui={aujourdhui} />
        ) : (
          <ChampsRendezVous de={formulaire} livraison={livraison} aujourdhui={aujourdhui} />
        )}
        <ChampDe de={formulaire} nom="note" libelle={traduire("Note")}>
          {(champ) => (
            <SaisieTexte
              {...champ}
              placeholder={
                cote
                  ? traduire("Ex. : à retoucher, essayage samedi")
                  : traduire("Ex. : payé par MoMo, sac de 25 kg")
              }
            />
          )}
        </ChampDe>
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * What the two interchangeable parts of the form share; both write into the same form values.
 */
interface ProprietesPartie {
  de: Formulaire<Saisies>;
  aujourdhui: Jour;
}

/**
 * Fields of a reservation. The due date cannot be picked before today, and "1 mois" means 30 days,
 * not a calendar month. Deposit shortcuts are rounded up to the next hundred by
 * `acomptesProposes`: for a total of 12500, 25 % is 3125, computed as ceil(31.25) × 100 = 3200,
 * and 50 % gives 6300. The label therefore shows the rounded amount beside the percentage, and the
 * same amount is what goes into the field.
 */
const ChampsMiseDeCote = ({ de, aujourdhui, total }: ProprietesPartie & { total: number }) => (
  <div className="grid gap-4 sm:grid-cols-2">
    <ChampDe groupe de={de} nom="echeance" libelle={traduire("À solder au plus tard le")}>
      {(champ) => (
        <>
          <SaisieJour {...champ} aria-label={traduire("À solder au plus tard le")} min={aujourdhui} />
          <ChoixRapides
            className="mt-2"
            actif={champ.valeur}
            onChoisir={champ.onChange}
            options={[
              { libelle: traduire("1 semaine"), valeur: decalerJour(aujourdhui, 7) },
              { libelle: traduire("2 semaines"), valeur: decalerJour(aujourdhui, 14) },
              { libelle: traduire("1 mois"), valeur: decalerJour(aujourdhui, 30) },
            ]}
          />
        </>
      )}
    </ChampDe>
    <ChampDe groupe de={de} nom="acompte" libelle={traduire("Acompte versé maintenant")}>
      {({ valeur, onChange }) => (
        <>
          <SaisieSomme
            aria-label={traduire("Acompte versé maintenant")}
            valeur={valeur}
            onChange={onChange}
          />
          <ChoixRapides
            className="mt-2"
            actif={valeur}
            onChoisir={onChange}
            options={acomptesProposes(total).map(({ part, montant }) => ({
              libelle: `${formaterPourcentage(part)} · ${formaterMontant(montant)}`,
              valeur: montant,
            }))}
          />
        </>
      )}
    </ChampDe>
  </div>
);

/**
 * Fields of a pickup or delivery. The day starts at today and cannot be picked earlier, while the
 * time may stay empty.
 */
const ChampsRendezVous = ({ de, aujourdhui, livraison }: ProprietesPartie & { livraison: boolean }) => {
  // Used both as the visible label and as the accessible name of the input, so the two stay
  // identical.
  const libelleJour = livraison ? traduire("Jour de livraison") : traduire("Jour du retrait");
  return (
    <div className="grid gap-4 sm:grid-cols-2">
      <ChampDe groupe de={de} nom="jour" libelle={libelleJour}>
        {({ valeur, onChange }) => (
          <>
            <SaisieJour aria-label={libelleJour} min={aujourdhui} valeur={valeur} onChange={onChange} />
            <ChoixRapides
              className="mt-2"
              actif={valeur}
              onChoisir={onChange}
              options={[
                { libelle: traduire("Aujourd’hui"), valeur: aujourdhui },
                { libelle: traduire("Demain"), valeur: decalerJour(aujourdhui, 1) },
              ]}
            />
          </>
        )}
      </ChampDe>
      <ChampDe de={de} nom="heure" libelle={traduire("Heure souhaitée")} aide={traduire("Facultatif.")}>
        {(champ) => <SaisieHeure {...champ} />}
      </ChampDe>
    </div>
  );
};
