// What the guild's window leads to: applications, the ranking of guilds, donations.
#pragma once

#include <vector>

#include "data/Guild.h"
#include "ui/UILogic.h"

class InputField;
class Text;
class UIWarpContent;

class ApplyListItemMono : public UIMonoBase {
 public:
  Ref<Text> Name;
  Ref<UIWrapper> Agree, Refuse;
  FIELDS_AFTER(UIMonoBase, Name, Agree, Refuse)
};

class GuildOprApplyUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> Close, OK;  // OK: how people get in
  Ref<UIWarpContent> ScrollViewViewportContent;
  Ref<SceneObject> mEmpty;
  FIELDS_AFTER(UIMonoBase, Close, OK, ScrollViewViewportContent, mEmpty)
};

class GuildOprApplyUI : public UISingletonMono<GuildOprApplyUI, GuildOprApplyUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  // What a row needs: the name to show and the id to answer with.
  struct Applicant {
    int id;
    std::string name;
  };
  void Draw();
  // Call Draw after changing this, so that the list's count matches it.
  std::vector<Applicant> applicants;
};

class GuildRankItemMono : public UIMonoBase {
 public:
  Ref<Text> Ranks, Name, Leader, Grade, Num, Point;
  Ref<SceneObject> mSeletImage;
  FIELDS_AFTER(UIMonoBase, Ranks, Name, Leader, Grade, Num, Point, mSeletImage)
};

class GuildRankTopUIMono : public UIMonoBase {
 public:
  // Their number is the page size, and Pages divides by it, so there must be at least one.
  std::vector<Ref<GuildRankItemMono>> mRows;  // of a page
  Ref<UIWrapper> CloseBtn, First, NumberInfoNowLoc, YemaUp, YemaNext, InputField_search;
  Ref<InputField> mSearch;
  Ref<Text> YemaText;
  Ref<SceneObject> mEmpty;
  FIELDS_AFTER(UIMonoBase, mRows, CloseBtn, First, NumberInfoNowLoc, YemaUp, YemaNext, InputField_search, mSearch,
               YemaText, mEmpty)
};

class GuildRankTopUI : public UISingletonMono<GuildRankTopUI, GuildRankTopUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void Search();
  void ShowRanking(int page);
  void Draw();
  // Takes the list as a parameter because the page buttons need the count for the ranking, while
  // Draw needs it for whatever is shown.
  int Pages(const std::vector<Guild>& list) const;
  // Returns a reference to one of the two lists, so what it points to changes when that list is
  // refilled.
  const std::vector<Guild>& Shown() const { return isLookSearce ? found : guildRankList; }

  // Kept apart, so a search leaves the ranking untouched and it can be shown again at once.
  std::vector<Guild> guildRankList, found;
  bool isLookSearce = false;  // what was found is shown
  // The page counts from 1. chosen holds a guild's ID, not a row, and is 0 until one is picked.
  int page = 1, chosen = 0;   // chosen: a guild
};

class GuildOfferUIMono : public UIMonoBase {
 public:
  Ref<UIWrapper> GoldBtn, MoneyBtn, Reduce, Add, OK, Close;  // GoldBtn: diamonds, MoneyBtn: gold
  Ref<SceneObject> SelGoldBtn, SelMoneyBtn, GoldIM, MoneyIM;
  Ref<Text> MoneyOffer, mNum, mPrice;
  FIELDS_AFTER(UIMonoBase, GoldBtn, MoneyBtn, Reduce, Add, OK, Close, SelGoldBtn, SelMoneyBtn, GoldIM, MoneyIM,
               MoneyOffer, mNum, mPrice)
};

class GuildOfferUI : public UISingletonMono<GuildOfferUI, GuildOfferUIMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  void Choose(int currency, int units);
  // Set through Choose, which keeps num from 1 to 3 and the labels in step with both.
  int type = 1, num = 1;  // 1 gold, 2 diamonds; how many units
};
