/*
 * Dresses a figure place by place, with a Worn record for what hangs there. The Change calls and
 * WearArmour share Put, which makes the new piece, removes the old parts, lets PutOn hang the new
 * ones on the bones of the same name, and has Settle hide the plain shapes they cover. What the
 * head wears also supplies mHairController. Hair type and colours are remembered here, so that
 * GenerateTire can hand them to the next hat.
 */
#include "figures/ClothesController.h"

#include <map>

#include "core/BundleStore.h"
#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "engine/assets/bundle.h"
#include "engine/render/renderers.h"
#include "figures/ClothData.h"
#include "figures/PersonColorController.h"
#include "ui/CharacterModel.h"

namespace {

constexpr std::string_view Head = "Look";
constexpr Colour White{1, 1, 1, 1};

std::shared_ptr<SceneObject> OnHead(const std::string& name) {
  std::shared_ptr<Bundle>& all = GameCache::TiresAssetBundle;
  // Opened at the first need and kept in GameCache for later pieces; a failed opening is tried
  // again at the next call.
  if (!all) all = BundleStore::Open("Model/Tires/Tires.rs");
  return all && all->Has(name) ? all->Load<SceneObject>(name) : nullptr;
}

std::shared_ptr<SceneObject> GetClothesAsset(const Item& cItem) {
  const std::string name = ArtUrl(cItem.Model);
  const auto from = [&](const char* folder) -> std::shared_ptr<SceneObject> {
    const std::shared_ptr<Bundle> bundle = BundleStore::Open(Format("Model/{}/{}.rs", folder, name));
    return bundle ? bundle->Load<SceneObject>() : nullptr;
  };
  switch (static_cast<TbItemSubType1>(cItem.Subtype1)) {
    case TbItemSubType1::头饰:
    case TbItemSubType1::头盔:
      return OnHead(name);
    case TbItemSubType1::上衣:
      return from("Cloths");
    case TbItemSubType1::鞋子:
      return from("Shoes");
    case TbItemSubType1::背饰:
    case TbItemSubType1::背包:
    case TbItemSubType1::护甲:
      return from("Pendants");
    default:
      return nullptr;
  }
}

// Who holds no weapon is in the lobby.
HairAnimationType TypeFor(int weaponID) {
  using enum TbItemSubType2;
  if (weaponID == 0) return HairAnimationType::主城;
  const Item* const weapon = Item::GetItemByID(weaponID);
  if (!weapon) Debuger::Log("找不到武器，头发动作默认设置为机枪");
  // An id without an item counts as 机枪, which falls to the default below and gives 同机枪.
  switch (weapon ? static_cast<TbItemSubType2>(weapon->Subtype2) : 机枪) {
    case 狙击枪:
      return HairAnimationType::狙击枪;
    case 刷子:
      return HairAnimationType::刷子;
    case 加特林:
      return HairAnimationType::加特林;
    case 榴弹枪:
      return HairAnimationType::榴弹炮;
    case 毛笔:
      return HairAnimationType::笔刷;
    default:
      return HairAnimationType::同机枪;
  }
}

void Dye(SceneObject& piece, const ClothData& colours) {
  for (const Ref<MeshVisual>& part : piece.AllBelow<MeshVisual>())
    for (const auto& [name, colour] :
         {std::pair("Main", &colours.main), {"Trim", &colours.trim}, {"Extra", &colours.extra}})
      if (part->Name() == name) part->OwnMaterial().Set("_Color", *colour);
}

}  // namespace

void ClothesController::Put(Worn& place, int id) {
  // A place starts with id 0, so taking off what isn't worn, or dressing again in the same look,
  // does nothing.
  if (id == place.id) return;
  // Made before the old parts go, so that a failure can still turn back. An id of 0 gives no piece
  // and simply clears the place.
  const Ref<SceneObject> piece = Piece(id);
  if (id > 0 && !piece) return;  // he keeps what he has on
  // They must be gone at once, or the walks in PutOn and Settle would still meet them.
  for (const Ref<SceneObject>& part : place.parts)
    if (part) part->DestroyNow();
  // A new record with just the id also forgets the old parts and what they covered.
  place = {id};
  if (piece) PutOn(place, piece);
  if (&place == &tire) GenerateTire();
  Settle();
}

Ref<SceneObject> ClothesController::Piece(int id) {
  if (id < 1) return nullptr;
  const Item* const item = Item::GetItemByID(id);
  if (!item) return Debuger::LogError("装备列表里没有这个装备   ： {}", id), nullptr;
  if (!GameCache::ArtResource.Find(item->Model))
    return Debuger::LogError("{}  ArtResource no Contain Model:{}", id, item->Model), nullptr;
  const std::shared_ptr<SceneObject> model = GetClothesAsset(*item);
  if (!model) return Debuger::LogError("没有模型：{}", ArtUrl(item->Model)), nullptr;
  const Ref<SceneObject> piece = SceneObject::Copy(*model);
  if (const Ref<ClothData> colours = piece->Get<ClothData>()) Dye(*piece, *colours);
  return piece;
}

void ClothesController::PutOn(Worn& place, Ref<SceneObject> piece) {
  if (const Ref<ClothData> data = piece->Get<ClothData>()) place.covers = data->covers;
  std::map<std::string, Ref<SceneObject>, std::less<>> bones;
  Object().Walk([&](SceneObject& node) {
    // Of several nodes with one name, the first met is the bone.
    if (node.Name().starts_with("Bip001") || node.Name() == Head) bones.try_emplace(node.Name(), node);
    return true;
  });
  // Parts are gathered first and moved afterwards, so that the tree doesn't change under the walk.
  // A part brings along what hangs below it, so the walk needn't go into it.
  piece->Walk([&](SceneObject& node) {
    if (!bones.contains(node.Name())) return true;
    place.parts.push_back(node);
    return false;
  });
  for (const Ref<SceneObject>& part : place.parts) {
    // Looked up before the new name is given, because the part's own name says where it belongs.
    const Ref<SceneObject> bone = bones[part->Name()];
    part->SetName("Worn");  // no bone for the next piece
    part->SetParent(bone, Keep::Local);
    part->SetLayerBelow(bone->Layer());
    // Whoever swims as an ink-fish is dressed out of sight.
    if (const Ref<Visual> body = bone->GetBelow<Visual>(); body && !body->visible)
      for (const Ref<Visual>& visual : part->AllBelow<Visual>()) visual->visible = false;
  }
  // The parts hang on the bones by now; what goes is the rest of the copy.
  piece->Destroy();
}

void ClothesController::GenerateTire() {
  // The first part stands for the whole hat. With none the Ref is empty, and the setters below
  // merely remember their values.
  mHairController = tire.parts.empty() ? nullptr : tire.parts.front()->GetOrAdd<HairController>();
  SetMHAType(MHAType);
  SetSelfColor(SelfColor);
  SetHairSkinColor(HairSkinColor);
}

void ClothesController::SetMHAType(HairAnimationType type) {
  MHAType = type;
  if (mHairController) mHairController->SetMHAType(type);
}
void ClothesController::SetSelfColor(const Colour& colour) {
  SelfColor = colour;
  if (mHairController && colour != White) mHairController->SetHairColor(colour);
}
void ClothesController::SetHairSkinColor(const Colour& colour) {
  HairSkinColor = colour;
  if (mHairController && colour != White) mHairController->SetSkinColor(colour);
}

void ClothesController::Settle() {
  // Spaces around each word make the test match whole tags: covers of "tuft locks" become " tuft
  // locks ", where " tuft " is found and " tuf " is not.
  std::string covered = mHairController && mHairController->IsNeedHideHead ? " head " : " ";
  for (const Worn* const piece : {&hair, &tire, &cloth, &shoes, &pendant, &armour}) covered += piece->covers + " ";
  Object().Walk([&](SceneObject& node) {
    // Sets both states, so that a shape comes back once the piece over it is taken off. Nodes
    // without a tag or a mesh are left as they are.
    if (!node.Tag().empty() && node.Get<MeshVisual>()) node.SetActive(!Contains(covered, Format(" {} ", node.Tag())));
    return true;
  });
  if (const Ref<PersonColorController> colours = Get<PersonColorController>()) colours->Repaint();
}

void ClothesController::InitWithCharacter(const CharacterLook& look) {
  SetMHAType(TypeFor(look.worn.WeaponID));
  // Hair has no item id, so its parts tell whether it has grown; a second call must not add it
  // twice.
  if (look.sex != 1 && hair.parts.empty())
    if (const std::shared_ptr<SceneObject> model = OnHead("hair_girl")) {
      // It grows in place of the plain one: hats cover it by the same tags.
      for (const Ref<MeshVisual>& part : Object().AllBelow<MeshVisual>())
        if (part->Object().Tag() == "tuft" || part->Object().Tag() == "locks") part->Object().DestroyNow();
      PutOn(hair, SceneObject::Copy(*model));
      Settle();
    }
  ChangeTire(look.worn.TireID);
  ChangeClothes(look.worn.ClothID);
  ChangeShoes(look.worn.ShoesID);
  ChangePendant(look.worn.PendantID);
  WearArmour(look.worn.HujiaID);
}

void ClothesController::ChangeTire(int tireID) { Put(tire, tireID); }
void ClothesController::ChangeClothes(int clothID) { Put(cloth, clothID); }
void ClothesController::ChangeShoes(int shoeID) { Put(shoes, shoeID); }
void ClothesController::ChangePendant(int pendantID) { Put(pendant, pendantID); }
void ClothesController::WearArmour(int item) { Put(armour, item); }

std::vector<Ref<SceneObject>> ClothesController::Loose() const {
  // A copy of the Refs: the places keep theirs, so what comes off still counts as worn here.
  std::vector<Ref<SceneObject>> loose = tire.parts;
  loose.insert(loose.end(), shoes.parts.begin(), shoes.parts.end());
  return loose;
}
