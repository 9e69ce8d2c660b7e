/*
 * Shows a window whose GoFuzion button closes it first and then opens the FuzionUI screen.
 */
#include "lobby/LdFourTishiUI.h"

#include "ui/Screens.h"

static const Screens::Is screen("LdFourTishiUI", [](int) { LdFourTishiUI::Show(); });

void LdFourTishiUI::Show() { Open("ldfourtishi", {}, {.once = true}); }

void LdFourTishiUI::OnStarted() {
  (*Window())["GoFuzion"]->BindClick([this] {
    Close();
    Screens::Open("FuzionUI");
  });
}
