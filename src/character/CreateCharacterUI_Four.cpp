/*
 * Show passes its own name to Pending and ignores the username.
 */
#include "character/CreateCharacterUI_Four.h"

#include "engine/base/log.h"

void CreateCharacterUI_Four::Show(const std::string&) { Pending("CreateCharacterUI_Four::Show"); }
