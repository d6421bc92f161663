/*
 * Draws the form that sends stock to another establishment. The typed rows stay in the form's
 * draft, and lignesEnvoyees reduces them to the rows fit to send; the checks, the warning about
 * stock, the button's count and the request all start from that result. The draft last asked for
 * is kept apart, under the form's key, by demandesSous: enregistrer sets it before calling the
 * server, and verifier and avertir compare the current draft with it to tell a repeated try from a
 * new transfer.
 */
import { ArrowLeftRight } from "lucide-react";
import { useEffect, useState } from "react";
import { useStore } from "zustand";
import { demandesSous } from "@/core/data/clesSaisies";
import { donneesLocales } from "@/core/data/donneesLocales";
import { nouvelId } from "@/core/data/ecrireDocument";
import { identiques } from "@/core/data/identiques";
import { ErreurApi } from "@/core/device/appelServeur";
import { notifier, texteEchec } from "@/core/device/notifications";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { arrondiQuantite } from "@/core/settings/nombres";
import { joindre } from "@/core/settings/textes";
import { articlesActifs } from "@/dialogs/articles/ChoixArticleStock";
import { avecNumero, LigneSortieStock } from "@/dialogs/purchasing/LigneSortieStock";
import { LignesArticles, type ProprietesLigne } from "@/dialogs/purchasing/LignesArticles";
import { stockCourant } from "@/domain/stock/niveaux";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import { Refus } from "@/ui/blocks/Refus";
import { ChampDe } from "@/ui/forms/ChampDe";
import { FenetreFormulaire } from "@/ui/forms/FenetreFormulaire";
import { ListeDeroulante } from "@/ui/forms/ListeDeroulante";
import { SaisieTexte } from "@/ui/forms/Saisie";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { chargerDestinationsTransfert, envoyerTransfertStock } from "@/writers/stock/mouvements";
import { numerosSortis, refusSeries } from "./ajustement";

type Destinations = Awaited<ReturnType<typeof chargerDestinationsTransfert>>;

/** The other establishments of the organisation, which only the server knows. */
function useDestinations() {
  // Neither field is set while the answer is awaited. A failure leaves destinations undefined,
  // which keeps the list disabled.
  const [etat, setEtat] = useState<{ destinations?: Destinations; echec?: string }>({});
  useEffect(() => {
    let ferme = false;
    // An answer that comes after the window closed is dropped: ferme is then true and the || skips
    // setEtat.
    chargerDestinationsTransfert().then(
      (destinations) => ferme || setEtat({ destinations }),
      (echec) => ferme || setEtat({ echec: texteEchec(echec) }),
    );
    return () => {
      ferme = true;
    };
  }, []);
  return etat;
}

interface LigneEnvoi {
  cle: string;
  articleId: string;
  /**
   * Undefined until something is typed; lignesEnvoyees reads that as 0 and leaves the row out.
   */
  quantite: number | undefined;
  /** Numbers of the devices that leave, as typed or scanned. */
  series: string;
}

interface Envoi {
  /** Empty until one is chosen. */
  destination: string;
  lignes: readonly LigneEnvoi[];
  note: string;
}

const nouvelleLigne = (articleId = ""): LigneEnvoi => ({
  cle: nouvelId(),
  articleId,
  quantite: undefined,
  series: "",
});

/**
 * Rows without an article or a positive quantity vanish here, so a blank row at the end blocks
 * nothing: of (A, 2), (none, 5) and (B, undefined), only A is sent.
 */
const lignesEnvoyees = ({ lignes }: Envoi) =>
  lignes.flatMap((ligne) => {
    const { articleId } = ligne;
    // Rounded before the test below, so a quantity that rounds to 0 is left out too.
    const quantite = arrondiQuantite(ligne.quantite ?? 0);
    const series = numerosSortis(ligne);
    return articleId && quantite > 0 ? { articleId, quantite, ...(series.length && { series }) } : [];
  });

/** What leaves beyond the stock that is known: it may have come in without being entered. */
function depassements(envoi: Envoi): string | undefined {
  const stock = stockCourant(donneesLocales.getState());
  // Compares row by row, which is enough because verifierLignes refuses an article given twice.
  // Sending 5 where 3 are known names the article with 3 in brackets; an article missing from the
  // stock map is passed over.
  const manques = lignesEnvoyees(envoi).flatMap(({ articleId, quantite }) => {
    const etat = stock.get(articleId);
    return etat && quantite > etat.quantite
      ? `${etat.article.nom} (${quantiteAvecUnite(etat.quantite, etat.article.unite)})`
      : [];
  });
  return manques.length
    ? traduire("Plus que le stock connu : {articles}.", { articles: manques.join(", ") })
    : undefined;
}

function verifierLignes(envoi: Envoi): string | false {
  const lignes = lignesEnvoyees(envoi);
  if (!lignes.length) return traduire("Indiquez les articles envoyés et leur quantité.");
  if (new Set(lignes.map(({ articleId }) => articleId)).size < lignes.length)
    return traduire("Un article apparaît deux fois : regroupez les quantités sur une seule ligne.");
  // Goes over the rows as typed, not those fit to send: device numbers entered on a row whose
  // quantity is missing are refused here instead of being dropped unseen. The first message wins.
  return envoi.lignes.map(refusSeries).find(Boolean) ?? false;
}

/** Sends goods to another establishment: the server takes them out of the stock here, and they are counted there. */
export function FenetreTransfert({ onFermer }: { onFermer: () => void }) {
  const { destinations, echec } = useDestinations();
  // A single establishment counts as chosen although the draft still holds an empty destination,
  // so the choice has to be read through this function. Gives undefined until the list has
  // arrived.
  const trouver = ({ destination }: Envoi) =>
    destinations?.length === 1 ? destinations[0] : destinations?.find(({ id }) => id === destination);
  const demande = (envoi: Envoi) => {
    const note = envoi.note.trim();
    return {
      destination: trouver(envoi)?.id ?? "",
      lignes: lignesEnvoyees(envoi),
      ...(note && { note }),
    };
  };
  const formulaire = useFormulaire<Envoi>({
    depart: () => ({ destination: "", lignes: [nouvelleLigne()], note: "" }),
    // Numbered devices taken out by the first try may no longer be in stock, and refusSeries would
    // reject them. A draft changed since then goes through the checks again.
    verifier: (envoi, cle) => ({
      destination: !trouver(envoi) && traduire("Choisissez l’établissement."),
      // What a first try without an answer took out is no reason to refuse the next.
      lignes: !identiques(demandesSous(cle).transfert, envoi) && verifierLignes(envoi),
    }),
    // With a try still unanswered, the same draft passes without a word and a changed one gets the
    // warning. Otherwise the quantities are compared with the known stock.
    avertir: (envoi, cle) => ({
      lignes: demandesSous(cle).transfert
        ? !identiques(demandesSous(cle).transfert, envoi) &&
          traduire(
            "Le serveur n’a pas répondu au premier envoi, qui est peut-être parti : regardez les mouvements avant d’en envoyer un autre.",
          )
        : depassements(envoi),
    }),
    enregistrer: async (envoi, cle) => {
      // What the last press asked for, while no answer has come.
      const demandes = demandesSous(cle);
      // Noted before the call, so that it is still there when the call fails.
      demandes.transfert = envoi;
      const { numero, crees } = await envoyerTransfertStock(demande(envoi), cle).catch((echec) => {
        // Forgotten only when the server's error says that nothing can have been done. After
        // another failure the outcome is unknown, and the draft is kept for the next try.
        if (echec instanceof ErreurApi && !echec.peutEtreFait) delete demandes.transfert;
        throw echec;
      });
      notifier(traduire("Transfert {numero} envoyé", { numero }), {
        detail: joindre(
          traduire("vers {nom}", { nom: trouver(envoi)?.nom ?? "" }),
          crees.length > 0 && traduire("articles créés là-bas : {noms}", { noms: crees.join(", ") }),
        ),
      });
      onFermer();
    },
  });
  // Counts the rows fit to send, so the button announces what will leave and not how many rows are
  // on screen.
  const nombre = useValeurs(formulaire, (envoi) => lignesEnvoyees(envoi).length);
  return (
    <FenetreFormulaire
      de={formulaire}
      forme="panneau"
      taille="lg"
      icone={ArrowLeftRight}
      titre={traduire("Transférer du stock")}
      description={traduire(
        "Vers un autre établissement : le stock sort d’ici tout de suite, et sera compté à l’arrivée.",
      )}
      onFermer={onFermer}
      action={traduirePluriel(nombre, "Envoyer {n} article", "Envoyer {n} articles")}
    >
      <Refus>{echec}</Refus>
      {destinations?.length === 0 && (
        <Encart>{traduire("Votre organisation n’a pas d’autre établissement.")}</Encart>
      )}
      <ChampDe de={formulaire} nom="destination" libelle={traduire("Vers")}>
        {({ valeur, onChange }) => (
          <ListeDeroulante
            disabled={!destinations?.length}
            value={destinations?.length === 1 ? destinations[0]?.id : valeur}
            onChange={({ target }) => onChange(target.value)}
          >
            <option value="">
              {destinations || echec !== undefined
                ? traduire("Choisir l’établissement…")
                : traduire("Chargement…")}
            </option>
            {destinations?.map(({ id, nom, ville }) => (
              <option key={id} value={id}>
                {joindre(nom, ville)}
              </option>
            ))}
          </ListeDeroulante>
        )}
      </ChampDe>
      <ChampDe groupe de={formulaire} nom="lignes" libelle={traduire("Articles")}>
        {({ valeur, onChange }) => (
          <LignesArticles
            lignes={valeur}
            onChange={onChange}
            nouvelle={nouvelleLigne}
            avecNumero={avecNumero}
          >
            {(ligne) => <LigneEnvoyee {...ligne} />}
          </LignesArticles>
        )}
      </ChampDe>
      <ChampDe
        de={formulaire}
        nom="note"
        libelle={traduire("Note")}
        aide={traduire("Facultatif : chauffeur, véhicule, heure de départ…")}
      >
        {(champ) => <SaisieTexte {...champ} maxLength={200} />}
      </ChampDe>
    </FenetreFormulaire>
  );
}

function LigneEnvoyee(ligne: ProprietesLigne<LigneEnvoi>) {
  const articles = useStore(donneesLocales, (donnees) => articlesActifs(donnees.articles));
  return (
    <LigneSortieStock
      {...ligne}
      articles={articles}
      libelleQuantite={traduire("Quantité envoyée")}
      libelleNumeros={traduire("Numéros envoyés")}
      numerosAttendus={traduire("Numéros de série ou IMEI, scannés ou saisis, séparés par des espaces")}
    />
  );
}
