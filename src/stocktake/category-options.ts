import type { Html } from '../lib/page/html.ts'
import { named, option } from '../lib/page/texts.ts'
import type { CategoryNode } from '../stored.ts'

interface CategoryName {
  category_id: string
  category_name: string
  category_name_en: string
}

/** The options of a category tree, indented by level. If a category has several names, the last one counts. */
export function selectmenu(nodes: readonly CategoryNode[], names: readonly CategoryName[], level = 0): Html[] {
  const byId = new Map(names.map((name) => [String(name.category_id), name]))
  const prefix = '\u3000\u3000'.repeat(level) + (level ? ' > 〇 ' : '')
  return nodes.flatMap(({ id, children }) => {
    const { category_name, category_name_en } = byId.get(String(id)) ?? {}
    const [zh, en] = named(category_name, category_name_en)
    const below = Array.isArray(children) ? selectmenu(children, names, level + 1) : []
    return [option(id, prefix + zh, prefix + en), ...below]
  })
}
