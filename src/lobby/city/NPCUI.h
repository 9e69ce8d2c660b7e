// What somebody on the square says. The cat mumbles tips for the player's level, and on some days other things.
#pragma once

#include "ui/UILogic.h"

class Text;

class NPCUI : public UIMonoBase {
 public:
  Ref<Text> Desc;
  Ref<UIWrapper> Next, Leave;
  FIELDS_AFTER(UIMonoBase, Desc, Next, Leave)

  void Show();  // the cat's
  void Say(std::vector<std::string_view> said);
  // The lines for a level on a day of the week (1 Monday to 7 Sunday). Those of two groups take turns: `group` changes
  // when the other one has something to say as well.
  static std::vector<std::string_view> LinesFor(int level, int day, int& group);

 private:
  void ChangeContent();
  void LeaveNpc();
  std::vector<std::string_view> lines;
  size_t idx = 0;
  static inline int Group = 1;
};
