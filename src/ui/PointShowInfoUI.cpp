/*
 * Explains a skill or an item from finger down to finger up. The press handler looks the id up in
 * GameCache, Explain fills in icon and texts and sizes the background, and the panel is switched
 * on last. Lifting the finger just switches it off.
 */
#include "ui/PointShowInfoUI.h"

#include "core/Debuger.h"
#include "data/ArtResource.h"
#include "data/GameCache.h"
#include "data/Item.h"
#include "data/Skill.h"
#include "ui/UIService.h"

static const RegisterComponent<PointShowInfoUI> registered;

void PointShowInfoUI::OnStarted() {
  Instance = this;
  hideSkillInfo();
}

void PointShowInfoUI::showSkillInfo() {
  if (PoitSkillID) {
    if (const Skill* const skill = GameCache::BaseSkills.Find(PoitSkillID))
      Explain(skill->SkillIcon, skill->Name, skill->Desc);
  } else if (const Item* const item = GameCache::Items.Find(PoitItemID)) {
    Explain(item->Icon, item->Name, item->Desc);
  }
  // Reached also when the id isn't found: the panel then opens with the texts it had before.
  PoitInfoUI->SetActive(true);
}

void PointShowInfoUI::hideSkillInfo() { PoitInfoUI->SetActive(false); }

void PointShowInfoUI::Explain(int icon, const std::string& name, const std::string& words) {
  constexpr size_t LineLength = 8;
  constexpr float LineHeight = 20, Margin = 40;
  if (const ArtResource* const art = GameCache::ArtResource.Find(icon))
    Icon->SetSprite(UIService::GetUISprite(art->Url));
  Name->SetText(name);
  Msg->SetText(words);
  // Rounds up: 17 characters make (17 + 7) / 8 = 3 lines, an empty text 0.
  const size_t lines = (CharacterCount(words) + LineLength - 1) / LineLength;
  const float text = LineHeight * static_cast<float>(lines), iconHeight = Icon->Object().GetRect()->Size().y,
              nameHeight = Name->Object().GetRect()->Size().y;
  Bg->Object().SetLocalEuler(BGvector3);
  // With 3 lines (60), an icon 50 high and a name 20 high this gives 130 * 2 + 40 = 300.
  Bg->SetHeight((text + iconHeight + nameHeight) * 2 + Margin);
  Debuger::Log("IconRect:{}NameRect:{}MsgRect:{}BGRect:{}", iconHeight, nameHeight, text, Bg->Size().y);
}
