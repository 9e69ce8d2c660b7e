#include "lobby/LdFourTishiUI.h"

#include "ui/Screens.h"

static const Screens::Is screen("LdFourTishiUI", [](int) { LdFourTishiUI::Show(); });

void LdFourTishiUI::OnStarted() {
  (*Window())["GoFuzion"]->BindClick([this] {
    Close();
    Screens::Open("FuzionUI");
  });
}
