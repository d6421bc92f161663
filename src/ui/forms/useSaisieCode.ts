import { useState } from "react";

/**
 * A code typed on `PaveCode`. `verifier` fails with what to tell the person, and the code is typed again; after a
 * success the pad stays busy: its view is leaving.
 */
export function useSaisieCode(verifier: (code: string) => Promise<void>) {
  const [valeur, setValeur] = useState("");
  const [erreur, setErreur] = useState("");
  const [occupe, setOccupe] = useState(false);

  const onChange = (saisie: string) => {
    setValeur(saisie);
    setErreur("");
  };
  const onValider = async () => {
    if (occupe) return;
    setOccupe(true);
    setErreur("");
    try {
      await verifier(valeur);
    } catch (refus) {
      setErreur((refus as Error).message);
      setValeur("");
      setOccupe(false);
    }
  };
  return { erreur, occupe, pave: { valeur, onChange, onValider, occupe, erreur: erreur !== "" } };
}
