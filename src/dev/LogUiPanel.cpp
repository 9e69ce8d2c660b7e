/*
 * Keeps a single text panel that GetInstance creates when there is none, and that moves itself to
 * the last place among its siblings every frame. OutPutLog writes to its label; DoTest runs
 * through the members meant for trying out patches.
 */
#include "dev/LogUiPanel.h"

#include "data/GameCache.h"
#include "engine/ui/interface.h"
#include "engine/ui/widgets.h"

static const RegisterComponent<LogUiPanel> registered;
static Ref<LogUiPanel> instance;

LogUiPanel& LogUiPanel::GetInstance() {
  if (instance) return *instance;
  const Ref<SceneObject> node = SceneObject::Make("LogUiPanel", GameCache::UIParent->Parent());
  node->Add<Rect>()->SetSizeDelta(Interface::Size() * 0.9f);
  instance = node->Add<LogUiPanel>();
  instance->label = node->Add<Text>();
  instance->label->takesTouches = false;
  instance->label->size = 18;
  instance->label->SetColour({0, 0, 1, 1});
  return *instance;
}

void LogUiPanel::OutPutLog(std::string_view str, bool isAdditive) {
  // Added text follows the old directly, so a caller who wants a new line must send the break too.
  label->Set(isAdditive ? label->text + std::string(str) : std::string(str));
}

void LogUiPanel::DeleteGo() { Object().Destroy(); }

// Drawn last.
void LogUiPanel::OnFrame() { Object().SetIndex(static_cast<int>(Object().Parent()->ChildCount()) - 1); }

std::string LogUiPanel::HotFixFunc() { return {}; }
void LogUiPanel::HotFixUtil() {}

void LogUiPanel::DoTest() {
  // Calling an empty std::function throws, hence the test.
  if (TestFunc) TestFunc(1, 1, {0, 1, 0});
  TestEvent(1, 1, {0, 1, 0});
  HotFixFunc();
  HotFixUtil();
  Run(WaitTest());
}

Routine LogUiPanel::WaitTest() { co_await Seconds(3); }
