/*
 * Drives three windows that the guild's window leads to. Applications and the ranking each ask the
 * server for a list, keep it in the window and draw from that copy, so turning a page or dropping
 * an answered applicant needs no new list. The ranking keeps the results of a search in a second
 * list, and isLookSearce decides which of the two Draw reads. Donations hold a currency and a
 * number of units, which Choose sets together with the labels that show them.
 */
#include "social/guild/GuildDialogs.h"

#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Take.h"
#include "engine/ui/widgets.h"
#include "net/FightLinkUtil.h"
#include "net/ServerAPI.h"
#include "social/guild/CreatGuildUI.h"
#include "social/guild/GuildListUI.h"
#include "ui/EmptyList.h"
#include "ui/Msg.h"
#include "ui/Says.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<ApplyListItemMono> applicant;
const RegisterComponent<GuildOprApplyUIMono> applications;
const RegisterComponent<GuildRankItemMono> place;
const RegisterComponent<GuildRankTopUIMono> ranking;
const RegisterComponent<GuildOfferUIMono> offer;

}  // namespace

// Applications

void GuildOprApplyUI::Show() { Open("guildoprapply", {}, {.once = true}); }

void GuildOprApplyUI::OnStarted() {
  View->Close->BindClick([this] {
    Close();
    GameDelegateMgr::CallGuildInfoChange();  // fewer may wait now
  });
  View->OK->BindClick([] { ChangeApplyUI::Show(); });
  View->ScrollViewViewportContent->SetOnInitializeItem([this](const Ref<SceneObject>& item, int index) {
    const Applicant one = applicants[static_cast<size_t>(index)];
    ApplyListItemMono& row = *item->Get<ApplyListItemMono>();
    row.Name->Set(Plain(one.name));
    // The reply finds the applicant by id, not by index, because erasing one shifts those behind
    // it: once the first of three is answered, the third moves from index 2 to 1.
    const OnReply done =
        Says("操作成功！", {*this, [this, id = one.id](const Reply&) {
                              std::erase_if(applicants, [id](const Applicant& other) { return other.id == id; });
                              Draw();
                            }});
    row.Agree->BindClick([id = one.id, done] { ServerAPI::GuildOpApplyOk(id, done); });
    row.Refuse->BindClick([id = one.id, done] { ServerAPI::GuildOpApplyRefuse(id, done); });
  });
  View->mEmpty->GetOrAdd<EmptyList>()->Ask([](OnReply done) { ServerAPI::GuildOpGetApplyList(done); },
                                           [this](const Json& reply) {
                                             applicants.clear();
                                             for (const Json& entry : ListUnder(reply, "applylist"))
                                               applicants.push_back({entry["id"].Int(), entry["name"].String()});
                                             // Taken from the fresh list, so an empty one also
                                             // clears the tip.
                                             GameCache::MyGuild->Applytip = !applicants.empty();
                                             Draw();
                                           });
}

void GuildOprApplyUI::Draw() {
  // The list has to learn the new count after each change, since the item callback uses its index
  // on applicants without a check.
  View->ScrollViewViewportContent->Init(static_cast<int>(applicants.size()));
  View->mEmpty->SetActive(applicants.empty());
}

// The ranking

void GuildRankTopUI::Show() { Open("guildrank", {}, {.once = true}); }

void GuildRankTopUI::OnStarted() {
  View->CloseBtn->BindClick([this] { Close(); });
  View->First->BindClick([this] { ShowRanking(1); });
  View->NumberInfoNowLoc->BindClick([this] {
    chosen = GameCache::MyGuild->ID;
    // Who has no place comes after all others.
    const auto place = std::ranges::find(guildRankList, chosen, &Guild::ID) - guildRankList.begin();
    // With 10 rows to a page, index 23 gives 1 + 23 / 10 = page 3. A guild that isn't found gets
    // the list's size as its index: of 30 guilds that is 1 + 30 / 10 = 4, which min brings back to
    // the last page, 3.
    ShowRanking(std::min(Pages(guildRankList), 1 + static_cast<int>(place) / static_cast<int>(View->mRows.size())));
  });
  const auto turn = [this](int by) {
    // The limit below counts the pages of guildRankList, which isn't the list on show during a
    // search.
    if (isLookSearce) return;
    page = std::clamp(page + by, 1, Pages(guildRankList));
    Draw();
  };
  View->YemaUp->BindClick([turn] { turn(-1); });
  View->YemaNext->BindClick([turn] { turn(1); });
  View->InputField_search->BindClick([this] { Search(); });
  View->mSearch->entered.Add(*this, [this] { Search(); });
  View->mSearch->ended.Add(*this, [this](const std::string& text) {
    // Emptying the field ends a search and brings the ranking back without asking the server
    // again.
    if (text.empty() && isLookSearce) ShowRanking(1);
  });
  // Draws once before the reply: the list is still empty, so the rows are hidden and the page
  // reads 1/1.
  Draw();
  constexpr int Guilds = 3;
  View->mEmpty->GetOrAdd<EmptyList>()->Ask([](OnReply done) { ServerAPI::GuildRank(Guilds, done); },
                                           [this](const Json& reply) {
                                             guildRankList.clear();
                                             for (const Json& entry : ListUnder(reply, "list"))
                                               guildRankList.emplace_back().RefreshData(entry);
                                             Draw();
                                           });
}

// Rounds up, so a part of a page counts as one: with 10 rows, 20 guilds give 29 / 10 = 2 pages and
// 21 give 30 / 10 = 3. An empty list would give 0 and is raised to 1, which keeps the clamp in the
// page buttons valid. The view must have at least one row, as its number is the divisor.
int GuildRankTopUI::Pages(const std::vector<Guild>& list) const {
  const size_t rows = View->mRows.size();
  return std::max(1, static_cast<int>((list.size() + rows - 1) / rows));
}

void GuildRankTopUI::ShowRanking(int number) {
  // Cleared before the field is emptied, so that the handler for ended finds no search to leave,
  // should Set lead to it.
  isLookSearce = false;
  page = number;
  View->mSearch->Set("");
  Draw();
}

void GuildRankTopUI::Search() {
  const std::string name(Trim(View->mSearch->text));
  if (name.empty()) return Msg::ShowMsgErr("搜索条件不能为空!");
  ServerAPI::GuildOpGetSearchGuildList(name, {*this, [this](const Reply& reply) {
                                                // A failed search leaves the list, the page and the
                                                // mode as they were.
                                                if (!reply) return;
                                                found.clear();
                                                for (const Json& entry : ListUnder(reply.json, "guildlist"))
                                                  found.emplace_back().RefreshData(entry);
                                                isLookSearce = true;
                                                page = 1;
                                                Draw();
                                              }});
}

void GuildRankTopUI::Draw() {
  // Pages count from 1, so page 3 with 10 rows starts at index 20. Of 23 guilds it fills three
  // rows, and the loop hides the other seven.
  const size_t first = static_cast<size_t>(page - 1) * View->mRows.size();
  View->YemaText->Set(Format("{}/{}", page, Pages(Shown())));
  View->mEmpty->SetActive(isLookSearce && found.empty());
  for (size_t i = 0; i < View->mRows.size(); ++i) {
    GuildRankItemMono& row = *View->mRows[i];
    row.Object().SetActive(first + i < Shown().size());
    if (first + i >= Shown().size()) continue;
    const Guild guild = Shown()[first + i];
    // Rank 0 stands for a guild without a place.
    row.Ranks->Set(guild.Rank ? std::to_string(guild.Rank) : "未上榜");
    row.Name->Set(Plain(guild.Name));
    row.Leader->Set(Plain(guild.Leader));
    row.Grade->Set(std::to_string(guild.Grade));
    row.Num->Set(Format("<color=#ECE2AFFF>{}</color>/{}", guild.NowNumber, guild.MaxNumber));
    row.Point->Set(std::to_string(guild.DeedNum));
    // The mark goes by the guild's ID, so it follows the guild across pages and into search
    // results.
    row.mSeletImage->SetActive(guild.ID == chosen);
    row.UIItem().BindClick([this, guild] {
      chosen = guild.ID;
      Draw();
      CheckGuildInfoUI::Show(guild, true);
    });
  }
}

// Donations

void GuildOfferUI::Show() { Open("guildoffer", {}, {.once = true}); }

void GuildOfferUI::OnStarted() {
  View->GoldBtn->BindClick([this] { Choose(2, 1); });
  View->MoneyBtn->BindClick([this] { Choose(1, 1); });
  View->Reduce->BindClick([this] { Choose(type, num - 1); });
  View->Add->BindClick([this] { Choose(type, num + 1); });
  View->Close->BindClick([this] { Close(); });
  // Reads type and num at the click, so it sends the latest choice.
  View->OK->BindClick(
      [this] { FightLinkUtil::Send("GuildOffer", Json::Of({{"tp", type}, {"num", num}}), Says("捐献成功！")); });
  Choose(1, 1);
}

// Currency is used as an index without a check and must be 1 or 2; entry 0 of both tables is a
// filler. Units may be out of range, as Reduce and Add simply pass num - 1 and num + 1. Choose(2,
// 4) keeps num at 3 and shows a price of 3 * 20 = 60; Choose(1, 0) gives one unit for 2000.
void GuildOfferUI::Choose(int currency, int units) {
  constexpr int Most = 3, Gain = 10, ForOne[] = {0, 2000, 20};
  constexpr const char* Names[] = {"", "金币", "钻石"};
  type = currency;
  num = std::clamp(units, 1, Most);
  const bool diamonds = type == 2;
  View->SelGoldBtn->SetActive(diamonds);
  View->SelMoneyBtn->SetActive(!diamonds);
  View->GoldIM->SetActive(diamonds);
  View->MoneyIM->SetActive(!diamonds);
  const auto amount = [](int value) { return Format("<color=yellow><size=32>{}</size></color>", value); };
  // The sentence is about a single unit, whatever num is; the price below is multiplied.
  View->MoneyOffer->Set(
      Format("捐献{}点{},可获得本身{}点<color=#00FFF6FF>贡献值</color>和战队{}点<color=#00FFF6FF>活跃</color>",
             amount(ForOne[type]), Names[type], amount(Gain), amount(Gain)));
  View->mNum->Set(std::to_string(num));
  View->mPrice->Set(std::to_string(num * ForOne[type]));
}
