/*
 * Edits one printer record in a side panel and stores it in the hardware settings. The form holds
 * the raw entry, and preparer turns it into the record to store along with the reason it can't be
 * stored. That same function serves the display, the form's check and the save, so the test
 * button, the error and the stored record follow one set of rules. The parts below the window send
 * partial changes back through changer. Paper settings appear only when the record prints
 * directly.
 */
import { Printer } from "lucide-react";
import { useStore } from "zustand";
import { notifier } from "@/core/device/notifications";
import { estNatif } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import {
  analyserAdresseReseau,
  type Imprimante,
  impressionDirecte,
  imprimanteEnDouble,
  type TypeImprimante,
  VITESSE_DEFAUT,
} from "@/devices/output/imprimantes";
import { enregistrerImprimante, reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { TABLES_CARACTERES, type TableCaracteres } from "@/devices/tickets/caracteres";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { Champ } from "@/ui/forms/Champ";
import { ChoixStations } from "@/ui/forms/ChoixStation";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { InterrupteurAide } from "@/ui/forms/Interrupteur";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { Saisie } from "@/ui/forms/Saisie";
import { SectionFormulaire } from "@/ui/forms/SectionFormulaire";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { BoutonEssai } from "./BoutonEssai";
import { ChoixAppareilImprimante } from "./ChoixAppareilImprimante";
import { choixConnexions, nomImprimante, TYPES_CONNEXION_IMPRIMANTE } from "./connexionsImprimante";

/**
 * Limits typing only; the name is trimmed on saving, which can only shorten it.
 */
const LONGUEUR_NOM = 40;
/**
 * Starts with the default that changerType also uses, so a record switched to a serial port has a
 * speed that is in the list.
 */
const VITESSES = [VITESSE_DEFAUT, 19_200, 38_400, 115_200];

/**
 * An entry is identified by width and columns together, since 80 mm appears twice. Undefined
 * columns stand for the usual count of that width, the one given in the label; only the 42-column
 * variant stores a number.
 */
const PAPIERS = [
  { largeur: 80, colonnes: undefined, libelle: traduire("80 mm (48 caractères)") },
  { largeur: 80, colonnes: 42, libelle: traduire("80 mm (42 caractères)") },
  { largeur: 58, colonnes: undefined, libelle: traduire("58 mm (32 caractères)") },
] as const;

/**
 * Offered for the "windows" connection alone; changerType puts the others on "escpos".
 */
const LANGAGES = [
  {
    id: "escpos",
    libelle: traduire("Imprimante de tickets (ESC/POS) : impression directe et coupe du papier"),
  },
  {
    id: "pilote",
    libelle: traduire("Autre imprimante : par la fenêtre d’impression, mise en page par son pilote"),
  },
] as const;

/** The record as it would be stored, and what keeps it from being stored. */
function preparer(saisie: Imprimante, imprimantes: readonly Imprimante[]) {
  const { type, adresse, appareil } = saisie;
  // Three outcomes matter below: undefined when the printer isn't on the network, null when its
  // address can't be read, and otherwise the host and port.
  const lue = type === "reseau" ? analyserAdresseReseau(adresse ?? "") : undefined;
  const imprimante = lue ? { ...saisie, adresse: `${lue.hote}:${lue.port}` } : saisie;
  // A "systeme" printer needs no device and an address is enough for the rest. A device name alone
  // counts only in the browser; the native host needs the address that its list supplies.
  const choisi = type === "systeme" || !!adresse || (!estNatif() && !!appareil);
  // Skipped until a device is chosen, so that blank records aren't compared with each other.
  const double = choisi ? imprimanteEnDouble(imprimantes, imprimante) : undefined;
  // The first problem wins. An empty network address asks for a device instead of calling the
  // address wrong, and a duplicate is reported only once the address is readable. Undefined means
  // the record can be stored.
  const manque = !choisi
    ? traduire("Choisissez l’appareil.")
    : lue === null
      ? traduire("Vérifiez l’adresse de l’imprimante.")
      : double && traduire("Cet appareil est celui d’une autre imprimante.");
  return { imprimante, double, manque };
}

interface Proprietes {
  /**
   * A record with no name, address or device is titled as a new printer; any one of them makes it
   * an edit.
   */
  depart: Imprimante;
  onFermer: () => void;
}

export function FenetreSaisieImprimante({ depart, onFermer }: Proprietes) {
  const imprimantes = useStore(reglagesMateriel, (reglages) => reglages.imprimantes);
  const formulaire = useFormulaire<Imprimante>({
    depart: () => depart,
    // Filed under appareil because each of these messages is about the device. Undefined lets the
    // save go ahead.
    verifier: (valeurs) => ({ appareil: preparer(valeurs, imprimantes).manque }),
    enregistrer: (valeurs) => {
      // Prepared again from the values the form hands over, so the stored address is the host:port
      // form and not the typed text.
      const { imprimante: prete } = preparer(valeurs, imprimantes);
      const { type, adresse, appareil } = prete;
      const nommee = { ...prete, nom: prete.nom.trim() };
      // A network printer whose address was typed has no device name, so its address takes that
      // place. The || also replaces the empty string left by changerType, which ?? would keep.
      enregistrerImprimante(type === "reseau" ? { ...nommee, appareil: appareil || adresse } : nommee);
      notifier(traduire("Imprimante enregistrée"), { detail: nomImprimante(nommee) });
      // Last on purpose: if saving throws, the panel stays open with the entry and no success
      // message appears.
      onFermer();
    },
  });
  const { changer } = formulaire;
  // Selects the whole set of values, so the panel renders again on every change and the duplicate
  // warning and test button follow the typing.
  const saisie = useValeurs(formulaire, (valeurs) => valeurs);
  const { imprimante, double, manque } = preparer(saisie, imprimantes);

  const changerType = (type: TypeImprimante) => {
    // Choosing the current type again must not erase the device already selected.
    if (type === saisie.type) return;
    // An address or name from one connection means nothing on another, so both are emptied and a
    // device must be chosen again, except for "systeme". A speed already set is kept, so going
    // through another type and back doesn't lose it.
    changer({
      type,
      adresse: "",
      appareil: "",
      langage: "escpos",
      vitesse: saisie.vitesse ?? VITESSE_DEFAUT,
    });
  };

  // The connection's label doubles as the placeholder of the name field.
  const { libelle, aide } = TYPES_CONNEXION_IMPRIMANTE[saisie.type];
  return (
    <Fenetre
      forme="panneau"
      taille="lg"
      icone={Printer}
      titre={
        depart.nom || depart.adresse || depart.appareil
          ? traduire("Modifier l’imprimante")
          : traduire("Nouvelle imprimante")
      }
      description={traduire("Son appareil, son papier, et ce qu’elle imprime.")}
      onFermer={onFermer}
      pied={
        <>
          <BoutonEssai imprimante={imprimante} disabled={!!manque} className="sm:mr-auto">
            {traduire("Imprimer un essai")}
          </BoutonEssai>
          <PiedFormulaire de={formulaire} onAnnuler={onFermer} className="" />
        </>
      }
    >
      <CadreFormulaire de={formulaire}>
        <Champ
          libelle={traduire("Nom")}
          aide={traduire("Pour la reconnaître dans les réglages : « Caisse », « Bureau ».")}
        >
          <Saisie
            value={saisie.nom}
            onChange={({ target }) => changer({ nom: target.value })}
            maxLength={LONGUEUR_NOM}
            placeholder={libelle}
            autoFocus
          />
        </Champ>
        <div>
          <p className="intitule">{traduire("Connexion¦imprimante")}</p>
          <GroupeChoix
            libelle={traduire("Connexion¦imprimante")}
            options={choixConnexions()}
            valeur={saisie.type}
            onChoisir={changerType}
            className="grid-cols-1 sm:grid-cols-2"
          />
        </div>
        {saisie.type === "systeme" ? (
          <Aide>{aide}</Aide>
        ) : (
          <div className="flex flex-col gap-4 rounded-xl border border-trait bg-surface-2/50 p-4">
            <ChoixAppareilImprimante key={saisie.type} imprimante={saisie} onChange={changer} />
            {saisie.type === "windows" && (
              <div>
                <p className="intitule">{traduire("Langage")}</p>
                <GroupeChoix
                  libelle={traduire("Langage")}
                  options={LANGAGES}
                  valeur={saisie.langage}
                  onChoisir={(langage) => changer({ langage })}
                  className="grid-cols-1"
                />
              </div>
            )}
            {aide && <Aide>{aide}</Aide>}
            {double && (
              <Encart ton="danger" role="alert">
                {traduire(
                  "« {nom} » utilise déjà cet appareil. Deux imprimantes identiques sans numéro de série ne se distinguent pas : modifiez « {nom} », ou reliez l’une des deux autrement (réseau, Bluetooth).",
                  { nom: nomImprimante(double) },
                )}
              </Encart>
            )}
          </div>
        )}
        {impressionDirecte(saisie) && <ReglagesPapier imprimante={saisie} onChange={changer} />}
        <SectionFormulaire titre={traduire("Ce qu’elle imprime")} className="border-t!">
          <Impressions imprimante={saisie} onChange={changer} />
        </SectionFormulaire>
      </CadreFormulaire>
    </Fenetre>
  );
}

/**
 * Children are optional because a connection type may have no help text, and the "systeme" branch
 * passes it without checking.
 */
const Aide = ({ children }: { children?: string }) => (
  <p className="text-xs leading-4.5 text-encre-3">{children}</p>
);

/**
 * The parts send only the fields they change; the form keeps the rest of the record.
 */
interface ProprietesPartie {
  imprimante: Imprimante;
  onChange: (changement: Partial<Imprimante>) => void;
}

function ReglagesPapier({ imprimante, onChange }: ProprietesPartie) {
  const { largeur, colonnes, table, type, vitesse, coupe } = imprimante;
  return (
    <div className="flex flex-col gap-4">
      <div className="grid gap-4 sm:grid-cols-2">
        <Champ libelle={traduire("Largeur du papier")}>
          <ListeDeroulante
            value={PAPIERS.findIndex((papier) => papier.largeur === largeur && papier.colonnes === colonnes)}
            onChange={({ target }) => {
              // The option's value is its index in PAPIERS, which the select returns as text: "1"
              // gives 80 mm with 42 columns. An index outside the list falls back to the first
              // entry.
              const papier = PAPIERS[Number(target.value)] ?? PAPIERS[0];
              // Both fields are written each time. Going from 80 mm with 42 columns to 58 mm must
              // also clear the 42, or the pair would match no entry.
              onChange({ largeur: papier.largeur, colonnes: papier.colonnes });
            }}
          >
            {PAPIERS.map(({ libelle }, rang) => (
              <option key={libelle} value={rang}>
                {libelle}
              </option>
            ))}
          </ListeDeroulante>
        </Champ>
        {type === "serie" && (
          <Champ libelle={traduire("Vitesse du port")}>
            <ListeDeroulante
              value={vitesse}
              onChange={({ target }) => onChange({ vitesse: Number(target.value) })}
            >
              {VITESSES.map((v) => (
                <option key={v} value={v}>
                  {traduire("{v} bauds", { v })}
                </option>
              ))}
            </ListeDeroulante>
          </Champ>
        )}
      </div>
      <Champ
        libelle={traduire("Jeu de caractères")}
        aide={traduire("Si les accents s'impriment mal, essayez un autre jeu.")}
      >
        <ListeDeroulante
          value={table}
          onChange={({ target }) => onChange({ table: target.value as TableCaracteres })}
        >
          {TABLES_CARACTERES.map(({ id, libelle }) => (
            <option key={id} value={id}>
              {libelle}
            </option>
          ))}
        </ListeDeroulante>
      </Champ>
      <InterrupteurAide
        titre={traduire("Couper le papier")}
        aide={traduire("Imprimantes équipées d'un massicot")}
        actif={coupe}
        onChange={(choix) => onChange({ coupe: choix })}
      />
    </div>
  );
}

function Impressions({ imprimante: { tickets, postes: stations }, onChange }: ProprietesPartie) {
  // Preparation stations are shown only with the "restauration" module. When they are hidden, the
  // record's postes are left as they were, not emptied.
  const prepare = useReglagesCourants().modules.includes("restauration");
  return (
    <>
      <InterrupteurAide
        titre={traduire("Tickets de caisse")}
        aide={traduire("Tickets, reçus et rapports de caisse")}
        actif={tickets}
        onChange={(choix) => onChange({ tickets: choix })}
      />
      {prepare && (
        <fieldset>
          <legend className="text-sm font-medium">{traduire("Bons de préparation")}</legend>
          <p className="mt-0.5 text-xs leading-4.5 text-encre-3">
            {traduire(
              "Les bons de ces postes s’impriment ici dès qu’une commande leur est envoyée depuis cet appareil.",
            )}
          </p>
          <div className="mt-3">
            <ChoixStations valeur={stations} onChange={(choisis) => onChange({ postes: choisis })} />
          </div>
        </fieldset>
      )}
      <Aide>
        {traduire("Une seule imprimante des tickets par appareil ; un poste n’a qu’une imprimante.")}
      </Aide>
    </>
  );
}
