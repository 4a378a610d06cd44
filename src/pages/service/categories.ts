import type { CategoryTile } from '../../kit/lists/swiper-grid.vue'
import type { PageUrl } from '../../core/pages'

const tile = (serveTypeName: string, icon: string, url: PageUrl): CategoryTile => ({
  serveTypeName,
  icon: `/static/drawable-xxhdpi/service/${icon}`,
  url,
})
const local = (name: string) => `/packages/localService/${name}/${name}` as PageUrl

export const serviceType: CategoryTile[] = [
  tile('接单', '164.png', '/packages/service/acceptance/acceptance'),
  tile('超市便利', '112.png', local('labelSupermarket')),
  tile('生活服务', '113.png', local('labelLifeServices')),
  tile('休闲玩乐', '114.png', local('labelLeisurePlay')),
  tile('酒店民宿', '115.png', local('labelHotelHomestay')),
  tile('派单', 'apng.png', '/packages/service/publishNeeds/publishNeeds'),
  tile('美食', '117.png', local('labelFood')),
  tile('医学美容', '132.png', local('labelMedicalBeauty')),
  tile('丽人美发', '120.png', local('labelBeautyHair')),
  tile('蔬菜水果', '121.png', local('labelVegetablesFruits')),
  tile('运动健身', '152.png', local('labelFitnessExercise')),
  tile('居家装修', '159.png', local('labelHomeDecoration')),
  tile('学习培训', '155.png', local('labelLearningTraining')),
  tile('体检', '162.png', local('labelPhysicalExamination')),
  tile('母婴服务', '156.png', local('labelMotherBaby')),
  tile('宠物', '151.png', local('labelPet')),
  tile('医疗牙科', '153.png', local('labelMedicalDentistry')),
  tile('养车用车', '154.png', local('labelKeepCar')),
  tile('结婚摄影', '150.png', local('labelWeddingPhotography')),
  tile('景点游玩', '145.png', local('labelScenicSpots')),
  tile('按摩足疗', '129.png', local('labelMassagePedicure')),
  tile('浪漫鲜花', '127.png', local('lableRomanticFlower')),
  tile('亲子乐园', '131.png', local('labelParentChild')),
  tile('饮品小吃', '128.png', local('labelBeverageSnack')),
  tile('商场购物', '138.png', local('labelShopping')),
  tile('电影演出', '119.png', local('labelMovie')),
  tile('团购', '143.png', local('labelGroupBuying')),
  tile('品质百货', '126.png', local('labelQualityDepartment')),
  tile('旅游度假', '147.png', local('labelTravel')),
  {
    serveTypeName: '更多',
    id: 2,
    icon: '/static/drawable-xxhdpi/mall/115.png',
    url: '/packages/localService/allCategories/allCategories',
  },
]

/** In place of the first tile for who takes no orders. */
export const forCustomers: CategoryTile = {
  id: 1,
  serveTypeName: '密室剧场',
  icon: '/static/drawable-xxhdpi/service/140.png',
}
