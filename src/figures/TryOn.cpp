/*
 * Draws a figure on a stage of its own into a texture, which the node's raw image shows. The
 * public calls only note what is wanted and then run LoadChaModel, which builds the stage if
 * needed and puts a plain model or, through Stand, a dressed character on it. ChangeAnimation goes
 * on to Present, which turns the stand and plays a gesture, a treasure or a scene for two. Guests,
 * effects and footprints belong to one presentation and are cleared by the next load.
 */
#include "figures/TryOn.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/GameCache.h"
#include "data/GameDelegateMgr.h"
#include "data/Item.h"
#include "engine/anim/animator.h"
#include "engine/render/renderers.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "figures/CharacterFigure.h"
#include "figures/EquipsController.h"
#include "figures/HairController.h"
#include "figures/SpecialAnimatorController.h"
#include "ui/EffectRecoveryManager.h"
#include "ui/RTTManager.h"

static const RegisterComponent<TryOn> registered;

namespace {

constexpr float PixelsPerUnit = 1.6f;  // sharp on screens of 1600 pixels and less
constexpr Vec3 Eye{-0.1f, 1.02f, 6.18f}, Ahead{0, 180, 0};
constexpr float FieldOfView = 30;
constexpr float Facing = -16, FromBehind = 150;  // degrees: a little turned, and with the back to the viewer
constexpr float DegreesPerPixel = 0.6f;
constexpr Vec3 BesideHim{-0.62f, 0, 0};
constexpr float FootApart = 0.1f, BetweenSteps = 0.22f, GoneBy = 1.6f;

constexpr const char* ChangeWeaponAnimation = "ChangeWeapon";  // from behind his back

// How somebody shows what he has just put on.
const char* GestureFor(const Item& item, const SceneObject& figure) {
  // A back piece with an emote of its own goes before the plain "Trunk" below. It is searched for
  // on the figure, so it must have been put on already.
  if (item.Is(TbItemSubType1::背饰))
    if (const auto special = figure.GetBelow<SpecialAnimatorController>(); special && special->Emote())
      return special->Emote();
  switch (static_cast<TbItemSubType1>(item.Subtype1)) {
    case TbItemSubType1::武器:
      return ChangeWeaponAnimation;
    case TbItemSubType1::头饰:
    case TbItemSubType1::头盔:
      return "Head";
    case TbItemSubType1::上衣:
    case TbItemSubType1::背饰:
    case TbItemSubType1::套装:
    case TbItemSubType1::护甲:
      return "Trunk";
    case TbItemSubType1::鞋子:
      return "Foot";
    case TbItemSubType1::足迹:
      return "FootEff";
    default:
      return "ToIdle";
  }
}

// What shows an item that nobody wears: a model that fills both hands, and how it is held; or one in his place.
struct ModelName {
  const char *held = nullptr, *alone = "";
};
// At most one of the two names is given: `held` keeps the figure and goes to Hold, `alone` becomes
// the bundle and replaces him.
ModelName LoadModelName(int item) {
  switch (static_cast<Item_ID>(item)) {
    case Item_ID::金币:
      return {"Gold_Skin"};
    case Item_ID::钻石:
      return {"zuanshi_Skin"};
    case Item_ID::Bingo球:
      return {"binggoqiu_Skin"};
    case Item_ID::军备锤:
      return {.alone = "Model/Models/BoxNpc.rs"};  // the chest that they open
    default:
      return {};
  }
}

// Body and headwear have separate animators, so both get the trigger to move together.
void Play(const Ref<SceneObject>& figure, AnimName trigger) {
  if (const Ref<Animator> body = figure ? figure->GetBelow<Animator>() : nullptr) body->Trigger(trigger);
  if (const Ref<HairController> hair = figure ? figure->GetBelow<HairController>() : nullptr) hair->SetTrigger(trigger);
}

}  // namespace

void TryOn::OnCreated() {
  static int count = 0;
  // RTTManager finds a stage by its name, so each instance takes a new number: "TryOn1", "TryOn2".
  stage = Format("TryOn{}", ++count);
  GameDelegateMgr::RegEquipChange(*this, [this] {
    // Somebody else's look and a plain model don't depend on what the player wears.
    if (own && bundle.empty()) LoadChaModel();
  });
}

void TryOn::OnStarted() {
  if (!model.empty()) ShowModel(model);
}

// What was asked for while the node was hidden is made now, as LoadChaModel turned it away then.
void TryOn::OnEnabled() { LoadChaModel(); }

void TryOn::OnDisabled() {
  prints.Stop();
  RTTManager::DestroyUnit(stage);
}

void TryOn::Show() {
  asked = own = true, tries.clear(), bundle.clear();
  LoadChaModel();
}

void TryOn::Show(const CharacterLook& someone) {
  // With `own` false, Look starts from the copy in `worn` and changes of the player's outfit are
  // ignored.
  asked = true, own = false, tries.clear(), bundle.clear();
  worn = someone;
  LoadChaModel();
}

void TryOn::ShowModel(const std::string& next) {
  asked = true, tries.clear(), bundle = next;
  LoadChaModel();
}

void TryOn::ChangeAnimation(int changeID) {
  const Item* const item = Item::GetItemByID(changeID);
  // With `keeps`, a hat and then shoes are both worn. A whole suit, or a number without an item
  // such as Unarmed, starts the list afresh.
  if (!keeps || !item || item->Is(TbItemSubType1::套装)) tries.clear();
  // Pushed even when no item has this number, because Stand reads the last entry to recognise
  // Unarmed.
  tries.push_back(changeID);
  bundle = LoadModelName(changeID).alone;
  LoadChaModel();
  // While the node is hidden or the model couldn't be made there may be nobody to present it on.
  if (item && _playerModel && bundle.empty()) Present(*item);
}

// Each kind of weapon has its way; without one he waves.
void TryOn::Greet() {
  const Item* const weapon = Item::GetItemByID((own ? CharacterLook::Own() : worn).worn.WeaponID);
  // Counts the families from 1, beginning with 机枪: a Subtype2 two above it gives 3. Without a
  // weapon it is 0. The hair below takes the Subtype2 itself.
  const int kind = weapon ? weapon->Subtype2 - static_cast<int>(TbItemSubType2::机枪) + 1 : 0;
  if (const Ref<Animator> body = _playerModel ? _playerModel->GetBelow<Animator>() : nullptr)
    body->Set("DZHWeapon", kind);
  if (const Ref<HairController> hair = _playerModel && weapon ? _playerModel->GetBelow<HairController>() : nullptr)
    hair->SetDZHArmsType(weapon->Subtype2);
  Play(_playerModel, "DaZhaoHu");
}

void TryOn::LoadChaModel() {
  // The request stays in the fields, so OnEnabled can carry it out later.
  if (!asked || !Object().Active()) return;
  prints.Stop();
  // The routine is stopped first, so that it adds no print to the list being emptied. These
  // objects come from EffectRecoveryManager and are switched off, not destroyed.
  for (const Ref<SceneObject>& print : std::exchange(left, {}))
    if (print) print->SetActive(false);
  if (!stand) {
    stand = SceneObject::Make("Stand");
    // A node of 420 by 480 gets a texture of 672 by 768.
    const Vec2 size = Object().GetRect()->Size() * PixelsPerUnit;
    const auto picture = RTTManager::CreateUnit(stage, Truncate(size.x), Truncate(size.y), Eye, Ahead, stand);
    RTTManager::GetUnit(stage)->RTTCamera()->fieldOfView = FieldOfView;
    stand->SetLocalEuler({0, Facing, 0});
    Object().GetOrAdd<RawImage>()->SetTexture(picture);
  }
  for (const Ref<SceneObject>& guest : {partner, held})
    if (guest) guest->DestroyNow();
  if (bundle.empty()) return Stand(Look());
  if (_playerModel) _playerModel->DestroyNow();
  // No character has this sex, so the next Stand builds a new one instead of trying to dress the
  // plain model.
  sex = 0;
  CharacterModel::MakePlain(bundle, [this](Ref<SceneObject> model) {
    _playerModel = model;
    if (model) model->SetParent(stand, Keep::Local);
  });
}

CharacterLook TryOn::Look() const {
  CharacterLook look = own ? CharacterLook::Own() : worn;
  // Applied in the order of trying, each on top of the look so far.
  for (const int item : tries) look = look.With(item);
  return look;
}

void TryOn::Stand(CharacterLook look) {
  // Nobody shows his new shoes with a cannon in his arms.
  const int tried = tries.empty() ? 0 : tries.back();
  const Item* const item = Item::GetItemByID(tried);
  // With 0 there is no item, so he keeps his weapon; Unarmed takes it away.
  if (tried == Unarmed || (item && !item->Is(TbItemSubType1::武器))) look.worn.WeaponID = 0;
  // The same body only changes its clothes, which keeps the figure and its place; the other sex
  // needs a new one.
  if (_playerModel && sex == look.sex) return CharacterFigure::ChangeEquip(*_playerModel, look);
  if (_playerModel) _playerModel->DestroyNow();
  sex = look.sex;
  CharacterModel::Make(*this, look, [this](Ref<SceneObject> made) {
    _playerModel = made;
    if (made) made->SetParent(stand, Keep::Local);
  });
}

void TryOn::Present(const Item& item) {
  const bool behind = item.Is(TbItemSubType1::背饰) || item.Is(TbItemSubType1::背包) || item.Is(TbItemSubType1::足迹);
  // Also undoes what a finger turned.
  Tween::RotateLocal(stand, {0, behind ? FromBehind : Facing, 0}, 0.4f);
  // The figure may be the one that an earlier scene for two moved aside.
  _playerModel->SetLocalPosition(Vec3(0));
  if (const char* const treasure = LoadModelName(item.ID).held) return Hold(treasure);
  if (item.JHNameEffs.empty()) {
    Play(_playerModel, GestureFor(item, *_playerModel));
    if (item.Is(TbItemSubType1::足迹)) prints = Run(LeavePrints(item.ID));
    return;
  }
  PlayJHAnimation(_playerModel, item, 0);
  if (item.JHNameEffs.size() < 2) return;
  // Who joins in is of the other sex and has the same skin and eyes, in what everybody begins with.
  CharacterLook other = own ? CharacterLook::Own() : worn;
  // Turns 1 into 2 and 2 into 1.
  other.sex = 3 - sex;
  other.worn = {};
  // The rows 101 and 102 hold what each sex begins with; without a row the partner's outfit stays
  // empty.
  if (const Hero* const start = GameCache::HeroDatas.Find(100 + other.sex))
    other.worn = {.TireID = start->TireId, .ClothID = start->ClothId, .ShoesID = start->ShoesId};
  other.body = other.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  CharacterModel::Make(*this, other, [this](Ref<SceneObject> made) {
    partner = made;
    if (made) made->SetParent(stand, Keep::Local);
  });
  _playerModel->SetLocalPosition(BesideHim);
  // Without a partner he plays his part alone, standing to the side.
  if (!partner) return;
  partner->SetLocalPosition(-BesideHim);
  PlayJHAnimation(partner, item, 1);
}

void TryOn::PlayJHAnimation(const Ref<SceneObject>& who, const Item& JHItem, size_t jhIndex) {
  Debuger::Log("Item:{}------jhIndex:{}", JHItem.Name, jhIndex);
  // The index must be within JHNameEffs: Present checks that there is one entry before it passes
  // 0, and two before it passes 1.
  const JHNameAndEff& part = JHItem.JHNameEffs[jhIndex];
  if (const Ref<EquipsController> hands = who->Get<EquipsController>()) hands->StandReady();
  Play(who, AnimName(std::string_view(part.JHName)));
  for (const int art : part.JHEffs)
    if (const Ref<SceneObject> effect = EffectRecoveryManager::GetEffectObject(ArtUrl(art))) {
      Debuger::Log("创建交互特效：{}", ArtUrl(art));
      // Noted so that the next load can switch it off, together with the footprints.
      left.push_back(EffectRecoveryManager::ShowOn(who, effect, Vec3(0)));
    }
}

void TryOn::Hold(const char* treasure) {
  const Ref<Animator> person = _playerModel->GetBelow<Animator>();
  // One name serves twice: "Gold_Skin" is the model's file and also the trigger. The callback uses
  // `person` by reference, so it has to run before Hold returns.
  CharacterModel::MakePlain(Format("Model/Models/{}.rs", treasure), [&](Ref<SceneObject> model) {
    held = model;
    if (model) model->SetParent(person->Object(), Keep::Local);
  });
  person->Trigger(AnimName(treasure));
}

// Under feet that run on the spot, the ground goes by.
Routine TryOn::LeavePrints(int footprint) {
  const Item* const item = Item::GetItemByID(footprint);
  const std::string effect = item ? ArtUrl(item->Model) : "";
  // The sign flips each time, so prints fall at 0.1 and -0.1 in turn. The loop has no end of its
  // own: it runs until `prints` is stopped or the check below fails.
  for (float side = FootApart;; side = -side) {
    co_await Seconds(BetweenSteps);
    const Ref<SceneObject> print = EffectRecoveryManager::GetEffectGameObject(effect, Colour(1, 1, 1, 1));
    // Looked at after the wait, since the stand can go in the meantime.
    if (!print || !stand) co_return;
    left.push_back(EffectRecoveryManager::ShowOn(stand, print, {side, 0.02f, 0}));
    // Each print slides back 1.6 units in a second at an even speed, which looks like walking.
    Tween::MoveLocal(print, {side, 0.02f, -GoneBy}, 1).Ease(Linear);
  }
}

void TryOn::OnDrag(const PointerEvent& event) {
  // A move of 100 pixels takes 60 degrees off the present angle.
  if (stand) stand->SetLocalEuler({0, stand->LocalEuler().y - event.moved.x * DegreesPerPixel, 0});
}
