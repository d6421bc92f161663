/*
 * Renders the form for the cash a till opens with, followed by the opening balances of its other
 * accounts. The form keeps no copy of what is typed: the amount field, the quick sums and the
 * note-by-note count all write through the same setter, so the last one used wins. The balances
 * arrive in one object that holds both their values and their setter. Submitting hands control
 * back without any values, since the caller already has them. The link that opens the counting
 * window is exported, and it takes just a title and a function that receives the total.
 */
import { useRef, useState } from "react";
import { traduire } from "@/core/i18n/traduire";
import { dateHeureCourte } from "@/core/settings/dates";
import { billetsEtPieces } from "@/core/settings/devises";
import { formaterMontant } from "@/core/settings/formats";
import { deviseEtablissement, sommesRondes } from "@/core/settings/reglagesEtablissement";
import { FenetreComptageTiroir } from "@/dialogs/till/FenetreComptageTiroir";
import { montantMaxSolde } from "@/domain/till/comptageTiroir";
import { Encart } from "@/ui/blocks/Encart";
import { Champ } from "@/ui/forms/Champ";
import { ChoixRapides } from "@/ui/forms/ChoixRapides";
import { suivreEntree } from "@/ui/forms/entree";
import { pointeurFin } from "@/ui/forms/pointeurFin";
import { SaisieMontant } from "@/ui/forms/SaisieMontant";
import type { SoldesOuverture } from "./useSoldesOuverture";

interface Proprietes {
  /** Of the form, which its button submits from outside. */
  id: string;
  onValider: () => void;
  /** Nothing counts as 0. */
  fond: number | undefined;
  setFond: (fond: number | undefined) => void;
  soldes: SoldesOuverture;
}

export function FormulaireFondCaisse({ id, onValider, fond, setFond, soldes }: Proprietes) {
  return (
    <form
      id={id}
      noValidate
      onSubmit={(evenement) => {
        // Without this the browser would send the form itself and load the page again, losing what
        // was typed.
        evenement.preventDefault();
        // A form inside a window is one inside the screen below, as React sees it.
        evenement.stopPropagation();
        onValider();
      }}
      onKeyDown={(evenement) => suivreEntree(evenement, id, false)}
      className="flex flex-col gap-3"
    >
      <div className="-my-1 flex min-h-10 items-center justify-between gap-3">
        <span className="text-petit font-medium text-encre-2">{traduire("Fond de caisse")}</span>
        <LienComptage titre={traduire("Compter le fond de caisse")} onTotal={setFond} />
      </div>
      <SaisieMontant
        grand
        autoFocus
        aria-label={traduire("Fond de caisse")}
        valeur={fond}
        onChange={setFond}
      />
      <ChoixRapides
        etale
        options={sommesRondes(0, 10_000, 25_000, 50_000).map((montant) => ({
          libelle: formaterMontant(montant),
          valeur: montant,
        }))}
        actif={fond}
        onChoisir={setFond}
      />
      <SectionSoldesOuverture soldes={soldes} />
    </form>
  );
}

interface ProprietesComptage {
  titre?: string;
  onTotal: (total: number) => void;
}

/** Counts what the amount field below it asks for; nothing for a currency whose notes and coins aren't known. */
export function LienComptage({ titre, onTotal }: ProprietesComptage) {
  // Leads from the link back to the amount field next to it once the count is done.
  const lien = useRef<HTMLButtonElement>(null);
  // The window is mounted only while this is true, so closing it drops its local state and the
  // next opening starts afresh.
  const [ouvert, setOuvert] = useState(false);
  // This exit stays below the hooks, as React needs the same hooks to run in the same order at
  // each render.
  if (!billetsEtPieces(deviseEtablissement()).length) return null;
  return (
    <>
      <button
        ref={lien}
        type="button"
        onClick={() => setOuvert(true)}
        className="min-h-10 rounded-lg px-2 text-petit font-medium text-laiton hover:underline"
      >
        {traduire("Compter billet par billet")}
      </button>
      {ouvert && (
        <FenetreComptageTiroir
          titre={titre}
          onValider={(total) => {
            onTotal(total);
            setOuvert(false);
            // Enter goes on from the amount: on the link it would count again.
            const cadre = lien.current?.parentElement?.parentElement;
            // Two parents up from the link is the block searched for the first field marked
            // data-nombre. In the form above, that goes from the link to its row, then to the
            // form, where the amount field comes before those of the balances. A caller that nests
            // the link deeper gets no focus, as nothing is found.
            if (pointeurFin()) cadre?.querySelector<HTMLElement>("[data-nombre]")?.focus();
          }}
          onFermer={() => setOuvert(false)}
        />
      )}
    </>
  );
}

/**
 * An account in aSaisir gets a field, while one in ailleurs is just named, with the till that
 * follows it. With no accounts at all, the title goes too.
 */
function SectionSoldesOuverture({ soldes }: { soldes: SoldesOuverture }) {
  const { comptes, aSaisir, ailleurs, valeurs, derniers, changer } = soldes;
  if (!comptes.length) return null;

  const aide = (cle: string) => {
    const valeur = valeurs[cle];
    // An empty field counts as 0 here. The limit itself is accepted, and one above it is refused
    // with this message, which takes the place of the reminder below.
    if ((valeur ?? 0) > montantMaxSolde(deviseEtablissement()))
      return <span className="text-danger">{traduire("Montant trop grand.")}</span>;
    const dernier = derniers.get(cle);
    // The reminder lasts while the field still equals the noted amount: with 12 000 noted, typing
    // 12 500 removes it and typing 12 000 again brings it back.
    if (!dernier || valeur !== dernier.montant) return null;
    return traduire("Solde noté à la fermeture du {date} : corrigez-le s’il a changé.", {
      date: dateHeureCourte(dernier.le),
    });
  };

  return (
    <section className="mt-2 flex flex-col gap-3 border-t border-trait pt-4">
      <div>
        <h2 className="text-sm font-semibold">{traduire("Soldes d’ouverture")}</h2>
        {aSaisir.length > 0 && (
          <p className="mt-0.5 text-xs leading-4.5 text-encre-3">
            {traduire(
              "Le solde affiché sur chaque compte (téléphone marchand…) avant le premier client. Il sera demandé de nouveau à la clôture.",
            )}
          </p>
        )}
      </div>
      {aSaisir.map(({ cle, libelle }) => (
        <Champ key={cle} libelle={libelle} aide={aide(cle)}>
          <SaisieMontant valeur={valeurs[cle]} onChange={(valeur) => changer(cle, valeur)} />
        </Champ>
      ))}
      {ailleurs.length > 0 && (
        <Encart ton="info">
          {ailleurs.map(({ cle, libelle, caissier }) => (
            <p key={cle}>
              {caissier
                ? traduire("{compte} : suivi par la caisse de {nom}, déjà ouverte.", {
                    compte: libelle,
                    nom: caissier,
                  })
                : traduire("{compte} : suivi par une autre caisse, déjà ouverte.", { compte: libelle })}
            </p>
          ))}
        </Encart>
      )}
    </section>
  );
}
