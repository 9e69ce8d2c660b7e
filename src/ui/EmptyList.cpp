#include "ui/EmptyList.h"

#include "core/LiveForEver.h"
#include "engine/base/clock.h"
#include "engine/ui/widgets.h"
#include "ui/UIWrapper.h"

static const RegisterComponent<EmptyList> registered;

void EmptyList::Ask(Request next, Answer then) {
  request = std::move(next);
  answered = std::move(then);
  wasLost = false;
  ++asked;
  Object().SetActive(false);
  Send();
}

void EmptyList::Send() {
  const Request ask = request;  // an answer may come at once, and ask for something else
  ask(OnReply(*this, [this, number = asked](const Reply& reply) {
    if (number == asked) Take(reply);
  }));
}

void EmptyList::Take(const Reply& reply) {
  constexpr double Pause = 0.5;
  // Not sent: the link is down, or the same is still being asked for.
  if (reply.outcome == Outcome::NotSent || (reply.outcome == Outcome::Lost && !std::exchange(wasLost, true))) {
    ::After(*LiveForEver::Instance, Pause, [self = Ref<EmptyList>(this), number = asked] {
      if (self && self->asked == number) self->Send();
    });
    return;
  }
  if (!reply) return Fail();
  if (!nothing.empty()) {
    Get<Text>()->Set(std::exchange(nothing, {}));
    Get<Text>()->takesTouches = false;
  }
  const Answer show = answered;
  show(reply.json);
}

void EmptyList::Fail() {
  Text& label = *Get<Text>();
  if (nothing.empty()) nothing = label.text;
  label.Set("没有读到，点这里再试一次");
  label.takesTouches = true;
  Object().SetIndex(static_cast<int>(Object().Parent()->ChildCount()) - 1);  // the list lies over it
  Object().SetActive(true);
  Object().GetOrAdd<Button>();
  Object().GetOrAdd<UIWrapper>()->BindClick([this] {
    if (!nothing.empty()) Ask(request, answered);
  });
}
