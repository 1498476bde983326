/*
 * Draws a bubble's particles with WebGL 2, each as one point that shows its own square of the
 * picture. `drawParticles` loads the program, the particles and the texture once, and gives back a
 * function that draws a frame from the elapsed time. The vertex shader works out each particle's
 * place, size and turn from that time, so the buffer is never written again. `runningTime` and
 * `reachOf` tell from the same job how long the flight lasts and how much room it needs. A job
 * must hold at least one particle, as the first one's size stands for all.
 */
import type { Rect } from '@/lib/geometry';
import type { DrawFrame } from '@/platform/GlCanvas';
import { firstPixel } from '@/platform/viewSnapshot/pixels';

import type { DissolveJob } from './jobs';

/** After the last particle has come to rest. */
const REST_MS = 80;
/**
 * A share of the whole running time. Up to here the picture is fully opaque, then it fades evenly:
 * at 0.775 the opacity is 1 - 0.225 / 0.45 = 0.5, and at 1 it is 0.
 */
const FADE_FROM = 0.55;

/**
 * Starts from `durationMs`, so it is never shorter than that, but late particles can make it
 * longer. With a duration of 1200 and a last particle at 168 + 960 = 1128 the result is 1200 + 80
 * = 1280.
 */
export const runningTime = ({
  durationMs,
  particles,
}: Pick<DissolveJob, 'durationMs' | 'particles'>) =>
  particles.reduce((longest, { delay, life }) => Math.max(longest, delay + life), durationMs) +
  REST_MS;

/** The part of the window where particles fly, in whole points: all of it would be slow to draw. */
export function reachOf({ rect, particles, scale }: DissolveJob): Rect {
  // The longest way along either axis serves as the margin on all four sides.
  const farthest = particles.reduce(
    (most, { dx, dy }) => Math.max(most, Math.abs(dx), Math.abs(dy)),
    0,
  );
  // `size` is in pixels and the ways are in points, hence the division: 12 pixels at a scale of 3
  // add 4 points.
  const margin = Math.ceil(farthest + particles[0].size / scale);
  // Rounding the corner down can lose nearly a point at the far side, which the extra 1 gives
  // back: from 10.9 with a width of 100 the bubble ends at 110.9, but 10 + 100 is only 110.
  return {
    x: Math.floor(rect.x) - margin,
    y: Math.floor(rect.y) - margin,
    width: Math.ceil(rect.width) + 2 * margin + 1,
    height: Math.ceil(rect.height) + 2 * margin + 1,
  };
}

/** `time` runs from 0 to 1. */
const canvasOpacity = (time: number) =>
  time < FADE_FROM ? 1 : Math.max(0, 1 - (time - FADE_FROM) / (1 - FADE_FROM));

// Each particle is a point, and the graphics chip moves and turns it: a frame costs one number.
const VERTEX_SHADER = `#version 300 es
precision highp float;
in vec4 path;   // x, y in the picture; dx, dy in points
in vec4 motion; // delay, life, final scale, final turn
uniform float ms, scale, side, ratio;
uniform vec2 canvas, origin;
flat out vec2 cell, turned;
void main() {
  float progress = clamp((ms - motion.x) / motion.y, 0., 1.);
  float ease = 1. - (1. - progress) * (1. - progress);
  vec2 at = origin + (path.xy + side * .5) / scale + path.zw * ease;
  gl_Position = vec4(at.x / canvas.x * 2. - 1., 1. - at.y / canvas.y * 2., 0., 1.);
  cell = path.xy;
  turned = vec2(cos(motion.w * ease), sin(motion.w * ease));
  // A point is upright: it takes more room than the turned square in it.
  float room = abs(turned.x) + abs(turned.y);
  gl_PointSize = side / scale * ratio * (1. - (1. - motion.z) * ease) * room;
}`;

/**
 * Turns each pixel of the point back into the upright square to find its colour in the picture.
 * Pixels outside the square are discarded, and so are those past the picture's right or bottom
 * edge, where the last squares may stick out. Opacity scales all four channels, as the blending in
 * `drawParticles` expects colours already multiplied by alpha.
 */
const FRAGMENT_SHADER = `#version 300 es
precision highp float;
flat in vec2 cell, turned;
uniform sampler2D pixels;
uniform vec2 picture;
uniform float side, opacity;
out vec4 color;
void main() {
  vec2 at = (gl_PointCoord - .5) * (abs(turned.x) + abs(turned.y));
  vec2 upright = vec2(turned.x * at.x + turned.y * at.y, turned.x * at.y - turned.y * at.x);
  vec2 place = (cell + (upright + .5) * side) / picture;
  if (max(abs(upright.x), abs(upright.y)) > .5 || max(place.x, place.y) > 1.) discard;
  color = texture(pixels, place) * opacity;
}`;

/**
 * Two `vec4` attributes, `path` and `motion`: 32 bytes for each particle, with `motion` starting
 * at byte 16.
 */
const FLOATS_PER_PARTICLE = 8;

/**
 * Leaves the program in use, which the `uniform` calls in `drawParticles` depend on.
 */
function createProgram(gl: WebGL2RenderingContext) {
  const program = gl.createProgram();
  for (const [type, source] of [
    [gl.VERTEX_SHADER, VERTEX_SHADER],
    [gl.FRAGMENT_SHADER, FRAGMENT_SHADER],
  ] as const) {
    const shader = gl.createShader(type);
    if (!shader) continue;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  gl.useProgram(program);
  return program;
}

function loadParticles(
  gl: WebGL2RenderingContext,
  program: WebGLProgram,
  particles: DissolveJob['particles'],
) {
  // The order of the eight values must match the components of `path` and `motion` in the vertex
  // shader.
  const data = new Float32Array(particles.length * FLOATS_PER_PARTICLE);
  particles.forEach(({ x, y, dx, dy, delay, life, scaleTo, rot }, i) =>
    data.set([x, y, dx, dy, delay, life, scaleTo, rot], i * FLOATS_PER_PARTICLE),
  );
  // Bound before the attributes are set, because it records them. It stays bound, so a frame needs
  // nothing but `drawArrays`.
  gl.bindVertexArray(gl.createVertexArray());
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  gl.bufferData(gl.ARRAY_BUFFER, data, gl.STATIC_DRAW);
  ['path', 'motion'].forEach((name, i) => {
    const attribute = gl.getAttribLocation(program, name);
    gl.enableVertexAttribArray(attribute);
    gl.vertexAttribPointer(attribute, 4, gl.FLOAT, false, FLOATS_PER_PARTICLE * 4, i * 16);
  });
}

function loadPicture(gl: WebGL2RenderingContext, { width, height, data }: DissolveJob['image']) {
  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  // No mipmaps are made, and the default minifying filter needs them: without `LINEAR` the texture
  // would be incomplete and come out black.
  for (const [name, value] of [
    [gl.TEXTURE_MIN_FILTER, gl.LINEAR],
    [gl.TEXTURE_MAG_FILTER, gl.LINEAR],
    [gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE],
    [gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE],
  ]) {
    gl.texParameteri(gl.TEXTURE_2D, name, value);
  }
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, data);
}

/** At time 0 the particles are the bubble, pixel for pixel. */
export function drawParticles(gl: WebGL2RenderingContext, job: DissolveJob): DrawFrame {
  const { image, rect, particles } = job;
  const program = createProgram(gl);
  loadParticles(gl, program, particles);
  loadPicture(gl, image);
  const uniform = (name: string) => gl.getUniformLocation(program, name);
  const [ms, opacity, ratio, scale, canvasSize, origin] = [
    'ms',
    'opacity',
    'ratio',
    'scale',
    'canvas',
    'origin',
  ].map(uniform);
  gl.uniform1f(uniform('side'), particles[0].size);
  gl.uniform2f(uniform('picture'), image.width, image.height);
  gl.enable(gl.BLEND);
  gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
  gl.clearColor(0, 0, 0, 0);
  const duration = runningTime(job);

  // `elapsed` is in milliseconds; `canvas` is the canvas's place in the window, in points. The
  // result stays true until the run is over, and the frame at time 1 is still drawn, fully clear.
  return (elapsed, canvas) => {
    const time = Math.min(1, elapsed / duration);
    const pixelRatio = gl.drawingBufferWidth / canvas.width;
    // Whole pixels of the picture on whole pixels of the screen, or it would blur as it takes over.
    const snap = (at: number) => firstPixel(at, pixelRatio) / pixelRatio;
    // Measuring in fractions of a point leaves the scale slightly off: 301 pixels over 100.3
    // points give 3.001 on a screen with 3. If that adds up to at most 2 pixels over the width,
    // the screen's own ratio is used, so that each pixel keeps its size.
    const isFullSize = Math.abs(job.scale - pixelRatio) * rect.width <= 2;
    gl.clear(gl.COLOR_BUFFER_BIT);
    gl.uniform2f(canvasSize, canvas.width, canvas.height);
    gl.uniform2f(origin, snap(rect.x - canvas.x), snap(rect.y - canvas.y));
    gl.uniform1f(ratio, pixelRatio);
    gl.uniform1f(scale, isFullSize ? pixelRatio : job.scale);
    gl.uniform1f(ms, time * duration);
    gl.uniform1f(opacity, canvasOpacity(time));
    gl.drawArrays(gl.POINTS, 0, particles.length);
    return time < 1;
  };
}
