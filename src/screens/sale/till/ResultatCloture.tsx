/*
 * Presents the outcome of a till that has just been closed: the gap between counted and expected
 * cash, the takings, the cash movements and a reconciliation per payment balance. Everything is
 * derived from the props on each render, and nothing is written here. The cash gap is worked out
 * from `comptees` and the expected cash in `bilan`, while the other balances arrive with their
 * gaps already computed in `soldes`. One report object feeds both the WhatsApp text and the
 * reprint, and the last button hands control back through `onNouvelle`.
 */
import { CircleCheck, LockOpen, Printer, Scale } from "lucide-react";
import { useLayoutEffect, useRef } from "react";
import { traduire } from "@/core/i18n/traduire";
import { formaterHeure, jourCommercial } from "@/core/settings/dates";
import { formaterMontant, montantSigne } from "@/core/settings/formats";
import { formatDuree, minutesEntre } from "@/core/settings/fuseaux";
import { useReglagesCourants } from "@/core/settings/reglagesEtablissement";
import { lienWhatsAppLibre } from "@/core/settings/telephones";
import { rapportCaisseTexte } from "@/devices/tickets/ticketRapportCaisse";
import {
  AlerteEcart,
  BilanEncaissements,
  BilanEspeces,
  couleurEcart,
  ListeMouvementsCaisse,
} from "@/dialogs/till/BilanCaisse";
import { LienEtapeCloture } from "@/dialogs/till/EtapeCloture";
import type { BilanSession } from "@/domain/till/bilanSession";
import type { LigneCompteSession } from "@/domain/till/encaissementsParCompte";
import { Bouton, BoutonWhatsApp } from "@/ui/blocks/Bouton";
import { CadreCarte } from "@/ui/blocks/CadreCarte";
import { Encart } from "@/ui/blocks/Encart";
import { EnteteCarte } from "@/ui/blocks/Entetes";
import { classes } from "@/ui/theme/classes";
import { imprimerRapportCaisse } from "./cloturerCaisse";

interface Proprietes {
  bilan: BilanSession;
  /**
   * Cash counted in the drawer at closing, to be set against `bilan.attendues`.
   */
  comptees: number;
  /** When it was closed. */
  fin: string;
  caissier: string;
  /** Name of a person. */
  nom: (id: string) => string;
  note?: string;
  /**
   * The balances other than cash. `RapprochementSoldes` adds the cash line itself, so it must not
   * be in this list.
   */
  soldes: readonly LigneCompteSession[];
  /** Cashiers whose tills are still open. */
  autresOuvertes: readonly string[];
  onNouvelle: () => void;
}

/** What a closed till gave. */
export function ResultatCloture({
  bilan,
  comptees,
  fin,
  caissier,
  nom,
  note,
  soldes,
  autresOuvertes,
  onNouvelle,
}: Proprietes) {
  const { whatsapp } = useReglagesCourants();
  const { session, attendues, mouvements } = bilan;
  // Positive when the drawer holds more than expected, negative when it holds less. With 48 400
  // counted for 48 900 expected, the gap is -500.
  const ecart = comptees - attendues;
  // The truthiness test drops both a gap of 0 and a gap of null, so only balances known to be off
  // are named in the alert.
  const ecartsSoldes = soldes.filter((solde) => solde.ecart);
  // Shared by the WhatsApp link and the reprint, so both give the same figures, closing time and
  // note.
  const rapport = { caissier, bilan, fin, comptees, nom, note, soldes };

  const page = useRef<HTMLDivElement>(null);
  // The count was confirmed at the bottom of the page before.
  useLayoutEffect(() => {
    // A layout effect runs before the browser paints, so the result is not first seen at the old
    // scroll position. With no dependencies it runs on mount only and leaves later scrolling
    // alone.
    page.current?.scrollIntoView({ block: "start" });
  }, []);

  // A cash gap takes precedence in the alert at the top; the other balances are named there only
  // when the cash is exact, and the table further down shows them in either case. The link to the
  // day's closing appears once no other till is open. It uses the business day of the opening, not
  // of `fin`, so a till closed after midnight still leads to the day it was opened for.
  return (
    <div ref={page} className="mx-auto flex w-full max-w-5xl flex-col gap-4 p-4 sm:p-5">
      <header className="flex items-center gap-3">
        <span className="grid size-12 shrink-0 place-items-center rounded-full bg-succes/10 text-succes">
          <CircleCheck className="size-6" />
        </span>
        <div>
          <h1 className="titre-page">{traduire("Caisse clôturée")}</h1>
          <p className="text-encre-3">
            {traduire("Ouverte à {debut}, clôturée à {fin} · {duree}", {
              debut: formaterHeure(session.creeLe),
              fin: formaterHeure(fin),
              duree: formatDuree(Math.round(minutesEntre(session.creeLe, fin))),
            })}
          </p>
        </div>
      </header>
      {ecart === 0 && ecartsSoldes.length > 0 ? (
        <Encart ton="alerte">
          {traduire("Espèces justes, mais écart de solde : {detail}.", {
            detail: ecartsSoldes
              .map((solde) => `${solde.libelle} ${montantSigne(solde.ecart ?? 0)}`)
              .join(", "),
          })}
        </Encart>
      ) : (
        <AlerteEcart ecart={ecart} />
      )}
      <Encart ton={autresOuvertes.length ? "info" : "succes"}>
        {autresOuvertes.length
          ? traduire("Transmis à la comptabilité. Reste à fermer avant la clôture de la journée : {noms}.", {
              noms: autresOuvertes.join(", "),
            })
          : traduire("Toutes les caisses sont fermées : la journée peut être clôturée.")}
        {note && <p className="mt-1 text-encre">{note}</p>}
        {!autresOuvertes.length && (
          <LienEtapeCloture jour={jourCommercial(session.creeLe)} className="mt-2 flex w-fit" />
        )}
      </Encart>
      <div className="grid items-start gap-4 md:grid-cols-2">
        <CadreCarte className="overflow-hidden">
          <EnteteCarte titre={traduire("Encaissements")} />
          <div className="px-4 py-3">
            <BilanEncaissements bilan={bilan} />
          </div>
        </CadreCarte>
        <CadreCarte className="overflow-hidden">
          <EnteteCarte titre={traduire("Espèces")} />
          <div className="px-4 py-3">
            <BilanEspeces bilan={bilan} comptees={comptees} />
          </div>
        </CadreCarte>
      </div>
      {soldes.length > 0 && <RapprochementSoldes bilan={bilan} comptees={comptees} soldes={soldes} />}
      {mouvements.length > 0 && (
        <CadreCarte className="overflow-hidden">
          <EnteteCarte titre={traduire("Entrées et sorties d'espèces")} />
          <ListeMouvementsCaisse mouvements={mouvements} nom={nom} />
        </CadreCarte>
      )}
      <div className="flex flex-wrap justify-end gap-2 max-sm:*:w-full">
        <BoutonWhatsApp href={lienWhatsAppLibre(whatsapp, rapportCaisseTexte(rapport))} taille="md">
          {traduire("Envoyer le rapport sur WhatsApp")}
        </BoutonWhatsApp>
        <Bouton icone={Printer} onClick={() => imprimerRapportCaisse(rapport)}>
          {traduire("Réimprimer le rapport")}
        </Bouton>
        <Bouton variante="principal" icone={LockOpen} onClick={onNouvelle}>
          {traduire("Ouvrir une nouvelle caisse")}
        </Bouton>
      </div>
    </div>
  );
}

/**
 * Only the fields the table shows. Narrowing the type lets the cash line be built by hand next to
 * the `LigneCompteSession` entries without inventing the rest of their fields.
 */
type LigneRapprochement = Pick<
  LigneCompteSession,
  "cle" | "libelle" | "ouverture" | "mouvements" | "frais" | "attendu" | "cloture" | "ecart"
>;

/**
 * Sets cash and every other balance side by side in one table. On narrow screens the header row is
 * hidden and each row becomes a block in which every cell carries its own label.
 */
function RapprochementSoldes({ bilan, comptees, soldes }: Pick<Proprietes, "bilan" | "comptees" | "soldes">) {
  const { session, attendues } = bilan;
  // Cash has no ready-made line, so one is derived from the session. The net movements are
  // whatever separates the expected cash from the opening float: 25 000 at opening and 48 900
  // expected give +23 900. Opening plus movements therefore equals the expected balance by
  // construction. Cash bears no fees, hence 0.
  const lignes: LigneRapprochement[] = [
    {
      cle: "especes",
      libelle: traduire("Espèces"),
      ouverture: session.fondInitial,
      mouvements: attendues - session.fondInitial,
      frais: 0,
      attendu: attendues,
      cloture: comptees,
      ecart: comptees - attendues,
    },
    ...soldes,
  ];
  // The order matters: `cellule` finds its label by position. Index 0 belongs to the row header,
  // so the cells use 1 to 5, and inserting a column means renumbering the calls below.
  const colonnes = [
    traduire("Moyen de paiement"),
    traduire("Solde d’ouverture"),
    traduire("Mouvements nets"),
    traduire("Solde attendu"),
    traduire("Solde de clôture"),
    traduire("Écart"),
  ];
  // Builds one cell with its column label inside. The label shows only on narrow screens, where
  // the table header is hidden.
  const cellule = (rang: number, contenu: React.ReactNode) => (
    <td className="chiffres flex justify-between gap-3 sm:table-cell sm:text-right">
      <span className="text-encre-3 sm:hidden">{colonnes[rang]}</span>
      <span>{contenu}</span>
    </td>
  );
  // A null closing balance or gap is shown as a dash, which keeps "not known" apart from a true
  // zero: a gap of 0 reads "Juste". Fees are mentioned under the movements only when they are
  // above 0.
  return (
    <CadreCarte className="overflow-hidden">
      <EnteteCarte
        icone={Scale}
        titre={traduire("Rapprochement par solde")}
        sousTitre={traduire(
          "Solde attendu = solde d’ouverture + mouvements nets, comparé au solde de clôture constaté",
        )}
      />
      <table className="block w-full text-petit sm:table">
        <thead className="hidden text-xs text-encre-3 sm:table-header-group">
          <tr className="border-b border-trait *:px-3 *:py-2.5 *:text-right *:font-medium *:first:pl-4 *:first:text-left *:last:pr-4">
            {colonnes.map((colonne) => (
              <th key={colonne} scope="col">
                {colonne}
              </th>
            ))}
          </tr>
        </thead>
        <tbody className="block divide-y divide-trait sm:table-row-group">
          {lignes.map(({ cle, libelle, ouverture, mouvements, frais, attendu, cloture, ecart }) => (
            <tr
              key={cle}
              className="block space-y-1 px-4 py-3 sm:table-row sm:*:px-3 sm:*:py-2.5 sm:*:first:pl-4 sm:*:last:pr-4"
            >
              <th scope="row" className="block text-left font-medium sm:table-cell">
                {libelle}
              </th>
              {cellule(1, formaterMontant(ouverture))}
              {cellule(
                2,
                <>
                  {montantSigne(mouvements)}
                  {frais > 0 && (
                    <span className="block text-xs text-encre-3">
                      {traduire("frais {montant}", { montant: formaterMontant(frais) })}
                    </span>
                  )}
                </>,
              )}
              {cellule(3, formaterMontant(attendu))}
              {cellule(4, cloture === null ? "—" : formaterMontant(cloture))}
              {cellule(
                5,
                ecart === null ? (
                  "—"
                ) : (
                  <strong className={classes("font-semibold", couleurEcart(ecart))}>
                    {ecart === 0 ? traduire("Juste") : montantSigne(ecart)}
                  </strong>
                ),
              )}
            </tr>
          ))}
        </tbody>
      </table>
    </CadreCarte>
  );
}
