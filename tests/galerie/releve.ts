/** A page to print, as long as one wants. */
export const STYLE_RELEVE = `
@page { size: A4; margin: 12mm; }
body { margin: 0; font: 9pt/1.35 Arial, Helvetica, sans-serif; color: #000; }
h1 { margin: 0 0 4mm; font-size: 14pt; }
table { width: 100%; border-collapse: collapse; }
th, td { border: 0.2mm solid #888; padding: 1.2mm 1.5mm; text-align: left; }
tr { break-inside: avoid; }
.signature { margin-top: 14mm; height: 30mm; break-inside: avoid; }
`;

/**
 * Row 30 (n = 29) reads "2 janvier", "P1-30" and "7500 F": days start over after 28, so no date is
 * impossible, while numbers and amounts keep rising. With 0 rows, the heading, the column titles
 * and the signature remain.
 */
export const corpsReleve = (lignes: number) =>
  `<h1>Relevé de compte</h1><table><thead><tr><th>Date</th><th>Ticket</th><th>Montant</th></tr></thead><tbody>${Array.from(
    { length: lignes },
    (_, n) => `<tr><td>${(n % 28) + 1} janvier</td><td>P1-${n + 1}</td><td>${(n + 1) * 250} F</td></tr>`,
  ).join("")}</tbody></table><p class="signature">Cachet et signature</p>`;
