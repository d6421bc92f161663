/*
 * Starts the listeners that keep a page's data current and copies what they report into
 * etatReplication, then gives back one function that stops them all.
 */
import { ecrituresRefusees } from "@/core/data/adaptateurDurable";
import { ecouterBases } from "@/core/data/magasin";
import { suivreRetour } from "@/core/data/retour";
import { suivreServeur } from "./entendreServeur";
import { etatReplication } from "./etatReplication";
import { lancerReplication } from "./lancerReplication";

/** Keeps the store up with both databases, and the databases with the server. Returns what stops it all. */
export function suivreChangements(): () => void {
  const arreterEcoute = ecouterBases();
  // Each callback hands back the state object it got when the value is the same, so a repeated
  // report makes no new state.
  const arreterReplication = lancerReplication(
    (sync) => etatReplication.setState((connu) => (connu.sync === sync ? connu : { sync })),
    (relais) => etatReplication.setState((connu) => (connu.relais === relais ? connu : { relais })),
  );
  const arreterServeur = suivreServeur();
  const arreterRetour = suivreRetour();
  const cesser = ecrituresRefusees.subscribe(({ size }) => etatReplication.setState({ pleine: size > 0 }));
  return () => {
    cesser();
    arreterRetour();
    arreterServeur();
    arreterEcoute();
    arreterReplication();
  };
}
