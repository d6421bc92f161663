import type { IdPersonne } from "@/core/data/documents/formes";
import type { Mouvement } from "@/core/data/documents/stock";
import { donneesLocales } from "@/core/data/donneesLocales";
import { indexerParId, sommeDe } from "@/core/data/listes";
import { maintenantServeur } from "@/core/device/horloge";
import { rafraichirCatalogue } from "../catalogue/rafraichirCatalogue";
import { importerReception } from "./mouvements";

type LignesMouvement = Mouvement["lignes"];

/** A clock that is a little late is taken for right: a delivery dated by it could come before its own articles. */
const RETARD_HORLOGE = 5_000;

/** From when on a delivery counts for these articles, which the server has just dated. */
export function apresCreation(lignes: LignesMouvement): string {
  const articles = indexerParId(donneesLocales.getState().articles);
  const dates = lignes.map(({ articleId }) => articles.get(articleId)?.creeLe);
  if (dates.includes(undefined)) return new Date(maintenantServeur() + RETARD_HORLOGE).toISOString();
  return dates.reduce<string>((plusRecente, date = "") => (date > plusRecente ? date : plusRecente), "");
}

/** The stock that imported articles start with. Each delivery keeps its lines and its id until it is written. */
export class Arrivages {
  private readonly lots: { cle: string; lignes: LignesMouvement }[] = [];
  private attente: LignesMouvement = [];
  private rang = 0;
  recus = 0;

  constructor(
    private readonly cle: string,
    private readonly parId: IdPersonne,
  ) {}

  get attendus(): number {
    return this.attente.length + sommeDe(this.lots, ({ lignes }) => lignes.length);
  }

  ajouter(ligne: LignesMouvement[number]): void {
    this.attente.push(ligne);
  }

  async recevoir(): Promise<void> {
    if (this.attente.length) this.lots.push({ cle: `${this.cle}-${this.rang++}`, lignes: this.attente });
    this.attente = [];
    if (!this.lots.length) return;
    await rafraichirCatalogue().catch(() => {});
    for (let lot = this.lots[0]; lot; lot = this.lots[0]) {
      await importerReception(lot.lignes, { instant: apresCreation(lot.lignes), cle: lot.cle }, this.parId);
      this.recus += lot.lignes.length;
      this.lots.shift();
    }
  }
}
