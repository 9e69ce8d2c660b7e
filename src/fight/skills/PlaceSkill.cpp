// Things that a fighter sets down before him: mines, traps, turrets. Each has a number, by which every client knows it.
#include "core/Debuger.h"
#include "core/SettingUtil.h"
#include "engine/physics/physics.h"
#include "fight/bombs/BaseBombController.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"
#include "fight/model/AnimatorController.h"
#include "fight/skills/HandBombSkill.h"

// The state of a message drives a thing's life: 开始 takes it in hand and plays the move, 释放 sends
// it off, 持续 lets it act and 结束 ends it. SkillMsgIdx ties these messages to one controller in
// BaseBombDic, so it must be the same on each client.
class PlaceSkill : public HandBombSkill {
 public:
  using HandBombSkill::HandBombSkill;
  void RemoveAction() override;
  void DoAction(const std::shared_ptr<SkillMessage>& message) override;

 protected:
  void Number(SkillMessage& message) override;
  void CreateController(const std::shared_ptr<SkillMessage>& start) override;
  virtual void BeginAct(const std::shared_ptr<SkillMessage>& release);
  void Hold(int number);  // a new one
  void SetDown(const std::shared_ptr<SkillMessage>& start);
  void Prune();
  // Counts up and is never set back, so 1000 is followed by 1001 even when the first thing is long
  // gone.
  int dicIndex = 1000;                               // of the next one
  // Hold appends at the back; both ways of making room rely on this and take the front.
  std::vector<Ref<BaseBombController>> BaseBombDic;  // those that are out, oldest first

 private:
  Vec3 PlaceAhead() const;
  Ref<BaseBombController> Find(int number);
};

// Gates are made and numbered when they stand. Where there is no room for one more, who sets it down ends the oldest.
class TransferSkill : public PlaceSkill {
 public:
  using PlaceSkill::PlaceSkill;

 private:
  void Number(SkillMessage& message) override;
  void CheckIsFullStorage();
  // The start of a gate only plays the move. Nothing is in hand yet, as the controller comes with
  // the release.
  void CreateController(const std::shared_ptr<SkillMessage>& start) override { SetDown(start); }
  void BeginAct(const std::shared_ptr<SkillMessage>& release) override;
};

static const BaseSkill::Is<PlaceSkill> registered("PlaceSkill");
static const BaseSkill::Is<TransferSkill> gates("TransferSkill");

namespace {

// How a kind is set down: metres from its fighter, how near a wall counts, and how long he stands there afterwards.
struct Placing {
  SkillEnums kind;
  float ahead, aside, wall, stands;
};
// A negative aside is to the left: an ink mine lies 0.45 metres ahead and 0.15 to the left. The
// first row also serves kinds that have none, such as turrets, so it must stay first.
constexpr Placing Placings[] = {{SkillEnums::PlaceItem, 0.71f, 0, 0.5f, 0.5f},
                                {SkillEnums::InkMine, 0.45f, -0.15f, 0.5f, 1},
                                {SkillEnums::Transfer, 1, 0, 1, 0}};

const Placing& PlacingOf(const Skill& row) {
  const auto own = std::ranges::find(Placings, static_cast<SkillEnums>(row.SkillEnum), &Placing::kind);
  return own == std::end(Placings) ? Placings[0] : *own;
}

}  // namespace

void PlaceSkill::Prune() {
  // Things end on their own as well, so the list can hold dead entries. What goes is what is gone,
  // is inactive, or neither belongs to this skill nor is below its fighter.
  std::erase_if(BaseBombDic, [this](const Ref<BaseBombController>& bomb) {
    return !bomb || !bomb->Object().Active() || !(bomb->IsOf(*this) || bomb->Object().IsBelow(pcm->Object()));
  });
}

Ref<BaseBombController> PlaceSkill::Find(int number) {
  // Pruning first removes empty references, so the search may look into each entry.
  Prune();
  const auto found = std::ranges::find_if(
      BaseBombDic, [number](const Ref<BaseBombController>& bomb) { return bomb->BaseBombID == number; });
  return found == BaseBombDic.end() ? nullptr : *found;
}

void PlaceSkill::DoAction(const std::shared_ptr<SkillMessage>& message) {
  // Only the running client gives numbers, and does so before the message is handed on; the others
  // use the number they receive.
  if (pcm->PlayerInfo->RunsHere()) Number(*message);
  pcm->AddSkillMsgToCache(message);
  switch (message->CSkillState) {
    case SkillState::开始:
      CreateController(message);
      break;
    case SkillState::释放:
      BeginAct(message);
      break;
    case SkillState::持续:
      // A message for a thing that is already gone finds nothing and has no effect.
      if (const auto bomb = Find(message->SkillMsgIdx)) bomb->DoSkillActOn(*message);
      break;
    case SkillState::结束:
      if (const auto bomb = Find(message->SkillMsgIdx)) {
        // It leaves the list before it ends, so its end can't meet it there again.
        std::erase(BaseBombDic, bomb);
        bomb->DoSkillActEnd();
      }
      break;
    default:
      break;
  }
  BaseSkill::DoAction(message);
}

void PlaceSkill::Number(SkillMessage& message) {
  // Later messages keep the number they carry; the release gets it by being a copy of the start.
  if (message.CSkillState == SkillState::开始) message.SkillMsgIdx = dicIndex++;
}

void PlaceSkill::CreateController(const std::shared_ptr<SkillMessage>& start) {
  Prune();
  // A SkillObjMax of 0 or less sets no limit. With 3 allowed and 3 out, the oldest ends and the
  // new one makes 3 again. Each client does this by itself on the start, without a message of its
  // own.
  if (Data.SkillObjMax > 0 && static_cast<int>(BaseBombDic.size()) >= Data.SkillObjMax) {
    const Ref<BaseBombController> oldest = BaseBombDic.front();
    BaseBombDic.erase(BaseBombDic.begin());
    oldest->DoSkillActEnd();
  }
  Hold(start->SkillMsgIdx);
  SetDown(start);
}

void PlaceSkill::Hold(int number) {
  Data.SetProperty(*pcm);
  TakeInHand();
  // If nothing came to hand, nothing is listed, and later messages with this number find no thing.
  if (throwCollider) {
    throwCollider->BaseBombID = number;
    BaseBombDic.push_back(throwCollider);
  }
  Debuger::Log("----SkillMsgIdx:{}", number);
}

void PlaceSkill::SetDown(const std::shared_ptr<SkillMessage>& start) {
  Swing([move = Data.GetPlaceItemName()](AnimatorController& body,
                                         std::function<void()> placed) { body.PlaceSkill(move, std::move(placed)); },
        [this, start] {
          // Each client plays the move, but only the running one turns its end into a release; the
          // others wait for that message.
          if (!pcm->PlayerInfo->RunsHere()) return;
          // A copy, because the start message must keep its state.
          const auto release = std::make_shared<SkillMessage>(*start);
          release->CSkillState = SkillState::释放;
          release->StartPos = PlaceAhead();
          DoAction(release);
        });
}

// Before the fighter or at the wall there, on the ground.
Vec3 PlaceSkill::PlaceAhead() const {
  const SceneObject& body = pcm->Object();
  const Placing& way = PlacingOf(Data);
  const Vec3 ahead = body.ForwardAxis();
  Vec3 place = body.Position() + ahead * way.ahead + body.RightAxis() * way.aside;
  // The point on the wall replaces the whole place, the step aside included.
  if (const Hit wall = Physics::Ray(body.Position() + Up * 0.3f, ahead, way.wall, SettingUtil::floorRayLayer))
    place = wall.point;
  // From half a metre up and one metre long, the ray finds ground up to half a metre above or
  // below. Otherwise the place stays as it was.
  const Hit ground = Physics::Ray(place + Up * 0.5f, -body.UpAxis(), 1, SettingUtil::floorRayLayer);
  return ground ? ground.point : place;
}

void PlaceSkill::BeginAct(const std::shared_ptr<SkillMessage>& release) {
  // He stands still for the row's time even if the thing is no longer found.
  WaitSkillOver(PlacingOf(Data).stands);
  if (const Ref<BaseBombController> bomb = Find(release->SkillMsgIdx)) Send(*bomb, release);
}

void PlaceSkill::RemoveAction() {
  Prune();
  // The list is emptied before the things are switched off, so nothing that follows from this can
  // change what the loop walks over.
  for (const Ref<BaseBombController>& bomb : std::exchange(BaseBombDic, {})) bomb->Object().SetActive(false);
  HandBombSkill::RemoveAction();
}

// Runs before the release is handed on, so the end of the oldest gate goes out ahead of the new
// one. That end passes through here again and returns at the first line.
void TransferSkill::Number(SkillMessage& message) {
  if (message.CSkillState != SkillState::释放) return;
  message.SkillMsgIdx = dicIndex++;
  message.PlayerDirction = pcm->Object().EulerDegrees();
  CheckIsFullStorage();
}

void TransferSkill::CheckIsFullStorage() {
  Prune();
  // With 2 allowed, the third gate ends the first. The test for empty guards front() when
  // SkillObjMax is 0.
  if (BaseBombDic.empty() || static_cast<int>(BaseBombDic.size()) < Data.SkillObjMax) return;
  const std::shared_ptr<SkillMessage> end = Message(SkillState::结束);
  end->SkillMsgIdx = BaseBombDic.front()->BaseBombID;
  DoAction(end);
}

// The base expects to find the controller by its number, so it has to be made and listed first.
void TransferSkill::BeginAct(const std::shared_ptr<SkillMessage>& release) {
  Hold(release->SkillMsgIdx);
  PlaceSkill::BeginAct(release);
}
