// The player's guild: what it is, who is in it, what has happened.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "engine/base/names.h"
#include "ui/UILogic.h"

class Image;
class InputField;
class Tabs;
class Text;
class UIWarpContent;
struct GuildMember;
struct PlayerChoice;

// A member, also of those who are there now.
class GuildNumItemMono : public UIMonoBase {
 public:
  Ref<Text> Name, Leader, Grade, Num, AllNum, State;  // Leader: his post; Num: of the week
  static constexpr std::string_view OptionalFields = " ResetBgRectTrans PerspevtiveObj Num State ";
  FIELDS_AFTER(UIMonoBase, Name, Leader, Grade, Num, AllNum, State)
  void Fill(const GuildMember& member);
};

class LogItemMono : public UIMonoBase {
 public:
  Ref<Text> Time, State;
  FIELDS_AFTER(UIMonoBase, Time, State)
};

class GuildInfoUIMono : public UIMonoBase {
 public:
  Ref<Rect> mMenutf;  // slides in from below
  Ref<Tabs> mTabs;
  Ref<UIWrapper> CloseBtn, InfoNeiRongOprBtn, InfoNeiRongRankBtn, mOfferBtn, mShopBtn, mFightBtn, NumberInfoLeave;
  Ref<UIWarpContent> LogScrollViewViewportContent, InfoScrollViewViewportContent, NumberInfoScrollViewViewportConten;
  Ref<InputField> InfoDescInputField2;
  Ref<Text> InfoNameText, InfoGradeInfo_grade, InfoGradeInfo_gradeexp_Text, InfoTeamIdText, InfoTeamLeaderText,
      InfoTeamNUmText, InfoTeamRankText, NowUp_exp, NowUp_money;
  Ref<Image> InfoGradeInfo_gradeexp_exp;
  Ref<SceneObject> mEmpty;  // nothing has happened
  FIELDS_AFTER(UIMonoBase, mMenutf, mTabs, CloseBtn, InfoNeiRongOprBtn, InfoNeiRongRankBtn, mOfferBtn, mShopBtn,
               mFightBtn, NumberInfoLeave, LogScrollViewViewportContent, InfoScrollViewViewportContent,
               NumberInfoScrollViewViewportConten, InfoDescInputField2, InfoNameText, InfoGradeInfo_grade,
               InfoGradeInfo_gradeexp_Text, InfoTeamIdText, InfoTeamLeaderText, InfoTeamNUmText, InfoTeamRankText,
               NowUp_exp, NowUp_money, InfoGradeInfo_gradeexp_exp, mEmpty)
};

ENUM(InfoUIMenuType, 战队信息, 成员列表, 战队日志)

class GuildInfoUI : public UISingletonMono<GuildInfoUI, GuildInfoUIMono> {
 public:
  GuildInfoUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

  static std::string GetJob(int job);  // the post's name
  // What a post allows towards a member of another post.
  static std::vector<PlayerChoice> GetAbility(int job, int targetJob);
  static std::string GetOfflineTimeFormatedString(int64_t seconds);
  static std::string GetLogStr(const std::vector<std::string_view>& infoS);  // "time;event;name;other name"

 private:
  void Refresh();
  void ShowInfo();
  void AskOnline();
  void AskLog();
  void ClickMember(const GuildMember& member);
  void Leave();
  void SendBulletin(const std::string& text);
  int Job() const;  // the player's post

  InfoUIMenuType type = InfoUIMenuType::战队信息;
  std::vector<Json> OnlineList, vLogJArray;
  bool isMember = false, leaves = false;  // leaves: he wants to
};
