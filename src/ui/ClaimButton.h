// Where a reward's button stands: claim it, go and earn it, or a word on how it stands. The part "ClaimButton" of
// style.xml has the nodes.
//
//   row.mClaim->Show(goal.Is(), [=](OnReply then) { Claim(id, then); }, [=] { GoThere(); });
//   row.mClaim->ShowLocked("10级可前往");
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "net/SocketLogic.h"
#include "ui/UIWrapper.h"

enum class ClaimState : uint8_t { Going, Ready, Claimed };
// Asks the servers for a reward, and passes on what to do with their answer: sparks fly where it was claimed.
using ClaimCall = std::function<void(OnReply then)>;

class ClaimButton : public Component {
 public:
  Ref<UIWrapper> mCanGetBtn, mGotoBtn, mHasGetBtn;
  Ref<UIWrapper> mLocked;  // a sentence in place of a button

  // Without `go` it says that the aim isn't reached.
  void Show(ClaimState state, ClaimCall claim, std::function<void()> go = {});
  void ShowLocked(std::string_view why, std::function<void()> pressed = {});
  FIELDS(mCanGetBtn, mGotoBtn, mHasGetBtn, mLocked)

 private:
  void ShowOnly(const Ref<UIWrapper>& node);
};

// Beside a list: takes all that is ready in it, one after the other. Shown from two on. The part "ClaimAll" has the
// node.
class ClaimAll : public Component {
 public:
  // Whenever the list is drawn: what is ready by now.
  void Offer(std::vector<std::function<void()>> claims);

 private:
  Routine TakeAll();
  std::vector<std::function<void()>> ready;
  int drawn = 0;  // times that the list was
  bool isTaking = false;
};
