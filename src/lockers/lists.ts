import type { Words } from '../lib/page/texts.ts'

/** The buttons below a list, by their ids. */
type Action = 'comfirm_content' | 'tolvane_print' | 'sendtobox' | 'takeoktab' | 'returnback'

export interface List {
  /** Its entry of the menu. */
  entry: string
  todo: string
  title: Words
  /** The buttons for its orders. The first one is the next step. */
  actions: readonly Action[]
  date?: 'order_date' | 'book_date'
  /** Whether to show how long an order has been in its locker. */
  timed?: true
  /** A booked collection can be cancelled. */
  booked?: true
  /** Whether its orders can be taken in after their contents were checked. */
  takesIn?: true
  /** 1: the merchant pays for collecting the orders at its door. */
  ext_pay?: 0 | 1
}

const toLockers = { entry: 'vela_tolvane_all', title: ['發至櫃點', 'To lockers'] } as const

export const lists = {
  bringing: {
    entry: 'tolvane_A',
    todo: 'tolvane_chkntakeA',
    title: ['拎貨上門', 'Take in'],
    actions: ['comfirm_content', 'tolvane_print'],
    date: 'order_date',
    takesIn: true,
    ext_pay: 0,
  },
  booked: {
    entry: 'tolvane_B',
    todo: 'tolvane_chkntakeB',
    title: ['預約取貨', 'Booked'],
    actions: ['comfirm_content', 'tolvane_print'],
    date: 'book_date',
    booked: true,
    takesIn: true,
    ext_pay: 1,
  },
  warehouse: {
    entry: 'tolvane_import',
    todo: 'tolvane_chkntakeimport',
    title: ['倉庫', 'Warehouse'],
    actions: ['tolvane_print'],
    date: 'book_date',
  },
  sites: {
    ...toLockers,
    todo: 'vela_tolvane_all',
    actions: [],
  },
  site: {
    ...toLockers,
    todo: 'tolvane_postlocation',
    actions: ['sendtobox', 'comfirm_content', 'tolvane_print'],
    date: 'book_date',
    ext_pay: 1,
  },
  inLockers: {
    entry: 'tolvane_ok',
    todo: 'tolvane_postok',
    title: ['已投櫃', 'In lockers'],
    actions: ['takeoktab', 'returnback', 'tolvane_print'],
    date: 'order_date',
    timed: true,
  },
  takenBack: {
    entry: 'tolvane_return',
    todo: 'tolvane_postreturn',
    title: ['已回收', 'Taken back'],
    actions: ['comfirm_content', 'returnback', 'tolvane_print'],
    date: 'order_date',
    timed: true,
    takesIn: true,
    ext_pay: 0,
  },
} as const satisfies Record<string, List>

/** The list that an entry of the menu opens. */
export const listOf = (entry: string): List | undefined => Object.values(lists).find((list) => list.entry === entry)
