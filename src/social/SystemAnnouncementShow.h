// The scrolling banner of the server's announcements.
#pragma once

#include <string>

class SystemAnnouncementShow {
 public:
  // `interval`: seconds between its runs.
  static void Show(const std::string& text, int interval, int runs);
};
