/*
 * Passes its own name to Pending and leaves its three arguments unread.
 */
#include "social/SystemAnnouncementShow.h"

#include "engine/base/log.h"

void SystemAnnouncementShow::Show(const std::string&, int, int) { Pending("SystemAnnouncementShow::Show"); }
