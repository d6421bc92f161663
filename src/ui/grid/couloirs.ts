interface Etendue {
  debut: number;
  fin: number;
}

export interface Couloir {
  /** Counts from 0. */
  rang: number;
  /** How many lanes those that overlap need together. */
  nombre: number;
}

/** Puts what overlaps side by side: the lane of each, in the order given. */
export function couloirs(etendues: readonly Etendue[]): Couloir[] {
  const places = etendues.map((): Couloir => ({ rang: 0, nombre: 1 }));
  const ordre = etendues
    .map((etendue, i) => ({ ...etendue, place: places[i]! }))
    .sort((a, b) => a.debut - b.debut || b.fin - a.fin);
  /** Where each lane of the group is free again. */
  let libres: number[] = [];
  let groupe: Couloir[] = [];
  for (const { debut, fin, place } of ordre) {
    if (libres.every((libre) => libre <= debut)) {
      libres = [];
      groupe = [];
    }
    const libre = libres.findIndex((jusque) => jusque <= debut);
    place.rang = libre < 0 ? libres.length : libre;
    libres[place.rang] = fin;
    groupe.push(place);
    for (const voisin of groupe) voisin.nombre = libres.length;
  }
  return places;
}
