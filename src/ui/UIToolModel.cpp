// Portraits of characters in windows.
#include "data/Role.h"
#include "data/RoomInfo.h"
#include "engine/ui/widgets.h"
#include "ui/RTTManager.h"
#include "ui/UITool.h"
#include "ui/UIWrapper.h"

void UITool::SetRoomUserInfo(RoomUserInfo& seat, std::string_view info, std::string_view equipIds) {
  seat.SetInfo(info, equipIds);
}

void UITool::DrawHead(Ref<UIWrapper> node, const RoleInfo& role) { DrawHead(node, CharacterLook::Of(role)); }
void UITool::DrawHead(Ref<Image> image, const RoleInfo& role) { DrawHead(image, CharacterLook::Of(role)); }
// An image is drawn through the wrapper of its node, which is added if absent. An empty image is
// passed on as an empty node.
void UITool::DrawHead(Ref<Image> image, const CharacterLook& look, std::function<void()> callBack) {
  DrawHead(image ? image->Object().GetOrAdd<UIWrapper>() : nullptr, look, std::move(callBack));
}

// The other overloads end here. Sex 1 gets the boys' default hair colour, every other value the
// girls'.
void UITool::DrawHead(Ref<UIWrapper> node, const CharacterLook& look, std::function<void()> callBack) {
  const Colour& hair = look.sex == 1 ? RTTManager::DefHairColorBoy : RTTManager::DefHairColorGirl;
  RTTManager::ShowHead(node, look.In(hair), std::move(callBack));
}
