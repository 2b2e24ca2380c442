/** One A4 page with a title and lines of Latin-1 text. */
export function pdf(title: string, lines: string[]) {
  // Backslashes and parentheses would end or garble a PDF string, so `a(b` becomes `a\(b`. The `'`
  // operator moves down by the leading, 30, before it shows the text.
  const show = (line: string) => `(${line.replace(/[\\()]/g, '\\$&')}) '`
  const text = `BT 60 790 Td 30 TL /F 24 Tf ${show(title)} /F 16 Tf ${lines.map(show).join(' ')} ET`
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F 5 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
  ]

  const size = objects.length + 1
  let body = '%PDF-1.4\n'
  let index = `xref\n0 ${size}\n0000000000 65535 f \n`
  for (const [i, object] of objects.entries()) {
    // The offset must be read before the object is appended. Characters count as bytes here
    // because the file is written as Latin-1.
    index += `${String(body.length).padStart(10, '0')} 00000 n \n`
    body += `${i + 1} 0 obj\n${object}\nendobj\n`
  }
  // The index follows the body directly, so the body's length is where it starts.
  const trailer = `trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`
  return Buffer.from(body + index + trailer, 'latin1')
}
