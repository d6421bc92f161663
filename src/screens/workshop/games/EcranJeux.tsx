/*
 * Shows the games as a wall of tiles under the day's figures, then the finished games that still
 * owe money. Lists, open sessions and totals are worked out again at each render, so nothing
 * derived from them is kept in state. The single piece of state is `fenetre`, an object whose
 * `genre` names the window to show and whose other fields are what that window needs. Tiles and
 * due lines set it, and FenetreOuverte receives the same setter, so that one window can hand over
 * to the next.
 */
import { Banknote, Gamepad2, Hourglass, ReceiptText } from "lucide-react";
import { useState } from "react";
import { grouper, indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure, jourLocal } from "@/core/settings/dates";
import { formaterMontant } from "@/core/settings/formats";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { joindre } from "@/core/settings/textes";
import { jeuActuel, seancesEnCours, seancesJeux } from "@/domain/workshop/jeux";
import { seancesAEncaisser } from "@/domain/workshop/seancesAEncaisser";
import { totauxJeuxDuJour } from "@/domain/workshop/totauxJeux";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { CadreEcran } from "@/ui/blocks/CadreEcran";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { FenetreOuverte } from "@/ui/blocks/FenetreOuverte";
import { BandeauChiffres, Indicateur } from "@/ui/blocks/Indicateur";
import { Montant } from "@/ui/blocks/Montant";
import { FENETRES, type FenetreJeux, FICHES } from "./fenetres";
import { TuileJeu } from "./TuileJeu";

/** Games billed by time, as a wall: who plays, for how long, and what is still to be paid. */
export function EcranJeux() {
  const donnees = useListes();
  const { fuseau } = useReglagesCourants();
  // The clock is asked for by the minute: it is there to turn the day over when the screen stays
  // open past midnight, and the figures need nothing finer.
  const jour = jourLocal(useMaintenant(60_000));
  // Undefined means that no window is open.
  const [fenetre, ouvrir] = useState<FenetreJeux>();

  const seances = seancesJeux(donnees);
  // Open sessions by game id. A game without an entry is free, and one game may hold several
  // sessions.
  const ouvertes = seancesEnCours(seances);
  const totaux = totauxJeuxDuJour(donnees, jour, fuseau);
  const jeux = donnees.ressources.filter(
    // A game that was withdrawn is played to its end.
    ({ _id, genre, actif }) => genre === "jeu" && (actif || ouvertes.has(_id)),
  );
  // A game without a family goes under the empty key, which is shown as "Autres jeux". The
  // headings appear from two groups on, so a house without families sees a plain wall.
  const familles = [...grouper(jeux, ({ famille = "" }) => famille)];
  // Counts games, not sessions, so that the subtraction below gives the free ones. With 8 games, 3
  // of them taken and one of those holding two sessions, the banner says 3 under way and 5 free.
  const nombre = jeux.filter(({ _id }) => ouvertes.has(_id)).length;

  return (
    <CadreEcran titre={traduire("Jeux")} aide={traduire("Chaque partie se paie au temps joué")}>
      <BandeauChiffres libelle={traduire("Chiffres du jour")}>
        <Indicateur
          accent
          icone={Hourglass}
          libelle={traduire("Parties en cours")}
          valeur={nombre}
          detail={traduirePluriel(jeux.length - nombre, "{n} jeu libre", "{n} jeux libres")}
        />
        <Indicateur icone={Gamepad2} libelle={traduire("Parties terminées")} valeur={totaux.seances} />
        <Indicateur
          icone={Banknote}
          libelle={traduire("Temps facturé")}
          valeur={formaterMontant(totaux.montant)}
        />
      </BandeauChiffres>
      {jeux.length === 0 && (
        <CadreCarte>
          <EtatVide
            icone={Gamepad2}
            titre={traduire("Aucun jeu")}
            description={traduire("Créez-les dans Gestion, onglet « Jeux », avec leur prix de l’heure.")}
          />
        </CadreCarte>
      )}
      <div className="flex flex-wrap gap-x-8 gap-y-4">
        {familles.map(([famille, siens]) => (
          <section key={famille} aria-label={famille || traduire("Autres jeux")} className="max-sm:w-full">
            {familles.length > 1 && (
              <h2 className="mb-2 text-titre font-semibold">{famille || traduire("Autres jeux")}</h2>
            )}
            <div className="flex flex-wrap gap-3">
              {siens.map((jeu) => {
                // An empty array stands for a free game, so the tile needs no undefined case.
                const seances = ouvertes.get(jeu._id) ?? [];
                const [seance] = seances;
                // A taken game opens its first session, the same one that the tile shows. A free
                // game opens the start window. The choice is made again at each render, so a tile
                // follows a game started or ended on another device once the lists have it.
                const suivante: FenetreJeux = seance
                  ? { genre: "seance", seanceId: seance._id }
                  : { genre: "debut", jeuId: jeu._id };
                return (
                  <TuileJeu key={jeu._id} jeu={jeu} seances={seances} onOuvrir={() => ouvrir(suivante)} />
                );
              })}
            </div>
          </section>
        ))}
      </div>
      <AEncaisser onOuvrir={(commandeId) => ouvrir({ genre: "encaissement", commandeId })} />
      <FenetreOuverte table={FENETRES} fiches={FICHES} fenetre={fenetre} ouvrir={ouvrir} />
    </CadreEcran>
  );
}

/**
 * Lists finished games with money left on their bill. It hands back the id of the bill rather than
 * that of the session, since payment works on the bill.
 */
function AEncaisser({ onOuvrir }: { onOuvrir: (commandeId: string) => void }) {
  const donnees = useListes();
  const dues = seancesAEncaisser(donnees);
  // Built from the unfiltered resources, unlike the wall above: a game withdrawn since then still
  // finds its name here. An id that is not found leaves just the client in the label.
  const jeux = indexerParId(donnees.ressources);
  if (!dues.length) return null;
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte icone={ReceiptText} titre={traduire("À encaisser")} />
      <ul className="divide-y divide-trait">
        {dues.map(({ seance, fin, reste }) => (
          <li key={seance._id}>
            <button
              type="button"
              onClick={() => onOuvrir(seance.commandeId)}
              className="flex min-h-14 w-full items-center gap-3 px-4 py-2.5 text-left transition-colors hover:bg-surface-2 focus-visible:-outline-offset-2"
            >
              <span className="min-w-0 flex-1">
                <span className="block truncate font-medium">
                  {joindre(jeux.get(jeuActuel(seance))?.nom, seance.client)}
                </span>
                <span className="chiffres block text-xs text-encre-3">
                  {traduire("Terminée à {heure}", { heure: formaterHeure(fin.le) })}
                </span>
              </span>
              <Montant valeur={reste} className="text-titre font-semibold" />
            </button>
          </li>
        ))}
      </ul>
    </CadreCarte>
  );
}
