/*
 * Draws one counter, take-away or delivery order as a card whose content follows its status. The
 * card takes the order apart once, shows progress by station while the kitchen has it, then hands
 * the same props to the parts that show its times and its buttons. Each button has its own
 * condition on status, balance, rights and what waits at the till, and the more prominent style
 * goes to the step that should come next. Two of the buttons write by themselves; the others call
 * back to the parent, which owns the dialogs.
 */
import { Activity, Bike, Check, Clock, PencilLine, ShoppingBag, Utensils, X } from "lucide-react";
import type { ReactNode } from "react";
import { aDroit } from "@/core/access/droits";
import { useStationsCourantes } from "@/core/access/useStationsCourantes";
import type { Utilisateur } from "@/core/data/documents/catalogue";
import type { Etat, ModeEmporter } from "@/core/data/documents/ventes";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { formatDuree, minutesDepuis } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { formaterTelephone, lienWhatsApp } from "@/core/settings/telephones";
import { citer, joindre } from "@/core/settings/textes";
import {
  type CommandeComptoir,
  ETATS_COMMANDE_EMPORTER,
  peutAnnuler,
  peutRemettre,
} from "@/domain/orders/commandesComptoir";
import { routeTable } from "@/domain/orders/routesSalle";
import {
  avancementParStation,
  type EtapeStation,
  libelleEtapePreparation,
} from "@/domain/service/avancement";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { TuileIcone } from "@/ui/blocks/TuileIcone";
import { useEcriture } from "@/ui/forms/useEcriture";
import { classes, type Icone } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";
import { annulerCommandeEmporter, remettreCommande } from "./actionsEmporter";

/**
 * The type demands an entry for each mode, so a mode added to the documents doesn't compile until
 * it has its icon, its name and the wording of its hand-over button. The texts are translated
 * once, when the module loads.
 */
const MODES: Readonly<Record<ModeEmporter, { icone: Icone; libelle: string; remise: string }>> = {
  livraison: { icone: Bike, libelle: traduire("Livraison"), remise: traduire("Livrée") },
  comptoir: { icone: Utensils, libelle: traduire("Au comptoir"), remise: traduire("Servie") },
  emporter: { icone: ShoppingBag, libelle: traduire("À emporter"), remise: traduire("Remise au client") },
};

interface Proprietes {
  /**
   * The order with what is derived from it: status, lines, net amount and what remains to pay.
   */
  suivie: CommandeComptoir;
  /** Of its lines, and of others. */
  etats: readonly Etat[];
  /** Some of its articles wait at the till. */
  aLaCaisse: boolean;
  /**
   * The role decides whether the payment button appears; the id goes with each hand-over or
   * cancellation as its author.
   */
  utilisateur: Utilisateur;
  /**
   * In milliseconds, since it is compared with Date.parse. The parent supplies it, so ages and
   * lateness move on only when the parent renders again.
   */
  maintenant: number;
  /**
   * Called from two places: the invisible button that covers the top of the card, and the
   * follow-up button below.
   */
  onSuivi: () => void;
  onEncaisser: () => void;
  /**
   * Only asks for the departure; the courier's name is still to be taken before anything is
   * written.
   */
  onDepart: () => void;
}

/** One order until its customer has it: what it needs next stands out. */
export function CarteCommandeComptoir(proprietes: Proprietes) {
  const { suivie, etats, aLaCaisse, maintenant, onSuivi } = proprietes;
  // The order's document can be absent. The top of the card then can't be pressed, and the buttons
  // that open or follow the order stay out.
  const { emporter, commande, statut, lignes, net, reste } = suivie;
  const { mode, numero, client } = emporter;
  const { icone: Symbole, libelle } = MODES[mode];
  const { stations } = useStationsCourantes();
  const etat = ETATS_COMMANDE_EMPORTER[statut];
  // Progress by station has a meaning only between the sending and the hand-over. In any other
  // status the list is empty, and the block with its border isn't drawn at all.
  const enPreparation = statut === "preparation" || statut === "prete";
  // The states passed in cover other orders too, so the lines of this one go with them. The
  // station ids come from the current settings.
  const avancement = enPreparation
    ? avancementParStation(
        lignes,
        etats,
        stations.map(({ id }) => id),
      )
    : [];
  // Shown for take-away and delivery only: an order at the counter says that the customer is on
  // the premises. When neither telephone nor address gives a text, a dash keeps the line in place.
  const coordonnees = joindre(client.telephone && formaterTelephone(client.telephone), client.adresse);
  return (
    <li
      aria-label={traduire("n° {n}", { n: numero })}
      className={classes("carte flex min-w-0 flex-col gap-3 p-4", statut === "prete" && "border-succes/70")}
    >
      <div className="relative -m-2 flex items-start gap-3 rounded-xl p-2 transition-colors has-enabled:hover:bg-surface-2">
        {/* Over the texts, which stay readable for everybody. */}
        <button
          type="button"
          disabled={!commande}
          aria-label={traduire("Suivi de la préparation · n° {numero}", { numero })}
          onClick={onSuivi}
          className="absolute inset-0 rounded-xl"
        />
        <TuileIcone icone={Symbole} />
        <span className="min-w-0 flex-1">
          <span className="flex flex-wrap items-center gap-x-2 gap-y-1">
            <span className="chiffres text-lg leading-6 font-semibold">
              {traduire("n° {n}", { n: numero })}
            </span>
            {aLaCaisse ? (
              <Pastille ton="laiton">{traduire("À la caisse")}</Pastille>
            ) : (
              <Pastille ton={etat.ton} point={statut === "prete"}>
                {etat.libelle}
              </Pastille>
            )}
          </span>
          <span className="mt-0.5 block text-sm leading-5 font-medium wrap-anywhere">
            {client.nom || libelle}
          </span>
          <span className="chiffres block text-petit leading-5 text-encre-3 wrap-anywhere">
            {mode === "comptoir" ? traduire("Sur place") : coordonnees || "—"}
          </span>
        </span>
        <span className="shrink-0 text-right">
          <Montant valeur={net} className="block text-lg leading-6 font-semibold" />
          <span
            className={classes("text-xs leading-5", reste > 0 ? "font-medium text-alerte" : "text-encre-3")}
          >
            {libelleReglement(suivie)}
          </span>
        </span>
      </div>
      {avancement.length > 0 && (
        <ul className="flex flex-col gap-1.5 border-t border-trait pt-3 text-petit leading-4.5">
          {avancement.map((station) => (
            <li key={station.station} className="flex flex-wrap justify-between gap-x-3">
              <span className="font-medium">
                <NomStation id={station.station} />
              </span>
              <span className={classes("chiffres", TONS_ETAPES[station.etape])}>
                {libelleEtapePreparation(station, maintenant)}
              </span>
            </li>
          ))}
        </ul>
      )}
      <Informations suivie={suivie} maintenant={maintenant} />
      <Actions {...proprietes} />
    </li>
  );
}

/**
 * The order of the tests matters. With 5 000 net and 2 000 left, the card asks for payment even if
 * a room is involved; with nothing left, the room comes before "paid", as the guest hasn't
 * necessarily handed over money. An order of 0 that was never charged gets a dash, not "paid".
 */
function libelleReglement({ reste, net, surChambre }: CommandeComptoir): string {
  if (reste > 0) return traduire("À encaisser");
  if (surChambre) return traduire("Sur la chambre¦état");
  return net > 0 ? traduire("Payée") : "—";
}

/**
 * A step added to the stations needs its colour here before the code compiles. A served station
 * keeps the colour of one that is preparing.
 */
const TONS_ETAPES: Readonly<Record<EtapeStation, string>> = {
  attente: "text-info",
  preparation: "text-laiton",
  prete: "text-succes",
  servie: "text-laiton",
};

/**
 * Builds the line of times and remarks as a list in which a missing piece is false or empty, then
 * drops those before drawing, so that no empty gap is left between two others.
 */
function Informations({ suivie, maintenant }: Pick<Proprietes, "suivie" | "maintenant">) {
  const { emporter, statut, livreur } = suivie;
  const { mode, heure, note, creeLe } = emporter;
  // Whole minutes are shown up to 59; from 60 on, the duration formatter takes over.
  const n = minutesDepuis(creeLe, maintenant);
  // Wanted for 19:30, an order turns late once the clock has passed 19:30. One without an hour is
  // never late, nor is one already on the road. For an order at the counter the result has no
  // effect, since its hour isn't shown.
  const enRetard = !!heure && Date.parse(heure) < maintenant && statut !== "livraison";
  // The position serves as the key when these are drawn. That holds because the pieces are plain
  // text without state of their own.
  const elements: ReactNode[] = [
    n < 60 ? traduire("il y a {n} min", { n }) : traduire("il y a {duree}", { duree: formatDuree(n) }),
    mode !== "comptoir" && (
      <span className={classes(enRetard && "font-bold text-danger")}>
        {heure ? traduire("pour {heure}", { heure: formaterHeure(heure) }) : traduire("dès que possible")}
      </span>
    ),
    livreur && traduire("Livreur : {nom}", { nom: livreur }),
    note && citer(note),
  ];
  return (
    <p className="chiffres flex flex-wrap items-center gap-x-3 gap-y-0.5 text-petit leading-5 text-encre-2">
      <Clock aria-hidden="true" className="-mr-1.5 size-3.5 text-encre-3" />
      {elements.filter(Boolean).map((element, rang) => (
        <span key={rang} className="min-w-0 wrap-anywhere">
          {element}
        </span>
      ))}
    </p>
  );
}

/** The message that tells the customer where the order is. */
function messageClient({ emporter, statut, livreur }: CommandeComptoir, etab: string): string {
  // Knows two situations only: on the road, and ready for everything else. The caller must
  // therefore keep it to these two statuses, or a customer would be told that an unfinished order
  // is ready.
  const { numero, client } = emporter;
  const texte =
    statut === "livraison"
      ? traduire("Bonjour {nom}, votre commande n° {numero} de {etab} est en route{livreur}. Merci !", {
          nom: client.nom,
          numero,
          etab,
          livreur: livreur ? traduire(" avec {livreur}", { livreur }) : "",
        })
      : traduire("Bonjour {nom}, votre commande n° {numero} est prête chez {etab}. À tout de suite !", {
          nom: client.nom,
          numero,
          etab,
        });
  // Without a name the sentence would begin "Bonjour , votre commande"; removing the space gives
  // "Bonjour, votre commande". Only the first such space goes, which is the one left by the name.
  return client.nom ? texte : texte.replace(" ,", ",");
}

/**
 * Several buttons can show at once, as each is judged alone. While some articles wait at the till,
 * hand-over and cancellation are both held back, and entering the order loses its prominence.
 */
function Actions({ suivie, aLaCaisse, utilisateur, onSuivi, onEncaisser, onDepart }: Proprietes) {
  const { nom: etab } = useReglagesCourants();
  // One flag serves hand-over and cancellation, so both show the wait while either is being
  // written.
  const { occupe, ecrire } = useEcriture();
  const { emporter, commande, cloturee, statut, reste } = suivie;
  const { _id, mode, client } = emporter;
  const nouvelle = statut === "nouvelle";
  // False outside the two statuses that the message covers. The button also stays out when no link
  // comes back for the telephone number.
  const whatsApp =
    (statut === "prete" || statut === "livraison") &&
    lienWhatsApp(client.telephone, messageClient(suivie, etab));
  // A delivery that is ready leaves first and may be paid later. With 3 000 left to pay, departure
  // is then the main button and payment a secondary one; the same amount on a ready take-away
  // order makes payment the main one.
  const part = mode === "livraison" && statut === "prete";
  return (
    <div className="mt-auto flex flex-wrap gap-2 *:grow">
      {commande && !cloturee && (
        <LienBouton
          to={routeTable(_id)}
          icone={PencilLine}
          variante={nouvelle && !aLaCaisse ? "principal" : "secondaire"}
        >
          {nouvelle ? traduire("Saisir la commande") : traduire("Ouvrir")}
        </LienBouton>
      )}
      {commande && !nouvelle && (
        <Bouton icone={Activity} onClick={onSuivi}>
          {traduire("Suivi")}
        </Bouton>
      )}
      {whatsApp && (
        <BoutonWhatsApp href={whatsApp} taille="md">
          {traduire("Prévenir sur WhatsApp")}
        </BoutonWhatsApp>
      )}
      {reste > 0 && !nouvelle && aDroit(utilisateur.role, "commande.encaisser") && (
        <Bouton
          variante={!part && statut !== "preparation" ? "principal" : "secondaire"}
          onClick={onEncaisser}
          className="chiffres"
        >
          {traduire("Encaisser {montant}", { montant: montantDansPhrase(reste) })}
        </Bouton>
      )}
      {part && (
        <Bouton variante="principal" onClick={onDepart}>
          {traduire("Partir en livraison")}
        </Bouton>
      )}
      {peutRemettre(suivie) && !aLaCaisse && (
        <Bouton
          variante="principal"
          icone={Check}
          chargement={occupe}
          onClick={() => ecrire(() => remettreCommande(emporter, utilisateur._id))}
        >
          {MODES[mode].remise}
        </Bouton>
      )}
      {peutAnnuler(suivie) && !aLaCaisse && (
        <Bouton
          variante="fantome"
          icone={X}
          chargement={occupe}
          onClick={() => ecrire(() => annulerCommandeEmporter(emporter, utilisateur._id))}
        >
          {traduire("Annuler la commande")}
        </Bouton>
      )}
    </div>
  );
}
