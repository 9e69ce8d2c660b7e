/*
 * Puts a player's data into the widgets of a list row. The optional level, badge and selection
 * mark go through UITool, while the name is set directly and must be bound.
 */
#include "ui/PlayerRow.h"

#include "data/Role.h"
#include "engine/ui/widgets.h"
#include "ui/CharacterModel.h"
#include "ui/UIService.h"
#include "ui/UITool.h"

static const RegisterComponent<PlayerRow> registered;

void PlayerRow::Show(const RoleFriend& player) {
  const RoleBaseInfo& info = player.baseinfo;
  mName->Set(Plain(info.name));
  UITool::SetLabText(mGrade, std::to_string(info.level));
  UITool::SetIconSprite(mStepIcon, UIService::GetUISprite(UIService::GetStepSpriteName(info.step)));
  // Step 0 has no badge, so the icon is hidden.
  UITool::SetGameObjectActive(mStepIcon, info.step > 0);
  UITool::DrawHead(mHeadIcon, CharacterLook::Of(info, player));
}

void PlayerRow::Select(bool chosen) { UITool::SetGameObjectActive(mSelImage, chosen); }
