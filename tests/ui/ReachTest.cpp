// What lies over a button takes its presses, though everything looks right.
#include "data/GameCache.h"
#include "data/Role.h"
#include "engine/ui/interface.h"
#include "engine/ui/pointer.h"
#include "engine/ui/widgets.h"
#include "lobby/ZhuChengUI.h"
#include "tests/net/GuestTest.h"
#include "ui/RefreshUI.h"
#include "ui/Screens.h"

namespace {

// Somewhere on it, where it isn't scrolled out of sight. Nothing: it is.
std::optional<bool> CanBePressed(const Button& button) {
  // Gives true when a press reaches the button, false when it is in sight but covered at each
  // point tried, and nothing when it has no graphic among the items or is clipped away.
  const auto& items = Interface::Items();
  const auto own = std::ranges::find_if(
      items, [&](const InterfaceItem& item) { return item.graphic && &item.graphic->Object() == &button.Object(); });
  if (own == items.end()) return {};
  const Rectangle area = button.Object().GetRect()->Local();
  // Becomes true at the first point that lies inside the clip but is taken by something else.
  bool isInSight = false;
  for (const float x : {0.5f, 0.15f, 0.85f, 0.02f})
    for (const float y : {0.5f, 0.2f, 0.8f}) {
      // The point is a fraction of the button's own rectangle, taken to the interface's units
      // through its transform, so that moved or scaled buttons are tried in the right place.
      // Twelve points are tried, the middle first, and one hit is enough: a button that is partly
      // covered passes.
      const Vec2 unit(button.Object().ToWorld(Vec3(area.min + area.Size() * Vec2(x, y), 0)));
      // A negative clip means that nothing cuts the item off; otherwise it is an index into the
      // clips. Points outside are left out without counting as in sight, or every row scrolled
      // away would be reported as covered.
      if (own->clip >= 0 && !Interface::Clips()[static_cast<size_t>(own->clip)].Holds(unit)) continue;
      const Ref<SceneObject> touched = Pointers::NodeAt(Interface::ToPixels(unit));
      // The node that is hit may be a label or a picture inside the button.
      if (touched && touched->IsBelow(button.Object())) return true;
      isInSight = true;
    }
  return isInSight ? std::optional(false) : std::nullopt;
}

// Walks up to UIParent, which is left out, and gives a path such as "Window/Panel/Close" for the
// failure message.
std::string PathOf(const SceneObject& node) {
  std::string path = node.Name();
  for (Ref<SceneObject> up = node.Parent(); up && up != GameCache::UIParent; up = up->Parent())
    path = up->Name() + "/" + path;
  return path;
}

TEST_F(GuestTest, EveryButtonCanBePressed) {
  host.Rule("1:0", "level:60");
  ASSERT_TRUE(Play());
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(ZhuChengUI::Instance); }));
  constexpr struct {
    const char* name;
    // Windows that are listed without an argument are opened with 0.
    int argument = 0;
  } Windows[] = {{"PersonUI"},
                 {"ChangeNameUI"},
                 {"TitleListUI"},
                 {"InnateUI"},
                 {"SetUI"},
                 {"BagUI3"},
                 {"RecastUI", 10002},
                 {"RuneInfoUI"},
                 {"TrinketUI"},
                 {"ShopUI2", 2},
                 {"TishiBuyUI", 20002},
                 {"GiveUI", 2},
                 {"TishiGiveUI", 107},
                 {"RechargeUI"},
                 {"VipUI"},
                 {"ChargeFirstUI"},
                 {"XufeiUI", 20002},
                 {"LuckyDrawUI", 70002},
                 {"BingoUI"},
                 {"FriendInfoUI", 1},
                 {"FriendInfoUI", 2},
                 {"RankFriendListUI"},
                 {"MailListUI"},
                 {"RankingList", 1},
                 {"VoiceRouletteUI"},
                 {"GuildListUI"},
                 {"FightModeSelUI"},
                 {"FightTrainUI"},
                 {"SelectFightModelUI"},
                 {"CustomInviteFriendUI", 11},
                 {"DTSModelSelectUI"},
                 {"LdTopUI"},
                 {"FuzionUI"},
                 {"UGCMapInfoUI"},
                 {"UgcMapListUI"},
                 {"CampMatchJoinUI"},
                 {"CampShopUI"},
                 {"ActDailyTaskUI"},
                 {"AchieveUI2"},
                 {"ActSignWeekUI"},
                 {"ActLoginWeekUI"},
                 {"ActivityCurrencyUI", -1},
                 {"NewYearActsUI"},
                 {"ActivityUI"},
                 {"ActivityDaily61UI"},
                 {"ActivityJNHUI"},
                 {"BattleOrderUI", 1},
                 {"UpGradeActivityUI", 1},
                 {"LevelTipsUI", -1}};
  for (const auto& [name, argument] : Windows) {
    SCOPED_TRACE(name);
    // New windows are added behind the present children, so this count is also the index of the
    // window about to open.
    const size_t before = GameCache::UIParent->ChildCount();
    Screens::Open(name, argument);
    RunSeconds(2);
    // Must reach three in a row. It goes back to 0 whenever the waiting sign shows, since a window
    // may ask again right after an answer.
    int calm = 0;  // frames in which nobody waits for an answer
    ASSERT_TRUE(RunUntil([&] {
      const bool waits = RefreshUI::Instance && RefreshUI::Instance->Object().Active();
      calm = waits ? 0 : calm + 1;
      return calm > 2;
    }));
    ASSERT_GT(GameCache::UIParent->ChildCount(), before);
    // Compared with false on purpose: an empty answer, for a button out of sight, is no failure.
    // The failure names the button and what is hit in its middle.
    for (const Ref<Button>& button : GameCache::UIParent->Child(before)->AllBelow<Button>(false))
      if (button->interactable && CanBePressed(*button) == false)
        ADD_FAILURE() << PathOf(button->Object()) << " below "
                      << PathOf(*Pointers::NodeAt(Pointers::PixelOf(button->Object())));
    while (GameCache::UIParent->ChildCount() > before) GameCache::UIParent->Child(before)->DestroyNow();
  }
  TakeLog();
}

}  // namespace
