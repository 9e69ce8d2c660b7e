// What somebody on the square says. The cat mumbles tips for the player's level, and on some days other things.
#pragma once

#include "ui/UILogic.h"

class NPCController;

class NPCUI : public UISingleton<NPCUI> {
 public:
  NPCUI() { UIType = UITypes::界面; }
  static void Show(const Ref<NPCController>& npcController, std::vector<std::string_view> lines = Tips());
  void OnStarted() override;

  static std::vector<std::string_view> Tips();  // the cat's, for today
  // The lines for a level on a day of the week (1 Monday to 7 Sunday). Those of two groups take turns: `group` changes
  // when the other one has something to say as well.
  static std::vector<std::string_view> LinesFor(int level, int day, int& group);

 private:
  void ChangeContent();
  void LeaveNpc();
  Ref<NPCController> NpcController;
  std::vector<std::string_view> _currentContent;
  size_t idx = 0;
  static inline int Group = 1;
};
