/*
 * Keeps a row of tabs and its pages in step with one number, chosen. Open binds the buttons and
 * makes the first choice; a press goes through Choose, which lets Mark redraw the tabs and pages
 * and then tells the caller.
 */
#include "ui/Tabs.h"

#include "ui/MenuViews.h"

static const RegisterComponent<Tabs> registered;

Ref<CommonMenuMono> Tabs::Tab(int tab) const {
  const auto index = static_cast<size_t>(tab);
  // A negative number turns into a huge index, so -1 gives null just as one past the end does.
  return index < Object().ChildCount() ? Object().Child(index)->Get<CommonMenuMono>() : nullptr;
}

// Needs a first child to copy. Surplus tabs are hidden rather than removed, so a longer list can
// use them again.
void Tabs::SetCaptions(const std::vector<std::string>& captions) {
  while (Object().ChildCount() < captions.size()) SceneObject::Copy(*Object().Child(0), Object());
  for (size_t i = 0; i < Object().ChildCount(); ++i) {
    Object().Child(i)->SetActive(i < captions.size());
    if (i >= captions.size()) continue;
    const CommonMenuMono& menu = *Tab(static_cast<int>(i));
    for (const Ref<Text>& text : {menu.mMenuText, menu.mMenuSelText})
      if (text) text->Set(captions[i]);
  }
}

// Binds just the tabs that exist now, so SetCaptions belongs before it.
void Tabs::Open(std::function<void(int tab)> call, int first) {
  onChosen = std::move(call);
  for (int i = 0; i < static_cast<int>(Object().ChildCount()); ++i)
    if (const Ref<CommonMenuMono> menu = Tab(i))
      menu->mMenuBtn->BindClick([this, i] {
        if (i != chosen) Choose(i);
      });
  chosen = -1;
  if (Tab(first) && Object().Child(static_cast<size_t>(first))->ActiveSelf())
    Choose(first);
  else
    Mark();
}

void Tabs::Choose(int tab) {
  chosen = tab;
  Mark();
  // Comes after Mark, so the page is already active when the caller fills it.
  if (onChosen) onChosen(tab);
}

void Tabs::Mark() {
  const auto show = [](const auto& node, bool shown) {
    if (node) node->Object().SetActive(shown);
  };
  for (int i = 0; i < static_cast<int>(Object().ChildCount()); ++i) {
    const Ref<CommonMenuMono> menu = Tab(i);
    if (!menu) continue;
    const bool on = i == chosen;
    show(menu->mMenuImage, !on), show(menu->mMenuSelImage, on);
    // Without a text of its own for the chosen state, the plain text stays visible.
    if (menu->mMenuSelText) show(menu->mMenuText, !on), show(menu->mMenuSelText, on);
    if (menu->mMenuSelTextImg) show(menu->mMenuTextImg, !on), show(menu->mMenuSelTextImg, on);
  }
  for (size_t i = 0; i < mPages.size(); ++i) mPages[i]->SetActive(static_cast<int>(i) == chosen);
}

TYPE_HERE(Tabs)
