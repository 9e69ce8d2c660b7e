// The banner through which the server's announcements scroll, in the lobby and in fights. It goes when none is left.
#pragma once

#include <list>
#include <string>

#include "ui/UILogic.h"

struct SystemAnnouncement {
  static constexpr int Counted = 1;  // any other type comes round again and again until its date

  int AType = Counted;
  int APlayTime = 0;       // runs to go, of a counted one
  std::string AFinalDate;  // of the others, in the player's time
  int AInterval = 0;       // seconds of pause after each run
  std::string AContent;
};

class SystemAnnouncementShow : public UISingleton<SystemAnnouncementShow> {
 public:
  static inline std::list<SystemAnnouncement> Messages;

  // Counted ones come next, the others last.
  static void Add(SystemAnnouncement announcement);
  static void Show();

  std::string Message();           // shows the next one; empty when there is none
  static void CheckMessageDate();  // removes what is out of date

  void OnStarted() override { Message(); }

 private:
  void Scroll(const std::string& text, std::function<void()> over);
  void WaitInterval();
  float playInterval = 0;
};
