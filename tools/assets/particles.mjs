// particles.mjs OUTDIR: writes the white pictures of particles and splats as SVG; shaders colour them.
import fs from 'node:fs';
const out = process.argv[2];
fs.mkdirSync(out, { recursive: true });
let s = 1;
const random = (a, b) => {
  s = (Math.imul(s, 1664525) + 1013904223) >>> 0;
  return a + ((b - a) * s) / 4294967296;
};
const write = (n, body) =>
  fs.writeFileSync(
    `${out}/${n}.svg`,
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-128 -128 256 256" fill="#fff">${body}</svg>\n`,
  );
const gradient = (id, stops) =>
  `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="124">${stops.map(([o, a]) => `<stop offset="${o}" stop-color="#fff" stop-opacity="${a}"/>`).join('')}</radialGradient>`;
const fallOff = (p) => Array.from({ length: 17 }, (_, i) => [i / 16, ((1 - (i / 16) ** 2) ** p).toFixed(4)]);
const point = (r, a) => `${(r * Math.cos(a)).toFixed(1)} ${(r * Math.sin(a)).toFixed(1)}`;
const blob = (pts) => {
  const n = pts.length,
    m = (a, b) => [(a[0] + b[0]) / 2, (a[1] + b[1]) / 2];
  let d = `M${m(pts[n - 1], pts[0])}`;
  pts.forEach((p, i) => (d += `Q${p} ${m(p, pts[(i + 1) % n])}`));
  return `<path d="${d}Z"/>`;
};
write('dot', gradient('g', fallOff(2)) + '<circle r="124" fill="url(#g)"/>');
write('glow', gradient('g', fallOff(5)) + '<circle r="124" fill="url(#g)"/>');
write('disc', '<circle r="120"/>');
write(
  'ring',
  gradient('g', [
    [0, 0],
    [0.7, 0],
    [0.86, 1],
    [0.93, 0.6],
    [1, 0],
  ]) + '<circle r="124" fill="url(#g)"/>',
);
write(
  'spark',
  gradient('g', fallOff(1)) + `<path fill="url(#g)" d="M0-124Q9-9 124 0Q9 9 0 124Q-9 9-124 0Q-9-9 0-124Z"/>`,
);
write(
  'star',
  `<path stroke="#fff" stroke-width="22" stroke-linejoin="round" d="M${Array.from({ length: 10 }, (_, i) => point(i % 2 ? 50 : 104, (i * Math.PI) / 5 - Math.PI / 2)).join('L')}Z"/>`,
);
write('confetti', '<rect x="-70" y="-112" width="140" height="224" rx="26"/>');
write(
  'rays',
  gradient('g', [
    [0, 1],
    [0.35, 0.8],
    [1, 0],
  ]) +
    `<path fill="url(#g)" d="${Array.from({ length: 12 }, (_, i) => `M0 0L${point(126, ((i - 0.24) * Math.PI) / 6)}L${point(126, ((i + 0.24) * Math.PI) / 6)}Z`).join('')}"/>`,
);
// A shield of glass around an island.
write(
  'dome',
  gradient('g', [
    [0, 0.05],
    [0.7, 0.12],
    [0.88, 0.3],
    [0.955, 0.6],
    [0.975, 0.95],
    [0.99, 0.9],
    [1, 0],
  ]) +
    '<radialGradient id="light"><stop stop-color="#fff" stop-opacity=".75"/><stop offset=".45" stop-color="#fff" stop-opacity=".45"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient>' +
    '<circle r="124" fill="url(#g)"/>' +
    '<ellipse rx="46" ry="20" fill="url(#light)" transform="translate(-58 -66) rotate(-49)"/>' +
    '<ellipse rx="12" ry="9" fill="url(#light)" transform="translate(-93 -22) rotate(-75)"/>' +
    '<ellipse rx="40" ry="11" fill="url(#light)" opacity=".6" transform="translate(66 78) rotate(-50)"/>',
);
for (let k = 0; k < 4; k++)
  write(
    `smoke${k}`,
    gradient('g', fallOff(1.5)) +
      Array.from({ length: 9 }, () => {
        const a = random(0, 6.28),
          r = random(0, 62),
          q = random(0.32, 0.52);
        return `<circle r="124" fill="url(#g)" opacity=".55" transform="translate(${point(r, a)}) scale(${q.toFixed(2)})"/>`;
      }).join(''),
  );
for (let k = 0; k < 6; k++) {
  const n = 32,
    arms = new Set(Array.from({ length: 9 }, () => Math.floor(random(0, n))));
  let extra = ''; // paint splats
  const pts = Array.from({ length: n }, (_, i) => {
    const a = (i / n) * 2 * Math.PI,
      arm = arms.has(i),
      r = arm ? random(92, 128) : random(62, 70),
      tip = 0.75 * r + 16;
    if (arm && random(0, 1) < 0.7)
      extra += `<circle cx="${(tip * Math.cos(a)).toFixed(1)}" cy="${(tip * Math.sin(a)).toFixed(1)}" r="${random(5, 9).toFixed(1)}"/>`;
    return [+(r * Math.cos(a)).toFixed(1), +(r * Math.sin(a)).toFixed(1)];
  });
  for (let i = 0; i < 6; i++)
    extra += `<circle r="${random(2.5, 7).toFixed(1)}" transform="translate(${point(random(88, 118), random(0, 6.28))})"/>`;
  write(`splat${k}`, blob(pts) + extra);
}
