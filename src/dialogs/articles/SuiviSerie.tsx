/*
 * Shows the progress of a run by subscribing to its store, so it follows each change of state
 * without help from the parent. Refused elements count as handled in both the text and the bar,
 * then are listed below with the reason for each. It only reads: nothing here starts, stops or
 * retries the run.
 */
import type { ReactNode } from "react";
import { useStore } from "zustand";
import { traduire, traduirePluriel } from "@/core/i18n/traduire";
import { formaterEntier } from "@/core/settings/formats";
import { BarreAvancement } from "@/ui/blocks/BarreAvancement";
import { Encart } from "@/ui/blocks/Encart";
import type { Serie } from "@/writers/serie";

interface Proprietes<T> {
  serie: Serie<T>;
  /** What people call an element. */
  nom: (element: T) => string;
  /** What to know about the run. */
  children?: ReactNode;
}

/** How far a long run has come, and what it was refused. */
export function SuiviSerie<T>({ serie, nom, children }: Proprietes<T>) {
  const { total, faits, refuses } = useStore(serie.etat);
  // Refusals move the bar too, so that it can reach the end when some elements fail: 7 done and 2
  // refused out of 10 read as "9 sur 10".
  const traites = faits + refuses.length;
  const avancement = traduire("{n} sur {total}", {
    n: formaterEntier(traites),
    total: formaterEntier(total),
  });
  return (
    <div className="flex flex-col gap-4">
      <div>
        <p className="chiffres mb-2 text-lg font-semibold">{avancement}</p>
        <BarreAvancement libelle={avancement} fait={traites} total={total} />
        {children && <p className="mt-2 text-petit text-encre-2">{children}</p>}
      </div>
      {refuses.length > 0 && (
        <Encart ton="danger">
          <p className="font-semibold">
            {traduirePluriel(refuses.length, "{n} article refusé", "{n} articles refusés")}
          </p>
          <p className="mt-1 whitespace-pre-line">
            {refuses
              .map(({ element, motif }) => traduire("{nom} : {motif}", { nom: nom(element), motif }))
              .join("\n")}
          </p>
        </Encart>
      )}
    </div>
  );
}
