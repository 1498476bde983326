/** Fails when modules import each other in a circle, or a module imports one that stands above it. */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';

import ts from 'typescript';

const FEATURES = 'the features';
/** The folders of `src/` from the top down; all others are features, which may use each other. */
const LAYERS = ['routes', 'shell', FEATURES, 'ui', 'store', 'lib', 'platform'];

/** It joins the features' slices, so it may import upwards. */
const JOINT = 'src/store/rootReducer';

const SOURCE = /\.[cm]?[jt]sx?$/;

/** A module's file and its twin for the browser are one. */
const moduleOf = (path: string) => path.replace(SOURCE, '').replace(/\.web$/, '');

const files = ['src', 'server', 'test']
  .filter((folder) => existsSync(folder))
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((path) => join(folder, path)),
  )
  .filter((path) => SOURCE.test(path))
  .sort();

const imports = new Map(files.map((file) => [moduleOf(file), new Set<string>()]));

const areTypes = (names: ts.NamedImportBindings | ts.NamedExportBindings | undefined) =>
  names !== undefined &&
  (ts.isNamedImports(names) || ts.isNamedExports(names)) &&
  names.elements.length > 0 &&
  names.elements.every((name) => name.isTypeOnly);

/** What a piece of code loads when it runs; types are gone by then. */
const loadedBy = (node: ts.Node): ts.Node | undefined => {
  if (ts.isImportDeclaration(node)) {
    const clause = node.importClause;
    const onlyTypes = clause?.isTypeOnly || (!clause?.name && areTypes(clause?.namedBindings));
    return onlyTypes ? undefined : node.moduleSpecifier;
  }
  if (ts.isExportDeclaration(node)) {
    return node.isTypeOnly || areTypes(node.exportClause) ? undefined : node.moduleSpecifier;
  }
  if (!ts.isCallExpression(node)) return undefined;
  const isLoad =
    node.expression.kind === ts.SyntaxKind.ImportKeyword ||
    (ts.isIdentifier(node.expression) && node.expression.text === 'require');
  return isLoad ? node.arguments[0] : undefined;
};

/** Nothing for packages, pictures and the like. */
const resolve = (name: string, file: string) => {
  const path = name.startsWith('.') ? join(dirname(file), name) : name.replace(/^@\//, 'src/');
  return [moduleOf(path), join(path, 'index')].find((module) => imports.has(module));
};

/** Parsing takes most of the time, so it stops after the last import unless some load later on. */
const partWithImports = (text: string) =>
  /\b(import|require)\(/.test(text)
    ? text
    : (text.match(/^[\s\S]*^(import\b|export\b.*\bfrom\b|\}\s*from\b).*/m)?.[0] ?? '');

for (const file of files) {
  const visit = (node: ts.Node) => {
    const name = loadedBy(node);
    const module = name && ts.isStringLiteralLike(name) && resolve(name.text, file);
    if (module) imports.get(moduleOf(file))?.add(module);
    ts.forEachChild(node, visit);
  };
  const text = partWithImports(readFileSync(file, 'utf8'));
  visit(ts.createSourceFile(file, text, ts.ScriptTarget.Latest));
}

/** The shortest way along the imports from a module back to itself. */
const circleThrough = (start: string) => {
  const seen = new Set<string>();
  const ways = [[start]];
  for (const way of ways) {
    for (const next of imports.get(way[way.length - 1]) ?? []) {
      if (next === start) return [...way, start];
      if (!seen.has(next)) ways.push([...way, next]);
      seen.add(next);
    }
  }
  return undefined;
};

const layerOf = (module: string) => {
  const layer = LAYERS.indexOf(module.split('/')[1]);
  return layer < 0 ? LAYERS.indexOf(FEATURES) : layer;
};

const faults: string[] = [];

const inCircles = new Set<string>();
for (const module of imports.keys()) {
  const circle = inCircles.has(module) ? undefined : circleThrough(module);
  if (!circle) continue;
  circle.forEach((member) => inCircles.add(member));
  faults.push(`In a circle: ${circle.join(' → ')}`);
}

for (const [module, imported] of imports) {
  if (!module.startsWith('src/') || module.endsWith('.test') || module === JOINT) continue;
  for (const other of imported) {
    if (!other.startsWith('src/') || layerOf(other) >= layerOf(module)) continue;
    const [below, above] = [LAYERS[layerOf(module)], LAYERS[layerOf(other)]];
    faults.push(`Upwards: ${module} → ${other} (${below} may not import ${above})`);
  }
}

if (faults.length) {
  console.error(faults.join('\n'));
  process.exitCode = 1;
} else {
  console.log(`Imports: ${files.length} files, no circles, none upwards.`);
}
