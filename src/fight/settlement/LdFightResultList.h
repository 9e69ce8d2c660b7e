// The last page after a brawl: everybody by his kills. Only the first one has won.
#pragma once

#include "fight/settlement/ResultItem.h"
#include "ui/UILogic.h"

class LdFightResultListMono : public UIMonoBase {
 public:
  Ref<SceneObject> Left, Win, Lose;
  Ref<UIWrapper> Back, Again;
  std::vector<Ref<ResultItem>> Items;
  FIELDS_AFTER(UIMonoBase, Left, Win, Lose, Back, Again, Items)
};

class LdFightResultList : public UISingletonMono<LdFightResultList, LdFightResultListMono> {
 public:
  // `again`: back to where he can have one more.
  static void Show(std::function<void()> again) {
    Open("ldfightresultlist", [=](LdFightResultList& page) { page.again = again; });
  }
  void OnStarted() override;

 private:
  static RoomInfo::Seats GetWinUserList();
  void Leave(std::function<void()> way);
  std::function<void()> again;
  bool leaves = false;
};
