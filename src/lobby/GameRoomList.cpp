#include "lobby/GameRoomList.h"

#include "core/AudioManager.h"
#include "core/GameCache.h"
#include "core/UtilTool.h"
#include "data/FightRules.h"
#include "data/MapRows.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "lobby/RoomInfoUI.h"
#include "net/ServerAPI.h"
#include "startup/LiveForEver.h"
#include "ui/CharacterModel.h"
#include "ui/Msg.h"
#include "ui/RTTManager.h"
#include "ui/TishiSelectUI.h"
#include "ui/UIService.h"
#include "ui/UIWarpContent.h"

namespace {

const RegisterComponent<GameRoomListItemMono> row;
const RegisterComponent<GameRoomListMono> view;

constexpr const char* RoomListModel = "RoomListModel";
constexpr int RefreshEvery = 5;  // seconds

}  // namespace

void GameRoomList::OnStarted() {
  View->wrapContent->SetOnInitializeItem(
      [this](const Ref<SceneObject>& go, int dataIndex) { onInitializeItem(go, dataIndex); });
  View->Empty->Hide();
  AskList();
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

void GameRoomList::InitBindClick() {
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
  for (int second = 1;; ++second) {
    co_await Seconds(1);
    if (second % RefreshEvery == 0)
      AskList();
    else
      View->wrapContent->Refresh();  // the time that fights still take
  }
}

void GameRoomList::AskList(const std::string& search) {
  ServerAPI::SearchGameRoom(search, {*this, [this](const Reply& reply) { Refresh(reply.json); }});
}

void GameRoomList::Refresh(const Json& returnData) {
  refreshTime = Time::Now();
  const Json& list = returnData["list"];
  const std::optional<Json> parsed = list.IsText() ? Json::Parse(list.String()) : std::nullopt;
  roomList = (parsed ? *parsed : list).Items();
  View->Empty->SetShow(roomList.empty());
  View->wrapContent->Init(static_cast<int>(roomList.size()));
}

void GameRoomList::onInitializeItem(const Ref<SceneObject>& go, int dataIndex) {
  const Json& room = roomList[static_cast<size_t>(dataIndex)];
  GameRoomListItemMono& item = *go->Get<GameRoomListItemMono>();
  const GameMap* const map = GameCache::Map.Find(room["map"].Int());
  const int count = room["num"].Int(), most = room["maxnum"].Int();
  item.RoomName->Set(Plain(room["rnm"].String()));
  item.ModelName->Set(FightRules::NameOf(static_cast<FightStyle>(room["rmd"].Int())));
  item.MapName->Set(map ? map->Name : "");
  item.Num->Set(count < most ? Format("<color=#3a9a2e>{}/</color>{}", count, most) : Format("{}/{}", count, most));
  item.ClickImg->SetShow(!room["isPw"].String().empty());
  ShowState(item, room);
  go->GetOrAdd<UIWrapper>()->BindClick([this, room] { OnClickRoom(room); });
}

void GameRoomList::ShowState(GameRoomListItemMono& item, const Json& room) {
  constexpr Colour Open = Colour::Bytes(104, 148, 223), Closed = Colour::Bytes(114, 127, 158);
  const int time = room["time"].Int();
  const bool fights = time > 0 || room["rst"].Int() != 0;
  item.FightingBg->SetShow(fights);
  const auto left = static_cast<int>(std::max(0.0, time - (Time::Now() - refreshTime)));
  item.GameState_state->Set(time > 0 ? UtilTool::GetTimeFormat(left, UtilTool::TimeType::分)
                            : fights ? "战斗中"
                                     : "等待开始");
  UIService::GetNumberSpriteName(room["roomNum"].Int(), item.ID,
                                 {.gradient = {0, 0, 0, 0}, .image = fights ? Closed : Open});
}

// The ways into a room

void GameRoomList::Joined(bool done) {
  if (done)
    RoomInfoUIShow();
  else
    AskList();
}

void GameRoomList::OnClickRoom(const Json& room) {
  const int number = room["roomNum"].Int();
  if (room["rst"].Int() == static_cast<int>(RoomStatus::战斗))
    return TishiSelectUI::Show("此房间已经开始战斗，要观战吗？",
                               [number] { ServerAPI::ReadyWatchGame(number, [](const Reply&) {}); });
  if (!room["isPw"].String().empty()) return AskPassword(number);
  ServerAPI::JoinGameRoom(number, {*this, [this](const Reply& reply) { Joined(static_cast<bool>(reply)); }});
}

void GameRoomList::AskPassword(int number) {
  View->PasswordTishi->Show();
  View->PasswordTishi_tex->Set(Format("加入{}号房间需要输入密码", number));
  View->PasswordTishi_inputPW->Set("");
  for (const Ref<UIWrapper>& close : {View->PasswordTishi_Close, View->PasswordTishi_Back})
    close->BindClick([this] { View->PasswordTishi->Hide(); });
  View->PasswordTishi_Sure->BindClick([this, number] {
    ServerAPI::JoinPasswordGameRoom(mRoomType, number, std::string(Trim(View->PasswordTishi_inputPW->text)), 0,
                                    {*this, [this](const Reply& reply) { Joined(static_cast<bool>(reply)); }});
    View->PasswordTishi->Hide();
  });
}

void GameRoomList::OnClickFastJoin() {
  AudioManager::PlayAudio(AudioName::快速加入);
  if (isFastJoin) return;
  isFastJoin = true;
  ServerAPI::FastjoinGameRoom({*this, [this](const Reply& reply) {
                                 isFastJoin = false;
                                 Joined(static_cast<bool>(reply));
                               }});
}

void GameRoomList::OnClickCreate() {
  ServerAPI::CreateGameRoom({*this, [this](const Reply& reply) { Joined(static_cast<bool>(reply)); }});
}

void GameRoomList::OnClickSearce() {
  const std::string& text = View->input->text;
  if (text.empty()) return Msg::ShowMsgErr("请输入房间号!");
  ServerAPI::JoinGameRoom(ToInt(text), {*this, [](const Reply& reply) {
                                          if (reply) RoomInfoUI::Show();
                                        }});
}

void GameRoomList::OnInputEndEdit(const std::string& text) {
  if (text.empty()) return;
  if (ToInt(text) == 0) return Msg::ShowMsgErr("房间号不存在!");
  AskList(text);
}
