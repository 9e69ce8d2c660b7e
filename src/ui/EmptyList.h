// Where a list would stand: says that nothing is in it, or that its answer never came. The part "EmptyList" has the
// node, and what it says when there is nothing.
//
//   View->mEmpty->GetOrAdd<EmptyList>()->Ask([](OnReply done) { ServerAPI::FriendOPGetOnLineFriendList(done); },
//                                            [this](const Json& reply) { Fill(reply); });
#pragma once

#include <functional>
#include <string>

#include "core/Reply.h"
#include "engine/scene/component.h"

class EmptyList : public Component {
 public:
  using Request = std::function<void(OnReply done)>;
  using Answer = std::function<void(const Json& reply)>;

  // Hides it until the answer is there. When the link breaks it asks once more; when the answer is refused or lost for
  // good it offers to ask again. What was asked before doesn't count any more.
  void Ask(Request request, Answer answered);
  FIELDS()

 private:
  void Send();
  void Take(const Reply& reply);
  void Fail();
  Request request;
  Answer answered;
  std::string nothing;  // what it says otherwise, while it offers that
  int asked = 0;
  bool wasLost = false;
};
