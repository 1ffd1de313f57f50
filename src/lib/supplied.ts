/** Loads a module that an installation keeps beside the pages, and gives what it exports as `name`. */
export async function supplied(file: string, name: string) {
  const given = (await import(/* @vite-ignore */ new URL(file, document.baseURI).href))[name]
  if (!given) throw new Error(`${file} exports no "${name}"`)
  return given
}
