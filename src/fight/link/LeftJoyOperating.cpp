#include "fight/link/LeftJoyOperating.h"

#include "core/Debuger.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/RoomInfo.h"
#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/physics/colliders.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/buffs/PlayerBuffController.h"
#include "fight/camera/FlyController.h"
#include "fight/fighter/FighterLife.h"
#include "fight/fighter/JiJiaControl.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/fighter/RPCPlayerManager.h"
#include "fight/flow/IMode.h"
#include "fight/flow/ScenesManager.h"
#include "fight/link/FighterMessages.h"
#include "fight/link/SharedInk.h"
#include "fight/model/AnimationEventController.h"
#include "fight/model/AnimatorController.h"
#include "fight/model/AppendObjectController.h"
#include "fight/paint/QXFightRange.h"
#include "fight/skills/BaseSkill.h"
#include "fight/skills/SkillKinds.h"
#include "fight/skills/SkillServers.h"
#include "ui/UITool.h"

LeftJoyOperating::LeftJoyOperating(PlayerControllerManager& fighter) : pcm(fighter), body(&fighter.Object()) {}

void LeftJoyOperating::MessageByFrameByteArray(double time, const UpProtocolItem& state) {
  playout.Take(time, state, Clock());
}

bool LeftJoyOperating::IsCarried() const {
  return pcm.PlayerInfo->Hp->IsDie() || (pcm.flyController && pcm.flyController->IsFly);
}

// Another client stops running it, perhaps for this one to begin: its last ink stays.
LeftJoyOperating::~LeftJoyOperating() {
  LayInk();
  for (const Ref<SceneObject>& one : inside)
    if (one && body) Physics::SetPairIgnored(body, one, false);
}

void LeftJoyOperating::LayInk() {
  for (const auto& [time, message] : std::exchange(actions, {}))
    if (const auto ink = std::dynamic_pointer_cast<InkMessage>(message)) SharedInk::Take(*ink, *pcm.PlayerInfo);
}

// Who lets go of his trigger may shoot just then, and has done so.
static bool IsShot(const BaseMessage& message) {
  const auto* const step = dynamic_cast<const SkillMessage*>(&message);
  const Skill* const row =
      step && step->CSkillState != SkillState::结束 ? SkillServers::GetSkillByID(step->SkillID) : nullptr;
  return row && static_cast<SkillTypes>(row->SkillType) == SkillTypes::普通攻击;
}

void LeftJoyOperating::Update() {
  constexpr double OldNews = 1;  // seconds
  if (!pcm.PlayerInfo->ORoomUserInfo) return;
  if (pcm.PlayerInfo->Hp->IsReliving()) playout.Arrive();
  const auto view =
      playout.GetNextPosition(Clock(), pcm.Position(), [this](const UpProtocolItem& state) { Reach(state); });
  if (!view) return;
  const auto isDue = [this](const auto& action) { return action.first <= playout.Shown(); };
  while (!actions.empty() && isDue(actions.front())) {
    const auto [time, message] = actions.front();
    actions.pop_front();
    // After a loss, or a frame that took long, the shots of seconds don't fly at once: the last one tells what he does.
    // What was thrown or put down is still there.
    const bool isOld =
        playout.Shown() - time > OldNews && IsShot(*message) &&
        std::ranges::any_of(actions, [&](const auto& next) { return isDue(next) && IsShot(*next.second); });
    if (!isOld) Guarded("fight message", [&] { Act(message); });
  }
  const Ground ground = CurLeftJoyMessage.isNoInk ? NoInk : CurLeftJoyMessage.isEnemyInk ? EnemyInk : OwnInk;
  pcm.PlayerInfo->PlayerMode->UpdateSpeed(ground);
  if (!IsCarried()) Place(*view);
  GoThroughOthers();
}

// Its frames put it where they like: whom it walks into here isn't pushed away by that.
void LeftJoyOperating::GoThroughOthers() {
  constexpr float Height = 2, Apart = 0.05f;
  for (const auto& [id, fighter] : GameCache::playerDic) {
    if (!fighter || !fighter->PlayerInfo->RunsHere()) continue;
    SceneObject& other = fighter->Object();
    const auto known = std::ranges::find(inside, &other, [](const Ref<SceneObject>& one) { return one.Get(); });
    const Vec3 way = other.Position() - body->Position();
    const float touching = pcm.mCharactrerController->radius + fighter->mCharactrerController->radius;
    const bool meets =
        std::abs(way.y) < Height && glm::length(Vec2(way.x, way.z)) < touching + (known == inside.end() ? 0 : Apart);
    if (meets == (known != inside.end())) continue;
    Physics::SetPairIgnored(body, &other, meets);
    meets ? void(inside.emplace_back(&other)) : void(inside.erase(known));
  }
}

void LeftJoyOperating::Place(const Playout::View& view) {
  constexpr float Walks = 0.4f;  // metres a second
  SceneObject& body = pcm.Object();
  if (!Near(body.Position(), view.place)) pcm.mCharactrerController->Teleport(view.place);
  body.SetRotation(AngleAxis(view.heading, Up));
  const float turned = std::remainder(view.figureHeading - view.heading, 360.0f);
  pcm.appendObjectController->PersonObject->SetLocalEuler({0, std::abs(turned) > 4 ? turned : 0, 0});

  RPCPlayerManager& legs = *pcm.rpcPlayerManager;
  const float climbs = CurLeftJoyMessage.JumpState() == SkyType::爬墙 ? view.velocity.y : 0;
  const Vec2 way(glm::dot(view.velocity, body.RightAxis()), glm::dot(view.velocity, body.ForwardAxis()) + climbs);
  if (!pcm.IsOnline || glm::length(way) < Walks) {
    if (legs.isMove) legs.LeftEnd();
    return;
  }
  legs.LeftStart(way);
  pcm.AnimatorController->SetSpeed(CurLeftJoyMessage.JumpState() == SkyType::地面 ? Normalise(way) : Vec2(0));
}

// What it does, it does where it did it.
void LeftJoyOperating::Reach(const UpProtocolItem& state) {
  const UpProtocolItem before = std::exchange(CurLeftJoyMessage, state);
  pcm.pState = state.PState;
  pcm.isFish = state.isFish;
  pcm.isNoInk = state.isNoInk;
  pcm.isEnemyInk = state.isEnemyInk;
  pcm.MoveAngle = state.MoveAngle;
  PlayerInfo& info = *pcm.PlayerInfo;
  if (pcm.life->IsOut()) return;
  if (state.IsFlyInMiniMap() && state.SMsgIdx != before.SMsgIdx) {
    info.IsFlying = true;
    pcm.flyController->SetEnabled(true);
    return pcm.flyController->Fly(state.FlyToPos);
  }
  if (IsCarried()) return;
  ChangeForm(state.isFish ? SelfMode::墨鱼 : SelfMode::人形);
  const bool slides = state.Action() == SkillState::滑梯;
  if (slides != std::exchange(info.IsSliding, slides)) {
    if (slides)
      pcm.Run(pcm.AnimatorController->WaitToSetSlide());
    else
      pcm.AnimatorController->SetSlide(false);
  }
  if (state.JumpState() != before.JumpState()) Jump(state.JumpState());
  if (state.Action() == SkillState::开始) RaiseWeapon();
}

// While it charges, its weapon follows what it aims at. The shot is a message.
void LeftJoyOperating::RaiseWeapon() {
  if (!SkillKind::Of(CurLeftJoyMessage.MsgSEnum).shot.charges || GameCache::IsRobot(pcm.PlayerInfo->UserId)) return;
  constexpr float Far = 1000;
  const int pitch = CurLeftJoyMessage.AttackAngleY - UpProtocolItem::FlatAim;
  const Vec3 aim = pcm.ReCountEndPos(pcm.Position(), Far, pcm.Object().ForwardAxis(), pitch);
  if (const Ref<JiJiaControl> mech = pcm.appendObjectController->jijiaControll) return mech->JijiaBone_XuanZhuang(aim);
  pcm.AnimatorController->animationEventController->BeginIKRotation(aim - pcm.Position());
}

// Messages come in their order, and late ones at once. After a lost link the ink of minutes comes together: it lies
// where it does whenever it is laid, and each stamp counts.
void LeftJoyOperating::ISFMessageOne(double time, std::shared_ptr<BaseMessage> message) {
  constexpr size_t Many = 100, Most = 500;
  const auto ink = std::dynamic_pointer_cast<InkMessage>(message);
  if (ink && actions.size() >= Many) return SharedInk::Take(*ink, *pcm.PlayerInfo);
  if (actions.size() < Most) actions.emplace_back(time, std::move(message));
}

// The buff of a spring trap bears its number: who didn't see it spring takes it away. Each fighter counts his own.
static void TakeTrap(int number, Vec3 caught) {
  constexpr float Near = 5;
  for (const Ref<BaseBombController>& trap : std::vector(ScenesManager::BuffBaseBombs))
    if (trap->BaseBombID == number && glm::distance(trap->Position(), caught) < Near) {
      Debuger::Log("别人触发，移除:{}", number);
      trap->DoSkillActEnd();
    }
}

void LeftJoyOperating::Act(const std::shared_ptr<BaseMessage>& message) {
  if (const auto step = std::dynamic_pointer_cast<SkillMessage>(message)) return StartSkill(step);
  if (const auto ink = std::dynamic_pointer_cast<InkMessage>(message)) return SharedInk::Take(*ink, *pcm.PlayerInfo);
  if (const auto drop = std::dynamic_pointer_cast<RobotDyeInkMessage>(message))
    return LibsDyeInk::DyeInk(*pcm.PlayerInfo, "Stutterer_1", drop->Pos, 1);
  if (const auto deed = std::dynamic_pointer_cast<DeedMessage>(message))
    return IMode::HearOf(*pcm.PlayerInfo, deed->numbers);
  if (std::dynamic_pointer_cast<SeenMessage>(message)) return pcm.appendObjectController->SetRimColor(true);
  const Ref<PlayerBuffController> buffs = pcm.playerBuffController;
  if (const auto buff = std::dynamic_pointer_cast<BuffMessage>(message)) {
    const auto type = static_cast<BuffType>(buff->buffType);
    if (buff->buffstatue == BuffStatue::开始) {
      if (IMode::Instance) IMode::Instance->Hear(*pcm.PlayerInfo, *buff);
      TakeTrap(buff->buffIndexInList, pcm.Position());
      buffs->AddBuffFromNet(buff->BuffID, type, buff->buffIndexInList);
    } else {
      buffs->RemoveBuffFromeNet(buff->BuffID, type, buff->buffIndexInList);
    }
  }
  if (const auto change = std::dynamic_pointer_cast<BuffBreakMessage>(message))
    for (const auto& [id, fighter] : GameCache::playerDic)
      if (fighter && fighter->PlayerInfo->ORoomUserInfo &&
          fighter->PlayerInfo->ORoomUserInfo->Loc() == change->beBreakIDLoc)
        fighter->playerBuffController->BreakOfUpdateBuffFromNet(
            static_cast<BuffType>(change->buffType), change->buffIndexInList, change->newValue, change->buffID);
}

std::shared_ptr<BaseSkill> LeftJoyOperating::Find(int skillId) const {
  for (const auto& skill : {pcm.attackSkill, pcm.grenadeSkill, pcm.activeSkill, pcm.changeGunSkill, pcm.jijiaSkill})
    if (skill && skill->Data.ID == skillId) return skill;
  return nullptr;
}

static const Item* WeaponWith(int skill) {
  const auto weapon = std::ranges::find_if(
      GameCache::Items, [skill](const Item& item) { return item.SkillID1 == skill && item.Is(TbItemSubType1::武器); });
  return weapon == GameCache::Items.end() ? nullptr : &*weapon;
}

// It may still be changing its weapon here, have the next one already, or have got a skill that only its own client
// knows of.
void LeftJoyOperating::StartSkill(const std::shared_ptr<SkillMessage>& step) {
  if (pcm.PlayerInfo->Hp->IsDie()) return;
  std::shared_ptr<BaseSkill> skill = Find(step->SkillID);
  if (!skill) {
    pcm.CutSkills();
    skill = Find(step->SkillID);
  }
  const Skill* const row = skill ? nullptr : SkillServers::GetSkillByID(step->SkillID);
  if (row) {
    if (static_cast<SkillTypes>(row->SkillType) != SkillTypes::普通攻击)
      UITool::SetSkillInfo(pcm, row->ID);
    else if (const Item* const weapon = WeaponWith(row->ID))
      pcm.ChangeAttackSkill(*weapon);
    skill = Find(row->ID);
  }
  if (!skill) return LogWarning("{} has no skill {}", pcm.PlayerInfo->UserId, step->SkillID);
  skill->DoAction(step);
  // Only his own client counts his energy.
  if (skill->Data.SkillType == static_cast<int>(SkillTypes::大招) && step->CSkillState == SkillState::开始)
    pcm.PlayerInfo->Energy.Cur = 0;
}

void LeftJoyOperating::ChangeForm(SelfMode form) {
  if (form != pcm.PlayerInfo->Form()) pcm.rpcPlayerManager->ChangeModeStart(form);
}

// A frame tells of every tenth of a second: the landing may be missing, and so may the start.
void LeftJoyOperating::Jump(SkyType jump) {
  AnimatorController& body = *pcm.AnimatorController;
  const bool rises = jump == SkyType::上升, flies = jump == SkyType::滞空;
  if (rises) pcm.OtherPlayerJump();
  if (flies) body.SetJumpSky();
  if (!rises && !flies && (body.IsJumping() || pcm.rpcPlayerManager->skyType == SkyType::滞空)) body.SetJumpDown(false);
  pcm.rpcPlayerManager->skyType = flies ? SkyType::滞空 : SkyType::结束;
}
