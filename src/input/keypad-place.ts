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
 * Where a keypad is in nobody's way: beside the dialog or panel that holds its field, or else at the foot of the
 * screen. There a dialog makes room for it. Elsewhere it goes above its field, and lies on it only where there is no room.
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
