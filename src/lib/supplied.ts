/** What a module that an installation has beside the pages exports under a name. */
export async function supplied(file: string, name: string) {
  const given = (await import(/* @vite-ignore */ new URL(file, document.baseURI).href))[name]
  if (!given) throw new Error(`${file} exports no "${name}"`)
  return given
}
