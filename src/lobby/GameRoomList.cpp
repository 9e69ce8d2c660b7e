/*
 * Keeps a list of rooms on the screen and leads the player into one. From OnEnabled on,
 * RefreshList asks for the list again and again; Refresh filters the reply into roomList, and the
 * wrapped list fills its rows from there through onInitializeItem. Joining from a row, a quick
 * join and a new room all end in Joined, while a room found by its number goes to ShowFound.
 * Derived lists change what is listed, how rooms are made and which window follows, and leave the
 * rest as it is.
 */
#include "lobby/GameRoomList.h"

#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/UtilTool.h"
#include "data/FightRules.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "net/ServerAPI.h"
#include "ui/AudioManager.h"
#include "ui/CharacterModel.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"
#include "ui/RefreshUI.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<GameRoomListItemMono> row;
const RegisterComponent<GameRoomListMono> view;
const RegisterComponent<FightRoomItem> countdown;

constexpr const char* RoomListModel = "RoomListModel";
constexpr int RefreshEvery = 5;  // seconds

std::string Clock(float seconds) { return UtilTool::GetTimeFormat(Truncate(seconds), UtilTool::TimeType::分); }

}  // namespace

void FightRoomItem::OnStarted() {
  Every(*this, 0, 1, [this] { UpdateTime(); });
}

void FightRoomItem::UpdateTime() {
  // LastTime is what the next tick shows: at 9 it shows 9 and leaves 8. At zero the text is left
  // alone.
  if (LastTime <= 0) return;
  Get<GameRoomListItemMono>()->GameState_time->Set(Clock(LastTime));
  LastTime -= 1;
}

void GameRoomList::OnStarted() {
  // Has to be in place before Refresh calls Init, or there is nothing to fill the rows.
  View->wrapContent->SetOnInitializeItem(
      [this](const Ref<SceneObject>& go, int dataIndex) { onInitializeItem(go, dataIndex); });
  // Whether there are rooms is known only after the first reply; Refresh then decides.
  View->Empty->Hide();
  const Words words = Says();
  (*Window())["Title"]->SetText(words.title);
  (*Window())["Own"]->SetShow(words.ownMaps);
  View->Empty->SetText(words.empty);
}

void GameRoomList::OnEnabled() {
  UISingletonMono::OnEnabled();
  LiveForEver::Instance->ScreenChats->SetActive(false);
  Run(RefreshList());
  UIService::CreateCharacterModelImg(*this, CharacterLook::Own(), RoomListModel, [this](RTTUnit* unit) {
    if (unit) View->ModelImg->SetTexture(unit->Texture());
    View->ModelImg->Object().SetActive(unit != nullptr);
  });
}

void GameRoomList::OnDisabled() {
  RTTManager::DestroyUnit(RoomListModel);
  UISingletonMono::OnDisabled();
}

// One layout serves all the lists, and kind says which class runs it; it must derive from
// GameRoomList, because the cast below doesn't check. isInGuider is set before InitBindClick,
// which reads it.
void GameRoomList::OpenAs(const ComponentType& kind, bool isInGuider, std::function<void()> opencallback) {
  const auto setUp = [isInGuider, opencallback = std::move(opencallback)](UILogic& window) {
    auto& list = static_cast<GameRoomList&>(window);
    list.isInGuider = isInGuider;
    list.InitBindClick();
    AudioManager::ChangeMusic(AudioName::房间);
    if (opencallback) opencallback();
  };
  OpenWindow("fightgamelist", kind, setUp, {}, {});
}

void GameRoomList::InitBindClick() {
  // The tutorial gives the quick start a handler of its own through BinkGuiderClick; the other
  // buttons get none here.
  if (isInGuider) return;
  View->FastJoinBtn->BindClick([this] { OnClickFastJoin(); }, false);
  View->CreateBtn->BindClick([this] { OnClickCreate(); }, false);
  View->RefreshBtn->BindClick(
      [this] {
        AudioManager::PlayAudio(AudioName::刷新);
        AskList();
      },
      false);
  View->BackBtn->BindClick(
      [this] {
        AudioManager::PlayAudio(AudioName::返回);
        Close();
      },
      false);
  View->SearchBtn->BindClick([this] { OnClickSearce(); });
  View->input->ended.Add(*this, [this](const std::string& text) { OnInputEndEdit(text); });
}

// The list

Routine GameRoomList::RefreshList() {
  co_await NextFrame();  // it has started
  // The wait is the loop's step, not part of its body, so the first list is asked for without
  // delay.
  for (;; co_await Seconds(RefreshEvery)) {
    // Lives only for this one request: it ends with the loop's body, before the wait begins.
    const RefreshUI::Unasked unasked;
    AskList();
  }
}

void GameRoomList::AskList(const std::string& search) {
  Ask(search, {*this, [this](const Reply& reply) {
                 if (reply) Refresh(reply.json);  // else the old list is the best there is, until it is asked for again
               }});
}

void GameRoomList::Refresh(const Json& returnData) {
  // The times in the reply count from this moment; ShowState takes off what has passed since.
  refreshTime = Time::Now();
  const Json& list = returnData["list"];
  // The list may come as it is or as a text that holds JSON. A text that can't be parsed is used
  // as it came.
  const std::optional<Json> parsed = list.IsText() ? Json::Parse(list.String()) : std::nullopt;
  roomList = (parsed ? *parsed : list).Items();
  // Filtered before Init, so the number of rows and each dataIndex fit what is left in roomList.
  std::erase_if(roomList, [this](const Json& entry) { return !Lists(Read(entry)); });
  View->Empty->SetShow(roomList.empty());
  View->wrapContent->Init(static_cast<int>(roomList.size()));
  View->wrapContent->setUpdateRectItem(0);
}

// Turns one entry of the reply into a Room; Refresh uses it to filter and onInitializeItem to fill
// a row. A password text that isn't empty means locked, and a missing "watch" counts as 1, so a
// room can be watched unless the server says 0.
GameRoomList::Room GameRoomList::Read(const Json& entry) const {
  return {.number = entry["roomNum"].Int(),
          .people = entry["num"].Int(),
          .most = entry["maxnum"].Int(),
          .map = entry["map"].Int(),
          .time = entry["time"].Int(),
          .style = static_cast<FightStyle>(entry["rmd"].Int()),
          .state = static_cast<RoomStatus>(entry["rst"].Int()),
          .name = entry["rnm"].String(),
          .locked = !entry["isPw"].String().empty(),
          .watchable = entry["watch"].Int(1) != 0};
}

void GameRoomList::onInitializeItem(const Ref<SceneObject>& go, int dataIndex) {
  const Room room = Read(roomList[static_cast<size_t>(dataIndex)]);
  GameRoomListItemMono& item = *go->Get<GameRoomListItemMono>();
  const GameMap* const map = GameCache::Map.Find(room.map);
  item.RoomName->Set(Plain(room.name));
  item.ModelName->Set(FightRules::NameOf(room.style));
  // For a map that isn't in the table, a negative number reads as a random one, and any other
  // leaves the name empty.
  item.MapName->Set(map ? map->Name : room.map < 0 ? "全图随机" : "");
  item.Num->Set(PeopleText(room));
  item.ClickImg->SetShow(room.locked);
  ShowState(item, room);
  // The handler keeps its own copy of the room, so a tap still means the room this row showed,
  // even if roomList has been replaced in the meantime.
  go->GetOrAdd<UIWrapper>()->BindClick([this, room] { OnClickRoom(room); });
}

void GameRoomList::ShowState(GameRoomListItemMono& item, const Room& room) const {
  constexpr struct {
    Colour text, name, number;
  } Waits{Colour::Bytes(179, 249, 249), Colour::Bytes(245, 238, 228), Colour::Bytes(104, 148, 223)},
      Busy{Colour::Bytes(204, 215, 221), Colour::Bytes(204, 215, 221), Colour::Bytes(114, 127, 158)};
  // A countdown alone makes a room busy, even if its state is still 创建.
  const bool busy = room.time > 0 || room.state != RoomStatus::创建;
  const auto& colours = busy ? Busy : Waits;
  for (const Ref<Text>& text : {item.ModelName, item.MapName, item.Num}) text->SetColour(colours.text);
  item.RoomName->SetColour(colours.name);
  item.FightingBg->SetShow(busy);
  constexpr float Above = 11.7f, Below = -11.1f;  // when both are there
  const std::string state = StateText(room);
  // StateText gives nothing while a time runs, so with it just one of the two texts shows, in the
  // middle. The offsets are for a state that has words beside a running time.
  const bool counts = room.time > 0, both = counts && !state.empty();
  item.GameState_state->Set(state);
  item.GameState_state->Object().SetLocalPosition({0, both ? Above : 0, 0});
  item.GameState_time->Object().SetLocalPosition({0, both ? Below : 0, 0});
  item.GameState_time->Object().SetActive(counts);
  if (counts) {
    // A row may be filled long after the reply: 30 seconds left then, looked at 4 seconds later,
    // show as 26. The countdown goes on from 25, since 26 is already on the screen.
    const float left = std::max(0.0f, static_cast<float>(room.time - (Time::Now() - refreshTime)));
    item.GameState_time->Set(Clock(left));
    item.Object().GetOrAdd<FightRoomItem>()->LastTime = std::max(0.0f, left - 1);
  }
  // The sign follows the same tests as OnClickRoom, so it stands just where a tap offers to watch.
  item.mWatch->SetShow(room.state == RoomStatus::战斗 && room.watchable && Closed(room).empty());
  UIService::GetNumberSpriteName(room.number, item.ID, {}, {}, {}, false, colours.number);
}

std::string GameRoomList::StateText(const Room& room) const {
  return room.time > 0 ? "" : room.state == RoomStatus::创建 ? "等待开始" : "战斗中";
}

std::string GameRoomList::PeopleText(const Room& room) const {
  // The number of people is coloured as long as a place is free: at 3 of 8 the "3/" is, at 8 of 8
  // nothing.
  return Format(room.people < room.most ? "<color=#ABEF79FF>{}/</color>{}" : "{}/{}", room.people, room.most);
}

// Why the room can't be entered, or empty when it can. The watch sign and OnClickRoom both go by
// it.
std::string GameRoomList::Closed(const Room& room) const {
  return room.state == RoomStatus::战斗 && !room.watchable ? "此房间已经开始战斗，请耐心等待！" : "";
}

// The ways into a room

void GameRoomList::Ask(const std::string& search, OnReply reply) {
  ServerAPI::SearchGameRoom(search, std::move(reply));
}
void GameRoomList::Create(OnReply reply) { ServerAPI::CreateGameRoom(std::move(reply)); }
void GameRoomList::FastJoin(OnReply reply) { ServerAPI::FastjoinGameRoom(std::move(reply)); }
// No password and an empty one are not the same: only the first takes the plain way in, while an
// empty text is still sent as a password.
void GameRoomList::Join(int number, const std::optional<std::string>& password, OnReply reply) {
  if (!password) return ServerAPI::JoinGameRoom(number, std::move(reply));
  ServerAPI::JoinPasswordGameRoom(mRoomType, number, *password, 0, std::move(reply));
}

// After a failure the list is asked for at once, as the room may have filled up or gone since the
// last one.
void GameRoomList::Joined(bool done) {
  if (done)
    RoomInfoUIShow();
  else
    AskList();
}

void GameRoomList::OnClickRoom(const Room& room) {
  // The order counts. Fights that can't be watched are refused first; one that can is offered for
  // watching before any password is asked, so a locked room in a fight leads to that question and
  // not to the password.
  if (const std::string why = Closed(room); !why.empty()) return Msg::ShowMsgErr(why);
  if (room.state == RoomStatus::战斗 && room.watchable)
    return TishiSelectUI::Show("此房间已经开始战斗，要观战吗？",
                               [number = room.number] { ServerAPI::ReadyWatchGame(number, [](const Reply&) {}); });
  if (room.locked) return AskPassword(room.number);
  Join(room.number, {}, {*this, [this](const Reply& reply) { Joined(static_cast<bool>(reply)); }});
}

void GameRoomList::AskPassword(int number) {
  View->PasswordTishi->Show();
  View->PasswordTishi_tex->Set(Format("加入{}号房间需要输入密码", number));
  // Clears what was typed for the room before.
  View->PasswordTishi_inputPW->Set("");
  for (const Ref<UIWrapper>& close : {View->PasswordTishi_Close, View->PasswordTishi_Back})
    close->BindClick([this] { View->PasswordTishi->Hide(); });
  // Bound at each opening, because the handler carries the number of the room that was tapped.
  View->PasswordTishi_Sure->BindClick([this, number] {
    Join(number, std::string(Trim(View->PasswordTishi_inputPW->text)),
         {*this, [this](const Reply& reply) { Joined(static_cast<bool>(reply)); }});
    // Closes without waiting for the reply; after a wrong password the player taps the room again.
    View->PasswordTishi->Hide();
  });
}

void GameRoomList::OnClickFastJoin() {
  AudioManager::PlayAudio(AudioName::快速加入);
  if (isFastJoin) return;
  isFastJoin = true;
  FastJoin({*this, [this](const Reply& reply) {
              // Cleared on failure too, or the button would stay dead after one failed try.
              isFastJoin = false;
              Joined(static_cast<bool>(reply));
            }});
}

void GameRoomList::OnClickCreate() {
  Create({*this, [this](const Reply& reply) {
            Debuger::Log("----mRoomdata:{}", reply.json.Text());
            Joined(static_cast<bool>(reply));
          }});
}

void GameRoomList::OnClickSearce() {
  const std::string& text = View->input->text;
  if (text.empty()) return Msg::ShowMsgErr(Says().noNumber);
  // JoinGameRoom is given 0 for any room, as GuiderFastJoin does, so a 0 typed here must not get
  // as far as Join.
  if (ToInt(text) <= 0) return Msg::ShowMsgErr("房间号不存在!");
  Join(ToInt(text), {}, {*this, [this](const Reply& reply) {
                           // Unlike Joined, a failure here leaves the list as it stands.
                           if (reply) ShowFound();
                         }});
}

// Ending the input only narrows the list to the text typed; it is the search button that joins. An
// empty field asks for nothing, and the next regular refresh brings the whole list back.
void GameRoomList::OnInputEndEdit(const std::string& text) {
  if (text.empty()) return;
  if (ToInt(text) == 0) return Msg::ShowMsgErr("房间号不存在!");
  AskList(text);
}
