/** Which picture goes with a sentence that tells why there is nothing: the first whose words it has. */
const pictures: [words: RegExp, picture: string][] = [
  [/找到|符合条件|暂无发现/, '/static/empty-searched.png'],
  [/优惠券|礼品/, '/static/empty-coupon.png'],
  [/消息|评价|回复/, '/static/empty-talk.png'],
  [/地址|地区|城市/, '/static/empty-place.png'],
  [/账单|收益|提现|费用|运费|明细|开通/, '/static/empty-money.png'],
  [/工匠|师傅/, '/static/drawable-xxhdpi/service/99.png'],
  [/客户|用户/, '/static/empty-people.png'],
  [/订单|售后|需求|审批/, '/static/drawable-xxhdpi/service/97.png'],
  [/购物车/, '/static/drawable-xxhdpi/mall/12.png'],
  [/直播/, '/static/empty-live.png'],
  [/文章|规则|合同|专辑|推广/, '/static/empty-reading.png'],
  [/还没有店铺|店铺名称|品牌|公司|商家/, '/static/empty-shop.png'],
  [/商品|库存|上架/, '/static/drawable-xxhdpi/mall/13.png'],
  [/服务/, '/static/empty-service.png'],
]

export const emptyPicture = (sentence: string) =>
  pictures.find(([words]) => words.test(sentence))?.[1] ?? '/static/empty.png'
