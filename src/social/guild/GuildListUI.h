// For who has no guild: the guilds there are, with a way to found one.
#pragma once

#include <vector>

#include "data/Guild.h"
#include "ui/UILogic.h"

class InputField;
class Text;
class UIWarpContent;

class GuildListItemMono : public UIMonoBase {
 public:
  Ref<Text> Name, Grade, Num, Leader;
  Ref<UIWrapper> Join, Ysq;  // Ysq: the application is under way
  FIELDS_AFTER(UIMonoBase, Name, Grade, Num, Leader, Join, Ysq)
};

class GuidListUIMono : public UIMonoBase {
 public:
  Ref<UIWarpContent> InfoScrollViewViewportContent;
  Ref<UIWrapper> InputFieldsearch, Creat, CloseBtn;
  Ref<InputField> WindowInputField;
  Ref<SceneObject> mEmpty;
  FIELDS_AFTER(UIMonoBase, InfoScrollViewViewportContent, InputFieldsearch, Creat, CloseBtn, WindowInputField, mEmpty)
};

class GuildListUI : public UISingletonMono<GuildListUI, GuidListUIMono> {
 public:
  GuildListUI() { UIType = UITypes::界面; }
  static void Show();
  void OnStarted() override;

 private:
  void AskList(const std::string& name);
  void Fill(GuildListItemMono& row, const Guild& guild);
  std::vector<Guild> guildList;
};

// One guild's card.
class CheckGuildInfoUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> CloseBtn, Apply;
  Ref<Text> InfoNameText, InfoGradeText, InfoLeaderText, InfoAuditMethodText, InfoGuildIDText, InfoNumText,
      InfoTimeText, InfoRankText, Desc_desc, AddExpText, AddGoldText, ApplyText;
  FIELDS_AFTER(UIMonoBase, CloseBtn, Apply, InfoNameText, InfoGradeText, InfoLeaderText, InfoAuditMethodText,
               InfoGuildIDText, InfoNumText, InfoTimeText, InfoRankText, Desc_desc, AddExpText, AddGoldText, ApplyText)
};

class CheckGuildInfoUI : public UISingletonMono<CheckGuildInfoUI, CheckGuildInfoUIMono> {
 public:
  // `isTop`: only to look at.
  static void Show(const Guild& guild, bool isTop);
  void OnStarted() override;

 private:
  void Refresh();
  Guild guildData;
  bool isTop = false;
};

// What the windows of guilds share.
class GuildTool {
 public:
  static std::string Bonus(int level, bool money);  // "+2%"
  static void Apply(int guild);                     // asks to join; the windows follow by themselves
  static bool HasApplied(int guild);
};
