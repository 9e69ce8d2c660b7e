#include "economy/GetItemUI.h"

#include "engine/base/log.h"

void GetItemUI::Show(const std::vector<RoleItem>&) { Pending("GetItemUI::Show"); }
