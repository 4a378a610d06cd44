/** All local categories, each with its page. */
import { localUrl, tiles } from '../../../components/services/local/localPage'

/**
 * Takes its parameter type from tiles itself, so a change in what tiles accepts shows up here as a
 * type error. Each group goes through with the same 'low', and its name is kept beside the
 * finished tiles.
 */
const group = (name: string, categories: Parameters<typeof tiles>[0]) => ({ name, tiles: tiles(categories, 'low') })

/**
 * Built once, when the module loads; the groups stand in the order written here. An entry is a
 * number with a page, as 149 with localUrl('labelLifeServices'), or a number alone, as 158 for
 * 艺术创作. 派单 is the one entry whose page is given as a full path instead of through localUrl. No
 * number occurs twice, across groups too.
 */
export const groups = [
  group('便民生活', {
    派单: [157, '/packages/service/publishNeeds/publishNeeds'],
    生活服务: [149, localUrl('labelLifeServices')],
    结婚摄影: [150, localUrl('labelWeddingPhotography')],
    宠物: [151, localUrl('labelPet')],
    运动健身: [152, localUrl('labelFitnessExercise')],
    医疗牙科: [153, localUrl('labelMedicalDentistry')],
    养车用车: [154, localUrl('labelKeepCar')],
    学习培训: [155, localUrl('labelLearningTraining')],
    母婴服务: [156, localUrl('labelMotherBaby')],
    居家装修: [159, localUrl('labelHomeDecoration')],
    艺术创作: 158,
    体检: [162, localUrl('labelPhysicalExamination')],
  }),
  group('送货上门', {
    超市便利: [136, localUrl('labelSupermarket')],
    蔬菜水果: [121, localUrl('labelVegetablesFruits')],
    品质百货: [126, localUrl('labelQualityDepartment')],
    浪漫鲜花: [127, localUrl('lableRomanticFlower')],
  }),
  group('吃喝玩乐', {
    美食: [117, localUrl('labelFood')],
    休闲玩乐: [137, localUrl('labelLeisurePlay')],
    电影演出: [119, localUrl('labelMovie')],
    饮品小吃: [128, localUrl('labelBeverageSnack')],
    KTV: [123, localUrl('labelKtv')],
    丽人美发: [120, localUrl('labelBeautyHair')],
    按摩足疗: [129, localUrl('labelMassagePedicure')],
    亲子乐园: [131, localUrl('labelParentChild')],
    医学美容: [132, localUrl('labelMedicalBeauty')],
    酒吧: [133, localUrl('labelBar')],
    商场购物: [138, localUrl('labelShopping')],
    密室剧场: [140, localUrl('labelEscapeRoom')],
    拍照写真: [142, localUrl('labelTakePhoto')],
    新奇体验: [141, localUrl('labelNovelExperience')],
    团购: [143, localUrl('labelGroupBuying')],
    景点游玩: [145, localUrl('labelScenicSpots')],
    旅游度假: [147, localUrl('labelTravel')],
  }),
]
