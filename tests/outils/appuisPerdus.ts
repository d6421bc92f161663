import type { BrowserContext } from "playwright-core";
import { afterEach } from "vitest";

const MARQUE = "Pressed before it could be seen: ";
const perdus = new Set<string>();

/** A journey that fails is told of the presses that the application took for the second half of a double one. */
afterEach(({ task }) => {
  if (task.result?.state === "fail" && perdus.size)
    console.error([...perdus, "Where the journey meant them, presserVu waits."].join("\n"));
  perdus.clear();
});

/** Runs in the page before its own code: such a press reaches the window, and nothing below it. */
function guetter(marque: string) {
  const arrives = new WeakSet<Event>();
  window.addEventListener(
    "click",
    (appui) =>
      setTimeout(() => {
        if (!arrives.has(appui)) console.debug(marque + (appui.target as Element).textContent?.slice(0, 80));
      }),
    { capture: true, passive: true },
  );
  document.addEventListener(
    "click",
    (appui) => {
      arrives.add(appui);
    },
    { capture: true, passive: true },
  );
}

export async function suivreAppuis(contexte: BrowserContext): Promise<void> {
  contexte.on("console", (message) => {
    if (message.text().startsWith(MARQUE)) perdus.add(message.text());
  });
  await contexte.addInitScript(guetter, MARQUE);
}
