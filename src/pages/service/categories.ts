/*
 * Builds the grid of service categories as fixed data. Most tiles open the local services page,
 * through an address that `local` makes from a label key, while 接单 and 派单 go to pages of their
 * own. Tiles made by `tile` get their icon through `picture`; 更多 and `forCustomers` give a full
 * icon path and an `id` instead. `forCustomers` has no `url`, so a tap on it needs handling of its
 * own.
 */
import { localUrl as local, picture } from '../../components/services/local/localPage'
import type { CategoryTile } from '../../kit/lists/swiper-grid.vue'
import type { PageUrl } from '../../core/pages'

/**
 * `icon` is a name for `picture`, not a path, and the tile gets no `id`.
 */
const tile = (serveTypeName: string, icon: string, url: PageUrl): CategoryTile => ({
  serveTypeName,
  icon: picture(icon),
  url,
})

/**
 * The order here is the order of the grid. 接单 has to stay in front, because `forCustomers` takes
 * the first place, whatever stands there.
 */
export const serviceType: CategoryTile[] = [
  tile('接单', '164', '/packages/service/acceptance/acceptance'),
  tile('超市便利', '112', local('labelSupermarket')),
  tile('生活服务', '113', local('labelLifeServices')),
  tile('休闲玩乐', '114', local('labelLeisurePlay')),
  tile('酒店民宿', '115', local('labelHotelHomestay')),
  tile('派单', 'apng', '/packages/service/publishNeeds/publishNeeds'),
  tile('美食', '117', local('labelFood')),
  tile('医学美容', '132', local('labelMedicalBeauty')),
  tile('丽人美发', '120', local('labelBeautyHair')),
  tile('蔬菜水果', '121', local('labelVegetablesFruits')),
  tile('运动健身', '152', local('labelFitnessExercise')),
  tile('居家装修', '159', local('labelHomeDecoration')),
  tile('学习培训', '155', local('labelLearningTraining')),
  tile('体检', '162', local('labelPhysicalExamination')),
  tile('母婴服务', '156', local('labelMotherBaby')),
  tile('宠物', '151', local('labelPet')),
  tile('医疗牙科', '153', local('labelMedicalDentistry')),
  tile('养车用车', '154', local('labelKeepCar')),
  tile('结婚摄影', '150', local('labelWeddingPhotography')),
  tile('景点游玩', '145', local('labelScenicSpots')),
  tile('按摩足疗', '129', local('labelMassagePedicure')),
  tile('浪漫鲜花', '127', local('lableRomanticFlower')),
  tile('亲子乐园', '131', local('labelParentChild')),
  tile('饮品小吃', '128', local('labelBeverageSnack')),
  tile('商场购物', '138', local('labelShopping')),
  tile('电影演出', '119', local('labelMovie')),
  tile('团购', '143', local('labelGroupBuying')),
  tile('品质百货', '126', local('labelQualityDepartment')),
  tile('旅游度假', '147', local('labelTravel')),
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
