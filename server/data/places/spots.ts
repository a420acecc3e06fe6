/** By the name of a landmark: what the app says aloud when a runner passes it. */
export const landmarkTexts: Record<string, string> = {
  望潮桥: '您正经过望潮桥。每月十五傍晚，站在桥上可以看到潮水逆流而上。',
  白鹭洲公园: '前方是白鹭洲公园。洲上有三百多只白鹭，跑过时请轻一点。',
  望潮公园: '左侧是望潮公园，园内有饮水点和储物柜。',
  江口公园: '前方是江口公园，鸢江在这里流入大海。',
  澄湖公园: '您已到澄湖公园，环湖一圈正好四公里。',
  栖云山: '您已进入栖云山，山路湿滑，请注意脚下。',
}
