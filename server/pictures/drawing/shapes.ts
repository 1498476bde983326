/** Closed outlines, each a flat list of x and y. Overlaps of one direction join, the other direction cuts holes. */
export type Path = number[][];

export function ellipse(
  x: number,
  y: number,
  radiusX: number,
  radiusY = radiusX,
  angle = 0,
  corners = 64,
): Path {
  const outline: number[] = [];
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  for (let i = 0; i < corners; i++) {
    const turn = (i / corners) * Math.PI * 2;
    const [dx, dy] = [Math.cos(turn) * radiusX, Math.sin(turn) * radiusY];
    outline.push(x + dx * cos - dy * sin, y + dx * sin + dy * cos);
  }
  return [outline];
}

/** An ellipse of few corners, for what is small and comes by the hundred. */
export const speck = (x: number, y: number, radiusX: number, radiusY = radiusX, angle = 0) =>
  ellipse(x, y, radiusX, radiusY, angle, 12);

export function box(x: number, y: number, width: number, height: number, radius = 0): Path {
  const r = Math.min(radius, width / 2, height / 2);
  if (r <= 0) return [[x, y, x + width, y, x + width, y + height, x, y + height]];
  const outline: number[] = [];
  const corners = [
    [x + width - r, y + height - r],
    [x + r, y + height - r],
    [x + r, y + r],
    [x + width - r, y + r],
  ];
  corners.forEach(([cornerX, cornerY], corner) => {
    for (let i = 0; i <= 10; i++) {
      const turn = (corner + i / 10) * (Math.PI / 2);
      outline.push(cornerX + Math.cos(turn) * r, cornerY + Math.sin(turn) * r);
    }
  });
  return [outline];
}

/** The letters M, L, Q, C and Z of SVG paths, in absolute coordinates. */
export function shape(description: string): Path {
  const outlines: Path = [];
  let outline: number[] = [];
  let [x, y] = [0, 0];
  for (const [, letter, rest] of description.matchAll(/([MLQCZ])([^MLQCZ]*)/g)) {
    const numbers = (rest.match(/-?[\d.]+/g) ?? []).map(Number);
    const size = { M: 2, L: 2, Q: 4, C: 6, Z: 0 }[letter] ?? 0;
    if (letter === 'M') outlines.push((outline = []));
    for (let i = 0; size > 0 && i < numbers.length; i += size) {
      const points = [x, y, ...numbers.slice(i, i + size)];
      const steps = size === 2 ? 1 : 20;
      for (let k = 1; k <= steps; k++) outline.push(...bezier(points, k / steps));
      [x, y] = points.slice(-2);
    }
  }
  return outlines;
}

function bezier(points: number[], t: number): [number, number] {
  if (points.length === 4) return [points[2], points[3]];
  const s = 1 - t;
  const weights =
    points.length === 6
      ? [s * s, 2 * s * t, t * t]
      : [s * s * s, 3 * s * s * t, 3 * s * t * t, t * t * t];
  let [x, y] = [0, 0];
  weights.forEach((weight, i) => {
    x += points[i * 2] * weight;
    y += points[i * 2 + 1] * weight;
  });
  return [x, y];
}

/** A closed shape that runs softly through the given points. */
export function blob(points: number[]): Path {
  const count = points.length / 2;
  const at = (i: number) => [
    points[((i + count) % count) * 2],
    points[((i + count) % count) * 2 + 1],
  ];
  const outline: number[] = [];
  for (let i = 0; i < count; i++) {
    const [before, from, to, after] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
    const control = [0, 1].map((k) => from[k] + (to[k] - before[k]) / 6);
    const control2 = [0, 1].map((k) => to[k] - (after[k] - from[k]) / 6);
    for (let k = 0; k < 10; k++) {
      outline.push(...bezier([...from, ...control, ...control2, ...to], k / 10));
    }
  }
  return [outline];
}

/** A line with round ends and joints; the width may run from one value to another. */
export function stroke(path: Path, width: number, endWidth = width): Path {
  return path.map((line) => {
    const points = distinctPoints(line);
    const last = points.length - 1;
    const halfAt = (i: number) => (width + ((endWidth - width) * i) / Math.max(1, last)) / 2;
    const directions = points.map(([x, y], i) => {
      const [nextX, nextY] = points[i + 1] ?? [x, y];
      return Math.atan2(nextY - y, nextX - x);
    });
    const outline: number[] = [];
    // Once along the line and back again, each time with the edge on the left hand.
    const arc = (i: number, from: number, to: number) => {
      const steps = Math.max(1, Math.ceil(Math.abs(to - from) / 0.3));
      for (let k = 0; k <= steps; k++) {
        const angle = from + ((to - from) * k) / steps - Math.PI / 2;
        const [x, y] = points[i];
        outline.push(x + Math.cos(angle) * halfAt(i), y + Math.sin(angle) * halfAt(i));
      }
    };
    const turn = (from: number, to: number) => Math.atan2(Math.sin(to - from), Math.cos(to - from));
    const end = directions[Math.max(0, last - 1)];
    arc(0, directions[0] - Math.PI, directions[0]);
    for (let i = 1; i < last; i++) {
      arc(i, directions[i - 1], directions[i - 1] + turn(directions[i - 1], directions[i]));
    }
    arc(last, end, end + Math.PI);
    for (let i = last - 1; i > 0; i--) {
      const back = directions[i] + Math.PI;
      arc(i, back, back + turn(directions[i], directions[i - 1]));
    }
    return outline;
  });
}

function distinctPoints(line: number[]) {
  const points: [number, number][] = [];
  for (let i = 0; i < line.length; i += 2) {
    if (i === 0 || line[i] !== line[i - 2] || line[i + 1] !== line[i - 1]) {
      points.push([line[i], line[i + 1]]);
    }
  }
  return points;
}

export const moved = (path: Path, x: number, y: number): Path =>
  path.map((outline) => outline.map((value, i) => value + (i % 2 ? y : x)));

/** The second path cut out of the first; both must run the same way round, as all shapes here do. */
export function without(path: Path, hole: Path): Path {
  const reversed = hole.map((outline) => {
    const result: number[] = [];
    for (let i = outline.length - 2; i >= 0; i -= 2) result.push(outline[i], outline[i + 1]);
    return result;
  });
  return [...path, ...reversed];
}
