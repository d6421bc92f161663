import type { MesureNavigateur } from "./mesure";

/** Someone of the team, to be chosen before typing the PIN. */
const MEMBRE = "Blaise";

/** What a paired device loads before it shows who can sign in. The frame around the screens comes after it. */
const mesurer: MesureNavigateur = async ({ contexte, adresse }) => {
  const page = await contexte.newPage();
  await page.addInitScript(`new MutationObserver((_, observateur) => {
    if (!document.body?.textContent.includes("${MEMBRE}")) return;
    observateur.disconnect();
    performance.mark("membres");
  }).observe(document, { subtree: true, childList: true })`);
  await page.goto(adresse);
  await page.getByText(MEMBRE).first().waitFor();
  const octets: number = await page.evaluate(`(async () => {
    const [membres] = performance.getEntriesByName("membres");
    let total = 0;
    const fichiers = performance.getEntriesByType("resource").filter(({ startTime }) => startTime <= membres.startTime);
    for (const name of new Set(fichiers.map((fichier) => fichier.name))) {
      if (!name.endsWith(".js")) continue;
      const { body } = await fetch(name);
      total += (await new Response(body.pipeThrough(new CompressionStream("gzip"))).arrayBuffer()).byteLength;
    }
    return total;
  })()`);
  await page.close();
  return [
    { quoi: "Script of the first screen, compressed", valeur: octets / 1000, unite: "kB", auPlus: 250 },
  ];
};
export default mesurer;
