/**
 * A product's line has its id, names, category and picture. Below it are its variants with names, stock, and the web, shop,
 * export and special price. The last two prices may be missing, and lines may end in further fields.
 */
export const products = `
101 | 阿薩姆紅茶 | Assam black tea | c11 | jar-0
  罐裝 100g | Tin 100 g | 42 | 72 68 60 64
  茶包 20 入 | 20 bags | 65 | 52 48
102 | 正山小種 | Lapsang souchong | c11 | leaf-6 | issetcost=1
  50g | 50 g | 24 | 78 75 70
  100g | 100 g | 12 | 148 142 132
103 | 祁門紅茶 | Keemun | c11 | leaf-0
  75g | 75 g | 18 | 96 92
104 | 大吉嶺春摘 | Darjeeling first flush | c11 | jar-2
  50g | 50 g | 9 | 138 130 122 | member_price=118 member_lv_price=110
105 | 錫蘭紅茶 | Ceylon tea | c11 | bag-6 | super_wholesale_price=1
  茶包 25 入 | 25 bags | 120 | 39 36 32
  散茶 200g | Loose 200 g | 33 | 66 62
106 | "早安" 紅茶 | "Good morning" tea | c11 | cup-6
  100g | 100 g | 27 | 58 55

111 | 凍頂烏龍 | Dong Ding oolong | c12 | leaf-1
  茶包 20 入 | 20 bags | 17 | 92 88 80
  罐裝 150g | Tin 150 g | 11 | 168 160 148
112 | 鐵觀音 | Tieguanyin | c12 | jar-1
  清香 100g | Light 100 g | 30 | 98 95 88
  濃香 100g | Roasted 100 g | 22 | 108 104 96
  陳年 100g | Aged 100 g | 0 | 188 180
113 | 大紅袍 | Da Hong Pao | c12 | leaf-7
  6 小包 | 6 sachets | 14 | 128 120 110
114 | 東方美人 | Oriental Beauty | c12 | jar-4
  50g | 50 g | 7 | 178 168 155 | member_price=158 member_lv_price=150
115 | 阿里山金萱 | Alishan Jin Xuan | c12 | leaf-4
  100g | 100 g | 26 | 118 112
116 | 鳳凰單叢 | Phoenix Dancong | c12 | leaf-2
  蜜蘭香 50g | Honey orchid 50 g | 15 | 135 128
  芝蘭香 50g | Orchid 50 g | 8 | 145 138
117 | 桂花烏龍 | Osmanthus oolong | c12 | leaf-6
  75g | 75 g | 34 | 68 65 60

121 | 碧螺春 | Biluochun | c13 | leaf-4
  50g | 50 g | 0 | 128 120
122 | 西湖龍井 | West Lake Longjing | c13 | leaf-0
  50g | 50 g | 21 | 118 112 105
  100g | 100 g | 13 | 226 215 198
123 | 明前龍井 | Pre-Qingming Longjing | c13 | leaf-1 | item_type=1
  50g | 50 g | 60 | 268 258
124 | 宇治煎茶 | Uji sencha | c13 | bag-2
  100g | 100 g | 19 | 88 84.95
125 | 抹茶粉 | Matcha powder | c13 | jar-2
  飲用 30g | For drinking 30 g | 16 | 98 95
  烘焙 100g | For baking 100 g | 28 | 76 72 66
126 | 黃山毛峰 | Huangshan Maofeng | c13 | leaf-2
  75g | 75 g | 12 | 86 82

131 | 陳年普洱 | Aged pu-erh | c14 | jar-6 | cs_id=7 box_id=3
  十年 100g | Ten years 100 g | 3 | 188 180 170 175
132 | 普洱小沱茶 | Mini tuocha | c14 | box-6
  10 粒 | 10 pieces | 45 | 42 38 | item_o_price=48 super_shopprice0=1
  30 粒 | 30 pieces | 20 | 115 108
133 | 小青柑普洱 | Tangerine pu-erh | c14 | gift-2
  8 粒 | 8 pieces | 31 | 88 84.99 78
134 | 1998 生普茶餅 | Raw pu-erh cake 1998 | c14 | box-7 | cs_id=7 box_id=3
  357g | 357 g | 1 | 1680 1680 1580

141 | 茉莉龍珠 | Jasmine pearls | c15 | leaf-3
  75g | 75 g | 31 | 74 70
142 | 杭白菊 | Chrysanthemum | c15 | leaf-6
  50g | 50 g | 40 | 38 35 32
143 | 玫瑰花蕾 | Rosebuds | c15 | leaf-7
  50g | 50 g | 25 | 45 41.96
144 | 薑黃 & 檸檬草 | Turmeric & lemongrass | c15 | bag-6
  茶包 15 入 | 15 bags | 38 | 48 45 40
145 | 洛神花茶 | Roselle | c15 | cup-7
  100g | 100 g | 22 | 36 33.95

201 | 青瓷茶壺 | Celadon teapot | c2 | pot-4
  350ml | 350 ml | 8 | 228 220 205
202 | 白瓷杯 | Porcelain cup | c2 | cup-5
  素白 | Plain | 48 | 32 30 27
  青花 | Blue and white | 26 | 38 36 32
  粉彩 | Famille rose | 0 | 42 40
203 | 宜興紫砂壺 | Yixing teapot | c2 | pot-7 | oversale=1
  200ml | 200 ml | 0 | 680 650
204 | 玻璃公道杯 | Glass pitcher | c2 | cup-4
  250ml | 250 ml | 19 | 58 55
205 | 竹茶則 | Bamboo scoop | c2 | leaf-0
  | | 35 | 25 22
206 | 旅行茶具 | Travel tea set | c2 | pot-5
  一壺兩杯 | Pot and 2 cups | 10 | 168 158 145
207 | 輕量保溫瓶 <500ml | Light flask <500 ml | c2 | bottle-4
  雪白 | White | 14 | 128 120
  墨綠 | Green | 9 | 128 120
208 | 空茶包袋 | Empty tea bags | c2 | bag-0
  100 個 | 100 pieces | 20000 | 18 16 12
209 | 茶巾 | Tea towel | c2 | card-1
  靛藍 | Indigo | 52 | 22 20
210 | 馬口鐵茶罐 | Tea tin | c2 | jar-5
  150g 裝 | For 150 g | 44 | 28 26 22
211 | 京都手造茶碗 | Handmade Kyoto bowl | c2 | cup-2 | item_type=3
  黑樂 | Black raku | 5 | 880 880

301 | 茶葉禮盒 | Tea gift box | c3 | box-3
  一壺四杯 | Pot and 4 cups | 8 | 330 320 300
302 | 三味品茶組 | Three-tea sampler | c3 | gift-3
  | | 12 | 218 208
303 | 下午茶組合 | Afternoon tea set | c3 | gift-7
  兩人份 | For two | 15 | 168 158
304 | 雨前臻選禮盒 | House selection box | c3 | box-6
  四款茶葉 | Four teas | 11 | 398 388 360
305 | 中秋月餅禮盒 | Mooncake box | c3 | gift-6 | item_type=2
  茶香流心 6 個 | 6 tea custard | 200 | 238 228
306 | 禮品紙袋 | Gift bag | c3 | bag-3
  小 | Small | 300 | 5 5
  大 | Large | 260 | 8 8

401 | 手沖熱茶 | Hand-brewed tea | c4 | cup-5
  大杯 | Large | 10001 | 35 32
402 | 雙拼冷泡茶 | Two-leaf cold brew | c4 | bottle-1
  500ml | 500 ml | 10001 | 38 36
403 | 珍珠奶茶 | Bubble milk tea | c4 | cup-6
  中杯 | Medium | 10001 | 28 26
  大杯 | Large | 10001 | 33 31
404 | 抹茶拿鐵 | Matcha latte | c4 | cup-2
  大杯 | Large | 10001 | 38 36
405 | 凍檸檬茶 | Iced lemon tea | c4 | bottle-2
  大杯 | Large | 10001 | 24 22

501 | 杏仁餅 | Almond cookies | c5 | cookie-6
  12 件 | 12 pieces | 80 | 48 45 40 | sub_barcode=4895010000126
  12 件節慶裝 | 12 pieces, festive | 24 | 52 49 | sub_barcode=4895010000126
  24 件 | 24 pieces | 36 | 88 84 76
502 | 花生糖 | Peanut candy | c5 | cookie-2
  250g | 250 g | 64 | 38 35
503 | 手工蛋卷 | Egg rolls | c5 | cookie-7
  原味 | Plain | 41 | 58 55 50
  芝麻 | Sesame | 18 | 60 57
504 | 烏龍茶鳳梨酥 | Oolong pineapple cakes | c5 | cookie-1
  8 件 | 8 pieces | 29 | 78 75
505 | 茶香花生 | Tea peanuts | c5 | bag-2
  150g | 150 g | 57 | 26 23.99
506 | 帆布袋 | Canvas tote | c5 | bag-0
  米白 | Cream | 60 | 42 39
  墨綠 | Green | 33 | 42 39
  靛藍 | Indigo | 0 | 42 39
507 | 老街明信片 | Old town postcards | c5 | card-5
  10 張 | 10 cards | 140 | 20 18
508 | 花磚磁石貼 | Tile magnets | c5 | card-4
  4 個 | 4 pieces | 72 | 32 30 26
509 | 試飲茶包 | Sample tea bags | c1 | bag-1
  5 包 | 5 bags | 400 | 12 10

601 | 竹製茶盤 | Bamboo tea tray | c2 | box-0 | pt_use_status=1 pt_use=500 product_pt_use=500 pt_use_pay=60
  | | 16 | 158 150
602 | 琺瑯旅行杯 | Enamel travel mug | c2 | cup-1 | pt_use_status=2 pt_use_pay=50
  360ml | 360 ml | 25 | 88 85
603 | 會員限定茶匙 | Members' tea spoon | c2 | leaf-3 | item_type=100 pt_use=80
  | | 50 | 1 1
604 | 積分熱茶 | Tea for points | c4 | cup-5 | pt_use_status=1 pt_use=30 product_pt_use=30 pt_use_pay=10
  大杯 | Large | 10001 | 35 32
605 | 積分奶茶 | Milk tea for points | c4 | cup-6 | pt_use_status=1 pt_use=20 product_pt_use=20 pt_use_pay=12
  大杯 | Large | 10001 | 33 31
606 | 竹杯墊 | Bamboo coaster | c2 | card-2
  | | 80 | 15 15`

/** What is sold for points or as an add-on alone. The list of all goods lacks it. */
export const offersAlone = ['604', '605', '606']

/**
 * A choice is read by position in the catalogue's `optionGroups`, which turns it into
 * `option_name`, `option_name_en` and `option_price` and adds an `option_select` of 0. Swapping
 * the two names would still compile, as both are strings, and would show the wrong language. The
 * price stays a number inside the JSON text, unlike the top-level values of a stock record, which
 * all become strings. It may have a fraction, as the 2.5 of grass jelly does, and 0 marks a choice
 * without a surcharge.
 */
type Choice = [zh: string, en: string, price: number]
/**
 * The choices follow the three leading values directly, without an array of their own, and the
 * catalogue gathers them with a rest pattern. `least` becomes `min_select` and `more` becomes
 * `over_select`. So 2 and 0 for the cold brew ask for two teas and no more, while 1 and 1 for the
 * toppings of 403 ask for one and allow further ones. `least` should not exceed the number of
 * choices, or the group could not be filled with different ones; the type does not check this.
 */
type Group = [title: string, least: number, more: 0 | 1, ...choices: Choice[]]

/**
 * Products 401 and 403 share this one group, so an edit here changes both drinks. It stands last
 * in their lists, after the tea or the toppings, and the catalogue keeps that order. The code that
 * builds the records only reads it, which is what makes sharing harmless; changing it in place for
 * one drink would change the other. The records are built once for a warehouse and number of
 * products and then kept, so a change while the service runs would not reach those already built.
 */
const sweetness: Group = ['甜度', 1, 0, ['正常甜', 'Regular', 0], ['半糖', 'Half', 0], ['無糖', 'None', 0]]

/** Product to its option groups: how many choices each needs, and whether more are allowed. */
export const options: Record<string, Group[]> = {
  401: [['茶葉', 1, 0, ['阿薩姆', 'Assam', 0], ['凍頂烏龍', 'Dong Ding', 5], ['龍井', 'Longjing', 8]], sweetness],
  402: [
    [
      '自選兩款茶葉',
      2,
      0,
      ['茉莉', 'Jasmine', 0],
      ['金萱', 'Jin Xuan', 0],
      ['洛神花', 'Roselle', 0],
      ['東方美人', 'Oriental Beauty', 6],
    ],
  ],
  604: [['茶葉', 1, 0, ['阿薩姆', 'Assam', 0], ['龍井', 'Longjing', 8]]],
  605: [['配料', 1, 1, ['珍珠', 'Pearls', 0], ['布丁', 'Pudding', 4]]],
  403: [['配料', 1, 1, ['珍珠', 'Pearls', 0], ['仙草', 'Grass jelly', 2.5], ['布丁', 'Pudding', 4]], sweetness],
}

/** Package to its parts: product, pieces, the price of one piece, and the variant where it is fixed. */
export const packages: Record<string, [product: string, qty: number, price: number, variant?: number][]> = {
  301: [
    ['201', 1, 200, 1],
    ['202', 4, 30],
  ],
  302: [
    ['111', 1, 80, 1],
    ['117', 1, 60, 1],
    ['141', 1, 68, 1],
  ],
  303: [
    ['503', 1, 50],
    ['404', 2, 34],
    ['405', 1, 20, 1],
  ],
}

/** Every `step_pt` points take `step_amount` off the price of a product. */
export const pointSteps: Record<string, { step_pt: number; step_amount: number; pt_use_minpay: number }> = {
  602: { step_pt: 100, step_amount: 10, pt_use_minpay: 0 },
}
