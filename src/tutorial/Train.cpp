// The training: Penny, an instructor, jumps in and leads the way, paints a wall and climbs it, and sets puppets on the
// player. Then he fights against robots.
#include "core/Debuger.h"
#include "core/LiveForEver.h"
#include "core/MapAction.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/MapRows.h"
#include "data/RoomInfo.h"
#include "economy/GetItemUI.h"
#include "engine/anim/animator.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "fight/camera/CameraFlowFighting.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/hud/FightingUI.h"
#include "fight/paint/QXFightRange.h"
#include "figures/ClothesController.h"
#include "modes/NewerTrainMonsterManager.h"
#include "modes/QiqiuEnemyCtrl.h"
#include "net/FightLinkUtil.h"
#include "net/SocketLogic.h"
#include "tutorial/Courses.h"
#include "ui/CharacterModel.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/EnterMask.h"
#include "ui/WenziEffect.h"

namespace {

// An id with no row in HeroDatas leaves sex and clothes at their defaults instead of failing. The
// look comes back in the player's own colour, so a caller that wants another one has to apply In
// once more to the result.
CharacterLook LookOf(int hero) {
  CharacterLook look;
  if (const Hero* const row = GameCache::HeroDatas.Find(hero)) {
    look.sex = row->Sex;
    look.worn = {.WeaponID = row->WeaponId, .TireID = row->TireId, .ClothID = row->ClothId, .ShoesID = row->ShoesId};
  }
  return look.In(GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
}

// Who shows how it is done. She fights with nobody, so she is only a figure that moves.
class NewerTrainGuider : public Component {
 public:
  // Returns at once, while the model is handed over through the callback. Until that has run
  // `figure` is null, which is why the methods below test it before use.
  static Ref<NewerTrainGuider> Make(Vec3 place) {
    const Ref<NewerTrainGuider> made = SceneObject::Make("教官.潘妮")->Add<NewerTrainGuider>();
    made->Object().SetPosition(place);
    CharacterModel::Make(*made, Courses::Instructor(), [made](Ref<SceneObject> figure) {
      // Parent first, then the zeros: they are meant relative to her node, so the model stands
      // exactly on it and follows wherever the tweens move it.
      figure->SetParent(made->Object(), Keep::Local);
      figure->SetLocalPosition(Vec3(0));
      figure->SetLocalEuler(Vec3(0));
      figure->Get<ClothesController>()->SetMHAType(HairAnimationType::同机枪);
      made->figure = figure;
    });
    return made;
  }

  Routine BeginGuider();                                   // she jumps in
  Routine StartFightingUIAndCameraFlow(Ref<GuiderUI> ui);  // and leads the way

  // The height is dropped, so she turns about the upright axis and does not lean towards a point
  // above or below her. The point has to differ from her place in x or z, or there is no direction
  // to look in.
  void Face(Vec3 point) {
    const Vec3 way = point - Position();
    Object().SetRotation(LookRotation({way.x, 0, way.z}));
  }
  // The time follows from the distance: 12 units at the default speed of 6 take 2 seconds. Height
  // counts in that distance, though not in the turn.
  Running Go(Vec3 to, float speed = 6) {
    Face(to);
    const float seconds = glm::distance(Position(), to) / speed;
    Set("Run", true);
    Tween::Move(Object(), to, seconds).Ease(Linear).Then([this] { Set("Run", false); });
    // An empty timer as long as the tween. Callers poll its Done() to learn that she has arrived.
    return After(seconds, [] {});
  }
  // An arc, as a super jump ends.
  Routine JumpIn(Vec3 to) {
    constexpr float Flight = 2.5f;
    const Vec3 from = Position();
    Face(to);
    // The middle point is halfway and 5 higher: from (0, 20, 0) to (0, 0, 10) the path bends
    // through (0, 15, 5). The tween runs by itself, so the routine waits the same 2.5 seconds to
    // bring the splash at the landing.
    Tween::Along(Object(), {from, (from + to) / 2.0f + Up * 5.0f, to}, Flight);
    co_await Seconds(Flight);
    EffectRecoveryManager::ShowAt(to, EffectRecoveryManager::GetEffectGameObject("Diving_Splash", Ink()));
  }
  // Her ink, on whatever lies that way.
  void Shoot(Vec3 at) {
    // The last argument is the unit vector from the target back to her, so `at` must not be the
    // place where she stands.
    QXFightRange::DrawWithBulletInfo(Object(), at, Normalise(Position() - at));
    EffectRecoveryManager::ShowAt(at, EffectRecoveryManager::GetEffectGameObject("Diving_Splash", Ink()));
  }
  // Through the ink: nothing is seen of her but a splash at either end.
  Routine Swim(Vec3 to, float seconds) {
    EffectRecoveryManager::ShowAt(Position(), EffectRecoveryManager::GetEffectGameObject("Diving_Splash", Ink()));
    // Only the model is switched off. Her own object stays active, as it is the one that the tween
    // moves and that carries this component.
    if (figure) figure->SetActive(false);
    Tween::Move(Object(), to, seconds).Ease(Linear);
    co_await Seconds(seconds);
    // Tested anew, because the model can have arrived or gone during the wait.
    if (figure) figure->SetActive(true);
    EffectRecoveryManager::ShowAt(to, EffectRecoveryManager::GetEffectGameObject("Diving_Splash", Ink()));
  }
  FIELDS()

 private:
  static Colour Ink() { return GameCache::MainPlayer()->PlayerInfo->SelfTrueColor(); }
  void Set(const char* name, bool value) {
    // Without a model or an Animator below it the call does nothing, and the value is not kept for
    // later.
    if (const Ref<Animator> body = figure ? figure->GetBelow<Animator>() : nullptr) body->Set(AnimName(name), value);
  }
  Ref<SceneObject> figure;
};

// A target dressed as somebody. One hit is enough.
class NewerTrainMan : public QiqiuEnemyCtrl {
 public:
  int HeroID = 1001;
  FIELDS_AFTER(QiqiuEnemyCtrl, HeroID)
  void OnStarted() override {
    // LookOf ends in the player's own colour, so In is applied again with the enemy's.
    CharacterModel::Make(*this, LookOf(HeroID).In(GameCache::MainPlayer()->PlayerInfo->EnemyTrueColor()),
                         [this](Ref<SceneObject> figure) {
                           figure->SetParent(Figure, Keep::Local);
                           figure->SetLocalPosition(Vec3(0));
                           figure->SetLocalEuler(Vec3(0));
                         });
  }

 protected:
  // The effect takes the player's own colour, in contrast to the model, which wears the enemy's.
  // The object is switched off last, after the effect and the paint have been placed, and is not
  // destroyed here.
  void Full() override {
    dead = true;
    EffectToTfPosition(DeathEffect, GameCache::MainPlayer()->PlayerInfo->SelfTrueColor());
    Splat("Brush_1", 1);
    Object().SetActive(false);
  }
};

// Nothing reads these two objects; they exist for what their constructors do when the program
// starts.
const RegisterComponent<NewerTrainGuider> guider;
const RegisterComponent<NewerTrainMan> man;

// A marker that the scene lacks is replaced by the player's place. Without a "Point3", for
// example, she walks up to him there and the course goes on.
Vec3 PlaceOf(const std::string& name) {
  const Ref<SceneObject> node = Lesson::Node(name);
  return node ? node->Position() : GameCache::MainPlayer()->Position();
}

// Measured in all three axes, so somebody straight below a point can be too far from it; the limit
// itself still counts as near.
bool IsNear(Vec3 point, float distance) {
  return glm::distance(GameCache::MainPlayer()->Position(), point) <= distance;
}

// From point to point; she waits for him at each, unless he is ahead of her.
Routine NewerTrainGuider::StartFightingUIAndCameraFlow(Ref<GuiderUI> ui) {
  constexpr float Near = 3.5f, Ahead = 2.6f, AtLast = 3;
  constexpr int Points = 4;
  ui->BringIn("LeftJoy2");
  ui->ChangeTaskUI("任务：跟随教官", "跟随教官，到达指定地点。");
  const Vec3 last = PlaceOf(Format("Point{}", Points));
  for (int i = 1; i <= Points; ++i) {
    const std::string name = Format("Point{}", i);
    // The pointer is set before she starts, so he sees the goal while she is still on her way.
    // EndStep below closes that step before the next point begins.
    ui->lesson->PointAt(name.c_str());
    const Running walk = Go(PlaceOf(name));
    // The lambda copies `walk`, `last` and `i`, but reads both positions anew at each test, since
    // he goes on moving.
    co_await Until([=, this] {
      const Vec3 she = Position();
      // The way leads towards smaller z, so being ahead means a lower z. With her at z = 20 he
      // passes within 3.5 of her or below z = 17.4. At the third point it is also enough to be
      // within 3 of the fourth. None of this counts before her own walk is over.
      return walk.Done() && (IsNear(she, Near) || GameCache::MainPlayer()->Position().z < she.z - Ahead ||
                             (i == Points - 1 && IsNear(last, AtLast)));
    });
    ui->lesson->EndStep();
  }
}

// The camera leaves the player for as long as this lives.
class Shot {
 public:
  // Switches the following camera off and the destructor switches it on again, so the scope of a
  // Shot is the time in which Cut and Fly have the camera to themselves. Leaving that scope early
  // gives it back too.
  Shot() { Follow(false); }
  ~Shot() { Follow(true); }
  // A copy would give the camera back as soon as the first of the two ended.
  Shot(const Shot&) = delete;

  // Place and angle change at once. Fly moves only the place, so the angle of the last Cut holds
  // through the flights that follow.
  static void Cut(Vec3 from, Vec3 turn) {
    SceneObject& camera = LiveForEver::CameraFlow->Object();
    camera.SetPosition(from);
    camera.SetEulerDegrees(turn);
  }
  // Returns when the flight is over. To have something else go on meanwhile, start it with Run
  // instead of awaiting it.
  static Routine Fly(Vec3 to, float seconds, EaseKind ease = OutQuad) {
    Tween::Move(LiveForEver::CameraFlow->Object(), to, seconds).Ease(ease);
    co_await Seconds(seconds);
  }

 private:
  static void Follow(bool on) {
    // The destructor comes here as well, and by then the camera may be gone with its scene.
    if (LiveForEver::CameraFlow) LiveForEver::CameraFlow->SetEnabled(on);
  }
};

// Over the yard, and then to where she comes from.
Routine NewerTrainGuider::BeginGuider() {
  // The caller has to hold a Shot during all of this.
  Shot::Cut({-5.84f, 8.6f, -6.88f}, {20, 0, 0});
  // Comes 4 seconds into a flight of 4.5, thus half a second before the next cut.
  const Running mask = After(4, [] { EnterMask::Show(false, false); });
  co_await Shot::Fly({-5.84f, 7.12f, 28.46f}, 4.5f, OutExpo);
  Shot::Cut({-13.84f, 12.19f, 1.26f}, {20, 180, 0});
  // The jump takes 2.5 seconds and runs beside the three flights, which add up to 1.93 + 0.1 + 0.5
  // = 2.53, so the camera comes to rest about when she lands.
  const Running jump = Run(JumpIn(PlaceOf("Master")));
  co_await Shot::Fly({-7.97f, 15.29f, 14.12f}, 1.93f, Linear);
  co_await Shot::Fly({-7.97f, 16, 14.12f}, 0.1f, OutCubic);
  co_await Shot::Fly({-6, 8.1f, 32.7f}, 0.5f, Linear);
  // Frame times can shift the two against each other; the talk must not begin while she is still
  // in the air.
  co_await Until([jump] { return jump.Done(); });
}

// The strokes run between these two heights, and the swim begins at the lower one, where the ink
// starts.
constexpr float Low = 2.56f, High = 7;  // on the wall

// What follows each of her talks.
class NewerTrainUI {
 public:
  static Routine StartFire(Ref<NewerTrainGuider> master);     // she shows the way over the wall
  static Routine JiaoGuanFire(Ref<NewerTrainGuider> master);  // three strokes
  static Routine ToMoyuAndUp(Ref<NewerTrainGuider> master);   // through the ink
  static Routine StartEmeny(Ref<GuiderUI> ui, Ref<NewerTrainGuider> master);
  static Routine WaitArrive(Ref<NewerTrainGuider> master, Ref<NewerTrainMonsterManager> doors);
  // Set by JiaoGuanFire and switched off by Train once the player is over the wall. It is static
  // because it has to outlast the routine that makes it.
  static inline Ref<SceneObject> yindaoObj;  // marks where the ink leads up the wall
};

class TrainTaskUI {
 public:
  static Routine SetGameOver(Ref<GuiderUI> ui);
};

Routine NewerTrainUI::StartFire(Ref<NewerTrainGuider> master) {
  const Vec3 wall = PlaceOf("Wall");
  GameCache::MainPlayer()->RobotLookAtPos(wall);
  // Turn and flight last one second each and start together. Neither is awaited, so she begins to
  // paint while the camera is still on its way.
  Tween::Rotate(LiveForEver::CameraFlow->Object(), {35, 180, 0}, 1);
  const Running flight = master->Run(Shot::Fly({-1.958f, 7.5f, -1.44f}, 1));
  co_await JiaoGuanFire(master);
  co_await ToMoyuAndUp(master);
}

Routine NewerTrainUI::JiaoGuanFire(Ref<NewerTrainGuider> master) {
  constexpr float Step = 0.25f;
  const Vec3 wall = PlaceOf("Wall");
  Debuger::Log("JiaoGuanFire");
  for (int stroke = 0; stroke < 3; ++stroke) {
    // The strokes stand 1.5 apart, at wall.x, wall.x - 1.5 and wall.x - 3.
    const float x = wall.x - 1.5f * static_cast<float>(stroke);
    master->Face({x, 0, wall.z});
    // 4.44 in steps of 0.25 makes 18 shots, or about 2.7 seconds a stroke at 0.15 each. The first
    // and third climb from 2.56 to 6.81, the middle one comes down from 7 to 2.75.
    for (float way = 0; way < High - Low; way += Step) {
      master->Shoot({x, stroke == 1 ? High - way : Low + way, wall.z});
      co_await Seconds(0.15);
    }
  }
  yindaoObj = EffectRecoveryManager::ShowAt(wall, EffectRecoveryManager::GetEffectObject("zhiyin_led_2"));
  co_await Seconds(0.3);
}

Routine NewerTrainUI::ToMoyuAndUp(Ref<NewerTrainGuider> master) {
  const Vec3 wall = PlaceOf("Wall");
  // The offset of 1.5 is that of the middle stroke, so she goes under at the foot of the ink that
  // she has just painted.
  co_await master->Swim({wall.x - 1.5f, Low, wall.z}, 1.5f);
  co_await master->Swim(PlaceOf("WallTop"), 1.5f);
  Debuger::Log("Master Arrive");
}

// She makes room on the wall before anybody comes.
Routine NewerTrainUI::WaitArrive(Ref<NewerTrainGuider> master, Ref<NewerTrainMonsterManager> doors) {
  co_await Seconds(0.5);
  const Running walk = master->Go(PlaceOf("Aside"));
  co_await Until([walk] { return walk.Done(); });
  // Go has left her looking along her walk, so she is turned only after it has ended.
  master->Object().SetEulerDegrees({0, 200, 0});
  doors->CreateEnemy();
}

// Whoever comes out of the huts.
Routine NewerTrainUI::StartEmeny(Ref<GuiderUI> ui, Ref<NewerTrainGuider> master) {
  // Both the node and its component have to be in the scene; unlike PlaceOf, this has nothing to
  // fall back on.
  const Ref<NewerTrainMonsterManager> doors = Lesson::Node("Doors")->Get<NewerTrainMonsterManager>();
  // Runs beside the talk, so she steps aside and the puppets come out while the player is still
  // reading. The fire button appears only after the talk.
  master->Run(WaitArrive(master, doors));
  co_await ui->ShowChooseUI(
      "做得不错，小伙子。现在需要动真格的了。拿起你的枪，<color=#FFB90F>消灭</color>前方的“<color=#FFB90F>直立机器人</"
      "color>”。");
  ui->BringIn("FightButton");
  ui->KeepHint();
  const auto show = [ui](int beaten) {
    if (beaten > 0) ui->HideHint();
    ui->ChangeTaskUI("任务：<color=#FFB90F>消灭靶位怪</color>", "<color=#FFB90F>消灭</color>前方所有的靶位怪。",
                     Format("机器人：{} / {}", beaten, NewerTrainMonsterManager::All));
  };
  // Called once by hand to fill in the present count, then by each kill. At 0 the hint stays; the
  // first kill takes it away.
  show(doors->KillNum());
  doors->Killed.Add(*ui, show);
  // A manager that is gone counts as finished, or this would wait for ever.
  co_await Until([doors] { return !doors || doors->IsComplete(); });
}

Routine TrainTaskUI::SetGameOver(Ref<GuiderUI> ui) {
  Debuger::Log("完成任务");
  GameCache::InitRobot(false);
  FightingUI::Instance->ReleaseSticks();
  FightingUI::Instance->HideAllUI();
  ui->View->TaskUI->Hide();
  WenziEffect::Show("任务完成", 60, 40);
  co_await Seconds(3);
  EnterMask::Show(false, false);
  co_await Seconds(0.5);
  Courses::NewCharacterSettlement();
  // Both have to be gone: a mask alone, or a window with what he got alone, still holds the
  // course.
  co_await Until([] { return !EnterMask::Instance && !GetItemUI::Instance; });  // he sees what it brought
}

}  // namespace

// The sex is set after LookOf and so holds whatever the row says, even when there is no row 300.
CharacterLook Courses::Instructor() {
  constexpr int Penny = 300, Woman = 2;
  CharacterLook look = LookOf(Penny);
  look.sex = Woman;
  return look;
}

Routine Courses::Train(Ref<GuiderUI> ui) {
  FightingUI& screen = *FightingUI::Instance;
  screen.HideAllUI();
  const Ref<NewerTrainGuider> master = NewerTrainGuider::Make(PlaceOf("Sky"));
  {
    // Ends with this block, before the walk begins, because the player then needs the camera
    // behind him again.
    const Shot shot;
    co_await master->BeginGuider();
    master->Face(GameCache::MainPlayer()->Position());
    co_await ui->ShowChooseUI("hi,欢迎你，新朋友。首先恭喜你已经正式加入了<color=#FFB90F>“甜果派”</color>一族。");
    co_await ui->ShowChooseUI("但不要高兴得太早，你需要训练基础的战斗技巧，才能上战场。");
    co_await ui->ShowChooseUI("现在先跟随我去<color=#FFB90F>打靶场</color>，证明自己的实力。");
    co_await Shot::Fly({-5.83f, 9.67f, 35.96f}, 1);
  }
  ui->lesson->Pitch(-30);
  co_await master->StartFightingUIAndCameraFlow(ui);

  co_await ui->ShowChooseUI("前面有一堵墙需要我们翻越，跟着我来<color=#FFB90F>变换形态</color>翻越墙体。");
  {
    // A second Shot, since StartFire turns and moves the camera itself. It is over before he gets
    // the stick for the climb.
    const Shot shot;
    co_await NewerTrainUI::StartFire(master);
  }
  // HideAllUI at the start took these away; they come back one by one as the lesson needs them.
  screen.UIRightJoy->Show();
  screen.UIFight->Show();
  ui->BringIn("ChangeButton");
  ui->ChangeTaskUI("任务：<color=#FFB90F>翻越障碍</color>",
                   "<color=#FFB90F>点击</color>变身按钮，<color=#FFB90F>变换形态</color>，翻越障碍。");
  ui->lesson->PointAt("Behind");
  // The marker and his changed shape are needed for the climb, so both stay until he has reached
  // the far side.
  co_await ui->lesson->Enters("Behind");
  ui->lesson->EndStep();
  if (NewerTrainUI::yindaoObj) NewerTrainUI::yindaoObj->SetActive(false);
  GameCache::MainPlayer()->rpcPlayerManager->ChangeToHuman(true);

  ui->lesson->Show("Enemies");
  co_await NewerTrainUI::StartEmeny(ui, master);
  co_await ui->ShowChooseUI(
      "作为一个新人，你干得还算不赖，是时候给予你最终的考验了。快到“<color=#FFB90F>实战训练场</"
      "color>”去迎接你的下一个挑战。");
  EnterMask::Show(false, false);
  co_await Seconds(0.4);
  GoCombat();
  co_await Seconds(60);  // the change of scene ends this
}

void Courses::GoCombat() {
  constexpr int Opponents = 4;
  RoomInfo& room = RoomInfo::MakeLocal(FightStyle::训练关卡2);
  const RoomUserInfo& own = room.AddSelf();
  // Runs over 2, 4, 6 and 8, which gives four opponents on even places. Each copies the player's
  // sex and equipment, so he meets his equals; the equipment is set before the weapon skills are
  // taken.
  for (int loc = 2; loc <= 2 * Opponents; loc += 2) {
    RoomUserInfo& seat = room.AddRobotRoomUser(loc);
    seat.name = Format("DTSPlayer{}", loc);
    seat.sex = own.sex;
    seat.UserEquips = own.UserEquips;
    seat.TakeWeaponSkills();
  }
  MapAction::EnterMap(nullptr, "Xinshou.Train2");
}

Routine Courses::Combat(Ref<GuiderUI> ui) {
  constexpr int Wanted = 6;
  const Ref<PlayerControllerManager> own = GameCache::MainPlayer();
  FightingUI::Instance->InitShizhanXunlianUI();
  // Starting at -1 lets the body run at least once. The wait stands in the loop's header, so a
  // `continue` passes through it too and each round takes a frame.
  for (int kills = -1; kills < Wanted; co_await NextFrame()) {
    ui->View->TaskUI->SetShow(!own->PlayerInfo->Hp->IsDie());  // who is down reads what hit him
    if (std::exchange(kills, own->PlayerInfo->PKill) == kills) continue;
    ui->ChangeTaskUI("任务：杀敌",
                     Format("这里是模拟实战的训练场，你需要击杀<color=#f55530>{}/{}</color>名敌人", kills, Wanted));
  }
  co_await TrainTaskUI::SetGameOver(ui);
}

// What the training brings, once.
void Courses::NewCharacterSettlement() {
  // Nobody waits for the reply; it is only logged, and a failure does not hold up the end of the
  // course.
  FightLinkUtil::Send("NewCharacterSettlement", Json::Of({}),
                      [](const Reply& reply) { Debuger::Log("NewCharacterSettlement:{}", reply ? "True" : "False"); });
}
