/*
 * Show passes its name to Pending and leaves the text unused.
 */
#include "fight/ScreenChatUI.h"

#include "engine/base/log.h"

void ScreenChatUI::Show(const std::string&) { Pending("ScreenChatUI::Show"); }
