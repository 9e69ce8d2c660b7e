/*
 * Leads the player through a function one hint at a time. Show replaces a guide that is still
 * there and starts Lead, which goes through the rows of Steps for its function, looks up each
 * one's object and has Point put a Guider hint on it. Point leaves its outcome in `goesOn`, by
 * which Lead goes on or stops. However the component ends, OnDestroyed reports to the caller.
 */
#include "tutorial/GuiderClick.h"

#include "data/GameCache.h"
#include "data/RoomInfo.h"
#include "economy/draw/LuckyDrawUI.h"
#include "engine/base/clock.h"
#include "lobby/FightGameList.h"
#include "net/LoginServiceManager.h"
#include "tutorial/Guider.h"
#include "ui/FunctionButton.h"
#include "ui/Loading.h"

namespace {

using F = FunctionType;
const RegisterComponent<GuiderClick> registered;

// One hint. The rows with the same function make up its lesson.
struct Step {
  F function;
  const char *view, *part;  // what its window binds to that member; null: the function's button in the lobby
  const char* text;
  bool (*isDue)() = nullptr;    // it can't be used before
  void (*prepare)() = nullptr;  // so that it does what the lesson wants
};

// Robots take a while to come. Who entered somebody else's room gets ready at once.
bool CanStart() {
  const RoomInfo& room = *GameCache::RoomInfo;
  // The owner may start when IsCanStart gives an empty result.
  return !room.IsRoomOwner() || room.IsCanStart().empty();
}

// It has to fall down first.
bool IsChestReady() { return !LuckyDrawUI::Instance || LuckyDrawUI::Instance->AnimationOk; }

bool IsListThere() { return FightGameList::FInstance && FightGameList::FInstance->isInited; }
void BindFastJoin() {
  // The wait in Lead also ends when the node goes, so the list may be missing by now.
  if (IsListThere()) FightGameList::FInstance->BinkGuiderClick({});
}

// Lead reads this from top to bottom, so a function's lobby button must stand before the parts of
// its window: 商城 first points at its button, then at `mGoods` of ShopUI2Mono. A view or member
// name that doesn't match is never found, and the lesson ends there.
constexpr Step Steps[] = {
    {F::商城, nullptr, nullptr, "商城开张了，进来看看！"},
    {F::商城, "ShopUI2Mono", "mGoods", "点一件商品，先试穿再决定。"},
    {F::邮箱, nullptr, nullptr, "有人给你写信了！"},
    {F::邮箱, "MailListUIMono", "ReceiveBtn", "信里的礼物点这里领取。"},
    {F::军备, nullptr, nullptr, "去领一把新武器吧！"},
    {F::军备, "LuckyDrawUIMono", "one", "用锤子砸开它，看看里面有什么！", IsChestReady},
    {F::每日任务, nullptr, nullptr, "每天都有新任务，完成了有奖励。"},
    {F::每日任务, "ActDailyTaskUIMono", "mTasks", "做完的任务在这里领奖。"},
    {F::好友, nullptr, nullptr, "找几个伙伴一起玩吧！"},
    {F::好友, "FriendInfoUIMono", "mTabs", "在这里查找和添加好友。"},
    {F::语音轮盘, nullptr, nullptr, "战斗中也能喊话了！"},
    {F::语音轮盘, "VoiceRouletteUIMono", "InfoScrollViewViewportContent", "选几句最想说的话放进轮盘。"},
    {F::符文, nullptr, nullptr, "芯片能让你更强。"},
    {F::符文, "RuneInfoUIMono", "AllPro_BagBtn", "在这里挑选芯片，装进空着的槽位。"},
    {F::Bingo, nullptr, nullptr, "来玩 Bingo，连成一线有奖励！"},
    {F::Bingo, "BingoUIMono", "LeftBingo1", "抽一个号码，看看中不中！"},
    {F::战队, nullptr, nullptr, "加入一个战队，和大家一起战斗！"},
    {F::战队, "GuidListUIMono", "Creat", "找不到喜欢的？自己建一个。"},
    {F::成就, nullptr, nullptr, "你的每一步都算数，来看看成就。"},
    {F::战阶, nullptr, nullptr, "敢不敢来一场战阶赛？"},
    {F::战阶, "RankModelSelectUIMono", "SoloBtn", "一个人也能打，赢了就升阶！"},
    // Into the first match, and later into a room of his own, which is no function
    {F::竞技场, "ZhuChengUIMono", "mJJCBtn", "真正的对手在等你，去战斗！"},
    {F::竞技场, "MatchRoomUIMono", "GameStartBtn", "点这里找对手，缺的人会自动补上。"},
    {F::None, "ZhuChengUIMono", "mRoomBtn", "想和朋友一起玩？在这里开房间。"},
    {F::None, "GameRoomListMono", "FastJoinBtn", "点这里进一个房间。没有空房间，就给你开一个！", IsListThere,
     BindFastJoin},
    {F::None, "RoomInfoUIMono", "GameStartBtn", "准备好了就开始！", CanStart},
};

Ref<SceneObject> ButtonOf(F function) {
  // An empty result makes Lead ask again in the next frame until its time is up.
  if (!GameCache::UIParent) return {};
  for (const Ref<FunctionButton>& button : GameCache::UIParent->AllBelow<FunctionButton>(false))
    if (button->function == function) return button->Object();
  return {};
}

// What a window's view is bound to, once the window is there.
Ref<SceneObject> PartOf(std::string_view view, std::string_view part) {
  for (const SceneObject* window : GameCache::UIParent->Children())
    for (Component* component : window->Components()) {
      if (component->Type().name != view || !component->Type().fields) continue;
      // The view's type is known only by name here, so the member is reached through its field
      // table: the component's address plus the field's offset is where the reference lies. A
      // member that is missing or no reference gives an empty result.
      const Field* const field = component->Type().fields().Find(part);
      const Type* const type = field ? &field->type() : nullptr;
      if (!type || type->kind != Kind::Reference) return {};
      Tracked* const target = type->target(reinterpret_cast<const char*>(component) + field->offset);
      const Component* const bound = dynamic_cast<Component*>(target);
      // A bound component stands for its object; a bound object is taken itself.
      return bound ? Ref(bound->Object()) : Ref(dynamic_cast<SceneObject*>(target));
    }
  return {};
}

}  // namespace

void GuiderClick::Show(FunctionType type, std::function<void(bool)> done) {
  // Gone at once, so that the old guide has reported its end before the new one takes its place.
  if (Instance) Instance->Object().DestroyNow();
  const Ref<GuiderClick> guide = SceneObject::Make("GuiderClick", GameCache::UIParent->Parent())->Add<GuiderClick>();
  Instance = guide;
  guide->FuncType = type;
  guide->done = std::move(done);
  // Comes last, since Lead picks its rows by FuncType.
  guide->Run(guide->Lead());
}

// A window takes a moment to come. One that doesn't ends the way.
Routine GuiderClick::Lead() {
  constexpr double Longest = 5, Settles = 0.5;
  for (const Step& step : Steps) {
    if (step.function != FuncType) continue;
    // Each step has 5 seconds to find its node, and loading pushes the limit on: after 8 seconds
    // of loading there are still 5 left.
    double latest = Time::Now() + Longest;
    Ref<SceneObject> node;
    while (!(node = step.view ? PartOf(step.view, step.part) : ButtonOf(FuncType)) && Time::Now() < latest) {
      if (Loading::Instance) latest = Time::Now() + Longest;  // it leads to another scene
      co_await NextFrame();
    }
    co_await Seconds(Settles);
    // This wait has no time limit, but it ends when the node goes; Point then sees that and stops
    // the lesson.
    if (step.isDue) co_await Until([node, &step] { return !node || !node->Active() || step.isDue(); });
    if (step.prepare) step.prepare();
    co_await Point(node, step.text);
    if (!goesOn) break;
    // Stays true once the first hint was pressed, even if a later one is given up.
    followed = true;
  }
  Object().Destroy();
}

Routine GuiderClick::Point(Ref<SceneObject> node, std::string text) {
  if (!node || !node->Active()) {
    goesOn = false;
    co_return;
  }
  // Shared, because the hint's callback may come when this component and its routine are gone.
  auto end = std::make_shared<std::optional<Guider::End>>();
  // Tells OnDestroyed that the hint on the screen belongs to this guide.
  points = true;
  Guider::Show(node, text, [end](Guider::End how) { *end = how; });
  co_await Until([end] { return end->has_value(); });
  points = false;
  LoginServiceManager::SubmitStatusToServer(SubmitStatus::第一场战斗地图加载成功);
  goesOn = *end == Guider::End::Pressed;
}

void GuiderClick::OnDestroyed() {
  // A newer guide may already stand here, and it must stay.
  if (Instance == this) Instance = nullptr;
  if (points && Guider::Instance) Guider::Instance->Object().Destroy();  // another one leads on
  if (done) done(followed);
}
