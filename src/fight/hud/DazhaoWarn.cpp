#include "fight/hud/DazhaoWarn.h"

#include "data/Skill.h"
#include "engine/ui/widgets.h"
#include "fight/fighter/FighterHead.h"
#include "fight/fighter/PlayerControllerManager.h"
#include "fight/fighter/PlayerInfo.h"

void DazhaoWarn::Show(const Skill& skill, PlayerControllerManager& pcm) {
  Open("dazhaowarn",
       [name = skill.Name, fighter = Ref(&pcm)](DazhaoWarn& banner) {
         constexpr float Life = 2;
         banner.Object().Destroy(Life);
         UIWrapper& window = *banner.Window();
         window["BG/Text"]->SetText(name);
         if (!fighter) return;
         if (fighter->PlayerInfo->IsMain()) window["BG"]->SetImageColor(fighter->PlayerInfo->SelfTrueColor());
         if (const auto head = fighter->head->UIHead ? fighter->head->UIHead->Object().Get<RawImage>() : nullptr)
           window["BG/Head"]->SetTexture(head->texture);
       },
       {.fill = false});
}
