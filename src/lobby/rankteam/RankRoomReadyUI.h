// The ready room of a rank battle: the team's cards, how many wins in a row it has, and the way into the match.
#pragma once

#include <map>

#include "lobby/rankteam/SlidingPanels.h"
#include "lobby/team/TeamRoom.h"
#include "ui/UILogic.h"

class ChatList;
class Image;
class InputField;
class Text;
struct TeamItemData;

// A member's card. It turns over: on its back stands what he fights with.
class RankerMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Info, Weapon, Add;
  Ref<UIWrapper> Info_Icon, Info_StepImg, Info_Ready;
  Ref<Text> Info_Name;
  Ref<Image> Weapon_wicon, Weapon_sicon, Weapon_ficon;
  FIELDS_AFTER(UIMonoBase, Info, Weapon, Add, Info_Icon, Info_StepImg, Info_Ready, Info_Name, Weapon_wicon,
               Weapon_sicon, Weapon_ficon)
  int cid = 0;  // the member; 0 for an invitation
  bool back = false;
};

class RankRoomReadyUIMono : public UIMonoBase {
 public:
  Ref<SceneObject> TopLeft, ButtomCenter, TopRight;
  Ref<UIWrapper> BackBtn, ChangeBtn, ChatBtn, StateBtn, startImg, readyImg, readyingImg, MarryingImg;
  Ref<UIWrapper> MarryTime, MarryTime_time, MarryTime_close;
  Ref<Text> Rewardvalue, Title;
  std::vector<Ref<UIWrapper>> winList;  // a mark for each win in a row
  std::vector<Ref<RankerMono>> cards;
  Ref<ChatList> ChatContent;
  Ref<InputField> ChatInputField;
  FIELDS_AFTER(UIMonoBase, TopLeft, ButtomCenter, TopRight, BackBtn, ChangeBtn, ChatBtn, StateBtn, startImg, readyImg,
               readyingImg, MarryingImg, MarryTime, MarryTime_time, MarryTime_close, Rewardvalue, Title, winList, cards,
               ChatContent, ChatInputField)
};

class RankRoomReadyUI : public UISingletonMono<RankRoomReadyUI, RankRoomReadyUIMono> {
 public:
  RankRoomReadyUI() { UIType = UITypes::界面; }
  static void Show(std::function<void()> shown = {});  // for the team that the player is in
  void OnStarted() override;
  void OnEnabled() override;
  // Those panels go, and come back.
  void FriendCloseAnimator(std::function<void()> done) const;
  void FriendOpenAnimator(std::function<void()> done = {}) const;

 private:
  void LoadUIInfo();
  void Change();
  void UpdateInfo(RankerMono& card, const TeamItemData& member);
  void DoRotation(RankerMono& card, const TeamItemData& member);
  void SetInfo();
  void TellMembers();  // who came, went, or has another weapon than before
  void Leave();
  void SendMessage(const std::string& typed);
  SlidingPanels panels, forFriends;  // the second: those that make room for a list of friends
  TeamRoom room;
  std::function<void()> shown;
  struct Known {
    std::string name;
    int weapon;
  };
  std::map<int, Known> members;  // who have a card
  bool leaves = false;
};
