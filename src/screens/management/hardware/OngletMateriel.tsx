/*
 * Shows and changes the hardware settings of this device: its printers, automatic printing and the
 * barcode reader. The cards read the reglagesMateriel store through selectors and write through
 * the functions of the same module as soon as a control is used, so there is no save button for
 * the switches. Editing a printer goes upwards instead: the add button or a row hands an
 * Imprimante to OngletMateriel, which holds it in state and opens the entry window on it. The
 * establishment's settings, such as its modules and sector, only decide what is shown and how it
 * is worded.
 */
import { Pencil, Plus, Printer, ScanBarcode, Trash2, Zap } from "lucide-react";
import { useState } from "react";
import { useStore } from "zustand";
import { useRole } from "@/core/access/session";
import { vocabulaireSecteur } from "@/core/access/tables/secteurs";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Produit } from "@/core/data/documents/catalogue";
import { estResponsable } from "@/core/data/documents/roles";
import { donneesLocales } from "@/core/data/donneesLocales";
import { memoriser } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { estRelieServeur, plateformeCourante } from "@/core/device/poste";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { type Imprimante, nouvelleImprimante } from "@/devices/output/imprimantes";
import {
  bipLecteur,
  enregistrerImprimante,
  enregistrerMateriel,
  reglagesMateriel,
  retirerImprimante,
} from "@/devices/output/reglagesMateriel";
import { Bouton, BoutonIcone } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { Champ } from "@/ui/forms/Champ";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { codeLu } from "@/ui/forms/lecteurCodesBarres";
import { Saisie } from "@/ui/forms/Saisie";
import { BoutonEssai } from "./BoutonEssai";
import { CarteApplications } from "./CarteApplications";
import { CarteServeurLocal } from "./CarteServeurLocal";
import {
  LIBELLES_PLATEFORMES,
  nomImprimante,
  TYPES_CONNEXION_IMPRIMANTE,
  typePropose,
} from "./connexionsImprimante";
import { FenetreSaisieImprimante } from "./FenetreSaisieImprimante";

/** The equipment of the device in hand: nothing here is shared with the others. */
export function OngletMateriel() {
  const plateforme = plateformeCourante();
  // The role matters for one card only: the local server needs the Windows application, a role
  // accepted by estResponsable and a device for which estRelieServeur is true, all three at once.
  // The applications card depends on the platform alone and shows in the browser.
  const role = useRole();
  // The printer open in the entry window, or undefined while the window is closed. A new printer
  // and an existing one both pass through here. The window is keyed by the printer's id, so
  // opening another printer mounts a fresh form instead of keeping what was typed for the previous
  // one.
  const [editee, setEditee] = useState<Imprimante>();
  return (
    <div className="flex flex-col gap-3">
      <Encart>
        {traduire("Ces réglages ne concernent que cet appareil ({plateforme}) : chacun a ses imprimantes.", {
          plateforme: LIBELLES_PLATEFORMES[plateforme],
        })}
      </Encart>
      <CarteImprimantes onModifier={setEditee} />
      <div className="grid grid-cols-1 gap-3 xl:grid-cols-2">
        <CarteImpressionAuto />
        <CarteLecteur />
      </div>
      {plateforme === "windows" && estResponsable(role) && estRelieServeur() && <CarteServeurLocal />}
      {plateforme === "web" && <CarteApplications />}
      {editee && (
        <FenetreSaisieImprimante key={editee.id} depart={editee} onFermer={() => setEditee(undefined)} />
      )}
    </div>
  );
}

/**
 * The add button has two places but shows in one at a time: in the header once there is a printer,
 * in the empty state before that. Both call the same ajouter, which stores nothing itself and only
 * hands a draft to onModifier.
 */
function CarteImprimantes({ onModifier }: { onModifier: (imprimante: Imprimante) => void }) {
  const imprimantes = useStore(reglagesMateriel, (reglages) => reglages.imprimantes);
  // The id is made at the moment of the click from the clock in base 36: 1700000000000 gives
  // "imprimante-loyw3v28". It has to stay the same afterwards, since it is the key of the row and
  // of the window, and what retirerImprimante is given.
  const ajouter = () =>
    onModifier(nouvelleImprimante(typePropose(), imprimantes, `imprimante-${Date.now().toString(36)}`));
  const libelleAjout = traduire("Ajouter une imprimante");
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Printer}
        titre={traduire("Imprimantes")}
        sousTitre={traduire("Tickets de caisse et bons de préparation : chacun sur son imprimante")}
        actions={
          imprimantes.length > 0 && (
            <Bouton icone={Plus} onClick={ajouter}>
              {libelleAjout}
            </Bouton>
          )
        }
      />
      {imprimantes.length === 0 ? (
        <EtatVide
          icone={Printer}
          titre={traduire("Aucune imprimante")}
          description={traduire(
            "Les tickets passent par la fenêtre d’impression de l’appareil. Ajoutez ici ses imprimantes.",
          )}
          action={
            <Bouton variante="principal" icone={Plus} onClick={ajouter}>
              {libelleAjout}
            </Bouton>
          }
        />
      ) : (
        <ul className="divide-y divide-trait">
          {imprimantes.map((imprimante) => (
            <LigneImprimante key={imprimante.id} imprimante={imprimante} onModifier={onModifier} />
          ))}
        </ul>
      )}
    </CadreCarte>
  );
}

interface ProprietesLigne {
  imprimante: Imprimante;
  onModifier: (imprimante: Imprimante) => void;
}

/**
 * One printer with its connection, its paper width and what it prints. The device name is shown
 * when there is one, and the address when that name is empty.
 */
function LigneImprimante({ imprimante, onModifier }: ProprietesLigne) {
  const { nom: nomStation } = useStationsCourantes();
  const { id, type, adresse, appareil, largeur, tickets, postes } = imprimante;
  const { icone: Symbole, libelle } = TYPES_CONNEXION_IMPRIMANTE[type];
  const nom = nomImprimante(imprimante);
  // Removal happens at once, without a question, and the notice offers to undo it. The undo saves
  // the printer object held by this closure, so it comes back with the same id and settings even
  // though its row has left the list.
  const retirer = () => {
    retirerImprimante(id);
    notifier(traduire("Imprimante retirée"), {
      detail: nom,
      action: { libelle: traduire("Annuler¦défaire"), onClick: () => enregistrerImprimante(imprimante) },
    });
  };
  // The badges come from tickets and postes: one for receipts, one for each station. With tickets
  // off and postes empty, a warning badge says that nothing is sent to this printer. The edit
  // button passes a shallow copy, a new object whose postes array is still the one held by the
  // row's printer.
  return (
    <li className="flex flex-wrap items-center gap-x-4 gap-y-3 px-4 py-3.5">
      <div className="flex min-w-0 flex-[1_1_18rem] items-start gap-3">
        <TuileIcone icone={Symbole} />
        <div className="min-w-0">
          <p className="font-semibold wrap-anywhere">{nom}</p>
          <p className="text-xs leading-4.5 text-encre-3 wrap-anywhere">
            {joindre(libelle, appareil || adresse, traduire("{largeur} mm", { largeur }))}
          </p>
          <div className="mt-2 flex flex-wrap gap-1.5">
            {tickets && <Pastille ton="laiton">{traduire("Tickets")}</Pastille>}
            {postes.map((station) => (
              <Pastille key={station}>{nomStation(station)}</Pastille>
            ))}
            {!tickets && !postes.length && <Pastille ton="alerte">{traduire("Rien à imprimer")}</Pastille>}
          </div>
        </div>
      </div>
      <div className="ml-auto flex items-center gap-1">
        <BoutonEssai imprimante={imprimante}>{traduire("Essai¦impression")}</BoutonEssai>
        <BoutonIcone
          icone={Pencil}
          libelle={traduire("Modifier {nom}", { nom })}
          onClick={() => onModifier({ ...imprimante })}
        />
        <BoutonIcone icone={Trash2} libelle={traduire("Retirer {nom}", { nom })} onClick={retirer} />
      </div>
    </li>
  );
}

function CarteImpressionAuto() {
  // Each selector returns a single value because zustand compares results by identity. One
  // selector building a new object from both would look changed at every read.
  const ticketAuto = useStore(reglagesMateriel, (reglages) => reglages.ticketAuto);
  const bonsAuto = useStore(reglagesMateriel, (reglages) => reglages.bonsAuto);
  // Order slips exist only with the "restauration" module. Without it the second switch and the
  // subtitle are left out, but the stored bonsAuto keeps its value.
  const prepare = useReglagesCourants().modules.includes("restauration");
  return (
    <CadreCarte>
      <EnteteCarte
        icone={Zap}
        titre={traduire("Impression automatique")}
        sousTitre={prepare && traduire("Sans geste de la caisse ou du préparateur")}
      />
      <div className="flex flex-col gap-4 p-4">
        <InterrupteurAide
          titre={traduire("Ticket à chaque vente payée")}
          aide={traduire("Ainsi que le reçu des règlements d'ardoise")}
          actif={ticketAuto}
          onChange={(actif) => enregistrerMateriel({ ticketAuto: actif })}
        />
        {prepare && (
          <InterrupteurAide
            titre={traduire("Bons imprimés dès leur arrivée")}
            aide={traduire("Sur l’écran du bar, de la cuisine ou d’un autre poste")}
            actif={bonsAuto}
            onChange={(actif) => enregistrerMateriel({ bonsAuto: actif })}
          />
        )}
      </div>
    </CadreCarte>
  );
}

/**
 * Counts the products that are active and have a non-empty barcode. Of three products, one active
 * with a code, one active without and one inactive with a code, the result is 1. The memorised
 * function is created once for the module, so renders share it instead of starting afresh.
 */
const nombreAvecCode = memoriser(
  (produits: readonly Produit[]) => produits.filter(({ actif, codeBarre }) => actif && codeBarre).length,
);

function CarteLecteur() {
  const { secteur } = useReglagesCourants();
  const lecteur = useStore(reglagesMateriel, (reglages) => reglages.lecteur);
  const bip = useStore(reglagesMateriel, (reglages) => reglages.bip);
  // The selector returns a number, so a change to the products redraws this card only when the
  // count itself changes.
  const avecCode = useStore(donneesLocales, ({ produits }) => nombreAvecCode(produits));
  // Switching the beep on also plays the "ok" sound once, after the call that saves the setting,
  // so the person hears what they turned on. Switching it off stays silent.
  const changerBip = (actif: boolean) => {
    enregistrerMateriel({ bip: actif });
    if (actif) bipLecteur("ok");
  };
  return (
    <CadreCarte>
      <EnteteCarte
        icone={ScanBarcode}
        titre={traduire("Lecteur de codes-barres")}
        sousTitre={traduire("USB ou Bluetooth : le lecteur se comporte comme un clavier")}
      />
      <div className="flex flex-col gap-4 p-4">
        <InterrupteurAide
          titre={traduire("Ajouter l'article scanné à la commande")}
          aide={traduirePluriel(
            avecCode,
            "{n} article a un code-barres (fiche de l'article, {rubrique})",
            "{n} articles ont un code-barres (fiche de l'article, {rubrique})",
            { rubrique: vocabulaireSecteur(secteur).carte },
          )}
          actif={lecteur}
          onChange={(actif) => enregistrerMateriel({ lecteur: actif })}
        />
        <InterrupteurAide
          titre={traduire("Bip à chaque lecture")}
          aide={traduire(
            "Un bip aigu quand l’article rejoint la vente, un bip grave quand le code est inconnu.",
          )}
          actif={bip}
          onChange={changerBip}
        />
        <EssaiLecteur />
      </div>
    </CadreCarte>
  );
}

/** Shorter than any barcode: the reader is still typing. */
const LONGUEUR_CODE_MIN = 4;

/**
 * A place to try the reader that only looks products up and adds nothing to an order. The answer
 * is worked out during rendering from the text of the field, so no confirmation key is needed.
 * Taking the focus empties the field, otherwise a second scan would be appended to the first.
 */
function EssaiLecteur() {
  const [texte, setTexte] = useState("");
  const produits = useStore(donneesLocales, (donnees) => donnees.produits);
  // The field keeps the raw text, while the length test, the search and the message use what
  // codeLu returns for the trimmed text.
  const code = codeLu(texte.trim());
  // With three characters nothing is shown; from the fourth on, the search runs again at each
  // change of the field.
  const complet = code.length >= LONGUEUR_CODE_MIN;
  // The match is exact, so the beginning of a code doesn't find its product. Inactive products are
  // found too, unlike in the count of nombreAvecCode, and the first one wins if two share a code.
  const produit = complet ? produits.find(({ codeBarre }) => codeBarre === code) : undefined;
  // The aria-live block stays mounted while its content comes and goes, because screen readers
  // announce changes inside a region they already know.
  return (
    <div>
      <Champ
        libelle={traduire("Essai du lecteur")}
        aide={traduire("Cliquez dans le champ puis scannez un article.")}
      >
        <Saisie
          icone={ScanBarcode}
          value={texte}
          onChange={({ target }) => setTexte(target.value)}
          onFocus={() => setTexte("")}
          data-code-barres=""
          placeholder={traduire("Code-barres")}
          autoComplete="off"
        />
      </Champ>
      <div aria-live="polite">
        {complet && (
          <Encart ton={produit ? "succes" : "alerte"} className="mt-3">
            {produit
              ? `${produit.nom} · ${formaterMontant(produit.prix)}`
              : traduire("Aucun article n'a le code {code}.", { code })}
          </Encart>
        )}
      </div>
    </div>
  );
}
