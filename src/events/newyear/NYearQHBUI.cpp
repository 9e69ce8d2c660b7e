// The panel of red packets: what there is to grab. Two pages lie over it: who got how much, and sending one.
#include "events/PanelHost.h"
#include "events/newyear/RedPacketSender.h"
#include "events/newyear/RedPacketShares.h"

#include "core/UtilTool.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Role.h"
#include "data/Take.h"
#include "net/ServerAPI.h"
#include "ui/CharacterModel.h"
#include "ui/ItemFacts.h"
#include "ui/Msg.h"
#include "ui/Screens.h"
#include "ui/UITool.h"
#include "ui/UIWarpContent.h"

namespace {

// Shows the red packets of players and of the event in two lists, lets the player grab one and
// opens the page with its shares. OnStarted binds the buttons and then asks for the list; the
// reply fills two vectors, and Draw hands a copy of the chosen one to the scrolling list, whose
// rows Fill sets up. A negative sender marks a packet of the event. A grab changes the stored
// packet, redraws and goes on to the details. A timer of one second moves the count downs and the
// pause of the refresh button. The day's counts come from the player's record, not from the lists.
RoleFriend PersonOf(const std::string& info, const std::string& equip) {
  RoleFriend person;
  person.SetInfo(info);
  person.SetEquip(equip);
  return person;
}

// One row of the list. Fill shows either mGrab or mLook, by the packet's state.
class RedPacketRow : public UIMonoBase {
 public:
  Ref<Text> mFrom, mWish, mState;
  Ref<UIWrapper> mGrab, mLook;
  FIELDS_AFTER(UIMonoBase, mFrom, mWish, mState, mGrab, mLook)
};
const RegisterComponent<RedPacketRow> rowView;

class NYearQHBUIMono : public ActivitySubUIBaseMono {
 public:
  Ref<Tabs> mKinds;
  Ref<UIWarpContent> mPackets;
  Ref<Text> RedPaperNum, RefreshBtn_Text, mEmpty;
  Ref<UIWrapper> HstoryBtn, RefreshBtn, SendRedPaperBtn;
  // Serves two uses: the shares of one packet, and the player's own history.
  Ref<RedPacketShares> RedPaperInfoUI;
  Ref<RedPacketSender> SendRedPaperUI;
  FIELDS_AFTER(ActivitySubUIBaseMono, mKinds, mPackets, RedPaperNum, RefreshBtn_Text, mEmpty, HstoryBtn, RefreshBtn,
               SendRedPaperBtn, RedPaperInfoUI, SendRedPaperUI)
};
const RegisterComponent<NYearQHBUIMono> view;

class NYearQHBUI : public Component {
 public:
  void OnStarted() override;

 private:
  // Compared with the index of the chosen tab, so the order here has to be that of the tabs.
  enum Kind { World, Event };
  void GetRedPacketItems(bool refresh);
  void RefreshWordInfo(const RedPacket& sent);
  std::vector<RedPacket>& ListOf(bool isEvents) { return isEvents ? ActRedPaperList : WordRedPaperList; }
  void Draw();
  void Fill(RedPacketRow& row, const RedPacket& packet);
  void GrabIt(const RedPacket& packet);
  void LookBtnOnClick(int id, int copies, int num, int value);
  void HstoryBtnOnClick();
  std::pair<int, int> Today() const;  // packets sent, shares got
  NYearQHBUIMono& Panel() const { return *Get<NYearQHBUIMono>(); }

  RedPacketRules QHBAct;                                     // the event's row of conditions
  std::vector<RedPacket> WordRedPaperList, ActRedPaperList;  // of players, and of the event
  int pause = 0;                                             // seconds until the list may be asked for again
  // True until the first list has arrived; only that one may switch to the event's tab.
  bool first = true;
};
const RegisterComponent<NYearQHBUI> panel;

// The event's count down in the last minute only.
std::string WhenItOpens(const RedPacket& packet) {
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(packet.opens - TimeAction::GetCurSysTime());
  if (packet.sender >= 0 || left < std::chrono::minutes(1))
    return UtilTool::GetTimeFormat(static_cast<int>(left.count()), UtilTool::TimeType::分);
  // The time since midnight: what is left of the moment after its whole days are taken off.
  const std::chrono::hh_mm_ss time(packet.opens - std::chrono::floor<std::chrono::days>(packet.opens));
  return Format("{:D2}:{:D2}", static_cast<int>(time.hours().count()), static_cast<int>(time.minutes().count()));
}

// "12-25 20:30"; a text that is no time stays as it is.
std::string WhenGrabbed(std::string_view text) {
  using namespace std::chrono;
  const std::optional<DateTime> time = TimeAction::Parse(text);
  if (!time) return Plain(text);
  const year_month_day date(floor<days>(*time));
  const hh_mm_ss clock(*time - floor<days>(*time));
  return Format("{:D2}-{:D2} {:D2}:{:D2}", static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()),
                clock.hours().count(), clock.minutes().count());
}

}  // namespace

void NYearQHBUI::OnStarted() {
  // Read before anything is drawn, as Draw and GrabIt need the daily limit from it.
  QHBAct = RedPacketRules::Now();
  NYearQHBUIMono& shown = Panel();
  shown.HstoryBtn->BindClick([this] { HstoryBtnOnClick(); });
  shown.SendRedPaperBtn->BindClick([this] {
    // The number of packets already sent today is read at the click, so it is the present one each
    // time.
    Panel().SendRedPaperUI->Show(Today().first, [this](const RedPacket& sent) { RefreshWordInfo(sent); });
  });
  shown.RefreshBtn->BindClick([this] {
    constexpr int Seconds = 5;
    // A click during the pause does nothing. Each tick of the timer below takes one off, so the
    // fifth tick after a click frees the button again.
    if (pause > 0) return;
    pause = Seconds;
    Panel().RefreshBtn_Text->Set(Format("{}秒", Seconds));
    GetRedPacketItems(true);
  });
  GameDelegateMgr::RegCommonActivityChange(*this, [this](int id) {
    if (id == CommonActivityData::NyearQHB_ID) Draw();
  });
  // Another tab means another list, so it is drawn anew and begins at its first row.
  shown.mKinds->Open([this](int) {
    Draw();
    Panel().mPackets->setUpdateRectItem(0);
  });
  // Closed ones count down.
  Every(*this, 1, 1, [this] {
    pause = std::max(0, pause - 1);
    Panel().RefreshBtn_Text->Set(pause > 0 ? Format("{}秒", pause) : std::string("刷新"));
    Panel().mPackets->Refresh();
  });
  GetRedPacketItems(false);
}

// Asks for both kinds at once; rType is 1 when the player pressed the button and 0 on opening. A
// failed reply leaves the lists as they were.
void NYearQHBUI::GetRedPacketItems(bool refresh) {
  RedPacket::Ask(RedPacket::List, Json::Of({{"rType", refresh ? 1 : 0}}),
                 {*this, [this](const Reply& reply) {
                    if (!reply) return;
                    // Both are emptied first, since the reply replaces the lists and does not add
                    // to them.
                    WordRedPaperList.clear();
                    ActRedPaperList.clear();
                    for (const Json& entry : ListUnder(reply.json, "list"))
                      ListOf(entry["sender"].Int() < 0).push_back(RedPacket::FromJson(entry));
                    // One of the event's that opens soon comes first.
                    const auto soon = [](const RedPacket& packet) {
                      // Also true for a packet that is open already, as its start lies before now.
                      return !packet.received && packet.opens < TimeAction::GetCurSysTime() + std::chrono::minutes(1);
                    };
                    // The exchange stands first, so the first good reply uses up the chance even
                    // if no packet is near. Later refreshes leave the player on his tab.
                    if (std::exchange(first, false) && std::ranges::any_of(ActRedPaperList, soon))
                      Panel().mKinds->Choose(Event);
                    Draw();
                  }});
}

// The player's own one stands behind those that he can still grab.
void NYearQHBUI::RefreshWordInfo(const RedPacket& sent) {
  // With 5 packets to grab and 7 received ones, the new one goes to index 5 and the last of the 13
  // is dropped. With 12 still to grab there is no room, and it is not put in.
  constexpr ptrdiff_t Most = 12;
  auto& list = WordRedPaperList;
  // Moves the received ones to the back and keeps the order within both groups. The search below
  // relies on it: the first received one is then the border.
  std::ranges::stable_partition(list, std::logical_not(), &RedPacket::received);
  const auto place = std::ranges::find(list, true, &RedPacket::received);
  if (place - list.begin() < Most) {
    list.insert(place, sent);
    if (std::ssize(list) > Most) list.pop_back();
  }
  Panel().mKinds->Choose(World);
}

// The record's text holds both numbers: "3,7" means 3 sent and 7 got. Without a record both are 0,
// and a missing second number counts as 0.
std::pair<int, int> NYearQHBUI::Today() const {
  const auto& records = GameCache::GameUserInfo->CommonActivityDataList;
  const auto record = records.find(CommonActivityData::NyearQHB_ID);
  if (record == records.end()) return {0, 0};
  const auto fields = Split(record->second.otherparm, ",");
  return {ToInt(fields[0]), fields.size() > 1 ? ToInt(fields[1]) : 0};
}

void NYearQHBUI::Draw() {
  NYearQHBUIMono& shown = Panel();
  const std::vector<RedPacket>& list = ListOf(shown.mKinds->Chosen() == Event);
  shown.RedPaperNum->Set(Format("今日已抢{}/{}", Today().second, QHBAct.grabsPerDay));
  shown.mEmpty->Object().SetActive(list.empty());
  // The callback owns a copy of the list. Rows are filled again later, when a reply may have
  // emptied or reordered the member, and an index must still fit. A change of the member therefore
  // shows only after the next Draw.
  shown.mPackets->SetOnInitializeItem([this, list](const Ref<SceneObject>& node, int index) {
    Fill(*node->Get<RedPacketRow>(), list[static_cast<size_t>(index)]);
  });
  shown.mPackets->Init(static_cast<int>(list.size()));
}

// Runs for a row each time it is filled, and works out the state anew from the clock. That is how
// a closed packet turns into one that can be grabbed without a new reply.
void NYearQHBUI::Fill(RedPacketRow& row, const RedPacket& packet) {
  using State = RedPacket::State;
  const State state = packet.Is();
  row.mFrom->Set(packet.sender < 0 ? std::string("活动红包") : Plain(packet.from) + "的红包");
  const bool isEvents = packet.sender < 0;
  // When a packet of the event is used up, its luckiest player takes the place of the wish; when
  // the player has a share and others are left, the count does, such as "3/10".
  row.mWish->Set(isEvents && state == State::Gone && !packet.luckiest.empty() ? "手气最佳：" + Plain(packet.luckiest)
                 : isEvents && state == State::Got ? Format("{}/{}", packet.taken, packet.copies)
                                                   : Plain(packet.wish));
  row.mGrab->SetShow(state == State::Open || state == State::Closed);
  row.mLook->SetShow(state == State::Got || state == State::Gone);
  row.mState->Object().SetActive(state != State::Open);
  row.mState->Set(state == State::Closed ? WhenItOpens(packet)
                  : state == State::Got  ? Format("{}钻石", packet.got)
                                         : std::string("抢光了"));
  // Both handlers hold their own copy of the packet, so they do not depend on its place in the
  // list.
  row.mGrab->BindClick([this, packet] { GrabIt(packet); });
  row.mLook->BindClick([this, packet] { LookBtnOnClick(packet.id, packet.copies, packet.taken, packet.value); });
}

void NYearQHBUI::GrabIt(const RedPacket& packet) {
  // The state is worked out at the click, so the button works from the very second of the start.
  if (packet.Is() == RedPacket::State::Closed) return Msg::ShowMsgErr("还没开抢哦，注意看倒计时");
  // The daily limit and the condition's id concern packets of players only; for those of the event
  // the id sent is 0.
  const bool world = packet.sender >= 0;
  if (world && Today().second >= QHBAct.grabsPerDay) return Msg::ShowMsgErr("已经达到今日领取活动红包上限");
  RedPacket::Ask(RedPacket::Grab, Json::Of({{"cid", world ? QHBAct.condition : 0}, {"bagId", packet.id}}),
                 {*this, [this, world, id = packet.id](const Reply& reply) {
                    std::vector<RedPacket>& list = ListOf(!world);
                    // Looked up by id, because the list may have been replaced or reordered while
                    // the request was under way. If the packet is no longer in it, nothing is
                    // updated or opened.
                    const auto found = std::ranges::find(list, id, &RedPacket::id);
                    if (!reply || found == list.end()) return;
                    // Set even when the share is 0. RedPacket::Is then gives Gone, and the row
                    // offers the look instead of another try.
                    found->received = true;
                    found->got = reply["ggn"].Int();
                    found->taken = reply["gtn"].Int();
                    found->luckiest = reply["mn"].String();
                    Draw();
                    LookBtnOnClick(id, found->copies, found->taken, found->value);
                  }});
}

// Asks for the shares of one packet and shows them. How many were taken is counted from the reply,
// which may be newer than the packet in the list.
void NYearQHBUI::LookBtnOnClick(int id, int copies, int, int value) {
  RedPacket::Ask(RedPacket::Details, Json::Of({{"bagId", id}}),
                 {*this, [this, copies, value](const Reply& reply) {
                    if (!reply) return;
                    // The best share has to be known before the first line is built, hence two
                    // passes over the shares. `own` stays 0 if the player has none.
                    int total = 0, best = 0, own = 0;
                    const Json::Array& shares = ListUnder(reply.json, "rlist");
                    for (const Json& share : shares) {
                      total += share["goldNum"].Int();
                      best = std::max(best, share["goldNum"].Int());
                      if (share["id"].Int() == Role::OwnId()) own = share["goldNum"].Int();
                    }
                    std::vector<RedPacketShares::Line> lines;
                    for (const Json& share : shares) {
                      const int num = share["goldNum"].Int();
                      const RoleFriend person = PersonOf(share["info"].String(), share["equip"].String());
                      // The best is marked only once all copies are taken, since a later share
                      // could still be larger: with 4 of 5 taken nobody is marked. Equal best
                      // shares are all marked.
                      lines.push_back({Plain(person.baseinfo.name), Format("{}钻石", num),
                                       num == best && static_cast<int>(shares.size()) == copies,
                                       CharacterLook::Of(person.baseinfo, person)});
                    }
                    // A reply without the sender's data belongs to the event; the page then shows
                    // the player's own figure.
                    const bool isEvents = !reply.json.Has("sinfo") || !reply.json.Has("sequip");
                    const RoleFriend owner = PersonOf(reply["sinfo"].String(), reply["sequip"].String());
                    Panel().RedPaperInfoUI->Show(
                        isEvents ? std::string("活动红包") : Plain(owner.baseinfo.name) + "的红包",
                        Format("已领取{}/{}个，共{}/{}钻石", shares.size(), copies, total, value), lines,
                        Format("{}  {}钻石", Plain(GameCache::GameUserInfo->roleInfo->name), own),
                        isEvents ? CharacterLook::Own() : CharacterLook::Of(owner.baseinfo, owner));
                  }});
}

// Builds the player's history from his record alone, without a request. Entries look like
// "time,diamonds" with ";" between them; one without a second field gives no line.
void NYearQHBUI::HstoryBtnOnClick() {
  const auto& records = GameCache::GameUserInfo->CommonActivityDataList;
  const auto record = records.find(CommonActivityData::NyearQHB_ID);
  std::vector<RedPacketShares::Line> lines;
  if (record != records.end())
    for (const std::string_view entry : Split(record->second.hasDraw, ";"))
      if (const auto fields = Split(entry, ","); fields.size() > 1)
        lines.push_back({WhenGrabbed(fields[0]), Format("{}钻石", fields[1])});
  Panel().RedPaperInfoUI->Show("我的红包", Format("今日已抢{}/{}", Today().second, QHBAct.grabsPerDay), lines);
}
