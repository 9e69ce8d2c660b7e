// What characters wear: every item of the game on both figures, looks of seats and roles, and the figure that tries
// things on.
#include <set>

#include "core/LiveForEver.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "data/Role.h"
#include "engine/anim/animator.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/render/renderers.h"
#include "engine/ui/widgets.h"
#include "figures/ClothesController.h"
#include "figures/EquipsController.h"
#include "figures/TryOn.h"
#include "lobby/walk/PlayerController.h"
#include "tests/Fixture.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/ItemDetails.h"
#include "ui/RTTManager.h"

namespace {

using Kind = TbItemSubType1;

// SetUp prepares what the figures draw on before a test asks for one: the tables, the bundle of
// animation controllers and a role of sex 1. The role is made anew for each test, so equipment
// that one test gives it doesn't reach the next.
class Outfits : public ClientTest {
 protected:
  // Set in the constructor, because that runs before SetUp and so before ClientTest prepares
  // anything.
  Outfits() { drawing = true; }
  void SetUp() override {
    ClientTest::SetUp();
    LiveForEver::Make();
    LoadTables();
    GameCache::ControllerAssetBundle = Bundle::Open(Files::Shipped() + "/Controllers/OverrideController.rs");
    GameCache::GameUserInfo = Own<Role>::Make();
    GameCache::GameUserInfo->roleInfo = Own<RoleInfo>::Make();
    GameCache::GameUserInfo->roleInfo->sex = 1;
  }
  // Items of other kinds are passed over by EveryPieceOnBothFigures, so a new kind of clothing
  // stays untested until it is added here.
  static bool CanBeWorn(const Item& item) {
    constexpr Kind kinds[] = {Kind::武器, Kind::头饰, Kind::上衣, Kind::鞋子, Kind::背饰,
                              Kind::套装, Kind::护甲, Kind::头盔, Kind::背包};
    return std::ranges::any_of(kinds, [&](Kind kind) { return item.Is(kind); });
  }
  // Counts the nodes named "Worn" in the whole tree. The number says little by itself: it is
  // compared with that of a figure in plain looks.
  static size_t Parts(const SceneObject& figure) {
    size_t worn = 0;
    figure.Walk([&](SceneObject& node) {
      worn += node.Name() == "Worn";
      return true;
    });
    return worn;
  }
  // The callback fills a local variable, so this relies on Make calling it before it returns. A
  // later call would leave the result empty and write to a variable that is gone.
  Ref<SceneObject> Figure(const CharacterLook& look) {
    Ref<SceneObject> figure;
    CharacterModel::Make(scope, look, [&](Ref<SceneObject> made) { figure = made; });
    return figure;
  }
};

TEST_F(Outfits, EveryPieceOnBothFigures) {
  // PlainTank is the one piece that needn't add a "Worn" node to the figure.
  constexpr int PlainTank = 50001, Columns = 16;
  constexpr float Apart = 1.35f, Rows = 2.3f;
  const Ref<Camera> camera = SceneObject::Make("Eye")->Add<Camera>();
  // Centred on a full row: 1.35 * 15 / 2 = 10.125. The half turn makes the camera look back from z
  // = 29 at the figures, which stand at z = 0.
  camera->Object().SetPosition({Apart * (Columns - 1) / 2, -5.5f, 29});
  camera->Object().SetLocalEuler({0, 180, 0});
  camera->fieldOfView = 33;
  for (const int sex : {1, 2}) {
    CharacterLook plain{.sex = sex};
    plain.body = sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
    // The baseline is taken for each sex, as the two plain figures needn't have the same number of
    // parts.
    const size_t bare = Parts(*Figure(plain));
    std::vector<Ref<SceneObject>> shown;
    for (const Item& item : GameCache::Items) {
      // Pieces for both sexes pass in both rounds and so are tried on each figure.
      if (!CanBeWorn(item) || (item.Sex != sex && item.Sex != static_cast<int>(GameSex::通用))) continue;
      const Ref<SceneObject> figure = Figure(plain.With(item.ID));
      ASSERT_TRUE(figure);
      // A weapon is looked up in the EquipsController; the other pieces have to raise the count of
      // parts.
      if (item.Is(Kind::武器))
        EXPECT_TRUE(figure->Get<EquipsController>()->Weapon) << item.ID << item.Name;
      else if (item.ID != PlainTank)
        EXPECT_GT(Parts(*figure), bare) << item.ID << item.Name;
      // The place is counted from 0 before the figure is added. The 17th has place 16, which gives
      // column 0 and row 1, so it stands at x = 0, y = -2.3.
      const auto place = static_cast<int>(shown.size());
      figure->SetPosition(
          {Apart * static_cast<float>(place % Columns), -Rows * static_cast<float>(place / Columns), 0});
      // What is worn on the back is turned to the camera, while the other figures face it at a
      // slight angle.
      figure->SetLocalEuler({0, item.Is(Kind::背饰) || item.Is(Kind::背包) ? 200.0f : -15.0f, 0});
      shown.push_back(figure);
    }
    RunSeconds(1);
    Shoot(sex == 1 ? "every_piece_boy" : "every_piece_girl");
    // The figures of the second round take the same places, so these have to be gone before it
    // begins.
    for (const Ref<SceneObject>& figure : shown) figure->DestroyNow();
  }
}

// Clips address the nodes they move by name, so a renamed or missing node would leave a track
// without a target. Each track of each clip is therefore looked up below the hat.
TEST_F(Outfits, HeadwearHasWhatItsMovesMove) {
  std::set<HairAnimatorController> sets;
  for (const Item& item : GameCache::Items) {
    if (!item.Is(Kind::头饰)) continue;
    const Ref<SceneObject> figure = Figure(CharacterLook{.sex = 1}.With(item.ID));
    const HairController& hat = *figure->Get<ClothesController>()->mHairController;
    // Headwear without moves of its own is left out of the check of the face too.
    if (hat.hairAnimatorController == HairAnimatorController::无) continue;
    sets.insert(hat.hairAnimatorController);
    ASSERT_TRUE(hat.animator && hat.animator->controller) << item.Name;
    for (const auto& [name, clip] : hat.animator->controller->clips)
      for (const AnimClip::Track& track : clip->tracks) {
        bool found = false;
        // The comma makes the callback return true whether or not the name fits, and |= keeps a
        // hit when later nodes don't match.
        hat.Object().Walk([&](const SceneObject& node) { return found |= node.Name() == track.node, true; });
        EXPECT_TRUE(found) << item.Name << " has no " << track.node << " for " << name;
      }
    bool face = false;
    figure->Walk([&](const SceneObject& node) { return face |= node.Name() == "Face" && node.Active(), true; });
    // Exactly one of the two may hold: a hat that hides the head leaves no active "Face", and with
    // the others there has to be one.
    EXPECT_NE(face, hat.IsNeedHideHead) << item.Name;
  }
  // This counts different controllers, not hats, and also keeps the test from passing when the
  // loop has skipped everything.
  EXPECT_EQ(sets.size(), 6u);
}

TEST_F(Outfits, AFigureTriesOnWhatIsChosen) {
  constexpr int Hat = 20001, Gun = 10002, Suit = 60007, Wings = 50004, Dance = 90005;
  RoleInfo& own = *GameCache::GameUserInfo->roleInfo;
  // Pairs divided by semicolons. The item of the first, 10001, is what the hands have to hold at
  // the start.
  own.SetEquipids("101,10001;102,20002;103,30002");
  const Ref<SceneObject> node = SceneObject::Make("Model", GameCache::UIParent);
  node->GetOrAdd<Rect>()->SetSizeDelta({420, 500});
  const Ref<TryOn> model = node->Add<TryOn>();
  model->Show();
  RunSeconds(0.5);
  // The figure is asked for again on each call, since it goes away and comes back when the node is
  // switched off and on.
  const auto hands = [&] { return model->Figure()->Get<EquipsController>()->EquipID; };
  EXPECT_EQ(hands(), 10001);
  Shoot("try_on_own");
  const std::pair<int, const char*> pieces[] = {{Hat, "hat"},     {Gun, "gun"},     {30002, "vest"},  {Suit, "suit"},
                                                {Wings, "wings"}, {Dance, "dance"}, {80001, "prints"}};
  for (const auto& [item, name] : pieces) {
    model->ChangeAnimation(item);
    RunSeconds(0.9);
    // Anything but the gun leaves the hands empty while it is tried on, even though the role owns
    // a weapon.
    EXPECT_EQ(hands(), item == Gun ? Gun : 0) << name;
    Shoot(Format("try_on_{}", name));
  }
  // Item 0 ends the trying on and brings back the role's own equipment.
  model->ChangeAnimation(0);
  EXPECT_EQ(hands(), 10001) << "as before";
  own.SetEquipids("101,10003");
  // The hands are checked right after this call, so the figure has to change within it and not in
  // a later frame.
  GameDelegateMgr::CallEquipChange();
  EXPECT_EQ(hands(), 10003) << "follows the player";
  node->SetActive(false);
  RunFrames();
  EXPECT_FALSE(model->Figure()) << "nobody sees it";
  // No frame runs before the check, so switching the node on has to bring the figure back at once,
  // with the latest equipment.
  node->SetActive(true);
  EXPECT_EQ(hands(), 10003);
}

TEST_F(Outfits, WalkersLeaveThePrintsThatTheyWear) {
  constexpr int Paws = 80002;
  const Ref<Camera> camera = SceneObject::Make("Eye")->Add<Camera>();
  camera->Object().Place({2, 3, -3}, LookRotation({0, -2.5f, 4}));
  const Ref<PlayerController> walker = SceneObject::Make("Walker")->Add<PlayerController>();
  walker->Wear(CharacterLook{.sex = 2}.With(Paws));
  // A turn of 90 degrees faces along x, the way in which the loop moves the walker: 39 steps of
  // 0.08, 3.12 in all.
  walker->Object().SetLocalEuler({0, 90, 0});
  walker->SetWalk(true);
  for (int i = 0; i < 40; ++i) {
    walker->Object().SetPosition({static_cast<float>(i) * 0.08f, 0, 1});
    RunFrames();
  }
  Shoot("prints");
  using Effects = EffectRecoveryManager;
  // At least three prints have to be in use together when the walk ends.
  EXPECT_GT(Effects::InUse(Effects::KeyOf("foot_paw", {1, 1, 1, 1})).size(), 2u);
}

TEST_F(Outfits, DetailsOfAnItem) {
  struct Case {
    int item;
    std::vector<std::pair<std::string, float>> bars;
    size_t skills;
  };
  const Case cases[] = {
      {10001, {{"攻击强度", 88}, {"墨水消耗", 89}, {"涂染面积", 70}}, 2},
      {20001, {{"复活时间", 5}}, 0},
      // The suit's own two and what its parts bring
      {60003, {{"复活时间", 10}}, 0},
      {50002, {}, 0},
      {120001, {}, 0},
      {-1, {}, 0},
  };
  for (const auto& [item, bars, skills] : cases) {
    const ItemDetails details = ItemDetails::Of(item);
    // Comparing whole lists checks names, values, number and order of the bars at once.
    std::vector<std::pair<std::string, float>> shown;
    for (const ItemDetails::Bar& bar : details.bars) shown.emplace_back(bar.name, bar.value);
    EXPECT_EQ(shown, bars) << item;
    EXPECT_EQ(details.skills.size(), skills) << item;
  }
}

}  // namespace
