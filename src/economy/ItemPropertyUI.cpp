#include "economy/ItemPropertyUI.h"

#include "core/GameCache.h"
#include "data/ArtResource.h"
#include "data/CombatRows.h"
#include "data/Item.h"
#include "data/Role.h"
#include "data/Skill.h"
#include "engine/anim/animator.h"
#include "engine/base/log.h"
#include "engine/ui/widgets.h"
#include "lobby/MainScene.h"
#include "ui/RTTManager.h"
#include "ui/Screens.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<ItemProMono> proRow;
static const RegisterComponent<SkillInfoMono> skillRow;
static const Screens::Is screen("ItemPropertyUI", ItemPropertyUI::Show);

namespace {

constexpr std::string_view Panels[] = {"Weapon", "Taozhuang", "OtherEquip", "NoEquip"};
constexpr const char* Chest = "Model/Models/BoxNpc.rs";

struct SuitBar {
  const char* name;
  float Attribute::* value;
  float max;
};
constexpr SuitBar SuitBars[] = {{"回墨效率", &Attribute::Recover, 60},
                                {"耗墨效率", &Attribute::Ink, 30},
                                {"复活时间", &Attribute::Safetime, 80},
                                {"能量回复", &Attribute::Energy, 80},
                                {"移动速度", &Attribute::Speed1, 40}};

const Attribute* AttributesOf(int itemId) {
  const Item* const item = Item::GetItemByID(itemId);
  return item ? GameCache::Attributes.Find(item->FuncParam) : nullptr;
}

void SetWords(UIWrapper& info, std::string_view scroll, std::string_view text) {
  UITool::SetScrolledText(info[Format("{}/Viewport/Content/Text", scroll)]->Get<Text>(), text);
}

void ShowSkill(UIWrapper& block, int skillId) {
  const Skill* const skill = GameCache::BaseSkills.Find(skillId);
  block.SetShow(skill != nullptr);
  if (!skill) return;
  if (GameCache::ArtResource.Contains(skill->SkillIcon)) {
    block["Icon"]->Show();
    block["Icon"]->SetSprite(UIService::GetUISprite(ArtUrl(skill->SkillIcon)));
  }
  block["Text"]->SetText(skill->Name);
  SetWords(block, "Msg", skill->Desc);
}

void HideBars(UIWrapper& info) {
  for (int i = 1; i <= 4; ++i)
    if (const auto bar = info.Object().Find(Format("Pro{}", i))) bar->SetActive(false);
}

}  // namespace

void ItemPropertyUI::Show(int itemID) {
  const Item* const item = Item::GetItemByID(itemID);
  if (!item || UITool::GetItemIsMoneyType(*item)) return;
  UISingleton::Open("itempropertyui", [itemID](ItemPropertyUI& window) { window.ShowProperty(itemID); });
}

void ItemPropertyUI::OnStarted() {
  for (const std::string_view panel : Panels) (*Window())[Format("{}/Close", panel)]->BindClick([this] { Close(); });
  (*Window())["Back"]->BindClick([this] { Close(); });
}

void ItemPropertyUI::ShowProperty(int itemid) {
  UIWrapper& window = *Window();
  for (const std::string_view panel : Panels) window[panel]->Hide();
  const Item* const item = Item::GetItemByID(itemid);
  ShowModel(item != nullptr, item);
  if (!item) return window["NoEquip"]->Show();
  switch (static_cast<TbItemSubType1>(item->Subtype1)) {
    case TbItemSubType1::武器:
      return ShowWeapon(*item);
    case TbItemSubType1::套装:
      return ShowSuit(*item);
    default:
      return UITool::GetItemIsDressNoSuit(*item) ? ShowOutfit(*item) : ShowPlain(*item);
  }
}

UIWrapper& ItemPropertyUI::Open(std::string_view panel, const Item& item) {
  (*Window())[panel]->Show();
  UIWrapper& info = *(*Window())[Format("{}/Info", panel)];
  info["Name"]->SetText(item.Name);
  if (GameCache::ArtResource.Contains(item.Icon))
    info["Icon"]->SetSprite(UIService::GetUISprite(ArtUrl(item.Icon)));
  else
    LogError("图片资源不存在:{}", item.Icon);
  return info;
}

void ItemPropertyUI::ShowWeapon(const Item& item) {
  UIWrapper& info = Open("Weapon", item);
  int next = UpDateProListShow(info, "攻击强度", static_cast<float>(item.AttackSpeed), MaxAttackSpeed, 1);
  next = UpDateProListShow(info, "墨水消耗", static_cast<float>(item.InkCost), MaxInkConsumption, next);
  UpDateProListShow(info, "涂染面积", static_cast<float>(item.CoatingArea), MaxCoatingArea, next);
  ShowSkill(*info["Tswq"], item.SkillID2);
  ShowSkill(*info["Fwq"], item.SkillID3);
  SetWords(info, "Msg", item.Desc);
}

void ItemPropertyUI::ShowSuit(const Item& item) {
  UIWrapper& info = Open("Taozhuang", item);
  HideBars(info);
  SetWords(info, "Other/Msg", item.Desc);
  std::vector<const Attribute*> parts = {AttributesOf(item.ID)};
  if (!parts[0]) return;
  if (const Emboitement* const suit = GameCache::Emboitements.Find(item.Emboitement))
    for (const int part : {suit->Hat, suit->Clothes, suit->Shoes, suit->Bag}) parts.push_back(AttributesOf(part));
  int next = 1;
  for (const SuitBar& bar : SuitBars) {
    float sum = 0;
    for (const Attribute* const part : parts) sum += part ? part->*bar.value : 0;
    if (sum != 0) next = UpDateProListShow(info, bar.name, sum, bar.max, next);
  }
}

void ItemPropertyUI::ShowOutfit(const Item& item) {
  UIWrapper& info = Open("Taozhuang", item);
  info["Other/Text"]->SetText("装备说明");
  HideBars(info);
  SetWords(info, "Other/Msg", item.Desc);
  const Attribute* const attributes = AttributesOf(item.ID);
  if (!attributes) return;
  int next = 1;
  for (const std::string_view type : Split(attributes->Type, ",")) {
    const UITool::ShownAttribute shown = UITool::AttributeToShow(*attributes, type);
    next = UpDateProListShow(info, shown.name, shown.value, shown.max, next);
  }
}

void ItemPropertyUI::ShowPlain(const Item& item) {
  UIWrapper& info = Open("OtherEquip", item);
  info["Other/Text"]->SetText("物品说明");
  HideBars(info);
  SetWords(info, "Other/Msg", item.Desc);
}

int ItemPropertyUI::UpDateProListShow(UIWrapper& ui, std::string_view _msg, float _value, float _maxValue, int index) {
  const std::string name = Format("Pro{}", index);
  if (!ui.Object().Find(name)) return index;
  UIWrapper& row = *ui[name];
  row.Show();
  row["Text"]->SetText(_msg);
  row["Val"]->SetText(std::to_string(Truncate(_value)));
  row["Field"]->SetFillAmount(_maxValue > 0 ? _value / _maxValue : 0);
  return index + 1;
}

void ItemPropertyUI::ShowModel(bool v, const Item* item) {
  const Ref<UIWrapper> stage = (*Window())["ModelShow"];
  stage->Hide();
  if (!v) return;
  const UITool::Preview preview = UITool::LoadModelName(*item);
  if (!preview.unitName) return;
  MainScene::CreateCharacterModelImgForActLoginWeekUI(
      *this, preview.unitName, preview.modelPath, [=, this](RTTUnit* unit) {
        stage->Show();
        const Ref<UIWrapper> picture = (*stage)["Model"];
        picture->SetTexture(unit->Texture());
        picture->Object().GetRect()->SetSizeDelta(Vec2(512));
        _playerModel = unit->Target();
        _playerModel->SetLocalEuler({0, 340, 0});
        if (preview.modelPath == std::string_view(Chest) || preview.playAnimation) {
          // Its animation starts anew.
          _playerModel->SetActive(false);
          _playerModel->SetActive(true);
        }
        if (preview.modelPath == std::string_view(Chest)) {
          for (const char* skin : {"Item_Precious_Heap_Skin", "Item_Precious_Skin"})
            if (const auto part = _playerModel->Find(skin)) part->SetActive(false);
        } else if (preview.playAnimation) {
          for (const Ref<Animator>& animator : _playerModel->AllBelow<Animator>()) {
            animator->Trigger(preview.unitName);
            animator->Set("Sex", static_cast<float>(Role::Sex()));
          }
        } else if (UITool::GetItemIsEquip(*item)) {
          ChangeAnimation(item->ID, item->Subtype1, preview.unitName);
        }
      });
}

void ItemPropertyUI::ChangeAnimation(int changeID, int itemType, const std::string& modelName) {
  if (RTTUnit* const unit = RTTManager::GetUnit(modelName); unit && unit->Target())
    UITool::ChangeAnimation(changeID, itemType, *unit->Target());
}

Colour ItemPropertyUI::GetTextColorByType(const Item& it) {
  switch (static_cast<TbItemSubType1>(it.Subtype1)) {
    case TbItemSubType1::武器:
      return Colour::Bytes(141, 213, 39, 255);
    case TbItemSubType1::头饰:
      return Colour::Bytes(237, 126, 98, 255);
    case TbItemSubType1::上衣:
      return Colour::Bytes(41, 203, 235, 255);
    case TbItemSubType1::鞋子:
      return Colour::Bytes(245, 159, 75, 255);
    default:
      return Colour::Bytes(203, 117, 206, 255);
  }
}
