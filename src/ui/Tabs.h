// A row of tabs, of which one is chosen: its children are parts "Tab" of style.xml, or other views with CommonMenuMono.
//
//   <row name="Tabs" components="Tabs" mPages="/Root/Weapons,/Root/Outfits" bind="mTabs">
//     <use part="Tab" Text.text="武器"/><use part="Tab" Text.text="时装"/>
//   </row>
//   View->mTabs->Open([this](int tab) { Fill(tab); });
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/component.h"

class CommonMenuMono;

class Tabs : public Component {
 public:
  std::vector<Ref<SceneObject>> mPages;  // each shown while its tab is chosen; may be empty

  // Chooses a tab, also each time that one is pressed. Another `first` than a tab's number chooses none.
  void Open(std::function<void(int tab)> onChosen, int first = 0);
  // As many tabs as there are captions, copies of the first one.
  void SetCaptions(const std::vector<std::string>& captions);
  void Choose(int tab);
  int Chosen() const { return chosen; }  // -1: none
  Ref<CommonMenuMono> Tab(int tab) const;
  FIELDS(mPages)

 private:
  void Mark();
  std::function<void(int)> onChosen;
  int chosen = -1;
};

TYPE_ELSEWHERE(Tabs)
