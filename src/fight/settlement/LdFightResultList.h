// The last page after a brawl: everybody by his kills. Only the first one has won.
#pragma once

#include "fight/settlement/ResultItem.h"
#include "ui/UILogic.h"

class LdFightResultListMono : public UIMonoBase {
 public:
  Ref<SceneObject> Left, Win, Lose;
  Ref<UIWrapper> Back;
  std::vector<Ref<ResultItem>> Items;
  FIELDS_AFTER(UIMonoBase, Left, Win, Lose, Back, Items)
};

class LdFightResultList : public UISingletonMono<LdFightResultList, LdFightResultListMono> {
 public:
  static void Show();
  void OnStarted() override;

 private:
  static RoomInfo::Seats GetWinUserList();
};
