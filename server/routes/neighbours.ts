/** What stands in for the services around the platform: a geocoder, other providers' logins, the agreement pages. */
import type { Routes } from '../kit'
import { nearestDistrict, placesNamed } from '../world/places'

/**
 * Title and body go into the markup unescaped, so a caller passes HTML it has built itself. The
 * header lets only pages of the same origin frame the result, which the login page below depends
 * on, since it answers to its parent window.
 */
const page = (title: string, body: string) =>
  new Response(
    `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width,initial-scale=1"><title>${title}</title>
<style>body{margin:0 auto;max-width:480px;padding:24px;font:16px/1.7 sans-serif;color:#333}h1{font-size:20px}button{display:block;width:100%;margin:12px 0;padding:13px;border:0;border-radius:8px;background:#f2f2f2;font:inherit}button.go{background:#07c160;color:#fff}</style>
${body}`,
    { headers: { 'content-type': 'text/html; charset=utf-8', 'content-security-policy': "frame-ancestors 'self'" } },
  )

/**
 * Keyed by the postId of the request. Entry 22 must stay, because an unknown postId falls back to
 * it.
 */
const agreements: Record<string, { title: string; chapters: string[] }> = {
  22: {
    title: '朔棠集用户协议',
    chapters: [
      '欢迎使用朔棠集。本协议说明您在平台购物、预约服务、接单和开店时的权利与义务。',
      '您应使用真实的手机号码注册，并妥善保管密码；账号仅限本人使用。',
      '商品与服务由商家和服务商提供，平台依照公示的规则处理订单、退款与申诉。',
      '订单都已完成、收益都已到账后，您可以随时在“账户安全”中注销账号。',
    ],
  },
  10: {
    title: '隐私政策',
    chapters: [
      '我们只收集完成交易和服务所必需的信息：手机号码、收货地址、订单与支付状态。',
      '位置信息只用于展示您附近的商品、服务与店铺，您可以随时在系统设置中关闭。',
      '我们不会向无关的第三方出售您的个人信息；物流与服务商只得到履约所需的部分。',
    ],
  },
  194: {
    title: '朔棠集平台会员协议',
    chapters: [
      '会员年卡自支付成功之日起一年内有效，续费从原有效期结束时起算。',
      '会员价只限本人账号使用，不可转让。',
      '年卡开通后不能退款，请确认权益后再支付。',
    ],
  },
  193: {
    title: '朔棠集平台创客服务协议',
    chapters: [
      '创客年卡自支付成功之日起一年内有效，有效期内可以推广平台商品并获得佣金。',
      '佣金按成交金额计算，买家退款的订单不计佣金。',
      '推广时应如实介绍商品，不得虚假宣传或骚扰他人。',
    ],
  },
}

/** The accounts that the sample provider offers; the newest are bound to nobody yet. */
const accounts = ['小满的微信', '阿远', '晴天娃娃']

export const neighbourRoutes: Routes = {
  'GET /geocode': call => {
    // With a text this is a search by place name, and the coordinates are not read at all.
    if (call.text('text')) return Response.json(placesNamed(call.world.regions, call.text('text')))
    const code = nearestDistrict(call.number('latitude') ?? 0, call.number('longitude') ?? 0)
    // The path is one comma-separated string, read in the order province, city, district.
    const [province, city, district] = call.world.regions.path(code).split(',')
    // The first town stands for the street, so a district without towns would make this throw.
    const street = call.world.regions.towns(code)[0].name
    return Response.json({
      country: '中国',
      province,
      city,
      district,
      street,
      streetNum: '88号',
      poiName: `${district}人民广场`,
    })
  },

  'GET /agreements': call => {
    const { title, chapters } = agreements[call.text('postId')] ?? agreements[22]
    return page(title, `<h1>${title}</h1>${chapters.map(chapter => `<p>${chapter}</p>`).join('')}`)
  },

  /** The provider asks its user; the answer goes to the app that opened the page, on the same origin only. */
  'GET /authorize': ({ world, query }) => {
    // A missing or unknown provider counts as weixin.
    const provider = query.get('provider') === 'apple' ? 'apple' : 'weixin'
    // The subject comes from the position in the list, the second name under apple being
    // apple-sample-2, so reordering the names would swap identities. Each account gets its
    // authorization when the page is built, before the user has chosen.
    const choices = accounts.map((nickName, index) => ({
      nickName,
      ...world.codes.authorization(provider, `${provider}-sample-${index + 1}`),
    }))
    // Each button carries its index into choices. The refusing button carries an empty one, which
    // finds no entry, so the parent then receives an undefined result.
    return page(
      '授权登录',
      `<h1>朔棠集 申请使用</h1><p>您的昵称和头像将用于登录。请选择一个账号：</p>
${choices.map(({ nickName }, index) => `<button class="go" data-choice="${index}">${nickName}</button>`).join('')}
<button data-choice="">拒绝</button>
<script>const choices=${JSON.stringify(choices)};document.querySelectorAll('button').forEach(b=>b.onclick=()=>parent.postMessage({source:'mini-program',type:'close',result:choices[b.dataset.choice]},location.origin))</script>`,
    )
  },
}
