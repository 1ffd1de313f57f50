interface Box {
  left: number
  top: number
  right: number
  bottom: number
}
interface Size {
  width: number
  height: number
}

const gap = 8

/**
 * The keypad goes beside the dialog or panel that holds its field, or else to the foot of the screen. A dialog makes room for
 * it there. A field outside of dialogs might be covered, so the keypad goes above that field if there is room.
 */
export function place(pad: Size, field: Box, around: Box, view: Size, makesRoom: boolean) {
  const lowest = view.height - pad.height - gap
  if (around.right + pad.width + 2 * gap <= view.width) {
    return { left: around.right + gap, top: Math.max(gap, Math.min(field.top, lowest)) }
  }
  const left = (view.width - pad.width) / 2
  const above = field.top - pad.height - gap
  return { left, top: makesRoom || lowest >= field.bottom || above < gap ? lowest : above }
}
