#include "economy/RenewTishiListUI.h"

#include "engine/base/log.h"

void RenewTishiListUI::Show(const std::vector<RoleItem>&) { Pending("RenewTishiListUI::Show"); }
