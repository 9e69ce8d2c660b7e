// The room in which a found match gathers: who fights whom, on which maps, a choice of chips, and the last seconds
// before the fight. The client of the room's owner starts it. Nobody can leave.
#pragma once

#include <functional>

#include "lobby/MemberFigures.h"
#include "lobby/RoomStage.h"

class InputField;
class RawImage;
class Rect;
struct CharacterRunePage;

// What both kinds of these rooms show.
class MarryRoomMono : public RoomMono {
 public:
  Ref<RawImage> PlatformImg;  // the stage, in front of the windows below
  Ref<Text> RoomNameIDText;
  Ref<InputField> InputRoomName;
  Ref<UIWrapper> RuneContent;
  Ref<Rect> RuneSelectBg;
  Ref<Image> MapIcon1, MapIcon2;
  FIELDS_AFTER(RoomMono, PlatformImg, RoomNameIDText, InputRoomName, RuneContent, RuneSelectBg, MapIcon1, MapIcon2)
};

class FightMarryRoomUIMono : public MarryRoomMono {
 public:
  std::vector<Ref<RoomInfoUserInfoMono>> userInfo;  // seat 1 first
  FIELDS_AFTER(MarryRoomMono, userInfo)
};

class FightMarryRoomUI : public UISingletonMono<FightMarryRoomUI, MarryRoomMono>, protected RoomStage {
 public:
  static constexpr int CoolTimes = 20;  // seconds until the fight

  // Opens it; an open one is drawn anew. `LoadedCallBack` runs when it comes.
  static void Show(std::function<void()> LoadedCallBack = {});
  static void RoomChange(const Json& push);  // the server has told something about the room

  virtual void Change();      // draws everything anew
  static void DoStartGame();  // as rooms do that ask by name
  void ChangeRune(int page, const std::string& pageName);
  void OnClickRune();
  static void OnClickBag();

  void OnCreated() override;
  void OnStarted() override;
  void OnDestroyed() override;

 protected:
  static void ShowAs(const ComponentType& kind, const char* bundle, std::function<void()> LoadedCallBack);
  virtual void CreatePlatform();
  virtual void SetBgColor();
  virtual void RoomUserShow();
  virtual void UpdateInfo(SceneObject& playerObj, const RoomUserInfo& rInfo);
  virtual Colour GetSelfColor(const RoomUserInfo& rInfo) const;
  virtual const std::vector<Ref<RoomInfoUserInfoMono>>& Plates() const;
  void ShowStage();  // through its picture

  std::map<int, std::shared_ptr<RoomUserInfo>> standing;  // by role: who is on the stage

 private:
  void BindButtons();
  void ShowMaps();
  void TimeCountDown();
  static Routine CountDownStart(Ref<FightMarryRoomUI> room);
  void Leave();

  MemberFigures members;
  Ref<Camera> covered;         // of the scene behind the window
  int _coolTimes = CoolTimes;  // seconds left
  bool isCountDownStart = false;
};
