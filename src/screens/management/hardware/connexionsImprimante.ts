/*
 * Describes each way of connecting a printer and turns those known to this device into choices for
 * the form. connexionsPossibles says which types exist here and which can work; choixConnexions
 * makes options of them and typePropose picks one for a new printer. The tables are filled once,
 * when the module loads, so the language and the platform must be settled by then.
 */
import { AppWindow, Bluetooth, BluetoothSearching, Cable, Printer, Usb, Wifi } from "lucide-react";
import { estNatif, type Plateforme, plateformeCourante } from "@/core/device/poste";
import { traduire } from "@/core/i18n/traduire";
import {
  connexionsPossibles,
  type Imprimante,
  TYPES_APPLI_SEULEMENT,
  type TypeImprimante,
} from "@/devices/output/imprimantes";
import type { OptionChoix } from "@/ui/forms/GroupeChoix";
import type { Icone } from "@/ui/theme/classes";

interface Connexion {
  libelle: string;
  detail: string;
  icone: Icone;
  /** What to know before choosing the device. */
  aide?: string;
}

/**
 * The Record type requires an entry for each TypeImprimante, so a new type doesn't compile until
 * it has its words and icon here. Some texts depend on the platform: "usb" speaks of a tablet or
 * phone on Android and of a browser elsewhere.
 */
export const TYPES_CONNEXION_IMPRIMANTE: Readonly<Record<TypeImprimante, Connexion>> = {
  systeme: {
    libelle: traduire("Fenêtre d’impression"),
    detail: traduire("Toute imprimante installée sur l’appareil, par la fenêtre d’impression"),
    icone: AppWindow,
    aide: estNatif()
      ? traduire("La fenêtre d’impression s’ouvre à chaque document.")
      : traduire(
          "Astuce : Chrome lancé avec l’option --kiosk-printing imprime sans fenêtre de confirmation.",
        ),
  },
  usb: {
    libelle: "USB",
    detail:
      plateformeCourante() === "android"
        ? traduire("Imprimante branchée sur la tablette ou le téléphone (câble OTG)")
        : traduire("Imprimante de tickets branchée en USB (Chrome, Edge)"),
    icone: Usb,
  },
  serie: {
    libelle: traduire("Port série"),
    detail: traduire("Port COM : imprimante série, ou Bluetooth associée à Windows"),
    icone: Cable,
  },
  bluetooth: {
    libelle: traduire("Bluetooth basse consommation"),
    detail: traduire("Imprimantes Bluetooth BLE, dans Chrome"),
    icone: BluetoothSearching,
  },
  "bluetooth-classique": {
    libelle: "Bluetooth",
    detail: traduire("Imprimantes Bluetooth appairées, et l’imprimante intégrée des terminaux Sunmi"),
    icone: Bluetooth,
    aide: [
      traduire(
        "Associez d’abord l’imprimante dans les réglages Bluetooth de l’appareil (code 0000 ou 1234 le plus souvent).",
      ),
      traduire("Sur un terminal Sunmi, choisissez « InnerPrinter »."),
    ].join(" "),
  },
  reseau: {
    libelle: traduire("Réseau (Wi-Fi, câble)"),
    detail: traduire("Imprimante branchée sur le réseau de l’établissement : son adresse IP"),
    icone: Wifi,
    aide: traduire(
      "L’adresse s’imprime souvent en maintenant le bouton d’avance du papier à l’allumage. L’imprimante et cet appareil doivent être sur le même réseau.",
    ),
  },
  windows: {
    libelle: traduire("Imprimante Windows"),
    detail: traduire("Imprimante installée sous Windows : tickets sans fenêtre d’impression"),
    icone: Printer,
    aide: traduire(
      "L’imprimante doit être installée dans Windows (Paramètres › Imprimantes) avec son pilote.",
    ),
  },
};

export const LIBELLES_PLATEFORMES: Readonly<Record<Plateforme, string>> = {
  web: traduire("Navigateur"),
  android: traduire("Application Android"),
  windows: traduire("Application Windows"),
};

/**
 * A name made only of spaces counts as none: "  " with the type "usb" gives "USB", while " Bar "
 * gives "Bar".
 */
export const nomImprimante = ({ nom, type }: Pick<Imprimante, "nom" | "type">): string =>
  nom.trim() || TYPES_CONNEXION_IMPRIMANTE[type].libelle;

/**
 * Tells why a choice is greyed out: some types need one of the applications, and for the others
 * the browser is the limit.
 */
const detailImpossible = (type: TypeImprimante): string =>
  TYPES_APPLI_SEULEMENT.includes(type)
    ? traduire("Avec l’application Android ou Windows")
    : traduire("Non pris en charge par ce navigateur");

/**
 * Types that can't work here stay in the list but are inactive, with the reason in place of their
 * usual detail. Leaving them out would hide that another device or browser could use them.
 */
export const choixConnexions = (): OptionChoix<TypeImprimante>[] =>
  connexionsPossibles().map(({ type, possible }) => {
    const { libelle, detail, icone } = TYPES_CONNEXION_IMPRIMANTE[type];
    return {
      id: type,
      libelle,
      icone,
      detail: possible ? detail : detailImpossible(type),
      inactif: !possible,
    };
  });

/** Of a first printer: the road that needs no print window, where there is one. */
export const typePropose = (): TypeImprimante =>
  connexionsPossibles().find(({ type, possible }) => possible && type !== "systeme")?.type ?? "systeme";
