/*
 * Plays whole fights as a player would, from loading to the final score, and checks what he can
 * do, see and read. Input arrives through fingers, keys and the mouse, or directly through the
 * player's own methods, and the results are read from fighters, camera and screen. Time passes
 * only while a test runs frames, so the order of input, waiting and check matters. Tests based on
 * FightPictures also take screenshots, and EveryArena repeats its checks for each map on offer.
 */
#include "core/MapAction.h"
#include "core/SettingUtil.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/assets/bundle.h"
#include "engine/assets/files.h"
#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/device/window.h"
#include "engine/nav/nav.h"
#include "engine/physics/colliders.h"
#include "engine/physics/physics.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/ScenesManager.h"
#include "fight/hud/FightBaseUI.h"
#include "fight/hud/FlyUIController.h"
#include "fight/link/FightProtocol.h"
#include "fight/link/FightVoice.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "lobby/LoadProcess.h"
#include "tests/fight/FightFixture.h"
#include "ui/Loading.h"
#include "ui/Msg.h"

namespace {

TEST_F(FightPictures, FromTheMapToTheFirstSteps) {
  Enter();
  RunFrames(3);
  Shoot("fight_go");
  const Vec3 start = Player().Position();
  Player().MoveIng(JoystickState::移动, {0, 100});
  RunSeconds(1);
  Shoot("fight_run");
  // Running for a second has to cover more than 2 m; the distance is measured from the place where
  // he stood before.
  EXPECT_GT(glm::distance(Player().Position(), start), 2);
  Player().PlayerJump();
  RunSeconds(0.4);
  Shoot("fight_jump");
  // Gives the jump time to end, so that he changes form on the ground.
  RunSeconds(1.5);
  Player().AddChangeModeMsgToCache();
  RunSeconds(0.5);
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::墨鱼);
  Shoot("fight_fish");
  // The ray starts at his own position and reaches only 0.1 m down. It finds the ground only if he
  // is above the surface and close to it.
  EXPECT_TRUE(Physics::Ray(Player().Position(), -Up, 0.1f)) << "it lies on the ground, not in it";
  // Both opponents fall, and the mate stays.
  for (const int victim : {-2, -4}) GameCache::GetPlayerPCM(victim)->DoNormalDie(Own, 1001);
  Window::MoveMouse(Vec2(0));
  RunSeconds(0.5);
  Shoot("fight_keys");
  TakeLog();
}

TEST_F(FightTest, AMateWhoTalksIsSilencedOnHisPicture) {
  constexpr int Mate = -3;
  Enter();
  FightVoice voice;
  voice.Join("", "");
  const auto says = [&](int packet) { voice.Hear({.u = Mate, .n = packet, .v = {1}}); };
  // The mate must have been heard before his picture is pressed, as the test is about silencing
  // somebody who talks.
  says(1);
  const Ref<UIWrapper> picture = GameCache::GetPlayerPCM(Mate)->head->UIHead;
  // Presses the picture and gives back the text of the message that follows, or an empty string if
  // none is shown. Each press switches over: the first silences him, the second lets him be heard
  // again.
  const auto press = [&] {
    EXPECT_TRUE(Press(picture->Object()));
    RunSeconds(0.5);
    return Msg::Instance ? Msg::Instance->Object().AllBelow<Text>().front()->text : "";
  };
  EXPECT_THAT(press(), testing::HasSubstr("已屏蔽"));
  EXPECT_THAT(press(), testing::HasSubstr("已恢复"));
  TakeLog();
}

// Fingers on the fight's screen, as on a phone; then the same with keys.
TEST_F(FightTest, ThumbsAndKeysPlay) {
  Enter();
  const FightBaseUI& screen = *FightBaseUI::BInstance;
  // Positions are asked from the widgets themselves, so the test holds wherever the layout puts
  // them.
  const auto at = [](const Ref<UIWrapper>& node) { return Pointers::PixelOf(node->Object()); };
  const Vec3 start = Player().Position(), ahead = Player().Object().ForwardAxis();
  const float ink = Player().PlayerInfo->Ink.Cur;

  // Two fingers with ids of their own: 1 holds the stick and 2 the fire button, both down at the
  // same time.
  const Vec2 stick(200, 200), fire = at(screen.UIFight);
  Pointers::Down(1, stick);
  Pointers::Move(1, stick + Vec2(0, 90));
  Pointers::Down(2, fire);
  // The firing finger slides left by 8 pixels a frame, 152 in the end, without being lifted.
  for (int i = 0; i < 20; ++i) {
    Pointers::Move(2, fire + Vec2(-8 * i, 0));
    RunFrames();
  }
  EXPECT_GT(glm::distance(Player().Position(), start), 1);
  // 0.98 is the cosine of about 11 degrees, so he must have turned by more than that.
  EXPECT_LT(glm::dot(Player().Object().ForwardAxis(), ahead), 0.98f) << "the finger that fires also aims";
  EXPECT_LT(Player().PlayerInfo->Ink.Cur, ink);
  Pointers::Up(1);
  Pointers::Up(2);
  RunFrames(3);
  // Lifting the fingers has to end the movement, or the check of the keys below would prove
  // nothing.
  EXPECT_FALSE(Player().rpcPlayerManager->isMove);

  Keys::Press('s');
  Keys::Press('f');
  RunSeconds(0.5);
  EXPECT_TRUE(Player().rpcPlayerManager->isMove);
  EXPECT_TRUE(Player().AnimatorController->GetIsFire());
  Keys::Release('s');
  Keys::Release('f');
  RunSeconds(0.5);
  EXPECT_FALSE(Player().rpcPlayerManager->isMove);
  EXPECT_FALSE(Player().AnimatorController->GetIsFire());
  constexpr int Space = 32, Shift = 1073742049;
  Keys::Press(Space);
  RunSeconds(0.4);
  Keys::Release(Space);
  EXPECT_GT(Player().Position().y, start.y + 0.2f);
  // Lets him land before the next key changes his form.
  RunSeconds(1.5);
  Keys::Press(Shift);
  RunFrames(2);
  Keys::Release(Shift);
  RunSeconds(0.5);
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::墨鱼);
  TakeLog();
}

TEST_F(FightTest, AThumbTurnsHimAsFarOnEveryMachine) {
  Enter();
  // Moves a finger by 120 pixels within 0.4 s, in as many steps as asked, and returns the angle he
  // turned by. With 12 steps that is 10 pixels each, with 4 it is 30.
  const auto turn = [](int frames) {
    const float before = EulerAngles(Player().Object().Rotation()).y;
    const Vec2 start(900, 500);
    Pointers::Down(1, start);
    // A step of its own lets the touch begin at the starting point before the finger moves.
    Engine::Step();
    for (int i = 1; i <= frames; ++i) {
      Pointers::Move(1, start + Vec2(120.0f * i / frames, 0));
      Engine::Step(0.4f / frames);
    }
    Pointers::Up(1);
    Engine::Step();
    return EulerAngles(Player().Object().Rotation()).y - before;
  };
  const float fast = turn(12);
  // Makes sure that he turns at all; two turns of nothing would agree as well.
  EXPECT_GT(fast, 10);
  EXPECT_NEAR(turn(4), fast, 4) << "up to the first step, which may still be a tap";
  TakeLog();
}

TEST_F(FightTest, TheMouseTurnsAndEachKeyStillFindsItsButton) {
  Enter();
  // A movement of nothing brings the mouse into play before the direction is noted, so the next
  // movement is the one that is measured.
  Window::MoveMouse(Vec2(0));
  RunFrames(2);
  const Vec3 start = Player().Position(), ahead = Player().Object().ForwardAxis();
  Window::MoveMouse({300, 0});
  RunFrames(2);
  EXPECT_LT(glm::dot(Player().Object().ForwardAxis(), ahead), 0.95f);
  constexpr int Space = 32;
  Keys::Press(Space);
  RunSeconds(0.4);
  Keys::Release(Space);
  EXPECT_GT(Player().Position().y, start.y + 0.2f);

  // Alt gives the mouse to the player, a click where nothing is gives it back, and so does a window that closes.
  const auto turns = [this] {
    // The direction is read afresh at each call, because a call that succeeds leaves him turned.
    const Vec3 before = Player().Object().ForwardAxis();
    Window::MoveMouse({300, 0});
    RunFrames(2);
    return glm::dot(Player().Object().ForwardAxis(), before) < 0.95f;
  };
  // Holds the key for two frames so that the press is noticed, then waits for whatever it opens or
  // closes.
  const auto tap = [this](int key) {
    Keys::Press(key);
    RunFrames(2);
    Keys::Release(key);
    RunSeconds(0.7);
  };
  tap(Keys::Alt);
  EXPECT_FALSE(turns());
  // A click where no button is, which has to return the mouse to the view.
  Pointers::Down(0, {900, 400});
  RunFrames(2);
  Pointers::Up(0);
  RunFrames(2);
  EXPECT_TRUE(turns());
  tap(Keys::Escape);
  EXPECT_FALSE(turns()) << "the menu has it";
  tap(Keys::Escape);
  EXPECT_TRUE(turns());

  // Whatever it was, who fell is back on his pad in time, and fights again when he has left it.
  Keys::Press('w');
  // The first round is a death by an opponent's hand, the second a fall into the water. Both have
  // to take equally long.
  for (const bool water : {false, true}) {
    const double fell = Time::Now();
    water ? Player().rpcPlayerManager->FaillingToWater() : Player().DoNormalDie(-2, 1001);
    const HpUtil& hp = *Player().PlayerInfo->Hp;
    EXPECT_TRUE(hp.IsDie());
    Vec3 place{0};
    EXPECT_TRUE(RunUntil([&] {
      const bool stands = !hp.IsDie() && !hp.IsReliving();
      // std::exchange hands out the place of the last frame and stores the present one, so this
      // asks whether he moved within a frame. The W key is held all along, so he moves as soon as
      // he may. The first call compares with the origin, but then he is still dead and stands is
      // false.
      return glm::distance(std::exchange(place, Player().Position()), Player().Position()) > 0.01f && stands;
    }));
    // Counts from the fall to his first step, not just to his return, so the time in which he
    // can't move yet is part of it.
    EXPECT_NEAR(Time::Now() - fell, 8.45, 0.2);
  }
  Keys::Release('w');
  TakeLog();
}

TEST_F(FightTest, ASwimmersWakeIsSeenByEverybody) {
  Enter();
  StopRobots();
  PlayerControllerManager& other = *GameCache::GetPlayerPCM(-3);
  Player().mCharactrerController->Teleport({-26, 0.1f, -3.6f});
  other.Object().SetPosition({-26, 0.1f, 2});
  for (PlayerControllerManager* const fighter : {&Player(), &other}) {
    // Each fighter gets ink of his own colour under him before he changes form, since a swimmer is
    // to be checked in his own ink.
    LibsDyeInk::DyeInk(*fighter->PlayerInfo, "Brush_1", fighter->Position() + Up * 2.0f, 4);
    fighter->AddChangeModeMsgToCache();
  }
  const auto isSeen = [](const PlayerControllerManager& fighter) {
    // One visible part is enough, as a swimmer need not show his whole body.
    const auto parts = fighter.appendObjectController->cuttlefishObject->AllBelow<Visual>();
    return std::ranges::any_of(parts, [](const Ref<Visual>& part) { return part->visible; });
  };
  // Waits until the player is known to be on his own ink; before that the check would be of a fish
  // on bare ground.
  ASSERT_TRUE(RunUntil([&] { return Player().rpcPlayerManager->IsOnSelfMo(); }));
  RunSeconds(1);
  EXPECT_TRUE(isSeen(Player()) && isSeen(other));
  // The streak may not be there at all, so it is tested for null before it is read.
  const Ref<SceneObject> streak = Player().appendObjectController->cuttlefishObject->Find("Dynamic_Line(Clone)/Left");
  EXPECT_TRUE(streak && streak->Active() && streak->Get<Visual>()->visible) << "and the player sees how fast he is";
  TakeLog();
}

TEST_F(FightTest, AModelFindsItsPartsByTheNamesOfAnother) {
  Enter();
  AppendObjectController& own = *Player().appendObjectController;
  const Ref<Animator> body = own.personAnimator;
  const std::vector<Ref<Visual>> coloured = own.needChangeColorMeshRenderers;
  // Emptied on purpose: after the copy these fields can only hold what CopyValueToThis has put
  // there.
  own.personAnimator = nullptr;
  own.needChangeColorMeshRenderers.clear();
  own.CopyValueToThis(*GameCache::GetPlayerPCM(-2)->appendObjectController);
  // It must be his own animator, not the opponent's from whom the values came. Sharing that one
  // would let one fighter's model move with the other.
  EXPECT_EQ(own.personAnimator, body);
  EXPECT_EQ(own.needChangeColorMeshRenderers, coloured);
}

TEST_F(FightTest, AnArcShowsFromWhereHeIsHit) {
  Enter();
  StopRobots();
  PlayerControllerManager& other = *GameCache::GetPlayerPCM(-2);
  const SceneObject& arc = *SceneObject::FindPath("Canvas/UIParent/fightpanel(Clone)/HurtFrom/From");
  const SceneObject& eye = Camera::Main()->Object();
  // The directions are those of the camera, not of the player, as the arc is drawn on the screen.
  // Angles grow anticlockwise from the top, so a hit from the right is at 270 degrees and one from
  // the left at 90.
  for (const auto& [way, degrees] : {std::pair(eye.RightAxis(), 270.0f), {-eye.RightAxis(), 90.0f}}) {
    other.Object().SetPosition(Player().Position() + way * 6.0f);
    other.SendHitOfPlayerMessage(Player(), 5, Player().Position(), 1001, 0);
    RunFrames(2);
    EXPECT_TRUE(arc.Active());
    // Adding 360 before fmod turns a negative angle into its positive equal: -90 becomes 270.
    EXPECT_NEAR(std::fmod(arc.LocalEuler().z + 360, 360.0f), degrees, 8);
  }
  ASSERT_TRUE(RunUntil([&] { return !arc.Active(); }, 3)) << "and goes";
  TakeLog();
}

// The player beats everybody, falls, and the time runs out.
TEST_F(FightTest, NewsAndTheEnd) {
  Enter();
  // Reports a death directly, without shots, so the order of the kills is fixed.
  const auto beat = [](int victim, int killer) { GameCache::GetPlayerPCM(victim)->DoNormalDie(killer, 1001); };
  // Compares only the beginning of a line, so whatever follows it, such as changing points,
  // doesn't matter.
  const auto says = [](std::string_view text) {
    for (const Ref<Text>& line : GameCache::UIParent->AllBelow<Text>(false))
      if (line->text.starts_with(text)) return true;
    return false;
  };
  const auto comes = [&](std::string_view text) { return RunUntil([=] { return says(text); }); };
  beat(-2, Own);
  EXPECT_TRUE(comes("机器人已经被你击败了！"));
  // Both fall without a frame in between, yet the news of each must be shown. comes() waits for
  // one after the other.
  for (const int atOnce : {-4, -3}) beat(atOnce, Own);
  EXPECT_TRUE(comes("机器人也被你击败了！了不起！"));
  EXPECT_TRUE(comes("机器人也被你击败了！简直不可思议！"));
  EXPECT_TRUE(comes("小墨已经不留情面！"));

  ASSERT_TRUE(Press("Canvas/UIParent/fightpanel(Clone)/RightTop/List"));
  // Three beaten and no fall of his own; the points after them are left open.
  EXPECT_TRUE(comes("3 / 0 / ")) << "and his points, with those for the ink where they fell";

  beat(Own, -2);
  EXPECT_TRUE(comes("被连射击中"));
  // The message about his death may stay until he is back, and a second later it must have gone.
  EXPECT_TRUE(RunUntil([] { return !Player().PlayerInfo->Hp->IsDie(); }, 60));
  RunSeconds(1);
  EXPECT_FALSE(says("被连射击中"));

  // Shortens the fight to 10.5 s; after 12.5 s its time is up while the banner still shows.
  Fight::Now()->SetLeft(10.5f);
  RunSeconds(12.5);
  EXPECT_TRUE(FightBaseUI::BInstance->IsGameTimeOver());
  // Taken when the time is up and compared once the fight has closed, so points that arrive in
  // between would be noticed.
  const std::pair score(GameCache::RoomInfo->LeftScore, GameCache::RoomInfo->RightScore);
  EXPECT_TRUE(RunUntil([] { return !ScenesManager::IsGameRun(); })) << "the banner leads on";
  EXPECT_EQ(score, std::pair(GameCache::RoomInfo->LeftScore, GameCache::RoomInfo->RightScore))
      << "who led when the time was up has won";
  const int kills = Player().PlayerInfo->PKill;
  // A kill reported after the end must leave the count as it was.
  GameCache::GetPlayerPCM(-2)->PlayerInfo->UpdateKillAndScore(Own);
  EXPECT_EQ(Player().PlayerInfo->PKill, kills) << "the list agrees with what was reported";
  TakeLog();
}

TEST_F(FightTest, BothTeamsCanBeReadWhileItLoads) {
  GameCache::RoomInfo->GetSelfInfo()->HpDieState = DieState::死亡;  // as the last fight in this room ended
  // Load instead of Enter, because the test has to look at the screen while the fight is still
  // loading.
  Load();
  ASSERT_TRUE(RunUntil([] { return static_cast<bool>(LoadProcess::Instance); }));
  // Even if loading is quicker, the screen with both teams must still be there after 2.5 s.
  RunSeconds(2.5);
  EXPECT_TRUE(LoadProcess::Instance);
  EXPECT_TRUE(RunUntil(ScenesManager::IsGameRun, 60));
  TakeLog();
}

TEST_F(FightTest, ItsClockCountsTheTimeOfAHiddenWindowOnce) {
  Enter();
  // Read before the window is hidden. Ten seconds later the clock must have lost 10: not 0, as if
  // it had stopped, and not 20, as if the pause were added on the return.
  const float left = Fight::Now()->downTime();
  Engine::SetPaused(true);
  RunSeconds(10);
  Engine::SetPaused(false);
  EXPECT_NEAR(Fight::Now()->downTime(), left - 10, 0.1f);
  TakeLog();
}

TEST_F(FightTest, WhoHealedInHisInkIsHurtAsEverybodyOutsideIt) {
  Enter();
  StopRobots();
  const HpUtil& hp = *Player().PlayerInfo->Hp;
  GameCache::GetPlayerPCM(-2)->SendHitOfPlayerMessage(Player(), 10, Vec3(0), 1001, 0);
  // 60 frames of 0.2 give back 12, more than the 10 he lost, so he is healed fully and the surplus
  // must not raise him above Max.
  for (int frame = 0; frame < 60; ++frame) {
    Player().SendChnageBlood(0.2f);
    RunFrames();
  }
  EXPECT_EQ(hp.Cur(), hp.Max);
  GameCache::GetPlayerPCM(-2)->SendHitOfPlayerMessage(Player(), 60, Vec3(0), 1001, 0);
  // Nobody heals him in these five seconds, so the loss of 60 must remain whole; an effect left
  // over from the earlier healing would show here.
  RunSeconds(5);
  EXPECT_EQ(hp.Cur(), hp.Max - 60);
  TakeLog();
}

// Holds the checks for a single map: CheckLayout for what its layout places and CheckSurroundings
// for scenery without colliders. Both report failures and go on, so one run names all the things
// that are misplaced.
class EveryArena : public FightPictures {
 protected:
  // What a layout places stands on the ground, or flies well over it. Who only holds others has no place of his own.
  static void CheckLayout(const SceneObject& part) {
    // The ray begins 1.5 m above the thing, so ground that is a little higher than it is found
    // too. A distance of 1.7 means 0.2 above the ground and passes, 2.5 means 1.0 and fails, and
    // 3.5 means 2.0 and counts as flying.
    constexpr float High = 1.5f, Near = 0.3f, Flies = 1.8f;
    for (const SceneObject* thing : part.Children()) {
      if (thing->Get<MeshVisual>() || thing->Name() == "AirShip") continue;  // it hangs over the sea
      // A part exactly at its parent's origin is taken for a mere holder, and its children are
      // checked instead.
      if (thing->LocalPosition() == Vec3(0)) {
        CheckLayout(*thing);
        continue;
      }
      const Hit ground = Physics::Ray(thing->Position() + Up * High, -Up, 20,
                                      MaskOf(SettingUtil::floorObjectLayer, SettingUtil::taiziLayer));
      const float over = ground ? ground.distance - High : 0;
      EXPECT_TRUE(ground && (std::abs(over) < Near || over > Flies))
          << thing->Name() << " is " << over << " m too high";
    }
  }

  // Surroundings have no body: nobody should walk into them. Whoever stands in a closed shape looks out of it above
  // him.
  static void CheckSurroundings(Vec3 start) {
    constexpr float Chest = 1, Apart = 1, Far = 50;
    // Collects a point at chest height for each square metre that can be reached on foot from the
    // start. The steps are 1 m wide, so no two squares share a key.
    std::map<std::pair<int, int>, Vec3> chests;
    for (float x = -Far; x < Far; x += Apart)
      for (float z = -Far; z < Far; z += Apart) {
        const Hit floor =
            Physics::Ray({x, 20, z}, -Up, 30, MaskOf(SettingUtil::floorObjectLayer, SettingUtil::taiziLayer));
        if (floor && Nav::Reachable(start, floor.point))
          chests[{static_cast<int>(x), static_cast<int>(z)}] = floor.point + Up * Chest;
      }
    // With few points or none, the search below would find nothing wrong on any map.
    EXPECT_GT(chests.size(), 500u);
    for (const Ref<MeshVisual>& part : SceneObject::FindActive("Scenery")->AllBelow<MeshVisual>()) {
      if (part->Enabled() || !part->mesh) continue;                    // all of it together, or nothing
      if (part->Name() == "Post" || part->Name() == "Pole") continue;  // thin
      const Mat4 toWorld = part->Object().LocalToWorld();
      const Mat4 fromWorld = glm::inverse(toWorld);
      const std::vector<uint32_t>& corners = part->mesh->indices;
      Vec3 min, max;
      part->mesh->Bounds(min, max);
      // The farthest corner of the bounds, turned into the world without its position, gives a
      // radius around the part. Points beyond it are skipped, which spares the costly walk over
      // the triangles.
      const float reach = glm::length(Vec3(toWorld * Vec4(glm::max(glm::abs(min), glm::abs(max)), 0)));
      for (const auto& [cell, chest] : chests) {
        if (glm::distance(chest, Vec3(toWorld[3])) > reach) continue;
        // The point and the direction are brought into the mesh's own space once, instead of
        // turning each corner into the world. The 1 lets the part's position count for the point,
        // the 0 leaves it out for the direction.
        const Vec3 from(fromWorld * Vec4(chest, 1)), up(fromWorld * Vec4(Up, 0));
        std::optional<float> nearest;
        bool inside = false;
        // Casts a ray upwards against each triangle and keeps the nearest hit. u and v say where
        // in the triangle the ray passes, away how far up.
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
          const Vec3 a = part->mesh->positions[corners[i]];
          const Vec3 ab = part->mesh->positions[corners[i + 1]] - a, ac = part->mesh->positions[corners[i + 2]] - a;
          const Vec3 across = glm::cross(up, ac);
          const float det = glm::dot(ab, across);
          // The triangle stands edge-on to the ray; dividing by so small a number would give
          // nonsense.
          if (std::abs(det) < 1e-7f) continue;
          const float u = glm::dot(from - a, across) / det;
          const Vec3 turned = glm::cross(from - a, ab);
          const float v = glm::dot(up, turned) / det, away = glm::dot(ac, turned) / det;
          if (u < 0 || v < 0 || u + v > 1 || away < 0 || (nearest && away > *nearest)) continue;
          nearest = away;
          // The nearest face above decides. If its front points up, he sees its back and so is
          // within the shape; if it points down, he merely stands below something.
          inside = glm::dot(glm::cross(ab, ac), up) > 0;
        }
        if (!inside) continue;
        ADD_FAILURE() << part->Name() << " is walked through at " << chest.x << " " << chest.z;
        // One report for a part is enough, even if many points lie in it.
        break;
      }
    }
  }
};

TEST_F(EveryArena, CanBeWalkedAndCarriesItsLayouts) {
  for (const int arena : Arenas()) {
    const GameMap& row = *GameCache::Map.Find(arena);
    SCOPED_TRACE(row.Name);
    // The room is made anew for each map, as the last fight has used it up.
    MakeRoom();
    // Load reads map, while the room carries its own mapId, so both are set before Enter.
    GameCache::RoomInfo->mapId = map = row.ID;
    Enter();
    RunFrames(3);
    Shoot(Format("map_{}", map));
    const auto place = [](int start) { return SceneObject::FindActive(Format("Start{}", start))->Position(); };
    // Asked both ways, because a drop can be jumped down but not climbed.
    for (int start = 2; start <= 8; ++start)
      EXPECT_TRUE(Nav::Reachable(place(1), place(start)) && Nav::Reachable(place(start), place(1))) << start;
    EXPECT_GT(SceneObject::FindActive("Border")->ChildCount(), 8) << "or fighters get out";
    CheckSurroundings(place(1));
    // A running fight keeps the layout that it needs only.
    const std::string scene = ArtUrl(row.ModelID);
    // The scene's name has the form bundle.scene: what is before the dot names the file, what is
    // after it the object to load.
    const auto bundle = Bundle::Open(Format("{}/Scenes/{}.rs", Files::Shipped(), scene.substr(0, scene.find('.'))));
    CheckLayout(*bundle->Load<SceneObject>(scene.substr(scene.find('.') + 1))->Find("Programs"));
    GameCache::LeaveFight();
    // The next map may be entered only when the loading screen has gone and the lobby's scene is
    // there.
    ASSERT_TRUE(RunUntil([] { return !Loading::Instance && Scenes::Current().starts_with("zhucheng"); }));
  }
  TakeLog();
}

TEST_F(FightPictures, AGunPaintsTheGroundAndBringsAnEnemyDown) {
  Enter();
  Ref<PlayerControllerManager> target;  // has to stand still
  // Fires until the time is up or the target has died. While there is a target, it is put back 4 m
  // ahead of the player in each frame, so neither recoil nor knocks take it out of the line.
  const auto fire = [&](float seconds) {
    const double end = Time::Now() + seconds;
    RunUntil([&] {
      if (target) target->Object().SetPosition(Player().Position() + Player().Object().ForwardAxis() * 4.0f);
      Player().attackSkill->UserSkill();
      return Time::Now() >= end || (target && target->PlayerInfo->Hp->IsDie());
    });
  };
  // No target is set yet, so this burst only paints the ground.
  fire(1);
  RunSeconds(0.5);
  Shoot("fight_ink");
  EXPECT_GT(Player().PlayerInfo->AddMoScroe, 0);
  target = GameCache::GetPlayerPCM(-2);
  fire(0.4);
  Shoot("fight_hit");
  fire(3);
  EXPECT_TRUE(target->PlayerInfo->Hp->IsDie());
  // The kill may be credited to the mate, so both counts are added; together they must show it
  // exactly once.
  EXPECT_EQ(Player().PlayerInfo->PKill + GameCache::GetPlayerPCM(-3)->PlayerInfo->PKill, 1);
  TakeLog();
}

TEST_F(FightPictures, ASuperJumpLeadsOverTheMap) {
  Enter();
  FlyController& flight = *Player().flyController;
  FlyUIController& jumps = *FlyUIController::Instance;
  jumps.OpenMiniMap();
  RunSeconds(0.7);
  Shoot("fly_map");
  // The map is drawn by a camera of its own, so a place in the world becomes a click through that
  // camera's viewport.
  const Vec2 target = Vec2(SceneObject::FindActive("ImgCamera")->Get<Camera>()->WorldToViewport({10, 0, 20}));
  jumps.FlyClick(target);
  EXPECT_FALSE(flight.IsFly) << "there is no jump yet";
  jumps.flyCount = 1;
  jumps.FlyClick(target);
  // An assertion, as all that follows waits for a flight that would not have begun.
  ASSERT_TRUE(flight.IsFly);
  // The jump is spent at take-off, not on landing.
  EXPECT_EQ(jumps.flyCount, 0);
  RunSeconds(1.5);
  Shoot("fly_gather");
  RunSeconds(0.5);
  Shoot("fly_up");
  RunSeconds(0.6);
  Shoot("fly_over");
  ASSERT_TRUE(RunUntil([&] { return !flight.IsFly; }, 60));
  RunSeconds(0.5);
  Shoot("fly_down");
  EXPECT_NEAR(Player().Position().x, 10, 0.5f);
  EXPECT_NEAR(Player().Position().z, 20, 0.5f);
  // He must land in human form and take input again, or he couldn't go on from where he came down.
  EXPECT_EQ(Player().PlayerInfo->Form(), SelfMode::人形);
  const Vec3 landed = Player().Position();
  Player().MoveIng(JoystickState::移动, {0, 100});
  RunSeconds(0.5);
  EXPECT_GT(glm::distance(Player().Position(), landed), 1) << "it walks on";
  EXPECT_LT(glm::distance(Player().Position(), Camera::Main()->Position()), 8) << "and is followed";
  TakeLog();
}

TEST_F(FightTest, WithoutAFightServerThePlayerIsToldInTheLobby) {
  RoomInfo& room = *GameCache::RoomInfo;
  // Turns the robot in the second seat into a person, so the fight is no longer one of the player
  // and robots alone.
  room.RoomUserList[1]->isRobot = false;
  room.serverIpPort = "127.0.0.1:9933:1:1";
  room.state = RoomStatus::战斗;  // the logic server lets them begin
  // Load only, since Enter would wait for a fight that never starts here.
  Load();
  EXPECT_TRUE(RunUntil([] {
    for (const Ref<Text>& text : GameCache::UIParent->AllBelow<Text>())
      if (Scenes::Current().starts_with("zhucheng") && Contains(text->text, "连接服务器失败")) return true;
    return false;
  }));
  TakeLog();
}

}  // namespace
