/*
 * Turns the address into a table, takeaway or counter sheet with its bill, and lays out the screen
 * where the order is taken. EcranTable settles what is shown, or why nothing can be, and passes it
 * down as one object, affichee. PriseCommande then arranges catalogue and order: side by side on a
 * wide screen, otherwise with a bar at the bottom that opens the order over everything. Both
 * layouts use the same send function, which puts the id of a newly opened bill in the address once
 * it exists.
 */
import { ArrowLeft, ChevronUp, CircleCheckBig, MapPinOff } from "lucide-react";
import { type ReactNode, useRef, useState } from "react";
import { createPortal } from "react-dom";
import { useNavigate, useParams, useSearchParams } from "react-router";
import { useStore } from "zustand";
import { useShallow } from "zustand/react/shallow";
import { nomUtilisateur } from "@/core/access/roles";
import type { Collections } from "@/core/data/documents/collections";
import { indexer, sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { useMaintenant } from "@/core/device/horloge";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { compterArticles } from "@/core/settings/nombres";
import { formaterTelephone } from "@/core/settings/telephones";
import { joindre } from "@/core/settings/textes";
import { reglagesMateriel } from "@/devices/output/reglagesMateriel";
import { articlesPris } from "@/dialogs/articles/envoyerPanier";
import { commandeFeuille, feuilleCommande, libelleFeuille } from "@/domain/orders/feuilleCommande";
import { type MinimumAddition, minimumAddition } from "@/domain/orders/minimumTable";
import { routeSalle, routeTable } from "@/domain/orders/routesSalle";
import { demandesTablesEnCours } from "@/domain/service/demandesTables";
import { nombreArticlesEnvoi, quantiteArticles } from "@/domain/service/envoisCaisse";
import { pretesAddition, pretesReglees } from "@/domain/service/tablesSalle";
import { EtatVide } from "@/ui/blocks/EtatVide";
import { LienBouton } from "@/ui/blocks/LienBouton";
import { Montant } from "@/ui/blocks/Montant";
import { useModale } from "@/ui/blocks/modale";
import { Pastille } from "@/ui/blocks/Pastille";
import { useCodesLus } from "@/ui/forms/lecteurCodesBarres";
import { classes, type Icone, VARIANTES_BOUTON } from "@/ui/theme/classes";
import { useEcranEtroit, useEcranLarge } from "@/ui/theme/ecranLarge";
import { messageTableDisparue } from "@/writers/service/demandesTables";
import { resumeDemandes } from "../sends/FenetreDemandesTables";
import { useLignesEnCours } from "../useLignesEnCours";
import { BoutonsTable } from "./BoutonsTable";
import { useEnvoisAddition } from "./CartesEnvois";
import { GrilleCommande, RechercheCommande } from "./CatalogueCommande";
import { envoyerCommande } from "./envoyerCommande";
import { type AdditionAffichee, etatCommande } from "./etatCommande";
import { FenetresCommande } from "./FenetresCommande";
import { montantTable } from "./montantTable";
import { PanneauCommande, quantiteEnvoyeeAddition } from "./PanneauCommande";
import { scannerArticle } from "./panierCommande";
import { useAdditionListe } from "./useAdditionListe";
import { useFeuilleOuverte } from "./useFeuilleOuverte";

/** Takes the order of a table, or of a customer who orders at the till. */
export function EcranTable() {
  const { tableId = "" } = useParams();
  const [adresse] = useSearchParams();
  const donnees = useListes();
  const feuille = feuilleCommande(donnees, tableId);
  if (!feuille)
    return (
      <SansFeuille
        icone={MapPinOff}
        titre={traduire("Table introuvable")}
        description={messageTableDisparue()}
      />
    );

  const addition = adresse.get("addition");
  // Three cases in one value: undefined for no new bill, an empty text for a new one without a
  // name, and otherwise its name. Tests must therefore compare with undefined, as an empty name is
  // falsy. "?addition=nouvelle&nom=%20Bar%20" gives "Bar", but only on a real table.
  const nouvelle = feuille.table && addition === "nouvelle" ? (adresse.get("nom") ?? "").trim() : undefined;
  // A new bill has no order behind it yet, even if the table already has other bills. Looking one
  // up here would show the articles of somebody else.
  const commande = nouvelle === undefined ? commandeFeuille(donnees, feuille, addition) : undefined;
  // A takeaway order counts as over when it has no bill and some step beyond "depart". With no
  // step at all, or only "depart", it has just begun and the order can still be taken.
  const etapes = indexer(donnees.suivisEmporter, "emporterId").get(tableId) ?? [];
  if (feuille.fiche && !commande && etapes.some(({ statut }) => statut !== "depart"))
    return (
      <SansFeuille
        icone={CircleCheckBig}
        titre={traduire("Commande {numero} terminée", { numero: feuille.fiche.numero })}
        description={traduire(
          "Elle a été remise au client ou annulée. Créez une nouvelle commande à emporter si besoin.",
        )}
      />
    );
  const libelle = libelleFeuille(donnees, feuille, { commande, nouvelle });
  return <PriseCommande affichee={{ feuille, commande, nouvelle, libelle }} donnees={donnees} />;
}

interface ProprietesSans {
  icone: Icone;
  titre: string;
  description: string;
}

const SansFeuille = (proprietes: ProprietesSans) => (
  <EtatVide
    {...proprietes}
    className="my-auto"
    action={<LienBouton to="/salle">{traduire("Retour au plan de salle")}</LienBouton>}
  />
);

interface Proprietes {
  affichee: AdditionAffichee;
  donnees: Collections;
}

/**
 * The hooks that follow the sheet, read scanned codes and settle the list's bill run here, above
 * both layouts. They keep going when the panel moves from the side to the full screen layer or is
 * closed.
 */
function PriseCommande({ affichee, donnees }: Proprietes) {
  useFeuilleOuverte(affichee);
  useCodesLus(
    scannerArticle,
    undefined,
    useStore(reglagesMateriel, ({ lecteur }) => lecteur),
  );
  const envoyer = useEnvoi(affichee);
  const aChoisir = useAdditionListe(affichee, donnees);
  // A state and not a ref, because setting it renders again. GrilleCommande is memoised and
  // receives null at first; this second render is what hands it the scrolling element.
  const [defilant, setDefilant] = useState<HTMLElement | null>(null);
  // Matters only when the screen is not wide. It is set back to false during render as soon as the
  // screen is, so narrowing it again does not reopen the layer by itself.
  const [ticketOuvert, setTicketOuvert] = useState(false);
  const large = useEcranLarge();
  const etroit = useEcranEtroit();
  // A panel that came back over the payment would take its keyboard.
  if (large && ticketOuvert) setTicketOuvert(false);
  return (
    <div className="flex h-full">
      <div className="flex min-w-0 flex-1 flex-col">
        <div
          ref={setDefilant}
          className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-3 pb-5 [overflow-anchor:none] sm:px-5"
        >
          {/* One block, whose height tells the grid that something above has come or gone. */}
          <div>
            <Entete affichee={affichee} donnees={donnees} />
            <div className="sticky top-0 z-10 -mx-1 bg-fond px-1 py-3">
              <RechercheCommande />
            </div>
            <GrilleCommande defilant={defilant} />
          </div>
        </div>
        {!large && (
          <BarreCommande affichee={affichee} donnees={donnees} onOuvrir={() => setTicketOuvert(true)} />
        )}
      </div>
      {large ? (
        <aside className="w-95 shrink-0 border-l border-trait bg-surface">
          <PanneauCommande affichee={affichee} aChoisir={aChoisir} onEnvoyer={envoyer} />
        </aside>
      ) : (
        ticketOuvert && (
          <PleinEcran titre={traduire("Commande")} onFermer={() => setTicketOuvert(false)}>
            <PanneauCommande
              affichee={affichee}
              aChoisir={aChoisir}
              onEnvoyer={envoyer}
              entete={etroit && <SuiteEntete affichee={affichee} donnees={donnees} />}
              onFermer={() => setTicketOuvert(false)}
            />
          </PleinEcran>
        )
      )}
      <FenetresCommande feuille={affichee.feuille} />
    </div>
  );
}

/** Sends the list, then shows the bill that it went to. */
function useEnvoi(affichee: AdditionAffichee): () => Promise<string | undefined> {
  const naviguer = useNavigate();
  // Resolves to the id of the bill that received the articles, or to undefined when
  // envoyerCommande returned none; in that case the address is left alone.
  return async () => {
    const commande = await envoyerCommande(affichee);
    if (!commande) return undefined;
    const { _id, tableId } = commande;
    // Taken from the bill shown when the send began. If there was none, this send opened it, and
    // the address must now name it: one that still said "nouvelle" would go on showing an empty
    // new bill. A send to a bill already on screen needs no navigation.
    const ouverte = !affichee.commande;
    // Whoever went to another table meanwhile stays there.
    if (ouverte && etatCommande.getState().tableId === tableId)
      await naviguer(routeTable(tableId, { addition: _id }), { replace: true });
    return _id;
  };
}

/**
 * Goes from the most particular sheet to the most common: the counter first, then a takeaway with
 * its customer's details, and last a table. A table without a bill tells its number of places
 * instead of an opening time.
 */
function sousTitre({ feuille, commande, nouvelle }: AdditionAffichee, donnees: Collections): string {
  const { auComptoir, fiche, table } = feuille;
  // Undefined without a bill, which is what the branches below test to choose between an opening
  // and an invitation to order.
  const ouverture = commande && {
    heure: formaterHeure(commande.creeLe),
    nom: nomUtilisateur(donnees, commande.serveurId),
  };
  if (auComptoir)
    return ouverture
      ? traduire("Sur place · ouverte à {heure} par {nom}", ouverture)
      : traduire("Le client commande à la caisse et consomme sur place");
  if (fiche) {
    const { client, heure } = fiche;
    return joindre(
      client.telephone && formaterTelephone(client.telephone),
      client.adresse,
      heure ? traduire("pour {heure}", { heure: formaterHeure(heure) }) : traduire("dès que possible"),
    );
  }
  if (ouverture && nouvelle === undefined) return traduire("Ouverte à {heure} par {nom}", ouverture);
  const places = traduirePluriel(table?.places ?? 0, "{n} place", "{n} places");
  return `${places} · ${traduire("nouvelle commande")}`;
}

/** On a phone the name alone: the articles need the room, and the order's sheet tells the rest. */
function Entete({ affichee, donnees }: Proprietes) {
  // A narrow screen keeps only the way back and the name. The subtitle, the marks and the table
  // buttons then go to SuiteEntete, which EcranTable's full screen panel shows under the same
  // condition, so they are not drawn twice.
  const etroit = useEcranEtroit();
  return (
    <header className="flex flex-wrap items-center gap-x-4 gap-y-2 pt-3 max-sm:gap-x-2 max-sm:pt-1 sm:pt-4">
      <LienBouton
        to={routeSalle(affichee.feuille)}
        variante="fantome"
        icone={ArrowLeft}
        aria-label={traduire("Retour au plan de salle")}
        title={traduire("Retour au plan de salle")}
        className="-ml-2 w-11 px-0"
      />
      <div className="min-w-0 flex-1">
        <div className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
          <h1 className="min-w-0 titre-page max-sm:truncate sm:wrap-anywhere">{affichee.libelle}</h1>
          {!etroit && <Reperes affichee={affichee} donnees={donnees} />}
        </div>
        {!etroit && <p className="text-petit leading-5 text-encre-3">{sousTitre(affichee, donnees)}</p>}
      </div>
      {!etroit && (
        <div className="flex gap-2 empty:hidden">
          <BoutonsTable {...affichee} />
        </div>
      )}
    </header>
  );
}

/** What the heading has no room for. */
const SuiteEntete = ({ affichee, donnees }: Proprietes) => (
  <div className="flex flex-wrap items-center gap-2">
    <p className="w-full text-petit leading-5 text-encre-3">{sousTitre(affichee, donnees)}</p>
    <Reperes affichee={affichee} donnees={donnees} />
    <BoutonsTable {...affichee} />
  </div>
);

/**
 * The amount consumed is worked out only with a bill; before that, the mark shows the minimum
 * alone.
 */
const Reperes = ({ affichee: { feuille, commande }, donnees }: Proprietes) => (
  <>
    {/* The name of the others begins with it. */}
    {feuille.table && <Pastille>{feuille.zone}</Pastille>}
    {feuille.table?.minimum && (
      <Minimum
        minimum={feuille.table.minimum}
        addition={commande && minimumAddition(donnees, commande._id)}
      />
    )}
  </>
);

/**
 * Green needs a bill that lacks exactly 0. Without a bill, addition is undefined and the
 * comparison fails, so the mark keeps its alert tone: a minimum that nobody has begun to spend is
 * not met.
 */
const Minimum = ({ minimum, addition }: { minimum: number; addition?: MinimumAddition }) => (
  <Pastille
    ton={addition?.manque === 0 ? "succes" : "alerte"}
    className="chiffres h-auto min-h-6 whitespace-normal"
  >
    {joindre(
      traduire("Minimum {montant}", { montant: montantDansPhrase(minimum) }),
      addition && traduire("consommé {montant}", { montant: montantDansPhrase(addition.consomme) }),
    )}
  </Pastille>
);

/**
 * The order in a word, under the thumb; opens it whole. It keeps its place and its height from the first article on: what
 * comes up under a finger would take its next tap.
 */
function BarreCommande({ affichee, donnees, onOuvrir }: Proprietes & { onOuvrir: () => void }) {
  const liste = useStore(
    etatCommande,
    useShallow(({ panier, enRoute }) => ({ panier, enRoute })),
  );
  const commandeId = affichee.commande?._id;
  // Counted in the total and also told apart below it. With 3 articles sent, 2 waiting at the till
  // and 1 in the list, the title says 6 articles and the detail says 1 to send.
  const aEnvoyer = quantiteArticles(articlesPris(donnees, liste));
  const { attendus: envois, refuses } = useEnvoisAddition(donnees, affichee);
  // Those of the amount beside it.
  const n = quantiteEnvoyeeAddition(donnees, commandeId) + sommeDe(envois, nombreArticlesEnvoi) + aEnvoyer;
  const { tableId } = affichee.feuille;
  const clients = demandesTablesEnCours(donnees, useMaintenant(30_000), tableId);
  // Two sources that do not overlap in kind: dishes already paid for, found by table since no bill
  // holds them, and those of the bill on screen.
  const prets =
    pretesReglees(donnees, useLignesEnCours(), tableId).length + pretesAddition(donnees, commandeId).length;
  // Only chooses the quieter look of the button, which opens the order either way. Orders waiting
  // at the till need no test of their own: without a bill, useEnvoisAddition returns none.
  const vide = !commandeId && !aEnvoyer && !clients.total && !prets && !refuses.length;
  const attendus = joindre(
    prets > 0 && traduirePluriel(prets, "{n} prêt", "{n} prêts"),
    resumeDemandes(clients),
  );
  // With no article to count, what waits for the waiter takes the title, and the amount is hidden.
  // With n at 0 and 2 dishes ready, the title reads "2 prêts" and no detail follows; with n at 3,
  // the same words move to the detail. If nothing waits either, the title falls back to the order
  // with its count of 0.
  const seuls = n === 0 && attendus;
  const detail = joindre(aEnvoyer > 0 && traduire("{n} à envoyer", { n: aEnvoyer }), !seuls && attendus);
  return (
    <div className="border-t border-trait bg-surface p-2.5">
      <button
        type="button"
        onClick={onOuvrir}
        className={classes(
          "bouton h-14 w-full gap-3 px-4 text-left",
          VARIANTES_BOUTON[vide ? "secondaire" : "principal"],
        )}
      >
        <ChevronUp className="size-5 shrink-0" />
        <span className="chiffres min-w-0 flex-1">
          <span className="flex items-baseline justify-between gap-3 text-titre leading-5">
            <span className="truncate">
              {seuls || (
                <>
                  {traduire("Commande")}
                  {"\u00a0· "}
                  {compterArticles(n)}
                </>
              )}
            </span>
            {!seuls && (
              <Montant
                valeur={montantTable(donnees, commandeId).total}
                className="text-lg leading-5 font-bold"
              />
            )}
          </span>
          {detail && <span className="block truncate text-xs leading-4 font-normal">{detail}</span>}
        </span>
      </button>
    </div>
  );
}

/** A layer that fills a narrow screen. */
function PleinEcran({
  titre,
  onFermer,
  children,
}: {
  /**
   * Read out by screen readers as the name of the dialog; it is not drawn, so the children bring
   * their own heading.
   */
  titre: string;
  onFermer: () => void;
  children: ReactNode;
}) {
  // Gives useModale the element to work on. The layer is rendered into the body, out of the
  // scrolling and clipping of the screen below, yet it stays a child of this component for React:
  // state, context and events pass as usual. The negative tabIndex lets code focus the frame
  // without adding it to the Tab order.
  const cadre = useRef<HTMLDivElement>(null);
  useModale(cadre, onFermer);
  return createPortal(
    <div
      ref={cadre}
      role="dialog"
      aria-modal="true"
      aria-label={titre}
      tabIndex={-1}
      className="fixed inset-0 z-40 animate-feuille bg-surface outline-none"
    >
      {children}
    </div>,
    document.body,
  );
}
