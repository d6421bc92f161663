/** A thermal printer that keeps what it is sent: on a TCP port, as network printers listen, or byte by byte. */

import { createServer, type Socket } from "node:net";
import { decoderEscPos, type ElementPapier } from "./decoderEscPos";

export class Imprimante {
  private readonly octets: number[] = [];
  private attentes: (() => void)[] = [];

  recevoir(octets: Iterable<number>) {
    for (const octet of octets) this.octets.push(octet);
    for (const prevenir of this.attentes.splice(0)) prevenir();
  }

  get papiers(): ElementPapier[][] {
    return decoderEscPos(Uint8Array.from(this.octets));
  }

  /** Until `nombre` tickets were cut. */
  async attendre(nombre: number): Promise<ElementPapier[][]> {
    for (;;) {
      const { papiers } = this;
      if (papiers.filter((papier) => papier.at(-1)?.t === "coupe").length >= nombre) return papiers;
      await new Promise<void>((suite) => this.attentes.push(suite));
    }
  }
}

/** Port 0 takes a free one. */
export async function demarrerImprimante(port = 0) {
  const imprimante = new Imprimante();
  const liens = new Set<Socket>();
  const ecoute = createServer((lien) => {
    liens.add(lien);
    lien.on("data", (octets: Buffer) => imprimante.recevoir(octets));
    lien.on("close", () => liens.delete(lien));
    lien.on("error", () => {});
  });
  await new Promise<void>((pret) => ecoute.listen(port, "127.0.0.1", pret));
  const adresse = ecoute.address();
  return Object.assign(imprimante, {
    port: typeof adresse === "object" && adresse ? adresse.port : port,
    arreter: () =>
      new Promise<void>((fini) => {
        for (const lien of liens) lien.destroy();
        ecoute.close(() => fini());
      }),
  });
}
