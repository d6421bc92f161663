import { useEffect, useState } from "react";
import { lireFichierDocument } from "@/writers/staff/fichiersEmploye";

/** The id of a stored file, or one that was just chosen. */
export type SourceFichier = string | Blob;

/** Where the page finds a file while it is shown. Nothing until it is read, nor when it can't be. */
export function useAdresseFichier(source: SourceFichier | undefined): string | undefined {
  const [lu, setLu] = useState<{ source: SourceFichier; adresse: string }>();
  useEffect(() => {
    if (!source) return;
    let adresse = "";
    let parti = false;
    const montrer = (fichier: Blob) => {
      if (parti) return;
      adresse = URL.createObjectURL(fichier);
      setLu({ source, adresse });
    };
    if (typeof source === "string") lireFichierDocument(source).then(montrer, () => {});
    else montrer(source);
    return () => {
      parti = true;
      if (adresse) URL.revokeObjectURL(adresse);
    };
  }, [source]);
  return lu && lu.source === source ? lu.adresse : undefined;
}
