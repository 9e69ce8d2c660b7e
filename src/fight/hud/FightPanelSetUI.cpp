/*
 * Lets the player drag pictures of the fight's buttons and stores where they lie. OnStarted notes
 * the usual places, then moves the blocks to the stored ones; FightBtnSet handles the dragging.
 * Nothing is stored until Save is confirmed, and a fight that is on then places its buttons anew.
 */
#include "fight/hud/FightPanelSetUI.h"

#include "data/PrefsService.h"
#include "engine/device/device.h"
#include "engine/ui/rect.h"
#include "fight/hud/FightKeys.h"
#include "fight/hud/FightingUI.h"
#include "ui/TishiSelectUI.h"

namespace {

const RegisterComponent<FightBtnSet> block;
const RegisterComponent<FightPanelSetUI> window;

struct Block {
  const char* name;
  Vec3 (*get)(const Vec3& fallback);
  void (*set)(const Vec3& place);
};
using P = PrefsService;
// The order matters: usual is filled in this order and read back by the same index.
constexpr Block Blocks[] = {
    {"JumpButton", P::GetJumpButtonPos, P::SetJumpButtonPos},
    {"FightButton", P::GetFightButtonPos, P::SetFightButtonPos},
    {"BombButton", P::GetBombButtonPos, P::SetBombButtonPos},
    {"ChangeButton", P::GetChangeButtonPos, P::SetChangeButtonPos},
    {"LeftJoy2", P::GetLeftJoy2Pos, P::SetLeftJoy2Pos},
    {"EngSkill", P::GetEngSkillPos, P::SetEngSkillPos},
    {"HeadImg", P::GetHeadImgPos, P::SetHeadImgPos},
    {"MiniMap", P::GetMiniMapPos, P::SetMiniMapPos},
    {"RightTop", P::GetRightTopPos, P::SetRightTopPos},
};

}  // namespace

void FightBtnSet::OnDrag(const PointerEvent& event) {
  // Half of what the parent has left over, counted from the middle: a block of 100 x 100 in 960 x
  // 540 may go 430 sideways and 220 up or down. A block larger than its parent gets 0, as clamp
  // needs a lower bound that isn't above the upper one.
  const Vec2 room = glm::max(Vec2(0), (Object().Parent()->GetRect()->Size() - Object().GetRect()->Size()) * 0.5f);
  const Vec2 place = glm::clamp(Vec2(event.world), -room, room);
  Object().SetPosition({place, Object().Position().z});
}

void FightPanelSetUI::Show(std::function<void()> closed) {
  Open("fightpanelset", [closed](FightPanelSetUI& window) { window.closed = closed; }, {.once = true}, closed);
}

void FightPanelSetUI::OnDestroyed() {
  UISingleton::OnDestroyed();
  // Called however the window came to its end, not just by its buttons.
  if (closed) closed();
}

// As the fight shows them to who has a mouse.
static void StandInRow(UIWrapper& window) {
  for (const auto& [button, holder, right] : FightKeys::Row) {
    SceneObject& block = window[button]->Object();
    block.GetRect()->SetAnchoredPosition({right, FightKeys::RowHeight});
    block.SetLocalScale(FightKeys::RowSize);
  }
  for (const char* const thumb : {"FightButton", "LeftJoy2"}) window[thumb]->Hide();
}

void FightPanelSetUI::OnStarted() {
  // Before the loop, so that with a mouse the places in the row count as the usual ones.
  if (Mouse::Exists()) StandInRow(*Window());
  for (const Block& block : Blocks) {
    SceneObject& node = (*Window())[block.name]->Object();
    // Must be read before the next line moves the block; the same place is the fallback when
    // asking for the stored one.
    usual.push_back(node.Position());
    node.SetPosition(block.get(node.Position()));
  }
  (*Window())["Buttons/Save"]->BindClick([this] { Save(); });
  (*Window())["Buttons/Default"]->BindClick([this] { Default(); });
  (*Window())["Close"]->BindClick([this] { Close(); });
}

void FightPanelSetUI::Save() {
  TishiSelectUI::Show(
      "是否保存设置！",
      [this] {
        for (const Block& block : Blocks) block.set((*Window())[block.name]->Position());
        if (FightingUI::Instance) FightingUI::Instance->PlaceBlocks();
        Close();
      },
      [this] { Close(); });
}

void FightPanelSetUI::Default() {
  TishiSelectUI::Warn("是否恢复默认设置！", [this] {
    // Moves the blocks in this window alone; to keep that, the player still has to save.
    for (size_t i = 0; i < usual.size(); ++i) (*Window())[Blocks[i].name]->Object().SetPosition(usual[i]);
  });
}
