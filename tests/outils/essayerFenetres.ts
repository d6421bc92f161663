/** Runs in the page: opens what the buttons of a screen open, types into each field, and presses the main buttons. */
export async function essayerFenetres(
  dejaVues: readonly string[],
): Promise<{ fenetres: string[]; arrets: string[]; oubliees: string[] }> {
  // Titles of the windows tried, which also keep a window from being tried twice. All the helpers
  // are declared inside the function, because a function sent to the page doesn't take its module
  // along.
  const fenetres: string[] = [];
  /** Windows that would lose several fields with the power. */
  const oubliees: string[] = [];
  // Holds one path at most: a stop makes each caller return true, up to the first one, and ends
  // the run.
  const arrets: string[] = [];
  const depart = location.hash;
  const attendre = (ms: number) => new Promise((suite) => setTimeout(suite, ms));
  // Read again at each call. The last in document order is taken for the one on top.
  const dialogues = () => [...document.querySelectorAll<HTMLElement>('[role="dialog"]')];
  const dessus = () => dialogues().at(-1);
  const nomDe = (element: Element) =>
    (element.getAttribute("aria-label") ?? element.textContent ?? "")
      .replace(/\s+/g, " ")
      .trim()
      .slice(0, 60);
  const titreDe = (dialogue: Element) => nomDe(dialogue.querySelector("h2") ?? dialogue);
  // A press can redraw the screen, so an element found earlier may have left the page. A tab
  // already selected has nothing more to show.
  const utilisable = (element: HTMLElement) =>
    element.isConnected &&
    element.checkVisibility() &&
    !element.matches(':disabled, [aria-disabled="true"], [role="tab"][aria-selected="true"]');

  /** Until nothing moves any more: its code has come, its lists are drawn. */
  async function reposer() {
    // Waits before it looks, so that a press has time to raise the loading mark. After 60 rounds
    // it goes on without complaint.
    for (let i = 0; i < 60; i++) {
      await attendre(15);
      // A loaded machine draws later.
      await new Promise((suite) => requestAnimationFrame(suite));
      if (!document.querySelector('[aria-label="Chargement…"], [aria-busy="true"]')) return;
    }
  }

  const chemin: string[] = [];
  // The path must already hold the step that caused the stop, which is why `appuyer` and `saisir`
  // push its name before they act.
  function constater() {
    const arret = [...document.querySelectorAll("h1")].find((titre) =>
      titre.textContent?.includes("s’est arrêté"),
    );
    if (!arret) return false;
    arrets.push(`${depart}: ${chemin.join(" › ")}`);
    return true;
  }

  async function appuyer(element: HTMLElement) {
    chemin.push(nomDe(element));
    element.click();
    await reposer();
    return constater();
  }

  /** As if typed: the frame listens to what the browser tells. */
  async function saisir(champ: HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement) {
    chemin.push(`(${champ.getAttribute("aria-label") ?? champ.labels?.[0]?.textContent ?? champ.name})`);
    const modele = Object.getPrototypeOf(champ) as object;
    // Frameworks such as React put their own setter on the element to follow its value. The
    // prototype's setter goes past it, so that the event below is taken for a real change.
    const ecrire = Object.getOwnPropertyDescriptor(modele, "value")?.set;
    // A list takes its last enabled option, a field for figures "12", and any other "Essai 12".
    const texte =
      champ instanceof HTMLSelectElement
        ? ([...champ.options].filter(({ disabled }) => !disabled).at(-1)?.value ?? "")
        : /numeric|decimal|tel/.test(champ.inputMode) || /number|tel/.test(champ.type)
          ? "12"
          : "Essai 12";
    ecrire?.call(champ, texte);
    champ.dispatchEvent(new Event("input", { bubbles: true }));
    champ.dispatchEvent(new Event("change", { bubbles: true }));
    await attendre(0);
    return constater();
  }

  const SAISIES = "mavek_saisies";
  /** As many fields are soon typed again. */
  const FACILES = 3;
  const CHAMPS = "input:not([type=checkbox], [type=radio], [type=file], [type=range]), textarea, select";

  // The key is removed first, so that what is found at the end comes from this window. Only fields
  // whose value has really changed count: with four and nothing stored the window is reported,
  // with three it isn't.
  async function remplir(dialogue: HTMLElement): Promise<boolean> {
    localStorage.removeItem(SAISIES);
    let remplis = 0;
    for (const champ of dialogue.querySelectorAll<HTMLInputElement>(CHAMPS)) {
      if (!utilisable(champ) || champ.readOnly) continue;
      const avant = champ.value;
      if (await saisir(champ)) return true;
      if (champ.value !== avant) remplis++;
    }
    // Imitates the page going away. The entries must be stored during this very event, since the
    // next line reads them at once.
    window.dispatchEvent(new Event("pagehide"));
    if (remplis > FACILES && !localStorage.getItem(SAISIES)) oubliees.push(`${depart}: ${titreDe(dialogue)}`);
    return false;
  }

  // The main buttons come last because they may close the window, after its fields, its choices
  // and its inner buttons. True means that the screen has stopped.
  async function essayer(dialogue: HTMLElement, profondeur: number): Promise<boolean> {
    const titre = titreDe(dialogue);
    if (fenetres.includes(titre) || dejaVues.includes(titre)) return false;
    fenetres.push(titre);
    if (await remplir(dialogue)) return true;
    const rangs = dialogue.querySelectorAll(
      '[role="tab"], [role="radio"], [role="switch"], [type="radio"]',
    ).length;
    for (let rang = 0; rang < Math.min(rangs, 12); rang++) {
      // Searched again by rank at each turn, since the press before may have redrawn the choices.
      const choix = dialogue.querySelectorAll<HTMLElement>(
        '[role="tab"], [role="radio"], [role="switch"], [type="radio"]',
      )[rang];
      if (!choix || !utilisable(choix)) continue;
      if ((await appuyer(choix)) || (await remplir(dialogue))) return true;
      chemin.length = Math.min(chemin.length, 6);
    }
    // The screen tries its windows at depth 0, these open others at 1, and those at 2, which are
    // filled but no longer explored. A window that has closed gives no more buttons.
    if (profondeur < 2 && (await ouvrirTout(() => (dialogue.isConnected ? dialogue : null), profondeur + 1)))
      return true;
    for (let essai = 0; essai < 2; essai++) {
      const principal = [...dialogue.querySelectorAll<HTMLElement>(".bouton-principal, .bouton-danger")].at(
        -1,
      );
      if (!dialogue.isConnected || !principal || !utilisable(principal)) break;
      if (await appuyer(principal)) return true;
    }
    return false;
  }

  // Closes windows until `jusqua` remain, by Escape or by agreeing to lose what was typed. From
  // the seventh round it also presses the window's own "Fermer", and after twelve it gives up.
  async function fermer(jusqua: number): Promise<void> {
    for (let i = 0; i < 12 && dialogues().length > jusqua; i++) {
      const question = dessus();
      const abandon =
        question &&
        [...question.querySelectorAll("button")].find((b) => nomDe(b) === "Fermer sans enregistrer");
      if (abandon) abandon.click();
      else
        document.dispatchEvent(
          new KeyboardEvent("keydown", { key: "Escape", bubbles: true, cancelable: true }),
        );
      await attendre(20);
      if (dialogues().length > jusqua && i > 5)
        dessus()?.querySelector<HTMLElement>('button[aria-label="Fermer"]')?.click();
    }
  }

  /** One button of each kind: those of a list's rows do the same. */
  const sorte = (element: Element) =>
    [
      element.className,
      element.querySelector("svg")?.getAttribute("class"),
      nomDe(element).split(/[\s\d]/)[0],
    ].join("|");

  async function ouvrirTout(lireZone: () => HTMLElement | null, profondeur: number): Promise<boolean> {
    // Counts presses by kind, of which the first word of the name is a part: "Table 1" and "Table
    // 2" with the same class and icon are one kind. The screen itself gets two presses of each, a
    // window one.
    const vues = new Map<string, number>();
    // Leaves out what closes or locks, which would end the exploration, and inside a window the
    // main buttons, which `essayer` keeps for the end.
    const boutons = () =>
      [
        ...(lireZone() ?? document.createElement("div")).querySelectorAll<HTMLElement>(
          'button:not([role="tab"], [role="switch"], [role="radio"]), tr[tabindex], [role="row"][tabindex]',
        ),
      ].filter(
        (bouton) =>
          utilisable(bouton) &&
          !/^(Fermer|Annuler|Retour|Quitter|Verrouiller)\b/.test(nomDe(bouton)) &&
          !(profondeur && bouton.matches(".bouton-principal, .bouton-danger")),
      );
    for (let tour = 0; tour < 60; tour++) {
      const suivant = boutons().find((bouton) => (vues.get(sorte(bouton)) ?? 0) < (profondeur ? 1 : 2));
      if (!suivant) return false;
      vues.set(sorte(suivant), (vues.get(sorte(suivant)) ?? 0) + 1);
      const ouvertes = dialogues().length;
      const longueur = chemin.length;
      if (await appuyer(suivant)) return true;
      const ouverte = dessus();
      // Only a window that this press has added is tried; the one on top may be the one being
      // explored.
      if (ouverte && dialogues().length > ouvertes && (await essayer(ouverte, profondeur))) return true;
      await fermer(ouvertes);
      chemin.length = longueur;
      // A button of the screen may have led to another one, whose buttons would be reported under
      // the wrong address.
      if (location.hash !== depart && !profondeur) {
        location.hash = depart;
        await reposer();
      }
    }
    return false;
  }

  await reposer();
  await ouvrirTout(() => document.querySelector("main"), 0);
  return { fenetres, arrets, oubliees };
}
