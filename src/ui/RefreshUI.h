// The one window for all waiting: it takes all touches while a server is asked or looked for, and says what for when
// that takes long.
#pragma once

#include "ui/UILogic.h"

class RefreshUI : public UISingleton<RefreshUI> {
 public:
  // The last one that is true is told.
  enum class For : uint8_t { Nothing, Answer, Link, Fight };

  // For an answer: one hide undoes any number of shows.
  static void Show();
  static void UIHide();
  // While one of these is there, what is asked keeps nobody waiting: a list that looks after itself takes no touches.
  class Unasked {
   public:
    Unasked() { ++unasked; }
    ~Unasked() { --unasked; }
    Unasked(const Unasked&) = delete;
  };
  // For what goes on until it is found again, whatever is answered meanwhile.
  class Hold {
   public:
    explicit Hold(For what);
    ~Hold();
    Hold(const Hold&) = delete;

   private:
    const For what;
  };
  static void PreLoad();  // makes it, hidden

  void OnStarted() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  static void Make();
  static For Now();
  static void Change();
  void Apply();
  static inline bool asks = false;
  static inline int unasked = 0;
  static inline int held[4] = {};  // by For
  For shown = For::Nothing;
  double since = 0;  // unscaled
};
