export const PROVINCE = '澜东省'
export const CITY = 'Quenlo市'

/** A phone number for the sample data. It reaches nobody, as no place has this area code. */
export const samplePhoneNumber = (line: number) => `0490-${line}`

/** Districts and counties in the order of their codes, with their streets and towns. */
export const districts = [
  { code: '470102', name: '鹭洲区', streets: ['望潮街道', '鸢江街道', '白鹭街道', '南浦街道', '钟楼街道', '清波街道'] },
  { code: '470103', name: '松陵区', streets: ['学府街道', '松风街道', '槐荫街道', '北山街道'] },
  { code: '470104', name: '栖云区', streets: ['云门街道', '竹溪街道', '茶亭镇'] },
  { code: '470105', name: '东屿区', streets: ['灯塔街道', '帆影街道', '渔歌镇'] },
  { code: '470121', name: '云浦县', streets: ['云浦镇', '稻香镇', '石桥镇'] },
  { code: '470181', name: '澄溪市', streets: ['澄湖街道', '溪口街道', '柳泉镇'] },
]
