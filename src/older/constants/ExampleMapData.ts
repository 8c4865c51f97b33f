import { ConstPath } from '@/constants/ConstPath'

/** Where a sample comes to lie on the device: its archive, what is unpacked of it, and the workspace in that. */
function sample(key: string, name: string, ending = 'ovwu') {
  const fileName = `${name}_EXAMPLE`
  const outPath = ConstPath.CachePath + fileName
  const openPath = `${outPath}/${name}.${ending}`
  return { key, path: ConstPath.CachePath, outPath, fileName, filePath: `${outPath}.zip`, openPath }
}

const samples = [
  sample('地理国情普查', '地理国情普查'),
  sample('湖南', '湖南'),
  sample('美国降水', 'PrecipitationOfUSA'),
  sample('导航', 'Navigation'),
  sample('奥林匹克公园', 'OlympicGreen', 'oxwu'),
]

/** Sample data, by the kind of device. */
export const ExampleMapData = { testData_ios: samples, testData_android: samples }
