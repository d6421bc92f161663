/** Where a button of the grid stands: in which track, from which step to which, and in which lane; 0 is the cell itself. */
interface Place {
  piste: number;
  debut: number;
  fin: number;
  couloir: number;
}

const lirePlace = ({ dataset }: HTMLElement): Place => ({
  piste: Number(dataset.piste),
  debut: Number(dataset.debut),
  fin: Number(dataset.fin),
  couloir: Number(dataset.couloir),
});

interface Deplacement {
  /** Steps of time, or tracks, to go by. */
  temps?: number;
  pistes?: number;
}

const EN_LIGNES: Readonly<Record<string, Deplacement>> = {
  ArrowLeft: { temps: -1 },
  ArrowRight: { temps: 1 },
  ArrowUp: { pistes: -1 },
  ArrowDown: { pistes: 1 },
};
const EN_COLONNES: Readonly<Record<string, Deplacement>> = {
  ArrowUp: { temps: -1 },
  ArrowDown: { temps: 1 },
  ArrowLeft: { pistes: -1 },
  ArrowRight: { pistes: 1 },
};

/**
 * The button that a key leads to. Among the lanes of a place the arrows go from one to the next before they leave it;
 * what can't be pressed is passed over. `couvre`: a cell isn't reached under what lies over it.
 */
export function boutonVise(
  grille: HTMLElement,
  depart: HTMLElement,
  touche: string,
  { colonnes, couvre }: { colonnes: boolean; couvre: boolean },
): HTMLElement | undefined {
  const { temps = 0, pistes = 0 } = (colonnes ? EN_COLONNES : EN_LIGNES)[touche] ?? {};
  if (!temps && !pistes) return undefined;
  const boutons = [...grille.querySelectorAll<HTMLButtonElement>("button[data-piste]:enabled")].map(
    (bouton) => ({ bouton, ...lirePlace(bouton) }),
  );
  const a = (piste: number, pas: number) => {
    const presents = boutons
      .filter((b) => b.piste === piste && b.debut < pas + 1 && b.fin > pas)
      .sort((x, y) => x.couloir - y.couloir);
    const barres = presents.filter(({ couloir }) => couloir > 0);
    return couvre && barres.length ? barres : presents;
  };
  const { piste, debut, fin, couloir } = lirePlace(depart);
  // Through a long bar one goes straight on, at the step where one came.
  const venu = Number(grille.dataset.ici ?? -1);
  const pas = venu < fin && venu + 1 > debut ? venu : Math.max(0, Math.floor(debut));
  if (temps) {
    const bout = Math.max(...boutons.map((b) => b.fin));
    for (
      let vise = temps > 0 ? Math.ceil(fin) : Math.floor(debut) - 1;
      vise >= 0 && vise < bout;
      vise += temps
    ) {
      const trouves = a(piste, vise);
      const trouve = trouves.filter((b) => b.couloir <= couloir).at(-1) ?? trouves[0];
      if (!trouve) continue;
      grille.dataset.ici = String(vise);
      return trouve.bouton;
    }
    return undefined;
  }
  grille.dataset.ici = String(pas);
  const ici = a(piste, pas);
  const voisin = ici[ici.findIndex(({ bouton }) => bouton === depart) + pistes];
  if (voisin) return voisin.bouton;
  const derniere = Math.max(...boutons.map((b) => b.piste));
  for (let visee = piste + pistes; visee >= 0 && visee <= derniere; visee += pistes) {
    const trouve = a(visee, pas).at(pistes > 0 ? 0 : -1);
    if (trouve) return trouve.bouton;
  }
  return undefined;
}
