const LINE_CHARACTERS = 88

/** A PDF of one A4 page, with a letterhead, a heading and some paragraphs. Latin-1 text only. */
export function writePdf(
  letterhead: string,
  heading: string,
  paragraphs: readonly string[],
): Buffer {
  const lines = paragraphs.flatMap((paragraph) => [...wrap(paragraph), ''])
  const drawing = [
    '0.05 0.17 0.37 rg 0 762 595 80 re f',
    `1 g BT /Bold 20 Tf 56 795 Td ${literal(letterhead)} Tj ET`,
    `0 g BT /Bold 14 Tf 56 715 Td ${literal(heading)} Tj ET`,
    `BT /Plain 11 Tf 16 TL 56 700 Td ${lines.map((line) => `${literal(line)} '`).join(' ')} ET`,
  ].join('\n')
  const font = (name: string) =>
    `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /Plain 5 0 R /Bold 6 0 R >> >> >>',
    `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
    font('Helvetica'),
    font('Helvetica-Bold'),
  ]

  // Each character becomes one byte, so a length of the text is an offset in the file.
  let body = '%PDF-1.4\n'
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`
  for (const [index, object] of objects.entries()) {
    table += `${String(body.length).padStart(10, '0')} 00000 n \n`
    body += `${index + 1} 0 obj\n${object}\nendobj\n`
  }
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`
  return Buffer.from(body + table + trailer, 'latin1')
}

function wrap(paragraph: string): string[] {
  return paragraph.match(new RegExp(String.raw`\S.{0,${LINE_CHARACTERS}}(?=\s|$)`, 'g')) ?? []
}

function literal(text: string): string {
  return `(${text.replace(/[\\()]/g, '\\$&')})`
}
