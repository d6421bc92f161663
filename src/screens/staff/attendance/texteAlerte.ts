/*
 * Turns an alert into the words, icon and colour of its row, with one case for each nature. There
 * is no default, so under strict null checks a new nature without a case fails to compile.
 */
import { Cake, Clock, FileClock, IdCard, Medal } from "lucide-react";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import type { PointASurveiller } from "@/domain/staff/alertesEmploye";
import type { Icone, Ton } from "@/ui/theme/classes";

interface TexteAlerte {
  texte: string;
  icone: Icone;
  ton: Exclude<Ton, "neutre">;
}

/** `caisse`: what the social fund is called. */
export function texteAlerte(alerte: PointASurveiller["alerte"], caisse: string): TexteAlerte {
  switch (alerte.nature) {
    case "essai":
      // Zero days is falsy and gives the "today" wording; 3 gives "dans 3 jours".
      return {
        texte: alerte.jours
          ? traduirePluriel(
              alerte.jours,
              "Fin de la période d’essai dans {n} jour",
              "Fin de la période d’essai dans {n} jours",
            )
          : traduire("Fin de la période d’essai aujourd’hui"),
        icone: FileClock,
        ton: "alerte",
      };
    case "cdd":
      // A negative count means that the end has passed: -1 gives the red text, while 0 and above
      // still announce the end in orange.
      return alerte.jours < 0
        ? { texte: traduire("CDD échu : à renouveler ou à clôturer"), icone: FileClock, ton: "danger" }
        : {
            texte: traduirePluriel(alerte.jours, "Fin du CDD dans {n} jour", "Fin du CDD dans {n} jours"),
            icone: FileClock,
            ton: "alerte",
          };
    case "cnps":
      return { texte: traduire("Numéro {caisse} à renseigner", { caisse }), icone: IdCard, ton: "info" };
    case "anniversaire":
      return {
        texte: traduirePluriel(alerte.annees, "{n} an dans la maison", "{n} ans dans la maison"),
        icone: Medal,
        ton: "succes",
      };
    case "naissance": {
      // The year is dropped and the other two parts change places: month 03 and day 07 read
      // "07/03".
      const [, mois, jour] = alerte.jour.split("-");
      return {
        texte:
          alerte.jours === 0
            ? traduire("Anniversaire aujourd’hui")
            : traduire("Anniversaire le {date}", { date: `${jour}/${mois}` }),
        icone: Cake,
        ton: "succes",
      };
    }
    case "departs":
      return {
        texte: traduirePluriel(
          alerte.nombre,
          "{n} départ non pointé ce mois",
          "{n} départs non pointés ce mois",
        ),
        icone: Clock,
        ton: "alerte",
      };
  }
}
