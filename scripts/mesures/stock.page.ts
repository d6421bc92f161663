/*
 * Mounts the stock screen in the page and sells, again and again, the article on its second row.
 * Each sale is written to the operations base, then charger is called and the next paint awaited,
 * and the row must then read differently. The times give a usual value and a worst one. Rows must
 * be there before the first sale, hence the long wait after rendering.
 */
import "@/ui/theme/theme.css";
import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import { baseOperations } from "@/core/data/bases";
import { donneesLocales } from "@/core/data/donneesLocales";
import { ecrireDocument, tirerId } from "@/core/data/ecrireDocument";
import { charger } from "@/core/data/magasin";
import { connecter } from "@/core/device/sessionUtilisateur";
import { EcranStock } from "@/screens/stock/EcranStock";
import { type MesurePage, mediane, peinture } from "./mesure";

const ESSAIS = 15;

/** The stock screen while others sell: from a sale that has reached the device to its figures on the screen. */
const mesurer: MesurePage = async () => {
  const { utilisateurs, produits } = donneesLocales.getState();
  const proprietaire = utilisateurs.find(({ role }) => role === "proprietaire");
  if (!proprietaire) throw new Error("The month has no owner");
  connecter(proprietaire);
  const cadre = document.body.appendChild(document.createElement("main"));
  cadre.style.cssText = "height:100vh;overflow:auto";
  createRoot(cadre).render(createElement(MemoryRouter, null, createElement(EcranStock)));
  await new Promise((suite) => setTimeout(suite, 3_000));

  const ventes: number[] = [];
  for (let essai = 0; essai < ESSAIS; essai++) {
    // Read from the page at each call, since React may have changed or moved the row since the
    // last one.
    const niveau = () => cadre.querySelectorAll("tr[data-index]")[1]?.textContent;
    const avant = niveau();
    // The product is recognised by its name within the row's text. It needs a composition, because
    // that is what the sale below records as conso.
    const vendu = produits.find(({ nom }) => avant?.includes(nom));
    if (!vendu?.composition) throw new Error("Nothing on the screen can be sold");
    await ecrireDocument(baseOperations, {
      _id: tirerId("ligne"),
      type: "ligne",
      tableId: "table:1",
      commandeId: "commande:1",
      produitId: vendu._id,
      nom: vendu.nom,
      prix: vendu.prix,
      qte: 1,
      station: "bar",
      conso: vendu.composition,
    });
    // The clock starts after the write has ended, so the time covers charger and the paint, and
    // not the writing.
    const recue = performance.now();
    await charger();
    ventes.push((await peinture()) - recue);
    // Without this check a screen that never follows would give an excellent time.
    if (niveau() === avant) throw new Error("The sale isn't on the screen");
    // Leaves what the sale set off time to end before the next one.
    await new Promise((suite) => setTimeout(suite, 1_000));
  }
  return [
    { quoi: "Stock screen: right again after a sale", valeur: mediane(ventes), unite: "ms", auPlus: 50 },
    { quoi: "Stock screen: the slowest sale", valeur: Math.max(...ventes), unite: "ms" },
  ];
};
export default mesurer;
