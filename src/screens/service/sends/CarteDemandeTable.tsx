/*
 * Shows what comes from a table itself, either a call for somebody or a guest's order, and lets
 * staff answer it. A call is closed by whoever goes. An order is first sorted into articles that
 * can be served, those no longer available and those that still need a weight or a price.
 * Accepting asks for the missing measures one at a time, then for approval, then sorts the order
 * once more and hands it to accepterDemande with the chosen bill. The sorting is repeated because
 * stock and time can move while the card is open.
 */
import { ConciergeBell, QrCode, ReceiptText } from "lucide-react";
import { useState } from "react";
import { useNavigate } from "react-router";
import { doitValiderParCaisse } from "@/core/access/droits";
import { useUtilisateur } from "@/core/access/session";
import type { Collections } from "@/core/data/documents/collections";
import type { Commande, DemandeTable } from "@/core/data/documents/ventes";
import { donneesLocales, relireDonnees } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { maintenantServeur, useMaintenant } from "@/core/device/horloge";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure } from "@/core/settings/dates";
import { montantDansPhrase } from "@/core/settings/formats";
import { fuseauEtablissement } from "@/core/settings/reglagesEtablissement";
import { joindre, nomsIdentiques } from "@/core/settings/textes";
import { useValidationArticleGerant } from "@/dialogs/approval/ValidationArticleGerant";
import { FenetrePesee, FenetrePrixLibre } from "@/dialogs/articles/FenetresSaisie";
import { montantLigne } from "@/domain/catalogue/montantLigne";
import { optionsChoisies, texteOptions } from "@/domain/catalogue/options";
import { commandesOuvertesTable } from "@/domain/orders/commandes";
import { libelleAddition, nomApresTable, nomCommande } from "@/domain/orders/libellesCommandes";
import { routeTable } from "@/domain/orders/routesSalle";
import { totauxCommande } from "@/domain/orders/totauxCommande";
import { type ArticleAPreciser, articlesDeDemande, type Mesures } from "@/domain/service/articlesDemande";
import {
  type AppelEnCours,
  type DemandeEnCours,
  libellePaiementAppel,
  motifsRefusDemande,
} from "@/domain/service/demandesTables";
import { Bouton } from "@/ui/blocks/Bouton";
import { Encart } from "@/ui/blocks/Encart";
import { GroupeChoix } from "@/ui/forms/GroupeChoix";
import { useEcriture } from "@/ui/forms/useEcriture";
import { messagePlusRien, messageTableDisparue, terminerAppel } from "@/writers/service/demandesTables";
import { BoutonsDemande, CadreDemande, LigneDemande } from "./CadreDemande";
import { ReponseDemande } from "./ReponseDemande";
import { accepterDemande, refuserDemande } from "./traiterDemande";

const Heure = ({ heure, detail }: { heure: string; detail?: string }) => (
  <p className="chiffres">
    <time dateTime={heure}>{formaterHeure(heure)}</time>
    {detail && ` · ${detail}`}
  </p>
);

/**
 * Kept apart from the card so that the same wording can be used wherever a call is announced.
 */
export const titreAppel = ({ motif, table }: Pick<AppelEnCours, "motif" | "table">): string =>
  motif === "addition"
    ? traduire("Table {table} : l’addition", { table: nomApresTable(table) })
    : traduire("Table {table} appelle le serveur", { table: nomApresTable(table) });

/** A table that asks for somebody, or for its bill. */
export function CarteAppelTable({ appel, compacte }: { appel: AppelEnCours; compacte?: boolean }) {
  const naviguer = useNavigate();
  const utilisateur = useUtilisateur();
  const { occupe, ecrire } = useEcriture();
  const addition = appel.motif === "addition";
  const aller = async () => {
    if (!utilisateur) return;
    // One card can stand for several calls of the same table, and all of them are closed in turn.
    // A failure stops the loop: calls already closed stay closed, and the reload below is skipped.
    for (const _id of appel.ids) await terminerAppel({ _id }, utilisateur._id);
    await relireDonnees();
  };
  return (
    <CadreDemande
      ton="alerte"
      bordee
      compacte={compacte}
      icone={addition ? ReceiptText : ConciergeBell}
      titre={titreAppel(appel)}
      detail={<Heure heure={appel.creeLe} detail={libellePaiementAppel(appel)} />}
    >
      <BoutonsDemande>
        {addition && !compacte && (
          <Bouton onClick={() => naviguer(routeTable(appel.tableId))}>{traduire("Ouvrir la table")}</Bouton>
        )}
        <Bouton variante="principal" chargement={occupe} onClick={() => ecrire(aller)}>
          {traduire("J’y vais")}
        </Bouton>
      </BoutonsDemande>
    </CadreDemande>
  );
}

interface ProprietesMesure extends Pick<ArticleAPreciser, "demande" | "produit"> {
  onMesurer: (mesure: Mesures[number]) => void;
  onFermer: () => void;
}

/**
 * Two kinds of window give one shape of answer, either a weight or a price, so the caller stores
 * it without knowing which was asked.
 */
const FenetreMesure = ({ demande, onMesurer, ...reste }: ProprietesMesure) =>
  demande === "poids" ? (
    <FenetrePesee {...reste} onPeser={(poids) => onMesurer({ poids })} />
  ) : (
    <FenetrePrixLibre {...reste} onValider={(prix) => onMesurer({ prix })} />
  );

/**
 * Stands among the bill ids in the choice below. It differs from no choice at all: undefined lets
 * the proposal apply, while this value forces a new bill.
 */
const NOUVELLE = "nouvelle";

/** The bill that an order most likely belongs to; none for a new one. */
function additionProposee(
  donnees: Collections,
  ouvertes: readonly Commande[],
  nom: string | undefined,
): Commande | undefined {
  // Keeps the order of ouvertes, gaps included, so that a position found here is also the position
  // of the bill.
  const noms = ouvertes.map(({ _id }) => nomCommande(donnees, _id));
  // A guest who gave no name goes to the first open bill, or to a new one when the table has none.
  if (!nom) return ouvertes[0];
  const sienne = noms.findIndex((connu) => connu && nomsIdentiques(connu, nom));
  if (sienne >= 0) return ouvertes[sienne];
  // With an unknown name, one named bill is enough to propose a new one. For an order from Paul,
  // bills "Awa" and unnamed give a new bill, while two unnamed bills give the first.
  return noms.some(Boolean) ? undefined : ouvertes[0];
}

interface ProprietesDemande {
  demande: DemandeEnCours;
  /** Among other content, which frames it. */
  compacte?: boolean;
}

/** What a guest ordered from the table, for somebody to accept or to refuse. */
export function CarteDemandeTable({ demande, compacte }: ProprietesDemande) {
  const naviguer = useNavigate();
  const donnees = useListes();
  // Renders again every minute, so an article whose availability depends on the time changes state
  // without any new data.
  const maintenant = useMaintenant(60_000);
  const utilisateur = useUtilisateur();
  const { approuver, fenetre } = useValidationArticleGerant();
  const { occupe, ecrire } = useEcriture();
  const [refus, setRefus] = useState(false);
  // Undefined until somebody picks a bill, so the proposal can still follow the bills as they open
  // and close.
  const [choix, setChoix] = useState<string>();
  // The article whose measure is being asked for, with the measures already given for earlier
  // ones. They travel with the question because accepter starts over after each answer.
  const [question, setQuestion] = useState<ArticleAPreciser & { mesures: Mesures }>();
  // Has to stay below the hooks, which React requires in the same order on every render.
  if (!utilisateur) return null;

  const { table, tableId, nom } = demande;
  // Reads the store when called, not the data of the render: the approval below may end long after
  // this render, and its callback would otherwise sort the order with old data.
  const lire = (instant: number, mesures?: Mesures) =>
    articlesDeDemande(demande, donneesLocales.getState(), {
      instant,
      fuseau: fuseauEtablissement(),
      mesures,
    });
  // No measures are given here, so articles to weigh or price stay in aPreciser. They are not
  // struck through, but the total below does not count them.
  const { articles, rangs, indisponibles, aPreciser } = lire(maintenant);
  // An order made only of articles to weigh or price can still be accepted.
  const servie = articles.length + aPreciser.length > 0;
  const tableConnue = indexerParId(donnees.tables).has(tableId);
  const ouvertes = commandesOuvertesTable(donnees, tableId);
  // A picked bill that has closed since is no longer found, and the choice falls back to the
  // proposal.
  const choisie =
    choix === NOUVELLE
      ? undefined
      : (ouvertes.find(({ _id }) => _id === choix) ?? additionProposee(donnees, ouvertes, nom));

  // A product that is gone from the catalogue gives no text, and the line then shows only the name
  // kept in the order.
  const texteChoix = ({ produitId, selection = {} }: DemandeTable["articles"][number]) => {
    const produit = indexerParId(donnees.produits).get(produitId);
    return produit && texteOptions(optionsChoisies(produit, selection).options);
  };

  // Calls itself again through the measure window until nothing is left to specify. With ranks 1
  // and 3 to weigh, the first pass asks for 1, the second carries that weight and asks for 3, and
  // the third goes on to approval.
  const accepter = (mesures: Mesures = {}) => {
    // The server's time decides here, whereas the display follows a clock that moves once a
    // minute.
    const { articles, aPreciser } = lire(maintenantServeur(), mesures);
    const [premier] = aPreciser;
    if (premier) return setQuestion({ ...premier, mesures });
    // What a guest orders needs the approval that it would need from a waiter.
    approuver(articles, (approbateurs) =>
      ecrire(() => {
        // Sorted again after approval, since an article may have run out while somebody was
        // approving. The measures are passed again, or the weighed articles would be missing.
        const lus = lire(maintenantServeur(), mesures);
        return accepterDemande({
          ...lus,
          articles: lus.articles.map((article) => {
            // Approvals are kept by product, so two lines of the same product carry the same
            // approver. An article without one is passed on unchanged.
            const autoriseParId = approbateurs.get(article.produitId);
            return autoriseParId ? { ...article, autoriseParId } : article;
          }),
          demande,
          addition: choisie,
          utilisateur,
          onOuvrir: () => naviguer(routeTable(tableId)),
        });
      }, traduire("Commande non acceptée")),
    );
  };

  return (
    <CadreDemande
      ton="info"
      bordee
      compacte={compacte}
      icone={QrCode}
      titre={joindre(traduire("Table {table}", { table: nomApresTable(table) }), nom)}
      detail={<Heure heure={demande.creeLe} />}
    >
      <ul className="mt-3 flex flex-col gap-1.5 text-sm">
        {demande.articles.map((article, rang) => (
          <LigneDemande
            key={rang}
            article={article}
            options={texteChoix(article)}
            retire={!rangs.includes(rang) && !aPreciser.some((article) => article.rang === rang)}
          />
        ))}
      </ul>
      {indisponibles.length > 0 && (
        <Encart ton="alerte" className="mt-3">
          {servie
            ? traduire("Plus disponible : {liste}. Les autres articles partiront seuls.", {
                liste: [...new Set(indisponibles)].join(", "),
              })
            : messagePlusRien()}
        </Encart>
      )}
      {aPreciser.length > 0 && (
        <Encart ton="info" className="mt-3">
          {traduire("À peser ou à chiffrer en acceptant : {liste}.", {
            liste: [...new Set(aPreciser.map(({ produit }) => produit.nom))].join(", "),
          })}
        </Encart>
      )}
      {!tableConnue && (
        <Encart ton="danger" className="mt-3">
          {messageTableDisparue()}
        </Encart>
      )}
      {ouvertes.length > 0 && !refus && (
        <div className="mt-4">
          <p aria-hidden="true" className="intitule">
            {traduire("Addition")}
          </p>
          <GroupeChoix
            libelle={traduire("Addition")}
            valeur={choisie?._id ?? NOUVELLE}
            onChoisir={setChoix}
            options={[
              ...ouvertes.map((commande) => ({
                id: commande._id,
                libelle: `${libelleAddition(donnees, commande)} · ${montantDansPhrase(totauxCommande(donnees, commande._id).net)}`,
              })),
              {
                id: NOUVELLE,
                libelle: nom ? traduire("Nouvelle addition · {nom}", { nom }) : traduire("Nouvelle addition"),
              },
            ]}
          />
        </div>
      )}
      <p className="chiffres mt-3 border-t border-trait pt-3 text-titre font-semibold">
        {traduire("Total : {montant}", { montant: montantDansPhrase(sommeDe(articles, montantLigne)) })}
      </p>
      <ReponseDemande
        refus={refus}
        setRefus={setRefus}
        occupe={occupe}
        motifs={motifsRefusDemande()}
        onRefuser={(motif) =>
          ecrire(() => refuserDemande(demande, motif, utilisateur._id), traduire("Refus non enregistré"))
        }
        libelleAccepter={
          doitValiderParCaisse(utilisateur.role)
            ? traduire("Accepter et envoyer à la caisse")
            : traduire("Accepter et envoyer")
        }
        acceptable={servie && tableConnue}
        onAccepter={() => accepter()}
      />
      {fenetre}
      {question && (
        <FenetreMesure
          {...question}
          key={question.rang}
          onFermer={() => setQuestion(undefined)}
          onMesurer={(mesure) => {
            // Closes before accepter runs, as that call may open the next question at once. The
            // last state set wins, so in the opposite order the next window would never show.
            setQuestion(undefined);
            // Measures are filed by the article's rank in the order, not by product: the same fish
            // ordered twice is weighed twice.
            accepter({ ...question.mesures, [question.rang]: mesure });
          }}
        />
      )}
    </CadreDemande>
  );
}
