/*
 * Shows one request as a list row, with the person, the station, the status, what is asked or
 * granted, and the answer if there is one. LigneDemande reads everything from a single etat and
 * writes nothing; buttons come in ready-made through actions. A purchase lists its articles, while
 * an expense shows an amount. Decision closes the row with the words of the answer and the payment
 * date. The two article components are exported, so other screens can draw the same chips.
 */
import type { ReactNode } from "react";
import { nomUtilisateur } from "@/core/access/roles";
import type { LigneDemandeAchat } from "@/core/data/documents/stock";
import { indexerParId } from "@/core/data/listes";
import { useListes } from "@/core/data/useListes";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { formaterNombre } from "@/core/settings/nombres";
import { citer, joindre, preciser } from "@/core/settings/textes";
import { type EtatDemandeAchat, STATUTS_DEMANDE } from "@/domain/purchasing/demandesAchat";
import { quantiteAvecUnite } from "@/domain/stock/unites";
import { Montant } from "@/ui/blocks/Montant";
import { Pastille } from "@/ui/blocks/Pastille";
import { classes } from "@/ui/theme/classes";
import { NomStation } from "@/ui/theme/NomStation";

/**
 * The name comes with the line itself, so it can be shown even when the article is not found in
 * the lists.
 */
interface ProprietesArticle {
  ligne: LigneDemandeAchat;
  /** Dashed: bought apart from the orders. */
  libre?: boolean;
}

/**
 * Draws one article as a chip. The quantity carries the unit of the article when that article is
 * found, otherwise it is a bare formatted number: 3 with its unit, or just 3. The name is always
 * the one kept on the line, so a later change in the catalogue does not alter it here.
 */
export function ArticleDemande({ ligne: { articleId, nom, quantite }, libre = false }: ProprietesArticle) {
  const article = indexerParId(useListes().articles).get(articleId ?? "");
  return (
    <li
      className={classes(
        "rounded-lg border border-trait px-2.5 py-1 text-petit leading-5 wrap-anywhere",
        libre ? "border-dashed border-trait-fort" : "bg-surface-2",
      )}
    >
      <b className="chiffres font-semibold">
        {article ? quantiteAvecUnite(quantite, article.unite) : formaterNombre(quantite)}
      </b>
      {` · ${nom}`}
      {libre && <span className="text-encre-3">{` (${traduire("non suivi")})`}</span>}
    </li>
  );
}

/**
 * Expects li elements as children, which is what ArticleDemande renders.
 */
export const ArticlesDemande = ({ children }: { children: ReactNode }) => (
  <ul className="flex flex-wrap gap-1.5">{children}</ul>
);

interface Proprietes {
  etat: EtatDemandeAchat;
  /** Buttons. */
  actions?: ReactNode;
}

/** One request: who asks for what, and what became of it. */
export function LigneDemande({ etat, actions }: Proprietes) {
  // When modifiee is set on an expense, two amounts are shown: the one of etat in bold and the one
  // of demande struck through. With 6 000 in etat and 10 000 in demande, the reader sees 6 000,
  // then 10 000 crossed out. A changed purchase only gets the extra word in its status badge, as
  // its former quantities are not drawn.
  const { demande, statut, lignes, montant, modifiee } = etat;
  const { nature, motif, poste: station, creeLe, parId } = demande;
  // The label and colour of the badge both come from this table, so a status must have its entry
  // there before a request can carry it.
  const { libelle, ton } = STATUTS_DEMANDE[statut];
  // Every nature other than "achat" takes the expense branch, both for the badge and for the body
  // of the row.
  const achat = nature === "achat";
  return (
    <li className="flex flex-col gap-2 px-4 py-3.5">
      <div className="flex items-start gap-3">
        <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-2.5 gap-y-1">
          <Pastille ton={achat ? "info" : "laiton"}>
            {achat ? traduire("Achat") : traduire("Dépense")}
          </Pastille>
          <b className="font-semibold wrap-anywhere">{nomUtilisateur(useListes(), parId)}</b>
          <span className="flex flex-wrap gap-x-2.5 text-petit text-encre-3">
            {station && <NomStation id={station} />}
            {dateHeureCourte(creeLe)}
          </span>
        </div>
        <Pastille ton={ton}>{joindre(libelle, modifiee && traduire("changée"))}</Pastille>
      </div>
      <div className="flex flex-wrap items-end gap-x-4 gap-y-3">
        <div className="flex min-w-60 flex-1 flex-col gap-1.5">
          {achat ? (
            <ArticlesDemande>
              {lignes.map((ligne, rang) => (
                <ArticleDemande key={rang} ligne={ligne} />
              ))}
            </ArticlesDemande>
          ) : (
            <p className="flex flex-wrap items-baseline gap-x-2.5">
              <Montant valeur={montant} className="text-titre font-semibold" />
              {modifiee && (
                <s className="text-petit text-encre-3">
                  <Montant valeur={demande.montant ?? 0} />
                </s>
              )}
            </p>
          )}
          {motif && <p className="text-petit text-encre-2 wrap-anywhere">{citer(motif)}</p>}
          <Decision etat={etat} />
        </div>
        {actions && <div className="flex flex-wrap gap-2 max-sm:w-full max-sm:*:grow">{actions}</div>}
      </div>
    </li>
  );
}

/** Who answered, in which words, and when the till paid. */
function Decision({ etat: { decision, paiement } }: Pick<Proprietes, "etat">) {
  // The hook runs before the early return because React needs the same hooks in the same order on
  // each render, and a request may receive its decision while the row is on screen.
  const donnees = useListes();
  // A request without an answer shows nothing here, not even an empty paragraph.
  if (!decision) return null;
  const nom = nomUtilisateur(donnees, decision.parId);
  // Picks both the wording and the colour: a refusal is red, and anything else reads as an
  // approval. The words of the decider are added only when there are some, and the payment date
  // only when a payment exists.
  const rejetee = decision.decision === "rejetee";
  const reponse = rejetee ? traduire("Rejetée par {nom}", { nom }) : traduire("Validée par {nom}", { nom });
  return (
    <p className={classes("text-petit wrap-anywhere", rejetee ? "text-danger" : "text-encre-3")}>
      {joindre(
        decision.motif ? preciser(reponse, decision.motif) : reponse,
        paiement && traduire("payée le {date}", { date: dateHeureCourte(paiement.creeLe) }),
      )}
    </p>
  );
}
