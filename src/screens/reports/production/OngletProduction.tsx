/*
 * Shows what the bar and kitchen prepared in a business day: overall figures, then each station,
 * then each shift. Everything derives from one call to `statistiquesStations`, so the banner, the
 * station blocks, the shift cards and the export rest on the same numbers. A clock refreshes them
 * while the screen is open. Ending a shift passes through local state: a card stores the
 * identifier of its shift, and the closing window opens for it.
 */
import { Banknote, Download, Timer, UsersRound, UtensilsCrossed } from "lucide-react";
import { useState } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import { useUtilisateur } from "@/core/access/session";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { IdPersonne } from "@/core/data/documents/formes";
import { parCreation } from "@/core/data/documents/ordres";
import { estResponsable } from "@/core/data/documents/roles";
import { grouper, sommeChamp } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { texteDecimal, traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier, formaterMontant } from "@/core/settings/formats";
import { arrondiQuantite } from "@/core/settings/nombres";
import { FenetreCloturerService } from "@/dialogs/till/FenetreCloturerService";
import { RETARD_PREPARATION_MINUTES, statistiquesStations, tempsMoyenBons } from "@/domain/service/quarts";
import { Bouton } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { FinDeLigne } from "@/ui/blocks/LigneOnglets";
import { iconeStation } from "@/ui/theme/NomStation";
import type { ProprietesOnglet } from "../proprietesOnglet";
import { CarteService } from "./CarteService";
import { exporterProduction } from "./exporterProduction";
import { ProductionStation } from "./ProductionStation";

/**
 * Half a minute: how often the clock makes this tab render and compute its statistics again.
 */
const RAFRAICHISSEMENT_MS = 30_000;

/** What the barmen and cooks of a business day prepared. */
export function OngletProduction({ jour, debut, fin, enCours }: ProprietesOnglet) {
  const donnees = useListes();
  const utilisateur = useUtilisateur();
  const { nom: nomStation, ajoutes } = useStationsCourantes();
  // The tick is a number or date turned into ISO text in UTC, the form in which
  // `statistiquesStations` receives the present moment.
  const maintenant = new Date(useMaintenant(RAFRAICHISSEMENT_MS)).toISOString();
  // Holds the identifier and not the summary, because summaries are rebuilt at each render and a
  // stored one would go stale.
  const [aCloturer, setACloturer] = useState<string>();
  // `enCours` decides whether shifts still open are taken in. A station can have several entries
  // in the result, which is why they are grouped before being drawn.
  const stations = statistiquesStations(donnees, { debut, fin, maintenant, avecOuverts: enCours });
  const nomDe = (parId: IdPersonne | undefined) => nomUtilisateur(donnees, parId);

  // Has to stay below the hooks: React needs the same hooks in the same order at each render, and
  // an earlier return would skip some when the day is empty.
  if (!stations.length)
    return (
      <CadreCarte>
        <EtatVide
          icone={UtensilsCrossed}
          titre={traduire("Aucune préparation ce jour")}
          description={traduire(
            "Dès qu’un barman ou un cuisinier prend son service et marque des bons prêts, son travail apparaît ici.",
          )}
        />
      </CadreCarte>
    );

  // `flatMap` creates a new array, so sorting it in place leaves the services inside `stations` in
  // their own order.
  const services = stations
    .flatMap((station) => station.services)
    .sort((a, b) => Number(!a.fin) - Number(!b.fin) || parCreation(b.quart, a.quart));
  const ouverts = services.filter((service) => !service.fin);
  // Searched among open shifts only. If the shift is closed meanwhile, from this window or another
  // device, nothing is found and the window goes away, even though `aCloturer` still holds the
  // identifier.
  const choisi = ouverts.find(({ quart }) => quart._id === aCloturer);
  // The sum of articles is rounded because adding decimals leaves tails, as 0.1 + 0.2 gives
  // 0.30000000000000004. The export receives functions for names since it runs on a click, where
  // hooks can't be called. The last figure names those at work, or tells how many shifts were
  // closed when nobody is. A card gets its closing action only if the shift is open and the user
  // passes `estResponsable`; the window also needs a known user, whose identifier it records as
  // `parId`.
  return (
    <>
      <h2 className="sr-only">{traduire("Production du bar et de la cuisine")}</h2>
      <div className="max-sm:order-last sm:contents">
        <FinDeLigne>
          <p className="min-w-0 flex-1 text-petit text-encre-3 leading-tight max-sm:hidden">
            {traduire("Ce que chaque barman et cuisinier a préparé, en combien de temps, et ses services.")}
          </p>
          <Bouton
            icone={Download}
            onClick={() => exporterProduction(jour, stations, { station: nomStation, personne: nomDe })}
          >
            {traduire("Exporter")}
          </Bouton>
        </FinDeLigne>
      </div>
      <BandeauChiffres libelle={traduire("Chiffres de la production")}>
        <Indicateur
          accent
          libelle={traduire("Articles préparés")}
          valeur={texteDecimal(arrondiQuantite(sommeChamp(stations, "articles")))}
          detail={traduirePluriel(sommeChamp(stations, "bons"), "{n} bon terminé", "{n} bons terminés")}
          icone={UtensilsCrossed}
        />
        <Indicateur
          libelle={traduire("Valeur préparée")}
          valeur={formaterMontant(sommeChamp(stations, "montant"))}
          detail={traduire("Au prix de vente")}
          icone={Banknote}
        />
        <Indicateur
          libelle={traduire("Temps moyen par bon")}
          valeur={traduire("{n} min", { n: tempsMoyenBons(stations) })}
          detail={traduirePluriel(
            sommeChamp(stations, "retards"),
            "{n} bon de plus de {m} min",
            "{n} bons de plus de {m} min",
            { m: RETARD_PREPARATION_MINUTES },
          )}
          icone={Timer}
        />
        <Indicateur
          libelle={traduire("En service")}
          valeur={formaterEntier(ouverts.length)}
          detail={
            ouverts.length
              ? ouverts.map(({ quart }) => nomDe(quart.parId)).join(", ")
              : traduirePluriel(services.length, "{n} service clôturé", "{n} services clôturés")
          }
          icone={UsersRound}
        />
      </BandeauChiffres>
      {[...grouper(stations, ({ station }) => station)].map(([id, siens]) => (
        <ProductionStation
          key={id}
          titre={nomStation(id)}
          icone={iconeStation(id, ajoutes)}
          stations={siens}
        />
      ))}
      {services.length > 0 && (
        <section className="flex flex-col gap-3">
          <h2 className="text-titre font-semibold">{traduire("Services du jour")}</h2>
          <div className="grid items-start gap-4 *:min-w-0 lg:grid-cols-2">
            {services.map((service) => (
              <CarteService
                key={service.quart._id}
                bilan={service}
                onCloturer={
                  !service.fin && estResponsable(utilisateur?.role)
                    ? () => setACloturer(service.quart._id)
                    : undefined
                }
              />
            ))}
          </div>
        </section>
      )}
      {choisi && utilisateur && (
        <FenetreCloturerService
          bilan={choisi}
          nom={nomDe(choisi.quart.parId)}
          parId={utilisateur._id}
          aPreparer={0}
          onFermer={() => setACloturer(undefined)}
        />
      )}
    </>
  );
}
