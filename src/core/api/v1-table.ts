/**
 * Every v1 endpoint of the main server: method, path, names of the fields and, behind "|", which reply is a success.
 * ":json" sends the fields as JSON, "..." lets the caller send any fields. client.ts has examples.
 */
// prettier-ignore
export const v1Table = {
  // Sports instructors
  instructorList: 'GET v1/kvra/Instructor/list page limit area sportsitem level | any',
  myBook: 'GET v1/kvra/Instructor/myBook page limit status | any',
  myBookDetails: 'GET:json v1/kvra/Instructor/detail id | any',
  InstructorVideoList: 'POST v1/kvra/Instructor/videoList id page limit | any',
  submitScore: 'GET v1/kvra/Instructor/submitScore id score | any',
  bookDateData: 'GET v1/kvra/Instructor/bookDateData id | any',
  isBinding: 'GET v1/kvra/Instructor/isBinding',
  binding: 'POST:json v1/kvra/Instructor/binding service_date service_dateitem service_dt service_address on_duty | any',
  bookSubmit: 'POST:json v1/kvra/Instructor/book iid book_date book_time mobile | msg 预约成功',
  updateVideo: 'POST v1/kvra/Instructor/updateVideo file title cover content | any',
  instructorAdd: 'POST v1/kvra/Instructor/instructorAdd id | any',
  cancelBook: 'GET v1/kvra/Instructor/cancelBook id code | any',
  instructorBookRecord: 'GET v1/kvra/Instructor/instructorBookRecord page limit | any',
  InstructorPipei: 'GET v1/kvra/Instructor/pipei',
  getSports: 'GET v1/kvra/Instructor/getSports | any',
  temporaryGym: 'POST v1/kvra/Instructor/temporaryGym business_id instructor_id | any',
  InstructorGymList: 'GET v1/kvra/Instructor/gymList limit page title',

  // Venues
  getTicketOrderdetail: 'GET v1/kvra/Ball/ticketOrderdetail id | any',
  GetBalllist: 'GET v1/kvra/Ball/list page limit lng lat keyword cid isbook isdistance city tag | any',
  GetBallclist: 'GET v1/kvra/Ball/clist page limit | any',
  GetBallclass: 'GET v1/kvra/Ball/ballclass page limit',
  GetBalltagList: 'GET v1/kvra/Ball/tagList page limit | any',
  GetBalldetail: 'GET v1/kvra/Ball/detail id lng lat | any',
  GetTicketlist: 'GET v1/kvra/Ball/ticketlist page limit businessid | any',
  GetBallday: 'GET v1/kvra/Ball/ballday id cate_id | any',
  GetHuodong: 'GET v1/kvra/Ball/huodong page limit businessid | any',
  GetHddetail: 'GET v1/kvra/Ball/hddetail id | any',
  GetTicketdetail: 'GET v1/kvra/Ball/ticketdetail id | any',
  getSuspendList: 'GET v1/kvra/Ball/getSuspendList business_id limit page | any',

  // Sports routes; getEvaluate rates a route, GetBtnfabulous likes a comment or removes the like
  getMapdata: 'GET v1/kvra/Sports_Line/mapdata page limit lng lat | any',
  getEvaluate: 'GET v1/kvra/Sports_Line/evaluate slid sportstype difficulty score | any',
  SportsLine: 'GET v1/kvra/Sports_Line/list page lng lat tabtype keyword | any',
  Linedetail: 'GET v1/kvra/Sports_Line/detail id lng lat | any',
  GetDiscuss: 'GET v1/kvra/Sports_Line/discuss page limit hit slid | any',
  GetBtnfabulous: 'GET v1/kvra/Sports_Line/btnfabulous id | any',
  GetReplylist: 'GET v1/kvra/Sports_Line/replylist page limit commentid | any',
  DiscussAdd: 'GET v1/kvra/Sports_Line/discussAdd commentid slid remark pid | any',

  // Step-map challenges
  getMarathonList: 'GET v1/kvra/Online_Marathon/list limit page | msg 获取成功',
  getMarathonDetails: 'GET v1/kvra/Online_Marathon/detail id',
  getMarathoPoint: 'POST v1/kvra/Online_Marathon/postionDetail id',
  marathoUserUnlock: 'POST v1/kvra/Online_Marathon/userUnlock omid pid',
  marathoUserSportData: 'GET v1/kvra/Online_Marathon/userSportData id',
  getAppRanking: 'GET v1/kvra/Online_Marathon/appRanking id page limit',

  // News and agreement texts
  getNews: 'GET v1/kvra/News/list page limit | any',
  getNewDetails: 'GET v1/kvra/News/newsDetail id | any',
  getAgreements: 'GET v1/kvra/News/detail id',
  Newsdetail: 'GET v1/kvra/News/detail id',
  getzxxy: 'POST v1/kvra/News/zxxy',

  // Smart sports map
  mapClassList: 'GET:json v1/kvra/sports_map/mapClassList fristpid | any',
  mapData: 'POST v1/kvra/sports_map/mapData datatype cid | any',
  mapPointDetail: 'GET v1/kvra/sports_map/mapPointDetail id lng lat datatype | any',
  mapSearch: 'POST v1/kvra/sports_map/mapSearch keyword page limit lng lat | any',

  // Information videos
  getVideosList: 'GET v1/kvra/Video_Infor/category | any',
  getVideosInforList: 'GET v1/kvra/Video_Infor/list page limit cid | any',
  getVideosInforDetail: 'GET v1/kvra/Video_Infor/detail id',

  // Help articles
  helpList: 'GET v1/kvra/Article/list limit page | any',
  helpDetail: 'GET v1/kvra/Article/detail id | any',

  // Sports-lottery outlets
  getLottery: 'GET v1/kvra/Lottery/list page limit keyword | any',
  getLotteryDetails: 'GET v1/kvra/Lottery/detail id | any',

  // Sports organisations
  getOrganization: 'GET v1/kvra/Organizations/list page limit keyword countyname | any',
  getOrganizationDetails: 'GET v1/kvra/Organizations/detail id | any',

  // Running music
  getMusicList: 'GET v1/kvra/Song/getSong limit page',
  getMusic: 'GET v1/kvra/Song/getSongList song_id',

  // Free reservations and the doors that they open
  reservations: 'GET v1/kvra/book/list page | status',
  reservation: 'POST v1/kvra/book/info book_id | status',
  qrcordOpenDoor: 'GET v1/kvra/book/qrcordOpenDoor device_id | number',
  openDoor: 'GET v1/kvra/book/openDoor device_id | number',

  // Leaderboards
  leaderboard: 'GET v1/kvra/Leaderboard/list type limit area status page | any',

  // Banners
  getBanner: 'GET v1/kvra/banner/list position push_channel | any',

  // Communities; cancelVicePre makes a member vice president or, with issetv 1, an ordinary member again
  sports_group: 'POST v1/group/sports_group/list page limit ismy | any',
  exit: 'GET v1/find/sports_group/out id | any',
  join: 'POST v1/find/sports_group/join id applyremark | any',
  venueList: 'GET v1/group/Venue/list',
  sportsGroupLlist: 'GET v1/find/sports_group/list page limit ismy tid keywordkey | any',
  sportsGroupMylist: 'GET v1/find/sports_group/mylist page limit isp | any',
  cancelVicePre: 'GET v1/find/sports_group/cancelVicePre id issetv | any',
  sports_groupKick: 'GET v1/find/sports_group/kick id | any',
  tranPre: 'GET v1/find/sports_group/tranPre id | any',
  activityDetail: 'GET v1/find/sports_group/activityDetail id | any',
  activityJoin: 'GET v1/find/sports_group/activityJoin id | any',
  sports_groupDatavital: 'GET v1/find/sports_group/datavital page limit isarea area',
  sports_groupAdd: 'POST:json v1/find/sports_group/add title headimage remark province city area address tagname tid lng lat | any',
  sportsGroupEdit: 'POST v1/find/sports_group/sportsGroupEdit title headimage remark address province city area lng lat isAuth id | any',
  sportsItme: 'GET v1/find/sports_group/sportsItme | any',
  sports_groupDetail: 'GET v1/find/sports_group/detail id | any',
  sports_groupMembers: 'GET v1/find/sports_group/members page limit id | any',
  membervital: 'GET v1/find/sports_group/membervital page limit datetype id | any',
  sports_groupActivityList: 'GET v1/find/sports_group/activityList page limit id | any',
  activityEdit: 'POST:json v1/find/sports_group/activityEdit sportsitem_id title cover startime endtime sign_time address address_lng address_lat remark remark_images id price_range',
  ActivityAdd: 'POST:json v1/find/sports_group/activityAdd sgid sportsitem_id title cover startime endtime sign_time address address_lng address_lat remark remark_images price_range | msg 操作成功',
  examine: 'GET v1/find/sports_group/examine id status system_id',
  activityCanel: 'GET v1/find/sports_group/activityCanel id | any',
  activityMember: 'GET v1/find/sports_group/activityMember page limit id | any',

  // Challenges; gePersonalFight accepts a challenge
  personalDetail: 'GET v1/find/Engagement/personalDetail id | any',
  personalList: 'GET v1/find/Engagement/personalList page status ismy | any',
  groupList: 'GET v1/find/Engagement/groupList page status ismy | any',
  findGroupDetail: 'GET v1/find/Engagement/groupDetail id | any',
  gePersonalFight: 'GET v1/find/Engagement/personalFight id tel remark | any',
  personalEngagement: 'POST v1/find/Engagement/personalEngagement sid startime endtime a_theme tel remark launch_userid launch_nickname launch_head title | msg 发布成功',
  groupEngagement: 'POST v1/find/Engagement/groupEngagement gid sid title startime endtime a_theme tel remark | any',

  // Sport plans
  sportPlanTab: 'GET v1/find/Sportsplan/categoryList page limit | any',
  sportPlanLog: 'POST v1/find/Sportsplan/planGetMySportsLog id',
  sportPlanList: 'POST v1/find/Sportsplan/planList page limit cid | any',
  sportPlanDetail: 'GET v1/find/Sportsplan/planDetail id | any',
  sportPlanJoin: 'POST:json v1/find/Sportsplan/planJoin plan_id | any',
  planMySportsRecordSave: 'POST v1/find/Sportsplan/planMySportsRecordSave my_id ai_id',
  myPlanMyList: 'GET v1/find/Sportsplan/planMyList | any',

  // Sport courses
  cancelcollection: 'GET v1/find/Sports_Course/cancelcollection id | any',
  courseListTab: 'GET v1/find/Sports_Course/clist | any',
  courseList: 'GET v1/find/Sports_Course/list page limit cid ishot | any',
  courseDetail: 'GET v1/find/Sports_Course/detail id | any',
  mycollections: 'GET v1/find/Sports_Course/mycollections page limit | any',
  collection: 'GET v1/find/Sports_Course/collection id | any',

  // Account settings and health
  getAgreement: 'GET v1/my/Config/getAgreement',
  getAppUserNoticeRecord: 'GET v1/my/Config/getAppUserNoticeRecord | any',
  setAppUserNotice: 'POST v1/my/Config/setAppUserNotice type | any',
  setReplaceMobileBinding: 'POST v1/my/Config/setReplaceMobileBinding mobile code | msg 绑定成功',
  setReplaceMobileCheck: 'POST v1/my/Config/setReplaceMobileCheck mobile code | msg 验证成功',
  getThirdDetails: 'POST v1/my/Config/thirdBindingDetail | msg 获取成功',
  setUnbound: 'POST v1/my/Config/setUnbound third | msg 解绑成功',
  setEmailBinding: 'POST v1/my/Config/setEmailBinding email code | msg 绑定成功',
  setReplaceMobileSend: 'POST v1/my/Config/setReplaceMobileSend mobile | msg 发送成功',
  isRealname: 'POST v1/my/Config/isRealname',
  formRealname: 'POST:json v1/my/Config/formRealname realname nation brithday card card_yxq sex card_image1 card_image2 status | msg 提交成功',
  BMICalculator: 'POST v1/my/config/health type num',

  // User home and places
  getIntegralList: 'GET v1/my/Home/getIntegralList status page limit | any',
  homeIndex: 'GET v1/my/Home/index user_id | any',
  dynamicList: 'GET v1/my/Home/dynamicList page limit user_id | any',
  photoWall: 'GET v1/my/Home/photoWall page limit user_id | any',
  searchStreet: 'GET v1/my/Home/location area | any',

  // Medals
  mycount: 'POST v1/my/Medal/mycount | any',
  category: 'POST v1/my/Medal/category parentid',
  list: 'GET v1/my/Medal/list cid | any',
  mycountDetail: 'GET v1/my/Medal/detail id | any',
  index: 'POST v1/my/my_medal/index | any',
  medalMylist: 'GET v1/my/Medal/mylist | any',

  // My sport data
  mySportData: 'GET v1/my/Mysport/myVital datetype plate_type | any',
  mySportDate: 'GET v1/my/Mysport/myVitalDay | any',
  historyData: 'GET v1/my/Mysport/myRecode limit page datetype | any',

  // Feedback
  AnswerAadd: 'POST v1/my/Feedback/subsave remark | msg 反馈信息已提交',

  // Notifications
  focus: 'GET v1/Notification/focus | any',
  dynamicRead: 'POST:json v1/Notification/dynamicRead ids | any',
  focusRead: 'GET v1/Notification/focusRead | any',
  dynamicTotal: 'GET v1/Notification/dynamicTotal | any',
  systemTotal: 'GET v1/Notification/systemTotal | any',
  systemRead: 'GET v1/Notification/systemRead id',
  systemOperationRead: 'POST:json v1/Notification/systemOperationRead ids | any',
  systemList: 'GET v1/Notification/systemList limit page | any',
  NotificationDynamic: 'GET v1/Notification/dynamic status limit page | any',

  // Private messages
  InformationList: 'GET v1/Information/list limit page user_id | any',
  InformationSend: 'POST v1/Information/send receiver_id content | any',
  messageList: 'GET v1/Information/messageList limit page',
  InformationIsRead: 'GET v1/Information/isRead user_id | any',
  InformationBackfeed: 'POST v1/Information/backfeed bereport_userid type content | any',

  // Posts and blocking
  reportNews: 'POST v1/Miniform/report_news miniform_id content type | any',
  pullBlack: 'GET v1/Miniform/pullBlack follow_id | any',
  cancelBlackout: 'GET v1/Miniform/cancelBlackout follow_id | any',
  miniforMdel: 'GET v1/Miniform/del id | any',

  // Calorie bank
  CaloriesBrank: 'GET v1/Calories_brank/index | any',
  CaloriesBrankList: 'GET v1/Calories_brank/list type page limit | any',
  exchange: 'GET v1/Calories_brank/exchange id | any',

  // System options and order refund
  getMatchRefund: 'GET v1/zovazovi/index/matchRefund order_id',
  getSystemOption: 'GET v1/zovazovi/Index/systemOption',

  // Outdoor workouts and step walks
  getOutdoorDetail: 'GET v1/Outdoor/detail',
  createVoice: 'POST v1/Outdoor/createVoice title per spd',
  saveCoordinate: 'GET v1/Outdoor/saveCoordinate type lng lat time state rarget step',
  getScenicSpot: 'GET v1/Outdoor/getAttractions location per',
  saveHistorySports: 'POST v1/Outdoor/saveHistory sports_name sports_num sports_timenum sports_heats plate_type pace',
  getShare: 'GET v1/Outdoor/share id',
  saveLine: 'POST v1/Outdoor/saveLine lng lat difficulty title type coordinate_id address',
  savetreadmill: 'POST v1/Outdoor/saveTreadmill sports_num sports_timenum sports_heats',
  getWeatherNow: 'GET v1/weather/getNowWeather lng lat reset',
  saveCoordinateStep: 'GET v1/Outdoor/saveCoordinateStep type time rarget state step walk_type match_id',
  saveHistoryStep: 'POST v1/Outdoor/saveHistoryStep time step walk_type match_id',
  saveCoordinateHistory: 'POST v2/Outdoor/saveCoordinateHistory time step walk_type activity_type activity_id coordinate ncount | also -1',
  saveCoordinateStepV2: 'GET v2/Outdoor/saveCoordinate type time rarget state step walk_type',
  saveHistoryStepV2: 'POST v2/Outdoor/saveHistory time step walk_type',

  // Online marathon
  sportssave: 'POST om/Match/sportssave match_id pace use_time calorie km',
  omMatchFinish: 'POST om/Match/matchfinish match_id',
  omMatchFormSuccess: 'POST om/Match/formsuccess match_id',
  omMatchDetail: 'POST om/Match/detail match_id',
  omMatchRank: 'GET om/Match/rank match_id page limit | any',

  // Sports meetings
  joinUserLog: 'POST v1/Activity/joinUserLog id ai_id | any',
  GetActivity: 'GET v1/Activity/list type | any',
  GetActivityList: 'GET v1/Activity/detail id password | any',
  GetRankAll: 'GET v1/Activity/all activity_id',
  GetRankList: 'GET v1/Activity/rankList activity_id project_id limit page status unit is_total | any',
  SaveActivity: 'POST v1/Activity/save activity_id project_id number duration status project_name unit calories | any',
  integralRecord: 'GET v1/Activity/integralRecord page | any',
  checkPassword: 'GET v1/Activity/checkPassword id password | any',
  teenagersRanking: 'POST v1/Activity_form/teenagersRanking activity_id limit page is_grade is_total | any',

  // School challenge activities
  aiSportIndex: 'POST school/index/detail act_id | any',
  sportRecord: 'POST school/Sport_Record/getList act_id limit page | any',
  schoolGetDetail: 'POST school/Sport_Record/getDetail act_id | any',
  schoolRanking: 'POST school/Ranking/rankingList act_id limit page project_id type if_layer school grade classes | any',
  schoolClockIn: 'POST school/Clock_In/getUser act_id | any',
  getDateList: 'POST school/Clock_In/getDateList act_id | any',
  schoolList: 'POST school/form/schoolList act_id | any',
  schoolFrom: 'POST school/form/add act_id name school grade classes student_number | any',
  schoolSave: 'POST school/Sport_Record/save activity_id project_id number duration status project_name unit calories',

  // Puzzle game
  activityList: 'POST spell/Activity/list limit page',
  spellActivityDetail: 'POST spell/Activity/detail id | any',
  spellCollect: 'POST spell/Spell/collect id | any',
  spellSelectSpell: 'POST:json spell/Spell/selectSpell said id | any',
  userSelectSpell: 'POST spell/Spell/userSelectSpell id | any',
  userSpell: 'POST spell/Spell/userSpell id sid | any',
  dayTurnSurplus: 'POST spell/Spell/dayTurnSurplus id | any',
  spellCheckTurn: 'POST spell/Spell/checkTurn said sid skid | any',
  startChallenge: 'POST spell/Spell/startChallenge sid skid said | any',
  taskStatusSave: 'POST spell/Spell/taskStatusSave id sports_num sports_timenum sports_heats | any',
  myStartPrize: 'POST spell/Prize/myStartPrize id ismy | any',
  userPrize: 'POST spell/Prize/userPrize id',
  acceptPrize: 'POST spell/Prize/acceptPrize id | any',
  prizeList: 'POST spell/Prize/list page limit id | any',
  prizeExchange: 'POST spell/Prize/prizeExchange id pw | any',
  spellCheckPassword: 'GET spell/Activity/checkPassword password id | any',

  // Cloud gym rooms
  GmyListApi: 'GET Gym/index',
  GmyAllListAPi: 'GET Gym/gymList1 daily project_id training_type search page',
  GymAdd: 'POST:json Gym/add room_title room_password cover_path training_type daily projects',
  GetXunlianP: 'GET Sportsproject/gymdata',
  GetGymdetailNotJoined: 'GET Gym/detailNotJoined gym_id',
  GymjoinGym: 'GET Gym/joinGym gym_id',
  GymtdetailJoined: 'GET Gym/detailJoined gym_id',
  GymgetData: 'GET Gym/getData gym_id user_id',
  GymtrainingDetails: 'GET Gym/trainingDetails gym_id user_id type date_time',
  GymoutGym: 'GET Gym/outGym gym_id user_id',
  GymisJoin: 'GET Gym/isJoin gym_id password',
  CovergetCover: 'GET Cover/getCover type',
  OptionsProjectAll: 'GET Gym/sportEventList | any',
  addGym: 'POST Gym/addGym gym_id project_id number calories time_cost',

  // AI fitness test
  getHistoryList: 'GET tc_project/getHistoryList page limit | any',
  getDetail: 'GET tc_project/detail id | any',
  saveData: 'POST:json tc_project/saveData sex height weight data',
  getList: 'GET tc_project/list',

  // AI training
  getAi: 'GET Ai_Task_Project/getAi | any',
  recordsave: 'GET Mytrain/recordsave sports_id sports_name sports_timenum sports_heats sports_num video_path project_id icon',

  // Activities and their organisers (host units), video tests and votes
  voteDetail: 'GET vote/vote/detail vote_id',
  parendingForm: 'POST parending/form/form ... | any',
  activityindexList: 'POST activity/index/list ... | any',
  hostUnit: 'POST activity/index/hostUnit ... | any',
  activityModel: 'POST activity/index/activityModel ...',

  // Home content
  getActivityHomeRanking: 'POST home/activity_ranking',
  getHomeSportsWenan: 'POST home/sprots_wenan',
  getNoticeList: 'POST home/notic_list',
  getNoticeDetail: 'POST home/notic_detial ...',

  // Featured videos
  getVideos: 'GET Video/index | any',
  getVideoDetails: 'GET Video/detail id | any',

  // Fitness monitoring stations
  getMonitoring: 'GET Assessment/index lng lat keyword countyname | any',
  getMonitoringDetails: 'GET Assessment/detail id | any',
  collect: 'GET Assessment/collection id | any',

  // Walking events
  walkingDetails: 'GET v1/walk/Walking/walkingDetails id | any',

  // Upload and profile
  upload: 'POST Common/upload file',
  profile: 'POST User/profile avatar nickname gender birthday bio address',

  // Add-on endpoints whose paths are below the base URL of the v1 endpoints
  GetBallDetail: 'POST addons/ball/api/get_ball_detail date cate_id businessid',
  dyNamic: 'POST addons/miniform/Community/dyNamic content image',
  getWeather: 'POST addons/running/Index/getWeather lat lng',
} as const
