/*
 * Receives a stock transfer sent by another establishment. The form holds one received value for
 * each line, matched by position, and starts as if everything sent had come. Two functions read it
 * against the transfer: ecarts lists the differences, lignesArrivees builds the lines to put into
 * stock. The check, the warning and the saving all rest on these two, so what is announced matches
 * what is written.
 */
import { ArrowLeftRight } from "lucide-react";
import { useStore } from "zustand";
import type { LigneMouvement, TransfertStock } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId } from "@/core/data/listes";
import { notifier } from "@/core/device/notifications";
import { auteurCourant } from "@/core/device/sessionUtilisateur";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { arrondiQuantite, formaterNombre, TOLERANCE_QUANTITE } from "@/core/settings/nombres";
import { citer } from "@/core/settings/textes";
import { SeriesRecues } from "@/dialogs/purchasing/SeriesRecues";
import { quantiteAvecUnite, uniteAccordee } from "@/domain/stock/unites";
import { Encart } from "@/ui/blocks/Encart";
import { Fenetre } from "@/ui/blocks/Fenetre";
import { CadreFormulaire, PiedFormulaire } from "@/ui/forms/CadreFormulaire";
import { ChampDe } from "@/ui/forms/ChampDe";
import type { Formulaire } from "@/ui/forms/formulaire";
import { SaisieDecimale } from "@/ui/forms/SaisieDecimale";
import { useFormulaire, useValeurs } from "@/ui/forms/useFormulaire";
import { classes } from "@/ui/theme/classes";
import { sansVides } from "@/writers/ecriture";
import { receptionnerTransfert } from "@/writers/stock/mouvements";

/**
 * Taken from the transfer's own type, so it follows that type if its lines change.
 */
type LigneTransfert = TransfertStock["lignes"][number];

/**
 * Reads the store once without subscribing, which suits the starting values; the rows subscribe
 * for themselves.
 */
const trouverArticle = (id: string) => indexerParId(donneesLocales.getState().articles).get(id);

/** What was found of a line: devices by their numbers, the rest by its quantity. */
type Recu = number | undefined | readonly string[];

interface Comptage {
  /** Of each line, in their order. */
  recus: readonly Recu[];
}

/**
 * Reduces both shapes to a number: a list of three numbers gives 3, an empty field gives 0, and a
 * typed quantity is rounded.
 */
const compter = (recu: Recu): number => (typeof recu === "object" ? recu.length : arrondiQuantite(recu ?? 0));

/**
 * Works in both directions, so 9 or 11 against 10 sent is a gap. The tolerance keeps the residue
 * of decimal arithmetic from passing for one.
 */
const manqueOuExces = ({ quantite }: LigneTransfert, recu: Recu) =>
  Math.abs(compter(recu) - quantite) > TOLERANCE_QUANTITE;

/**
 * The position links a line to what was received, so recus must keep the length and order of the
 * lines. With 10 and 4 sent and 10 and 3 received, the result is the second line alone, with recu
 * at 3.
 */
const ecarts = ({ lignes }: TransfertStock, { recus }: Comptage) =>
  lignes.flatMap((ligne, rang) =>
    manqueOuExces(ligne, recus[rang]) ? [{ ...ligne, recu: compter(recus[rang]) }] : [],
  );

/**
 * Lines of which nothing came are dropped instead of being entered at 0; they still appear among
 * the gaps. The cost is the one the transfer carries, not the local one.
 */
const lignesArrivees = ({ lignes }: TransfertStock, { recus }: Comptage): LigneMouvement[] =>
  lignes.flatMap(({ articleId, cout }, rang) => {
    const recu = recus[rang];
    const quantite = compter(recu);
    // Devices keep their numbers, in a copy because the received list is read-only. A line counted
    // by quantity has no series.
    const series = typeof recu === "object" ? [...recu] : undefined;
    return quantite > 0 ? sansVides({ articleId, quantite, cout, series }) : [];
  });

interface Proprietes {
  transfert: TransfertStock;
  onFermer: () => void;
}

/** Counts what another establishment has sent. */
export function FenetreReceptionTransfert({ transfert, onFermer }: Proprietes) {
  const { numero, depuis, lignes, note } = transfert;
  const formulaire = useFormulaire<Comptage>({
    // Whoever receives corrects differences instead of typing it all. An article with serie starts
    // from the numbers sent, or from an empty list if the line has none; the others, and articles
    // not found here, start from the quantity.
    depart: () => ({
      recus: lignes.map(({ articleId, quantite, series = [] }) =>
        trouverArticle(articleId)?.serie ? series : quantite,
      ),
    }),
    // Refuses a reception where each line came to nothing, because there would be no line to
    // enter.
    verifier: (comptage) => ({
      recus: !lignesArrivees(transfert, comptage).length && traduire("Indiquez ce qui est arrivé."),
    }),
    enregistrer: async (comptage) => {
      // The same gaps serve for the stored note and for the message, so both give the same number.
      const notes = ecarts(transfert, comptage);
      // Received comes before sent: a line of 10 with 9 found ends in "9 / 10".
      const liste = notes
        .map(({ nom, recu, quantite }) => `${nom} ${formaterNombre(recu)} / ${formaterNombre(quantite)}`)
        .join(", ");
      // The note is left undefined when nothing differs. The result tells whether this call did
      // the reception.
      const nouveau = await receptionnerTransfert(
        transfert,
        lignesArrivees(transfert, comptage),
        notes.length ? traduire("Écarts : {liste}", { liste }) : undefined,
        auteurCourant(),
      );
      // A falsy result means the transfer was already received, so the message says that instead
      // of claiming success. The window closes in both cases.
      if (nouveau)
        notifier(traduire("Transfert {numero} réceptionné", { numero }), {
          detail: notes.length
            ? traduirePluriel(notes.length, "{n} écart noté", "{n} écarts notés")
            : traduire("Tout est arrivé"),
        });
      else notifier(traduire("Le transfert {numero} était déjà réceptionné", { numero }), { ton: "info" });
      onFermer();
    },
  });
  return (
    <Fenetre
      forme="panneau"
      icone={ArrowLeftRight}
      titre={traduire("Réceptionner le transfert {numero}", { numero })}
      description={traduire("Envoyé par {nom}. Comptez ce qui est arrivé ; un écart sera noté.", {
        nom: depuis.nom,
      })}
      onFermer={onFermer}
      pied={
        <PiedFormulaire de={formulaire} onAnnuler={onFermer} retour={traduire("Plus tard")}>
          {traduire("Réceptionner")}
        </PiedFormulaire>
      }
    >
      <CadreFormulaire de={formulaire}>
        <ChampDe groupe de={formulaire} nom="recus" libelle={traduire("Articles")}>
          {({ valeur: recus, onChange }) => (
            <ul className="divide-y divide-trait">
              {lignes.map((ligne, rang) => (
                <LigneArrivee
                  key={rang}
                  ligne={ligne}
                  recu={recus[rang]}
                  toutes={recus.flatMap((un) => (typeof un === "object" ? un : []))}
                  onChange={(recu) => onChange(recus.map((un, i) => (i === rang ? recu : un)))}
                />
              ))}
            </ul>
          )}
        </ChampDe>
        {note && <p className="text-petit wrap-anywhere text-encre-2">{citer(note)}</p>}
        <AvisEcarts de={formulaire} transfert={transfert} />
      </CadreFormulaire>
    </Fenetre>
  );
}

interface ProprietesLigne {
  ligne: LigneTransfert;
  recu: Recu;
  /** Numbers of all devices that came. */
  toutes: readonly string[];
  /**
   * Hands back the new value of this line alone; the parent puts it at the line's position in a
   * new array and leaves the others as they are.
   */
  onChange: (recu: Recu) => void;
}

/**
 * The shape of recu picks the control, a list of numbers or a quantity field, so a row keeps its
 * control even if the article changes while the window is open. The list of devices needs the
 * article and is not drawn without it.
 */
function LigneArrivee({ ligne, recu, toutes, onChange }: ProprietesLigne) {
  const { articleId, nom, quantite } = ligne;
  // The sender's article may be unknown here, so this can be undefined; the name then still comes
  // from the line.
  const article = useStore(donneesLocales, ({ articles }) => indexerParId(articles).get(articleId));
  // The local unit comes first, then the one sent with the line. An empty unit shows the bare
  // number, with no suffix on the field.
  const unite = article?.unite ?? ligne.unite ?? "";
  return (
    <li className="flex flex-wrap items-center gap-3 py-2.5">
      <span className="min-w-0 flex-1">
        <span className="block font-medium wrap-anywhere">{nom}</span>
        <span className={classes("text-xs", manqueOuExces(ligne, recu) ? "text-alerte" : "text-encre-3")}>
          {traduire("Envoyé : {quantite}", {
            quantite: unite ? quantiteAvecUnite(quantite, unite) : formaterNombre(quantite),
          })}
        </span>
      </span>
      {typeof recu === "object" ? (
        article && (
          <div className="basis-full">
            <SeriesRecues article={article} series={recu} toutes={toutes} onChange={onChange} />
          </div>
        )
      ) : (
        <SaisieDecimale
          aria-label={traduire("{nom} reçus", { nom })}
          valeur={recu}
          onChange={onChange}
          suffixe={unite && uniteAccordee(unite, 2)}
          className="w-36"
        />
      )}
    </li>
  );
}

function AvisEcarts({ de, transfert }: { de: Formulaire<Comptage>; transfert: TransfertStock }) {
  // The selector gives a number, which stays equal while corrections leave the count of gaps
  // unchanged. Returning the list would yield a new array at each change. The comparison with 0
  // below also keeps a bare 0 from being drawn.
  const n = useValeurs(de, (comptage) => ecarts(transfert, comptage).length);
  return (
    n > 0 && (
      <Encart ton="alerte">
        {traduirePluriel(
          n,
          "{n} écart avec l’envoi : il sera noté.",
          "{n} écarts avec l’envoi : ils seront notés.",
        )}
      </Encart>
    )
  );
}
