// The open rooms or teams of one kind: the player joins one of them, or creates one. Each kind says where they come
// from and which screen shows them.
#pragma once

#include <optional>
#include <vector>

#include "core/GameEnums.h"
#include "engine/base/json.h"
#include "net/SocketLogic.h"
#include "ui/UILogic.h"

class InputField;
class RawImage;
class Text;
class UIWarpContent;

class GameRoomListItemMono : public UIMonoBase {
 public:
  Ref<SceneObject> ID;  // holds the digits
  Ref<Text> ModelName, MapName, RoomName, Num, GameState_state, GameState_time;
  Ref<UIWrapper> ClickImg, FightingBg, mWatch;  // of a password room, of a running fight, of one to look on
  FIELDS_AFTER(UIMonoBase, ID, ModelName, MapName, RoomName, Num, GameState_state, GameState_time, ClickImg, FightingBg,
               mWatch)
};

// Counts down in a row how long its fight still takes.
class FightRoomItem : public Component {
 public:
  float LastTime = 0;  // seconds, to be shown next
  void UpdateTime();
  void OnStarted() override;
  FIELDS(LastTime)
};

class GameRoomListMono : public UIMonoBase {
 public:
  Ref<SceneObject> BgObj;
  Ref<UIWarpContent> wrapContent;
  Ref<UIWrapper> FastJoinBtn, CreateBtn, RefreshBtn, SearchBtn, BackBtn, Empty;
  Ref<RawImage> ModelImg;
  Ref<InputField> input;
  Ref<UIWrapper> PasswordTishi, PasswordTishi_Close, PasswordTishi_Back, PasswordTishi_Sure;
  Ref<InputField> PasswordTishi_inputPW;
  Ref<Text> PasswordTishi_tex;
  FIELDS_AFTER(UIMonoBase, BgObj, wrapContent, FastJoinBtn, CreateBtn, RefreshBtn, SearchBtn, BackBtn, Empty, ModelImg,
               input, PasswordTishi, PasswordTishi_Close, PasswordTishi_Back, PasswordTishi_Sure, PasswordTishi_inputPW,
               PasswordTishi_tex)
};

class GameRoomList : public UISingletonMono<GameRoomList, GameRoomListMono> {
 public:
  GameRoomList() { UIType = UITypes::界面; }
  bool isInGuider = false;  // the tutorial opened it, and binds what can be pressed

  void InitBindClick();
  void OnStarted() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  static void OpenAs(const ComponentType& kind, bool isInGuider = false, std::function<void()> opencallback = {});

  // A row of the list.
  struct Room {
    int number = 0, people = 0, most = 0, map = 0, time = 0;  // time: seconds that its fight still takes
    FightStyle style{};
    RoomStatus state{};
    std::string name;
    bool locked = false, watchable = true;
  };
  virtual Room Read(const Json& entry) const;
  virtual bool Lists(const Room&) const { return true; }
  virtual std::string StateText(const Room& room) const;  // empty where the time says enough
  virtual std::string PeopleText(const Room& room) const;
  virtual std::string Closed(const Room& room) const;  // why nobody can enter now; empty when he can

  // Requests
  virtual void Ask(const std::string& search, OnReply reply);
  // Without a password nobody was asked for one.
  virtual void Join(int number, const std::optional<std::string>& password, OnReply reply);
  virtual void Create(OnReply reply);
  virtual void FastJoin(OnReply reply);

  // What is told when the list is empty or nothing is searched for, and whether one's own maps can be fought on here.
  struct Words {
    const char *title, *empty;
    bool ownMaps = false;
    const char* noNumber = "请输入房间号!";  // he searches without one
  };
  virtual Words Says() const { return {"自定义房间", "现在没有房间。创建一个，机器人会来陪你！", true}; }
  virtual void RoomInfoUIShow() {}                // the screen of what was joined
  virtual void ShowFound() { RoomInfoUIShow(); }  // and of what its number led to
  void Joined(bool done);
  virtual void OnInputEndEdit(const std::string& text);
  void OnClickSearce();
  bool isFastJoin = false;  // waits for its reply
  RoomMatchType mRoomType = RoomMatchType::自定义;

 private:
  Routine RefreshList();
  void AskList(const std::string& search = {});
  void Refresh(const Json& returnData);
  void onInitializeItem(const Ref<SceneObject>& go, int dataIndex);
  void ShowState(GameRoomListItemMono& row, const Room& room) const;
  void OnClickRoom(const Room& room);
  void AskPassword(int number);
  void OnClickFastJoin();
  void OnClickCreate();

  double refreshTime = 0;  // when the list came
  std::vector<Json> roomList;
};
