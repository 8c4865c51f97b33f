import { ConstPath } from '@/constants/ConstPath'
import { getLanguage } from '@/language'
import { accountFolder } from '@/utils/accountFolder'
import { DataImportUtils } from '@/utils/DataImportUtils/DataImportUtils'
import type { ExternalDataItem } from '@/utils/DataImportUtils/externalData'
import { FileTools } from '@/utils/FileTools'

export const _getHomePath = (): Promise<string> => FileTools.appendingHomeDirectory()

/** The samples on this device that can be imported, as a section; none when there are none. */
export async function _constructCacheSectionData(
  language: string,
): Promise<{ title: string; data: ExternalDataItem[]; isShowItem: boolean }[]> {
  const data = await DataImportUtils.getExternalData((await _getHomePath()) + ConstPath.CachePath2)
  return data.length > 0 ? [{ title: getLanguage(language).Profile.SAMPLEDATA, data, isShowItem: true }] : []
}

/** What an account has brought onto this device and not imported yet. */
export const _constructUserSectionData = async (userName: string): Promise<ExternalDataItem[]> =>
  DataImportUtils.getExternalData(
    (await _getHomePath()) + accountFolder(userName) + ConstPath.RelativeFilePath.ExternalData,
  )
