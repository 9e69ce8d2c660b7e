// The screen of a room: who is there, what is played, and how the fight begins. All kinds of rooms share it; a row in
// RoomInfoUI.cpp tells what sets each apart.
#pragma once

#include "core/GameEnums.h"
#include "engine/ui/widgets.h"
#include "lobby/MemberFigures.h"
#include "lobby/RoomStage.h"

class UIWarpContent;
// The last two numbers are "rt" of what such rooms ask.
enum class RoomInfoUIType : int32_t {
  Normal = 0,
  Custom = 1,         // with a choice of how many play
  大乱斗 = 2,         // made for brawls
  战队 = 5,           // a guild's squad that looks for another one
  UGC多人对战赛 = 8,  // on maps that players made
};

// How many are to play.
class RoomInfoPlayerNumManagerItemMono : public UIMonoBase {
 public:
  int num = 0;
  Ref<UIWrapper> seletedImage;
  FIELDS_AFTER(UIMonoBase, num, seletedImage)
};

class RoomInfoUIMono : public RoomMono {
 public:
  Ref<UIWrapper> BackBtn, ModeBtn, WenhaoBtn, MapBtn, InviteBtn, RobotAddBtn, LeftBtnBtn, RightBtnBtn;
  Ref<UIWrapper> GameStartBtn, StartBtn, ReadyBtn, CancleBtn;  // one button and its faces
  Ref<UIWrapper> Mask;
  Ref<Text> TimeText;
  Ref<Text> ModeTypeCnText, MapTypeCnText, RoomName;
  Ref<Image> ModeTypeIcon, MapTypeIcon;
  Ref<SceneObject> RoomNameID;
  Ref<UIWrapper> InputRoomNameBtn, PenImg, ClockImg;
  Ref<UIWarpContent> RuneContent;
  Ref<UIWrapper> PlayerNumberMenager;
  std::vector<Ref<RoomInfoPlayerNumManagerItemMono>> numItems;
  Ref<UIWrapper> ChangeRoomPassword, ChangeRoomPassword_Close, ChangeRoomPassword_Sure, ChangeRoomPassword_Back,
      ChangeRoomPassword_NoClick;
  Ref<InputField> InputRoomName, InputRoomPassword;
  Ref<Toggle> Toggle_Password;
  Ref<UIWrapper> NormalName, LuanDouName, VS;
  Ref<Text> LeftNum, RightNum;                                          // of a squad: how many there are on each side
  std::vector<Ref<RoomInfoUserInfoMono>> NameInfoList, LDNameInfoList;  // seat 1 first
  std::vector<Ref<LuanDouChangeLoc>> LuanDouChangeLocs;
  Ref<SceneObject> Sides, LuanDouPosObj;  // what stands on the stage in fights of two sides, and in brawls
  std::vector<Ref<SceneObject>> stands;   // seat 1 first
  FIELDS_AFTER(RoomMono, BackBtn, ModeBtn, WenhaoBtn, MapBtn, InviteBtn, RobotAddBtn, LeftBtnBtn, RightBtnBtn,
               GameStartBtn, StartBtn, ReadyBtn, CancleBtn, Mask, TimeText, ModeTypeCnText, MapTypeCnText, RoomName,
               ModeTypeIcon, MapTypeIcon, RoomNameID, InputRoomNameBtn, PenImg, ClockImg, LuanDouChangeLocs,
               RuneContent, PlayerNumberMenager, numItems, ChangeRoomPassword, ChangeRoomPassword_Close,
               ChangeRoomPassword_Sure, ChangeRoomPassword_Back, ChangeRoomPassword_NoClick, InputRoomName,
               InputRoomPassword, Toggle_Password, NormalName, LuanDouName, VS, LeftNum, RightNum, NameInfoList,
               LDNameInfoList, Sides, LuanDouPosObj, stands)
};

// What sets a kind of room apart.
struct RoomScreen {
  enum class Begin : uint8_t { Owner, Match };
  RoomInfoUIType type;
  RoomMatchType invites = RoomMatchType::None;   // what friends are invited to; None: nobody
  std::initializer_list<FightStyle> modes = {};  // to choose from
  bool anyMode = false;                          // whatever rooms offer
  Begin begins = Begin::Owner;                   // who starts the fight; a match is looked for first
  bool staysOnBack = false;                      // the player may look elsewhere meanwhile
  bool asksByName = false;                       // what others ask by number
};

class RoomInfoUI : public UISingletonMono<RoomInfoUI, RoomInfoUIMono>, RoomStage {
 public:
  RoomInfoUI() { UIType = UITypes::界面; }
  // `LoadedCallBack` runs when the screen is there.
  static void Show(std::function<void()> LoadedCallBack = {}, RoomInfoUIType type = RoomInfoUIType::Normal);
  static bool IsOpen() { return Instance && !Instance->isLeft; }  // maybe below another window

  static void ShowMask();        // the fight is about to start
  static void SendForceStart();  // whoever is there begins
  static void LeaveRoom();       // closes the screen; the server knows already

  static Vec3 RGBConvertToHSV(const Colour& colour);
  static Colour HSVConvertToRGB(const Vec3& hsv);

  void Change();   // draws everything anew
  void DoStart();  // the large button: the owner starts, everybody else gets ready or not
  // Get robots ready after so many seconds, all or one; for patches.
  void SetRobotState(float WaitTime);
  void SetOneRobotState(float WaitTime);
  bool isInited = false;
  static inline bool IsStart = false;  // the fight is being entered: nobody is kicked any more

  void OnCreated() override;
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  static RoomInfoUIType Type();
  static const RoomScreen& Kind();
  static bool IsUGC() { return Type() == RoomInfoUIType::UGC多人对战赛; }
  void ShowAgain();
  void RoomChangeCallBack();
  void ModeTypeChange();
  void MapTypeChange();
  void SetRoomname();
  void RefreshRoomId();
  void OnClickBack();
  void LeaveLocally();
  void LeaveRoomHideUI(bool staysInRoom);

  // The stage
  void CreatePlatform();
  void ChangeLayout();
  void SetBgColor();
  void LuandouSetbgmt(int loc);
  void RoomUserAddAndRemove();
  void UpdateInfo(const RoomUserInfo& rInfo, SceneObject& playerObj);
  void SetUserInfo(const RoomUserInfo& seat);
  static CharacterLook ChangePlayerColor(CharacterLook look, const RoomUserInfo& rInfo);  // into that of his side
  void CreateFuHuodian();
  void UpdateFuhuodian();

  // Ready and start
  void BindStart();
  void SetStartReadyCancelBtn();
  void RoomOwnerStart();
  void TimeCountDown();
  void ResetCoolTime();
  void ShowMessage(const std::string& message);
  void CountDownReady();  // each second
  void CountDownStart();
  bool CountDown();  // whether seconds are left
  void KickLate();
  void SendKickout(int chid);  // a role
  void AddRobot();
  static void SetRobotReadyState();
  void ResetAddRebootTime();

  // Settings
  void BindSettings();
  void OnClickMode();
  void ChangeMode(FightStyle currentFightStyle);
  void OnClickMap();
  void OnClickWenhao();
  void ShowTools();
  static void OnClickBag();
  void OnClickInvite();
  void ChangeSide(bool toLeft);
  void OpenNamePanel();
  void ShowPassword(bool on);
  void SendName();
  void ClosePanels();
  void OnClickRune();
  void ChangeRune(int page);
  void SetOwnerChangeNum();
  void SendChangeNum(int num);

  MemberFigures members;
  std::vector<Ref<SceneObject>> _fuhuodianObjList;  // relive pads, one for each seat
  static inline RoomInfoUIType rInfoType = RoomInfoUIType::Normal;
  float AddRebootTime = 10;  // seconds until the owner's client asks for a robot
  bool wasBrawl = false;     // brawls and fights of two sides have as many places as they like, until he chooses
  bool isLeft = false;       // hidden until the next room
  bool leaves = false;       // he wants to go himself
  double lastDoStartTime = -100, maskShowTime = 0;
  std::string builtMap;  // a player's, whose picture is shown

  enum class Counting : uint8_t { Nothing, CountDownReady, CountDownStart } counting = Counting::Nothing;
  int _coolTimes = 0;  // seconds left
  Running clock;
};
