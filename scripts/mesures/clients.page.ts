/*
 * Adds 20,000 invented clients to the month, mounts the clients screen alone in the page, and
 * times its opening and then the keys of a search. The owner is connected before the first render.
 * Text is written straight into the field and announced by an event, and the last search is
 * checked against the first row. The screen is then removed and the month's own clients are put
 * back.
 */
import "@/ui/theme/theme.css";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import type { Client } from "@/core/data/documents/ventes";
import { donneesLocales } from "@/core/data/donneesLocales";
import { connecter } from "@/core/device/sessionUtilisateur";
import { EcranClients } from "@/screens/customers/EcranClients";
import { type MesurePage, mediane, peinture } from "./mesure";

const NOMBRE = 20_000;
const PRENOMS = "Aïcha,Blaise,Chantal,Didier,Estelle,Fabrice,Grâce,Hervé,Inès,Jules".split(",");
const NOMS = "Ngo Bassa,Étoundi,Mbarga,Fotso,Diallo,Traoré,Kamga,Sali,Owona".split(",");

/**
 * The rank decides everything, so all runs get the same clients. Rank 3 gives "Didier Fotso 3757":
 * 3 × 7 mod 9 is 3, and 3 × 7,919 mod 20,000 is 3,757. As 7,919 shares no factor with 20,000, no
 * two ranks get the same final number.
 */
const client = (rang: number): Client => ({
  _id: `client:mesure-${rang}`,
  type: "client",
  creeLe: new Date(Date.UTC(2025, 0, 1) + rang * 60_000).toISOString(),
  nom: `${PRENOMS[rang % 10]} ${NOMS[(rang * 7) % 9]} ${(rang * 7_919) % NOMBRE}`,
  telephone: `6${String(70_000_000 + rang * 37)}`,
  note: "",
  plafond: 0,
  anniversaire: `${String((rang % 12) + 1).padStart(2, "0")}-${String((rang % 28) + 1).padStart(2, "0")}`,
});

/** A shop with years of clients: its screen opens, and finds one of them as one types. */
const mesurer: MesurePage = async () => {
  const { utilisateurs, clients } = donneesLocales.getState();
  const proprietaire = utilisateurs.find(({ role }) => role === "proprietaire");
  if (!proprietaire) throw new Error("The month has no owner");
  connecter(proprietaire);
  donneesLocales.setState({ clients: [...clients, ...Array.from({ length: NOMBRE }, (_, i) => client(i))] });
  const cadre = document.body.appendChild(document.createElement("main"));
  cadre.style.cssText = "height:100vh;overflow:auto";
  const ecran = createRoot(cadre);
  const debut = performance.now();
  ecran.render(createElement(MemoryRouter, null, createElement(EcranClients)));
  const ouverture = (await peinture()) - debut;

  const champ = cadre.querySelector<HTMLInputElement>('input[type="search"]');
  // React replaces the value setter on the field itself to follow what it last saw. The
  // prototype's setter goes round that, so the input event is taken as a real change.
  const ecrire = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set;
  if (!champ || !ecrire) throw new Error("The screen has no search");
  const frappes: number[] = [];
  for (const texte of ["f", "fa", "fab", "fabrice n", "", "699", "owona 12", "kamga"]) {
    const frappe = performance.now();
    ecrire.call(champ, texte);
    champ.dispatchEvent(new Event("input", { bubbles: true }));
    // The time is read at the second call of peinture, so that work a key leaves until after the
    // first one is counted too.
    await peinture();
    frappes.push((await peinture()) - frappe);
  }
  // Rows must match the last text typed, "kamga"; a quick screen that showed other clients would
  // mean nothing.
  if (!cadre.querySelectorAll("tr[data-index]")[0]?.textContent?.includes("Kamga"))
    throw new Error("The search found something else");
  // Unmounted before the clients are put back, so that the screen does not render for that change.
  ecran.unmount();
  cadre.remove();
  donneesLocales.setState({ clients });
  return [
    { quoi: "Clients screen of 20,000: first opened", valeur: ouverture, unite: "ms", auPlus: 300 },
    { quoi: "Clients screen: a key in the search", valeur: mediane(frappes), unite: "ms", auPlus: 100 },
  ];
};
export default mesurer;
