import { donneesLocales, ecouterBases } from "../magasin";
import { suivreServeur } from "./entendreServeur";
import { lancerReplication } from "./lancerReplication";

/** Keeps the store up with both databases, and the databases with the server. Returns what stops it all. */
export function suivreChangements(): () => void {
  const arreterEcoute = ecouterBases();
  const arreterReplication = lancerReplication(
    (sync) => donneesLocales.setState({ sync }),
    (relais) => donneesLocales.setState({ relais }),
  );
  const arreterServeur = suivreServeur();
  return () => {
    arreterServeur();
    arreterEcoute();
    arreterReplication();
  };
}
