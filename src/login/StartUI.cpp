/*
 * Shows the progress of the start, and lets internal test builds pick a server first. Both ways
 * lead to Begin, which starts the warning and the loading. From then on OnFrame copies
 * LiveForEver's progress and message to the screen each frame. The server list and the question
 * are static, so other windows can use them too.
 */
#include "login/StartUI.h"

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameData.h"
#include "engine/assets/bundle.h"
#include "engine/audio/audio.h"
#include "engine/ui/widgets.h"
#include "ui/TishiSelectUI.h"

namespace {
const RegisterComponent<StartUIMono> view;
constexpr int OrdinaryServer = 8;
constexpr double WarningTime = 2;                                     // seconds
constexpr float BarStart = -297.5f, BarLength = 540, BarHeight = 28;  // of the marker's way
}  // namespace

void StartUI::Show() { OpenBuiltIn("PreUI/StartUI", ComponentTypeOf<StartUI>()); }

Routine StartUI::Ask(std::string message, std::string button, bool* agreed) {
  // Shared with the button's callback, which may outlive this routine. What `agreed` points to
  // must live until the routine is done.
  auto answered = std::make_shared<bool>(false);
  TishiSelectUI::RsShowOK(message, [answered] { *answered = true; }, button);
  // Closing the window also ends the wait, but leaves the answer false.
  co_await Until([answered] { return *answered || !TishiSelectUI::Instance; });
  if (agreed) *agreed = *answered;
}

void StartUI::OnStarted() {
  LiveForEver::Instance->AudioSource->PlayOnce(BuiltIn::Load<Sound>("start"));
  // Here nothing loads until the player presses Sure; other builds begin at once.
  if (GameCache::runModel == RunModel::内部测试) return CreateServerList();
  (*Window())["ServerUI"]->Hide();
  Begin(OrdinaryServer);
}

Routine StartUI::ExitWarn() {
  const Ref<UIWrapper> warning = (*Window())["Warn"];
  warning->Show();
  co_await Seconds(WarningTime);
  warning->Hide();
}

void StartUI::Begin(int server) {
  // Warns() asks this routine, so it runs before the loading starts.
  warning = Run(ExitWarn());
  LiveForEver::Instance->LoadLoginData(server);
}

void StartUI::SetSelectServer() {
  const ServerData* const server = GameData::ServerDict.Find(LiveForEver::SelectServerID);
  const std::string name = server ? server->Name : "";
  (*Window())["ServerUI/Server/Text"]->SetText(name);
  (*Window())["ServerUI/Sure/Text"]->SetText("进入" + name);
}

void StartUI::FillServerList(Ref<UIWrapper> list, std::function<void()> chosen) {
  const Ref<SceneObject> row = list->Object().Find("Row");
  for (const ServerData& server : GameData::ServerDict) {
    const Ref<UIWrapper> entry = SceneObject::Copy(*row, list->Object())->GetOrAdd<UIWrapper>();
    entry->Show();
    (*entry)["Text"]->SetText(server.Name);
    // The id is captured by value, so each row keeps its own. The selection is stored before
    // `chosen` runs, because callbacks such as SetSelectServer read it from there.
    entry->BindClick([list, chosen, id = server.ID] {
      LiveForEver::SelectServerID = id;
      list->Hide();
      chosen();
    });
  }
  list->Hide();
}

void StartUI::CreateServerList() {
  SetSelectServer();
  const Ref<UIWrapper> panel = (*Window())["ServerUI"], list = (*panel)["ServerList"];
  FillServerList(list, [this] { SetSelectServer(); });
  (*panel)["Server"]->BindClick([list] { list->Show(); });
  (*panel)["Sure"]->BindClick([this, panel] {
    panel->Hide();
    Begin(LiveForEver::SelectServerID);
  });
}

void StartUI::OnFrame() {
  const float progress = std::clamp(LiveForEver::progress, 0.0f, 1.0f);
  View->mFilled->SetFill(progress);
  // The marker keeps step with the filled bar: at half progress x is -297.5 + 0.5 * 540 = -27.5,
  // at the end 242.5.
  View->mAnimatorRect->SetAnchoredPosition({BarStart + progress * BarLength, BarHeight});
  View->mTips->Set(LiveForEver::LoadMsg);
}
